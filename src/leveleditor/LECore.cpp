#include "leveleditor/LECore.h"
#include <fmt/format.h>
#include "engine/Device.h"
#include "engine/files/AtomicWrite.h"
#include "engine/files/Files.h"
#include "engine/files/Resources.h"
#include "engine/json/JsonRecord.h"
#include "foundation/Log.h"
#include "foundation/text/TextParser.h"
#include "foundation/time/ServerTime.h"
#include "leveldrawing/LevelRules.h"
#include "leveldrawing/LevelSaving.h"
#include "leveleditor/LevelServerService.h"
#include "leveleditor/LocalLevels.h"
#include "match3/board/HeadlessGame.h"
#include "match3/levelfiles/AppLevels.h"
#include "match3/levelfiles/LevelText.h"
#include "ui/App.h"
#include "ui/services/Developers.h"
#include "ui/services/Flow.h"

JSON_RECORD(KeptDrawing)

static const Log logger = Log::create<LECore>();
static LECore* instance = nullptr;

std::string CampaignText::PathOf(int number) {
    if (auto there = Resources::FindFile(AppLevels::TextFile(number))) return *there;
    auto first = Resources::FindFile(AppLevels::TextFile(1));
    if (!first) throw Error("this build has no level texts");
    return first->substr(0, first->rfind('/') + 1) + std::to_string(number) + ".level";
}
std::string CampaignText::NameOf(int number) { return fmt::format("{}.level", number); }
std::string CampaignText::Read(int number) { return Files::Read(PathOf(number)).value_or(""); }

LECore::LECore(App& app) : app(app) { instance = this; }
LECore::~LECore() { instance = nullptr; }
LECore& LECore::Instance() {
    if (!instance) throw InvalidOperationError("Using LevelEditor instance not from Level editor State");
    return *instance;
}

// ---- undo and redo

void LECore::InputHistoryStepBack() {
    if (!history.StepBack(drawing)) {
        if (!LeadsBack()) return; // otherwise undo returns to the unsaved drawing of the previous level
        const Source there = *leftBehind;
        if (!TryTo(fmt::format("Level {}", there.number), [&] { Reopen(there); }) || !history.StepBack(drawing)) return;
    }
    Changed();
    onOpened();
}
void LECore::InputHistoryStepForward() {
    if (history.StepForward(drawing)) {
        Changed();
        onOpened();
    }
}
void LECore::ClearLvl() {
    const LEGrid cleared = LevelDrawing::New().Grid;
    if (drawing.Grid == cleared) return;
    history.SetAside(drawing);
    drawing.Grid = cleared;
}

// ---- levels

// Returns whether a level file would stay the same if `record` was saved into it. `text` is the file's present content, and
// `there` is the level that was read from it.
static bool Holds(const std::string& text, const std::string& name, const LevelStructure& there, const LevelStructure& record) {
    return LevelText::Change(text, name, there, record, {}) == text;
}
static std::optional<LevelDrawing> ReadText(const std::string& text, const std::string& name) {
    try {
        LevelDrawing drawing = LevelDrawing::Open(LevelText::Parse(text, name).record);
        drawing.ownText = text;
        return drawing;
    } catch (const std::exception&) { // the text is empty or broken
        return std::nullopt;
    }
}
static bool IsSame(const LevelDrawing& a, const LevelDrawing& b) {
    return a.Grid == b.Grid && JsonHelper::ToJson(a.Settings) == JsonHelper::ToJson(b.Settings);
}

// Opens a level and shows it as it is stored. Undo returns to the unsaved drawings of this level, the newest first. Only when the
// program starts, the last drawing is shown instead, if it wasn't saved.
void LECore::Show(LevelDrawing stored, Source from) {
    const bool begins = history.Count() == 0;
    if (!begins) Keep(); // so that the drawing can be restored when its level is opened again
    if (!begins && !isSaved) leftBehind = source;
    if (leftBehind == from) leftBehind.reset();
    const std::optional<KeptDrawing> kept = Kept(from);
    const bool comesBack = begins && kept && !kept->isSaved && !IsSame(*kept, stored);
    std::vector<LevelDrawing> drawn = kept ? kept->Unsaved() : std::vector<LevelDrawing>();
    for (size_t i = drawn.size(); i-- > 0;)
        if (IsSame(drawn[i], stored) ||
            std::any_of(drawn.begin() + static_cast<ptrdiff_t>(i) + 1, drawn.end(), [&](auto& newer) { return IsSame(drawn[i], newer); }))
            drawn.erase(drawn.begin() + static_cast<ptrdiff_t>(i));
    drawn.push_back(std::move(stored));
    if (comesBack) std::swap(drawn.back(), drawn[drawn.size() - 2]);
    drawing = drawn[0];
    history = LEHistory(drawing);
    for (size_t i = 1; i < drawn.size(); ++i) {
        history.AddDrawing(drawing, drawn[i]);
        drawing = drawn[i];
    }
    source = from;
    ++openedCount;
    isSaved = !comesBack;
    isStale = false;
    keptGrid = drawing.Grid;
    if (!from.IsCampaign()) Write(); // after a restart, the drawing can be restored only from this file
    AtomicWrite(Files::DataFolder() + "/LevelEditor/last", from.Name(), Flush::later);
    onOpened();
}
void LECore::OpenNumber(int number) {
    const std::string text = CampaignText::Read(number);
    if (text.empty()) throw Error(fmt::format("there is no level {}", number));
    Show(LevelDrawing::Open(LevelText::Parse(text, CampaignText::NameOf(number)).record), {.number = number});
}
void LECore::OpenLevel(const LevelStructure& level, const std::string& place) {
    level.Check();
    if (level.GetWidth() == 0) throw Error("it has no board");
    Show(LevelDrawing::Open(level), {place, level.LevelId, place == "copy" ? 0 : level.GroupId});
}
void LECore::NewLevel() { Show(LevelDrawing::New(), {}); }

void LECore::Reopen(const Source& there) {
    if (there.number == 0) NewLevel();
    else if (there.IsCampaign()) OpenNumber(there.number);
    else ComeBack(there);
}
void LECore::ComeBack(Source from) {
    const auto kept = Kept(from);
    if (!kept) throw Error("its drawing no longer exists");
    LevelDrawing stored = *kept;
    stored.ownText.reset();
    if (!kept->isSaved) stored.opened.GetWidth() ? stored.Load(stored.opened) : void(stored = LevelDrawing::New());
    Show(std::move(stored), from);
}
bool LECore::TryTo(const std::string& what, const std::function<void()>& open) {
    try {
        open();
        return true;
    } catch (const std::exception& error) {
        SetTrouble(what + " can't be opened.\n" + error.what());
        logger.warn(trouble);
        return false;
    }
}
void LECore::Start() {
    const int wanted = std::exchange(AdmModule::editorLevel, 0);
    if (wanted && TryTo(fmt::format("Level {}", wanted), [&] { OpenNumber(wanted); })) return;
    const Source last = Source::Of(Files::Read(Files::DataFolder() + "/LevelEditor/last").value_or(""));
    if (!TryTo(fmt::format("Level {}", last.number), [&] { Reopen(last); })) NewLevel();
}

// ---- unsaved drawings

std::vector<LevelDrawing> KeptDrawing::Unsaved() const {
    std::vector<LevelDrawing> all = others;
    if (!isSaved) all.push_back(*this);
    return all;
}

std::string LECore::Source::Name() const {
    if (IsCampaign()) return std::to_string(number);
    return fmt::format("{}-{}", place, number) + (group ? fmt::format("-{}", group) : "");
}
LECore::Source LECore::Source::Of(const std::string& name) {
    Source source;
    char place[16];
    if (std::sscanf(name.c_str(), "%15[a-z]-%d-%d", place, &source.number, &source.group) >= 2) source.place = place;
    else source.number = TextParser::Int(name).value_or(0);
    return source;
}
std::string LECore::Origin() const {
    if (source.number == 0) return "";
    return source.number == Number() ? source.place : fmt::format("from {} {}", source.place, source.number);
}
std::string LECore::DrawingFile(const Source& of) { return fmt::format("{}/LevelEditor/{}.json", Files::DataFolder(), of.Name()); }
std::optional<KeptDrawing> LECore::Kept(const Source& of) {
    const std::string file = DrawingFile(of);
    try {
        if (auto text = Files::Read(file)) return JsonHelper::Deserialize<KeptDrawing>(*text);
    } catch (const std::exception& error) {
        logger.error(file + ": " + error.what());
    }
    return std::nullopt;
}
void LECore::Keep() {
    if (!isStale && drawing.Grid == keptGrid) return;
    isSaved = false;
    ++changes;
    Write();
}
// Must be fast, because it is called in each frame in which the designer changes the drawing.
void LECore::Write() {
    isStale = false;
    keptGrid = drawing.Grid;
    std::string text = JsonHelper::SerializeToString(drawing);
    text.pop_back();
    AtomicWrite(DrawingFile(source), fmt::format("{},\"isSaved\":{},\"others\":{}}}", text, isSaved, history.UnsavedAsJson()),
                Flush::later);
}
void LECore::Replace(const Source& there, std::optional<LevelDrawing> stored) {
    const std::optional<KeptDrawing> kept = there == source ? std::nullopt : Kept(there);
    std::vector<LevelDrawing> replaced = kept ? kept->Unsaved() : std::vector<LevelDrawing>();
    for (auto& one : replaced)
        if (stored && !one.ownText) one.ownText = stored->ownText;
    if (stored) replaced.push_back(std::move(*stored));
    history.AddReplaced(replaced, drawing);
}
void LECore::MoveTo(Source to, const std::optional<std::string>& formerText) {
    const KeptDrawing left{drawing, true, to == source ? std::vector<LevelDrawing>() : history.UnsavedHere()};
    Files::Delete(DrawingFile(source));
    Files::Delete(DrawingFile(to));
    if (!left.others.empty()) AtomicWrite(DrawingFile(source), JsonHelper::SerializeToString(left), Flush::later);
    history.Saved(drawing, formerText);
    if (leftBehind == to) leftBehind.reset();
    source = to;
    isSaved = true;
    isStale = false;
    keptGrid = drawing.Grid;
    if (!to.IsCampaign() || history.HasUnsaved()) Write();
    AtomicWrite(Files::DataFolder() + "/LevelEditor/last", to.Name(), Flush::later);
}
void LECore::Update(const LEPointer& pointer) {
    InputManager.Update(drawing.Grid, pointer, [this] { AddInputAction(); });
    Keep();
    if (++updates % 30 == 0) FollowText();
}

// Shows what `levels tune` or a colleague has written into the file of a saved level. One undo brings back the previous drawing.
void LECore::FollowText() {
    if (!isSaved || !source.IsCampaign() || source.number == 0) return;
    const std::string text = CampaignText::Read(source.number), name = CampaignText::NameOf(source.number);
    if (text == std::exchange(seenText, text)) return;
    LevelDrawing stored = drawing;
    try {
        stored.Reopen(LevelText::Parse(text, name).record);
        if (LevelText::Change(text, name, stored.Result(), drawing.Result(), {}) == text) return;
    } catch (const std::exception&) { // perhaps the file is still being written
        return;
    }
    history.AddDrawing(drawing, stored);
    drawing = std::move(stored);
    history.Saved(drawing);
    keptGrid = drawing.Grid;
    app.levels->Forget(source.number);
    onOpened();
}

// ---- saving

std::string LECore::TextReplaces() const {
    const std::string text = CampaignText::Read(Number()), name = CampaignText::NameOf(Number());
    if (text.empty()) return "";
    std::optional<CampaignLevel> there;
    try {
        there = LevelText::Parse(text, name);
    } catch (const std::exception& error) {
        return fmt::format("The level's file is broken, not your drawing:\n{}\nYour drawing can take its place.", error.what());
    }
    if (source == Source{.number = Number()}) {
        const bool hasOwnText = drawing.ownText && !drawing.ownText->empty();
        if (hasOwnText || !LevelSaving::OverwritesChanges(drawing, text, name)) return "";
        return fmt::format("Level {} has changed in the campaign since you began to draw.\n{}", Number(), replacesDrawing);
    }
    if (Holds(text, name, there->record, drawing.Result())) return "";
    const std::string idea = there->idea.empty() ? "" : ": \"" + there->idea + "\"";
    return fmt::format("There is another level {} in the campaign{}.\n{}", Number(), idea, replacesDrawing);
}
void LECore::SaveText() {
    const Source to{.number = Number()};
    const std::string name = CampaignText::NameOf(to.number), there = CampaignText::Read(to.number);
    std::optional<LevelDrawing> old = ReadText(there, name);
    if (!there.empty() && !old) // keep a broken file, because it may have been written by hand
        AtomicWrite(fmt::format("{}/LevelEditor/broken-{}", Files::DataFolder(), name), there);

    const bool hasOwnText = source == to && drawing.ownText && !drawing.ownText->empty();
    const std::string text = hasOwnText ? *drawing.ownText : old && source.number == to.number ? there : "";
    if (text.empty()) drawing.NormalizeWeights();
    const bool wasDrawnOnIt = hasOwnText || (source.IsCampaign() && !drawing.ownText);
    const std::string saved = wasDrawnOnIt ? LevelSaving::Text(drawing, text, name) : LevelSaving::TakeOver(drawing.Result(), text, name);
    const LevelStructure record = LevelText::Parse(saved, name).record;
    if (source != to || !TextReplaces().empty()) Replace(to, saved == there ? std::nullopt : std::move(old));
    if (saved != there) AtomicWrite(CampaignText::PathOf(to.number), saved);
    app.levels->Forget(to.number);
    drawing.Saved(record);
    MoveTo(to, hasOwnText ? std::optional(there) : std::nullopt);
    FollowText();
}

std::string LECore::Unfinished(const LevelStructure& level, bool hasLesson) {
    const auto faults = FaultsOf(level, hasLesson);
    if (faults.empty()) return "";
    const std::string others = faults.size() > 1 ? fmt::format("\n(and {} more)", faults.size() - 1) : "";
    return ", but it isn't finished:\n" + faults[0].Message() + others;
}

std::string LECore::CopyReplaces() const {
    const auto there = LocalLevels::Find(Number());
    if (!there || source == Source{"copy", Number()} || JsonHelper::ToJson(*there) == JsonHelper::ToJson(drawing.Result())) return "";
    return fmt::format("There is another copy of level {}.\n{}", Number(), replacesDrawing);
}
void LECore::SaveCopy() {
    const Source to{"copy", Number()};
    drawing.Result().Check(); // otherwise the copy couldn't be opened again
    const bool replaces = !CopyReplaces().empty();
    if (replaces) {
        LevelDrawing old = LevelDrawing::Open(*LocalLevels::Find(Number()));
        old.ownText = "";
        Replace(to, std::move(old));
    }
    LocalLevels::Save(drawing);
    if (source == to) {
        drawing.Saved(drawing.Result());
        MoveTo(to, {});
    } else if (replaces) {
        Write();
    }
}

LECore::Upload LECore::StartUpload() {
    Keep();
    return {drawing.Result(), openedCount, changes};
}
void LECore::OnUploaded(const Upload& upload, int id, std::optional<LevelDrawing> replaced) {
    const Source there{"draft", upload.level.LevelId, upload.level.GroupId};
    if (replaced) replaced->ownText = "";
    if (!IsOpen(upload)) { // another drawing has been opened meanwhile
        if (!replaced) return;
        KeptDrawing kept = Kept(there).value_or(KeptDrawing{*replaced, true, {}});
        kept.others.push_back(*replaced);
        return AtomicWrite(DrawingFile(there), JsonHelper::SerializeToString(kept), Flush::later);
    }
    Keep();
    Replace(there, std::move(replaced));
    drawing.Settings.id = id;
    if (upload.changes == changes) {
        const std::optional<std::string> formerText = drawing.ownText;
        drawing.Saved(upload.level);
        MoveTo(there, formerText);
    } else {
        Changed(); // the drawing has been changed meanwhile
    }
}

// ---- test plays

void LECore::Play() {
    auto level = std::make_shared<const LevelStructure>(drawing.Result());
    level->Check();
    if (level->MovesCount < 1) throw Error("it has no moves");
    const uint32_t seed = level->Seed ? level->Seed : static_cast<uint32_t>(ServerTime::GetUtcNow().Ticks()) | 1;
    if (level->ChipTypeSpawnBalance.empty()) throw Error("Nothing falls in. Give some colours a weight (\"Pieces\").");
    // Runs the same game up to its first move, to detect levels that can't be played.
    {
        HeadlessGame game(level, seed);
        game.RunUntilStable();
        if (game.core.LevelTasksProgress.IsComplete())
            throw Error("It is won before the first move. Draw what its goals count, or choose others (\"Goals\").");
        if (game.core.IsNoMovesDefeat())
            throw Error("No move is possible, however its pieces are shuffled. It needs more room for plain ones.");
    }
    played = level;
    app.flow->PlayLevel(StartLevel(level, 0, Match3GameReason::LevelEditor, {}, seed));
}
void LECore::OnPlayed(std::shared_ptr<const LevelStructure> level, const std::string& place,
                      std::shared_ptr<const GameStatistics> statistics) {
    result = std::move(statistics);
    if (level && level != played) { // the test play has continued with another level
        const std::string text = CampaignText::Read(level->LevelId), name = CampaignText::NameOf(level->LevelId);
        // A level of the level server keeps its place and group, even if the campaign has the same board under that number.
        const bool isServers = level->id != 0 && !LevelServerService::Instance().IsLocal();
        const bool isCampaigns = !isServers && !text.empty() && Holds(text, name, LevelText::Parse(text, name).record, *level);
        isCampaigns ? OpenNumber(level->LevelId) : OpenLevel(*level, place.empty() ? Stage::Production.name : place);
    }
    played = nullptr;
}
void LECore::TakeResult() {
    if (!result) return;
    GameStatistics statistics = *result;
    result = nullptr;
    if (statistics.finished == DateTime()) statistics.finished = DateTime(Device::UtcTicks());
    gameStats.emplace_back(statistics);
}
