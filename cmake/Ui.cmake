# The QML module Vardel.Ui: every QML file and every C++ QML type below src/ui/, in one flat folder.
file(GLOB_RECURSE qml RELATIVE ${CMAKE_SOURCE_DIR} CONFIGURE_DEPENDS src/ui/*.qml)
foreach(file ${qml})
  cmake_path(GET file FILENAME alias)
  set_source_files_properties(${file} PROPERTIES QT_RESOURCE_ALIAS ${alias})
endforeach()
set_source_files_properties(src/ui/kit/Theme.qml PROPERTIES QT_QML_SINGLETON_TYPE TRUE)
set(QT_QML_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/qml)
option(VARDEL_COMPILE_QML "Compile QML ahead of time: for releases: a faster start, a slower build" OFF)
if(NOT VARDEL_COMPILE_QML)
  set(cachegen NO_CACHEGEN)
endif()
qt_add_qml_module(vardel_ui URI Vardel.Ui VERSION 1.0 NO_PLUGIN ${cachegen} RESOURCE_PREFIX /qml QML_FILES ${qml})

# The generated registration includes headers by bare name.
file(GLOB_RECURSE uiHeaders CONFIGURE_DEPENDS src/ui/*.h)
foreach(file ${uiHeaders})
  cmake_path(GET file PARENT_PATH folder)
  target_include_directories(vardel_ui PRIVATE ${folder})
endforeach()

set(openSans /usr/share/fonts/truetype/open-sans)
embed(vardel_ui fonts /fonts ${openSans}/OpenSans-Regular.ttf ${openSans}/OpenSans-Semibold.ttf ${openSans}/OpenSans-Bold.ttf
  /usr/share/fonts/truetype/material-design-icons-iconfont/MaterialIcons-Regular.ttf)
file(GLOB icons CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/icons/*.svg)
embed(vardel_ui icons /icons ${icons})
embed(vardel_ui desktop /desktop ${CMAKE_SOURCE_DIR}/assets/desktop/vardel.svg)
