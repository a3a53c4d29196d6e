#pragma once

#include "ui/designer/DesignerPageModel.h"
#include "ui/designer/PageListModel.h"

#include <QImage>

namespace vardel {

// The page on which a job is measured and drawn.
class TemplatingPageModel : public DesignerPageModel
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool canTemplate READ canTemplate NOTIFY jobChanged) // the job's status allows it
    Q_PROPERTY(QString pageName READ pageName NOTIFY pageChanged)
    Q_PROPERTY(QString pageNote READ pageNote NOTIFY pageChanged)
    Q_PROPERTY(QImage thumbnail READ thumbnail NOTIFY pageChanged)
    Q_PROPERTY(QString edgeStyleSet READ edgeStyleSet NOTIFY jobChanged)
    Q_PROPERTY(QVariantList edgeStyles READ edgeStyles NOTIFY jobChanged) // maps of id, name and color
    Q_PROPERTY(QVariantMap edgeStyle READ edgeStyle NOTIFY edgeStyleChanged) // that new edges get
    Q_PROPERTY(bool isPanLocked READ isPanLocked WRITE setPanLocked NOTIFY panChanged) // by the button
    Q_PROPERTY(vardel::PageListModel *pages READ pages CONSTANT)
public:
    explicit TemplatingPageModel(QObject *parent = nullptr);

    CommandUndoRedo *undoRedo() const override;
    bool isPanLocked() const { return _isPanLocked; }
    void setPanLocked(bool isLocked);
    bool isPanning() const override { return _isPanLocked || DesignerPageModel::isPanning(); }

    bool canTemplate() const;
    QString pageName() const;
    QString pageNote() const;
    QImage thumbnail() const;
    QString edgeStyleSet() const;
    QVariantList edgeStyles() const;
    QVariantMap edgeStyle() const;
    PageListModel *pages() { return &_pages; }

    Q_INVOKABLE void showPage(int index);
    Q_INVOKABLE void chooseEdgeStyle(int id);

    // When actions are possible
    bool hasPage() const { return canTemplate() && drawing(); }
    bool isPageReady() const; // for measured points: calibrated, or drawn by hand
    bool hasSelection() const;
    bool canMeasure() const { return canCapture() && isPageReady(); }
    bool canCapture() const;

    void show(const std::shared_ptr<DrawingContext> &page);
    void startCalibration(const QString &command);

signals:
    void pageChanged();
    void edgeStyleChanged();

private:
    void onSession(bool isTakenOver) override;
    void showDrawing(DrawingContext &drawing) override;
    QCoro::Task<EdgeStyleChoice> replaceEdgeStyles(bool wholeJob) override;
    void resolveEdgeStyle();
    void onLaserChanged();

    PageListModel _pages;
    bool _isPanLocked = false;
    bool _hasSaidNotCalibrated = false;
};

} // namespace vardel
