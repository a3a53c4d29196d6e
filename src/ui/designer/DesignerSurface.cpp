/*
 * Connects the drawing canvas with a designer page: it shows the drawing of the page's session and
 * turns pointer input into calls on the running command. Page and session signals lead to a new
 * content list, a new look or just new interaction marks. A press remembers the command's row, a
 * move beyond a tap starts a drag, and the release goes to the dragging command or becomes a tap.
 * The view is fitted around cards in the corners, and changes of it are reported to the page.
 */
#include "ui/designer/DesignerSurface.h"

#include "session/CaptureCommand.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"
#include "session/settings/AppSettings.h"

#include <QCursor>
#include <QGuiApplication>
#include <QLineF>
#include <QStyleHints>

namespace vardel {

// Divided by the zoom before the page gets it, so at zoom 2 a finger reaches 12 units of the
// drawing.
static constexpr double kFinger = 24; // pixels to each side

// Rect takes top and left before bottom and right, unlike QRectF with its x, y, width and height.
static Rect rectOf(const QRectF &area)
{
    return {float(area.top()), float(area.left()), float(area.bottom()), float(area.right())};
}

DesignerSurface::DesignerSurface(QQuickItem *parent)
    : DrawingCanvas(parent)
{
    setAcceptHoverEvents(true);
    connect(this, &DrawingCanvas::freeAreaChanged, this, [this] { fitTarget(false); });
}

void DesignerSurface::setPage(DesignerPageModel *page)
{
    if (page == _page)
        return;
    if (_page) {
        // Both directions have to be cut: the page's signals to this canvas, and viewChanged,
        // which has the page as its receiver.
        _page->disconnect(this);
        disconnect(_page);
    }
    _page = page;
    if (_page) {
        // From then on session() and running() answer null, as they do before a page is set.
        connect(_page, &QObject::destroyed, this, [this] { _page = nullptr; });
        connect(_page, &DesignerPageModel::sessionChanged, this, &DesignerSurface::followSession);
        connect(_page, &DesignerPageModel::bestFitWanted, this, &DesignerSurface::bestFit);
        connect(this, &DrawingCanvas::viewChanged, _page, [this] {
            const QRectF all = boundingRect();
            _page->setView(
                kFinger / zoom(), {viewport().toPage(all.topLeft()), viewport().toPage(all.bottomRight())});
        });
        connect(_page, &DesignerPageModel::panChanged, this, [this] {
            _page->isPanning() ? setCursor(Qt::OpenHandCursor) : unsetCursor();
        });
        // Only Redraw makes the content be listed again; the marks of the interaction are renewed
        // for each type.
        connect(_page, &DesignerPageModel::uxUpdated, this, [this](UxDesignerUpdateType type) {
            if (type == UxDesignerUpdateType::Redraw)
                showContent();
            showInteraction();
        });
    }
    // The page may already have its session, in which case sessionChanged came too early for this
    // canvas.
    followSession();
    emit pageChanged();
}

// A page has one session for as long as it lives.
void DesignerSurface::followSession()
{
    if (!session())
        return;
    const SessionEvents *events = &session()->events;
    for (auto signal : {&SessionEvents::jobActivated, &SessionEvents::edgeStyleActivated})
        connect(events, signal, this, &DesignerSurface::updateLook);
    connect(events, &SessionEvents::commandStarted, this, &DesignerSurface::followCommand);
    connectSession(*session());
    updateLook();
}

SessionContext *DesignerSurface::session() const
{
    return _page ? _page->session().get() : nullptr;
}

std::shared_ptr<DesignCommand> DesignerSurface::running() const
{
    return _page ? _page->running() : nullptr;
}

const EdgeStyleSetEntity *DesignerSurface::edgeStyles() const
{
    return session() ? session()->job->edgeStyleSet.get() : nullptr;
}

void DesignerSurface::showContent()
{
    // Several calls before the next frame set the same flag, so updatePolish() lists the content
    // just once for them.
    _isContentStale = true;
    polish();
}

void DesignerSurface::updatePolish()
{
    if (std::exchange(_isContentStale, false))
        listContent();
    DrawingCanvas::updatePolish();
}

void DesignerSurface::geometryChange(const QRectF &now, const QRectF &before)
{
    DrawingCanvas::geometryChange(now, before);
    if (now.size() != before.size())
        fitTarget(before.isEmpty());
}

// Fits the drawing anew if the canvas had no size before, if the view was still fitted or if the
// setting asks for it. Otherwise only the target changes, and the user's own view is kept.
void DesignerSurface::fitTarget(bool wasEmpty)
{
    const QRectF area = freeArea().isEmpty() ? boundingRect() : freeArea();
    if (area.isEmpty())
        return;
    const bool fits = wasEmpty || viewport().isFitted()
        || (session() && session()->settings.designer.get<bool>("autoBestFitMode"));
    if (fits)
        fit(area);
    else
        viewport().setTarget(rectOf(area), false);
    viewMoved();
}

// Fits the drawing into the target, then goes through the cards. For each one that covers part of
// the drawing it tries smaller parts of the room and keeps the one with the largest zoom that
// leaves the card's corner free.
void DesignerSurface::fit(const QRectF &target)
{
    // This moves the real viewport, so isDrawnOn() asked afterwards tells about the part just
    // tried.
    const auto zoomIn = [this](const QRectF &part) {
        viewport().setSource(area(part.size()));
        viewport().setTarget(rectOf(part), true);
        return viewport().bestFitZoom();
    };
    QRectF room = target;
    zoomIn(room);
    for (const QVariant &card : _corners) {
        const QRectF corner = room & card.toRectF();
        if (corner.isEmpty() || !isDrawnOn(corner))
            continue;
        const bool isLeft = corner.center().x() < room.center().x();
        const bool isHigh = corner.center().y() < room.center().y();
        // Takes the strip from the card's side: for a card at the top left, without(0, 30) lowers
        // the upper edge by 30; for one at the bottom right it raises the lower edge.
        const auto without = [&](double width, double height) {
            return room.adjusted(
                isLeft ? width : 0, isHigh ? height : 0, isLeft ? 0 : -width, isHigh ? 0 : -height);
        };
        constexpr double kTexts = 56; // beside the drawing
        float zoom = viewport().bestFitZoom();
        const Rect drawn = area({});
        // Room left over at the present zoom. With a width of 1000 and a drawing 400 wide at zoom
        // 2, 1000 - 800 - 112 leaves 88, and the first sideways try takes half of it, 44.
        const QSizeF spare(
            std::max(0., room.width() - drawn.width() * zoom - 2 * kTexts),
            std::max(0., room.height() - drawn.height() * zoom - 2 * kTexts));
        QRectF best = room;
        // From zoom 2 the bar falls to 0.8, and a part that fits less than that is refused. Each
        // success raises the bar to its own zoom, so at equal zoom the earlier part wins.
        zoom *= 0.4f; // better partly hidden than too small to read
        for (const QRectF &part : // a little aside if that will do, else at the rim, else smaller
             {without(0, spare.height() / 2), without(spare.width() / 2, 0), without(0, spare.height()),
              without(spare.width(), 0), without(0, corner.height()), without(corner.width(), 0)})
            if (const float fitted = zoomIn(part); fitted > 1.001f * zoom && !isDrawnOn(corner)) {
                best = part;
                zoom = fitted;
            }
        // The viewport still stands at the last part tried, so the best one is set again. It is
        // also the room in which the next card is judged.
        zoomIn(room = best);
    }
}

// A card that comes gets its room, but what the user works on stays where it is, also when the card goes.
void DesignerSurface::setCorners(const QVariantList &corners)
{
    if (corners == _corners)
        return;
    // Only a growing number of cards counts as coming; exchanging one for another leaves the view
    // alone.
    const bool comes = corners.size() > _corners.size();
    _corners = corners;
    if (comes && !running())
        fitTarget(false);
    emit cornersChanged();
}

void DesignerSurface::bestFit()
{
    fit(freeArea().isEmpty() ? boundingRect() : freeArea());
    viewJumped();
}

void DesignerSurface::zoomBy(double factor)
{
    viewport().centerZoomOnPoint(float(viewport().zoom() * factor), boundingRect().center());
    viewMoved();
}

void DesignerSurface::lookCloser(int step)
{
    static constexpr ZoomLevelType levels[]
        = {ZoomLevelType::ZoomLevel1, ZoomLevelType::ZoomLevel2, ZoomLevelType::ZoomLevel3,
           ZoomLevelType::ZoomLevel4};
    // A positive value means that a closer look is under way. A second one would overwrite the
    // zoom to which endLook() returns. The step indexes the levels directly and has to be 0 to 3.
    if (_zoomBefore > 0)
        return;
    _zoomBefore = viewport().setZoomLevel(pointerAt(), levels[step]);
    viewMoved();
}

void DesignerSurface::endLook()
{
    if (_zoomBefore <= 0)
        return;
    viewport().centerZoomOnPoint(std::exchange(_zoomBefore, 0), pointerAt());
    viewMoved();
}

DesignerSurface::OneFinger DesignerSurface::oneFinger() const
{
    // Panning comes before the command, so holding the space bar moves the view even while a
    // command would take the drag.
    if (!_page || _page->isPanning())
        return OneFinger::MovesView;
    const auto command = running();
    return command && command->isPointerInteractionEnabled() ? OneFinger::Works : OneFinger::TapsOrMovesView;
}

double DesignerSurface::mouseSlip() const
{
    const auto command = running();
    return command && command->isGripAt(_pressedAt) ? kMouseSlip : DrawingCanvas::mouseSlip();
}

// A capture may go on with a new command of its kind while the finger is down.
void DesignerSurface::followCommand()
{
    const auto command = running();
    // Rows are compared because the next capture is another object of the same kind. During a drag
    // the press never goes on, since the old command holds it.
    const bool goesOn = command && command->asCapture() && &command->row() == _pressed && !_dragging;
    if (isPressed() && !goesOn)
        cancelPress();
    showInteraction();
}

void DesignerSurface::pressed(const CanvasPointer &pointer)
{
    const auto command = running();
    _pressed = command ? &command->row() : nullptr;
    // Kept because the drag begins only at a later move, yet has to start where the finger went
    // down.
    _pressedAt = pointer.at;
}

void DesignerSurface::moved(const CanvasPointer &pointer)
{
    const auto command = running();
    if (!command)
        return;
    if (pointer.isDown && command->isPointerInteractionEnabled()) {
        if (pointer.isTap)
            return;
        // The exchange gives null only at the first move of the drag, so the command gets one
        // onPointerDown, ahead of its moves.
        if (!std::exchange(_dragging, command))
            command->onPointerDown(_pressedAt, nullptr);
    } else if (pointer.isDown && oneFinger() != OneFinger::Works) {
        return;
    }
    command->onPointerMove(pointer.at, pointer.time);
    showInteraction();
}

// Who had the press gets the release.
void DesignerSurface::released(const CanvasPointer &pointer)
{
    const auto command = running();
    // The dragging command gets the release even if another one runs by now. A tap needs a running
    // command of the row that was pressed.
    if (const auto dragging = std::exchange(_dragging, nullptr))
        dragging->onPointerUp(pointer.at, pointer.time);
    else if (command && &command->row() == _pressed && (command->asCapture() || !isRepeated(pointer)))
        tapped(*command, pointer.at);
    showInteraction();
}

// The rest of a double tap would go to the next command, and erase or draw a second time. But two lines that
// meet can be chosen as quickly as one likes.
bool DesignerSurface::isRepeated(const CanvasPointer &tap)
{
    constexpr double kSlip = 20;
    const auto command = running();
    const int interval = QGuiApplication::styleHints()->mouseDoubleClickInterval();
    // Measured on the canvas, so the tolerance does not change with the zoom.
    const QLineF slip(viewport().toCanvas(_tappedAt), viewport().toCanvas(tap.at));
    // A refused tap does not restart the clock. With an interval of 400 ms and taps at 0, 300 and
    // 500 ms on one spot, the second is dropped and the third counts.
    if (_sinceTap.isValid() && _sinceTap.elapsed() < interval && slip.length() < kSlip
        && (_tapped.lock() != command || elementAt(tap.at) == elementAt(_tappedAt)))
        return true;
    _sinceTap.start();
    _tappedAt = tap.at;
    _tapped = command;
    return false;
}

void DesignerSurface::cancelled()
{
    _pressed = nullptr;
    // Emptied before the call, so the command is no longer held as dragging when it hears of the
    // cancel.
    if (const auto dragging = std::exchange(_dragging, nullptr))
        dragging->onPointerCancel();
    showInteraction();
}

// Also when the mouse goes over what floats on the canvas. As after a cancelled drag the command takes back
// what it showed for the pointer. To Qt a finger may hover, too, until the next one comes.
void DesignerSurface::hoverLeaveEvent(QHoverEvent *)
{
    const auto command = running();
    if (!command || isPressed())
        return;
    if (!command->isPointerInteractionEnabled()) // else it shows nothing but what is dragged
        command->onPointerCancel();
    command->clearRolloverElements();
    showInteraction();
}

void DesignerSurface::mousePressEvent(QMouseEvent *event)
{
    forceActiveFocus(Qt::MouseFocusReason);
    DrawingCanvas::mousePressEvent(event);
}

void DesignerSurface::touchEvent(QTouchEvent *event)
{
    forceActiveFocus(Qt::MouseFocusReason);
    DrawingCanvas::touchEvent(event);
}

} // namespace vardel
