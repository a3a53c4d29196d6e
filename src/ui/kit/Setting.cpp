/*
 * Binds one key of a settings group to a property; setGroup must come before setValue, which
 * relies on the group to report the change.
 */
#include "ui/kit/Setting.h"

#include "session/Services.h"
#include "session/settings/AppSettings.h"
#include "session/settings/UserSettings.h"
#include "ui/Shell.h"

namespace vardel {

void Setting::setGroup(const QString &name)
{
    _name = name;
    Services &services = Shell::instance()->services;
    _group = name == "Company" ? &services.userSettings.company : services.settings.group(name);
    Q_ASSERT(_group);
    connect(_group, &SettingsGroup::changed, this, [this](const QString &key) {
        // Reads _key when the signal comes, so the key may be set after the group.
        if (key == _key)
            emit valueChanged();
    });
    emit valueChanged();
}

QVariant Setting::value() const
{
    return _group ? _group->value(_key) : QVariant();
}

void Setting::setValue(const QVariant &value)
{
    _group->change(_key, value);
}

} // namespace vardel
