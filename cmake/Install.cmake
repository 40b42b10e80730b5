# What `cmake --install` puts where: one folder that holds the whole program and can be moved.
#   bin/palvora                     the program, and below bin/data the models it looks for there
#   lib/palvora                     its libraries
#   share                           desktop entry, icon, licences of what others have made

set(libraries lib/palvora)
install(TARGETS palvora RUNTIME DESTINATION bin)
# Fetched by the build; without a network the program does without them.
install(DIRECTORY ${PROJECT_BINARY_DIR}/lib/palvora/ DESTINATION ${libraries}
  FILES_MATCHING PATTERN media_client.node PATTERN libnapi_names.so)
install(DIRECTORY ${CMAKE_RUNTIME_OUTPUT_DIRECTORY}/data DESTINATION bin)
if(TARGET segmentation_engine)
  install(TARGETS segmentation_engine LIBRARY DESTINATION ${libraries})
  install(IMPORTED_RUNTIME_ARTIFACTS tensorflowlite LIBRARY DESTINATION ${libraries})
endif()

install(FILES packaging/palvora.desktop DESTINATION share/applications)
install(CODE [[
  set(entries "$ENV{DESTDIR}${CMAKE_INSTALL_PREFIX}/share/applications")
  # The desktop may not look for programs there, or not before the next login.
  set(program "${CMAKE_INSTALL_PREFIX}/bin/palvora")
  if(program MATCHES " ")
    set(program "\"${program}\"")
  endif()
  file(READ "${entries}/palvora.desktop" entry)
  string(REPLACE "Exec=palvora " "Exec=${program} " entry "${entry}")
  file(WRITE "${entries}/palvora.desktop" "${entry}")
  # Desktops look up in a list of their own which program opens a meeting's link.
  execute_process(COMMAND update-desktop-database "${entries}"
    ERROR_QUIET RESULT_VARIABLE ignored)
]])
install(FILES assets/brand/logomark.svg DESTINATION share/icons/hicolor/scalable/apps
  RENAME palvora.svg)
install(FILES packaging/segmentation/LICENSE.Apache-2.0 packaging/segmentation/NOTICE
  DESTINATION share/doc/palvora)
install(FILES packaging/icons/LICENSE DESTINATION share/doc/palvora RENAME LICENSE.icons)
