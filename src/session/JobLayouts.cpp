/*
 * Holds the layouts of a job and decides which one is active. load() fills the list and sets the
 * active layout; afterwards the list is not left empty, since deleteLayout() puts a new first
 * layout where the last one was. A later change of the active layout goes through
 * layoutActivate(), which also ends or starts the editing of pieces to suit the layout that comes.
 * What happens is announced by the events of the session.
 */
#include "session/JobLayouts.h"

#include "session/JobContext.h"
#include "session/LayoutCommand.h"
#include "session/LayoutContext.h"
#include "session/PageWriter.h"
#include "session/SessionContext.h"
#include "storage/Layouts.h"

namespace vardel {

void JobLayouts::load(std::vector<LayoutEntity> layouts)
{
    for (LayoutEntity &layout : layouts) {
        if (layout.isReadable())
            addLayout(std::move(layout));
        else
            ++_unreadable;
    }
    // Also when none of the stored layouts was readable, so that front() below has a layout to
    // give.
    if (_list.empty())
        addFirst();
    _active = _list.front();
}

void JobLayouts::addFirst()
{
    LayoutEntity first;
    first.name = "Layout 1";
    first.willManufacturer = true;
    addLayout(std::move(first));
}

std::shared_ptr<LayoutContext> JobLayouts::addLayout(LayoutEntity layout)
{
    const auto context = std::make_shared<LayoutContext>(_job, std::move(layout));
    _list.push_back(context);
    emit _job.session.events.layoutAdded(context.get());
    return context;
}

QCoro::Task<bool> JobLayouts::deleteLayout(std::shared_ptr<LayoutContext> layout)
{
    if (layout->entity.isDeleted())
        co_return false; // a second tap
    // The session may end during the wait below. It is held weakly, and no member is touched again
    // until it is known to live.
    const auto session = _job.session.weak_from_this();
    layout->entity.status = EntityStatus::Deleted; // nothing more of it is stored
    // A layout that was never stored has no row to remove and leaves the list without waiting.
    if (layout->hasRow() && !_job.isMemoryOnly) {
        const QFuture<Response<>> removed = storeInTurn(
            [store = _job.session.store, id = layout->entity.id] { return layouts::remove(store, id); });
        co_await removed;
        if (session.expired())
            co_return false;
        if (const Response<> response = removed.result(); !response) {
            layout->entity.status = EntityStatus::Active;
            _job.notifyNotSaved(layout->entity.name, response);
            layout->saver.resume();
            co_return false;
        }
    }
    std::erase(_list, layout);
    if (_list.empty())
        addFirst();
    // Only after the erase, or front() could be the layout just deleted.
    if (layout == _active)
        layoutActivate(_list.front());
    _job.save();
    emit _job.session.events.layoutRemoved(layout.get());
    co_return true;
}

void JobLayouts::layoutActivate(const std::shared_ptr<LayoutContext> &layout)
{
    if (layout == _active)
        return;
    CommandFactory &commands = _job.session.commands;
    const auto command = commands.current();
    bool isNesting = dynamic_cast<LayoutCommand *>(command.get());
    if (isNesting) // it works on the layout that goes
        commands.cancelCommand();
    else if (!command) // on an empty layout there was nothing to edit
        isNesting = _active->entity.isEmpty() && _job.canNest();
    // Set before editPieces(), which judges by the active layout whether there is anything to
    // edit.
    _active = layout;
    _active->updateValidation();
    _active->updateThumbnail();
    emit _job.session.events.layoutActivated(_active.get());
    if (isNesting)
        editPieces();
}

void JobLayouts::editPieces()
{
    CommandFactory &commands = _job.session.commands;
    if (!_active || _active->entity.isEmpty())
        commands.cancelCommand();
    else
        commands.createCommand("ShapeEditCommand", true);
}

} // namespace vardel
