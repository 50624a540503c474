# One library for each row of the house. Which headers it may include is checked by the compiler: every folder that a
# library does not see is a closed module in its module map, and an include from there ends the build with
# "module … does not depend on a module exporting …", also when the path goes through "../".

include_directories(${CMAKE_SOURCE_DIR}/src)

# What nearly every file includes, compiled once for all libraries.
file(CONFIGURE OUTPUT empty.cpp CONTENT "")
add_library(common-headers OBJECT ${CMAKE_BINARY_DIR}/empty.cpp)
target_precompile_headers(common-headers PRIVATE ${CMAKE_SOURCE_DIR}/cmake/CommonHeaders.h)

# Every folder of src/ that holds headers, outermost first.
file(GLOB_RECURSE HEADER_FOLDERS RELATIVE ${CMAKE_SOURCE_DIR}/src CONFIGURE_DEPENDS src/*.h)
list(TRANSFORM HEADER_FOLDERS REPLACE "/[^/]*$" "")
list(REMOVE_DUPLICATES HEADER_FOLDERS)
list(SORT HEADER_FOLDERS)

# Is `folder` one of `roots`, or inside of one?
function(is_below folder roots result)
  set(${result} FALSE PARENT_SCOPE)
  foreach(root IN LISTS roots)
    string(FIND "${folder}/" "${root}/" at)
    if(at EQUAL 0)
      set(${result} TRUE PARENT_SCOPE)
    endif()
  endforeach()
endfunction()

# Closes every folder that `target` does not see.
function(build_wall target own)
  set(sees ${own})
  foreach(lib IN LISTS ARGN)
    list(APPEND sees ${${lib}_sees})
  endforeach()
  list(REMOVE_DUPLICATES sees)
  set(${target}_sees ${sees} PARENT_SCOPE)
  set(closed)
  set(map "module \"${target}\" {}\n")
  foreach(folder IN LISTS HEADER_FOLDERS)
    is_below(${folder} "${sees}" seen)
    is_below(${folder} "${closed}" covered)
    if(NOT seen AND NOT covered)
      list(APPEND closed ${folder})
      string(APPEND map "module \"${folder}\" { umbrella \"${CMAKE_SOURCE_DIR}/src/${folder}\" }\n")
    endif()
  endforeach()
  file(CONFIGURE OUTPUT ${target}.modulemap CONTENT "${map}" @ONLY)
  target_compile_options(${target} PRIVATE -fmodule-name=${target}
                         -fmodule-map-file=${CMAKE_BINARY_DIR}/${target}.modulemap)
  target_precompile_headers(${target} REUSE_FROM common-headers)
endfunction()

# library(name "own folders" lower libraries…)
macro(library name own)
  set(sources)
  foreach(folder ${own})
    file(GLOB_RECURSE found CONFIGURE_DEPENDS src/${folder}/*.cpp)
    list(FILTER found EXCLUDE REGEX "/src/app/main/")
    list(APPEND sources ${found})
  endforeach()
  add_library(${name} STATIC ${CMAKE_BINARY_DIR}/empty.cpp ${sources})
  target_link_libraries(${name} PUBLIC ${ARGN})
  build_wall(${name} "${own}" ${ARGN})
endmacro()

# program(name folder library more libraries…): an executable, as soon as its folder has sources
function(program name folder lib)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*.cpp)
  if(sources)
    set(target ${name})
    if(TARGET ${name})            # a library may have the program's name
      set(target ${name}-program)
    endif()
    add_executable(${target} ${sources})
    set_target_properties(${target} PROPERTIES OUTPUT_NAME ${name})
    target_link_libraries(${target} PRIVATE ${lib} ${ARGN})
    target_include_directories(${target} PRIVATE ${CMAKE_SOURCE_DIR})
    build_wall(${target} "" ${lib})
    add_custom_target(${name}.program DEPENDS ${target})      # what ./run builds
    add_dependencies(${name}.program tables)
    if(TARGET art)
      add_dependencies(${name}.program art)
    endif()
  endif()
endfunction()
