# The table of commands is made from their files: src/commands/GROUP/NameCommand.h holds the class NameCommand with
# its row. Bases that are no commands themselves lie in src/commands/base/.
file(GLOB commandHeaders RELATIVE ${CMAKE_SOURCE_DIR}/src CONFIGURE_DEPENDS src/commands/*/*Command.h)
list(FILTER commandHeaders EXCLUDE REGEX "^commands/base/")
foreach(header ${commandHeaders})
  cmake_path(GET header STEM class)
  string(APPEND commandIncludes "#include \"${header}\"\n")
  string(APPEND commandRows "        ${class}::kRow,\n")
endforeach()
file(CONFIGURE OUTPUT CommandRows.cpp CONTENT [[
#include "commands/CommandTable.h"
@commandIncludes@
namespace vardel {

std::vector<CommandRow> builtCommands()
{
    return {
@commandRows@    };
}

} // namespace vardel
]] @ONLY)
target_sources(vardel_commands PRIVATE ${CMAKE_BINARY_DIR}/CommandRows.cpp)
