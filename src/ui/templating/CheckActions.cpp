// Looking for what keeps pages from becoming pieces of stone
#include "core/Logger.h"
#include "core/TextOf.h"
#include "model/outline/EdgeStyleQueries.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"
#include "ui/designer/ActionTable.h"
#include "ui/templating/TemplatingPageModel.h"

namespace vardel {

using Page = TemplatingPageModel;

// A new check forgets the pages still awaited from the one before. A job with a single page is
// reported like a page, since only the number of pages decides.
void TemplatingPageModel::check(const DrawingList &pages)
{
    _unchecked.clear();
    _isCheckingJob = pages.size() > 1;
    for (const auto &page : pages) {
        // The id goes in before the validation is asked for, because onChecked takes a page
        // without one for a check that the user did not ask for.
        _unchecked << page->entity.id;
        page->updateValidation();
    }
}

// Lines that were to become stone, in an outline that is not closed
static bool isUnclosed(const DrawingContext &page, const EdgeStyleSetEntity &styles)
{
    // Empty shapes mean something only once the validation has finished without errors.
    return page.validation.isFinished && page.validation.shapes.empty() && !page.hasErrors()
        && !page.entity.isReferenceOnly && hasEdges(page.entity.elements, styles);
}

// A page that is for reference only was never to have stone.
static bool hasReferenceLines(const DrawingContext &page, const EdgeStyleSetEntity &styles)
{
    return !page.entity.isReferenceOnly
        && std::ranges::any_of(page.entity.elements, [&](const ElementPtr &element) {
               return !element->isDeleted && styles.is(element->edgeStyle, kReference);
           });
}

// Saw pages show the pieces of other pages.
static QString withPieces(const QString &name, const DrawingList &pages)
{
    // In a job the pieces of saw pages are left out, or they would count twice: 3 pieces on a page
    // and the same 3 on its saw page make 3. A page checked alone counts whatever it is. Without
    // pieces the name stands alone.
    size_t pieces = 0;
    for (const auto &page : pages)
        if (pages.size() == 1 || !page->entity.isCNCSawPage)
            pieces += page->validation.shapes.size();
    return pieces ? textOf(pieces == 1 ? "Check_Piece" : "Check_Pieces").arg(name, QString::number(pieces))
                  : name;
}

// The user hears of the checks that he asked for, of a whole job once.
void TemplatingPageModel::onChecked(DrawingContext *checked)
{
    if (!_unchecked.removeOne(checked->entity.id)) {
        if (checked == drawing() && !checked->hasErrors())
            toasts()->clearIssue(); // it was mended
        return;
    }
    // Told for each such page at once, since the summary below stays silent when a page is
    // unfinished and none is faulty.
    if (!checked->validation.isFinished)
        toasts()->warning(textOf("Check_NotFinished"), checked->entity.displayName());
    // The first error of the page shown goes out as an event, on which DrawingSurface marks its
    // places.
    if (checked == drawing() && checked->hasErrors())
        emit session()->events.drawingError(checked, checked->validation.errors.front());
    // The summary waits for the last page awaited.
    if (!_unchecked.isEmpty())
        return;
    const DrawingList pages
        = _isCheckingJob ? session()->job->drawings() : DrawingList{checked->shared_from_this()};
    const EdgeStyleSetEntity &styles = *session()->job->edgeStyleSet;
    QStringList faulty, open;
    // A faulty page is listed as faulty only, even if its outline is open.
    for (const auto &page : pages)
        if (page->hasErrors())
            faulty << page->entity.displayName();
        else if (isUnclosed(*page, styles))
            open << page->entity.displayName();
    const bool isFinished
        = std::ranges::all_of(pages, [](const auto &page) { return page->validation.isFinished; });
    // No page may have a shape and at least one must have reference lines. A single piece anywhere
    // makes this false.
    const bool isForReference
        = std::ranges::all_of(pages, [](const auto &page) { return page->validation.shapes.empty(); })
        && std::ranges::any_of(pages, [&](const auto &page) { return hasReferenceLines(*page, styles); });
    // The order decides: open outlines come before reference lines, and success is what remains.
    // With two pages full of pieces and a third one open, the user reads the name of the third and
    // not a success. A single faulty page gets no toast here; its error went out above if it is
    // the page shown.
    if (faulty.isEmpty() && isFinished && !open.isEmpty())
        toasts()->show(
            {Toasts::Information, textOf(_isCheckingJob ? "Check_JobNoStone" : "Check_NoStone"),
             _isCheckingJob ? open.join(", ") : textOf("Check_OpenOutline")},
            std::chrono::seconds(8));
    else if (faulty.isEmpty() && isFinished && isForReference)
        toasts()->show(
            {Toasts::Information, textOf(_isCheckingJob ? "Check_NoStoneInJob" : "Check_NoStone"),
             textOf("Check_NoStoneHelp").arg(styles.getReferenceEdgeStyle().name)},
            std::chrono::seconds(8));
    else if (faulty.isEmpty() && isFinished)
        toasts()->success(
            textOf("Check_NoIssues"),
            withPieces(_isCheckingJob ? jobTitle() : checked->entity.displayName(), pages));
    else if (_isCheckingJob && !faulty.isEmpty())
        toasts()->showIssue(textOf("Check_JobIssues"), faulty.join(", "), {}, std::chrono::seconds(8));
}

// The timeout of the error counts in seconds and holds only if the message can be dismissed;
// otherwise it stays until it is closed.
void TemplatingPageModel::showIssue(const BuildError &error)
{
    toasts()->showIssue(
        textOf("Check_PageIssue"), textOf(error.error), {},
        error.messageIsDismissable ? std::chrono::seconds(error.messageTimeout) : Toasts::untilClosed);
}

static bool hasDrawing(Page &page)
{
    return page.drawing();
}

static void checkPage(Page &page)
{
    page.check({page.session()->job->drawing()});
}

static void checkJob(Page &page)
{
    logEvent("Template.Action", {{"CheckAll", "Drawings"}});
    page.check(page.session()->job->drawings());
}

std::vector<ActionCode> checkActions()
{
    // The first two run the same check and differ in when they can be used.
    return {
        {"check", checkPage, hasDrawing},
        {"checkPage", checkPage, &Page::hasPage},
        {"checkJob", checkJob, &Page::hasPage},
    };
}

} // namespace vardel
