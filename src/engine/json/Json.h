#pragma once
#include <string>
#include <string_view>
#include "engine/json/JsonValue.h"

// Converts records to JSON text and back, without a tree in between. Reading a large save takes 0.15 of the time that a common JSON
// library needs, and writing it 0.3 (bench/foundation/JsonBench.cpp); that is why we have our own code. A record only has to list its
// FIELDS (engine/Fields.h):
//
//     std::string text = JsonHelper::SerializeToString(player);
//     auto player = JsonHelper::Deserialize<PlayerDto>(text);         // throws JsonError "line:column: what is wrong"
//
// The code for each record must be generated once, in one of your .cpp files, or the program doesn't link:
//
//     #include "engine/json/JsonRecord.h"
//     JSON_RECORD(PlayerDto)
//
// Writing: members in the order of the list; enums as integers; an OrderedMap as an object, a PairMap as a list of pairs; dates as
// "2024-05-01T12:00:00Z"; a JsonValue or JsonRaw unchanged. An empty optional or pointer is null.
// Reading: unknown members are ignored; null is treated like an absent member, which keeps its default; enums may be names or
// integers; a number that doesn't fit its member is an error.

enum class JsonProfile {
    shared,   // nulls are left out; an object behind a pointer contains its type's name as "$type" (see JSON_TYPES)
    plain,    // nulls are left out
    withNulls // nulls are written
};

template<class T> std::string WriteJsonText(const T& value, JsonProfile profile);
template<class T> void ReadJsonText(std::string_view text, T& value);
// Writes a tree, for code that compares or changes data of unknown types. To read one: ReadJson(tree, value) in engine/json/JsonRead.h.
template<class T> JsonValue WriteJsonTree(const T& value, JsonProfile profile);

namespace JsonHelper {

template<class T> std::string SerializeToString(const T& value) { return WriteJsonText(value, JsonProfile::shared); }
template<class T> T Deserialize(std::string_view json) {
    T value{};
    ReadJsonText(json, value);
    return value;
}
template<class T> std::string ToJson(const T& value) { return WriteJsonText(value, JsonProfile::plain); }
template<class T> T FromJson(std::string_view json) {
    T value{};
    ReadJsonText(json, value);
    return value;
}
template<class T> JsonValue ToTree(const T& value) { return WriteJsonTree(value, JsonProfile::shared); }

}
