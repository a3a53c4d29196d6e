/*
 * Writes a set of settings files to a temporary folder, loads them for a given environment and
 * compares the result as one line of text. It shows which file supplies which value when several
 * of them set it.
 */
#include "app/CloudConfiguration.h"

#include <QDir>
#include <QTemporaryDir>
#include <gtest/gtest.h>

using namespace vardel;

TEST(CloudConfiguration, TheUsersFileCountsBeforeThatOfTheBuildsCloud)
{
    const auto load = [](const QByteArray &user, const QString &environment) {
        const QTemporaryDir folder;
        QDir(folder.path()).mkdir("Settings");
        const auto write = [&](const QString &name, const QByteArray &text) {
            QFile file(folder.filePath(name));
            EXPECT_TRUE(file.open(QFile::WriteOnly) && file.write(text) == text.size());
        };
        // Only this file has the label text, and it is expected from each load, so the other files
        // are laid over this one.
        write("CloudSettings.json", R"({"Name":"Production","BaseUri":"http://all","LabelScanText":"scan"})");
        write(
            "TestCloudSettings.json",
            R"({"Name":"Test","BaseUri":"http://test","IsDatabaseResettable":true})");
        write("DevCloudSettings.json", R"({"Name":"Dev Cloud","BaseUri":""})");
        write("Settings/CloudSettings.json", user);
        const auto loaded = CloudConfiguration::load(folder.path(), environment, folder.path());
        EXPECT_EQ(loaded.labelText, "scan");
        return loaded.name + ' ' + loaded.baseUri.toString() + (loaded.isDatabaseResettable ? " resets" : "");
    };
    EXPECT_EQ(load("", ""), "Production http://all/");
    EXPECT_EQ(load("", "Test"), "Test http://test/ resets");
    EXPECT_EQ(load("", "Dev"), "Dev Cloud ");
    // Without an address of its own the user's file does not rename the cloud, but its other
    // settings still count.
    EXPECT_EQ(load(R"({"Name":"Mine","IsDatabaseResettable":true})", ""), "Production http://all/ resets");
    // With an address it replaces the chosen cloud as a whole: the permission to reset that "Test"
    // brings is gone as well.
    EXPECT_EQ(load(R"({"Name":"Mine","BaseUri":"http://mine"})", "Test"), "Mine http://mine/");
}
