// What is told of the open job
#include "session/JobContext.h"
#include "session/Services.h"
#include "session/SessionContext.h"
#include "session/settings/AppSettings.h"
#include "ui/designer/ActionTable.h"
#include "ui/home/JobDialog.h"

namespace vardel {

using Page = DesignerPageModel;

// The dialog outlives this call: the page owns it as its parent, and closing deletes it.
static void editProperties(Page &page)
{
    page.services().settings.designer.set("uxJobProperties", true);
    auto *dialog = new JobDialog(page.services());
    dialog->setParent(&page);
    // deleteLater() waits for the event loop, so the dialog is not destroyed while it still emits
    // closed.
    QObject::connect(dialog, &JobDialog::closed, dialog, &QObject::deleteLater);
    dialog->edit(page.session());
}

static bool canEdit(const Page &page)
{
    // The session comes first, since without one there is no job to ask.
    return page.session() && page.session()->job->canTemplate();
}

std::vector<ActionCode> jobActions()
{
    return {{"jobProperties", editProperties, canEdit}};
}

} // namespace vardel
