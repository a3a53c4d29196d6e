#pragma once

#include "model/elements/Element.h"
#include "ui/designer/DrawingCanvas.h"
#include "ui/templating/TemplatingPageModel.h"

#include <QElapsedTimer>
#include <QHash>

namespace vardel {

// The canvas of the templating page: shows the open drawing with what the running command does, and hands
// taps, drags and pinches to the view or to the command.
class DrawingSurface : public DrawingCanvas
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(vardel::TemplatingPageModel *page READ page WRITE setPage NOTIFY pageChanged)
    Q_PROPERTY(bool dark MEMBER _dark WRITE setDark NOTIFY darkChanged)
public:
    explicit DrawingSurface(QQuickItem *parent = nullptr);

    TemplatingPageModel *page() const { return _page; }
    void setPage(TemplatingPageModel *page);
    void setDark(bool dark);

    Q_INVOKABLE void bestFit();
    Q_INVOKABLE void zoomBy(double factor); // around the middle

    bool isSettled() const override { return !_isDiagramStale && DrawingCanvas::isSettled(); }

signals:
    void pageChanged();
    void darkChanged();

protected:
    void updatePolish() override;
    void geometryChange(const QRectF &now, const QRectF &before) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseUngrabEvent() override;
    void hoverMoveEvent(QHoverEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;
    void touchEvent(QTouchEvent *event) override;
    void touchUngrabEvent() override;

private:
    void connectSession();
    std::shared_ptr<DesignCommand> running() const;
    void updateLook();
    void showDiagram();
    void listDiagram();
    void showInteraction();
    void showChanges(const DesignCommand &command); // for a moment
    void fitTarget(bool bestFit);

    void press(int id, QPointF at);
    void move(int id, QPointF at);
    void release(int id, QPointF at);
    void forgetPointers();
    bool commandTakesPointer() const;

    TemplatingPageModel *_page = nullptr;
    QList<QMetaObject::Connection> _connections;
    bool _dark = false;
    bool _isDiagramStale = false;
    ElementList _changes; // of the last command, as long as they stand out
    QTimer _changesShown;

    QHash<int, QPointF> _pointers;
    QPointF _pressedAt, _pinchCenter;
    double _pinchDistance = 0;
    bool _hasPanned = false; // or zoomed: lifting the last finger is no tap
    QElapsedTimer _sincePress;
};

} // namespace vardel
