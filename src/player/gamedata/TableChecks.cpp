#include "player/gamedata/TableChecks.h"
#include "foundation/CollectionUtils.h"
#include "player/state/Towns.h"

namespace {

class Checker {
public:
    Checker(const GameDataModel& model, const std::function<bool(const std::string&)>& hasText) : model(model), hasText(hasText) {}

    std::vector<TableFault> Run() {
        CheckTable("boosters.csv", model.boosters, &Checker::Booster);
        CheckTable("buildings.csv", model.buildings, &Checker::Building);
        CheckTable("dailyBonus.csv", model.dailyBonus, &Checker::DailyBonus);
        CheckTable("rebuyMoves.csv", model.rebuyMoves, &Checker::RebuyMoves);
        CheckTable("repairRewards.csv", model.repairRewards, &Checker::RepairReward);
        CheckTable("shopOffers.csv", model.shopOffers, &Checker::ShopOffer);
        if (faults.empty()) // this check compares whole tables, so all rows must be valid
            WholeTables();
        return std::move(faults);
    }

private:
    template<class Table, class Row> void CheckTable(const char* name, const Table& table, void (Checker::*check)(const Row&)) {
        file = name;
        line = 0;
        try {
            for (const Row& row : table.GetAllMetas()) {
                line = static_cast<int>(&row - table.GetAllMetas().data()) + 2; // the first line names the columns
                (this->*check)(row);
            }
        } catch (const std::exception& error) { // its text already names the file, so the other fields stay empty
            faults.push_back({"", 0, "", error.what()});
        }
    }

    void Require(bool condition, const std::string& column, const std::string& text) {
        if (!condition) faults.push_back({file, line, column, text});
    }
    void Item(const std::string& column, const std::string& itemId) {
        Require(ItemIdTools::IsValid(itemId), column, fmt::format("Can't parse itemId {}.", itemId));
    }
    void Text(const std::string& column, const std::string& key) {
        Require(!hasText || hasText(key), column, fmt::format("Can't find textId with key {}", key));
    }
    void Offer(const std::string& column, const std::string& id) {
        const auto& offers = model.shopOffers.GetAllMetas();
        Require(Contains(offers, id, &ShopOfferMeta::id), column, fmt::format("Can't find shopOffer with id {}", id));
    }
    void Rewards(const std::vector<OldReward>& rewards) {
        for (const OldReward& reward : rewards) {
            Require(reward.Type != RewardType::UnlimitedItems, "rewards", "UnlimitedItems can't be granted from here");
            Item("rewards", reward.Id); // lives need a valid id, too: their icon is found by it
            Require(reward.Count > 0, "rewards", fmt::format("Count must be > 0, got {}!", reward.Count));
        }
    }

    void Booster(const BoosterMeta& row) {
        Item("itemId", row.itemId);
        Require(row.requiresLevel >= 1, "requiresLevel", fmt::format("requiresLevel must be greater than 0, got {}", row.requiresLevel));
        Offer("shopOffer", row.shopOffer);
        Text("description", row.descriptionTextId);
    }

    void Building(const BuildingMeta& row) {
        if (row.id < TownInfos::firstBuildingId || row.id > TownInfos::lastBuildingId)
            return Require(false, "id", fmt::format("The towns have no building {}", row.id));
        Text("title", row.titleTextId);
        Require(!row.steps.empty(), "step1", "A building needs at least one step");
        const TownInfo& town = TownInfos::GetTownByBuildingIdOrFail(row.id);
        if (row.id == town.firstBuildingId) return; // the first building is restored from the start
        for (size_t step = 0; step < row.steps.size(); ++step) {
            std::string column = fmt::format("step{}", step + 1);
            std::set<int> givers;
            for (const ItemAndCount& cost : row.steps[step]) {
                std::string name = ItemIdTools::Name(cost.itemId);
                Require(cost.count >= 1, column, fmt::format("The count of {} must be at least 1", name));
                const BuildingMeta* giver = GiverOf(cost.itemId);
                if (!giver) {
                    Require(false, column, fmt::format("No building gives {}", name));
                    continue;
                }
                Require(town.CanContainBuilding(giver->id), column,
                        fmt::format("{} comes from building {} of the other town", name, giver->id));
                Require(giver->id < row.id, column, fmt::format("{} comes from building {}, not restored yet", name, giver->id));
                // A step must not need two materials from the same building, because a won level is only certain to give one of them.
                Require(givers.insert(giver->id).second, column,
                        fmt::format("{} is the second material from building {}", name, giver->id));
            }
        }
    }
    const BuildingMeta* GiverOf(ItemId material) const {
        for (const BuildingMeta& building : model.buildings.GetAllMetas())
            if (Contains(building.givesMaterials, material)) return &building;
        return nullptr;
    }

    void DailyBonus(const DailyBonusMeta& row) {
        Item("itemId", row.itemId);
        Require(row.itemId != "live", "itemId", "A life has no effect while lives are unlimited");
        Require(row.weight >= 0, "weight", fmt::format("Weight must be >= 0, got {}!", row.weight));
        Require(row.amount > 0, "amount", fmt::format("Amount must be > 0, got {}!", row.amount));
    }

    void RebuyMoves(const RebuyMovesMeta& row) {
        Require(row.attempt > 0, "attempt", fmt::format("Attempt must be > 0, got {}!", row.attempt));
        Require(row.moves == 5 || row.moves == 15, "moves", fmt::format("There are pictures for 5 and 15 moves, got {}!", row.moves));
        Require(row.coins > 0, "coins", fmt::format("Coins must be > 0, got {}!", row.coins));
        Rewards(row.rewards);
    }

    void RepairReward(const RepairRewardMeta& row) {
        Item("itemId", row.itemId);
        Require(row.itemId != "live", "itemId", "A life has no effect while lives are unlimited");
        Require(row.weight > 0, "weight", fmt::format("Weight must be > 0, got {}", row.weight));
        Require(row.min >= 0, "min", fmt::format("Min must be >= 0, got {}", row.min));
        Require(row.max >= 0, "max", fmt::format("Max must be >= 0, got {}", row.max));
        Require(row.max >= row.min, "max", fmt::format("Max must be >= Min, now min({} > max({}))", row.min, row.max));
        Require(row.itemId != "coin" || (row.min >= 50 && row.max <= 151), "max", "A box gives 50 to 150 coins; max itself is never drawn");
    }

    void ShopOffer(const ShopOfferMeta& row) {
        Item("price", row.price.ItemId);
        Require(row.price.ItemId == "coin", "price", "Popups can only show prices in coins");
        Require(row.price.Count >= 0, "price", fmt::format("Price count must be >= 0, got {}.", row.price.Count));
        Require(!row.rewards.empty(), "rewards", "An offer needs a reward");
        Rewards(row.rewards);
    }

    void WholeTables() {
        file = "boosters.csv";
        line = 0;
        for (BoosterId id : {BoosterId::BOMB, BoosterId::ROCKET, BoosterId::LIGHTNING})
            Require(Has(model.boosters, &BoosterMeta::boosterId, id), "boosterId", fmt::format("{} has no row", EnumName(id)));

        file = "buildings.csv";
        for (int id = TownInfos::firstBuildingId; id <= TownInfos::lastBuildingId; ++id)
            Require(Has(model.buildings, &BuildingMeta::id, id), "id", fmt::format("Building {} has no row", id));

        file = "dailyBonus.csv";
        const auto& gifts = model.dailyBonus.GetAllMetas();
        auto first = std::ranges::count_if(gifts, &DailyBonusMeta::dropsAsFirst);
        Require(first == 1, "dropsAsFirst", fmt::format("Must be only one DailyBonusMeta with dropsAsFirst=true, got {}!", first));
        Require(gifts.size() >= 8, "id", fmt::format("The daily gift shows eight cards, but the table has only {} rows", gifts.size()));

        file = "rebuyMoves.csv";
        const auto& moves = model.rebuyMoves.GetAllMetas();
        Require(!moves.empty(), "id", "The table has no rows, so no extra moves can be bought");
        for (size_t i = 0; i < moves.size(); ++i) {
            line = static_cast<int>(i) + 2;
            Require(moves[i].attempt == static_cast<int>(i) + 1, "attempt",
                    fmt::format("Attempts must be numbered 1, 2, 3 and so on, got {}", moves[i].attempt));
            Require(i > 0 || moves[i].coins <= 250, "coins",
                    "The first extra moves may cost at most 250 coins, because a new player has no more after five wins");
            Require(i == 0 || moves[i].coins > moves[i - 1].coins, "coins", "Each attempt must cost more than the one before");
            Require((i == 0) == moves[i].rewards.empty(), "rewards",
                    "The first attempt must have no rewards, and each later one needs some");
        }

        file = "repairRewards.csv";
        line = 0;
        std::set<std::string> items;
        for (const RepairRewardMeta& reward : model.repairRewards.GetAllMetas()) items.insert(reward.itemId);
        size_t duplicates = model.repairRewards.GetAllMetas().size() - items.size();
        Require(duplicates == 0, "itemId",
                fmt::format("ItemId must be unique for each RepairRewardMeta now table contains {} duplicates!", duplicates));
        items.erase("unlimitedLives");
        Require(items.size() >= 3, "itemId", "A box needs three different items apart from unlimited lives");

        file = "shopOffers.csv";
        for (const ShopOfferMeta& offer : model.shopOffers.GetAllMetas()) {
            const OldReward& booster = offer.rewards.front();
            // Players can buy five extra moves for `moves.front().coins`. One rainbow should cost as much as these five moves, and three
            // of any other booster half as much.
            int worth = booster.Count * moves.front().coins / (booster.Id == "rainbow" ? 1 : 6);
            line = static_cast<int>(&offer - model.shopOffers.GetAllMetas().data()) + 2;
            Require(offer.type != ShopOfferType::Booster || offer.price.Count == worth, "price",
                    fmt::format("{} {} must cost {} coins, in proportion to the price of extra moves", booster.Count, booster.Id, worth));
        }
        line = 0;
        Offer("id", "live1ShopOffer");
        for (const TrickMeta& trick : model.tricks.GetAllMetas()) {
            Offer("id", trick.shopOfferId);
            Text("id", trick.descriptionTextId);
        }
    }
    template<class Table, class Field, class Key> static bool Has(const Table& table, Field field, const Key& key) {
        return Contains(table.GetAllMetas(), key, field);
    }

    const GameDataModel& model;
    const std::function<bool(const std::string&)>& hasText;
    std::string file;
    int line = 0;
    std::vector<TableFault> faults;
};

}

std::string TableFault::ToString() const {
    std::string place = file.empty() ? "" : line ? fmt::format("{}:{}: ", file, line) : file + ": ";
    return place + (column.empty() ? "" : column + ": ") + text;
}

std::vector<TableFault> CheckTables(const GameDataModel& model, const std::function<bool(const std::string& key)>& hasText) {
    return Checker(model, hasText).Run();
}
