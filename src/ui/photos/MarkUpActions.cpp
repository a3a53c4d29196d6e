// The tools with which photos are marked up
#include "commands/photos/MarkUpPhotoCommand.h"
#include "ui/designer/ActionTable.h"

namespace vardel {

// Null while nothing or another command is running; the tools then do nothing and show as
// unchecked.
static std::shared_ptr<MarkUpPhotoCommand> markingUp(const DesignerPageModel &page)
{
    return std::dynamic_pointer_cast<MarkUpPhotoCommand>(page.running());
}

// The chosen tool lives in the command's "markupMode" setting alone. Clicking writes it and
// isChecked reads it back, so setting one tool unchecks the others without further bookkeeping.
// The command is looked up anew at each call, because these actions may outlive it.
static ActionCode tool(const char *name, PhotoMarkUpMode tool)
{
    ActionCode code{name, [tool](DesignerPageModel &page) {
                        if (const auto command = markingUp(page))
                            command->setSetting("markupMode", tool);
                    }};
    code.isChecked = [tool](DesignerPageModel &page) {
        const auto command = markingUp(page);
        return command && command->getSetting<PhotoMarkUpMode>("markupMode") == tool;
    };
    return code;
}

std::vector<ActionCode> markUpActions()
{
    return {
        tool("markUpPen", PhotoMarkUpMode::Pen),      tool("markUpHighlighter", PhotoMarkUpMode::Highlight),
        tool("markUpEraser", PhotoMarkUpMode::Erase), tool("markUpText", PhotoMarkUpMode::Text),
        tool("markUpArrow", PhotoMarkUpMode::Arrow),  tool("markUpStencil", PhotoMarkUpMode::Stencil)};
}

} // namespace vardel
