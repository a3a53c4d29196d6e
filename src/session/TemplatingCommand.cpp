/*
 * Finds what a pointer position means on the page and commits finished commands to the page's
 * history. onHitRequest() gathers hits from captured points, elements and crossings, puts
 * reference edges behind the rest and passes the list to onHitResult(), which sorts it as the
 * wanted input demands and calls one selection handler or shows the hint. The sorts are stable, so
 * the order of gathering decides between equals. Undo and redo replay _changes and then go through
 * the same drawingUpdate(), which refreshes containers and the lists of added and changed
 * elements.
 */
#include "session/TemplatingCommand.h"

#include "adornments/Adornments.h"
#include "core/Geometry.h"
#include "model/elements/CapturedPointElement.h"
#include "model/elements/DropInElement.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "session/DrawingContext.h"
#include "session/SessionContext.h"
#include "session/TemplatingCommandHelpers.h"
#include "session/settings/AppSettings.h"

#include <ranges>

namespace vardel {

using Input = DesignCommandInputTypes;
using Hits = std::vector<HitResult>;

namespace {

bool isReferencePoint(const HitResult &hit)
{
    return hit.element && hit.element->type() == ElementType::ReferencePoint;
}

// Beside a corner both its lines are equally far, whatever rounding makes of it: then the later one is meant.
double farness(const HitResult &hit)
{
    // Rounding to hundredths makes near equals tie: 3.1412 and 3.1398 both become 314. Comparing
    // with a tolerance instead would not be transitive, which a sort needs.
    return std::round(hit.sumOfDistances() * 100);
}

void sortByDistance(Hits &hits)
{
    // On a tie a reference point goes first; other equals keep the order in which they were
    // gathered.
    std::stable_sort(hits.begin(), hits.end(), [](const HitResult &a, const HitResult &b) {
        const double left = farness(a), right = farness(b);
        return left < right || (left == right && isReferencePoint(a) && !isReferencePoint(b));
    });
}

// A reference point right under the pointer goes before everything else, any other one gives way.
void sortWithReferenceOnTop(Hits &hits)
{
    const auto rank
        = [](const HitResult &hit) { return isReferencePoint(hit) && hit.sumOfDistances() < 1 ? 0 : 1; };
    // Two reference points that are both within reach count as equal here, whatever their
    // distances, and stay in the order of gathering. For the rest distance decides, and a tie goes
    // against the reference point, the reverse of sortByDistance().
    std::stable_sort(hits.begin(), hits.end(), [&](const HitResult &a, const HitResult &b) {
        if (rank(a) != rank(b) || rank(a) == 0)
            return rank(a) < rank(b);
        const double left = farness(a), right = farness(b);
        return left < right || (left == right && !isReferencePoint(a) && isReferencePoint(b));
    });
}

bool isEndOfCenterline(const HitResult &hit)
{
    // Only a drop-in whose single member is a line passes as a centerline; one with more members
    // has ends that mean something else.
    const ElementList *mark = as<DropInElement>(hit.container) ? hit.container->elements() : nullptr;
    return mark && mark->size() == 1 && hit.element->type() == ElementType::Line
        && (hit.pointType == ElementPointType::Start || hit.pointType == ElementPointType::End);
}

bool isSame(const Element *a, const Element *b)
{
    // The identity is compared as well because a copy of an element has another address but the
    // same uuid. Null is never the same as anything, not even as null.
    return a && b && (a == b || a->uuid == b->uuid);
}

// A crossing at a point that the element has anyway says nothing new.
void removeRepeatedIntersections(Hits &hits)
{
    // Holds the points of all hits by element, the crossings included. A crossing therefore always
    // finds itself, and only a count above one shows that the element has another hit in that
    // place.
    QMultiHash<QUuid, Point> points;
    for (const HitResult &hit : hits)
        if (hit.element)
            points.insert(hit.element->uuid, hit.point);
    std::erase_if(hits, [&](const HitResult &hit) {
        if (hit.pointType != ElementPointType::Intersection)
            return false;
        const auto [first, last] = points.equal_range(hit.element->uuid);
        return std::count_if(
                   first, last,
                   [&](Point point) {
                       return hit.point.closeTo(point, geometry::kDoublePointDistanceEqualityTolerance);
                   })
            > 1;
    });
}

// For each element the nearest place where it crosses another. The page's own elements, also those within
// others, are told by their identity from the copies that the crossings were computed from.
void addIntersections(
    Hits &hits, const ElementList &elements, const ElementPtr &container,
    const QHash<QUuid, Point> &crossings, Point at)
{
    for (const ElementPtr &element : elements) {
        // A deleted container is skipped together with its members, even if these are not marked
        // as deleted themselves.
        if (element->isDeleted)
            continue;
        if (const auto found = crossings.find(element->uuid); found != crossings.end()) {
            const double away = found->distance(at);
            // On a linear element the second distance is measured to the line itself: a crossing 3
            // away on a line that passes 1 away sums to 4, on another element to 6. So of two
            // lines that cross, the one nearer to the pointer wins.
            hits.push_back(
                {element, away, ElementPointType::Intersection, *found, container,
                 element->isLinear() ? element->shortestDistanceToPoint(at) : away});
        }
        // The element becomes the container of what is found inside it, so that such a hit still
        // leads to its parent.
        if (const ElementList *children = element->elements())
            addIntersections(hits, *children, element, crossings, at);
    }
}

} // namespace

int TemplatingCommand::edgeStyleIdentifier() const
{
    return session().settings.designerTemplate.get<int>("edgeStyleId");
}

void TemplatingCommand::requestHit(ElementTypes types, Point point, bool isMouseMove)
{
    // The input awaited now travels with the request, and onHitResult() later chooses the handler
    // by it.
    onHitRequest(
        {.pagePoint = point,
         .elementTypes = types,
         .inputType = _requiredCommandInput,
         .isMouseMove = isMouseMove});
}

void TemplatingCommand::onHitRequest(HitRequest request)
{
    DrawingEntity *page = drawing();
    if (!page)
        return;
    // Only the position matters for these, so no element is searched and none can get in the way.
    if (request.inputType == Input::PagePoint || request.inputType == Input::ShapePolygon)
        return onPagePointSelected(request.pagePoint, request);

    const DesignerTemplateSettings &shown = session().settings.designerTemplate;
    // A tap beside all that one sees would erase what lies out of sight.
    const auto isEnabled = [this, isShowing = shown.edgeStylesShowing()](const Element &element) {
        return isElementEnabledByEdgeStyle(element, isShowing) && designer().isInSight(element.boundingBox());
    };
    const auto isRequested = [&types = request.elementTypes](ElementType type) {
        return std::find(types.begin(), types.end(), type) != types.end();
    };
    // An oval is only asked for by name. Its own points are there for all who take those of arcs.
    const auto counts = [&](const HitResult &hit, const Element &container) {
        // Decides about hits inside containers. If lines and arcs are asked for, an arc that
        // belongs to an oval is dropped, while a valid point of the oval itself is kept because
        // arcs are wanted. Other types that were not asked for pass only if they are containers
        // themselves.
        const ElementType type = hit.element->type();
        if (isRequested(type))
            return container.type() != ElementType::Ellipse || isRequested(ElementType::Ellipse);
        return type == ElementType::Ellipse ? hit.point.isValid() && isRequested(ElementType::Arc)
                                            : hit.element->elements() != nullptr;
    };
    request.includeCapturedPoints = request.wants(Input::SnapPoint) && shown.get<bool>("measuredPoints");
    Hits hits;
    const auto hit = [&](Element &element) {
        // A container is questioned even if its own type is not wanted, since its members may be.
        // That is why its answers are filtered afterwards, while a simple element has passed the
        // tests beforehand.
        const bool isContainer = element.elements();
        if (element.isDeleted || !(isContainer || isRequested(element.type())) || !isEnabled(element))
            return;
        Hits found = element.pointToElementInfo(request);
        if (isContainer)
            std::erase_if(found, [&](const HitResult &hit) {
                return !hit.element || hit.element->isDeleted || !counts(hit, element)
                    || !isEnabled(*hit.element);
            });
        std::move(found.begin(), found.end(), std::back_inserter(hits));
    };
    // Captured points are gathered before the elements, and both lists from the back, so on a tie
    // the later entry of a list comes first.
    if (request.includeCapturedPoints)
        for (const auto &point : page->capturedPoints | std::views::reverse)
            hit(*point);
    for (const ElementPtr &element : page->elements | std::views::reverse)
        hit(*element);
    // Crossings are of use only where a point is to be snapped to; a request that also takes
    // element points goes without them.
    const bool wantsSnapPoint
        = (request.wants(Input::SnapPoint) || request.wants(Input::SnapPointOnLastElement))
        && !request.wants(Input::ElementPoint);
    if (const auto &adornments = drawingContext()->adornments; adornments && wantsSnapPoint) {
        QHash<QUuid, Point> crossings;
        Rect reach(request.pagePoint, request.pagePoint);
        // A tolerance of 10 inflates the reach by 21. This box only sorts out distant elements
        // cheaply; the test with closeTo() below decides.
        reach.inflate(2 * float(request.hitTolerance) + 1); // lines may cross right beside their ends
        for (const ElementCrossings &each : adornments->intersections) {
            if (!each.element->boundingBox().intersectRect(reach) || !isEnabled(*each.element))
                continue;
            const Point nearest = each.findNearest(request.pagePoint);
            if (nearest.closeTo(request.pagePoint, request.hitTolerance))
                crossings.insert(each.element->uuid, nearest);
        }
        // The crossings refer to copies, so the page's own elements are walked to find the ones
        // with the same uuid.
        if (!crossings.isEmpty())
            addIntersections(hits, page->elements, nullptr, crossings, request.pagePoint);
    }
    const auto isReference = [&styles = *edgeStyleSet()](const HitResult &hit) {
        return styles.is(hit.element->edgeStyle, kReference);
    };
    // Cabinets may be drawn right on the sides of their top: then the stone is meant.
    if (request.inputType != Input::ElementAndReferenceOnTop)
        std::ranges::stable_partition(hits, std::not_fn(isReference));
    if (wantsStone()) {
        const double finger = designer().fingerWidth(); // who has zoomed in can tell them apart
        // The handicap is one finger's width but at most an inch, and a full inch if the width is
        // not positive. With a full inch, a reference edge 0.2 inches away in both distances
        // counts 1.4 instead of 0.4, so stone nearer than 0.7 inches wins.
        const double nearer = finger > 0 ? std::min<double>(finger, geometry::kOneInch) : geometry::kOneInch;
        for (HitResult &hit : hits)
            if (isReference(hit) && !isReferencePoint(hit))
                hit.distanceToElement += nearer; // counts as half of that: both distances are added
    }
    onHitResult(request, std::move(hits));
}

PolygonPtr TemplatingCommand::findDrawingPolygonByPagePoint(Point point) const
{
    const DrawingContext *page = drawingContext();
    // The polygons belong to the adornments, so while these are missing the answer is null even
    // inside a piece. Where polygons overlap, the first one found is returned.
    if (point.isValid() && page && page->adornments)
        for (const auto &[polygon, edges] : page->adornments->polygons)
            if (polygon->containsPoint(point))
                return polygon;
    return nullptr;
}

void TemplatingCommand::onHitResult(const HitRequest &request, Hits hits)
{
    // Looks at the front only, so the hits have to be sorted before it is called.
    const auto best = [&]() -> const HitResult * {
        return hits.empty() || !hits.front().element ? nullptr : &hits.front();
    };
    // A tap is never left without an answer; where a frame may begin it needs none.
    const auto missed = [&] {
        // The hint is for real taps: a mere movement of the mouse just clears the highlight, or it
        // would bring up messages all the time.
        clearRolloverElements();
        if (!request.isMouseMove && !request.wants(Input::MousePosition) && !hintText().isEmpty())
            notifyInformation(hintText());
    };
    switch (request.inputType) {
    case Input::Element:
    case Input::ElementOrMousePosition:
    case Input::ElementOnShiftKey:
    case Input::ElementOnShiftKeyOrMousePosition:
    case Input::ElementOrChildElement:
        sortByDistance(hits);
        return best() ? onElementSelected(*best(), request) : missed();
    case Input::ElementAndReferenceOnTop:
        sortWithReferenceOnTop(hits);
        return best() ? onElementSelected(*best(), request) : missed();
    case Input::ElementOrPagePoint:
        sortByDistance(hits);
        if (best())
            return onElementSelected(*best(), request);
        // A miss is a valid answer here: the position itself is handed on instead of the hint.
        clearRolloverElements();
        return onPagePointSelected(request.pagePoint, request);
    case Input::SnapPoint:
    case Input::ChildElementAndSnapPoint:
    case Input::ElementOnPointWithoutIntersections:
    case Input::SnapPointWithElementOverlay:
        // Goes before the sort, so that a crossing at an end of the same element cannot take the
        // place of that end.
        removeRepeatedIntersections(hits);
        sortByDistance(hits);
        return best() ? onSnapPointSelected(*best(), request) : missed();
    case Input::PagePointOrSnapPoint:
        sortByDistance(hits);
        if (best())
            return onSnapPointSelected(*best(), request);
        clearRolloverElements();
        return onPagePointSelected(request.pagePoint, request);
    case Input::SnapPointOnLastElement:
        // Leaves only real points of the element picked last. Without such an element nothing
        // remains, and it counts as a miss.
        std::erase_if(hits, [&](const HitResult &hit) {
            return hit.pointType == ElementPointType::None || !isSame(hit.element.get(), lastSelected.get());
        });
        sortByDistance(hits);
        return best() ? onElementPointSelected(*best(), request) : missed();
    case Input::ElementOrSnapPointOnLastElement:
    case Input::ElementOrElementPoint: {
        // The first tap on an element selects it, later ones pick its points.
        sortByDistance(hits);
        if (hits.empty())
            return missed();
        // Only a hit on the body of an element not yet in the list selects it. If a point is
        // nearest, or the element is selected already, the nearest valid point on a selected
        // element is taken.
        if (hits.front().pointType == ElementPointType::None && !isElementInList(hits.front().element.get()))
            return onElementSelected(hits.front(), request);
        for (const HitResult &hit : hits) {
            if (hit.point.isValid() && isElementInList(hit.element.get()))
                return onElementPointSelected(hit, request);
        }
        return;
    }
    default:
        return;
    }
}

bool TemplatingCommand::isElementInList(const Element *element) const
{
    return std::any_of(_selectedElements.begin(), _selectedElements.end(), [&](const auto &entry) {
        return isSame(entry.element.get(), element);
    });
}

bool TemplatingCommand::isOnPage(const ElementList &made) const
{
    // Each of the made elements needs its counterpart with the same edge style. An empty list
    // counts as being on the page.
    return std::ranges::all_of(made, [this](const ElementPtr &element) {
        return std::ranges::any_of(drawing()->elements, [&element](const ElementPtr &other) {
            return !other->isDeleted && element->edgeStyle == other->edgeStyle
                && areInOnePlace(*element, *other);
        });
    });
}

void TemplatingCommand::preferLines(Hits &hits)
{
    // Only arcs at the point of the nearest hit give way, and only if a line was hit there too;
    // arcs hit elsewhere stay.
    const auto nearest = std::ranges::min_element(hits, {}, farness);
    if (nearest == hits.end())
        return;
    const auto isThere = [at = nearest->point](ElementType type) {
        return [type, at](const HitResult &hit) {
            return hit.element && hit.element->type() == type
                && hit.point.closeTo(at, geometry::kDoublePointDistanceEqualityTolerance);
        };
    };
    if (std::ranges::any_of(hits, isThere(ElementType::Line)))
        std::erase_if(hits, isThere(ElementType::Arc));
}

void TemplatingCommand::preferMarks(Hits &hits, bool areCenterlines)
{
    const auto isMark = areCenterlines ? isEndOfCenterline : isReferencePoint;
    Hits marks;
    std::ranges::copy_if(hits, std::back_inserter(marks), isMark);
    // The mark nearest to the pointer, which replaces the hits that lie beside a mark. It is the
    // end iterator if there are no marks, but then none_of() below holds for each hit and it is
    // not dereferenced.
    const auto meant = std::ranges::min_element(marks, {}, farness);
    for (HitResult &hit : hits) {
        // A middle half an inch from a mark gives way to it, an end at the same distance does not.
        const float reach
            = hit.pointType == ElementPointType::Mid ? geometry::kOneInch : geometry::kOneQuarterInch;
        const auto isBeside = [&](const HitResult &mark) { return hit.point.closeTo(mark.point, reach); };
        if (isMark(hit) || isReferencePoint(hit) || std::ranges::none_of(marks, isBeside))
            continue;
        // It stays as near as it was: else a middle that is farther away would win.
        const HitResult beside = std::exchange(hit, *meant);
        hit.distance = beside.distance;
        hit.distanceToElement = beside.distanceToElement;
    }
}

void TemplatingCommand::dropLostPicks()
{
    const DrawingContext *page = drawingContext();
    // A pick is lost if its element or the container around it is deleted, or if a linear element
    // no longer runs through the picked point. A pick without an element is not lost.
    const auto isLost = [page](const DesignElementWrapper &pick) {
        if (!pick.element || !page)
            return false;
        // The container is looked up on the page anew, as deleting it need not mark its members.
        const ElementPtr container = page->find(pick.element->uuid).container;
        return pick.element->isDeleted || (container && container->isDeleted)
            || (pick.element->isLinear()
                && pick.element->shortestDistanceToPoint(pick.point)
                    > geometry::kDoublePointDistanceEqualityTolerance);
    };
    if (std::ranges::any_of(_selectedElements, isLost))
        selectionClear(true);
}

void TemplatingCommand::executeCommand(bool shouldContinue)
{
    const auto self = shared_from_this(); // the next command replaces this one
    // The history is up to date before the signal goes out, so receivers that ask it already find
    // this command.
    pushUndo(self);
    emit session().events.commandCompleted(this);
    journal("Template.Command", buildJournalParams());
    if (shouldContinue)
        session().commands.createCommand(type());
}

void TemplatingCommand::pushUndo(std::shared_ptr<DesignCommand> command) const
{
    if (DrawingContext *page = drawingContext()) {
        page->undoRedo.addUndo(std::move(command));
        emit session().events.drawingUndoRedoHistoryChanged(page);
    }
}

void TemplatingCommand::drawingUpdate(DrawingChange change)
{
    // Both lists are read only after the containers are finalized, so they reflect whatever that
    // step leaves behind.
    _changes.finalizeContainers();
    _elementsAdded = _changes.added();
    _elementsChanged = _changes.changed();
    // An empty page knows no scale: what comes first is shown whole.
    const bool isFirst
        = !_elementsAdded.empty() && drawing() && drawing()->countElements() == int(_elementsAdded.size());
    if (isFirst && contains(change, DrawingChange::Bounds))
        change = DrawingChange(int(change) | int(DrawingChange::BestFit));
    DesignCommand::drawingUpdate(change);
}

void TemplatingCommand::whenAdorned(std::function<void()> function)
{
    // Waiting must not keep a replaced command alive, hence the weak pointer. A command that still
    // exists but is no longer the current one, for instance because the history holds it, is
    // passed over too.
    if (DrawingContext *page = drawingContext())
        page->whenAdorned([command = weak_from_this(), function = std::move(function)] {
            const auto self = command.lock();
            if (self && self->session().commands.current() == self)
                function();
        });
}

void TemplatingCommand::undo()
{
    // The elements are put back first, since drawingUpdate() works from their state. It gets the
    // stored _drawingChanges, and redo() passes the same ones.
    _changes.undo();
    drawingUpdate(_drawingChanges);
    emit session().events.commandUndone(this);
    emit session().events.drawingUndoRedoHistoryChanged(drawingContext());
    journal("Template.Undo", buildJournalParams());
}

void TemplatingCommand::redo()
{
    _changes.redo();
    drawingUpdate(_drawingChanges);
    emit session().events.commandRedone(this);
    emit session().events.drawingUndoRedoHistoryChanged(drawingContext());
    journal("Template.Redo", buildJournalParams());
}

void TemplatingCommand::undoLastStep()
{
    // There are no steps to take back at this level, so the request is only noted in the journal.
    journal("Template.UndoLastStep", {});
}

} // namespace vardel
