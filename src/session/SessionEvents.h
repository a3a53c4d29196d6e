/*
 * Carries one session's news to whoever shows it: code that has the session emits on its events
 * member, and connected pages react without the sender knowing them. It keeps no state, so a page
 * that connects late hears nothing of earlier signals and has to read the session itself. Apart
 * from the list of selected photos, objects come as raw pointers or references, which give a
 * receiver no share in their lifetime.
 */
#pragma once

#include <QObject>
#include <memory>
#include <vector>

namespace vardel {

class DesignCommand;
class DrawingContext;
class Entity;
class JobContext;
class LayoutContext;
class PhotoContext;
class SessionContext;
struct BuildError;
// Declaring it without its values is enough to pass it by value, as a scoped enum has int beneath
// it unless declared otherwise.
enum class LayoutChange;

// What a session tells the pages that show it. All senders and receivers live on the UI thread.
class SessionEvents : public QObject
{
    Q_OBJECT
public:
    using PhotoList = std::vector<std::shared_ptr<PhotoContext>>;

signals:
    void sessionStarting(SessionContext *session);
    void sessionStarted(SessionContext *session);
    void sessionStopping(SessionContext *session);
    void sessionStopped(SessionContext *session);
    void workStarted();
    void workCompleted();
    void workProgress(int done, int steps);

    void jobActivated();
    void jobLoaded(JobContext *job);
    void jobChanged();
    void recordSaved(const Entity *record, bool isStored); // the job itself or what belongs to it
    void edgeStyleActivated();

    void drawingsLoaded();
    void drawingLoaded(DrawingContext *drawing);
    void drawingActivated(DrawingContext *drawing);
    void drawingChanged(DrawingContext *drawing); // whatever belongs to the page itself
    void drawingAdded(DrawingContext *drawing);
    void drawingRemoved(DrawingContext *drawing);
    void drawingAdornments(DrawingContext *drawing);
    void drawingSummary(DrawingContext *drawing);
    void drawingValidation(DrawingContext *drawing);
    void drawingThumbnail(DrawingContext *drawing);
    void drawingCalibrationPoint(DrawingContext *drawing);
    void drawingProjectionDefined(DrawingContext *drawing);
    void drawingError(DrawingContext *drawing, const BuildError &error);

    void layoutActivated(LayoutContext *layout);
    void layoutLoaded(LayoutContext *layout);
    void layoutChanged(LayoutContext *layout, LayoutChange change);
    void layoutAdded(LayoutContext *layout);
    void layoutRemoved(LayoutContext *layout);
    void layoutSummary(LayoutContext *layout);
    void layoutValidation(LayoutContext *layout);
    void layoutThumbnail(LayoutContext *layout);
    void layoutError(LayoutContext *layout, const BuildError &error);

    void photosLoaded(); // any number of them are new
    // The list shares ownership, so a receiver that copies it keeps these photos alive.
    void photosSelected(const PhotoList &photos);
    void photoAdded(PhotoContext *photo); // by the user
    void photoRemoved(PhotoContext *photo);
    void photoUpdated(PhotoContext *photo);
    void photoTakenOver(PhotoContext *photo); // others have changed it
    void photoThumbnail(PhotoContext *photo);
    void photoOriginalImage(PhotoContext *photo);

    void commandStarted(DesignCommand *command); // null: no command runs any more
    void commandParameterChanged(DesignCommand *command, const QString &parameter);
    void commandCancelled();
    // A templating command sends this after it has gone onto the page's undo stack and before a
    // following command is created.
    void commandCompleted(DesignCommand *command);
    void commandUndone(DesignCommand *command);
    void commandRedone(DesignCommand *command);
    void jobUndoRedoHistoryChanged(JobContext *job);
    // Templating commands send it whenever they are pushed, undone or redone: before
    // commandCompleted, but after commandUndone and commandRedone.
    void drawingUndoRedoHistoryChanged(DrawingContext *drawing);
    void layoutUndoRedoHistoryChanged(LayoutContext *layout);
};

} // namespace vardel
