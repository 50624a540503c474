# What is made from content/ at build time, beside the compiler. Finished pictures are shared by all build folders.
set(ART_DIR ${CMAKE_SOURCE_DIR}/.cache/art)
if(EXISTS ${CMAKE_SOURCE_DIR}/tools/art/build-art.py)
  add_custom_target(art ALL
    COMMAND /usr/bin/python3 ${CMAKE_SOURCE_DIR}/tools/art/build-art.py --out ${ART_DIR}
    COMMENT "Pictures" USES_TERMINAL)
endif()

function(packed_content)
  set(bundle ${CMAKE_BINARY_DIR}/content/Bundle.bytes)
  file(GLOB tables CONFIGURE_DEPENDS content/tables/*)
  add_custom_command(OUTPUT ${bundle}
    COMMAND ${CMAKE_COMMAND} -E make_directory ${CMAKE_BINARY_DIR}/content
    COMMAND pack bundle ${CMAKE_SOURCE_DIR}/content/tables ${bundle}
    DEPENDS pack ${tables} VERBATIM)
  add_custom_target(tables ALL DEPENDS ${bundle})
endfunction()
