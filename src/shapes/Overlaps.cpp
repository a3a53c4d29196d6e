#include "model/elements/DropInElement.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/SeamLineElement.h"
#include "model/outline/EdgeStyleQueries.h"
#include "model/outline/OutlineElements.h"
#include "shapes/CleanUp.h"
#include "shapes/SeamGeometry.h"
#include "shapes/ShapeBuilder.h"

#include <QHash>

namespace vardel {

using namespace geometry;

namespace {

// Finds what may touch an element without looking closely at all others.
class Neighbours
{
public:
    explicit Neighbours(const ElementList &elements)
    {
        for (const ElementPtr &element : elements) {
            const Rect &box = element->boundingBox();
            const float margin = kMeets + 1e-4f * (box.width() + box.height());
            _boxes.emplace_back(box.top - margin, box.left - margin, box.bottom + margin, box.right + margin);
        }
    }
    // In list order; elements may have become shorter since.
    template <class F> void forEach(size_t element, F f) const
    {
        const Rect &box = _boxes[element];
        for (size_t i = 0; i < _boxes.size(); ++i)
            if (i != element && _boxes[i].left <= box.right && box.left <= _boxes[i].right
                && _boxes[i].top <= box.bottom && box.top <= _boxes[i].bottom)
                f(i);
    }

private:
    std::vector<Rect> _boxes;
};

bool shareAnEnd(const Element &a, const Element &b)
{
    return b.isCloseToEndpoint(a.start()) || b.isCloseToEndpoint(a.end());
}

bool isOnLine(Point point, const Element &line, float tolerance)
{
    return isPointVeryCloseToLine(line.start(), line.end(), point, tolerance);
}

bool isOnArc(Point point, const Element &arc)
{
    return as<ArcElement>(&arc)->containsPoint(point);
}

// Whether the second begins before the first does and ends on it. Lines count as drawn from the left.
bool runsInto(const Element &second, const Element &first)
{
    if (first.type() == ElementType::Arc)
        return isOnArc(second.end(), first) && isOnArc(first.start(), second);
    return isOnLine(second.mathEnd(), first, kOneSixtyFourthInch)
        && isOnLine(first.mathStart(), second, kOneSixtyFourthInch);
}

// Answers the part that is cut off.
ElementPtr beginAtEndOf(Element &first, const Element &second)
{
    const ElementPtr rest = first.clone();
    if (first.type() == ElementType::Arc)
        first.setStart(second.end()), rest->setEnd(second.end());
    else if (first.mathStart().equals(first.start()))
        first.setStart(second.mathEnd()), rest->setEnd(second.mathEnd());
    else
        first.setEnd(second.mathEnd()), rest->setStart(second.mathEnd());
    first.finalizeGeometry();
    rest->finalizeGeometry();
    return rest;
}

Fix fixOf(const char *title, const char *what, const Element &element, AutoFixReason reason, QUuid drawing)
{
    return {
        .title = title,
        .description = what + element.toString(),
        .reason = reason,
        .drawing = drawing,
        .callingFunction = "IdentifyAndFixOverlappingElements"};
}

} // namespace

// Lines, or else arcs, that run over a part of each other. One of the two is shortened.
static void trimOverlapping(const ElementList &elements, ElementType type, QUuid drawing, ElementList &cutOff)
{
    const char *title
        = type == ElementType::Line ? "Overlapping non-seam lines" : "Overlapping non-seam arcs";
    ElementList pieces;
    for (const ElementPtr &element : elements)
        if (element->type() == type && isLive(*element))
            pieces.push_back(element);
    const Neighbours neighbours(pieces);
    // Two or three passes do; arcs that run round each other would never be done.
    constexpr int kMostPasses = 20;
    bool isShortened = true;
    for (int pass = 0; pass < kMostPasses && std::exchange(isShortened, false); ++pass)
        for (size_t i = 0; i < pieces.size(); ++i)
            neighbours.forEach(i, [&](size_t j) {
                Element &first = *pieces[i], &second = *pieces[j];
                if (first.isDeleted || second.isDeleted || shareAnEnd(first, second)
                    || !runsInto(second, first))
                    return;
                cutOff.push_back(beginAtEndOf(first, second));
                isShortened = true;
                publishFix(fixOf(
                    title, "Shortened element: ", first, AutoFixReason::OverlappingNonSeamElement, drawing));
                if (isAPoint(first, kMeets) || !first.isValid()) {
                    first.isDeleted = true;
                    publishFix(fixOf(
                        title, "Delete point element: ", first, AutoFixReason::ElementIsAPoint, drawing));
                }
            });
}

ElementList fixOverlappingElements(const ElementList &elements, QUuid drawing)
{
    ElementList cutOff;
    trimOverlapping(elements, ElementType::Line, drawing, cutOff);
    trimOverlapping(elements, ElementType::Arc, drawing, cutOff);
    for (const ElementPtr &element : elements)
        if (element->type() == ElementType::SeamLine)
            fixOverlappingElements(*element->elements(), drawing);
    return cutOff;
}

void removeOverlaidSeamLineElements(ElementList &elements, QUuid drawing)
{
    ElementList seams;
    for (const ElementPtr &element : elements)
        if (element->type() == ElementType::SeamLine)
            seams.push_back(element);
    if (seams.size() < 2)
        return;
    for (const ElementPtr &seam : seams) {
        if (isAPoint(*seam, kMeets))
            seam->isDeleted = true;
        for (const ElementPtr &other : seams) {
            if (seam == other || !isLive(*seam) || !isLive(*other)
                || !isOnLine(seam->start(), *other, kOneThirtySecondInch)
                || !isOnLine(seam->end(), *other, kOneThirtySecondInch))
                continue;
            (other->length() >= seam->length() ? seam : other)->isDeleted = true;
            publishFix(fixOf(
                "Remove overlaid SeamLine element", "overlaid element: ", *seam,
                AutoFixReason::OverlaidElement, drawing));
        }
    }
    removeElementsMarkedForDeletion(elements);
}

bool liesOn(const Element &element, const Element &carrier)
{
    if (element.type() != carrier.type())
        return false;
    if (element.type() == ElementType::Line)
        return isOnLine(element.start(), carrier, kOneThirtySecondInch)
            && isOnLine(element.end(), carrier, kOneThirtySecondInch);
    if (element.type() != ElementType::Arc)
        return false;
    const bool isSame = arcsShareBothVertices(element, carrier, kMeets)
        && element.edgeStyle == carrier.edgeStyle && element.mid().closeTo(carrier.mid(), kMeets);
    return isSame
        || (isOnArc(element.start(), carrier) && isOnArc(element.mid(), carrier)
            && isOnArc(element.end(), carrier));
}

static bool isOverlaidByPart(const Element &element, const Element &container)
{
    const auto *dropIn = as<DropInElement>(&container);
    if (dropIn && dropIn->tolerance < kMeets) // its parts may be that short
        return false;
    const ElementList &parts = *container.elements();
    return std::any_of(parts.begin(), parts.end(), [&](const ElementPtr &part) {
        return part.get() != &element && isLive(*part) && liesOn(element, *part);
    });
}

ElementList removeOverlaidLineAndArcElements(ElementList &elements, QUuid drawing)
{
    ElementList removed;
    QHash<QUuid, int> left;
    for (const ElementPtr &element : elements)
        ++left[element->uuid];
    const Neighbours neighbours(elements);
    for (size_t i = 0; i < elements.size(); ++i) {
        Element &element = *elements[i];
        if (!element.isLinear() || !isLive(element))
            continue;
        AutoFixReason reason = AutoFixReason::NoReasonGiven;
        const bool isCopy = left[element.uuid]-- > 1;
        if (isCopy)
            reason = AutoFixReason::OverlaidElement;
        neighbours.forEach(i, [&](size_t j) {
            const Element &other = *elements[j];
            if (isCopy || reason == AutoFixReason::OverlaidWithSeamElement || !isLive(other))
                return;
            if (other.elements() && isOverlaidByPart(element, other))
                reason = AutoFixReason::OverlaidWithSeamElement;
            else if (liesOn(element, other))
                reason = AutoFixReason::OverlaidElement;
        });
        if (reason == AutoFixReason::NoReasonGiven)
            continue;
        element.isDeleted = true;
        if (!isCopy)
            removed.push_back(elements[i]);
        publishFix(fixOf("Remove overlaid elements", "overlaid element: ", element, reason, drawing));
    }
    removeElementsMarkedForDeletion(elements);
    return removed;
}

void splitWhereOthersTouched(ElementList &elements, const ElementList &drawnOver)
{
    for (const ElementPtr &gone : drawnOver)
        for (const Point end : {gone->start(), gone->end()})
            if (std::any_of(elements.begin(), elements.end(), [end](const ElementPtr &element) {
                    return element->isLinear() && element->isCloseToEndpoint(end);
                }))
                splitElementsAtPoint(elements, end, kOneThirtySecondInch);
}

} // namespace vardel
