#pragma once

#include "app/platform/TypedText.h"

#include <QPointer>
#include <QRect>
#include <optional>

struct wl_registry;
struct zwp_text_input_manager_v3;
struct zwp_text_input_v3;

namespace vardel {

// Brings what GNOME's on-screen keyboard and input methods type to the field in use. They are for programs
// that speak text-input-v3, which Qt does not; where a desktop has what Qt speaks, this does nothing.
class TextInput : public QObject
{
public:
    static bool isOffered(); // also before Qt begins

    TextInput();
    ~TextInput() override;

private:
    struct Listeners; // what the desktop calls
    struct State { // of the field, as the desktop knows it
        bool operator==(const State &) const = default;
        QByteArray text;
        int cursor = 0, anchor = 0;
        quint32 hints = 0, purpose = 0;
        QRect place;
    };

    bool eventFilter(QObject *object, QEvent *event) override;
    void begin(void *manager);
    void renew();
    void followFocus();
    void followText();
    void showKeyboard(QPointF tapped);
    void enable();
    void disable();
    void tell();
    void enterTyped();
    State state() const;

    wl_registry *_registry = nullptr;
    zwp_text_input_manager_v3 *_manager = nullptr;
    zwp_text_input_v3 *_input = nullptr;

    bool _hasWindow = false; // the desktop's keyboard is for a window of ours
    QPointer<QObject> _field; // that it types into
    bool _isEnabled = false;
    bool _isComposing = false;
    std::optional<State> _told;
    TypedText _next; // until all of it has arrived
};

} // namespace vardel
