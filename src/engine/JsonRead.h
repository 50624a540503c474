#pragma once
#include <limits>
#include <optional>
#include <string>
#include <vector>
#include <fmt/format.h>
#include "engine/Enums.h"
#include "engine/Fields.h"
#include "engine/JsonValue.h"
#include "engine/Math.h"
#include "engine/TypeName.h"

// From a JSON tree into a record that lists its FIELDS:
//
//     ReadJson(JsonValue::Parse(text), row);
//
// Unknown members are ignored. A null reads like an absent member: the record keeps its default. Enums stand as numbers or
// names. A number that doesn't fit its member is an error, never a wrapped value. A type with rules of its own has a
// function ReadJson(const JsonValue&, Type&) beside it.
[[noreturn]] inline void FailJson(const JsonValue& json, const std::string& reason) { throw JsonError(json.Place() + reason); }

void ReadJson(const JsonValue& json, Vec2& value);              // [x, y], or one number for both
void ReadJson(const JsonValue& json, Vec3& value);              // [x, y], [x, y, z], or one number for all
void ReadJson(const JsonValue& json, Color& value);             // "#rrggbb", "#rrggbbaa", or a name of the style sheet

template<class T> concept JsonMap = requires(T& t) { typename T::mapped_type; t.Set(typename T::key_type(), typename T::mapped_type()); };

template<class T> void ReadJson(const JsonValue& json, T& value) {
    if constexpr (requires { value.has_value(); value.emplace(); }) {
        if (json.IsNull()) value.reset();
        else ReadJson(json, value.emplace());
    } else if (json.IsNull() && !std::is_same_v<T, JsonValue>) {
        return;
    } else if constexpr (std::is_same_v<T, JsonValue>) {
        value = json;
    } else if constexpr (std::is_same_v<T, bool>) {
        value = json.Bool();
    } else if constexpr (std::is_enum_v<T>) {
        if constexpr (NamedEnum<T>) {
            if (json.IsText()) {
                auto named = EnumValue<T>(json.Text());
                if (!named) FailJson(json, fmt::format("\"{}\" is no {}", json.Text(), TypeName<T>()));
                value = *named;
                return;
            }
        }
        std::underlying_type_t<T> number{};
        ReadJson(json, number);
        value = static_cast<T>(number);
    } else if constexpr (std::is_integral_v<T>) {
        int64_t number = json.IsInteger() || json.Number() != static_cast<double>(static_cast<int64_t>(json.Number()))
                             ? json.Integer() : static_cast<int64_t>(json.Number());
        if (!std::in_range<T>(number)) FailJson(json, fmt::format("{} doesn't fit here", number));
        value = static_cast<T>(number);
    } else if constexpr (std::is_floating_point_v<T>) {
        value = static_cast<T>(json.Number());
    } else if constexpr (HasFields<T>) {
        json.Members();                                         // anything but an object is an error
        T::EachField(value, [&](FieldKey key, auto& member) {
            if (const JsonValue* there = json.Find(key.name)) ReadJson(*there, member);
        });
    } else if constexpr (std::is_same_v<T, std::string>) {
        value = json.Text();
    } else if constexpr (JsonMap<T>) {
        value.clear();
        for (auto& [name, item] : json.Members()) {
            typename T::key_type key{};
            ReadJson(JsonValue(name), key);
            typename T::mapped_type mapped{};
            ReadJson(item, mapped);
            value.Set(key, std::move(mapped));
        }
    } else {
        value.clear();
        for (auto& item : json.Items()) ReadJson(item, value.emplace_back());
    }
}
