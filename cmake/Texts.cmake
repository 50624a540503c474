# The keys of the texts that our code names, as C++ names. Each build looks for them: a text that only templates show compiles nothing.
add_custom_target(text-keys
  COMMAND /usr/bin/python3 ${CMAKE_SOURCE_DIR}/tools/texts/make-text-keys.py ${CMAKE_SOURCE_DIR} ${CMAKE_BINARY_DIR}/generated
  BYPRODUCTS ${CMAKE_BINARY_DIR}/generated/TextIds.inc ${CMAKE_BINARY_DIR}/generated/OldTextIds.inc VERBATIM)
