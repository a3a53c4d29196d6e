/*
 * Makes commands from a table of rows and holds the current one together with the one before it.
 * When new work begins, the old is ended while _current still names it; then replaceCurrent()
 * moves it to _previous, from which createCommand() initializes the next. Captured points and
 * partial undo steps of unfinished work are cleared on the way.
 */
#include "session/CommandFactory.h"

#include "session/CaptureCommand.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"
#include "session/settings/UserSettings.h"

namespace vardel {

CommandFactory::CommandFactory(SessionContext &session, std::span<const CommandRow> table)
    : _session(session)
    , _table(table)
{
}

CommandFactory::~CommandFactory() = default;

const CommandRow *CommandFactory::find(const QString &type) const
{
    const auto row
        = std::find_if(_table.begin(), _table.end(), [&](const CommandRow &row) { return type == row.type; });
    return row == _table.end() ? nullptr : &*row;
}

std::shared_ptr<DesignCommand> CommandFactory::make(const QString &type) const
{
    const CommandRow *row = find(type);
    return row ? row->make(_session, *row) : nullptr;
}

void CommandFactory::replaceCurrent(std::shared_ptr<DesignCommand> command)
{
    // Without a current command the former _previous stays.
    if (_current)
        _previous = std::move(_current);
    _current = std::move(command);
}

std::shared_ptr<DesignCommand> CommandFactory::createCommand(const QString &type, bool isNewWork)
{
    if (isNewWork)
        endWork();
    replaceCurrent(make(type));
    // An unknown type leaves no current command, and listeners are told so with null.
    if (!_current) {
        logDebug("InternalError", QStringLiteral("Unknown command: %1").arg(type));
        emit _session.events.commandStarted(nullptr);
        return nullptr;
    }
    current()->initializeWithPreviousCommand(_previous.get());
    emit _session.events.commandStarted(_current.get());
    // Asked for anew, as a listener may have replaced or cancelled the command.
    if (const auto command = current(); command && command->isAutoRun() && command->isReadyToExecute())
        command->executeCommand(true);
    return _current;
}

std::shared_ptr<DesignCommand> CommandFactory::createQuickAction(const QuickAction &action)
{
    // Made before the old work ends, so that an unknown action leaves it running.
    auto command = make(action.commandId);
    if (!command)
        return nullptr;
    endWork();
    replaceCurrent(std::move(command));
    current()->initializeWithAction(action);
    emit _session.events.commandStarted(_current.get());
    return _current;
}

std::shared_ptr<DesignCommand> CommandFactory::createCommandClone(DesignCommand &command) const
{
    auto clone = command.row().make(_session, command.row());
    // The row is the same, so the clone is a capture command whenever the source is one.
    if (const CaptureCommand *source = command.asCapture())
        clone->asCapture()->copyStateFrom(*source);
    return clone;
}

void CommandFactory::createCommandAndActivate(std::shared_ptr<DesignCommand> command)
{
    replaceCurrent(std::move(command));
    emit _session.events.commandStarted(_current.get());
}

void CommandFactory::cancelCommand()
{
    if (!_current)
        return;
    current()->abandon();
    // Needs _current, so it comes before the resets; the signals come after them, when no command
    // is left.
    removeCapturedPoints();
    _current.reset();
    _previous.reset();
    removePartials();
    emit _session.events.commandCancelled();
    emit _session.events.commandStarted(nullptr);
}

void CommandFactory::endWork()
{
    // _current is kept here, so that replaceCurrent() can make it the previous command.
    if (_current)
        current()->abandon();
    removeCapturedPoints();
    removePartials();
}

// A page keeps the marks of finished elements only. It is stored without the others at once, or they would be
// back on the next visit.
void CommandFactory::removeCapturedPoints()
{
    CaptureCommand *capture = _current ? _current->asCapture() : nullptr;
    // Without points there is nothing to take off, and the page is not saved.
    if (capture && capture->drawing() && !capture->capturePoints().empty()) {
        capture->drawing()->removeCapturedPoints(capture->capturePoints());
        capture->drawingContext()->save();
    }
}

void CommandFactory::removePartials()
{
    DrawingContext *page = _session.job ? _session.job->drawing().get() : nullptr;
    // Listeners hear of it just when steps were removed.
    if (page && page->undoRedo.removePartials())
        emit _session.events.drawingUndoRedoHistoryChanged(page);
}

} // namespace vardel
