# Builds the game's data from content/, in parallel with the compiler. Finished pictures are shared by all build folders.
set(ART_DIR ${CMAKE_SOURCE_DIR}/.cache/art)
add_custom_target(art ALL
  COMMAND /usr/bin/python3 ${CMAKE_SOURCE_DIR}/tools/art/build-art.py --out ${ART_DIR}
  COMMENT "Drawing the pictures")
# Simpler pictures, drawn in a third of the time. The web page shows them at its first start, while `art` is still being built.
add_custom_target(draft-art
  COMMAND /usr/bin/python3 ${CMAKE_SOURCE_DIR}/tools/art/build-art.py --draft
  COMMENT "Drawing the pictures for ordinary screens")

# Packs the game's tables into one bundle and the levels into packs, and checks the tables and the calendar of events.
# If there are no tables, their folder is missing, because git doesn't store empty folders. The bundle is then empty.
function(packed_content)
  set(bundle ${CMAKE_BINARY_DIR}/content/Bundle.bytes)
  set(folder ${CMAKE_SOURCE_DIR}/content/tables)
  if(NOT EXISTS ${folder})
    set(folder ${CMAKE_BINARY_DIR}/no-tables)
    file(MAKE_DIRECTORY ${folder})
  endif()
  file(GLOB tables CONFIGURE_DEPENDS ${folder}/*)
  add_custom_command(OUTPUT ${bundle}
    COMMAND pack bundle ${folder} ${bundle}
    DEPENDS pack ${tables} VERBATIM)
  add_custom_target(tables ALL DEPENDS ${bundle})
  if(TARGET levels)                         # the campaign, in packs of ten; an error in a level stops the build
    file(GLOB campaign CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/content/levels/campaign/*.level)
    set(packs ${CMAKE_BINARY_DIR}/content/Match3Levels)
    add_custom_command(OUTPUT ${packs}/pack210.bytes
      COMMAND levels pack ${packs}
      DEPENDS levels ${campaign} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} VERBATIM)
    add_custom_target(level-packs ALL DEPENDS ${packs}/pack210.bytes)
  endif()
  if(TARGET player-program AND tables)      # an error in a table stops the build
    add_custom_command(OUTPUT ${CMAKE_BINARY_DIR}/tables.checked
      COMMAND player-program tables content/tables
      COMMAND ${CMAKE_COMMAND} -E touch ${CMAKE_BINARY_DIR}/tables.checked
      DEPENDS player-program ${tables} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} VERBATIM)
    add_custom_target(tables-checked ALL DEPENDS ${CMAKE_BINARY_DIR}/tables.checked)
  endif()
  if(TARGET calendar)                       # an error in the events of the coming weeks stops the build, too
    add_custom_command(OUTPUT ${CMAKE_BINARY_DIR}/calendar.checked
      COMMAND calendar check
      COMMAND ${CMAKE_COMMAND} -E touch ${CMAKE_BINARY_DIR}/calendar.checked
      DEPENDS calendar ${CMAKE_SOURCE_DIR}/content/events/calendar.json ${campaign} VERBATIM)
    add_custom_target(calendar-checked ALL DEPENDS ${CMAKE_BINARY_DIR}/calendar.checked)
  endif()
endfunction()

# The paths of templates and scenes are case-insensitive, so no two of them may differ only in letter case.
file(GLOB_RECURSE paths RELATIVE ${CMAKE_SOURCE_DIR}/content CONFIGURE_DEPENDS content/templates/*.json content/scenes/*.json)
set(seen)
foreach(path IN LISTS paths)
  string(TOLOWER "${path}" lower)
  if(lower IN_LIST seen)
    message(FATAL_ERROR "content/${path}: another file differs from it only in letter case")
  endif()
  list(APPEND seen "${lower}")
endforeach()
