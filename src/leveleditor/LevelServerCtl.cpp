#include "leveleditor/LevelServerCtl.h"
#include "drawing/PaintCanvas.h"
#include "foundation/Base64.h"
#include "foundation/Log.h"
#include "leveleditor/ServerPanels.h"

static const Log logger = Log::create<LevelServerCtl>();

// For as long as it lives.
struct Busy {
    explicit Busy(bool& is) : is(is) { is = true; }
    ~Busy() { is = false; }
    bool& is;
};

Task<> LevelServerCtl::WrapAction(Action action) {
    std::string trouble;
    bool needsLogin = false;
    try {
        co_await action();
    } catch (const UnauthorizedException&) {
        needsLogin = true;
    } catch (const NoConnectionToServerException&) {
        trouble = "Cannot connect to the level server";
    } catch (const CancelledError&) {
        throw;
    } catch (const std::exception& error) {
        trouble = error.what();
    }
    if (needsLogin) {
        logger.info("Unauthorized - showing login form");
        serverLoginPanel->Ask(*this, [this, action] { return WrapAction(action); });
        showPanelFn(*serverLoginPanel);
    } else if (!trouble.empty()) {
        logger.info(trouble);
        messagePanel->ShowError(trouble);
    }
}

Task<> LevelServerCtl::CheckAndLoadProjectData() {
    if (projectData) co_return;
    if (!LevelServerService::Instance().IsLocal()) messagePanel->ShowProgress("Loading project data...");
    projectData = co_await LevelServerService::Instance().GetProjectData();
}
Task<ProjectData> LevelServerCtl::GetProjectDataAsync() {
    co_await CheckAndLoadProjectData();
    co_return *projectData;
}
Task<> LevelServerCtl::Open() {
    co_await WrapAction([this] -> Task<> {
        co_await CheckAndLoadProjectData();
        serverOpenLevelPanel->InitAndShow(*this);
    });
}

// ---- saving

Task<> LevelServerCtl::Save() {
    if (isSaving) co_return;
    const Busy busy(isSaving);
    co_await WrapAction([this] { return Save0(); });
}
Task<> LevelServerCtl::Save0() {
    co_await CheckAndLoadProjectData();
    LECore& core = LECore::Instance();
    const LevelStructure level = core.drawing.Result();
    if (level.LevelId == 0) co_return messagePanel->ShowError("Level is empty");
    if (level.GroupId == 0) co_return messagePanel->ShowError("Set level group");
    if (!std::ranges::count(projectData->bundleEvents, level.GroupId, &BundleEventDto::id)) co_return messagePanel->ShowError("Unknown levelGroupId: " + std::to_string(level.GroupId));
    messagePanel->ShowProgress("Saving...");
    const LevelPostReq request{.bundleEvent = level.GroupId, .levelNum = level.LevelId, .version = level.Version, .minClientVersion = level.MinClientVersion.value_or(Version()).ToString(),
                               .data = JsonHelper::SerializeToString(level), .picture = ToBase64(LevelPicture(level))};
    const int drawn = core.OpenedCount();
    const LevelPostResp answer = co_await LevelServerService::Instance().LevelPost(request);
    if (core.OpenedCount() == drawn) core.OnUploaded(answer.id);       // else she draws another one by now
    messagePanel->ShowFinish("Level saved to draft");
}

// ---- opening

LevelStructure LevelServerCtl::LevelStructureFromDto(const LevelDataDto& level) const {
    const auto group = std::ranges::find(projectData->bundleEvents, level.bundleEvent, &BundleEventDto::id);
    if (group == projectData->bundleEvents.end()) throw IoError("Unknown levelGroupId: " + std::to_string(level.bundleEvent));
    return LevelStructure::FromLevelServer(level.data, level.id, level.bundleEvent, group->name, level.levelNum, level.version, level.minClientVersion);
}
Task<> LevelServerCtl::OpenLevel(LevelDto level) {
    auto& service = LevelServerService::Instance();
    if (service.IsLocal()) {                            // the campaign's own text
        LECore::Instance().OpenNumber(level.levelNum);
    } else {
        co_await CheckAndLoadProjectData();
        const LevelDataResp answer = co_await service.GetLevelData(level.id, level.hash);
        LECore::Instance().OpenLevel(LevelStructureFromDto(answer.level));
    }
    ServerOpenLevelPanel::lastOpenedLevel = level.levelNum;
}
Task<> LevelServerCtl::Step(int way) {
    if (isStepping) co_return;
    const Busy busy(isStepping);
    co_await WrapAction([this, way] -> Task<> {
        LevelQueryResp answer;
        try {
            answer = co_await LevelServerService::Instance().LevelQuery(ServerOpenLevelPanel::LastQuery());
        } catch (const ForbiddenException&) {
            co_return;
        }
        const LevelsDictionary levels = ServerOpenLevelPanel::ByNumber(answer.levels);
        const int from = ServerOpenLevelPanel::lastOpenedLevel;
        auto next = way > 0 ? levels.upper_bound(from) : levels.lower_bound(from);
        if (way < 0 ? next == levels.begin() : next == levels.end()) co_return;
        if (way < 0) --next;
        co_await OpenLevel(ServerOpenLevelPanel::onlyLastVersionsValue ? next->second.front() : next->second.back());
    });
}

// ---- test plays

Task<> LevelServerCtl::LogGameStatistics(const std::vector<GameStatsRow>& rows) {
    if (rows.empty()) co_return;
    GameStatReq request;
    for (auto& row : rows) {
        const bool isWon = row.result == Match3GameResult::PlayerWin;
        request.entries.push_back({row.started, row.finished, row.levelNum, row.levelVersion, row.turnsDefined, row.turnsMade, row.turnsLeft, row.turnsContinued,
                                   isWon || row.result == Match3GameResult::PlayerLose, isWon});
    }
    try {
        co_await LevelServerService::Instance().LogGameStat(std::move(request));
    } catch (const IoError& error) {
        logger.info(std::string("Test plays were not sent: ") + error.what());
    }
}
