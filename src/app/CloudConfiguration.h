#pragma once

#include <QString>
#include <QUrl>

namespace vardel {

// Which cloud the program talks to. CloudSettings.json in the user's folder "Settings" counts when it names
// an address; else the one that was installed with the program.
struct CloudConfiguration {
    QString name; // of the environment, shown beside the version
    QUrl baseUri;
    QString remoteSupport; // the program for it; only the installed file may name one
    bool isDatabaseResettable = false; // the cloud may ask for a new local database

    bool isTradeShow() const { return name.contains(QLatin1String("TradeShow")); }

    // A file that cannot be read counts as missing and is logged.
    static CloudConfiguration load(const QString &dataFolder);
};

} // namespace vardel
