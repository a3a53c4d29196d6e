#pragma once

#include "model/entities/LayoutEntity.h"

namespace vardel {

// Where the slabs and pieces of a layout lie on the canvas: in centimetres, y grows upwards. It is made anew
// when slabs come, go or change places.
//
// Pieces on a slab count from its lower left corner, all others from the canvas's origin. Whoever moves or
// turns some has settle() lay them down.
class LayoutScene
{
public:
    using Slab = LayoutEntity::Slab;
    using Shape = LayoutEntity::Shape;
    using Shapes = std::vector<Shape>;

    explicit LayoutScene(LayoutEntity &layout); // slabs in rows; what lies on none stays where it is
    void arrangeUnassigned(); // moves what lies on no slab into rows below them, page by page
    std::vector<Point> stepsIntoRows() const; // of each piece on no slab, for that

    struct PlacedSlab {
        Slab slab;
        Point origin; // its lower left corner
    };
    const std::vector<PlacedSlab> &slabs() const { return _slabs; } // that are shown, in their order
    const Shapes &shapes() const { return _shapes; } // the upmost first
    const Shapes &unassigned() const { return _layout.unassignedSlabShapes; }
    const LayoutEntity &layout() const { return _layout; }
    void bringForward(const Shape &shape);
    void sendBackward(const Shape &shape);

    Rect box() const; // around all; empty without any
    Rect unassignedArea() const; // below the slabs, where the rows of what lies on none begin
    Rect boxOf(const SlabElement &slab) const;
    Rect workAreaOf(const SlabElement &slab) const;
    Rect boxOf(const SlabShapeElement &shape) const;
    Polygon outlineOf(const SlabShapeElement &shape) const;
    Point originOf(const SlabShapeElement &shape) const; // from which its points count

    // Null: none
    Slab slabAt(Point point) const;
    Slab slabAround(const Rect &box) const; // that holds all of it
    Slab slabOf(const SlabShapeElement &shape) const; // on which it lies
    bool isOnSlab(const SlabShapeElement &shape) const; // all of it, on the one that it belongs to
    Shape shapeAt(Point point) const;
    Shapes shapesIn(const Rect &frame) const; // that it touches

    void settle(const Shapes &shapes); // each onto the slab that holds all of it, else onto none

private:
    const PlacedSlab *find(QUuid slab) const;

    LayoutEntity &_layout;
    std::vector<PlacedSlab> _slabs;
    Shapes _shapes;
};

} // namespace vardel
