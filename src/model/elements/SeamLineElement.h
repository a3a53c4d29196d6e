#pragma once

#include "model/elements/ContainerElement.h"

namespace vardel {

enum class SeamLineType { Straight, EuropeanLeft, EuropeanRight, Custom };
enum class SeamLinePostHoleType { None, PostHole1, PostHole2, PostHole3, PostHole4, PostHole5 };

// Where a countertop is cut in two: one line; a short line, an arc and a long line (European); or any other
// course of lines and arcs. Start, end and kind follow from its elements.
class SeamLineElement final : public ContainerElement
{
public:
    SeamLineElement() = default;
    explicit SeamLineElement(int seamEdgeStyle) { edgeStyle = seamEdgeStyle; }
    SeamLineElement(const SeamLineElement &other);

    static constexpr bool isKind(ElementType type) { return type == ElementType::SeamLine; }
    ElementType type() const override { return ElementType::SeamLine; }
    ElementPtr clone() const override { return std::make_shared<SeamLineElement>(*this); }
    bool isValid() const override;
    bool isIntersectable() const override { return true; }
    void finalizeGeometry() override;
    using ContainerElement::offset;
    void offset(Point direction, float distance) override; // parallel to its long line
    void setEdgeStyle(int) override { } // it keeps the one that it was made with

    SeamLineType seamLineType() const { return _seamLineType; }
    const std::shared_ptr<LineElement> &longLine() const { return _longLine; } // null when it has no line
    const std::shared_ptr<LineElement> &shortLine() const { return _shortLine; }
    bool isUsedForPostHole() const { return postHoleType != SeamLinePostHoleType::None; }

    float length() const override;
    double angleInRadians() const; // from start to end, to 6 decimals
    bool containsPoint(Point point) const override { return isOnAnyElement(point); }
    LineElement *findClosestLineElementFromPoint(Point point) const;
    ElementPtr splitByPoint(Point point, const EdgeStyleSetEntity &styles) override;
    std::vector<HitResult> pointToElementInfo(const HitRequest &request) override;
    bool isEquivalentTo(const Element &other) const override;

    // Throws ShapeBuilderException for elements that make no seam.
    static SeamLineType getSeamType(const ElementList &elements, const LineElement *longestLine);
    static void ensureShortLongLineOrientations(const ElementList &elements); // of a European seam
    static std::pair<Point, Point> startAndEndPoints(
        const ElementList &elements); // of a broken chain the farthest apart

    void fields(FieldArchive &ar) override;
    QString toString() const override;

    // What the building of shapes finds out about it
    bool isAnIntersectingSeam = false, isACrossingSeam = false;
    QUuid clonedFrom, clonedTo;
    SeamLinePostHoleType postHoleType = SeamLinePostHoleType::None;

protected:
    void updateBoundingBox() override;
    void updateSnapPoints() override;

private:
    void buildLongShort();

    SeamLineType _seamLineType = SeamLineType::Straight;
    std::shared_ptr<LineElement> _longLine, _shortLine;
};

} // namespace vardel
