#pragma once

#include "render/CanvasViewport.h"
#include "render/DisplayList.h"
#include "render/DrawingLook.h"
#include "ui/designer/ImageNodes.h"

#include <QElapsedTimer>
#include <QHash>
#include <QImage>
#include <QQuickItem>
#include <QTimer>
#include <array>
#include <chrono>
#include <memory>

class QSGTransformNode;

namespace vardel {

// A finger or the mouse on the page shown.
struct CanvasPointer {
    Point at; // of the page
    bool isDown = false; // else a mouse that hovers
    bool isTap = false; // it has stayed where it was pressed
    std::chrono::milliseconds time{}; // since the press
    Qt::KeyboardModifiers keys{};
};

// Shows a drawing in layers, each an image that a worker paints from a display list. While the view moves
// only the images' matrix changes; sharper ones follow. The interaction layer is small and painted right
// before a frame, so that previews never lag behind the finger.
//
// Two fingers zoom, three move the view. One finger does so as well, unless an item made from this one wants
// it.
class DrawingCanvas : public QQuickItem
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(float zoom READ zoom NOTIFY viewChanged)
    Q_PROPERTY(bool dark MEMBER _isDark WRITE setDark NOTIFY darkChanged)
    // Where a fitted drawing goes: the part that no bar or card lies over.
    Q_PROPERTY(QRectF freeArea READ freeArea WRITE setFreeArea NOTIFY freeAreaChanged)
public:
    enum Layer { Issue, Diagram, Interaction, Debug, LayerCount };
    using List = std::shared_ptr<const DisplayList>;

    explicit DrawingCanvas(QQuickItem *parent = nullptr);
    ~DrawingCanvas() override;

    void setDark(bool isDark);
    void setLook(std::shared_ptr<const DrawingLook> look);
    void show(Layer layer, List list); // an empty list clears the layer

    CanvasViewport &viewport() { return _viewport; }
    void viewMoved(); // after every change of the viewport
    // After one that is no movement: what is shown stays until all is painted for the new view.
    void viewJumped();
    float zoom() const { return _viewport.zoom(); }
    QRectF freeArea() const { return _freeArea; }
    void setFreeArea(const QRectF &area);

    // No painter runs or waits: what is shown is sharp. For tests and benchmarks.
    virtual bool isSettled() const;

signals:
    void viewChanged();
    void freeAreaChanged();
    void darkChanged();

protected:
    void updateLook(); // from the edge styles, on a light or dark ground
    virtual const EdgeStyleSetEntity *edgeStyles() const { return nullptr; }

    enum class OneFinger { MovesView, TapsOrMovesView, Works };
    virtual OneFinger oneFinger() const { return OneFinger::MovesView; }
    static constexpr double kSlip = 20; // pixels that a finger may move during a tap
    static constexpr double kMouseSlip = 10; // and a mouse, where it drags by less than that, too
    static constexpr double kRest = 4; // within which a mouse does not count as moved
    virtual double mouseSlip() const { return kSlip; }
    // Each press ends with a release or a cancel: the latter when the view begins to move, a second finger
    // comes or the system takes the pointer away.
    virtual void pressed(const CanvasPointer &) { }
    virtual void moved(const CanvasPointer &) { }
    virtual void released(const CanvasPointer &) { }
    virtual void cancelled() { }
    bool isPressed() const { return _gesture == Gesture::Work; } // without the view moving
    void cancelPress() { begin(Gesture::Over); } // what the finger still does counts no more
    virtual void viewMovedByHand() { viewMoved(); }
    QPointF pointerAt() const { return _pointerAt; } // where it was last

    void updatePolish() override;
    QSGNode *updatePaintNode(QSGNode *old, UpdatePaintNodeData *) override;
    void itemChange(ItemChange change, const ItemChangeData &data) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseUngrabEvent() override;
    void hoverMoveEvent(QHoverEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;
    void touchEvent(QTouchEvent *event) override;
    void touchUngrabEvent() override;

private:
    enum class Gesture { None, Work, MoveView, Fingers, Over };
    void press(int id, QPointF at, Qt::KeyboardModifiers keys, bool movesView = false);
    void move(int id, QPointF at, Qt::KeyboardModifiers keys);
    void release(int id, QPointF at, Qt::KeyboardModifiers keys);
    void begin(Gesture gesture); // a press that was at work is cancelled
    void beginFingers();
    void endGesture();
    CanvasPointer pointer(QPointF at, Qt::KeyboardModifiers keys) const;

    // An image and the part of the page under it; y is negated, so that it grows downwards as in the scene.
    struct Picture {
        QImage image;
        QRectF rect;
    };
    struct LayerState {
        List list;
        Picture picture;
        QImage shown; // by the scene
        bool isNew = false; // the picture has not reached the scene yet
        bool isStale = false; // asked for again while a painter runs
        bool isPainting = false;
    };

    double pixelRatio() const;
    void repaint(Layer layer);
    bool isPainting() const;
    void install(Layer layer, Picture picture);
    static Picture paintPicture(
        List list, std::shared_ptr<const DrawingLook> look, CanvasViewport view, QRectF covered,
        double pixelRatio);

    CanvasViewport _viewport;
    std::shared_ptr<const DrawingLook> _look;
    std::array<LayerState, LayerCount> _layers;
    ImageNodes _nodes{LayerCount};
    QRectF _freeArea;
    QTimer _sharpen;
    bool _isInteractionStale = false; // to be painted with the next frame
    bool _isJumping = false;
    bool _isDark = false;

    Gesture _gesture = Gesture::None;
    QHash<int, QPointF> _pointers; // that are down
    static constexpr QPointF kNowhere{-1e6, -1e6};
    QPointF _pointerAt, _pressedAt, _pinchCenter, _releasedAt = kNowhere;
    double _pinchDistance = 0;
    bool _isTap = false;
    QElapsedTimer _sincePress;
};

} // namespace vardel
