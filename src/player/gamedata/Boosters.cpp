#include "player/gamedata/Boosters.h"
#include "engine/Errors.h"
#include "player/state/Player.h"

// A player may win the level that unlocks a booster before having won all lower levels. The lesson about the booster comes right
// after that level, so the booster is unlocked in this case, too.
bool BoosterHelper::IsBoosterUnlocked(const GameDataModel& model, const Player& player, BoosterId boosterId) {
    const BoosterMeta* booster = model.boosters.GetMetaById(boosterId);
    return booster && (player.CampaignProgress() >= booster->requiresLevel || player.levels.IsComplete(booster->requiresLevel));
}

OrderedMap<std::string, int> BoosterHelper::GetBoostersPrice(const GameDataModel& model, const std::vector<BoosterId>& boosters) {
    OrderedMap<std::string, int> price;
    for (BoosterId boosterId : boosters)
        if (const BoosterMeta* booster = model.boosters.GetMetaById(boosterId)) price[booster->itemId] = 1;
    return price;
}

bool BoosterHelper::IsBooster(std::string_view itemId) {
    return itemId == "line" || itemId == "bomb" || itemId == "rainbow" || itemId == "rocket";
}

std::string BoosterHelper::MaybeGetBoosterAlternativeIconPath(ItemId itemId) {
    switch (itemId) {
    case ItemId::rocket: return "Sprites/LevelEditor/plane";
    case ItemId::bomb: return "Sprites/LevelEditor/bomb";
    case ItemId::rainbow: return "Sprites/LevelEditor/lightning";
    default: return ItemMetas::Get(itemId).iconPath;
    }
}

const RebuyMovesMeta& PriceHelper::GetBuyExtraTurnsRebuyMoves(const GameDataModel& model, int continuedTimes) {
    const std::vector<RebuyMovesMeta>& rows = model.rebuyMoves.GetAllMetas();
    if (rows.empty()) throw InvalidOperationError("rebuyMoves.csv has no rows");
    const RebuyMovesMeta* best = &rows.front();
    for (const RebuyMovesMeta& row : rows) {
        if (row.attempt == continuedTimes + 1) return row;
        best = row.coins > best->coins ? &row : best;
    }
    return *best;
}
