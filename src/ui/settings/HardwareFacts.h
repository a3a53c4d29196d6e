#pragma once

#include "ui/designer/LaserModel.h"

#include <QTime>

namespace vardel {

// What the connected measuring head tells about itself.
class HardwareFacts : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(vardel::LaserModel *laser READ laser CONSTANT)
    Q_PROPERTY(QString connection READ connection NOTIFY changed) // how it is connected
    Q_PROPERTY(QVariantList facts READ facts NOTIFY changed) // maps of name and value; empty without one
    Q_PROPERTY(bool canReadCalibration READ canReadCalibration NOTIFY changed)
    Q_PROPERTY(QTime calibrationReadAt MEMBER _calibrationReadAt NOTIFY changed) // when it was asked for here
public:
    explicit HardwareFacts(QObject *parent = nullptr);

    LaserModel *laser() { return &_laser; }
    QString connection() const;
    QVariantList facts() const;
    bool canReadCalibration() const;
    Q_INVOKABLE void readCalibration();

signals:
    void changed();

private:
    LaserModel _laser;
    QTime _calibrationReadAt;
};

} // namespace vardel
