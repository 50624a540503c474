#include "match3/mechanics/EventScores.h"
#include "foundation/CollectionUtils.h"
#include "foundation/EvtType.h"
#include "foundation/time/ServerTime.h"
#include "match3/board/GameCore.h"
#include "match3/pieces/Layers.h"

struct TOM2Manager::Row {
    const char* icon;
    ChipColor color = ChipColor::NONE; // destroyed pieces of this colour count
    std::vector<BonusType> bonuses{};  // created bonuses of these kinds count
    bool isRainbowRush = false;        // pieces destroyed by bonuses count, and bonuses made after the win
};
using Row = TOM2Manager::Row;

static const Row* GemRow(ChipColor color) {
    static const Row rows[colorCount] = {{"Sprites/Icons/add_Red", ChipColor::RED},       {"Sprites/Icons/add_Green", ChipColor::GREEN},
                                         {"Sprites/Icons/add_DarkBlue", ChipColor::BLUE}, {"Sprites/Icons/add_Yellow", ChipColor::YELLOW},
                                         {"Sprites/Icons/add_Orange", ChipColor::ORANGE}, {"Sprites/Icons/add_Blue", ChipColor::EMERALD},
                                         {"Sprites/Icons/add_Pink", ChipColor::PINK}};
    return &rows[static_cast<size_t>(color)];
}
// Null if nothing in a level counts for the event.
static const Row* RowFor(const BoardLiveEvent& event) {
    using enum BonusType;
    static const Row bombs{"Sprites/Icons/booster_bomb", ChipColor::NONE, {BOMB, BIG_BOMB}};
    static const Row rockets{"Sprites/Icons/booster_rocket", ChipColor::NONE, {PLANE}};
    static const Row lines{"Sprites/Icons/task/bonus_line_v", ChipColor::NONE, {LINE_H, LINE_V}};
    static const Row rainbows{"Sprites/Icons/booster_rainbow", ChipColor::NONE, {LIGHTNING}};
    static const Row all{"Sprites/Icons/add_AllBonuses", ChipColor::NONE, {LINE_H, LINE_V, BOMB, LIGHTNING, PLANE, BIG_BOMB}};
    static const Row rainbowRush{"Sprites/Icons/task/rainbowRush", ChipColor::NONE, {}, true};
    if (event.type == EvtType::tournament && event.target) {
        switch (*event.target) {
        case TournamentTarget::redGem: return GemRow(ChipColor::RED);
        case TournamentTarget::bombBonus: return &bombs;
        case TournamentTarget::rocketBonus: return &rockets;
        case TournamentTarget::lineBonus: return &lines;
        case TournamentTarget::allBonuses: return &all;
        case TournamentTarget::rainbowGem: return &rainbows;
        case TournamentTarget::specialGem: return GemRow(ChipColor::EMERALD);
        }
    }
    if (event.type == EvtType::bracelet && event.gem) return GemRow(static_cast<ChipColor>(static_cast<int>(*event.gem) - 1));
    if (event.type == EvtType::hourCompetition && event.competition)
        return *event.competition == HourCompetitionType::rainbowRush ? &rainbowRush : GemRow(ChipColor::RED);
    return nullptr;
}

TOM2Manager::TOM2Manager(GameCore& core, DateTime now) : core(core) {
    for (auto& event : core.ActiveEvents(now))
        if (const Row* row = event.isOpen ? RowFor(event) : nullptr) scorers.push_back({event, row});
}

int TOM2Manager::ScoreOf(const Scorer& scorer) const {
    const GameElementStatistics& counts = core.GameStatistics.gameElementStatistics;
    if (scorer.row->isRainbowRush) return counts.ColorChipsDestroyedByBonusInGame + 5 * counts.BonusesCreatedAfterWin;
    if (scorer.row->color != ChipColor::NONE) return counts.GetColorDestroyedCount(scorer.row->color);
    int created = 0;
    for (BonusType type : scorer.row->bonuses) created += counts.GetBonusCreatedCount(type);
    return created;
}
std::map<int, int> TOM2Manager::GetActiveTOsScores() const {
    std::map<int, int> scores;
    for (auto& scorer : scorers)
        if (!scores.emplace(scorer.event.id, ScoreOf(scorer)).second)
            EngineLog::Write(LogLevel::error, "TOM2Manager", "Duplicate to ids: " + std::to_string(scorer.event.id));
    return scores;
}

void TOM2Manager::OnEvent(const Match3Event& event) {
    if (event.kind == Match3Event::OnWin) return OnWin();
    const bool isWon = core.GameStatistics.gameResultState == Match3GameResult::PlayerWin;
    for (auto& scorer : scorers) {
        const Row& row = *scorer.row;
        switch (event.kind) {
        case Match3Event::BonusCreated:
            if (Contains(row.bonuses, event.ChipModel->row.bonus)) ShowIcon(scorer, event.ChipModel->rootChip.Pos, 1);
            if (row.isRainbowRush && isWon) ShowIcon(scorer, event.ChipModel->rootChip.Pos, 5);
            break;
        case Match3Event::ChipModelDestroyed:
            if (event.ChipModel->row.IsColoured() && event.ChipModel->GetColor() == row.color)
                ShowIcon(scorer, event.ChipModel->rootChip.Pos, 1);
            break;
        case Match3Event::SimpleColorChipModelDestroy:
            if (row.isRainbowRush && event.hitReason->IsByBonus() && core.GameStatistics.gameResultState == Match3GameResult::GameOn)
                ShowIcon(scorer, event.ChipModel->rootChip.Pos, 1);
            break;
        default: break;
        }
    }
}
// If two events score in the same cell, the view shows one icon with both pictures. The picture of a gem is drawn in front.
void TOM2Manager::ShowIcon(const Scorer& scorer, Point pos, int count) const {
    core.Show({.kind = Visual::Kind::score,
               .to = pos,
               .effect = scorer.row->icon,
               .isInFront = scorer.row->color != ChipColor::NONE,
               .count = count});
}

void TOM2Manager::OnWin() {
    const DateTime now = ServerTime::GetUtcNow();
    const auto active = core.ActiveEvents(now);
    for (auto& scorer : scorers) {
        if (core.GameStatistics.eventScores.Contains(scorer.event.id)) continue;
        // An hour competition that ended during the level gets no score.
        auto still = std::ranges::find(active, scorer.event.id, &BoardLiveEvent::id);
        if (scorer.event.type == EvtType::hourCompetition && (still == active.end() || !still->isOpen)) continue;
        core.GameStatistics.eventScores.Add(scorer.event.id, ScoreOf(scorer));
    }
}
