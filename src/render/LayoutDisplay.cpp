/*
 * Turns the slabs and pieces of a LayoutScene into display lists. A piece is first built in the
 * coordinates it is stored in, in a list of its own that begins with the fill of its stone; then
 * moved() carries it to its place on the canvas and the result is appended. addLayout() and
 * addSlab() do so for a plain picture, LayoutDisplay for two layers that obey the aids. There
 * addContent() has to run before addChosen(), since it notes the outlines of the resting pieces
 * with which the chosen ones are compared. Both layers draw on the same store of edge names.
 */
#include "render/LayoutDisplay.h"

#include "adornments/EdgeStyleLabels.h"
#include "core/TextOf.h"
#include "render/AdornmentDisplay.h"
#include "render/DrawingDisplay.h"
#include "render/TextMeasure.h"

namespace vardel {

// From where a piece is stored to where it shows
struct LayoutDisplay::Way {
    // Added after the turn, so the shift itself is not turned.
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

namespace {

using Fill = DisplayList::Fill;
using Way = LayoutDisplay::Way;
using NameOf = std::function<QString(QUuid)>;

DrawingStyle styleOf(const Element &element)
{
    return element.state == ElementState::Conflicting ? DrawingStyle::Differing : DrawingStyle::Normal;
}

// Captions stay as they are. They must therefore be added after this call, with places on the
// canvas, as shown() does.
DisplayList moved(DisplayList piece, const Way &way)
{
    for (Fill &fill : piece.fills)
        way(fill.outline);
    for (DisplayList::Line &line : piece.lines)
        line.start = way(line.start), line.end = way(line.end);
    for (DisplayList::Arc &arc : piece.arcs)
        way(arc);
    for (DisplayList::Marker &marker : piece.markers)
        marker.at = way(marker.at);
    for (DisplayList::Label &label : piece.labels) {
        label.at = way(label.at), label.aside = way(label.aside);
        label.angle += float(way.radians);
    }
    for (DisplayList::Extent &extent : piece.extents)
        extent.start = way(extent.start), extent.end = way(extent.end);
    for (DisplayList::Angle &angle : piece.angles)
        way(angle.arc);
    return piece;
}

// The stone has to be the first fill of a piece: roomForName() and addTint() take its outline from
// fills.front(). Cutouts of a piece that belongs to a slab are filled like that slab, which shows
// through them.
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
    // A shift alone: pivot and angle keep their defaults, so nothing is turned.
    list.append(moved(std::move(piece), {by}));
}

struct Range {
    float from, to;

    float length() const { return to - from; }
};

// Where the stone lies free along a line at this height, from left to right
std::vector<Range> freeAlong(const DisplayList &piece, float y)
{
    // Sorted, the crossings lead into the stone and out of it by turns. A stone from 0 to 100 with
    // a cutout from 30 to 60 gives 0, 30, 60, 100, and so the free ranges 0 to 30 and 60 to 100.
    std::vector<float> crossings;
    // A tint repeats the outline of the stone and would double its crossings, so other kinds of
    // fill are passed over.
    for (const Fill &fill : piece.fills)
        if (fill.kind == Fill::Stone || fill.kind == Fill::Slab || fill.kind == Fill::Cutout)
            for (std::size_t i = 0; i < fill.outline.size(); ++i) {
                // An edge counts if just one of its ends lies above the line. So a line through a
                // corner where the outline passes on counts it once, level edges drop out, and the
                // division below never meets zero.
                const Point a = fill.outline[i], b = fill.outline[(i + 1) % fill.outline.size()];
                if ((a.y > y) != (b.y > y))
                    crossings.push_back(a.x + (y - a.y) / (b.y - a.y) * (b.x - a.x));
            }
    std::ranges::sort(crossings);
    std::vector<Range> free;
    for (std::size_t i = 1; i < crossings.size(); i += 2)
        free.push_back({crossings[i - 1], crossings[i]});
    return free;
}

// Lays 24 level lines through the stone and tries each free range of each line as the first edge
// of a box. The box then grows line by line, narrowed to what stays free on all of them. The
// outline must not be empty.
Rect roomForName(const DisplayList &piece)
{
    constexpr int kLines = 24;
    constexpr float kWide = 8; // times as wide as high: more helps no name
    Rect box, best;
    box.setMinMax();
    box.adjustRectangle(piece.fills.front().outline);
    const float step = box.height() / kLines;
    std::vector<Range> lines[kLines];
    for (int i = 0; i < kLines; ++i)
        lines[i] = freeAlong(piece, box.top + (float(i) + 0.5f) * step);

    std::pair<float, float> most; // room for letters, then area
    for (int first = 0; first < kLines; ++first)
        for (Range room : lines[first])
            for (int last = first; last < kLines; ++last) {
                // Where a cutout splits the line, the box goes on with the part that shares most
                // with it.
                Range shared{0, 0};
                for (const Range &free : lines[last]) {
                    const Range both{std::max(room.from, free.from), std::min(room.to, free.to)};
                    if (both.length() > shared.length())
                        shared = both;
                }
                if (shared.length() <= 0)
                    break;
                // The room only gets narrower from here on, so a wide, low box and a narrow, high
                // one both get their turn.
                room = shared;
                // Measured from line to line: a box on a single line has no height and never wins.
                // If no box wins, the answer is a default Rect.
                const float width = room.length(), height = float(last - first) * step;
                // Level text is limited by the width or by 8 times the height; upright text
                // likewise, but counts half. A box 100 wide and 20 high scores 100 against 10, one
                // 10 wide and 100 high scores 10 against 40, so it is rated as upright.
                const float letters
                    = std::max(std::min(width, kWide * height), std::min(height, kWide * width) / 2);
                if (const std::pair now(letters, width * height); now > most) {
                    most = now;
                    const float top = box.top + (float(first) + 0.5f) * step;
                    best = {top, room.from, top + height, room.to};
                }
            }
    return best;
}

Fill::Kind kindOf(const SlabElement &slab)
{
    return slab.isTemplateSlabConfigured()    ? Fill::TemplateSlab
        : slab.isReserveSplashRowConfigured() ? Fill::SplashSlab
                                              : Fill::Slab;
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
    // A slab gets lines around it only if its state calls for another style than the normal one.
    for (std::size_t i = 0; i < corners.size() && styleOf(slab) != DrawingStyle::Normal; ++i)
        list.lines.push_back({corners[i], corners[(i + 1) % 4], 0, styleOf(slab)});
    for (const auto &shape : slab.shapes)
        addShape(list, *shape, origin, nameOf);
}

// Fills alone count: lines and labels that reach further do not widen the box.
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

Rect roomForName(const SlabShapeElement &shape)
{
    DisplayList piece;
    addStone(piece, shape);
    // The search needs an outline to start from; without one there is no room.
    return piece.fills.front().outline.empty() ? Rect() : roomForName(piece);
}

Rect addSlab(DisplayList &list, const SlabElement &slab)
{
    // The slab's own corner becomes the origin, and without a function its pieces get no names.
    addSlab(list, slab, {0, 0}, {});
    return boxOf(list);
}

Rect addLayout(DisplayList &list, const LayoutScene &scene, const NameOf &nameOf)
{
    for (const auto &[slab, origin] : scene.slabs())
        addSlab(list, *slab, origin, nameOf);
    const std::vector<Point> steps = scene.stepsIntoRows(); // the page has perhaps never shown it
    // The steps have the order of unassigned(). They are applied to the picture only; the pieces
    // themselves are not moved.
    for (std::size_t i = 0; i < steps.size(); ++i)
        addShape(list, *scene.unassigned()[i], steps[i], nameOf);
    return boxOf(list);
}

// Over its stone, under its cutouts
static void addTint(DisplayList &piece, Fill::Kind kind, int number = 0)
{
    // Goes right behind the stone, so a tint that is added later lies under the earlier ones: that
    // of an overlap under that of a seam.
    piece.fills.insert(piece.fills.begin() + 1, {kind, piece.fills.front().outline, number});
}

// The list must be empty at the start, as it is in shown(): the stone has to come first, and the
// loops for alphaCamMode recolour whatever lines and arcs the list holds.
void LayoutDisplay::addShape(DisplayList &list, const SlabShapeElement &shape)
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
        // Found before the piece is moved, so the number travels and turns with it. A room of 100
        // by 40 gives a height of 28.
        const Rect box = roomForName(shape);
        addTint(list, Fill::SeamedTop, shape.seamedSplitSequence);
        list.labels.push_back(
            {.at = box.center(),
             .text = QString::number(shape.seamedSplitSequence),
             .tag = DisplayList::Tag::Watermark,
             .height = 0.7f * std::min(box.width(), box.height())});
    }
    // Without the text layer the names of edges are left out too, whatever their own switches say.
    if (!aids.textLayer)
        return;
    addElements(list, shape.labels);
    if (styles && (shape.isBacksplashShape ? aids.edgeStyleSplashLabels : aids.edgeStyleLabels))
        addEdgeNames(list, shape);
}

// Takes the labels from the store if the styles are the same and the first edge still has its
// direction and length. A shift changes neither, a stored turn does, and then the labels are made
// anew.
void LayoutDisplay::addEdgeNames(DisplayList &list, const SlabShapeElement &shape)
{
    const Points &outline = shape.unfinishedPolygon().points();
    if (outline.size() < 2)
        return;
    // For an unknown piece this makes an entry without styles. It cannot match the styles that the
    // caller has checked to be set, so the labels get made, now or in a later frame.
    EdgeNames &known = _edgeNames[shape.uuid];
    const Point first = outline[0], along = outline[1] - first;
    if (known.styles != styles || !known.along.closeTo(along, kEqualityTolerance)) {
        // Once the allowance is used up the piece goes without names. The count stays below zero,
        // by which addContent() knows that some are missing.
        if (--_namesToMake < 0)
            return;
        DisplayList names;
        for (const EdgeStyleLabelPtr &label : edgeStyleLabelsOf(shape, *styles, &measureText, {}))
            addEdgeName(names, *label);
        for (DisplayList::Label &label : names.labels)
            label.fromZoom = 1; // small pieces would be full of them
        known = {styles, first, along, std::move(names.labels)};
    }
    DisplayList names;
    names.labels = known.labels;
    // The labels were made for where the outline began then; they follow it to where it begins
    // now.
    list.append(moved(std::move(names), {first - known.first}));
}

QString nameOfPiece(const QString &page, const SlabShapeElement &piece)
{
    if (piece.totalParts == 0)
        return page;
    // A name that is read from the right keeps to itself: "1 of 2" would become "of 2 1".
    const QString mark = page.isRightToLeft() ? QString(kLeftToRightMark) : QString();
    // All three are filled in by one call, so a page name that itself contains "%2" is left as it
    // is.
    return textOf("Layout_ShapeName")
        .arg(mark + page + mark, QString::number(piece.partSequence), QString::number(piece.totalParts));
}

// Needs nameOf to be set. The room is sought on the stone alone, after its shift to the canvas.
DisplayList::Caption LayoutDisplay::nameOver(const LayoutScene &scene, const SlabShapeElement &shape) const
{
    DisplayList piece;
    addStone(piece, shape);
    piece = moved(std::move(piece), {scene.originOf(shape)});
    return {DisplayList::Caption::Over, roomForName(piece), nameOfPiece(nameOf(shape.jobDrawingUuid), shape)};
}

// Builds the piece where it is stored, carries it along the way and only then seeks room for its
// name. So the name of a turned piece gets a room that suits how the piece lies now.
DisplayList LayoutDisplay::shown(const SlabShapeElement &shape, const Way &way)
{
    DisplayList piece;
    addShape(piece, shape);
    piece = moved(std::move(piece), way);
    if (aids.textLayer && aids.slabShapeReference && nameOf && !piece.fills.front().outline.empty())
        piece.captions.push_back(
            {DisplayList::Caption::Inside, roomForName(piece),
             nameOfPiece(nameOf(shape.jobDrawingUuid), shape)});
    return piece;
}

void LayoutDisplay::addTitle(
    DisplayList &list, const LayoutScene::PlacedSlab &placed, const LayoutEntity &layout) const
{
    const SlabElement &slab = *placed.slab;
    const SlabProduct *product = layout.findSlabProductByUuid(slab.productUuid);
    if (!product)
        return;
    QString name = product->fullDisplayName();
    // A template slab also bears the page of its first piece, if that has a name.
    if (slab.isTemplateSlabConfigured() && !slab.shapes.empty() && nameOf)
        if (const QString page = nameOf(slab.shapes.front()->jobDrawingUuid); !page.isEmpty())
            name += " - " + page;
    list.captions.push_back(
        {DisplayList::Caption::Above,
         {placed.origin, placed.origin.moved(slab.width, slab.height)},
         slab.displayName(name),
         kindOf(slab)});
}

// The index gives neighbours by their boxes, the piece itself among them; only the outlines
// decide.
bool LayoutDisplay::isOverlapping(std::size_t resting) const
{
    const Polygon &outline = _outlines[resting];
    return std::ranges::any_of(near(outline), [&](std::size_t i) {
        return i != resting && outline.intersectsWith(_outlines[i], false);
    });
}

// Slabs and their rooms come first, then the resting pieces from the lowest to the upmost, so that
// later entries lie over earlier ones.
bool LayoutDisplay::addContent(DisplayList &list, const LayoutScene &scene, const Shapes &chosen)
{
    _namesToMake = kNamesAtOnce;
    // With 50 pieces the store may grow to 200 entries. Clearing it costs only time, as the names
    // are made again.
    if (_edgeNames.size() > qsizetype(2 * scene.shapes().size() + 100))
        _edgeNames.clear(); // of pieces that are gone
    for (const LayoutScene::PlacedSlab &placed : scene.slabs()) {
        const SlabElement &slab = *placed.slab;
        const Fill::Kind kind = kindOf(slab);
        list.fills.push_back({kind, outlineOf(scene.boxOf(slab))});
        list.fills.push_back({Fill::WorkArea, outlineOf(scene.workAreaOf(slab))});
        if (kind == Fill::SplashSlab)
            for (const SlabRow &row : slab.backsplashRows())
                if (Rect room = row.remainingRectangle; !row.isRowOverloaded) {
                    // Rows count from the corner of their slab, the fills from the origin of the
                    // canvas.
                    room.offsetByPoint(placed.origin);
                    list.fills.push_back({Fill::SplashRoom, outlineOf(room)});
                }
        addTitle(list, placed, scene.layout());
    }
    if (!scene.unassigned().empty())
        list.captions.push_back(
            {DisplayList::Caption::Above, scene.unassignedArea(), textOf("Layout_UnassignedShapes")});

    // _resting, _outlines and the boxes in _places share their indices. All of them must be
    // complete before the first piece is drawn, since isOverlapping() looks at pieces that are
    // drawn later as well.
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
        DisplayList piece = shown(shape, {scene.originOf(shape)});
        // A piece that is not wholly on its slab is marked for that alone. Past this test slabOf()
        // cannot be null. On template slabs overlaps are not marked.
        if (!scene.isOnSlab(shape)) // though one may show below it
            addTint(piece, Fill::OffSlab);
        else if (!scene.slabOf(shape)->isTemplateSlabConfigured() && isOverlapping(i))
            addTint(piece, Fill::Overlapping);
        list.append(std::move(piece));
    }
    // 100 pieces with new names just fit; the 101st brings the count to -1.
    return _namesToMake >= 0;
}

// Relies on the last addContent() having had the same chosen pieces, or they would be found to
// cover themselves. Chosen pieces are compared with resting ones, not with one another.
void LayoutDisplay::addChosen(
    DisplayList &list, const LayoutScene &scene, const Shapes &chosen, Point by, double radians)
{
    _namesToMake = kNamesAtOnce;
    // One flag for each resting piece, so that one lying under two chosen pieces is marked once.
    std::vector<bool> isCovered(_outlines.size());
    for (const auto &shape : chosen) {
        const Point origin = scene.originOf(*shape);
        const Way way{origin.moved(by.x, by.y), shape->origin(), radians};
        Polygon outline = shape->unfinishedPolygon();
        if (outline.points().empty())
            continue;
        // The same turn and shift as in way, so the outline that is tested matches the picture.
        outline.rotate(way.pivot, radians);
        outline.offset(way.by.x, way.by.y);
        bool covers = false; // then it need not be compared with what is known to be covered
        for (const std::size_t i : near(outline))
            if ((!isCovered[i] || !covers) && outline.intersectsWith(_outlines[i], false)) {
                covers = true;
                if (!isCovered[i])
                    list.fills.push_back({Fill::Overlapping, _outlines[i].points()});
                isCovered[i] = true;
            }
        DisplayList piece = shown(*shape, way);
        // The same question that settle() asks, put to the box of the turned outline. The tint
        // thus tells beforehand whether the piece would land on a slab.
        const auto slab = scene.slabAround(outline.boundingBox());
        // Over a template slab the piece itself keeps the usual tint, though resting pieces under
        // it have been marked above.
        const bool isOverlapping = covers && slab && !slab->isTemplateSlabConfigured();
        addTint(piece, !slab ? Fill::OffSlab : isOverlapping ? Fill::Overlapping : Fill::Rollover);
        piece.fills.push_back({Fill::Chosen, outline.points()});
        list.append(std::move(piece));
    }
}

// Candidates only, by their boxes. Before the first addContent() there are none.
std::vector<std::size_t> LayoutDisplay::near(const Polygon &outline) const
{
    return _places ? _places->find(outline.boundingBox()) : std::vector<std::size_t>();
}

void LayoutDisplay::addFaulty(DisplayList &list, const LayoutScene &scene, const Shapes &shapes)
{
    for (const auto &shape : shapes)
        list.fills.push_back({Fill::Faulty, scene.outlineOf(*shape).points()});
}

} // namespace vardel
