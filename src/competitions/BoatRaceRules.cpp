#include "competitions/BoatRaceRules.h"

const std::vector<Reward>& BoatRaceConstants::Rewards(int place) {
    using I = ItemId;
    static const std::vector<Reward> rewards[] = {
        {ItemReward(I::pick, 1), ItemReward(I::rocket, 1), ItemReward(I::bomb, 1), ItemReward(I::rainbow, 1), ItemReward(I::coin, 200),
         UnlimitedLivesReward(3600)},
        {ItemReward(I::pick, 1), ItemReward(I::rocket, 1), ItemReward(I::bomb, 1), ItemReward(I::rainbow, 1), UnlimitedLivesReward(1800)},
        {ItemReward(I::pick, 1), ItemReward(I::rocket, 1), ItemReward(I::bomb, 1)}};
    return rewards[place - 1];
}
const char* BoatRaceConstants::RewardBoxSkin(int place) {
    static constexpr const char* skins[] = {"box_gold", "box_silver", "bronze_box"};
    return skins[place - 1];
}

static const BoatRaceSession* SessionOf(const EventState* state) {
    return state && state->boatRace.currentSession ? &*state->boatRace.currentSession : nullptr;
}

GroupTable BoatRaceRules::StoredTable(const EventState* state) {
    GroupTable table;
    if (const BoatRaceSession* race = SessionOf(state))
        for (auto& [userId, score] : race->competitorsScore) table.push_back({.userId = userId, .score = score});
    return table;
}

std::optional<int> BoatRaceRules::PrizePlace(const EventState* state, const std::string& ownId) {
    const GroupTable table = StoredTable(state);
    const int place = GroupTables::PlaceOf(table, ownId);
    const bool hasPrize =
        place >= 1 && place <= BoatRaceConstants::prizes && table[static_cast<size_t>(place) - 1].score >= BoatRaceConstants::levelsToWin;
    return hasPrize ? std::optional(place) : std::nullopt;
}
bool BoatRaceRules::IsPlaceOpen(const EventState* state) {
    const BoatRaceSession* race = SessionOf(state);
    return race && !race->ended && race->score >= BoatRaceConstants::levelsToWin;
}

BoatRaceState BoatRaceRules::StateOf(const BundleEventMeta& meta, const EventState* state, const std::string& ownId, DateTime now) {
    using S = BoatRaceState;
    if (!state || state->finished) return S::finished;
    const BoatRaceSession* race = SessionOf(state);
    if (!race) return meta.IsPassed(now) ? S::finished : S::notStarted;
    if (!race->ended) return S::active;
    if (PrizePlace(state, ownId)) return S::postActive;
    // A race without a prize is over once the player has seen how it ended.
    const auto seen = state->GetLastPopupShownTime();
    if (seen && race->endTime && *seen < *race->endTime) return S::postActive;
    return meta.IsPassed(now) ? S::finished : S::notStarted;
}

GroupTable BoatRaceRules::Merge(const GroupTable& stored, const GroupTable& fresh) {
    GroupTable merged;
    for (auto& row : stored) {
        if (row.score < BoatRaceConstants::levelsToWin) break;
        merged.push_back(row);
    }
    const size_t arrived = merged.size();
    for (auto& row : fresh) {
        const auto end = merged.begin() + static_cast<std::ptrdiff_t>(arrived);
        if (std::ranges::find(merged.begin(), end, row.userId, &CompetitionTableRow::userId) == end) merged.push_back(row);
    }
    return merged;
}

float BoatRaceRules::Progress(int score) {
    return score >= BoatRaceConstants::levelsToWin ? 2 : static_cast<float>(score) / BoatRaceConstants::levelsToWin;
}
