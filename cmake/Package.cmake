# cpack --config build/CPackConfig.cmake -B build: a package for computers with the same Debian
foreach(part fonts-open-sans fonts-material-design-icons-iconfont libsqlitecpp-dev nlohmann-json3-dev) # compiled in
  install(FILES /usr/share/doc/${part}/copyright DESTINATION ${CMAKE_INSTALL_DATADIR}/doc/vardel RENAME copyright-${part})
endforeach()
list(TRANSFORM clouds REPLACE ".*/(.*)" "/usr/share/vardel/\\1\n" OUTPUT_VARIABLE conffiles) # updates keep what was filled in
file(WRITE ${CMAKE_BINARY_DIR}/conffiles ${conffiles})
# Else a head that is plugged in already could be used only once its cable was pulled.
file(WRITE ${CMAKE_BINARY_DIR}/postinst "#!/bin/sh\nudevadm control --reload && udevadm trigger --subsystem-match=tty || true\n")
# What is loaded only when it is needed is not found among the libraries.
file(STRINGS packages.txt loaded REGEX "^(qml6-|qt6-wayland|gstreamer|bluez|libsecret)")
list(TRANSFORM loaded REPLACE " *#.*" "")
list(JOIN loaded ", " loaded)
set(CPACK_DEBIAN_PACKAGE_DEPENDS "${loaded}, qt6-svg-plugins | libqt6svg6 (<< 6.5), desktop-file-utils")
set(CPACK_DEBIAN_PACKAGE_SHLIBDEPS ON)
set(CPACK_DEBIAN_PACKAGE_CONTROL_EXTRA ${CMAKE_BINARY_DIR}/conffiles ${CMAKE_BINARY_DIR}/postinst)
set(CPACK_DEBIAN_PACKAGE_CONTROL_STRICT_PERMISSION ON)
set(CPACK_PRE_BUILD_SCRIPTS ${CMAKE_SOURCE_DIR}/cmake/PackageFolders.cmake)
set(CPACK_DEBIAN_PACKAGE_MAINTAINER "Vardel <support@vardel.example>")
set(CPACK_DEBIAN_FILE_NAME DEB-DEFAULT)
set(CPACK_GENERATOR DEB)
set(CPACK_SET_DESTDIR ON)
set(CPACK_INSTALL_PREFIX /usr)
include(CPack)
