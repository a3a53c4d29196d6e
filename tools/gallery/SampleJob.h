#pragma once

#include "session/SessionContext.h"
#include "session/settings/AppSettings.h"
#include "session/settings/UserSettings.h"
#include "storage/Database.h"
#include "ui/designer/LayoutListModel.h"
#include "ui/designer/SlabPicker.h"
#include "ui/photos/PhotoPageChoice.h"

namespace vardel {

// A job that is stored nowhere: the gallery shows its pages, layouts and slabs.
class SampleJob : public QObject
{
    Q_OBJECT
    Q_PROPERTY(QObject *pages READ pages CONSTANT)
    Q_PROPERTY(QObject *layouts READ layouts CONSTANT)
    Q_PROPERTY(QObject *slabs READ slabs CONSTANT)
    Q_PROPERTY(QObject *photoPage READ photoPage CONSTANT)
public:
    explicit SampleJob(int pages, bool isDark);

    QObject *pages() { return &_pages; }
    QObject *layouts() { return &_layouts; }
    QObject *slabs() { return _slabs.get(); }
    QObject *photoPage() { return &_photoPage; }

private:
    Database _db{QString()}; // never opened
    AppSettings _settings;
    UserSettings _userSettings;
    Designer _designer;
    std::shared_ptr<SessionContext> _session;
    PagePicker _pages;
    LayoutListModel _layouts;
    PhotoPageChoice _photoPage;
    std::unique_ptr<SlabPicker> _slabs;
};

} // namespace vardel
