#include "leveleditor/LevelServerCtl.h"
#include "foundation/Log.h"
#include "foundation/encoding/Base64.h"
#include "leveldrawing/PaintCanvas.h"
#include "leveleditor/ServerPanels.h"

static const Log logger = Log::create<LevelServerCtl>();

void LevelServerCtl::OnScreen() {
    if (!isSaving) projectData.reset();
    if (ServerOpenLevelPanel::Shown().empty()) background.Start(LoadList());
}

Task<> LevelServerCtl::WrapAction(Action action, Action afterLogin) {
    std::string trouble;
    bool needsLogin = false;
    try {
        co_await action();
    } catch (const UnauthorizedException&) {
        needsLogin = true;
    } catch (const NoConnectionToServerException&) {
        logger.info("No connection to server");
        trouble = "Cannot connect to the level server";
    } catch (const CancelledError&) {
        throw;
    } catch (const std::exception& error) {
        logger.info(trouble = error.what());
    }
    if (!messagePanel) { // the screen was closed; the next one shows the error
        if (needsLogin) trouble = "Log in, and save again.";
        if (!trouble.empty()) LECore::Instance().SetTrouble("The level server hasn't got the level.\n" + trouble);
    } else if (needsLogin) {
        logger.info("Unauthorized - showing login form");
        serverLoginPanel->Ask(*this, afterLogin ? afterLogin : Action([this, action] { return WrapAction(action); }));
        showPanelFn(*serverLoginPanel);
    } else if (!trouble.empty()) {
        messagePanel->ShowError(trouble);
    }
}

Task<> LevelServerCtl::CheckAndLoadProjectData() {
    if (projectData) co_return;
    if (!LevelServerService::Instance().IsLocal() && messagePanel) messagePanel->ShowProgress("Loading project data...");
    projectData = co_await LevelServerService::Instance().GetProjectData();
}
Task<> LevelServerCtl::Open() {
    co_await WrapAction([this] -> Task<> {
        co_await CheckAndLoadProjectData();
        serverOpenLevelPanel->InitAndShow(*this);
    });
}

// ---- saving

void LevelServerCtl::Save(int replaces) {
    if (isSaving) return;
    background.Start([](LevelServerCtl* ctl, int replaces) -> Task<> {
        const Busy busy(ctl->isSaving);
        co_await ctl->WrapAction([ctl, replaces] { return ctl->Save0(replaces); },
                                 [ctl, replaces] -> Task<> { // called after the designer has logged in
                                     ctl->Save(replaces);
                                     co_return;
                                 });
    }(this, replaces));
}
// Returns the level's data without its number, group and version, which are sent separately.
static std::string DataOf(LevelStructure level) {
    level.id = level.LevelId = level.GroupId = 0;
    level.Version = 0;
    level.GroupName.reset();
    level.MinClientVersion.reset();
    return JsonHelper::SerializeToString(level);
}
Task<LevelServerCtl::OtherDraft> LevelServerCtl::FindOtherDraft(const LECore::Upload& upload) const {
    const LevelStructure& level = upload.level;
    auto& service = LevelServerService::Instance();
    const LevelQueryReq hers{.bundleEvent = level.GroupId,
                             .levelNum = level.LevelId,
                             .version = level.Version,
                             .stage = Stage::Draft.id,
                             .draftStaffId = service.StaffId()};
    const LevelQueryResp answer = co_await service.LevelQuery(hers);
    const auto newest = std::ranges::max_element(answer.levels, {}, &LevelDto::id);
    if (newest == answer.levels.end() || newest->id == level.id) co_return OtherDraft();
    OtherDraft other{newest->id, {}};
    const LevelDataResp there = co_await service.GetLevelData(newest->id, newest->hash);
    try {
        other.drawing = LevelDrawing::Open(LevelStructureFromDto(there.level));
    } catch (const std::exception& error) { // an unreadable draft may be replaced, although undo can't bring it back
        logger.warn(fmt::format("Draft {} can't be read: {}", newest->id, error.what()));
        co_return other;
    }
    const std::string data = DataOf(other.drawing->opened);
    const bool isLostOne = lost && lost->openedCount == upload.openedCount && data == DataOf(lost->level);
    co_return isLostOne || data == DataOf(level) ? OtherDraft() : other;
}

Task<> LevelServerCtl::Save0(int replaces) {
    LECore& core = LECore::Instance();
    const LECore::Upload upload = core.StartUpload(); // a copy: later changes don't affect it
    const LevelStructure& level = upload.level;
    // Paints the level before the upload begins. Painting needs a board, but only one board can exist, and a test play can begin
    // during the upload.
    const std::string picture = ToBase64(LevelPicture(level));
    co_await CheckAndLoadProjectData();
    if (level.LevelId == 0) throw Error("Level is empty");
    if (level.GroupId == 0) throw Error("Set level group");
    if (!std::ranges::count(projectData->bundleEvents, level.GroupId, &BundleEventDto::id))
        throw Error("Unknown levelGroupId: " + std::to_string(level.GroupId));
    if (messagePanel) messagePanel->ShowProgress("Saving...");
    const OtherDraft other = co_await FindOtherDraft(upload);
    if (other.id != replaces && other.id != 0) {
        const std::string question = fmt::format("There is another draft of level {}, version {}.", level.LevelId, level.Version);
        // During a test play there is no screen that can show the question. If another level is open, "Replace it" would save
        // that level.
        if (!messagePanel || !core.IsOpen(upload)) throw Error(question + "\nSave yours again to replace it.");
        co_return messagePanel->Ask(question + "\n" + LECore::replacesDrawing, "Replace it", [this, id = other.id] { Save(id); });
    }
    lost = upload;
    const LevelPostReq request{.bundleEvent = level.GroupId,
                               .levelNum = level.LevelId,
                               .version = level.Version,
                               .minClientVersion = level.MinClientVersion.value_or(Version{0, 0, 0}).ToString(),
                               .data = DataOf(level),
                               .picture = picture};
    const LevelPostResp answer = co_await LevelServerService::Instance().LevelPost(request);
    lost.reset();
    core.OnUploaded(upload, answer.id, other.drawing);
    if (messagePanel) messagePanel->ShowFinish("Level saved to draft");
}

// ---- opening

LevelStructure LevelServerCtl::LevelStructureFromDto(const LevelDataDto& level) const {
    const auto group = std::ranges::find(projectData->bundleEvents, level.bundleEvent, &BundleEventDto::id);
    if (group == projectData->bundleEvents.end()) throw IoError("Unknown levelGroupId: " + std::to_string(level.bundleEvent));
    return LevelStructure::FromLevelServer(level.data, level.id, level.bundleEvent, group->name, level.levelNum, level.version,
                                           level.minClientVersion);
}
Task<> LevelServerCtl::OpenLevel(LevelDto level) {
    auto& service = LevelServerService::Instance();
    if (service.IsLocal()) { // opens the campaign's own level file
        LECore::Instance().OpenNumber(level.levelNum);
    } else {
        co_await CheckAndLoadProjectData();
        const LevelDataResp answer = co_await service.GetLevelData(level.id, level.hash);
        try {
            LECore::Instance().OpenLevel(LevelStructureFromDto(answer.level), Stage::NameOf(level.stage));
        } catch (const std::exception& error) {
            throw Error(fmt::format("Level {} can't be opened.\n{}", level.levelNum, error.what()));
        }
    }
    ServerOpenLevelPanel::lastOpenedLevel = level.levelNum;
}
Task<> LevelServerCtl::Step(int direction) {
    if (isStepping) co_return;
    const Busy busy(isStepping);
    co_await WrapAction([this, direction] -> Task<> {
        LevelQueryResp answer;
        try {
            answer = co_await LevelServerService::Instance().LevelQuery(ServerOpenLevelPanel::LastQuery());
        } catch (const ForbiddenException&) {
            co_return;
        }
        const LevelsDictionary levels = ServerOpenLevelPanel::ByNumber(answer.levels);
        const int from = ServerOpenLevelPanel::lastOpenedLevel;
        auto next = direction > 0 ? levels.upper_bound(from) : levels.lower_bound(from);
        if (direction < 0 ? next == levels.begin() : next == levels.end()) co_return;
        if (direction < 0) --next;
        co_await OpenLevel(ServerOpenLevelPanel::onlyLastVersionsValue ? next->second.front() : next->second.back());
    });
}

Task<> LevelServerCtl::LoadList() {
    try {
        const LevelQueryResp answer = co_await LevelServerService::Instance().LevelQuery(ServerOpenLevelPanel::LastQuery());
        if (ServerOpenLevelPanel::Shown().empty()) ServerOpenLevelPanel::Show(answer.levels);
    } catch (const CancelledError&) {
        throw;
    } catch (const std::exception& error) { // only logged, because the designer hasn't asked for this list
        logger.info(std::string("No list of levels yet: ") + error.what());
    }
}

// ---- test plays

void LevelServerCtl::LogGameStatistics(const std::vector<GameStatsRow>& rows) {
    if (rows.empty()) return;
    GameStatReq request;
    for (auto& row : rows) {
        const bool isWon = row.result == Match3GameResult::PlayerWin;
        request.entries.push_back({row.started, row.finished, row.levelNum, row.levelVersion, row.turnsDefined, row.turnsMade,
                                   row.turnsLeft, row.turnsContinued, isWon || row.result == Match3GameResult::PlayerLose, isWon});
    }
    background.Start([](GameStatReq request) -> Task<> {
        try {
            co_await LevelServerService::Instance().LogGameStat(std::move(request));
        } catch (const CancelledError&) {
            throw;
        } catch (const std::exception& error) {
            logger.info(std::string("Test plays were not sent: ") + error.what());
        }
    }(std::move(request)));
}
