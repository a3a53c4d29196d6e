#include "render/MarkUpPainter.h"

#include <QImage>
#include <QPainter>
#include <QTemporaryDir>
#include <gtest/gtest.h>

using namespace vardel;

TEST(MarkUpPainter, StencilsShowNoPicturesOfThisMachine)
{
    QTemporaryDir folder;
    QImage red(4, 4, QImage::Format_RGB32);
    red.fill(Qt::red);
    const QString file = folder.filePath("private.png");
    ASSERT_TRUE(red.save(file));
    QFile saved(file);
    ASSERT_TRUE(saved.open(QFile::ReadOnly));
    const QString embedded = "data:image/png;base64," + saved.readAll().toBase64();
    const QString svg
        = R"(<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" viewBox="0 0 4 4"><image width="4" height="4" xlink:href="%1"/></svg>)";
    for (const QString &link : {file, "file://" + file, embedded}) {
        QImage photo(40, 40, QImage::Format_RGB32);
        photo.fill(Qt::black);
        QPainter painter(&photo);
        paintMarkUps(
            painter, {{40, 40, 1, Qt::red, MarkUpSvgImage{{}, {0, 0}, svg.arg(link), 40, 40}}}, {40, 40});
        painter.end();
        EXPECT_EQ(photo.pixelColor(20, 20), QColor(link == embedded ? Qt::red : Qt::black))
            << link.toStdString();
    }
}

TEST(MarkUpPainter, PutsEachKindWhereItWasDrawn)
{
    InkStroke pen{.type = MarkUpType::Pen, .inkPoints = {{{10, 10}}, {{90, 10}}}, .pointTransform = {}};
    InkStroke highlighter = pen;
    highlighter.type = MarkUpType::Highlighter;
    const QString svg
        = R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 4 4"><rect width="4" height="4" fill="red"/></svg>)";
    const struct {
        const char *kind;
        decltype(MarkUp::shape) shape;
        QPoint on, off; // in a photo that is shown at half the size
        int red = 255;
    } cases[] = {
        {"pen", pen, {25, 5}, {25, 12}},
        {"highlighter", highlighter, {25, 5}, {25, 12}, 102},
        {"polygon", MarkUpPolygon{{}, {{10, 10}, {90, 10}, {90, 90}}}, {45, 25}, {35, 25}},
        {"ellipse", MarkUpEllipse{{}, 80, 40, {40, 20, 10, 30, 90}}, {25, 5}, {5, 25}}, // turned upright
        {"path", MarkUpPath{{}, {{{10, 10}, {90, 10}}}}, {25, 5}, {25, 12}},
        {"stencil", MarkUpSvgImage{{}, {20, 20}, svg, 40, 40}, {20, 20}, {35, 35}},
    };
    for (const auto &[kind, shape, on, off, red] : cases) {
        SCOPED_TRACE(kind);
        QImage photo(50, 50, QImage::Format_RGB32);
        photo.fill(Qt::black);
        QPainter painter(&photo);
        MarkUp markUp{100, 100, 8, Qt::red, shape};
        paintMarkUps(painter, {markUp}, photo.size());
        painter.end();
        EXPECT_EQ(photo.pixelColor(off), QColor(Qt::black));
        EXPECT_NEAR(photo.pixelColor(on).red(), red, 2);
    }
}
