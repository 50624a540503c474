# The main() of all test programs, compiled once.
add_library(test-main OBJECT tests/main.cpp)
target_include_directories(test-main PRIVATE ${CMAKE_SOURCE_DIR})
target_link_libraries(test-main PRIVATE engine doctest::doctest)
restrict_includes(test-main engine)
compile_quickly(test-main)

# Each library has one test program, from tests/LIBRARY, and one benchmark program, from bench/LIBRARY. tests/scripts tests whole programs.
function(test_program lib)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS tests/${lib}/*.cpp)
  if(NOT sources)
    return()
  endif()
  add_executable(test-${lib} $<TARGET_OBJECTS:test-main> ${sources})
  add_custom_target(tests-of-${lib} DEPENDS test-${lib})     # what ./test NAME builds
  add_dependencies(tests-of-${lib} tables art)
  set_target_properties(test-${lib} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/tests)
  target_include_directories(test-${lib} PRIVATE ${CMAKE_SOURCE_DIR})
  target_compile_definitions(test-${lib} PRIVATE BIN_DIR="${CMAKE_BINARY_DIR}/bin" SOURCE_DIR="${CMAKE_SOURCE_DIR}")
  target_compile_options(test-${lib} PRIVATE "SHELL:-include \"${CMAKE_SOURCE_DIR}/tests/Doctest.h\"")
  target_link_libraries(test-${lib} PRIVATE ${lib} doctest::doctest ${ARGN})
  restrict_includes(test-${lib} ${lib})
  compile_quickly(test-${lib})
  # Each test program lists its test cases for ctest as soon as it is built.
  set(cases ${CMAKE_BINARY_DIR}/tests/${lib}.cmake)
  add_custom_command(TARGET test-${lib} POST_BUILD VERBATIM
    COMMAND /usr/bin/python3 ${CMAKE_SOURCE_DIR}/cmake/list-tests.py $<TARGET_FILE:test-${lib}> ${lib} ${CMAKE_SOURCE_DIR} ${cases})
  file(CONFIGURE OUTPUT ${cases}.in CONTENT "include([==[${cases}]==] OPTIONAL)\n")
  set_property(DIRECTORY APPEND PROPERTY TEST_INCLUDE_FILES ${cases}.in)
endfunction()

function(bench_program lib)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS bench/${lib}/*.cpp)
  if(sources)
    add_executable(bench-${lib} bench/Main.cpp ${sources})
    set_target_properties(bench-${lib} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bench)
    target_include_directories(bench-${lib} PRIVATE ${CMAKE_SOURCE_DIR})
    target_compile_definitions(bench-${lib} PRIVATE SOURCE_DIR="${CMAKE_SOURCE_DIR}")
    target_link_libraries(bench-${lib} PRIVATE ${lib} benchmark::benchmark)
    restrict_includes(bench-${lib} ${lib})
    add_dependencies(benchmarks bench-${lib})
  endif()
endfunction()

add_custom_target(benchmarks)
add_dependencies(benchmarks tables art)

foreach(lib IN LISTS LIBRARIES)
  test_program(${lib})
  bench_program(${lib})
endforeach()

# These programs contain parts of the test server, so that a game can talk to it within one process.
foreach(program player-program test-commands test-competitions test-app)
  target_sources(${program} PRIVATE tools/gameserver/Players.cpp)
endforeach()
target_sources(test-competitions PRIVATE tools/gameserver/Groups.cpp)
target_sources(test-app PRIVATE tools/shot/Stage.cpp tools/shot/Samples.cpp)

# tests/scripts/NAME.sh runs the finished programs, which it finds in $BIN. The slowest tests start first (COST), so that no slow
# test is left to run alone at the end.
file(GLOB scripts CONFIGURE_DEPENDS tests/scripts/*.sh)
foreach(script IN LISTS scripts)
  get_filename_component(name ${script} NAME_WE)
  add_test(NAME "scripts: ${name}" COMMAND bash ${script} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
  set_tests_properties("scripts: ${name}" PROPERTIES TIMEOUT 600 COST 100 SKIP_RETURN_CODE 77
                        LABELS tests/scripts/${name}.sh ENVIRONMENT "BIN=${CMAKE_BINARY_DIR}/bin")
endforeach()

# tests/scenarios/NAME.cpp: scripted playthroughs. Each is played to the end. If it has steps that must be saved completely or not at all
# (AllOrNothing), a second test kills the game during them.
file(GLOB ways CONFIGURE_DEPENDS tests/scenarios/*.cpp)
add_library(scenarios OBJECT tests/helpers/BoardHand.cpp tests/helpers/ScriptedPlayer.cpp tests/helpers/Way.cpp tools/levels/Bots.cpp
            ${ways})
target_include_directories(scenarios PRIVATE ${CMAKE_SOURCE_DIR})
target_link_libraries(scenarios PRIVATE app)
restrict_includes(scenarios app)
compile_quickly(scenarios)
target_link_libraries(test-app PRIVATE scenarios)
target_link_libraries(bench-app PRIVATE scenarios)
foreach(way IN LISTS ways)
  get_filename_component(name ${way} NAME_WE)
  add_test(NAME "scenarios: ${name}" COMMAND way ${name})
  set(tests "scenarios: ${name}")
  file(STRINGS ${way} steps REGEX "AllOrNothing|playForKills")
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${way})
  if(steps)
    add_test(NAME "scenarios: ${name}, killed" COMMAND kill ${name} 20)
    list(APPEND tests "scenarios: ${name}, killed")
  endif()
  foreach(window 960x1080 1080x1920)                          # half of a landscape screen, and a whole portrait screen
    add_test(NAME "scenarios: ${name}, ${window}" COMMAND way ${name} --size ${window})
    list(APPEND tests "scenarios: ${name}, ${window}")
  endforeach()
  set_tests_properties(${tests} PROPERTIES TIMEOUT 600 COST 50 LABELS tests/scenarios/${name}.cpp)
endforeach()

# Plays the web page in Chromium, up to four pages at a time. The page needs another compiler, so ./test builds it first, in build-web.
if(NOT SANITIZE)
  add_test(NAME "web: the page" COMMAND tools/web/run.sh --built WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
  set_tests_properties("web: the page" PROPERTIES TIMEOUT 1200 PROCESSORS 4 COST 1000 SKIP_RETURN_CODE 77)
endif()
