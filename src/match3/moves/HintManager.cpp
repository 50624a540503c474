#include "match3/moves/HintManager.h"
#include "engine/Clock.h"
#include "foundation/Random.h"
#include "match3/board/GameCore.h"
#include "match3/mechanics/Walls.h"

// Two pieces of the same colour that need only a third one to make a line. Positions are relative to the first piece; `arranged`
// is the position of the second. Each Swap moves a third piece at `from` in the direction `step`, and so into the line.
struct Pattern {
    Point arranged;
    struct Swap {
        Point from, step;
    };
    std::vector<Swap> swaps;
};
static const Pattern patterns[] = {
    {{1, 0}, {{{-2, 0}, {1, 0}}, {{-1, -1}, {0, 1}}, {{-1, 1}, {0, -1}}, {{2, -1}, {0, 1}}, {{2, 1}, {0, -1}}, {{3, 0}, {-1, 0}}}},
    {{2, 0}, {{{1, -1}, {0, 1}}, {{1, 1}, {0, -1}}}},
    {{0, 1}, {{{0, -2}, {0, 1}}, {{-1, -1}, {1, 0}}, {{1, -1}, {-1, 0}}, {{-1, 2}, {1, 0}}, {{1, 2}, {-1, 0}}, {{0, 3}, {0, -1}}}},
    {{0, 2}, {{{-1, 1}, {1, 0}}, {{1, 1}, {-1, 0}}}}};

std::vector<Move> HintManager::GetAllPossibleMoves(bool oneIsEnough) const {
    const ColorMap map(core.Grid);
    auto canSwap = [&](Point p) {
        const Cell* cell = core.Grid.GetCellSafe(p);
        return cell && cell->Chip && cell->Chip->CanSwapNow();
    };
    std::vector<Move> moves;
    // Bits for the swaps checked so far: 1 with the cell on the right, 2 with the one below.
    PointGrid<int> checked(map.Width(), map.Height());
    auto addOnce = [&](Point from, Point to) {
        int& there = checked[{std::min(from.X, to.X), std::min(from.Y, to.Y)}];
        const int bit = from.Y == to.Y ? 1 : 2;
        if (there & bit) return;
        there |= bit;
        if (canSwap(from) && canSwap(to) && !core.WallManager.HasWallBetweenCells(from, to)) moves.push_back({from, to});
    };
    for (const Cell* cell : core.Grid.GetAllExistingCells()) {
        const int origin = map.Index(cell->Pos);
        const signed char color = map[origin];
        if (color == ColorMap::none) continue;
        for (auto& pattern : patterns) {
            if (map[origin + map.Step(pattern.arranged)] != color) continue;
            for (auto& swap : pattern.swaps)
                if (map[origin + map.Step(swap.from)] == color) addOnce(cell->Pos + swap.from, cell->Pos + swap.from + swap.step);
        }
        if (oneIsEnough && !moves.empty()) return moves;
    }
    core.Grid.ForeachExistingChip([&](const Chip& chip) {
        if (chip.TopIsBonus()) moves.push_back({chip.Pos, chip.Pos});
    });
    return moves;
}

// The best MatchType that a piece makes when it is swapped to `i`, on a board where nothing else matches.
static int BestMatchAt(const ColorMap& map, int i) {
    const signed char color = map[i];
    if (color == ColorMap::none) return 0;
    const int right = map.Step({1, 0}), down = map.Step({0, 1});
    auto run = [&](int step) {
        int length = 0;
        for (int at = i + step; map[at] == color; at += step) ++length;
        return length;
    };
    const int toLeft = run(-right), toRight = run(right), up = run(-down), toBottom = run(down);
    const int across = toLeft + toRight + 1, upright = up + toBottom + 1;
    const int cells = across >= 3 && upright >= 3 ? across + upright - 1 : std::max(across, upright);
    if (cells >= 6) return static_cast<int>(MatchType::Match6);
    if (across >= 3 && upright >= 3) return static_cast<int>(MatchType::Match5Cross);
    if (cells == 5) return static_cast<int>(MatchType::Match5line);
    if (cells == 4) return static_cast<int>(MatchType::Match4);
    auto corner = [&](int x, int y) { return map[i + x] == color && map[i + y] == color && map[i + x + y] == color; };
    if (corner(right, down) || corner(right, -down) || corner(-right, down) || corner(-right, -down))
        return static_cast<int>(MatchType::Match2x2);
    return cells == 3 ? static_cast<int>(MatchType::Match3) : 0;
}

int HintManager::WeightOn(ColorMap& map, const Move& move) const {
    if (move.IsDoubleClick()) return 1;
    const int a = map.Index(move.Pos1), b = map.Index(move.Pos2);
    map.Swap(a, b);
    int weight = std::max(BestMatchAt(map, a), BestMatchAt(map, b));
    map.Swap(a, b);
    if (weight > 0) return weight;
    EngineLog::Write(LogLevel::warning, "", "Hint when no moves?S");
    return 1;
}
int HintManager::CalculateMoveWeight(const Move& move) const {
    ColorMap map(core.Grid);
    return WeightOn(map, move);
}

Move HintManager::GetBestMoveForHint(std::vector<Move>& allMoves) const {
    DotNetRandom random(0);
    RandomUtils::Shuffle(allMoves, random);
    ColorMap map(core.Grid);
    Move best = allMoves.front();
    int bestWeight = 0;
    for (auto& move : allMoves)
        if (int weight = WeightOn(map, move); weight > bestWeight) {
            bestWeight = weight;
            best = move;
        }
    return best;
}

void HintManager::ShowHint() {
    EngineLog::Write(LogLevel::info, "", "ShowHint " + std::to_string(Clock::Time()));
    auto moves = GetAllPossibleMoves(false);
    hint.reset();
    if (moves.empty()) return;
    hint = GetBestMoveForHint(moves);
    core.Start<ShowHint_LogicProcess>(*hint, true);
}
void HintManager::HideHint() {
    if (!hint) return;
    core.Start<ShowHint_LogicProcess>(*hint, false);
    hint.reset();
}

void HintManager::RenewHint() {
    if (!hint) return;
    auto moves = GetAllPossibleMoves(false);
    core.Show({.kind = Visual::Kind::hideHint});
    hint.reset();
    if (moves.empty()) return;
    hint = GetBestMoveForHint(moves);
    core.Show({.kind = Visual::Kind::hint, .from = hint->Pos1, .to = hint->Pos2});
}

void CalculateHint_LogicProcess::DoOnEnter() {
    core.HintManager.ShowHint();
    Match3EventManager::OnEvent({.kind = Match3Event::OnHintShown});
}
void ShowHint_LogicProcess::Show(BoardViews& views) const {
    views.Show({.kind = isOn ? Visual::Kind::hint : Visual::Kind::hideHint, .from = move.Pos1, .to = move.Pos2});
}
