/*
 * Checks that recognizeShape tells circles, ellipses, triangles and rectangles from mere ink when
 * the line is as unsteady as one drawn by hand. Hand makes the lines: arc and polygon give the
 * corners in a random turn, and draw goes along them with a shake. nameOf puts the answer into a
 * word, and the first test counts these words over many samples. The last test checks where a
 * recognized ellipse lies.
 */
#include "ui/photos/DrawnShape.h"

#include <gtest/gtest.h>
#include <random>

using namespace vardel;

namespace {

constexpr double kPi = 3.14159265358979;

// Draws as a hand does: it shakes, and ends beside where it began.
class Hand
{
public:
    double between(double low, double high) { return std::uniform_real_distribution(low, high)(_random); }
    QPolygonF draw(const QPolygonF &corners, bool isClosed)
    {
        // Corners come without the first one repeated; it is added here when the line is to close.
        QPolygonF way = corners;
        if (isClosed)
            way << corners.first();
        const double size = std::hypot(way.boundingRect().width(), way.boundingRect().height());
        // The shake grows with the shape, 1.2 percent of its diagonal: 6 for one of 300 by 400.
        const double phase = between(0, 7), wave = between(0.03, 0.08), shake = 0.012 * size;
        QPolygonF line;
        for (qsizetype i = 1; i < way.size(); ++i) {
            const QPointF side = way[i] - way[i - 1];
            const double length = std::hypot(side.x(), side.y());
            // Points lie about 5 apart, so a side of 200 gets 40. A side shorter than 5 still
            // gives its first point.
            const int steps = std::max(1, int(length / 5));
            for (int step = 0; step < steps; ++step) {
                // Counted over the whole line rather than one side, so that the shake runs on
                // smoothly around a corner.
                const double at = double(line.size()) * wave * 5 + phase;
                line << way[i - 1] + side * step / steps + QPointF(std::sin(at), std::cos(1.3 * at)) * shake
                        + QPointF(between(-0.5, 0.5), between(-0.5, 0.5));
            }
        }
        line << way.last();
        if (isClosed && between(0, 1) < 0.5) // it does not quite come back
            line.resize(qsizetype(double(line.size()) * between(0.95, 1)));
        else if (isClosed) // or goes on beyond
            line += line.first(qsizetype(double(line.size()) * between(0, 0.05)));
        return line;
    }
    QPolygonF arc(double width, double height, double degrees = 360)
    {
        const double begin = between(0, 2 * kPi), turn = between(0, kPi);
        QPolygonF points;
        // With 360 degrees the last point is at 355, not at the beginning; draw closes the gap.
        for (int i = 0; i < 72; ++i) {
            const double at = begin + i * degrees / 72 * kPi / 180;
            points << turned({width / 2 * std::cos(at), height / 2 * std::sin(at)}, turn);
        }
        return points;
    }
    // Turns around the origin and then moves the middle to (300, 300).
    static QPointF turned(QPointF p, double by)
    {
        return QPointF(
            300 + p.x() * std::cos(by) - p.y() * std::sin(by),
            300 + p.x() * std::sin(by) + p.y() * std::cos(by));
    }
    QPolygonF polygon(const QPolygonF &corners)
    {
        const double turn = between(0, 2 * kPi);
        QPolygonF points;
        for (const QPointF corner : corners)
            points << turned(corner, turn);
        return points;
    }

private:
    // The seed is fixed, so the samples do not change from run to run.
    std::mt19937 _random{1};
};

QString nameOf(const std::optional<CleanShape> &shape)
{
    if (!shape)
        return "ink";
    if (const auto *polygon = std::get_if<MarkUpPolygon>(&*shape))
        return QString::number(polygon->points.size()) + " corners";
    const auto &ellipse = std::get<MarkUpEllipse>(*shape);
    // Compared exactly, so a circle counts as one only if the recognizer gives it the same width
    // and height.
    return ellipse.width == ellipse.height ? "circle" : "ellipse";
}

} // namespace

TEST(DrawnShape, ShakyHandsAreUnderstood)
{
    Hand hand;
    // least is the share that must be understood: 96 of 100 for the shapes, but all 100 for ink,
    // since nobody wants a scribble turned into something else. The ellipses stay at or below 0.7
    // in height to width, well away from a circle.
    const struct {
        const char *expected;
        std::function<QPolygonF()> draw;
        double least = 0.96;
    } cases[] = {
        {"circle",
         [&] {
             const double size = hand.between(40, 400);
             return hand.draw(hand.arc(size, size), true);
         }},
        {"ellipse",
         [&] {
             const double size = hand.between(80, 500);
             return hand.draw(hand.arc(size, size * hand.between(0.35, 0.7)), true);
         }},
        {"3 corners",
         [&] {
             const double size = hand.between(60, 400);
             const double tip = hand.between(-0.3, 0.3);
             return hand.draw(
                 hand.polygon({{-size / 2, 0}, {size / 2, 0}, {size * tip, size * hand.between(0.6, 1)}}),
                 true);
         }},
        {"4 corners",
         [&] {
             const double x = hand.between(40, 300), y = x * hand.between(0.4, 1);
             return hand.draw(hand.polygon({{-x, -y}, {x, -y}, {x, y}, {-x, y}}), true);
         }},
        {"ink",
         [&] { // a wave
             QPolygonF wave;
             const double height = hand.between(10, 80);
             for (int i = 0; i < 60; ++i)
                 wave << QPointF(i * 6, height * std::sin(i * 0.3));
             return hand.draw(wave, false);
         },
         1},
        {"ink", [&] { return hand.draw(hand.arc(200, 200, hand.between(180, 290)), false); }, 1},
        {"ink",
         [&] { // to and fro, as one blackens something
             QPolygonF scribble;
             for (int i = 0; i < 12; ++i)
                 scribble << QPointF(i % 2 ? 150 : 0, i * hand.between(4, 8));
             return hand.draw(scribble, hand.between(0, 1) < 0.5);
         },
         1},
        {"ink",
         [&] { // an eight
             QPolygonF eight;
             const double size = hand.between(40, 200);
             // Across it swings twice while it goes up and down once, so the line crosses itself
             // in the middle.
             for (int i = 0; i < 72; ++i)
                 eight << QPointF(size * std::sin(i * kPi / 18), size * std::sin(i * kPi / 36) * 2);
             return hand.draw(eight, true);
         },
         1},
    };
    constexpr int kSamples = 100;
    for (const auto &[expected, draw, least] : cases) {
        std::map<QString, int> answers;
        // Each round draws a new sample, as the random numbers go on.
        for (int i = 0; i < kSamples; ++i)
            ++answers[nameOf(recognizeShape(draw()))];
        EXPECT_GE(answers[expected], least * kSamples) << expected;
    }
}

TEST(DrawnShape, AnEllipseStaysInPlaceInOtherPrograms)
{
    Hand hand;
    // Without a shake, so that the place can be checked to within 1.
    const auto shape = recognizeShape(hand.arc(300, 150));
    ASSERT_EQ(nameOf(shape), "ellipse");
    const auto &ellipse = std::get<MarkUpEllipse>(*shape);
    const auto &at = ellipse.transform;
    // With pivot c the middle lands at c + scale * (300 - c). At 0.5 that is 150 + c / 2, so both
    // scales agree only if the pivot lies near the origin.
    for (const double scale : {1., 0.5}) { // they scale the way, but not the pivot
        const QPointF middle = QTransform::fromTranslate(
                                   at.centerX + scale * at.translateX, at.centerY + scale * at.translateY)
                                   .rotate(at.rotation)
                                   .scale(scale, scale)
                                   .translate(-at.centerX, -at.centerY)
                                   .map(QPointF(ellipse.width / 2, ellipse.height / 2));
        EXPECT_NEAR(middle.x(), 300 * scale, 1);
        EXPECT_NEAR(middle.y(), 300 * scale, 1);
    }
}
