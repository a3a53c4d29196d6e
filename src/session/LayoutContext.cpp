/*
 * Completes layouts after reading and keeps one of them with what is derived from it: summary,
 * issues, thumbnail and its row in the store. A change passes through save(), which announces it
 * and asks the saver, and the saver comes back to store(), where a layout without a row gets one
 * first. Summaries are made when asked for and dropped when the layout changes. Thumbnails are
 * painted on a worker from a display list and handed over only if layout and session still live.
 */
#include "session/LayoutContext.h"

#include "core/Logger.h"
#include "render/LayoutDisplay.h"
#include "render/TextMeasure.h"
#include "render/Thumbnail.h"
#include "session/ElementMigration.h"
#include "session/JobContext.h"
#include "session/LayoutSequence.h"
#include "session/PageWriter.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "session/settings/AppSettings.h"
#include "storage/Layouts.h"

namespace vardel {

static void completeShapes(LayoutEntity &layout, const EdgeStyleSetEntity &styles)
{
    const auto complete = [](const LayoutEntity::Shape &shape) {
        migrateElementsForTextFontSize(shape->labels, &measureText);
        const Rect &box = shape->boundingBox();
        constexpr float kFarthest = 1e6; // centimetres; farther away, the corners of a piece fall together
        // Written as a negation so that a side that is not a number is refused too, since every
        // comparison with it is false. The limit itself is also refused: 999999 passes, 1000000
        // does not. Near there a float moves in steps of 0.0625.
        for (const float side : {box.left, box.right, box.top, box.bottom})
            if (shape->isValid() && !(std::abs(side) < kFarthest))
                throw std::runtime_error("a piece lies out of reach");
    };
    for (const LayoutEntity::Slab &slab : layout.slabs) {
        slab->completeShapeSetup(styles);
        std::ranges::for_each(slab->shapes, complete);
    }
    for (const LayoutEntity::Shape &shape : layout.unassignedSlabShapes) {
        shape->completeShapeSetup(styles);
        complete(shape);
    }
}

void completeLayout(
    LayoutEntity &layout, const EdgeStyleSetEntity &styles, const std::function<bool(QUuid)> &isPageOfJob)
{
    // One bad layout must not keep the others from opening: the error is logged and the layout
    // marked, and JobLayouts::load() counts it instead of adding it.
    try {
        completeShapes(layout, styles);
        updateSlabSequence(layout);
        updatePartSequence(layout, isPageOfJob);
    } catch (const std::exception &error) {
        logException("App.Session", layout.name, error);
        layout.markUnreadable();
    }
}

LayoutContext::LayoutContext(JobContext &job, LayoutEntity layout)
    : job(job)
    , entity(std::move(layout))
    , saver(job, entity, std::bind_front(&LayoutContext::store, this))
    , _hasRow(!entity.id.isNull())
{
    // The events of this call go out before the layout is in the list of the job, as
    // JobLayouts::addLayout() adds it only afterwards.
    updateValidation();
}

LayoutContext::~LayoutContext() = default;

const LayoutSummary &LayoutContext::summary()
{
    if (!_summary)
        _summary = summarize(entity, job.session.units());
    return *_summary;
}

void LayoutContext::save(LayoutChange change)
{
    // Other changes raise the counter; a change of mere properties leaves it as it is.
    if (change != LayoutChange::Properties)
        ++changes;
    emit job.session.events.layoutChanged(this, change);
    saver.save();
}

QFuture<Response<>> LayoutContext::store(std::stop_token isSuperseded)
{
    if (!_hasRow) {
        // It comes first, still without the slabs. The id stays when the disk is full: files are made of the
        // layout all the same.
        if (entity.id.isNull())
            entity.id = QUuid::createUuid();
        // Taken out only while the row is made, and put back before the result is looked at, so
        // that a failure does not cost the layout its slabs. _hasRow then stays false, and the
        // next call tries again with the same id.
        const auto slabs = std::exchange(entity.slabs, {});
        const auto unassigned = std::exchange(entity.unassignedSlabShapes, {});
        const Response<> made = storeAtOnce(
            job.session.store, [this] { return layouts::create(job.session.store, job.entity, entity); });
        entity.slabs = slabs;
        entity.unassignedSlabShapes = unassigned;
        if (!made)
            return QtFuture::makeReadyFuture(made);
        _hasRow = true;
    }
    return storeLayout(job.session.store, entity, isSuperseded);
}

// A new layout goes through all the steps. A move only has the issues analysed again, on the map
// built before, and a change of slabs renews their sequence and drops the summary.
void LayoutContext::processLayoutChange(LayoutChange change)
{
    const bool isNew = change == LayoutChange::CreateLayout;
    const bool isMove = change == LayoutChange::ShapeMove || change == LayoutChange::ShapeMoveUndoRedo;
    const bool changesSlabs = isNew || change == LayoutChange::SlabAdd || change == LayoutChange::SlabDelete;
    entity.processProduct(change);
    if (isNew)
        _issues.buildMapOfShapesToSlabsForSeamedShapes(entity);
    if (isNew || isMove)
        _issues.analyzeSlabsForSeamShapeIssues();
    if (changesSlabs) {
        _summary.reset();
        updateSlabSequence(entity);
    }
    if (isNew)
        updatePartSequence(entity, [this](QUuid id) { return job.findDrawing(id) != nullptr; });
}

void LayoutContext::updateValidation()
{
    _summary.reset();
    _issues.buildMapOfShapesToSlabsForSeamedShapes(entity);
    _issues.analyzeSlabsForSeamShapeIssues();
    emit job.session.events.layoutValidation(this);
    emit job.session.events.layoutSummary(this);
}

void LayoutContext::updateThumbnail()
{
    if (job.session.isHeadless())
        return;
    // Only weak pointers are held, so a waiting task does not keep a closed job or a deleted
    // layout alive. Both are checked again after the wait, as either may have gone during the
    // painting.
    const auto task = [layout = weak_from_this(),
                       session = job.session.weak_from_this()](std::stop_token) -> QCoro::Task<> {
        const auto isOpen = [&] { return !layout.expired() && !session.expired(); };
        if (!isOpen())
            co_return;
        const QFuture<QImage> painted = layout.lock()->paintInBackground();
        co_await painted;
        if (!isOpen())
            co_return;
        layout.lock()->thumbnail = painted.result();
        emit session.lock()->events.layoutThumbnail(layout.lock().get());
    };
    job.session.work.add(QStringLiteral("layout thumbnail:%1").arg(quintptr(this)), task);
}

QFuture<QImage> LayoutContext::paintInBackground()
{
    // The list is filled here, on the calling thread, so that the worker paints from it and does
    // not read the entity while it may change.
    auto list = std::make_shared<DisplayList>();
    const Rect box = addLayout(*list, LayoutScene(entity));
    if (list->isEmpty())
        return QtFuture::makeReadyFuture(QImage());
    const bool isDark = job.session.settings.general.get<bool>("themeMode");
    return QtConcurrent::run(&workers(), &paintThumbnail, std::move(list), box, job.edgeStyleSet, isDark);
}

void LayoutContext::resetSlabLayouts()
{
    entity.resetSlabLayouts();
    // The old picture would show an arrangement that no longer exists.
    thumbnail = {};
}

} // namespace vardel
