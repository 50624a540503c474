#pragma once
#include "foundation/GameEnums.h"
#include "player/rewards/Rewards.h"

// The game's tables. Six are CSV files in content/tables, packed into the bundle; each is read on first use. The tricks are
// fixed in the code. Some row types below begin with an example line. Several rewards or materials in one cell are separated by
// the two characters \n; an empty list is "-".

// Returns the content of a table's file: from the bundle in the game, from a folder in tools and tests.
using TableSource = std::function<std::string(const std::string& fileName)>;

// Example: BOMB,bomb,3,bombShopOffer,popup.addbooster.bomb.description
struct BoosterMeta {
    BoosterId boosterId{};
    std::string itemId;    // the item that the booster costs: one for each level played with it
    int requiresLevel = 0; // how many levels must be complete
    std::string shopOffer;
    std::string descriptionTextId;
    FIELDS(boosterId, itemId, requiresLevel, shopOffer, ("description", descriptionTextId))
};

// Example: 4,building.admin.title,2,material13,material14,material15,material12=3\nmaterial9=3,material6=3\nmaterial10=5,-,-,-,-,-
struct BuildingMeta {
    int id = 0;
    std::string titleTextId;
    std::vector<ItemId> givesMaterials;           // won in the levels played from this building
    std::vector<std::vector<ItemAndCount>> steps; // the cost of each restoration step
};

struct DailyBonusMeta {
    int id = 0;
    std::string itemId;
    int weight = 0;
    int amount = 0;            // seconds for `unlimitedLives`
    bool dropsAsFirst = false; // whether every player's first gift is this one; true in exactly one row
    FIELDS(id, itemId, weight, amount, dropsAsFirst)
};

// Extra moves that a player can buy after running out. `attempt` counts the purchases within one level, from 1.
struct RebuyMovesMeta {
    std::string id;
    int attempt = 0;
    int moves = 0;
    std::vector<OldReward> rewards;
    int coins = 0;
    FIELDS(id, attempt, moves, rewards, coins)
    Price GetPrice() const { return Price::OfCoins(coins); }
};

// A possible reward in the box of a restored building.
struct RepairRewardMeta {
    int id = 0;
    std::string itemId;
    int weight = 0;
    int min = 0;
    int max = 0; // exclusive, unless it equals `min`
    FIELDS(id, itemId, weight, min, max)
};

enum class ShopOfferType { Trick = 1, Lives, Booster };
ENUM_NAMES(ShopOfferType, Trick, Lives, Booster)

// Example: live1ShopOffer,Life=live=5,coin=250,Lives
struct ShopOfferMeta {
    std::string id;
    std::vector<OldReward> rewards;
    Price price;
    ShopOfferType type{};
    FIELDS(id, rewards, price, type)
};

struct TrickMeta {
    TrickId id{};
    ItemId itemId{};
    std::string descriptionTextId;
    std::string shopOfferId;
};

inline BoosterId KeyOf(const BoosterMeta& row) { return row.boosterId; }
template<class Row> auto KeyOf(const Row& row) { return row.id; }

// One table. Its rows keep the order of the file and are found by their key, the first field.
template<class Row> class GameTable {
public:
    using Key = std::remove_cvref_t<decltype(KeyOf(std::declval<const Row&>()))>;

    explicit GameTable(const TableSource& source) : source(source) {}
    const Row* GetMetaById(const Key& id) const; // logs an error and returns null for an unknown id
    const std::vector<Row>& GetAllMetas() const; // throws on every call if the file can't be read

private:
    const TableSource& source;
    mutable std::optional<std::vector<Row>> rows;
};

// clang-format off
class BoostersTable : public GameTable<BoosterMeta> { using GameTable::GameTable; };
class BuildingsTable : public GameTable<BuildingMeta> { using GameTable::GameTable; };
class DailyBonusTable : public GameTable<DailyBonusMeta> { using GameTable::GameTable; };
class RebuyMovesTable : public GameTable<RebuyMovesMeta> { using GameTable::GameTable; };
class RepairRewardsTable : public GameTable<RepairRewardMeta> { using GameTable::GameTable; };
class ShopOffersTable : public GameTable<ShopOfferMeta> { using GameTable::GameTable; };
// clang-format on

class TricksTable {
public:
    const TrickMeta* GetMetaById(TrickId id) const;
    std::span<const TrickMeta> GetAllMetas() const;
};

class GameDataModel {
    TableSource source; // declared before the tables, which refer to it

public:
    GameDataModel(); // reads the tables from the bundle
    explicit GameDataModel(TableSource source) : source(std::move(source)) {}
    GameDataModel(const GameDataModel&) = delete;

    BoostersTable boosters{source};
    BuildingsTable buildings{source};
    DailyBonusTable dailyBonus{source};
    RebuyMovesTable rebuyMoves{source};
    RepairRewardsTable repairRewards{source};
    ShopOffersTable shopOffers{source};
    TricksTable tricks;
};
