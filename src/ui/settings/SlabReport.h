#pragma once

#include <QObject>
#include <QtQml/qqmlregistration.h>

namespace vardel {

// How the pieces of all jobs can be built and laid out, in a file for developers.
class SlabReport : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool hasCompany READ hasCompany CONSTANT)
    Q_PROPERTY(bool isRunning MEMBER _isRunning NOTIFY changed)
    Q_PROPERTY(QString error MEMBER _error NOTIFY changed)
public:
    using QObject::QObject;

    bool hasCompany() const;
    Q_INVOKABLE void save(); // where the user says

signals:
    void changed();

private:
    void write(const QString &path);

    QString _error;
    bool _isRunning = false;
};

} // namespace vardel
