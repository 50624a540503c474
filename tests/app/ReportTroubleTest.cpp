#include "engine/files/AtomicWrite.h"
#include "tests/app/FreshGame.h"
#include "tests/helpers/FakeWeb.h"
#include "tests/helpers/ScriptedPlayer.h"
#include "tests/helpers/WithSettings.h"

static void EachFolder(const std::function<void(const std::string& path)>& act) {
    for (const char* name : {"/stat2", "/stat-duvade"}) act(Files::DataFolder() + name);
}
static void FillDisk(const std::string& folder) {
    std::filesystem::create_directories(folder);
    for (int number = 1; number < 300; ++number) std::filesystem::create_symlink("/dev/full", fmt::format("{}/{}.tmp", folder, number));
}
static void ForbidWriting(const std::string& folder) { AtomicWrite(folder, "a file in the place of the folder"); }
// Writes the unsent reports of a player who has been offline for a month and has played 50 levels a day.
static void WaitForAMonth(const std::string& folder) {
    std::string events;
    for (int i = 0; i < 30; ++i) events += fmt::format(R"({}{{"uuid":"{}","eventId":{},"eventType":"levelWin"}})", i ? "," : "", i, i + 1);
    for (int number = 1; number <= 1200; ++number)
        AtomicWrite(fmt::format("{}/{}", folder, number), fmt::format(R"({{"batchId":{},"events":[{}]}})", number, events), Flush::later);
}

TEST_CASE("Whatever happens to reports, levels are played as usual, and the log mentions the problem once") {
    struct {
        const char* trouble;
        void (*make)(const std::string& folder);
        const char* tells;
    } const cases[] = {{"a full disk", FillDisk, "Reports are lost"},
                       {"a folder that can't be written", ForbidWriting, "Reports are lost"},
                       {"a month offline", WaitForAMonth, "network error"}};
    for (auto& [trouble, make, tells] : cases) {
        CAPTURE(trouble);
        const WithSettings servers([](GameSettings& settings) {
            settings.reportsServer = settings.offersServer = "https://gone";
            settings.offersKey = std::string(64, '0');
        });
        FakeWeb web;
        for (const char* route : {"POST https://gone/api/v1/push", "POST https://gone/zq/v1/process_events"})
            web.On(route, FakeWeb::Lost());
        FreshGame fresh;
        ScriptedPlayer player(*fresh.game);
        player.Wait<AppStartGDPRScreen>();
        EachFolder(make);
        player.Start();
        player.PlayOneLevel();
        CHECK(fresh.game->playerProxy.Get().CampaignProgress() == 1);
        for (const char* service : {"StatisticsModule", "ZideroReveRurori"})
            CHECK(std::ranges::count_if(fresh.lines, [&](const std::string& line) {
                      return line.starts_with(service) && line.find(tells) != std::string::npos;
                  }) == 1);
    }
}
