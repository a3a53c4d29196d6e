/*
 * Copies the state of the session's running command into fields that QML reads, and builds a
 * CommandInput for each input of its row. update() takes the copy, showInputsOf() exchanges the
 * inputs when the row is another one, and refreshInputs() makes them read their values anew.
 * Without a command update() changes just _isRunning and leaves the rest as it was.
 */
#include "ui/designer/CommandBarModel.h"

#include "core/TextOf.h"
#include "session/DesignCommand.h"
#include "session/SessionContext.h"
#include "session/settings/AppSettings.h"

namespace vardel {

void CommandBarModel::setSession(const std::shared_ptr<SessionContext> &session)
{
    // The inputs hold a reference to the old session, so they leave the bar before it is let go.
    showInputsOf(nullptr);
    if (_session) {
        disconnect(&_session->events, nullptr, this, nullptr);
        disconnect(&_session->settings.general, nullptr, this, nullptr);
    }
    _session = session;
    if (session) {
        connect(
            &session->events, &SessionEvents::commandParameterChanged, this, &CommandBarModel::refreshInputs);
        // Lengths are shown in the chosen unit, so their texts change with it although no value
        // does.
        connect(&session->settings.general, &SettingsGroup::changed, this, [this](const QString &key) {
            if (AppSettings::isUnitKey(key))
                refreshInputs();
        });
    }
    update();
}

// Texts and inputs stay while the bar fades out.
static QString longestHintOf(const CommandRow &row)
{
    QStringList keys;
    for (const char *which : {"", "1", "2", "3", "4", "5", "_NoSnap"})
        keys << QString("%1_Hint%2").arg(row.type, which);
    if (row.group == CommandGroup::Offset) // whose commands share a second step
        keys << "OffsetCommand_Hint2";
    if (row.group == CommandGroup::Fillet)
        keys << "FilletCommand_Hint2";
    QString longest;
    for (const QString &key : keys) {
        const QString hint = textOf(key);
        // textOf() giving back the key itself counts as no text, so a key without a text cannot
        // win by its length.
        if (hint != key && hint.size() > longest.size())
            longest = hint;
    }
    return longest;
}

void CommandBarModel::update()
{
    const auto command = _session ? _session->commands.current() : nullptr;
    _isRunning = command != nullptr;
    if (command) {
        _name = command->name();
        _icon = command->icon();
        _hint = command->hintText();
        // Compared before showInputsOf() sets _row, else the longest hint of the last command
        // would stay.
        if (_row != &command->row())
            _longestHint = longestHintOf(command->row());
        const int steps = command->maxSteps();
        _steps = steps > 1 ? textOf("Command_Steps").arg(command->currentStep()).arg(steps) : QString();
        _end = command->row().end;
        _canBeDone = command->enableDoneButton();
        showInputsOf(&command->row());
    }
    emit changed();
    if (command)
        refreshInputs();
}

void CommandBarModel::refreshInputs()
{
    for (QObject *input : _inputs)
        emit static_cast<CommandInput *>(input)->changed();
}

void CommandBarModel::showInputsOf(const CommandRow *row)
{
    // A new command of the same row keeps the inputs, which find it through their command().
    if (row == _row)
        return;
    _row = row;
    const auto old = std::exchange(_inputs, {});
    if (row)
        for (const CommandInputRow &input : row->inputs)
            _inputs << new CommandInput(*row, input, *_session, this);
    // The list already holds the new inputs, while the old ones still exist as QML lets go of
    // them.
    emit inputsChanged();
    for (QObject *input : old)
        input->deleteLater(); // the change may come from one of them
}

void CommandBarModel::done()
{
    if (const auto command = _session->commands.current())
        command->done();
}

QString CommandBarModel::end() const
{
    return _end == CommandEnd::None ? QString()
                                    : textOf(_end == CommandEnd::Done ? "Command_Done" : "Button_Cancel");
}

void CommandBarModel::cancel()
{
    const auto command = _session ? _session->commands.current() : nullptr;
    if (command && command->row().end != CommandEnd::None)
        command->cancel();
}

} // namespace vardel
