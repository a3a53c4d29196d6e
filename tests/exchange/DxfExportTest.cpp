/*
 * Writes pages and slab layouts as DXF and has a foreign reader tell what is in them. A typical
 * test adds a page from JSON to a Kitchen, exports it and searches the lines that readByOthers
 * prints. Drawings are in centimeters and the file in the unit of the options, so the expected
 * coordinates depend on both. One test takes the way back through the DXF import, and the last
 * three unpack the archive made for saws.
 */
#include "exchange/OutputFile.h"
#include "exchange/Zip.h"
#include "exchange/dxf/DxfImport.h"
#include "exchange/dxf/PageDxf.h"
#include "exchange/dxf/SawFiles.h"
#include "model/elements/TextElement.h"
#include "shapes/ShapeBuilder.h"

#include "Kitchen.h"
#include "OtherPrograms.h"

using namespace vardel;

namespace {

// A CAD library reads the file, repairs nothing and tells what it holds.
QStringList readByOthers(const QByteArray &dxf)
{
    static const char *script = R"(
import sys, ezdxf, ezdxf.path
doc = ezdxf.readfile(sys.argv[1])
audit = doc.audit()
print(doc.dxfversion, 'unit', doc.header['$INSUNITS'], 'errors', len(audit.errors), 'repaired', len(audit.fixes),
      'dimension text', round(doc.dimstyles.get('Standard').dxf.dimtxt, 2))
print('layers', *[layer.dxf.name for layer in doc.layers][:6])
ends = [end for e in doc.modelspace().query('LINE') for end in (e.dxf.start, e.dxf.end)]
ends += [end for e in doc.modelspace().query('ARC') for end in (e.start_point, e.end_point)]
print('loose ends', sum(all(a is b or a.distance(b) > 1e-7 for b in ends) for a in ends))
at = lambda point: '%.2f,%.2f' % (point[0], point[1])
for e in doc.modelspace():
    kind = e.dxftype()
    if kind == 'LINE': print(kind, e.dxf.layer, at(e.dxf.start), at(e.dxf.end))
    elif kind == 'TEXT': print(kind, e.dxf.text, at(e.dxf.insert), '%.2f' % e.dxf.height)
    elif kind == 'ARC': print(kind, at(e.start_point), at(e.end_point), 'around', at(e.dxf.center))
    elif kind == 'DIMENSION': print(kind, e.dxf.text, len(list(doc.blocks[e.dxf.geometry])), round(float(e.get_measurement())))
    elif kind == 'POLYLINE':
        points = list(ezdxf.path.make_path(e).flattening(0.0001))
        print(kind, e.dxf.layer, round(sum(a.x * b.y - b.x * a.y for a, b in zip(points, points[1:])) / 2))
    else: print(kind)
)";
    return output("/usr/bin/python3", {"-c", script, "FILE"}, dxf).trimmed().split('\n');
}

// A piece of 120 by 60 cm whose corner is at (100, 50) and not at the origin. The legs of the
// angle end at (120, 50) and (110, 67.3205), and atan(17.3205 / 10) is 60 degrees.
constexpr const char *kBar = R"([
    {"type":"Line","edgeStyle":4,"start":{"x":100,"y":50},"end":{"x":220,"y":50}},
    {"type":"Line","edgeStyle":15,"start":{"x":220,"y":50},"end":{"x":220,"y":110}},
    {"type":"Line","edgeStyle":2,"start":{"x":220,"y":110},"end":{"x":100,"y":110}},
    {"type":"Line","edgeStyle":7,"start":{"x":100,"y":110},"end":{"x":100,"y":50}},
    {"type":"Text","edgeStyle":12,"text":"Bar\r\ntop","textFontSize":5,"start":{"x":110,"y":100}},
    {"type":"AnnotationLineMeasurement","edgeStyle":12,"start":{"x":130,"y":80},"end":{"x":190,"y":80}},
    {"type":"AnnotationAngleMeasurement","edgeStyle":12,"origin":{"x":100,"y":50},"radius":20,
     "start":{"x":120,"y":50},"end":{"x":110,"y":67.3205}}])";

} // namespace

TEST(DxfExport, OtherProgramsReadAPageWithItsLengthsTextsAndLayers)
{
    Kitchen kitchen;
    // A Kitchen comes with two pages, so the one added here has index 2.
    kitchen.addPage("Bar", kBar);
    kitchen.options.units = Units(UnitType::Millimeters, 1);
    const QByteArray dxf = pageDxf(kitchen.job(), 2).content;
    const QStringList found = readByOthers(dxf);
    EXPECT_EQ(found[0], "AC1027 unit 4 errors 0 repaired 0 dimension text 26.25");
    // After layer 0 they follow the numbers of the edge styles in kBar: 2, 4, 7, 12 and 15.
    EXPECT_EQ(
        found[1], "layers 0 UNFINISHED EASED_AND_POLISHED DEMI_BULLNOSE DEFAULT_TEXT EASED_AND_TEXTURED");
    // Corner (100, 50) becomes the origin and a centimeter ten units, so the left edge from (100,
    // 110) starts at y = (110 - 50) * 10 = 600. The line break splits the text into two entities,
    // 44.63 apart.
    for (const char *expected :
         {"LINE EASED_AND_POLISHED 0.00,0.00 1200.00,0.00", "LINE DEMI_BULLNOSE 0.00,600.00 0.00,0.00",
          "TEXT Bar 100.00,453.54 26.25", "TEXT top 100.00,408.91 26.25"})
        EXPECT_TRUE(found.contains(expected)) << expected << " is missing in:\n"
                                              << found.join('\n').toStdString();
    // The measured line runs from x = 130 to 190, which is 60 cm or 600 mm. The pattern in the
    // next check wants exactly 60 as the last word, which fits the angle and not this length.
    EXPECT_FALSE(found.filter("DIMENSION 600").isEmpty()) << found.join('\n').toStdString();
    EXPECT_EQ(found.filter(QRegularExpression("^DIMENSION .* 60$")).size(), 1)
        << found.join('\n').toStdString();

    for (const auto &[unit, code, length] :
         {std::tuple(UnitType::Centimeters, "unit 5", "120.00,0.00"),
          std::tuple(UnitType::Inches, "unit 1", "47.24,0.00")}) {
        kitchen.options.units = Units(unit);
        const QStringList other = readByOthers(pageDxf(kitchen.job(), 2).content);
        EXPECT_TRUE(other[0].contains(code)) << other[0].toStdString();
        EXPECT_FALSE(other.filter(length).isEmpty()) << other.join('\n').toStdString();
    }
}

// In single precision they ended up to half a millimeter beside them. Those that nearly close lay apart.
TEST(DxfExport, NearlyStraightAndNearlyClosedArcsLieInTheirPlaces)
{
    Kitchen kitchen;
    kitchen.options.units = Units(UnitType::Millimeters);
    // With a radius of 150000 the first arc rises only 150 * 150 / (2 * 150000) = 0.075 cm above
    // the line between its ends. The second leaves a gap of 0.0002 cm, which vanishes in the two
    // decimals printed.
    kitchen.addPage("Wall", R"([
        {"type":"Line","edgeStyle":4,"start":{"x":310,"y":0},"end":{"x":10,"y":0}},
        {"type":"Arc","edgeStyle":2,"origin":{"x":160,"y":-149939.93},"radius":150000,
         "start":{"x":310,"y":60},"end":{"x":10,"y":60}},
        {"type":"Arc","edgeStyle":7,"origin":{"x":100.7,"y":30.3},"radius":20,
         "start":{"x":120.7,"y":30.3001},"end":{"x":120.7,"y":30.2999}},
        {"type":"Arc","edgeStyle":4,"origin":{"x":200,"y":30},"radius":30,
         "start":{"x":200,"y":60},"end":{"x":200.5,"y":-0.1}}])");
    const QStringList found = readByOthers(pageDxf(kitchen.job(), 2).content);
    // The ends are kept and the center gives way. In the last arc it moves from y = 300 to 299.48,
    // where both ends are 300.52 away: 600 - 299.48, and the root of 5 * 5 + 300.48 * 300.48.
    EXPECT_EQ(
        found.filter("ARC").join(' ').toStdString(),
        "ARC 3100.00,600.00 100.00,600.00 around 1600.00,-1499399.37 "
        "ARC 1207.00,303.00 1207.00,303.00 around 1007.00,303.00 "
        "ARC 2000.00,600.00 2005.00,-1.00 around 2000.00,299.48"); // its end lies beside its circle
}

// A small circle is told by its four sides, as on the screen; names for paper leave them out.
TEST(DxfExport, NamesTheEdgesThatHaveANameOnTheScreen)
{
    Kitchen kitchen;
    kitchen.addPage("Sink", R"([
        {"type":"Ellipse","edgeStyle":4,"origin":{"x":0,"y":0},"width":30,"height":30,"angle":0}])");
    kitchen.options.shown.edgeStyleLabels = true;
    EXPECT_EQ(readByOthers(pageDxf(kitchen.job(), 2).content).filter("TEXT EP").size(), 4);
}

TEST(DxfExport, TellsWhichEdgesAreMissingSinceTheyAreHiddenOnTheScreen)
{
    Kitchen kitchen;
    // Without an edge of style 0 on the page, the case that hides 0 would show no more than the
    // case with 7.
    kitchen.loaded.drawings[0].elements.front()->setEdgeStyle(0);
    const std::pair<int, const char *> cases[]
        = {{2, "hidden edges (Unfinished)"}, {0, ""}, {7, ""}}; // those for reference, and of no edge here
    for (const auto &[hidden, missing] : cases) {
        // Each round needs new settings, since toggling would otherwise add to what the round
        // before has hidden.
        AppSettings settings;
        settings.designerTemplate.toggleEdgeStyleShowing(hidden);
        kitchen.options = ExportOptions(settings);
        EXPECT_EQ(pageDxf(kitchen.job(), 0).missing.join(", "), missing) << hidden;
    }
}

TEST(DxfExport, WhatGoesOutComesBack)
{
    Kitchen kitchen;
    // DXF text uses %% for codes, %%d being the degree sign, and ^J for a line break. Here these
    // characters are meant literally and have to survive both the writer and the reader.
    kitchen.addPage(
        "Signs", R"([{"type":"Text","edgeStyle":12,"text":"%%%d °Ø% ^ ^J","start":{"x":5,"y":9}}])");
    const ExportJob job = kitchen.job();
    const QString path = kitchen.folder.filePath("kitchen.dxf");
    QFile file(path);
    const auto readBack = [&](int page) {
        EXPECT_TRUE(file.open(QFile::WriteOnly));
        file.write(pageDxf(job, page).content);
        file.close();
        const DxfChoices choices(job.options.units, analyzeDxfFiles({path}, job.styles));
        return readDxfFile(path, job.styles, choices);
    };
    const auto signs = readBack(2);
    ASSERT_TRUE(signs && signs->page.elements.size() == 1);
    EXPECT_EQ(as<TextElement>(signs->page.elements[0])->text, "%%%d °Ø% ^ ^J");

    const auto read = readBack(0);
    ASSERT_TRUE(read) << read.message.toStdString();
    // The texts are taken out of a copy of the list, and the rest is compared by position. So the
    // reader has to return these elements first and in the order drawn; it may return more after
    // them.
    ElementList drawn = job.pages[0].elements;
    std::erase_if(drawn, [](const ElementPtr &element) { return element->type() == ElementType::Text; });
    ASSERT_GE(read->page.elements.size(), drawn.size());
    for (std::size_t i = 0; i < drawn.size(); ++i) {
        const Element &copy = *read->page.elements[i];
        EXPECT_EQ(copy.type(), drawn[i]->type()) << i;
        EXPECT_EQ(copy.edgeStyle, drawn[i]->edgeStyle) << i;
        EXPECT_NEAR(copy.length(), drawn[i]->length(), 0.01) << i;
        EXPECT_TRUE(copy.mid().closeTo(drawn[i]->mid(), 0.01)) << i;
    }
}

TEST(DxfExport, SawsGetEachSlabAndAllOfThem)
{
    Kitchen kitchen;
    LayoutEntity &layout = kitchen.loaded.layouts.emplace_back();
    layout.id = QUuid::createUuid();
    const ExportJob pages = kitchen.job();
    layout.slabs.push_back(std::make_shared<SlabElement>());
    // A deleted slab gets no file: the two pages give two slabs, and with the file for all of them
    // that makes 3. The first name has number 1 although the deleted slab stands before it.
    layout.slabs.back()->isDeleted = true;
    for (const DrawingEntity &page : pages.pages) {
        const auto slab = std::make_shared<SlabElement>();
        slab->width = 320, slab->height = 300;
        slab->shapes = numberedPieces(pages, page);
        layout.slabs.push_back(slab);
    }
    const ExportedFile archive = sawFiles(kitchen.job(), 0);
    EXPECT_TRUE(archive.missing.isEmpty()) << archive.missing.join(' ').toStdString();
    const QString path = kitchen.folder.filePath("saw.zip");
    QFile file(path);
    ASSERT_TRUE(file.open(QFile::WriteOnly));
    file.write(archive.content);
    file.close();
    ZipReader zip(path);
    ASSERT_EQ(zip.count(), 3);
    EXPECT_TRUE(zip.name(0).contains("_1_slab")) << zip.name(0).toStdString();
    for (int i = 0; i < zip.count(); ++i) {
        const QStringList found = readByOthers(zip.read(i));
        EXPECT_TRUE(found[0].contains("errors 0 repaired 0")) << zip.name(i).toStdString();
        EXPECT_TRUE(found.contains("loose ends 0")) << found.filter("loose").join(' ').toStdString();
        EXPECT_FALSE(found.filter("POLYLINE").isEmpty() && found.filter("LINE ").isEmpty())
            << zip.name(i).toStdString();
    }
}

TEST(DxfExport, OutlinesInOnePieceRunAgainstTheClock)
{
    Kitchen kitchen;
    kitchen.options.units = Units(UnitType::Centimeters);
    kitchen.options.usesPolylines = true;
    kitchen.addPage("Table", R"([
        {"type":"Ellipse","edgeStyle":4,"origin":{"x":0,"y":0},"width":200,"height":100,"angle":0},
        {"type":"Ellipse","edgeStyle":4,"origin":{"x":300,"y":0},"width":120,"height":120,"angle":0}])");
    // These edges run clockwise, up the left side and back along the bottom, so the exported
    // outline has to be turned round to get a positive area.
    kitchen.addPage("Askew, so that the outline begins with the rounding", R"([
        {"type":"Line","edgeStyle":4,"start":{"x":0,"y":0},"end":{"x":-1,"y":50}},
        {"type":"Arc","edgeStyle":4,"origin":{"x":9,"y":50},"radius":10,"angleStart":1.5707963,
         "angleEnd":3.1415927,"start":{"x":9,"y":60},"end":{"x":-1,"y":50}},
        {"type":"Line","edgeStyle":4,"start":{"x":9,"y":60},"end":{"x":120,"y":60}},
        {"type":"Line","edgeStyle":4,"start":{"x":120,"y":60},"end":{"x":120,"y":0}},
        {"type":"Line","edgeStyle":4,"start":{"x":120,"y":0},"end":{"x":0,"y":0}}])");
    const ExportJob job = kitchen.job();
    const auto slab = std::make_shared<SlabElement>();
    for (const DrawingEntity &page : job.pages)
        for (const auto &piece : numberedPieces(job, page))
            slab->shapes.push_back(piece);
    kitchen.loaded.layouts.emplace_back().slabs.push_back(slab);
    const ExportedFile archive = sawFiles(kitchen.job(), 0);
    const QString path = kitchen.folder.filePath("saw.zip");
    ASSERT_TRUE(writeFile(path, archive.content));
    const QByteArray saw = ZipReader(path).read(0);
    // Group code 42 is the bulge of a polyline vertex, and a straight side needs none.
    EXPECT_FALSE(saw.contains("\n42\n0.0\n")) << "a straight side with a bow";
    QStringList areas;
    for (const QString &outline : readByOthers(saw).filter("POLYLINE DIMENSIONS"))
        areas << outline.section(' ', -1);
    areas.sort();
    // Sorted as text, so 1400 stands after 11311. The oval is pi * 100 * 50 = 15708. The askew
    // piece would be 7235 with a sharp corner; the rounding of radius 10 takes away 100 - 78.54,
    // which leaves 7214.
    EXPECT_EQ(areas.join(' '), "11311 1400 15708 16200 28222 7214"); // circle, splash, oval, island, L, askew
}

TEST(DxfExport, NoHoleIsMissingInSplashesAndInWhatLiesOnNoSlab)
{
    Kitchen kitchen;
    const QByteArray hole = R"(
        {"type":"Line","edgeStyle":17,"start":{"x":40,"y":3},"end":{"x":50,"y":3}},
        {"type":"Line","edgeStyle":17,"start":{"x":50,"y":3},"end":{"x":50,"y":7}},
        {"type":"Line","edgeStyle":17,"start":{"x":50,"y":7},"end":{"x":40,"y":7}},
        {"type":"Line","edgeStyle":17,"start":{"x":40,"y":7},"end":{"x":40,"y":3}},)";
    // Each call adds a page and then asks for a fresh job, whose last page is the new one. The
    // hole lies between y = 3 and 7 and so fits even into a depth of 10.
    const auto piece = [&](const char *depth) {
        QByteArray outline = R"(
            {"type":"Line","edgeStyle":1,"start":{"x":0,"y":0},"end":{"x":140,"y":0}},
            {"type":"Line","edgeStyle":4,"start":{"x":140,"y":0},"end":{"x":140,"y":DEPTH}},
            {"type":"Line","edgeStyle":4,"start":{"x":140,"y":DEPTH},"end":{"x":0,"y":DEPTH}},
            {"type":"Line","edgeStyle":4,"start":{"x":0,"y":DEPTH},"end":{"x":0,"y":0}})";
        kitchen.addPage("Hob and socket", "[" + hole + outline.replace("DEPTH", depth) + "]");
        const ExportJob job = kitchen.job();
        return buildShapesFromDrawing(job.pages.back(), *job.styles, {}).shapes.at(0);
    };
    SlabProduct stone;
    stone.width = 320, stone.height = 160;
    const auto slab = SlabElement::createSlabForProduct(stone);
    slab->configuration = SlabConfiguration::ReserveSplashRow;
    slab->assignShapeToSlab(piece("10"));
    LayoutEntity &layout = kitchen.loaded.layouts.emplace_back();
    layout.slabs.push_back(slab);
    // These calls add pages but no layouts, so the reference to the layout stays good.
    layout.unassignedSlabShapes = {piece("10"), piece("60")};
    const QString path = kitchen.folder.filePath("saw.zip");
    ASSERT_TRUE(writeFile(path, sawFiles(kitchen.job(), 0).content));
    ZipReader zip(path);
    ASSERT_EQ(zip.count(), 3);
    EXPECT_EQ(readByOthers(zip.read(0)).filter("LINE APS_GEOMETRY").size(), 4 + 4)
        << "the strip and the hole";
    // The third file holds what lies on no slab: two pieces, each with 4 sides and the 4 sides of
    // its hole, 16 lines in all.
    EXPECT_EQ(readByOthers(zip.read(2)).filter("LINE DIMENSIONS").size(), 2 * (4 + 4));
}
