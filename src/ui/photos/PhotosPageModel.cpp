#include "ui/photos/PhotosPageModel.h"

#include "ui/photos/PhotosMenus.h"

namespace vardel {

PhotosPageModel::PhotosPageModel(QObject *parent)
    : DesignerPageModel(Photos, photosMenus(), parent)
{
}

void PhotosPageModel::onSession(bool)
{
    updateActions();
}

} // namespace vardel
