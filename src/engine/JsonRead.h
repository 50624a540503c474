#pragma once
#include <array>
#include <string>
#include <vector>
#include <fmt/format.h>
#include "engine/Fields.h"
#include "engine/JsonText.h"
#include "engine/JsonTypes.h"
#include "engine/JsonValue.h"
#include "engine/Math.h"
#include "engine/TypeName.h"

// Reads a JSON tree into a record that lists its FIELDS:
//
//     ReadJson(JsonValue::Parse(text), row);
//
// Unknown members are ignored. A null is treated like an absent member: the record keeps its default. Enums may be numbers or names. A
// number that doesn't fit its member is an error, it never wraps around. A type with its own JSON format has a function
// ReadJson(const JsonValue&, Type&) next to it.
[[noreturn]] inline void FailJson(const JsonValue& json, const std::string& reason) { throw JsonError(json.Place() + reason); }

void ReadJson(const JsonValue& json, Vec2& value);              // [x, y], or one number for both
void ReadJson(const JsonValue& json, Vec3& value);              // [x, y], [x, y, z], or one number for all
void ReadJson(const JsonValue& json, Color& value);             // "#rrggbb", "#rrggbbaa", or a name of the style sheet

// A std::optional or a smart pointer.
template<class T> concept JsonOptional = requires(T& t) {
    *t;
    t.reset();
} && requires(T& t) { static_cast<bool>(t); };
template<class T> concept JsonMap = requires(T& t) {
    typename T::mapped_type;
    t.clear();
};

template<class T> void ReadJson(const JsonValue& json, T& value);

template<class T> void ReadJsonPointer(const JsonValue& json, T& value) {
    const JsonValue* type = json.Find("$type");
    try {
        value = MakeJsonType<T>(type && type->IsText() ? type->Text() : "", [&](auto& made) { ReadJson(json, made); });
    } catch (const char* reason) {
        FailJson(json, reason);
    }
}

template<class T> void ReadJsonSingle(const JsonValue& json, T& value) {
    try {
        if constexpr (std::is_enum_v<T>) {
            if (json.IsText()) {
                value = JsonText::ToEnum<T>(json.Text());
            } else {
                std::underlying_type_t<T> number{};
                ReadJson(json, number);
                value = static_cast<T>(number);
            }
        } else {
            value = json.IsInteger() ? JsonText::ToWhole<T>(json.Integer()) : JsonText::ToWhole<T>(json.Number());
        }
    } catch (const char* reason) {
        FailJson(json, json.IsText() ? fmt::format("{}: \"{}\" is no {}", reason, json.Text(), TypeName<T>()) : reason);
    }
}

// Entries are collected first: adding them one by one to a map that searches linearly for each key would take forever on a huge text.
template<class T> using JsonEntries = std::vector<std::pair<typename T::key_type, typename T::mapped_type>>;
template<class T> void SetJsonEntries(T& map, JsonEntries<T> entries) {
    if constexpr (requires { T::FromEntries(std::move(entries)); }) {
        map = T::FromEntries(std::move(entries));
    } else {
        map.clear();
        for (auto& [key, value] : entries) map[key] = std::move(value);
    }
}

template<class T> void ReadJsonMap(const JsonValue& json, T& value) {
    JsonEntries<T> entries;
    if constexpr (requires { T::isPairList; }) {
        if (!json.IsArray()) FailJson(json, "Expected array when deserializing Dictionary.");
        for (auto& pair : json.Items()) {
            if (!pair.IsObject()) continue;
            auto& entry = entries.emplace_back();
            if (const JsonValue* there = pair.Find("Key")) ReadJson(*there, entry.first);
            if (const JsonValue* there = pair.Find("Value")) ReadJson(*there, entry.second);
        }
    } else {
        for (auto& [name, item] : json.Members()) {
            auto& entry = entries.emplace_back();
            try {
                entry.first = JsonText::ToKey<typename T::key_type>(name);
            } catch (const char* reason) {
                FailJson(item, reason);
            }
            ReadJson(item, entry.second);
        }
    }
    SetJsonEntries(value, std::move(entries));
}

template<class T> void ReadJson(const JsonValue& json, T& value) {
    if constexpr (std::is_same_v<T, JsonValue>) {
        value = json;
    } else if constexpr (JsonOptional<T>) {
        if (json.IsNull()) value.reset();
        else if constexpr (requires { value.emplace(); }) ReadJson(json, value.emplace());
        else ReadJsonPointer(json, value);
    } else if (json.IsNull()) {
        return;
    } else if constexpr (std::is_same_v<T, bool>) {
        value = json.Bool();
    } else if constexpr (std::is_enum_v<T> || std::is_integral_v<T>) {
        ReadJsonSingle(json, value);
    } else if constexpr (std::is_floating_point_v<T>) {
        value = static_cast<T>(json.Number());
    } else if constexpr (HasFields<T>) {
        json.Members();                                         // throws unless it is an object
        T::EachField(value, [&](FieldKey key, auto& member) {
            if (const JsonValue* there = json.Find(key.name)) ReadJson(*there, member);
        });
    } else if constexpr (std::is_same_v<T, std::string>) {
        value = json.Text();
    } else if constexpr (JsonMap<T>) {
        ReadJsonMap(json, value);
    } else if constexpr (requires { std::tuple_size<T>::value; }) {         // std::array
        if (json.Items().size() != value.size()) FailJson(json, fmt::format("{} values were expected", value.size()));
        for (size_t i = 0; i < value.size(); ++i) ReadJson(json.Items()[i], value[i]);
    } else {
        value.clear();
        for (auto& item : json.Items()) {
            typename T::value_type read{};
            ReadJson(item, read);
            value.push_back(std::move(read));
        }
    }
}
