#pragma once

namespace vardel {

class DesignCommand;
struct DesignCommandVisualAidInfo;
struct DisplayList;

// What the running command has chosen, what lies under the pointer and what it shows itself.
void addCommand(DisplayList &list, const DesignCommand &command);

// Marks for the directions to choose from. pixel: its size in page centimetres, so that the marks are equally
// large at every zoom. False: there is nothing to choose.
bool addDirections(DisplayList &list, const DesignCommandVisualAidInfo &aid, float pixel);

} // namespace vardel
