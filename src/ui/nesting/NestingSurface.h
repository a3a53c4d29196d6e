#pragma once

#include "render/LayoutDisplay.h"
#include "render/Snap.h"
#include "ui/designer/DesignerSurface.h"

#include <QTimer>

namespace vardel {

class MoveSlabCommand;
class NestingPageModel;
class RotateShapeToEdgesCommand;
class ShapeEditCommand;

// The canvas of the nesting page: pieces are chosen, dragged, turned and nudged on it, and slabs change their
// places. Until the finger lifts only the picture moves.
class NestingSurface : public DesignerSurface
{
    Q_OBJECT
    QML_ELEMENT
public:
    using Shape = LayoutScene::Shape;
    using Shapes = LayoutScene::Shapes;

    explicit NestingSurface(QQuickItem *parent = nullptr);

protected:
    void connectSession(SessionContext &session) override;
    Rect area(QSizeF room) const override;
    void listContent() override;
    void showInteraction() override;

    OneFinger oneFinger() const override;
    double mouseSlip() const override;
    void pressed(const CanvasPointer &pointer) override;
    void moved(const CanvasPointer &pointer) override;
    void released(const CanvasPointer &pointer) override;
    void cancelled() override;
    void tapped(DesignCommand &command, Point at) override;
    const Element *elementAt(Point at) const override;
    void hoverLeaveEvent(QHoverEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void keyReleaseEvent(QKeyEvent *event) override;

private:
    // What a press does to the pieces chosen
    struct Drag {
        std::shared_ptr<ShapeEditCommand> edit; // null: there is none
        Shapes chosenBefore = {};
        bool isFrame = false; // that chooses what it touches
        Point start = {}, last = {};
        Point by = {0, 0};
        double radians = 0;
        double angle = 0; // of the pointer around the first piece, when it last turned them
        bool isTurning = false, isSquared = false;
        Snap snap = {};

        Rect frame() const;
    };

    NestingPageModel *nesting() const;
    LayoutScene *scene() const;
    template <class Command> std::shared_ptr<Command> runs() const
    {
        return std::dynamic_pointer_cast<Command>(running());
    }
    Shapes chosen() const;
    void updateAids();
    void redraw();

    void beginDrag(const std::shared_ptr<ShapeEditCommand> &edit, const CanvasPointer &pointer);
    void drag(const CanvasPointer &pointer);
    void turn(const SlabShapeElement &first, const CanvasPointer &pointer);
    Snap findSnap(const Shapes &chosen) const;
    void change(ShapeEditCommand &edit, Point by, double radians); // the pieces chosen, as one step
    void nudge(ShapeEditCommand &edit, int key, Qt::KeyboardModifiers keys);
    void restack(ShapeEditCommand &edit, bool isForward);
    void moveSlab(MoveSlabCommand &move, Point at);
    void pickEdge(RotateShapeToEdgesCommand &turn, Point at);
    void hover(Point at);
    void stopHovering();

    void showFaulty(const ElementList &elements);
    void addDrag(DisplayList &list, const Shapes &chosen) const;
    void addHandles(DisplayList &list, const Shapes &chosen) const;
    void addSlabMove(DisplayList &list, const MoveSlabCommand &move) const;
    void addEdges(DisplayList &list, const RotateShapeToEdgesCommand &turn) const;

    LayoutDisplay _display;
    Drag _drag;
    bool _isControlHeld = false;
    Qt::KeyboardModifiers _keysAtPress;
    Shape _hovered; // whose name shows whole
    QTimer _hovering;
};

} // namespace vardel
