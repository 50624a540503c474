#include "foundation/text/Csv.h"
#include <algorithm>

CsvParser::CsvParser(std::string_view text, char delimiter, char qualifier) : text(text), delimiter(delimiter), qualifier(qualifier) {
    if (text.starts_with("\xEF\xBB\xBF")) at = 3; // skips the byte order mark that spreadsheets write
}

// Length in bytes of the whitespace character at the front, 0 if there is none.
static size_t BlankLength(std::string_view text) {
    const auto c = static_cast<unsigned char>(text[0]);
    if (c < 0x80) return c == ' ' || (c >= '\t' && c <= '\r') ? 1 : 0;
    static constexpr std::string_view wide[] = {"\u0085", "\u00A0", "\u1680", "\u2000", "\u2001", "\u2002", "\u2003",
                                                "\u2004", "\u2005", "\u2006", "\u2007", "\u2008", "\u2009", "\u200A",
                                                "\u2028", "\u2029", "\u202F", "\u205F", "\u3000"};
    for (std::string_view blank : wide)
        if (text.starts_with(blank)) return blank.size();
    return 0;
}

// Reads the text between two qualifiers, which may contain line breaks. A double qualifier in it stands for a single one.
static std::string ReadQuoted(std::string_view text, size_t& at, char qualifier) {
    std::string quoted;
    for (++at; at < text.size(); ++at) {
        if (text[at] == qualifier && !text.substr(++at).starts_with(qualifier)) break;
        quoted += text[at];
    }
    return quoted;
}

bool CsvParser::Next(Record& record) {
    record.clear();
    std::string field;
    while (at < text.size()) {
        const char c = text[at];
        if (const size_t lineBreak = c == '\n' ? 1 : text.substr(at, 2) == "\r\n" ? 2 : 0) {
            at += lineBreak;
            if (!record.empty() || !field.empty()) break;
        } else if (c == delimiter) {
            ++at;
            record.push_back(std::exchange(field, ""));
        } else if (field.empty() && c == qualifier) {
            field = ReadQuoted(text, at, qualifier);
        } else if (const size_t blank = field.empty() ? BlankLength(text.substr(at)) : 0) {
            at += blank;
        } else {
            field += c;
            ++at;
        }
    }
    if (record.empty() && field.empty()) return false;
    record.push_back(std::move(field));
    return true;
}

std::vector<CsvParser::Record> CsvParser::Parse(std::string_view text, char delimiter, char qualifier) {
    std::vector<Record> records;
    CsvParser parser(text, delimiter, qualifier);
    for (Record record; parser.Next(record);) records.push_back(std::move(record));
    return records;
}

CsvTable::CsvTable(std::string content, std::string fileName, std::vector<std::string_view> wanted, std::optional<int> key)
    : text(std::move(content)),
      csvFileName(std::move(fileName)),
      columns(std::move(wanted)),
      key(key),
      parser(text) {
    CsvParser::Record head;
    if (!parser.Next(head)) throw InvalidOperationError(fmt::format("No header in file {}", csvFileName));
    for (std::string_view column : columns) {
        auto found = std::ranges::find(head, column);
        if (found == head.end()) throw InvalidOperationError(fmt::format("No column \"{}\" in file {}", column, csvFileName));
        fields.push_back(static_cast<int>(found - head.begin()));
    }
}

const std::string& CsvTable::Get(int column) const {
    const auto field = static_cast<size_t>(fields.at(static_cast<size_t>(column)));
    if (field >= record.size())
        throw OutOfRangeError(fmt::format("A row in file {} is too short: it has no cell for {}", csvFileName, columns[column]));
    return record[field];
}

std::string CsvTable::FormatErrorEnding() const {
    return key ? fmt::format("{} in file {}", Get(*key), csvFileName) : fmt::format("in file {}", csvFileName);
}
