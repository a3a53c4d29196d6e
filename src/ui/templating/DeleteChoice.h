#pragma once

#include "session/JobContext.h"
#include "ui/designer/PagePicker.h"

namespace vardel {

// Which pages to delete. The job goes with all of them, unless it has something that only a later version of
// the program can read.
class DeleteChoice : public PagePicker
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("for one dialog")
    Q_PROPERTY(bool takesJob READ takesJob NOTIFY pickedChanged)
public:
    explicit DeleteChoice(const JobContext &job)
        : PagePicker(job.drawings())
        , _canTakeJob(!job.hasUnreadable())
    {
    }
    bool takesJob() const { return _canTakeJob && pickedCount() == count(); }

private:
    bool _canTakeJob;
};

} // namespace vardel
