#include "match3/board/HeadlessGame.h"
#include "foundation/text/TextParser.h"

static constexpr int longestUnrest = 20'000; // frames after which a board that still moves is an error
static constexpr const char* nothing = "nothing";

BoardContext HeadlessGame::With(BoardContext context) {
    context.screens = this;
    context.reports = this;
    return context;
}
HeadlessGame::HeadlessGame(std::shared_ptr<const LevelStructure> level, uint32_t seed, BoardContext context)
    : core(With(context), StartLevel(std::move(level), 0, Match3GameReason::Common, {}, seed)) {
    listener = Match3EventManager::OnEventAction.Add([this](const Match3Event& event) { OnEvent(event.kind); });
    core.StartGame();
    core.OnCloseStartTaskUI();
}

void HeadlessGame::OnEvent(Match3Event::Kind kind) {
    if (news.empty()) return;
    const size_t last = news.size() - 1;
    if (kind == Match3Event::TutorSwitchWaitingForStable && news[last] == nothing) swapping = last;
    if (kind == Match3Event::OnMoveMade) news[std::exchange(swapping, {}).value_or(last)] = "a move";
    if (kind == Match3Event::TutorSwapBack) news[std::exchange(swapping, {}).value_or(last)] = "swapped back";
    if (kind == Match3Event::TutorSwitchInstantly) news[last] = "refused";
}

void HeadlessGame::Step() {
    core.FixedUpdate();
    if (std::exchange(isDeclined, false)) core.GameFinishedPlayerLose();
}
bool HeadlessGame::IsReady() const {
    return core.InputManager.IsInputAllowed() && !core.OnGridStableManagers.IsWaitingForStable && core.ProcessManager.FieldIsStable();
}
void HeadlessGame::RunUntilStable() {
    for (int frames = 0; !IsOver() && !IsReady(); ++frames) {
        if (frames == longestUnrest) throw Error("the board has not come to rest for " + std::to_string(longestUnrest) + " frames");
        Step();
    }
}
void HeadlessGame::RunTo(int frame) {
    while (!IsOver() && core.Frame() < frame) Step();
}
void HeadlessGame::PlayToTheEnd() {
    for (int frames = 0;
         !core.ProcessManager.FieldIsStable() || (Result() == Match3GameResult::PlayerWin && !core.EndLevelManager.IsFinished());
         ++frames) {
        if (frames == longestUnrest) throw Error("the board has not come to rest for " + std::to_string(longestUnrest) + " frames");
        Step();
    }
}

void HeadlessGame::Play(const Entry& entry) {
    if (!core.InputManager.IsInputAllowed() && entry.action != "booster") {
        news.push_back("ignored, because the board accepted no input");
        return;
    }
    InputManager& input = core.InputManager;
    const Point first = entry.cells.empty() ? Point::NaN() : entry.cells[0],
                second = entry.cells.size() < 2 ? Point::NaN() : entry.cells[1];
    news.push_back(nothing);
    if (entry.action == "booster") {
        core.AddBoostersOnField({entry.booster});
        news.back() = "placed";
    } else if (entry.action == "swap") {
        if (core.Grid.IsInGridBounds(second.X, second.Y)) input.OnSwap(first, second, Point::NaN());
        else input.OnSwap(first, Point::NaN(), second);
    } else if (entry.action == "double") {
        input.OnDoubleClick(first);
    } else if (entry.action == "tap") {
        input.OnSingleClick(first);
    } else {
        core.TrickManager.OnTrickClicked(*EnumValue<TrickId>(entry.action));
        if (!core.TrickManager.IsInTrickMode()) return;
        if (entry.isDrag) {
            input.OnSwap(first, second, Point::NaN());
        } else {
            input.OnSingleClick(first);
            if (entry.action == "hand") input.OnSingleClick(second);
        }
        if (core.TrickManager.IsInTrickMode()) core.TrickManager.CancelUseTrickMode();
    }
}

bool HeadlessGame::PlayHint() {
    const std::optional<Move> hint = core.HintManager.Hint();
    if (!hint) return false;
    if (hint->IsDoubleClick()) core.InputManager.OnDoubleClick(hint->Pos1);
    else core.InputManager.OnSwap(hint->Pos1, hint->Pos2, Point::NaN());
    return true;
}

// ---- moves files

static std::vector<std::string_view> WordsOf(std::string_view row) {
    std::vector<std::string_view> words;
    for (size_t at = 0; (at = row.find_first_not_of(" \t", at)) != std::string_view::npos;) {
        const size_t stop = std::min(row.find_first_of(" \t", at), row.size());
        words.push_back(row.substr(at, stop - at));
        at = stop;
    }
    return words;
}
static int ReadFrame(std::string_view word) { // "@120"
    const auto frame = TextParser::Int(word.substr(1));
    if (!frame || *frame < 0) throw Error(fmt::format("\"{}\" is no frame", word));
    return *frame;
}
static Point ReadCell(std::string_view word) { // "3,4"
    const size_t comma = word.find(',');
    const auto x = TextParser::Int(word.substr(0, comma));
    const auto y = comma == std::string_view::npos ? std::nullopt : TextParser::Int(word.substr(comma + 1));
    if (!x || !y || std::abs(*x) > 1000 || std::abs(*y) > 1000) throw Error(fmt::format("\"{}\" is no cell; write cells like 3,4", word));
    return {*x, *y};
}
static HeadlessGame::Entry ReadEntry(std::vector<std::string_view> words) {
    HeadlessGame::Entry entry;
    if (words[0][0] == '@') {
        entry.frame = ReadFrame(words[0]);
        words.erase(words.begin());
        if (words.empty()) throw Error("an action is missing after the frame");
    }
    entry.action = words[0];
    entry.text = std::string(words[0].data(), static_cast<size_t>(words.back().data() + words.back().size() - words[0].data()));
    if (entry.action == "booster") {
        const auto booster = words.size() == 2 ? EnumValue<BoosterId>(words[1]) : std::nullopt;
        if (!booster) throw Error("boosters are LINE BOMB LIGHTNING ROCKET");
        entry.booster = *booster;
        return entry;
    }

    static const std::map<std::string_view, size_t> cellsOf{{"swap", 2},   {"double", 1}, {"tap", 1},
                                                            {"hammer", 1}, {"pick", 1},   {"hand", 2}};
    const auto action = cellsOf.find(entry.action);
    if (action == cellsOf.end())
        throw Error(fmt::format("\"{}\" is unknown; entries are swap double tap hammer pick hand booster", entry.action));
    if (entry.action == "hand" && words.size() == 4 && words.back() == "drag") {
        entry.isDrag = true;
        words.pop_back();
    }
    if (words.size() != action->second + 1)
        throw Error(fmt::format("{} needs {}, like 3,4", entry.action, action->second == 1 ? "one cell" : "two cells"));
    for (size_t i = 1; i < words.size(); ++i) entry.cells.push_back(ReadCell(words[i]));
    return entry;
}

std::vector<HeadlessGame::Entry> HeadlessGame::ParseMoves(std::string_view text, const std::string& file) {
    std::vector<Entry> entries;
    for (int line = 1; !text.empty(); ++line) {
        const size_t end = text.find('\n');
        const std::string_view row = text.substr(0, end);
        text = end == std::string_view::npos ? std::string_view() : text.substr(end + 1);
        const auto words = WordsOf(TextParser::Trim(row.substr(0, row.find("//"))));
        if (words.empty()) continue;
        try {
            entries.push_back(ReadEntry(words));
        } catch (const Error& e) {
            throw Error(fmt::format("{}:{}: {}", file, line, e.what()));
        }
    }
    return entries;
}
