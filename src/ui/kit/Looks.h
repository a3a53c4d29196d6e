#pragma once

#include <QColor>
#include <QObject>
#include <QQuickItem>
#include <QtQml/qqmlregistration.h>

namespace vardel {

// What the theme needs beyond plain colours.
class Looks : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
public:
    Q_INVOKABLE static QColor shownEdgeColor(const QColor &stored, bool dark);
    Q_INVOKABLE static bool hasIcon(const QString &name); // one of our own, drawn for this program
    Q_INVOKABLE static QString initials(const QString &person);
    Q_INVOKABLE static QColor personColor(const QString &person);
    // Of a name below its picture, in letters of so many pixels
    Q_INVOKABLE static qreal nameWidth(const QString &name, int pixels);
    // A long one ends early rather than lose the number of its page, which stands last.
    Q_INVOKABLE static QString cutName(const QString &name, int pixels, qreal room);
    Q_INVOKABLE static void pressSpace(QObject *control); // what Qt's buttons answer to
    Q_INVOKABLE static void pressReturnAround(QQuickItem *control); // when the control itself would keep it
};

} // namespace vardel
