/*
 * Checks the DXF importer end to end: drawings are built as text, saved to files, read back and
 * compared with the elements, edge styles, skipped counts, drop-ins or pages they should give. A
 * one-line notation is turned into code and value lines by tags(), wrapped by section() and
 * completed by dxf(), so a test states only its entities and blocks. The fixture then saves the
 * bytes, analyzes the layers, builds the choices from them and reads the file, in that order,
 * because the choices carry what the analysis found. Coordinates are written in centimeters by
 * default, the measure of the model, so expected numbers can be compared directly with those in
 * the drawing.
 */
#include "exchange/dxf/DxfImport.h"

#include "core/Geometry.h"
#include "exchange/ExportedJob.h"
#include "model/elements/AnnotationAngleMeasurementElement.h"
#include "model/elements/ArcElement.h"
#include "model/elements/DropInElement.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/Lists.h"
#include "model/elements/TextElement.h"
#include "model/outline/OutlineElements.h"
#include "session/OpenJob.h"

#include <QCoroTask>
#include <cmath>
#include <ctime>

using namespace vardel;

namespace {

// Tags in one line: "0 LINE 8 0 10 5"; a value may stand in quotes.
QByteArray tags(const QByteArray &text)
{
    QByteArray lines;
    // The flag is flipped before the character is looked at, so a closing quote already counts as
    // outside; this matters not, as quotes are dropped either way.
    for (bool isQuoted = false; const char c : text) {
        isQuoted ^= c == '"';
        if (c != '"')
            lines += c == ' ' && !isQuoted ? '\n' : c;
    }
    // The last value needs its own line end, since the pieces are simply joined one after the
    // other.
    return lines + '\n';
}

QByteArray section(const QByteArray &name, const QByteArray &content)
{
    // The content must already be in lines: only the name passes through tags() here.
    return tags("0 SECTION 2 " + name) + content + tags("0 ENDSEC");
}

// Unit 5 stands for centimeters, so 10 in a drawing is 10 in the model. Tests of other units pass
// their own code.
QByteArray dxf(const QByteArray &entities, const QByteArray &blocks = {}, int unit = 5)
{
    // Empty content skips tags(), which would otherwise return a lone line break and put an empty
    // line where a code is expected.
    return section("HEADER", tags("9 $INSUNITS 70 " + QByteArray::number(unit)))
        + section("BLOCKS", blocks.isEmpty() ? blocks : tags(blocks))
        + section("ENTITIES", entities.isEmpty() ? entities : tags(entities)) + tags("0 EOF");
}

class DxfFiles : public Exporter
{
protected:
    // Layers are analyzed from the same file that is read, so hidden layers are left out just as
    // they would be with the first suggestion made to a user. Tests that want other choices call
    // readDxfFile themselves.
    Response<ImportedDxf> read(const QByteArray &content, const char *name = "a.dxf")
    {
        const QString path = saved(content, name);
        return readDxfFile(path, styles, DxfChoices(settings.units(), analyzeDxfFiles({path}, styles)));
    }
    ElementList elements(const QByteArray &content)
    {
        auto imported = read(content);
        EXPECT_TRUE(imported) << imported.message.toStdString();
        return std::move(imported->page.elements);
    }
    // The tolerance is a thousandth of a centimeter, wide enough for coordinates kept as float.
    static void expectAt(Point point, double x, double y)
    {
        EXPECT_NEAR(point.x, x, 1e-3);
        EXPECT_NEAR(point.y, y, 1e-3);
    }

    // The built-in set is owned elsewhere, so the deleter does nothing; an ordinary shared_ptr
    // would delete an object that it didn't create.
    const std::shared_ptr<const EdgeStyleSetEntity> styles{&EdgeStyleSetEntity::builtIn(), [](auto) { }};
};

} // namespace

TEST_F(DxfFiles, LayersOfOurOwnFilesKeepTheirStyles)
{
    for (const EdgeStyle &style : styles->styles()) {
        // Written in lower case to show that the layer's name is matched without regard to case,
        // and quoted below because it may hold spaces.
        const QByteArray layer = layerNameOf(style).toLower().toUtf8();
        const auto page = elements(dxf("0 LINE 8 \"" + layer + "\" 10 0 20 0 11 9 21 0"));
        ASSERT_EQ(page.size(), 1u) << layer.toStdString();
        EXPECT_EQ(page[0]->edgeStyle, style.styleId) << layer.toStdString();
    }
}

TEST_F(DxfFiles, LayersOfOthersAreMatchedByNameAndWords)
{
    // The number is the expected style: words in another order of case, with underscores or with
    // only a part of a style's name still match, while a layer that matches nothing gets 0.
    const std::pair<const char *, int> cases[]
        = {{"eased and POLISHED", 4}, {"Top_Bevel", 5}, {"green_edge", 4}, {"Misc", 0}};
    QByteArray content;
    // Two lines for each layer, with a space between the groups but none in front, as a leading
    // space would become an empty line.
    for (const auto &[layer, style] : cases)
        content += QByteArray(content.isEmpty() ? "" : " ") + "0 LINE 8 \"" + layer + "\" 11 9 0 LINE 8 \""
            + layer + "\" 11 5";
    // The two further layers are reserved for measurements: they must neither show up among the
    // layers to choose from nor add edges.
    const QString path = saved(dxf(content + " 0 LINE 8 adornment_linear 0 LINE 8 DIMENSIONS2"), "a.dxf");
    // The file is given twice, so two lines become four occurrences, and a path that can't be
    // opened adds nothing. Layers are listed in the order in which they first appear.
    const DxfLayers layers = analyzeDxfFiles({path, path, "/no/such/file"}, styles);
    ASSERT_EQ(layers.size(), std::size(cases));
    for (std::size_t i = 0; i < layers.size(); ++i) {
        EXPECT_EQ(layers[i].layerName, cases[i].first);
        EXPECT_EQ(layers[i].edgeStyleId, cases[i].second) << cases[i].first;
        EXPECT_EQ(layers[i].occurrences, 4);
    }
    DxfChoices choices(settings.units(), layers);
    // Of the eight lines on the four listed layers, the two of the first one drop out, which
    // leaves six.
    choices.layers[0].included = false;
    EXPECT_EQ(readDxfFile(path, styles, choices)->page.elements.size(), 6u);
}

TEST_F(DxfFiles, LayersThatAreHiddenInAllFilesStayOutUnlessTheUserWantsThem)
{
    // The same four lines go into both files; only the table of layers differs.
    const QByteArray lines = dxf("0 LINE 8 a 11 9 0 LINE 8 off 11 9 0 LINE 8 frozen 11 9 0 LINE 8 once 11 9");
    // A layer is hidden by a negative color (62) or by the lowest bit of its flags (70). So 70 4
    // leaves "a" visible, while 70 5, which is 4 + 1, freezes "frozen".
    const auto layers = [](const QByteArray &once) {
        return section(
            "TABLES",
            tags(
                "0 LAYER 2 a 70 4 62 3 0 LAYER 2 off 62 -3 0 LAYER 2 frozen 70 5 62 3 0 LAYER 2 once 62 "
                + once));
    };
    // The layer "once" is visible in the first file and off in the second. Being seen in one file
    // is enough to keep it.
    const QStringList paths{saved(layers("3") + lines, "a.dxf"), saved(layers("-3") + lines, "b.dxf")};
    QStringList used;
    for (const DxfLayerToEdge &layer : analyzeDxfFiles(paths, styles))
        if (layer.included)
            used << layer.layerName;
    EXPECT_EQ(used.join(' '), "a once");
    EXPECT_EQ(elements(layers("3") + lines).size(), 2u);
}

TEST_F(DxfFiles, LengthsFollowTheUnitOfTheFileOrTheChosenOne)
{
    // The unit's code and what 10 of that unit are in centimeters: 10 inches are 25.4. The survey
    // units 21 to 23 differ from the common ones only in the last digits, hence the fine
    // tolerance.
    const std::pair<int, double> cases[]
        = {{1, 25.4},      {2, 304.8},     {4, 1},         {5, 10}, {6, 1000}, {10, 914.4}, {14, 100},
           {21, 304.8006}, {22, 25.40005}, {23, 914.4018}, {0, 1},  {3, 1}}; // no kitchen has miles
    // Units 0 and 3 fall back to the chosen unit. With millimeters chosen, their 10 units become 1
    // cm.
    settings.general.set("uomMode", int(UnitType::Millimeters));
    for (const auto &[unit, centimeters] : cases)
        EXPECT_NEAR(elements(dxf("0 LINE 8 0 11 10", {}, unit))[0]->length(), centimeters, 1e-3) << unit;
    // A file in miles is reported along with one that names no unit, as both need the user's
    // choice; the one in centimeters isn't. The paths come back in the order given.
    const QString path = saved(dxf({}, {}, 0), "unknown.dxf");
    const QString miles = saved(dxf({}, {}, 3), "miles.dxf");
    EXPECT_EQ(
        findDxfFilesWithoutUnit({path, saved(dxf({}), "known.dxf"), miles}), (QStringList{path, miles}));
}

TEST_F(DxfFiles, ArcsAreReadFromBothSides)
{
    // An extrusion of -1 (230) means the shape is seen from behind, so x changes its sign: the
    // center 10 becomes -10, and the half circle below 0 to 10 lies below 0 to -10. A bulge (42)
    // of 1 is a half circle that runs against the clock.
    const auto page = elements(
        dxf("0 ARC 8 0 10 10 40 5 50 0 51 90 230 -1 0 LWPOLYLINE 8 0 10 0 20 0 42 1 10 10 20 0 "
            "0 LWPOLYLINE 8 0 230 -1 10 0 20 0 42 1 10 10 20 0 0 ELLIPSE 8 0 10 50 11 -10 40 0.5 41 0 42 4"));
    const auto arc = [&](std::size_t i) { return as<ArcElement>(page[i]); };
    expectAt(arc(0)->origin(), -10, 0);
    expectAt(arc(0)->mid(), -10 - 5 * std::sqrt(0.5), 5 * std::sqrt(0.5));
    expectAt(arc(1)->mid(), 5, -5);
    expectAt(arc(2)->mid(), -5, -5);
    // More than half an ellipse whose long axis points to the left
    double longest = 0;
    // The first three entities give one arc apiece, so what follows belongs to the ellipse.
    for (std::size_t i = 3; i < page.size(); ++i) {
        for (const Point point : {arc(i)->start(), arc(i)->mid(), arc(i)->end()}) {
            // A point on the ellipse around (50, 0) with the half axes 10 and 5 gives exactly 1
            // here.
            EXPECT_NEAR(std::pow((point.x - 50) / 10, 2) + std::pow(point.y / 5, 2), 1, 1e-3);
            longest = std::max(longest, double(point.x));
        }
    }
    // Looser than the check of the box below, because only starts, middles and ends are looked at
    // and the tip may lie between them.
    EXPECT_NEAR(longest, 60, 0.2);
    EXPECT_NEAR(boundingBoxOf(ElementList(page.begin() + 3, page.end())).left, 40, 0.01);
}

// Half a front of 2400 by 300 mm was 2.8 mm off, with kinks of 12 degrees.
TEST_F(DxfFiles, PartsOfEllipsesAreFollowedWithoutKinks)
{
    // The same half ellipses also arise when a block with a circular arc is scaled unevenly:
    // radius 10 with the scales 12 and 3 gives the half axes 120 and 30.
    const auto inBlock = [](const QByteArray &entity, const QByteArray &scale) {
        return dxf("0 INSERT 8 0 2 A " + scale, "0 BLOCK 2 A 0 " + entity + " 0 ENDBLK");
    };
    const QByteArray arc = "ARC 8 0 10 0 20 0 40 10 50 0 51 180";
    // The expected length is the straight distance between both ends. From 1 to 6 radians on 120
    // by 30, these are (64.84, 25.24) and (115.22, -8.38), which lie 60.575 apart.
    const struct {
        QByteArray file;
        double width, height, angle; // half axes; of the long one
        double length; // from end to end
    } cases[]
        = {{dxf("0 ELLIPSE 8 0 11 120 21 0 40 0.25 41 3.14159265 42 6.28318531"), 120, 30, 0, 240},
           {dxf("0 ELLIPSE 8 0 11 120 21 0 40 0.25 41 1 42 6"), 120, 30, 0, 60.575},
           {dxf("0 ELLIPSE 8 0 11 0 21 30 40 0.1 41 0 42 1.57079633"), 30, 3, 90, 30.15},
           {dxf("0 ELLIPSE 8 0 11 156.9 21 0 40 0.0428 41 3.14159265 42 6.28318531"), 156.9, 6.715, 0, 313.8},
           {inBlock(arc, "41 12 42 3"), 120, 30, 0, 240},
           {inBlock(arc, "41 12 42 -3 50 30"), 120, 30, 30, 240},
           {inBlock("LWPOLYLINE 8 0 10 -10 20 0 42 1 10 10 20 0", "41 12 42 3"), 120, 30, 0, 240}};
    for (const auto &given : cases) {
        SCOPED_TRACE(given.file.toStdString());
        ElementList arcs = elements(given.file);
        // Entities from a block arrive as one element that holds the arcs. That inner list belongs
        // to an element in arcs, so it is copied in full before the assignment can let go of its
        // owner.
        if (const ElementList *inner = arcs.at(0)->elements())
            arcs = ElementList(*inner);
        // Precision mustn't be bought with a flood of tiny arcs.
        EXPECT_LT(arcs.size(), 40u);
        // NaN marks that there is no arc before the first one, so its comparison of directions is
        // skipped.
        double last = std::nan(""), lastRadius = 0, lastLength = 1;
        for (const ElementPtr &element : arcs) {
            const auto *arc = as<ArcElement>(element);
            ASSERT_TRUE(arc);
            // Of two neighbors at least one must be longer than kMeets; a single short arc is
            // fine, two in a row are not.
            EXPECT_GT(std::max(double(arc->length()), lastLength), kMeets) << "its piece would stay open";
            // Nine points from start to end, so that an arc which only meets the ellipse at its
            // ends and strays between them is noticed.
            for (int i = 0; i <= 8; ++i) {
                const double angle = arc->angleStart() + arc->sweep() * i / 8;
                // Turned back by the angle of the long axis, so the check below can assume an
                // ellipse along x.
                const Point at = geometry::pointFromAngleDistance(arc->origin(), float(angle), arc->radius())
                                     .rotated(-given.angle * M_PI / 180);
                const double x = at.x / given.width, y = at.y / given.height;
                // The distance to the ellipse, to first order: the error of its equation divided
                // by the length of its gradient. For (0, 30.003) on 120 by 30, y is 1.0001, the
                // halved error 0.0001 and the divisor 0.0333, which gives 0.003. Using the plain
                // error would judge flat and pointed parts by different measures.
                const double away = (x * x + y * y - 1) / 2 / std::hypot(x / given.width, y / given.height);
                EXPECT_LT(std::abs(away), 0.005) << at.toString().toStdString();
            }
            if (std::isfinite(last)) {
                // Where the radius is below 1 cm at a tip, 4 degrees between neighbors are
                // allowed, elsewhere half a degree. The remainder makes a step from a full turn to
                // 0 count as no change.
                const bool isTip = std::min(double(arc->radius()), lastRadius) < 1;
                EXPECT_LT(
                    std::abs(std::remainder(arc->angleStart() - last, 2 * M_PI)), M_PI / (isTip ? 45 : 360));
            }
            last = arc->angleEnd(), lastRadius = arc->radius(), lastLength = arc->length();
        }
        // Relies on the arcs being in order from one end to the other, which the comparison of
        // neighbors above needs as well.
        const double ends = arcs.front()->start().distance(arcs.back()->end());
        EXPECT_NEAR(ends, given.length, 0.01);
    }
}

TEST_F(DxfFiles, PolylinesAndSolidsBecomeLines)
{
    // Closed, the four corners give four sides; open, three.
    const char *square = "10 0 20 0 10 9 20 0 10 9 20 9 10 0 20 9";
    // The row with an added LINE shows that reading goes on properly after SEQEND: two sides and
    // the line make 3. In the row after the next, the last vertex repeats the first, and closing
    // it must not add a side without length.
    const std::pair<QByteArray, std::size_t> cases[]
        = {{QByteArray("0 LWPOLYLINE 8 0 70 1 ") + square, 4},
           {QByteArray("0 LWPOLYLINE 8 0 70 0 ") + square, 3},
           {"0 POLYLINE 8 0 70 0 0 VERTEX 10 0 0 VERTEX 10 9 0 VERTEX 20 9 0 SEQEND 0 LINE 8 0 11 1", 3},
           {"0 POLYLINE 8 0 70 1 0 VERTEX 10 0 0 VERTEX 10 9 0 VERTEX 20 9 0 SEQEND", 3},
           {"0 POLYLINE 8 0 70 1 0 VERTEX 10 0 0 VERTEX 10 9 0 VERTEX 20 9 0 VERTEX 10 0 0 SEQEND", 3},
           {"0 SOLID 8 0 10 0 20 0 11 9 21 0 12 0 22 5 13 9 23 5", 4}};
    for (const auto &[entities, count] : cases)
        EXPECT_EQ(elements(dxf(entities)).size(), count) << entities.toStdString();
    // The last row is the solid. Its third and fourth corners are stored crosswise, so the outline
    // must go 1, 2, 4, 3. That gives 9 + 5 + 9 + 5 = 28; in the stored order two sides would be
    // diagonals.
    const auto solid = elements(dxf(std::rbegin(cases)->first));
    expectAt(solid[1]->end(), 9, 5);
    EXPECT_NEAR(solid[0]->length() + solid[1]->length() + solid[2]->length() + solid[3]->length(), 28, 1e-3);
}

// As programs without arcs write them, each side shorter than the tolerance of corners: a top had no piece.
TEST_F(DxfFiles, RoundingsInManyShortLinesStayClosed)
{
    // The same quarter circle once as one polyline and once as separate lines. The text without
    // content only gives the second one a beginning, so that each line can be appended with a
    // space before it.
    QByteArray polyline = "0 LWPOLYLINE 8 0", lines = "0 TEXT 8 0"; // nothing to see
    // Twelve steps of 7.5 degrees at a radius of 0.7 cm, so each side is about 0.09 cm long.
    for (int i = 0; i <= 12; ++i) {
        const Point at = Point(0.7f, 0).rotated(i * M_PI / 24);
        const QByteArray x = QByteArray::number(at.x), y = QByteArray::number(at.y);
        polyline += " 10 " + x + " 20 " + y;
        // Each point ends the line before and begins the next; the first one only begins and the
        // last one only ends.
        lines += (i > 0 ? " 11 " + x + " 21 " + y : "") + (i < 12 ? " 0 LINE 8 0 10 " + x + " 20 " + y : "");
    }
    for (const QByteArray &entities : {polyline, lines}) {
        const auto page = elements(dxf(entities));
        // The twelve sides are joined two by two. Each pair becomes one element whose middle lies
        // on the circle, which a straight line between its ends would miss.
        EXPECT_EQ(page.size(), 6u);
        for (const ElementPtr &element : page) {
            EXPECT_GT(element->length(), kMeets);
            EXPECT_NEAR(element->mid().distance({0, 0}), 0.7, 1e-3);
        }
    }
    // What is small all around keeps its shape: a square and a hole.
    EXPECT_EQ(
        elements(dxf("0 LWPOLYLINE 8 0 70 1 10 0 20 0 10 0.1 20 0 10 0.1 20 0.1 10 0 20 0.1")).size(), 4u);
    // Four quarter circles around a radius of 0.085: a bulge is the tangent of a quarter of the
    // arc's angle, here tan(22.5°) = 0.41421356. Joining these short arcs would spoil the round
    // shape, and the box of 0.17 would shrink.
    QByteArray hole = "0 LWPOLYLINE 8 0 70 1";
    for (const char *at : {"10 0.085 20 0", "10 0 20 0.085", "10 -0.085 20 0", "10 0 20 -0.085"})
        hole += QByteArray(" ") + at + " 42 0.41421356";
    const Rect box = boundingBoxOf(elements(dxf(hole)));
    EXPECT_NEAR(box.width(), 0.17, 1e-3);
    EXPECT_NEAR(box.height(), 0.17, 1e-3);
}

// As digitisers write them. Hardly off a line, they became circles hundreds of meters wide.
TEST_F(DxfFiles, SidesInManyShortLinesStayStraightAtAnyTurn)
{
    // Points 1 mm apart on a line turned by 0.3 radians. They are written with six significant
    // digits, so they lie a trace beside the line, as measured points do.
    QByteArray side = "0 LWPOLYLINE 8 0";
    for (int i = 0; i <= 600; ++i) {
        const Point at = Point(0.1f * float(i), 0).rotated(0.3);
        side += " 10 " + QByteArray::number(at.x) + " 20 " + QByteArray::number(at.y);
    }
    const auto page = elements(dxf(side));
    // The 600 sides are joined in pairs, and each pair must become a line rather than an arc with
    // a huge radius.
    EXPECT_EQ(page.size(), 300u);
    for (const ElementPtr &element : page)
        EXPECT_EQ(element->type(), ElementType::Line);
    expectAt(boundingBoxOf(page).bottomRight(), 60 * std::cos(0.3), 60 * std::sin(0.3));
}

TEST_F(DxfFiles, BlocksArePlacedTurnedScaledAndRepeated)
{
    // The base point is (1, 0), so that point of the block, and not its origin, lands where the
    // block is inserted.
    const QByteArray sink = "0 BLOCK 2 SINK 10 1 20 0 0 LINE 8 x 10 1 11 3 0 CIRCLE 8 y 10 2 40 1 0 ENDBLK";
    const auto page = elements(
        dxf("0 INSERT 8 0 2 SINK 10 100 20 50 41 2 42 2 50 90 0 INSERT 8 0 2 SINK 41 2 42 4 "
            "0 INSERT 8 0 2 SINK 70 3 71 2 44 10 45 20 0 INSERT 8 0 2 NONE 0 LINE 8 0 11 1",
            sink));
    // Three references and the last line. The reference to NONE, a block that isn't defined, adds
    // nothing and doesn't stop the reading.
    ASSERT_EQ(page.size(), 4u);
    const auto part = [&](std::size_t i, std::size_t j) { return (*page[i]->elements())[j]; };
    // From the base point, the line is 2 long; scaled by 2 and turned by 90 degrees, it goes up
    // from (100, 50) to (100, 54).
    expectAt(part(0, 0)->start(), 100, 50);
    expectAt(part(0, 0)->end(), 100, 54);
    expectAt(part(0, 1)->origin(), 100, 52);
    const auto *stretched = as<EllipseElement>(part(1, 1));
    // Either side of the element may be the long one. The height of the box then tells that the
    // circle was stretched upwards.
    EXPECT_NEAR(std::max(stretched->width(), stretched->height()), 8, 1e-3);
    EXPECT_NEAR(std::min(stretched->width(), stretched->height()), 4, 1e-3);
    EXPECT_NEAR(stretched->boundingBox().height(), 8, 0.1);
    // Three columns and two rows make six copies of two elements. The last circle is in column 2
    // and row 1: 2 + 2 * 10 - 1 = 21 from the base point, and 20 up.
    EXPECT_EQ(page[2]->elements()->size(), 12u);
    expectAt(part(2, 11)->origin(), 21, 20);
}

TEST_F(DxfFiles, SheetsStayOutsideAndBlocksAreFoundInAnyCase)
{
    // The variable hides the method of the same name, so the call needs this->.
    const auto read = this->read(
        dxf("0 LINE 8 0 67 1 11 90 0 LINE 8 0 67 0 11 5 0 INSERT 8 0 2 SINK",
            "0 BLOCK 2 Sink 0 LINE 8 0 11 1 0 ENDBLK"));
    // What is marked with 67 1 belongs to a sheet and is counted as skipped; 67 0 is the drawing
    // itself. SINK finds the block named Sink.
    ASSERT_EQ(read->page.elements.size(), 2u);
    EXPECT_EQ(read->page.elements[0]->length(), 5);
    EXPECT_EQ(read->skipped.value("on a sheet"), 1);
}

// A sink with its cabinet and its cut-out in other layers became three openings in each other.
TEST_F(DxfFiles, HiddenLayersStayOutOfBlocksUnlessTheUserWantsThem)
{
    // Layer 0 is itself hidden, yet in a block it takes the layer of the reference. So the line on
    // 0 in SINK counts as "seen".
    const QByteArray content
        = section(
              "TABLES",
              tags("0 LAYER 2 0 62 -7 0 LAYER 2 seen 62 7 0 LAYER 2 OFF 62 -3 0 LAYER 2 frozen 70 1"))
        + dxf("0 INSERT 8 seen 2 SINK 0 LINE 8 off 11 1",
              "0 BLOCK 2 SINK 0 LINE 8 0 11 1 0 LINE 8 seen 11 2 0 LINE 8 off 11 3 0 LINE 8 frozen 11 4 "
              "0 INSERT 8 off 2 TAP 0 INSERT 8 seen 2 TAP 0 ENDBLK 0 BLOCK 2 TAP 0 LINE 8 0 11 5 0 ENDBLK");
    const QString path = saved(content, "sink.dxf");
    DxfChoices choices(settings.units(), analyzeDxfFiles({path}, styles));
    // Takes the choices by reference, so that a second call reads the file with the changed
    // layers.
    const auto count
        = [&] { return readDxfFile(path, styles, choices)->page.elements.at(0)->elements()->size(); };
    // The line on 0, the line on "seen" and the reference to TAP on "seen" remain. The name "off"
    // matches OFF in the table.
    EXPECT_EQ(count(), 3u);
    for (DxfLayerToEdge &layer : choices.layers)
        layer.included = true;
    EXPECT_EQ(count(), 5u);
}

TEST_F(DxfFiles, WhatFollowsANestedBlockKeepsTheLayerOfItsReference)
{
    // Both blocks draw on layer 0 and must get the layer Bevel, style 5, from the outermost
    // reference. The line after the nested block shows that leaving B restores the layer valid in
    // A.
    const auto page = elements(
        dxf("0 INSERT 8 Bevel 2 A",
            "0 BLOCK 2 B 0 LINE 8 0 11 1 0 ENDBLK 0 BLOCK 2 A 0 INSERT 8 0 2 B 0 LINE 8 0 11 9 0 ENDBLK"));
    ASSERT_EQ(page.size(), 1u);
    ASSERT_EQ(page[0]->elements()->size(), 2u);
    EXPECT_EQ((*page[0]->elements())[1]->edgeStyle, 5);
    EXPECT_EQ((*(*page[0]->elements())[0]->elements())[0]->edgeStyle, 5);
}

TEST_F(DxfFiles, WhatLiesKilometresAwayKeepsItsMeasures)
{
    // At 4500 km a float in centimeters has steps of 32 cm, so the drawing must be moved near the
    // origin while the numbers are still double. The circle's center becomes the origin, with its
    // left edge at -17.5, and the stray line near 0 is left out.
    const auto page = elements(dxf(
        "0 CIRCLE 8 0 10 4512345678.25 20 5398765432.75 40 175 0 LINE 8 0 10 4512345678.25 20 5398765432.75 "
        "11 4512345801.75 21 5398765432.75 0 LINE 8 0 11 5", // a stray one
        {}, 4));
    ASSERT_EQ(page.size(), 2u);
    EXPECT_EQ(page[0]->type(), ElementType::Ellipse);
    EXPECT_NEAR(page[0]->boundingBox().left, -17.5, 0.1);
    EXPECT_NEAR(page[1]->length(), 12.35, 1e-4);
}

// As files of surveyed houses have it: all in nested blocks, or in one outline of thousands of points
TEST_F(DxfFiles, BlocksAndLongOutlinesKilometresAwayKeepTheirMeasures)
{
    QByteArray top = "0 LWPOLYLINE 8 0 70 1";
    for (int i = 0; i < 3000; ++i)
        top += " 10 " + QByteArray::number(500'000'000 + 0.5 * i, 'f', 1) + " 20 700000000.25";
    top += " 10 500002413.4 20 700000000.25 10 500002413.4 20 700000610.95 10 500000000 20 700000610.95";
    // The block B adds a short line at 0 beside the far outline, so the place must be found inside
    // nested blocks and not from the origin.
    const QByteArray blocks
        = "0 BLOCK 2 A " + top + " 0 ENDBLK 0 BLOCK 2 B 0 INSERT 8 0 2 A 0 LINE 8 0 11 1 0 ENDBLK";
    // Directly, through two blocks, and seen from behind, where the outline lies on the other side
    // of the origin. Each must keep 2413.4 by 610.95 - 0.25 = 610.7 mm.
    for (const QByteArray &entities : {top, QByteArray("0 INSERT 8 0 2 B"), top + " 230 -1"}) {
        const auto page = elements(dxf(entities, blocks, 4));
        const Rect box = boundingBoxOf(
            entities.startsWith("0 INSERT") ? *page.at(0)->elements()->at(0)->elements() : page);
        EXPECT_NEAR(box.width(), 241.34, 1e-3);
        EXPECT_NEAR(box.height(), 61.07, 1e-3);
    }
}

// A legend, a frame or a north arrow may stand before all else.
TEST_F(DxfFiles, WhatComesFirstDoesNotTellWhereADrawingLies)
{
    // Lines that stand at the same x and begin at different heights, so they differ from each
    // other and none is a duplicate. The result starts with a space, which mid(1) removes where
    // nothing comes before it.
    const auto lines = [](int count, const QByteArray &x) {
        QByteArray all;
        for (int i = 0; i < count; ++i)
            all += " 0 LINE 8 0 10 " + x + " 20 " + QByteArray::number(i) + " 11 " + x + " 21 90";
        return all;
    };
    const QByteArray top = " 0 LINE 8 0 10 30000000 20 7 11 30002413.4 21 7",
                     legend = lines(3000, "5").mid(1);
    const QByteArray house = lines(9000, "30000000") + top;
    for (const QByteArray &file :
         {dxf(legend + house, {}, 4),
          dxf("0 INSERT 8 0 2 A 0 INSERT 8 0 2 B",
              "0 BLOCK 2 A " + legend + " 0 ENDBLK 0 BLOCK 2 B" + house + " 0 ENDBLK", 4)}) {
        const auto imported = read(file);
        const ElementList &page = imported->page.elements;
        const ElementPtr last = page.back()->elements() ? page.back()->elements()->back() : page.back();
        EXPECT_NEAR(last->length(), 241.34, 1e-3);
        // The legend's lines are counted singly, whether they stand in the drawing or in a block.
        EXPECT_EQ(imported->skipped, (QMap<QString, int>{{"lying over 1 km from the rest", 3000}}));
    }
}

TEST_F(DxfFiles, TextsKeepTheirOrderAndAreTakenOnce)
{
    // The second text equals the first and is dropped. In the paragraph, the parts under code 3
    // come before the one under code 1, although they follow it in the file.
    const auto page
        = elements(dxf("0 TEXT 8 0 10 5 20 5 40 2.625 1 Sink 0 TEXT 8 0 10 5 20 5 40 2.625 1 Sink "
                       "0 MTEXT 8 0 40 2 1 the\\Pend 3 \"{\\W1.5; }Start \" 3 \"\\pi0.5;of \""));
    ASSERT_EQ(page.size(), 2u);
    const auto *text = as<TextElement>(page[0]);
    EXPECT_EQ(text->textFontSize(), 5);
    // The file gives the foot of the letters, the element its upper edge, which lies 0.7 of its
    // height above that.
    EXPECT_NEAR(text->start().y, 5 + text->height * 0.7, 1e-3);
    EXPECT_EQ(as<TextElement>(page[1])->text, "Start of the\nend");
    // A paragraph's direction may be given as a vector: (0, 1) points up, a quarter turn. After
    // "Embedded Object" the same codes belong to something else and must not turn the text.
    for (const auto &[tags, angle] :
         {std::pair("11 0 21 1", M_PI / 2), {"101 \"Embedded Object\" 11 9 21 9", 0}})
        EXPECT_NEAR(
            as<TextElement>(elements(dxf(QByteArray("0 MTEXT 8 0 40 2 1 Up ") + tags))[0])->angle, angle,
            1e-3);
}

TEST_F(DxfFiles, TextsShowTheSignsThatTheyHoldAsCodes)
{
    const auto shown = [this](const QByteArray &kind, const QByteArray &text) {
        const auto page = elements(dxf("0 " + kind + " 8 0 40 4 1 " + text));
        return page.empty() ? "" : as<TextElement>(page[0])->text.toStdString();
    };
    for (const char *kind : {"TEXT", "MTEXT"}) {
        // Letters count in either case, %%u only switches underlining and vanishes, and %%% is a
        // percent sign. A number takes exactly three digits: %%1765 is the degree sign followed by
        // 5.
        EXPECT_EQ(shown(kind, "%%c35,%%P1,%%uat%%U,45%%d,5%%%,%%1765%%065"), "Ø35,±1,at,45°,5%,°5A");
        // Incomplete or unknown codes stay as they are written.
        EXPECT_EQ(shown(kind, "5%,%%,%%x,%%12"), "5%,%%,%%x,%%12");
    }
}

TEST_F(DxfFiles, ParagraphsLeaveTheirFormatsBehind)
{
    // A fraction after a digit gets a space, so that 25 and 1/2 don't become 251/2. The raised 2
    // after "m" has nothing below its ^ and stays joined. A font code without its semicolon
    // remains as text, and unpaired braces vanish.
    const std::pair<const char *, const char *> cases[]
        = {{R"({\fArial|b0|i0;Sink {\H2.5;\C1;under}}mount)", "Sink undermount"},
           {R"(\A1;25{\H0.7x;\S1/2;} x 3\S3#4;)", "25 1/2 x 3 3/4"},
           {R"(25\S+0.1^ -0.2; m{\H0.7x;\S2^ ;})", "25 +0.1/-0.2 m2"},
           {R"(\pxi-3,l4;\LBar\l\~top\Pof^Jstone)", "Bar top\nof\nstone"},
           {R"(C:\\Temp \{1\} \U+00B145%%d ^ )", "C:\\Temp {1} ±45° ^"},
           {R"(Hob \fArial)", "Hob \\fArial"},
           {R"(Hob}{\H2)", "Hob"},
           {R"(Hob\)", "Hob\\"}};
    for (const auto &[text, plain] : cases) {
        const auto page = elements(dxf(QByteArray("0 MTEXT 8 0 40 2 1 \"") + text + '"'));
        EXPECT_EQ(as<TextElement>(page.at(0))->text.toStdString(), plain);
    }
}

TEST_F(DxfFiles, JustifiedTextsLieAroundTheirPoint)
{
    // 72 and 73 say which point of the text the file gives. Row 1 is the top of the letters, not
    // that of the box.
    const struct {
        const char *justification;
        double column, row; // of the point in the text's box, from its left and from the foot of its letters
    } cases[] = {{"72 0", 0, 0}, {"72 1", 0.5, 0}, {"72 2", 1, 0}, {"72 4", 0.5, 0.5}, {"72 0 73 3", 0, 1}};
    for (const auto &[justification, column, row] : cases)
        for (const bool isUpright : {false, true}) {
            // Both points of the text are the same, so the test doesn't depend on which one a
            // justification uses.
            const auto page = elements(
                dxf(QByteArray("0 TEXT 8 0 40 4 1 Sink 10 50 20 30 11 50 21 30 ") + justification
                    + (isUpright ? " 50 90" : "")));
            const auto *text = as<TextElement>(page[0]);
            // The way from the given point to the element's start at the upper left: the foot lies
            // 0.7 of the height below it, and a row moves by the letter height of 4. Turned by 90
            // degrees, the offset (-left, up) becomes (-up, -left).
            const double left = text->width * column, up = text->height * 0.7 - 4 * row;
            SCOPED_TRACE(justification);
            isUpright ? expectAt(text->start(), 50 - up, 30 - left)
                      : expectAt(text->start(), 50 - left, 30 + up);
        }
    // For a paragraph, 71 5 means the middle of the box; without 71 the point is the start itself.
    const auto page
        = elements(dxf("0 MTEXT 8 0 40 4 1 Sink 10 50 20 30 71 5 0 MTEXT 8 0 40 4 1 Hob 10 5 20 3"));
    expectAt(as<TextElement>(page[0])->center(), 50, 30);
    expectAt(page[1]->start(), 5, 3);
}

TEST_F(DxfFiles, CurvesBecomeArcsBetweenTheirOuterKnots)
{
    const QByteArray points = " 10 0 20 0 10 0 20 10 10 10 20 10 10 10 20 0";
    // The same curve with its knots from 0 to 1 and from 3 to 7: the range of the knots must not
    // change the shape.
    for (const char *knots :
         {"40 0 40 0 40 0 40 0 40 1 40 1 40 1 40 1", "40 3 40 3 40 3 40 3 40 7 40 7 40 7 40 7"}) {
        // In inches the curve is 2.54 times as large, but the allowed deviation stays in
        // centimeters.
        for (const auto &[unit, size] : {std::pair(5, 1.), {1, 2.54}}) {
            const auto page = elements(dxf(QByteArray("0 SPLINE 8 0 71 3 ") + knots + points, {}, unit));
            EXPECT_LT(page.size(), 20u);
            EXPECT_NEAR(page.front()->end().distance({0, 0}), 0, 1e-3); // arcs run against the clock
            EXPECT_NEAR(page.back()->start().x, 10 * size, 1e-3);
            for (std::size_t i = 0; i < page.size(); ++i) {
                // The shortest distance from the arc's middle to the curve, found among some
                // 10,000 points. For these control points x is 30t² - 20t³ and y is 30t(1 - t).
                double away = 1;
                for (double t = 0; t <= 1; t += 1e-4)
                    away = std::min(
                        away,
                        page[i]->mid().distance(
                            {float(size * (30 * t * t - 20 * t * t * t)), float(size * 30 * t * (1 - t))}));
                EXPECT_LT(away, 0.005);
                // The curve runs with the clock and its arcs against it, so the end of each arc
                // meets the start of the one before. The first arc has none before it and is given
                // a difference of 0.
                const auto *arc = as<ArcElement>(page[i]), *last = i ? as<ArcElement>(page[i - 1]) : arc;
                EXPECT_LT(std::abs(i ? arc->angleEnd() - last->angleStart() : 0), M_PI / 360) << "a kink";
            }
        }
    }
    // With evenly spaced knots the curve doesn't reach its outer points. It begins at (P0 + 4 P1 +
    // P2) / 6, that is (10/6, 50/6), and ends likewise on the other side.
    const auto open = elements(dxf("0 SPLINE 8 0 71 3 40 0 40 1 40 2 40 3 40 4 40 5 40 6 40 7" + points));
    expectAt(open.front()->end(), 10 / 6., 50 / 6.);
    expectAt(open.back()->start(), 50 / 6., 50 / 6.);
}

// As Inkscape writes rounded corners
TEST_F(DxfFiles, ACurveThatIsNearlyOneArcOrLineBecomesThat)
{
    const QByteArray knots = "0 SPLINE 8 0 71 3 40 0 40 0 40 0 40 0 40 1 40 1 40 1 40 1 ";
    // The usual curve for a quarter circle: its inner points lie 0.5523 * 5 = 2.7614 along the
    // tangents.
    const auto corner = elements(dxf(knots + "10 5 20 0 10 5 20 2.7614 10 2.7614 20 5 10 0 20 5"));
    ASSERT_EQ(corner.size(), 1u);
    EXPECT_NEAR(as<ArcElement>(corner[0])->radius(), 5, 0.005);
    // Control points on one line but at uneven distances, so the curve is straight although its
    // speed changes.
    const auto line = elements(dxf(knots + "10 0 20 0 10 10 20 0 10 20 20 0 10 50 20 0"));
    ASSERT_EQ(line.size(), 1u);
    EXPECT_EQ(line[0]->type(), ElementType::Line);
}

// Two lines have four angles: the one with the arc is meant, wherever the file has the vertex.
TEST_F(DxfFiles, AnglesOfTwoLinesAreReadWithAnyOfTheirEndsAtTheVertex)
{
    // One line lies on the x axis, the other on the y axis. In the third row neither touches the
    // vertex, which must be found where both would cross.
    for (const char *lines :
         {"13 0 23 0 14 9 24 0 15 0 25 0 10 0 20 9", "13 0 23 0 14 9 24 0 15 0 25 9 10 0 20 0",
          "13 5 23 0 14 9 24 0 15 0 25 2 10 0 20 9"}) {
        // 34 is type 2 with a further bit of 32 and must be read like the plain 2 used below. The
        // arc passes (2, 2), so its radius is the root of 8.
        const auto page = elements(dxf(QByteArray("0 DIMENSION 8 0 70 34 16 2 26 2 11 3 21 3 ") + lines));
        ASSERT_EQ(page.size(), 1u);
        expectAt(page[0]->origin(), 0, 0);
        expectAt(page[0]->start(), std::sqrt(8), 0); // on the arc
        EXPECT_NEAR(as<AnnotationAngleMeasurementElement>(page[0])->angle(), 90, 1e-3) << lines;
    }
    // The x axis and a diagonal form angles of 45 and 135 degrees. The arc's point (-5, 1) lies
    // between the directions 45 and 180, so 135 is meant.
    const auto beside
        = elements(dxf("0 DIMENSION 8 0 70 2 13 0 23 0 14 9 24 0 15 0 25 0 10 9 20 9 16 -5 26 1"));
    EXPECT_NEAR(as<AnnotationAngleMeasurementElement>(beside[0])->angle(), 135, 1e-3);
}

TEST_F(DxfFiles, MeasurementsAndPointsAreNoEdges)
{
    const auto page = elements(
        dxf("0 DIMENSION 8 DIMENSIONS 70 1 13 9 23 0 14 0 24 0 0 DIMENSION 8 DIMENSIONS 70 5 10 3 20 3 13 5 "
            "23 0 14 0 "
            "24 5 15 0 25 0 0 POINT 8 0 10 4 0 LINE 8 internal_measure 11 5 0 TEXT 8 internal_measure 1 x "
            "0 DIMENSION 8 DIMENSIONS 2 *D1 70 0 10 9 20 5 13 0 23 0 14 9 24 0",
            "0 BLOCK 2 *D1 0 LINE 8 0 11 1 0 ENDBLK"));
    // Three dimensions, the point and the line on internal_measure, which becomes a measurement;
    // the text on that layer is dropped. The line in block *D1 is only the picture of its
    // dimension and must not appear as an edge.
    ASSERT_EQ(page.size(), 5u);
    EXPECT_EQ(page[0]->type(), ElementType::AnnotationLineMeasurement);
    expectAt(page[0]->end(), 9, 0);
    EXPECT_EQ(page[1]->type(), ElementType::AnnotationAngleMeasurement);
    EXPECT_EQ(page[2]->type(), ElementType::ReferencePoint);
    EXPECT_EQ(page[3]->type(), ElementType::AnnotationLineMeasurement);
    // This dimension is measured along its own line at y = 5, so its end is (0, 5) and not the
    // measured corner (0, 0).
    expectAt(page[4]->end(), 0, 5);
}

TEST_F(DxfFiles, HostileFilesAreAnsweredSoon)
{
    // Each block holds the one before twice, so B30 would unfold to 2^30 lines from a file of a
    // few kilobytes. The reader has to limit what it unfolds, not only the size of the file.
    QByteArray doublings = "0 BLOCK 2 B0 0 LINE 8 0 11 1 0 ENDBLK";
    for (int i = 1; i <= 30; ++i) {
        const QByteArray insert = " 0 INSERT 8 0 2 B" + QByteArray::number(i - 1);
        doublings += " 0 BLOCK 2 B" + QByteArray::number(i) + insert + insert + " 0 ENDBLK";
    }
    // The text ends in a six-byte end mark. Without it the drawing is still read; two bytes less
    // cut into ENDSEC, and the file is refused.
    const QByteArray line = "0 LINE 8 0 11 1", whole = dxf(line);
    const struct {
        const char *what;
        QByteArray content;
        // A count tells how much survives: an entity that can't be used is left out while the
        // plain line beside it stays, but a drawing that yields nothing usable or too much may be
        // refused as a whole.
        int elements; // -1: the file is refused
    } cases[] = {
        {"holds itself", dxf("0 INSERT 8 0 2 A", "0 BLOCK 2 A 0 INSERT 8 0 2 A 0 LINE 8 0 11 1 0 ENDBLK"), 1},
        {"30 doublings", dxf("0 INSERT 8 0 2 B30 " + line, doublings), 1},
        {"12 doublings", dxf("0 INSERT 8 0 2 B12", doublings), 1},
        {"endless rows", dxf("0 INSERT 8 0 2 B0 70 2000000000 71 2000000000", doublings), -1},
        {"endless rows of nothing",
         dxf("0 INSERT 8 0 2 E 70 2000000000 71 2000000000", "0 BLOCK 2 E 0 ENDBLK"), 0},
        {"counts of -1", dxf("0 INSERT 8 0 2 B0 70 -1 71 -1 0 LWPOLYLINE 8 0 90 -1 10 0 10 5", doublings), 2},
        {"no knots", dxf("0 SPLINE 8 0 71 3 10 0 10 1 10 2 10 3"), -1},
        {"degree 99", dxf("0 SPLINE 8 0 71 99 40 0 40 1 10 0 10 1"), -1},
        {"endless curve", dxf("0 SPLINE 8 0 71 1 40 0 40 0 40 1 40 1 10 0 20 0 10 9e4 20 0"), 1},
        {"boundless curve", dxf(line + " 0 ELLIPSE 8 0 11 1e15 40 0.5 41 0.3 42 4.1"), 1},
        {"no numbers", dxf(line + " 0 LINE 8 0 11 nan 0 LINE 8 0 11 1e300 0 CIRCLE 8 0 40 1e9"), 1},
        {"long text", dxf("0 MTEXT 8 0 40 1 1 \"{\\S" + QByteArray(1'000'000, '1') + "\""), 1},
        {"a text like a library", dxf("0 TEXT 8 0 40 1 1 \"" + QByteArray(5'000'000, 'W') + "\""), -1},
        {"texts like a library",
         dxf("0 INSERT 8 0 2 T 70 9 71 9",
             "0 BLOCK 2 T 0 TEXT 8 0 40 1 1 " + QByteArray(50'000, 'W') + " 0 ENDBLK"),
         -1},
        {"empty", "", -1},
        {"cut off", whole.left(whole.size() - 8), -1},
        {"cut off before its entities", whole.left(whole.indexOf("0\nSECTION\n2\nENTITIES")), -1},
        {"whole but for its end mark", whole.left(whole.size() - 6), 1},
        {"in several sections", section("ENTITIES", {}) + section("ENTITIES", tags(line)) + whole, 2},
        {"a code that is no number", dxf(line + " x 0"), -1},
        {"binary", "AutoCAD Binary DXF\r\n\x1a", -1},
        {"DWG", "AC1032 and more", -1},
        {"not a drawing", "Dear Sir,\nplease\n", -1}};
    for (const auto &given : cases) {
        // Measures processor time and not the time on the wall, so a busy machine doesn't fail the
        // test.
        const std::clock_t before = std::clock();
        const auto imported = read(given.content);
        EXPECT_EQ(imported ? int(imported->page.elements.size()) : -1, given.elements) << given.what;
        // A refusal must come with a message that names the file, not merely without a result.
        EXPECT_TRUE(imported || imported.message.startsWith("a.dxf couldn't be read: ")) << given.what;
        EXPECT_LT(std::clock() - before, 10 * CLOCKS_PER_SEC) << given.what;
    }
    const QString large = saved(whole, "large.dxf");
    // The file begins with a whole drawing and is stretched to one byte over 256 MiB, yet it must
    // be refused.
    ASSERT_TRUE(QFile::resize(large, (256 << 20) + 1)); // with a hole, which takes no room
    EXPECT_FALSE(readDxfFile(large, styles, DxfChoices(settings.units(), {})));
}

TEST_F(DxfFiles, TheEndOfAPolylineIsNoThingOfItsOwn)
{
    const QString path
        = saved(dxf("0 POLYLINE 8 x 0 VERTEX 8 x 10 0 0 VERTEX 8 x 10 9 0 SEQEND 8 x"), "old.dxf");
    // The vertices and the end mark carry the layer too, but the polyline counts once. Nor may the
    // end mark be reported as skipped.
    EXPECT_EQ(analyzeDxfFiles({path}, styles).at(0).occurrences, 1);
    const auto made = makeDropIn(**openDxfFile(path), *styles, DxfChoices(settings.units()));
    EXPECT_EQ(made->dropIn.dropInElement->elements()->size(), 1u);
    EXPECT_TRUE(made->skipped.isEmpty());
}

TEST_F(DxfFiles, WhatTheFileHidesAndMeshesStayOut)
{
    // Flag 64 makes the polyline a mesh of faces. It must be counted once as a whole, and its
    // vertices must not turn into lines.
    const QByteArray mesh = "0 POLYLINE 8 0 70 64 0 VERTEX 10 50 70 192 0 VERTEX 10 90 20 9 70 192 "
                            "0 VERTEX 70 128 71 1 72 2 0 SEQEND";
    // 60 1 marks an entity as invisible, in the drawing as well as in a block. Vertices with 16
    // are the frame of a smoothed polyline, those with 8 its curve.
    const auto read = this->read(
        dxf("0 LINE 8 0 60 1 11 90 0 LINE 8 0 60 0 11 5 0 INSERT 8 0 2 A " + mesh
                + " 0 POLYLINE 8 0 70 4 0 VERTEX 10 0 70 16 0 VERTEX 10 30 20 90 70 16 0 VERTEX 10 1 70 8 "
                  "0 VERTEX 10 9 20 5 70 8 0 SEQEND",
            "0 BLOCK 2 A 0 LINE 8 0 60 1 11 90 0 LINE 8 0 11 7 0 ENDBLK"));
    ASSERT_EQ(read->page.elements.size(), 3u);
    EXPECT_EQ(read->page.elements[0]->length(), 5);
    EXPECT_EQ(read->page.elements[1]->elements()->size(), 1u);
    expectAt(read->page.elements[2]->end(), 1, 0); // of the curve, not of the frame that it follows
    EXPECT_EQ(read->skipped, (QMap<QString, int>{{"MESH", 1}}));
}

TEST_F(DxfFiles, DropInsTakeTheirTextsAsDescription)
{
    const QString path = saved(
        dxf("0 LINE 8 x 10 10 20 10 11 20 21 10 0 TEXT 8 x 40 1 1 A 0 TEXT 8 x 40 1 1 B 0 POINT 8 x"),
        "sink.dxf");
    const auto dropIn = readDxfDropIn(path, styles, DxfChoices(settings.units()));
    ASSERT_TRUE(dropIn) << dropIn.message.toStdString();
    // Each text is added with a comma before it, in the order of the file, so the description can
    // be appended to a name.
    EXPECT_EQ(dropIn->description, ", A, B");
    EXPECT_EQ(dropIn->dropInElement->elements()->size(), 3u);
}

TEST_F(DxfFiles, CutoutsOfDropInsAreDrawnInAnyWay)
{
    // The outlines are a polyline with a bulging front, a tilted ellipse, half an ellipse and a
    // closed spline. Width and height are those of the true curve: a bulge of 0.5 over 20 reaches
    // 5 beyond the side, so 15 becomes 20.
    const struct {
        QByteArray entity;
        double width, height;
    } rows[] = {
        {"LWPOLYLINE 8 green 90 4 70 1 10 10 20 10 42 0.5 10 30 20 10 42 0 10 30 20 25 10 10 20 25", 20, 20},
        {"ELLIPSE 8 green 10 40 20 40 11 10 21 10 40 0.5", std::sqrt(500), std::sqrt(500)},
        {"ELLIPSE 8 green 10 40 20 40 11 20 40 0.5 41 3.14159265 42 6.28318531", 40, 10},
        {"SPLINE 8 green 70 3 71 3 40 0 40 1 40 2 40 3 40 4 40 5 40 6 40 7 40 8 40 9 40 10 "
         "10 20 20 20 10 44 20 20 10 44 20 44 10 20 20 44 10 20 20 20 10 44 20 20 10 44 20 44",
         22, 22}};
    for (const auto &[entity, width, height] : rows) {
        SCOPED_TRACE(entity.toStdString());
        const QString path = saved(dxf("0 " + entity), "sink.dxf");
        const DxfChoices choices(settings.units(), analyzeDxfFiles({path}, styles));
        const auto dropIn = readDxfDropIn(path, styles, choices)->dropInElement;
        // A curve made of several arcs may come as one element that holds them; otherwise the
        // sides are used directly.
        const ElementList &sides = *dropIn->elements(), *arcs = sides.at(0)->elements();
        const Rect box = boundingBoxOf(arcs ? *arcs : sides);
        // The cutout is centered on x = 0 with its front at y = 0, wherever it was drawn.
        expectAt(box.topLeft(), -width / 2, 0);
        expectAt(box.bottomRight(), width / 2, height);
    }
}

TEST_F(DxfFiles, SetbacksOfDropInsCountFromTheFrontOfTheCutout)
{
    // The front side comes first and has its middle at (20, 10), which lets the test below find it
    // as the first element.
    const QByteArray cutout
        = "0 LINE 8 green 10 10 20 10 11 30 21 10 0 LINE 8 green 10 30 20 10 11 30 21 25 "
          "0 LINE 8 green 10 30 20 25 11 10 21 25 0 LINE 8 green 10 10 20 25 11 10 21 10 ";
    // The center line and the rim reach farther forward than the cutout, but must not shift the
    // setback. In the last row the upright line at x = 0 marks the place the sink was drawn for,
    // so the drawn position is kept.
    const struct {
        const char *what;
        QByteArray more;
        Point front;
    } rows[] = {
        {"a center line", "0 LINE 8 x 10 20 20 4 11 20 21 30", {0, 0}},
        {"a rim and a title", "0 CIRCLE 8 x 10 25 20 17 40 14 0 TEXT 8 green 10 9 20 2 40 1 1 Sink", {0, 0}},
        {"drawn around its place", "0 LINE 8 x 10 0 20 4 11 0 21 30", {20, 10}}};
    for (const auto &[what, more, front] : rows) {
        SCOPED_TRACE(what);
        const QString path = saved(dxf(cutout + more), "sink.dxf");
        const DxfChoices choices(settings.units(), analyzeDxfFiles({path}, styles));
        // A copy, because completing it changes the element.
        DropInElement placed = *readDxfDropIn(path, styles, choices)->dropInElement;
        placed.addElementCompleted(); // as it is done where it is placed
        expectAt(placed.elements()->front()->mid(), front.x, front.y);
    }
}

TEST_F(DxfFiles, SinksAreSetFromTheirFrontWhereverTheirDrawingBegins)
{
    // A drawing that begins at a corner, at its middle or at its rim is moved so that the cutout
    // is centered with its front at 0. One that already lies sensibly around the front of the top
    // keeps its place, even 7.62 before it or 8 behind it. Small outlets and rows of faucets stay
    // where they are, while a trough 60 wide is moved.
    const struct {
        const char *begins;
        Point drawn, set; // the front left corner of what is cut
        Point size = {60, 40};
        int count = 1; // each 8" beside the one before
    } rows[]
        = {{"at a corner", {0, 0}, {-30, 0}},
           {"at the other one", {-60, -40}, {-30, 0}},
           {"in the middle", {-30, -20}, {-30, 0}},
           {"at a corner of its rim", {5, 5}, {-30, 0}},
           {"at the back of its rim", {-30, -45}, {-30, 0}},
           {"at the front of the top, to which an apron reaches", {-30, -7.62f}, {-30, -7.62f}},
           {"at the front of the top, with a setback", {-30, 8}, {-30, 8}},
           {"beside it", {15, 0}, {15, 0}},
           {"in the middle of a trough", {-30, -6}, {-30, 0}, {60, 12}},
           {"in the middle of an outlet", {-7, -6}, {-7, -6}, {14, 12}},
           {"between two outlets", {-13.66f, -5.7f}, {-13.66f, -5.7f}, {7, 11.4f}, 2},
           {"in the middle of a row of faucets", {-10, -2}, {-10, -2}, {20, 4}}};
    for (const auto &[begins, drawn, set, size, count] : rows) {
        SCOPED_TRACE(begins);
        const auto tag = [](int code, float value) {
            return QByteArray::number(code) + ' ' + QByteArray::number(value) + ' ';
        };
        QByteArray outlines;
        for (int i = 0; i < count; ++i) {
            outlines += "0 LWPOLYLINE 8 green 90 4 70 1 ";
            // Front and back have an extra corner in their middle, so six corners are written
            // although 90 says 4.
            for (const Point corner :
                 {Point(0, 0), Point(size.x / 2, 0), Point(size.x, 0), size, Point(size.x / 2, size.y),
                  Point(0, size.y)})
                outlines += tag(10, drawn.x + corner.x + i * 20.32f) + tag(20, drawn.y + corner.y);
        }
        const QString path = saved(dxf(outlines + "0 LINE 8 x 10 0 20 0 11 0 21 5"), "sink.dxf");
        const DxfChoices choices(settings.units(), analyzeDxfFiles({path}, styles));
        const auto dropIn = readDxfDropIn(path, styles, choices)->dropInElement;
        // The first four sides, from the front left corner round to the middle of the back,
        // already span the whole first outline. A second outlet and the line on layer x therefore
        // stay out of the box.
        const ElementList sides(dropIn->elements()->begin(), dropIn->elements()->begin() + 4);
        expectAt(boundingBoxOf(sides).topLeft(), set.x, set.y);
    }
}

TEST_F(DxfFiles, EachFileBecomesAPageInTheOrderOfTheirNumbers)
{
    OpenJob open;
    QStringList paths;
    // Given out of order and with mixed case: the pages must follow the numbers, 2 before 10,
    // which a comparison by letters would reverse.
    for (const char *name : {"Kitchen_10.dxf", "Kitchen_2.dxf", "bad.dxf", "kitchen_1.dxf"})
        paths << saved(QByteArray(name) == "bad.dxf" ? "?" : dxf("0 LINE 8 0 11 50"), name);
    QStringList errors;
    const DxfChoices choices(settings.units(), analyzeDxfFiles(paths, styles));
    // One bad file makes the result false, but the others are still imported. The callback gets no
    // page for the bad one, only its error.
    EXPECT_FALSE(QCoro::waitFor(importDxfFiles(
        open.session, paths, choices, [&](const QString &, const DrawingEntity *page, const QString &error) {
            if (!page)
                errors << error;
        })));
    EXPECT_EQ(errors, QStringList("bad.dxf couldn't be imported"));
    // The names are read after reopening, so they come from what was stored and not from what the
    // import still held. The bad file takes no page number.
    open.reopen();
    QStringList names;
    for (const auto &page : open.job().drawings())
        names << page->entity.displayName();
    EXPECT_EQ(names, (QStringList{"kitchen_1 (P1)", "Kitchen_2 (P2)", "Kitchen_10 (P3)"}));
}
