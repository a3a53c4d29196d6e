/*
 * Lets tests judge a file by what an installed program prints about it, and fails them if that
 * program can't run or reports an error.
 */
#pragma once

#include <QFile>
#include <QProcess>
#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace vardel {

// What another program says about a file, whose name stands for "FILE".
inline QString output(const QString &program, QStringList arguments, const QByteArray &file)
{
    QTemporaryDir folder;
    QFile input(folder.filePath("file"));
    EXPECT_TRUE(input.open(QFile::WriteOnly) && input.write(file) == file.size());
    // Closing writes out what is still buffered, so the program finds the whole content.
    input.close();
    arguments.replaceInStrings("FILE", input.fileName());
    QProcess process;
    process.start(program, arguments);
    EXPECT_TRUE(process.waitForFinished() && process.exitCode() == 0)
        << program.toStdString() << ": " << process.readAllStandardError().toStdString();
    return QString::fromUtf8(process.readAllStandardOutput());
}

} // namespace vardel
