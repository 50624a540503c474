#include "engine/json/JsonValue.h"
#include <algorithm>
#include <charconv>
#include <fmt/format.h>
#include "engine/NumberText.h"
#include "engine/json/JsonText.h"
#include "engine/json/JsonTextSource.h"

JsonValue::JsonValue(float number) {
    char text[32];
    double shortest = number;
    NumberText::Read({text, std::to_chars(text, text + sizeof text, number).ptr}, shortest);
    value = shortest;
}
JsonValue JsonValue::Array(std::vector<JsonValue> items) {
    JsonValue array;
    array.value = std::move(items);
    return array;
}
JsonValue JsonValue::Object(std::vector<Member> members) {
    JsonValue object;
    object.value = std::move(members);
    return object;
}

// ---- reading

static std::vector<std::string>& FileNames() {
    static std::vector<std::string> names = {""};
    return names;
}
const std::string& JsonValue::FileName(int file) { return FileNames()[static_cast<size_t>(file)]; }

static int NumberOfFile(std::string_view name) {
    auto& names = FileNames();
    auto found = std::ranges::find(names, name);
    if (found == names.end()) found = names.insert(names.end(), std::string(name));
    return static_cast<int>(found - names.begin());
}

JsonValue JsonValue::Parse(std::string_view text, std::string_view file, Dialect dialect) {
    JsonTextSource source(text, NumberOfFile(file), dialect);
    JsonValue value = source.Tree();
    source.End();
    return value;
}

// ---- writing

static void Append(std::string& out, const JsonValue& value, int indent) {
    auto newLine = [&](int depth) {
        if (indent >= 0) {
            out += '\n';
            out.append(static_cast<size_t>(depth) * 2, ' ');
        }
    };
    auto list = [&](char open, char close, const auto& items, auto&& one) {
        out += open;
        bool first = true;
        for (auto& item : items) {
            if (!std::exchange(first, false)) out += ',';
            newLine(indent + 1);
            one(item);
        }
        if (!first) newLine(indent);
        out += close;
    };
    const int inner = indent < 0 ? indent : indent + 1;
    if (value.IsNull()) out += "null";
    else if (value.IsBool()) out += value.Bool() ? "true" : "false";
    else if (value.IsInteger()) JsonText::AppendInteger(out, value.Integer());
    else if (value.IsNumber()) JsonText::AppendNumber(out, value.Number());
    else if (value.IsText()) JsonText::AppendText(out, value.Text());
    else if (value.IsArray()) list('[', ']', value.Items(), [&](const JsonValue& item) { Append(out, item, inner); });
    else
        list('{', '}', value.Members(), [&](const JsonValue::Member& member) {
            JsonText::AppendText(out, member.first);
            out += indent < 0 ? ":" : ": ";
            Append(out, member.second, inner);
        });
}
std::string JsonValue::ToText() const {
    std::string text;
    Append(text, *this, -1);
    return text;
}
std::string JsonValue::ToIndentedText() const {
    std::string text;
    Append(text, *this, 0);
    return text;
}

// ---- looking inside

std::string JsonValue::Place() const {
    if (!line) return "";
    return fmt::format("{}{}{}:{}: ", FileName(file), file ? ":" : "", line, column);
}

void FailJson(const JsonValue& json, const std::string& reason) { throw JsonError(json.Place() + reason); }

std::string_view JsonValue::KindName() const {
    static constexpr std::string_view names[] = {"null", "a bool", "a number", "a number", "a text", "a list", "an object"};
    return names[value.index()];
}

template<class T, class Value> static auto& Expect(Value& value, const JsonValue& self, const char* what) {
    if (auto* held = std::get_if<T>(&value)) return *held;
    FailJson(self, fmt::format("{} was expected, not {}", what, self.KindName()));
}
bool JsonValue::Bool() const { return Expect<bool>(value, *this, "true or false"); }
int64_t JsonValue::Integer() const { return Expect<int64_t>(value, *this, "a whole number"); }
double JsonValue::Number() const {
    return IsInteger() ? static_cast<double>(std::get<int64_t>(value)) : Expect<double>(value, *this, "a number");
}
const std::string& JsonValue::Text() const { return Expect<std::string>(value, *this, "a text"); }
const std::vector<JsonValue>& JsonValue::Items() const { return Expect<std::vector<JsonValue>>(value, *this, "a list"); }
std::vector<JsonValue>& JsonValue::Items() { return Expect<std::vector<JsonValue>>(value, *this, "a list"); }
const std::vector<JsonValue::Member>& JsonValue::Members() const { return Expect<std::vector<Member>>(value, *this, "an object"); }
std::vector<JsonValue::Member>& JsonValue::Members() { return Expect<std::vector<Member>>(value, *this, "an object"); }

const JsonValue* JsonValue::Find(std::string_view name) const {
    if (auto* members = std::get_if<std::vector<Member>>(&value))
        for (auto& member : *members)
            if (member.first == name) return &member.second;
    return nullptr;
}
JsonValue* JsonValue::Find(std::string_view name) { return const_cast<JsonValue*>(std::as_const(*this).Find(name)); }

JsonValue& JsonValue::operator[](std::string_view name) {
    if (JsonValue* there = Find(name)) return *there;
    return Members().emplace_back(std::string(name), JsonValue()).second;
}
const JsonValue& JsonValue::operator[](std::string_view name) const {
    static const JsonValue null;
    const JsonValue* there = Find(name);
    return there ? *there : null;
}
bool JsonValue::Remove(std::string_view name) {
    return IsObject() && std::erase_if(Members(), [&](const Member& member) { return member.first == name; }) > 0;
}

bool operator==(const JsonValue& a, const JsonValue& b) {
    if (a.IsNumber() && b.IsNumber()) return a.IsInteger() && b.IsInteger() ? a.Integer() == b.Integer() : a.Number() == b.Number();
    if (!a.IsObject() || !b.IsObject()) return a.value == b.value;
    if (a.Members().size() != b.Members().size()) return false;
    return std::ranges::all_of(a.Members(), [&](const JsonValue::Member& member) {
        const JsonValue* other = b.Find(member.first);
        return other && member.second == *other;
    });
}
