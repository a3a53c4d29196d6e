#pragma once

#include <QObject>
#include <QtQml/qqmlregistration.h>

namespace vardel {

// How much room the photos take on this device, and a way to free it.
class LocalPhotosModel : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString summary READ summary NOTIFY changed)
    Q_PROPERTY(bool canRemove READ canRemove NOTIFY changed)
    Q_PROPERTY(QString error MEMBER _error NOTIFY changed)
public:
    explicit LocalPhotosModel(QObject *parent = nullptr);

    QString summary() const;
    bool canRemove() const { return !_isBusy && _count > _unsent; }
    Q_INVOKABLE void remove(); // all that the cloud has, too

signals:
    void changed();

private:
    void run(bool isRemoving);

    int _count = 0, _unsent = 0;
    qint64 _bytes = 0;
    bool _isBusy = true;
    QString _error;
};

} // namespace vardel
