/*
 * Searches the drawing, nested elements included, for texts that equal the short name of an edge
 * style and removes them. The removals go through _changes; then the drawing is updated, the base
 * command runs, and the command for texts is started.
 */
#include "commands/label/LabelRemoveEdgeStyleCommand.h"

#include "model/elements/TextElement.h"
#include "model/entities/DrawingEntity.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "session/SessionContext.h"

namespace vardel {

const CommandRow LabelRemoveEdgeStyleCommand::kRow = commandRow<LabelRemoveEdgeStyleCommand>(
    "LabelRemoveEdgeStyleCommand", CommandGroup::Label, "line_style");

void LabelRemoveEdgeStyleCommand::removeLabels(const ElementList &elements, const ElementPtr &container)
{
    for (const ElementPtr &element : elements) {
        if (element->isDeleted)
            continue;
        // Children are handled before their container and are removed from it; at the top level
        // the container is null.
        if (const ElementList *children = element->elements())
            removeLabels(*children, element);
        const auto *label = as<TextElement>(element);
        const QString text = label ? label->text.trimmed() : QString();
        const auto isNamed = [&](const EdgeStyle &style) {
            // Case and outer blanks do not count: the text " ab " matches the short name "AB".
            return style.shortName.trimmed().compare(text, Qt::CaseInsensitive) == 0;
        };
        // Elements that are no texts end up with an empty text here, which would otherwise match a
        // blank short name.
        if (!text.isEmpty() && std::ranges::any_of(edgeStyleSet()->styles(), isNamed))
            _changes.remove(element, container);
    }
}

void LabelRemoveEdgeStyleCommand::executeCommand(bool)
{
    if (!isReadyToExecute())
        return;
    removeLabels(drawing()->elements, nullptr);
    drawingUpdate(DrawingChange::Geometry);
    TemplatingCommand::executeCommand(false);
    session().commands.createCommand("LabelTextCommand", true);
}

} // namespace vardel
