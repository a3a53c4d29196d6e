#pragma once

#include "core/Logger.h"
#include "session/CommandRow.h"
#include "session/CommandSelection.h"
#include "session/Designer.h"
#include "session/Worker.h"
#include "session/settings/SettingsGroup.h"

#include <chrono>

namespace vardel {

class CaptureCommand;
class DrawingContext;
class DrawingEntity;
struct DisplayList;
class EdgeStyleSetEntity;
class JobContext;
struct QuickAction;

// What a command did to its drawing; flags.
enum class DrawingChange {
    None = 0,
    Geometry = 1,
    Bounds = 2,
    GeometryBounds = 3,
    Annotation = 4,
    AnnotationBounds = 6,
    BestFit = 8,
    GeometryBestFit = 11
};
constexpr bool contains(DrawingChange change, DrawingChange flag)
{
    return (int(change) & int(flag)) == int(flag);
}

// One operation of a designer page. The factory makes it, the page feeds it, the undo stacks keep it.
// It runs on the UI thread and reaches the page through the session's designer and events only.
class DesignCommand : public CommandSelection, public std::enable_shared_from_this<DesignCommand>
{
public:
    DesignCommand(SessionContext &session, const CommandRow &row);
    ~DesignCommand() override;
    DesignCommand(const DesignCommand &) = delete;

    static std::span<const SettingRow> settingRows() { return {}; }

    const CommandRow &row() const { return _row; }
    QString type() const { return QString::fromLatin1(_row.type); }
    SessionContext &session() const { return _session; }
    JobContext *jobContext() const;
    DrawingContext *drawingContext() const; // of the page shown, or null
    DrawingEntity *drawing() const;
    const EdgeStyleSetEntity *edgeStyleSet() const;
    virtual CaptureCommand *asCapture() { return nullptr; }

    // For the command bar
    virtual QString name() const;
    virtual QString icon() const { return _row.icon; }
    virtual QString description() const; // the hint of the first step
    QString hintText() const { return _hintText; }
    int currentStep() const { return _currentStep; }
    virtual int maxSteps() const { return 1; }
    virtual bool enableDoneButton() const { return false; }

    // Called once by the factory, which still knows the previous command: copy from it, never keep it.
    virtual void initializeWithPreviousCommand(DesignCommand *previous);
    virtual void initializeWithAction(const QuickAction &action);
    virtual bool isAutoRun() const { return false; } // executes at once when it is ready on creation

    // Input. Every tap is a click. A finger that slips further moves the view, unless the command wants
    // drags: then it hears of the press, of moves, and at the end of a release or a cancel, which takes all
    // back.
    virtual void onPagePointClicked(Point) { }
    virtual void onPointerMove(Point, std::chrono::milliseconds) { } // also of a mouse that hovers
    virtual bool isPointerInteractionEnabled() const { return false; } // wants drags
    virtual bool isGripAt(Point) { return false; } // from there also short ones, by mouse
    virtual void onPointerDown(Point, const HitResult *) { }
    virtual void onPointerUp(Point, std::chrono::milliseconds) { }
    virtual void onPointerCancel() { }

    // Work. Concrete commands change the drawing or layout first and call their base last.
    virtual void executeCommand(bool shouldContinue) = 0; // shouldContinue: with a fresh command of the kind
    virtual bool isPartial() const { return false; }
    virtual bool canUndo() const { return true; }
    virtual void undo() = 0;
    virtual void redo() = 0;
    virtual bool canUndoLastStep() const { return false; }
    virtual void undoLastStep() = 0;
    virtual void cancel();
    virtual void abandon() { } // takes back what was begun and will not be executed
    virtual void done() { }
    virtual void updateUi();
    void restartCommand();
    bool hasBeenCancelled() const { return _hasBeenCancelled; }

    // What it shows on the page beside its selection
    virtual void preview(DisplayList &) const { }
    virtual ElementPtr previewElement() const { return {}; } // shown in the preview pop-up
    const ElementList &elementsAdded() const { return _elementsAdded; }
    const ElementList &elementsChanged() const { return _elementsChanged; }
    const ElementList &shownDebugElements() const { return _shownDebugElements; }

    // Settings. All commands of a type share them; lengths are centimetres whatever the unit shown.
    enum SettingsBehavior { None = 0, Save = 1, Notify = 2, SaveNotify = 3 };
    template <class T> T getSetting(const QString &key) const { return settings().get<T>(key); }
    template <class T>
    void setSetting(const QString &key, const T &value, SettingsBehavior behavior = SaveNotify)
    {
        if (!keepsSettings())
            return;
        if (getSetting<T>(key) != value) {
            settings().set(key, value, behavior & Save);
            if (behavior & Notify)
                notifyParameterChanged(key);
        }
        onSettingSet(key);
    }
    bool hasValidInputValue(const QString &key) const; // a length that is not zero
    void resetSettingsToDefaults();

    // Values that the editor of a setting offers. Those of lengths differ with the unit system.
    template <class T> QList<T> getFavorites(const QString &key) const
    {
        return settings().getArray<T>(key + "Favorites");
    }
    template <class T> void setFavorites(const QString &key, const QList<T> &values)
    {
        if (keepsSettings())
            settings().setArray(key + "Favorites", values);
    }
    QList<float> getFloatFavorites(const QString &key) const
    {
        return getFavorites<float>(key + unitSystem());
    }
    void setFloatFavorites(const QString &key, const QList<float> &values)
    {
        setFavorites(key + unitSystem(), values);
    }

    bool canCreateQuickAction() const { return _row.quickActionKeys; }
    virtual QuickAction createQuickAction() const; // with the settings as they are
    virtual QString quickActionDescription() const { return name(); }
    void setSetting(const QString &key, const QuickAction &action); // to what the action holds
    void setAction(QuickAction &action, const QString &key) const; // to what the command holds

protected:
    // For all that asks the user or waits: session and command live until it has ended. What comes back to a
    // command that no longer runs changes nothing, so after each co_await: if (!isCurrent()) co_return;
    template <class F> void await(F coroutine)
    {
        start(
            _row.type, [command = shared_from_this(), session = keepSession(), coroutine]() -> QCoro::Task<> {
                co_await coroutine();
            });
    }
    bool isCurrent() const;

    // Finalises the page after a change, stores it and has what derives from it computed again.
    void drawingUpdate(DrawingChange change);

    // Runs after each setSetting, whether or not the value is new.
    virtual void onSettingSet(const QString &) { }
    virtual bool keepsSettings() const { return true; }

    QString lengthText(const char *setting) const; // with its unit

    void notifyHint(const QString &text, int step);
    void notifyError(const QString &message) const;
    void notifyWarning(const QString &message) const;
    void notifySuccess(const QString &message) const;
    void notifyInformation(const QString &message) const;
    // Shows the debug elements, for a while if a time is given.
    void notifyUxDebug(std::chrono::milliseconds time = {});
    void notifyUxBestFit(bool force) const; // a mere redraw unless forced or set so by the user
    Designer &designer() const;

    void addSelectedElementsToChanged();
    // The page's own elements with the identities of these, which may be copies.
    ElementList findDrawingElements(const ElementList &elements) const;

    virtual LogProperties parameters() const { return {}; }
    // One numbered pair for each value: "point0", "point1" ...
    template <class List> static LogProperties buildParameterList(const QString &name, const List &values)
    {
        LogProperties pairs;
        for (const auto &value : values)
            pairs.append({name + QString::number(pairs.size()), journalText(value)});
        return pairs;
    }
    void journal(const char *category, const LogProperties &properties) const;
    LogProperties buildJournalParams() const; // own parameters, then the stored settings

    DrawingChange _drawingChanges = DrawingChange::None; // of the last update, for undo and redo
    ElementList _elementsAdded, _elementsChanged, _shownDebugElements;
    QString _hintText;
    int _currentStep = 1;

private:
    void showSelection() override;
    static QString journalText(const DesignElementWrapper &entry) { return entry.toString(); }
    static QString journalText(const ElementPtr &element);
    static QString journalText(Point point) { return point.toString(); }
    SettingsGroup &settings() const;
    QString unitSystem() const;
    std::shared_ptr<SessionContext> keepSession() const;
    void notifyParameterChanged(const QString &key);

    SessionContext &_session;
    const CommandRow &_row;
    bool _hasBeenCancelled = false;
};

} // namespace vardel
