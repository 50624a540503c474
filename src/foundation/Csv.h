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
#include "foundation/ParseUtils.h"
#include "foundation/SecureBundle.h"

// Tables: texts whose first row names the columns. Columns may stand in any order, and more of them than are read.
//
// The game reads them into records that list their FIELDS. What can't be read is told with its place: "boosters.csv:3: price: …".
//
//     auto rows = ReadCsv<BoosterRow>(SecureBundle::ReadString("boosters.csv"), "boosters.csv");

// The texts of each row, one row after the other. Fields may stand in quotes and then hold commas and line breaks; blanks
// before a field are dropped; empty lines are no rows.
class CsvParser {
public:
    using Record = std::vector<std::string>;

    explicit CsvParser(std::string_view text, char delimiter = ',', char qualifier = '"');     // the text must outlive it
    bool Next(Record& record);                              // false at the end
    static std::vector<Record> Parse(std::string_view text, char delimiter = ',', char qualifier = '"');

private:
    std::string_view text;
    size_t at = 0;
    char delimiter, qualifier;
};

// What doesn't depend on how the columns are named.
class CsvTable {
public:
    CsvTable(std::string text, std::string csvFileName, std::vector<std::string_view> columns, std::optional<int> key);
    CsvTable(const CsvTable&) = delete;                     // the parser looks into the text

    bool Next() { return parser.Next(record); }
    const std::string& Get(int column) const;
    int GetInt(int column) const { return ParseUtils::ParseInt(Get(column)); }
    template<NamedEnum E> E GetEnum(int column) const {
        if (auto value = TextParser::Enum<E>(Get(column))) return *value;
        throw InvalidOperationError(fmt::format("Cannot parse {}: {}", columns[column], FormatErrorEnding()));
    }
    std::string FormatErrorEnding() const;                  // "LINE in file boosters.csv"
    int GetField(int column) const { return fields[column]; }

private:
    std::string text, csvFileName;
    std::vector<std::string_view> columns;
    std::vector<int> fields;                                // of each column: where it stands in the file
    std::optional<int> key;
    CsvParser parser;
    CsvParser::Record record;
};

// The row at which the reader stands.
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

// Cell by cell, for tools; the game calls ReadCsv.
//
//     auto reader = CsvReader<F>::ForSecureFile("boosters.csv", F::boosterId);                  // an enum of the columns' names
//     for (auto& row : reader.Read()) use(row.GetEnum<BoosterId>(F::boosterId), row.GetInt(F::requiresLevel));
template<NamedEnum TField> class CsvReader {
public:
    CsvReader(std::string text, std::string csvFileName, std::optional<TField> key = {})
        : table(std::move(text), std::move(csvFileName), Columns(), key ? std::optional(static_cast<int>(*key)) : std::nullopt) {}
    // key: the column that names a row in errors
    static CsvReader ForSecureFile(const std::string& csvFileName, std::optional<TField> key = {}) {
        return CsvReader(SecureBundle::ReadString(csvFileName), csvFileName, key);
    }

    // The rows that are left, one at a time: a row is gone when the next one is asked for.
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

// A cell into a member. An empty cell leaves an optional member empty.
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
