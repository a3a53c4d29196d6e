/*
 * Puts small scripts in place of the desktop's settings programs and checks which one
 * openBluetoothSettings starts, and with what argument, for a given desktop. Each script leaves
 * its name and first argument in a log, which opened() waits for.
 */
#include "ui/designer/BluetoothSettings.h"

#include <QFile>
#include <QTemporaryDir>
#include <QTest>
#include <gtest/gtest.h>

using namespace vardel;

TEST(BluetoothSettings, OpenThoseOfTheDesktop)
{
    const QTemporaryDir folder(QCoreApplication::applicationDirPath() + "/XXXXXX"); // /tmp may let none run
    const QString log = folder.filePath("log");
    const QByteArray path = qgetenv("PATH"), desktop = qgetenv("XDG_CURRENT_DESKTOP");
    const auto install = [&](const char *program) {
        QFile script(folder.filePath(program));
        ASSERT_TRUE(script.open(QFile::WriteOnly));
        // The shell does this without other programs, which matters as PATH is replaced below.
        script.write("#!/bin/sh\necho ${0##*/} $1 >\"${0%/*}/log\"\n");
        script.setPermissions(QFile::ReadOwner | QFile::ExeOwner);
    };
    const auto opened = [&] {
        // A log from the call before would be taken for the answer to this one.
        QFile::remove(log);
        if (!openBluetoothSettings())
            return QByteArray("none");
        QFile file(log);
        (void)QTest::qWaitFor([&] { return file.size() > 0; });
        return file.open(QFile::ReadOnly) ? file.readAll().trimmed() : QByteArray();
    };
    // With this folder alone in PATH, programs installed on the machine are not found.
    qputenv("PATH", folder.path().toUtf8());
    qputenv("XDG_CURRENT_DESKTOP", "XFCE");
    install("gnome-control-center"); // refuses to run anywhere else
    EXPECT_EQ(opened(), "none");
    install("blueman-manager");
    EXPECT_EQ(opened(), "blueman-manager");
    qputenv("XDG_CURRENT_DESKTOP", "ubuntu:GNOME");
    EXPECT_EQ(opened(), "gnome-control-center bluetooth");
    qputenv("PATH", path);
    qputenv("XDG_CURRENT_DESKTOP", desktop);
}
