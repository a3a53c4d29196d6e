#pragma once

#include "ui/designer/DesignerPageModel.h"
#include "ui/photos/PhotoBrowser.h"
#include "ui/photos/PhotoProperties.h"

namespace vardel {

// The page of the photos that were taken at the site. It has no canvas: one browses the photos, and all else
// is a command that leads back there.
class PhotosPageModel : public DesignerPageModel
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(vardel::PhotoBrowser *photos READ photos NOTIFY photosChanged) // null until the job is open
    Q_PROPERTY(vardel::PhotoProperties *properties READ properties CONSTANT)
    Q_PROPERTY(bool isMarkingUp READ isMarkingUp NOTIFY commandChanged)
    Q_PROPERTY(bool isBrowsing READ isBrowsing NOTIFY commandChanged) // not while photos come in
    Q_PROPERTY(
        QString emptyText READ emptyText NOTIFY photosChanged) // in place of photos; empty: there are some
    Q_PROPERTY(QStringList orders READ orders CONSTANT) // by which photos are sorted
    Q_PROPERTY(QStringList groupings READ groupings CONSTANT)
    Q_PROPERTY(bool isSyncing READ isSyncing NOTIFY syncChanged) // the photos of this job
    Q_PROPERTY(bool canSync READ canSync NOTIFY syncChanged)
public:
    explicit PhotosPageModel(QObject *parent = nullptr);

    CommandUndoRedo *undoRedo() const override { return nullptr; } // nothing is undone here
    using DesignerPageModel::photos;
    PhotoBrowser *photos() const { return _photos.get(); }
    PhotoProperties *properties() { return &_properties; }
    bool isMarkingUp() const;
    bool isBrowsing() const;
    QString emptyText() const;
    static QStringList orders();
    static QStringList groupings();
    bool isSyncing() const;
    bool canSync() const;

    Q_INVOKABLE void sync();
    Q_INVOKABLE void selectAll(); // or none, in turn
    bool hasPhotos() const;
    bool hasSelection() const { return _photos && _photos->pickedCount(); }

signals:
    void photosChanged();
    void syncChanged();

private:
    void onSession(bool isTakenOver) override;
    void onCommand(DesignCommand *command);
    void onSelection();
    void rest() override; // browses, unless something runs
    void load();
    bool isInUse(QUuid photo) const override;

    std::unique_ptr<PhotoBrowser> _photos;
    PhotoProperties _properties;
    Response<> _loaded; // how reading them ended
    bool _isLoading = true;
};

} // namespace vardel
