# The words in which desktops hand over what their on-screen keyboards type.
enable_language(C)
pkg_check_modules(WAYLAND REQUIRED IMPORTED_TARGET wayland-client)
pkg_get_variable(scanner wayland-scanner wayland_scanner)
pkg_get_variable(protocols wayland-protocols pkgdatadir)
set(protocol ${protocols}/unstable/text-input/text-input-unstable-v3.xml)
set(words ${CMAKE_BINARY_DIR}/text-input-v3.h ${CMAKE_BINARY_DIR}/text-input-v3.c)
add_custom_command(OUTPUT ${words} DEPENDS ${protocol} VERBATIM
  COMMAND ${scanner} client-header ${protocol} text-input-v3.h
  COMMAND ${scanner} private-code ${protocol} text-input-v3.c)
set_source_files_properties(${words} PROPERTIES SKIP_AUTOGEN ON SKIP_PRECOMPILE_HEADERS ON)
target_sources(vardel_app PRIVATE ${words})
target_include_directories(vardel_app PRIVATE ${CMAKE_BINARY_DIR})
target_link_libraries(vardel_app PRIVATE PkgConfig::WAYLAND Qt6::GuiPrivate)
