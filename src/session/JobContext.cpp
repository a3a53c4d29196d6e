#include "session/JobContext.h"

#include "core/Logger.h"
#include "core/TextOf.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "session/DesignCommand.h"
#include "session/DrawingContext.h"
#include "session/JobDetailsContext.h"
#include "session/PageWriter.h"
#include "session/SessionContext.h"
#include "storage/Drawings.h"
#include "storage/Jobs.h"
#include "storage/LoadedJob.h"
#include "storage/UserState.h"

namespace vardel {

JobContext::JobContext(SessionContext &session, JobEntity job, bool isMemoryOnly)
    : session(session)
    , entity(std::move(job))
    , isMemoryOnly(isMemoryOnly)
    , edgeStyleSet(session.store.user->firstOrDefaultEdgeStyleSet())
{
    if (const auto &company = session.store.user->company)
        _status = company->getJobStatus(entity.jobStatusId);
}

void JobContext::load(LoadedJob loaded)
{
    _held = std::move(loaded.held);
    bool isChanged = false;
    if (loaded.edgeStyles) {
        edgeStyleSet = std::move(loaded.edgeStyles);
    } else if (
        !loaded.areEdgeStylesUnreadable && entity.edgeStyleSetId != edgeStyleSet->id
        && !edgeStyleSet->id.isNull()) {
        entity.edgeStyleSetId = edgeStyleSet->id;
        isChanged = true;
    }

    const QList<QUuid> order = std::exchange(entity.drawingSequence, {});
    loaded.orderPages(order);
    for (DrawingEntity &page : loaded.drawings) {
        isChanged |= !order.contains(page.id);
        if (page.isReadable()) {
            addDrawing(std::move(page), false);
        } else {
            _unreadable.append(page.id);
            entity.drawingSequence.append(page.id);
        }
    }
    _layouts.load(std::move(loaded.layouts));
    if (isChanged)
        save();
}

void JobContext::activate()
{
    emit session.events.jobActivated();
    emit session.events.edgeStyleActivated();
    emit session.events.drawingsLoaded();
    emit session.events.layoutActivated(_layouts.active().get());
    if (!_unreadable.isEmpty())
        session.designer().popup(
            UxDesignerPopupType::Warning, entity.name, textOf("Job_PagesNotRead").arg(_unreadable.size()));
    if (_layouts.unreadable())
        session.designer().popup(
            UxDesignerPopupType::Warning, entity.name,
            textOf("Job_LayoutsNotRead").arg(_layouts.unreadable()));
    updateDrawingThumbnails();
}

bool JobContext::save()
{
    if (isMemoryOnly)
        return false;
    const Response<> response
        = storeAtOnce(session.store, [this] { return jobs::update(session.store, entity); });
    notifyNotSaved(entity.name, response);
    emit session.events.jobChanged();
    return bool(response);
}

bool JobContext::remove()
{
    return bool(storeAtOnce(session.store, [this] { return jobs::remove(session.store, entity.id); }));
}

Response<> JobContext::waitUntilSaved()
{
    waitForStoredPages();
    Response<> result = _layouts.waitUntilSaved();
    if (const Response<> response = photos.waitUntilSaved(); !response)
        result = response;
    for (const auto &drawing : _drawings) {
        if (const Response<> response = drawing->waitUntilSaved(); !response)
            result = response;
    }
    return result;
}

void JobContext::notifyNotSaved(const QString &name, const Response<> &response) const
{
    if (!response)
        session.designer().popup(
            UxDesignerPopupType::Error, textOf("Job_NotSaved").arg(name), response.message);
}

std::shared_ptr<JobDetailsContext> JobContext::jobDetails()
{
    const QUuid id = entity.jobDetailsId;
    if (id.isNull() || !_details || _details->entity.id != id)
        _details = id.isNull() ? nullptr : JobDetailsContext::open(*this, id);
    return _details;
}

bool JobContext::canTemplate() const
{
    return _status.checkEntityPermission(EntityType::Job, Permission::Update);
}

bool JobContext::canNest() const
{
    return _status.checkEntityPermission(EntityType::Layout, Permission::Update);
}

bool JobContext::updateJobStatus(const JobStatus &status)
{
    entity.jobStatusId = status.id;
    _status = status;
    return save();
}

std::shared_ptr<DrawingContext> JobContext::findDrawing(QUuid id) const
{
    const auto found = std::find_if(
        _drawings.begin(), _drawings.end(), [&](const auto &drawing) { return drawing->entity.id == id; });
    return found == _drawings.end() ? nullptr : *found;
}

std::shared_ptr<DrawingContext> JobContext::addDrawing(DrawingEntity drawing, bool save)
{
    drawing.sequenceIndex = int(_drawings.size()) + 1;
    if (save && !isMemoryOnly) {
        const Response<> response = storeAtOnce(session.store, [&] {
            return drawing.id.isNull() ? drawings::create(session.store, entity, drawing)
                                       : drawings::update(session.store, drawing);
        });
        notifyNotSaved(drawing.displayName(), response);
        if (!response)
            return nullptr;
    }
    auto context = std::make_shared<DrawingContext>(*this, std::move(drawing));
    entity.drawingSequence.append(context->entity.id);
    _drawings.push_back(context);
    context->updateThumbnail();
    emit session.events.drawingAdded(context.get());
    return context;
}

std::shared_ptr<DrawingContext> JobContext::createBlankDrawing()
{
    return addDrawing(DrawingEntity(), true);
}

std::shared_ptr<DrawingContext> JobContext::createCalibratedDrawing()
{
    DrawingEntity drawing;
    drawing.isNonCalibratedDrawing = false;
    return addDrawing(std::move(drawing), true);
}

std::shared_ptr<DrawingContext> JobContext::createSelfLeveledDrawing()
{
    DrawingEntity drawing;
    drawing.isNonCalibratedDrawing = false;
    for (int i = 0; i < 3; ++i)
        drawing.calibrationPoints.add(Point3D{0, 0, 0}); // such points mean that the head levels itself
    return addDrawing(std::move(drawing), true);
}

std::shared_ptr<DrawingContext> JobContext::createDrawingWithName(DrawingEntity drawing, const QString &name)
{
    drawing.name = name.startsWith("Page") ? QString() : name; // numbered names come from the page's place
    return addDrawing(std::move(drawing), true);
}

static DrawingEntity duplicate(const DrawingEntity &drawing)
{
    DrawingEntity copy = drawing.duplicate();
    copy.isNonCalibratedDrawing = true;
    return copy;
}

std::shared_ptr<DrawingContext> JobContext::createDuplicateDrawing(const DrawingEntity &drawing)
{
    return addDrawing(duplicate(drawing), true);
}

std::shared_ptr<DrawingContext> JobContext::createHorizontalMirroredDrawing(const DrawingEntity &drawing)
{
    DrawingEntity copy = duplicate(drawing);
    copy.mirrorElements();
    return addDrawing(std::move(copy), true);
}

std::shared_ptr<DrawingContext> JobContext::createVerticalMirroredDrawing(const DrawingEntity &drawing)
{
    DrawingEntity copy = duplicate(drawing);
    copy.flipVerticalElements();
    return addDrawing(std::move(copy), true);
}

void JobContext::showDrawing(const std::shared_ptr<DrawingContext> &drawing)
{
    if (!drawing || drawing == _drawing
        || std::find(_drawings.begin(), _drawings.end(), drawing) == _drawings.end())
        return;
    // Cancelled while its own page is the one shown: the marks of unfinished work go from there.
    const auto command = session.commands.current();
    session.commands.cancelCommand();
    _drawing = drawing;
    _drawing->activate();
    emit session.events.drawingActivated(_drawing.get());
    if (command)
        session.commands.createCommand(command->type(), true);
}

bool JobContext::removeDrawing(DrawingContext &drawing)
{
    drawing.waitUntilSaved(); // a late save would bring the row back
    if (!storeAtOnce(session.store, [&] { return drawings::remove(session.store, drawing.entity.id); }))
        return false;
    drawing.entity.status = EntityStatus::Deleted;
    entity.drawingSequence.removeOne(drawing.entity.id);
    const auto context = drawing.shared_from_this();
    std::erase(_drawings, context);
    emit session.events.drawingRemoved(context.get());
    return true;
}

bool JobContext::deleteDrawing(const std::shared_ptr<DrawingContext> &drawing)
{
    if (!removeDrawing(*drawing))
        return false;
    save();
    return true;
}

bool JobContext::deleteDrawings(DrawingList drawings)
{
    for (const auto &drawing : drawings) {
        if (!removeDrawing(*drawing)) {
            logError(
                "InternalError", "Delete Drawing Failed",
                {{"id", drawing->entity.id.toString(QUuid::WithoutBraces)}});
            return false;
        }
    }
    if (drawings.empty())
        return false;
    save();
    logEvent("Template.Drawing", {{"Delete", {}}}, {{"DrawingCount", QString::number(drawings.size())}});
    return true;
}

void JobContext::updateJobDrawingSequence()
{
    std::stable_sort(_drawings.begin(), _drawings.end(), [](const auto &a, const auto &b) {
        return a->entity.sequenceIndex < b->entity.sequenceIndex;
    });
    QList<QUuid> sequence;
    for (const auto &drawing : _drawings)
        sequence.append(drawing->entity.id);
    sequence += _unreadable;
    if (sequence == entity.drawingSequence)
        return;
    entity.drawingSequence = sequence;
    save();
}

void JobContext::updateDrawingThumbnails()
{
    for (const auto &drawing : _drawings)
        drawing->updateThumbnail();
}

} // namespace vardel
