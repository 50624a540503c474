#include "foundation/JsonRecord.h"

JsonScanner::JsonScanner(std::string_view text) : at(text.data()), end(text.data() + text.size()), start(text.data()) {
    if (text.starts_with("\xEF\xBB\xBF")) at += 3;
}

void JsonScanner::Fail(const std::string& reason) const {
    const char* lineStart = start;
    int line = 1;
    for (const char* p = start; p < at; ++p)
        if (*p == '\n') {
            ++line;
            lineStart = p + 1;
        }
    throw JsonError(fmt::format("{}:{}: {}", line, at - lineStart + 1, reason));
}

bool JsonScanner::TakeWord(std::string_view word) {
    if (static_cast<size_t>(end - at) < word.size() || std::string_view(at, word.size()) != word) return false;
    at += word.size();
    return true;
}

bool JsonScanner::Bool() {
    if (TakeWord("true")) return true;
    if (TakeWord("false")) return false;
    throw "true or false was expected";
}

std::string_view JsonScanner::Skip() {
    Space();
    const char* from = at;
    std::string store;
    if (Take('{')) {
        Depth inner(depth);
        if (!Take('}')) {
            do Name(store), Skip();
            while (Take(','));
            Need('}', "a comma or } was expected");
        }
    } else if (Take('[')) {
        Depth inner(depth);
        if (!Take(']')) {
            do Skip();
            while (Take(','));
            Need(']', "a comma or ] was expected");
        }
    } else if (Take('"')) {
        JsonText::ReadText(at, end, store);
    } else if (!TakeWord("true") && !TakeWord("false") && !TakeWord("null")) {
        Number();
    }
    return {from, static_cast<size_t>(at - from)};
}

void JsonScanner::End() {
    Space();
    if (at != end) throw "text behind the end";
}

JSON_RECORD(std::string)
JSON_RECORD(JsonValue)
