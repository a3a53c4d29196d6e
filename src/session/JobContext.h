#pragma once

#include "model/bootstrap/CompanyBootstrap.h"
#include "model/entities/JobEntity.h"
#include "session/Designer.h"
#include "session/JobLayouts.h"
#include "session/JobPhotos.h"
#include "session/RecordSaver.h"
#include "storage/Response.h"

namespace vardel {

class DrawingEntity;
class EdgeStyleSetEntity;
class HeldJob;
class JobDetailsContext;
struct LoadedJob;
class SessionContext;

// The open job: its pages in order and the one shown, its layouts, edge styles, photos and details.
class JobContext
{
public:
    JobContext(SessionContext &session, JobEntity entity, bool isMemoryOnly);

    SessionContext &session;
    JobEntity entity;
    const bool isMemoryOnly; // a job that is only looked at or being imported is never stored
    std::shared_ptr<const EdgeStyleSetEntity> edgeStyleSet; // never null
    JobPhotos photos{*this};

    const DrawingList &drawings() const { return _drawings; }
    const std::shared_ptr<DrawingContext> &drawing() const { return _drawing; } // the page shown, or null
    std::shared_ptr<DrawingContext> findDrawing(QUuid id) const;
    JobLayouts &layouts() { return _layouts; }
    bool hasUnreadable() const { return !_unreadable.isEmpty() || _layouts.unreadable() > 0; }

    void load(LoadedJob loaded);
    QCoro::Task<Response<>> loadDrawings(); // those that an import has stored; what is open stays as it is
    void activate(); // tells a page that has just attached itself what is open, the first also what is not
    bool save(); // its own row, at once
    QCoro::Task<bool> remove(); // nothing of it is stored any more
    void letGo(); // after its last save: until then no synchronisation replaces what is stored

    // Its row, pages, layouts and photos: a failure when one could not be stored. The latest saves count.
    Response<> saved();
    bool isSaved() const;
    bool isSaving() const;
    void saveAgain(); // what could not be stored
    Response<> waitUntilSaved(); // for the end of the program: elsewhere SessionContext::whenSaved() waits
    void notifyNotSaved(const QString &name, const Response<> &response) const; // unless it was

    // The record that the job names, read when it is first asked for; an empty one when it names none. Null
    // when it cannot be read, which the user is told.
    std::shared_ptr<JobDetailsContext> jobDetails();

    // What the job's status allows
    bool canTemplate() const;
    bool canNest() const;
    const JobStatus &jobStatus() const { return _status; }
    bool updateJobStatus(const JobStatus &status);
    bool hasTemplateIssue() const; // found by the last check of some page

    // New pages come last. None is answered when the page could not be stored; the user is told.
    std::shared_ptr<DrawingContext> addDrawing(DrawingEntity drawing, bool save);
    std::shared_ptr<DrawingContext> createBlankDrawing();
    std::shared_ptr<DrawingContext> createCalibratedDrawing(); // waits for its calibration points
    std::shared_ptr<DrawingContext> createSelfLeveledDrawing();
    std::shared_ptr<DrawingContext> createDrawingWithName(DrawingEntity drawing, const QString &name);
    std::shared_ptr<DrawingContext> createDuplicateDrawing(const DrawingEntity &drawing);
    std::shared_ptr<DrawingContext> createHorizontalMirroredDrawing(const DrawingEntity &drawing);
    std::shared_ptr<DrawingContext> createVerticalMirroredDrawing(const DrawingEntity &drawing);

    // Puts copies of all that is on a page beside the other one's content, on the same base line. The target
    // is neither stored nor finalised.
    static void combineDrawings(
        const DrawingEntity &source, DrawingEntity &target, float gapOffset, bool includeCapturedPoints);

    void showDrawing(const std::shared_ptr<DrawingContext> &drawing); // and goes on with the running command
    QCoro::Task<bool> deleteDrawing(std::shared_ptr<DrawingContext> drawing);
    QCoro::Task<bool> deleteDrawings(DrawingList drawings); // all or none
    void updateJobDrawingSequence(); // after the pages got new sequence indexes
    void updateDrawingThumbnails();

private:
    void openDrawing(DrawingEntity stored);
    QCoro::Task<bool> removeDrawings(DrawingList drawings);
    std::vector<RecordSaver *> savers() const;
    void notifyNotRead(const char *text, qsizetype count) const;

    std::shared_ptr<const HeldJob> _held; // outlives the pages and their last save
    mutable RecordSaver _saver;
    DrawingList _drawings;
    std::shared_ptr<DrawingContext> _drawing;
    JobLayouts _layouts{*this};
    QList<QUuid> _unreadable; // pages that are not opened and keep their stored text
    QList<QUuid> _removed; // pages, since the job was opened
    bool _isKnown = false; // what could not be read
    JobStatus _status;
    std::shared_ptr<JobDetailsContext> _details;
};

} // namespace vardel
