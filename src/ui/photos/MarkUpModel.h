#pragma once

#include "ui/designer/DesignerPageModel.h"
#include "ui/designer/PictureList.h"

#include <QQmlPropertyMap>
#include <QSet>

namespace vardel {

class MarkUpPhotoCommand;
class PhotoContext;

// The photos of the job while one of them is marked up, in the job's order, and what is known of that one.
class MarkUpModel : public PictureList
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(vardel::DesignerPageModel *page READ page WRITE setPage NOTIFY pageChanged)
    Q_PROPERTY(bool isRunning READ isRunning NOTIFY photoChanged)
    Q_PROPERTY(std::shared_ptr<vardel::PhotoContext> photo READ photo NOTIFY photoChanged)
    // Of that photo: name, page, time, author and notes
    Q_PROPERTY(QVariantMap facts READ facts NOTIFY photoChanged)
    // Those of the command, by their keys. What QML writes is stored.
    Q_PROPERTY(QQmlPropertyMap *settings READ settings CONSTANT)
public:
    enum Tool { None, Pen, Highlight, Erase, Text, Arrow, Stencil }; // values of the setting "markupMode"
    Q_ENUM(Tool)

    explicit MarkUpModel(QObject *parent = nullptr);

    DesignerPageModel *page() const { return _page; }
    void setPage(DesignerPageModel *page);

    bool isRunning() const { return photo() != nullptr; }
    std::shared_ptr<PhotoContext> photo() const; // null while nothing is marked up
    QVariantMap facts() const;
    QQmlPropertyMap *settings() { return &_settings; }
    Q_INVOKABLE void choose(int row);

    int rowCount(const QModelIndex & = {}) const override { return int(_photos.size()); }
    QVariant data(const QModelIndex &index, int role) const override;

signals:
    void pageChanged();
    void photoChanged();

private:
    std::shared_ptr<MarkUpPhotoCommand> command() const;
    void followSession();
    void reload();
    void select(const std::shared_ptr<PhotoContext> &photo);
    void showCommand();
    void showSetting(const QString &key);

    QPointer<DesignerPageModel> _page;
    std::vector<std::shared_ptr<PhotoContext>> _photos;
    mutable QSet<const PhotoContext *> _asked; // for their thumbnails, which some don't have
    QQmlPropertyMap _settings;
};

} // namespace vardel
