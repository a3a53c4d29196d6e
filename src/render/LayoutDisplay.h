#pragma once

#include "core/BoxIndex.h"
#include "render/DisplayList.h"
#include "render/LayoutScene.h"

namespace vardel {

class EdgeStyleSetEntity;

// The slabs in rows with their pieces, and below them the pieces that lie on none. The function names the
// page of a piece; without it pieces have no names. Both answer the box around all, which is empty without
// any.
Rect addLayout(DisplayList &list, const LayoutScene &scene, const std::function<QString(QUuid)> &nameOf = {});
Rect addSlab(DisplayList &list, const SlabElement &slab);

// Where a name stands on the stone: beside cutouts and not in the corner of an L, upright if it must.
Rect roomForName(const SlabShapeElement &shape);

inline constexpr QChar kLeftToRightMark(0x200e); // keeps what is read from the right apart
// "Kitchen - 1 of 2"; without a number until the piece has lain on a slab
QString nameOfPiece(const QString &page, const SlabShapeElement &piece);

struct LayoutAids { // what the user has switched on
    bool geometryLayer = true, dimensionLayer = true, textLayer = true; // as sawn; as finished
    bool slabShapeReference = false; // names of pieces
    bool edgeStyleLabels = true, edgeStyleSplashLabels = false;
    bool seamShapeIssues = true;
    bool alphaCamMode = false; // all lines in one colour
};

// What the layers of the nesting page show. The pieces that are chosen lie in the upper layer alone: while
// they move, nothing else is painted anew.
class LayoutDisplay
{
public:
    using Shapes = LayoutScene::Shapes;

    LayoutAids aids;
    std::shared_ptr<const EdgeStyleSetEntity> styles;
    std::function<QString(QUuid)> nameOf; // a page

    // False: names of some edges are still missing, since many of them take their time. Ask again in the next
    // frame.
    bool addContent(DisplayList &list, const LayoutScene &scene, const Shapes &chosen);
    // Above that content, moved and turned as on the way to where they are let go.
    void addChosen(
        DisplayList &list, const LayoutScene &scene, const Shapes &chosen, Point by = {0, 0},
        double radians = 0);
    static void addFaulty(DisplayList &list, const LayoutScene &scene, const Shapes &shapes);
    DisplayList::Caption nameOver(const LayoutScene &scene, const SlabShapeElement &shape) const; // all of it

    struct Way;

private:
    DisplayList shown(const SlabShapeElement &shape, const Way &way);
    void addShape(DisplayList &list, const SlabShapeElement &shape);
    void addEdgeNames(DisplayList &list, const SlabShapeElement &shape);
    void addTitle(DisplayList &list, const LayoutScene::PlacedSlab &placed, const LayoutEntity &layout) const;
    bool isOverlapping(std::size_t resting) const; // another one of those
    std::vector<std::size_t> near(const Polygon &outline) const; // resting ones

    // Of all pieces but those chosen
    Shapes _resting;
    std::vector<Polygon> _outlines;
    std::optional<BoxIndex> _places;

    struct EdgeNames { // kept, since finding room for them takes time; a moved piece has the same ones
        std::shared_ptr<const EdgeStyleSetEntity> styles;
        Point first, along; // of its outline then
        std::vector<DisplayList::Label> labels;
    };
    QHash<QUuid, EdgeNames> _edgeNames;
    static constexpr int kNamesAtOnce = 100; // pieces
    int _namesToMake = 0;
};

} // namespace vardel
