#pragma once
#include <array>
#include <bit>
#include <ostream>
#include <ranges>
#include <string>
#include "engine/Enums.h"
#include "engine/Math.h"

// Included in every test. Without this, a failed CHECK shows {?} for lists, dates, optional values and points, the number of an enum, and
// the address of a const char*, an object or a sprite.
template<class T> std::string ValueText(const T& value);
inline std::string OnOwnLines(const std::string& text) { return text.find('\n') == std::string::npos ? text : "\n" + text + "\n"; }
#define DOCTEST_STRINGIFY(...) String(OnOwnLines(ValueText(__VA_ARGS__)).c_str()) // the rows of two boards are below each other
#include <doctest/doctest.h>

// CHECK(line == Containing("no file")) shows the line if it fails. CHECK(line.contains("no file")) would only show "false".
struct Containing {
    std::string part;
    friend bool operator==(std::string_view text, const Containing& wish) { return text.contains(wish.part); }
    std::string ToString() const { return "..." + part + "..."; }
};
struct StartingWith {
    std::string part;
    friend bool operator==(std::string_view text, const StartingWith& wish) { return text.starts_with(wish.part); }
    std::string ToString() const { return part + "..."; }
};
struct EndingWith {
    std::string part;
    friend bool operator==(std::string_view text, const EndingWith& wish) { return text.ends_with(wish.part); }
    std::string ToString() const { return "..." + part; }
};

template<class T> concept Floats =
    std::is_same_v<T, Vec2> || std::is_same_v<T, Vec3> || std::is_same_v<T, Rect> || std::is_same_v<T, Color>;

template<class T> std::string ValueText(const T& value) {
    if constexpr (NamedEnum<T>) return EnumName(value);
    else if constexpr (std::is_same_v<T, const char*>) return value ? value : "null";
    else if constexpr (requires { value.ToString(); }) return value.ToString();
    else if constexpr (requires { value.ToText(); }) return value.ToText();                                    // a JsonValue
    else if constexpr (requires { !value, value->name; }) return value ? std::string(value->name) : "null";    // an object or a sprite
    else if constexpr (requires { !value, value->object->name; }) return value ? value->object->name : "null"; // a component
    else if constexpr (requires { value.has_value(); }) return value ? ValueText(*value) : "null";
    else if constexpr (requires { value.first; }) return ValueText(value.first) + ": " + ValueText(value.second);
    else if constexpr (Floats<T>) return ValueText(std::bit_cast<std::array<float, sizeof(T) / sizeof(float)>>(value));
    else if constexpr (std::ranges::range<const T> && !requires(std::ostream& out) { out << value; }) { // not a text or a path
        std::string all;
        for (const auto& item : value) {
            const std::string text = ValueText(item);
            all += (all.empty() ? "" : ", ") + (text.empty() ? "\"\"" : text);
        }
        return "[" + all + "]";
    } else return doctest::toString(value).c_str();
}
