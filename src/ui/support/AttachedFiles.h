#pragma once

#include <QList>
#include <QObject>
#include <QStringList>
#include <QUrl>
#include <QtQml/qqmlregistration.h>

namespace vardel {

// Files that the user wants to send along, each once, in the order in which they were added.
class AttachedFiles : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QStringList names READ names NOTIFY changed)
    Q_PROPERTY(QStringList paths READ paths NOTIFY changed)
public:
    using QObject::QObject;

    QStringList names() const;
    const QStringList &paths() const { return _paths; }
    Q_INVOKABLE void show(); // in a dialog over the one that is open
    Q_INVOKABLE void add(const QList<QUrl> &files);
    Q_INVOKABLE void choose();
    Q_INVOKABLE void remove(int index);

signals:
    void changed();
    void leftOut(const QString &names); // folders, and what lies on no disk

private:
    QStringList _paths;
};

} // namespace vardel
