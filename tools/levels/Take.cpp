// Reads a level file that was saved by the level editor, and adds the level to the campaign. Also tests that opening and saving a
// level changes nothing.
#include <fmt/format.h>
#include "engine/files/AtomicWrite.h"
#include "engine/files/Files.h"
#include "engine/json/Json.h"
#include "leveldrawing/LevelSaving.h"
#include "leveldrawing/Tools.h"
#include "match3/board/HeadlessGame.h"
#include "tools/levels/Commands.h"
#include "tools/levels/Rules.h"

bool Take(int number, const std::string& file) {
    const std::string path = Campaign::PathOf(number), text = Campaign::Has(number) ? Files::ReadOrFail(path) : "";
    const std::string saved = LevelSaving::TakeOver(LevelDrawing::Open(LevelFile::Read(file)).Result(), text, path);
    if (saved != text) AtomicWrite(path, saved);
    for (auto& fault : FaultsOf(number, Campaign::Read(number))) fmt::print("{}\n", fault);
    return true;
}

// ---- the test: opening and saving

static bool IsKept(int number) {
    const std::string path = Campaign::PathOf(number), text = Files::ReadOrFail(path);
    const LevelDrawing drawing = LevelDrawing::Open(Campaign::Read(number).record);
    const bool isSame =
        JsonHelper::ToJson(drawing.Result()) == JsonHelper::ToJson(drawing.opened) && LevelSaving::Text(drawing, text, path) == text;
    if (!isSame) fmt::print("{}: opening and saving changes it\n", path);
    return isSame;
}

// Plays the first three moves that the hint suggests. Returns the board's hash.
static uint64_t Play(const LevelStructure& level, uint32_t seed) {
    HeadlessGame game(std::make_shared<const LevelStructure>(level), seed);
    for (int moves = 0; moves < 3 && !game.IsOver() && game.PlayHint(); ++moves) game.RunUntilStable();
    return game.core.Hash();
}

static bool SurvivesItsText(int drawingNumber) {
    DotNetRandom random(drawingNumber);
    const int number = drawingNumber * 2 + 1;
    LevelDrawing drawing = drawingNumber % 10 == 0 ? LevelDrawing::New() : LevelDrawing::Open(Campaign::Read(number).record);
    for (int click = 0; click < 200; ++click) {
        const LETool& tool = LETools()[static_cast<size_t>(random.NextRange(0, static_cast<int>(LETools().size())))];
        const Point cell(random.NextRange(0, LEGrid::Width), random.NextRange(0, LEGrid::Height));
        const int way = random.NextRange(0, 4);
        way < 3 ? tool.Click(drawing.Grid, cell, way == 0) : tool.Scroll(drawing.Grid, cell, 1);
    }
    const std::string path = Campaign::PathOf(number), old = drawing.opened.GetWidth() ? Files::ReadOrFail(path) : "";
    try {
        const std::string text = LevelSaving::Text(drawing, old, path);
        const LevelStructure read = LevelText::Parse(text, path).record, drawn = drawing.Result();
        if (Play(read, 7) == Play(drawn, 7) && JsonHelper::ToJson(LevelDrawing::Open(read).Result()) == JsonHelper::ToJson(read))
            return true;
        fmt::print("drawing {}: its text plays another game\n", drawingNumber);
    } catch (const std::exception& e) {
        fmt::print("drawing {}: {}\n", drawingNumber, e.what());
    }
    return false;
}

bool Roundtrip(int drawings) {
    int levels = 0, changed = 0, lost = 0;
    for (int number = 1; number <= AppLevelsMeta::levelNum; ++number)
        if (Campaign::Has(number)) {
            ++levels;
            changed += !IsKept(number);
        }
    fmt::print("{} levels opened and saved, {} files changed\n", levels, changed);
    for (int i = 0; i < drawings; ++i) lost += !SurvivesItsText(i);
    fmt::print("{} drawings of 200 clicks, {} changed by their text\n", drawings, lost);
    return changed + lost == 0;
}
