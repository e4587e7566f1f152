# A room is a folder of the house and becomes one library: every .cpp below it, found by itself.
# Calls go down only: a room links just the rooms beneath it, and what calls up doesn't link. The libraries are
# shared ones, so that a change in one room links quickly and components that only templates name are there too.

find_package(PkgConfig REQUIRED)
find_package(CURL REQUIRED)
find_package(OpenSSL REQUIRED)
find_package(fmt REQUIRED)
find_package(Boost 1.74 CONFIG REQUIRED)
find_package(Threads REQUIRED)
pkg_check_modules(SDL REQUIRED IMPORTED_TARGET sdl2 SDL2_image SDL2_ttf)
pkg_check_modules(SQLITE REQUIRED IMPORTED_TARGET sqlite3)
pkg_check_modules(FRIBIDI REQUIRED IMPORTED_TARGET fribidi)
find_package(ZLIB REQUIRED)
pkg_check_modules(PUGIXML REQUIRED IMPORTED_TARGET pugixml)
pkg_check_modules(ICU REQUIRED IMPORTED_TARGET icu-i18n icu-uc)

# room(NAME FOLDERS ... USES ...): nothing happens while a room has no code yet. HEADERS_OF names a room whose
# precompiled headers serve this one too.
function(room name)
  cmake_parse_arguments(R "" "HEADERS_OF" "FOLDERS;USES" ${ARGN})
  set(sources)
  foreach(folder ${R_FOLDERS})
    file(GLOB_RECURSE found CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.cpp)
    list(APPEND sources ${found})
  endforeach()
  list(FILTER sources EXCLUDE REGEX "/main\\.cpp$")
  if(NOT name STREQUAL varnel_rules)
    list(FILTER sources EXCLUDE REGEX "/match/rules/")
  endif()
  if(NOT sources)
    add_library(${name} INTERFACE)
    target_link_libraries(${name} INTERFACE ${R_USES})
    return()
  endif()
  add_library(${name} SHARED ${sources})
  target_compile_options(${name} PRIVATE -fno-semantic-interposition)
  target_link_libraries(${name} PUBLIC ${R_USES})
  target_link_options(${name} PRIVATE -Wl,-z,defs)
  set_target_properties(${name} PROPERTIES DEFINE_SYMBOL "")  # with it none could use the headers of another
  if(R_HEADERS_OF)
    target_precompile_headers(${name} REUSE_FROM ${R_HEADERS_OF})
  else()
    target_precompile_headers(${name} PRIVATE <algorithm> <functional> <map> <memory> <optional> <string>
                              <string_view> <unordered_map> <vector>)
  endif()
endfunction()

# program(NAME FOLDER USES ...): FOLDER/main.cpp as a program in the build folder.
function(program name folder)
  if(EXISTS ${CMAKE_SOURCE_DIR}/${folder}/main.cpp)
    add_executable(${name} ${CMAKE_SOURCE_DIR}/${folder}/main.cpp)
    target_link_libraries(${name} PRIVATE ${ARGN})
    set_target_properties(${name} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR})
  endif()
endfunction()

room(varnel_base FOLDERS base
     USES CURL::libcurl OpenSSL::SSL OpenSSL::Crypto PkgConfig::SQLITE fmt::fmt Boost::headers Threads::Threads)
room(varnel_rules FOLDERS match/rules USES varnel_base)
room(varnel_server FOLDERS server USES varnel_rules varnel_base)
room(varnel_engine FOLDERS engine USES varnel_base PkgConfig::SDL PkgConfig::FRIBIDI PkgConfig::PUGIXML ZLIB::ZLIB)
room(varnel_phone FOLDERS phone USES varnel_engine)
room(varnel_net FOLDERS net USES varnel_phone)

program(varnel-server server varnel_server)
room(varnel_raster FOLDERS tools/raster USES varnel_base)
program(varnel-bake tools/bake varnel_engine varnel_raster)
file(GLOB_RECURSE DRAWINGS CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/art/*.svg)
add_custom_command(OUTPUT ${CMAKE_BINARY_DIR}/art/index.txt
                   COMMAND varnel-bake ${CMAKE_SOURCE_DIR}/assets/art ${CMAKE_BINARY_DIR}/art
                   DEPENDS varnel-bake ${DRAWINGS} COMMENT "Drawing the art" VERBATIM)
add_custom_target(art ALL DEPENDS ${CMAKE_BINARY_DIR}/art/index.txt)
file(CREATE_LINK ${CMAKE_SOURCE_DIR}/assets ${CMAKE_BINARY_DIR}/assets SYMBOLIC)

# The text table of each language, from the tables of the rooms in which all languages stand side by side.
program(varnel-texts tools/texts varnel_base)
file(GLOB TEXTS CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/texts/*.txt)
add_custom_command(OUTPUT ${CMAKE_BINARY_DIR}/texts/LocalizationData_EN.json
                   COMMAND varnel-texts ${CMAKE_SOURCE_DIR}/assets/texts ${CMAKE_BINARY_DIR}/texts
                   DEPENDS varnel-texts ${TEXTS} COMMENT "Sorting the texts by language" VERBATIM)
add_custom_target(texts ALL DEPENDS ${CMAKE_BINARY_DIR}/texts/LocalizationData_EN.json)

# Each score is played by itself, so that a change in one leaves the others alone.
room(varnel_synth FOLDERS tools/synth USES fmt::fmt)
program(varnel-synth tools/synth varnel_synth)
file(GLOB SCORES CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/sounds/*.txt)
set(PLAYED)
foreach(score ${SCORES})
  get_filename_component(name ${score} NAME_WE)
  set(played ${CMAKE_BINARY_DIR}/sounds/${name}.played)
  add_custom_command(OUTPUT ${played}
                     COMMAND varnel-synth ${score} ${CMAKE_BINARY_DIR}/sounds
                     COMMAND ${CMAKE_COMMAND} -E touch ${played}
                     DEPENDS varnel-synth ${score} COMMENT "Playing ${name}" VERBATIM)
  list(APPEND PLAYED ${played})
endforeach()
add_custom_target(sounds ALL DEPENDS ${PLAYED})

# The world is drawn from short texts into the asset store, each job a share of the pictures.
room(varnel_world FOLDERS tools/world USES varnel_raster varnel_base)
program(varnel-world tools/world varnel_world)
file(GLOB_RECURSE WORLD_TEXTS CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/world/*)
set(WORLD_SHARES 24)
set(WORLD_DRAWN)
foreach(share RANGE 1 ${WORLD_SHARES})
  set(drawn ${CMAKE_BINARY_DIR}/world/${share}.drawn)
  add_custom_command(OUTPUT ${drawn}
                     COMMAND varnel-world ${CMAKE_SOURCE_DIR}/assets ${CMAKE_BINARY_DIR}/world
                             ${CMAKE_BINARY_DIR}/store/world ${share} ${WORLD_SHARES}
                     COMMAND ${CMAKE_COMMAND} -E touch ${drawn}
                     DEPENDS varnel-world ${WORLD_TEXTS} ${CMAKE_SOURCE_DIR}/assets/config/citymap.json
                     COMMENT "Drawing the world, ${share} of ${WORLD_SHARES}" VERBATIM)
  list(APPEND WORLD_DRAWN ${drawn})
endforeach()

# What else the store has: drawings that belong to an event, not to the app.
file(GLOB_RECURSE STORED RELATIVE ${CMAKE_SOURCE_DIR}/assets/store CONFIGURE_DEPENDS
     ${CMAKE_SOURCE_DIR}/assets/store/*.svg)
foreach(drawing ${STORED})
  string(REGEX REPLACE "svg$" "png" picture ${CMAKE_BINARY_DIR}/store/${drawing})
  get_filename_component(folder ${picture} DIRECTORY)
  add_custom_command(OUTPUT ${picture}
                     COMMAND ${CMAKE_COMMAND} -E make_directory ${folder}
                     COMMAND rsvg-convert -o ${picture} ${CMAKE_SOURCE_DIR}/assets/store/${drawing}
                     DEPENDS ${CMAKE_SOURCE_DIR}/assets/store/${drawing} COMMENT "Drawing ${drawing}" VERBATIM)
  list(APPEND WORLD_DRAWN ${picture})
endforeach()
add_custom_target(world ALL DEPENDS ${WORLD_DRAWN})

# The game's own rooms, from the ground up: each stands on the one before it.
set(GAME ads menu account settings items chests city store match lobby rewards tutorial match_ui social home start)
room(varnel_app FOLDERS app USES varnel_net varnel_rules)
target_precompile_headers(varnel_app PRIVATE <base/Record.h> <engine/core/Component.h> <engine/core/SceneObject.h>
                          <engine/StoredValue.h> <engine/template/Fields.h> <engine/ui/Button.h> <engine/ui/Image.h>
                          <engine/ui/Text.h> <engine/motion/Tween.h> <engine/core/Singleton.h> <app/EventManager.h>)
set(below varnel_app)
foreach(folder ${GAME})
  room(varnel_${folder} FOLDERS ${folder} USES ${below} HEADERS_OF varnel_app)
  set(below varnel_${folder})
endforeach()
target_link_libraries(varnel_social PRIVATE PkgConfig::ICU)
target_link_libraries(varnel_start PUBLIC varnel_server)

# Two records of one name in different headers would share one table without a word from the linker. This file
# includes all headers with records, so that it is an error.
set(includes)
foreach(folder base engine phone net server app ${GAME})
  file(GLOB_RECURSE headers RELATIVE ${CMAKE_SOURCE_DIR} CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.h)
  foreach(header ${headers})
    file(STRINGS ${CMAKE_SOURCE_DIR}/${header} records REGEX RECORD LIMIT_COUNT 1)
    if(records)
      string(APPEND includes "#include \"${header}\"\n")
    endif()
  endforeach()
endforeach()
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/AllRecords.cpp CONTENT "${includes}")
target_sources(varnel_start PRIVATE ${CMAKE_BINARY_DIR}/AllRecords.cpp)

if(QUICK)
  foreach(folder app ${GAME})
    target_compile_options(varnel_${folder} PRIVATE -O0)
  endforeach()
endif()
program(varnel start varnel_start)
program(varnel-bench bench varnel_start)
add_dependencies(varnel texts)
