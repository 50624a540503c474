#include "devconsole/WinScreenAdm.h"
#include "commands/BoardBridge.h"
#include "commands/families/Adm.h"
#include "foundation/time/ServerTime.h"
#include "level/WinScreen.h"
#include "player/rewards/WinRewards.h"
#include "ui/services/Flow.h"
#include "ui/tasks/SimpleUITask.h"

void WinScreenAdm::WinScreenButtons() {
    Gui::Row row;
    if (Gui::Button("WinScreen", {.width = 150})) return RunWinScreen(1);
    Gui::Space(15);
    Gui::Label("Tutor lvl:", {.width = 60});
    for (int level = 1; level <= 50; ++level)
        if (WinRewards::NewItemOf(level) && Gui::Button(std::to_string(level), {.width = 30})) return RunWinScreen(level);
}

// The coins, materials and new items that the screen shows are granted and saved first, as after a real win; the coupons aren't granted.
static WinScreen& Open(App& app, std::shared_ptr<const LevelStructure> level) {
    GameStatistics statistics{StartLevel(std::move(level))};
    for (auto* event : app.game->events.GetActive(app.player(), ServerTime::GetUtcNow())) statistics.eventScores.Set(event->id, 10);
    std::vector<Reward> rewards{ItemIdTools::Reward(ItemId::coin, 100)};
    for (ItemId material : {ItemId::material1, ItemId::material2, ItemId::material3}) rewards.push_back(ItemIdTools::Reward(material, 1));
    app.commands->ExecuteOrFail(AdmItemsCommand{[=](Player& player) {
        for (auto& reward : rewards) player.items.AddAmount(reward.itemId, reward.amount);
    }});
    GiveNewItem(*app.commands, statistics.Level().LevelId);
    rewards.insert(rewards.begin(), ItemIdTools::Reward(ItemId::decorCoupon, 50));
    auto& screen = Templates::Create<WinScreen>();
    auto close = [&screen] {
        screen.FinishAndClose();
        if (auto* background = World::FindFirst<Match3Background>()) background->object->Destroy();
    };
    return screen.Init(app, statistics, std::move(rewards), {.onMatch3Hidden = [] {}, .onContinueClicked = [] {}, .onClose = close});
}

void WinScreenAdm::RunWinScreen(int levelNum) {
    auto level = app.levels->GetLevelStructure(levelNum);
    if (!level) throw ArgumentError(fmt::format("The campaign has no level {}", levelNum));
    hideAdm();
    taskManager.Enqueue(SimpleUITask::New(SimpleUITask::TaskFn([&app = app, level]() -> UITaskRef { return Open(app, level); }), false));
}
