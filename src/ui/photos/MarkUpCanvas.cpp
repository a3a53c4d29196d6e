/*
 * Shows a photo with its marks and turns what finger and pen do into new marks or erased ones.
 * press() begins a mark, move() extends it, and release() passes it by way of finishDrawing() to
 * store(), which saves the photo and has its marks painted anew. The layers Picture and Marks are
 * made on workers, while Drawing, with all that is unfinished, is painted in updatePolish();
 * updatePaintNode() gives them to the scene graph. A finished mark stays in _finished, and so in
 * Drawing, until Marks contains it.
 */
#include "ui/photos/MarkUpCanvas.h"

#include "commands/photos/MarkUpPhotoCommand.h"
#include "core/Geometry.h"
#include "render/MarkUpPainter.h"
#include "session/JobContext.h"
#include "session/PhotoContext.h"
#include "session/PhotoPicture.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "ui/photos/DrawnShape.h"
#include "ui/photos/MarkUpPlaces.h"
#include "ui/photos/Stencils.h"

#include <QDateTime>
#include <QGuiApplication>
#include <QPainter>
#include <QPointer>
#include <QQuickWindow>
#include <QSGTransformNode>

namespace vardel {

namespace {

Point pointOf(QPointF at)
{
    return {float(at.x()), float(at.y())};
}

// The sides of the head are half the shaft, turned by 45 degrees to either side about the tip and
// cut to 60 at most. A shaft of 100 gets sides of 50; one of 200 would get 100 and is cut to 60.
MarkUpPath arrow(Point start, Point end)
{
    MarkUpPath path{QUuid::createUuid(), {{start, end}}};
    constexpr float kLongestHead = 60;
    for (const double angle : {geometry::kPi / 4, -geometry::kPi / 4}) {
        Point side = geometry::midPoint(start, end).rotated(end, angle);
        if (side.distance(end) > kLongestHead)
            side = geometry::calculatePoint(end, side, kLongestHead);
        path.lines.push_back({side, end});
    }
    return path;
}

// As near as it can be to the place tapped without running over the edge of the photo
Point cornerOf(QSizeF size, QPointF tapped, QSizeF photo)
{
    const auto inside = [](double at, double length, double room) {
        // For a box 300 wide on a photo 800 wide, a tap at 700 gives 500. The inner max keeps the
        // upper bound from falling below zero when the box is wider than the photo: std::clamp
        // needs ordered bounds, and the box then starts at 0.
        return float(std::clamp(at, 0., std::max(0., room - length)));
    };
    return {
        inside(tapped.x(), size.width(), photo.width()), inside(tapped.y(), size.height(), photo.height())};
}

// `pixels` are those of the screen, of which the image takes a part. What lies outside of `changed` stays as
// it was before.
QImage paintChange(
    const std::vector<MarkUp> &markUps, QSizeF size, QRect pixels, double pixelRatio, QRect changed,
    const QImage &before, QPoint placeBefore)
{
    if (pixels.isEmpty())
        return {}; // a small window leaves the photo no room
    QImage image(pixels.size(), QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    // From here on, coordinates are pixels of the screen, as `changed` and `placeBefore` are, and
    // not of the image.
    painter.translate(-pixels.topLeft());
    if (!changed.isNull()) {
        // Source replaces pixels instead of blending them, so that the fill with a transparent
        // colour really empties the changed part. All marks are then painted again, but the clip
        // lets them through only there. Without emptying it first, half transparent ink would grow
        // darker with each pass.
        painter.setCompositionMode(QPainter::CompositionMode_Source);
        painter.drawImage(placeBefore, before);
        painter.fillRect(changed, Qt::transparent);
        painter.setCompositionMode(QPainter::CompositionMode_SourceOver);
        painter.setClipRect(changed);
    }
    painter.scale(pixelRatio, pixelRatio);
    paintMarkUps(painter, markUps, size);
    return image;
}

QImage paintLayer(const std::vector<MarkUp> &markUps, QSizeF size, QRect pixels, double pixelRatio)
{
    return paintChange(markUps, size, pixels, pixelRatio, {}, {}, {});
}

} // namespace

MarkUpCanvas::MarkUpCanvas(QQuickItem *parent)
    : QQuickItem(parent)
{
    // Without this flag Qt Quick would not call updatePaintNode().
    setFlag(ItemHasContents);
    setClip(true);
    qGuiApp->installEventFilter(this); // before the window's TapGuard, which keeps pens to itself
}

MarkUpCanvas::~MarkUpCanvas() = default; // workers hold all that they need and find this item gone

void MarkUpCanvas::setPhoto(const std::shared_ptr<PhotoContext> &photo)
{
    if (photo == _photo)
        return;
    // Both store into _photo, so they have to run before it is replaced: else the last mark would
    // land on the next photo.
    finishText();
    finishDrawing();
    if (const auto session = _session.lock())
        session->events.disconnect(this);
    clear();
    _photo = photo;
    _session.reset();
    if (_photo) {
        _session = _photo->job.session.weak_from_this();
        const SessionEvents *events = &_photo->job.session.events;
        connect(events, &SessionEvents::commandStarted, this, [this] {
            // If marking up itself is the current command, what is open may go on. Any other one
            // ends it, but does not lose it.
            if (command())
                return;
            finishText();
            finishDrawing();
        });
        connect(
            events, &SessionEvents::commandParameterChanged, this,
            [this](DesignCommand *, const QString &parameter) {
                if (parameter == "markupMode") // another tool
                    finishText();
            });
        connect(events, &SessionEvents::photoRemoved, this, [this](const PhotoContext *removed) {
            if (removed == _photo.get())
                setPhoto({});
        });
        connect(events, &SessionEvents::photoUpdated, this, &MarkUpCanvas::paintMarks);
        connect(events, &SessionEvents::photosLoaded, this, &MarkUpCanvas::paintMarks);
        readPicture();
    }
    emit photoChanged();
}

void MarkUpCanvas::clear()
{
    _fileSize = _photoSize = {};
    _drawing.reset();
    _text.reset();
    _finished.clear();
    _strokes.clear();
    _pointer.reset();
    _isMissing = false;
    for (int layer = 0; layer < LayerCount; ++layer) {
        install(Layer(layer), {});
        // The loops in readPicture() and paintMarks() then drop a result made for the old photo
        // and look at the state again.
        _layers[layer].isStale = true; // a worker may still be at it
    }
    emit pictureChanged();
    emit typingChanged();
}

// Null when the session has gone or another command is current. press() and tap() check this
// before they call newMark(), which relies on it.
std::shared_ptr<MarkUpPhotoCommand> MarkUpCanvas::command() const
{
    const auto session = _session.lock();
    return session ? std::dynamic_pointer_cast<MarkUpPhotoCommand>(session->commands.current()) : nullptr;
}

MarkUp MarkUpCanvas::newMark(const char *color, const char *size, decltype(MarkUp::shape) shape) const
{
    const auto settings = command();
    // The mark remembers the size of the canvas it was made on, so that it can be scaled when the
    // canvas has another size later.
    return {
        width(), height(), double(settings->getSetting<int>(size)), settings->getSetting<QColor>(color),
        std::move(shape)};
}

// --- What the pointers do

void MarkUpCanvas::press(Pointer pointer, QPointF at, double pressure)
{
    const bool isPen = pointer != Finger;
    if (isPen) { // newer versions of QML know its place only after that
        at = _penAt;
        pressure = _penPressure;
    }
    // While a pen is near, a hand lies beside it.
    constexpr int kNear = 1000;
    if (!isPen && _sincePen.isValid() && _sincePen.elapsed() < kNear)
        return;
    // A second finger is ignored as long as the first one draws.
    if (_pointer == Finger && !isPen)
        return;
    if (_text && boxOf(*_text, size()).contains(at)) // for the text field
        return;
    if (!isPen)
        finishDrawing(); // of a pen that left: nobody tells that it was lifted
    _drawing.reset(); // what the hand has begun
    _passed.clear();
    _pointsShown = 0;
    finishText();
    const auto settings = command();
    if (!settings || _fileSize.isEmpty())
        return;
    _pointer = pointer;
    _pressedAt = at;
    _isTap = true;
    const auto mode = settings->getSetting<PhotoMarkUpMode>("markupMode");
    // The eraser of a pen rubs out whatever tool is chosen, and from the first touch on.
    if (pointer == Eraser)
        return move(pointer, at, pressure);
    if (mode == PhotoMarkUpMode::Pen)
        _drawing = newMark("markupPenColor", "markupPenSize", InkStroke{MarkUpType::Pen, 0, {}, {}});
    else if (mode == PhotoMarkUpMode::Highlight)
        _drawing = newMark(
            "markupHighlightColor", "markupHighlightSize", InkStroke{MarkUpType::Highlighter, 0, {}, {}});
    else if (mode == PhotoMarkUpMode::Arrow)
        _drawing = newMark("markupArrowColor", "markupArrowSize", arrow(pointOf(at), pointOf(at)));
    // Gives ink its first point at once, so that a mere tap with the pen tool leaves a dot.
    move(pointer, at, pressure);
}

void MarkUpCanvas::move(Pointer pointer, QPointF at, double pressure)
{
    if (pointer != _pointer)
        return;
    constexpr double kSlip = 20; // that a finger may slip during a tap
    // Once slipped too far, it never becomes a tap again, even if the finger comes back. 12 to the
    // right and 9 down make 21, which is too far.
    _isTap = _isTap && (at - _pressedAt).manhattanLength() < kSlip;
    if (pointer == Eraser) {
        // Searched anew after each find, since erasing shifts the indexes of the marks behind it.
        for (qsizetype found; (found = findRubbed(_photo->entity.markUps, at, size())) >= 0;)
            erase(found);
    } else if (_drawing) {
        if (_drawing->isInkStroke())
            addInk(at, pressure);
        else
            _drawing->shape = arrow(pointOf(_pressedAt), pointOf(at));
        polish();
    }
}

// Adds a point only where it tells something new. If the way from the last but one point to the
// new one is short and all points passed between lie on it, the new point takes the place of the
// last. With points at 0 and 10 on a line, 20 replaces 10; then 30 is more than 25 away from 0, so
// 20 stays and a new stretch begins there.
void MarkUpCanvas::addInk(QPointF at, double pressure)
{
    auto &points = std::get<InkStroke>(_drawing->shape).inkPoints;
    const Point next = pointOf(at);
    constexpr double kStep = 2; // closer ones only take room
    if (!points.empty() && points.back().position.closeTo(next, kStep))
        return;
    // So do those on a straight way.
    if (points.size() > 1) {
        const Point start = points[points.size() - 2].position;
        // Dropped points are kept here to be tested again with each new end. Testing only the last
        // one would let a gentle curve be flattened bit by bit.
        _passed.push_back(points.back().position);
        const auto isOnWay = [start, next](Point each) {
            constexpr double kOff = 0.3;
            return geometry::shortestDistanceToPoint(start, next, each) < kOff;
        };
        constexpr double kLongest = 25;
        if (start.closeTo(next, kLongest) && std::ranges::all_of(_passed, isOnWay))
            points.pop_back();
        else
            _passed.clear();
    }
    const auto microseconds = quint64(QDateTime::currentMSecsSinceEpoch()) * 1000;
    points.push_back({next, float(pressure), 0, 0, microseconds});
}

// What was being drawn is stored. Tools that draw nothing while the pointer moves, such as text
// and stencil, act only now, and only if it was a tap.
void MarkUpCanvas::release(Pointer pointer)
{
    if (pointer != _pointer)
        return;
    if (_drawing)
        finishDrawing();
    else if (_isTap && pointer != Eraser)
        tap(_pressedAt);
    _pointer.reset();
}

// Throws away the unfinished mark. What an eraser has already rubbed out stays erased, as erase()
// saves at once.
void MarkUpCanvas::cancel(Pointer pointer)
{
    if (pointer != _pointer)
        return;
    _pointer.reset();
    _drawing.reset();
    polish();
}

void MarkUpCanvas::tap(QPointF at)
{
    const auto settings = command();
    if (!settings)
        return;
    switch (settings->getSetting<PhotoMarkUpMode>("markupMode")) {
    case PhotoMarkUpMode::Erase:
        if (const qsizetype found = findErased(_photo->entity.markUps, at, size()); found >= 0)
            erase(found);
        break;
    case PhotoMarkUpMode::Text:
        _text = newMark(
            "markupTextColor", "markupTextSize", MarkUpTextBox{QUuid::createUuid(), pointOf(at), {}});
        // Gives the empty text its place inside the photo and tells the text field that there is
        // something to type.
        type({});
        break;
    case PhotoMarkUpMode::Stencil: {
        const auto name = settings->getSetting<QString>("markupStencilName");
        const QString content = Stencils::configureSvgContent(
            name.isEmpty() ? Stencils::all().first().toMap()["name"].toString() : name);
        QSizeF box(
            settings->getSetting<int>("markupStencilWidth"),
            settings->getSetting<int>("markupStencilHeight"));
        // On a photo of 800 by 600 the box becomes 300 by 300, half of the shorter side. Other
        // sizes are only touched if they do not fit: 1000 by 400 shrinks to 800 by 320 and keeps
        // its proportions.
        if (box == QSizeF(500, 500)) { // nobody has set another size
            const double half = std::min(width(), height()) / 2;
            box = box.boundedTo({half, half});
        } else if (box.width() > width() || box.height() > height()) {
            box.scale(size(), Qt::KeepAspectRatio);
        }
        const MarkUpSvgImage stencil{
            QUuid::createUuid(), cornerOf(box, at, size()), content, int(box.width()), int(box.height())};
        if (!content.isEmpty())
            store({width(), height(), 0, Qt::white, stencil});
        break;
    }
    default:
        break;
    }
}

// --- Texts

QPointF MarkUpCanvas::textPosition() const
{
    if (!_text)
        return {};
    const Point at = std::get<MarkUpTextBox>(_text->shape).position;
    return QPointF(at.x, at.y) * scaleOf(*_text, size());
}

QFont MarkUpCanvas::textFont() const
{
    return _text ? markUpFont(_text->size * scaleOf(*_text, size())) : QFont();
}

void MarkUpCanvas::type(const QString &text)
{
    if (!_text)
        return;
    auto &box = std::get<MarkUpTextBox>(_text->shape);
    box.text = text;
    // Worked out from the place tapped each time, not from the last position. On a canvas 800
    // wide, tapped at 700, a text 150 wide moves to 650, and goes back to 700 when it is shortened
    // to 80.
    box.position = cornerOf(textSizeOf(*_text), _pressedAt, {_text->canvasWidth, _text->canvasHeight});
    polish();
    emit typingChanged(); // it may have moved
}

void MarkUpCanvas::finishText()
{
    if (!_text)
        return;
    // Taken out of _text before anybody is told, so that those who answer the signal find no text
    // open and cannot store it twice. Text of nothing but spaces is dropped.
    const MarkUp mark = *std::exchange(_text, std::nullopt);
    emit typingChanged();
    if (!std::get<MarkUpTextBox>(mark.shape).text.trimmed().isEmpty())
        store(mark);
}

// --- The marks of the photo

void MarkUpCanvas::finishDrawing()
{
    if (_drawing)
        store(*std::exchange(_drawing, std::nullopt));
}

void MarkUpCanvas::store(MarkUp mark)
{
    // This copy stays as it was drawn, even if makeClean() turns the mark into a shape: it is
    // shown until the worker has painted the new marks.
    _finished.push_back(mark); // before anything is painted anew
    if (mark.isInkStroke())
        makeClean(mark);
    _photo->entity.markUps.push_back(std::move(mark));
    _photo->save(false);
    paintMarks();
}

// `index` has to be one of the present marks; it is not checked. The indexes behind it are no
// longer valid afterwards.
void MarkUpCanvas::erase(qsizetype index)
{
    auto &markUps = _photo->entity.markUps;
    markUps.erase(markUps.begin() + index);
    _photo->save(false);
    paintMarks();
}

// Ink that was meant as a shape becomes one, together with strokes before it that were part of it.
void MarkUpCanvas::makeClean(MarkUp &mark)
{
    auto &markUps = _photo->entity.markUps;
    auto &stroke = std::get<InkStroke>(mark.shape);
    // The new stroke gets a number one above the highest on the photo: after 3 and 7 comes 8. It
    // is noted in _strokes, so that only strokes made since this photo was opened can later become
    // part of a shape.
    for (const MarkUp &other : markUps)
        if (const auto *ink = std::get_if<InkStroke>(&other.shape))
            stroke.id = std::max(stroke.id, ink->id);
    _strokes.push_back(++stroke.id);

    const auto settings = command();
    if (!settings || !settings->getSetting<bool>("markupShapeDetection"))
        return;
    // Strokes may have been made at different canvas sizes. Only when scaled to the present one do
    // their ends meet.
    const auto lineOf = [this](const MarkUp &ink) {
        QPolygonF line;
        for (const InkPoint &point : std::get<InkStroke>(ink.shape).inkPoints)
            line << QPointF(point.position.x, point.position.y) * scaleOf(ink, size());
        return line;
    };
    std::vector<QPolygonF> others;
    for (const MarkUp &other : markUps) {
        const auto *ink = std::get_if<InkStroke>(&other.shape);
        const bool isPart = ink && std::ranges::count(_strokes, ink->id) && ink->type == stroke.type
            && other.color == mark.color;
        // Marks that cannot belong to the shape leave an empty line in their place, so that the
        // indexes in `used` are also those of markUps.
        others.push_back(isPart ? lineOf(other) : QPolygonF());
    }
    const auto found = recognizeShape(others, lineOf(mark));
    if (!found)
        return;
    std::vector<std::size_t> used = found->used;
    // Erased from the back: with 1 and 4, erasing 1 first would move the other to 3, and a wrong
    // mark would go.
    std::ranges::sort(used, std::greater());
    for (const std::size_t index : used)
        markUps.erase(markUps.begin() + std::ptrdiff_t(index));
    if (stroke.type == MarkUpType::Highlighter)
        mark.color = highlighterColor(mark.color);
    // This has to come last: it replaces the ink that `stroke` refers to, whose type is read just
    // above.
    std::visit([&mark](const auto &shape) { mark.shape = shape; }, found->shape);
}

// --- Layers

double MarkUpCanvas::pixelRatio() const
{
    return window() ? window()->effectiveDevicePixelRatio() : 1;
}

void MarkUpCanvas::setRoom(QSizeF room)
{
    if (room == _room)
        return;
    // The canvas is resized first, so that the old picture fills the new place until one read for
    // that size arrives.
    _room = room;
    fit();
    readPicture();
    emit roomChanged();
}

// Makes the canvas as large as the room allows with the proportions of the photo. A file of 4000
// by 3000 in a room of 1000 by 600 is scaled by 0.2, the smaller of 0.25 and 0.2, to 800 by 600.
void MarkUpCanvas::fit()
{
    if (_fileSize.isEmpty())
        return;
    const double scale = std::min(_room.width() / _fileSize.width(), _room.height() / _fileSize.height());
    const auto rounded = [scale](int pixels) { return geometry::roundToEven(pixels * scale, 0); };
    setSize({rounded(_fileSize.width()), rounded(_fileSize.height())});
    // The stroke painted so far has the old scale, so the next painting must not build on it.
    _pointsShown = 0;
    paintMarks();
    polish();
    emit typingChanged();
}

void MarkUpCanvas::readPicture()
{
    LayerState &state = _layers[Picture];
    // At most one worker reads at a time. A call during that time only sets isStale, and the
    // running loop then reads once more, however many calls there were.
    state.isStale = true;
    if (!_photo || _room.isEmpty() || state.isPainting)
        return;
    state.isPainting = true;
    start("photo to mark up", [self = QPointer(this)]() -> QCoro::Task<> {
        // Points into the canvas, so it may be used after a co_await only once `self` has been
        // found alive.
        LayerState *state = &self->_layers[Picture];
        while (self && state->isStale && self->_photo && !self->_session.expired()) {
            state->isStale = false;
            const Store store = self->_session.lock()->store;
            const QSize largest = (self->_room * self->pixelRatio()).toSize();
            const QList<EntityType> images{EntityType::AssetJpgOriginal, EntityType::AssetJpgThumbnail};
            const PhotoPicture picture
                = co_await onWorker(&readPhoto, store, self->_photo->entity.id, images, largest);
            if (!self)
                co_return;
            if (state->isStale)
                continue;
            self->_isMissing = picture.image.isNull();
            self->_photoSize = picture.isOriginal ? picture.fileSize : QSize();
            self->install(Picture, picture.image);
            // The size of the file is known only after the first read. Until then fit(),
            // paintMarks() and press() do nothing with the photo.
            if (self->_fileSize != picture.fileSize) {
                self->_fileSize = picture.fileSize;
                self->fit();
            }
            emit self->pictureChanged();
        }
        if (self)
            state->isPainting = false;
    });
}

// Has the saved marks painted by a worker, with the same play of isStale and isPainting as in
// readPicture(). The call to polish() comes before the early return, because the Drawing layer has
// to change even while a worker is busy.
void MarkUpCanvas::paintMarks()
{
    LayerState &state = _layers[Marks];
    state.isStale = true;
    polish();
    if (!_photo || _fileSize.isEmpty() || state.isPainting)
        return;
    state.isPainting = true;
    start("marks on photo", [self = QPointer(this)]() -> QCoro::Task<> {
        LayerState *state = &self->_layers[Marks];
        while (self && state->isStale && self->_photo && !self->_fileSize.isEmpty()) {
            state->isStale = false;
            // A copy, since the marks of the photo may change while the worker paints.
            const auto markUps = self->_photo->entity.markUps;
            const QSizeF size = self->size();
            const double ratio = self->pixelRatio();
            const QRect pixels(QPoint(), (size * ratio).toSize());
            const QImage image = co_await onWorker(&paintLayer, markUps, size, pixels, ratio);
            if (!self)
                co_return;
            if (state->isStale)
                continue; // what was finished meanwhile would vanish for a moment
            // The new image contains all finished marks: had one been stored since the copy was
            // taken, isStale would be set. So they leave Drawing in the same go as they appear in
            // Marks, without a gap.
            self->_finished.clear();
            self->install(Marks, markUps.empty() ? QImage() : image);
            self->polish();
        }
        if (self)
            state->isPainting = false;
    });
}

// Qt Quick calls this before the next frame once polish() was called, so many moves within one
// frame cost one painting. It paints the finished marks that Marks still lacks, the one being
// drawn and the open text, in an image just large enough for them.
void MarkUpCanvas::updatePolish()
{
    std::vector<MarkUp> shown = _finished;
    for (const auto &each : {_drawing, _text})
        if (each)
            shown.push_back(*each);
    QRectF box;
    for (const MarkUp &mark : shown)
        box |= boxOf(mark, size());
    const double ratio = pixelRatio();
    // Turns a box of the canvas into whole pixels of the screen, rounded outwards. At a ratio of
    // 1.5, a box from 21 to 40 grows to 13 to 48 with its rim, which is 19.5 to 72, and so covers
    // the pixels from 19 to 72.
    const auto pixelsOf = [this, ratio](QRectF box) {
        constexpr double kRim = 8; // of texts
        box = box.adjusted(-kRim, -kRim, kRim, kRim) & boundingRect();
        return QRectF(box.topLeft() * ratio, box.size() * ratio).toAlignedRect();
    };
    const QRect pixels = pixelsOf(box);
    // Of a stroke, however long, only its end is new.
    const bool isStroke = shown.size() == 1 && shown.front().isInkStroke();
    QRect changed;
    if (isStroke && _pointsShown > 0) {
        MarkUp end = shown.front();
        auto &points = std::get<InkStroke>(end.shape).inkPoints;
        constexpr std::size_t kBent = 3; // by those that follow
        // With 10 points shown and 11 now, the first 7 are dropped and the box of the last 4 is
        // painted anew. The three old ones among them are needed because addInk() may have
        // replaced the last point and the curve before it bends with it.
        points.erase(
            points.begin(), points.begin() + std::ptrdiff_t(_pointsShown - std::min(_pointsShown, kBent)));
        changed = pixelsOf(boxOf(end, size()));
    }
    // Anything but a single stroke resets this to 0, so that the next painting starts from
    // scratch.
    _pointsShown = isStroke ? std::get<InkStroke>(shown.front().shape).inkPoints.size() : 0;
    if (shown.empty() || pixels.isEmpty())
        return install(Drawing, {});
    const LayerState &before = _layers[Drawing];
    install(
        Drawing,
        paintChange(
            shown, size(), pixels, ratio, changed, before.image, (before.rect.topLeft() * ratio).toPoint()),
        {QPointF(pixels.topLeft()) / ratio, QSizeF(pixels.size()) / ratio});
}

// An empty `rect` stands for the whole canvas, as placeOf() reads it. The scene graph is not
// touched here: isNew makes updatePaintNode() fetch the image with the next frame.
void MarkUpCanvas::install(Layer layer, const QImage &image, const QRectF &rect)
{
    LayerState &state = _layers[layer];
    if (state.image.isNull() && image.isNull())
        return;
    state.image = image;
    state.rect = rect;
    state.isNew = true;
    update();
}

QRectF MarkUpCanvas::placeOf(const LayerState &layer) const
{
    if (!layer.rect.isNull())
        return layer.rect;
    // Pixel for pixel, though a screen's scale may leave half of one: else all that was drawn would blur.
    const QSizeF exact = QSizeF(layer.image.size()) / pixelRatio(), off = exact - size();
    return std::abs(off.width()) < 1 && std::abs(off.height()) < 1 ? QRectF({}, exact) : boundingRect();
}

// True once no worker is busy and each image has been given to the scene graph.
bool MarkUpCanvas::isSettled() const
{
    return std::ranges::none_of(
        _layers, [](const LayerState &layer) { return layer.isPainting || layer.isNew; });
}

// Runs on the render thread while the GUI thread waits, which is why it may read and change the
// layers without a lock.
QSGNode *MarkUpCanvas::updatePaintNode(QSGNode *old, UpdatePaintNodeData *)
{
    QSGNode *root = old;
    if (!root) {
        root = new QSGTransformNode; // the software renderer forgets to move what lies in a plain one
        _nodes.forget(); // another window: it gets every layer again
        for (LayerState &state : _layers)
            state.isNew = true;
    }
    for (int i = 0; i < LayerCount; ++i) {
        LayerState &state = _layers[i];
        if (std::exchange(state.isNew, false))
            _nodes.show(i, state.image, placeOf(state), *root, *window());
        else if (state.rect.isNull())
            _nodes.move(i, placeOf(state));
    }
    return root;
}

void MarkUpCanvas::itemChange(ItemChange change, const ItemChangeData &data)
{
    QQuickItem::itemChange(change, data);
    if (change == ItemDevicePixelRatioHasChanged) {
        // What is painted of a stroke has the pixels of the old ratio and cannot be added to.
        _pointsShown = 0;
        readPicture();
        paintMarks();
    }
}

// The system takes a touch back when it finds that it was a palm. QML would tell of it as of a release. And
// it lets go of a pen when a hand touches the photo beside it.
bool MarkUpCanvas::eventFilter(QObject *receiver, QEvent *event)
{
    if (receiver != window())
        return false;
    if (event->type() == QEvent::TouchCancel) {
        cancel(Finger);
    } else if (const auto *pen = dynamic_cast<QTabletEvent *>(event)) {
        // A pen that is drawing is followed even outside the canvas. Its place and pressure are
        // noted before anything else, because press() takes them from here.
        const bool draws = _pointer && _pointer != Finger;
        _penAt = mapFromScene(pen->position());
        _penPressure = pen->pressure();
        if (draws || contains(_penAt)) {
            _sincePen.start();
            cancel(Finger); // what the hand has begun
        }
        // Moves and lifts of a pen are handled here, straight from the tablet events. An event
        // without the left button means that the tip has left the surface, which ends the stroke.
        if (draws && pen->buttons().testFlag(Qt::LeftButton))
            move(*_pointer, _penAt, _penPressure);
        else if (draws)
            release(*_pointer);
    }
    // Nothing is held back: all events go on to their receivers.
    return false;
}

} // namespace vardel
