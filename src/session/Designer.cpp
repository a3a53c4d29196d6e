/*
 * Answers for a session without a page: the questions below complete at once with an empty, null
 * or false value.
 */
#include "session/Designer.h"

#include "core/TextOf.h"

namespace vardel {

PromptText PromptText::yesNo(const QString &title, const QString &text)
{
    PromptText question(title, text, textOf("Button_Yes"), textOf("Button_No"));
    // The constructor has just set it, as there is a second answer; a yes-or-no question needs no
    // third way out.
    question.canBeCancelled = false;
    return question;
}

Designer &Designer::headless()
{
    // Built on the first call and then shared; it has no fields, so its users cannot disturb one
    // another.
    static Designer headless;
    return headless;
}

std::vector<HitResult> Designer::hit(const HitRequest &)
{
    return {};
}

QCoro::Task<PopupResult> Designer::prompt(PromptText)
{
    co_return PopupResult::None;
}

QCoro::Task<DrawingList> Designer::selectDrawings(DrawingSelectArgs)
{
    co_return DrawingList{};
}

QCoro::Task<LayoutChoice> Designer::layoutAssistant()
{
    co_return LayoutChoice{};
}

QCoro::Task<QString> Designer::selectSlab()
{
    co_return QString();
}

QCoro::Task<QUuid> Designer::selectDropIn()
{
    co_return QUuid();
}

QCoro::Task<EdgeStyleChoice> Designer::replaceEdgeStyles(bool)
{
    co_return EdgeStyleChoice{};
}

QCoro::Task<bool> Designer::photos(PhotoAction)
{
    co_return false;
}

} // namespace vardel
