#pragma once

#include "core/Polygon.h"
#include "model/outline/ShapeEdge.h"
#include "shapes/Vertices.h"

#include <QSet>

namespace vardel {

struct BuildContext;
struct WorkShape;
using WorkShapePtr = std::shared_ptr<WorkShape>;
using WorkShapes = std::vector<WorkShapePtr>;

// One closed piece of stone while it is being built. Its lists share their elements with each other, and
// during a split with other shapes. What is done to it are the functions of the headers beside this one.
struct WorkShape {
    explicit WorkShape(const BuildContext &context)
        : context(context)
    {
    }

    // Elements have their identity once, and none is deleted or invalid.
    void addElement(const ElementPtr &element);
    void addElements(const ElementList &list);
    void addElementClones(const ElementList &list);
    bool hasElement(const Element &element) const;
    void mergeShape(const WorkShape &other);
    bool isVertexValid() const { return vertices.size() > 1; }
    bool containVertexFromShape(const WorkShape &other) const;

    void calcBoundary(); // around the elements
    void calcUnfinishedBoundary();
    void setAllEdgeStyle(int edgeStyle);
    void rotate(Point center, double radians);
    void layoutRotate(double radians); // outlines and what lies in them, about the middle
    void addNonOutlineElementsToShape(const ElementList &list); // those that it encloses
    void workFinalizeGeometry(); // bounding polygon and boundary

    const BuildContext &context;
    ElementList elements; // all that belong to the shape; the outline is made of them
    ElementList finishedOutline; // clockwise, as drawn
    ElementList unfinishedOutline; // as sawn
    ElementList finishedCutouts, unfinishedCutouts;
    ElementList nonOutlineElements; // inside the shape: cutouts, texts, stray lines
    std::vector<ShapeEdge> finishedEdges, unfinishedEdges;
    VertexSet vertices; // where the elements end
    Polygon boundingPolygon; // of the finished outline
    Rect boundary;
    QString splitSeamedShapeUuid; // shared by the pieces of a seamed shape
    bool isDeleted = false;
    bool isAValidTwoElementShape = false;
};

// By object, for lists of elements and of shapes alike.
template <class List, class T> bool contains(const List &list, const T &item)
{
    return std::find(list.begin(), list.end(), item) != list.end();
}

// Takes all members of the other list out of this one.
template <class T> void removeAll(std::vector<T> &list, const std::vector<T> &others)
{
    const QSet<const void *> gone = [&] {
        QSet<const void *> set;
        for (const T &item : others)
            set.insert(item.get());
        return set;
    }();
    std::erase_if(list, [&](const T &item) { return gone.contains(item.get()); });
}

template <class T> void removeFirst(std::vector<T> &list, const T &item)
{
    if (const auto it = std::find(list.begin(), list.end(), item); it != list.end())
        list.erase(it);
}

template <class T> void append(std::vector<T> &list, const std::vector<T> &others)
{
    list.insert(list.end(), others.begin(), others.end());
}

} // namespace vardel
