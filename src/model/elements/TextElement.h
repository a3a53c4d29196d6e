#pragma once

#include "model/elements/Element.h"
#include "model/elements/ElementFontSizeStyle.h"

#include <functional>

namespace vardel {

// The box around a text of that size in points. An empty font name is the usual font.
using MeasureText = std::function<Rect(const QString &text, float fontSize, const QString &fontName)>;

// A note on the page: a box that hangs below its start and is turned about it.
class TextElement final : public Element
{
public:
    TextElement() = default;
    TextElement(const TextElement &other);

    static constexpr bool isKind(ElementType type) { return type == ElementType::Text; }
    ElementType type() const override { return ElementType::Text; }
    ElementPtr clone() const override { return std::make_shared<TextElement>(*this); }
    bool isValid() const override { return _start.isValid() && !text.isEmpty(); }

    float textFontSize() const { return _textFontSize; } // points; 0 until one was chosen
    void setTextFontSize(float size); // changes the pixels, too; without a size these are taken
    float fontSizeInPoints() const { return float(fontSize / kPixelsPerPoint); }
    void setFontSizeInPoints(float size) { fontSize = float(size * kPixelsPerPoint); }
    void setWidthHeight(float newWidth, float newHeight);
    void measure(const MeasureText &measureText); // fits the box to the text

    Points boundingBoxCornerPoints() const override; // from the start round the turned box
    Point center() const;
    void rotate(Point origin, double radians) override;
    void mirror() override; // the box moves, the text stays readable
    void flipVertical() override;
    void offset(float deltaX, float deltaY) override;
    void offset(Point directionPoint, float distance) override;

    double shortestDistanceToPoint(Point point) const override; // 0 inside
    std::vector<HitResult> pointToElementInfo(const HitRequest &request) override;
    bool isEquivalentTo(const Element &other) const override;

    void fields(FieldArchive &ar) override;
    QString toString() const override;

    // After a change of these call finalizeGeometry().
    QString text = "";
    float fontSize = 0; // pixels, 96 to the inch
    float width = 100, height = 25;
    float angle = 0; // radians
    ElementFontSizeStyle fontSizeType = ElementFontSizeStyle::Custom;

protected:
    void updateBoundingBox() override;

private:
    static constexpr double kPixelsPerPoint = 4 / 3.0;
    void turnAboutCenter(double radians);

    float _textFontSize = 0;
};

} // namespace vardel
