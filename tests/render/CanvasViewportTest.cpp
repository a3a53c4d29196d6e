/*
 * Checks how a page is mapped to the canvas and back while it is fitted, zoomed and panned. The
 * mapping flips y, and zooming about a point has to leave the page position under that point where
 * it was. Most tests begin with the fitted view, whose numbers are easy to follow by hand.
 */
#include "render/CanvasViewport.h"

#include <gtest/gtest.h>

using namespace vardel;

namespace {

CanvasViewport fitted()
{
    CanvasViewport view;
    view.setGutter(0);
    // The numbers stand for top, left, bottom and right, so the canvas is 1000 wide and 500 high.
    // A page of 100 by 100 gets the smaller of the zooms 10 and 5 and is centred with 250 free on
    // either side.
    view.setTarget({0, 0, 500, 1000}, true);
    view.setSource({0, 0, 100, 100});
    return view;
}

} // namespace

TEST(CanvasViewport, FitsThePageIntoTheCanvas)
{
    const CanvasViewport view = fitted();
    EXPECT_FLOAT_EQ(view.zoom(), 5);
    EXPECT_EQ(view.toCanvas({0, 0}), QPointF(250, 500)) << "y grows upwards on the page";
    EXPECT_EQ(view.toCanvas({100, 100}), QPointF(750, 0));
    EXPECT_EQ(view.transform().map(QPointF(100, 100)), QPointF(750, 0));
    const Point back = view.toPage({250, 500});
    EXPECT_NEAR(back.x, 0, 1e-4);
    EXPECT_NEAR(back.y, 0, 1e-4);
}

TEST(CanvasViewport, ZoomKeepsThePointUnderTheFinger)
{
    CanvasViewport view = fitted();
    const QPointF finger(700, 40);
    const Point before = view.toPage(finger);
    view.centerZoomOnPoint(17, finger);
    view.centerWheelZoomOnCursor(-120, finger);
    EXPECT_GT(view.zoom(), 17);
    EXPECT_TRUE(view.toPage(finger).closeTo(before, 1e-3));
    view.setZoomLevel(finger, ZoomLevelType::ZoomLevel1);
    EXPECT_FLOAT_EQ(view.zoom(), 20);
    view.setZoom(1e9f);
    EXPECT_FLOAT_EQ(view.zoom(), 200);
    view.applyBestFit();
    EXPECT_EQ(view.toCanvas({0, 0}), QPointF(250, 500));
}

TEST(CanvasViewport, ALargeStepOfTheWheelKeepsTheDrawingInSight)
{
    CanvasViewport view;
    view.setZoom(1.4f);
    view.centerWheelZoomOnCursor(600, {});
    // A turn of 600 takes 1.4 down by 1 to 0.4, and the next one takes off a tenth, so the zoom
    // stays above zero.
    EXPECT_FLOAT_EQ(view.zoom(), 0.4f);
    view.centerWheelZoomOnCursor(600, {});
    EXPECT_FLOAT_EQ(view.zoom(), 0.36f);
    // Twelve steps of 10 add up to 120 and together take off one tenth, from 0.36 to 0.324.
    for (int i = 0; i < 12; ++i)
        view.centerWheelZoomOnCursor(10, {});
    EXPECT_NEAR(view.zoom(), 0.36 * 0.9, 1e-4) << "the small steps of a touchpad";
}

TEST(CanvasViewport, PanFollowsThePointer)
{
    CanvasViewport view = fitted();
    view.panMove({9, 9});
    EXPECT_TRUE(view.isFitted()) << "nothing was pressed";
    view.panStart({100, 100});
    view.panMove({130, 80});
    view.panEnd();
    // The pointer went from (100, 100) to (130, 80), so the page corner moves by (30, -20) from
    // (250, 500).
    EXPECT_EQ(view.toCanvas({0, 0}), QPointF(280, 480));
}
