#pragma once

#include "render/LayoutScene.h"
#include "ui/designer/DesignerPageModel.h"
#include "ui/designer/LayoutListModel.h"
#include "ui/nesting/LayoutFigures.h"

#include <QImage>

namespace vardel {

class LayoutContext;
enum class LayoutChange : int;

// The page on which a job's pieces are laid on slabs.
class NestingPageModel : public DesignerPageModel
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool canNest READ canNest NOTIFY jobChanged) // the job's status allows it
    Q_PROPERTY(QString layoutName READ layoutName NOTIFY layoutChanged)
    Q_PROPERTY(QString layoutNote READ layoutNote NOTIFY layoutChanged)
    Q_PROPERTY(QImage thumbnail READ thumbnail NOTIFY layoutChanged)
    Q_PROPERTY(QString notice READ notice NOTIFY layoutChanged) // what comes next, while there are no pieces
    Q_PROPERTY(vardel::LayoutListModel *layouts READ layouts CONSTANT)
    Q_PROPERTY(vardel::LayoutFigures *figures READ figures CONSTANT)
public:
    explicit NestingPageModel(QObject *parent = nullptr);

    LayoutContext *layout() const; // the one shown, or null
    LayoutScene *scene() { return _scene ? &*_scene : nullptr; } // of that layout
    CommandUndoRedo *undoRedo() const override;

    QString layoutName() const;
    QString layoutNote() const;
    QImage thumbnail() const;
    QString notice() const;
    LayoutListModel *layouts() { return &_layouts; }
    LayoutFigures *figures() { return &_figures; }

    Q_INVOKABLE void showLayout(const QString &id);
    Q_INVOKABLE void editLayout(const QString &id); // its name and purpose, or removes it
    void addLayout(); // and asks what is to be nested on it

    // When actions are possible
    bool canNest() const;
    bool hasSlabs() const;
    bool canChangeSlabs() const { return canNest() && hasSlabs(); }
    bool canEdit() const; // also without slabs: pieces may wait for the next one
    bool canManufacture() const; // a layout that is meant for it
    bool canPrintLabels() const;

    struct LabelChoice {
        QList<QUuid> slabs;
        bool withUnassigned = false; // pieces that lie on none
    };
    std::optional<LabelChoice> lastLabels; // for which labels were printed last, if some were left out

signals:
    void layoutOpened(); // another one is shown
    void sceneChanged(); // after every change of the layout
    void layoutChanged(); // what the bars tell of it

private:
    void onSession(bool isTakenOver) override;
    void rest() override;
    void menuOpened(const QString &place) override;
    void explain(const QString &action) override;
    std::vector<HitResult> hit(const HitRequest &request) override; // slabs
    QCoro::Task<LayoutChoice> layoutAssistant() override;
    QCoro::Task<QString> selectSlab() override;
    void openLayout();
    void followLayout(LayoutContext *layout, LayoutChange change);
    std::shared_ptr<LayoutContext> find(const QString &id) const;
    QCoro::Task<> removeLayout(std::shared_ptr<LayoutContext> layout);
    void startFirstCommand();

    std::optional<LayoutScene> _scene;
    LayoutListModel _layouts;
    LayoutFigures _figures;
};

} // namespace vardel
