/*
 * Checks the settings of the application and of the user, the names of quick actions, and the file
 * that settings are kept in. Settings travel as JSON text: content writes it and setContent reads
 * it, so a round trip needs no file. SettingsFile gets both as callbacks; it writes what the one
 * returns and takes an exception from the other as a sign of a broken file. Signal spies count
 * what is told on a change, and the journal is read back from the log.
 */
#include "core/Logger.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "session/settings/AppSettings.h"
#include "session/settings/SettingsFile.h"
#include "session/settings/UserSettings.h"

#include <QDir>
#include <QFile>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <gtest/gtest.h>

using namespace vardel;

TEST(AppSettings, DefaultsFillEmptyGroupsOnly)
{
    AppSettings settings;
    EXPECT_EQ(settings.cloud.get<int>("daysToSynchronize"), 45);
    // The list leaves out style 14, yet it reads as showing: an inactive style must not hide edges
    // that have it.
    EXPECT_FALSE(settings.designerTemplate.getArray<int>("edgeStylesShowing").contains(14)) << "inactive";
    EXPECT_TRUE(settings.designerTemplate.isEdgeStyleShowing(14)) << "nobody could bring its edges back";

    // The General group is given here, so audioEnabled, which it lacks, reads false instead of
    // getting a default. The designer group is absent from the text and does get its defaults.
    settings.setContent(R"({"General":{"Settings":{"Values":{"themeMode":1,"newer":[2]},"Version":1}}})");
    EXPECT_EQ(settings.general.get<int>("themeMode"), 1);
    EXPECT_FALSE(settings.general.get<bool>("audioEnabled"));
    EXPECT_TRUE(settings.designer.get<bool>("edgeStyleLabels"));
    // A value that is not known here is kept and written out again, not dropped.
    EXPECT_TRUE(settings.content().contains(R"("newer":[2])"));
    EXPECT_THROW(settings.setContent("{"), std::exception);
}

TEST(AppSettings, ChangesAreToldOnce)
{
    AppSettings settings;
    QSignalSpy changes(&settings.general, &SettingsGroup::changed),
        saves(&settings, &AppSettings::saveWanted);
    settings.general.set("uomMode", UnitType::Millimeters);
    // The same value as UnitType::Millimeters, so neither a change nor a wish to save is told
    // again.
    settings.general.set("uomMode", 3);
    EXPECT_EQ(changes.size(), 1);
    EXPECT_EQ(saves.size(), 1);
    EXPECT_EQ(settings.units().type(), UnitType::Millimeters);

    // Loading tells no change. The text holds 0.1 as a double, which is not exactly 0.1f, but the
    // two must still count as equal.
    settings.setContent(R"({"General":{"Settings":{"Values":{"scale":0.1},"Version":1}}})");
    settings.general.set("scale", 0.1f);
    settings.general.set("leftHanded", false); // it reads so already
    EXPECT_EQ(changes.size(), 1);
    // Each setArray tells a change, so the count goes from 1 to 3.
    settings.general.setArray("sizes", QList<int>{1});
    settings.general.setArray("sizes", QList<int>{1}); // lists are not compared
    EXPECT_EQ(changes.size(), 3);
}

TEST(AppSettings, JournalTellsWhatWasChosen)
{
    QTemporaryDir folder;
    QDir(folder.path()).mkdir("Logging");
    Logger::instance().openFile(folder.path());

    AppSettings settings;
    settings.general.set("uomMode", 1);
    settings.general.set("uoMDecimalPlaces", 2);
    // No name belongs to this value, and it is journalled as UNKNOWN; the export format 7 below
    // keeps its number in the text.
    settings.designer.set("uxPreviewPopupLocation", 3);
    settings.designer.set("uxCommandBarLocation", 2); // as it was: journalled all the same
    settings.designer.toggle("autoBestFitMode");
    settings.designerLayout.set("exportFileNameFormat", 7);
    // Gives two rows, one for the bare value and one that says Hide, so eight of these calls make
    // nine rows.
    settings.designerLayout.set("seamShapeIssues", false);
    settings.hardware.set("renamedDevices", QVariantMap{{"PD-1", "Shop"}});
    settings.designerLayout.set("autoSnapShapeMode", false); // a mere note: not at this level

    QFile file(Logger::instance().filePath());
    ASSERT_TRUE(file.open(QIODevice::ReadOnly));
    QStringList rows;
    // Skips the first line and keeps each row from its third field on. section leaves later commas
    // in place, so the fields before need not be known.
    for (const QByteArray &row : file.readAll().trimmed().split('\n').mid(1))
        rows << QString(row.trimmed()).section(',', 2);
    EXPECT_EQ(
        rows,
        QStringList(
            {"App.Settings.General,uomMode:Metric,Type:Centimeters",
             "App.Settings.General,uomMode:Metric,Decimal Places:2",
             "App.Settings.Designer,uxPreviewPopupLocation:UNKNOWN",
             "App.Settings.Designer,uxCommandBarLocation:Top", "App.Settings,autoBestFitMode:True",
             "App.Settings.DesignerLayout,exportFileNameFormat:Unknown Format 7",
             "App.Settings,seamShapeIssues:False", "App.Settings.DesignerLayout,seamShapeIssues:Hide",
             "App.Settings.Hardware,renamedDevices:Shop"}));
}

TEST(AppSettings, HiddenEdgeStylesStayHidden)
{
    AppSettings settings;
    DesignerTemplateSettings &shown = settings.designerTemplate;
    // A toggle turns a style over: this one hides 4, and the next on the same style shows it
    // again.
    shown.toggleEdgeStyleShowing(4);
    shown.resetAndUpdateEdgeStyleShowing(EdgeStyleSetEntity::builtIn());
    EXPECT_FALSE(shown.isEdgeStyleShowing(4));
    shown.toggleEdgeStyleShowing(4);
    EXPECT_TRUE(shown.isEdgeStyleShowing(4));
    shown.clearEdgeStyleShowing();
    EXPECT_FALSE(shown.isEdgeStyleShowing(2));

    const EdgeStyleSetEntity styles = EdgeStyleSetEntity::builtIn();
    shown.initializeVisibleEdgeStyles(styles);
    // All active styles show at first, so one toggle each hides them all. That nothing is left
    // showing must not be taken for a choice never made, neither here nor in the reset that
    // follows.
    for (const EdgeStyle &style : styles.styles())
        if (style.isActive)
            shown.toggleEdgeStyleShowing(style.styleId);
    EXPECT_FALSE(shown.isEdgeStyleShowing(4)) << "hiding the last one must not show them all";
    shown.resetAndUpdateEdgeStyleShowing(styles);
    EXPECT_FALSE(shown.isEdgeStyleShowing(4));
}

TEST(UserSettings, CommandsRememberAcrossStarts)
{
    // Names and defaults of the command's settings. The radius is not set below, so 2.54 comes
    // from here.
    static const SettingRow rows[] = {{"radius", 2.54f}, {"mode", 1}};
    const QUuid company = QUuid::createUuid();
    UserSettings first;
    EXPECT_TRUE(first.shouldCreateDefaults());
    first.command("FilletRadiusCommand", rows).set("mode", 2);
    first.setActiveCompany(company);
    // Too large for 32 bits, so it has to pass through the text as a 64-bit number.
    first.setCloudLastSyncAt(company, 639000000000000000);
    UserSettings second;
    second.setContent(first.content());
    EXPECT_TRUE(second.shouldCreateDefaults()) << "no job was opened yet";

    first.quickActions.emplace_back().values["radius"] = 2.5;
    second.setContent(first.content());
    EXPECT_EQ(second.command("FilletRadiusCommand", rows).get<int>("mode"), 2);
    EXPECT_FLOAT_EQ(second.command("FilletRadiusCommand", rows).get<float>("radius"), 2.54f);
    EXPECT_EQ(second.activeCompany(), company);
    EXPECT_EQ(second.cloudLastSyncAt(company), 639000000000000000);
    ASSERT_EQ(second.quickActions.size(), 1u);
    EXPECT_EQ(second.quickActions[0].id, first.quickActions[0].id);
    // Writing what was read must give the same text, or a settings file would change by being
    // loaded.
    EXPECT_EQ(second.content(), first.content());

    // The mode of 2 was stored under Version 2, which does not match, so the default of 1 is read
    // instead.
    second.setContent(
        R"({"Commands":{"Settings":{"filletRadiusCommand":{"Values":{"mode":2},"Version":2}}}})");
    EXPECT_EQ(second.command("FilletRadiusCommand", rows).get<int>("mode"), 1) << "of another version";
}

TEST(UserSettings, EachCompanyHasItsOwnChoices)
{
    UserSettings settings;
    QSignalSpy changes(&settings.company, &SettingsGroup::changed);
    const QUuid company = QUuid::createUuid(), user = QUuid::createUuid();
    settings.setJobFilterUsers(company, {user});
    settings.setJobFilterStatus(company, {3});
    settings.setStagingLocation(company, user);
    // The same location again tells no change, and neither does the status without a company
    // below. Six calls thus leave four names.
    settings.setStagingLocation(company, user);
    settings.setCloudLastSyncAt(company, 5);
    settings.setJobFilterStatus({}, {3});
    QStringList names;
    // The first argument of the signal is the name of the setting.
    for (const auto &change : changes)
        names << change[0].toString();
    EXPECT_EQ(
        names,
        QStringList({"jobFilterUsersInt", "jobFilterStatusInt", "stagingLocation", "cloudLastSyncAt"}));

    // Loads its own text, so the checks below read what came through JSON and not what was set.
    settings.setContent(settings.content());
    EXPECT_EQ(settings.jobFilterUsers(company), QList<QUuid>{user});
    EXPECT_EQ(settings.jobFilterStatus(company), QList<int>{3});
    EXPECT_EQ(settings.jobFilterStatus({}), QList<int>());
    EXPECT_EQ(settings.stagingLocation(company), user);
    settings.removeLastSyncAtTimes();
    EXPECT_EQ(settings.cloudLastSyncAt(company), 0);
}

TEST(UserSettings, OnlyABadQuickActionGoes)
{
    UserSettings settings;
    // "Sink" has a text where its version should be a number, and 7 is no object. Both are left
    // out, while "Bar" and "Island" keep their order.
    settings.setContent(
        R"({"QuickActions":[{"Name":"Bar"},{"Name":"Sink","Version":"new"},7,{"Name":"Island"}]})");
    ASSERT_EQ(settings.quickActions.size(), 2u);
    EXPECT_EQ(settings.quickActions[1].name, "Island");
    // A list in place of the outermost object is refused as a whole.
    EXPECT_ANY_THROW(settings.setContent("[]"));
}

TEST(QuickAction, ItsNameTellsNoRoundedLength)
{
    QuickAction action;
    // Lengths are in centimetres: 0.15875 is 1/16 inch, or 1.5875 mm. With no decimals that would
    // read 2 mm, so the old name stays; with four it is exact and the name is written anew.
    // Likewise 3.81 cm needs two decimals.
    const struct {
        UnitType named;
        QString name;
        float length;
        UnitType type;
        int decimals;
        QString shown;
    } cases[] = {
        {UnitType::Inches, "Offset 1/16\"", 0.15875f, UnitType::Millimeters, 0, "Offset 1/16\""},
        {UnitType::Inches, "Offset 1/16\"", 0.15875f, UnitType::Millimeters, 4, "Offset 1.5875 mm"},
        {UnitType::Inches, "Radius 1 1/2\"", 3.81f, UnitType::Centimeters, 2, "Radius 3.81 cm"},
        {UnitType::Inches, "Radius 1 1/2\"", 3.81f, UnitType::Centimeters, 1, "Radius 1 1/2\""},
        {UnitType::Inches, "Line 98 7/16\"", 250.03125f, UnitType::DecimalInches, 4, "Line 98.4375\""},
        // named with other decimals than those shown now
        {UnitType::Centimeters, "Radius 0.5 cm", 0.5f, UnitType::Millimeters, 0, "Radius 5 mm"},
        {UnitType::DecimalInches, "Radius 1.50\"", 3.81f, UnitType::Inches, 0, "Radius 1 1/2\""},
        {UnitType::DecimalInches, "Radius 2\"", 3.81f, UnitType::DecimalInches, 2, "Radius 1.50\""},
    };
    for (const auto &[named, name, length, type, decimals, shown] : cases) {
        action.nameUnit = int(named);
        action.name = name;
        action.values = {{"length", length}};
        EXPECT_EQ(action.nameIn(Units(type, decimals)), shown);
    }
    // nameUnit still holds DecimalInches from the last case. 1.27 cm is half an inch, and the two
    // flags beside it are no lengths, so they do not make the choice unclear.
    const Units hundredths(UnitType::DecimalInches, 2); // of what was named in whole inches
    action.name = "Offset 0\"";
    action.values = {{"duplicateMode", true}, {"offset", 1.27f}, {"reviseStyleMode", false}};
    EXPECT_EQ(action.nameIn(hundredths), "Offset 0.50\"");
    action.name = "Rectangle 26\" × 26\"";
    // 64.77 cm is 25.5 inches and 66.04 cm is 26, but the name says 26 for both. It cannot be told
    // which number to replace, so the name is kept.
    action.values = {{"height", 64.77f}, {"width", 66.04f}};
    EXPECT_EQ(action.nameIn(hundredths), action.name) << "which length is which?";
}

TEST(SettingsFile, WhatCouldNotBeWrittenIsWrittenAtTheEnd)
{
    QTemporaryDir folder;
    const QString path = folder.filePath("Settings/AppSettings.json");
    // A plain file stands where the folder Settings is needed, so writing to the path fails until
    // it is removed.
    QFile inTheWay(folder.filePath("Settings"));
    ASSERT_TRUE(inTheWay.open(QIODevice::WriteOnly));
    {
        SettingsFile settingsFile(path, [] { return "{}"; });
        QSignalSpy failures(&settingsFile, &SettingsFile::failed);
        settingsFile.save();
        // The failure must have happened before the obstacle goes, or the first attempt could
        // succeed and prove nothing.
        ASSERT_TRUE(failures.wait(kPatience));
        ASSERT_TRUE(inTheWay.remove());
    }
    // The end of the block destroyed settingsFile, and that wrote what had failed before.
    EXPECT_TRUE(QFile::exists(path));
}

TEST(SettingsFile, BrokenFilesAreSetAside)
{
    QTemporaryDir folder;
    const QString path = folder.filePath("AppSettings.json");
    QFile file(path);
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    // Cut off after the first key, so setContent throws within load.
    file.write("{\"General\":");
    file.close();

    AppSettings settings;
    QString old;
    {
        SettingsFile settingsFile(path, [&] { return settings.content(); });
        old = settingsFile.load([&](const QByteArray &text) { settings.setContent(text); });
    }
    // load returns the path of the file set aside, and it must be the one broken file in the
    // folder.
    EXPECT_EQ(QDir(folder.path()).entryList({"*.broken"}), QStringList(QFileInfo(old).fileName()));
    ASSERT_TRUE(file.open(QIODevice::ReadOnly));
    // The settings were left at their defaults, and these are written under the old name when
    // settingsFile goes.
    EXPECT_EQ(file.readAll(), settings.content());
}
