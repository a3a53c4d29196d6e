#pragma once

#include "render/DisplayList.h"
#include "session/DesignCommand.h"

#include <memory>

namespace vardel {

class Element;
class Units;

// For DesignCommand::preview(). What is about to be looks like what was just made: bold, with its length
// beside it.
void addPreview(DisplayList &list, const std::vector<std::shared_ptr<Element>> &elements, const Units &units);

// The lengths of what a command highlights, since it is about to be made.
void addLengths(DisplayList &list, const DesignElementList &highlighted, const Units &units);

// A dashed line that only helps, such as the way to a new point, with its length.
void addGuide(DisplayList &list, Point start, Point end, const Units &units);

} // namespace vardel
