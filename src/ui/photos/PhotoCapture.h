#pragma once

#include "ui/photos/CameraFeed.h"
#include "ui/photos/PhotoPageChoice.h"

#include <QCoroTask>
#include <QVariantList>

namespace vardel {

class PhotoContext;
class Shell;

// What the dialog for taking photos shows: the camera, the page of the next photos, and those taken so far.
class PhotoCapture : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("for one dialog")
    Q_PROPERTY(vardel::CameraFeed *camera READ camera CONSTANT)
    Q_PROPERTY(vardel::PhotoPageChoice *page READ page CONSTANT)
    Q_PROPERTY(QVariantList photos READ photos NOTIFY changed) // their pictures, the latest last
    Q_PROPERTY(QString title READ title NOTIFY changed) // in place of the picture; empty: there is one
    Q_PROPERTY(QString hint READ hint NOTIFY changed)
    Q_PROPERTY(bool isBusy READ isBusy NOTIFY changed)
    Q_PROPERTY(bool canClose READ canClose NOTIFY changed)
    Q_PROPERTY(bool canShoot READ canShoot NOTIFY changed)
public:
    PhotoCapture(const std::shared_ptr<SessionContext> &session, Shell &shell, CameraAccess access = {});
    ~PhotoCapture() override;

    CameraFeed *camera() { return &_camera; }
    PhotoPageChoice *page() { return &_page; }
    QVariantList photos() const;
    int count() const { return int(_taken.size()); }
    QString title() const;
    QString hint() const;
    bool isBusy() const;
    bool canClose() const { return _camera.status() != CameraFeed::Loading; }
    bool canShoot() const { return _camera.source() && !_isShooting; }

    Q_INVOKABLE void shoot();
    QCoro::Task<> whenStored(); // the latest shot, unless the camera doesn't answer

signals:
    void changed();
    void shot(); // a photo is on its way to the job

private:
    void store(const QImage &shot);
    void endShot(const QString &failure);

    const std::shared_ptr<SessionContext> _session;
    Shell &_shell;
    CameraFeed _camera;
    PhotoPageChoice _page;
    QUuid _pageId; // of the next photo; null: none
    std::vector<std::shared_ptr<PhotoContext>> _taken;
    bool _isShooting = false;
    QString _failure; // of the latest shot
};

} // namespace vardel
