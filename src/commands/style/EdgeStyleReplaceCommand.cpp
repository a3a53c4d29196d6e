/*
 * The dialog yields a map from old to new edge styles. replace() collects the elements concerned
 * together with both styles, across the pages chosen, and restyle() then applies that list; undo()
 * and redo() run the same list backwards and forwards. Afterwards the command for revising single
 * edges starts, even when nothing was replaced.
 */
#include "commands/style/EdgeStyleReplaceCommand.h"

#include "core/TextOf.h"
#include "model/elements/Element.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"

namespace vardel {

std::span<const SettingRow> EdgeStyleReplaceCommand::settingRows()
{
    static const SettingRow rows[] = {{"jobMode", false}};
    return rows;
}

const CommandRow EdgeStyleReplaceCommand::kRow
    = commandRow<EdgeStyleReplaceCommand>("EdgeStyleReplaceCommand", CommandGroup::Style, "find_replace");

void EdgeStyleReplaceCommand::executeCommand(bool)
{
    await([this]() -> QCoro::Task<> {
        const EdgeStyleChoice choice = co_await designer().replaceEdgeStyles(getSetting<bool>("jobMode"));
        if (!isCurrent())
            co_return;
        _choice = choice;
        if (!_choice.replacements.isEmpty())
            replace();
        session().commands.createCommand("EdgeStyleReviseCommand", true);
    });
}

void EdgeStyleReplaceCommand::replace()
{
    for (const auto &page : jobContext()->drawings())
        if (!_choice.isForThisPage || page.get() == drawingContext())
            collect(page->entity.id, page->entity.elements);
    if (_restyled.empty())
        return notifyInformation(textOf("EdgeStyleReplaceCommand_Error"));
    // The list is complete before anything changes, so with 1 to 2 and 2 to 3 an element of style
    // 1 ends up as 2, not 3.
    restyle(&Restyled::before, &Restyled::after);
    drawingUpdate(DrawingChange::Geometry);
    notifyInformation(textOf("EdgeStyleReplaceCommand_Replaced"));
    TemplatingCommand::executeCommand(false);
}

void EdgeStyleReplaceCommand::collect(QUuid page, const ElementList &elements)
{
    for (const ElementPtr &element : elements) {
        if (element->isDeleted)
            continue;
        const auto style = _choice.replacements.constFind(element->edgeStyle);
        if (style != _choice.replacements.cend() && *style != element->edgeStyle)
            _restyled.push_back({page, element, element->edgeStyle, *style});
        // Children are looked at even if their parent keeps its style.
        if (const ElementList *children = element->elements())
            collect(page, *children);
    }
}

// The two member pointers set the direction. With before 1 and after 2, an element that was given
// 5 in between fails the comparison, so undo leaves it at 5.
void EdgeStyleReplaceCommand::restyle(int Restyled::*from, int Restyled::*to) const
{
    QSet<QUuid> changed;
    for (const Restyled &each : _restyled)
        if (each.element->edgeStyle == each.*from) {
            each.element->edgeStyle = each.*to;
            // This is a set, so a page with many changed elements is updated and saved once.
            changed.insert(each.page);
        }
    for (const auto &page : jobContext()->drawings()) {
        if (page.get() == drawingContext() || !changed.contains(page->entity.id))
            continue; // the page shown is updated with the command
        if (page->adornments)
            page->geometryChanged();
        else
            page->updateThumbnail();
        page->save();
    }
}

void EdgeStyleReplaceCommand::undo()
{
    restyle(&Restyled::after, &Restyled::before);
    notifyInformation(textOf("EdgeStyleReplaceCommand_Restored"));
    TemplatingCommand::undo();
}

void EdgeStyleReplaceCommand::redo()
{
    restyle(&Restyled::before, &Restyled::after);
    notifyInformation(textOf("EdgeStyleReplaceCommand_Replaced"));
    TemplatingCommand::redo();
}

LogProperties EdgeStyleReplaceCommand::parameters() const
{
    LogProperties pairs;
    // The size so far numbers the keys: the first pair is edgeStyleMapFromTo0, with a value such
    // as "3, 7" for old and new.
    for (auto it = _choice.replacements.begin(); it != _choice.replacements.end(); ++it)
        pairs.append(
            {"edgeStyleMapFromTo" + QString::number(pairs.size()), QString("%1, %2").arg(it.key()).arg(*it)});
    pairs.emplaceBack("isDrawingOnly", _choice.isForThisPage ? "True" : "False");
    return pairs;
}

} // namespace vardel
