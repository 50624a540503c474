#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>
#include "engine/Errors.h"

// A piece of JSON as a tree: null, a bool, a number, a text, a list or an object whose members keep their order.
//
//     JsonValue level = JsonValue::Parse(text, "levels/1.json");
//     if (const JsonValue* seed = level.Find("seed")) …
//     for (auto& [name, value] : level.Members()) …
//
// Each value remembers its place in the text, so that errors in a file can be reported with line and column.
class JsonValue {
public:
    using Member = std::pair<std::string, JsonValue>;

    JsonValue() {} // null; with "= default", Member wouldn't be default-constructible
    JsonValue(bool value) : value(value) {}
    JsonValue(double value) : value(value) {}
    JsonValue(float value); // 0.1f becomes 0.1, not 0.10000000149011612
    template<class T> requires(std::is_integral_v<T> && !std::is_same_v<T, bool>) JsonValue(T value) : value(static_cast<int64_t>(value)) {}
    JsonValue(std::string value) : value(std::move(value)) {}
    JsonValue(std::string_view value) : value(std::string(value)) {}
    JsonValue(const char* value) : value(std::string(value)) {}
    static JsonValue Array(std::vector<JsonValue> items = {});
    static JsonValue Object(std::vector<Member> members = {});

    // `relaxed` also allows comments (// to the end of the line) and a comma before a closing bracket, as in the game's own files.
    enum class Dialect { strict, relaxed };
    // Throws a JsonError "file:line:column: what is wrong".
    static JsonValue Parse(std::string_view text, std::string_view file = "", Dialect dialect = Dialect::strict);
    std::string ToText() const; // returns compact text, without spaces and line breaks
    std::string ToIndentedText() const;

    bool IsNull() const { return value.index() == 0; }
    bool IsBool() const { return std::holds_alternative<bool>(value); }
    bool IsInteger() const { return std::holds_alternative<int64_t>(value); }
    bool IsNumber() const { return IsInteger() || std::holds_alternative<double>(value); }
    bool IsText() const { return std::holds_alternative<std::string>(value); }
    bool IsArray() const { return std::holds_alternative<std::vector<JsonValue>>(value); }
    bool IsObject() const { return std::holds_alternative<std::vector<Member>>(value); }
    std::string_view KindName() const; // type of the value for error messages, such as "a list"

    // Return the value; throw a JsonError if it is of another type.
    bool Bool() const;
    int64_t Integer() const;
    double Number() const;
    const std::string& Text() const;
    const std::vector<JsonValue>& Items() const;
    std::vector<JsonValue>& Items();
    const std::vector<Member>& Members() const;
    std::vector<Member>& Members();

    const JsonValue* Find(std::string_view name) const; // nullptr if the member is missing or this isn't an object
    JsonValue* Find(std::string_view name);
    JsonValue& operator[](std::string_view name);             // a missing member is added, as null
    const JsonValue& operator[](std::string_view name) const; // returns null for a missing member
    bool Remove(std::string_view name);

    // Compares contents: the order of members doesn't matter, and 1 equals 1.0.
    friend bool operator==(const JsonValue& a, const JsonValue& b);

    int line = 0, column = 0;  // place in the text, counted from 1; 0 if there was no text
    int file = 0;              // number of the file that contains the value; see FileName
    std::string Place() const; // "levels/1.json:12:7: ", empty if it wasn't read from a text
    static const std::string& FileName(int file);

private:
    std::variant<std::monostate, bool, int64_t, double, std::string, std::vector<JsonValue>, std::vector<Member>> value;
};

[[noreturn]] void FailJson(const JsonValue& json, const std::string& reason); // throws a JsonError with the value's place

// Any JSON, as text. Empty means null.
struct JsonRaw {
    std::string text;
    friend bool operator==(const JsonRaw&, const JsonRaw&) = default;
};
