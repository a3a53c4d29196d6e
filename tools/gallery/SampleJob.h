/*
 * Holds a complete session and the models that QML reads from it as properties. The members are
 * built in the order of their declaration, from the database and settings through the services to
 * the session and its models, and are destroyed in reverse, so that order is part of how the class
 * works.
 */
#pragma once

#include "cloud/Cloud.h"
#include "hardware/HardwareManager.h"
#include "session/Services.h"
#include "session/SessionContext.h"
#include "session/TaskQueue.h"
#include "session/settings/AppSettings.h"
#include "session/settings/UserSettings.h"
#include "storage/Database.h"
#include "ui/Shell.h"
#include "ui/designer/LayoutListModel.h"
#include "ui/designer/SlabPicker.h"
#include "ui/photos/PhotoPageChoice.h"
#include "ui/photos/PhotoPicker.h"

namespace vardel {

// A job that is stored nowhere: the gallery shows its pages, layouts, slabs and photos.
class SampleJob : public QObject
{
    Q_OBJECT
    Q_PROPERTY(QObject *pages READ pages CONSTANT)
    Q_PROPERTY(QObject *layouts READ layouts CONSTANT)
    Q_PROPERTY(QObject *slabs READ slabs CONSTANT)
    Q_PROPERTY(QObject *photoPage READ photoPage CONSTANT)
    Q_PROPERTY(QObject *photos READ photos CONSTANT)
public:
    explicit SampleJob(int pages, bool isDark);

    // These pointers stay owned by this object, which therefore has to outlive the QML that uses
    // them. They do not change after the constructor, as CONSTANT promises.
    QObject *pages() { return &_pages; }
    QObject *layouts() { return &_layouts; }
    QObject *slabs() { return _slabs.get(); }
    QObject *photoPage() { return &_photoPage; }
    QObject *photos() { return _photos.get(); }

private:
    Database _db{QString()}; // never opened
    AppSettings _settings;
    UserSettings _userSettings;
    Cloud _cloud{QUrl()}; // never asked
    HardwareManager _hardware;
    TaskQueue _work;
    // Built from the members above it, which have to stay declared before it.
    Services _services{{Store(_db), _settings, _userSettings, {}}, _cloud, _hardware, _work};
    Shell _shell{_services};
    Designer _designer;
    std::shared_ptr<SessionContext> _session;
    PagePicker _pages;
    LayoutListModel _layouts;
    PhotoPageChoice _photoPage;
    // Both pickers need an open job when they are made, so the constructor creates them late; the
    // other models are members that get their data afterwards.
    std::unique_ptr<SlabPicker> _slabs;
    std::unique_ptr<PhotoPicker> _photos;
};

} // namespace vardel
