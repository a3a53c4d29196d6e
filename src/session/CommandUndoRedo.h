#pragma once

#include <memory>
#include <vector>

namespace vardel {

class DesignCommand;

// The executed commands of one page or layout. A capture leaves a partial entry for each measured point, so
// that undo and redo resume it where it stood.
class CommandUndoRedo
{
public:
    using Stack = std::vector<std::shared_ptr<DesignCommand>>; // the newest last

    void addUndo(std::shared_ptr<DesignCommand> command);
    bool undo();
    bool redo();
    bool canUndo() const;
    bool canRedo() const { return !_redo.empty(); }
    bool canUndoStep() const;
    bool canRedoStep() const;
    void resetRedo() { _redo.clear(); }
    void resetAll();
    bool removePartials(); // false: there were none

    const Stack &undoCommands() const { return _undo; }
    const Stack &redoCommands() const { return _redo; }

private:
    void resumeAfterUndo(DesignCommand &undone);
    void resumeAfterRedo(DesignCommand &redone);

    Stack _undo, _redo;
};

} // namespace vardel
