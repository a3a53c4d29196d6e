#pragma once

#include "core/Notification.h"

#include <QObject>

namespace vardel {

class Device;

// Finds the heads of one family and link. Heads are made with the discovery as their parent; the manager
// deletes one that is gone.
class HardwareDiscovery : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;
    virtual void start() = 0;
    virtual void stop() { }

signals:
    void added(vardel::Device *device);
    void removed(vardel::Device *device);
    void notification(const vardel::Notification &notification);
};

} // namespace vardel
