#pragma once

#include "ui/designer/DesignerPageModel.h"
#include "ui/photos/PhotoPicker.h"

#include <QQmlPropertyMap>

namespace vardel {

class MarkUpPhotoCommand;

// The photo that is marked up, among those of the job, and the settings of the tools.
class MarkUpModel : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(vardel::DesignerPageModel *page READ page WRITE setPage NOTIFY pageChanged)
    Q_PROPERTY(vardel::PhotoPicker *photos READ photos NOTIFY photosChanged) // null until the job is open
    Q_PROPERTY(bool isRunning READ isRunning NOTIFY photoChanged)
    Q_PROPERTY(std::shared_ptr<vardel::PhotoContext> photo READ photo NOTIFY photoChanged)
    // Of that photo: name, page, hasPagePicture, pagePicture, time, author and notes
    Q_PROPERTY(QVariantMap facts READ facts NOTIFY photoChanged)
    // Those of the command, by their keys. What QML writes is stored.
    Q_PROPERTY(QQmlPropertyMap *settings READ settings CONSTANT)
public:
    enum Tool { None, Pen, Highlight, Erase, Text, Arrow, Stencil }; // values of the setting "markupMode"
    Q_ENUM(Tool)

    explicit MarkUpModel(QObject *parent = nullptr);

    DesignerPageModel *page() const { return _page; }
    void setPage(DesignerPageModel *page);

    PhotoPicker *photos() const { return _photos.get(); }
    bool isRunning() const { return photo() != nullptr; }
    std::shared_ptr<PhotoContext> photo() const; // null while nothing is marked up
    QVariantMap facts() const;
    QQmlPropertyMap *settings() { return &_settings; }
    Q_INVOKABLE void choose(int row);

signals:
    void pageChanged();
    void photosChanged();
    void photoChanged();

private:
    std::shared_ptr<MarkUpPhotoCommand> command() const;
    void followSession();
    void listPhotos();
    void select(const std::shared_ptr<PhotoContext> &photo);
    void showCommand();
    void showSetting(const QString &key);

    QPointer<DesignerPageModel> _page;
    std::unique_ptr<PhotoPicker> _photos; // in the order of the job
    QQmlPropertyMap _settings;
};

} // namespace vardel
