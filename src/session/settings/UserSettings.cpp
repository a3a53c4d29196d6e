/*
 * Here the user's quick actions, company and home settings and the memory of each command become
 * one JSON text and come back from it. Values that differ by company share the company group,
 * under keys that end in the company's id. Groups for commands are made when the file names them
 * or a command first asks, and get their rows only in command(). Saving requests of all groups are
 * passed on through saveWanted(), and whoever stores the text then calls content(). Code that
 * changes quickActions directly has to call save() itself.
 */
#include "session/settings/UserSettings.h"

#include "core/JsonText.h"
#include "core/Units.h"

#include <QRegularExpression>
#include <cmath>
#include <nlohmann/json.hpp>

namespace vardel {

namespace {

constexpr const char *kUsers = "jobFilterUsersInt", *kStatus = "jobFilterStatusInt",
                     *kStaging = "stagingLocation", *kFavorites = "sharedFavorites",
                     *kLastSync = "cloudLastSyncAt";

// The last two rows have no default, because their values are stored under keys with a company's
// id; the rows are found by the bare name. User and status filters and favorites have no row, so
// setting them writes no journal.
const SettingRow companyRows[]
    = {{"jobPrefixName", "", nullptr, true},
       {"jobPrefixReference", "", nullptr, true},
       {"jobFilterByDateType", int(JobFilterTypeByDate::AllTime), nullptr, true},
       {"jobFilterCustomDates", {}, nullptr, true},
       {kStaging, {}, nullptr, true},
       {kLastSync, {}, nullptr, true}};
const SettingRow homeRows[] = {{"companyId", {}, nullptr, true}};

QString perCompany(const char *key, const QUuid &company)
{
    return QString("%1_%2").arg(key, company.toString(QUuid::WithoutBraces));
}

// A missing field keeps what the constructor gave it, including a newly made id. A version or unit
// that is not a number throws, and setContent() then leaves out this action alone.
QuickAction readAction(const Json &stored)
{
    if (!stored.is_object())
        throw std::invalid_argument(stored.dump());
    QuickAction action;
    if (const Json *id = findKey(stored, "Id"))
        action.id = QUuid(stringOf(*id));
    if (const Json *name = findKey(stored, "Name"))
        action.name = stringOf(*name);
    if (const Json *command = findKey(stored, "CommandId"))
        action.commandId = stringOf(*command);
    if (const Json *values = findKey(stored, "Values"))
        action.values = variantOf(*values).toMap();
    if (const Json *version = findKey(stored, "Version"))
        action.version = version->get<int>();
    if (const Json *unit = findKey(stored, "NameUnit"))
        action.nameUnit = unit->get<int>();
    return action;
}

bool isShownExactly(float length, const Units &units)
{
    constexpr double kFloatError = 0.01;
    // Counts the smallest steps that the display can show. With a denominator of 16, 0.5 inches is
    // 8 steps and exact; 0.53 is 8.48 steps and would be rounded. With one decimal, 12.3 gives 123
    // steps, and 12.34 gives 123.4.
    const double steps = units.toDisplay(length)
        * (units.type() == UnitType::Inches ? units.fractionalDenominator()
                                            : std::pow(10, units.displayDecimals()));
    return std::abs(steps - std::round(steps)) < kFloatError;
}

} // namespace

QuickAction::QuickAction()
    : id(QUuid::createUuid())
    , name("Unknown QA")
{
}

QString QuickAction::nameIn(const Units &units) const
{
    if (!nameUnit || values.isEmpty())
        return name;
    // The name does not tell how many decimals it was made with, so each value is written with 0
    // to 3 of them, and all these texts are searched for.
    QHash<QString, float> lengths; // as the name may have them; none where two read alike
    for (const QVariant &value : values)
        for (int decimals = 0; decimals <= 3 && value.typeId() != QMetaType::Bool; ++decimals) {
            const Units named = Units::fromId(*nameUnit, decimals, units.fractionalDenominator());
            const float length = value.toFloat();
            const QString text = named.formatWithUnit(length);
            // If 12.3 and 12.4 both read as 12, the text gets NAN, since nobody can tell which one
            // is meant. NAN equals nothing, so a third value cannot undo that, and
            // isShownExactly() refuses it later.
            lengths[text] = lengths.value(text, length) == length ? length : NAN;
        }
    QStringList texts;
    for (const QString &text : lengths.keys())
        texts << QRegularExpression::escape(text);
    // The texts are escaped because a decimal point would match any character. The condition in
    // front keeps a match from starting inside a longer number, such as at the 5 of 2.5 or the 2
    // of 1/2.
    const QRegularExpression length("(?<![\\d./])(" + texts.join('|') + ')');
    QString shown;
    qsizetype at = 0;
    for (auto found = length.globalMatch(name); found.hasNext();) {
        const QRegularExpressionMatch match = found.next();
        const float value = lengths[match.captured()];
        // One such length gives up the whole name, even when earlier ones were already replaced,
        // so units are never mixed.
        if (!isShownExactly(value, units))
            return name; // a rounded length is not what the action does
        shown += name.mid(at, match.capturedStart() - at) + units.formatWithUnit(value);
        at = match.capturedEnd();
    }
    return shown + name.mid(at);
}

UserSettings::UserSettings()
    : company("General", companyRows)
    , home("Home", homeRows)
{
    // Gives the company group its defaults even if setContent() is never called; there they are
    // applied again after loading.
    company.applyDefaults();
    for (SettingsGroup *group : {&company, &home})
        connect(group, &SettingsGroup::saveWanted, this, &UserSettings::saveWanted);
}

SettingsGroup &UserSettings::command(const QString &type, std::span<const SettingRow> rows)
{
    // Each call hands over the rows again, but stored values of the current version survive that.
    // The reference holds until setContent() clears the groups.
    SettingsGroup &group = storageOf(camelCase(type));
    group.setRows(rows);
    return group;
}

SettingsGroup &UserSettings::storageOf(const QString &key)
{
    std::unique_ptr<SettingsGroup> &group = _commands[key];
    if (!group) {
        // The empty name keeps toggle() from writing to the journal. The signal is connected here,
        // once for each group, whether the file or a command asked for it.
        group = std::make_unique<SettingsGroup>(QString());
        connect(group.get(), &SettingsGroup::saveWanted, this, &UserSettings::saveWanted);
    }
    return *group;
}

bool UserSettings::hasJobFilterUsers(const QUuid &id) const
{
    // jobFilterUsers() returns an empty list both for no choice and for a choice of nobody; only
    // the stored value tells them apart.
    return company.value(perCompany(kUsers, id)).isValid();
}

QList<QUuid> UserSettings::jobFilterUsers(const QUuid &id) const
{
    return company.getArray<QUuid>(perCompany(kUsers, id));
}

void UserSettings::setJobFilterUsers(const QUuid &id, const QList<QUuid> &users)
{
    // The bare key goes along as the name, so listeners of changed() need not know the company's
    // id.
    if (!id.isNull())
        company.setArray(perCompany(kUsers, id), users, true, kUsers);
}

QList<int> UserSettings::jobFilterStatus(const QUuid &id) const
{
    return company.getArray<int>(perCompany(kStatus, id));
}

void UserSettings::setJobFilterStatus(const QUuid &id, const QList<int> &statuses)
{
    if (!id.isNull())
        company.setArray(perCompany(kStatus, id), statuses, true, kStatus);
}

QUuid UserSettings::stagingLocation(const QUuid &id) const
{
    return company.get<QUuid>(perCompany(kStaging, id));
}

void UserSettings::setStagingLocation(const QUuid &id, const QUuid &location)
{
    if (!id.isNull())
        company.set(perCompany(kStaging, id), location, true, kStaging);
}

QList<QUuid> UserSettings::sharedFavorites(const QUuid &id) const
{
    return company.getArray<QUuid>(perCompany(kFavorites, id));
}

void UserSettings::setSharedFavorites(const QUuid &id, const QList<QUuid> &dropIns)
{
    // A null company is accepted here and has a key of its own, unlike with the filters.
    company.setArray(perCompany(kFavorites, id), dropIns, true, kFavorites);
}

qint64 UserSettings::cloudLastSyncAt(const QUuid &id) const
{
    return company.get<qint64>(perCompany(kLastSync, id));
}

void UserSettings::setCloudLastSyncAt(const QUuid &id, qint64 ticks)
{
    company.set(perCompany(kLastSync, id), ticks, true, kLastSync);
}

void UserSettings::removeLastSyncAtTimes()
{
    // Takes the times of all companies at once, as their keys start alike. The removal emits
    // nothing, hence the call of save().
    company.removeByPrefix(kLastSync);
    save();
}

void UserSettings::addDefaults(const std::vector<QuickAction> &actions)
{
    quickActions.insert(quickActions.end(), actions.begin(), actions.end());
    // From now on the list is written even if it is empty, so defaults are not created again.
    _shouldCreateDefaults = false;
    save();
}

QByteArray UserSettings::content() const
{
    Json actions = Json::array();
    for (const QuickAction &action : quickActions) {
        actions.push_back(
            {{"Id", jsonOf(action.id)},
             {"Name", jsonOf(action.name)},
             {"CommandId", jsonOf(action.commandId)},
             {"Values", jsonOf(action.values)},
             {"Version", action.version}});
        if (action.nameUnit)
            actions.back()["NameUnit"] = *action.nameUnit;
    }
    Json commands = Json::object();
    for (const auto &[type, group] : _commands)
        commands[type.toStdString()] = group->toJson();
    Json json = Json::object();
    // The presence of this key is what the next start goes by: a user who deleted every action
    // gets an empty list stored, and the defaults stay away.
    if (!_shouldCreateDefaults || !quickActions.empty()) // else they come with the first job
        json["QuickActions"] = actions;
    json["Commands"] = {{"Settings", commands}};
    json["Company"] = {{"Settings", company.toJson()}};
    json["Home"] = {{"Settings", home.toJson()}};
    return dumpJson(json);
}

void UserSettings::setContent(const QByteArray &text)
{
    // Parsing comes first, so a text that is refused leaves the present settings untouched.
    const Json json = SettingsGroup::parseFile(text);
    _shouldCreateDefaults = !findKey(json, "QuickActions");
    // A missing level gives an empty object, so the group is still loaded and loses its former
    // values.
    const auto settingsOf = [&json](const char *name) {
        const Json *group = findKey(json, name);
        const Json *settings = group ? findKey(*group, "Settings") : nullptr;
        return settings ? *settings : Json::object();
    };
    quickActions.clear();
    if (const Json *actions = findKey(json, "QuickActions"))
        for (const Json &stored : *actions) {
            try {
                quickActions.push_back(readAction(stored));
            } catch (const std::exception &error) { // the others are worth keeping
                logException("Service.Settings", "A quick action cannot be read", error);
            }
        }
    // This destroys the groups, and with them the references that command() has returned. The new
    // ones are filled without rows; their version is looked at when command() brings these.
    _commands.clear();
    const Json commands = settingsOf("Commands");
    for (auto it = commands.begin(); it != commands.end(); ++it)
        storageOf(QString::fromStdString(it.key())).load(*it);
    // Loading has to come before the defaults, which are put in only if nothing was stored.
    company.load(settingsOf("Company"));
    company.applyDefaults();
    home.load(settingsOf("Home"));
}

} // namespace vardel
