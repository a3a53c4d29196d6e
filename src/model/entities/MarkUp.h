#pragma once

#include "core/Point.h"

#include <QColor>
#include <QTransform>
#include <QUuid>
#include <variant>

namespace vardel {

class FieldArchive;

// To the last digit, unlike Point::equals.
inline bool operator==(Point a, Point b)
{
    return a.x == b.x && a.y == b.y;
}

enum class MarkUpType : int {
    Unknown = 0,
    Pen = 1,
    Pencil = 2,
    Highlighter = 4,
    Polygon = 8,
    Ellipse = 16,
    Text = 32,
    Path = 64,
    SvgImage = 128,
};

struct InkPoint {
    void fields(FieldArchive &ar);
    bool operator==(const InkPoint &) const = default;
    Point position;
    float pressure = 0, tiltX = 0, tiltY = 0;
    quint64 timeStamp = 0;
};

struct InkStroke {
    void fields(FieldArchive &ar);
    bool operator==(const InkStroke &) const = default;
    MarkUpType type = MarkUpType::Unknown; // pen, pencil or highlighter
    quint32 id = 0;
    std::vector<InkPoint> inkPoints;
    QTransform pointTransform;
};

// What is drawn as a shape of its own; the tag names it on the screen.
struct MarkUpPolygon {
    static constexpr MarkUpType type = MarkUpType::Polygon;
    void fields(FieldArchive &ar);
    bool operator==(const MarkUpPolygon &) const = default;
    QUuid tag;
    Points points;
};

struct MarkUpEllipse {
    static constexpr MarkUpType type = MarkUpType::Ellipse;
    void fields(FieldArchive &ar);
    bool operator==(const MarkUpEllipse &) const = default;
    struct Transform {
        void fields(FieldArchive &ar);
        bool operator==(const Transform &) const = default;
        double centerX = 0, centerY = 0, translateX = 0, translateY = 0, rotation = 0;
    };
    QUuid tag;
    double width = 0, height = 0;
    Transform transform;
};

struct MarkUpTextBox {
    static constexpr MarkUpType type = MarkUpType::Text;
    void fields(FieldArchive &ar);
    bool operator==(const MarkUpTextBox &) const = default;
    QUuid tag;
    Point position;
    QString text;
};

struct MarkUpPath {
    static constexpr MarkUpType type = MarkUpType::Path;
    void fields(FieldArchive &ar);
    bool operator==(const MarkUpPath &) const = default;
    struct Line {
        void fields(FieldArchive &ar);
        bool operator==(const Line &) const = default;
        Point startPoint, endPoint;
    };
    QUuid tag;
    std::vector<Line> lines;
};

struct MarkUpSvgImage {
    static constexpr MarkUpType type = MarkUpType::SvgImage;
    void fields(FieldArchive &ar);
    bool operator==(const MarkUpSvgImage &) const = default;
    QUuid tag;
    Point position;
    QString content; // the SVG document
    int width = 0, height = 0;
};

// Something drawn by hand on a photo, in units of the canvas that it was drawn on.
struct MarkUp {
    void fields(FieldArchive &ar);
    bool operator==(const MarkUp &) const = default;
    MarkUpType type() const;
    bool isInkStroke() const { return std::holds_alternative<InkStroke>(shape); }

    double canvasWidth = 0, canvasHeight = 0;
    double size = 0; // of the pen or the font
    QColor color = Qt::white;
    std::variant<InkStroke, MarkUpPolygon, MarkUpEllipse, MarkUpTextBox, MarkUpPath, MarkUpSvgImage> shape;
};

using SharedMarkUps = std::shared_ptr<const std::vector<MarkUp>>; // as QML hands them on

} // namespace vardel
