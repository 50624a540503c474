# Writes the build constants of content/settings.json into one header for game, tools and test server. If they change, everything that
# was packed or scrambled before becomes unreadable.
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/content/settings.json)
file(READ ${CMAKE_SOURCE_DIR}/content/settings.json SETTINGS)
foreach(constant scramblerKey signatureSeed signatureMultiplier)
  string(JSON ${constant} ERROR_VARIABLE fault GET "${SETTINGS}" ${constant})
  if(fault)
    string(REGEX REPLACE "[ \n]+" " " fault "${fault}")
    message(FATAL_ERROR "content/settings.json can't be read: ${fault}")
  endif()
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
