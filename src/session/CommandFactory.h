#pragma once

#include "session/CommandRow.h"

#include <QString>
#include <memory>
#include <span>

namespace vardel {

class DesignCommand;
struct QuickAction;
class SessionContext;

// Makes the commands of a session by their type names and knows the running one.
class CommandFactory
{
public:
    CommandFactory(SessionContext &session, std::span<const CommandRow> table);
    ~CommandFactory();

    // By value: a command that replaces itself lives on until the call on it has ended.
    std::shared_ptr<DesignCommand> current() const { return _current; }
    std::shared_ptr<DesignCommand> previous() const { return _previous; }

    // isNewWork: the user begins something else, so the traces of unfinished work go first.
    std::shared_ptr<DesignCommand> createCommand(const QString &type, bool isNewWork = false);
    std::shared_ptr<DesignCommand> createQuickAction(const QuickAction &action); // null: nothing has changed
    // Resuming a command where an undo or redo left it.
    std::shared_ptr<DesignCommand> createCommandClone(DesignCommand &command) const;
    void createCommandAndActivate(std::shared_ptr<DesignCommand> command);
    void cancelCommand();
    void removePartials(); // the steps of unfinished work can no longer be undone

    const CommandRow *find(const QString &type) const; // null for an unknown name

private:
    std::shared_ptr<DesignCommand> make(const QString &type) const;
    void replaceCurrent(std::shared_ptr<DesignCommand> command);
    void endWork(); // before the user begins something else
    void removeCapturedPoints();

    SessionContext &_session;
    const std::span<const CommandRow> _table;
    std::shared_ptr<DesignCommand> _current, _previous;
};

} // namespace vardel
