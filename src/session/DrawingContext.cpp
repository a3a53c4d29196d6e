#include "session/DrawingContext.h"

#include "adornments/Adornments.h"
#include "core/TextOf.h"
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

DrawingContext::DrawingContext(JobContext &job, DrawingEntity drawing)
    : job(job)
    , entity(std::move(drawing))
{
    orderLineStartEndPoints(entity.elements);
    entity.finalizeForRendering();
}

// Taking large ones apart takes longer than a frame.
static void discard(AdornmentsPtr adornments)
{
    workers().start([old = std::move(adornments)] {});
}

DrawingContext::~DrawingContext()
{
    waitUntilSaved(); // the database may be closed next
    discard(std::move(adornments));
}

void DrawingContext::activate()
{
    entity.createProjector();
    entity.finalizeForRendering();
    geometryChanged();
}

void DrawingContext::save()
{
    ++changes;
    emit job.session.events.drawingChanged(this);
    if (job.isMemoryOnly || entity.isDeleted())
        return;
    _isSuperseded.request_stop();
    _isSuperseded = std::stop_source();
    _stored = storePage(job.session.store, entity, _isSuperseded.get_token());
    const auto tellFailure = [page = weak_from_this(), session = job.session.weak_from_this(),
                              stored = _stored]() -> QCoro::Task<> {
        co_await stored;
        const Response<> response = stored.result();
        const auto open = session.lock();
        const auto self = page.lock();
        if (!open || !self)
            co_return;
        emit open->events.drawingSaved(self.get(), bool(response));
        if (!response)
            open->designer().popup(
                UxDesignerPopupType::Error, textOf("Job_PageNotSaved").arg(self->entity.displayName()),
                response.message);
    };
    start("store page", tellFailure);
}

Response<> DrawingContext::waitUntilSaved()
{
    if (!_stored.isValid())
        return {};
    waitForStoredPages();
    return _stored.result();
}

void DrawingContext::geometryChanged()
{
    ++_geometry;
    updateAdornments();
    updateThumbnail();
}

static AdornmentsPtr adorn(
    std::shared_ptr<const DrawingEntity> drawing, std::shared_ptr<const EdgeStyleSetEntity> styles,
    std::stop_token stop)
{
    return calculateAdornments({*drawing, *styles, &measureText, {}, stop});
}

void DrawingContext::updateAdornments()
{
    if (job.session.isHeadless())
        return;
    const auto task = [page = weak_from_this(),
                       session = job.session.weak_from_this()](std::stop_token stop) -> QCoro::Task<> {
        if (page.expired() || session.expired())
            co_return;
        const quint64 geometry = page.lock()->_geometry;
        QFuture<AdornmentsPtr> computed = page.lock()->adornInBackground(stop);
        co_await computed;
        AdornmentsPtr result = computed.takeResult();
        const bool isWanted = result && !page.expired() && !session.expired()
            && page.lock()->_geometry == geometry; // else the next run is already waiting
        if (isWanted)
            std::swap(page.lock()->adornments, result);
        discard(std::move(result));
        if (!isWanted)
            co_return;
        emit session.lock()->events.drawingAdornments(page.lock().get());
    };
    job.session.work.add("adornments:" + entity.id.toString(), task);
}

QFuture<AdornmentsPtr> DrawingContext::adornInBackground(std::stop_token stop) const
{
    return QtConcurrent::run(
        &workers(), &adorn, std::make_shared<const DrawingEntity>(entity), job.edgeStyleSet, stop);
}

void DrawingContext::invalidateAdornments(const ElementList &modified)
{
    const AdornmentsPtr left = withoutShapesOf(adornments, modified);
    if (left == adornments)
        return;
    discard(std::exchange(adornments, left));
    emit job.session.events.drawingAdornments(this);
}

void DrawingContext::updateThumbnail()
{
    if (job.session.isHeadless() || entity.elements.empty())
        return;
    const auto task = [page = weak_from_this(),
                       session = job.session.weak_from_this()](std::stop_token) -> QCoro::Task<> {
        if (page.expired() || session.expired())
            co_return;
        const QFuture<QImage> painted = page.lock()->paintInBackground();
        co_await painted;
        if (page.expired() || session.expired()) // the job may be closed while the worker paints
            co_return;
        page.lock()->thumbnail = painted.result();
        emit session.lock()->events.drawingThumbnail(page.lock().get());
    };
    job.session.work.add("thumbnail:" + entity.id.toString(), task);
}

QFuture<QImage> DrawingContext::paintInBackground() const
{
    auto list = std::make_shared<DisplayList>();
    for (const ElementPtr &element : entity.elements)
        addElement(*list, *element, DrawingStyle::Normal);
    const bool isDark = job.session.settings.general.get<bool>("themeMode");
    return QtConcurrent::run(
        &workers(), &paintThumbnail, std::move(list), entity.boundingBox(), job.edgeStyleSet, isDark);
}

} // namespace vardel
