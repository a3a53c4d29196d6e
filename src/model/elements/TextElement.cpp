/*
 * Keeps the box of a note in step with its start, size and angle, from which updateBoundingBox()
 * derives box, middle and end. Mirroring and flipping turn that box about its middle and then
 * shift it across an axis, so the letters are never reversed. The font size is held twice, as
 * pixels in fontSize and as the chosen points in _textFontSize, and reading has to reconcile the
 * two.
 */
#include "model/elements/TextElement.h"

#include "core/Geometry.h"
#include "model/FieldArchive.h"
#include "model/elements/TextBox.h"

namespace vardel {

using namespace geometry;

TextElement::TextElement(const TextElement &other)
    : Element(other)
    , text(other.text)
    , fontSize(other.fontSize)
    , width(other.width)
    , height(other.height)
    , angle(other.angle)
    , fontSizeType(other.fontSizeType)
    , _textFontSize(other._textFontSize)
{
    _start = other._start;
    edgeStyle = other.edgeStyle;
    finalizeGeometry();
}

// A size of 12 gives 12 / 0.6 * 4 / 3, about 26.7 pixels, whereas setFontSizeInPoints(12) gives
// 16. With 0 or less, the pixel value is taken over as it is and fontSize does not change.
void TextElement::setTextFontSize(float size)
{
    constexpr float kPointsOnPage = 0.6f;
    const bool isSize = size > 0;
    _textFontSize = isSize ? size : fontSize;
    if (isSize)
        fontSize = float(size / kPointsOnPage * kPixelsPerPoint);
}

void TextElement::setWidthHeight(float newWidth, float newHeight)
{
    width = newWidth, height = newHeight;
    updateBoundingBox();
}

// Measures with _textFontSize, not fontSize, so choose the size first.
void TextElement::measure(const MeasureText &measureText)
{
    const Rect box = measureText(text, _textFontSize, {});
    setWidthHeight(box.width(), box.height());
}

Points TextElement::boundingBoxCornerPoints() const
{
    if (!isValid())
        return {};
    Points corners = {_start, _start.moved(width, 0), _start.moved(width, -height), _start.moved(0, -height)};
    if (angle != 0)
        for (Point &corner : corners)
            corner = corner.rotated(_start, angle);
    return corners;
}

void TextElement::updateBoundingBox()
{
    if (!isValid())
        return;
    const Points corners = boundingBoxCornerPoints();
    _boundingBox = calculateRectangleByPoints(corners);
    // Opposite corners give the middle at any angle; turnAboutCenter() uses it as its pivot.
    _origin = midPoint(corners[0], corners[2]);
    // Start and end span the upper side, which gives offset() along a direction its line.
    _end = corners[1];
    _mid = midPoint(_start, _end);
    text.replace(QChar(0x2EE), '"'); // a letter that only looks like the sign for inches
}

// Worked out from the fields themselves, so it does not depend on _origin being current.
Point TextElement::center() const
{
    return isValid() ? TextBox{_start, width, height, angle}.center() : Point();
}

void TextElement::rotate(Point origin, double radians)
{
    if (!isValid())
        return;
    Element::rotate(origin, radians);
    // The angle belongs to this class and has to advance with the points, or the box would travel
    // round the origin without turning.
    angle = TextBox::turned(angle, radians);
}

// The first update makes the pivot current, the second one gives the callers the middle to shift
// by. A level text is not turned at all.
void TextElement::turnAboutCenter(double radians)
{
    updateBoundingBox();
    if (angle != 0)
        rotate(_origin, radians);
    updateBoundingBox();
}

void TextElement::mirror()
{
    if (!isValid())
        return;
    // Turns the angle into its negative: 0.5 plus 2 pi - 1 is 2 pi - 0.5. The shift then takes a
    // middle at x = 30 to -30, mirrored at the y axis.
    turnAboutCenter(kTwoPi - 2 * angle);
    offset(-2 * _origin.x, 0);
    updateBoundingBox();
}

void TextElement::flipVertical()
{
    if (!isValid())
        return;
    // Its place can be read in two directions. Slanted texts would stand on their heads in the first one.
    const double along = normalizeAngleRadians(kPi - angle);
    const bool readsAsBefore = isAngleInQuadrant2or3(along) == isAngleInQuadrant2or3(angle);
    // At an angle of 0.5, along is about 2.64 and lies in the second quadrant, unlike 0.5. The
    // text is therefore turned by -1 and ends at -0.5, stored as 2 pi - 0.5.
    turnAboutCenter((readsAsBefore ? along : -angle) - angle);
    offset(0, -2 * _origin.y);
    updateBoundingBox();
}

void TextElement::offset(float deltaX, float deltaY)
{
    if (isValid())
        setStart(_start.moved(deltaX, deltaY));
}

void TextElement::offset(Point direction, float distance)
{
    if (!isValid())
        return;
    const auto [dx, dy] = getOffsetDeltas(_start, _end, direction, distance, 1000);
    offset(dx, dy);
}

double TextElement::shortestDistanceToPoint(Point point) const
{
    double away = std::numeric_limits<double>::max();
    const Points corners = boundingBoxCornerPoints();
    if (isPointInPolygon(corners, point))
        return 0;
    // The remainder closes the ring, from corner 3 back to corner 0. Without corners the loop does
    // not run and the largest double is returned.
    for (std::size_t i = 0; i < corners.size(); ++i)
        away = std::min(away, distanceToLine(point, corners[i], corners[(i + 1) % corners.size()]));
    return away;
}

std::vector<HitResult> TextElement::pointToElementInfo(const HitRequest &request)
{
    if (!request.wants(DesignCommandInputTypes::Element) || !allValid(request.pagePoint, _start, _end))
        return {};
    const double away = shortestDistanceToPoint(request.pagePoint);
    if (away > request.hitTolerance)
        return {};
    return {{shared_from_this(), away, ElementPointType::None, {}, {}, away}};
}

bool TextElement::isEquivalentTo(const Element &other) const
{
    if (!Element::isEquivalentTo(other))
        return false;
    const auto &label = static_cast<const TextElement &>(other);
    // _textFontSize is not compared: how the pixels were chosen makes no difference here.
    return width == label.width && height == label.height && text == label.text && angle == label.angle
        && fontSize == label.fontSize && fontSizeType == label.fontSizeType;
}

void TextElement::fields(FieldArchive &ar)
{
    static constexpr auto kNames = [] {
        std::array<const char *, kFontSizes.size()> names{};
        for (std::size_t i = 0; i < names.size(); ++i)
            names[i] = kFontSizes[i].name;
        return names;
    }();
    Element::fields(ar);
    ar("text", text);
    ar("fontSize", fontSize);
    ar("width", width);
    ar("height", height);
    ar("angle", angle);
    // Three ways to say the size: where they differ, the last one read counts.
    float points = fontSizeInPoints(), chosen = ar.isReading() ? 0 : _textFontSize;
    ar("fontSizeInPoints", points);
    ar("textFontSize", chosen);
    ar.named("fontSizeType", fontSizeType, kNames);
    if (!ar.isReading())
        return;
    // The points were worked out from the pixels just read, so a difference comes from the file:
    // 16 pixels make 12 points, and a stored 15 changes them to 20 pixels.
    if (points != fontSizeInPoints())
        setFontSizeInPoints(points);
    // This has to come last, since it overwrites the pixels set above.
    if (chosen > 0)
        setTextFontSize(chosen);
    else // a text of an old page has none
        _textFontSize = 0;
}

QString TextElement::toString() const
{
    return QString("%1: %2, '%3', %4")
        .arg(Element::toString(), _start.toString(), text, uuid.toString(QUuid::WithoutBraces));
}

} // namespace vardel
