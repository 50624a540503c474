#include "leveleditor/LECore.h"
#include <fmt/format.h>
#include "drawing/LevelSaving.h"
#include "engine/AtomicWrite.h"
#include "engine/Device.h"
#include "engine/Files.h"
#include "engine/Resources.h"
#include "foundation/Json.h"
#include "foundation/Log.h"
#include "foundation/TextParser.h"
#include "match3/board/GameCore.h"
#include "match3/board/LevelText.h"
#include "ui/App.h"
#include "ui/services/Developers.h"
#include "ui/services/Flow.h"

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
void LECore::ClearLvl() { drawing.Grid = LevelDrawing::New().Grid; }

// ---- levels

void LECore::Show(LevelDrawing stored, Source from) {
    if (history.Count()) Keep();                        // what leaves the screen comes back with its level
    std::optional<LevelDrawing> unsaved = Kept(from.number);
    if (unsaved && unsaved->Grid == stored.Grid && JsonHelper::ToJson(unsaved->Settings) == JsonHelper::ToJson(stored.Settings)) unsaved.reset();
    const bool comesBack = unsaved && history.Count() == 0;         // the program begins
    const LevelDrawing before = comesBack || !unsaved ? stored : *unsaved;
    drawing = comesBack ? std::move(*unsaved) : std::move(stored);
    history = LEHistory(before);
    if (unsaved) history.AddDrawing(before, drawing);
    source = from;
    ++openedCount;
    isSaved = !comesBack;
    isStale = false;
    keptGrid = drawing.Grid;
    AtomicWrite(Files::DataFolder() + "/LevelEditor/last", std::to_string(from.number), Flush::later);
    onOpened();
}
void LECore::OpenNumber(int number) {
    const std::string text = CampaignText::Read(number);
    if (text.empty()) throw Error(fmt::format("there is no level {}", number));
    Show(LevelDrawing::Open(LevelText::Parse(text, fmt::format("{}.level", number)).record), {number, true});
}
void LECore::OpenLevel(const LevelStructure& level) {
    level.Check();
    Show(LevelDrawing::Open(level), {level.LevelId, false});
}
void LECore::NewLevel() { Show(LevelDrawing::New(), {}); }

void LECore::Start() {
    auto tryTo = [](auto open) {
        try {
            return open(), true;
        } catch (const std::exception& error) {
            logger.error(error.what());
            return false;
        }
    };
    const int wanted = std::exchange(AdmModule::editorLevel, 0);
    if (wanted && tryTo([&] { OpenNumber(wanted); })) return;
    const int last = TextParser::Int(Files::Read(Files::DataFolder() + "/LevelEditor/last").value_or("")).value_or(0);
    if (!last || !tryTo([&] { OpenNumber(last); })) NewLevel();
}

// ---- what nobody has saved yet

std::string LECore::DrawingFile(int number) const { return fmt::format("{}/LevelEditor/{}.json", Files::DataFolder(), number); }
std::optional<LevelDrawing> LECore::Kept(int number) const {
    const std::string file = DrawingFile(number);
    try {
        if (auto text = Files::Read(file)) return JsonHelper::Deserialize<LevelDrawing>(*text);
    } catch (const std::exception& error) {
        logger.error(file + ": " + error.what());
    }
    return std::nullopt;
}
void LECore::Keep() {
    if (!isStale && drawing.Grid == keptGrid) return;
    isStale = false;
    keptGrid = drawing.Grid;
    isSaved = false;
    AtomicWrite(DrawingFile(source.number), JsonHelper::SerializeToString(drawing), Flush::later);
}
void LECore::Update(const LEPointer& pointer) {
    InputManager.Update(drawing.Grid, pointer, [this] { AddInputAction(); });
    Keep();
}

// ---- saving

std::string LECore::Replaces() const {
    const std::string text = Number() == source.number ? "" : CampaignText::Read(Number());
    if (text.empty()) return "";
    const CampaignLevel level = LevelText::Parse(text, fmt::format("{}.level", Number()));
    return fmt::format("Level {} is \"{}\". Nothing of it will be left.", Number(), level.idea);
}
void LECore::SaveText() {
    const int number = Number();
    const std::string path = CampaignText::PathOf(number), name = fmt::format("{}.level", number), text = number == source.number ? CampaignText::Read(number) : "";
    std::string saved;
    if (source.isText || text.empty()) {
        saved = LevelSaving::Text(drawing, text, name);
    } else {                                            // drawn elsewhere: it is compared with what stands there
        LevelDrawing there = LevelDrawing::Open(LevelText::Parse(text, name).record);
        there.Load(drawing.Result());
        saved = LevelSaving::Text(there, text, name);
    }
    const LevelStructure record = LevelText::Parse(saved, name).record;
    if (saved != text) AtomicWrite(path, saved);
    app.levels->Forget(number);
    Files::Delete(DrawingFile(source.number));
    drawing.Saved(record);
    source = {number, true};
    AtomicWrite(Files::DataFolder() + "/LevelEditor/last", std::to_string(number), Flush::later);
    keptGrid = drawing.Grid;
    isStale = false;
    isSaved = true;
}

void LECore::OnUploaded(int id) {
    drawing.Settings.id = id;
    Changed();
    Keep();                                             // the next start brings it back from here, not from the server
    isSaved = true;
}

// ---- trying it

void LECore::Play() {
    auto level = std::make_shared<const LevelStructure>(drawing.Result());
    level->Check();
    if (level->MovesCount < 1) throw Error("it has no moves");
    const StartLevel start(level, 0, Match3GameReason::LevelEditor);
    GameCore({}, start);                                // what can't be built stays here, with its reason
    played = level;
    app.flow->PlayLevel(start);
}
void LECore::OnPlayed(std::shared_ptr<const LevelStructure> level, std::shared_ptr<const GameStatistics> statistics) {
    result = std::move(statistics);
    if (level && level != played) {                     // she went on to another one there
        const std::string text = CampaignText::Read(level->LevelId), name = fmt::format("{}.level", level->LevelId);
        const bool isCampaigns = !text.empty() && LevelText::Change(text, name, LevelText::Parse(text, name).record, *level, {}) == text;
        isCampaigns ? OpenNumber(level->LevelId) : OpenLevel(*level);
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
