#pragma once

#include "session/DesignCommand.h"
#include "ui/designer/DesignerPageModel.h"
#include "ui/designer/DrawingCanvas.h"

#include <QElapsedTimer>

namespace vardel {

// The canvas of a designer: shows what its page works on, keeps it in sight, and hands the running command
// taps and drags.
class DesignerSurface : public DrawingCanvas
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("each designer has its own")
    Q_PROPERTY(vardel::DesignerPageModel *page READ page WRITE setPage NOTIFY pageChanged)
    // Of the free area, where cards lie or may lie at times: a best fit leaves out those that the drawing
    // would reach.
    Q_PROPERTY(QVariantList corners MEMBER _corners WRITE setCorners NOTIFY cornersChanged)
public:
    DesignerPageModel *page() const { return _page; }
    void setPage(DesignerPageModel *page);
    void setCorners(const QVariantList &corners);

    Q_INVOKABLE void bestFit();
    Q_INVOKABLE void zoomBy(double factor); // around the middle
    // For a look: 4, 8, 14 or 20 times the best fit around the pointer, until endLook().
    Q_INVOKABLE void lookCloser(int step);
    Q_INVOKABLE void endLook();

    bool isSettled() const override { return !_isContentStale && DrawingCanvas::isSettled(); }

signals:
    void pageChanged();
    void cornersChanged();

protected:
    explicit DesignerSurface(QQuickItem *parent);

    SessionContext *session() const; // null until the job is read
    std::shared_ptr<DesignCommand> running() const;
    virtual void connectSession(SessionContext &session) = 0;
    // What a best fit brings into sight, with the texts beside it: those need more of a small room.
    virtual Rect area(QSizeF room) const = 0;
    virtual bool isDrawnOn(const QRectF &) { return false; } // a part of the canvas, as it shows now
    virtual void listContent() = 0; // for all layers but the one of interaction
    virtual void showInteraction() = 0;

    const EdgeStyleSetEntity *edgeStyles() const override;
    // One change is told by several signals: they share one list, made before the next frame.
    void showContent();

    OneFinger oneFinger() const override;
    double mouseSlip() const override;
    // A designer overrides these for what it does itself. Whatever was pressed is cancelled when another
    // command starts.
    void pressed(const CanvasPointer &pointer) override;
    void moved(const CanvasPointer &pointer) override;
    void released(const CanvasPointer &pointer) override;
    void cancelled() override;
    virtual void tapped(DesignCommand &command, Point at) { command.onPagePointClicked(at); }
    // What a tap there would choose for the running command; null: nothing.
    virtual const Element *elementAt(Point) const { return nullptr; }

    void updatePolish() override;
    void geometryChange(const QRectF &now, const QRectF &before) override;
    void mousePressEvent(QMouseEvent *event) override;
    void touchEvent(QTouchEvent *event) override;
    void hoverLeaveEvent(QHoverEvent *event) override;

private:
    void followSession();
    void followCommand();
    bool isRepeated(const CanvasPointer &tap);
    void fitTarget(bool wasEmpty);
    void fit(const QRectF &target);

    DesignerPageModel *_page = nullptr;
    QVariantList _corners;
    bool _isContentStale = false;
    float _zoomBefore = 0; // before a look

    const CommandRow *_pressed = nullptr; // the kind of command that ran at the press
    Point _pressedAt;
    std::shared_ptr<DesignCommand> _dragging; // it waits for a release or cancel

    QElapsedTimer _sinceTap; // the last one that counted
    Point _tappedAt;
    std::weak_ptr<DesignCommand> _tapped;
};

} // namespace vardel
