#include "ui/designer/CommandInput.h"

#include "core/TextOf.h"
#include "session/CaptureCommand.h"
#include "session/SessionContext.h"

namespace vardel {

CommandInput::CommandInput(const CommandInputRow &row, SessionContext &session, QObject *parent)
    : QObject(parent)
    , _row(row)
    , _session(session)
{
}

QString CommandInput::caption() const
{
    return textOf(QString("Input_") + _row.name);
}

QStringList CommandInput::choices() const
{
    QStringList texts;
    for (int i = 0; i < _row.choices; ++i)
        texts << textOf(QString("Input_%1_%2").arg(_row.name).arg(i));
    return texts;
}

// None once another command has taken over and the field is about to go.
std::shared_ptr<DesignCommand> CommandInput::command() const
{
    const auto running = _session.commands.current();
    return running && running->type() == _row.command ? running : nullptr;
}

int CommandInput::index() const
{
    const auto running = command();
    return running && _row.kind == CommandInputRow::Choice ? running->getSetting<int>(_row.name) : -1;
}

bool CommandInput::isNext() const
{
    const auto running = command();
    const CaptureCommand *capture = running ? running->asCapture() : nullptr;
    return capture && capture->capturePoints().empty();
}

void CommandInput::choose(int index)
{
    const auto running = command();
    if (!running)
        return;
    if (_row.kind == CommandInputRow::NewElement)
        _session.commands.createNewElementCommand(_row.command);
    else if (index != running->getSetting<int>(_row.name))
        running->setSetting(_row.name, index);
}

} // namespace vardel
