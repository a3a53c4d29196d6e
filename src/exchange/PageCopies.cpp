/*
 * Copies pages from one job to another, stores new ones, and turns a page into a drop-in. All work
 * on the store runs on a worker, on values taken from the session beforehand; only then does
 * openPages add the stored pages to the session, one at a time. The session is held weakly across
 * each wait, so a user who leaves the job stops the opening but not the storing.
 */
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
    // A style that the map lacks stays as it is: with 3 to 7, an element of style 3 gets 7 and one
    // of 5 keeps 5. Each value is looked up once, so a map may also swap two styles.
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

static Response<> replaceEdgeStyles(Entity &row, const QHash<int, int> &styles)
{
    DrawingEntity page;
    // This check comes before the one for an empty map, so that a page that cannot be understood
    // is refused even when no style changes.
    if (!page.assign(row))
        return entities::notUnderstood();
    if (styles.isEmpty())
        return {};
    replaceEdgeStyles(page, styles);
    row.setAttributes(page.attributes());
    return {};
}

static Response<std::vector<DrawingEntity>> copyPages(
    const Store &store, QUuid source, QUuid target, const QList<QUuid> &pages, bool removeFromSource,
    const QHash<int, int> &styles)
{
    // The copy is made from what is stored, so this has to come first. It runs on the worker,
    // where waiting holds up no window.
    waitForStoredPages();
    const Response<QList<QUuid>> ids
        = drawings::copy(store, source, target, pages, removeFromSource, [&](Entity &copy) {
              return replaceEdgeStyles(copy, styles);
          });
    if (!ids)
        return ids;
    (void)jobs::updateSummary(store, target); // the user may have left it already
    if (removeFromSource)
        (void)jobs::updateSummary(store, source); // the next synchronisation makes up for both
    std::vector<DrawingEntity> copies;
    // The copies are read back in the order of their ids. If one cannot be read, the answer is
    // that failure and none is opened, though all are stored by then.
    for (const QUuid id : *ids) {
        Response<DrawingEntity> copy = drawings::get(store, id);
        if (!copy)
            return copy;
        copies.push_back(std::move(*copy));
    }
    return copies;
}

// Opens stored pages, unless the user has left the job.
static QCoro::Task<DrawingList> openPages(
    std::weak_ptr<SessionContext> opened, std::vector<DrawingEntity> pages)
{
    DrawingList added;
    for (DrawingEntity &page : pages) {
        // The session is locked anew for each page and let go before the wait below. The user can
        // leave the job during that wait, and this coroutine must not keep the session alive.
        if (const auto session = opened.lock(); session && !session->isLeft())
            added.push_back(session->job->addDrawing(std::move(page), false));
        co_await QCoro::sleepFor(std::chrono::milliseconds(0)); // large pages hold up nothing one by one
    }
    if (const auto session = opened.lock())
        session->job->save(); // the places of the pages
    co_return added;
}

QCoro::Task<Response<DrawingList>> copyPagesToJob(
    std::weak_ptr<SessionContext> opened, QUuid sourceJob, QList<QUuid> pages, bool removeFromSource,
    QHash<int, int> styles)
{
    // The session must exist at the call. What the worker needs is copied out here, before the
    // first wait, since the session may be gone afterwards.
    const Store store = opened.lock()->store;
    const QUuid target = opened.lock()->job->entity.id;
    Response<std::vector<DrawingEntity>> copies
        = co_await onWorker(&copyPages, store, sourceJob, target, pages, removeFromSource, styles);
    if (!copies)
        co_return copies;
    co_return co_await openPages(opened, std::move(*copies));
}

using NewPages = std::shared_ptr<std::vector<DrawingEntity>>;

// Leaves those that are stored.
static Response<> storePages(const Store &store, const JobEntity &job, NewPages pages)
{
    for (auto page = pages->begin(); page != pages->end(); ++page) {
        // An id from elsewhere must not be kept: the page gets its own when it is stored.
        page->id = {};
        if (const Response<> stored = drawings::create(store, job, *page); !stored) {
            // Takes out the page that failed and all behind it: if the third of five fails, the
            // first two remain for the caller to open.
            pages->erase(page, pages->end());
            return stored;
        }
    }
    (void)jobs::updateSummary(store, job.id); // the user may have left it already
    return {};
}

QCoro::Task<Response<DrawingList>> addPagesToJob(
    std::weak_ptr<SessionContext> opened, std::vector<DrawingEntity> pages)
{
    const Store store = opened.lock()->store;
    const JobEntity job = opened.lock()->job->entity;
    // Shared with the worker, which changes the pages in place and shortens the list on failure.
    // After the wait it holds just what was stored.
    const auto added = std::make_shared<std::vector<DrawingEntity>>(std::move(pages));
    const Response<> stored = co_await onWorker(&storePages, store, job, added);
    DrawingList open = co_await openPages(opened, std::move(*added));
    if (stored)
        co_return open;
    // Carries the failure and, beside it, the pages that were stored and opened before it.
    Response<DrawingList> partly(stored);
    partly.value = std::move(open);
    co_return partly;
}

DropinEntity pageToDropIn(const DrawingEntity &page)
{
    auto dropIn = std::make_shared<DropInElement>();
    const auto add = [&](const ElementPtr &element) {
        if (element->isDeleted || !element->isValid())
            return;
        const ElementPtr copy = element->clone();
        // Pairs the copy with its source, before the copy goes into the drop-in.
        completeCopies({copy}, {element});
        dropIn->elements()->push_back(copy);
    };
    for (const ElementPtr &element : page.elements) {
        // An ellipse has elements of its own but is taken whole. Other elements that have some are
        // opened by one level: a line and a group of two lines give three elements. A group within
        // a group stays a group.
        const bool isGroup = element->elements() && element->type() != ElementType::Ellipse;
        if (!isGroup)
            add(element);
        else if (!element->isDeleted && element->isValid())
            std::ranges::for_each(*element->elements(), add);
    }
    // Called once, when all elements are in.
    dropIn->addElementCompleted();
    DropinEntity entity;
    entity.name = page.displayName();
    entity.description = "";
    entity.dropInElement = std::move(dropIn);
    return entity;
}

} // namespace vardel
