#include "engine/SplitMix.h"
#include "match3/mechanics/Walls.h"
#include "tests/match3/Board.h"

// Plays random levels that no designer would draw, with all kinds of pieces side by side. Some moves are made before the previous
// one has ended.
namespace {

struct Dice {
    SplitMix source;
    int Below(int n) { return source.NextInt(0, n); }
    template<size_t N> const char* Of(const char* const (&list)[N]) { return list[Below(N)]; }
};

// clang-format off
constexpr const char* pieces[] = {
    "?", "?", "?", "?", "?", "?", "#", "~", "COGWHEEL2", "BLACK1", "GROUND2", "GROUND_WITH_GOLD1", "GRANITE1", "STONE2",
    "BOX_EMPTY1:R", "G+BOX1:B", "R+STONE1",
    "?+GLASS2", "?+GROUND_WITH_CHIP1", "?+ICE2", "?+BLOCK1", "?+LOCK1", "?+IVY", "LOCKKEY:?", "FLOWER1", "EXTRA_MOVES2", "JAR",
    "JAR:R", "HOURGLASS", "SURPRIZE:?",
    "FOXMOVE:?", "BIRDMOVE:?", "BIRD", "SPIDERWEB_SIMPLE_TYPE", "SPIDERWEB_METAL_1_TYPE", "SPIDER", "LINE_H", "LINE_V", "BOMB",
    "BIG_BOMB", "PLANE", "PLANE", "LIGHTNING",
    "LINE_H+ICE1", "BOMB+BLOCK1"};
// clang-format on
constexpr const char* goals[] = {"ICE",      "TILE",   "HOURGLASS 5", "SPREAD_JAM", "GOLDBAR", "BIRD 5",
                                 "COGWHEEL", "FLOWER", "IVY",         "SURPRIZE",   "JAR",     "COLOR R 20"};
constexpr const char* extras[] = {"spawn COGWHEEL 1..3 levels 1:1",
                                  "spawn JAR 0.1",
                                  "cover ICE 1..3 levels 1:1",
                                  "cover FOXMOVE 1..2",
                                  "cover BIRDMOVE 1..2",
                                  "cover SURPRIZE 1..2"};
constexpr const char* sacks[] = {"BOMB",      "ICE",         "BOX", "STONE_WITH_CHIP", "FOXMOVE",
                                 "LIGHTNING", "EXTRA_MOVES", "RED", "HOURGLASS",       "FLOWER"};
constexpr std::pair<const char*, const char*> maps[] = {{"turf", "123"}, {"ivy", "1"},   {"walls 2", "_|+"},
                                                        {"jam", "x"},    {"exits", "x"}, {"birds", "x"}};

std::string AnyLevel(Dice& dice) {
    const int width = 4 + dice.Below(6), height = 4 + dice.Below(6);
    std::string text = "moves 12\ncolours R G B Y O\n";
    for (int i = 0; i < 2; ++i) {
        text += std::string("goal ") + dice.Of(goals) + "\n" + dice.Of(extras) + "\n";
        text += std::string("sack ") + dice.Of(sacks) + " 1 levels 1:1\n";
    }
    text += std::string("flags") + (dice.Below(4) ? " DiagonalFalling" : "") + (dice.Below(2) ? " BlockingHoles" : "") + "\nboard\n";
    std::vector<bool> isCell;
    for (int i = 0; i < width * height; ++i) {
        const std::string piece = i % width == 0 ? i == 0 ? "FOX" : i == width ? "FOXTARGET" : "?" : dice.Of(pieces);
        isCell.push_back(piece != "#" && piece != "~");
        text += piece + (i % width == width - 1 ? "\n" : " ");
    }
    for (auto& [name, signs] : maps) {
        if (dice.Below(2)) continue;
        text += std::string("\n") + name + "\n";
        for (int i = 0; i < width * height; ++i) {
            text += isCell[static_cast<size_t>(i)] && !dice.Below(6) ? signs[dice.Below(static_cast<int>(std::strlen(signs)))] : '.';
            if (i % width == width - 1) text += '\n';
        }
    }
    return text;
}

std::string AnyMove(Dice& dice, const GameCore& core) {
    auto cell = [](Point p) { return " " + std::to_string(p.X) + "," + std::to_string(p.Y); };
    Point from(dice.Below(core.Grid.Width), dice.Below(core.Grid.Height));
    const auto bonuses = core.Grid.GetAllBonusCells();
    if (!bonuses.empty() && dice.Below(3)) from = bonuses[static_cast<size_t>(dice.Below(static_cast<int>(bonuses.size())))]->Pos;
    const Point to = from + Offset(static_cast<Direction>(dice.Below(4)));
    constexpr const char* words[] = {"swap", "swap", "swap", "double", "hand", "hammer", "pick"};
    const std::string word = dice.Of(words);
    return word + cell(from) + (word == "swap" || word == "hand" ? cell(to) : "");
}

// Returns what is wrong with a board that should be at rest, or an empty text.
std::string Unrest(const GameCore& core) {
    for (const Cell* cell : core.Grid.GetAllExistingCells()) {
        const Chip* chip = cell->Chip;
        const std::string place = " at" + cell->Pos.ToString();
        for (CellState state : {CellState::LOCK_FROM_FALL_IN_ME, CellState::LOCK_FROM_FALL_FROM_ME, CellState::VALID_FOR_JAM_SPREAD,
                                CellState::VALID_FOR_TILE_DESTROY})
            if (cell->ContainsState(state)) return "a cell is held" + place;
        if (!chip) continue;
        if (chip->Pos != cell->Pos || !chip->TopModel) return "a lost piece" + place;
        if (!chip->IsIdle()) return "a piece is held" + place;
        const Cell* below = core.Grid.GetNeighbourCell(cell->Pos, Direction::DOWN);
        if (chip->CanFallNow() && below && !below->Chip && !core.WallManager.HasWallBetweenCells(cell->Pos, below->Pos))
            return "a piece hangs" + place;
    }
    return core.MatchManager.GetAllMatchesOnGrid().empty() ? "" : "a match stands there";
}

struct FaultyViews : BoardViews {
    void Show(const Visual&) override {
        if (++told % 50 == 0) throw Error("a faulty picture");
    }
    int told = 0;
};

}

TEST_CASE("Whatever a level contains, its board comes to a valid rest, and in the same way each time") {
    EngineLog::SetPrinting(false);
    for (int seed = 1; seed <= 150; ++seed) {
        uint64_t hashes[2];
        for (uint64_t& hash : hashes) {
            Dice dice{SplitMix(static_cast<uint32_t>(seed))};
            FaultyViews views;
            const std::string text = AnyLevel(dice);
            CAPTURE(text);
            auto level = std::make_shared<LevelStructure>(LevelText::Parse(text, "any").record);
            HeadlessGame game(level, static_cast<uint32_t>(seed), {.views = &hash == hashes ? nullptr : &views});
            for (int i = 0; i < 12; ++i) {
                game.RunUntilStable();
                if (game.IsOver()) break;
                REQUIRE(Unrest(game.core) == "");
                for (int quick = dice.Below(3); quick >= 0 && !game.IsOver(); --quick) {
                    game.Play(HeadlessGame::ParseMoves(AnyMove(dice, game.core), "move").at(0));
                    if (quick) game.RunTo(game.core.Frame() + dice.Below(30));
                }
            }
            hash = game.core.Hash();
        }
        CHECK(hashes[0] == hashes[1]);
    }
    EngineLog::SetPrinting(true);
}
