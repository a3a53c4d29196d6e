#pragma once

#include "model/entities/LayoutEntity.h"

#include <QCoroTask>

namespace vardel {

class JobContext;
class LayoutContext;
using LayoutList = std::vector<std::shared_ptr<LayoutContext>>;

// The layouts of the open job and the one shown.
class JobLayouts
{
public:
    explicit JobLayouts(JobContext &job)
        : _job(job)
    {
    }

    const LayoutList &list() const { return _list; }
    const std::shared_ptr<LayoutContext> &active() const { return _active; } // or null
    int unreadable() const { return _unreadable; } // that are not opened and keep their stored text

    void load(std::vector<LayoutEntity> layouts); // a job without any gets one to begin with

    std::shared_ptr<LayoutContext> addLayout(LayoutEntity layout); // stored with its first change
    // Once what is being stored is done. The user is told when it failed. In place of the one shown the
    // first one is shown.
    QCoro::Task<bool> deleteLayout(std::shared_ptr<LayoutContext> layout);
    void layoutActivate(const std::shared_ptr<LayoutContext> &layout);
    void editPieces(); // by the command that rests on their page; an empty layout has no use for it

private:
    void addFirst();

    JobContext &_job;
    LayoutList _list;
    std::shared_ptr<LayoutContext> _active;
    int _unreadable = 0;
};

} // namespace vardel
