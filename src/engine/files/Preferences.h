#pragma once
#include <string>
#include <string_view>
#include "engine/json/JsonValue.h"

// Small settings that this machine keeps between runs, such as developer switches and dates. Not for the player's progress.
// Each change is on disk when the call returns.
namespace Preferences {

bool Has(std::string_view key);
int64_t GetInt(std::string_view key, int64_t otherwise = 0); // `otherwise` if there is no integer with this key
std::string GetText(std::string_view key, std::string_view otherwise = "");
void Set(std::string_view key, JsonValue value); // `value` is a number or a text
void Remove(std::string_view key);

}
