#pragma once

#include "core/Json.h"
#include "core/Logger.h"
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
    // name: what a change is called, where keys hold more than the name.
    template <class T>
    void set(const QString &key, const T &value, bool save = true, const QString &name = {})
    {
        const bool isNew = get<T>(key) != value;
        if constexpr (std::is_enum_v<T>)
            store(key, int(value), isNew, save, name);
        else
            store(key, QVariant::fromValue(value), isNew, save, name);
    }
    // A list counts as new each time.
    template <class T>
    void setArray(const QString &key, const QList<T> &values, bool save = true, const QString &name = {})
    {
        store(key, QVariantList(values.begin(), values.end()), true, save, name);
    }
    void removeByPrefix(const QString &prefix);

    // For QML
    Q_INVOKABLE QVariant value(const QString &key) const { return _values.value(key); }
    Q_INVOKABLE void change(const QString &key, QVariant value);
    Q_INVOKABLE void toggle(const QString &key);

    // For a group that was loaded before its keys were known; one of another version starts anew.
    void setRows(std::span<const SettingRow> rows);
    bool isEmpty() const { return _values.isEmpty(); }
    void reset(); // to the defaults, and nothing else
    void applyDefaults(); // when nothing is stored: defaults are never added one by one
    LogProperties properties() const; // single values, for the journal

    static Json parseFile(const QByteArray &text); // throws for text that is no settings file
    Json toJson() const;
    void load(const Json &storage); // what this program does not know is kept

signals:
    void changed(const QString &key);
    void saveWanted();

protected:
    QVariantMap _values;

private:
    void store(const QString &key, const QVariant &value, bool isNew, bool save, const QString &name);
    void journal(const SettingRow &row) const;

    QString _name;
    int _version = 1;
    std::span<const SettingRow> _rows;
};

} // namespace vardel
