#pragma once

#include "model/entities/VideoEncoding.h"

#include <QObject>
#include <QVariantList>
#include <QtQml/qqmlregistration.h>
#include <vector>

namespace vardel {

// A camera with the formats that it offers, and the few of them that a user chooses from.
struct CameraAndResolutions {
    CameraAndResolutions(
        QString id, QString name, std::vector<VideoEncoding> resolutions, bool isBack = false);

    QString id, name;
    bool isBack; // it looks away from the user
    std::vector<VideoEncoding> availableResolutions; // the largest first
    std::vector<VideoEncoding> availableFriendlyResolutions; // one for each usual size
};

std::vector<CameraAndResolutions> getAvailableCamerasAndResolutions(); // opens none of them

// The cameras of this device for QML.
class Cameras : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QVariantList all READ all CONSTANT) // maps of id and name
public:
    explicit Cameras(QObject *parent = nullptr);

    QVariantList all() const;
    // Maps of name and encoding, which is what the settings keep.
    Q_INVOKABLE QVariantList resolutions(const QString &cameraId) const;
    // Of the one that the settings hold; -1: the camera does not offer it.
    Q_INVOKABLE int resolutionIndex(const QString &cameraId, const QVariantMap &encoding) const;

private:
    const std::vector<VideoEncoding> &offeredBy(const QString &cameraId) const;

    const std::vector<CameraAndResolutions> _cameras;
};

} // namespace vardel
