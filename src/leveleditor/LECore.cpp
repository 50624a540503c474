#include "leveleditor/LECore.h"
#include <fmt/format.h>
#include "drawing/LevelSaving.h"
#include "engine/AtomicWrite.h"
#include "engine/Device.h"
#include "engine/Files.h"
#include "engine/Resources.h"
#include "foundation/JsonRecord.h"
#include "foundation/Log.h"
#include "foundation/TextParser.h"
#include "match3/board/GameCore.h"
#include "match3/board/LevelText.h"
#include "ui/App.h"
#include "ui/services/Developers.h"
#include "ui/services/Flow.h"

JSON_RECORD(KeptDrawing)

static const Log logger = Log::create<LECore>();
static LECore* instance = nullptr;

std::string CampaignText::PathOf(int number) {
    const std::string name = fmt::format("levels/campaign/{}.level", number);
    if (auto there = Resources::FindFile(name)) return *there;
    auto first = Resources::FindFile("levels/campaign/1.level");
    if (!first) throw Error("this build has no level texts");
    return first->substr(0, first->rfind('/') + 1) + std::to_string(number) + ".level";
}
std::string CampaignText::Read(int number) { return Files::Read(PathOf(number)).value_or(""); }

LECore::LECore(App& app) : app(app) { instance = this; }
LECore::~LECore() { instance = nullptr; }
LECore& LECore::Instance() {
    if (!instance) throw InvalidOperationError("Using LevelEditor instance not from Level editor State");
    return *instance;
}

// ---- steps

void LECore::InputHistoryStepBack() {
    if (history.StepBack(drawing)) Changed(), onOpened();
}
void LECore::InputHistoryStepForward() {
    if (history.StepForward(drawing)) Changed(), onOpened();
}
void LECore::ClearLvl() {
    const LEGrid cleared = LevelDrawing::New().Grid;
    if (drawing.Grid == cleared) return;
    history.SetAside(drawing);
    drawing.Grid = cleared;
}

// ---- levels

static bool IsSame(const LevelDrawing& a, const LevelDrawing& b) { return a.Grid == b.Grid && JsonHelper::ToJson(a.Settings) == JsonHelper::ToJson(b.Settings); }

// What was drawn of it and not saved, the oldest first, lies before what is stored. When the program begins, the newest is shown.
void LECore::Show(LevelDrawing stored, Source from) {
    const bool begins = history.Count() == 0;
    if (!begins) Keep();                                // what leaves the screen comes back with its level
    std::vector<LevelDrawing> drawn;
    if (auto kept = Kept(from)) {
        drawn = std::move(kept->others);
        if (!kept->isSaved) drawn.push_back(*kept);
    }
    for (size_t i = drawn.size(); i-- > 0;)
        if (IsSame(drawn[i], stored) || std::any_of(drawn.begin() + static_cast<ptrdiff_t>(i) + 1, drawn.end(), [&](auto& newer) { return IsSame(drawn[i], newer); }))
            drawn.erase(drawn.begin() + static_cast<ptrdiff_t>(i));
    const bool comesBack = begins && !drawn.empty();
    drawn.insert(drawn.end() - comesBack, std::move(stored));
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
    if (from.place != Place::campaign) Write();         // the next start can't read it anywhere else
    AtomicWrite(Files::DataFolder() + "/LevelEditor/last", from.Name(), Flush::later);
    onOpened();
}
void LECore::OpenNumber(int number) {
    const std::string text = CampaignText::Read(number);
    if (text.empty()) throw Error(fmt::format("there is no level {}", number));
    Show(LevelDrawing::Open(LevelText::Parse(text, fmt::format("{}.level", number)).record), {.number = number});
}
void LECore::OpenLevel(const LevelStructure& level, Place place) {
    level.Check();
    if (level.GetWidth() == 0) throw Error("it has no board");
    Show(LevelDrawing::Open(level), {place, level.LevelId, place == Place::server ? level.GroupId : 0});
}
void LECore::NewLevel() { Show(LevelDrawing::New(), {}); }

void LECore::ComeBack(Source from) {
    const auto kept = Kept(from);
    if (!kept) throw Error("its drawing is gone");
    LevelDrawing stored = *kept;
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
    if (last.number == 0 || !TryTo(fmt::format("Level {}", last.number), [&] { last.place == Place::campaign ? OpenNumber(last.number) : ComeBack(last); })) NewLevel();
}

// ---- what nobody has saved yet

std::string LECore::Source::Name() const {
    return place == Place::campaign ? std::to_string(number) : place == Place::copy ? fmt::format("copy-{}", number) : fmt::format("server-{}-{}", group, number);
}
LECore::Source LECore::Source::Of(const std::string& name) {
    Source source;
    if (std::sscanf(name.c_str(), "server-%d-%d", &source.group, &source.number) == 2) source.place = Place::server;
    else if (std::sscanf(name.c_str(), "copy-%d", &source.number) == 1) source.place = Place::copy;
    else source = {.number = TextParser::Int(name).value_or(0)};
    return source;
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
void LECore::Write() {                                  // in each frame of a stroke
    isStale = false;
    keptGrid = drawing.Grid;
    std::string text = JsonHelper::SerializeToString(drawing);
    text.pop_back();
    AtomicWrite(DrawingFile(source), fmt::format("{},\"isSaved\":{},\"others\":{}}}", text, isSaved, history.UnsavedAsJson()), Flush::later);
}
void LECore::MoveTo(Source to) {
    Files::Delete(DrawingFile(source));
    Files::Delete(DrawingFile(to));                     // also of the level that lay there before
    history.Saved(drawing);
    source = to;
    isSaved = true;
    isStale = false;
    keptGrid = drawing.Grid;
    if (to.place != Place::campaign) Write();
    AtomicWrite(Files::DataFolder() + "/LevelEditor/last", to.Name(), Flush::later);
}
void LECore::Update(const LEPointer& pointer) {
    InputManager.Update(drawing.Grid, pointer, [this] { AddInputAction(); });
    Keep();
    if (++updates % 30 == 0) FollowText();
}

// What `levels tune` or a colleague writes into a saved level's file is shown at once; what was there before is one step back.
void LECore::FollowText() {
    if (!isSaved || source.place != Place::campaign || source.number == 0) return;
    const std::string text = CampaignText::Read(source.number), name = fmt::format("{}.level", source.number);
    if (text == std::exchange(seenText, text)) return;
    LevelDrawing stored = drawing;
    try {
        stored.Reopen(LevelText::Parse(text, name).record);
        if (LevelText::Change(text, name, stored.Result(), drawing.Result(), {}) == text) return;
    } catch (const std::exception&) {                   // somebody is in the midst of writing it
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

std::string LECore::Replaces() const {
    const std::string text = Number() == source.number ? "" : CampaignText::Read(Number());
    if (text.empty()) return "";
    const CampaignLevel level = LevelText::Parse(text, fmt::format("{}.level", Number()));
    return fmt::format("Level {} is {}. Nothing of it will be left.", Number(), level.idea.empty() ? "there already" : "\"" + level.idea + "\"");
}
void LECore::SaveText() {
    const int number = Number();
    const std::string path = CampaignText::PathOf(number), name = fmt::format("{}.level", number), text = number == source.number ? CampaignText::Read(number) : "";
    if (text.empty()) drawing.CountInOnes();
    const bool isElsewhere = source.place != Place::campaign && !text.empty();
    const std::string saved = isElsewhere ? LevelSaving::TakeOver(drawing.Result(), text, name) : LevelSaving::Text(drawing, text, name);
    const LevelStructure record = LevelText::Parse(saved, name).record;
    if (saved != text) AtomicWrite(path, saved);
    app.levels->Forget(number);
    drawing.Saved(record);
    MoveTo({.number = number});
    FollowText();
}

LECore::Upload LECore::StartUpload() {
    Keep();
    return {drawing.Result(), openedCount, changes};
}
void LECore::OnUploaded(const Upload& upload, int id) {
    if (upload.openedCount != openedCount) return;      // she draws another one by now
    Keep();
    drawing.Settings.id = id;
    if (upload.changes == changes) {
        drawing.Saved(upload.level);
        MoveTo({Place::server, upload.level.LevelId, upload.level.GroupId});
    } else {
        Changed();                                      // she has drawn on
    }
}

// ---- trying it

void LECore::Play() {
    auto level = std::make_shared<const LevelStructure>(drawing.Result());
    level->Check();
    if (level->MovesCount < 1) throw Error("it has no moves");
    const StartLevel start(level, 0, Match3GameReason::LevelEditor);
    if (level->ChipTypeSpawnBalance.empty()) throw Error("Nothing falls in. Give some colours a weight (\"Pieces\").");
    const GameCore core({}, start);                     // what can't be built stays here, with its reason
    if (core.LevelTasksProgress.IsComplete()) throw Error("It is won before the first move. Draw what its goals count, or choose others (\"Goals\").");
    played = level;
    app.flow->PlayLevel(start);
}
void LECore::OnPlayed(std::shared_ptr<const LevelStructure> level, std::shared_ptr<const GameStatistics> statistics) {
    result = std::move(statistics);
    if (level && level != played) {                     // she went on to another one there
        const std::string text = CampaignText::Read(level->LevelId), name = fmt::format("{}.level", level->LevelId);
        const bool isCampaigns = !text.empty() && LevelText::Change(text, name, LevelText::Parse(text, name).record, *level, {}) == text;
        isCampaigns ? OpenNumber(level->LevelId) : OpenLevel(*level, Place::server);
    }
    played = nullptr;
}
void LECore::TakeResult() {
    if (!result) return;
    GameStatistics statistics = *result;
    result = nullptr;
    if (statistics.finished == DateTime()) statistics.finished = DateTime(Device::LocalTicks());
    gameStats.emplace_back(statistics);
}
