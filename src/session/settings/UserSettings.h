#pragma once

#include "session/settings/SettingsGroup.h"

#include <memory>
#include <optional>
#include <vector>

namespace vardel {

class Units;

// A button that starts a command with stored values.
struct QuickAction {
    QuickAction();

    QUuid id;
    QString name, commandId; // type name of the command
    QVariantMap values;
    int version = 1;
    std::optional<int> nameUnit; // id of that of its lengths; none: the user has named it

    QString nameIn(const Units &units) const; // with its lengths as they are shown now
};

enum class JobFilterTypeByDate {
    None,
    AllTime,
    Today,
    ThisWeek,
    Last7Days,
    ThisMonth,
    ThisQuarter,
    ThisYear,
    Last45Days,
    Last90Days,
    Custom
};

// The settings that follow the user, stored in UserSettings.json.
class UserSettings : public QObject
{
    Q_OBJECT
public:
    UserSettings();

    std::vector<QuickAction> quickActions; // in the order shown; call save() after a change
    SettingsGroup company, home;

    // What commands of a type remember; made with their defaults on first use.
    SettingsGroup &command(const QString &type, std::span<const SettingRow> rows);

    // What each company has for itself. Without a company there are no filters and no staging location.
    bool hasJobFilterUsers(const QUuid &company) const; // an empty list is a choice, too
    QList<QUuid> jobFilterUsers(const QUuid &company) const;
    void setJobFilterUsers(const QUuid &company, const QList<QUuid> &users);
    QList<int> jobFilterStatus(const QUuid &company) const;
    void setJobFilterStatus(const QUuid &company, const QList<int> &statuses);
    QUuid stagingLocation(const QUuid &company) const;
    void setStagingLocation(const QUuid &company, const QUuid &location);
    QList<QUuid> sharedFavorites(const QUuid &company) const; // drop-ins that others share with it
    void setSharedFavorites(const QUuid &company, const QList<QUuid> &dropIns);
    qint64 cloudLastSyncAt(const QUuid &company) const; // 0 when never
    void setCloudLastSyncAt(const QUuid &company, qint64 ticks);
    void removeLastSyncAtTimes();

    QUuid activeCompany() const { return home.get<QUuid>("companyId"); }
    void setActiveCompany(const QUuid &id) { home.set("companyId", id); }

    bool shouldCreateDefaults() const { return _shouldCreateDefaults; } // no quick actions were ever stored
    void addDefaults(const std::vector<QuickAction> &actions);
    void save() { emit saveWanted(); }
    QByteArray content() const;
    void setContent(const QByteArray &text); // throws for text that is no settings file

signals:
    void saveWanted();

private:
    SettingsGroup &storageOf(const QString &key);

    std::map<QString, std::unique_ptr<SettingsGroup>> _commands; // by camel-cased type name
    bool _shouldCreateDefaults = true;
};

} // namespace vardel
