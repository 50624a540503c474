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

# library(NAME "own folders" lower libraries…): declares a library. Its files may include headers from its own folders, and all
# headers that the lower libraries may include.
macro(library name own)
  foreach(folder ${own})
    if(NOT IS_DIRECTORY ${CMAKE_SOURCE_DIR}/src/${folder})
      message(FATAL_ERROR "CMakeLists.txt lists the folder src/${folder}, which doesn't exist")
    endif()
  endforeach()
  list(APPEND LIBRARIES ${name})
  set(${name}_own ${own})
  set(${name}_uses ${ARGN})
endmacro()

# feature(FOLDER lower libraries…): declares the library of one feature. A line in src/app/Features.cpp adds the feature to the
# game. Its tests are in tests/, in a folder of the same name.
macro(feature folder)
  get_filename_component(name ${folder} NAME)
  list(APPEND FEATURES ${name})
  library(${name} ${folder} match3-screens ${ARGN})
endmacro()

# Returns the library's folder that contains `path`. The innermost one counts, because events/offers is not part of the library
# events.
function(owner path result)
  set(best "")
  foreach(lib IN LISTS LIBRARIES)
    foreach(folder IN LISTS ${lib}_own)
      string(FIND "${path}/" "${folder}/" at)
      string(LENGTH "${folder}" length)
      string(LENGTH "${best}" best_length)
      if(at EQUAL 0 AND length GREATER best_length)
        set(best ${folder})
      endif()
    endforeach()
  endforeach()
  set(${result} "${best}" PARENT_SCOPE)
endfunction()

# restrict_includes(TARGET "own folders" libraries…): lets TARGET include only its own folders and whatever these libraries may include.
# Also gives it the precompiled headers of its layer.
function(restrict_includes target own)
  set(sees ${own})
  foreach(lib IN LISTS ARGN)
    list(APPEND sees ${${lib}_sees})
  endforeach()
  list(REMOVE_DUPLICATES sees)
  set(${target}_sees ${sees} PARENT_SCOPE)
  set(open bench tests tools)
  set(closed src)                          # every folder that isn't in `open`
  foreach(lib IN LISTS LIBRARIES)
    foreach(folder IN LISTS ${lib}_own)
      get_filename_component(outer "${folder}" DIRECTORY)
      if(folder IN_LIST sees)
        list(APPEND open src/${folder})
      elseif(outer IN_LIST sees)           # src/events/offers, for a target that may include only src/events
        list(APPEND closed src/${folder})
      endif()
    endforeach()
  endforeach()
  list(TRANSFORM open REPLACE ".+" "  module \"\\0\" { umbrella \"${CMAKE_SOURCE_DIR}/\\0\" }\n")
  list(TRANSFORM closed REPLACE ".+" "module \"\\0\" { umbrella \"${CMAKE_SOURCE_DIR}/\\0\" }\n")
  string(JOIN "" map "module \"${target}\" {\n" ${open} "}\n" ${closed})
  file(CONFIGURE OUTPUT ${target}.modulemap CONTENT "${map}" @ONLY)
  target_compile_options(${target} PRIVATE -fmodule-name=${target}
                         -fmodule-map-file=${CMAKE_BINARY_DIR}/${target}.modulemap)
  if("app" IN_LIST sees OR "match3/screens" IN_LIST sees AND target MATCHES "^test-")
    set(layer Game)
  elseif("ui" IN_LIST sees)
    set(layer Screen)
  elseif("player" IN_LIST sees)
    set(layer Player)
  elseif("match3/board" IN_LIST sees)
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
    set(sources)
    foreach(folder IN LISTS ${name}_own)
      file(GLOB_RECURSE found RELATIVE ${CMAKE_SOURCE_DIR}/src CONFIGURE_DEPENDS src/${folder}/*.cpp)
      list(FILTER found EXCLUDE REGEX "^app/main/|^engine/${OTHER_PLATFORM}/")
      foreach(source IN LISTS found)
        owner(${source} mine)
        if(mine STREQUAL folder)
          list(APPEND sources src/${source})
        endif()
      endforeach()
    endforeach()
    add_library(${name} STATIC ${CMAKE_BINARY_DIR}/empty.cpp ${sources})
    set_target_properties(${name} PROPERTIES UNITY_BUILD_CODE_BEFORE_INCLUDE "${CMAKE_UNITY_BUILD_CODE_BEFORE_INCLUDE}")
    target_link_libraries(${name} PUBLIC ${${name}_uses})
    restrict_includes(${name} "${${name}_own}" ${${name}_uses})
  endforeach()
endmacro()

# Moves the names of functions and lines from the program to NAME.debug beside it, so players get a file that is six times smaller.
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
    restrict_includes(${target} "" ${lib} ${more})
    add_custom_target(${name}.program DEPENDS ${target})      # what ./run builds
    if(NOT WEB)
      add_dependencies(${name}.program tables art)
    endif()
  endif()
endfunction()
