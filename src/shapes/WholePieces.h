#pragma once

#include "shapes/DrawnOutlines.h"

#include <QHash>

#include <map>
#include <set>

namespace vardel {

struct ShapeBuild;

// Where elements stand in the page's list
class PagePlaces
{
public:
    explicit PagePlaces(const ElementList &drawn);
    // Also of the parts into which one was split; -1 when it is not known.
    int find(const Element &element) const { return _places.value(element.drawnAs, -1); }

private:
    QHash<QUuid, int> _places;
};

// The pieces that were drawn as whole outlines, for the shapes in which their sides ended up when lines that
// lay on each other were shortened or taken out
class WholePieces
{
public:
    WholePieces(const ShapeBuild &build, const PagePlaces &places);

    // Whether all of the shape was drawn for such pieces.
    bool isKnown(const WorkShape &shape) const;
    // These pieces, less those that another shape got. One that is whole stays itself. Lines that lead
    // nowhere are left over.
    WorkShapes take(const WorkShape &shape, ElementList &strays);
    // Those of which nothing is left in any shape
    const WorkShapes &lost() const { return _lost; }

private:
    struct Parts {
        std::vector<int> outlines;
        ElementList strays;
    };
    WorkShapes _shapes; // kept, so that no new one takes the place of one known by its address
    std::map<const WorkShape *, Parts> _partsOf;
    std::map<int, WorkShapePtr> _pieces; // by outline
    std::set<int> _taken;
    WorkShapes _lost;
};

} // namespace vardel
