/*
 * Keeps the adornments, validation and thumbnail of an open page in step with its elements. An
 * edit raises a counter and drops the cached copy of the drawing; queued tasks then take a fresh
 * copy, let a worker compute from it and put the result into the page. The tasks hold the page and
 * the session weakly and look again after waiting, because either can be gone by then. An
 * adornment result is installed only while the geometry it was computed from is still the current
 * one.
 */
#include "session/DrawingContext.h"

#include "adornments/AdornmentRun.h"
#include "adornments/DrawnEdges.h"
#include "render/AdornmentDisplay.h"
#include "render/DrawingDisplay.h"
#include "render/TextMeasure.h"
#include "render/Thumbnail.h"
#include "session/ElementMigration.h"
#include "session/JobContext.h"
#include "session/PageWriter.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "session/settings/AppSettings.h"

namespace vardel {

// The saver's callbacks read the page when they run, not now, so a save that starts late stores
// the newest state.
DrawingContext::DrawingContext(JobContext &job, DrawingEntity drawing)
    : job(job)
    , entity(std::move(drawing))
    , saver(
          job, entity,
          [this](auto isSuperseded) { return storePage(this->job.session.store, snapshot(), isSuperseded); },
          [this] { return entity.displayName(); })
{
    orderLineStartEndPoints(entity.elements);
    entity.finalizeForRendering();
}

DrawingContext::~DrawingContext()
{
    // The members are moved from here on, so nothing later in the destruction may read the
    // elements or adornments.
    discard(std::make_shared<const DrawingEntity>(std::move(entity)));
    discard(Adorned{std::move(adornments), std::move(edges)});
}

// Depth first, and each element is compared before its members. Marked elements are found too:
// isDeleted is not looked at.
static FoundElement findIn(const ElementList &elements, QUuid id)
{
    for (const ElementPtr &element : elements) {
        if (element->uuid == id)
            return {element, {}};
        if (const ElementList *children = element->elements())
            if (FoundElement found = findIn(*children, id); found.element) {
                // Set again at each level on the way out, so the outermost container wins: for C
                // within B within A, B is noted first and then replaced by A.
                found.container = element;
                return found;
            }
    }
    return {};
}

FoundElement DrawingContext::find(QUuid id) const
{
    return findIn(entity.elements, id);
}

// The page holds its copy weakly: workers that overlap share one, and it goes with its last user.
// Whoever changes the entity must reset _snapshot, or a copy still in use would be handed out with
// the old elements.
std::shared_ptr<const DrawingEntity> DrawingContext::snapshot() const
{
    auto shared = _snapshot.lock();
    if (!shared)
        _snapshot = shared = std::make_shared<const DrawingEntity>(entity);
    return shared;
}

void DrawingContext::activate()
{
    // Projector and final geometry come first, since the tasks queued by geometryChanged copy the
    // page as they find it.
    entity.createProjector();
    entity.finalizeForRendering();
    geometryChanged();
}

void DrawingContext::save()
{
    ++changes;
    // Must precede the saver, whose callback asks for a snapshot and would otherwise store the
    // page from before the edit.
    _snapshot.reset();
    emit job.session.events.drawingChanged(this);
    saver.save();
}

void DrawingContext::geometryChanged()
{
    // Raised before anything is queued: isAdorned() turns false at once, and a run still under way
    // is seen to be outdated. If it began at 4 and this makes 5, its result is thrown away.
    ++_geometry;
    updateAdornments();
    updateThumbnail();
    if (!validation.errors.empty())
        updateValidation(); // the fault may be gone
}

// Runs on a worker and touches only what it is handed. An empty result means that the calculation
// gave nothing.
DrawingContext::Adorned DrawingContext::adorn(
    std::shared_ptr<const DrawingEntity> drawing, std::shared_ptr<const EdgeStyleSetEntity> styles,
    std::stop_token stop)
{
    // The order of the members matters: the edges are built last, from the three above them, and
    // destroyed first.
    struct Edges { // with all that they refer to
        AdornmentsPtr adornments;
        std::shared_ptr<const DrawingEntity> drawing;
        std::shared_ptr<const EdgeStyleSetEntity> styles;
        DrawnEdges edges{drawing->elements, adornments->edges, *styles};
    };
    const AdornmentsPtr adornments = calculateAdornments({*drawing, *styles, &measureText, {}, stop});
    if (!adornments)
        return {};
    const auto edges = std::make_shared<const Edges>(adornments, std::move(drawing), std::move(styles));
    // This pointer shows the edges but owns the whole struct, so the drawing, styles and
    // adornments live as long as anyone holds the edges.
    return {adornments, {edges, &edges->edges}};
}

void DrawingContext::install(Adorned adorned)
{
    // A failed run counts as well, otherwise those waiting for its end would not be called.
    _adorned = _geometry;
    if (adorned.adornments) { // else the run has failed, and the result before stays good
        // After the swaps the argument holds the previous result, which is what gets discarded.
        std::swap(adornments, adorned.adornments);
        std::swap(edges, adorned.edges);
        discard(std::move(adorned));
    }
    // A receiver of the signal or a waiting function may let go of the page; this keeps it alive
    // to the end.
    const auto self = shared_from_this();
    emit job.session.events.drawingAdornments(this);
    // The list is emptied before the calls, so a function that changes the geometry and waits
    // again joins a new list, not the one being walked.
    for (const auto &function : std::exchange(_waiting, {}))
        function();
}

void DrawingContext::whenAdorned(std::function<void()> function)
{
    if (isAdorned())
        return function();
    _waiting.push_back(std::move(function));
}

void DrawingContext::updateAdornments()
{
    _snapshot.reset();
    if (job.session.isHeadless())
        return;
    const auto task = [page = weak_from_this(),
                       session = job.session.weak_from_this()](std::stop_token stop) -> QCoro::Task<> {
        if (page.expired() || session.expired())
            co_return;
        // Read in the same step as the snapshot is taken, with no wait between, so the number
        // belongs to exactly these elements.
        const quint64 geometry = page.lock()->_geometry;
        QFuture<Adorned> computed = page.lock()->adornInBackground(stop);
        co_await computed;
        Adorned result = computed.takeResult();
        // Else the next run is already waiting.
        if (!page.expired() && !session.expired() && page.lock()->_geometry == geometry)
            page.lock()->install(std::move(result));
        else
            discard(std::move(result));
    };
    job.session.work.add("adornments:" + entity.id.toString(), task, TaskQueue::Turn::Next);
}

QFuture<DrawingContext::Adorned> DrawingContext::adornInBackground(std::stop_token stop) const
{
    // The snapshot is taken here, on the caller's thread; the worker gets its own pointers and
    // does not touch the entity.
    return QtConcurrent::run(&workers(), &DrawingContext::adorn, snapshot(), job.edgeStyleSet, stop);
}

void DrawingContext::invalidateAdornments(const ElementList &modified)
{
    // The same pointer back means that nothing has to be replaced, and no signal is sent.
    const AdornmentsPtr left = withoutShapesOf(adornments, modified);
    if (left == adornments)
        return;
    discard(std::exchange(adornments, left)); // the edges keep what they refer to
    emit job.session.events.drawingAdornments(this);
}

void DrawingContext::updateValidation()
{
    if (job.session.isHeadless())
        return;
    const auto task = [page = weak_from_this(),
                       session = job.session.weak_from_this()](std::stop_token stop) -> QCoro::Task<> {
        if (page.expired() || session.expired())
            co_return;
        const auto drawing = page.lock()->snapshot();
        const auto styles = page.lock()->job.edgeStyleSet;
        DrawingValidation result = co_await onWorker(&validate, drawing, styles, stop);
        // Taken anew after the wait and held until both signals are out, so neither can vanish
        // between them. The signals are sent for an unfinished check too.
        const auto open = session.lock();
        const auto self = page.lock();
        if (!open || !self)
            co_return;
        if (result.isFinished)
            self->validation = std::move(result);
        else
            self->validation.isFinished = false; // what the check before has found may still be so
        emit open->events.drawingValidation(self.get());
        emit open->events.drawingSummary(self.get());
    };
    job.session.work.add("validation:" + entity.id.toString(), task);
}

void DrawingContext::updateThumbnail()
{
    // Comes before the early return, so the next snapshot is fresh even where no picture is
    // painted.
    _snapshot.reset();
    if (job.session.isHeadless() || entity.elements.empty())
        return;
    const auto task = [page = weak_from_this(),
                       session = job.session.weak_from_this()](std::stop_token stop) -> QCoro::Task<> {
        if (page.expired() || session.expired())
            co_return;
        const QFuture<QImage> painted = page.lock()->paintInBackground(stop);
        co_await painted;
        if (page.expired() || session.expired()) // the job may be closed while the worker paints
            co_return;
        page.lock()->thumbnail = painted.result();
        emit session.lock()->events.drawingThumbnail(page.lock().get());
    };
    job.session.work.add("thumbnail:" + entity.id.toString(), task);
}

// Pages that were not shown yet have no adornments: their pieces are built for the picture.
static QImage paintPage(
    std::shared_ptr<const DrawingEntity> page, AdornmentsPtr adornments,
    std::shared_ptr<const EdgeStyleSetEntity> styles, std::function<bool(int)> isEdgeStyleShowing,
    bool isDark, std::stop_token stop)
{
    const auto list = std::make_shared<DisplayList>();
    for (const ElementPtr &element : page->elements)
        addElement(*list, *element, DrawingStyle::Normal, nullptr, isEdgeStyleShowing);
    // Stays empty if the run is stopped; the picture then shows the elements without pieces.
    Adornments built;
    if (!adornments) {
        // Only the shapes are found here, not the whole set of adornments, as the picture needs no
        // more.
        const AdornmentContext context{*page, *styles, {}, {}, stop};
        AdornmentRun run(context);
        try {
            findShapes(run);
            built.shapes = std::move(run.result.shapes);
        } catch (const AdornmentsStopped &) { // the next picture is on its way
        }
    }
    addPieces(*list, adornments ? *adornments : built, *styles);
    return paintThumbnail(list, page->boundingBox(), styles, isDark);
}

QFuture<QImage> DrawingContext::paintInBackground(std::stop_token stop) const
{
    // The theme is read now and copied into the call, so a picture under way keeps the theme it
    // began with. The adornments may be null; paintPage then builds the pieces.
    const AppSettings &settings = job.session.settings;
    return QtConcurrent::run(
        &workers(), &paintPage, snapshot(), adornments, job.edgeStyleSet,
        settings.designerTemplate.edgeStylesShowing(), settings.general.get<bool>("themeMode"), stop);
}

} // namespace vardel
