/*
 * Turns presses, moves, taps and keys into changes of the layout, depending on the command that
 * runs. A press fills _drag, moves gather an offset and an angle in it and refresh the picture,
 * and the release empties it and hands the sum to change(), which alters the pieces and executes
 * the command once. Arrow keys reach change() through nudge(). A slab move keeps its source and
 * target in the command itself, and edges are picked by taps. Since a drag leaves the pieces alone
 * until release, cancelling it restores just the selection.
 */
#include "commands/layout/MoveSlabCommand.h"
#include "commands/layout/RotateShapeToEdgesCommand.h"
#include "commands/layout/ShapeEditCommand.h"
#include "core/Geometry.h"
#include "model/outline/OutlineEdges.h"
#include "session/SessionContext.h"
#include "session/settings/AppSettings.h"
#include "ui/nesting/NestingSurface.h"

#include <numbers>

namespace vardel {

using namespace geometry;

static constexpr double kEighthTurn = std::numbers::pi / 4;

static bool isIn(const NestingSurface::Shapes &shapes, const NestingSurface::Shape &shape)
{
    return std::ranges::find(shapes, shape) != shapes.end();
}

Rect NestingSurface::Drag::frame() const
{
    // Starts as a box without size and is stretched to the pointer, so the frame may be drawn in
    // any direction.
    Rect box(start, start);
    box.adjustRectangle(last);
    return box;
}

NestingSurface::OneFinger NestingSurface::oneFinger() const
{
    // While one of these commands runs, one finger drags pieces or slabs; in pan mode or without a
    // scene the base class decides.
    const bool wantsDrags = runs<ShapeEditCommand>() || runs<MoveSlabCommand>();
    return wantsDrags && scene() && !page()->isPanning() ? OneFinger::Works : DesignerSurface::oneFinger();
}

// Pieces are moved by less than a finger's breadth, too.
double NestingSurface::mouseSlip() const
{
    return runs<ShapeEditCommand>() ? kMouseSlip : DesignerSurface::mouseSlip();
}

void NestingSurface::pressed(const CanvasPointer &pointer)
{
    stopHovering();
    show(Issue, {});
    page()->toasts()->clearIssue();
    if (const auto edit = runs<ShapeEditCommand>())
        return beginDrag(edit, pointer);
    if (const auto move = runs<MoveSlabCommand>()) {
        // Null for a press beside all slabs. Then moveSlab() finds no target either, and the
        // release does nothing.
        move->source = scene()->slabAt(pointer.at);
        _drag.last = pointer.at;
        return showInteraction();
    }
    DesignerSurface::pressed(pointer);
}

void NestingSurface::moved(const CanvasPointer &pointer)
{
    if (!pointer.isDown)
        return hover(pointer.at);
    if (const auto move = runs<MoveSlabCommand>())
        moveSlab(*move, pointer.at);
    else if (!_drag.edit)
        return DesignerSurface::moved(pointer);
    else if (!pointer.isTap) // else a trembling finger would move what snaps from afar
        drag(pointer);
    showInteraction();
}

void NestingSurface::released(const CanvasPointer &pointer)
{
    if (const auto move = runs<MoveSlabCommand>()) {
        // The release may lie elsewhere than the last move, so the target is worked out once more
        // before the command is asked whether it is ready.
        moveSlab(*move, pointer.at);
        if (move->isReadyToExecute())
            move->executeCommand(true);
        else
            move->source = move->target = nullptr;
        _drag = {};
        return showInteraction();
    }
    if (!_drag.edit)
        return DesignerSurface::released(pointer);
    if (!pointer.isTap)
        drag(pointer);
    // _drag is emptied before the pieces change, because executing the command can redraw. With
    // the old offset still in place they would be drawn moved twice.
    const Drag done = std::exchange(_drag, {});
    // A frame has already set the selection while it was drawn. Otherwise the snap is added here:
    // a drag by 12 with a snap of 0.5 moves the pieces by 12.5.
    if (!done.isFrame)
        change(*done.edit, done.by.moved(done.snap.by.x, done.snap.by.y), done.radians);
    redraw();
}

void NestingSurface::cancelled()
{
    const Drag dropped = std::exchange(_drag, {});
    // If another command runs by now, the selection of the old one is left as it is.
    if (dropped.edit && dropped.edit == running()) {
        dropped.edit->shapeSelectionClear();
        for (const Shape &shape : dropped.chosenBefore)
            dropped.edit->shapeSelectionAdd(shape);
    }
    if (const auto move = runs<MoveSlabCommand>())
        move->source = move->target = nullptr;
    DesignerSurface::cancelled();
    showContent();
}

// A press on a piece chooses it, one beside all pieces begins a frame. With Shift a piece joins the others or
// leaves them, with Control all that are chosen turn.
void NestingSurface::beginDrag(const std::shared_ptr<ShapeEditCommand> &edit, const CanvasPointer &pointer)
{
    _drag = {.edit = edit, .chosenBefore = edit->shapeSelection(), .start = pointer.at, .last = pointer.at};
    const bool isShift = pointer.keys & Qt::ShiftModifier;
    // With Control the selection stays as it is, since a turn is to follow. If nothing is chosen
    // yet, Control picks a piece like a plain press.
    if (!(pointer.keys & Qt::ControlModifier) || _drag.chosenBefore.empty()) {
        const Shape shape = scene()->shapeAt(pointer.at);
        _drag.isFrame = !shape;
        if (!shape && !isShift)
            edit->shapeSelectionClear();
        else if (shape)
            isShift ? edit->shapeSelectionToggle(shape) : edit->shapeSelectionAs(shape);
    }
    redraw();
}

void NestingSurface::drag(const CanvasPointer &pointer)
{
    const Point before = std::exchange(_drag.last, pointer.at);
    Shapes chosen = _drag.edit->shapeSelection();
    if (_drag.isFrame) {
        const Shapes touched = scene()->shapesIn(_drag.frame());
        // The selection follows the frame both ways: pieces it no longer touches are dropped, so
        // shrinking it undoes what growing it chose.
        for (const Shape &shape : chosen)
            if (!isIn(touched, shape))
                _drag.edit->shapeSelectionRemove(shape);
        for (const Shape &shape : touched)
            _drag.edit->shapeSelectionAdd(shape);
    } else if (chosen.empty()) {
        return;
    } else if (pointer.keys & Qt::ControlModifier) {
        turn(*chosen.front(), pointer);
        // Turned pieces do not snap, so guides and offset left from moving before must not be
        // applied on release.
        _drag.snap = {};
    } else {
        // Added up step by step instead of taken from the start point, as Control may be pressed
        // midway. Moving by 5, turning while the pointer travels 20, then moving by 3 gives an
        // offset of 8.
        _drag.by = _drag.by.moved(pointer.at.x - before.x, pointer.at.y - before.y);
        _drag.snap = findSnap(chosen);
    }
}

// Each piece turns about its middle, as the pointer goes around the first one. With Shift the longest edge of
// that comes to lie at a multiple of 45 degrees, from where it goes on in steps of as much.
void NestingSurface::turn(const SlabShapeElement &first, const CanvasPointer &pointer)
{
    // The scene still has the piece at its old place, so the offset dragged so far is added to its
    // middle.
    const Point middle = scene()->boxOf(first).center();
    const double angle = angleBetweenPoints(middle.moved(_drag.by.x, _drag.by.y), pointer.at);
    // The first call just notes where the pointer stands, so the pieces do not jump to its angle.
    if (!std::exchange(_drag.isTurning, true))
        _drag.angle = angle;
    const double swept = radiansBetweenAngles2(angle, _drag.angle);
    const bool isStepped = pointer.keys & Qt::ShiftModifier;
    if (!isStepped) {
        _drag.radians += swept;
        _drag.angle = angle;
    } else if (!_drag.isSquared) {
        // The first step with Shift ignores the pointer's sweep. The edge's end is turned about
        // its start by the angle so far, which gives its present direction: one lying at 50
        // degrees is brought to 45.
        if (const ShapeEdge *edge = findLongestEdge(first.unfinishedEdges()))
            _drag.radians += findAngleDeltaBetweenPointsToNearest45(
                edge->start(), edge->end().rotated(edge->start(), _drag.radians));
        _drag.angle = angle;
    } else if (std::abs(swept) >= kEighthTurn) {
        // Nothing turns until the pointer has gone 45 degrees, and then by exactly one step. The
        // count restarts at the pointer, so of a sweep of 50 degrees the surplus 5 are dropped.
        _drag.radians += std::copysign(kEighthTurn, swept);
        _drag.angle = angle;
    }
    // Letting go of Shift resets this, so pressing it again squares the pieces anew from their
    // free angle.
    _drag.isSquared = isStepped;
}

// On the slab that holds all of the first piece
Snap NestingSurface::findSnap(const Shapes &chosen) const
{
    if (!session()->settings.designerLayout.get<bool>("autoSnapShapeMode"))
        return {};
    // The box a piece would have if dropped now, as the scene does not know about the drag yet.
    const auto boxOf = [this](const Shape &shape) {
        Polygon outline = scene()->outlineOf(*shape);
        outline.rotate(_drag.radians);
        outline.offset(_drag.by.x, _drag.by.y);
        return outline.boundingBox();
    };
    Rect box = boxOf(chosen.front());
    const auto slab = scene()->slabAround(box);
    if (!slab)
        return {};
    // The first piece alone decides on the slab, but the box grows around all pieces chosen, so
    // they snap as one block and keep their distances.
    for (const Shape &shape : chosen)
        box.adjustRectangle(boxOf(shape));
    std::vector<Rect> others;
    // Chosen pieces are left out, or the block would snap to the places it is just leaving.
    for (const Shape &shape : slab->shapes)
        if (!isIn(chosen, shape))
            others.push_back(scene()->boxOf(*shape));
    return snap(box, scene()->workAreaOf(*slab), others);
}

void NestingSurface::change(ShapeEditCommand &edit, Point by, double radians)
{
    const Shapes chosen = edit.shapeSelection();
    const bool isMoved = by.x != 0 || by.y != 0;
    // A press that merely chose a piece ends here, without executing the command.
    if (chosen.empty() || (!isMoved && radians == 0))
        return;
    edit.modifySelection();
    for (const Shape &shape : chosen) {
        if (radians != 0)
            shape->rotate(radians);
        if (isMoved)
            shape->offset(by.x, by.y);
    }
    scene()->settle(chosen);
    // The command is told the same offset and angle that the pieces just got, so both have to stay
    // in step.
    if (isMoved)
        edit.offset(by.x, by.y);
    if (radians != 0)
        edit.rotate(float(radians));
    edit.executeCommand(true);
}

void NestingSurface::moveSlab(MoveSlabCommand &move, Point at)
{
    const auto slab = move.source ? scene()->slabAt(at) : nullptr;
    // A slab cannot go next to itself, so over its own place there is no target.
    move.target = slab != move.source ? slab : nullptr;
    // The middle itself counts as left: on a target from 100 to 300 that is x up to and including
    // 200.
    move.isPagePointLeftHalf = move.target && at.x <= scene()->boxOf(*move.target).center().x;
    _drag.last = at; // where the small one shows
}

void NestingSurface::tapped(DesignCommand &command, Point at)
{
    if (const auto turn = runs<RotateShapeToEdgesCommand>())
        pickEdge(*turn, at);
    else
        command.onPagePointClicked(at);
}

const Element *NestingSurface::elementAt(Point at) const
{
    return scene() ? scene()->shapeAt(at).get() : nullptr;
}

// The nearest edge of the piece that was hit, else the nearest one on the slab or of its work area.
void NestingSurface::pickEdge(RotateShapeToEdgesCommand &turn, Point at)
{
    const auto slab = scene() ? scene()->slabAt(at) : nullptr;
    if (!slab)
        return;
    const Rect box = scene()->boxOf(*slab);
    // Outlines and work area are in the slab's coordinates. For a slab with its corner at 100, 50
    // a tap at 130, 70 becomes 30, 20.
    const Point inner = at.moved(-box.left, -box.top);
    const Shape hit = scene()->shapeAt(at);
    Shape nearest;
    Polygon::Edge edge;
    const auto hold = [&](const Polygon &outline, const Shape &shape) {
        const Polygon::Edge found = outline.findClosestPolygonEdgeAtPoint(inner);
        // At equal distance the edge found first stays, so pieces win over the work area, which is
        // tried last.
        if (found.distance < edge.distance)
            edge = found, nearest = shape;
    };
    // If the tap hit a piece of this slab, just that one is searched. A hit on none, or on a piece
    // that belongs to another slab, opens the search to all pieces here.
    for (const Shape &shape : slab->shapes)
        if (shape == hit || !isIn(slab->shapes, hit))
            hold(shape->unfinishedPolygon(), shape);
    if (!isIn(slab->shapes, hit))
        hold(Polygon(slab->workAreaRectangle), nullptr);
    turn.shapeSelectionAdd(slab, nearest, {edge.start, edge.end});
    // A tap that does not complete the command is kept in it, and it waits for the next one.
    if (turn.isReadyToExecute())
        turn.executeCommand(false);
    redraw();
}

void NestingSurface::nudge(ShapeEditCommand &edit, int key, Qt::KeyboardModifiers keys)
{
    const bool isFar = keys & Qt::ShiftModifier;
    if (keys & Qt::ControlModifier) {
        const bool isLeft = key == Qt::Key_Left || key == Qt::Key_Up;
        constexpr double kStep = 0.1111; // of an eighth turn: about 5 degrees
        // Left and Up turn one way, Right and Down the other: 45 × 0.1111 is about 5 degrees, with
        // Shift it is the full 45.
        return change(edit, {0, 0}, (isLeft ? 1 : -1) * kEighthTurn * (isFar ? 1 : kStep));
    }
    const bool isInCentimeters = session()->units().type() == UnitType::Centimeters;
    // In centimeters a step is 0.1, with Shift 0.5. Otherwise it is a sixteenth of an inch
    // (0.15875 cm), with Shift four of them, a quarter inch.
    const float step = (isInCentimeters ? 0.1f : 0.15875f) * (!isFar ? 1 : isInCentimeters ? 5 : 4);
    // Each difference is -1, 0 or 1. Up gives a positive y, as y grows upwards on the page.
    const int x = (key == Qt::Key_Right) - (key == Qt::Key_Left),
              y = (key == Qt::Key_Up) - (key == Qt::Key_Down);
    change(edit, {step * x, step * y}, 0);
}

// What lies under the pointer then is chosen, so that one reaches a piece below others.
void NestingSurface::restack(ShapeEditCommand &edit, bool isForward)
{
    const Shapes chosen = edit.shapeSelection();
    // The order is changed for one piece at a time; with several chosen the key does nothing.
    if (chosen.size() != 1)
        return;
    isForward ? scene()->bringForward(chosen.front()) : scene()->sendBackward(chosen.front());
    edit.shapeSelectionClear();
    if (const Shape shape = scene()->shapeAt(viewport().toPage(pointerAt())))
        edit.shapeSelectionAdd(shape);
    edit.restartCommand();
    showContent();
}

static bool isForPieces(int key)
{
    static constexpr int keys[]
        = {Qt::Key_Left, Qt::Key_Right, Qt::Key_Up, Qt::Key_Down, Qt::Key_PageUp, Qt::Key_PageDown};
    return std::ranges::count(keys, key) > 0;
}

// Those that it does not know go on to the page.
void NestingSurface::keyPressEvent(QKeyEvent *event)
{
    // Control is handled below but not accepted, so the page gets to see it as well.
    event->setAccepted(event->key() == Qt::Key_S || isForPieces(event->key()));
    if (isForPieces(event->key()) && !event->isAutoRepeat())
        _keysAtPress = event->modifiers(); // they may go up before the arrow
    if (event->key() == Qt::Key_S && !event->isAutoRepeat() && session())
        session()->settings.designerLayout.toggle("autoSnapShapeMode");
    if (event->key() == Qt::Key_Control) {
        _isControlHeld = true;
        showInteraction();
    }
}

void NestingSurface::keyReleaseEvent(QKeyEvent *event)
{
    event->setAccepted(isForPieces(event->key()));
    if (event->key() == Qt::Key_Control && !event->isAutoRepeat()) {
        _isControlHeld = false;
        showInteraction();
    }
    const auto edit = runs<ShapeEditCommand>();
    // Keys act when they go up and repeats are skipped, so a key held down makes one step. During
    // a press they are ignored, since the drag is working on the same pieces.
    if (!event->isAccepted() || event->isAutoRepeat() || !edit || !scene() || isPressed())
        return;
    if (event->key() == Qt::Key_PageUp || event->key() == Qt::Key_PageDown)
        restack(*edit, event->key() == Qt::Key_PageUp);
    else
        nudge(*edit, event->key(), _keysAtPress);
}

// A name that has no room on its piece shows after a while.
void NestingSurface::hover(Point at)
{
    const LayoutAids &aids = _display.aids;
    const bool hasNames = aids.textLayer && aids.slabShapeReference && zoom() >= 1;
    const Shape shape = scene() && running() && hasNames ? scene()->shapeAt(at) : nullptr;
    // The name already showing stays while the pointer moves within its piece. Any other move
    // restarts the wait, so the pointer has to rest for it to appear.
    if (_hovered && shape == _hovered)
        return;
    stopHovering();
    if (shape)
        _hovering.start();
}

void NestingSurface::stopHovering()
{
    _hovering.stop();
    // Redraws just when a name was showing, as this runs on nearly every move of the pointer.
    if (std::exchange(_hovered, nullptr))
        showInteraction();
}

void NestingSurface::hoverLeaveEvent(QHoverEvent *event)
{
    stopHovering();
    DesignerSurface::hoverLeaveEvent(event);
}

} // namespace vardel
