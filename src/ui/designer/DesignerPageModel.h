#pragma once

#include "model/bootstrap/Permission.h"
#include "session/Designer.h"
#include "storage/Response.h"
#include "ui/designer/CommandBarModel.h"
#include "ui/designer/LaserModel.h"
#include "ui/designer/PageAction.h"
#include "ui/designer/Sounds.h"
#include "ui/designer/WorkProgress.h"
#include "ui/kit/Toasts.h"

#include <span>

namespace vardel {

struct ActionCode;
struct ActionRow;
struct CommandRow;
class CommandUndoRedo;
struct Services;
class Shell;
struct UserState;

// A page on which the open job is worked on. It takes over the session of the designer before it or opens the
// job, shows what the session tells and hands it what the user does. The session goes along from designer to
// designer; only the way home ends it.
class DesignerPageModel : public QObject, protected Designer
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("each designer has its own")
    Q_PROPERTY(int tab MEMBER tab CONSTANT) // of this designer in the app bar
    Q_PROPERTY(bool mayNest READ mayNest CONSTANT) // the user, on layouts of any job
    Q_PROPERTY(bool isOpen READ isOpen NOTIFY sessionChanged)
    Q_PROPERTY(QString jobTitle READ jobTitle NOTIFY jobChanged)
    Q_PROPERTY(bool isSaved READ isSaved NOTIFY savedChanged) // false: something could not be stored
    Q_PROPERTY(QString toolGroup READ toolGroup NOTIFY commandChanged) // whose tools are shown
    Q_PROPERTY(bool isPanHeld MEMBER _isPanHeld NOTIFY panChanged) // by the space bar
    Q_PROPERTY(vardel::CommandBarModel *command READ command CONSTANT)
    Q_PROPERTY(vardel::LaserModel *laser READ laser CONSTANT)
    Q_PROPERTY(vardel::Toasts *toasts READ toasts CONSTANT)
    Q_PROPERTY(vardel::WorkProgress *work READ work CONSTANT)
public:
    enum Tab { Templating, Nesting, Photos };
    const int tab;

    ~DesignerPageModel() override;

    const std::shared_ptr<SessionContext> &session() const { return _session; } // null until the job is read
    DrawingContext *drawing() const; // the page shown, or null
    std::shared_ptr<DesignCommand> running() const;
    virtual CommandUndoRedo *undoRedo() const = 0; // of what is shown, or null
    double fingerWidth() const override { return _fingerWidth; }
    bool isInSight(const Rect &box) const override { return _sight.isEmpty() || _sight.intersectRect(box); }
    void setView(double fingerWidth, const Rect &sight) { _fingerWidth = fingerWidth, _sight = sight; }
    virtual bool isPanning() const { return _isPanHeld; } // one finger moves the view

    bool isOpen() const { return _session != nullptr; }
    QString jobTitle() const;
    bool isSaved() const;
    QString toolGroup() const;
    CommandBarModel *command() { return &_command; }
    LaserModel *laser() { return &_laser; }
    Toasts *toasts() { return &_toasts; }
    WorkProgress *work() { return &_work; }
    bool hasLaser() const { return _laser.isConnected(); }
    Shell &shell() const { return _shell; }
    Services &services() const { return _services; }
    bool may(FeatureType feature) const; // as the user's rights were when this designer opened
    bool mayNest() const { return may(FeatureType::Nesting); }
    bool takesFiles(); // else the user is told that the job's status forbids it

    Q_INVOKABLE void open(); // the job of the shell
    Q_INVOKABLE QList<QObject *> actions(const QString &place) const; // of a menu or bar
    Q_INVOKABLE QObject *action(const QString &name) const { return findChild<PageAction *>(name); }
    Q_INVOKABLE bool showDesigner(int tab); // false: it stays here
    Q_INVOKABLE void cancelCommand() { _command.cancel(); }
    Q_INVOKABLE void showBluetoothSettings(); // those of the desktop
    Q_INVOKABLE void showLaserDialog(const QString &type);
    Q_INVOKABLE virtual void explain(const QString &) { } // why this tile of the action bar is grey
    Q_INVOKABLE virtual void menuOpened(const QString &) { updateActions(); }
    void goHome();
    void updateActions(); // after anything on which they depend

    QCoro::Task<PopupResult> prompt(PromptText text) override;
    QCoro::Task<bool> showDialog(const char *type, QObject &model); // as Dialogs has it; goes with this page

signals:
    void sessionChanged();
    void jobChanged();
    void savedChanged();
    void commandChanged();
    void panChanged();

    void uxUpdated(vardel::UxDesignerUpdateType type); // what the canvas shows beside the drawing is new
    void bestFitWanted();

protected:
    DesignerPageModel(Tab tab, std::span<const ActionRow> actions, QObject *parent);

    bool isAsking() const { return _questions > 0; } // by a dialog or question of its own
    bool isStaying() const { return isAttached() && !_isLeaving; }
    void explainLock(const QString &action); // the job's status forbids it
    // The session is there and tells this page what happens. Another designer may have had it before.
    virtual void onSession(bool isTakenOver) = 0;
    virtual void rest() { } // begins the command that runs here when the user wants no other
    // Files that the user has opened with the program wait in the shell: the templating page takes them.
    virtual void importOpenedFiles() { showDesigner(Templating); }

    void hint(const DesignCommand &command) override;
    void uxUpdate(UxDesignerUpdateType type) override;
    void popup(UxDesignerPopupType type, const QString &title, const QString &message, const QString &details)
        override;
    void busy(bool on) override;
    void play(UxDesignerAudioType sound) override;
    void takeMeasurement() override { _laser.measure(); }
    QCoro::Task<bool> photos(PhotoAction action) override;
    QCoro::Task<DrawingList> selectDrawings(DrawingSelectArgs args) override;
    void showDrawing(DrawingContext &drawing) override;
    void navigateTo(UxDesignerPage page) override;

private:
    struct Action {
        const ActionRow *row;
        const ActionCode *code; // null for what just starts a command or changes a setting, and until open()
        const CommandRow *starts;
        PageAction *action;
    };
    void trigger(const Action &action);
    QString groupInUse() const; // the tile that is marked

    void followHead(); // the measuring one: what it tells shows and sounds
    void followShell();
    bool isAttached() const; // no other designer has taken over
    void lookForFiles();
    void askAboutLaser();
    void activate(const std::shared_ptr<SessionContext> &session, bool isTakenOver);
    Response<> close();
    void leave(std::function<void(Shell &)> next);
    QCoro::Task<> endImports(); // of photos; what did not come in, the user hears before the page goes

    Shell &_shell;
    Services &_services;
    const std::shared_ptr<const UserState> _user;
    std::shared_ptr<SessionContext> _session;
    CommandBarModel _command;
    LaserModel _laser;
    Toasts _toasts;
    WorkProgress _work;
    Sounds _sounds;
    const std::span<const ActionRow> _rows;
    std::vector<Action> _actions;
    int _questions = 0;
    double _fingerWidth = 0; // these two are known to the canvas
    Rect _sight;
    bool _isPanHeld = false;
    bool _isLeaving = false;
};

} // namespace vardel
