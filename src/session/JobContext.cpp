/*
 * Keeps an open job together: its row, its pages in order, its layouts and the page shown. load()
 * takes over what was read from the store, activate() announces it, and later additions pass
 * through addDrawing() and deletions through removeDrawings(). entity.drawingSequence names the
 * unreadable pages too, while _drawings holds only the open ones, so the two can differ in length.
 * A status of Deleted stops further writes and is set before a deletion is queued. Coroutines here
 * hold the session or check that it still exists before they touch members after a wait.
 */
#include "session/JobContext.h"

#include "core/Logger.h"
#include "core/TextOf.h"
#include "model/elements/CapturedPointElement.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "session/DesignCommand.h"
#include "session/DrawingContext.h"
#include "session/ElementMigration.h"
#include "session/JobDetailsContext.h"
#include "session/LayoutContext.h"
#include "session/PageWriter.h"
#include "session/PhotoContext.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "storage/Drawings.h"
#include "storage/Entities.h"
#include "storage/Jobs.h"
#include "storage/LoadedJob.h"
#include "storage/UserState.h"

namespace vardel {

// The user's default edge styles are put in place first, so that edgeStyleSet is filled before
// load() perhaps replaces it.
JobContext::JobContext(SessionContext &session, JobEntity job, bool isMemoryOnly)
    : session(session)
    , entity(std::move(job))
    , isMemoryOnly(isMemoryOnly)
    , edgeStyleSet(session.store.user->firstOrDefaultEdgeStyleSet())
    , _saver(*this, entity, [this](auto) {
        // The row is written before the future is handed out, already finished. save() relies on
        // this when it asks for the outcome right after starting the saver.
        return QtFuture::makeReadyFuture(
            storeAtOnce(this->session.store, [this] { return jobs::update(this->session.store, entity); }));
    })
{
    // Without a company the status keeps its default value.
    if (const auto &company = session.store.user->company)
        _status = company->getJobStatus(entity.jobStatusId);
}

// Takes over the parts of a job in an order that matters: edge styles before pages, because
// openDrawing() compares their id with the one in the job before it migrates seams.
void JobContext::load(LoadedJob loaded)
{
    _held = std::move(loaded.held);
    bool isChanged = false;
    // There are three cases. Styles that were read are used. If the job has none and the default
    // set has another id that is not null, the job adopts that set and is saved. If the styles are
    // unreadable, the job keeps its id and the default set only stands in for them, so the
    // reference is not lost.
    if (loaded.edgeStyles) {
        edgeStyleSet = std::move(loaded.edgeStyles);
    } else if (
        !loaded.areEdgeStylesUnreadable && entity.edgeStyleSetId != edgeStyleSet->id
        && !edgeStyleSet->id.isNull()) {
        entity.edgeStyleSetId = edgeStyleSet->id;
        isChanged = true;
    }

    // The sequence is emptied because every page appends its id again when it opens. With a stored
    // order of A, B, C and the pages A, C, D, page D is not in the old order and causes a save. A
    // missing page such as B drops out of the sequence but causes none by itself.
    const QList<QUuid> order = std::exchange(entity.drawingSequence, {});
    loaded.orderPages(order);
    for (DrawingEntity &page : loaded.drawings) {
        isChanged |= !order.contains(page.id);
        openDrawing(std::move(page));
    }
    _layouts.load(std::move(loaded.layouts));
    // Saved once at the end, as the sequence is incomplete while pages are still being opened.
    if (isChanged)
        save();
}

// Turns a stored page into an open one. An unreadable page is remembered by its id only and keeps
// its place in the sequence, so that saving the job does not forget it.
void JobContext::openDrawing(DrawingEntity stored)
{
    if (!stored.isReadable()) {
        _unreadable.append(stored.id);
        entity.drawingSequence.append(stored.id);
        return;
    }
    // The head may stand elsewhere by now, so that a calibration begun before is worth nothing.
    if (!stored.isNonCalibratedDrawing && !stored.canCreateProjector())
        stored.clearProjector();
    // Not while the job's own edge styles are unreadable
    const bool isChanged = edgeStyleSet->id == entity.edgeStyleSetId
        && migrateSeamEdgeStyle(stored.elements, edgeStyleSet->getSeamEdgeStyle().styleId);
    // The page has its row already and is therefore added with save set to false. Only a page
    // whose seams were just migrated is saved again.
    const auto page = addDrawing(std::move(stored), false);
    if (isChanged)
        page->save();
}

// Runs on the worker. Pages still waiting to be written are awaited first, so that the query finds
// them.
static Response<std::vector<DrawingEntity>> readDrawings(const Store &store, QUuid jobId)
{
    waitForStoredPages();
    return drawings::query(store, jobId);
}

// Adds pages that reached the store after the job was opened. Pages that are already open are
// skipped, so their unsaved changes are not replaced by what was stored.
QCoro::Task<Response<>> JobContext::loadDrawings()
{
    const auto open = session.shared_from_this(); // and with it this job
    Response<std::vector<DrawingEntity>> stored = co_await onWorker(&readDrawings, session.store, entity.id);
    if (!stored)
        co_return stored;
    // Both counts are taken after the wait, because pages may have been added or removed during
    // it. With two unreadable pages before the loop and three after it, the user is told of one.
    const auto count = entity.drawingSequence.size(), unreadable = _unreadable.size();
    for (DrawingEntity &page : *stored)
        if (!entity.drawingSequence.contains(page.id) && !_removed.contains(page.id)) // while this waited
            openDrawing(std::move(page));
    // Unreadable pages lengthen the sequence as well, so they also lead to a save.
    if (entity.drawingSequence.size() > count)
        save();
    notifyNotRead("Job_PagesNotRead", _unreadable.size() - unreadable);
    co_return Response<>();
}

void JobContext::activate()
{
    emit session.events.jobActivated();
    emit session.events.edgeStyleActivated();
    emit session.events.drawingsLoaded();
    emit session.events.layoutActivated(_layouts.active().get());
    // The exchange sets the flag and answers its old value, so the warnings appear at the first
    // activation only, however often pages attach themselves.
    if (!std::exchange(_isKnown, true)) {
        notifyNotRead("Job_PagesNotRead", _unreadable.size());
        notifyNotRead("Job_LayoutsNotRead", _layouts.unreadable());
    }
    updateDrawingThumbnails();
}

// The text carries a placeholder for the number. Callers may pass a count of zero, which shows
// nothing.
void JobContext::notifyNotRead(const char *text, qsizetype count) const
{
    if (count > 0)
        session.designer().popup(UxDesignerPopupType::Warning, entity.name, textOf(text).arg(count));
}

// Answers true only if the row has been stored. A job that is memory-only or deleted, or whose
// session has been left, answers false without a try. The event is sent even when writing failed,
// because the entity in memory has changed all the same.
bool JobContext::save()
{
    if (isMemoryOnly || entity.isDeleted() || session.isLeft())
        return false;
    _saver.save();
    emit session.events.jobChanged();
    return !_saver.isUnsaved();
}

// The removal is queued with copies of the store and the id, so that it does not depend on this
// object. The session may be gone when the wait ends, therefore members are touched only after the
// weak pointer has been checked.
QCoro::Task<bool> JobContext::remove()
{
    const std::weak_ptr<SessionContext> open = session.weak_from_this();
    session.commands.cancelCommand();
    entity.status = EntityStatus::Deleted; // nothing more of it is stored
    const QFuture<Response<>> removed
        = storeInTurn([store = session.store, id = entity.id] { return jobs::remove(store, id); });
    co_await removed;
    if (removed.result())
        co_return true;
    if (open.expired())
        co_return false;
    // While the status was Deleted, save() refused to store the row. After a failed removal the
    // job is active again, and all its parts are saved.
    entity.status = EntityStatus::Active;
    for (RecordSaver *saver : savers())
        saver->save(); // it may have changed meanwhile
    co_return false;
}

// The hold moves into an empty task in the queue of writes. It is released when that task has had
// its turn, and so not before the writes queued ahead of it.
void JobContext::letGo()
{
    storeInTurn([held = std::exchange(_held, nullptr)] { return Response<>(); });
}

// Gathers the savers for the questions about saving below. The pointers lead into the current
// pages, layouts and photos, so the list is built anew for each use and must not be kept while any
// of these can be removed.
std::vector<RecordSaver *> JobContext::savers() const
{
    std::vector<RecordSaver *> savers;
    if (!session.isLeft()) // another session may have the job open now
        savers.push_back(&_saver);
    for (const auto &drawing : _drawings)
        savers.push_back(&drawing->saver);
    for (const auto &layout : _layouts.list())
        savers.push_back(&layout->saver);
    for (const auto &photo : photos.all())
        savers.push_back(&photo->saver);
    return savers;
}

bool JobContext::isSaved() const
{
    return std::ranges::none_of(savers(), &RecordSaver::isUnsaved);
}

bool JobContext::isSaving() const
{
    return std::ranges::any_of(savers(), &RecordSaver::isBusy);
}

// Unsaved but not busy means that an earlier write failed or never began. Savers that are still
// writing are left to finish.
void JobContext::saveAgain()
{
    for (RecordSaver *saver : savers())
        if (saver->isUnsaved() && !saver->isBusy())
            saver->save();
}

// An empty response stands for success. When several parts failed, the last one in the order row,
// pages, layouts, photos is answered.
Response<> JobContext::saved()
{
    Response<> all;
    for (RecordSaver *saver : savers())
        if (const Response<> response = saver->result(); !response)
            all = response;
    return all;
}

// Blocks until the queue is done and gives whatever failed one more attempt. A second failure is
// returned and not tried again.
Response<> JobContext::waitUntilSaved()
{
    waitForStoredPages();
    if (const Response<> stored = saved())
        return stored;
    saveAgain();
    waitForStoredPages();
    return saved();
}

void JobContext::notifyNotSaved(const QString &name, const Response<> &response) const
{
    if (!response)
        session.designer().popup(
            UxDesignerPopupType::Error, textOf("Job_NotSaved").arg(name), response.message);
}

// The record is kept until the job names another id. If reading failed, _details is null, so the
// next call reads again and may warn again.
std::shared_ptr<JobDetailsContext> JobContext::jobDetails()
{
    const QUuid id = entity.jobDetailsId;
    if (!_details || _details->entity.id != id)
        _details = id.isNull() ? std::make_shared<JobDetailsContext>(*this, JobDetailsEntity())
                               : JobDetailsContext::open(*this, id);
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

// The id and the resolved status must change together, since the permissions are taken from
// _status alone. For a memory-only job the answer is false although the status has changed.
bool JobContext::updateJobStatus(const JobStatus &status)
{
    entity.jobStatusId = status.id;
    _status = status;
    return save();
}

bool JobContext::hasTemplateIssue() const
{
    return std::any_of(
        _drawings.begin(), _drawings.end(), [](const auto &drawing) { return drawing->hasErrors(); });
}

// Looks among the open pages only: the id of an unreadable page gives null although the sequence
// contains it.
std::shared_ptr<DrawingContext> JobContext::findDrawing(QUuid id) const
{
    const auto found = std::find_if(
        _drawings.begin(), _drawings.end(), [&](const auto &drawing) { return drawing->entity.id == id; });
    return found == _drawings.end() ? nullptr : *found;
}

// What was drawn and measured on a page can be much: its row goes first, and the rest follows in the
// background.
static Response<> createRow(const Store &store, const JobEntity &job, DrawingEntity &drawing)
{
    ElementList elements;
    std::vector<RawMeasurement> measurements;
    // Swapping works in both directions. The first call empties the page for the row, the second
    // puts the content back, also when creating failed.
    const auto takeOut = [&] {
        drawing.elements.swap(elements);
        drawing.rawMeasurements.swap(measurements);
    };
    takeOut();
    const Response<> created = drawings::create(store, job, drawing);
    takeOut();
    return created;
}

// Every page enters the job here. A new page gets its row before anything is added, so that a
// failure leaves the list and the sequence as they were.
std::shared_ptr<DrawingContext> JobContext::addDrawing(DrawingEntity drawing, bool save)
{
    // Counts open pages only: after three of them the new page gets the number 4, whatever number
    // of unreadable ones the sequence holds.
    drawing.sequenceIndex = int(_drawings.size()) + 1;
    const bool isStored = save && !isMemoryOnly;
    if (isStored && drawing.id.isNull()) {
        const Response<> response
            = storeAtOnce(session.store, [&] { return createRow(session.store, entity, drawing); });
        notifyNotSaved(drawing.displayName(), response);
        if (!response)
            return nullptr;
    }
    auto context = std::make_shared<DrawingContext>(*this, std::move(drawing));
    // The page has been moved into its context, so the id must be read from there.
    entity.drawingSequence.append(context->entity.id);
    _drawings.push_back(context);
    context->updateThumbnail();
    if (isStored) {
        this->save(); // its place among the pages; first, or it would wait for the writer
        context->save();
    }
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

// Any name that begins with "Page" in this spelling is dropped: "Page 3" becomes empty, while
// "page 3" stays.
std::shared_ptr<DrawingContext> JobContext::createDrawingWithName(DrawingEntity drawing, const QString &name)
{
    drawing.name = name.startsWith("Page") ? QString() : name; // numbered names come from the page's place
    return addDrawing(std::move(drawing), true);
}

// The copy counts as non-calibrated even if its source was calibrated. openDrawing() therefore
// leaves its projector data alone later.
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

// Works on a duplicate, so the source keeps its positions and its captured points.
void JobContext::combineDrawings(
    const DrawingEntity &source, DrawingEntity &target, float gapOffset, bool includeCapturedPoints)
{
    DrawingEntity copy = source.duplicate();
    if (!includeCapturedPoints)
        copy.capturedPoints.clear();
    const Rect &from = copy.boundingBox(), &to = target.boundingBox();
    // With a gap of 1, a source at left 2, top 1 and height 3, and a target with right 10, top 0
    // and height 5, the offsets are 10 + 1 - 2 = 9 and 0 + 5 - 3 - 1 = 1. The copy then starts at
    // 11 and ends at 5, level with the target.
    copy.zeroZeroAlignElements(
        to.right + gapOffset - from.left, to.top + to.height() - from.height() - from.top);
    target.elements.insert(target.elements.end(), copy.elements.begin(), copy.elements.end());
    target.capturedPoints.insert(
        target.capturedPoints.end(), copy.capturedPoints.begin(), copy.capturedPoints.end());
}

// Does nothing for null, for the page already shown and for a page that is not in this job.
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
    // The cancelled command is not resumed: a new one of the same type begins on the page now
    // shown.
    if (command)
        session.commands.createCommand(command->type(), true);
}

// All deletions share one transaction. An early return leaves it without a commit, so a failure at
// the third page does not delete the first two.
static Response<> removePages(const Store &store, const QList<QUuid> &ids)
{
    Database::Transaction transaction(store.db);
    for (const QUuid id : ids) {
        if (const Response<> removed = drawings::remove(store, id); !removed) {
            logError("InternalError", "Delete Drawing Failed", {{"id", id.toString(QUuid::WithoutBraces)}});
            return removed;
        }
    }
    return transaction.commit() ? Response<>() : entities::notWritten();
}

// Marks the pages as deleted, waits for the store and only then takes them out of the job.
// Renumbering and saving the job are left to the callers.
QCoro::Task<bool> JobContext::removeDrawings(DrawingList drawings)
{
    const std::weak_ptr<SessionContext> open = session.weak_from_this();
    // Pages whose deletion is already running are dropped. If none is left, the answer is false
    // and nothing is queued.
    std::erase_if(drawings, [](const auto &drawing) { return drawing->entity.isDeleted(); }); // a second tap
    if (drawings.empty())
        co_return false;
    QList<QUuid> ids;
    for (const auto &drawing : drawings) {
        drawing->entity.status = EntityStatus::Deleted; // nothing more of it is stored
        ids << drawing->entity.id;
    }
    const QFuture<Response<>> removed
        = storeInTurn([store = session.store, ids] { return removePages(store, ids); });
    co_await removed;
    if (open.expired())
        co_return false;
    // The pages never left the list, so it is enough to make them active and let their savers go
    // on.
    if (!removed.result()) {
        for (const auto &drawing : drawings) {
            drawing->entity.status = EntityStatus::Active;
            drawing->saver.resume();
        }
        co_return false;
    }
    for (const auto &drawing : drawings) {
        entity.drawingSequence.removeOne(drawing->entity.id);
        std::erase(_drawings, drawing);
        emit session.events.drawingRemoved(drawing.get());
    }
    // loadDrawings() may hold the result of an older query that still contains these pages. This
    // list keeps it from opening them again.
    _removed += ids;
    co_return true;
}

// The numbers follow the places again: the next new page takes the one after the last.
static void renumber(JobContext &job)
{
    // After the second of four pages is deleted, the numbers 1, 3, 4 become 1, 2, 3 and the last
    // two pages are announced as changed. The pages are not saved for this, since addDrawing()
    // numbers them anew by their place when the job is opened.
    int place = 0;
    for (const auto &page : job.drawings()) {
        ++place;
        if (std::exchange(page->entity.sequenceIndex, place) != place)
            emit job.session.events.drawingChanged(page.get());
    }
}

QCoro::Task<bool> JobContext::deleteDrawing(std::shared_ptr<DrawingContext> drawing)
{
    const bool isRemoved = co_await removeDrawings(DrawingList(1, drawing));
    if (isRemoved) {
        renumber(*this);
        save();
    }
    co_return isRemoved;
}

QCoro::Task<bool> JobContext::deleteDrawings(DrawingList drawings)
{
    // Taken before the list is moved away.
    const auto count = drawings.size();
    const bool areRemoved = co_await removeDrawings(std::move(drawings));
    if (areRemoved) {
        renumber(*this);
        save();
        logEvent("Template.Drawing", {{"Delete", {}}}, {{"DrawingCount", QString::number(count)}});
    }
    co_return areRemoved;
}

// Sorts by the new indexes, where equal ones keep their present order. Unreadable pages have no
// index here and go to the end: C, A, B and an unreadable U give C, A, B, U. The job is saved only
// if the sequence differs.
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
