#pragma once

#include "session/DesignCommand.h"
#include "shapes/Page.h"
#include "ui/templating/DrawingSurface.h"
#include "ui/templating/OpenPage.h"

#include <QHoverEvent>
#include <QSignalSpy>

namespace vardel {

// So many lines: tops of 80 x 60 in rows, 20 apart, the first one at (0, 0)
inline ElementList tops(int lines)
{
    ElementList page;
    for (int i = 0; i < lines / 4; ++i) {
        const float x = float(i % 50) * 100, y = float(i / 50) * 100;
        add(page, rectangle(x, y, x + 80, y + 60));
    }
    return page;
}

// The templating page with a drawing of so many lines, once all that derives from them is shown
class LargePage : public OpenPage
{
public:
    explicit LargePage(int lines)
        : canvas(qobject_cast<DrawingSurface *>(ui().item("canvas")))
    {
        JobContext &job = *page->session()->job;
        job.showDrawing(job.createBlankDrawing());
        drawing().entity.elements = tops(lines);
        drawing().entity.finalizeForRendering();
        QSignalSpy idle(&page->session()->work, &TaskQueue::idle);
        drawing().geometryChanged();
        (void)QTest::qWaitFor(
            [&] { return !idle.isEmpty(); }, 60000); // the largest get no adornments in time
        canvas->bestFit();
        settle();
    }
    DrawingContext &drawing() const { return *page->session()->job->drawing(); }
    DesignCommand &command() const { return *page->running(); }
    void start(const char *type) const { page->session()->commands.createCommand(type, true); }
    bool isShown() const { return page->session()->work.isIdle() && canvas->isSettled(); } // and computed
    void settle() const
    {
        (void)QTest::qWaitFor([this] { return canvas->isSettled(); }, 60000);
    }

    // The mouse at a place of the page
    void hover(Point at) const
    {
        const QPointF place = canvas->viewport().toCanvas(at);
        QHoverEvent event(QEvent::HoverMove, place, place, place);
        QCoreApplication::sendEvent(canvas, &event);
    }
    void press(Point at) const { send(QEvent::MouseButtonPress, at); }
    void drag(Point at) const { send(QEvent::MouseMove, at); }
    void release(Point at) const { send(QEvent::MouseButtonRelease, at); }
    void tap(Point at) const
    {
        press(at);
        release(at);
    }

    DrawingSurface *canvas;

private:
    void send(QEvent::Type type, Point at) const
    {
        const QPointF place = canvas->viewport().toCanvas(at);
        const Qt::MouseButtons down = type == QEvent::MouseButtonRelease ? Qt::NoButton : Qt::LeftButton;
        QMouseEvent event(type, place, place, Qt::LeftButton, down, {});
        QCoreApplication::sendEvent(canvas, &event);
    }
};

} // namespace vardel
