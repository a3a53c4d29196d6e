/*
 * Replaces the containers in the set with clones of their members. Elements without members stay
 * untouched and are not part of the returned set.
 */
#include "commands/multi/MultiUngroupCommand.h"

#include "model/elements/Lists.h"

namespace vardel {

const CommandRow MultiUngroupCommand::kRow
    = commandRow<MultiUngroupCommand>("MultiUngroupCommand", CommandGroup::Multi, "workspaces");

ElementList MultiUngroupCommand::work(const ElementList &set)
{
    ElementList containers, members;
    for (const ElementPtr &element : set)
        if (element->elements()) {
            containers.push_back(element);
            // Clones go onto the page, so the container keeps its own members.
            const ElementList copies = cloneTree(*element->elements());
            members.insert(members.end(), copies.begin(), copies.end());
        }
    replace(containers, members);
    return _changes.added();
}

} // namespace vardel
