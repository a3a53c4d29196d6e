#include "ui/designer/DesignerSurface.h"

#include "session/DesignCommand.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"
#include "session/settings/AppSettings.h"

#include <QCursor>

namespace vardel {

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
    if (_page)
        _page->disconnect(this);
    _page = page;
    if (_page) {
        connect(_page, &QObject::destroyed, this, [this] { _page = nullptr; });
        connect(_page, &DesignerPageModel::sessionChanged, this, &DesignerSurface::followSession);
        connect(_page, &DesignerPageModel::bestFitWanted, this, &DesignerSurface::bestFit);
        connect(_page, &DesignerPageModel::panChanged, this, [this] {
            _page->isPanning() ? setCursor(Qt::OpenHandCursor) : unsetCursor();
        });
        connect(_page, &DesignerPageModel::uxUpdated, this, [this](UxDesignerUpdateType type) {
            if (type == UxDesignerUpdateType::Redraw)
                showContent();
            showInteraction();
        });
    }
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
    connect(events, &SessionEvents::commandStarted, this, &DesignerSurface::showInteraction);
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

void DesignerSurface::setDark(bool isDark)
{
    if (isDark == _isDark)
        return;
    _isDark = isDark;
    updateLook();
    emit darkChanged();
}

void DesignerSurface::updateLook()
{
    if (session())
        setLook(std::make_shared<DrawingLook>(*session()->job->edgeStyleSet, _isDark));
}

void DesignerSurface::showContent()
{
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

void DesignerSurface::fitTarget(bool wasEmpty)
{
    const QRectF area = freeArea().isEmpty() ? boundingRect() : freeArea();
    if (area.isEmpty())
        return;
    const bool fits = wasEmpty || viewport().isFitted()
        || (session() && session()->settings.designer.get<bool>("autoBestFitMode"));
    viewport().setTarget(
        {float(area.top()), float(area.left()), float(area.bottom()), float(area.right())}, fits);
    viewMoved();
}

void DesignerSurface::bestFit()
{
    viewport().setSource(area());
    viewport().applyBestFit();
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
