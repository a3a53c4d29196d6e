#include "ui/photos/PhotosPageModel.h"

#include "session/DesignCommand.h"
#include "session/SessionContext.h"
#include "ui/photos/PhotosMenus.h"

namespace vardel {

PhotosPageModel::PhotosPageModel(QObject *parent)
    : DesignerPageModel(Photos, photosMenus(), parent)
{
}

void PhotosPageModel::onSession(bool)
{
    connect(
        &session()->events, &SessionEvents::commandParameterChanged, this, &PhotosPageModel::updateActions);
    updateActions();
}

} // namespace vardel
