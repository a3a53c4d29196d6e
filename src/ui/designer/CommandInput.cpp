/*
 * Shows one setting of the running command as a field and writes the user's changes back to it.
 * What reads or writes the setting first asks command(), which gives nothing once a command of
 * another row runs, so a field that lingers has no value and writes nothing. value() turns the
 * stored number into what QML shows, change() turns it back, and text() and index() build on
 * value(). The changed signal makes QML read again; for a drop-in it also calls readDropIn(),
 * which fetches the name from the store on a worker.
 */
#include "ui/designer/CommandInput.h"

#include "commands/capture/CaptureLineCommand.h"
#include "core/Geometry.h"
#include "core/NameOrder.h"
#include "core/TextOf.h"
#include "core/Units.h"
#include "model/elements/ElementFontSizeStyle.h"
#include "model/entities/DropinEntity.h"
#include "session/CaptureCommand.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "storage/Dropins.h"
#include "ui/kit/Favorites.h"

#include <QPointer>

namespace vardel {

using Row = CommandInputRow;
// Counts the styles from 0 up to Huge, the ones that choices() offers.
static constexpr int kFontStyles = int(ElementFontSizeStyle::Huge) + 1;

CommandInput::CommandInput(
    const CommandRow &command, const Row &row, SessionContext &session, QObject *parent)
    : QObject(parent)
    , _command(command)
    , _row(row)
    , _session(session)
{
    // The setting holds just an id, so each change checks whether the name must be read again.
    if (row.kind == Row::DropIn)
        connect(this, &CommandInput::changed, this, &CommandInput::readDropIn);
}

QString CommandInput::kind() const
{
    // One name for each kind, in the order of the enum; both length kinds share a field, as do the
    // two buttons.
    static constexpr const char *names[] = {"choice", "button", "toggle",   "length", "length", "number",
                                            "angle",  "text",   "fontSize", "dropIn", "button"};
    // This checks the number of names up to Execute, not their order.
    static_assert(std::size(names) == int(Row::Execute) + 1);
    return isSequence() ? "sequence" : names[_row.kind];
}

bool CommandInput::isSequence() const
{
    return _row.kind == Row::Text && !qstrcmp(_row.setting, "prefix");
}

// A setting that means something else in one command has a text for that.
QString CommandInput::caption() const
{
    // textOf() hands back a key that has no text, which here means that the general caption is
    // used.
    const QString own = QString("Input_%1_%2").arg(_command.type, _row.setting);
    const QString text = textOf(own);
    return text == own ? textOf(QString("Input_") + _row.setting) : text;
}

QStringList CommandInput::choices() const
{
    QStringList texts;
    const int count = _row.kind == Row::Choice ? _row.most : _row.kind == Row::FontSize ? kFontStyles : 0;
    for (int i = 0; i < count; ++i)
        texts << textOf(QString("Input_%1_%2").arg(_row.setting).arg(i));
    return texts;
}

std::shared_ptr<DesignCommand> CommandInput::command() const
{
    const auto running = _session.commands.current();
    // The rows are compared by address, so a command of this row counts even if it started after
    // the input was made.
    return running && &running->row() == &_command ? running : nullptr;
}

bool CommandInput::isVisible() const
{
    const auto running = command();
    // modes holds one bit for each mode: 5, binary 101, shows the input in modes 0 and 2. Without
    // a mode setting or a running command it stays visible.
    return !_row.mode || !running || (_row.modes >> running->getSetting<int>(_row.mode) & 1);
}

bool CommandInput::isNext() const
{
    const auto running = command();
    const CaptureCommand *capture = running ? running->asCapture() : nullptr;
    const bool isLine = capture && capture->type() == CaptureLineCommand::kRow.type;
    if (isLine && static_cast<const CaptureLineCommand *>(capture)->joinsPrevious())
        return false; // it goes on already
    // Just the first point is waited for: once one is captured, the input is no longer next.
    return capture && capture->capturePoints().empty();
}

int CommandInput::index() const
{
    // With no command the empty value reads as 0.
    const float stored = value().toFloat();
    return _row.kind == Row::FontSize ? int(findMatchedFontStyle(stored).second) : int(stored);
}

QVariant CommandInput::value() const
{
    const auto running = command();
    if (!running)
        return {};
    if (_row.kind == Row::Text)
        return running->getSetting<QString>(_row.setting);
    const float stored = running->getSetting<float>(_row.setting);
    if (_row.kind != Row::Angle)
        return stored;
    const double degrees = geometry::normalizeAngleDegrees(geometry::radiansToDegrees(stored));
    // Rounding to hundredths can reach the full circle: 359.996 becomes 360, and fmod() makes that
    // 0.
    return std::fmod(std::round(degrees * 100) / 100, 360);
}

// Without the digits that a stored number cannot tell: 20.3, not 20.299999
static QString plain(const QVariant &value)
{
    return QString::number(value.toFloat(), 'g', 6);
}

QString CommandInput::text() const
{
    const QVariant value = this->value();
    if (const auto running = isSequence() ? command() : nullptr) {
        const auto number
            = [&running](const char *key) { return QString::number(running->getSetting<int>(key)); };
        // arg() with three strings fills them in one pass, so a prefix that contains "%2" stays as
        // typed.
        return textOf("Sequence_Next").arg(value.toString(), number("current"), number("total")).trimmed();
    }
    switch (_row.kind) {
    case Row::Choice:
        // value() gives an empty text for an index outside the choices.
        return choices().value(index());
    case Row::FontSize:
        return index() == int(ElementFontSizeStyle::Custom) ? plain(value) : choices().value(index());
    case Row::Length:
    case Row::PlainLength:
        return _session.units().formatWithUnit(value.toFloat());
    case Row::Angle:
        return value.toString() + "°";
    case Row::DropIn:
        return _dropInName;
    case Row::Number:
        return plain(value);
    default:
        return value.toString();
    }
}

void CommandInput::readDropIn()
{
    const auto running = command();
    if (!running)
        return;
    const QUuid id = running->getSetting<QUuid>(_row.setting);
    const bool isNew = id != _dropIn;
    // The same drop-in for the same command needs no second read. This also ends the nested call
    // that emitting changed below sets off, so _named and _dropIn must be set before it.
    if (!isNew && _named.lock() == running)
        return;
    _named = running; // the next one may find it renamed
    _dropIn = id;
    if (isNew && !_dropInName.isEmpty()) {
        _dropInName.clear();
        emit changed(); // QML has read the old one by now
    }
    if (id.isNull())
        return;
    start("name a drop-in", [self = QPointer(this), store = _session.store, id]() -> QCoro::Task<> {
        const Response<DropinEntity> dropIn = co_await onWorker(&dropins::get, store, id);
        // While the worker read, the input may have gone or another drop-in been chosen; an
        // unchanged name needs no signal.
        if (!self || self->_dropIn != id || !dropIn || self->_dropInName == dropIn->name)
            co_return;
        self->_dropInName = dropIn->name;
        emit self->changed();
    });
}

void CommandInput::choose(int index)
{
    const auto running = command();
    if (!running)
        return;
    if (_row.kind == Row::FontSize) // a size near that of the style shows as the style, too
        change(getFontSizeValue(ElementFontSizeStyle(index)));
    else if (index != this->index())
        running->setSetting(_row.setting, index);
}

void CommandInput::change(const QVariant &value)
{
    const auto running = command();
    // Compared in the units of value(), for an angle in degrees, so handing back what is shown
    // leaves the stored radians alone.
    if (!running || value == this->value())
        return;
    switch (_row.kind) {
    case Row::Toggle:
        return running->setSetting(_row.setting, value.toBool());
    case Row::Text:
        return running->setSetting(_row.setting, value.toString());
    case Row::Angle:
        return running->setSetting(_row.setting, float(geometry::degreesToRadians(value.toDouble())));
    default:
        running->setSetting(_row.setting, value.toFloat());
    }
}

void CommandInput::trigger()
{
    const auto running = command();
    if (!running)
        return;
    if (_row.kind == Row::NewElement)
        _session.commands.createCommand(_command.type, true);
    else if (_row.kind == Row::Execute)
        running->executeCommand(true);
    else if (_row.kind == Row::DropIn)
        start(
            "choose a drop-in",
            [self = QPointer(this), running, session = _session.shared_from_this(),
             key = _row.setting]() -> QCoro::Task<> {
                // The user may take long to choose; the captured running and session keep both
                // alive until then.
                const QUuid chosen = co_await session->designer().selectDropIn();
                if (self) { // there the user could rename it
                    self->_named.reset();
                    self->readDropIn();
                }
                // Another command may run by now, and the choice was meant for the one that asked.
                if (session->commands.current() != running)
                    co_return;
                // No choice keeps the drop-in that the command already has.
                const QUuid used = chosen.isNull() ? running->getSetting<QUuid>(key) : chosen;
                if (!used.isNull())
                    running->setSetting(key, used); // anew, since there it could be deleted, too
            });
}

QVariantList CommandInput::favorites() const
{
    const auto running = hasFavorites() ? command() : nullptr;
    QVariantList rows;
    if (!running)
        return rows;
    // Both lists keep the stored order, since unstar() takes the position of a row as its index.
    if (_row.kind == Row::Text) {
        for (const QString &text : running->getFavorites<QString>(_row.setting))
            rows << QVariantMap{{"text", text}, {"value", text}};
    } else {
        for (const float length : running->getFloatFavorites(_row.setting))
            rows << favoriteRow(length, _session.units());
    }
    return rows;
}

void CommandInput::star(const QVariant &value)
{
    const auto running = command();
    if (!running)
        return;
    if (_row.kind == Row::Text) {
        // The texts are stored in sorted order, so favorites() need not sort them.
        QStringList texts = running->getFavorites<QString>(_row.setting) << value.toString();
        std::ranges::sort(texts, [](const QString &a, const QString &b) { return compareNames(a, b) < 0; });
        running->setFavorites<QString>(_row.setting, texts);
    } else {
        const QList<float> lengths = running->getFloatFavorites(_row.setting);
        running->setFloatFavorites(_row.setting, withFavorite(lengths, value.toFloat()));
    }
    emit changed();
}

void CommandInput::unstar(int index)
{
    const auto running = command();
    if (!running)
        return;
    // Works on a copy, of texts or of lengths; index must lie within the list.
    const auto without = [index](auto values) {
        values.removeAt(index);
        return values;
    };
    if (_row.kind == Row::Text)
        running->setFavorites(_row.setting, without(running->getFavorites<QString>(_row.setting)));
    else
        running->setFloatFavorites(_row.setting, without(running->getFloatFavorites(_row.setting)));
    emit changed();
}

} // namespace vardel
