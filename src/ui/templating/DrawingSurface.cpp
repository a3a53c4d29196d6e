#include "ui/templating/DrawingSurface.h"

#include "core/Geometry.h"
#include "model/elements/CapturedPointElement.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "render/AdornmentDisplay.h"
#include "render/DrawingDisplay.h"
#include "session/CaptureCommand.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"
#include "session/settings/AppSettings.h"

namespace vardel {

namespace {

constexpr double kDragThreshold = 20; // pixels that a finger may slip during a tap

// A, B, ... Z, AA, AB ...
QString letterOf(int index)
{
    QString letters;
    for (++index; index > 0; index = (index - 1) / 26)
        letters.prepend(QChar('A' + (index - 1) % 26));
    return letters;
}

// Each place once, with its letter; the newest stands out.
void addMeasuredPoints(DisplayList &list, const DrawingEntity::CapturedPoints &points)
{
    Points places;
    for (const auto &point : points)
        if (point->isValid()
            && std::none_of(places.begin(), places.end(), [&](Point p) { return p.equals(point->origin()); }))
            places.push_back(point->origin());
    const Point last = points.empty() ? Point() : points.back()->origin();
    for (std::size_t i = 0; i < places.size(); ++i)
        list.markers.push_back(
            {places[i],
             places[i].equals(last) ? DisplayList::Mark::LastCaptured : DisplayList::Mark::Capturing,
             DrawingStyle::Normal, letterOf(int(i))});
}

} // namespace

DrawingSurface::DrawingSurface(QQuickItem *parent)
    : DrawingCanvas(parent)
{
    setAcceptedMouseButtons(Qt::LeftButton | Qt::MiddleButton);
    setAcceptTouchEvents(true);
    setAcceptHoverEvents(true);
    _changesShown.setSingleShot(true);
    _changesShown.setInterval(2000);
    connect(&_changesShown, &QTimer::timeout, this, [this] {
        _changes.clear();
        showDiagram();
    });
    connect(this, &DrawingCanvas::freeAreaChanged, this, [this] { fitTarget(viewport().isFitted()); });
}

void DrawingSurface::setPage(TemplatingPageModel *page)
{
    if (page == _page)
        return;
    if (_page)
        _page->disconnect(this);
    _page = page;
    if (_page) {
        connect(_page, &QObject::destroyed, this, [this] { _page = nullptr; });
        connect(_page, &TemplatingPageModel::sessionChanged, this, &DrawingSurface::connectSession);
        connect(_page, &TemplatingPageModel::bestFitWanted, this, &DrawingSurface::bestFit);
        connect(_page, &TemplatingPageModel::uxUpdated, this, [this](UxDesignerUpdateType type) {
            if (type == UxDesignerUpdateType::BestFit)
                bestFit();
            if (type == UxDesignerUpdateType::BestFit || type == UxDesignerUpdateType::Redraw)
                showDiagram();
            showInteraction();
        });
    }
    connectSession();
    emit pageChanged();
}

void DrawingSurface::connectSession()
{
    for (const QMetaObject::Connection &connection : std::exchange(_connections, {}))
        disconnect(connection);
    for (int layer = 0; layer < LayerCount; ++layer)
        show(Layer(layer), {});
    const auto session = _page ? _page->session() : nullptr;
    if (!session)
        return;
    const SessionEvents *events = &session->events;
    const auto redraw = [this] {
        showDiagram();
        showInteraction();
    };
    const auto redrawWithChanges = [this](DesignCommand *command) {
        showChanges(*command);
        showInteraction();
    };
    const auto open = [this] {
        _changes.clear();
        updateLook();
        showDiagram();
        showInteraction();
        bestFit();
    };
    _connections
        = {connect(events, &SessionEvents::jobActivated, this, [this] { updateLook(); }),
           connect(events, &SessionEvents::edgeStyleActivated, this, [this] { updateLook(); }),
           connect(events, &SessionEvents::drawingActivated, this, open),
           connect(events, &SessionEvents::drawingChanged, this, redraw),
           connect(events, &SessionEvents::drawingAdornments, this, [this] { showDiagram(); }),
           connect(events, &SessionEvents::commandStarted, this, [this] { showInteraction(); }),
           connect(events, &SessionEvents::commandCompleted, this, redrawWithChanges),
           connect(events, &SessionEvents::commandUndone, this, redraw),
           connect(events, &SessionEvents::commandRedone, this, redrawWithChanges),
           connect(&session->settings.designerTemplate, &SettingsGroup::changed, this, redraw),
           connect(&session->settings.designer, &SettingsGroup::changed, this, [this] { showDiagram(); }),
           connect(&session->settings.general, &SettingsGroup::changed, this, [this](const QString &key) {
               if (AppSettings::isUnitKey(key))
                   showDiagram();
           })};
    if (session->job && session->job->drawing())
        open();
}

std::shared_ptr<DesignCommand> DrawingSurface::running() const
{
    const auto session = _page ? _page->session() : nullptr;
    return session ? session->commands.current() : nullptr;
}

void DrawingSurface::setDark(bool dark)
{
    if (dark == _dark)
        return;
    _dark = dark;
    updateLook();
    emit darkChanged();
}

void DrawingSurface::updateLook()
{
    const auto session = _page ? _page->session() : nullptr;
    if (session && session->job)
        setLook(std::make_shared<DrawingLook>(*session->job->edgeStyleSet, _dark));
}

// One change is told by several signals: they share one list, made before the next frame.
void DrawingSurface::showDiagram()
{
    _isDiagramStale = true;
    polish();
}

void DrawingSurface::updatePolish()
{
    if (std::exchange(_isDiagramStale, false))
        listDiagram();
    DrawingCanvas::updatePolish();
}

void DrawingSurface::listDiagram()
{
    const auto session = _page ? _page->session() : nullptr;
    const auto drawing = session && session->job ? session->job->drawing() : nullptr;
    if (!drawing)
        return show(Diagram, {});
    const DesignerTemplateSettings &shown = session->settings.designerTemplate;
    QHash<int, bool> styles; // asking the settings for every element and label would hold up large pages
    const auto isShowing = [&shown, &styles](int style) {
        const auto known = styles.constFind(style);
        return known != styles.cend() ? *known : *styles.insert(style, shown.isEdgeStyleShowing(style));
    };
    auto list = std::make_shared<DisplayList>();
    if (drawing->adornments)
        addPieces(*list, *drawing->adornments, *session->job->edgeStyleSet);
    for (const ElementPtr &element : drawing->entity.elements) {
        const bool hasStyle
            = std::find(std::begin(filter::kSetEdgeStyle), std::end(filter::kSetEdgeStyle), element->type())
            != std::end(filter::kSetEdgeStyle);
        if (hasStyle && !isShowing(element->edgeStyle))
            continue;
        const bool isNew = std::find(_changes.begin(), _changes.end(), element) != _changes.end();
        addElement(*list, *element, isNew ? DrawingStyle::Running : DrawingStyle::Normal);
        if (isNew && !element->isDeleted)
            addLength(*list, *element, session->units(), DisplayList::Tag::RunningLength);
    }
    addAids(
        *list, drawing->entity,
        {false, shown.get<bool>("origins"), shown.get<bool>("calibrationProjection")});
    const SettingsGroup &designer = session->settings.designer;
    const AdornmentAids aids{
        shown.get<bool>("dimensions"),
        shown.get<bool>("angles"),
        shown.get<bool>("contiguousBreaks"),
        designer.get<bool>("edgeStyleLabels"),
        designer.get<bool>("edgeStyleSplashLabels"),
        shown.get<bool>("radius"),
        shown.get<bool>("maxDimensions"),
        isShowing};
    if (drawing->adornments)
        addAdornments(*list, *drawing->adornments, session->units(), aids);
    if (shown.get<bool>("measuredPoints"))
        addMeasuredPoints(*list, drawing->entity.capturedPoints);
    std::erase_if(list->labels, [this](const DisplayList::Label &label) { // told beside the new line already
        return label.tag == DisplayList::Tag::Length
            && std::ranges::any_of(_changes, [&label](const ElementPtr &element) {
                   return !element->isDeleted && element->mid().closeTo(label.at, 0.01);
               });
    });
    addSizes(*list, drawing->entity, session->units(), aids);
    show(Diagram, list);
}

void DrawingSurface::showInteraction()
{
    const auto command = running();
    if (!command)
        return show(Interaction, {});
    auto list = std::make_shared<DisplayList>();
    for (const DesignElementWrapper &chosen : command->selectedElements()) {
        if (chosen.element)
            addElement(*list, *chosen.element, DrawingStyle::Selected);
        addSnapPoint(*list, chosen.point, DrawingStyle::Selected);
    }
    for (const DesignElementWrapper &under : command->rollOverElements()) {
        if (under.element && !under.point.isValid())
            addElement(*list, *under.element, DrawingStyle::Rollover);
        addSnapPoint(*list, under.point, DrawingStyle::Rollover);
    }
    for (const DesignElementWrapper &highlighted : command->highlightedElements())
        if (highlighted.element)
            addElement(*list, *highlighted.element, DrawingStyle::SelectedFromHighlights);
    const CaptureCommand *capture = command->asCapture();
    if (capture && !command->session().settings.designerTemplate.get<bool>("measuredPoints"))
        addMeasuredPoints(*list, capture->capturePoints());
    show(Interaction, list);
}

void DrawingSurface::showChanges(const DesignCommand &command)
{
    _changes = command.elementsAdded();
    _changes.insert(_changes.end(), command.elementsChanged().begin(), command.elementsChanged().end());
    if (const CaptureCommand *capture = const_cast<DesignCommand &>(command).asCapture())
        _changes.insert(
            _changes.end(), capture->capturedElements().begin(), capture->capturedElements().end());
    _changesShown.start();
    showDiagram();
}

void DrawingSurface::geometryChange(const QRectF &now, const QRectF &before)
{
    DrawingCanvas::geometryChange(now, before);
    if (now.size() != before.size())
        fitTarget(before.isEmpty() || viewport().isFitted());
}

void DrawingSurface::fitTarget(bool fit)
{
    const QRectF area = freeArea().isEmpty() ? boundingRect() : freeArea();
    if (area.isEmpty())
        return;
    viewport().setTarget(
        {float(area.top()), float(area.left()), float(area.bottom()), float(area.right())}, fit);
    viewMoved();
}

void DrawingSurface::bestFit()
{
    const auto session = _page ? _page->session() : nullptr;
    const auto drawing = session && session->job ? session->job->drawing() : nullptr;
    if (!drawing)
        return;
    const bool withPoints = session->settings.designerTemplate.get<bool>("measuredPoints");
    viewport().setSource(withPoints ? drawing->entity.combinedBoundingBox() : drawing->entity.boundingBox());
    viewport().applyBestFit();
    viewJumped();
}

void DrawingSurface::zoomBy(double factor)
{
    viewport().centerZoomOnPoint(float(viewport().zoom() * factor), boundingRect().center());
    viewMoved();
}

bool DrawingSurface::commandTakesPointer() const
{
    const auto command = running();
    return command && command->isPointerInteractionEnabled();
}

void DrawingSurface::press(int id, QPointF at)
{
    if (_pointers.isEmpty()) {
        _pressedAt = at;
        _hasPanned = false;
        _sincePress.start();
    }
    _pointers[id] = at;
    if (_pointers.size() == 1 && _page && _page->isPanning()) {
        viewport().panStart(at);
        _hasPanned = true;
        return;
    }
    if (_pointers.size() == 2) {
        viewport().panEnd();
        const QList<QPointF> both = _pointers.values();
        _pinchCenter = (both[0] + both[1]) / 2;
        _pinchDistance = QLineF(both[0], both[1]).length();
    }
    if (const auto command = running(); command && commandTakesPointer() && _pointers.size() == 1) {
        const Point page = viewport().toPage(at);
        command->onPointerDown(page, nullptr);
        showInteraction();
    }
}

void DrawingSurface::move(int id, QPointF at)
{
    if (!_pointers.contains(id))
        return;
    const QPointF before = std::exchange(_pointers[id], at);
    if (_pointers.size() == 2) {
        const QList<QPointF> both = _pointers.values();
        const double distance = QLineF(both[0], both[1]).length();
        if (_pinchDistance > 0 && distance > 0)
            viewport().centerZoomOnPoint(float(viewport().zoom() * distance / _pinchDistance), _pinchCenter);
        _pinchDistance = distance;
        _hasPanned = true;
        viewMoved();
    } else if (_pointers.size() == 3) {
        const QPointF moved = (at - before) / 3 / viewport().zoom();
        viewport().pan(moved.x(), -moved.y());
        _hasPanned = true;
        viewMoved();
    } else if (viewport().isPanning()) {
        viewport().panMove(at);
        _hasPanned = true;
        viewMoved();
    } else if (!commandTakesPointer()) {
        if (QLineF(_pressedAt, at).length() > kDragThreshold) {
            viewport().panStart(at);
            _hasPanned = true;
        }
    } else if (const auto command = running()) {
        command->onPointerMove(viewport().toPage(at), std::chrono::milliseconds(_sincePress.elapsed()));
        showInteraction();
    }
}

void DrawingSurface::release(int id, QPointF at)
{
    if (!_pointers.remove(id))
        return;
    if (!_pointers.isEmpty()) {
        _hasPanned = true; // the rest of a gesture
        return;
    }
    viewport().panEnd();
    const auto command = running();
    if (std::exchange(_hasPanned, false) || !command)
        return;
    const Point page = viewport().toPage(at);
    if (command->isPointerInteractionEnabled())
        command->onPointerUp(page, std::chrono::milliseconds(_sincePress.elapsed()));
    else
        command->onPagePointClicked(page);
    showInteraction();
}

void DrawingSurface::forgetPointers()
{
    _pointers.clear();
    viewport().panEnd();
}

void DrawingSurface::mousePressEvent(QMouseEvent *event)
{
    forceActiveFocus(Qt::MouseFocusReason);
    press(-1, event->position());
    if (event->button() == Qt::MiddleButton)
        viewport().panStart(event->position());
}

void DrawingSurface::mouseMoveEvent(QMouseEvent *event)
{
    move(-1, event->position());
}

void DrawingSurface::mouseReleaseEvent(QMouseEvent *event)
{
    _hasPanned = _hasPanned || event->button() == Qt::MiddleButton;
    release(-1, event->position());
}

void DrawingSurface::mouseUngrabEvent()
{
    forgetPointers();
}

void DrawingSurface::hoverMoveEvent(QHoverEvent *event)
{
    const auto command = running();
    if (!command || !_pointers.isEmpty())
        return;
    command->onPointerMove(viewport().toPage(event->position()), {});
}

void DrawingSurface::wheelEvent(QWheelEvent *event)
{
    viewport().centerWheelZoomOnCursor(-event->angleDelta().y(), event->position());
    viewMoved();
}

void DrawingSurface::touchEvent(QTouchEvent *event)
{
    forceActiveFocus(Qt::MouseFocusReason);
    for (const QEventPoint &point : event->points()) {
        if (point.state() == QEventPoint::Pressed)
            press(point.id(), point.position());
        else if (point.state() == QEventPoint::Updated)
            move(point.id(), point.position());
        else if (point.state() == QEventPoint::Released)
            release(point.id(), point.position());
    }
    event->accept();
}

void DrawingSurface::touchUngrabEvent()
{
    forgetPointers();
}

} // namespace vardel
