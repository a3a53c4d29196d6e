/*
 * Looks up an action's code by its name, among those that fit the page.
 */
#include "ui/designer/ActionTable.h"

namespace vardel {

const ActionCode *findActionCode(const char *name, const DesignerPageModel &page)
{
    for (const ActionCode &code : actionCodes())
        if (!qstrcmp(code.name, name) && code.fits(page))
            return &code;
    return nullptr;
}

} // namespace vardel
