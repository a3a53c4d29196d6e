#pragma once

#include "session/TemplatingCommand.h"

namespace vardel {

// Base of the commands that work on a set of whole elements. Each takes the set over from the one before it;
// without one the user chooses a set first.
class SetCommand : public TemplatingCommand
{
public:
    using TemplatingCommand::TemplatingCommand;

    void initializeWithPreviousCommand(DesignCommand *previous) override;
    void executeCommand(bool shouldContinue) override; // once the set was changed
    ElementList set() const; // what is left of it: an undo can have taken some away

protected:
    bool isInSet(const Element &element) const; // itself, or within one of its containers
    // Where elements of both meet, a tap means the one that the step asks for.
    void preferHits(std::vector<HitResult> &hits, bool inSet) const;

    void changeSet(const std::function<void(Element &)> &change);
    void continueWith(const char *command, const ElementList &set) const;

    LogProperties parameters() const override { return buildParameterList("element", _selectedElements); }
};

// Base of those that need nothing but the set: they do their work at once, and the user chooses the next set.
class SetWorkCommand : public SetCommand
{
public:
    using SetCommand::SetCommand;

    bool isAutoRun() const override { return true; }
    bool isReadyToExecute() const override { return !set().empty(); }
    void executeCommand(bool) override;

protected:
    virtual ElementList work(const ElementList &set) = 0; // answers what is chosen afterwards
    void replace(const ElementList &old, const ElementList &with);
};

} // namespace vardel
