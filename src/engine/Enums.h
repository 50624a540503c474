#pragma once
#include <algorithm>
#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include "engine/ForEach.h"

// One table of names for each enum, for templates, JSON, CSV, logs and messages:
//
//     enum class Lang { en, ru, de };
//     ENUM_NAMES(Lang, en, ru, de)                 // after the enum, in the same namespace
//
// If a name can't be a C++ identifier, put it in brackets with its member: ENUM_NAMES(Sort, ("auto", automatic), byHand).
//
//     EnumName(Lang::ru)          → "ru"           (a value without a name: its number)
//     EnumValue<Lang>("de")       → Lang::de       (an unknown name: nullopt)
//     EnumValues<Lang>()          → all values, in the order of the list
struct EnumRow {
    std::string_view name;
    int64_t value;
};

// Whether the enum has a member with this value. The compiler writes "Lang::ru" for a member and "(Lang)3" for other values.
template<auto value> consteval bool IsMember() {
    constexpr std::string_view text = __PRETTY_FUNCTION__;
    const char last = text[text.rfind(')') + 1];
    return last != '-' && (last < '0' || last > '9');
}

#define ENUM_NAMES(Enum, ...)                                                                                                      \
    constexpr std::span<const EnumRow> EnumRowsOf(const Enum*) {                                                                   \
        static constexpr EnumRow rows[] = {FOR_EACH(ENUM_ROW, Enum, __VA_ARGS__)};                                                 \
        static_assert(!IsMember<static_cast<Enum>(std::ranges::max(rows, {}, &EnumRow::value).value + 1)>(), "a name is missing"); \
        return rows;                                                                                                               \
    }
#define ENUM_ROW(Enum, item) IF_PAIR(item, ENUM_RENAMED, ENUM_PLAIN)(Enum, item)
#define ENUM_PLAIN(Enum, member) EnumRow{#member, static_cast<int64_t>(Enum::member)},
#define ENUM_RENAMED(Enum, pair) ENUM_RENAMED_(Enum, ENUM_UNPACK pair)
#define ENUM_RENAMED_(...) ENUM_RENAMED__(__VA_ARGS__)
#define ENUM_RENAMED__(Enum, text, member) EnumRow{text, static_cast<int64_t>(Enum::member)},
#define ENUM_UNPACK(...) __VA_ARGS__

template<class E> concept NamedEnum = std::is_enum_v<E> && requires { EnumRowsOf(static_cast<const E*>(nullptr)); };

template<NamedEnum E> constexpr std::span<const EnumRow> EnumRows() { return EnumRowsOf(static_cast<const E*>(nullptr)); }

template<NamedEnum E> constexpr std::optional<E> EnumValue(std::string_view name) {
    for (auto& row : EnumRows<E>())
        if (row.name == name) return static_cast<E>(row.value);
    return std::nullopt;
}

// Returns the value's name from the table; empty if it has none.
template<NamedEnum E> constexpr std::string_view FindEnumName(E value) {
    for (auto& row : EnumRows<E>())
        if (row.value == static_cast<int64_t>(value)) return row.name;
    return {};
}

template<NamedEnum E> std::string EnumName(E value) {
    std::string_view name = FindEnumName(value);
    return name.empty() ? std::to_string(static_cast<int64_t>(value)) : std::string(name);
}

template<NamedEnum E> constexpr auto EnumValues() {
    constexpr auto rows = EnumRows<E>();
    std::array<E, rows.size()> values{};
    for (size_t i = 0; i < rows.size(); ++i) values[i] = static_cast<E>(rows[i].value);
    return values;
}
