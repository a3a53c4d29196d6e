#pragma once

#include "session/Designer.h"
#include "storage/Response.h"
#include "ui/designer/CommandBarModel.h"
#include "ui/designer/LaserModel.h"
#include "ui/designer/PageAction.h"
#include "ui/designer/PageListModel.h"
#include "ui/kit/Toasts.h"

#include <QImage>
#include <QPromise>
#include <QSet>
#include <optional>
#include <span>

namespace vardel {

struct ActionRow;
struct CommandRow;
struct Services;
class Shell;

// The page on which a job is measured and drawn. It holds the session of the job, shows what that tells and
// hands it what the user does.
class TemplatingPageModel : public QObject, private Designer
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool isOpen READ isOpen NOTIFY sessionChanged)
    Q_PROPERTY(bool canTemplate READ canTemplate NOTIFY jobChanged) // the job's status allows it
    Q_PROPERTY(QString jobTitle READ jobTitle NOTIFY jobChanged)
    Q_PROPERTY(QString pageName READ pageName NOTIFY pageChanged)
    Q_PROPERTY(QString pageNote READ pageNote NOTIFY pageChanged)
    Q_PROPERTY(QImage thumbnail READ thumbnail NOTIFY pageChanged)
    Q_PROPERTY(bool isSaved READ isSaved NOTIFY savedChanged) // false: something could not be stored
    Q_PROPERTY(QString toolGroup READ toolGroup NOTIFY commandChanged) // whose tools are shown
    Q_PROPERTY(QString edgeStyleSet READ edgeStyleSet NOTIFY jobChanged)
    Q_PROPERTY(QVariantList edgeStyles READ edgeStyles NOTIFY jobChanged) // maps of id, name and color
    Q_PROPERTY(QVariantMap edgeStyle READ edgeStyle NOTIFY edgeStyleChanged) // that new edges get
    Q_PROPERTY(bool isPanLocked READ isPanLocked WRITE setPanLocked NOTIFY panChanged) // by the button
    Q_PROPERTY(bool isPanHeld MEMBER _isPanHeld NOTIFY panChanged) // by the space bar
    Q_PROPERTY(vardel::PageListModel *pages READ pages CONSTANT)
    Q_PROPERTY(vardel::CommandBarModel *command READ command CONSTANT)
    Q_PROPERTY(vardel::LaserModel *laser READ laser CONSTANT)
    Q_PROPERTY(vardel::Toasts *toasts READ toasts CONSTANT)
public:
    explicit TemplatingPageModel(QObject *parent = nullptr);
    ~TemplatingPageModel() override;

    // For the canvas
    const std::shared_ptr<SessionContext> &session() const { return _session; } // null until the job is read
    bool isPanLocked() const { return _isPanLocked; }
    void setPanLocked(bool isLocked);
    bool isPanning() const { return _isPanLocked || _isPanHeld; } // one finger moves the view

    bool isOpen() const { return _session != nullptr; }
    bool canTemplate() const;
    QString jobTitle() const;
    QString pageName() const;
    QString pageNote() const;
    QImage thumbnail() const;
    bool isSaved() const { return _unsaved.isEmpty(); }
    QString toolGroup() const;
    QString edgeStyleSet() const;
    QVariantList edgeStyles() const;
    QVariantMap edgeStyle() const;
    PageListModel *pages() { return &_pages; }
    CommandBarModel *command() { return &_command; }
    LaserModel *laser() { return &_laser; }
    Toasts *toasts() { return &_toasts; }

    Q_INVOKABLE void open(const QString &jobId);
    Q_INVOKABLE QList<QObject *> actions(const QString &place) const; // of a menu or bar
    Q_INVOKABLE QObject *action(const QString &name) const { return findChild<PageAction *>(name); }
    Q_INVOKABLE void showPage(int index);
    Q_INVOKABLE void chooseEdgeStyle(int id);
    Q_INVOKABLE void cancelCommand();
    Q_INVOKABLE void answer(int popupResult); // the question asked last

signals:
    void sessionChanged();
    void jobChanged();
    void pageChanged();
    void savedChanged();
    void commandChanged();
    void edgeStyleChanged();
    void panChanged();

    void uxUpdated(vardel::UxDesignerUpdateType type); // what the canvas shows beside the drawing is new
    void bestFitWanted();
    void asked(const QString &title, const QString &text, const QString &primary, const QString &secondary);

private:
    void activate(const std::shared_ptr<SessionContext> &session);
    Response<> close();

    DrawingContext *drawing() const;
    std::shared_ptr<DesignCommand> running() const;

    struct Action {
        const ActionRow *row;
        const CommandRow *starts; // null for what is no command
        PageAction *action;
    };
    static std::span<const ActionRow> actionTable();
    void makeActions();
    void updateActions();
    void trigger(const ActionRow &row);

    // When actions are possible
    bool hasPage() const { return canTemplate() && drawing(); }
    bool isPageReady() const; // for measured points: calibrated, or drawn by hand
    bool hasSelection() const;
    bool hasLaser() const { return _laser.isConnected(); }
    bool isSelfLeveling() const;
    bool canMeasure() const;
    bool canCapture() const;
    bool canInsertLaserPage() const;
    bool canUndo() const;
    bool canRedo() const;
    const char *undoText() const;
    const char *redoText() const;

    // What they do
    void goHome();
    void undo();
    void redo();
    void capture();
    void bestFit() { emit bestFitWanted(); }
    void insertBlankPage();
    void insertLaserPage();
    void insertLeveledPage();
    void insertDuplicatePage();
    void insertMirroredPage();

    void show(const std::shared_ptr<DrawingContext> &page);
    void resolveEdgeStyle();
    void onLaserChanged();
    void startCalibration(const QString &command);

    void hint(const DesignCommand &command) override;
    void uxUpdate(UxDesignerUpdateType type) override;
    void popup(UxDesignerPopupType type, const QString &title, const QString &message, const QString &details)
        override;
    void busy(bool on) override;
    void takeMeasurement() override { _laser.measure(); }
    void showDrawing(DrawingContext &drawing) override;
    QCoro::Task<PopupResult> prompt(PromptText text) override;

    Shell &_shell;
    Services &_services;
    std::shared_ptr<SessionContext> _session;
    PageListModel _pages;
    CommandBarModel _command;
    LaserModel _laser;
    Toasts _toasts;
    std::vector<Action> _actions;
    std::optional<QPromise<PopupResult>> _answer;
    QSet<DrawingContext *> _unsaved;
    bool _isPanLocked = false, _isPanHeld = false;
    bool _hasSaidNotCalibrated = false;
    bool _isLeft = false; // everything is stored
};

} // namespace vardel
