#pragma once

#include <QObject>
#include <QtQml/qqmlregistration.h>

namespace vardel {

// Something that the user can do on a page: a tool, a button or a menu entry. The page that makes it keeps
// its state and does what is asked.
class PageAction : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the page makes them")
    Q_PROPERTY(QString name READ objectName CONSTANT)
    Q_PROPERTY(QString text READ text NOTIFY changed)
    Q_PROPERTY(QString icon READ icon NOTIFY changed)
    Q_PROPERTY(bool enabled READ isEnabled NOTIFY changed)
    Q_PROPERTY(bool visible READ isVisible NOTIFY changed)
    Q_PROPERTY(bool checked READ isChecked NOTIFY changed)
    Q_PROPERTY(bool checkable MEMBER isCheckable CONSTANT)
    Q_PROPERTY(bool startsGroup MEMBER startsGroup CONSTANT)
public:
    struct State {
        bool operator==(const State &) const = default;

        QString text, icon;
        bool isEnabled = false, isVisible = true, isChecked = false;
    };

    PageAction(const QString &name, QObject *page);

    void setState(const State &state);
    const State &state() const { return _state; }
    QString text() const { return _state.text; }
    QString icon() const { return _state.icon; }
    bool isEnabled() const { return _state.isEnabled; }
    bool isVisible() const { return _state.isVisible; }
    bool isChecked() const { return _state.isChecked; }

    Q_INVOKABLE void trigger();

    bool isCheckable = false;
    bool startsGroup = false;

signals:
    void changed();
    void triggered();

private:
    State _state;
};

} // namespace vardel
