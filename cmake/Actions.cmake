# What the pages can do is collected from the files src/ui/.../NameActions.cpp, each with a function nameActions().
file(GLOB_RECURSE actionFiles CONFIGURE_DEPENDS src/ui/*Actions.cpp)
foreach(file ${actionFiles})
  cmake_path(GET file STEM name)
  string(SUBSTRING ${name} 0 1 initial)
  string(SUBSTRING ${name} 1 -1 rest)
  string(TOLOWER ${initial} initial)
  string(APPEND actionDeclarations "std::vector<ActionCode> ${initial}${rest}();\n")
  string(APPEND actionCalls "${initial}${rest}(), ")
endforeach()
file(CONFIGURE OUTPUT ActionCodes.cpp CONTENT [[
#include "ui/designer/ActionTable.h"

#include <cstring>

namespace vardel {

@actionDeclarations@
const ActionCode *findActionCode(const char *name)
{
    static const std::vector<ActionCode> slices[] = {@actionCalls@};
    for (const auto &slice : slices)
        for (const ActionCode &code : slice)
            if (!std::strcmp(code.name, name))
                return &code;
    return nullptr;
}

} // namespace vardel
]] @ONLY)
target_sources(vardel_ui PRIVATE ${CMAKE_BINARY_DIR}/ActionCodes.cpp)
