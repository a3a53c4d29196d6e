#pragma once

#include "model/elements/SlabRow.h"

namespace vardel {

struct SlabProduct;

namespace slabLayout {
inline constexpr int kEdgeStyleIdForKerf = 4;
inline constexpr float kKerfPlaceholderOffset = 0.1875f; // where no edge style tells the saw cut
inline constexpr float kBacksplashDefaultHeightInches = 4, kBacksplashDefaultHeightCm = 10.16f;
enum Selector { kBacksplashLayout, kNonBacksplashLayout };
} // namespace slabLayout

enum class SlabConfiguration { None = 0, TemplateSlab = 1, ReserveSplashRow = 2 }; // bits

// A slab of stone with the pieces that lie on it. Countertops fill it in rows from the top of its work area
// downwards, backsplashes from the bottom upwards. Rows are not stored: buildRowUsage() finds them again.
class SlabElement final : public Element
{
public:
    static constexpr int kInvalidSlabSequence = -1;

    SlabElement();
    SlabElement(const SlabElement &other) // the copy counts as the same slab
        : SlabElement(other, true)
    {
    }
    static std::shared_ptr<SlabElement> createSlabForProduct(const SlabProduct &product);
    static Point initializeWorkAreaOrigin(Point origin, float border) // missing for a missing one
    {
        return origin.isValid() ? origin.moved(border, border) : Point();
    }
    static std::shared_ptr<SlabElement> createSlabForProduct(
        const SlabProduct &product, const Rect &boundingBox); // just large enough

    static constexpr bool isKind(ElementType type) { return type == ElementType::Slab; }
    ElementType type() const override { return ElementType::Slab; }
    ElementPtr clone() const override { return std::make_shared<SlabElement>(*this); }
    std::shared_ptr<SlabElement> cloneSansShapes() const; // with its rows as far as they are used
    void completeShapeSetup(const EdgeStyleSetEntity &styles); // after reading

    bool hasConfiguration() const { return configuration != SlabConfiguration::None; }
    bool isTemplateSlabConfigured() const { return has(SlabConfiguration::TemplateSlab); }
    bool isReserveSplashRowConfigured() const { return has(SlabConfiguration::ReserveSplashRow); }
    bool canUseAutomaticLayout() const { return !hasManuallyPlacedShapes; }
    QString displayName(const QString &productDisplayName) const;

    void assignShapeToSlab(const std::shared_ptr<SlabShapeElement> &shape); // by hand
    void unassignShapeFromSlab(const std::shared_ptr<SlabShapeElement> &shape);
    // Into the first row with room for it, else into a new one. On trial the row is booked only.
    bool placeShape(
        const std::shared_ptr<SlabShapeElement> &shape, const EdgeStyleSetEntity &styles, bool isTrial);
    void resetSlabPlacement(bool shouldClearShapes);
    void resetRowUsageFromClone(const SlabElement &clone, bool withShapes);
    void buildRowUsage(); // to be shown, from where the pieces lie
    void continueRows(
        const EdgeStyleSetEntity &styles); // the same to place more pieces beside and below them
    const std::vector<SlabRow> &backsplashRows() const { return _backsplashRows; }
    const std::vector<SlabRow> &countertopRows() const { return _countertopRows; }

    using Element::offset;
    void offset(float deltaX, float deltaY) override;
    bool isEquivalentTo(const Element &other) const override; // without its pieces
    void fields(FieldArchive &ar) override;

    std::vector<std::shared_ptr<SlabShapeElement>> shapes;
    QString productUuid, name;
    float width = 0, height = 0;
    Rect physicalRectangle, workAreaRectangle;
    bool hasManuallyPlacedShapes = false;
    int slabSequence = kInvalidSlabSequence; // its number in the layout
    SlabConfiguration configuration = SlabConfiguration::None;
    float workAreaBorder = 0;
    Point workAreaOrigin;
    float workAreaWidth = 0, workAreaHeight = 0;
    float remainingHeight = 0; // of the work area, without the rows

protected:
    void updateBoundingBox() override;

private:
    SlabElement(const SlabElement &other, bool withShapes);
    bool has(SlabConfiguration flag) const { return int(configuration) & int(flag); }
    void setUpWorkArea(float border);
    SlabRow *createRowForShape(const SlabShapeElement &shape, float gap); // null when it is too high
    ElementList shapeElements() const { return {shapes.begin(), shapes.end()}; }

    std::vector<SlabRow> _backsplashRows, _countertopRows;
};

} // namespace vardel
