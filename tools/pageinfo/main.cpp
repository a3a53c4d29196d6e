/*
 * Takes a page through the same steps that its drawing depends on and reports the results as JSON.
 * readPage() parses and finalizes the elements; buildShapes() and adorn() then work from that one
 * page independently of each other, and the infoOf() overloads turn their results into JSON. With
 * --picture both results are also painted into an image. Exceptions end in main() as one line on
 * standard error and exit code 1.
 */
#include "adornments/Adornments.h"
#include "core/JsonText.h"
#include "core/Units.h"
#include "model/elements/ElementJson.h"
#include "model/elements/Lists.h"
#include "model/entities/DrawingEntity.h"
#include "model/outline/OutlineEdges.h"
#include "model/outline/OutlinePolygon.h"
#include "render/AdornmentDisplay.h"
#include "render/DrawingDisplay.h"
#include "render/DrawingLook.h"
#include "render/DrawingPainter.h"
#include "render/TextMeasure.h"
#include "shapes/MaterialArea.h"
#include "shapes/ShapeBuilder.h"

#include <QCommandLineParser>
#include <QFile>
#include <QGuiApplication>
#include <QPainter>
#include <nlohmann/json.hpp>

#include <cstdio>

using namespace vardel;

namespace {

const EdgeStyleSetEntity &styles()
{
    return EdgeStyleSetEntity::builtIn();
}

ElementList readPage()
{
    QFile input;
    if (!input.open(stdin, QIODevice::ReadOnly))
        throw std::runtime_error("Cannot read standard input");
    const Json page = parseOutsideJson(input.readAll());
    // A key is looked up only in an object; other JSON, such as a bare list, leads to the same
    // message as an object without elements.
    const Json *elements = page.is_object() ? findKey(page, "elements") : nullptr;
    if (!elements || !elements->is_array())
        throw std::invalid_argument("No page: an object with a list \"elements\" is needed");
    ElementList read = readElements(*elements);
    // Done once here, before the pieces and the adornments are computed from the elements.
    forEach(read, [](Element &element) { element.finalizeGeometry(); });
    return read;
}

Json pointsOf(const Points &points)
{
    Json list = Json::array();
    for (const Point point : points)
        list.push_back({{"x", jsonOf(point.x)}, {"y", jsonOf(point.y)}});
    return list;
}

// Along the edges, from the outline's first element on.
Json edgeLengthsOf(const ElementList &outline)
{
    auto edges = buildEdgesFromOutlineElements(outline, styles());
    // The edges may start anywhere in the outline, so the one that holds its first element is
    // turned to the front: B, C, A becomes A, B, C when that element is in A. If no edge holds it,
    // the search ends at edges.end() and the order stays as it is.
    std::rotate(
        edges.begin(),
        std::find_if(
            edges.begin(), edges.end(),
            [&](const ShapeEdge &edge) {
                return std::find(edge.elements.begin(), edge.elements.end(), outline.front())
                    != edge.elements.end();
            }),
        edges.end());
    Json lengths = Json::array();
    for (const ShapeEdge &edge : edges) {
        // One edge may consist of several elements, whose lengths add up: 30 and 12 give 42.
        double length = 0;
        for (const ElementPtr &element : edge.elements)
            length += element->linearLength();
        lengths.push_back(length);
    }
    return lengths;
}

Json areasOf(const ElementList &cutouts)
{
    Json areas = Json::array();
    for (const ElementPtr &cutout : cutouts)
        areas.push_back(jsonOf(cutoutArea(*cutout)));
    return areas;
}

// Describes one piece twice, finished and unfinished, so that the two can be compared. The edge
// lists start at the first element of their own outline, and the cutout areas follow the order of
// the cutouts.
Json infoOf(const SlabShapeElement &shape)
{
    return {
        {"finishedArea", jsonOf(materialArea(shape))},
        {"unfinishedArea", jsonOf(shape.unfinishedPolygon().area())},
        {"finishedEdges", edgeLengthsOf(shape.finishedOutline)},
        {"unfinishedEdges", edgeLengthsOf(shape.unfinishedOutline)},
        {"finishedCutouts", areasOf(shape.finishedCutouts)},
        {"unfinishedCutouts", areasOf(shape.unfinishedCutouts)},
        {"isBacksplash", shape.isBacksplashShape},
        {"splitSeamedShapeUuid", jsonOf(shape.splitSeamedShapeUuid)},
        {"labels", writeElements(shape.labels)}};
}

template <class List, class F> Json listOf(const List &list, F value)
{
    Json values = Json::array();
    for (const auto &item : list)
        values.push_back(value(item));
    return values;
}

// The calculation takes a drawing, not a bare list, so the page is put into a temporary one and
// prepared for rendering first. A missing result becomes an exception, so the callers can use the
// pointer without a test.
AdornmentsPtr adorn(const ElementList &page)
{
    DrawingEntity drawing;
    drawing.elements = page;
    drawing.finalizeForRendering();
    const AdornmentsPtr adornments = calculateAdornments({drawing, styles(), &measureText});
    if (!adornments)
        throw std::runtime_error("The adornments could not be computed");
    return adornments;
}

// Along the edge, unlike its dimension, which leads to the sharp corners that arcs have rounded.
double lengthOf(const LineEdge &edge)
{
    // An arc is measured along its curve, by its first element; a straight edge from end to end,
    // so (0,0) to (3,4) gives 5.
    return edge.isEdgeAnArcElement() ? edge.elements[0]->linearLength() : edge.start.distance(edge.end);
}

Json infoOf(const AdornmentsPtr &adornments)
{
    Points breaks, intersections;
    for (const ElementPoint &open : adornments->contiguousBreaks)
        breaks.push_back(open.point);
    // Each entry may hold several points; they are joined into one list, which no longer tells
    // which elements crossed.
    for (const ElementCrossings &crossings : adornments->intersections)
        intersections.insert(intersections.end(), crossings.points.begin(), crossings.points.end());
    return {
        {"edgeLines",
         listOf(adornments->edges, [](const LineEdgePtr &edge) { return jsonOf(lengthOf(*edge)); })},
        {"dimensions",
         listOf(
             adornments->dimensions,
             [](const DimensionMeasurement &dimension) { return jsonOf(dimension.length); })},
        {"angles",
         listOf(adornments->allLineAngles(), [](const LineAngle &angle) { return jsonOf(angle.angle); })},
        {"breaks", pointsOf(breaks)},
        {"intersections", pointsOf(intersections)}};
}

// What cannot be built is part of the answer, not a failure of the tool: errors stand beside the
// shapes that did succeed.
Json infoOf(const BuildResult &built)
{
    Json shapes = Json::array(), errors = Json::array(), fixes = Json::array();
    for (const auto &shape : built.shapes)
        shapes.push_back(infoOf(*shape));
    for (const BuildError &error : built.errors)
        errors.push_back({{"key", jsonOf(error.error)}, {"points", pointsOf(error.locations)}});
    for (const Fix &fix : built.fixes)
        fixes.push_back(
            {{"reason", int(fix.reason)}, {"distance", fix.distance ? Json(*fix.distance) : Json()}});
    return {{"shapes", shapes}, {"errors", errors}, {"fixes", fixes}};
}

// An outline from which no polygon can be made is left without a fill; its lines can still be
// added by the caller.
void addFill(DisplayList &list, const ElementList &outline, DisplayList::Fill::Kind kind)
{
    if (const auto polygon = createPolygonFromClockwiseOutline(outline))
        list.fills.push_back({kind, polygon->points()});
}

// The pieces as sawn, and over them the page as drawn.
void paintPicture(
    const QString &file, const ElementList &page, const BuildResult &built, const Adornments &adornments)
{
    constexpr double kSize = 1200, kMargin = 90; // lengths of short sides stand beside them
    DisplayList list;
    // Starts with the page and grows by each piece, since an unfinished outline may reach beyond
    // what was drawn.
    Rect box = boundingBoxOf(page);
    for (const auto &shape : built.shapes) {
        addFill(list, shape->unfinishedOutline, DisplayList::Fill::Stone);
        for (const ElementPtr &cutout : shape->unfinishedCutouts)
            addFill(list, *cutout->elements(), DisplayList::Fill::Cutout);
        // The sawn outline goes in as ghosted lines before the page's own, which are added once
        // all pieces are done.
        forEach(shape->unfinishedOutline, [&](Element &e) { addElement(list, e, DrawingStyle::Ghosted); });
        box.adjustRectangle(shape->boundingBox());
    }
    forEach(page, [&](Element &e) { addElement(list, e, DrawingStyle::Normal); });
    addAdornments(list, adornments, Units(UnitType::Centimeters, 1), {});
    // An error can have several places, and each gets its own mark.
    for (const BuildError &error : built.errors)
        for (const Point point : error.locations)
            list.markers.push_back({point, DisplayList::Mark::Break, DrawingStyle::Error, {}});

    // The longer side fills 1200 less both margins, 1020 pixels. A box of 300 by 150 gets the
    // scale 3.4 and an image of 1200 by 690. The 1 keeps an empty or tiny page from dividing by
    // zero or being enlarged without limit.
    const double scale = (kSize - 2 * kMargin) / std::max({box.width(), box.height(), 1.f});
    const QSizeF size(box.width() * scale + 2 * kMargin, box.height() * scale + 2 * kMargin);
    const DrawingLook look(styles(), false);
    QImage image(size.toSize(), QImage::Format_ARGB32_Premultiplied);
    image.fill(look.ground);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    // The negative scale turns the page's upward y into the image's downward one. The offsets put
    // box.left 90 pixels from the left rim and y = box.bottom 90 pixels from the upper one, with
    // smaller y below it.
    paint(
        painter, list, look, {scale, 0, 0, -scale, kMargin - box.left * scale, kMargin + box.bottom * scale});
    // Painting has to be finished before the image is saved.
    painter.end();
    if (!image.save(file))
        throw std::runtime_error("Cannot write " + file.toStdString());
}

} // namespace

int main(int argc, char **argv)
{
    // Set before the application object, which chooses its platform when it is made; this lets the
    // tool run without a display. A platform chosen by the caller is kept.
    if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM"))
        qputenv("QT_QPA_PLATFORM", "offscreen");
    // Standard error holds what is wrong with the page, not what Qt thinks of the machine.
    qInstallMessageHandler([](QtMsgType, const QMessageLogContext &, const QString &) { });
    QGuiApplication app(argc, argv);
    QCommandLineParser parser;
    parser.setApplicationDescription(
        "Reads a page, {\"elements\":[...]} as it is stored, from standard input and prints what becomes of "
        "it:\n"
        "the pieces of stone, what was repaired, what cannot be built, and the measures beside the edges. "
        "Lengths "
        "are centimetres.");
    parser.addHelpOption();
    const QCommandLineOption picture("picture", "Also draws the page and its pieces.", "file.png");
    parser.addOption(picture);
    parser.process(app);
    try {
        const ElementList page = readPage();
        // Pieces that cannot be built are reported in the result, so the exit code is 0 for them
        // too.
        const BuildResult built = buildShapes(page, {}, {styles()});
        const AdornmentsPtr adornments = adorn(page);
        Json info = infoOf(built);
        info["adornments"] = infoOf(adornments);
        // Printed before the picture is painted: if the image cannot be written, the JSON is
        // already out and only the exit code turns to 1.
        std::puts(dumpJson(info).constData());
        if (parser.isSet(picture))
            paintPicture(parser.value(picture), page, built, *adornments);
        return 0;
    } catch (const std::exception &error) {
        // Joins a message of several lines into one.
        std::fprintf(stderr, "%s\n", qPrintable(QString(error.what()).simplified()));
        return 1;
    }
}
