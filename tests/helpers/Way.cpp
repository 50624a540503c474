#include "tests/helpers/Way.h"
#include <filesystem>
#include "commands/JumpPoints.h"
#include "commands/families/Adm.h"
#include "commands/families/TownCommands.h"
#include "foundation/GameSettings.h"
#include "tests/helpers/SameDay.h"

static std::map<std::string, const Way*, std::less<>>& All() {
    static std::map<std::string, const Way*, std::less<>> all;
    return all;
}
Way::Way(WayPlan plan, std::source_location where) : name(std::filesystem::path(where.file_name()).stem()), plan(std::move(plan)) {
    All()[name] = this;
}

const Way* Way::Find(std::string_view name) {
    auto found = All().find(name);
    return found == All().end() ? nullptr : found->second;
}
std::string Way::Names() {
    std::string names;
    for (auto& [name, way] : All()) names += (names.empty() ? "" : ", ") + name;
    return names;
}

void UseSettings(const Way& way, const WayOptions& options) {
    if (!options.server.empty()) GameSettings::UseServer(options.server);
    GameSettings settings = GameSettings::Get();
    const std::string& store = options.store.empty() ? way.plan.store : options.store;
    if (!store.empty()) settings.store = store;
    if (!options.events.empty()) settings.eventsUrl = options.events;
    if (way.plan.settings) way.plan.settings(settings);
    GameSettings::Set(settings);
    if (!way.plan.editor) return;
    AdmModule::isDeveloperRun = AdmModule::isEditorRun = true;
    AdmModule::editorLevel = *way.plan.editor;
}

// Turns the new player into one who has played before, and starts the game again.
static void Prepare(ScriptedPlayer& player, const Beginning& begins) {
    if (begins.level == 1 && begins.jump.empty() && !begins.coins && !begins.lives && begins.items.empty()) return;
    player.Tap(*player.Wait<AppStartGDPRScreen>().acceptBtn);
    player.Wait<AppStartScreen>();
    Game& game = *player.game;
    if (!begins.jump.empty()) {
        JumpPoints::Run(game.context, game.commands, game.changes, begins.jump);
    } else if (begins.level > 1) {
        game.commands.ExecuteOrFail(AdmSetCampaignProgressCommand{begins.level - 1});
        game.commands.ExecuteOrFail(AssignLevelToBuildingCommand{TownInfos::firstBuildingId});
    }
    if (begins.coins) game.commands.ExecuteOrFail(AdmSetItemsCommand{ItemId::coin, *begins.coins, false});
    for (auto [item, count] : begins.items) game.commands.ExecuteOrFail(AdmSetItemsCommand{item, count, false});
    // Marks the daily gift as taken, so that it doesn't open.
    game.commands.ExecuteOrFail(AdmUpdateStateCommand{[&](Player& all) { all.dailyGift.openedTime = game.context.clock.DeviceNow(); }});
    if (begins.lives) game.commands.ExecuteOrFail(AdmSetLivesCommand{*begins.lives - game.context.Lives().GetCurrentLivesNoInf()});
    player.StartAgain();
}

void BeginAnew(ScriptedPlayer& player, const Beginning& begins) {
    player.game = &player.session->StartAnew();
    Prepare(player, begins);
}

WayRun::WayRun(const Way& way, const std::string& folder, const WayOptions& options)
    : way(way),
      server(options.server.empty() && options.events.empty() ? nullptr : std::make_unique<PatientWeb>()),
      boards(server ? std::make_unique<FixedBoards>(60, 3) : nullptr), // with seed 3, ShopCustomer can lose level 8
      session((UseSettings(way, options), folder), sameDayTicks),
      player(session) {
    Beginning begins = way.plan.begins;
    if (!options.jump.empty()) begins.jump = options.jump;
    Prepare(player, begins);
}

// Waits until all reports are sent. After a failure, a report is sent again after 20 s, and later after some minutes.
void WayRun::WaitForLastReport() {
    player.Wait(
        "a server that takes the last report",
        [] {
            auto waits = [](const std::string& folder) {
                return std::ranges::any_of(Files::List(Files::DataFolder() + folder),
                                           [](const std::string& name) { return name != "current"; });
            };
            return !waits("/stat2") && !waits("/stat-duvade");
        },
        3000);
}

std::string WayRun::Play() {
    said = way.plan.play(player);
    const GameSettings& settings = GameSettings::Get();
    if (server && !settings.reportsServer.empty() && settings.reportsServer == settings.gameServer) WaitForLastReport();
    return fmt::format("{}: {}, {} errors logged", way.name, said, session.errors);
}
