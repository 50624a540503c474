#pragma once
#include "engine/JsonValue.h"

// Changes to a JSON tree as a list of operations (RFC 6902), the form of the journal's entries.
namespace JsonPatch {

// All operations or none: what can't be applied throws a JsonError and leaves the tree as it was.
void Apply(JsonValue& json, const JsonValue& operations);

// A member's name as one step of a path.
std::string Escape(std::string_view name);

// The paths at which two trees differ, for messages.
std::vector<std::string> Differences(const JsonValue& a, const JsonValue& b);

}
