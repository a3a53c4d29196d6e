#pragma once

#include "render/CanvasViewport.h"
#include "render/DisplayList.h"
#include "render/DrawingLook.h"

#include <QImage>
#include <QQuickItem>
#include <QTimer>
#include <array>
#include <memory>

class QSGImageNode;
class QSGTransformNode;

namespace vardel {

// Shows a drawing in layers, each an image that a worker paints from a display list. While the view moves
// only the images' matrix changes; sharper ones follow. The interaction layer is small and painted at once,
// so that previews never lag behind the finger.
class DrawingCanvas : public QQuickItem
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(float zoom READ zoom NOTIFY viewChanged)
    // Where a fitted drawing goes: the part that no bar or card lies over.
    Q_PROPERTY(QRectF freeArea READ freeArea WRITE setFreeArea NOTIFY freeAreaChanged)
public:
    enum Layer { Issue, Diagram, Interaction, Debug, LayerCount };
    using List = std::shared_ptr<const DisplayList>;

    explicit DrawingCanvas(QQuickItem *parent = nullptr);
    ~DrawingCanvas() override;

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

protected:
    void updatePolish() override;
    QSGNode *updatePaintNode(QSGNode *old, UpdatePaintNodeData *) override;
    void itemChange(ItemChange change, const ItemChangeData &data) override;

private:
    // An image and the part of the page under it; y is negated, so that it grows downwards as in the scene.
    struct Picture {
        QImage image;
        QRectF rect;
    };
    struct LayerState {
        List list;
        Picture picture;
        bool isNew = false; // the picture has not reached the scene yet
        bool isStale = false; // asked for again while a painter runs
        bool isPainting = false;
    };

    void repaint(Layer layer);
    bool isPainting() const;
    void install(Layer layer, Picture picture);
    static Picture paintPicture(
        List list, std::shared_ptr<const DrawingLook> look, CanvasViewport view, QRectF covered,
        double pixelRatio);

    CanvasViewport _viewport;
    std::shared_ptr<const DrawingLook> _look;
    std::array<LayerState, LayerCount> _layers;
    std::array<QSGImageNode *, LayerCount> _nodes{};
    QRectF _freeArea;
    QTimer _sharpen;
    bool _isJumping = false;
};

} // namespace vardel
