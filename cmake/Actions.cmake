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

namespace vardel {

@actionDeclarations@
std::span<const ActionCode> actionCodes()
{
    static const std::vector<ActionCode> all = [] {
        std::vector<ActionCode> codes;
        for (auto &slice : {@actionCalls@})
            codes.insert(codes.end(), slice.begin(), slice.end());
        return codes;
    }();
    return all;
}

} // namespace vardel
]] @ONLY)
target_sources(vardel_ui PRIVATE ${CMAKE_BINARY_DIR}/ActionCodes.cpp)
