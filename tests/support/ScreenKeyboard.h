#pragma once

#include <QGuiApplication>
#include <QtGui/private/qinputmethod_p.h>
#include <QtGui/qpa/qplatforminputcontext.h>

namespace vardel {

// An on-screen keyboard that covers that part of the screen for as long as it lives.
class ScreenKeyboard : public QPlatformInputContext
{
public:
    explicit ScreenKeyboard(QRectF place)
        : _place(place)
    {
        take(this);
    }
    ~ScreenKeyboard() override { take(nullptr); }

    bool isValid() const override { return true; }
    QRectF keyboardRect() const override { return _place; }
    bool isInputPanelVisible() const override { return true; }

private:
    void take(QPlatformInputContext *context)
    {
        QInputMethodPrivate::get(QGuiApplication::inputMethod())->testContext = context;
        emitKeyboardRectChanged();
        emitInputPanelVisibleChanged();
    }

    QRectF _place;
};

} // namespace vardel
