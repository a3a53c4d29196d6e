#include "session/DrawingContext.h"

#include "core/TextOf.h"
#include "session/ElementMigration.h"
#include "session/JobContext.h"
#include "session/PageWriter.h"
#include "session/SessionContext.h"
#include "session/Worker.h"

namespace vardel {

DrawingContext::DrawingContext(JobContext &job, DrawingEntity drawing)
    : job(job)
    , entity(std::move(drawing))
{
    orderLineStartEndPoints(entity.elements);
    entity.finalizeForRendering();
}

DrawingContext::~DrawingContext()
{
    waitUntilSaved(); // the database may be closed next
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
    start("store page", [self = weak_from_this(), stored = _stored]() -> QCoro::Task<> {
        co_await stored;
        const Response<> response = stored.result();
        const auto page = self.lock();
        if (!response && page)
            page->job.session.designer().popup(
                UxDesignerPopupType::Error, textOf("Job_PageNotSaved").arg(page->entity.displayName()),
                response.message);
    });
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
    updateThumbnail();
}

void DrawingContext::updateThumbnail()
{
    SessionContext &session = job.session;
    if (session.isHeadless() || !session.paintThumbnail || entity.elements.empty())
        return;
    const auto task = [page = weak_from_this()](std::stop_token) -> QCoro::Task<> {
        const auto self = page.lock();
        if (!self)
            co_return;
        const auto session = self->job.session.shared_from_this(); // as long as the page is needed
        const auto copy = std::make_shared<const DrawingEntity>(self->entity);
        self->thumbnail = co_await onWorker(
            [](auto paint, std::shared_ptr<const DrawingEntity> page,
               std::shared_ptr<const EdgeStyleSetEntity> styles) { return paint(*page, *styles); },
            session->paintThumbnail, copy, self->job.edgeStyleSet);
        emit session->events.drawingThumbnail(self.get());
    };
    session.work.add("thumbnail:" + entity.id.toString(), task);
}

} // namespace vardel
