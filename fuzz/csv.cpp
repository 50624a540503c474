#include "foundation/text/Csv.h"
#include <cstdint>
#include "foundation/GameEnums.h"

struct CsvRecord {
    std::string id;
    BoosterId booster{};
    std::optional<int> count;
    float share = 0;
    Decimal price;
    FIELDS(id, booster, count, share, price)
};

// Reads a damaged table, as texts and as records.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    const std::string text(reinterpret_cast<const char*>(data), size);
    for (auto& record : CsvParser::Parse(text))
        if (record.empty()) __builtin_trap();
    try {
        ReadCsv<CsvRecord>(text, "table.csv");
    } catch (const Error&) {}
    return 0;
}
