#pragma once

#include <QString>
#include <vector>

namespace vardel {

class EdgeStyleSetEntity;

// An edge style of some pages and the one that takes its place.
struct MappedStyle {
    int id = 0;
    QString name, color;
    int styleId = 0; // in its place
    bool isIncluded = true;
};

MappedStyle unmappedStyle(const EdgeStyleSetEntity *styles, int id); // keeps its place; the set may lack it

// Whether the id of a style of other pages stands for the same style in this set. Without the set that they
// are from, ids count.
bool isKnownStyle(const EdgeStyleSetEntity *from, const EdgeStyleSetEntity &to, int id);

// Styles of other pages in the order given, each with the one of this set that comes nearest: by name, by the
// layers of drawings that it stands for, or by its kind. Without the set that they are from, their ids count.
std::vector<MappedStyle> proposeStyles(
    const EdgeStyleSetEntity *from, const EdgeStyleSetEntity &to, const std::vector<int> &ids);

} // namespace vardel
