/*
 * Prints randomly built kitchens on every kind of paper and has pdftotext tell where each word
 * lies, to find words that overlap. RandomPage draws the tops, the first case lays their pieces on
 * slabs, and expectWordsApart compares the words page by page. A last case prints one fixed piece
 * and looks for the lengths on its label. The kitchens depend only on their seed, so a failure can
 * be repeated from the name it reports.
 */
#include "exchange/JobPdf.h"
#include "exchange/LabelPage.h"
#include "exchange/Manifest.h"
#include "exchange/SlabPages.h"

#include "Kitchen.h"
#include "OtherPrograms.h"
#include "shapes/Page.h"
#include "shapes/SlabBuilder.h"

#include <QRegularExpression>

using namespace vardel;

namespace {

constexpr int kCutout = 17;

// Tops with sinks, hobs, seams and splashes, one above the other
class RandomPage
{
public:
    explicit RandomPage(unsigned seed)
        : _random(seed)
    {
        for (auto tops = 1 + _random() % 3; tops > 0; --tops) {
            const float depth = number(60, 66);
            // Each kind is equally likely: a third are straight, and the remaining two thirds are
            // split evenly between corners and islands.
            if (isOneOf(3))
                addStraight(depth);
            else if (isOneOf(2))
                addCorner(depth);
            else
                addIsland();
            // _y is the lower edge of the next top. Each method moves it past what it drew, and
            // this adds the gap that keeps the tops apart.
            _y += number(12, 60);
        }
    }

    ElementList elements;

private:
    float number(float least, float most) // to the millimeter
    {
        // Lengths are in centimeters, so one decimal is a millimeter: 61.234 becomes 612 and then
        // 61.2.
        return std::round(std::uniform_real_distribution<float>(least, most)(_random) * 10) / 10;
    }
    bool isOneOf(unsigned count) { return _random() % count == 0; }

    void addHole(Point middle)
    {
        const bool isSink = isOneOf(2);
        const float x = isSink ? number(17, 40) : number(28, 45), y = isSink ? number(18, 23) : 24.5f;
        const float left = middle.x - x, right = middle.x + x, bottom = middle.y - y, top = middle.y + y;
        add(elements,
            isOneOf(2) ? rectangle(left, bottom, right, top, kCutout)
                       : roundedRectangle(left, bottom, right, top, 1.5f, kCutout));
        if (!isSink)
            return;
        // The center lies one radius above the cutout, so the circle touches its upper edge.
        elements.push_back(std::make_shared<EllipseElement>(Point(middle.x, top + 3.5f), 0.f, 3.5f, 3.5f));
        as<EllipseElement>(elements.back())->createArcElements();
        elements.back()->setEdgeStyle(kCutout);
    }

    void addStraight(float depth)
    {
        const float length = number(120, 420), top = _y + depth;
        add(elements, chain({{0, top}, {0, _y}, {length, _y}, {length, top}}));
        add(elements, chain({{length, top}, {0, top}}, kWall));
        addHole({length * 0.3f, _y + depth / 2});
        // Two holes are 0.4 of the length apart, more than 100 here. Each reaches at most 45 from
        // its middle, so they can't meet.
        if (length > 250)
            addHole({length * 0.7f, _y + depth / 2});
        _y = top;
        if (!isOneOf(3))
            return;
        add(elements, chain({{0, top + 8}, {length, top + 8}}, kSplashEdge));
        add(elements, chain({{length, top + 8}, {length, top + 18}, {0, top + 18}, {0, top + 8}}));
        // 8 of gap and 10 of height, so the next top starts above the splash.
        _y += 18;
    }

    void addCorner(float depth)
    {
        const float width = number(170, 420), top = _y + number(150, 300), front = _y + depth;
        add(elements, chain({{0, top}, {depth, top}, {depth, front}, {width, front}, {width, _y}}));
        add(elements, chain({{width, _y}, {0, _y}, {0, top}}, kWall));
        if (isOneOf(2)) { // half a sink in either piece
            // The cutout starts half its width before the seam, which leaves 8 to 30 between it
            // and the inner corner.
            const float half = number(20, 42), seam = depth + half + number(8, 30), below = number(6, 11);
            const auto line = std::make_shared<SeamLineElement>(kSeamEdge);
            *line->elements() = chain({{seam, _y}, {seam, front}}, kSeamEdge);
            line->finalizeGeometry();
            elements.push_back(line);
            const float bottom = _y + below, bowl = number(30, 46);
            add(elements, rectangle(seam - half, bottom, seam + half, bottom + bowl, kCutout));
        } else if (width > 230) {
            addHole({(width + depth) / 2, _y + depth / 2});
        }
        _y = top;
    }

    void addIsland()
    {
        const float width = number(100, 320), depth = number(60, 120);
        add(elements, rectangle(0, _y, width, _y + depth));
        if (isOneOf(2))
            addHole({width / 2, _y + depth / 2});
        _y += depth;
    }

    std::mt19937 _random;
    float _y = 0;
};

// The inner part of each word, since letters do not fill their boxes
std::vector<std::pair<QRectF, QString>> wordsOf(const QString &page)
{
    static const QRegularExpression word(
        R"re(<word xMin="([-\d.]+)" yMin="([-\d.]+)" xMax="([-\d.]+)" yMax="([-\d.]+)">(.*)</word>)re");
    std::vector<std::pair<QRectF, QString>> words;
    for (const auto &match : word.globalMatch(page)) {
        const auto number = [&match](int group) { return match.captured(group).toDouble(); };
        const QRectF box(QPointF(number(1), number(2)), QPointF(number(3), number(4)));
        // Takes 15 percent of the shorter side off all around: a box of 40 by 10 loses 1.5 on each
        // side and keeps 37 by 7.
        const double rim = 0.15 * std::min(box.width(), box.height());
        words.emplace_back(box.adjusted(rim, rim, -rim, -rim), match.captured(5));
    }
    return words;
}

void expectWordsApart(const QByteArray &pdf, const std::string &paper)
{
    std::size_t count = 0;
    // Positions start anew on each page, so only words of the same page may be compared. What
    // follows the last closing tag holds no words.
    for (const QString &page : output("pdftotext", {"-bbox", "FILE", "-"}, pdf).split("</page>")) {
        const auto words = wordsOf(page);
        count += words.size();
        for (auto word = words.begin(); word != words.end(); ++word)
            for (auto other = words.begin(); other != word; ++other)
                EXPECT_FALSE(word->first.intersects(other->first))
                    << word->second.toStdString() << " lies on " << other->second.toStdString() << " on "
                    << paper;
    }
    // Keeps a paper without readable words from passing, as there would be nothing to overlap.
    EXPECT_GT(count, 5u) << paper;
}

} // namespace

TEST(PaperNumbers, NoneLiesOnAnotherOnAnyPaper)
{
    constexpr UnitType kUnits[]
        = {UnitType::Millimeters, UnitType::Inches, UnitType::Centimeters, UnitType::DecimalInches};
    SlabProduct slab;
    slab.productUuid = "quartz", slab.name = "Grey";
    slab.width = 320, slab.height = 160;
    for (unsigned seed = 1; seed <= 16; ++seed) {
        Kitchen kitchen;
        kitchen.loaded.drawings.clear();
        DrawingEntity &page = kitchen.addPage("Kitchen", "[]");
        page.elements = RandomPage(seed).elements;
        page.finalizeForRendering();
        // 16 seeds over four units give each unit four kitchens, beginning with inches for seed 1.
        kitchen.options.units = Units(kUnits[seed % 4], 1);
        LayoutEntity layout;
        layout.addSlabProduct(slab);
        // The pieces must be numbered before they can be laid on a slab, which takes a job without
        // the layout. The one printed below is made afterwards and includes it.
        const ExportJob drawn = kitchen.job();
        layoutShapesOnSlab(layout, slab, numberedPieces(drawn, drawn.pages[0]), {drawn.pages, *drawn.styles});
        kitchen.loaded.layouts.push_back(layout);

        const ExportJob job = kitchen.job();
        const std::string name = "a paper of kitchen " + std::to_string(seed) + ": ";
        expectWordsApart(pagePdf(job, 0).content, name + "page");
        expectWordsApart(shopSheet(job, 0).content, name + "shop sheet");
        expectWordsApart(jobManifestPdf(job, 0).content, name + "manifest");
        if (!layout.slabs.empty())
            expectWordsApart(slabPagesPdf(job, 0).content, name + "slabs");
        for (const auto size :
             {PrintSlabLabelSize::Size4x6, PrintSlabLabelSize::Size3x4, PrintSlabLabelSize::SizeSmallEdge})
            if (const PrintLabels labels = drawingShapeLabels(job, piecesForLabels(job, size), size);
                !labels.empty())
                expectWordsApart(
                    labelsPdf(job, labels, size).content, name + "labels " + std::to_string(int(size)));
    }
}

TEST(PaperNumbers, ALabelTellsTheSizesOfHalfASink)
{
    Kitchen kitchen;
    kitchen.loaded.drawings.clear();
    kitchen.options.units = Units(UnitType::Millimeters, 0);
    DrawingEntity &page = kitchen.addPage("Corner", "[]");
    // The notch from (150, 9) to (190, 53) is open towards x = 190, where the other half of the
    // sink would follow. It gives 190 - 150 = 40 and 53 - 9 = 44, printed in millimeters as 400
    // and 440, with 9 beside it as 90. The inner sides give 248 - 62 = 186 and 190 - 62 = 128.
    page.elements = closed(
        {{0, 0},
         {0, 248},
         {62, 248},
         {62, 62},
         {190, 62},
         {190, 53},
         {150, 53},
         {150, 9},
         {190, 9},
         {190, 0}});
    page.finalizeForRendering();
    const ExportJob job = kitchen.job();
    constexpr auto kSize = PrintSlabLabelSize::Size4x6;
    const QByteArray label
        = labelsPdf(job, drawingShapeLabels(job, piecesForLabels(job, kSize), kSize), kSize).content;
    expectWordsApart(label, "the label");
    // Split into whole words, since 90 would otherwise be found inside 1900 as well.
    const QStringList words = output("pdftotext", {"FILE", "-"}, label).split(QRegularExpression("\\s+"));
    for (const char *length : {"2480", "1900", "1860", "1280", "620", "400", "440", "90"})
        EXPECT_TRUE(words.contains(length)) << length;
}
