// Changing, choosing, combining and deleting the pages of the job
#include "commands/page/CombinePagesCommand.h"
#include "core/Logger.h"
#include "core/TextOf.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"
#include "ui/Shell.h"
#include "ui/designer/ActionTable.h"
#include "ui/templating/CombineChoice.h"
#include "ui/templating/DeleteChoice.h"
#include "ui/templating/PageProperties.h"
#include "ui/templating/TemplatingPageModel.h"

#include <QPointer>

namespace vardel {

using Page = TemplatingPageModel;

// Leaves for the home page whether or not the removal worked; only a refusal by the status of the
// job keeps the user here. The caller must not go on with the pages afterwards.
static QCoro::Task<> deleteJob(QPointer<Page> self)
{
    JobContext &job = *self->session()->job;
    if (!job.jobStatus().checkEntityPermission(EntityType::Job, Permission::Delete)) {
        self->toasts()->warning(
            textOf("Job_NotDeleted").arg(job.entity.name),
            textOf("Job_KeptByStatus").arg(job.jobStatus().name));
        co_return;
    }
    // Copied before the removal, because the messages below need them when the job may no longer
    // be usable.
    const QString name = job.entity.name, id = job.entity.id.toString(QUuid::WithoutBraces);
    logEvent("Template.Job", {{"Delete", {}}});
    const bool isDeleted = co_await job.remove();
    if (!self)
        co_return;
    if (!isDeleted) {
        logCritical("InternalError", QString("Delete Job %1 failed").arg(id));
        emit self->shell().warned(textOf("Job_NotDeleted").arg(name), {});
    }
    self->goHome();
}

// A job without pages gets a new one.
static void showFirstPage(Page &page)
{
    const DrawingList &pages = page.session()->job->drawings();
    if (!pages.empty())
        return page.show(pages.front());
    // The action is looked up by its name and run at once, so this name has to match an entry in
    // the action table.
    findActionCode("insertLaserPage", page)->run(page);
}

static void deletePages(Page &page)
{
    start("delete pages", [self = QPointer(&page)]() -> QCoro::Task<> {
        DeleteChoice pages(*self->session()->job);
        co_await self->showDialog("DeletePagesDialog", pages);
        if (!self || !pages.isConfirmed)
            co_return;
        // Deleting the job has its own check of the status and its own way out, so showFirstPage()
        // is left out here.
        if (pages.takesJob()) {
            co_await deleteJob(self);
            co_return;
        }
        const bool areDeleted = co_await self->session()->job->deleteDrawings(pages.picked());
        if (!self)
            co_return;
        // A failure is told but does not end this: the first page of whatever the job holds now is
        // shown in both cases.
        if (!areDeleted)
            self->toasts()->error(textOf("Page_NotDeleted"));
        showFirstPage(*self);
    });
}

static void combinePages(Page &page)
{
    start("combine pages", [self = QPointer(&page)]() -> QCoro::Task<> {
        const auto target = self->session()->job->drawing();
        DrawingList others = self->session()->job->drawings();
        // The open page is the target and can't be merged into itself. With pages 1, 2 and 3 and
        // page 2 open, the user is offered 1 and 3.
        std::erase(others, target);
        CombineChoice pages(others);
        co_await self->showDialog("CombinePagesDialog", pages);
        if (!self || !pages.isConfirmed)
            co_return;
        const DrawingList picked = pages.picked();
        logEvent(
            "Template.Drawing", {{"Merge", {}}},
            {{"DrawingCount", QString::number(picked.size())},
             {"RemoveFromPreviousJob", QVariant(pages.deletesPages).toString()},
             {"IncludeCapturedPoints", QVariant(pages.includesCapturedPoints).toString()}});
        // Works on target and picked, which this coroutine owns a share of, so it does not depend
        // on the page staying open.
        co_await CombinePagesCommand::combine(
            target, picked, pages.deletesPages, pages.includesCapturedPoints);
        // The session is tested as well as the page, as either may have ended during the wait.
        if (self && self->session())
            self->show(target);
    });
}

// Takes a share in the drawing, which keeps its name and id readable for the log entry after it
// has been deleted from the job.
static QCoro::Task<> removePage(QPointer<Page> self, std::shared_ptr<DrawingContext> page)
{
    const char *text = PageListModel::isInLayout(*page) ? "Page_DeleteAskInLayout" : "Page_DeleteAsk";
    PromptText question(
        textOf("Page_Delete"), textOf(text).arg(page->entity.displayName()), textOf("Button_Delete"));
    question.canBeCancelled = question.isDangerous = true;
    const PopupResult answer = co_await self->prompt(question);
    // Anything but the primary button, such as cancelling, keeps the page.
    if (!self || answer != PopupResult::Primary)
        co_return;
    const bool isDeleted = co_await self->session()->job->deleteDrawing(page);
    if (!self)
        co_return;
    // Unlike in deletePages(), a failure leaves the view as it is, and nothing is logged as
    // deleted.
    if (!isDeleted) {
        self->toasts()->error(textOf("Page_NotDeleted"));
        co_return;
    }
    logEvent(
        "Template.Drawing", {{"Delete", {}}},
        {{"drawingName", page->entity.name}, {"drawingId", page->entity.id.toString(QUuid::WithoutBraces)}});
    showFirstPage(*self);
}

void TemplatingPageModel::editPage(const QString &id)
{
    // Tested here and not only in the action table, because the entry "pageProperties" asks for no
    // more than an open page.
    if (!canTemplate())
        return;
    start("edit page", [self = QPointer(this), id = QUuid(id)]() -> QCoro::Task<> {
        // Held for the whole edit, so the drawing outlives the dialog even if the user leaves the
        // page meanwhile.
        const auto page = self->session()->job->findDrawing(id);
        PageProperties properties(*page);
        co_await self->showDialog("PagePropertiesDialog", properties);
        if (!self)
            co_return;
        // The answer is still Remove when this returns, so the next test ends the edit and a
        // deleted page is not saved again.
        if (properties.answer == PageProperties::Remove)
            co_await removePage(self, page);
        if (properties.answer != PageProperties::Saved)
            co_return;
        // Only now do the values of the dialog reach the page; with any other answer they are
        // dropped together with properties.
        page->entity.name = properties.name;
        page->entity.notes = properties.notes;
        page->entity.isReferenceOnly = properties.isReferenceOnly;
        page->save();
    });
}

static void editCurrentPage(Page &page)
{
    page.editPage(page.drawing()->entity.id.toString());
}

std::vector<ActionCode> editPageActions()
{
    return {
        {"pageProperties", editCurrentPage, &Page::hasPage},
        {"combinePages", combinePages, &Page::hasPage},
        {"deletePages", deletePages, &Page::hasPage},
    };
}

} // namespace vardel
