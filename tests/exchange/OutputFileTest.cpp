#include "exchange/OutputFile.h"

#include "session/settings/SettingsFile.h"
#include "support/Patience.h"

#include <QFile>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <cerrno>
#include <gtest/gtest.h>
#include <sys/syscall.h>
#include <unistd.h>

using namespace vardel;

// In place of the system's. What is flushed under this name fails, for this reason.
static QString failing;
static int failure;
extern "C" int fsync(int file)
{
    if (failing.isEmpty() || QFile::symLinkTarget(QStringLiteral("/proc/self/fd/%1").arg(file)) != failing)
        return int(syscall(SYS_fsync, file));
    errno = failure;
    return -1;
}

// Who pulls a stick finds the new file only if its name went there, too: that lies in both.
TEST(OutputFile, IsFlushedOnceMoreUnderItsNameAndSoIsItsFolder)
{
    const QTemporaryDir stick;
    const QString path = stick.filePath("plan.dxf");
    for (const QString &name : {path, stick.path()}) {
        failing = name;
        failure = EIO;
        EXPECT_FALSE(writeFile(path, "new")) << name.toStdString();
        failure = EINVAL;
        EXPECT_TRUE(writeFile(path, "new")) << "shares refuse";
    }
    failing.clear();
}

// Else a power cut brings the old ones back, such as who is signed in automatically.
TEST(OutputFile, SoAreSettings)
{
    const QTemporaryDir folder;
    SettingsFile settings(folder.filePath("AppSettings.json"), [] { return "{}"; });
    QSignalSpy failures(&settings, &SettingsFile::failed);
    failing = folder.path();
    failure = EIO;
    settings.saveNow();
    EXPECT_TRUE(failures.wait(kPatience));
    failing.clear();
}
