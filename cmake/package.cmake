# What a player installs: the program beside all that it reads, as in a build, and an entry in the menu.
set(INSTALLED lib/games/bramblewick)
install(TARGETS play recognizer films DESTINATION ${INSTALLED})
install(DIRECTORY ${GENERATED} DESTINATION ${INSTALLED})
# The bundles have the rest.
install(DIRECTORY assets DESTINATION ${INSTALLED}
    REGEX "/(course|make|scripts|sound/phonemes|sound/voices|.*\\.(md|py))$" EXCLUDE)
file(CREATE_LINK ../${INSTALLED}/play ${CMAKE_BINARY_DIR}/bramblewick SYMBOLIC)
install(FILES ${CMAKE_BINARY_DIR}/bramblewick DESTINATION bin)
install(FILES assets/loader/icon.png DESTINATION share/pixmaps RENAME bramblewick.png)
install(FILES cmake/bramblewick.desktop DESTINATION share/applications)

# For `tools/package`.
set(CMAKE_SKIP_INSTALL_ALL_DEPENDENCY ON)
file(STRINGS VERSION CPACK_PACKAGE_VERSION)
set(CPACK_PACKAGE_NAME bramblewick)
set(CPACK_PACKAGE_CONTACT Bramblewick)
set(CPACK_PACKAGE_DESCRIPTION_SUMMARY "3D adventure game for learning English")
set(CPACK_GENERATOR DEB)
set(CPACK_STRIP_FILES ON)
set(CPACK_DEBIAN_FILE_NAME DEB-DEFAULT)
set(CPACK_DEBIAN_PACKAGE_SECTION games)
set(CPACK_DEBIAN_PACKAGE_SHLIBDEPS ON)
# What is only opened while it runs.
set(CPACK_DEBIAN_PACKAGE_DEPENDS "libegl1, libgl1, libgles2, libgl1-mesa-dri, pocketsphinx-en-us")
# Opens web pages. A desktop has it.
set(CPACK_DEBIAN_PACKAGE_RECOMMENDS "xdg-utils")
include(CPack)
