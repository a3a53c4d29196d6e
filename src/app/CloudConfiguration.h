#pragma once

#include <QString>
#include <QUrl>
#include <QVariantMap>
#include <chrono>

namespace vardel {

// Which cloud the program talks to. CloudSettings.json in the user's folder "Settings" counts when it names
// an address; else the one that was installed with the program for the cloud that it was built for.
struct CloudConfiguration {
    QString userFile; // the former of the two
    QString name; // of the environment, shown beside the version
    QUrl baseUri;
    QString remoteSupport; // the program for it; only the installed file may name one
    QVariantMap supportEmails; // for "Training", "Service" and "Tech"; only the installed file names them
    QString labelText; // in the code on labels; empty: the program's own
    bool isDatabaseResettable = false; // the cloud may ask for a new local database
    bool isUserFileBroken = false; // what it names may be another cloud

    // Shown at the start, for so long that nobody takes a test for the real thing.
    struct Mark {
        QString text; // a key; empty: there is none
        std::chrono::milliseconds time{0};
    };
    Mark mark() const;

    // A file that cannot be read counts as missing and is logged. The environment is "Dev", "Test", "Alpha"
    // or empty: a build for a cloud of its own never falls back on that of all users.
    static CloudConfiguration load(
        const QString &dataFolder, const QString &environment = QStringLiteral(VARDEL_CLOUD),
        QString installedFolder = {});
};

} // namespace vardel
