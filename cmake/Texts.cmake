# Generates C++ names for the text keys that our code uses. Runs in every build, but recompiles nothing for texts that only templates show.
add_custom_target(text-keys
  COMMAND /usr/bin/python3 ${CMAKE_SOURCE_DIR}/tools/texts/make-text-keys.py ${CMAKE_SOURCE_DIR} ${CMAKE_BINARY_DIR}/generated
  BYPRODUCTS ${CMAKE_BINARY_DIR}/generated/TextIds.inc ${CMAKE_BINARY_DIR}/generated/OldTextIds.inc VERBATIM)
