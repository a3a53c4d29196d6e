#pragma once

#include "core/TextOf.h"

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
};

} // namespace vardel
