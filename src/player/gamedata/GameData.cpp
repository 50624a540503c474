#include "player/gamedata/GameData.h"
#include "foundation/CommonUtils.h"
#include "foundation/Log.h"
#include "foundation/text/Csv.h"

// ---- reading single cells

static std::vector<std::string_view> Pieces(std::string_view cell) {
    std::vector<std::string_view> pieces;
    if (cell.empty() || cell == "-") return pieces;
    constexpr std::string_view separator = "\\n";
    for (size_t from = 0; from <= cell.size();) {
        size_t to = std::min(cell.find(separator, from), cell.size());
        pieces.push_back(cell.substr(from, to - from));
        from = to + separator.size();
    }
    return pieces;
}

// Splits a piece at its first '=' signs into `count` parts: "Item=coin=50" into three.
static std::vector<std::string_view> Parts(std::string_view piece, size_t count) {
    const std::string_view whole = piece;
    std::vector<std::string_view> parts;
    while (parts.size() + 1 < count && piece.contains('=')) {
        size_t mark = piece.find('=');
        parts.push_back(piece.substr(0, mark));
        piece.remove_prefix(mark + 1);
    }
    parts.push_back(piece);
    if (parts.size() < count) throw ArgumentError(fmt::format("\"{}\" has {} parts, not {}", whole, parts.size(), count));
    return parts;
}

static void ReadCsvCell(const CsvTable& table, int column, std::vector<OldReward>& rewards) {
    for (std::string_view piece : Pieces(table.Get(column))) {
        auto parts = Parts(piece, 3);
        rewards.push_back({CommonUtils::GetEnumFromString<RewardType>(parts[0]), std::string(parts[1]), ParseUtils::ParseInt(parts[2])});
    }
}

static void ReadCsvCell(const CsvTable& table, int column, std::vector<ItemAndCount>& items) {
    for (std::string_view piece : Pieces(table.Get(column))) {
        if (!TextParser::Trim(piece).empty()) {
            auto parts = Parts(piece, 2);
            items.push_back({ItemIdTools::ParseOrFail(parts[0]), ParseUtils::ParseInt(parts[1])});
        }
    }
}

static void ReadCsvCell(const CsvTable& table, int column, Price& price) { price = CommonUtils::GetPrice(table.Get(column)); }

// ---- rows

// A line of buildings.csv, where each list is spread over several columns.
struct BuildingRow {
    int id = 0;
    std::string title;
    std::string region; // not used by the game; helps people who edit the table
    ItemId givesMaterial_1{}, givesMaterial_2{}, givesMaterial_3{};
    std::vector<ItemAndCount> step1, step2, step3, step4, step5, step6, step7;
    FIELDS(id, title, region, givesMaterial_1, givesMaterial_2, givesMaterial_3, step1, step2, step3, step4, step5, step6, step7)

    operator BuildingMeta() const {
        BuildingMeta meta{id, title, {givesMaterial_1, givesMaterial_2, givesMaterial_3}, {}};
        for (const auto* step : {&step1, &step2, &step3, &step4, &step5, &step6, &step7})
            if (!step->empty()) meta.steps.push_back(*step);
        return meta;
    }
};

// The name of a table's file, and the names that logs use for one row and for the table.
struct TableNames {
    const char *file, *row, *table;
};
static constexpr TableNames NamesOf(const BoosterMeta*) { return {"boosters.csv", "BoosterMeta", "BoostersTable"}; }
static constexpr TableNames NamesOf(const BuildingMeta*) { return {"buildings.csv", "BuildingMeta", "BuildingsTable"}; }
static constexpr TableNames NamesOf(const DailyBonusMeta*) { return {"dailyBonus.csv", "DailyBonusMeta", "DailyBonusTable"}; }
static constexpr TableNames NamesOf(const RebuyMovesMeta*) { return {"rebuyMoves.csv", "RebuyMovesMeta", "RebuyMovesTable"}; }
static constexpr TableNames NamesOf(const RepairRewardMeta*) { return {"repairRewards.csv", "RepairRewardMeta", "RepairRewardsTable"}; }
static constexpr TableNames NamesOf(const ShopOfferMeta*) { return {"shopOffers.csv", "ShopOfferMeta", "ShopOffersTable"}; }

// The type of the record into which a line of the table is read.
template<class Row> struct LineOf {
    using Type = Row;
};
template<> struct LineOf<BuildingMeta> {
    using Type = BuildingRow;
};

template<class Row> const std::vector<Row>& GameTable<Row>::GetAllMetas() const {
    if (rows) return *rows;
    using Line = typename LineOf<Row>::Type;
    std::string file = NamesOf((Row*)nullptr).file;
    std::vector<Row> read;
    for (const Line& line : ReadCsv<Line>(source(file), file)) {
        Row row = line;
        if (std::ranges::any_of(read, [&](const Row& earlier) { return KeyOf(earlier) == KeyOf(row); })) {
            throw ArgumentError(fmt::format("{}:{}: {}: {} is in the table twice", file, read.size() + 2, CsvColumns<Line>().front(),
                                            CommonUtils::TextOf(KeyOf(row))));
        }
        read.push_back(std::move(row));
    }
    rows = std::move(read);
    return *rows;
}

template<class Row> const Row* GameTable<Row>::GetMetaById(const Key& id) const {
    for (const Row& row : GetAllMetas())
        if (KeyOf(row) == id) return &row;
    constexpr TableNames names = NamesOf((Row*)nullptr);
    Log::create(names.table).error(fmt::format("Can not find {} with id: {}", names.row, CommonUtils::TextOf(id)));
    return nullptr;
}

template class GameTable<BoosterMeta>;
template class GameTable<BuildingMeta>;
template class GameTable<DailyBonusMeta>;
template class GameTable<RebuyMovesMeta>;
template class GameTable<RepairRewardMeta>;
template class GameTable<ShopOfferMeta>;

// ---- tricks

std::span<const TrickMeta> TricksTable::GetAllMetas() const {
    static const std::vector<TrickMeta> tricks = {
        {TrickId::hammer, ItemId::hammer, "popup.buy_trick.hammer.description", "trickHammerOffer"},
        {TrickId::pick, ItemId::pick, "popup.buy_trick.pick.description", "trickPickOffer"},
        {TrickId::hand, ItemId::hand, "popup.buy_trick.hand.description", "trickHandOffer"},
    };
    return tricks;
}

const TrickMeta* TricksTable::GetMetaById(TrickId id) const {
    for (const TrickMeta& trick : GetAllMetas())
        if (trick.id == id) return &trick;
    Log::create("TricksTable").error("Can not find TrickMeta with id: " + EnumName(id));
    return nullptr;
}

GameDataModel::GameDataModel() : GameDataModel(SecureBundle::ReadString) {}
