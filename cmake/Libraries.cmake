# CMakeLists.txt lists the libraries of src/; add_libraries() creates their targets. The compiler checks that a library includes
# only headers that it may use. For this check, each library has a module map with the folders that it may include. Including any
# other header of src/ fails with "module … does not directly depend on a module exporting …". A new library changes only the maps
# of those above it, so only these are recompiled.

include_directories(${CMAKE_SOURCE_DIR}/src)

# For unity builds, which compile several files as one:
set(CMAKE_UNITY_BUILD_UNIQUE_ID THIS_FILE)               # many files define a `logger`: the next line renames each of them
set(CMAKE_UNITY_BUILD_CODE_BEFORE_INCLUDE "#define JOINED(a, b) a##b\n#define JOIN(a, b) JOINED(a, b)\n#define logger JOIN(logger_, THIS_FILE)")

# Headers that most files of a layer include. They are precompiled once for that layer, because parsing them took most of the
# compile time. Changing one of them recompiles the whole layer, so only headers that most files include belong here.
file(CONFIGURE OUTPUT empty.cpp CONTENT "")
foreach(headers CommonHeaders BoardHeaders PlayerHeaders ScreenHeaders GameHeaders)
  add_library(${headers} OBJECT ${CMAKE_BINARY_DIR}/empty.cpp)
  target_precompile_headers(${headers} PRIVATE ${CMAKE_SOURCE_DIR}/cmake/${headers}.h)
endforeach()

# library(NAME lower libraries…): declares the library of the folder src/NAME.
macro(library name)
  if(NOT IS_DIRECTORY ${CMAKE_SOURCE_DIR}/src/${name})
    message(FATAL_ERROR "CMakeLists.txt lists the folder src/${name}, which doesn't exist")
  endif()
  list(APPEND LIBRARIES ${name})
  set(${name}_uses ${ARGN})
  set(${name}_sees ${name})                # the folders of src/ that it may include; add_libraries() adds those of the lower libraries
endmacro()

# feature(NAME lower libraries…): declares the library of one feature. A line in src/app/Features.cpp adds the feature to the game.
macro(feature name)
  list(APPEND FEATURES ${name})
  library(${name} level ${ARGN})
endmacro()

# restrict_includes(TARGET libraries…): lets TARGET include only these libraries and whatever they may include. Also gives it the
# precompiled headers of its layer.
function(restrict_includes target)
  set(sees)
  foreach(lib IN LISTS ARGN)
    list(APPEND sees ${${lib}_sees})
  endforeach()
  list(REMOVE_DUPLICATES sees)
  set(${target}_sees ${sees} PARENT_SCOPE)
  set(folders ${sees})
  list(TRANSFORM folders PREPEND src/)
  list(APPEND folders bench tests tools)
  list(TRANSFORM folders REPLACE ".+" "  module \"\\0\" { umbrella \"${CMAKE_SOURCE_DIR}/\\0\" }\n")
  string(JOIN "" map "module \"${target}\" {\n" ${folders} "}\nmodule \"src\" { umbrella \"${CMAKE_SOURCE_DIR}/src\" }\n")
  file(CONFIGURE OUTPUT ${target}.modulemap CONTENT "${map}" @ONLY)
  target_compile_options(${target} PRIVATE -fmodule-name=${target}
                         -fmodule-map-file=${CMAKE_BINARY_DIR}/${target}.modulemap)
  if("app" IN_LIST sees OR "level" IN_LIST sees AND target MATCHES "^test-")
    set(layer Game)
  elseif("ui" IN_LIST sees)
    set(layer Screen)
  elseif("player" IN_LIST sees)
    set(layer Player)
  elseif("match3" IN_LIST sees)
    set(layer Board)
  else()
    set(layer Common)
  endif()
  target_precompile_headers(${target} REUSE_FROM ${layer}Headers)
endfunction()

# Tests and small tools spend hardly any time in their own code, so it is compiled as fast as possible: without debug
# information and without optimization. Quickly.h turns optimization off; -O1 remains in effect only for inline functions in
# precompiled headers. Tests and tools link the game's normal libraries. Debug builds and sanitizers keep the usual options.
function(compile_quickly)
  if(CMAKE_BUILD_TYPE STREQUAL Release AND NOT SANITIZE AND NOT WEB)
    foreach(target IN LISTS ARGN)
      target_compile_options(${target} PRIVATE -O1 -g0 "SHELL:-include \"${CMAKE_SOURCE_DIR}/cmake/Quickly.h\"")
    endforeach()
  endif()
endfunction()

# src/engine/desktop and src/engine/web implement the same functions, each for its platform.
if(WEB)
  set(OTHER_PLATFORM desktop)
else()
  set(OTHER_PLATFORM web)
endif()

macro(add_libraries)
  foreach(name IN LISTS LIBRARIES)
    file(GLOB_RECURSE sources RELATIVE ${CMAKE_SOURCE_DIR} CONFIGURE_DEPENDS src/${name}/*.cpp)
    list(FILTER sources EXCLUDE REGEX "^src/(app/main|engine/${OTHER_PLATFORM})/")
    add_library(${name} STATIC ${CMAKE_BINARY_DIR}/empty.cpp ${sources})
    set_target_properties(${name} PROPERTIES UNITY_BUILD_CODE_BEFORE_INCLUDE "${CMAKE_UNITY_BUILD_CODE_BEFORE_INCLUDE}")
    target_link_libraries(${name} PUBLIC ${${name}_uses})
    restrict_includes(${name} ${name} ${${name}_uses})
  endforeach()
endmacro()

# Moves the names of functions and lines from the program to NAME.debug beside it, so players get a file that is five times smaller.
# llvm-symbolizer and debuggers find the names there, for example to read a crash report.
function(split_debug_info target)
  if(SANITIZE OR NOT TARGET ${target})
    return()
  endif()
  find_program(OBJCOPY NAMES llvm-objcopy-19 objcopy REQUIRED)
  add_custom_command(TARGET ${target} POST_BUILD WORKING_DIRECTORY ${CMAKE_RUNTIME_OUTPUT_DIRECTORY} VERBATIM
    COMMAND ${OBJCOPY} --only-keep-debug ${target} ${target}.debug
    COMMAND ${OBJCOPY} --strip-all --add-gnu-debuglink=${target}.debug ${target})
endfunction()

# program(NAME folder library more libraries…): adds an executable if its folder has sources.
function(program name folder lib)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*.cpp)
  if(sources)
    set(target ${name})
    if(TARGET ${name})            # a library with the same name may exist
      set(target ${name}-program)
    endif()
    add_executable(${target} ${sources})
    set_target_properties(${target} PROPERTIES OUTPUT_NAME ${name})
    target_link_libraries(${target} PRIVATE ${lib} ${ARGN})
    target_include_directories(${target} PRIVATE ${CMAKE_SOURCE_DIR})
    set(more ${ARGN})
    list(FILTER more EXCLUDE REGEX "::")
    restrict_includes(${target} ${lib} ${more})
    add_custom_target(${name}.program DEPENDS ${target})      # what ./run builds
    if(NOT WEB)
      add_dependencies(${name}.program tables art)
    endif()
  endif()
endfunction()
