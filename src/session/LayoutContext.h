#pragma once

#include "model/entities/LayoutEntity.h"
#include "session/CommandUndoRedo.h"
#include "session/LayoutIssues.h"
#include "session/LayoutSummary.h"
#include "session/RecordSaver.h"

#include <QFuture>
#include <QImage>
#include <stop_token>

namespace vardel {

class EdgeStyleSetEntity;
class JobContext;

// After reading, on any thread: works out what is not stored of the pieces, and numbers slabs and pieces. A
// layout with a piece that has no outline counts as unreadable then.
void completeLayout(
    LayoutEntity &layout, const EdgeStyleSetEntity &styles, const std::function<bool(QUuid)> &isPageOfJob);

// One open layout: the stored one, whose pieces are complete, with what the program knows about it while it
// is open.
class LayoutContext : public std::enable_shared_from_this<LayoutContext>
{
public:
    LayoutContext(JobContext &job, LayoutEntity entity); // complete
    ~LayoutContext();

    JobContext &job;
    LayoutEntity entity;
    RecordSaver saver;
    CommandUndoRedo undoRedo;
    QImage thumbnail;
    quint64 changes = 0; // of slabs and pieces: tells a worker's result that comes too late

    const LayoutSummary &summary(); // as of the latest validation
    const LayoutIssues &issues() const { return _issues; }
    bool hasIssues() const { return !_issues.seamedShapesWithIssues().empty(); }

    void save(LayoutChange change = LayoutChange::Properties); // after every change; returns at once
    bool hasRow() const { return _hasRow; } // else nothing of it was stored yet

    void processLayoutChange(LayoutChange change); // numbers, marks and figures, as far as it touches them
    void updateValidation(); // marks and figures
    void updateThumbnail();
    void resetSlabLayouts();

private:
    QFuture<Response<>> store(std::stop_token isSuperseded);
    QFuture<QImage> paintInBackground();

    LayoutIssues _issues;
    std::optional<LayoutSummary> _summary;
    bool _hasRow;
};

} // namespace vardel
