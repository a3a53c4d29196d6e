/*
 * Fills a display list with what a running command would make: the elements themselves, their
 * lengths, and dashed help lines. The labels carry the tag RunningLength, and the caller's Units
 * decide how they read.
 */
#include "commands/base/Preview.h"

#include "core/Units.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/LineElement.h"
#include "render/DrawingDisplay.h"

namespace vardel {

void addPreview(DisplayList &list, const ElementList &elements, const Units &units)
{
    for (const ElementPtr &element : elements) {
        // Drawing and measuring read the geometry, so it has to be brought up to date first.
        if (element->isDirtyGeometry())
            element->finalizeGeometry();
        addElement(list, *element, DrawingStyle::Running, &units);
        if (const auto *ellipse = as<EllipseElement>(element)) {
            // The texts are compared, not the numbers: sizes that read the same are shown once, as
            // for a circle.
            const QString width = units.formatWithUnit(ellipse->width());
            const QString height = units.formatWithUnit(ellipse->height());
            list.labels.push_back(
                {ellipse->origin(), width == height ? width : width + " × " + height, 0,
                 DisplayList::Tag::RunningLength});
        } else {
            addLength(list, *element, units, DisplayList::Tag::RunningLength);
        }
    }
}

void addLengths(DisplayList &list, const DesignElementList &highlighted, const Units &units)
{
    for (const DesignElementWrapper &shown : highlighted) {
        const ElementList *parts = shown.element->elements();
        // An element without parts stands for itself.
        for (const ElementPtr &part : parts ? *parts : ElementList{shown.element})
            addLength(list, *part, units, DisplayList::Tag::RunningLength);
    }
}

void addGuide(DisplayList &list, Point start, Point end, const Units &units)
{
    constexpr int kNoEdgeStyle = -1; // drawn thin and dashed
    // Without two distinct points there is neither a line nor a length.
    if (!allValid(start, end) || start.equals(end))
        return;
    LineElement line(start, end);
    line.finalizeGeometry();
    list.lines.push_back({start, end, kNoEdgeStyle});
    addLength(list, line, units, DisplayList::Tag::RunningLength);
}

} // namespace vardel
