# room(PATH [LIBRARIES …]) makes a library of the folder src/PATH. It may use the rooms made before it and no others:
# its include path leads to those alone. tests/PATH holds its tests and fuzzers.
#
# A room's main.cpp is left out: it's a program of its own, which CMakeLists.txt adds.
#
# A folder inside a room can be a room, too, if it's made first: room(world/rules), then room(world).

set(ROOMS "" CACHE INTERNAL "")
find_package(GTest REQUIRED)
find_package(Threads REQUIRED)

# What nearly every file includes is read once.
add_library(common OBJECT ${CMAKE_SOURCE_DIR}/cmake/common.cpp)
target_compile_options(common PRIVATE "SHELL:-Xclang -fno-pch-timestamp")
target_precompile_headers(common PRIVATE
  <algorithm> <array> <cmath> <coroutine> <cstdint> <functional> <map> <memory> <optional> <ranges> <span>
  <string> <string_view> <unordered_map> <utility> <vector>)

function(uses_common target)
  target_compile_options(${target} PRIVATE "SHELL:-Xclang -fno-pch-timestamp")
  target_precompile_headers(${target} REUSE_FROM common)
endfunction()

function(room path)
  cmake_parse_arguments(ARG "" "" "LIBRARIES" ${ARGN})
  string(REPLACE "/" "_" name ${path})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${path}/*.cpp)
  list(FILTER sources EXCLUDE REGEX "/main\\.cpp$")
  foreach(room ${ROOMS})  # without those of rooms inside this one
    get_target_property(folder ${room} ROOM)
    if(folder MATCHES "^${path}/")
      list(FILTER sources EXCLUDE REGEX "/src/${folder}/")
    endif()
  endforeach()
  add_library(${name} STATIC ${sources})
  set_target_properties(${name} PROPERTIES ROOM ${path})
  uses_common(${name})
  target_link_libraries(${name} PUBLIC ${ROOMS} ${ARG_LIBRARIES})

  # The room's include folder has nothing in it but a link to the room.
  set(includes ${CMAKE_BINARY_DIR}/rooms/${name})
  cmake_path(GET path PARENT_PATH above)
  file(MAKE_DIRECTORY ${includes}/${above})
  file(CREATE_LINK ${CMAKE_SOURCE_DIR}/src/${path} ${includes}/${path} SYMBOLIC)
  target_include_directories(${name} PUBLIC ${includes})

  list(APPEND ROOMS ${name})
  set(ROOMS ${ROOMS} CACHE INTERNAL "")
  tests(${name} tests/${path})
endfunction()

# Each NAME_test.cpp below the room's folder in tests is part of its tests.
# Each NAME_fuzz.cpp is a program of its own, which the tests run for some seconds, always on the same inputs: only
# what has changed can make it fail. By hand it runs as long as you like, on new ones. NAME_wrong.cpp holds mistakes
# that the compiler must refuse.
function(tests room folder)
  set(below ${CMAKE_SOURCE_DIR}/${folder})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${below}/*_test.cpp)
  file(GLOB_RECURSE fuzzers CONFIGURE_DEPENDS ${below}/*_fuzz.cpp)
  foreach(other ${ROOMS})  # without those of rooms inside this one
    get_target_property(inner ${other} ROOM)
    if("tests/${inner}" MATCHES "^${folder}/")
      list(FILTER sources EXCLUDE REGEX "/tests/${inner}/")
      list(FILTER fuzzers EXCLUDE REGEX "/tests/${inner}/")
    endif()
  endforeach()
  if(sources)
    add_executable(${room}_tests ${sources})
    uses_common(${room}_tests)
    target_link_libraries(${room}_tests PRIVATE ${room} GTest::gtest_main GTest::gmock)
    add_test(NAME ${room} COMMAND ${room}_tests --gtest_brief=1)
  endif()
  foreach(source ${fuzzers})
    cmake_path(GET source STEM name)
    add_executable(${name} EXCLUDE_FROM_ALL ${source})
    uses_common(${name})
    target_link_libraries(${name} PRIVATE ${room})
    target_link_options(${name} PRIVATE -fsanitize=fuzzer)
    add_test(NAME ${name} CONFIGURATIONS Checked WORKING_DIRECTORY ${CMAKE_BINARY_DIR}
             COMMAND ${name} -seed=1 -max_total_time=4 -timeout=20 -rss_limit_mb=2048 -verbosity=0)
  endforeach()
  file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*_wrong.cpp)
  foreach(source ${sources})
    cmake_path(GET source STEM name)
    add_test(NAME ${name} COMMAND ${CMAKE_CXX_COMPILER} -std=c++20 -I${CMAKE_SOURCE_DIR}/src -fsyntax-only
             -Xclang -verify -Xclang -verify-ignore-unexpected=note,warning ${source})
  endforeach()
endfunction()

# program(NAME FOLDER [UP_TO ROOM] [LIBRARIES …]) makes a developer's tool. It may use all rooms, or those up to ROOM:
# then a change in a later room doesn't build it again.
function(program name folder)
  cmake_parse_arguments(ARG "" "UP_TO" "LIBRARIES" ${ARGN})
  if(NOT ARG_UP_TO)
    set(ARG_UP_TO ${ROOMS})
  endif()
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.cpp)
  add_executable(${name} ${sources})
  uses_common(${name})
  target_include_directories(${name} PRIVATE ${CMAKE_SOURCE_DIR}/${folder})
  target_link_libraries(${name} PRIVATE ${ARG_UP_TO} ${ARG_LIBRARIES})
endfunction()
