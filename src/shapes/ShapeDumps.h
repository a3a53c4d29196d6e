#pragma once

#include "shapes/WorkShape.h"

namespace vardel {

// Writes elements to the log while a developer looks into a build.

enum ShapeBuilderLog { // all kinds but lines and arcs are always written
    kLogLines = 1,
    kLogArcs = 2,
    kLogEllipses = 4,
    kLogDropIns = 8,
    kLogTexts = 16,
    kLogSeamLines = 32,
    kLogBaseElements = 3,
    kLogAll = 63
};

void dumpElement(const Element &element, int kinds = kLogAll);
void dumpElements(const QString &title, const ElementList &elements, int kinds = kLogAll);
void dumpShape(const QString &title, const WorkShape &shape, int kinds = kLogAll);
void dumpShapes(const QString &title, const WorkShapes &shapes, int kinds = kLogAll);

// The same as equations, to be pasted into a program that draws them.
void dumpDesmosElement(const Element &element, int kinds = kLogAll);
void dumpDesmosElements(const QString &title, const ElementList &elements, int kinds = kLogAll);
void dumpDesmosShape(const QString &title, const WorkShape &shape, int kinds = kLogAll);
void dumpDesmosShapes(const QString &title, const WorkShapes &shapes, int kinds = kLogAll);

} // namespace vardel
