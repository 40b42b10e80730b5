# The few kinds of target this project has. Every folder below src/ is one of them.

add_library(palvora_options INTERFACE)
target_compile_options(palvora_options INTERFACE -Wall -Wextra -Wpedantic -Wno-missing-field-initializers)
# Newer versions of Qt warn of what the oldest one has no other way for.
target_compile_definitions(palvora_options INTERFACE QT_NO_KEYWORDS QT_NO_CAST_TO_ASCII QT_NO_FOREACH
  QT_WARN_DEPRECATED_UP_TO=0x060400)
# What is compiled in one folder serves others through the compiler cache, so nothing in it and in
# its options may name the folder or the time. Precompiled headers must: see precompile.sh.
add_compile_options(-ffile-prefix-map=${PROJECT_SOURCE_DIR}/=
  "SHELL:$<$<COMPILE_LANG_AND_ID:CXX,Clang>:-Xclang -fno-pch-timestamp>")
if(CMAKE_CXX_COMPILER_ID STREQUAL Clang)
  set(CMAKE_CXX_COMPILE_OPTIONS_USE_PCH -include-pch <PCH_FILE>)
  # Precompiled headers serve libraries and programs alike.
  set(CMAKE_CXX_COMPILE_OPTIONS_PIE ${CMAKE_CXX_COMPILE_OPTIONS_PIC})
endif()
if(PALVORA_SANITIZE)
  # The checks left out double the time of a build and find what the address sanitizer finds too.
  add_compile_options(-fsanitize=address,undefined -fno-sanitize=vptr,null,alignment,object-size
    -fno-omit-frame-pointer)
  add_link_options(-fsanitize=address,undefined)
endif()

find_program(FAST_LINKER ld.lld-19)
if(FAST_LINKER)
  # Every test program holds much of the system: packed, what debuggers read takes a third less room.
  add_link_options(-fuse-ld=lld -Wl,--compress-debug-sections=zlib)
endif()

# What nearly every file includes, parsed once for all. A header that is edited often has no place
# here, as everything is built again with it; neither has a provider, as every file would make it.
# One set for plain rooms, one for screens, one for tests; each holds the ones before it.
set(palvora_headers_room
  "\"../cmake/algorithm.h\""
  <array> <atomic> <chrono> <cmath> <coroutine> <cstdint> <cstring> <deque> <exception>
  <functional> <map> <memory> <mutex> <optional> <set> <span> <stdexcept> <string> <string_view>
  <thread> <tuple> <type_traits> <unordered_map> <utility> <variant> <vector>
  <QByteArray> <QCoreApplication> <QDateTime> <QDir> <QFile> <QFileInfo> <QHash> <QList> <QMap>
  <QMetaEnum> <QObject> <QPointer> <QRegularExpression> <QSet> <QStandardPaths> <QString>
  <QStringList> <QTimer> <QUrl> <QVariant>
  "\"kit/json.h\""
  "\"kit/state/async_provider.h\""
  "\"kit/state/basics.h\""
  "\"kit/state/notifier.h\""
  "\"kit/tasks.h\""
  "\"kit/uri.h\"")
set(palvora_headers_screen ${palvora_headers_room}
  <QAbstractListModel> <QGuiApplication> <QQmlEngine> <QQuickItem> <QQuickWindow>
  <QtQml/qqmlprivate.h> <QtQml/qqmlregistration.h>)
set(palvora_headers_test ${palvora_headers_room}
  <QGuiApplication> <QProcess> <QTemporaryDir> <gmock/gmock.h> <gtest/gtest.h>)

find_package(GTest REQUIRED)
foreach(kind room screen test)
  set(holder precompiled_${kind})
  file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/${holder}.cpp CONTENT "")
  add_library(${holder} OBJECT EXCLUDE_FROM_ALL ${PROJECT_BINARY_DIR}/${holder}.cpp)
  target_include_directories(${holder} PRIVATE ${PROJECT_SOURCE_DIR}/src)
  target_precompile_headers(${holder} PRIVATE ${palvora_headers_${kind}})
  target_link_libraries(${holder} PRIVATE palvora_options Qt6::Core nlohmann_json::nlohmann_json)
  set_target_properties(${holder} PROPERTIES
    CXX_COMPILER_LAUNCHER "${PROJECT_SOURCE_DIR}/cmake/precompile.sh;${CMAKE_CXX_COMPILER_LAUNCHER}")
endforeach()
target_link_libraries(precompiled_screen PRIVATE Qt6::Quick)
target_link_libraries(precompiled_test PRIVATE Qt6::Gui GTest::gmock)

# Gives the variable the files of this folder that fit, unless it names some already.
macro(palvora_default_files variable)
  if(NOT ${variable})
    file(GLOB ${variable} RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} CONFIGURE_DEPENDS ${ARGN})
  endif()
endmacro()

# Takes in every folder below this one that has a CMakeLists.txt.
macro(palvora_add_folders)
  file(GLOB folders RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} CONFIGURE_DEPENDS */CMakeLists.txt)
  foreach(folder ${folders})
    get_filename_component(folder ${folder} DIRECTORY)
    add_subdirectory(${folder})
  endforeach()
endmacro()
# Qt's generator does not notice by itself that a header has come: it is made to run again.
function(palvora_generate_always name)
  set_target_properties(${name} PROPERTIES AUTOMOC ON)
  set(list ${CMAKE_CURRENT_BINARY_DIR}/${name}_files.txt)
  set(before "")
  if(EXISTS ${list})
    file(READ ${list} before)
  endif()
  if(NOT before STREQUAL "${ARGN}")
    file(REMOVE ${CMAKE_CURRENT_BINARY_DIR}/${name}_autogen/timestamp)
    file(WRITE ${list} "${ARGN}")
  endif()
endfunction()

# Qt's generator looks at every file and adds one more to compile: only for targets whose files ask
# for it. packaging/build.sh configures each time, so a file that starts to ask is noticed.
function(palvora_generate_meta_objects name)
  foreach(source ${ARGN})
    get_filename_component(file ${source} ABSOLUTE)
    if(EXISTS ${file})
      file(STRINGS ${file} asks REGEX "Q_(OBJECT|GADGET|NAMESPACE)" LIMIT_COUNT 1)
      if(asks)
        palvora_generate_always(${name} ${ARGN})
        return()
      endif()
    endif()
  endforeach()
endfunction()

# palvora_library(<name> [SOURCES <files>] [LINKS <targets>])
# A room of the house: a static library whose headers are included as "<folder>/<file>.h". Without
# SOURCES it has all the C++ files of its folder.
function(palvora_library name)
  cmake_parse_arguments(ARG "" "" "SOURCES;LINKS" ${ARGN})
  palvora_default_files(ARG_SOURCES *.cpp *.h)
  add_library(${name} STATIC ${ARG_SOURCES})
  target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR}/src ${PROJECT_BINARY_DIR}/src)
  target_link_libraries(${name} PUBLIC ${ARG_LINKS} PRIVATE palvora_options)
  palvora_generate_meta_objects(${name} ${ARG_SOURCES})
  target_precompile_headers(${name} REUSE_FROM precompiled_room)
endfunction()

# palvora_qml_module(<name> URI <uri> [QML <files>] [SINGLETONS <files>] [SOURCES <files>]
#                    [RESOURCES <files>] [LINKS <targets>])
# A screen area: its QML files and the C++ models beside them, compiled into one static library.
# Without QML and SOURCES it has all such files of its folder.
# Linking the target is all that a program or another module has to do: "import <uri>" works.
function(palvora_qml_module name)
  cmake_parse_arguments(ARG "" "URI" "QML;SINGLETONS;SOURCES;RESOURCES;LINKS" ${ARGN})
  if(NOT ARG_QML AND NOT ARG_SOURCES)
    palvora_default_files(ARG_QML *.qml)
    palvora_default_files(ARG_SOURCES *.cpp *.h)
    list(REMOVE_ITEM ARG_QML "" ${ARG_SINGLETONS})
  endif()
  if(ARG_SINGLETONS)
    set_source_files_properties(${ARG_SINGLETONS} PROPERTIES QT_QML_SINGLETON_TYPE TRUE)
  endif()
  string(REPLACE "." "/" path ${ARG_URI})
  string(REPLACE "." "_" identifier ${ARG_URI})
  qt_add_library(${name} STATIC)
  palvora_generate_always(${name} ${ARG_SOURCES})
  qt_add_qml_module(${name} URI ${ARG_URI} VERSION 1.0 NO_PLUGIN
    RESOURCE_PREFIX /qt-project.org/imports
    OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/qml/${path}
    QML_FILES ${ARG_SINGLETONS} ${ARG_QML}
    SOURCES ${ARG_SOURCES}
    RESOURCES ${ARG_RESOURCES})
  # Byte code in every build. Compiled to C++, QML is hardly faster, and Qt 6.4 gets some of it wrong.
  set_target_properties(${name} PROPERTIES QT_QMLCACHEGEN_ARGUMENTS --only-bytecode)
  target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR}/src ${PROJECT_BINARY_DIR}/src
    PRIVATE ${CMAKE_CURRENT_SOURCE_DIR})
  target_link_libraries(${name} PUBLIC Qt6::Quick ${ARG_LINKS} PRIVATE palvora_options)
  target_precompile_headers(${name} REUSE_FROM precompiled_screen)
  # Nothing calls a module's registration by name, so the linker is told to keep it.
  set(function qml_register_types_${identifier})
  string(LENGTH ${function} length)
  target_link_options(${name} INTERFACE LINKER:--undefined=_Z${length}${function}v)
endfunction()

# What ./test uses of the release build: the tests with this label.
add_custom_target(release_tests)

# palvora_test(<name> [SOURCES <files>] [LINKS <targets>])
# One test program a room, run off-screen and in English. Without SOURCES it has all the C++ files
# of its folder.
function(palvora_test name)
  cmake_parse_arguments(ARG "" "" "SOURCES;LINKS" ${ARGN})
  palvora_default_files(ARG_SOURCES *.cpp *.h)
  add_executable(${name} ${ARG_SOURCES})
  palvora_generate_meta_objects(${name} ${ARG_SOURCES})
  target_include_directories(${name} PRIVATE ${PROJECT_SOURCE_DIR}/tests)
  target_link_libraries(${name} PRIVATE ${ARG_LINKS} testing palvora_options)
  target_precompile_headers(${name} REUSE_FROM precompiled_test)
  add_test(NAME ${name} COMMAND ${name})
  set_tests_properties(${name} PROPERTIES
    ENVIRONMENT "QT_QPA_PLATFORM=offscreen;LANG=C.UTF-8;LANGUAGE=en;ASAN_OPTIONS=detect_leaks=0")
  # Optimised, screens are laid out at other moments: what runs in both builds depends on none.
  if(name MATCHES "^ui_")
    add_dependencies(release_tests ${name})
    set_tests_properties(${name} PROPERTIES LABELS release)
  endif()
endfunction()

# palvora_test_with_screen_reader(<name> <filter>)
# Runs some tests of a program once more, on a desktop where somebody uses a screen reader.
function(palvora_test_with_screen_reader name filter)
  add_test(NAME ${name}_with_screen_reader
    COMMAND ${PROJECT_SOURCE_DIR}/tests/testing/desktop.sh $<TARGET_FILE:${name}> --gtest_filter=${filter})
  set_tests_properties(${name}_with_screen_reader PROPERTIES ENVIRONMENT
    "SCREEN_READER=1;QT_QPA_PLATFORM=xcb;LANG=C.UTF-8;LANGUAGE=en;ASAN_OPTIONS=detect_leaks=0")
endfunction()
