// Layouts, their check and their labels
#include "core/Logger.h"
#include "core/TextOf.h"
#include "exchange/ExportJob.h"
#include "exchange/Exports.h"
#include "model/outline/EdgeStyleQueries.h"
#include "session/JobContext.h"
#include "session/LayoutContext.h"
#include "session/Worker.h"
#include "shapes/NestedPieces.h"
#include "ui/designer/ActionTable.h"
#include "ui/designer/PrintDialog.h"
#include "ui/designer/SlabPicker.h"
#include "ui/designer/SlabQuestion.h"
#include "ui/nesting/NestingPageModel.h"

#include <QPointer>
#include <QSet>

namespace vardel {

namespace {

using Page = NestingPageModel;

// On no layout that is to be cut, nor on the shown one. A nested saw page holds the pieces of all others.
QString pagesNotNested(const ExportJob &job, QUuid shownLayout)
{
    // Ids of the drawings that have at least one piece on a layout that counts.
    QSet<QUuid> nested;
    const auto add = [&nested](const std::vector<LayoutEntity::Shape> &shapes) {
        for (const LayoutEntity::Shape &shape : shapes)
            nested << shape->jobDrawingUuid;
    };
    for (const LayoutEntity &layout : job.layouts) {
        // Drafts are passed over, but the shown layout counts even if it is one.
        if (!layout.willManufacturer && layout.id != shownLayout)
            continue;
        for (const LayoutEntity::Slab &slab : layout.slabs)
            add(slab->shapes);
        // Pieces on no slab belong to the layout all the same, so their drawing is nested;
        // checkLayout reports them on a line of their own.
        add(layout.unassignedSlabShapes);
    }
    QStringList names;
    for (const DrawingEntity &page : job.pages) {
        const bool isNested = nested.contains(page.id);
        // Ends the search at once and drops the names gathered so far, whatever the order of the
        // pages.
        if (page.isCNCSawPage && isNested)
            return {};
        // A page is named if it has pieces of its own and its elements have edges; one without
        // them has nothing that could be missed.
        if (!isNested && hasOwnPieces(page) && hasEdges(page.elements, *job.styles))
            names << page.displayName();
    }
    return names.isEmpty() ? QString() : textOf("Nesting_NotNested").arg(names.join(", "));
}

QCoro::Task<> checkLayout(QPointer<Page> page)
{
    // Shared between the reader, which fills them, and this coroutine, which reads them after the
    // wait. Plain locals captured by value would leave the results in the reader's own copy.
    const auto onSlabs = std::make_shared<QString>(), notNested = std::make_shared<QString>();
    const JobReader reader = [=](PrintDialog::Job job, QUuid shownLayout) {
        const auto layout = std::ranges::find(job->layouts, shownLayout, &LayoutEntity::id);
        if (layout != job->layouts.end())
            *onSlabs = slabProblems(*job, *layout);
        *notNested = pagesNotNested(*job, shownLayout);
    };
    // From here on the page and its layout are used without a further test, so true has to mean
    // that both are there.
    if (!co_await readOpenJob(*page, reader, "Nesting_CheckTitle"))
        co_return;
    LayoutContext &layout = *page->layout();
    // Must come before issues() is read, so that the count belongs to the layout as it is now.
    layout.updateValidation();
    // A set, because several shapes may carry the same id: three shapes with two different ids
    // count as 2.
    QSet<QString> tops;
    for (const auto &shape : layout.issues().seamedShapesWithIssues())
        tops << shape->splitSeamedShapeUuid;
    QStringList problems{*onSlabs};
    if (!tops.isEmpty())
        problems
            << textOf(tops.size() == 1 ? "Nesting_SeparatedTop" : "Nesting_SeparatedTops").arg(tops.size());
    if (const auto count = layout.entity.unassignedSlabShapes.size())
        problems << textOf(count == 1 ? "Nesting_Unassigned" : "Nesting_UnassignedMany").arg(count);
    problems << *notNested; // last, since the list may be long
    // Both texts from the reader are empty if it found nothing. Without this line they would count
    // as problems, and the message for a good layout would not appear.
    problems.removeAll(QString());
    if (problems.isEmpty())
        page->toasts()->success(textOf("Nesting_CheckTitle"), textOf("Nesting_AllWell"));
    else
        page->toasts()->warning(textOf("Nesting_CheckTitle"), problems.join('\n'));
}

void check(Page &page)
{
    // The guarded pointer turns null if the page goes away, where a plain reference would dangle.
    start("check of a layout", [page = QPointer(&page)] { return checkLayout(page); });
}

void editShownLayout(Page &page)
{
    page.editLayout(LayoutListModel::idOf(*page.layout()));
}

void fit(Page &page)
{
    logEvent("Layout.Action", {{"BestFit", {}}});
    emit page.bestFitWanted();
}

struct Labels {
    PrintDialog::Job job;
    PrintLabels labels;
    QString changes; // since the pieces were nested
};

Labels readLabels(
    PrintDialog::Job job, QUuid shownLayout, const QList<QUuid> &picked, bool withUnassigned,
    PrintSlabLabelSize size)
{
    // The layout is looked up by id in the job that was read, and may be absent there; then there
    // is nothing to print and the function throws.
    const auto layout = std::ranges::find(job->layouts, shownLayout, &LayoutEntity::id);
    if (layout == job->layouts.end())
        throw std::runtime_error(textOf("Export_NoSlabs").toStdString());
    std::vector<LayoutEntity::Slab> slabs;
    // The order of the picked ids decides the order of the slabs. An id that the layout no longer
    // has is passed over silently.
    for (const QUuid id : picked)
        for (const LayoutEntity::Slab &slab : layout->slabs)
            if (slab->uuid == id)
                slabs.push_back(slab);
    return {job, slabLabels(*job, *layout, slabs, withUnassigned, size), slabProblems(*job, *layout)};
}

QCoro::Task<> printLabels(QPointer<Page> page, PrintSlabLabelSize size, QString caption)
{
    SlabPicker choice(*page->layout(), size);
    choice.title = textOf("SlabSelection_Title");
    choice.message = textOf("SlabSelection_Hint") + ' ' + caption;
    // Remnant labels start from a pick of their own. The other sizes offer the last choice again,
    // if one was kept.
    if (size == PrintSlabLabelSize::Size3x4Remnant)
        choice.pickOnly(-1);
    else if (page->lastLabels)
        choice.pick(page->lastLabels->slabs, page->lastLabels->withUnassigned);
    co_await page->showDialog("PickPicturesDialog", choice);
    // The page can be closed while the dialog is open, so it is tested before its members are
    // touched.
    if (!page)
        co_return;
    if (!choice.isConfirmed) {
        logPrinting(size, {});
        co_return;
    }
    const QList<QUuid> picked = choice.picked();
    const bool withUnassigned = choice.isUnassignedPicked();
    const bool areAll = choice.pickedCount() == choice.count();
    // With everything picked no choice is kept, and the next dialog opens with its own preset.
    // With 3 of 5 picked those ids are stored and picked again next time.
    page->lastLabels = areAll ? std::nullopt : std::optional(Page::LabelChoice{picked, withUnassigned});
    logPrinting(
        size,
        {{"slabs", QString::number(picked.size())},
         {"IncludeUnassignedShapes", QVariant(withUnassigned).toString()}});

    const auto read = std::make_shared<Labels>();
    const JobReader reader = [=](PrintDialog::Job job, QUuid shownLayout) {
        *read = readLabels(job, shownLayout, picked, withUnassigned, size);
    };
    if (!co_await readOpenJob(*page, reader))
        co_return;
    // If the slabs have problems the user must agree first; any answer but the primary one ends
    // the printing. The page is tested again, since this was another wait.
    if (!read->changes.isEmpty()) {
        const PromptText question = slabQuestion(read->changes);
        const PopupResult answer = co_await page->prompt(question);
        if (!page || answer != PopupResult::Primary)
            co_return;
    }
    co_await showPrintDialog(*page, read->job, read->labels, size);
}

ActionCode prints(const char *name, PrintSlabLabelSize size)
{
    // The cast holds because these actions are listed for the nesting page; another kind of page
    // must not be given them. The caption is looked up when the action runs, not when the list is
    // made. It goes by value into printLabels, whose own frame keeps it while dialogs are open.
    return {
        name,
        [name, size](DesignerPageModel &page) {
            const QString caption = textOf(QString("Action_") + name);
            start(name, [page = QPointer(static_cast<Page *>(&page)), size, caption]() -> QCoro::Task<> {
                co_await printLabels(page, size, caption);
            });
        },
        &Page::canPrintLabels};
}

} // namespace

std::vector<ActionCode> nestingActions()
{
    // The names tie this code to the rows of nestingMenus, so a name has to be changed in both
    // places. "check" and "checkNesting" run the same function under different conditions: the
    // first needs an open page, the second one whose slabs can be changed.
    return {
        {"check", check, &DesignerPageModel::isOpen},
        {"checkNesting", check, &Page::canChangeSlabs},
        {"addLayout", &Page::addLayout, &Page::canNest},
        {"layoutProperties", editShownLayout, &Page::canNest},
        {"layoutBestFit", fit},
        prints("printSlabCountertops", PrintSlabLabelSize::Size4x6),
        prints("printSlabBacksplashes", PrintSlabLabelSize::Size3x4),
        prints("printSmallEdges", PrintSlabLabelSize::SizeSmallEdge),
        prints("printRemnants", PrintSlabLabelSize::Size3x4Remnant),
    };
}

} // namespace vardel
