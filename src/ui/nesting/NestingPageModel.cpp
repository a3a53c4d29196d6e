/*
 * Runs the page on which pieces are laid onto slabs. It follows the session's events, keeps a
 * scene built from the active layout, and adds, edits and removes layouts. onSession connects the
 * events, opens the layout that is active already and then starts a command; later openLayout
 * rebuilds the scene when another layout becomes active, and followLayout when the shown one
 * changes. The layout is asked of the session whenever it is needed and may be null. Dialogs are
 * awaited in coroutines that hold the page by a guarded pointer, since it can go away meanwhile.
 */
#include "ui/nesting/NestingPageModel.h"

#include "core/Logger.h"
#include "core/TextOf.h"
#include "session/JobContext.h"
#include "session/LayoutContext.h"
#include "session/Services.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "session/settings/AppSettings.h"
#include "shapes/ShapeBuilder.h"
#include "ui/nesting/LayoutProperties.h"
#include "ui/nesting/NestingMenus.h"
#include "ui/nesting/SlabChoice.h"

#include <QPointer>

namespace vardel {

using namespace std::chrono_literals;

NestingPageModel::NestingPageModel(QObject *parent)
    : DesignerPageModel(Nesting, nestingMenus(), parent)
{
    // Some actions switch settings of this group, so their state must follow a change made
    // elsewhere.
    connect(
        &services().settings.designerLayout, &SettingsGroup::changed, this, &NestingPageModel::updateActions);
}

void NestingPageModel::onSession(bool)
{
    const SessionEvents &events = session()->events;
    connect(&events, &SessionEvents::layoutActivated, this, &NestingPageModel::openLayout);
    connect(&events, &SessionEvents::layoutChanged, this, &NestingPageModel::followLayout);
    connect(&events, &SessionEvents::layoutError, this, [this](LayoutContext *, const BuildError &problem) {
        toasts()->showIssue(textOf("Nesting_Issue"), textOf(problem.error), {}, 8s);
    });
    // The signals in such a list must all have the same type. layoutChanged also carries the kind
    // of change, and is therefore connected separately below.
    for (auto signal : {&SessionEvents::layoutValidation, &SessionEvents::layoutUndoRedoHistoryChanged})
        connect(&events, signal, this, &NestingPageModel::updateActions);
    for (auto signal : {&SessionEvents::layoutActivated, &SessionEvents::layoutThumbnail})
        connect(&events, signal, this, &NestingPageModel::layoutChanged);
    connect(&events, &SessionEvents::layoutChanged, this, [this] {
        updateActions();
        emit layoutChanged();
    });
    connect(&events, &SessionEvents::jobChanged, this, [this] {
        if (!canNest()) // its new status forbids it
            session()->commands.cancelCommand();
    });
    _layouts.setSession(session());
    _figures.setSession(session());
    // Called by hand, because a layout that was active before the connections were made sends no
    // layoutActivated to this page.
    openLayout();
    emit layoutChanged();
    logEvent("App.Navigate", {{"Nesting Designer", {}}});
    startFirstCommand();
}

// What was done to it before may count on other places of the pieces that lie on no slab. On an empty one
// there are none, and all that was there can still come back.
void NestingPageModel::openLayout()
{
    // Dropped even if no layout follows, so that hit finds nothing of the former one.
    _scene.reset();
    if (layout()) {
        _scene.emplace(layout()->entity);
        _scene->arrangeUnassigned();
        if (!layout()->entity.isEmpty())
            layout()->undoRedo.resetAll();
    }
    updateActions();
    emit layoutOpened();
}

void NestingPageModel::followLayout(LayoutContext *changed, LayoutChange change)
{
    // The event may concern a layout that is not shown; the scene must not be replaced by that
    // one's.
    if (changed != layout())
        return;
    if (change == LayoutChange::SlabDelete) // it was said of another slab
        toasts()->closeAll(textOf("RemoveSlabCommand") + textOf("SlabRemoveCommand_Error_NotEmpty"));
    const bool isMove = change == LayoutChange::ShapeMove || change == LayoutChange::Properties;
    // Moves and changed properties keep the present scene; other changes build it anew. Unlike
    // openLayout this does not arrange the unassigned pieces, so they stay where they are while
    // the user works.
    if (!isMove)
        _scene.emplace(changed->entity);
    emit sceneChanged();
}

// An empty layout asks what is to lie on it.
void NestingPageModel::startFirstCommand()
{
    // All four conditions are needed. If one fails, as for a locked job or a layout that already
    // holds something, the page goes to rest instead.
    if (canNest() && layout() && layout()->entity.isEmpty() && !session()->job->hasTemplateIssue())
        session()->commands.createCommand("NestingCommand", true);
    else
        rest();
}

void NestingPageModel::rest()
{
    if (canNest()) // without a command nothing could be moved
        session()->job->layouts().editPieces();
}

LayoutContext *NestingPageModel::layout() const
{
    // The job's layouts own it. Code that waits for a dialog should hold the shared pointer from
    // find instead, as editLayout does, because the layout may be removed meanwhile.
    return session() ? session()->job->layouts().active().get() : nullptr;
}

CommandUndoRedo *NestingPageModel::undoRedo() const
{
    return layout() ? &layout()->undoRedo : nullptr;
}

QString NestingPageModel::layoutName() const
{
    return layout() ? layout()->entity.name : QString();
}

QString NestingPageModel::layoutNote() const
{
    return layout() ? textOf(layout()->entity.willManufacturer ? "Layout_ToManufacture" : "Layout_Draft")
                    : QString();
}

QImage NestingPageModel::thumbnail() const
{
    return layout() ? layout()->thumbnail : QImage();
}

QString NestingPageModel::notice() const
{
    if (!layout() || !layout()->entity.isEmpty())
        return {};
    return textOf(canNest() ? "Nesting_EmptyHelp" : "Nesting_Empty");
}

std::shared_ptr<LayoutContext> NestingPageModel::find(const QString &id) const
{
    // Needs a session. The answer is empty if no layout has this id, and callers test for that.
    for (const auto &layout : session()->job->layouts().list())
        if (LayoutListModel::idOf(*layout) == id)
            return layout;
    return {};
}

void NestingPageModel::showLayout(const QString &id)
{
    if (const auto layout = find(id))
        session()->job->layouts().layoutActivate(layout);
}

void NestingPageModel::addLayout()
{
    if (!canNest())
        return;
    JobLayouts &layouts = session()->job->layouts();
    const auto isTaken = [&layouts](const QString &name) {
        return std::ranges::any_of(layouts.list(), [&name](const auto &layout) {
            return layout->entity.name.compare(name, Qt::CaseInsensitive) == 0;
        });
    };
    LayoutEntity added;
    // Takes the lowest free number, ignoring case. With "layout 1" and "Layout 3" present, i = 1
    // is taken and i = 2 is free, so the new name is "Layout 2". The empty name at the start makes
    // the loop run at least once.
    for (int i = 1; added.name.isEmpty() || isTaken(added.name); ++i)
        added.name = QString("Layout %1").arg(i);
    // The new layout is made active before the command starts, so that the command meets it and
    // not the one shown before.
    layouts.layoutActivate(layouts.addLayout(std::move(added)));
    session()->commands.createCommand("NestingCommand", true);
}

void NestingPageModel::editLayout(const QString &id)
{
    if (!canNest())
        return;
    // The layout is looked up now and held by the shared pointer, so it outlives the dialog even
    // if it leaves the list.
    start("edit layout", [self = QPointer(this), layout = find(id)]() -> QCoro::Task<> {
        if (!layout)
            co_return;
        LayoutProperties properties(*layout);
        co_await self->showDialog("LayoutPropertiesDialog", properties);
        if (!self)
            co_return;
        // Removal asks its own question first, and any name typed in the dialog is dropped.
        if (properties.answer == LayoutProperties::Remove)
            co_return co_await self->removeLayout(layout);
        if (properties.answer != LayoutProperties::Saved)
            co_return;
        // Reached for Saved alone; a cancelled dialog leaves the layout as it was.
        layout->entity.name = properties.name;
        layout->entity.willManufacturer = properties.isToManufacture;
        layout->save();
    });
}

QCoro::Task<> NestingPageModel::removeLayout(std::shared_ptr<LayoutContext> layout)
{
    const QPointer self(this);
    PromptText question(
        textOf("DeleteLayout_Title"), textOf("DeleteLayout_Content").arg(layout->entity.name),
        textOf("Button_Delete"));
    question.canBeCancelled = question.isDangerous = true;
    const PopupResult answer = co_await prompt(question);
    if (!self || answer != PopupResult::Primary)
        co_return;
    // Counted before the deletion, as the list is a different one afterwards.
    const bool isLast = session()->job->layouts().list().size() == 1;
    const bool isDeleted = co_await session()->job->layouts().deleteLayout(layout);
    if (!self || !isDeleted)
        co_return;
    // The name and id can still be read, since the parameter keeps the deleted layout alive.
    logEvent(
        "Template.Drawing", {{"Delete", {}}},
        {{"LayoutName", layout->entity.name},
         {"LayoutId", layout->entity.id.toString(QUuid::WithoutBraces)}});
    if (isLast)
        startFirstCommand(); // on the new one
}

void NestingPageModel::explain(const QString &action)
{
    // Speaks up just where the job's lock is the reason; an action may be off for others, such as
    // an empty layout.
    if (session() && !canNest() && !action.isEmpty())
        explainLock(action);
}

bool NestingPageModel::canNest() const
{
    return session() && session()->job->canNest();
}

bool NestingPageModel::hasSlabs() const
{
    return layout() && layout()->entity.hasSlabs();
}

bool NestingPageModel::canEdit() const
{
    return canNest() && layout() && !layout()->entity.isEmpty();
}

bool NestingPageModel::canManufacture() const
{
    return hasSlabs() && layout()->entity.willManufacturer && may(FeatureType::Nesting)
        && may(FeatureType::SharePdf);
}

bool NestingPageModel::canPrintLabels() const
{
    return layout() && !layout()->hasIssues();
}

void NestingPageModel::menuOpened(const QString &place)
{
    DesignerPageModel::menuOpened(place);
    // canPrintLabels has to come first: it is false without a layout, and so guards the use of
    // session() and layout() after it. The warning is for a draft among several layouts; a job
    // with one layout gets none.
    if (place == "menuPrint" && canPrintLabels() && session()->job->layouts().list().size() > 1
        && !layout()->entity.willManufacturer)
        toasts()->show(
            {Toasts::Warning, textOf("NestingPrintNeedWillManufacturer_Title"),
             textOf("NestingPrintNeedWillManufacturer_Message")},
            5s);
}

QCoro::Task<LayoutChoice> NestingPageModel::layoutAssistant()
{
    const QPointer self(this);
    SlabChoice choice(*this, running());
    co_await showDialog("NestingAssistantDialog", choice);
    // The page is tested before the choice is used, because the choice was built on it. An empty
    // product means that nothing was chosen, and the default answer says so.
    const QString product = self ? choice.take() : QString();
    if (product.isEmpty())
        co_return LayoutChoice();
    const DrawingList pages = choice.pages()->picked();
    co_return LayoutChoice(pages, product);
}

QCoro::Task<QString> NestingPageModel::selectSlab()
{
    const QPointer self(this);
    // Noted before the wait, so that the count goes to the command that asked and not to one
    // started later.
    const auto command = running();
    SlabChoice choice(*this, command);
    co_await showDialog("AddSlabsDialog", choice);
    const QString product = self ? choice.take() : QString();
    // Without a product the command keeps the count it had.
    if (!product.isEmpty())
        command->setSetting("count", choice.count());
    co_return product;
}

std::vector<HitResult> NestingPageModel::hit(const HitRequest &request)
{
    // Answers one slab at most and looks for no pieces. Without a scene, or beside the slabs, the
    // list is empty.
    const auto slab = _scene ? _scene->slabAt(request.pagePoint) : nullptr;
    if (!slab)
        return {};
    return {{slab, 0, ElementPointType::Center, {}, {}, 0}};
}

} // namespace vardel
