#pragma once
#include <doctest/doctest.h>
#include "foundation/CollectionUtils.h"
#include "match3/board/BoardText.h"
#include "match3/board/HeadlessGame.h"
#include "match3/levelfiles/LevelText.h"

// A small board drawn as text and played without a screen.
//
//     CHECK(Board("R G R\n"
//                 "B R B").After("swap 1,0 1,1") == ". . .\n"
//                                                   "B G B");
//
// The text may also contain settings and maps, as in a level file. In that case, the line "board" must be above the drawing.
// - Without a map "spawns", no new pieces fall in, and a ? is an empty cell.
// - Without a line "flags", pieces only fall straight down, and stop at holes.
//
// An error in the log fails the test.
//
// Below and to the right of the drawing there are some hidden bombs. Setting one off is a move that changes nothing in the drawing.
// They also prevent a reshuffle, because with them there is always a possible move.
class Board : BoardSounds {
public:
    explicit Board(std::string_view drawing, uint32_t seed = 1, BoardContext context = {}) : Board(LevelOf(drawing), seed, context) {}

    struct Errors : std::vector<std::string> {
        Errors() {
            EngineLog::SetPrinting(false);
            before = EngineLog::SetListener([this](const LogLine& line) {
                if (line.level == LogLevel::error) push_back(line.ToString());
            });
        }
        ~Errors() {
            EngineLog::SetListener(std::move(before));
            EngineLog::SetPrinting(true);
            CHECK(empty());
        }
        EngineLog::Listener before;
    } errors;
    std::vector<BoardSound> sounds; // the sounds played since the last move began
    HeadlessGame game;
    GameCore& core = game.core;

    // Plays the moves of a moves file: a move with a frame number in that frame, any other one when the board is at rest. Returns
    // when the board is at rest after the last move.
    void Play(std::string_view moves) {
        for (auto& entry : HeadlessGame::ParseMoves(moves, "moves")) Begin(entry);
        game.RunUntilStable();
        game.PlayToTheEnd();
    }
    std::string After(std::string_view moves) { return Play(moves), Text(); }
    void Pass() { // makes a move that changes nothing in the drawing
        Play("double " + std::to_string(core.Grid.Width - 1 - 3 * passed++) + "," + std::to_string(core.Grid.Height - 1));
    }
    void Begin(std::string_view move) { Begin(HeadlessGame::ParseMoves(move, "moves").at(0)); }
    void Step(int frames = 1) { game.RunTo(core.Frame() + frames); }

    int Width() const { return core.Grid.Width - hiddenColumns; }
    int Height() const { return core.Grid.Height - hiddenRows; }
    std::string At(int x, int y) const {
        const Cell* cell = core.Grid.GetCellSafe(x, y);
        return !cell ? "#" : cell->Chip ? BoardText::Of(*cell->Chip) : ".";
    }
    std::string Text() const {
        std::string text;
        for (int y = 0; y < Height(); ++y)
            for (int x = 0; x < Width(); ++x) text += (x ? " " : y ? "\n" : "") + At(x, y);
        return text;
    }
    int Left(size_t goal = 0) const { return core.LevelTasksProgress.Tasks.at(goal).CurrentAmount; }
    int MovesMade() const { return core.TurnsManager.movesMade; }
    uint32_t Draws() const { return core.Random.GetCycle(); }
    bool Heard(BoardSound sound) const { return Contains(sounds, sound); }

private:
    // The size of the area for the hidden bombs: one in every third column, so there are 4. Their number must be even: each
    // resting piece switches which diagonal the next piece tries first, so an odd number would change the falls in the drawing.
    static constexpr int hiddenRows = 3, hiddenColumns = 12;

    Board(std::shared_ptr<const LevelStructure> level, uint32_t seed, BoardContext context) : game(std::move(level), seed, With(context)) {}
    BoardContext With(BoardContext context) {
        context.sounds = this;
        return context;
    }
    void Begin(const HeadlessGame::Entry& entry) {
        entry.frame ? game.RunTo(*entry.frame) : game.RunUntilStable();
        sounds.clear();
        game.Play(entry);
    }
    void Play(BoardSound sound) override { sounds.push_back(sound); }

    static std::shared_ptr<const LevelStructure> LevelOf(std::string_view drawing) {
        std::string text = "moves 20\ncolours R G B Y O\n";
        if (drawing.find("flags") == drawing.npos) text += "flags BlockingHoles\n";
        if (drawing.find("goal") == drawing.npos) text += "goal COLOR P 999\n";
        if (drawing.find("board") == drawing.npos) text += "board\n";
        auto level = std::make_shared<LevelStructure>(LevelText::Parse(text.append(drawing), "drawing").record);
        if (drawing.find("spawns") == drawing.npos) {
            level->BornPoints.reset();
            level->CreateEmpty = true;
        }
        const size_t width = level->FieldValues.size() + hiddenColumns, height = level->FieldValues[0].size() + hiddenRows;
        LevelStructure::EachField(*level, [&](FieldKey, auto& member) { Grow(member, width, height); });
        for (size_t x = width - 1; x > width - hiddenColumns + 1; x -= 3) {
            level->FieldValues[x].back() = 1;
            level->TypePattern[x].back() = ChipTypeStruct{"BOMB"};
        }
        return level;
    }
    template<class T> static void Grow(LevelStructure::Cells<T>& map, size_t width, size_t height) {
        map.resize(width);
        for (auto& column : map) column.resize(height);
    }
    template<class T> static void Grow(std::optional<LevelStructure::Cells<T>>& map, size_t width, size_t height) {
        if (map) Grow(*map, width, height);
    }
    static void Grow(auto&, size_t, size_t) {}

    int passed = 0;
};
