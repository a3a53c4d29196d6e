/*
 * Reads and writes mark-ups through a field archive, with one fields method per struct for both
 * directions. MarkUp::fields handles the type first: on reading it picks the empty alternative of
 * the variant that the visit at the end fills, on writing it comes from the alternative held.
 * Transform and colour pass through small local structs, because they are stored as separate
 * numbers and have to be rebuilt from them.
 */
#include "model/entities/MarkUp.h"

#include "model/FieldArchive.h"

namespace vardel {

void InkPoint::fields(FieldArchive &ar)
{
    ar("position", position);
    ar("pressure", pressure);
    ar("tiltX", tiltX);
    ar("tiltY", tiltY);
    ar("timeStamp", timeStamp);
}

namespace {

struct Matrix {
    float m11, m12, m21, m22, m31, m32;
    void fields(FieldArchive &ar)
    {
        ar("m11", m11), ar("m12", m12);
        ar("m21", m21), ar("m22", m22);
        ar("m31", m31), ar("m32", m32);
    }
};

struct Argb {
    int a, r, g, b;
    void fields(FieldArchive &ar) { ar("a", a), ar("r", r), ar("g", g), ar("b", b); }
};

} // namespace

void InkStroke::fields(FieldArchive &ar)
{
    ar("id", id);
    ar("inkPoints", inkPoints);
    const QTransform &t = pointTransform;
    // Only the affine part is stored, with the shift dx, dy as m31, m32. A projective part is
    // lost, and the doubles are narrowed to float.
    Matrix matrix{float(t.m11()), float(t.m12()), float(t.m21()),
                  float(t.m22()), float(t.dx()),  float(t.dy())};
    ar("pointTransform", matrix);
    // Not done on writing, where it would round the stroke's own transform to float.
    if (ar.isReading())
        pointTransform = QTransform(matrix.m11, matrix.m12, matrix.m21, matrix.m22, matrix.m31, matrix.m32);
}

void MarkUpPolygon::fields(FieldArchive &ar)
{
    ar("tag", tag);
    ar("points", points);
}

void MarkUpEllipse::Transform::fields(FieldArchive &ar)
{
    ar("centerX", centerX), ar("centerY", centerY);
    ar("translateX", translateX), ar("translateY", translateY);
    ar("rotation", rotation);
}

void MarkUpEllipse::fields(FieldArchive &ar)
{
    ar("tag", tag);
    ar("width", width);
    ar("height", height);
    ar("transform", transform);
}

void MarkUpTextBox::fields(FieldArchive &ar)
{
    ar("tag", tag);
    ar("position", position);
    ar("text", text);
}

void MarkUpPath::Line::fields(FieldArchive &ar)
{
    ar("startPoint", startPoint);
    ar("endPoint", endPoint);
}

void MarkUpPath::fields(FieldArchive &ar)
{
    ar("tag", tag);
    ar("lines", lines);
}

void MarkUpSvgImage::fields(FieldArchive &ar)
{
    ar("tag", tag);
    ar("position", position);
    ar("content", content);
    ar("width", width);
    ar("height", height);
}

MarkUpType MarkUp::type() const
{
    // An ink stroke has its type as a member, the other shapes as a static constant; own.type
    // reads both.
    return std::visit([](const auto &own) { return own.type; }, shape);
}

namespace {

decltype(MarkUp::shape) emptyShape(int type)
{
    InkStroke stroke;
    switch (MarkUpType(type)) {
    case MarkUpType::Pen:
    case MarkUpType::Pencil:
    case MarkUpType::Highlighter:
        // Three types share InkStroke, so the stroke itself has to remember which one it is.
        stroke.type = MarkUpType(type);
        return stroke;
    case MarkUpType::Polygon:
        return MarkUpPolygon();
    case MarkUpType::Ellipse:
        return MarkUpEllipse();
    case MarkUpType::Text:
        return MarkUpTextBox();
    case MarkUpType::Path:
        return MarkUpPath();
    case MarkUpType::SvgImage:
        return MarkUpSvgImage();
    default:
        // Reached for 0 and for sums of types too: 3 is neither Pen (1) nor Pencil (2).
        throw std::invalid_argument("No valid mark up type: " + std::to_string(type));
    }
}

// Stored as a number; other programs may write the name.
int typeOf(const QString &text)
{
    constexpr std::pair<const char *, MarkUpType> names[] = {{"Pen", MarkUpType::Pen},
                                                             {"Pencil", MarkUpType::Pencil},
                                                             {"Highlighter", MarkUpType::Highlighter},
                                                             {"Polygon", MarkUpType::Polygon},
                                                             {"Ellipse", MarkUpType::Ellipse},
                                                             {"Text", MarkUpType::Text},
                                                             {"Path", MarkUpType::Path},
                                                             {"SvgImage", MarkUpType::SvgImage}};
    for (const auto &[name, type] : names)
        if (text == QLatin1String(name))
            return int(type);
    // Text "4" gives 4, the highlighter. Text that is neither a listed name nor a number gives 0,
    // which emptyShape rejects with an exception.
    return text.toInt();
}

} // namespace

void MarkUp::fields(FieldArchive &ar)
{
    if (ar.isReading()) {
        // A new mark-up then keeps its default shape, an ink stroke of type Unknown, by which
        // PhotoEntity::fields finds and drops it.
        if (!ar.has("type"))
            return; // nothing that could be shown
        QString text;
        ar("type", text);
        shape = emptyShape(typeOf(text));
    } else {
        int number = int(type());
        ar("type", number);
    }

    ar("canvasWidth", canvasWidth);
    ar("canvasHeight", canvasHeight);
    ar("size", size);
    Argb argb{color.alpha(), color.red(), color.green(), color.blue()};
    ar("color", argb);
    // Runs on writing too, where it rebuilds the colour from its own channels. On reading, a
    // channel outside 0 to 255 makes the colour invalid.
    color = QColor(argb.r, argb.g, argb.b, argb.a);
    std::visit([&ar](auto &own) { own.fields(ar); }, shape);
}

} // namespace vardel
