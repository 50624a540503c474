#pragma once
#include "engine/json/JsonValue.h"

// Changes to a JSON tree as a list of operations (RFC 6902), the form of the journal's entries.
namespace JsonPatch {

// Applies all operations or none: if one can't be applied, this throws a JsonError and leaves the tree as it was.
void Apply(JsonValue& json, const JsonValue& operations);

// Converts a member's name into one step of a path.
std::string Escape(std::string_view name);

// The paths at which two trees differ, for messages.
std::vector<std::string> Differences(const JsonValue& a, const JsonValue& b);

}
