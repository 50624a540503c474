#include "engine/JsonValue.h"
#include <algorithm>
#include <charconv>
#include <fmt/format.h>
#include "engine/JsonText.h"
#include "engine/NumberText.h"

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

namespace {

class Parser {
public:
    Parser(std::string_view text, std::string_view file, JsonValue::Dialect dialect)
        : at(text.data()),
          start(text.data()),
          end(text.data() + text.size()),
          file(NumberOfFile(file)),
          relaxed(dialect == JsonValue::Dialect::relaxed) {}

    JsonValue Document() {
        try {
            JsonValue value = Value(0);
            Space();
            if (at != end) throw "text behind the end";
            return value;
        } catch (const char* reason) {
            JsonValue here;
            std::tie(here.line, here.column) = PlaceOf(at);
            here.file = file;
            throw JsonError(here.Place() + reason);
        }
    }

private:
    static constexpr int deepest = 200;

    std::pair<int, int> PlaceOf(const char* place) {
        // Values are read in the order of the text, so lines are counted on from the previous place.
        if (place < countedTo) {
            countedTo = lineStart = start;
            line = 1;
        }
        for (; countedTo < place; ++countedTo)
            if (*countedTo == '\n') {
                ++line;
                lineStart = countedTo + 1;
            }
        return {line, static_cast<int>(place - lineStart) + 1};
    }

    void Space() {
        for (;;) {
            while (at < end && (*at == ' ' || *at == '\n' || *at == '\t' || *at == '\r')) ++at;
            if (!relaxed || end - at < 2 || at[0] != '/' || at[1] != '/') return;
            while (at < end && *at != '\n') ++at;
        }
    }
    bool Take(char c) {
        Space();
        if (at == end || *at != c) return false;
        ++at;
        return true;
    }
    bool TakeWord(std::string_view word) {
        if (static_cast<size_t>(end - at) < word.size() || std::string_view(at, word.size()) != word) return false;
        at += word.size();
        return true;
    }

    JsonValue Value(int depth) {
        if (depth > deepest) throw "nested too deeply";
        Space();
        if (at == end) throw "a value was expected, but the text ends";
        auto place = PlaceOf(at);
        JsonValue value = Take('{') ? Members(depth) : Take('[') ? Items(depth) : Single();
        std::tie(value.line, value.column) = place;
        value.file = file;
        return value;
    }
    JsonValue Single() {
        std::string store;
        if (Take('"')) return JsonValue(JsonText::ReadText(at, end, store));
        if (TakeWord("true")) return JsonValue(true);
        if (TakeWord("false")) return JsonValue(false);
        if (TakeWord("null")) return JsonValue();
        int64_t integer;
        double number;
        return JsonText::ReadNumber(at, end, integer, number) ? JsonValue(integer) : JsonValue(number);
    }
    JsonValue Items(int depth) {
        std::vector<JsonValue> items;
        if (Take(']')) return JsonValue::Array();
        do {
            if (relaxed && Take(']')) return JsonValue::Array(std::move(items));
            items.push_back(Value(depth + 1));
        } while (Take(','));
        if (!Take(']')) throw "a comma or ] was expected";
        return JsonValue::Array(std::move(items));
    }
    JsonValue Members(int depth) {
        std::vector<JsonValue::Member> members;
        if (Take('}')) return JsonValue::Object();
        do {
            if (relaxed && Take('}')) return JsonValue::Object(std::move(members));
            if (!Take('"')) throw "a name in quotes was expected";
            std::string store, name(JsonText::ReadText(at, end, store));
            if (!Take(':')) throw "a colon was expected";
            members.emplace_back(std::move(name), Value(depth + 1));
        } while (Take(','));
        if (!Take('}')) throw "a comma or } was expected";
        return JsonValue::Object(std::move(members));
    }

    const char *at, *start, *end;
    const char *countedTo = start, *lineStart = start;
    int line = 1;
    int file;
    bool relaxed;
};

}

JsonValue JsonValue::Parse(std::string_view text, std::string_view file, Dialect dialect) {
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
    return Parser(text, file, dialect).Document();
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

std::string_view JsonValue::KindName() const {
    static constexpr std::string_view names[] = {"null", "a bool", "a number", "a number", "a text", "a list", "an object"};
    return names[value.index()];
}

template<class T, class Value> static auto& Expect(Value& value, const JsonValue& self, const char* what) {
    if (auto* held = std::get_if<T>(&value)) return *held;
    throw JsonError(fmt::format("{}{} was expected, not {}", self.Place(), what, self.KindName()));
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
