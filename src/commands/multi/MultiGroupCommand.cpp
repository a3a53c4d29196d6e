/*
 * Puts copies of the chosen elements into one new drop-in, which replaces them and is handed back
 * as the result.
 */
#include "commands/multi/MultiGroupCommand.h"

#include "model/elements/DropInElement.h"
#include "model/elements/Lists.h"

namespace vardel {

const CommandRow MultiGroupCommand::kRow
    = commandRow<MultiGroupCommand>("MultiGroupCommand", CommandGroup::Multi, "group_work");

ElementList MultiGroupCommand::work(const ElementList &set)
{
    if (set.size() == 1 && set.front()->type() == ElementType::DropIn)
        return set; // one group stays one
    const auto group = std::make_shared<DropInElement>();
    *group->elements() = cloneTree(set);
    // Runs after the copies are in, so that it finishes a filled drop-in, not an empty one.
    group->finalizeDropInCreation();
    replace(set, {group});
    return {group};
}

} // namespace vardel
