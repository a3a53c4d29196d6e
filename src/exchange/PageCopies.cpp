#include "exchange/PageCopies.h"

#include "model/elements/DropInElement.h"
#include "model/elements/Lists.h"
#include "model/entities/DrawingEntity.h"
#include "model/entities/DropinEntity.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/PageWriter.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "storage/Database.h"
#include "storage/Drawings.h"
#include "storage/Entities.h"
#include "storage/Jobs.h"

#include <QCoroTimer>

namespace vardel {

static void replaceEdgeStyles(const ElementList &elements, const QHash<int, int> &styles)
{
    forEachLive(elements, [&](Element &element) {
        element.edgeStyle = styles.value(element.edgeStyle, element.edgeStyle);
        if (const ElementList *children = element.elements())
            replaceEdgeStyles(*children, styles);
    });
}

void replaceEdgeStyles(DrawingEntity &page, const QHash<int, int> &styles)
{
    replaceEdgeStyles(page.elements, styles);
}

static Response<std::vector<DrawingEntity>> copyPages(
    const Store &store, QUuid source, QUuid target, const QList<QUuid> &pages, bool removeFromSource,
    const QHash<int, int> &styles)
{
    waitForStoredPages();
    Database::Transaction transaction(store.db);
    const Response<QList<QUuid>> ids = drawings::copy(store, source, target, pages, removeFromSource);
    if (!ids)
        return ids;
    std::vector<DrawingEntity> copies;
    for (const QUuid id : *ids) {
        Response<DrawingEntity> copy = drawings::get(store, id);
        if (!copy)
            return copy;
        if (!styles.isEmpty()) {
            replaceEdgeStyles(*copy, styles);
            if (const Response<> restyled = drawings::update(store, *copy); !restyled)
                return restyled;
        }
        copies.push_back(std::move(*copy));
    }
    if (!transaction.commit())
        return entities::notWritten();
    (void)jobs::updateSummary(store, target); // the user may have left it already
    if (removeFromSource)
        (void)jobs::updateSummary(store, source); // the next synchronisation makes up for both
    return copies;
}

QCoro::Task<Response<DrawingList>> copyPagesToJob(
    std::shared_ptr<SessionContext> session, QUuid sourceJob, QList<QUuid> pages, bool removeFromSource,
    QHash<int, int> styles)
{
    Response<std::vector<DrawingEntity>> copies = co_await onWorker(
        &copyPages, session->store, sourceJob, session->job->entity.id, pages, removeFromSource, styles);
    if (!copies)
        co_return copies;
    DrawingList added;
    for (DrawingEntity &copy : *copies) {
        added.push_back(session->job->addDrawing(std::move(copy), false));
        co_await QCoro::sleepFor(std::chrono::milliseconds(0)); // large pages hold up nothing one by one
    }
    session->job->save();
    co_return added;
}

DropinEntity pageToDropIn(const DrawingEntity &page)
{
    auto dropIn = std::make_shared<DropInElement>();
    const auto add = [&](const ElementPtr &element) {
        if (element->isDeleted || !element->isValid())
            return;
        const ElementPtr copy = element->clone();
        completeCopies({copy}, {element});
        dropIn->elements()->push_back(copy);
    };
    for (const ElementPtr &element : page.elements) {
        const bool isGroup = element->elements() && element->type() != ElementType::Ellipse;
        if (!isGroup)
            add(element);
        else if (!element->isDeleted && element->isValid())
            std::ranges::for_each(*element->elements(), add);
    }
    dropIn->addElementCompleted();
    DropinEntity entity;
    entity.name = page.displayName();
    entity.description = "";
    entity.dropInElement = std::move(dropIn);
    return entity;
}

} // namespace vardel
