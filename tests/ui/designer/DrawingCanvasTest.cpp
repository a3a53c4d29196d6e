/*
 * Gives a layer the same display list twice and then none while workers may still be painting it;
 * only that the workers become idle is checked, so a crash is the other way to fail.
 */
#include "ui/designer/DrawingCanvas.h"

#include "session/Worker.h"

#include <QTest>
#include <gtest/gtest.h>

using namespace vardel;

TEST(DrawingCanvasTest, ALayerCanBeEmptiedWhileItIsPainted)
{
    const auto list = std::make_shared<DisplayList>();
    list->lines.push_back({{0, 0}, {10, 10}});
    DrawingCanvas canvas;
    canvas.setSize({100, 100});
    canvas.setLook(std::make_shared<const DrawingLook>());
    canvas.show(DrawingCanvas::Issue, list);
    canvas.show(DrawingCanvas::Issue, list); // while the first is painted
    canvas.show(DrawingCanvas::Issue, {});
    EXPECT_TRUE(QTest::qWaitFor([] { return !workers().activeThreadCount(); }));
    QTest::qWait(1); // what was painted arrives
    EXPECT_TRUE(QTest::qWaitFor([] { return !workers().activeThreadCount(); }));
}
