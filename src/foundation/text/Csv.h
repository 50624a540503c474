#pragma once
#include <iterator>
#include <optional>
#include <string>
#include <string_view>
#include <vector>
#include <fmt/format.h>
#include "engine/Enums.h"
#include "engine/Errors.h"
#include "engine/Fields.h"
#include "foundation/encoding/SecureBundle.h"
#include "foundation/text/ParseUtils.h"

// Tables in CSV format, whose first row names the columns. Columns may be in any order; those that aren't read are ignored.
//
// The game reads them into records that list their FIELDS. Errors name the place: "boosters.csv:3: price: …".
//
//     auto rows = ReadCsv<BoosterRow>(SecureBundle::ReadString("boosters.csv"), "boosters.csv");

// Splits a table's text into rows of fields. Quoted fields may contain commas and line breaks. Whitespace before a field and empty lines
// are skipped.
class CsvParser {
public:
    using Record = std::vector<std::string>;

    explicit CsvParser(std::string_view text, char delimiter = ',', char qualifier = '"'); // the text must outlive the parser
    bool Next(Record& record);                                                             // false at the end of the text
    static std::vector<Record> Parse(std::string_view text, char delimiter = ',', char qualifier = '"');

private:
    std::string_view text;
    size_t at = 0;
    char delimiter, qualifier;
};

// The part of CsvReader and ReadCsv that is the same for all types.
class CsvTable {
public:
    CsvTable(std::string text, std::string csvFileName, std::vector<std::string_view> columns, std::optional<int> key);
    CsvTable(const CsvTable&) = delete; // the parser refers to `text`

    bool Next() { return parser.Next(record); }
    const std::string& Get(int column) const;
    int GetInt(int column) const { return ParseUtils::ParseInt(Get(column)); }
    template<NamedEnum E> E GetEnum(int column) const {
        if (auto value = TextParser::Enum<E>(Get(column))) return *value;
        throw InvalidOperationError(fmt::format("Cannot parse {}: {}", columns[column], FormatErrorEnding()));
    }
    std::string FormatErrorEnding() const; // "BOMB in file boosters.csv", where BOMB is the row's key
    int GetField(int column) const { return fields[column]; }

private:
    std::string text, csvFileName;
    std::vector<std::string_view> columns;
    std::vector<int> fields; // index of each column in the file
    std::optional<int> key;
    CsvParser parser;
    CsvParser::Record record;
};

// The row that a reader has just read.
template<NamedEnum TField> class CsvRow {
public:
    explicit CsvRow(const CsvTable& table) : table(&table) {}
    const std::string& Get(TField field) const { return table->Get(static_cast<int>(field)); }
    const std::string& operator[](TField field) const { return Get(field); }
    int GetInt(TField field) const { return table->GetInt(static_cast<int>(field)); }
    template<NamedEnum E> E GetEnum(TField field) const { return table->template GetEnum<E>(static_cast<int>(field)); }
    std::string FormatErrorEnding() const { return table->FormatErrorEnding(); }

private:
    const CsvTable* table;
};

// Reads a table cell by cell. At present only its test uses it; the game uses ReadCsv.
//
//     auto reader = CsvReader<F>::ForSecureFile("boosters.csv", F::boosterId);                  // F: an enum with the columns' names
//     for (auto& row : reader.Read()) use(row.GetEnum<BoosterId>(F::boosterId), row.GetInt(F::requiresLevel));
template<NamedEnum TField> class CsvReader {
public:
    CsvReader(std::string text, std::string csvFileName, std::optional<TField> key = {})
        : table(std::move(text), std::move(csvFileName), Columns(), key ? std::optional(static_cast<int>(*key)) : std::nullopt) {}
    // key: the column whose value identifies a row in error messages
    static CsvReader ForSecureFile(const std::string& csvFileName, std::optional<TField> key = {}) {
        return CsvReader(SecureBundle::ReadString(csvFileName), csvFileName, key);
    }

    // Iterates over the remaining rows. A row is only valid until the next one is read.
    auto Read() { return Rows{table}; }
    int GetField(TField field) const { return table.GetField(static_cast<int>(field)); }

private:
    struct Rows {
        CsvTable& table;
        struct Iterator {
            CsvTable* table;
            CsvRow<TField> row;
            bool more;
            const CsvRow<TField>& operator*() const { return row; }
            Iterator& operator++() { return more = table->Next(), *this; }
            bool operator==(std::default_sentinel_t) const { return !more; }
        };
        Iterator begin() { return {&table, CsvRow<TField>(table), table.Next()}; }
        std::default_sentinel_t end() { return {}; }
    };
    static std::vector<std::string_view> Columns() {
        std::vector<std::string_view> columns(EnumRows<TField>().size());
        for (auto& row : EnumRows<TField>()) columns.at(static_cast<size_t>(row.value)) = row.name;
        return columns;
    }
    CsvTable table;
};

// Reads a cell into a member. An empty cell leaves an optional member empty.
template<class T> void ReadCsvCell(const CsvTable& table, int column, T& value) {
    const std::string& cell = table.Get(column);
    if constexpr (requires { value.has_value(); })
        if (cell.empty()) value.reset();
        else ReadCsvCell(table, column, value.emplace());
    else if constexpr (std::is_enum_v<T>) value = table.GetEnum<T>(column);
    else if constexpr (std::is_same_v<T, bool>) value = ParseUtils::ParseBool(cell);
    else if constexpr (std::is_same_v<T, int>) value = table.GetInt(column);
    else if constexpr (std::is_same_v<T, float>) value = ParseUtils::ParseFloat(cell);
    else if constexpr (std::is_same_v<T, double>) value = ParseUtils::ParseDouble(cell);
    else if constexpr (std::is_same_v<T, Decimal>) value = ParseUtils::ParseDecimal(cell);
    else value = cell;
}

template<HasFields T> std::vector<std::string_view> CsvColumns() {
    std::vector<std::string_view> columns;
    T names{};
    T::EachField(names, [&](const FieldKey& field, auto&) { columns.push_back(field.name); });
    return columns;
}
template<HasFields T> std::vector<T> ReadCsv(std::string text, const std::string& csvFileName) {
    const std::vector<std::string_view> columns = CsvColumns<T>();
    std::vector<T> rows;
    std::string place = csvFileName;
    try {
        for (CsvTable table(std::move(text), csvFileName, columns, 0); table.Next(); place = csvFileName) {
            size_t column = 0;
            T::EachField(rows.emplace_back(), [&](const FieldKey&, auto& member) {
                place = fmt::format("{}:{}: {}", csvFileName, rows.size() + 1, columns[column]);
                ReadCsvCell(table, static_cast<int>(column++), member);
            });
        }
    } catch (const Error& error) {
        throw InvalidOperationError(fmt::format("{}: {}", place, error.what()));
    }
    return rows;
}
