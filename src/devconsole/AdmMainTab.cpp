#include "devconsole/AdmMainTab.h"
#include <fmt/ranges.h>
#include "commands/families/Adm.h"
#include "commands/families/TownCommands.h"
#include "engine/Device.h"
#include "engine/files/Files.h"
#include "foundation/GameSettings.h"
#include "foundation/time/ServerTime.h"
#include "foundation/time/TimeFormat.h"
#include "player/PlayerProxy.h"
#include "player/state/ZqConstants.h"

using TimeFormatUtils::SecondsDurationToFormatHourMinSecOrMinSec;

AdmMainTab::AdmMainTab(App& app, HideAdm hideAdm)
    : AdmTab(app, std::move(hideAdm)),
      useZeroPlayer(Files::DataFolder() + "/use-zero-player"),
      woodenLives(app.Get<AdmLiveEvents>().CreateWoodenLives(app)) {}

void AdmMainTab::OnGuiTab() {
    GuiContentSource();
    GuiCoins();
    GuiLives();
    GuiItems();
    GuiCampaign();
    GuiMaterials();
    GuiDailyGift();
    GuiRooms();
    if (GUISection::Title("A/B Tests", 150, showAbTests)) AbTestAdm::GuiAbTests(app);
    if (Gui::Button("Clear social", {.width = 100})) Run(AdmClearSocialCommand());
    GuiPlayer();
    GuiTowns();
    GuiTracking();
    if (woodenLives) woodenLives();
    {
        Gui::Disabled grey(!app.Get<AdmReports>().IsAvailable());
        if (GUISection::Title("Analytics", 150, showAnalytics)) statsAdm.GuiAnalytics(app);
    }
    GuiBuildInfo();
}

// ---- content, coins, lives, items

void AdmMainTab::GuiContentSource() {
    Gui::Row row;
    Gui::Label("Content", {.width = 100});
    static const std::vector<std::string> modes{"prod", "dev"};
    auto& shell = app.Get<AdmShell>();
    Gui::Disabled grey(!shell.IsAvailable());
    int mode = shell.IsDevContent();
    if (Gui::Toolbar(mode, modes, {.width = 150})) shell.SetDevContent(mode == 1);
    Gui::Label("(applies after a restart)", {.width = 250});
}

void AdmMainTab::GuiCoins() {
    Gui::Row row;
    Gui::Label("Coins", {.width = 100});
    std::string count = std::to_string(player().items.GetCoins());
    Gui::TextField(count, {.width = 100}); // read-only
    for (auto& [caption, coins] : {std::pair("+1k", 1000), std::pair("+10k", 10000), std::pair("+100k", 100000)})
        if (Gui::Button(caption, {.width = 50})) Run(AdmSetItemsCommand{ItemId::coin, coins, true});
    if (Gui::Button("= 0", {.width = 50})) Run(AdmSetItemsCommand{ItemId::coin, 0, false});
}

void AdmMainTab::GuiLives() {
    const auto lives = app.playerProxy.GetActiveTownLivesContext();
    const int count = lives.GetCurrentLivesNoInf();
    std::string status;
    if (lives.IsUnlimitedLives()) status = "unlimited " + SecondsDurationToFormatHourMinSecOrMinSec(lives.GetSecondsOfRemainUnlimited());
    else if (count > 4) status = std::to_string(count) + " (full)";
    else status = fmt::format("{} ({})", count, SecondsDurationToFormatHourMinSecOrMinSec(lives.GetSecondsLeftToNextLife()));

    Gui::Row row;
    Gui::Label("Lives", {.width = 100});
    Gui::Label(status, {.width = 100});
    auto set = [this](int lives, int unlimited = 0, bool ends = false) {
        return [=, this] { Run(AdmSetLivesCommand{lives, unlimited, ends}); };
    };
    Buttons({{"= 0", 30, set(-count)}, {"-1", 30, set(-1)}, {"+1", 30, set(1)}, {"full", 40, set(5 - count)}});
    Gui::Space(5);
    Gui::Label("unlimited:", {.width = 70});
    Buttons({{"+30m", 50, set(0, 1800)}, {"end", 50, set(0, 0, true)}});
}

void AdmMainTab::GuiItems() {
    struct {
        const char* name;
        ItemId id;
        float width;
    } constexpr boosters[] = {{"Bomb", ItemId::bomb, 60}, {"Rocket", ItemId::rocket, 70}, {"Rainbow", ItemId::rainbow, 80}};
    {
        Gui::Row row;
        Gui::Label("Items", {.width = 100});
        for (auto& [name, id, width] : boosters)
            if (Gui::Button(std::string("+") + name, {.width = width})) Run(AdmSetItemsCommand{id, 1, true});
    }
    for (bool adds : {true, false}) {
        Gui::Row row;
        for (auto& [name, id, width] : boosters)
            if (Gui::Button(fmt::format("{}{} inf", adds ? "+" : "-", name), {.width = 100})) Run(AdmSetInfiniteItem{id, adds, 900});
    }
}

// ---- campaign, materials, gift, rooms

void AdmMainTab::GuiCampaign() {
    Gui::Row row;
    Gui::Label("Campaign progress", {.width = 120});
    nextLevelField.RenderFieldNoHorizontalLayout(player().CampaignProgress(),
                                                 [this](int progress) { Run(AdmSetCampaignProgressCommand{progress}); }, {.width = 50});
    for (int progress : {1, 2, 5, 10, 20, 30})
        if (Gui::Button(fmt::format("= {}", progress), {.width = 40})) Run(AdmSetCampaignProgressCommand{progress});
}

void AdmMainTab::GuiMaterials() {
    Gui::Row row;
    Gui::Label("Materials", {.width = 100});
    if (Gui::Button("reset", {.width = 50})) {
        materialsOpened = false;
        Run(AdmItemsCommand{[](Player& player) {
            for (int number = ZqConstants::firstMaterialId; number <= ZqConstants::lastMaterialId; ++number)
                player.items.SetAmount(ZqConstants::MaterialItemId(number), 0);
        }});
    }
    int total = 0;
    std::string list;
    for (int number = ZqConstants::firstMaterialId; number <= ZqConstants::lastMaterialId; ++number) {
        const int amount = player().items.GetAmount(ZqConstants::MaterialItemId(number));
        total += amount;
        if (amount > 0) list += fmt::format("{}{}:{}", list.empty() ? "" : ", ", number, amount);
    }
    if (materialsOpened) return Gui::Label(list, {.maxWidth = 700});
    Gui::Label(fmt::format("total count: {}", total), {.width = 120});
    if (Gui::Button("more", {.width = 50})) materialsOpened = true;
}

// Formats a time span as "-1.02:03:04", with days only if there are any.
static std::string Constant(TimeSpan span) {
    const TimeSpan length = span < TimeSpan() ? -span : span;
    const std::string days = length.Days() ? fmt::format("{}.", length.Days()) : "";
    return fmt::format("{}{}{:02}:{:02}:{:02}", span < TimeSpan() ? "-" : "", days, length.Hours(), length.Minutes(), length.Seconds());
}

void AdmMainTab::GuiDailyGift() {
    Gui::Row row;
    Gui::Label("Daily gift", {.width = 100});
    Gui::Label("time to next gift: " + Constant(player().dailyGift.GetNextGiftTime() - DateTime(Device::LocalTicks())), {.width = 200});
    if (Gui::Button("Reset time", {.width = 90})) Run(AdmSetDailyGiftCommand{DateTime::Of(2000, 1, 1)});
    if (Gui::Button("Reset and start tutorial", {.width = 150})) Run(AdmSetDailyGiftCommand{std::nullopt});
}

void AdmMainTab::GuiRooms() {
    Gui::Row row;
    Gui::Label("Rooms opened", {.width = 100});
    std::vector<int> ids;
    for (auto& room : player().roomDecors.rooms) ids.push_back(room.id);
    Gui::Label(fmt::format("{}", fmt::join(ids, ", ")), {.width = 100});
    if (!Gui::Button("remove all", {.width = 70})) return;
    Run(AdmRoomDecorsCommand{[](Player& player) { player.roomDecors.rooms.clear(); }});
    hideAdm();
}

// ---- the player

void AdmMainTab::GuiPlayer() {
    Gui::Space(10);
    Gui::Label("[Player]");
    bool usesZeroPlayer = useZeroPlayer.Value();
    if (Gui::Toggle(usesZeroPlayer, "Use zero player (no synchronization, start from zero, need restart)"))
        useZeroPlayer.SetValue(usesZeroPlayer);
    GuiReset();
    Gui::Label(fmt::format("lastVisitActionDate: {}", player().lastVisitActionDate));
    Gui::Row row;
    auto visit = [this](int64_t millis) {
        return [=, this] { Run(AdmUpdateStateCommand{[=](Player& player) { player.lastVisitActionDate = millis; }}); };
    };
    constexpr int64_t almostBack = Player::returnRewardTimeMs - 30'000;
    Buttons({{"lastVisitActionDate=0", 150, visit(0)},
             {"=1", 50, visit(1)},
             {"=30sec before reward", 200, visit(ServerTime::GetTimeUnixMillis() - almostBack)},
             {"Add 24h timeInGame", 200, [this] { Run(AdmUpdateStateCommand{[](Player& player) { player.timeInGame += 86'400; }}); }}});
    Gui::Label("time in game " + SecondsDurationToFormatHourMinSecOrMinSec(player().timeInGame));
}
void AdmMainTab::GuiReset() {
    if (reset == Reset::done) return Gui::Label("Player reset is done. Restart the game.");
    if (reset == Reset::no && Gui::Button("Reset player", {.width = 100})) reset = Reset::asked;
    else if (reset == Reset::asked && Gui::Button("Confirm reset player", {.width = 200}) && app.changes->ResetPlayer())
        reset = Reset::done;
}

void AdmMainTab::GuiTowns() {
    Gui::Row row;
    Gui::Label("[Towns]", {.width = 100});
    const int active = player().ActiveTownId();
    Gui::Label(fmt::format("Active town: {}", active), {.width = 100});
    auto& towns = player().towns.All();
    const int last = towns.rbegin()->first;
    for (int id = TownInfos::firstTownId; id <= TownInfos::lastTownId; ++id)
        if (Gui::Button(towns.contains(id) ? std::to_string(id) : fmt::format("new {}", id), {.width = 50})) return SwitchToTown(id);
    if (last == TownInfos::firstTownId || !Gui::Button("-", {.width = 50})) return;
    if (last == active) SwitchToTown(TownInfos::firstTownId);
    Run(AdmAnyActionCommand{[=](Player& player) { player.towns.RemoveTownIfNeed(last); }});
}
void AdmMainTab::SwitchToTown(int townId) {
    if (townId == player().ActiveTownId()) return;
    Run(SetActiveTownCommand{townId});
    app.Get<AdmShell>().LoadTown(app);
    hideAdm();
}

void AdmMainTab::GuiTracking() {
    Gui::Space(10);
    Gui::Label("[Tracking]");
    firstPurchaseProgressField.RenderField(
        player().tracking.firstPurchaseProgress,
        [this](int value) { Run(AdmUpdateStateCommand{[=](Player& player) { player.tracking.firstPurchaseProgress = value; }}); },
        {.width = 50});
}

void AdmMainTab::GuiBuildInfo() {
    Gui::Space(10);
    for (auto& line : {std::string("[BuildInfo]"), "version: " + GameSettings::Get().version.ToString(),
                       std::string("identifier: cloverbay"), "deviceUniqueIdentifier: " + Device::UniqueId(),
                       "platform: " + app.platform.platform, fmt::format("isDev: {}", app.platform.isDev ? "True" : "False"),
                       fmt::format("showFacebookConnect: {}", app.platform.showFacebookConnect ? "True" : "False")})
        Gui::Label(line);
}
