// What every designer can do.
#include "core/Logger.h"
#include "session/CaptureCommand.h"
#include "session/CommandUndoRedo.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"
#include "ui/designer/ActionTable.h"
#include "ui/designer/MovedLaser.h"

namespace vardel {

using Page = DesignerPageModel;

// For a stepable command the history is asked about steps; other commands are asked themselves.
static bool isStepable(const std::shared_ptr<DesignCommand> &command)
{
    return command && command->asCapture() && command->asCapture()->isStepable();
}

// A running command takes back its own steps first.
static bool canUndoLastStep(const Page &page)
{
    const auto command = page.running();
    return command && !isStepable(command) && command->canUndoLastStep();
}

static bool isOpenForChanges(const Page &page) // as the job's status allows, which may be a new one
{
    const JobContext *job = page.session() ? page.session()->job.get() : nullptr;
    return job && (page.tab == Page::Nesting ? job->canNest() : job->canTemplate());
}

static bool canUndo(const Page &page)
{
    if (!isOpenForChanges(page))
        return false;
    const CommandUndoRedo *history = page.undoRedo();
    const auto command = page.running();
    // The command's own step comes first. The history's turn comes when no command runs or the
    // running one allows it.
    return history && (canUndoLastStep(page) || (history->canUndo() && (!command || command->canUndo())));
}

static bool canRedo(const Page &page)
{
    return isOpenForChanges(page) && page.undoRedo() && page.undoRedo()->canRedo();
}

static const char *undoText(const Page &page)
{
    const CommandUndoRedo *history = page.undoRedo();
    // The text has to match what undo() will do: a step of the history for a stepable command, the
    // command's own step for others.
    const bool isStep
        = isStepable(page.running()) ? history && history->canUndoStep() : canUndoLastStep(page);
    return isStep ? "Action_undoStep" : "Action_undo";
}

static const char *redoText(const Page &page)
{
    const CommandUndoRedo *history = page.undoRedo();
    return isStepable(page.running()) && history && history->canRedoStep() ? "Action_redoStep"
                                                                           : "Action_redo";
}

// After the history has changed the page, a running command begins anew; a stepable one goes on,
// since its steps are in that history.
static void restartCommand(const Page &page)
{
    if (const auto command = page.running(); command && !isStepable(command))
        command->restartCommand();
}

// To be called only while canUndo() holds: then there is a step or a history to use.
static void undo(Page &page)
{
    if (canUndoLastStep(page))
        return page.running()->undoLastStep();
    page.undoRedo()->undo();
    restartCommand(page);
}

static void redo(Page &page)
{
    page.undoRedo()->redo();
    restartCommand(page);
}

// Ending the command can be refused, and then the job stays open.
static void closeJob(Page &page)
{
    if (canEndCommand(page))
        page.goHome();
}

static void viewBestFit(Page &page)
{
    logEvent("Template.Action", {{"BestFit", {}}});
    emit page.bestFitWanted();
}

std::vector<ActionCode> designerActions()
{
    // The third place is isEnabled and the fourth isVisible, so the empty braces there mean always
    // visible. The functions take the base page and thus fit each designer.
    return {
        {"home", closeJob},
        {"closeJob", closeJob},
        {"undo", undo, canUndo, {}, undoText},
        {"redo", redo, canRedo, {}, redoText},
        {"bestFit", &Page::bestFitWanted},
        {"viewBestFit", viewBestFit},
    };
}

} // namespace vardel
