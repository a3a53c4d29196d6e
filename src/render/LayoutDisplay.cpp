#include "render/LayoutDisplay.h"

#include "adornments/EdgeStyleLabels.h"
#include "core/TextOf.h"
#include "render/AdornmentDisplay.h"
#include "render/DrawingDisplay.h"
#include "render/TextMeasure.h"

namespace vardel {

namespace {

using Fill = DisplayList::Fill;
using NameOf = std::function<QString(QUuid)>;

DrawingStyle styleOf(const Element &element)
{
    return element.state == ElementState::Conflicting ? DrawingStyle::Differing : DrawingStyle::Normal;
}

// From where a piece is stored to where it shows
struct Way {
    Point by = {0, 0};
    Point pivot = {0, 0}; // where the piece is stored
    double radians = 0;

    Point operator()(Point point) const
    {
        return (radians == 0 ? point : point.rotated(pivot, radians)).moved(by.x, by.y);
    }
    void operator()(Points &points) const
    {
        for (Point &point : points)
            point = (*this)(point);
    }
    void operator()(DisplayList::Arc &arc) const
    {
        arc.center = (*this)(arc.center);
        arc.startAngle += float(radians);
    }
};

void append(DisplayList &list, DisplayList &&piece, const Way &way)
{
    const auto take = [](auto &into, auto &from, const auto &move) {
        for (auto &item : from) {
            move(item);
            into.push_back(std::move(item));
        }
    };
    take(list.fills, piece.fills, [&](Fill &fill) { way(fill.outline); });
    take(list.lines, piece.lines, [&](DisplayList::Line &line) {
        line.start = way(line.start), line.end = way(line.end);
    });
    take(list.arcs, piece.arcs, [&](DisplayList::Arc &arc) { way(arc); });
    take(list.markers, piece.markers, [&](DisplayList::Marker &marker) { marker.at = way(marker.at); });
    take(list.labels, piece.labels, [&](DisplayList::Label &label) {
        label.at = way(label.at), label.aside = way(label.aside);
        label.angle += float(way.radians);
    });
    take(list.extents, piece.extents, [&](DisplayList::Extent &extent) {
        extent.start = way(extent.start), extent.end = way(extent.end);
    });
    take(list.angles, piece.angles, [&](DisplayList::Angle &angle) { way(angle.arc); });
}

void addStone(DisplayList &list, const SlabShapeElement &shape)
{
    list.fills.push_back({Fill::Stone, shape.unfinishedPolygon().points()});
    addCutouts(list, shape, shape.slabUuid.isNull() ? Fill::Cutout : Fill::Slab);
}

// Backsplashes have a sawn outline only.
void addFinished(DisplayList &list, const SlabShapeElement &shape)
{
    addElements(list, shape.finishedOutline.empty() ? shape.unfinishedOutline : shape.finishedOutline);
    addElements(list, shape.finishedCutouts);
}

void addShape(DisplayList &list, const SlabShapeElement &shape, Point by, const NameOf &nameOf)
{
    DisplayList piece;
    addStone(piece, shape);
    addFinished(piece, shape);
    if (nameOf)
        piece.labels.push_back(
            {.at = shape.boundingBox().center(),
             .text = nameOf(shape.jobDrawingUuid),
             .tag = DisplayList::Tag::Note,
             .span = shape.boundingBox().width(),
             .style = styleOf(shape)});
    append(list, std::move(piece), {by});
}

Points outlineOf(const Rect &box)
{
    const auto corners = box.points();
    return {corners.begin(), corners.end()};
}

void addSlab(DisplayList &list, const SlabElement &slab, Point origin, const NameOf &nameOf)
{
    const Points corners = outlineOf({origin, origin.moved(slab.width, slab.height)});
    list.fills.push_back({Fill::Slab, corners});
    for (std::size_t i = 0; i < corners.size() && styleOf(slab) != DrawingStyle::Normal; ++i)
        list.lines.push_back({corners[i], corners[(i + 1) % 4], 0, styleOf(slab)});
    for (const auto &shape : slab.shapes)
        addShape(list, *shape, origin, nameOf);
}

Rect boxOf(const DisplayList &list)
{
    Rect box;
    if (list.fills.empty())
        return box;
    box.setMinMax();
    for (const Fill &fill : list.fills)
        box.adjustRectangle(fill.outline);
    return box;
}

} // namespace

Rect addSlab(DisplayList &list, const SlabElement &slab)
{
    addSlab(list, slab, {0, 0}, {});
    return boxOf(list);
}

Rect addLayout(DisplayList &list, const LayoutScene &scene, const NameOf &nameOf)
{
    for (const auto &[slab, origin] : scene.slabs())
        addSlab(list, *slab, origin, nameOf);
    const std::vector<Point> steps = scene.stepsIntoRows(); // the page has perhaps never shown it
    for (std::size_t i = 0; i < steps.size(); ++i)
        addShape(list, *scene.unassigned()[i], steps[i], nameOf);
    return boxOf(list);
}

void LayoutDisplay::addShape(DisplayList &list, const SlabShapeElement &shape) const
{
    addStone(list, shape);
    if (aids.geometryLayer) {
        addElements(list, shape.unfinishedOutline);
        addElements(list, shape.unfinishedCutouts);
    }
    if (aids.dimensionLayer)
        addFinished(list, shape);
    if (aids.alphaCamMode) {
        for (DisplayList::Line &line : list.lines)
            line.style = DrawingStyle::Plain;
        for (DisplayList::Arc &arc : list.arcs)
            arc.style = DrawingStyle::Plain;
    }
    if (aids.seamShapeIssues && shape.isSeparatedSeamShape) {
        const Rect &box = shape.boundingBox();
        list.fills.push_back(
            {Fill::SeamedTop, shape.unfinishedPolygon().points(), shape.seamedSplitSequence});
        list.labels.push_back(
            {.at = box.center(),
             .text = QString::number(shape.seamedSplitSequence),
             .tag = DisplayList::Tag::Watermark,
             .height = std::min(box.width(), box.height())});
    }
    if (!aids.textLayer)
        return;
    addElements(list, shape.labels);
    if (styles && (shape.isBacksplashShape ? aids.edgeStyleSplashLabels : aids.edgeStyleLabels))
        for (const EdgeStyleLabelPtr &label : edgeStyleLabelsOf(shape, *styles, &measureText, {}))
            addEdgeName(list, *label);
}

void LayoutDisplay::addTitle(
    DisplayList &list, const LayoutScene::PlacedSlab &placed, const LayoutEntity &layout) const
{
    const SlabElement &slab = *placed.slab;
    const SlabProduct *product = layout.findSlabProductByUuid(slab.productUuid);
    if (!product)
        return;
    QString name = product->fullDisplayName();
    if (slab.isTemplateSlabConfigured() && !slab.shapes.empty() && nameOf)
        if (const QString page = nameOf(slab.shapes.front()->jobDrawingUuid); !page.isEmpty())
            name += " - " + page;
    list.captions.push_back(
        {DisplayList::Caption::Above,
         {placed.origin, placed.origin.moved(slab.width, slab.height)},
         slab.displayName(name)});
}

void LayoutDisplay::addContent(DisplayList &list, const LayoutScene &scene, const Shapes &chosen)
{
    for (const LayoutScene::PlacedSlab &placed : scene.slabs()) {
        const SlabElement &slab = *placed.slab;
        const Fill::Kind kind = slab.isTemplateSlabConfigured() ? Fill::TemplateSlab
            : slab.isReserveSplashRowConfigured()               ? Fill::SplashSlab
                                                                : Fill::Slab;
        list.fills.push_back({kind, outlineOf(scene.boxOf(slab))});
        list.fills.push_back({Fill::WorkArea, outlineOf(scene.workAreaOf(slab))});
        if (kind == Fill::SplashSlab)
            for (const SlabRow &row : slab.backsplashRows())
                if (Rect room = row.remainingRectangle; !row.isRowOverloaded) {
                    room.offsetByPoint(placed.origin);
                    list.fills.push_back({Fill::SplashRoom, outlineOf(room)});
                }
        addTitle(list, placed, scene.layout());
    }
    if (!scene.unassigned().empty())
        list.captions.push_back(
            {DisplayList::Caption::Above, scene.unassignedArea(), textOf("Layout_UnassignedShapes")});

    _resting.clear();
    _outlines.clear();
    std::vector<Rect> boxes;
    for (const auto &shape : scene.shapes())
        if (std::ranges::find(chosen, shape) == chosen.end()) {
            _resting.push_back(shape);
            _outlines.push_back(scene.outlineOf(*shape));
            boxes.push_back(scene.boxOf(*shape));
        }
    _places.emplace(std::move(boxes));
    for (std::size_t i = _resting.size(); i-- > 0;) { // the upmost last
        const SlabShapeElement &shape = *_resting[i];
        DisplayList piece;
        addShape(piece, shape);
        const auto slab = scene.slabAround(scene.boxOf(shape));
        if (!slab)
            piece.fills.push_back({Fill::OffSlab, shape.unfinishedPolygon().points()});
        else if (!slab->isTemplateSlabConfigured() && !overlapping(_outlines[i], i).empty())
            piece.fills.push_back({Fill::Overlapping, shape.unfinishedPolygon().points()});
        append(list, std::move(piece), {scene.originOf(shape)});
        addName(list, shape, scene.boxOf(shape));
    }
}

void LayoutDisplay::addChosen(
    DisplayList &list, const LayoutScene &scene, const Shapes &chosen, Point by, double radians) const
{
    for (const auto &shape : chosen) {
        const Point origin = scene.originOf(*shape);
        const Way way{origin.moved(by.x, by.y), shape->origin(), radians};
        Polygon outline = shape->unfinishedPolygon();
        if (outline.points().empty())
            continue;
        outline.rotate(way.pivot, radians);
        outline.offset(way.by.x, way.by.y);
        const std::vector<std::size_t> covered = overlapping(outline, _outlines.size());
        for (const std::size_t i : covered)
            list.fills.push_back({Fill::Overlapping, _outlines[i].points()});
        DisplayList piece;
        addShape(piece, *shape);
        append(list, std::move(piece), way);
        const auto slab = scene.slabAround(outline.boundingBox());
        const bool isOverlapping = slab && !slab->isTemplateSlabConfigured() && !covered.empty();
        list.fills.push_back(
            {!slab               ? Fill::OffSlab
                 : isOverlapping ? Fill::Overlapping
                                 : Fill::Rollover,
             outline.points()});
        list.fills.push_back({Fill::Chosen, outline.points()});
        addName(list, *shape, outline.boundingBox());
    }
}

std::vector<std::size_t> LayoutDisplay::overlapping(const Polygon &outline, std::size_t itself) const
{
    std::vector<std::size_t> found;
    if (_places)
        for (const std::size_t i : _places->find(outline.boundingBox()))
            if (i != itself && outline.intersectsWith(_outlines[i], false))
                found.push_back(i);
    return found;
}

void LayoutDisplay::addName(DisplayList &list, const SlabShapeElement &shape, const Rect &box) const
{
    if (aids.textLayer && aids.slabShapeReference && nameOf)
        list.captions.push_back(
            {DisplayList::Caption::Inside, box,
             textOf("Layout_ShapeName")
                 .arg(nameOf(shape.jobDrawingUuid))
                 .arg(shape.partSequence)
                 .arg(shape.totalParts)});
}

void LayoutDisplay::addFaulty(DisplayList &list, const LayoutScene &scene, const Shapes &shapes)
{
    for (const auto &shape : shapes)
        list.fills.push_back({Fill::Faulty, scene.outlineOf(*shape).points()});
}

} // namespace vardel
