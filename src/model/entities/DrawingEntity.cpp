/*
 * Keeps a page's elements, its captured points and the projector that brings measured 3D points
 * onto it in step with each other. Calibration points build the projector; mirroring, shifting and
 * moving the head are then recorded in its history, while the page's rotation is applied after it.
 * Copies of a page share the projector, so it is cloned before each change to it. Stored pages
 * carry that history with its calibration, and createProjector takes it up again only if the
 * calibration is still the same. Both bounding boxes are cached and have to be refreshed after
 * changes to the geometry.
 */
#include "model/entities/DrawingEntity.h"

#include "core/Geometry.h"
#include "core/Logger.h"
#include "core/Projector.h"
#include "model/FieldArchive.h"
#include "model/elements/CapturedPointElement.h"
#include "model/elements/DropInElement.h"
#include "model/elements/LineElement.h"
#include "model/elements/Lists.h"

#include <nlohmann/json.hpp>

namespace vardel {

using namespace geometry;

// The stored form of the projector's history. The calibration serves as its key: createProjector
// compares it with the page's own points before it trusts the rest.
struct DrawingEntity::StoredPlane {
    struct Reposition {
        Point3DSet before, after;

        void fields(FieldArchive &ar)
        {
            ar("before", before);
            ar("after", after);
        }
    };
    Point3DSet calibration;
    // Oldest first; headMovedAt relies on the last one being the latest place of the head.
    std::vector<Reposition> repositions;
    bool isMirrored = false;
    double turn = 0;
    Point shift{0, 0};

    void fields(FieldArchive &ar)
    {
        ar("calibrationPoints", calibration);
        ar("repositions", repositions);
        ar("isMirrored", isMirrored);
        ar("turn", turn);
        ar("shift", shift);
    }
};

// Compares exactly, without tolerance, and in order; lists of different length differ. A point
// that was changed in its last digit therefore counts as a new calibration.
static bool isSameCalibration(const std::vector<Point3D> &a, const std::vector<Point3D> &b)
{
    return std::ranges::equal(
        a, b, [](const Point3D &a, const Point3D &b) { return a.x == b.x && a.y == b.y && a.z == b.z; });
}

// A live projector knows best, so its history wins over what was read. Without one, the record
// that was read is passed on unchanged, so a page that is loaded and saved without ever building a
// projector loses nothing.
std::shared_ptr<const DrawingEntity::StoredPlane> DrawingEntity::plane() const
{
    if (!_projector)
        return _storedPlane;
    const PlaneHistory &history = _projector->history();
    // A history that changes nothing is reported as null, and fields() then leaves the whole entry
    // out.
    if (history.repositions.empty() && !history.isMirrored && history.turn == 0 && history.shift.x == 0
        && history.shift.y == 0)
        return nullptr;
    StoredPlane plane{{_projectedPoints}, {}, history.isMirrored, history.turn, history.shift};
    for (const auto &[before, after] : history.repositions)
        plane.repositions.push_back({before, after});
    return std::make_shared<const StoredPlane>(std::move(plane));
}

DrawingEntity::DrawingEntity()
    : TypedEntity(EntityType::Drawing)
{
}

// Elements and captured points are cloned, so changes to them stay within one page. The projector
// and the stored plane are shared, which holds only as long as whoever changes a projector clones
// it first.
DrawingEntity::DrawingEntity(const DrawingEntity &other)
    : TypedEntity(other)
    , elements(cloneTree(other.elements, true))
    , rawMeasurements(other.rawMeasurements)
    , configurationSessions(other.configurationSessions)
    , calibrationPoints(other.calibrationPoints)
    , rotation(other.rotation)
    , isNonCalibratedDrawing(other.isNonCalibratedDrawing)
    , isReferenceOnly(other.isReferenceOnly)
    , isCNCSawPage(other.isCNCSawPage)
    , notes(other.notes)
    , sequenceIndex(other.sequenceIndex)
    , calibration2DPoints(other.calibration2DPoints)
    , _projector(other._projector)
    , _projectedPoints(other._projectedPoints)
    , _storedPlane(other._storedPlane)
    , _boundingBox(other._boundingBox)
    , _combinedBoundingBox(other._combinedBoundingBox)
{
    for (const auto &point : other.capturedPoints) {
        const auto copy = std::make_shared<CapturedPointElement>(*point);
        // Set by hand so that the copied point keeps the identity and edge style of its source, as
        // the cloned elements do.
        copy->uuid = point->uuid;
        copy->edgeStyle = point->edgeStyle;
        capturedPoints.push_back(copy);
    }
}

static void renewIds(const ElementList &elements)
{
    for (const ElementPtr &element : elements) {
        element->uuid = newId();
        if (const ElementList *children = element->elements())
            renewIds(*children);
    }
}

// Starts from the copy constructor, which keeps identities, and then replaces them all, also those
// of children. Id, revisions and path are cleared so that the page does not pass for the one it
// came from.
DrawingEntity DrawingEntity::duplicate() const
{
    DrawingEntity copy = *this;
    copy.id = copy.revision = copy.localRevision = {};
    copy.path.clear();
    // Before the new ids, so that none are given to elements that are dropped anyway.
    copy.purgeDeletedOrBadElements();
    renewIds(copy.elements);
    for (const auto &point : copy.capturedPoints)
        point->uuid = newId();
    copy.finalizeForRendering();
    return copy;
}

QString DrawingEntity::displayName() const
{
    // Both arguments go into one arg() call, so a name that itself contains "%2" is not filled in.
    // Name "Kitchen" with index 3 gives "Kitchen (P3)".
    return name.isEmpty() ? namelessDisplayName()
                          : QString("%1 (P%2)").arg(name, QString::number(sequenceIndex));
}

QString DrawingEntity::namelessDisplayName() const
{
    return QString("Page %1").arg(sequenceIndex);
}

// Counts the top level only: a drop-in is one element, however many it holds.
int DrawingEntity::countElements() const
{
    return int(std::count_if(elements.begin(), elements.end(), [](const auto &e) { return !e->isDeleted; }));
}

void DrawingEntity::fields(FieldArchive &ar)
{
    ar("elements", elements);
    ar("isNonCalibratedDocument", isNonCalibratedDrawing);
    ar("isReferenceOnly", isReferenceOnly);
    ar("isCNCSawPage", isCNCSawPage);
    ar("jobNotes", notes);
    // Null and empty differ here: empty notes are written as such, null ones leave no entry.
    // read() sets null beforehand so that a missing entry is still missing when the page is saved
    // again.
    if (notes.isNull())
        ar.omit("jobNotes");
    ar("capturedPoints", capturedPoints);
    ar("rawMeasurements", rawMeasurements);
    ar("configurationSessions", configurationSessions);
    ar("calibrationPoints", calibrationPoints);
    ar("rotation", rotation);

    constexpr const char *kPlane = "sinceCalibration";
    // Reading replaces the stored plane even when the entry is absent, so none is left over from
    // earlier content. Writing asks plane(), which prefers the live projector's history.
    if (ar.isReading()) {
        StoredPlane stored;
        const bool isThere = ar.has(kPlane);
        if (isThere)
            ar(kPlane, stored);
        _storedPlane = isThere ? std::make_shared<const StoredPlane>(std::move(stored)) : nullptr;
    } else if (const auto known = plane()) {
        // A copy, because the archive takes fields by non-const reference and the known plane is
        // const and may be shared.
        StoredPlane stored = *known;
        ar(kPlane, stored);
    } else {
        ar.omit(kPlane);
    }
}

// The lists are emptied first, then filled through fields(). Purging comes before finalizing, so
// that the bounding boxes are taken of the elements that stay.
void DrawingEntity::read(const Json &json)
{
    elements.clear(); // what is read has identities of its own
    capturedPoints.clear();
    notes = QString(); // a page stored without notes stays so
    TypedEntity::read(json);
    purgeDeletedOrBadElements();
    finalizeForRendering();
}

// Only texts and annotation measurements are checked for an equal one; other elements may be there
// twice. Deleted elements do not count as equal. The bounding boxes are not refreshed here, so the
// caller has to do it.
bool DrawingEntity::addElement(const ElementPtr &element)
{
    if (!element)
        return false;
    const bool isAnnotation = element->type() == ElementType::Text
        || element->type() == ElementType::AnnotationLineMeasurement
        || element->type() == ElementType::AnnotationAngleMeasurement;
    if (isAnnotation && std::any_of(elements.begin(), elements.end(), [&](const ElementPtr &other) {
            return !other->isDeleted && element->isEquivalentTo(*other);
        }))
        return false;
    elements.push_back(element);
    return true;
}

// Looks for the same object, not an equal one, among the top-level elements. The page is finalized
// even if nothing was found.
void DrawingEntity::removeElement(const ElementPtr &element)
{
    const auto found = std::find(elements.begin(), elements.end(), element);
    if (found != elements.end())
        elements.erase(found);
    finalizeForRendering();
}

bool DrawingEntity::removeElementByUuid(QUuid uuid)
{
    for (const ElementPtr &element : elements)
        if (element->uuid == uuid) {
            // A pointer of its own is passed, since `element` refers into the vector that the
            // removal shifts. For the same reason the loop must end here.
            removeElement(ElementPtr(element));
            return true;
        }
    return false;
}

// Adds clones to what the target already has, so equal annotations are left out by addElement. The
// projector is shared with the target, which is allowed because changes clone it.
void DrawingEntity::copyElementsTo(DrawingEntity &target) const
{
    for (const ElementPtr &element : elements)
        if (!element->isDeleted && element->isValid())
            target.addElement(element->clone());
    target.isNonCalibratedDrawing = isNonCalibratedDrawing;
    target._projector = _projector;
    target._projectedPoints = _projectedPoints;
    target._storedPlane = _storedPlane;
}

// Cleans the children of each live element first, then the top level. Children of children are not
// looked at.
void DrawingEntity::purgeDeletedOrBadElements()
{
    const auto isBad = [](const ElementPtr &element) { return element->isDeleted || !element->isValid(); };
    for (const ElementPtr &element : elements) {
        ElementList *children = element->elements();
        if (element->isDeleted || !children)
            continue;
        std::erase_if(*children, isBad);
        // A drop-in that lost its last child is marked here, so the pass over the top level below
        // removes it too.
        if (children->empty() && element->type() == ElementType::DropIn)
            element->isDeleted = true;
    }
    std::erase_if(elements, isBad);
}

// Searches from the end, so of several equivalent points the one captured last goes. Returns null
// if there is none.
std::shared_ptr<CapturedPointElement> DrawingEntity::removeCapturedPoint(const CapturedPointElement &point)
{
    for (auto it = capturedPoints.rbegin(); it != capturedPoints.rend(); ++it)
        if ((*it)->isEquivalentTo(point)) {
            // Copied before the erase, which destroys the list's own pointer.
            const auto removed = *it;
            // The base of a reverse iterator stands one behind its element: for the last of five
            // points it is end(). One step further gives the forward iterator to the element
            // itself.
            capturedPoints.erase(std::next(it).base());
            return removed;
        }
    return nullptr;
}

// Each given point takes away at most one of the page's. Do not pass the page's own
// capturedPoints, as the loop would then run over a list that shrinks under it.
void DrawingEntity::removeCapturedPoints(const CapturedPoints &points)
{
    for (const auto &point : points)
        removeCapturedPoint(*point);
}

void DrawingEntity::addRawMeasurement(RawMeasurement measurement)
{
    rawMeasurements.push_back(std::move(measurement));
}

// Takes the newest readings off the end and returns them in their order. It is all or nothing: of
// 10 readings, 4 can go and 6 stay; of 5, a request for 3 would leave 2, so none are removed and
// the result is empty.
std::vector<RawMeasurement> DrawingEntity::rawMeasurementsRemoveRange(int count)
{
    const int left = int(rawMeasurements.size()) - count;
    if (count <= 0 || left < 3)
        return {};
    std::vector<RawMeasurement> removed(rawMeasurements.begin() + left, rawMeasurements.end());
    rawMeasurements.resize(std::size_t(left));
    return removed;
}

// Readings taken outside calibration are ignored. Without any calibrating one there is no value,
// which keeps that case apart from a mean of 0.
std::optional<float> DrawingEntity::meanAltitude() const
{
    float sum = 0;
    int count = 0;
    for (const RawMeasurement &reading : rawMeasurements) {
        if (reading.calibrating)
            sum += reading.altitude, ++count;
    }
    return count ? std::optional(sum / count) : std::nullopt;
}

// A known session stays as it was first recorded; the new one does not overwrite it. The session
// number alone is not enough, so two heads that both use session 0 get a record each.
void DrawingEntity::upsertConfigurationSession(const ConfigurationSession &session)
{
    for (const ConfigurationSession &known : configurationSessions)
        if (known.sessionId == session.sessionId && known.isOfSameHead(session)) // many count from 0
            return;
    configurationSessions.push_back(session);
}

bool DrawingEntity::knowsHead(const ConfigurationSession &session) const
{
    return configurationSessions.empty()
        || std::ranges::any_of(configurationSessions, [&](const ConfigurationSession &known) {
               return known.isOfSameHead(session);
           });
}

// The history holds no times, so the time is found through the readings: the last point of the
// latest reposition is looked up, newest first, by its exact coordinates. The result is also 0 if
// that reading is no longer among them.
qint64 DrawingEntity::headMovedAt() const
{
    const auto stored = plane();
    if (!stored || stored->repositions.empty() || stored->repositions.back().after.points.empty())
        return 0;
    const Point3D last = stored->repositions.back().after.points.back();
    const auto reading
        = std::find_if(rawMeasurements.rbegin(), rawMeasurements.rend(), [&last](const RawMeasurement &each) {
              return isSameCalibration({each.point3D}, {last});
          });
    return reading == rawMeasurements.rend() ? 0 : reading->measuredAt;
}

// Visits deleted elements too; callers that do not want them must check. Although const, it hands
// out changeable elements, since the lists hold pointers.
template <class F> void DrawingEntity::forEachAnywhere(F f) const
{
    for (const ElementPtr &element : elements)
        f(*element);
    for (const auto &point : capturedPoints)
        f(static_cast<Element &>(*point));
}

// Where a drop-in was put goes along: the next one that is put there may take its place.
template <class F> static void moveAnchor(Element &element, F move)
{
    if (auto *dropIn = as<DropInElement>(&element))
        dropIn->initialOriginSnapPoint = move(dropIn->initialOriginSnapPoint);
}

// Turns everything about the page's origin. The projector is left alone: transformPoint applies
// the summed rotation afterwards, so points measured later follow by themselves.
void DrawingEntity::rotateElements(double radians)
{
    forEachAnywhere([radians](Element &element) {
        element.rotate({0, 0}, radians);
        moveAnchor(element, [radians](Point at) { return at.rotated(radians); });
    });
    rotation += radians;
    finalizeForRendering();
}

// What is measured next has to lie beside what was flipped.
static void mirrorProjector(std::shared_ptr<PlaneProjector> &projector, Points &calibration, double axis)
{
    // Without a projector the calibration points stay as they are too, and only the elements are
    // flipped.
    if (!projector)
        return;
    projector = projector->clone(); // copies of the page hold the old one
    projector->addMirror(axis);
    for (Point &point : calibration)
        point = mirrored(point, axis);
}

void DrawingEntity::mirrorElements()
{
    forEachAnywhere([](Element &element) {
        element.mirror();
        moveAnchor(element, [](Point at) { return Point{-at.x, at.y}; });
    });
    // The projector works on the plane before rotation, so the page's vertical axis has to be
    // turned back. On a page rotated by 90 degrees it is the plane's horizontal axis: 90 - 90 = 0.
    mirrorProjector(_projector, calibration2DPoints, kPiOver2 - rotation);
    finalizeForRendering();
}

void DrawingEntity::flipVerticalElements()
{
    forEachAnywhere([](Element &element) {
        element.flipVertical();
        moveAnchor(element, [](Point at) { return Point{at.x, -at.y}; });
    });
    // The horizontal axis is at angle 0 on the page, so turned back it is at -rotation.
    mirrorProjector(_projector, calibration2DPoints, -rotation);
    finalizeForRendering();
}

void DrawingEntity::zeroZeroAlignElements(float deltaX, float deltaY)
{
    forEachAnywhere([=](Element &element) {
        if (element.isDeleted)
            return;
        element.offset(deltaX, deltaY);
        moveAnchor(element, [=](Point at) { return at.moved(deltaX, deltaY); });
    });
    if (_projector) { // what is measured next has to lie beside what was moved
        // transformPoint rotates after the projector has shifted, so the shift is turned back
        // first. On a page rotated by 90 degrees, (10, 0) is turned by -90 here and by 90 there,
        // and arrives as (10, 0) again.
        const Point shift = Point{deltaX, deltaY}.rotated(-rotation);
        _projector = _projector->clone(); // copies of the page hold the old one
        _projector->addShift(shift);
        for (Point &point : calibration2DPoints)
            point = point.moved(shift.x, shift.y);
    }
    finalizeForRendering();
}

// Skips clean elements, which keeps repeated calls cheap, and deleted ones, which may therefore
// stay dirty.
void DrawingEntity::finalizeElementGeometry()
{
    forEachAnywhere([](Element &element) {
        if (element.isDirtyGeometry() && !element.isDeleted)
            element.finalizeGeometry();
    });
}

namespace {

// A page without extent could not be shown: each side is at least 2 cm.
Rect widened(Rect box)
{
    constexpr float kMinimum = 2;
    if (box.isEmpty())
        box = {kMinimum, kMinimum, kMinimum, kMinimum};
    // The minimum is added rather than filled up to: a width of 0.5 becomes 2.5, and one of 2
    // stays.
    if (box.width() < kMinimum)
        box.left -= kMinimum;
    if (box.height() < kMinimum)
        box.top -= kMinimum;
    return box;
}

// An empty box takes no part in the union; if both are empty, the result is empty and widened()
// deals with it.
Rect joined(Rect elements, const DrawingEntity::CapturedPoints &captured)
{
    const Rect points = boundingBoxOf({captured.begin(), captured.end()});
    if (elements.isEmpty())
        return points;
    if (!points.isEmpty())
        elements.adjustRectangle(points);
    return elements;
}

} // namespace

// Geometry comes first, because the boxes are taken from it. Code that changes elements directly
// has to call this before it uses either box.
void DrawingEntity::finalizeForRendering()
{
    finalizeElementGeometry();
    const Rect box = boundingBoxOf(elements); // the same for both, and large pages have many elements
    _boundingBox = widened(box);
    _combinedBoundingBox = widened(joined(box, capturedPoints));
}

// For changes after which the geometry is already up to date; dirty elements are not finalized
// here.
void DrawingEntity::updateElementBoundingBox()
{
    _boundingBox = widened(boundingBoxOf(elements));
}

void DrawingEntity::updateElementWithCapturedPointsBoundingBox()
{
    _combinedBoundingBox = widened(joined(boundingBoxOf(elements), capturedPoints));
}

namespace {

// Gives each style once, in the order of first appearance, children included. Deleted or invalid
// elements are skipped together with their children.
void collectEdgeStyles(const ElementList &elements, std::vector<int> &styles)
{
    for (const ElementPtr &element : elements) {
        if (element->isDeleted || !element->isValid())
            continue;
        if (std::find(styles.begin(), styles.end(), element->edgeStyle) == styles.end())
            styles.push_back(element->edgeStyle);
        if (const ElementList *children = element->elements())
            collectEdgeStyles(*children, styles);
    }
}

// Each element is looked up once, by its old style, so a map of 1 to 2 and 2 to 1 swaps the two.
// Styles that are not in the map stay.
void replaceEdgeStyle(Element &element, const QHash<int, int> &styles)
{
    if (const auto found = styles.find(element.edgeStyle); found != styles.end()) {
        if (*found < 0) {
            // Only marked: the element stays in its list until the next purge. Its children keep
            // their styles.
            element.isDeleted = true;
            return;
        }
        element.edgeStyle = *found;
    }
    if (const ElementList *children = element.elements())
        for (const ElementPtr &child : *children)
            replaceEdgeStyle(*child, styles);
}

} // namespace

std::vector<int> DrawingEntity::getAllElementEdgeStyles() const
{
    std::vector<int> styles;
    collectEdgeStyles(elements, styles);
    return styles;
}

void DrawingEntity::updateElementsWithEdgeStyleMap(const QHash<int, int> &styles)
{
    forEachLive(elements, [&](Element &element) { replaceEdgeStyle(element, styles); });
}

bool DrawingEntity::canCreateProjector() const
{
    return !isNonCalibratedDrawing && calibrationPoints.count() >= kMinimumCalibrationPoints;
}

// Exactly three points count; a fourth makes createProjector fit a LeastSquaresProjector instead.
bool DrawingEntity::isSelfLeveled() const
{
    return calibrationPoints.count() == 3 && calibrationPoints.areAllZeroOrigin();
}

// May be called after every new point: it does nothing below three points or when the projector
// already fits them. Changed points give a new projector with an empty history, except for the
// first one after reading, which may continue the stored history.
void DrawingEntity::createProjector()
{
    if (!canCreateProjector())
        return;
    // The one that is there knows where the head was moved to since.
    if (_projector && isSameCalibration(_projectedPoints, calibrationPoints.points))
        return;
    PlaneHistory history;
    if (!_projector && _storedPlane
        && isSameCalibration(_storedPlane->calibration.points, calibrationPoints.points)) {
        history = {{}, _storedPlane->isMirrored, _storedPlane->turn, _storedPlane->shift};
        for (const auto &[before, after] : _storedPlane->repositions)
            history.repositions.push_back({before, after});
    }
    _projectedPoints = calibrationPoints.points;
    if (isSelfLeveled()) {
        _projector = std::make_shared<LeveledProjector>();
    } else {
        _projector = std::make_shared<LeastSquaresProjector>(calibrationPoints);
        // The calibration points were measured before any move of the head, so they are projected
        // with mirroring, turn and shift but without repositions. The full history follows at the
        // end.
        _projector->setHistory(
            {{}, history.isMirrored, history.turn, history.shift}); // the head was not moved yet
        calibration2DPoints.clear();
        // Left unrotated, like the plane that mirroring and shifting work on. Needs the projector
        // that was set just above.
        for (const Point3D &point : calibrationPoints.points)
            calibration2DPoints.push_back(transformPoint(point, false));
    }
    _projector->setHistory(history);
}

// Prepares for a new calibration: without clearing isNonCalibratedDrawing, canCreateProjector
// would refuse however many points follow. The stored plane goes too, so that it cannot be written
// again.
void DrawingEntity::clearProjector()
{
    _projector.reset();
    _storedPlane.reset();
    isNonCalibratedDrawing = false;
    calibration2DPoints.clear();
    calibrationPoints.points.clear();
}

// The third point brings the projector into being; a further one differs from _projectedPoints and
// so has it built anew.
void DrawingEntity::addCalibrationPoint(const Point3D &point)
{
    calibrationPoints.add(point);
    createProjector();
}

Point DrawingEntity::transformPoint(const Point3D &point, bool shouldRotate) const
{
    if (!_projector)
        return {};
    const Point onPage = _projector->transform(point);
    // Rotations within the tolerance are skipped, which saves the work for the usual unrotated
    // page.
    return shouldRotate && std::abs(rotation) > kDoubleEqualityTolerance ? onPage.rotated({0, 0}, rotation)
                                                                         : onPage;
}

Point3D DrawingEntity::reposition(const Point3D &point) const
{
    return _projector ? _projector->reposition(point) : point;
}

void DrawingEntity::addReposition(const Point3DSet &before, const Point3DSet &after)
{
    if (!_projector)
        return;
    _projector = _projector->clone(); // copies of the page hold the old one
    _projector->addReposition(before, after);
}

// Judges the first three points only. With fewer it returns false, which here means that no fault
// was found; the distance and angle checks below return false for a failure.
bool DrawingEntity::checkCalibrationIsCollinear() const
{
    const Points &p = calibration2DPoints;
    return p.size() >= 3
        && LineElement::areLinesCollinear(
               LineElement(p[0], p[1]), LineElement(p[1], p[2]), kReasonableEqualityTolerance);
}

bool DrawingEntity::checkCalibrationPointsAreOverlapping() const
{
    const Points &p = calibration2DPoints;
    constexpr double kSame = kDoublePointDistanceEqualityTolerance;
    return p.size() >= 3
        && (distance(p[0], p[1]) < kSame || distance(p[1], p[2]) < kSame || distance(p[2], p[0]) < kSame);
}

// All three sides must reach the limit, and one that equals it passes: sides of 50, 60 and 45 fail
// because of the last.
bool DrawingEntity::checkCalibrationDistanceGood() const
{
    constexpr double kShortestSide = 45.72;
    const Points &p = calibration2DPoints;
    if (p.size() < 3) {
        logInfo("Template.Command", "Calibration distance check failed. Not enough points.");
        return false;
    }
    const double sides[] = {distance(p[0], p[1]), distance(p[1], p[2]), distance(p[2], p[0])};
    if (std::all_of(std::begin(sides), std::end(sides), [](double side) { return side >= kShortestSide; }))
        return true;
    logInfo(
        "Template.Command",
        QString("Calibration distance check failed. Line 1 = %1, Line 2 = %2, Line 3 = %3")
            .arg(sides[0])
            .arg(sides[1])
            .arg(sides[2]));
    return false;
}

// Looks at the angle at each of the three corners. They sum to 180 degrees, so one of 150 leaves
// 30 for the other two: a triangle too flat to pass.
bool DrawingEntity::checkCalibrationAnglesGood() const
{
    constexpr double kWidestAngle = 2.53073; // about 145 degrees
    const Points &p = calibration2DPoints;
    if (p.size() < 3) {
        logInfo("Template.Command", "Calibration angle check failed. Not enough points.");
        return false;
    }
    const double angles[] = {
        calculateAngle(p[0], p[1], p[2]), calculateAngle(p[1], p[0], p[2]), calculateAngle(p[2], p[0], p[1])};
    if (std::all_of(std::begin(angles), std::end(angles), [](double angle) { return angle <= kWidestAngle; }))
        return true;
    logInfo(
        "Template.Command",
        QString("Calibration angle check failed. Angle 1 = %1, Angle 2 = %2, Angle 3 = %3")
            .arg(angles[0])
            .arg(angles[1])
            .arg(angles[2]));
    return false;
}

} // namespace vardel
