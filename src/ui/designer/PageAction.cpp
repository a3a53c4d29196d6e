/*
 * Holds the state of one action and tells of a change only if the state differs.
 */
#include "ui/designer/PageAction.h"

namespace vardel {

PageAction::PageAction(const QString &name, QObject *page)
    : QObject(page)
{
    setObjectName(name);
}

void PageAction::setState(const State &state)
{
    if (state == _state)
        return;
    _state = state;
    emit changed();
}

void PageAction::trigger()
{
    // Tested here, so that no caller can set off a disabled action.
    if (_state.isEnabled)
        emit triggered();
}

} // namespace vardel
