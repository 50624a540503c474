#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include "engine/NumberText.h"
#include "engine/json/JsonValue.h"

// Reads JSON text from front to back, for JsonReader (engine/json/JsonRead.h) and JsonValue::Parse. Each function reads one value and moves
// `at` past it. If the text is invalid there, or the value is of another type, it throws a JsonError "file:line:column: what is wrong".
class JsonTextSource {
public:
    explicit JsonTextSource(std::string_view text, int file = 0, JsonValue::Dialect dialect = JsonValue::Dialect::strict);
    void End();                                        // throws if anything but whitespace follows
    [[noreturn]] void Fail(const std::string& reason); // throws a JsonError with the line and column of `at`

    bool IsText() { return Begins('"'); }
    bool IsArray() { return Begins('['); }
    bool IsObject() { return Begins('{'); }
    bool TakeNull() { return Begins('n') && TakeWord("null"); } // if the value isn't null, returns false and doesn't move
    bool Bool();
    std::string_view Text(std::string& store); // a view of the source, or of `store` if it contained escapes
    std::string_view Digits();                 // the characters of a number, unchanged
    // Returns true if the number is an integer that fits into `whole`. Otherwise stores it in `number`.
    bool Number(int64_t& whole, double& number);
    template<class T> void Float(T& value) {
        if (!NumberText::Read(Digits(), value)) Fail("a number is out of range");
    }
    JsonValue Tree();  // reads a value of any type
    std::string Raw(); // returns the text of a value of any type, always valid UTF-8
    void Skip();       // skips a value of any type

    // Items of a list, members of an object:  for (auto members = source.Members(); source.Next(members);) … members.name …
    struct Entries {
        char close;
        bool begun = false;
        std::string_view name = {};
        std::string store = {};
    };
    Entries Items();
    Entries Members();
    bool Next(Entries& entries); // moves to the next value, which must then be read or skipped

    const char* at;

private:
    void Space() {
        for (;;) {
            while (at < end && (*at == ' ' || *at == '\n' || *at == '\t' || *at == '\r')) ++at;
            if (!relaxed || !std::string_view(at, end).starts_with("//")) return;
            while (at < end && *at != '\n') ++at;
        }
    }
    bool Begins(char c) {
        Space();
        return at < end && *at == c;
    }
    bool Take(char c) {
        if (!Begins(c)) return false;
        ++at;
        return true;
    }
    bool TakeWord(std::string_view word);
    void Escape(std::string& store);
    uint32_t Hex4();
    std::pair<int, int> LineAndColumn();

    const char *start, *end;
    const char *countedTo = start, *lineStart = start; // LineAndColumn has counted up to here, and continues here
    int line = 1, depth = 0;
    int file;
    bool relaxed;
};
