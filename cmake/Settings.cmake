# Checks content/settings.json and writes its build constants into one header for game, tools and test server. If they change, everything
# that was packed or scrambled before becomes unreadable.
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/content/settings.json)
file(READ ${CMAKE_SOURCE_DIR}/content/settings.json SETTINGS)
foreach(constant version scramblerKey signatureSeed signatureMultiplier)
  string(JSON ${constant} GET "${SETTINGS}" ${constant})
endforeach()

string(LENGTH "${scramblerKey}" length)
if(NOT scramblerKey MATCHES "^[A-Za-z0-9_/]+$" OR NOT length EQUAL 35)
  message(FATAL_ERROR "content/settings.json: scramblerKey must be 35 letters, digits, underscores and slashes")
endif()
foreach(constant signatureSeed signatureMultiplier)
  if(NOT ${constant} MATCHES "^[0-9]+$" OR ${constant} GREATER 4294967295)
    message(FATAL_ERROR "content/settings.json: ${constant} must be a whole number of 32 bits")
  endif()
endforeach()
if(NOT signatureMultiplier MATCHES "[13579]$")
  message(FATAL_ERROR "content/settings.json: signatureMultiplier must be odd")
endif()

# The game reads the other settings only when it starts. Without these checks, a mistake would reach the players of a published page.
string(REPLACE "." ";" numbers "${version}")
list(LENGTH numbers count)
foreach(number IN LISTS numbers)
  if(NOT number MATCHES "^[0-9]+$" OR number GREATER 2147483647)
    set(count 0)
  endif()
endforeach()
if(count LESS 2 OR count GREATER 4)
  message(FATAL_ERROR "content/settings.json: version must be two to four numbers, as in 2.0.1, not ${version}")
endif()

file(READ ${CMAKE_CURRENT_LIST_DIR}/../src/foundation/GameSettings.h header)
string(REGEX MATCH "FIELDS\\([^)]*" fields "${header}")
string(REGEX MATCHALL "[A-Za-z]+" known "${fields} version scramblerKey signatureSeed signatureMultiplier")
string(JSON count LENGTH "${SETTINGS}")
math(EXPR last "${count} - 1")
foreach(index RANGE ${last})
  string(JSON name MEMBER "${SETTINGS}" ${index})
  string(JSON type TYPE "${SETTINGS}" ${name})
  string(JSON value GET "${SETTINGS}" ${name})
  string(REGEX MATCH "^(admUsers|signature)" kind "${name}")            # all others are texts
  if(NOT name IN_LIST known)
    message(FATAL_ERROR "content/settings.json: the game has no setting ${name}")
  elseif(NOT "${kind}${type}" MATCHES "^(STRING|admUsersARRAY|signatureNUMBER)$")
    message(FATAL_ERROR "content/settings.json: ${name} can't be of the type ${type}")
  elseif(name MATCHES "Server$|^eventsUrl$|^remoteContent" AND
         NOT value MATCHES "^$|^https://|^http://(127\\.0\\.0\\.1|localhost|\\[::1\\])([:/][^@]*)?$")
    message(FATAL_ERROR "content/settings.json: ${name} needs an https address, not ${value}")
  endif()
endforeach()

file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/generated/BuildConstants.h @ONLY CONTENT [[// Made from content/settings.json.
#pragma once
#include <cstdint>
#include <string_view>

namespace BuildConstants {
inline constexpr std::string_view scramblerKey = "@scramblerKey@";
inline constexpr uint32_t signatureSeed = @signatureSeed@u;
inline constexpr uint32_t signatureMultiplier = @signatureMultiplier@u;
}
]])
include_directories(${CMAKE_BINARY_DIR}/generated)
