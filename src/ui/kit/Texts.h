#pragma once

#include "core/TextOf.h"

#include <QDateTime>
#include <QObject>
#include <QtQml/qqmlregistration.h>

namespace vardel {

// Texts by key for QML: Texts.of("Home_NewJob"). C++ calls textOf.
class Texts : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
public:
    Q_INVOKABLE static QString of(const QString &key) { return textOf(key); }

    // A whole page as simple HTML, such as "Templating"
    Q_INVOKABLE static QString page(const QString &name);

    static QString fileSize(qint64 bytes); // "340 KB", "1.5 GB"

    // How long ago: "12 min ago", "Yesterday", "Dec 16"
    Q_INVOKABLE static QString ago(
        const QDateTime &time, const QDateTime &now = QDateTime::currentDateTime());
    // To the minute: "Dec 22, 9:14 AM", with the year when it is another one
    Q_INVOKABLE static QString exactly(
        const QDateTime &time, const QDateTime &now = QDateTime::currentDateTime());
};

} // namespace vardel
