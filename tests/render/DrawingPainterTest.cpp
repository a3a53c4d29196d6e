#include "render/DrawingPainter.h"
#include "model/elements/ArcElement.h"
#include "model/elements/TextElement.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "render/DrawingDisplay.h"
#include "render/DrawingLook.h"

#include <QImage>
#include <QPainter>
#include <gtest/gtest.h>
#include <numbers>

using namespace vardel;

TEST(DrawingPainter, PutsElementsWhereTheyBelong)
{
    constexpr int kEasedAndPolished = 4;
    LineElement line({10, 10}, {90, 10});
    ArcElement arc({50, 50}, 30, 0, float(std::numbers::pi / 2)); // upper right quarter
    line.edgeStyle = arc.edgeStyle = kEasedAndPolished;
    LineElement deleted({10, 90}, {90, 90});
    deleted.isDeleted = true;

    DisplayList list;
    for (const Element *element :
         {static_cast<Element *>(&line), static_cast<Element *>(&arc), static_cast<Element *>(&deleted)})
        addElement(list, *element, DrawingStyle::Normal);
    const DrawingLook look(EdgeStyleSetEntity::builtIn(), false);
    QImage image(100, 100, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::white);
    QPainter painter(&image);
    paint(painter, list, look, QTransform(1, 0, 0, -1, 0, 100));
    painter.end();

    const QRgb green = QColor("#009E00").rgb(); // readable on white
    EXPECT_EQ(image.pixel(50, 90), green);
    EXPECT_EQ(image.pixel(71, 28), green) << "the middle of the arc";
    EXPECT_EQ(image.pixel(28, 71), qRgb(255, 255, 255)) << "the other side of the circle";
    EXPECT_EQ(image.pixel(50, 10), qRgb(255, 255, 255)) << "deleted";
}

TEST(DrawingPainter, TextsGrowWithThePage)
{
    TextElement text;
    text.text = "HHH";
    text.setTextFontSize(10);
    text.setStart({10, 40});
    text.setWidthHeight(30, 20); // its middle is at (25, 30)
    DisplayList list;
    addElement(list, text, DrawingStyle::Normal);
    const auto inkWidth = [&](double zoom) {
        QImage image(400, 400, QImage::Format_ARGB32_Premultiplied);
        image.fill(Qt::white);
        QPainter painter(&image);
        const DrawingLook look(EdgeStyleSetEntity::builtIn(), false);
        paint(painter, list, look, QTransform(zoom, 0, 0, -zoom, 0, 400));
        int left = 400, right = 0;
        for (int x = 0; x < 400; ++x)
            if (image.pixel(x, int(400 - 30 * zoom)) != qRgb(255, 255, 255))
                left = std::min(left, x), right = x;
        EXPECT_NEAR((left + right) / 2, 25 * zoom, 2);
        return right - left;
    };
    EXPECT_GT(inkWidth(2), 20);
    EXPECT_NEAR(inkWidth(6), 3 * inkWidth(2), 6);
}

TEST(DrawingPainter, MeasuresGiveWayWhereThereIsNoRoom)
{
    const auto painted = [](const DisplayList &list) {
        QImage image(300, 200, QImage::Format_ARGB32_Premultiplied);
        image.fill(Qt::black);
        QPainter painter(&image);
        paint(
            painter, list, DrawingLook(EdgeStyleSetEntity::builtIn(), false),
            QTransform(1, 0, 0, -1, 0, 200));
        painter.end();
        return image;
    };
    const DisplayList::Label length{.at = {150, 100}, .text = "250 cm", .span = 250};
    DisplayList one, two, tiny, named;
    one.labels = {length};
    two.labels = {length, length};
    EXPECT_NE(painted(one), painted({}));
    EXPECT_EQ(painted(two), painted(one)) << "a text on top of another";

    tiny.labels = {{.at = {150, 100}, .text = "5 cm", .span = 5, .aside = {150, 110}}};
    EXPECT_EQ(painted(tiny), painted({})) << "its line is a mere dot at this zoom";

    named.labels
        = {length,
           {.at = {150, 100},
            .text = "EP",
            .tag = DisplayList::Tag::EdgeName,
            .span = 250,
            .aside = {150, 90},
            .edgeStyle = 4}};
    const QImage before = painted(one), after = painted(named);
    EXPECT_NE(after, before);
    const QRect onLine(115, 89, 70, 22); // where the length stands
    EXPECT_EQ(after.copy(onLine), before.copy(onLine));
}
