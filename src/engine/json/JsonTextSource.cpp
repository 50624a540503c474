#include "engine/json/JsonTextSource.h"
#include <charconv>
#include <tuple>
#include "engine/json/JsonText.h"

JsonTextSource::JsonTextSource(std::string_view text, int file, JsonValue::Dialect dialect)
    : at(text.data() + (text.starts_with("\xEF\xBB\xBF") ? 3 : 0)),
      start(at),
      end(text.data() + text.size()),
      file(file),
      relaxed(dialect == JsonValue::Dialect::relaxed) {}

void JsonTextSource::End() {
    Space();
    if (at != end) Fail("there is text after the end");
}

std::pair<int, int> JsonTextSource::LineAndColumn() {
    if (at < countedTo) {
        countedTo = lineStart = start;
        line = 1;
    }
    for (; countedTo < at; ++countedTo)
        if (*countedTo == '\n') {
            ++line;
            lineStart = countedTo + 1;
        }
    return {line, static_cast<int>(at - lineStart) + 1};
}

void JsonTextSource::Fail(const std::string& reason) {
    JsonValue here;
    std::tie(here.line, here.column) = LineAndColumn();
    here.file = file;
    FailJson(here, reason);
}

bool JsonTextSource::TakeWord(std::string_view word) {
    if (!std::string_view(at, end).starts_with(word)) return false;
    at += word.size();
    return true;
}

bool JsonTextSource::Bool() {
    Space();
    if (TakeWord("true")) return true;
    if (TakeWord("false")) return false;
    return Tree().Bool(); // throws, because the value isn't a bool
}

// ---- texts

static bool IsPlain(unsigned char c) { return c >= 0x20 && c < 0x80 && c != '"' && c != '\\'; }

std::string_view JsonTextSource::Text(std::string& store) {
    if (!Take('"')) Tree().Text(); // throws, because the value isn't a text
    const char* from = at;         // start of the part that hasn't been copied to `store` yet
    bool copied = false;
    auto copy = [&] {
        if (!copied) store.clear();
        copied = true;
        store.append(from, at);
    };
    for (;;) {
        const char* next = at; // a local variable, because changing the member `at` is slow
        while (next < end && IsPlain(*next)) ++next;
        at = next;
        if (at == end) Fail("text is not closed");
        if (*at == '"') {
            if (copied) copy();
            const std::string_view text = copied ? std::string_view(store) : std::string_view(from, at);
            ++at;
            return text;
        }
        if (*at == '\\') {
            copy();
            ++at;
            Escape(store);
            from = at;
        } else if (static_cast<unsigned char>(*at) < 0x20) {
            Fail("a text contains a control character");
        } else if (const int length = JsonText::Utf8Length(at, end)) {
            at += length;
        } else {
            copy();
            store += "\xEF\xBF\xBD";
            from = ++at;
        }
    }
}

static void AppendUtf8(std::string& out, uint32_t c) {
    if (c < 0x80) {
        out += static_cast<char>(c);
        return;
    }
    const int more = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3; // bytes after the first one, with 6 bits each
    out += static_cast<char>(0xFF00 >> (more + 1) | c >> 6 * more);
    for (int i = more - 1; i >= 0; --i) out += static_cast<char>(0x80 | (c >> 6 * i & 0x3F));
}

void JsonTextSource::Escape(std::string& store) {
    if (at == end) Fail("text is not closed");
    static constexpr std::string_view letters = "\"\\/ntrbf", meanings = "\"\\/\n\t\r\b\f";
    if (const size_t known = letters.find(*at); known != letters.npos) {
        store += meanings[known];
        ++at;
        return;
    }
    if (*at != 'u') Fail("unknown escape");
    ++at;
    uint32_t c = Hex4();
    if (c >= 0xD800 && c < 0xDC00 && std::string_view(at, end).starts_with("\\u")) {
        const char* second = at;
        at += 2;
        const uint32_t low = Hex4();
        if (low >= 0xDC00 && low < 0xE000) c = 0x10000 + ((c - 0xD800) << 10) + (low - 0xDC00);
        else at = second;
    }
    AppendUtf8(store, c >= 0xD800 && c < 0xE000 ? 0xFFFD : c); // replaces a single half of a surrogate pair
}

uint32_t JsonTextSource::Hex4() {
    uint32_t value = 0;
    if (end - at < 4 || std::from_chars(at, at + 4, value, 16).ptr != at + 4) Fail("an escape needs four hexadecimal digits");
    at += 4;
    return value;
}

// ---- numbers

static bool IsDigit(char c) { return c >= '0' && c <= '9'; }

std::string_view JsonTextSource::Digits() {
    Space();
    if (at == end || (*at != '-' && !IsDigit(*at))) Tree().Number(); // throws, because the value isn't a number
    const char *from = at, *next = at;
    auto digits = [&] {
        at = next;
        while (next < end && IsDigit(*next)) ++next;
        if (next == at) Fail("a digit was expected");
    };
    if (*next == '-') ++next;
    if (end - next >= 2 && *next == '0' && IsDigit(next[1])) Fail("a number can't begin with 0");
    digits();
    if (next < end && *next == '.') {
        ++next;
        digits();
    }
    if (next < end && (*next == 'e' || *next == 'E')) {
        ++next;
        if (next < end && (*next == '+' || *next == '-')) ++next;
        digits();
    }
    at = next;
    return {from, at};
}

bool JsonTextSource::Number(int64_t& whole, double& number) {
    const std::string_view digits = Digits();
    const char* last = digits.data() + digits.size();
    const auto [next, error] = std::from_chars(digits.data(), last, whole);
    if (error == std::errc() && next == last) return true;
    if (!NumberText::Read(digits, number)) Fail("a number is out of range");
    return false;
}

// ---- lists and objects

JsonTextSource::Entries JsonTextSource::Items() {
    if (!Take('[')) Tree().Items(); // throws, because the value isn't a list
    return {']'};
}
JsonTextSource::Entries JsonTextSource::Members() {
    if (!Take('{')) Tree().Members(); // throws, because the value isn't an object
    return {'}'};
}

bool JsonTextSource::Next(Entries& entries) {
    if (!entries.begun && ++depth > 200) Fail("nested too deeply");
    const bool more = entries.begun ? Take(',') && !(relaxed && Begins(entries.close)) : !Begins(entries.close);
    entries.begun = true;
    if (!more) {
        if (!Take(entries.close)) Fail(std::string("a comma or ") + entries.close + " was expected");
        --depth;
    } else if (entries.close == '}') {
        if (!IsText()) Fail("a name in quotes was expected");
        entries.name = Text(entries.store);
        if (!Take(':')) Fail("a colon was expected");
        Space();
    }
    return more;
}

// ---- values of any type

JsonValue JsonTextSource::Tree() {
    Space();
    const auto place = LineAndColumn();
    JsonValue value;
    if (IsObject()) {
        std::vector<JsonValue::Member> members;
        for (Entries object = Members(); Next(object);) members.emplace_back(object.name, Tree());
        value = JsonValue::Object(std::move(members));
    } else if (IsArray()) {
        std::vector<JsonValue> items;
        for (Entries list = Items(); Next(list);) items.push_back(Tree());
        value = JsonValue::Array(std::move(items));
    } else if (IsText()) {
        std::string store;
        value = Text(store);
    } else if (at < end && (*at == '-' || IsDigit(*at))) {
        int64_t whole;
        double number;
        value = Number(whole, number) ? JsonValue(whole) : JsonValue(number);
    } else if (TakeWord("true")) {
        value = true;
    } else if (TakeWord("false")) {
        value = false;
    } else if (!TakeWord("null")) {
        Fail(at == end ? "a value was expected, but the text ends" : "a value was expected");
    }
    std::tie(value.line, value.column) = place;
    value.file = file;
    return value;
}

void JsonTextSource::Skip() {
    if (IsObject() || IsArray()) {
        for (Entries list = IsObject() ? Members() : Items(); Next(list);) Skip();
    } else if (IsText()) {
        std::string store;
        Text(store);
    } else if (!TakeWord("null") && !TakeWord("true") && !TakeWord("false")) {
        Digits();
    }
}

std::string JsonTextSource::Raw() {
    Space();
    const char* from = at;
    Skip();
    const std::string_view text(from, at);
    return std::string(JsonText::IsUtf8(text) ? text : JsonValue::Parse(text).ToText());
}
