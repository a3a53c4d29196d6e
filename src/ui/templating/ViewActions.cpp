// What the canvas shows
#include "session/Services.h"
#include "session/Worker.h"
#include "session/settings/AppSettings.h"
#include "ui/designer/ActionTable.h"
#include "ui/templating/ShownEdgeStyles.h"
#include "ui/templating/TemplatingPageModel.h"

#include <QPointer>

namespace vardel {

using Page = TemplatingPageModel;

static void chooseShownEdgeStyles(Page &page)
{
    start("shown edge styles", [self = QPointer(&page)]() -> QCoro::Task<> {
        // The dialog works on this local object. It lives in the frame of the coroutine, which
        // stays alive while the co_await below waits, so the dialog has to be awaited and not just
        // started.
        ShownEdgeStyles styles(self->edgeStyles(), self->services().settings.designerTemplate);
        co_await self->showDialog("ShownEdgeStylesDialog", styles);
    });
}

std::vector<ActionCode> viewActions()
{
    return {{"viewEdgeStyles", chooseShownEdgeStyles, &Page::isOpen}};
}

} // namespace vardel
