# The game's server: a library, so that tests can let games meet on it, and the program around it.
pkg_check_modules(sqlite3 REQUIRED IMPORTED_TARGET sqlite3)
file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tools/server/*.cpp)
list(FILTER sources EXCLUDE REGEX "/(main|referee|running_match)\\.cpp$")
add_library(game_server STATIC ${sources})
uses_common(game_server)
target_include_directories(game_server PUBLIC ${CMAKE_SOURCE_DIR}/tools)
target_link_libraries(game_server PUBLIC network running_match PkgConfig::sqlite3)
set_source_files_properties(tools/server/door.cpp PROPERTIES  # for Beast, as in the engine
  COMPILE_OPTIONS $<$<NOT:$<CONFIG:Release>>:-O0> SKIP_PRECOMPILE_HEADERS ON)

add_executable(server tools/server/main.cpp)
uses_common(server)
target_link_libraries(server PRIVATE game_server)

# Where games and the real server meet, for all tests.
file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/server/*.cpp)
list(FILTER sources EXCLUDE REGEX "_(test|fuzz)\\.cpp$")
add_library(meeting STATIC EXCLUDE_FROM_ALL ${sources})
uses_common(meeting)
target_include_directories(meeting PUBLIC ${CMAKE_SOURCE_DIR}/tests)
target_link_libraries(meeting PUBLIC social game_server flaky_room)
tests(meeting tests/server)
