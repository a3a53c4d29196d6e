#pragma once

#include "core/Json.h"
#include "session/settings/SettingRow.h"

#include <QObject>
#include <QUuid>
#include <QVariantMap>
#include <span>

namespace vardel {

// Values by key, with a signal for each change. Lives on the UI thread; a worker gets values.
class SettingsGroup : public QObject
{
    Q_OBJECT
public:
    // name: of the group in the journal, empty for a group that writes none.
    explicit SettingsGroup(QString name, std::span<const SettingRow> rows = {});

    // What is stored, as far as it can be read as T; else T's own default.
    template <class T> T get(const QString &key) const
    {
        const QVariant value = _values.value(key);
        if constexpr (std::is_enum_v<T>)
            return T(value.toInt());
        else
            return value.value<T>();
    }
    template <class T> QList<T> getArray(const QString &key) const
    {
        QList<T> list;
        for (const QVariant &item : _values.value(key).toList())
            list << item.value<T>();
        return list;
    }
    template <class T> void set(const QString &key, const T &value, bool save = true)
    {
        if constexpr (std::is_enum_v<T>)
            store(key, int(value), save);
        else
            store(key, QVariant::fromValue(value), save);
    }
    template <class T> void setArray(const QString &key, const QList<T> &values, bool save = true)
    {
        store(key, QVariantList(values.begin(), values.end()), save);
    }
    void removeByPrefix(const QString &prefix);

    // For QML
    Q_INVOKABLE QVariant value(const QString &key) const { return _values.value(key); }
    Q_INVOKABLE void change(const QString &key, const QVariant &value) { store(key, value, true); }
    Q_INVOKABLE void toggle(const QString &key);

    void setRows(std::span<const SettingRow> rows); // for a group that was loaded before its keys were known
    bool isEmpty() const { return _values.isEmpty(); }
    void reset(); // to the defaults, and nothing else
    void applyDefaults(); // when nothing is stored: defaults are never added one by one
    LogProperties properties() const; // single values, for the journal

    Json toJson() const;
    void load(const Json &storage); // what this program does not know is kept

signals:
    void changed(const QString &key);
    void saveWanted();

protected:
    void store(const QString &key, QVariant value, bool save);
    QVariantMap _values;

private:
    void journal(const SettingRow &row) const;

    QString _name;
    std::span<const SettingRow> _rows;
};

} // namespace vardel
