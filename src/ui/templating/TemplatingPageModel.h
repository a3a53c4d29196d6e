#pragma once

#include "ui/designer/DesignerPageModel.h"
#include "ui/designer/PageListModel.h"
#include "ui/templating/CommandPreview.h"
#include "ui/templating/PageSummary.h"

#include <QImage>

namespace vardel {

class DropInPalette;

// The page on which a job is measured and drawn.
class TemplatingPageModel : public DesignerPageModel
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool canTemplate READ canTemplate NOTIFY jobChanged) // the job's status allows it
    Q_PROPERTY(QString notice READ notice NOTIFY laserStepChanged) // how to begin where nothing is yet
    Q_PROPERTY(QString pageName READ pageName NOTIFY pageChanged)
    Q_PROPERTY(QString pageNote READ pageNote NOTIFY pageChanged)
    Q_PROPERTY(QStringList pageMarks READ pageMarks NOTIFY pageChanged) // icons of what the note leaves out
    Q_PROPERTY(QImage thumbnail READ thumbnail NOTIFY pageChanged)
    Q_PROPERTY(QString edgeStyleSet READ edgeStyleSet NOTIFY jobChanged)
    Q_PROPERTY(QVariantList edgeStyles READ edgeStyles NOTIFY jobChanged) // maps of id, name and color
    Q_PROPERTY(QVariantMap edgeStyle READ edgeStyle NOTIFY edgeStyleChanged) // that new edges get
    Q_PROPERTY(
        bool isPanLocked READ isPanLocked WRITE setPanLocked NOTIFY panChanged) // drags are for the command
    Q_PROPERTY(vardel::PageListModel *pages READ pages CONSTANT)
    Q_PROPERTY(vardel::TemplatingPageModel::LaserPanel laserPanel READ laserPanel NOTIFY laserStepChanged)
    Q_PROPERTY(int laserPoints READ laserPoints NOTIFY laserStepChanged) // measured of its three
    Q_PROPERTY(bool isTurning READ isTurning NOTIFY commandChanged) // the page, by a slider
    Q_PROPERTY(vardel::PageSummary *summary READ summary CONSTANT)
    Q_PROPERTY(vardel::CommandPreview *preview READ preview CONSTANT)
public:
    // Guides through measuring three points: those of the page's plane, or for a move of the laser.
    enum LaserPanel { NoPanel, Calibration, BeforeMove, Move, AfterMove };
    Q_ENUM(LaserPanel)

    explicit TemplatingPageModel(QObject *parent = nullptr);

    CommandUndoRedo *undoRedo() const override;
    bool isPanLocked() const { return _isPanLocked; }
    void setPanLocked(bool isLocked);

    bool canTemplate() const;
    QString notice() const;
    QString pageName() const;
    QString pageNote() const;
    QStringList pageMarks() const;
    QImage thumbnail() const;
    QString edgeStyleSet() const;
    QVariantList edgeStyles() const;
    QVariantMap edgeStyle() const;
    PageListModel *pages() { return &_pages; }
    LaserPanel laserPanel() const;
    int laserPoints() const;
    bool isTurning() const;
    PageSummary *summary() { return &_summary; }
    CommandPreview *preview() { return &_preview; }

    Q_INVOKABLE void explain(const QString &action) override;
    Q_INVOKABLE void showPage(const QString &id);
    Q_INVOKABLE void editPage(const QString &id);
    Q_INVOKABLE void reorderPages(); // as the list of pages shows them
    Q_INVOKABLE void chooseEdgeStyle(int id);
    Q_INVOKABLE void measureLaserPoint(); // the next one of the panel
    Q_INVOKABLE void drawByHand(); // the page needs no laser from then on
    Q_INVOKABLE void turn(double degrees); // from how the page lay at first
    Q_INVOKABLE void endTurn(); // it stays so

    // When actions are possible
    bool hasPage() const { return canTemplate() && drawing(); }
    bool isPageReady() const; // for measured points: calibrated, or drawn by hand
    bool hasSelection() const;
    bool canMeasure() const { return canCapture() && isPageReady(); }
    bool canCapture() const;

    void show(const std::shared_ptr<DrawingContext> &page);
    void showNew(const std::shared_ptr<DrawingContext> &page); // unless that would undo half a calibration
    void startCalibration();
    void measure(); // what the running command wants
    void check(const DrawingList &pages); // and tell what is wrong with them
    void importFiles(QStringList files); // behind the job's pages; the first new one is shown
    void insertFromJob(const QString &file = {}); // pages that the user picks; no file: of a stored job

signals:
    void pageChanged();
    void laserStepChanged();
    void edgeStyleChanged();

private:
    bool isPlaceHalfMeasured() const;
    QString shotTarget() const; // the page and the tool that a measured point is for
    void takeMeasurement() override;
    void onSession(bool isTakenOver) override;
    void showDrawing(DrawingContext &drawing) override;
    QCoro::Task<EdgeStyleChoice> replaceEdgeStyles(bool wholeJob) override;
    QCoro::Task<QUuid> selectDropIn() override;
    void hint(const DesignCommand &command) override;
    void uxUpdate(UxDesignerUpdateType type) override;
    void importOpenedFiles() override;
    void resolveEdgeStyle();
    void onLaserChanged();
    struct Progress {
        QUuid page{};
        std::shared_ptr<DesignCommand> lastDone{}; // there; null: nothing can be undone
        bool operator==(const Progress &) const = default;
    };
    Progress progress() const;
    void onChecked(DrawingContext *checked);
    void showIssue(const BuildError &error);

    PageListModel _pages;
    std::shared_ptr<DropInPalette> _dropIns; // from the first time that one is chosen
    PageSummary _summary;
    CommandPreview _preview;
    QString _shotTarget; // of the shot under way
    struct BrokenOff {
        std::shared_ptr<DesignCommand> capture{};
        Progress progress{}; // when it was
    } _brokenOff; // what lost its laser, until the user begins something else
    QList<QUuid> _unchecked; // pages whose check was asked for and goes on
    bool _isCheckingJob = false;
    bool _isPanLocked = false;
    bool _hadSelection = false; // when the actions were updated
};

} // namespace vardel
