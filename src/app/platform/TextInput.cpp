/*
 * Speaks text-input-v3 with the desktop over Qt's own Wayland connection. Once the desktop offers
 * the protocol, begin() makes the input object and starts to follow Qt's focus, cursor and taps.
 * followFocus() brings together the focused field and the desktop's enter and leave, and turns the
 * input on or off; tell() then reports the field's state when it has changed. In the other
 * direction, what is typed gathers in _next until "done", when enterTyped() hands it to the field
 * in one step.
 */
#include "app/platform/TextInput.h"

#include "ui/kit/Composition.h"

#include <QGuiApplication>
#include <QInputMethod>
#include <QPointerEvent>
#include <QQuickItem>
#include <QStyleHints>
#include <QWindow>
#include <qpa/qplatformnativeinterface.h>
#include <qpa/qplatformwindow.h>

#include <text-input-v3.h>

namespace vardel {

struct TextInput::Listeners {
    static TextInput &self(void *data) { return *static_cast<TextInput *>(data); }

    static void offered(void *data, wl_registry *registry, uint32_t name, const char *interface, uint32_t)
    {
        // The view compares the letters of the name; comparing two plain pointers would not.
        if (interface == QByteArrayView(zwp_text_input_manager_v3_interface.name))
            self(data).begin(wl_registry_bind(registry, name, &zwp_text_input_manager_v3_interface, 1));
    }
    static void withdrawn(void *, wl_registry *, uint32_t) { }

    static void enter(void *data, zwp_text_input_v3 *, wl_surface *)
    {
        self(data)._hasWindow = true;
        self(data).followFocus();
    }
    static void leave(void *data, zwp_text_input_v3 *, wl_surface *)
    {
        self(data)._hasWindow = false;
        self(data).followFocus();
    }
    static void compose(void *data, zwp_text_input_v3 *, const char *text, int32_t cursor, int32_t)
    {
        TypedText &next = self(data)._next;
        next.composed = QString::fromUtf8(text);
        // The desktop counts the cursor in bytes of UTF-8, QString in UTF-16 units. In "éa" a
        // cursor at 2 comes after two bytes, which are one unit, so it becomes 1. The minimum
        // keeps it within the text, also when the text is null and has the length 0.
        next.cursor = cursor < 0
            ? -1
            : int(QString::fromUtf8(text, std::min<qsizetype>(cursor, qstrlen(text))).size());
    }
    static void type(void *data, zwp_text_input_v3 *, const char *text)
    {
        self(data)._next.text = QString::fromUtf8(text);
    }
    static void erase(void *data, zwp_text_input_v3 *, uint32_t before, uint32_t after)
    {
        self(data)._next.bytesBefore = int(before);
        self(data)._next.bytesAfter = int(after);
    }
    static void done(void *data, zwp_text_input_v3 *, uint32_t) { self(data).enterTyped(); }
};

static void *nativeResource(const char *name)
{
    return QGuiApplication::platformNativeInterface()->nativeResourceForIntegration(name);
}

static void noteProtocol(void *protocols, wl_registry *, uint32_t, const char *interface, uint32_t)
{
    *static_cast<QByteArrayList *>(protocols) << interface;
}

bool TextInput::isOffered()
{
    // A connection of its own, since Qt may not have one yet. It is closed again below.
    wl_display *display = wl_display_connect(nullptr);
    if (!display)
        return false;
    // Here the listener's data is the list of names and not a TextInput. withdrawn() can serve
    // both listeners because it does not touch its data.
    static constexpr wl_registry_listener kNotes{&noteProtocol, &Listeners::withdrawn};
    QByteArrayList protocols;
    wl_registry *registry = wl_display_get_registry(display);
    wl_registry_add_listener(registry, &kNotes, &protocols);
    // The names come as events: the list is complete only after this round trip.
    wl_display_roundtrip(display);
    wl_registry_destroy(registry);
    wl_display_disconnect(display);
    return protocols.contains("zwp_text_input_manager_v3") && !protocols.contains("zwp_text_input_manager_v2")
        && !protocols.contains("zwp_text_input_manager_v1");
}

// Qt serves in this thread what is asked for on its own connection.
TextInput::TextInput()
{
    // On other platforms there is no wl_display to ask. All pointers then stay null, and as
    // begin() is never called, no signal or event filter is connected either.
    if (QGuiApplication::platformName() != "wayland")
        return;
    static constexpr wl_registry_listener kOffers{&Listeners::offered, &Listeners::withdrawn};
    _registry = wl_display_get_registry(static_cast<wl_display *>(nativeResource("wl_display")));
    wl_registry_add_listener(_registry, &kOffers, this);
}

TextInput::~TextInput()
{
    // What was made from the manager goes before it. Each pointer is null if the desktop never
    // offered the protocol.
    if (_input)
        zwp_text_input_v3_destroy(_input);
    if (_manager)
        zwp_text_input_manager_v3_destroy(_manager);
    if (_registry)
        wl_registry_destroy(_registry);
}

void TextInput::begin(void *manager)
{
    _manager = static_cast<zwp_text_input_manager_v3 *>(manager);
    // The input object has to exist before the connections below can lead to a request on it.
    renew();
    connect(qGuiApp, &QGuiApplication::focusObjectChanged, this, &TextInput::followFocus);
    // Queued, so that the field is asked after it has finished its change and not in the midst of
    // it.
    connect(
        QGuiApplication::inputMethod(), &QInputMethod::cursorRectangleChanged, this, &TextInput::followText,
        Qt::QueuedConnection);
    qGuiApp->installEventFilter(this);
}

// What the desktop still has to say about the field before goes with the old one.
void TextInput::renew()
{
    static constexpr zwp_text_input_v3_listener kInput{&Listeners::enter,   &Listeners::leave,
                                                       &Listeners::compose, &Listeners::type,
                                                       &Listeners::erase,   &Listeners::done};
    if (_input)
        zwp_text_input_v3_destroy(_input);
    // Half a step that was gathered from the old object must not be completed by the "done" of the
    // new one.
    _next = {};
    _hasWindow = false; // until it is told
    _input = zwp_text_input_manager_v3_get_text_input(
        _manager, static_cast<wl_seat *>(nativeResource("wl_seat")));
    zwp_text_input_v3_add_listener(_input, &kInput, this);
}

static bool takesText(QObject *object)
{
    // An object that does not know the question leaves the value invalid, which reads as false.
    // Null is no field either.
    QInputMethodQueryEvent query(Qt::ImEnabled);
    return object && QCoreApplication::sendEvent(object, &query) && query.value(Qt::ImEnabled).toBool();
}

void TextInput::followFocus()
{
    QObject *object = _hasWindow ? QGuiApplication::focusObject() : nullptr;
    if (!takesText(object))
        object = nullptr;
    // The field alone is not enough to compare. One that was destroyed leaves _field null while
    // _isEnabled is still true, and the input has to be turned off. After renew() the field can be
    // the same but no longer enabled, and has to be turned on again.
    if (object == _field && _isEnabled == bool(object))
        return;
    // Before _field changes: disable() may still have to enter an unfinished word into the old
    // field.
    if (_isEnabled)
        disable();
    _field = object;
    // _hasWindow is asked again because disable() may have called renew(), which clears it. The
    // field is then only remembered, and the next enter() brings it here once more to be enabled.
    if (_field && _hasWindow)
        enable();
}

void TextInput::followText()
{
    if (!_isEnabled || !_field)
        return;
    // As _isComposing is still set, disable() also renews the input object. The desktop's enter()
    // for the new one leads through followFocus() back to enable().
    if (_isComposing && composedWord(_field).isEmpty()) { // the program has finished the word
        disable();
        return; // it begins anew
    }
    tell();
}

bool TextInput::eventFilter(QObject *object, QEvent *event)
{
    // The filter sits on the application and sees the events of all objects. Taking only those
    // sent to windows counts a tap once, and not again for each item it is passed on to.
    if (object->isWindowType()
        && (event->type() == QEvent::TouchEnd || event->type() == QEvent::MouseButtonRelease)) {
        const QEventPoint &point = static_cast<QPointerEvent *>(event)->points().first();
        const QPointF way = point.globalPosition() - point.globalPressPosition();
        // A longer way is a drag or a scroll. With a drag distance of 10, a finger that moved 12
        // across and 7 down has gone 19 and still taps; at 20 it does not.
        if (way.manhattanLength() < 2 * QGuiApplication::styleHints()->startDragDistance())
            QMetaObject::invokeMethod( // once the field has it
                this, [this, at = point.position()] { showKeyboard(at); }, Qt::QueuedConnection);
    }
    // The event is only looked at and goes on to its receiver.
    return false;
}

// GNOME wants to be asked a second time: the page may have given the field the focus.
void TextInput::showKeyboard(QPointF tapped)
{
    constexpr int kSlip = 8; // a text on a photo begins right beside the finger
    // Fields that are no Qt Quick items have no place to compare with the tap, and are left out. A
    // field of 100 by 40 takes taps from -8 to 108 across and from -8 to 48 down.
    const auto *field = qobject_cast<QQuickItem *>(_field);
    if (_isEnabled && field
        && QRectF(QPointF(), field->size())
               .adjusted(-kSlip, -kSlip, kSlip, kSlip)
               .contains(field->mapFromScene(tapped)))
        enable();
}

void TextInput::enable()
{
    zwp_text_input_v3_enable(_input);
    _isEnabled = true;
    // Without this, tell() would find an unchanged state and send nothing when showKeyboard()
    // enables a field for the second time. The request to enable takes effect only with the commit
    // in tell().
    _told.reset();
    tell();
}

void TextInput::disable()
{
    zwp_text_input_v3_disable(_input);
    zwp_text_input_v3_commit(_input);
    _isEnabled = false;
    // Without a word in the making there is nothing to rescue, and the input object can stay.
    if (!std::exchange(_isComposing, false))
        return;
    // The word is so far only shown in the field. Entered as text with nothing composed, it
    // replaces what was shown and stays.
    if (const QString word = composedWord(_field); !word.isEmpty()) {
        TypedText typed;
        typed.text = word;
        typed.enter(_field);
    }
    renew(); // else the desktop hands the same word over once more
}

void TextInput::tell()
{
    const State now = state();
    // Cursor changes come often, also those that leave everything told here as it was.
    if (now == _told)
        return;
    _told = now;
    zwp_text_input_v3_set_surrounding_text(_input, now.text, now.cursor, now.anchor);
    zwp_text_input_v3_set_content_type(_input, now.hints, now.purpose);
    zwp_text_input_v3_set_cursor_rectangle(
        _input, now.place.x(), now.place.y(), now.place.width(), now.place.height());
    // The requests above are only collected by the desktop; the commit makes them valid together.
    zwp_text_input_v3_commit(_input);
}

void TextInput::enterTyped()
{
    // _next is emptied in the same move, so that the following step does not repeat a deletion or
    // a text of this one.
    const TypedText typed = std::exchange(_next, {});
    // An empty step still counts while a word is composed: it takes the word out of the field.
    // Otherwise it would change nothing.
    if (!_field || (typed.isEmpty() && !_isComposing))
        return;
    _isComposing = !typed.composed.isEmpty();
    typed.enter(_field);
}

static std::pair<quint32, quint32> hintsAndPurpose(QObject *field)
{
    static constexpr std::pair<Qt::InputMethodHint, quint32> kHints[]
        = {{Qt::ImhSensitiveData,
            ZWP_TEXT_INPUT_V3_CONTENT_HINT_HIDDEN_TEXT | ZWP_TEXT_INPUT_V3_CONTENT_HINT_SENSITIVE_DATA},
           {Qt::ImhMultiLine, ZWP_TEXT_INPUT_V3_CONTENT_HINT_MULTILINE}};
    static constexpr std::pair<Qt::InputMethodHint, quint32> kPurposes[]
        = {{Qt::ImhSensitiveData, ZWP_TEXT_INPUT_V3_CONTENT_PURPOSE_PASSWORD},
           {Qt::ImhDigitsOnly, ZWP_TEXT_INPUT_V3_CONTENT_PURPOSE_DIGITS},
           {Qt::ImhFormattedNumbersOnly, ZWP_TEXT_INPUT_V3_CONTENT_PURPOSE_NUMBER},
           {Qt::ImhDialableCharactersOnly, ZWP_TEXT_INPUT_V3_CONTENT_PURPOSE_PHONE},
           {Qt::ImhEmailCharactersOnly, ZWP_TEXT_INPUT_V3_CONTENT_PURPOSE_EMAIL},
           {Qt::ImhUrlCharactersOnly, ZWP_TEXT_INPUT_V3_CONTENT_PURPOSE_URL}};
    QInputMethodQueryEvent query(Qt::ImHints);
    QCoreApplication::sendEvent(field, &query);
    const Qt::InputMethodHints hints(query.value(Qt::ImHints).toInt());
    quint32 words = 0, purpose = 0;
    // Hints add up, but there is one purpose: the first in the list that fits. A field for a
    // secret number with both ImhSensitiveData and ImhDigitsOnly is therefore a password. With no
    // match, purpose stays 0, the normal one.
    for (const auto &[hint, word] : kHints)
        words |= hints & hint ? word : 0;
    for (const auto &[hint, word] : kPurposes)
        if (!purpose && hints & hint)
            purpose = word;
    return {words, purpose};
}

// Qt may count in larger or smaller points than the desktop, and a window may have a frame.
static QRect placeOfCursor()
{
    const QWindow *window = QGuiApplication::focusWindow();
    if (!window || !window->handle())
        return {};
    // The window's ratio holds Qt's own scaling as well, the handle's does not. With 3 and 2 the
    // scale is 1.5, and a cursor at 100 is at 150 for the desktop. The frame is already measured
    // in the handle's units and is added after the scaling.
    const double scale = window->devicePixelRatio() / window->handle()->devicePixelRatio();
    const QRectF cursor = QGuiApplication::inputMethod()->cursorRectangle();
    const QMargins frame = window->handle()->frameMargins();
    return QRectF(cursor.topLeft() * scale, cursor.size() * scale)
        .toAlignedRect()
        .translated(frame.left(), frame.top());
}

TextInput::State TextInput::state() const
{
    // On each side of the cursor. 1200 UTF-16 units take at most 3 bytes each in UTF-8, so 3600
    // together.
    constexpr int kLetters = 600; // 4000 bytes are allowed
    const TextAround around(_field);
    const QString before = around.before.right(kLetters), all = before + around.after.left(kLetters);
    // The selection may reach beyond the part that is sent. With 600 letters before the cursor and
    // 700 selected to the left, the anchor would be -100 and is put at 0.
    const qsizetype anchor = std::clamp<qsizetype>(before.size() + around.selected, 0, all.size());
    const auto [hints, purpose] = hintsAndPurpose(_field);
    // Cursor and anchor go out as bytes of UTF-8: behind a single "é" the cursor is 2, not 1.
    return {
        all.toUtf8(),   int(before.toUtf8().size()), int(all.first(anchor).toUtf8().size()), hints, purpose,
        placeOfCursor()};
}

} // namespace vardel
