#include "core/JsonText.h"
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
    EXPECT_FALSE(settings.designerTemplate.isEdgeStyleShowing(14)) << "inactive in the built-in set";

    settings.setContent(R"({"General":{"Settings":{"Values":{"themeMode":1,"newer":[2]},"Version":1}}})");
    EXPECT_EQ(settings.general.get<int>("themeMode"), 1);
    EXPECT_FALSE(settings.general.get<bool>("audioEnabled"));
    EXPECT_TRUE(settings.designer.get<bool>("edgeStyleLabels"));
    EXPECT_TRUE(settings.content().contains(R"("newer":[2])"));
    EXPECT_THROW(settings.setContent("{"), std::exception);
}

TEST(AppSettings, ChangesAreToldOnce)
{
    AppSettings settings;
    QSignalSpy changes(&settings.general, &SettingsGroup::changed),
        saves(&settings, &AppSettings::saveWanted);
    settings.general.set("uomMode", UnitType::Millimeters);
    settings.general.set("uomMode", 3);
    EXPECT_EQ(changes.size(), 1);
    EXPECT_EQ(saves.size(), 1);
    EXPECT_EQ(settings.units().type(), UnitType::Millimeters);
}

TEST(AppSettings, HiddenEdgeStylesStayHidden)
{
    AppSettings settings;
    DesignerTemplateSettings &shown = settings.designerTemplate;
    shown.toggleEdgeStyleShowing(4);
    shown.resetAndUpdateEdgeStyleShowing(EdgeStyleSetEntity::builtIn());
    EXPECT_FALSE(shown.isEdgeStyleShowing(4));
    shown.toggleEdgeStyleShowing(4);
    EXPECT_TRUE(shown.isEdgeStyleShowing(4));
    shown.clearEdgeStyleShowing();
    EXPECT_FALSE(shown.isEdgeStyleShowing(2));
}

TEST(UserSettings, CommandsRememberAcrossStarts)
{
    static const SettingRow rows[] = {{"radius", 2.54f}, {"mode", 1}};
    const QUuid company = QUuid::createUuid();
    UserSettings first;
    EXPECT_TRUE(first.shouldCreateDefaults());
    first.command("FilletRadiusCommand", rows).set("mode", 2);
    first.setActiveCompany(company);
    first.setCloudLastSyncAt(company, 639000000000000000);
    first.quickActions.emplace_back().values["radius"] = 2.5;

    UserSettings second;
    second.setContent(first.content());
    EXPECT_EQ(second.command("FilletRadiusCommand", rows).get<int>("mode"), 2);
    EXPECT_FLOAT_EQ(second.command("FilletRadiusCommand", rows).get<float>("radius"), 2.54f);
    EXPECT_EQ(second.activeCompany(), company);
    EXPECT_EQ(second.cloudLastSyncAt(company), 639000000000000000);
    ASSERT_EQ(second.quickActions.size(), 1u);
    EXPECT_EQ(second.quickActions[0].id, first.quickActions[0].id);
    EXPECT_EQ(second.content(), first.content());
}

TEST(SettingsFile, BrokenFilesAreSetAside)
{
    QTemporaryDir folder;
    const QString path = folder.filePath("AppSettings.json");
    QFile file(path);
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write("{\"General\":");
    file.close();

    AppSettings settings;
    {
        SettingsFile settingsFile(path, [&] { return settings.content(); });
        settingsFile.load([&](const QByteArray &text) { settings.setContent(text); });
    }
    EXPECT_EQ(QDir(folder.path()).entryList({"*.broken"}).size(), 1);
    ASSERT_TRUE(file.open(QIODevice::ReadOnly));
    EXPECT_EQ(file.readAll(), settings.content());
}
