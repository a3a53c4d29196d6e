/*
 * Offsets a closed outline together with the openings at its edges, or a single ellipse. A pick
 * looks for the outline among the page's shapes, then by walking along the members of the
 * container, and a drawn top replaces either result. The sides are picked first and the openings
 * after them, and _openings keeps the sizes by which offsetElements separates them again. Elements
 * without room are noted in _vanished during the offset and shown on the page once the command has
 * ended.
 */
#include "commands/offset/OffsetPolygonCommand.h"

#include "commands/base/EdgeOpenings.h"
#include "commands/base/OutlineOffset.h"
#include "commands/base/PagePieces.h"
#include "commands/offset/OffsetPointCommand.h"
#include "core/Geometry.h"
#include "core/TextOf.h"
#include "core/Units.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/Lists.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "model/outline/EdgeStyleQueries.h"
#include "model/outline/OutlinePolygon.h"
#include "session/SessionContext.h"
#include "shapes/ShapeBuilder.h"

#include <numeric>

namespace vardel {

std::span<const SettingRow> OffsetPolygonCommand::settingRows()
{
    // Shares the rows of the point command, so a default changed there changes here too.
    return OffsetPointCommand::settingRows();
}

static constexpr CommandInputRow kInputs[]
    = {{CommandInputRow::Toggle, "duplicateMode"}, {CommandInputRow::Length, "offset"}};

const CommandRow OffsetPolygonCommand::kRow = commandRow<OffsetPolygonCommand>(
    "OffsetPolygonCommand", CommandGroup::Offset, "offPolygon", kInputs, "offset duplicateMode");

OffsetPolygonCommand::OffsetPolygonCommand(SessionContext &session, const CommandRow &row)
    : OffsetCommand(session, row, filter::kSetEdgeStyle, Input::ElementAndReferenceOnTop)
{
}

void OffsetPolygonCommand::pick(const HitResult &hit)
{
    // Both belong to the previous pick. An ellipse needs neither, as offsetElements returns before
    // it reads them.
    _polygon.reset();
    _openings.clear();
    if (hit.element->type() == ElementType::Ellipse)
        return pickElements({{hit.element, hit.container}}, hit);
    // The hit is captured by copy, since the callback may run after this method has returned.
    whenAdorned([this, hit] {
        if (!canUndoLastStep()) // else an earlier tap has waited, too
            pickOutline(hit);
    });
}

namespace {

struct Outline {
    PolygonPtr polygon;
    ElementList elements;
};

// Also a cutout, which is no piece of its own. Where a top and cabinets lie on each other, they share edges.
Outline findOutline(const Adornments &adornments, const Element &element)
{
    // A copy of the list, so that sorting leaves the order in the adornments alone.
    auto shapes = adornments.shapeAdornments;
    std::ranges::stable_partition( // before those on whose edges it lies, too
        shapes, [&](const auto &shape) { return shape->elements.contains(element.uuid); });
    // The first shape with a polygon and an edge that holds the element wins, which is why the
    // order above matters.
    for (const auto &shape : shapes) {
        const auto hasElement = [&](const LineEdgePtr &edge) { return edge->containsElement(element); };
        if (!shape->polygon || std::ranges::none_of(shape->lineEdges, hasElement))
            continue;
        Outline outline{shape->polygon, {}};
        const auto isOwn = [&](const ElementPtr &side) { return shape->elements.contains(side->uuid); };
        for (const LineEdgePtr &edge : shape->lineEdges) {
            // On a shared edge only this shape's own elements count. An edge with none of its own,
            // as around a cutout, gives all its elements.
            const bool hasOwn = std::ranges::any_of(edge->elements, isOwn);
            for (const ElementPtr &side : edge->elements)
                if (!hasOwn || isOwn(side))
                    outline.elements.push_back(side);
        }
        return outline;
    }
    return {};
}

// The sides of a sink are on no edge of the page: one walks along them.
Outline findLoop(const ElementPtr &element, const ElementList &members)
{
    ElementList loop{element};
    Point at = element->end();
    // The walk leaves from the element's end and is done once it is back at its start. Each member
    // joins the loop at most once, so it cannot go round forever, and a dead end gives an empty
    // outline.
    while (!at.closeTo(element->start(), geometry::kPointDistanceEqualityTolerance)) {
        const auto next = std::ranges::find_if(members, [&](const ElementPtr &member) {
            return !member->isDeleted && !containsElement(loop, *member) && member->isCloseToEndpoint(at);
        });
        if (next == members.end())
            return {};
        loop.push_back(*next);
        at = (*next)->findFarthestLineSegmentPoint(at);
    }
    // A loop that makes no polygon is only logged. The empty outline lets pickOutline go on to
    // look for a drawn top.
    try {
        if (const auto polygon = createPolygonFromPerimeterVertices(loop))
            return {std::make_shared<const Polygon>(*polygon), loop};
    } catch (const std::exception &error) {
        logDebug("Dev", QString("No outline: %1").arg(error.what()));
    }
    return {};
}

// Where one gets to along the lines and arcs from both ends of an element.
Points findLooseEnds(const Element &element, ElementList others)
{
    std::erase_if(others, [&](const ElementPtr &other) {
        return other->isDeleted || !other->isLinear() || other.get() == &element;
    });
    Points ends{element.start(), element.end()};
    for (Point &at : ends)
        for (;;) {
            // Each element passed is taken out of the list, so even a closed ring comes to an end.
            // With the top side of a rectangle missing and the bottom picked, the walks end at the
            // two upper corners, where the gap is.
            const auto next = std::ranges::find_if(
                others, [at](const ElementPtr &other) { return other->isCloseToEndpoint(at); });
            if (next == others.end())
                break;
            at = (*next)->findFarthestLineSegmentPoint(at);
            others.erase(next);
        }
    return ends;
}

} // namespace

void OffsetPolygonCommand::pickOutline(const HitResult &hit)
{
    const AdornmentsPtr &adornments = drawingContext()->adornments;
    Outline outline = adornments ? findOutline(*adornments, *hit.element) : Outline();
    // The container is tried only if no shape on the page has the element on its edge.
    if (!outline.polygon && hit.container)
        outline = findLoop(hit.element, *hit.container->elements());
    const auto hasStyleOf = [this](EdgeCharacteristic characteristic) {
        return [this, characteristic](const ElementPtr &element) {
            return hasStyle(*element, characteristic, *edgeStyleSet());
        };
    };
    // An outline with a seam in it is refused before anything is selected.
    if (std::ranges::any_of(outline.elements, hasStyleOf(kSeam)))
        return notifyWarning(textOf("OffsetPolygonCommand_Error3"));
    ElementList lines = flattenElements(drawing()->elements);
    std::erase_if(lines, hasStyleOf(kReference));
    if (const DrawnTop top
        = findDrawnTop(*hit.element, outline.elements, std::move(lines), *drawingContext());
        !top.sides.empty()) {
        outline = {std::make_shared<const Polygon>(polygonOf(top.sides)), top.sides};
        // Sizes and elements are appended in the same order, which offsetElements relies on to cut
        // the list up again.
        for (const ElementList &opening : top.openings) {
            _openings.push_back(opening.size());
            outline.elements.insert(outline.elements.end(), opening.begin(), opening.end());
        }
    }
    if (!outline.polygon) {
        // Looks for the gap where the element lives: among the members of its container, or on the
        // whole page.
        const ElementList &around = hit.container ? *hit.container->elements() : drawing()->elements;
        return showOnPage("OffsetPolygonCommand_Error", {hit.element}, findLooseEnds(*hit.element, around));
    }
    _polygon = outline.polygon;
    pickElements(findLive(*drawingContext(), outline.elements), hit);
}

bool OffsetPolygonCommand::offsetElements(const ElementList &elements, Point toward, float distance)
{
    _vanished.clear();
    if (auto *ellipse = as<EllipseElement>(elements.front()))
        return offsetEllipse(*ellipse, toward, distance);
    // Counted from the back: with openings of 3 and 2 elements in a list of 9, the first 4 are
    // sides of the outline.
    const auto firstOpening
        = elements.begin() + long(elements.size()) - std::accumulate(_openings.begin(), _openings.end(), 0l);
    // Cloned before the offset changes the sides in place, because the openings and the marks for
    // vanished sides need the old positions.
    const ElementList sides(elements.begin(), firstOpening), before = cloneTree(sides);
    // A point inside the polygon makes the distance negative, so the outline shrinks. On failure
    // the openings are not touched.
    if (!offsetOutline(sides, _polygon->containsPoint(toward) ? -distance : distance))
        return false;
    // The clone tells where the side used to be.
    for (std::size_t i = 0; i < sides.size(); ++i)
        if (sides[i]->isDeleted)
            _vanished.push_back(before[i]->mid());
    auto at = firstOpening;
    for (const std::size_t size : _openings) {
        const ElementList opening(at, at + long(size));
        at += long(size);
        const bool isCopy = getSetting<bool>("duplicateMode"); // of the outline alone
        if (!isCopy && moveOpeningAlong(opening, before, sides, *drawingContext()))
            continue;
        if (!isCopy)
            _vanished.push_back(opening.front()->mid());
        // Reached by an opening that could not move along, which is reported, and by those of a
        // copy, which are dropped without a word.
        forEach(opening, [](Element &side) { side.isDeleted = true; });
    }
    return true;
}

void OffsetPolygonCommand::tellNoRoom()
{
    notifyError(textOf("OffsetPolygonCommand_Error4"));
    startOver();
}

void OffsetPolygonCommand::executeCommand(bool)
{
    const auto self = shared_from_this(); // the next command replaces this one
    // The argument passed in is ignored, and the base class is told to continue either way.
    OffsetCommand::executeCommand(true);
    // Shown only after the base class is done and another command has taken over. _vanished is
    // still readable then because self keeps this object alive.
    if (!isCurrent() && !_vanished.empty())
        showOnPage("OffsetPolygonCommand_Error2", {}, _vanished);
}

void OffsetPolygonCommand::showOnPage(
    const char *error, const ElementList &badElements, const Points &locations)
{
    BuildError problem;
    problem.error = error;
    problem.detailedError = textOf(error);
    problem.status = ShapeBuildStatus::GapInOutline;
    problem.badElements = badElements;
    problem.locations = locations;
    problem.drawing = drawing()->id;
    emit session().events.drawingError(drawingContext(), problem);
}

QString OffsetPolygonCommand::quickActionDescription() const
{
    return describeOffset(
        "QuickActionOffset_Polygon", session().units(), getSetting<float>("offset"),
        getSetting<bool>("duplicateMode"), false);
}

} // namespace vardel
