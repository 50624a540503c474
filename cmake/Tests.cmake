# tests/FOLDER: one test program for each library, benchmarks in bench/FOLDER, whole programs in tests/scripts.
include(doctest)

function(test_program lib folder)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS tests/${folder}/*.cpp)
  if(NOT sources)
    return()
  endif()
  add_executable(test-${lib} tests/main.cpp ${sources})
  add_custom_target(tests-of-${folder} DEPENDS test-${lib})     # what ./test NAME builds
  if(TARGET art)
    add_dependencies(tests-of-${folder} art)
  endif()
  set_target_properties(test-${lib} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/tests)
  target_include_directories(test-${lib} PRIVATE ${CMAKE_SOURCE_DIR})
  target_compile_definitions(test-${lib} PRIVATE BIN_DIR="${CMAKE_BINARY_DIR}/bin" SOURCE_DIR="${CMAKE_SOURCE_DIR}")
  target_link_libraries(test-${lib} PRIVATE ${lib} doctest::doctest ${ARGN})
  build_wall(test-${lib} "" ${lib})
  doctest_discover_tests(test-${lib} TEST_PREFIX "${folder}: " ADD_LABELS 0
    PROPERTIES TIMEOUT 300 ENVIRONMENT "SDL_VIDEODRIVER=offscreen;SDL_RENDER_DRIVER=opengles2;SDL_AUDIODRIVER=dummy;XDG_RUNTIME_DIR=/tmp")
endfunction()

function(bench_program lib folder)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS bench/${folder}/*.cpp)
  if(sources)
    add_executable(bench-${lib} ${sources})
    set_target_properties(bench-${lib} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bench)
    target_include_directories(bench-${lib} PRIVATE ${CMAKE_SOURCE_DIR})
    target_link_libraries(bench-${lib} PRIVATE ${lib} benchmark::benchmark)
    build_wall(bench-${lib} "" ${lib})
    add_dependencies(benchmarks bench-${lib})
  endif()
endfunction()

add_custom_target(benchmarks)
if(TARGET art)
  add_dependencies(benchmarks art)
endif()

set(TESTED_FOLDERS engine engine foundation foundation match3 match3 player player commands commands ui ui
    match3-screens screens tutorial tutorial town town app app)
while(TESTED_FOLDERS)
  list(POP_FRONT TESTED_FOLDERS lib folder)
  test_program(${lib} ${folder})
  bench_program(${lib} ${folder})
endwhile()

# tests/scripts/NAME.sh drives the finished programs; it finds them in $BIN.
file(GLOB scripts CONFIGURE_DEPENDS tests/scripts/*.sh)
foreach(script IN LISTS scripts)
  get_filename_component(name ${script} NAME_WE)
  add_test(NAME "scripts: ${name}" COMMAND bash ${script} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
  set_tests_properties("scripts: ${name}" PROPERTIES TIMEOUT 600 ENVIRONMENT "BIN=${CMAKE_BINARY_DIR}/bin")
endforeach()
