# The keys of the texts as C++ names; made anew when a key is added.
set(TEXTS ${CMAKE_SOURCE_DIR}/content/texts)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${TEXTS}/texts.csv ${TEXTS}/old-names.csv)
execute_process(COMMAND /usr/bin/python3 ${CMAKE_SOURCE_DIR}/tools/texts/make-text-keys.py ${TEXTS} ${CMAKE_BINARY_DIR}/generated
                COMMAND_ERROR_IS_FATAL ANY)
