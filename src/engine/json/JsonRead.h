#pragma once
#include <charconv>
#include <cmath>
#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <vector>
#include <fmt/format.h>
#include "engine/Enums.h"
#include "engine/Fields.h"
#include "engine/Math.h"
#include "engine/TypeName.h"
#include "engine/json/JsonTypes.h"
#include "engine/json/JsonValue.h"

// Reads a JSON tree into a record that lists its FIELDS, or into a list, a map, an enum …:
//
//     ReadJson(JsonValue::Parse(text), row);               // throws JsonError "file:line:column: what is wrong"
//
// engine/json/Json.h reads a text without making a tree of it first. Both use JsonReader, so the same rules apply to them.
template<class T> void ReadJson(const JsonValue& json, T& value);

// A type with its own JSON format defines a function ReadOwnJson next to it. This function also receives nulls.
template<class T> concept HasOwnJson = requires(const JsonValue& json, T& value) { ReadOwnJson(json, value); };
void ReadOwnJson(const JsonValue& json, Vec2& value);  // [x, y], or one number for both
void ReadOwnJson(const JsonValue& json, Vec3& value);  // [x, y], [x, y, z], or one number for all
void ReadOwnJson(const JsonValue& json, Color& value); // "#rrggbb", "#rrggbbaa", or a name of the style sheet

// A std::optional or a smart pointer.
template<class T> concept JsonOptional = requires(T& t) {
    *t;
    t.reset();
} && requires(T& t) { static_cast<bool>(t); };
template<class T> concept JsonMap = requires(T& t) {
    typename T::mapped_type;
    t.clear();
};

// Reads JSON into C++ values. Source is a JsonTreeSource (below) or a JsonTextSource.
template<class Source> class JsonReader {
public:
    explicit JsonReader(const Source& source) : source(source) {}

    template<class T> void Value(T& value) {
        if constexpr (std::is_same_v<T, JsonValue>) value = source.Tree();
        else if constexpr (std::is_same_v<T, JsonRaw>) value.text = source.Raw();
        else if constexpr (HasOwnJson<T>) ReadOwnJson(source.Tree(), value);
        else if constexpr (JsonOptional<T>) Optional(value);
        else if (source.TakeNull()) return; // treated like an absent member: the record keeps its default
        else if constexpr (std::is_same_v<T, bool>) value = source.Bool();
        else if constexpr (std::is_enum_v<T>) Enum(value);
        else if constexpr (std::is_integral_v<T>) Whole(value);
        else if constexpr (std::is_floating_point_v<T>) source.Float(value);
        else if constexpr (requires { T::TryParse(source.Digits(), value); }) Exact(value);
        else if constexpr (HasFields<T>) Record(value);
        else if constexpr (std::is_same_v<T, std::string>) Text(value);
        else if constexpr (JsonMap<T>) Map(value);
        else if constexpr (requires { std::tuple_size<T>::value; }) Array(value);
        else List(value);
    }

    Source source;

private:
    using Place = decltype(Source::at);
    [[noreturn]] void Fail(Place place, const std::string& reason) {
        source.at = place;
        source.Fail(reason);
    }

    // 2.0 becomes 2. A number that doesn't fit is an error, it never wraps around.
    template<class T> void Whole(T& value) {
        const Place place = source.at;
        int64_t whole = 0;
        double number = 0;
        bool fits = source.Number(whole, number);
        if (!fits) {
            if (number != std::floor(number)) Fail(place, "a whole number was expected");
            fits = std::abs(number) < 0x1p63;
            if (fits) whole = static_cast<int64_t>(number);
        }
        if (!fits || !std::in_range<T>(whole)) Fail(place, "a number doesn't fit here");
        value = static_cast<T>(whole);
    }
    template<class T> void Exact(T& value) { // for types that parse the digits themselves, such as Decimal
        const Place place = source.at;
        if (!T::TryParse(source.Digits(), value)) Fail(place, "a number is out of range");
    }
    void Text(std::string& value) {
        const std::string_view text = source.Text(value); // if the text had escapes, it is already in `value`
        if (text.data() != value.data()) value = text;
    }

    // An enum is stored as a name or as a number, also in the keys of a map. Numbers without a name are accepted, too.
    template<class T> void Enum(T& value) {
        if (!source.IsText()) {
            std::underlying_type_t<T> number{};
            Whole(number);
            value = static_cast<T>(number);
            return;
        }
        const Place place = source.at;
        std::string store;
        const std::string_view name = source.Text(store);
        if (!Named(name, value)) Fail(place, fmt::format("\"{}\" is no {}", name, TypeName<T>()));
    }
    template<class T> static bool Named(std::string_view name, T& value) {
        if constexpr (NamedEnum<T>)
            if (const auto named = EnumValue<T>(name)) {
                value = *named;
                return true;
            }
        return false;
    }
    template<class K> K Key(std::string_view name) {
        K key{};
        if constexpr (std::is_enum_v<K>) {
            if (!Named(name, key)) key = static_cast<K>(Key<std::underlying_type_t<K>>(name));
        } else if constexpr (std::is_integral_v<K>) {
            const char* end = name.data() + name.size();
            const auto [next, error] = std::from_chars(name.data(), end, key);
            if (error != std::errc() || next != end) source.Fail("a whole number was expected as the name");
        } else {
            key = K(name);
        }
        return key;
    }

    // Unknown members are ignored.
    template<class T> void Record(T& value) {
        auto members = source.Members();
        bool more = source.Next(members);
        // If the members are in the order of FIELDS, one pass of this loop reads them all.
        while (more) {
            bool known = false;
            T::EachField(value, [&](const FieldKey& key, auto& member) {
                if (!more || key.name != members.name) return;
                Value(member);
                known = true;
                more = source.Next(members);
            });
            if (known) continue;
            source.Skip();
            more = source.Next(members);
        }
    }

    template<class T> void Optional(T& value) {
        if (source.TakeNull()) value.reset();
        else if constexpr (requires { value.emplace(); }) Value(value.emplace());
        else Pointer(value);
    }
    template<class T> void Pointer(T& pointer) {
        using Base = typename T::element_type;
        auto read = [&]<class Type>(Type*) {
            auto made = std::make_unique<Type>();
            Value(*made);
            pointer = std::move(made);
        };
        if constexpr (HasJsonTypes<Base>) {
            if (const std::string name = TypeAhead(); !name.empty()) {
                bool known = false;
                EachJsonType(static_cast<const Base*>(nullptr), [&](auto* type, const char* listed) {
                    if (name != listed) return;
                    known = true;
                    read(type);
                });
                if (!known) source.Fail(fmt::format("\"$type\" can't be \"{}\" here", name));
                return;
            }
        }
        if constexpr (std::is_abstract_v<Base>) source.Fail("\"$type\" is missing");
        else read(static_cast<Base*>(nullptr));
    }
    std::string TypeAhead() { // returns the member "$type", but doesn't move the source
        const Place place = source.at;
        std::string type;
        for (auto members = source.Members(); source.Next(members);)
            if (members.name == "$type" && source.IsText()) Text(type);
            else source.Skip();
        source.at = place;
        return type;
    }

    template<class T> void Map(T& map) {
        using K = typename T::key_type;
        using V = typename T::mapped_type;
        // Entries are collected first: adding them one by one to a map that searches linearly would take forever on a huge text.
        std::vector<std::pair<K, V>> entries;
        if constexpr (requires { T::isPairList; }) { // [{"Key": 1, "Value": 2.5}, …]
            if (!source.IsArray()) source.Fail("Expected array when deserializing Dictionary.");
            for (auto items = source.Items(); source.Next(items);) {
                if (!source.IsObject()) {
                    source.Skip();
                    continue;
                }
                auto& [key, value] = entries.emplace_back();
                for (auto members = source.Members(); source.Next(members);)
                    if (members.name == "Key") Value(key);
                    else if (members.name == "Value") Value(value);
                    else source.Skip();
            }
        } else {
            for (auto members = source.Members(); source.Next(members);) Value(entries.emplace_back(Key<K>(members.name), V()).second);
        }
        if constexpr (requires { T::FromEntries(std::move(entries)); }) {
            map = T::FromEntries(std::move(entries));
        } else {
            map.clear();
            for (auto& [key, value] : entries) map[key] = std::move(value);
        }
    }

    template<class T> void Array(T& array) { // std::array
        const Place place = source.at;
        size_t count = 0;
        for (auto items = source.Items(); source.Next(items); ++count)
            if (count < array.size()) Value(array[count]);
            else source.Skip();
        if (count != array.size()) Fail(place, fmt::format("{} values were expected, not {}", array.size(), count));
    }
    template<class T> void List(T& list) {
        list.clear();
        for (auto items = source.Items(); source.Next(items);) {
            typename T::value_type item{};
            Value(item);
            list.push_back(std::move(item));
        }
    }
};

// A tree as the source of a JsonReader. The functions are those of JsonTextSource.
class JsonTreeSource {
public:
    explicit JsonTreeSource(const JsonValue& json) : at(&json) {}
    [[noreturn]] void Fail(const std::string& reason) const { FailJson(*at, reason); }

    bool IsText() const { return at->IsText(); }
    bool IsArray() const { return at->IsArray(); }
    bool IsObject() const { return at->IsObject(); }
    bool TakeNull() const { return at->IsNull(); }
    bool Bool() const { return at->Bool(); }
    std::string_view Text(std::string&) const { return at->Text(); }
    std::string Digits() const { return at->Number(), at->ToText(); } // Number throws if the value is of another type
    bool Number(int64_t& whole, double& number) const {
        if (at->IsInteger()) whole = at->Integer();
        else number = at->Number();
        return at->IsInteger();
    }
    template<class T> void Float(T& value) const {
        value = static_cast<T>(at->Number());
        if (!std::isfinite(value)) Fail("a number is out of range");
    }
    const JsonValue& Tree() const { return *at; }
    std::string Raw() const { return at->ToText(); }
    void Skip() const {}

    struct Entries {
        const JsonValue* parent;
        size_t next = 0;
        std::string_view name = {};
    };
    Entries Items() const { return at->Items(), Entries{at}; }
    Entries Members() const { return at->Members(), Entries{at}; }
    bool Next(Entries& entries);

    const JsonValue* at;
};

template<class T> void ReadJson(const JsonValue& json, T& value) { JsonReader(JsonTreeSource(json)).Value(value); }
