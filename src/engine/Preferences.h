#pragma once
#include <string>
#include <string_view>
#include "engine/JsonValue.h"

// Small settings of this machine that outlive the program: developers' switches, dates. Not for the player's progress.
// Each change is on the disk when the call returns.
namespace Preferences {

bool Has(std::string_view key);
int64_t GetInt(std::string_view key, int64_t otherwise = 0);                // also when something else stands there
std::string GetText(std::string_view key, std::string_view otherwise = "");
void Set(std::string_view key, JsonValue value);                            // a number or a text
void Remove(std::string_view key);

}
