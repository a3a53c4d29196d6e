/*
 * Draws small worktops, exports them to PDF and pictures and checks what a reader would find on
 * the paper. Outlines in centimetres become the JSON of a page, a Bar or Kitchen turns its loaded
 * data into an ExportJob, and the exporters return bytes. Command-line programs such as pdftotext
 * turn these into plain text, which expectTexts searches, or into words with their boxes, which
 * wordsOf collects for checks of position. Changes to the loaded data have to come before the call
 * of job() whose result is exported.
 */
#include "exchange/JobPdf.h"
#include "exchange/LabelPage.h"
#include "exchange/Manifest.h"
#include "exchange/PagePicture.h"
#include "exchange/SlabPages.h"

#include "Kitchen.h"
#include "OtherPrograms.h"
#include "model/elements/Lists.h"
#include "model/entities/JobDetailsEntity.h"
#include "render/PaperPainter.h"
#include "render/PaperPiece.h"
#include "storage/JobDetails.h"
#include "storage/Jobs.h"
#include "storage/StoredCompany.h"

#include <QBuffer>
#include <QImageReader>
#include <QPainter>
#include <QRegularExpression>

using namespace vardel;

namespace {

QString textOfPdf(const QByteArray &pdf)
{
    return output("pdftotext", {"-layout", "FILE", "-"}, pdf);
}

void expectTexts(const QString &all, std::initializer_list<const char *> texts)
{
    for (const char *text : texts)
        EXPECT_TRUE(all.contains(QString::fromUtf8(text))) << text << " is missing in:\n"
                                                           << all.toStdString();
}

// The sides follow each other round the outline: 220 - 100 = 120 cm and 110 - 50 = 60 cm, which
// are the 47.24" and 23.62" that several tests look for.
constexpr const char *kBar = R"([
    {"type":"Line","edgeStyle":4,"start":{"x":100,"y":50},"end":{"x":220,"y":50}},
    {"type":"Line","edgeStyle":15,"start":{"x":220,"y":50},"end":{"x":220,"y":110}},
    {"type":"Line","edgeStyle":2,"start":{"x":220,"y":110},"end":{"x":100,"y":110}},
    {"type":"Line","edgeStyle":7,"start":{"x":100,"y":110},"end":{"x":100,"y":50}}])";

// Needs a style for each corner, because page() reads them with at(), which throws if there are
// fewer. The last side leads back to the first corner.
struct Outline {
    Points corners;
    std::vector<int> edgeStyles; // of the sides, each from its corner to the next one
};

// The text in `more` goes in unchanged behind the sides, so it must be JSON elements with commas
// between them but none at the ends. Without outlines and `more` the result is [].
QByteArray page(const std::vector<Outline> &outlines, const QByteArray &more = {}) // as it is stored
{
    QByteArrayList lines;
    const auto place = [](Point at) { return QString(R"({"x":%1,"y":%2})").arg(at.x).arg(at.y); };
    // The modulo closes the outline: of four corners, the side with i = 3 ends at corner (3 + 1) %
    // 4 = 0.
    for (const auto &[corners, edgeStyles] : outlines)
        for (std::size_t i = 0; i < corners.size(); ++i)
            lines << QString(R"({"type":"Line","edgeStyle":%1,"start":%2,"end":%3})")
                         .arg(edgeStyles.at(i))
                         .arg(place(corners[i]), place(corners[(i + 1) % corners.size()]))
                         .toUtf8();
    if (!more.isEmpty())
        lines << more;
    return '[' + lines.join(',') + ']';
}

class Bar : public Kitchen // of 120 by 60 cm, the only page
{
public:
    // Drops the pages of the Kitchen and their sequence first, so that the new page gets index 0.
    // Two decimals fix the expected texts: 120 / 2.54 is told as 47.24".
    explicit Bar(const char *elements = kBar)
    {
        loaded.drawings.clear();
        loaded.job.drawingSequence.clear();
        addPage("Bar", elements);
        options.units = Units(UnitType::DecimalInches, 2);
    }
};

// The pieces of a page on a slab of 320 by 160 cm with a row for splashes
LayoutEntity nested(const Kitchen &kitchen, std::size_t page)
{
    SlabProduct product;
    product.productUuid = "quartz";
    product.brandName = "Stonework", product.name = "Grey", product.thickness = "3 cm";
    product.description = "3 cm grey quartz";
    product.width = 320, product.height = 160;
    LayoutEntity layout;
    layout.addSlabProduct(product);
    const auto slab = SlabElement::createSlabForProduct(product);
    // The cut sheet takes its strips from this row: once a later test empties the configuration,
    // cutSheetPdf has to throw.
    slab->configuration = SlabConfiguration::ReserveSplashRow;
    const ExportJob drawn = kitchen.job();
    for (const auto &piece : numberedPieces(drawn, drawn.pages[page]))
        EXPECT_TRUE(slab->placeShape(piece, *drawn.styles, false));
    layout.slabs.push_back(slab);
    return layout;
}

using Word = std::pair<QRectF, QString>;

// Boxes are in points with y growing downwards, so a larger top() is lower on the paper. Words of
// several pages would share one list.
std::vector<Word> wordsOf(const QByteArray &pdf) // the paper comes first
{
    static const QRegularExpression paper(R"re(<page width="([\d.]+)" height="([\d.]+)">)re");
    static const QRegularExpression word(
        R"re(<word xMin="([\d.]+)" yMin="([\d.]+)" xMax="([\d.]+)" yMax="([\d.]+)">(.*)</word>)re");
    const QString found = output("pdftotext", {"-bbox", "FILE", "-"}, pdf);
    const auto size = paper.match(found);
    // The paper is an entry with an empty text, so loops over the words start at begin() + 1. If
    // its pattern is not found, its size is 0 by 0.
    std::vector<Word> words{{{0, 0, size.captured(1).toDouble(), size.captured(2).toDouble()}, {}}};
    for (const auto &match : word.globalMatch(found)) {
        const auto number = [&match](int group) { return match.captured(group).toDouble(); };
        words.push_back(
            {QRectF(QPointF(number(1), number(2)), QPointF(number(3), number(4))),
             match.captured(5).replace("&quot;", "\"")});
    }
    // Loops over the words would pass on a blank paper, so at least 17 words besides the paper's
    // entry are required.
    EXPECT_GT(words.size(), 17u);
    return words;
}

} // namespace

// 120 by 60 cm are 7200 square centimetres or 7.75 square feet. One long side makes 120 / 30.48 =
// 3.94 linear feet and one short side 1.97, so sides of equal length but different styles must not
// be added up.
TEST(Paper, PagesTellLengthsAndAreas)
{
    const QByteArray pdf = pagePdf(Bar().job(), 0).content;
    expectTexts(
        textOfPdf(pdf),
        {"47.24\"", "23.62\"", "Total area: 7.75 sq ft", "Eased And Polished: 3.94 lf",
         "Demi Bullnose: 1.97 lf", "Unfinished", "A-104 - Miller kitchen", "Bar"});
    EXPECT_TRUE(output("pdfinfo", {"FILE"}, pdf).contains("842 x 595 pts"));
    const QStringList fonts = output("pdffonts", {"FILE"}, pdf).trimmed().split('\n').mid(2);
    EXPECT_FALSE(fonts.isEmpty());
    // The "yes" behind the encoding is the column for embedding: an embedded font looks the same
    // on a computer that lacks it.
    for (const QString &font : fonts)
        EXPECT_TRUE(font.contains("OpenSans") && font.contains("Identity-H       yes")) << font.toStdString();

    Bar measured; // as it is stored
    measured.loaded.drawings[0].isNonCalibratedDrawing = false;
    measured.loaded.drawings[0].calibrationPoints.points = {{0, 0, -30}, {200, 0, -30}, {0, 200, -30}};
    expectTexts(textOfPdf(pagePdf(measured.job(), 0).content), {"47.24\"", "23.62\""});
}

TEST(Paper, ASeamIsMeasuredOnce)
{
    QByteArray seamed(kBar);
    seamed.insert(seamed.indexOf('[') + 1, R"(
        {"type":"SeamLine","edgeStyle":13,"start":{"x":150,"y":50},"end":{"x":150,"y":110},"elements":[
            {"type":"Line","edgeStyle":13,"start":{"x":150,"y":50},"end":{"x":150,"y":110}}]},)");
    const QString page = textOfPdf(pagePdf(Bar(seamed).job(), 0).content);
    expectTexts(page, {"Seam Line: 3.94 lf"}); // two edges to saw
    // The seam's 60 cm count twice in the linear feet, 120 / 30.48 = 3.94, but its length is drawn
    // once, beside those of the two short sides.
    EXPECT_EQ(page.count("23.62\""), 3) << page.toStdString();
}

// An outline of style 0 is measured if it stands alone in its DropIn, but not if it surrounds a
// cutout. Here the cutout of 70 by 40 cm gives 27.56" and 15.75", while the 29.92" and 18.50" of
// the rim of 76 by 47 cm must not appear.
TEST(Paper, ASinkTellsTheLengthsOfItsCutoutNotOfItsRim)
{
    const auto box = [](float left, float bottom, float width, float height, int style) {
        const float right = left + width, top = bottom + height;
        return Outline{
            {{left, bottom}, {right, bottom}, {right, top}, {left, top}}, {style, style, style, style}};
    };
    // `place` is pasted in front of the elements, so it has to be empty or end with a comma.
    const auto dropIn = [](const std::vector<Outline> &outlines, const QByteArray &place = {}) {
        return R"({"type":"DropIn",)" + place + R"("elements":)" + page(outlines) + '}';
    };
    const QByteArray placed = R"("initialOriginSnapPoint":{"x":150,"y":0},)";
    const Bar bar(page(
        {box(0, 0, 300, 64, 4)},
        dropIn({box(115, 12, 70, 40, 17), box(112, 9, 76, 47, 0)}, placed) + ','
            + dropIn({box(2, 6, 296, 58, 0), box(310, 0, 80, 62, 0)}) + ',' // cabinets and a range
            + dropIn({box(-100, 0, 90, 61, 0)}, placed))); // another range
    const QString told = textOfPdf(pagePdf(bar.job(), 0).content);
    expectTexts(
        told, {"27.56\"", "15.75\"", "116.54\"", "22.83\"", "31.50\"", "24.41\"", "35.43\"", "24.02\""});
    EXPECT_FALSE(told.contains("29.92\"") || told.contains("18.50\"")) << told.toStdString();
}

// Each page leaves little room for its texts. On the first one the cutout from y = 9 to 55 in a
// top 64 cm deep leaves strips of only 9 cm along both long sides.
TEST(Paper, TextsKeepClearOfEachOtherAndOfEdges)
{
    // A sink so near the edges that its lengths have no room beside it
    const Bar sink(page(
        {{{{0, 0}, {300, 0}, {300, 64}, {0, 64}}, {4, 4, 2, 4}},
         {{{110, 9}, {190, 9}, {190, 55}, {110, 55}}, {17, 17, 17, 17}}}));
    // Two splashes with a narrow gap between their ends
    const Bar splashes(page(
        {{{{0, 10}, {154, 10}, {154, 0}, {0, 0}}, {1, 4, 4, 4}},
         {{{170, 10}, {226, 10}, {226, 0}, {170, 0}}, {1, 4, 4, 4}}}));
    // A splash close above a top with a sink: their long sides have one gap for both lengths
    const Bar facing(page(
        {{{{0, 0}, {360, 0}, {360, -65}, {0, -65}}, {2, 4, 4, 4}},
         {{{140, -10}, {220, -10}, {220, -55}, {140, -55}}, {17, 17, 17, 17}},
         {{{0, 24}, {360, 24}, {360, 14}, {0, 14}}, {1, 4, 4, 4}}}));
    // The same on a slab, where each long side names its style at the place for the piece's own name
    Kitchen cut;
    cut.options.shown.edgeStyleSplashLabels = true;
    cut.loaded.drawings[1].name = "Island and its very long splash";
    cut.loaded.layouts.push_back(nested(cut, 1));
    // A length that the user has pinned to the page, and a text in its middle
    const Bar pinned(page(
        {{{{0, 0}, {300, 0}, {300, 64}, {0, 64}}, {4, 4, 4, 4}}},
        R"({"type":"AnnotationLineMeasurement","start":{"x":0,"y":30},"end":{"x":300,"y":30}},
        {"type":"Text","edgeStyle":12,"text":"Tap","textFontSize":7,"start":{"x":145,"y":34}})"));
    // Shallow steps, whose lengths have no room on a small picture
    const Bar steps(page(
        {{{{0, 0},
           {100, 0},
           {100, -5},
           {200, -5},
           {200, 0},
           {300, 0},
           {300, -65},
           {180, -65},
           {180, -70},
           {120, -70},
           {120, -65},
           {0, -65}},
          {2, 2, 2, 2, 2, 4, 4, 4, 4, 4, 4, 4}}}));
    // The gap above a top, too narrow on a small picture for the lengths of both its sides
    const Bar small(page(
        {{{{0, 0}, {320, 0}, {320, 65}, {0, 65}}, {4, 4, 2, 4}},
         {{{0, 90}, {320, 90}, {320, 100}, {0, 100}}, {1, 4, 4, 4}},
         {{{0, -400}, {240, -400}, {240, -290}, {0, -290}}, {4, 4, 4, 4}}}));
    // A strip whose short sides have no room for their lengths
    Bar strip(page({{{{0, 0}, {300, 0}, {300, 18.7f}, {0, 18.7f}}, {4, 4, 4, 4}}}));
    strip.options.units = Units(UnitType::Millimeters, 1);
    const ExportJob low = strip.job();
    const auto labelsOf = [](const ExportJob &job, PrintSlabLabelSize size) {
        return labelsPdf(job, drawingShapeLabels(job, numberedPieces(job, job.pages[0]), size), size).content;
    };
    Bar longNames;
    longNames.loaded.job.name = QString("Kitchen on the second floor of the old mill ").repeated(4);
    longNames.loaded.drawings[0].name = QString("Bar below the window ").repeated(6);
    const ExportJob named = longNames.job();
    const QByteArray papers[]
        = {pagePdf(sink.job(), 0).content,
           pagePdf(splashes.job(), 0).content,
           pagePdf(facing.job(), 0).content,
           pagePdf(small.job(), 0).content,
           pagePdf(named, 0).content,
           slabPagesPdf(cut.job(), 0).content,
           pagePdf(pinned.job(), 0).content,
           jobManifestPdf(steps.job(), 0).content,
           labelsOf(low, PrintSlabLabelSize::Size4x6),
           labelsOf(named, PrintSlabLabelSize::Size4x6)};

    for (const QByteArray &pdf : papers) {
        const std::vector<Word> words = wordsOf(pdf);
        // `other` stops at `word`, so each pair is compared once. The paper itself is left out,
        // since it would overlap with the words on it.
        for (auto word = words.begin() + 1; word != words.end(); ++word) {
            const auto &[box, text] = *word;
            EXPECT_TRUE(words.front().first.contains(box)) << text.toStdString() << " is cut off";
            // Taking 0.01 points off the top and the bottom allows for rounding where two lines
            // share a border; sideways there is no such allowance.
            for (auto other = words.begin() + 1; other != word; ++other)
                EXPECT_FALSE(box.adjusted(0, 0.01, 0, -0.01).intersects(other->first)) // lines may touch
                    << text.toStdString() << " lies on " << other->second.toStdString();
        }
    }
}

TEST(Paper, AShortSideOfASeamBesideASinkIsNamedInTheGapIfItsPieceHasNoRoom)
{
    // Each half of the sink meets the seam with two sides of 7 cm, from y = 0 to 7 and from 55 to
    // 62, which makes four names in all.
    const Bar apart(page(
        {{{{0, 0}, {180, 0}, {180, 7}, {145, 7}, {145, 55}, {180, 55}, {180, 62}, {0, 62}},
          {2, 13, 17, 17, 17, 13, 4, 4}},
         {{{330, 62}, {200, 62}, {200, 55}, {235, 55}, {235, 7}, {200, 7}, {200, 0}, {330, 0}},
          {4, 13, 17, 17, 17, 13, 2, 4}}}));
    const std::vector<Word> words = wordsOf(pagePdf(apart.job(), 0).content);
    EXPECT_EQ(std::ranges::count(words, "SEAM", &Word::second), 4);
}

TEST(Paper, AnglesStandBehindTheLengthsThatCrossAtTheirCorner)
{
    // From the corner one arm runs 5 along y and the other 5 along x and 0.1 away from the first,
    // so the angle is 90 + atan(0.1 / 5) = 91.15 degrees. The sides meeting there measure 330 - 63
    // = 267 cm, 105.12", and 250 - 63 = 187 cm, 73.62".
    const Bar corner(page(
        {{{{0, 0}, {330, 0}, {330, -63}, {63, -63}, {63, -250}, {0, -250}}, {2, 4, 4, 4, 4, 2}}},
        R"({"type":"AnnotationAngleMeasurement","origin":{"x":63,"y":-63},"radius":5,
         "start":{"x":63,"y":-68},"end":{"x":68,"y":-62.9}})"));
    const QLocale before;
    // The default locale counts for the whole process: German while the page is drawn, for decimal
    // commas, then put back for the tests that follow.
    QLocale::setDefault(QLocale(QLocale::German));
    const std::vector<Word> words = wordsOf(pagePdf(corner.job(), 0).content);
    QLocale::setDefault(before);
    const auto find = [&words](const char *text) {
        const auto found = std::ranges::find(words, text, &Word::second);
        EXPECT_FALSE(found == words.end()) << text;
        return found == words.end() ? QRectF() : found->first;
    };
    const QRectF decimals = find(",1"); // of 91,15: a slanted text falls into several words
    // As y grows downwards, the angle has to stand lower than the middle of one length and further
    // right than the middle of the other.
    EXPECT_GT(decimals.top(), find("105,12\"").center().y());
    EXPECT_GT(decimals.left(), find("73,62\"").center().x());
}

TEST(Paper, ReportsHaveAPageForEachDrawingAndNameWhatIsForReference)
{
    Kitchen kitchen;
    kitchen.loaded.drawings[1].isReferenceOnly = true;
    // pdftotext ends each page with a form feed; skipping empty parts drops the rest behind the
    // last one.
    const QStringList pages = textOfPdf(jobPdf(kitchen.job(), 0).content).split('\f', Qt::SkipEmptyParts);
    ASSERT_EQ(pages.size(), 2);
    EXPECT_FALSE(pages[0].contains("Reference only"));
    EXPECT_TRUE(pages[1].contains("Reference only"));

    kitchen.loaded.drawings.clear();
    expectTexts(textOfPdf(jobPdf(kitchen.job(), 0).content), {"A-104 - Miller kitchen"});
}

TEST(Paper, ShopSheetsNameAllThatIsCutOutOfThePage)
{
    StoredCompany company;
    Bar bar;
    // A reference, so that the id of the details set further down reaches bar.loaded, from which
    // the ExportJob is built.
    JobEntity &job = bar.loaded.job;
    job.jobStatusId = 1;
    job.edgeStyleSetId = company.stylesId;
    ASSERT_TRUE(jobs::create(company.store, job));
    JobDetailsEntity details;
    std::vector<Category> cutouts;
    for (int i = 1; i <= 20; ++i) {
        PropertyMap fields{
            {propertyNames::kRadioOption, {PropertyValueType::Text, "cutoutSink"}},
            {propertyNames::kLocation, {PropertyValueType::DrawingIds, job.drawingSequence}},
            {"brand", {PropertyValueType::Text, QString("No.%1").arg(i)}}};
        // Only the first sink has tap holes, so the "Quantity:" looked for below belongs to it.
        if (i == 1) {
            const PropertyMap holes{
                {"diameter", {PropertyValueType::Uom, UomValue{2.54f, {}}}},
                {"quantity", {PropertyValueType::Integer, 3}}};
            fields.push_back({"tapHoles", {PropertyValueType::Properties, holes}});
        }
        cutouts.push_back({"Cutout", {{"cutoutType", {PropertyValueType::Properties, fields}}}});
    }
    details.categories = JobDetailsEntity::Categories{{"Cutout", cutouts}};
    ASSERT_TRUE(jobDetails::create(company.store, job, details));
    job.jobDetailsId = details.id;
    const QByteArray pdf = shopSheet(ExportJob(bar.loaded, company.store, bar.options), 0).content;
    const QString sheet = textOfPdf(pdf);
    expectTexts(sheet, {"Job Ref: A-104", "Brand: No.1", "Brand: No.20"});
    EXPECT_EQ(sheet.count("Sink Info:"), 20);
    EXPECT_FALSE(sheet.contains("cutoutSink"));
    const std::vector<Word> words = wordsOf(pdf);
    const auto ofHoles = std::ranges::find(words, "Quantity:", &Word::second);
    const auto ofSink = std::ranges::find(words, "Brand:", &Word::second);
    ASSERT_FALSE(ofHoles == words.end());
    EXPECT_GT(ofHoles->first.left(), ofSink->first.left() + 3) << "indented";
    const auto last = std::ranges::find(words, "No.20", &Word::second);
    ASSERT_FALSE(last == words.end());
    // Twenty cutouts have to fit on the page neither by tiny type nor by running over the footer,
    // so height and lower border are both checked.
    EXPECT_GT(last->first.height(), 9) << "readable";
    EXPECT_LT(last->first.bottom(), 575) << "above the footer";
}

TEST(Paper, PicturesAreAsSharpAsPrintAndBounded)
{
    QImage image = QImage::fromData(pageJpg(Bar().job(), 0).content, "jpg");
    // At 300 dots per inch this is about 14.9 by 9.1 inches. The picture stores dots per metre,
    // 11811 for 300, hence the factor 0.0254 and the rounding.
    EXPECT_NEAR(image.width(), 4469, 1);
    EXPECT_NEAR(image.height(), 2744, 1);
    EXPECT_EQ(std::lround(image.dotsPerMeterX() * 0.0254), 300);

    // Qt refuses to decode pictures above its allocation limit; 0 lifts that limit, and does so
    // for the rest of the process.
    QImageReader::setAllocationLimit(0);
    const Bar kilometre(R"([{"type":"Line","edgeStyle":4,"start":{"x":0,"y":0},"end":{"x":100000,"y":10}}])");
    image = QImage::fromData(pageJpg(kilometre.job(), 0).content, "jpg");
    EXPECT_LE(image.width(), 16383);
    // The line joins opposite corners of its extent, so the middle pixel lies on it. Nearly white
    // there would mean that the picture shows only a part.
    EXPECT_LT(qGray(image.pixel(image.width() / 2, image.height() / 2)), 250) << "the whole page is on it";
}

TEST(Paper, LabelsFitTheirPaperAndTheirCodeCanBeRead)
{
    const Bar bar;
    const ExportJob job = bar.job();
    const QByteArray pdf
        = labelsPdf(
              job, drawingShapeLabels(job, numberedPieces(job, job.pages[0]), PrintSlabLabelSize::Size4x6),
              PrintSlabLabelSize::Size4x6)
              .content;
    EXPECT_TRUE(output("pdfinfo", {"FILE"}, pdf).contains("432 x 288 pts"));
    expectTexts(textOfPdf(pdf), {"Countertop 1 of 1", "A-104", "Bar", "Miller kitchen", "47.24\"", "EP"});
    EXPECT_FALSE(textOfPdf(pdf).contains("Slab")) << "no page knows on which one its pieces lie";
    // The lookahead lets only black and white pass: #7f7f7f would match, #000000 does not. The
    // option -i leaves pictures out of the search.
    static const QRegularExpression gray("color=\"#(?!000000|ffffff)");
    EXPECT_FALSE(output("pdftohtml", {"-xml", "-stdout", "-i", "FILE"}, pdf).contains(gray))
        << "label printers know black only: anything else comes out as dots";

    QImage printed(1218, 812, QImage::Format_RGB32); // as by a label printer of 203 dots per inch
    printed.fill(Qt::white);
    QPainter painter(&printed);
    // Labels are drawn in units of 1/96 inch: 576 * 203 / 96 = 1218 pixels, the full width of the
    // picture.
    painter.scale(203 / 96.0, 203 / 96.0);
    for (const PrintSlabLabelSize size : {PrintSlabLabelSize::Size4x6, PrintSlabLabelSize::SizeSmallEdge}) {
        PrintLabel label;
        label.shape = numberedPieces(job, job.pages[0])[0];
        painter.fillRect(QRect(0, 0, 576, 384), Qt::white);
        drawLabel(painter, job, label, size);
        QByteArray png;
        QBuffer buffer(&png);
        printed.save(&buffer, "png");
        // The first -S option turns all kinds of codes off and the second turns QR codes on again,
        // so no other pattern can be read as a code. trimmed() removes the line end.
        EXPECT_EQ(
            output("zbarimg", {"--quiet", "--raw", "-Sdisable", "-Sqrcode.enable", "FILE"}, png).trimmed(),
            job.options.labelText);
    }
}

TEST(Paper, BacksplashesStandAsOnTheCountertop)
{
    // Five first sides times seven turns are 35 cases, and in each of them the splash has to be
    // levelled the same way.
    for (int first = 0; first < 5; ++first) // of its sides; the second one is polished
        for (const double turn : {0.0, 0.3, 1.2, 1.9, 3.1, 4.4, 5.5}) {
            Outline top{{{0, 0}, {200, 0}, {200, 60}, {0, 60}}, {4, 4, 2, 4}};
            Outline splash{
                {{0, 62.5f}, {200, 62.5f}, {200, 72.5f}, {70, 72.5f}, {0, 72.5f}}, {1, 4, 1, 1, 1}};
            std::ranges::rotate(splash.corners, splash.corners.begin() + first);
            // Rotated by the same count as the corners, so each side keeps its style: with first =
            // 1 the corners start at (200, 62.5) and the styles with 4.
            std::ranges::rotate(splash.edgeStyles, splash.edgeStyles.begin() + first);
            for (Points *corners : {&top.corners, &splash.corners})
                for (Point &corner : *corners)
                    corner = corner.rotated(turn);
            const Bar bar(page({splash, top}));
            const ExportJob job = bar.job();
            const auto pieces = numberedPieces(job, job.pages[0]);
            ASSERT_EQ(pieces.size(), 2u);
            const auto &piece = pieces[pieces[0]->isBacksplashShape ? 0 : 1];
            const auto level = levelledPiece(*piece, *job.styles);
            const auto end = std::ranges::find(level->unfinishedOutline, 4, &Element::edgeStyle);
            // The polished end was at x = 200 before the turn and has to be there again, not at
            // the other end.
            EXPECT_NEAR((*end)->start().x, 200, 0.01) << first << ", turned by " << turn;
        }
}

TEST(Paper, OutlinesForReferenceAreNoPieces)
{
    Bar bar;
    for (const ElementPtr &line : bar.loaded.drawings[0].elements)
        line->edgeStyle = 0;
    const ExportJob job = bar.job();
    EXPECT_TRUE(numberedPieces(job, job.pages[0]).empty());
}

TEST(Paper, ManifestsContinueOnNewPages)
{
    Kitchen kitchen;
    // A copy and not a reference, since push_back may move the drawings to new memory.
    const DrawingEntity island = kitchen.loaded.drawings[1];
    for (int i = 0; i < 15; ++i) {
        kitchen.loaded.drawings.push_back(island);
        kitchen.loaded.drawings.back().id = QUuid::createUuid();
        kitchen.loaded.job.drawingSequence << kitchen.loaded.drawings.back().id;
    }
    const QStringList pages
        = textOfPdf(jobManifestPdf(kitchen.job(), 0).content).split('\f', Qt::SkipEmptyParts);
    ASSERT_EQ(pages.size(), 2);
    // One piece of the first drawing and two of each of the 1 + 15 islands make 33: 17 countertops
    // and 16 backsplashes.
    expectTexts(pages[0], {"Pieces: 33", "Countertops 17", "Kitchen - 1 of 1", "Page 1 of 2"});
    expectTexts(pages[1], {"Backsplashes 16", "Page 2 of 2"});
    EXPECT_FALSE(pages[1].contains("Pieces:"));

    const Bar empty("[]");
    expectTexts(textOfPdf(jobManifestPdf(empty.job(), 0).content), {"Pieces: 0", "Page 1 of 1"});
}

TEST(Paper, ManifestsListEachPieceOnceAndNameCopiesOfPagesApart)
{
    Kitchen kitchen;
    std::vector<DrawingEntity> &pages = kitchen.loaded.drawings;
    const auto copyIsland = [&] {
        pages.push_back(pages[1].duplicate());
        pages.back().id = QUuid::createUuid();
    };
    copyIsland();
    copyIsland();
    pages.back().isCNCSawPage = true;
    // The first drawing, the island and its first copy make 1 + 2 + 2 = 5 pieces; the copy marked
    // isCNCSawPage adds none to them.
    expectTexts(
        textOfPdf(jobManifestPdf(kitchen.job(), 0).content),
        {"Pieces: 5", "Kitchen - 1 of 1", "Island (P2) - 1 of 1", "Island (P3) - 1 of 1"});
    // Left as the only page, the marked copy does have its two pieces counted.
    pages.erase(pages.begin(), pages.end() - 1);
    expectTexts(textOfPdf(jobManifestPdf(kitchen.job(), 0).content), {"Pieces: 2"});
}

TEST(Paper, APieceHasOneNameOnAllPapersOfAJob)
{
    Kitchen kitchen;
    kitchen.loaded.layouts.push_back(nested(kitchen, 1));
    // Makes the job anew on each call, so later changes show. A name counted twice is meant to
    // stand once on each of the two papers.
    const auto names = [&] {
        const ExportJob job = kitchen.job();
        return textOfPdf(jobManifestPdf(job, 0).content) + textOfPdf(slabPagesPdf(job, 0).content);
    };
    EXPECT_EQ(names().count("Island - 1 of 2"), 2);
    EXPECT_EQ(names().count("Island - 2 of 2"), 2);
    const auto splashes = piecesForLabels(kitchen.job(), PrintSlabLabelSize::Size3x4);
    ASSERT_EQ(splashes.size(), 1u);
    EXPECT_EQ(splashes[0]->partSequence, 2);
    kitchen.loaded.drawings[1].elements.front()->setEdgeStyle(2); // the slab holds another piece now
    // The layout was nested before the change and is not nested again, so the two papers no longer
    // share this name.
    EXPECT_EQ(names().count("Island - 2 of 2"), 1);
}

TEST(Paper, NamesOfPiecesStandOnTheStone)
{
    // The middle of the top, (150, 32), lies in the cutout from (80, 9) to (220, 55), so a name
    // centred there would stand over the hole.
    Bar sink(page(
        {{{{0, 0}, {300, 0}, {300, 64}, {0, 64}}, {4, 4, 4, 4}},
         {{{80, 9}, {220, 9}, {220, 55}, {80, 55}}, {17, 17, 17, 17}}}));
    sink.loaded.layouts.push_back(nested(sink, 0));
    const auto &slab = *sink.loaded.layouts.front().slabs.front();
    const Rect hole = boundingBoxOf(slab.shapes.at(0)->unfinishedCutouts);
    const QTransform toPaper = fitOnPaper(slab.physicalRectangle, {0, 0, 842, 575});
    const std::vector<Word> words = wordsOf(slabPagesPdf(sink.job(), 0).content);
    const auto name = std::ranges::find(words, "Bar", &Word::second);
    ASSERT_FALSE(name == words.end());
    EXPECT_FALSE(
        toPaper.mapRect(QRectF(hole.left, hole.top, hole.width(), hole.height())).intersects(name->first));
}

TEST(Paper, NumbersKeepTheirOrderBehindNamesReadFromTheRight)
{
    Bar bar;
    bar.loaded.job.reference.clear();
    bar.loaded.drawings[0].name = QString::fromUtf8("מטבח");
    bar.loaded.layouts.push_back(nested(bar, 0));
    const QByteArray pdf = slabPagesPdf(bar.job(), 0).content;
    const std::vector<Word> words = wordsOf(pdf);
    // A missing word gives -1, so the comparison of "1" with 0 fails instead of passing unnoticed.
    const auto leftOf = [&words](const char *text) {
        const auto word = std::ranges::find(words, text, &Word::second);
        return word == words.end() ? -1 : word->first.left();
    };
    EXPECT_GT(leftOf("1"), 0);
    EXPECT_LT(leftOf("1"), leftOf("of"));
    // Only spaces may precede the job's name on its line, so no separator is left over from the
    // empty reference.
    EXPECT_TRUE(textOfPdf(pdf).contains(QRegularExpression("\n *Miller kitchen"))) << "without a reference";
}

TEST(Paper, SlabsShowTheirPiecesAndTheSawGetsItsStrips)
{
    Kitchen kitchen;
    kitchen.options.units = Units(UnitType::Centimeters, 1);
    LayoutEntity layout = nested(kitchen, 1);
    // The copy comes first and is marked as deleted; a paper that ignored the mark would get a
    // second page and a second form feed.
    layout.slabs.insert(layout.slabs.begin(), std::make_shared<SlabElement>(*layout.slabs.front()));
    layout.slabs.front()->isDeleted = true;
    const ExportJob drawn = kitchen.job();
    layout.unassignedSlabShapes = numberedPieces(drawn, drawn.pages[0]);
    // A name made with this total would end in " of 0", which a check below rules out.
    layout.unassignedSlabShapes[0]->totalParts = 0; // too large for any slab since it was drawn
    kitchen.loaded.layouts.push_back(layout);
    const ExportJob job = kitchen.job();

    const QString slabs = textOfPdf(slabPagesPdf(job, 0).content);
    EXPECT_EQ(slabs.count('\f'), 1);
    expectTexts(slabs, {"3 cm grey quartz", "Island - 1 of 2", "1 of 1"});
    expectTexts(
        textOfPdf(layoutManifestPdf(job, 0).content), {"Pieces: 3", "Countertops 2", "Backsplashes 1"});
    EXPECT_FALSE(textOfPdf(layoutManifestPdf(job, 0).content).contains(" of 0"));
    expectTexts(
        textOfPdf(cutSheetPdf(job, 0).content),
        {"Pieces: 1", "Strip #1: 10.0 cm / 3 cm Stonework \"Grey\" / 140.0 cm", "1 of 1"});
    // back() is the slab in use, since the deleted copy was inserted in front of it.
    kitchen.loaded.layouts.front().slabs.back()->configuration = {};
    EXPECT_ANY_THROW(cutSheetPdf(kitchen.job(), 0)) << "a sheet without strips is of no use";
}
