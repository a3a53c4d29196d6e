/*
 * Checks labels and measurements: how they turn and reflect, where they can be hit, and how font
 * sizes are read. The helper label() builds a text of 10 by 2, and at() builds the hit request for
 * a point and a tolerance. Geometry is set first and finalizeGeometry called after it, before
 * centres, boxes or hits are read.
 */
#include "model/elements/TextElement.h"
#include "core/ExpectPoint.h"
#include "model/elements/AnnotationAngleMeasurementElement.h"
#include "model/elements/AnnotationLineMeasurementElement.h"
#include "model/elements/Make.h"

#include <gtest/gtest.h>

using namespace vardel;

namespace {

std::shared_ptr<TextElement> label(float x, float y, double degrees = 0)
{
    auto label = std::make_shared<TextElement>();
    label->text = "Sink";
    label->width = 10, label->height = 2;
    label->angle = float(degrees * kDegree);
    // Size and angle come before this, as the start is a corner of the text and its centre follows
    // from all three.
    label->setStart({x, y});
    label->finalizeGeometry();
    return label;
}

HitRequest at(float x, float y, double tolerance)
{
    HitRequest request;
    request.inputType = DesignCommandInputTypes::Element;
    request.pagePoint = {x, y};
    request.hitTolerance = tolerance;
    return request;
}

} // namespace

TEST(TextElement, StaysReadableWhenReflected)
{
    // Reflecting reverses the slope, so 30 degrees become 330, while the text itself stays
    // readable. Upright text keeps 90 and does not become 270. A turn that falls 0.00005 radians
    // short of full counts as 0, not as 359.997 degrees.
    const struct {
        const char *name;
        double degrees;
        std::function<void(Element &)> change;
        Point center; // at first (10, 5)
        double angle;
    } cases[] = {
        {"mirrored", 0, [](Element &e) { e.mirror(); }, {-10, 5}, 0},
        {"mirrored, turned", 30, [](Element &e) { e.mirror(); }, {-10, 5}, 330},
        {"flipped", 0, [](Element &e) { e.flipVertical(); }, {10, -5}, 0},
        {"flipped, turned", 30, [](Element &e) { e.flipVertical(); }, {10, -5}, 330},
        {"flipped, upright", 90, [](Element &e) { e.flipVertical(); }, {10, -5}, 90},
        {"a full turn", 0, [](Element &e) { e.rotate({10, 5}, 360 * kDegree - 0.00005); }, {10, 5}, 0},
        {"turned", 0, [](Element &e) { e.rotate({0, 0}, 90 * kDegree); }, {-5, 10}, 90},
    };
    for (const auto &c : cases) {
        const auto text = label(0, 0, c.degrees);
        const Point center = text->center();
        // Brings each label's centre to (10, 5) whatever its angle, so the expected centres depend
        // on the change alone.
        text->offset(10 - center.x, 5 - center.y);
        c.change(*text);
        text->finalizeGeometry();
        EXPECT_TRUE(samePoint(text->center(), c.center, 1e-3f)) << c.name;
        EXPECT_TRUE(samePoint(text->origin(), c.center, 1e-3f)) << c.name;
        EXPECT_NEAR(text->angle / kDegree, c.angle, 1e-3) << c.name;
    }
}

TEST(TextElement, IsHitInItsBox)
{
    const auto text = label(0, 0, 90); // from x = 0 to 2, y = 0 to 10
    EXPECT_EQ(text->pointToElementInfo(at(1, 9, 0)).size(), 1u);
    // The point is 3 away from the side at x = 2, so 3.1 reaches it and 2.9 does not.
    EXPECT_EQ(text->pointToElementInfo(at(5, 5, 3.1)).size(), 1u);
    EXPECT_TRUE(text->pointToElementInfo(at(5, 5, 2.9)).empty());
    text->text = "";
    // Without text there is nothing to hit, however wide the tolerance.
    EXPECT_TRUE(text->pointToElementInfo(at(1, 9, 50)).empty());
}

TEST(TextElement, KnowsOneSizeInThreeWays)
{
    TextElement text;
    text.restore(R"({"type":"Text","text":"6ˮ","start":{"x":0,"y":0},"fontSize":12,"fontSizeInPoints":30})");
    // 30 points are 40 pixels, at 96 pixels to 72 points; the stored fontSize of 12 is ignored.
    EXPECT_EQ(text.fontSize, 40) << "points overrule pixels";
    EXPECT_EQ(text.textFontSize(), 0) << "of an old page";
    EXPECT_EQ(text.text, "6\"");
    // The conversion must not repeat on a page that is saved again: 40 taken for points would grow
    // to 53.3.
    for (int saved = 0; saved < 3; ++saved)
        text.restore(text.clone()->backup());
    EXPECT_EQ(text.fontSize, 40) << "stored and read again";
    text.restore(R"({"type":"Text","textFontSize":7.5,"fontSize":12,"fontSizeType":"Medium"})");
    EXPECT_FLOAT_EQ(text.fontSize, 16.666666f);
    EXPECT_EQ(text.fontSizeType, ElementFontSizeStyle::Medium);
    EXPECT_TRUE(text.clone()->isEquivalentTo(text));
    TextElement same;
    same.restore(text.backup());
    EXPECT_EQ(same.backup(), text.backup());

    // The limit belongs to the smaller size and is not the midpoint: 4 still goes to 3.5, and 4.01
    // to 5. A size of 2.5 stays as it is and counts as custom.
    EXPECT_EQ(findMatchedFontStyle(4), std::pair(3.5f, ElementFontSizeStyle::ExtraSmall));
    EXPECT_EQ(findMatchedFontStyle(4.01f), std::pair(5.f, ElementFontSizeStyle::Small));
    EXPECT_EQ(findMatchedFontStyle(2.5f), std::pair(2.5f, ElementFontSizeStyle::Custom));
}

TEST(MeasurementElement, IsHitOnItsLabelAndItsLine)
{
    const auto length = std::make_shared<AnnotationLineMeasurementElement>();
    length->setStart({0, 0}), length->setEnd({10, 0});
    length->finalizeGeometry();
    EXPECT_TRUE(length->boundingBox().equals({-1.5f, 0, 1.5f, 10}));
    // The point lies 1 off the line and also on the label: the hit on the line comes first, the
    // label's has no point type.
    const auto hits = length->pointToElementInfo(at(5, 1, 2));
    ASSERT_EQ(hits.size(), 2u);
    EXPECT_TRUE(samePoint(hits[0].point, {5, 0}));
    EXPECT_EQ(hits[1].pointType, ElementPointType::None);
    length->mirror();
    // Mirroring sends the old end to -10 and also swaps the ends, so the start stays on the left.
    EXPECT_TRUE(samePoint(length->start(), {-10, 0}));

    const auto angle = std::make_shared<AnnotationAngleMeasurementElement>();
    angle->setOrigin({0, 0}), angle->setStart({10, 0}), angle->setEnd({0, -10});
    angle->setRadius(5);
    angle->finalizeGeometry();
    // Measured from start to end, the angle takes the long way round, not the 90 degrees between
    // them.
    EXPECT_NEAR(angle->angle(), 270, 1e-3);
    EXPECT_TRUE(angle->isLargeArc());
    // At 7 from the origin the point is 2 off the arc of radius 5.
    EXPECT_EQ(angle->pointToElementInfo(at(-7, 0, 2.1)).size(), 1u);
    EXPECT_TRUE(angle->pointToElementInfo(at(7, -7, 50)).empty()) << "outside the angle";
    angle->flipVertical();
    angle->finalizeGeometry();
    // A flip alone would put the end at (0, 10) and leave 90 degrees, so start and end must trade
    // places to keep 270.
    EXPECT_NEAR(angle->angle(), 270, 1e-3);
    EXPECT_TRUE(samePoint(angle->mid(), {-3.5355f, -3.5355f}, 1e-3f));
    angle->rotate({0, 0}, 90 * kDegree);
    EXPECT_NEAR(angle->angle(), 270, 1e-3);
}
