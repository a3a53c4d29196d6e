/*
 * Erases the part of an element between two picked points. Each tap is matched to an element that
 * holds all points picked so far, and that element is kept in _target. A line or arc is cut at the
 * second point by shortening it and, if both ends remain, adding the rest as a new element. An
 * ellipse needs a third point for the side and is replaced by the arcs of the other half. Since
 * ellipse() reads _target and maxSteps() depends on it, _target has to be set before the picks are
 * judged complete.
 */
#include "commands/erase/EraseLineSegmentCommand.h"

#include "adornments/Adornments.h"
#include "commands/base/PagePieces.h"
#include "core/Geometry.h"
#include "core/TextOf.h"
#include "model/elements/ArcElement.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/Lists.h"

namespace vardel {

using namespace geometry;

const CommandRow EraseLineSegmentCommand::kRow
    = commandRow<EraseLineSegmentCommand>("EraseLineSegmentCommand", CommandGroup::Erase, "eraseSegment");

namespace {

bool canBeCut(const Element &element)
{
    return element.isLinear() || element.type() == ElementType::Ellipse;
}

// A point near an end counts even if it lies slightly beside the element.
bool holds(const FoundElement &found, Point point)
{
    return found.element && canBeCut(*found.element)
        && (found.element->containsPoint(point) || found.element->isCloseToEndpoint(point));
}

// The first match in list order wins, and an element comes before its own members. The container
// is returned along with a member, because changing the member needs it. Deleted elements are
// skipped together with what they contain.
FoundElement findHolding(const ElementList &elements, const ElementPtr &container, Point a, Point b)
{
    for (const ElementPtr &element : elements) {
        const FoundElement found{element, container};
        if (element->isDeleted)
            continue;
        if (holds(found, a) && holds(found, b))
            return found;
        if (element->type() == ElementType::DropIn || element->type() == ElementType::SeamLine)
            if (FoundElement member = findHolding(*element->elements(), element, a, b); member.element)
                return member;
    }
    return {};
}

// How far from the start, along the line or arc.
double along(const Element &element, Point point)
{
    // A distance for a line but an angle for an arc, so results compare only within one element.
    // On an arc starting at 30 degrees with a sweep of 90, a point at 75 gives 45. One at 25 comes
    // out as 355, more than the sweep, and counts as the start, which is nearer.
    const auto *arc = as<ArcElement>(&element);
    if (!arc)
        return element.start().distance(point);
    const double turn = normalizeAngleRadians(arc->origin().radiansTo(point) - arc->angleStart());
    if (turn > arc->sweep()) // a hair outside
        return point.distance(arc->start()) < point.distance(arc->end()) ? 0 : arc->sweep();
    return turn;
}

// The flags say whether a piece remains before from and after to.
struct Cut {
    Point from, to; // in the direction of the element
    bool keepsStart, keepsEnd;
};

// Taps may come in any order. On a line from 0 to 100, taps at 70 and 20 give from 20 and to 70,
// and both ends are kept as long as kMeasuredApart is below 20. A point within that distance of an
// end counts as the end, so no tiny remainder is left.
Cut findCut(const Element &element, Point a, Point b)
{
    // Points beside a line are first moved onto it, so that the new ends lie on the line.
    if (const auto *line = as<LineElement>(&element))
        for (Point *point : {&a, &b})
            if (!line->containsPoint(*point))
                *point = line->getClosestPoint(*point, true);
    if (along(element, a) > along(element, b))
        std::swap(a, b);
    return {
        a, b, !a.closeTo(element.start(), Element::kMeasuredApart),
        !b.closeTo(element.end(), Element::kMeasuredApart)};
}

// Serves both for the highlighted part that would go and for the rest that stays after a cut; the
// element itself is not changed.
ElementPtr copyPart(const Element &element, Point from, Point to)
{
    const ElementPtr part = element.clone();
    part->edgeStyle = element.edgeStyle;
    part->setStart(from);
    part->setEnd(to);
    part->finalizeGeometry();
    return part;
}

} // namespace

EraseLineSegmentCommand::EraseLineSegmentCommand(SessionContext &session, const CommandRow &row)
    : TemplatingCommand(session, row)
{
    _requiredCommandInput = DesignCommandInputTypes::SnapPointWithElementOverlay;
}

EllipseElement *EraseLineSegmentCommand::ellipse() const
{
    // Null without a target as well, so the command counts on two steps until an ellipse is found.
    return as<EllipseElement>(_target.element);
}

void EraseLineSegmentCommand::look(Point point, bool isMouseMove)
{
    using Input = DesignCommandInputTypes;
    // Once both points on an ellipse are set, the next tap may be anywhere on the page, as it only
    // tells the side.
    onHitRequest(
        {.pagePoint = point,
         .elementTypes = filter::kEraseSegment,
         .inputType = isChoosingSide() ? Input::PagePoint : Input::ChildElementAndSnapPoint,
         .isMouseMove = isMouseMove});
}

void EraseLineSegmentCommand::onPagePointClicked(Point point)
{
    const auto isGone = [this](const DesignElementWrapper &entry) {
        return !isLive(_target) || !holds(_target, entry.point);
    };
    // One point that is no longer on a live target drops all picks. The tap then goes on as the
    // first of a new selection.
    if (std::ranges::any_of(_selectedElements, isGone)) { // an undo has changed it
        _target = {};
        clearHighlightedElements();
        selectionClear(true);
    }
    look(point, false);
}

// The arcs of an ellipse stand for all of it.
FoundElement EraseLineSegmentCommand::findTarget(const Element &hit) const
{
    const FoundElement found = drawingContext()->find(hit.uuid);
    // An arc may belong to an ellipse directly, or to one inside a drop-in. In the second case the
    // ellipse is looked up among the members, and the drop-in stays its container.
    if (found.container) {
        if (found.container->type() == ElementType::Ellipse)
            return {found.container, {}};
        for (const ElementPtr &member : *found.container->elements())
            if (member->type() == ElementType::Ellipse && containsElement(*member->elements(), hit))
                return {member, found.container};
    }
    return found.element && canBeCut(*found.element) ? found : FoundElement();
}

// At a corner it is the second point that tells which side is meant.
FoundElement EraseLineSegmentCommand::findTargetBetween(const FoundElement &hit, Point from, Point to) const
{
    // If the first tap at a corner took line A and the second lies on line B, A fails for the
    // second point, but B holds both and becomes the target.
    for (const FoundElement &each : {_target, hit})
        if (holds(each, from) && holds(each, to))
            return each;
    if (const FoundElement found = findHolding(drawing()->elements, {}, from, to); found.element)
        return found;
    if (from.closeTo(to, 2 * Element::kMeasuredApart)) // they may be one place on the line
        return {};
    // Lines that were measured after it end beside it.
    const auto missOf = [from, to](const ElementPtr &line) {
        // The farther of the two points counts: misses of 0.1 and 0.4 make 0.4, so a line that
        // touches only one point does not win.
        return std::max(line->shortestDistanceToPoint(from), line->shortestDistanceToPoint(to));
    };
    ElementList lines = flattenElements(drawing()->elements);
    std::erase_if(lines, [&](const ElementPtr &each) {
        // The negated comparison also drops a line whose distance is not a number.
        return !as<LineElement>(each) || !(missOf(each) <= Element::kMeasuredApart);
    });
    return lines.empty() ? FoundElement()
                         : drawingContext()->find((*std::ranges::min_element(lines, {}, missOf))->uuid);
}

void EraseLineSegmentCommand::onSnapPointSelected(const HitResult &found, const HitRequest &request)
{
    const HitResult hit = memberOfSeam(found);
    if (request.isMouseMove)
        return showPart(hit);
    // The same point twice would leave nothing between the two.
    for (const DesignElementWrapper &entry : _selectedElements)
        if (entry.point.equals(hit.point))
            return notifyInformation(textOf("EraseLineSegmentCommand_Error3"));
    FoundElement target = findTarget(*hit.element);
    if (!target.element)
        return notifyInformation(textOf("EraseLineSegmentCommand_Error"));
    if (!_selectedElements.isEmpty())
        target = findTargetBetween(target, _selectedElements.front().point, hit.point);
    if (!target.element)
        return notifyInformation(textOf("EraseLineSegmentCommand_Error1"));
    if (target.element->type() == ElementType::Ellipse
        && hit.point.closeTo(target.element->origin(), kDoublePointDistanceEqualityTolerance))
        return; // the centre is a snap point, too
    // Set only after all checks, so a rejected tap leaves the earlier target and pick as they
    // were.
    _target = target;
    lastSelected = hit.element;
    clearHighlightedElements();
    clearRolloverElements();
    selectionAddElementPoint(hit.element, hit.pointType, hit.point);
    // Returns at once after the first pick, and after the second one on an ellipse.
    executeCommand(true);
}

// Searches as a tap does but leaves _target alone. Only a line or arc shows the part that would
// go; for an ellipse that is open until a side is pointed at.
void EraseLineSegmentCommand::showPart(const HitResult &hit)
{
    clearHighlightedElements();
    clearRolloverElements();
    const FoundElement tapped = findTarget(*hit.element);
    if (!tapped.element)
        return;
    if (!_selectedElements.isEmpty()) {
        const Point from = _selectedElements.front().point;
        const FoundElement target = findTargetBetween(tapped, from, hit.point);
        if (!target.element || from.equals(hit.point))
            return;
        if (target.element->isLinear()) {
            const Cut cut = findCut(*target.element, from, hit.point);
            selectionHighlightedElements({copyPart(*target.element, cut.from, cut.to)});
        }
    }
    selectionRollOverElement(hit.element, hit.pointType, hit.point);
}

void EraseLineSegmentCommand::onPagePointSelected(Point point, const HitRequest &request)
{
    clearHighlightedElements();
    if (!isChoosingSide())
        return;
    const Parts parts = divide(*ellipse(), point);
    if (request.isMouseMove)
        return selectionHighlightedElements(parts.erased);
    // Nothing left means that the ellipse could not be divided. The point is not added, so the
    // command stays at this step.
    if (parts.left.empty())
        return notifyInformation(textOf("EraseLineSegmentCommand_Error4"));
    selectionAddPoint(point, true, ElementPointType::Page);
    executeCommand(true);
}

EraseLineSegmentCommand::Parts EraseLineSegmentCommand::divide(
    const EllipseElement &ellipse, Point side) const
{
    const Point from = _selectedElements[0].point, to = _selectedElements[1].point;
    const ElementPtr copy = ellipse.clone(); // a hole to drill would not survive this
    const BisectResult halves = copy->bisect(LineElement(from, to), *edgeStyleSet());
    if (!halves || halves->front().items.empty() || halves->back().items.empty())
        return {};
    double lean = 0; // to the left of the chord, all on one side of it
    for (const ElementPtr &arc : halves->front().items)
        lean += isLeft(arc->mid(), from, to);
    // True when the first half lies on the same side of the chord as the tap. If that half is on
    // the left and the tap on the right, it is false, so the second half is erased and the first
    // stays.
    const bool isFirst = (lean > 0) == (isLeft(side, from, to) > 0);
    return {(*halves)[isFirst ? 0 : 1].items, (*halves)[isFirst ? 1 : 0].items};
}

void EraseLineSegmentCommand::executeCommand(bool)
{
    if (!isReadyToExecute())
        return;
    if (ellipse()) {
        // An ellipse cannot be shortened like a line, so it is removed and the arcs of the
        // remaining half take its place, in its style and in its container if it has one.
        const ElementList left = divide(*ellipse(), _selectedElements[2].point).left;
        _changes.remove(_target.element, _target.container);
        for (const ElementPtr &arc : left) {
            arc->edgeStyle = _target.element->edgeStyle;
            if (_target.container)
                _changes.addBeside(*_target.element, *_target.container, arc);
            else
                _changes.add(*drawing(), arc);
        }
    } else {
        cut();
    }
    drawingUpdate(DrawingChange::GeometryBounds);
    TemplatingCommand::executeCommand(true);
}

void EraseLineSegmentCommand::cut()
{
    Element &element = *_target.element;
    const auto [from, to, keepsStart, keepsEnd]
        = findCut(element, _selectedElements[0].point, _selectedElements[1].point);
    // Both points are at the ends, so the whole element goes.
    if (!keepsStart && !keepsEnd)
        return erase(_changes, _target);
    _changes.modify(_target.element, _target.container);
    if (keepsStart && keepsEnd) {
        // Copied while the element still has its old end, which setEnd() below would overwrite.
        const ElementPtr rest = copyPart(element, to, element.end());
        // A seam is one line; what is cut off goes on as a line in the style of a seam.
        if (_target.container && _target.container->type() != ElementType::SeamLine)
            _changes.addBeside(element, *_target.container, rest);
        else
            _changes.add(*drawing(), rest);
    }
    // With a cut from 20 to 70 on a line from 0 to 100, the element becomes 0 to 20 and the rest
    // 70 to 100. If only the end is kept, the element itself becomes 70 to 100.
    keepsStart ? element.setEnd(from) : element.setStart(to);
    element.finalizeGeometry();
}

void EraseLineSegmentCommand::undoLastStep()
{
    TemplatingCommand::undoLastStep();
    if (_selectedElements.isEmpty())
        return;
    lastSelected.reset();
    // The size still includes the pick about to be removed. With two or more, the target is found
    // anew from the first pick, because the second point may have moved it to another element at a
    // corner.
    if (_selectedElements.size() == 1)
        _target = {};
    else
        _target = findTarget(*_selectedElements.front().element);
    selectedRemoveLastElement();
}

void EraseLineSegmentCommand::updateInputRequirementAndHint()
{
    if (_selectedElements.isEmpty())
        notifyHint(description(), 1);
    else if (_selectedElements.size() == 1)
        notifyHint(textOf("EraseLineSegmentCommand_Hint1"), 2);
    else if (ellipse())
        notifyHint(textOf("EraseLineSegmentCommand_Hint2"), 3);
}

void EraseLineSegmentCommand::updateVisualAidInfo()
{
    // Both picks exist here, as the aids are shown only while a side is being chosen.
    markSides(std::make_shared<LineElement>(_selectedElements[0].point, _selectedElements[1].point));
}

LogProperties EraseLineSegmentCommand::parameters() const
{
    return buildParameterList("element", _selectedElements);
}

} // namespace vardel
