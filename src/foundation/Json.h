#pragma once
#include <string>
#include <string_view>
#include "engine/JsonValue.h"

// Records to JSON text and back, without a tree between. A record lists its FIELDS (engine/Fields.h); the rest is done here:
//
//     std::string text = JsonHelper::SerializeToString(player);
//     auto player = JsonHelper::Deserialize<PlayerDto>(text);         // throws JsonError "line:column: what is wrong"
//
// The code that does it is made once for each record, in a .cpp of yours, or the program doesn't link:
//
//     #include "foundation/JsonRecord.h"
//     JSON_RECORD(PlayerDto)
//
// What is written: members in the order of the list; enums as integers; an OrderedMap as an object, a PairMap as a list of
// pairs; dates as "2024-05-01T12:00:00Z"; a JsonValue or JsonRaw as it stands. An empty optional or pointer is null.
// What is read: unknown members are ignored, a null reads like an absent one (the default stays), enums may stand as names,
// and a number that doesn't fit its member is an error.

enum class JsonProfile {
    shared,     // nulls are left out; a pointer that holds another type than declared says which, in "$type" (JSON_TYPES)
    plain,      // nulls are left out
    mapper      // nulls are written
};

// Free JSON as ready text. Empty stands for null.
struct JsonRaw {
    std::string text;
    friend bool operator==(const JsonRaw&, const JsonRaw&) = default;
};
inline void ReadJson(const JsonValue& json, JsonRaw& value) { value.text = json.ToText(); }

template<class T> std::string WriteJsonText(const T& value, JsonProfile profile);
template<class T> void ReadJsonText(std::string_view text, T& value);
// Into a tree, for those who compare or change what they don't know. Back: ReadJson(tree, value) in engine/JsonRead.h.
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
