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

Response<> JobLayouts::waitUntilSaved() const
{
    Response<> result;
    for (const auto &layout : _list)
        if (const Response<> response = layout->waitUntilSaved(); !response)
            result = response;
    return result;
}

std::shared_ptr<LayoutContext> JobLayouts::addLayout(LayoutEntity layout)
{
    const auto context = std::make_shared<LayoutContext>(_job, std::move(layout));
    _list.push_back(context);
    emit _job.session.events.layoutAdded(context.get());
    return context;
}

bool JobLayouts::deleteLayout(const std::shared_ptr<LayoutContext> &layout)
{
    const auto context = layout; // the caller's may be the one in the list
    const QUuid id = context->entity.id;
    if (!id.isNull() && !_job.isMemoryOnly) {
        waitForStoredPages(); // a late save would bring the row back
        const Store &store = _job.session.store;
        const Response<> removed = storeAtOnce(store, [&] { return layouts::remove(store, id); });
        _job.notifyNotSaved(context->entity.name, removed);
        if (!removed)
            return false;
    }
    context->entity.status = EntityStatus::Deleted;
    const auto place = std::ranges::find(_list, context) - _list.begin();
    std::erase(_list, context);
    if (_list.empty())
        addFirst();
    if (context == _active)
        layoutActivate(_list[std::min(std::size_t(place), _list.size() - 1)]);
    _job.save();
    emit _job.session.events.layoutRemoved(context.get());
    return true;
}

void JobLayouts::layoutActivate(const std::shared_ptr<LayoutContext> &layout)
{
    if (layout == _active)
        return;
    CommandFactory &commands = _job.session.commands;
    const bool isNesting = dynamic_cast<LayoutCommand *>(commands.current().get());
    if (isNesting) // it works on the layout that goes
        commands.cancelCommand();
    _active = layout;
    _active->updateValidation();
    _active->updateThumbnail();
    emit _job.session.events.layoutActivated(_active.get());
    if (isNesting)
        commands.createCommand("ShapeEditCommand");
}

} // namespace vardel
