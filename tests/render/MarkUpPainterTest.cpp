/*
 * Paints single marks onto small black photos and reads pixels back. A mark carries the size of
 * the picture it was drawn in, its line width, its colour and one shape out of a variant, and
 * paintMarkUps scales these to the size of the photo at hand. Pixels that stay black show that
 * nothing was painted there, so the points to look at follow from the scaled geometry.
 */
#include "render/MarkUpPainter.h"

#include <QBuffer>
#include <QImage>
#include <QPainter>
#include <QTemporaryDir>
#include <gtest/gtest.h>

using namespace vardel;

TEST(MarkUpPainter, AStencilShowsNoFileOfThisMachine)
{
    QTemporaryDir folder;
    const QString path = folder.filePath("red.png");
    QImage red(4, 4, QImage::Format_RGB32);
    red.fill(Qt::red);
    // Without the file on disk, the black pixel expected for the first three links would prove
    // nothing.
    ASSERT_TRUE(red.save(path));
    QBuffer buffer;
    red.save(&buffer, "png");
    const QString embedded = "data:image/png;base64," + buffer.data().toBase64();
    const QByteArray nested
        = R"(<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink"
        width="4" height="4" viewBox="0 0 4 4"><image xlink:href=")"
        + path.toUtf8() + R"(" width="4" height="4"/></svg>)";
    // Labelled as a PNG, this is in truth an SVG whose own image points at the file, so the label
    // alone cannot decide what gets loaded.
    const QString disguised = "data:image/png;base64," + nested.toBase64();
    // Only the last link holds the red pixels in itself. Each link also goes into the stylesheet
    // instruction, a second place where an SVG can name a file.
    for (const QString &link : {path, "file://" + path, disguised, embedded}) {
        const QString svg = QString(R"(<?xml-stylesheet href="%1"?><svg xmlns="http://www.w3.org/2000/svg"
            xmlns:xlink="http://www.w3.org/1999/xlink" viewBox="0 0 4 4">
            <image xlink:href="%1" width="4" height="4"/></svg>)")
                                .arg(link);
        QImage photo(50, 50, QImage::Format_RGB32);
        photo.fill(Qt::black);
        QPainter painter(&photo);
        paintMarkUps(painter, {{50, 50, 8, Qt::red, MarkUpSvgImage{{}, {0, 0}, svg, 50, 50}}}, photo.size());
        painter.end();
        EXPECT_EQ(photo.pixelColor(25, 25), QColor(link == embedded ? Qt::red : Qt::black))
            << link.toStdString();
    }
}

// Other programs and versions store what they like.
TEST(MarkUpPainter, SurvivesMarksOfNoShape)
{
    QImage photo(50, 50, QImage::Format_RGB32);
    photo.fill(Qt::black);
    // A QImage copy shares its pixels until one side is written to, so this one keeps the picture
    // as it was before painting.
    const QImage before = photo;
    QPainter painter(&photo);
    for (const MarkUpType type : {MarkUpType::Pen, MarkUpType::Pencil, MarkUpType::Highlighter})
        paintMarkUps(painter, {{50, 50, 8, Qt::red, InkStroke{type, 1, {}, {}}}}, photo.size());
    const MarkUpTextBox text{.tag = {}, .position = {5, 5}, .text = "Hall"};
    // The text is not empty, so it is the size of 1e30 that has to keep it off the photo.
    paintMarkUps(painter, {{50, 50, 1e30, Qt::red, text}}, photo.size());
    painter.end();
    EXPECT_EQ(photo, before);
}

TEST(MarkUpPainter, ThinLinesAreSeenOnSmallPictures)
{
    // Shrunk from 1000 to 50, a width of 4 becomes 0.2 pixels and y 500 lands on 25, the border
    // between rows 24 and 25. Full red in both rows takes a line at least two pixels wide.
    const InkPoint start{{100, 500}, 0}, end{{900, 500}, 0};
    for (const decltype(MarkUp::shape) &shape : std::initializer_list<decltype(MarkUp::shape)>{
             InkStroke{MarkUpType::Pen, 1, {start, end}, {}},
             InkStroke{MarkUpType::Pencil, 1, {start, end}, {}},
             MarkUpPath{{}, {{start.position, end.position}}}}) {
        QImage photo(50, 50, QImage::Format_RGB32);
        photo.fill(Qt::black);
        QPainter painter(&photo);
        paintMarkUps(painter, {{1000, 1000, 4, Qt::red, shape}}, photo.size());
        painter.end();
        for (const int y : {24, 25})
            EXPECT_EQ(photo.pixelColor(25, y), QColor(Qt::red)) << shape.index() << " " << y;
    }
}

TEST(MarkUpPainter, PutsEachKindWhereItWasDrawn)
{
    InkStroke pen{.type = MarkUpType::Pen, .inkPoints = {{{10, 10}}, {{90, 10}}}, .pointTransform = {}};
    InkStroke highlighter = pen;
    highlighter.type = MarkUpType::Highlighter;
    InkStroke pencil = pen; // pressed hard, so half as wide again
    pencil.type = MarkUpType::Pencil;
    pencil.inkPoints[1].pressure = 1;
    // The declared encoding does not fit text that is already decoded into a QString; the stencil
    // has to appear all the same.
    const QString svg = R"(<?xml version="1.0" encoding="utf-16"?>
            <svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 4 4"><rect width="4" height="4" fill="red"/></svg>)";
    const struct {
        const char *kind;
        decltype(MarkUp::shape) shape;
        // The pen's line at y 10 with width 8 becomes y 5 with width 4 and covers rows 3 to 6, so
        // row 7 is black. The pencil's 12 becomes 6 and reaches row 7. The polygon's second point
        // lies inside the triangle, which is thus outlined but not filled.
        QPoint on, off; // in a photo that is shown at half the size
        // The highlighter lets the photo through: 102 of 255 is an opacity of 0.4 over black.
        int red = 255;
    } cases[] = {
        {"pen", pen, {25, 5}, {25, 7}},
        {"pencil", pencil, {25, 7}, {25, 8}},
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
