#pragma once

#include <QObject>
#include <QPointer>
#include <QVariant>
#include <QtQml/qqmlregistration.h>

namespace vardel {

class SettingsGroup;

// One setting of the program, to bind to:
//     Setting { id: audio; group: "General"; key: "audioEnabled" }
//     Toggle { checked: audio.value; onToggled: audio.value = checked }
class Setting : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString group READ group WRITE setGroup REQUIRED) // as in the files of settings
    Q_PROPERTY(QString key MEMBER _key NOTIFY valueChanged REQUIRED)
    Q_PROPERTY(QVariant value READ value WRITE setValue NOTIFY valueChanged)
public:
    using QObject::QObject;

    QString group() const { return _name; }
    void setGroup(const QString &name);
    QVariant value() const;
    void setValue(const QVariant &value);

signals:
    void valueChanged();

private:
    QPointer<SettingsGroup> _group;
    QString _name, _key;
};

} // namespace vardel
