/*
 * Asks the user which pages a command should work on and returns them, an empty list standing for
 * no choice.
 */
#include "core/TextOf.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"
#include "ui/designer/DesignerPageModel.h"
#include "ui/designer/PagePicker.h"

#include <QPointer>

namespace vardel {

// One page for a command is shown at once, and may be a new one.
QCoro::Task<DrawingList> DesignerPageModel::selectDrawings(DrawingSelectArgs args)
{
    const QPointer self(this);
    const bool isOne = args.mode == DrawingSelectMode::Single;
    DrawingList choice = session()->job->drawings();
    std::erase_if(choice, [&](const auto &page) {
        // A single choice leaves out the page already shown; a multiple one leaves out
        // reference-only pages unless they are asked for.
        return isOne ? page.get() == drawing() : page->entity.isReferenceOnly && !args.includeReferenceOnly;
    });
    PagePicker pages(choice, !isOne);
    pages.title = args.title;
    pages.message = args.hint;
    co_await showDialog(isOne ? "PageChoiceDialog" : "PickPicturesDialog", pages);
    // The page may be gone after the wait, so self is tested first.
    if (!self || !pages.isConfirmed)
        co_return DrawingList{};
    DrawingList picked = pages.picked();
    if (!isOne)
        co_return picked;
    // Confirming without a pick means a new blank page.
    if (picked.empty())
        picked = {session()->job->createBlankDrawing()};
    if (!picked.front())
        co_return DrawingList{};
    showDrawing(*picked.front());
    co_return picked;
}

} // namespace vardel
