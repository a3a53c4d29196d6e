# The QML module Vardel.Ui: every QML file and every C++ QML type below src/ui/, in one flat folder.
file(GLOB_RECURSE qml RELATIVE ${CMAKE_SOURCE_DIR} CONFIGURE_DEPENDS src/ui/*.qml)
foreach(file ${qml})
  cmake_path(GET file FILENAME alias)
  set_source_files_properties(${file} PROPERTIES QT_RESOURCE_ALIAS ${alias})
endforeach()
set_source_files_properties(src/ui/kit/Theme.qml PROPERTIES QT_QML_SINGLETON_TYPE TRUE)
set(QT_QML_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/qml)
qt_add_qml_module(vardel_ui URI Vardel.Ui VERSION 1.0 NO_PLUGIN RESOURCE_PREFIX /qml NO_CACHEGEN QML_FILES ${qml})

# The generated registration includes headers by bare name.
file(GLOB_RECURSE uiHeaders CONFIGURE_DEPENDS src/ui/*.h)
foreach(file ${uiHeaders})
  cmake_path(GET file PARENT_PATH folder)
  target_include_directories(vardel_ui PRIVATE ${folder})
endforeach()

set(openSans /usr/share/fonts/truetype/open-sans)
embed(vardel_ui fonts /fonts ${openSans}/OpenSans-Regular.ttf ${openSans}/OpenSans-Bold.ttf
  /usr/share/fonts/truetype/material-design-icons-iconfont/MaterialIcons-Regular.ttf)
file(GLOB semibold ${openSans}/OpenSans-Semi[Bb]old.ttf) # Debian 14 writes it with a capital B
set_source_files_properties(${semibold} PROPERTIES QT_RESOURCE_ALIAS OpenSans-Semibold.ttf)
qt_add_resources(vardel_ui semibold PREFIX /fonts FILES ${semibold})
file(GLOB icons CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/icons/*.svg)
embed(vardel_ui icons /icons ${icons})
file(GLOB stencils CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/stencils/*.svg)
embed(vardel_ui stencils /stencils ${stencils})
file(GLOB help CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/help/en/*)
embed(vardel_ui help /help/en ${help})
file(GLOB sounds CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/sounds/*.wav)
embed(vardel_ui sounds /sounds ${sounds})
embed(vardel_ui desktop /desktop ${CMAKE_SOURCE_DIR}/assets/desktop/vardel.svg)
