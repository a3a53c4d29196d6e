/*
 * Turns display lists into one image per layer and puts these into the scene graph under one
 * matrix. A new list, look or view leads to repaint(), which starts a painter on a worker or, for
 * the interaction layer, leaves the work to updatePolish(). Both hand their result to install(),
 * and updatePaintNode() passes it on to the nodes with the next frame. The flags of LayerState tie
 * the steps together: isPainting keeps a second painter from starting, isStale sends the running
 * one round again, isNew marks a picture that the scene lacks.
 */
#include "ui/designer/DrawingCanvas.h"

#include "render/DrawingPainter.h"
#include "session/Worker.h"

#include <QPainter>
#include <QPointer>
#include <QQuickWindow>
#include <QSGTransformNode>

namespace vardel {

namespace {

// Markers and short labels reach beyond the points that they belong to.
constexpr double kOverhang = 80;

// How far beyond that a longer one may reach. Measuring it would take as long as painting it.
double beyondOverhang(const QString &text, double letterHeight = 16)
{
    // Each letter counts as 0.8 of its height, with four to spare. Ten letters of 16 pixels make
    // 14 * 12.8 = 179.2, so 99.2 beyond the overhang; two make 76.8, which it covers already.
    return std::max(0.0, double(text.size() + 4) * letterHeight * 0.8 - kOverhang);
}

QRectF contentRect(const DisplayList &list, const QTransform &map)
{
    // Inside out at first, so that the first point covered sets all four sides. The callers leave
    // out empty lists.
    double left = 1e9, top = 1e9, right = -1e9, bottom = -1e9;
    const auto cover = [&](Point p, double around = 0) {
        const QPointF at = map.map(QPointF(p.x, p.y));
        left = std::min(left, at.x() - around), right = std::max(right, at.x() + around);
        top = std::min(top, at.y() - around), bottom = std::max(bottom, at.y() + around);
    };
    for (const auto &fill : list.fills)
        for (Point p : fill.outline)
            cover(p);
    for (const auto &line : list.lines)
        cover(line.start), cover(line.end);
    // cover() adds its second argument after mapping, in pixels, so a radius of the page is scaled
    // first. The whole circle counts, even for a short arc.
    for (const auto &arc : list.arcs)
        cover(arc.center, arc.radius * map.m11());
    for (const auto &marker : list.markers)
        cover(marker.at);
    // Taken as at least 16 pixels high: a height of 5 counts as 16 at zoom 2, and as 20 at zoom 4.
    for (const auto &label : list.labels)
        cover(label.at, beyondOverhang(label.text, std::max(16.0, label.height * map.m11())));
    for (const auto &corner : list.corners)
        cover(corner.at);
    for (const auto &extent : list.extents)
        for (Point end : {extent.start, extent.end})
            cover(end, beyondOverhang(extent.text));
    for (const auto &angle : list.angles)
        cover(angle.arc.center, angle.arc.radius * map.m11() + beyondOverhang(angle.text));
    return QRectF(QPointF(left, top), QPointF(right, bottom))
        .adjusted(-kOverhang, -kOverhang, kOverhang, kOverhang);
}

// Giving back the memory of an image takes longer than to have a worker do so.
void letGo(QImage image)
{
    // One MiB. An image of 512 by 512 pixels at 4 bytes each is just not above it and is freed
    // right here.
    constexpr qsizetype kLarge = 1 << 20;
    if (image.sizeInBytes() > kLarge)
        discard(std::move(image));
}

} // namespace

DrawingCanvas::DrawingCanvas(QQuickItem *parent)
    : QQuickItem(parent)
    , _look(std::make_shared<DrawingLook>())
{
    setFlag(ItemHasContents);
    setClip(true);
    setAcceptedMouseButtons(Qt::LeftButton | Qt::MiddleButton);
    setAcceptTouchEvents(true);
    _sharpen.setSingleShot(true);
    _sharpen.setInterval(100);
    // The interaction layer is not among these, as viewMoved() repaints it at once.
    connect(&_sharpen, &QTimer::timeout, this, [this] {
        for (Layer layer : {Issue, Diagram, Debug})
            repaint(layer);
    });
}

DrawingCanvas::~DrawingCanvas() = default; // painters hold all that they need and find this item gone

void DrawingCanvas::setDark(bool isDark)
{
    if (isDark == _isDark)
        return;
    _isDark = isDark;
    updateLook();
    emit darkChanged();
}

void DrawingCanvas::updateLook()
{
    if (const EdgeStyleSetEntity *styles = edgeStyles())
        setLook(std::make_shared<DrawingLook>(*styles, _isDark));
}

void DrawingCanvas::setLook(std::shared_ptr<const DrawingLook> look)
{
    // A painter that runs keeps its share of the old look; repaint() marks its layer as stale, so
    // that it paints once more with the new one.
    _look = std::move(look);
    for (int layer = 0; layer < LayerCount; ++layer)
        repaint(Layer(layer));
}

void DrawingCanvas::show(Layer layer, List list)
{
    // The new list has to be in place before repaint(), which decides by it whether there is
    // anything to paint.
    List old = std::exchange(_layers[layer].list, std::move(list));
    if (old && layer != Interaction) // which is small
        discard(std::move(old));
    repaint(layer);
}

void DrawingCanvas::setFreeArea(const QRectF &area)
{
    if (area == _freeArea)
        return;
    _freeArea = area;
    emit freeAreaChanged();
}

void DrawingCanvas::viewMoved()
{
    // A movement ends a jump: the old images move along at once instead of waiting for the
    // painters. The timer is not restarted while it runs, so a long movement gets sharper images
    // on the way and not just at its end.
    _isJumping = false;
    if (!_sharpen.isActive())
        _sharpen.start();
    repaint(Interaction);
    emit viewChanged();
    update();
}

void DrawingCanvas::viewJumped()
{
    _isJumping = true;
    // A painter at work has the old view and must go round again. Layers without one are started
    // by updatePolish().
    for (LayerState &state : _layers)
        state.isStale = state.isPainting;
    emit viewChanged();
    polish();
    update();
}

void DrawingCanvas::updatePolish()
{
    for (Layer layer : {Issue, Diagram, Debug})
        if (_isJumping && !_layers[layer].isPainting) // else it is painted for the new view already
            repaint(layer);
    const List &list = _layers[Interaction].list;
    // The exchange stands first, so that the flag falls even if the list is empty; otherwise
    // isSettled() would stay false. This picture has no margin, since each movement paints it
    // anew.
    if ((std::exchange(_isInteractionStale, false) || _isJumping) && list && !list->isEmpty())
        install(Interaction, paintPicture(list, _look, _viewport, boundingRect(), pixelRatio()));
}

bool DrawingCanvas::isPainting() const
{
    return std::ranges::any_of(_layers, &LayerState::isPainting);
}

bool DrawingCanvas::isSettled() const
{
    return !_isJumping && !_isInteractionStale && !_sharpen.isActive()
        && std::none_of(
            _layers.begin(), _layers.end(), [](const auto &l) { return l.isPainting || l.isNew; });
}

double DrawingCanvas::pixelRatio() const
{
    return window() ? window()->effectiveDevicePixelRatio() : 1;
}

void DrawingCanvas::repaint(Layer layer)
{
    LayerState &state = _layers[layer];
    if (width() <= 0 || height() <= 0)
        return;
    // This takes effect even while a painter runs. That one finds the list empty when it is done
    // and drops its picture.
    if (!state.list || state.list->isEmpty())
        return install(layer, {});
    if (layer == Interaction) {
        _isInteractionStale = true; // painted once a frame, however often it changes before
        return polish();
    }
    if (state.isPainting) {
        state.isStale = true;
        return;
    }
    state.isPainting = true;
    start("canvas", [self = QPointer(this), layer]() -> QCoro::Task<> {
        LayerState *state = &self->_layers[layer];
        do {
            state->isStale = false;
            List list = state->list;
            if (!list || list->isEmpty()) // emptied while the last one was painted
                break;
            // A margin around the view, so that the edges are there when it moves.
            const double right = self->width() / 4, bottom = self->height() / 4;
            // An item of 800 by 600 is painted as 1200 by 900, starting at -200, -150.
            const QRectF covered = self->boundingRect().adjusted(-right, -bottom, right, bottom);
            const double ratio = self->pixelRatio();
            // paintPicture() is static and gets values and shared pointers, so it needs nothing of
            // the item while it runs.
            Picture picture = co_await onWorker(
                &DrawingCanvas::paintPicture, list, self->_look, self->_viewport, covered, ratio);
            // Given back before the check below, so that it happens even if the item is gone. As
            // state points into the item, it must not be used until that check has passed.
            discard(std::move(list));
            if (!self)
                co_return;
            // If the list was emptied meanwhile, the layer is cleared already, and this picture
            // would bring the old drawing back.
            if (state->list && !state->list->isEmpty())
                self->install(layer, std::move(picture));
        } while (state->isStale);
        // Must come before the update: during a jump, updatePaintNode() changes nothing as long as
        // a layer is painting.
        state->isPainting = false;
        self->update(); // which may have waited for this
    });
}

void DrawingCanvas::install(Layer layer, Picture picture)
{
    if (picture.image.isNull() && _layers[layer].picture.image.isNull() && !_layers[layer].isNew)
        return; // it is empty
    _layers[layer].picture = std::move(picture);
    _layers[layer].isNew = true;
    update();
}

DrawingCanvas::Picture DrawingCanvas::paintPicture(
    List list, std::shared_ptr<const DrawingLook> look, CanvasViewport view, QRectF covered,
    double pixelRatio)
{
    // Cut to the drawing, so that a small one takes a small image, then widened to whole pixels:
    // 100.3 to 200.6 becomes 100 to 201. With nothing in reach the picture is null, which clears
    // the layer.
    covered = covered.intersected(contentRect(*list, view.transform())).toAlignedRect();
    if (covered.isEmpty())
        return {};
    QImage image((covered.size() * pixelRatio).toSize(), QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.scale(pixelRatio, pixelRatio);
    painter.translate(-covered.topLeft());
    paint(painter, *list, *look, view.transform());

    // The rectangle is in page units with y negated: a corner at page y 50 is stored as -50, and
    // 400 pixels at zoom 2 are 200 wide.
    const Point corner = view.toPage(covered.topLeft());
    return {image, {corner.x, -corner.y, covered.width() / view.zoom(), covered.height() / view.zoom()}};
}

QSGNode *DrawingCanvas::updatePaintNode(QSGNode *old, UpdatePaintNodeData *)
{
    auto *root = static_cast<QSGTransformNode *>(old);
    // The old images stay together with the old matrix, so that no layer shows the new view before
    // the others.
    if (root && _isJumping && isPainting())
        return root;
    _isJumping = false;
    if (!root) {
        root = new QSGTransformNode;
        _nodes.forget(); // another window: it gets every layer again
        for (LayerState &state : _layers)
            state.isNew = true;
    }
    for (int i = 0; i < LayerCount; ++i) {
        LayerState &state = _layers[i];
        if (!std::exchange(state.isNew, false))
            continue;
        // The image shown so far is kept until the nodes have the new one, and then let go.
        QImage old = std::exchange(state.shown, state.picture.image);
        _nodes.show(i, state.picture.image, state.picture.rect, *root, *window());
        letGo(std::move(old));
    }
    const QTransform view = _viewport.transform();
    QMatrix4x4 matrix;
    // Translated first, then scaled, so that the shift is in pixels: at zoom 2 and a shift of 30,
    // x = 10 lands on 50. The scale is positive for y, too, because the pictures' rectangles have
    // it negated already.
    matrix.translate(float(view.dx()), float(view.dy()));
    matrix.scale(float(view.m11()));
    if (root->matrix() != matrix) // else all layers would be drawn anew
        root->setMatrix(matrix);
    return root;
}

void DrawingCanvas::itemChange(ItemChange change, const ItemChangeData &data)
{
    QQuickItem::itemChange(change, data);
    // The images have the old number of pixels, so they are painted again as after a movement.
    if (change == ItemDevicePixelRatioHasChanged)
        viewMoved();
}

} // namespace vardel
