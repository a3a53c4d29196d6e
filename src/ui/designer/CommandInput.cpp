#include "ui/designer/CommandInput.h"

#include "core/TextOf.h"
#include "session/CaptureCommand.h"
#include "session/SessionContext.h"

namespace vardel {

CommandInput::CommandInput(
    const CommandRow &command, const CommandInputRow &row, SessionContext &session, QObject *parent)
    : QObject(parent)
    , _command(command)
    , _row(row)
    , _session(session)
{
}

QString CommandInput::caption() const
{
    return textOf(QString("Input_") + _row.setting);
}

QStringList CommandInput::choices() const
{
    QStringList texts;
    for (int i = 0; i < _row.choices; ++i)
        texts << textOf(QString("Input_%1_%2").arg(_row.setting).arg(i));
    return texts;
}

// None once another command has taken over and the field is about to go.
std::shared_ptr<DesignCommand> CommandInput::command() const
{
    const auto running = _session.commands.current();
    return running && &running->row() == &_command ? running : nullptr;
}

int CommandInput::index() const
{
    const auto running = command();
    return running && _row.kind == CommandInputRow::Choice ? running->getSetting<int>(_row.setting) : -1;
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
        _session.commands.createNewElementCommand(_command.type);
    else if (index != running->getSetting<int>(_row.setting))
        running->setSetting(_row.setting, index);
}

} // namespace vardel
