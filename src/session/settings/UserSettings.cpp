#include "session/settings/UserSettings.h"

#include "core/JsonText.h"

#include <nlohmann/json.hpp>

namespace vardel {

namespace {

const SettingRow companyRows[]
    = {{"jobPrefixName", {}, nullptr, true},
       {"jobPrefixReference", {}, nullptr, true},
       {"jobFilterByDateType", {}, nullptr, true},
       {"jobFilterCustomDates", {}, nullptr, true}};
const SettingRow homeRows[] = {{"companyId", {}, nullptr, true}};

} // namespace

QuickAction::QuickAction()
    : id(QUuid::createUuid())
    , name("Unknown QA")
{
}

UserSettings::UserSettings()
    : company("General", companyRows)
    , home("Home", homeRows)
{
    for (SettingsGroup *group : {&company, &home})
        connect(group, &SettingsGroup::saveWanted, this, &UserSettings::saveWanted);
}

SettingsGroup &UserSettings::command(const QString &type, std::span<const SettingRow> rows)
{
    SettingsGroup &group = storageOf(camelCase(type));
    group.setRows(rows);
    return group;
}

SettingsGroup &UserSettings::storageOf(const QString &key)
{
    std::unique_ptr<SettingsGroup> &group = _commands[key];
    if (!group) {
        group = std::make_unique<SettingsGroup>(QString());
        connect(group.get(), &SettingsGroup::saveWanted, this, &UserSettings::saveWanted);
    }
    return *group;
}

QString UserSettings::perCompany(const char *key, const QUuid &company)
{
    return QString("%1_%2").arg(key, company.toString(QUuid::WithoutBraces));
}

qint64 UserSettings::cloudLastSyncAt(const QUuid &id) const
{
    return company.get<qint64>(perCompany("cloudLastSyncAt", id));
}

void UserSettings::setCloudLastSyncAt(const QUuid &id, qint64 ticks)
{
    company.set(perCompany("cloudLastSyncAt", id), ticks);
}

void UserSettings::removeLastSyncAtTimes()
{
    company.removeByPrefix("cloudLastSyncAt");
    save();
}

QByteArray UserSettings::content() const
{
    Json actions = Json::array();
    for (const QuickAction &action : quickActions)
        actions.push_back(
            {{"Id", jsonOf(action.id)},
             {"Name", jsonOf(action.name)},
             {"CommandId", jsonOf(action.commandId)},
             {"Values", jsonOf(action.values)},
             {"Version", 1}});
    Json commands = Json::object();
    for (const auto &[type, group] : _commands)
        commands[type.toStdString()] = group->toJson();
    return dumpJson(
        {{"QuickActions", actions},
         {"Commands", {{"Settings", commands}}},
         {"Company", {{"Settings", company.toJson()}}},
         {"Home", {{"Settings", home.toJson()}}}});
}

void UserSettings::setContent(const QByteArray &text)
{
    _shouldCreateDefaults = text.trimmed().isEmpty();
    const Json json = _shouldCreateDefaults ? Json::object() : parseJson(text);
    const auto settingsOf = [&json](const char *name) {
        const Json *group = findKey(json, name);
        const Json *settings = group ? findKey(*group, "Settings") : nullptr;
        return settings ? *settings : Json::object();
    };
    quickActions.clear();
    if (const Json *actions = findKey(json, "QuickActions"))
        for (const Json &stored : *actions) {
            QuickAction &action = quickActions.emplace_back();
            if (const Json *id = findKey(stored, "Id"))
                action.id = QUuid(stringOf(*id));
            if (const Json *name = findKey(stored, "Name"))
                action.name = stringOf(*name);
            if (const Json *command = findKey(stored, "CommandId"))
                action.commandId = stringOf(*command);
            if (const Json *values = findKey(stored, "Values"))
                action.values = variantOf(*values).toMap();
        }
    _commands.clear();
    const Json commands = settingsOf("Commands");
    for (auto it = commands.begin(); it != commands.end(); ++it)
        storageOf(QString::fromStdString(it.key())).load(*it);
    company.load(settingsOf("Company"));
    home.load(settingsOf("Home"));
}

} // namespace vardel
