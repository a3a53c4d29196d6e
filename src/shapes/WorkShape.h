#pragma once

#include "core/Polygon.h"
#include "model/elements/Element.h"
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
    void removeElement(const Element &element);
    bool hasElement(const Element &element) const;
    void mergeShape(const WorkShape &other);

    Rect boundary() const; // as drawn
    Rect unfinishedBoundary() const; // as sawn
    void rotate(Point center, double radians);
    void rotate(double radians) { rotate(boundary().center(), radians); }
    void layoutRotate(double radians); // its outlines and what lies between them, but not its cutouts
    void setAllEdgeStyle(int edgeStyle);
    bool isVertexValid() const { return vertices.size() > 1; }

    const BuildContext &context;
    ElementList elements; // all that belong to the shape; the outline is made of them
    ElementList finishedOutline; // clockwise, as drawn
    ElementList unfinishedOutline; // as sawn
    ElementList finishedCutouts, unfinishedCutouts;
    ElementList nonOutlineElements; // inside the shape: cutouts, texts, stray lines
    VertexSet vertices; // where the elements end
    Polygon boundingPolygon; // of the finished outline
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
    QSet<const void *> gone;
    for (const T &item : others)
        gone.insert(item.get());
    std::erase_if(list, [&](const T &item) { return gone.contains(item.get()); });
}

template <class T> void append(std::vector<T> &list, const std::vector<T> &others)
{
    list.insert(list.end(), others.begin(), others.end());
}

} // namespace vardel
