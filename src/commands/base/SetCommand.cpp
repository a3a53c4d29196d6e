/*
 * Passes a set of chosen elements from command to command and gathers what is done to them in
 * _changes. A command first takes over what is still live of the set before it, and executes only
 * once _changes holds something. Commands that do their work at once then hand the resulting set
 * to a MultiSelectCommand.
 */
#include "commands/base/SetCommand.h"

#include "core/Geometry.h"
#include "model/entities/DrawingEntity.h"
#include "session/SessionContext.h"

namespace vardel {

void SetCommand::initializeWithPreviousCommand(DesignCommand *previous)
{
    const auto *before = dynamic_cast<const SetCommand *>(previous);
    const ElementList taken = before ? before->set() : ElementList();
    // Something was chosen before, but none of it is live any more, so the user has to choose
    // anew. A set that was empty from the start does not count as lost.
    const bool isLost = before && taken.empty() && !before->selectedElements().isEmpty();
    if (!previous || isLost)
        session().commands.createCommand("MultiSelectCommand", true);
    else
        selectionAddElements(taken);
}

void SetCommand::executeCommand(bool shouldContinue)
{
    if (!_changes.isEmpty())
        TemplatingCommand::executeCommand(shouldContinue);
}

ElementList SetCommand::set() const
{
    ElementList live;
    for (const DesignElementWrapper &entry : _selectedElements)
        if (entry.element && !entry.element->isDeleted)
            live.push_back(entry.element);
    return live;
}

static bool holds(const Element &whole, const Element &part)
{
    const ElementList *members = whole.elements();
    return &whole == &part || (members && std::ranges::any_of(*members, [&](const ElementPtr &each) {
                                   return holds(*each, part);
                               }));
}

bool SetCommand::isInSet(const Element &element) const
{
    return std::ranges::any_of(_selectedElements, [&](const auto &entry) {
        return entry.element && holds(*entry.element, element);
    });
}

void SetCommand::preferHits(std::vector<HitResult> &hits, bool inSet) const
{
    const auto nearest = std::ranges::min_element(hits, {}, &HitResult::sumOfDistances);
    if (nearest == hits.end())
        return;
    const auto isMeant = [&](const HitResult &hit) { return isInSet(*hit.element) == inSet; };
    const auto isAsNear = [best = *nearest](const HitResult &hit) {
        // Without a valid point in the nearest hit, only the distances can be compared.
        return best.point.isValid()
            ? hit.point.closeTo(best.point, geometry::kDoublePointDistanceEqualityTolerance)
            : hit.distance - best.distance <= geometry::kDoublePointDistanceEqualityTolerance;
    };
    // One hit of the kind asked for must be as near as the nearest; otherwise the list stays
    // whole, and a tap clearly on the other kind still counts.
    if (std::ranges::any_of(hits, [&](const HitResult &hit) { return isAsNear(hit) && isMeant(hit); }))
        std::erase_if(hits, [&](const HitResult &hit) { return !isMeant(hit); });
}

void SetCommand::changeSet(const std::function<void(Element &)> &change)
{
    for (const ElementPtr &element : set()) {
        // Each element is entered in _changes before it is altered; without an entry
        // executeCommand() would do nothing.
        _changes.modify(element);
        change(*element);
    }
    drawingUpdate(DrawingChange::GeometryBounds);
}

void SetCommand::continueWith(const char *command, const ElementList &set) const
{
    if (const auto next = session().commands.createCommand(command, true)) {
        // Whatever the new command already holds gives way, so that it starts with just this set.
        next->selectionClear(false);
        next->selectionAddElements(set);
    }
}

void SetWorkCommand::executeCommand(bool)
{
    if (!isReadyToExecute() || !drawing())
        return;
    // The set is read before work(), which may remove elements that set() would then leave out.
    const ElementList before = set(), chosen = work(before);
    if (_changes.isEmpty()) // as after the second of two hasty taps
        return continueWith("MultiSelectCommand", before);
    drawingUpdate(DrawingChange::GeometryBounds);
    TemplatingCommand::executeCommand(false);
    continueWith("MultiSelectCommand", chosen);
}

// Needs a drawing: executeCommand() makes sure of one before it calls work().
void SetWorkCommand::replace(const ElementList &old, const ElementList &with)
{
    for (const ElementPtr &element : old)
        _changes.remove(element);
    for (const ElementPtr &element : with)
        _changes.add(*drawing(), element);
}

} // namespace vardel
