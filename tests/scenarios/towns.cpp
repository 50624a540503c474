#include "commands/core/CommandsModule.h"
#include "commands/families/Bonuses.h"
#include "player/rewards/MaterialRewards.h"
#include "tests/helpers/Way.h"

// Restores both towns to the last house. Before each step it wins a level on a tiny board that needs a single move; materials that are
// still missing are granted by a command.

namespace {

struct TownsPlayer : ScriptedPlayer, LevelSource {
    explicit TownsPlayer(const ScriptedPlayer& player) : ScriptedPlayer(player), campaign(*game->app.levels) {
        game->app.levels = this;
        game->screens.startTutorial = [](GameCore&) {};
    }
    ~TownsPlayer() { game->app.levels = &campaign; }

    int steps = 0, bubbles = 0;
    std::set<int> restored, regions; // ids of restored houses; open regions as 100 × town + region

    void MendAll() {
        Start();
        PlayTinyLevel();
        for (bool isLast = false; !isLast;) {
            isLast = IsDone(); // after the last restoration, one more level is played
            OpenNextLevel();
            PlayTinyLevel();
        }
    }

    void PlayTinyLevel() {
        WaitForLevel();
        if (PlayBoard() != End::won) throw Error("A tiny level was lost");
        GiveWhatIsMissing();
        TakeWin();
    }

    // Saves one picture of each kind of moment, of each region when it opens, and of each house before and after its restoration.
    void Show(const std::string& moment) override {
        bubbles += moment == "comic";
        steps += moment == "restored";
        for (auto& house : Buildings().AllBuildings())
            if (house.state == BuildingState::available && house.restoreStep > 0) restored.insert(house.id);
        if (moment == "restored" && Buildings().GetState(house) != BuildingState::available) return; // not yet the house's last step
        const bool isHouse = moment == "broken" || moment == "restored";
        const std::string name = isHouse ? fmt::format("house-{:02}-{}", house, moment) : moment;
        if (shown.insert(name).second) ScriptedPlayer::Show(name);
    }
    bool DoTown() override {
        if (auto* popup = World::FindFirst<BuildingBrokenPopup>()) house = popup->BuildingId();
        // When a region opens, the camera zooms out this far to show it. In an upright window, it is always that far away.
        auto* town = World::FindFirst<TownMain>();
        const bool isThere = town && town->Manager().townId == game->playerProxy.Get().ActiveTownId();
        if (isThere && town->Manager().scrollView->camera->orthographicSize > 9.9f) {
            const int region = town->Manager().GetRegionIdFromBuildings();
            if (regions.insert(100 * town->Manager().townId + region).second)
                Show(fmt::format("region-{}-{}", town->Manager().townId, region));
        }
        return ScriptedPlayer::DoTown();
    }
    void GoOn(TownMain& town) override {
        if (IsMended(town.Manager().townId) && !IsDone()) Tap(*town.trainBtn);
        else ScriptedPlayer::GoOn(town);
    }

private:
    const PlayerBuildings& Buildings() const { return game->playerProxy.Get().buildings; }
    bool IsMended(int townId) const { return Buildings().AvailableCount(townId) > 1 && !Buildings().GetFirstBroken(townId); }
    bool IsDone() const { return IsMended(TownInfos::firstTownId) && IsMended(TownInfos::secondTownId); }

    void GiveWhatIsMissing() {
        const PlayerBuilding* broken = Buildings().GetFirstBroken(game->playerProxy.Get().ActiveTownId());
        if (!broken) return;
        std::vector<Reward> missing;
        for (auto& cost : MaterialRewards::CurrentStep(*game->model.buildings.GetMetaById(broken->id), *broken))
            if (const int have = game->playerProxy.Get().items.GetAmount(cost.itemId); have < cost.count)
                missing.push_back(ItemReward(cost.itemId, cost.count - have));
        if (!missing.empty()) game->commands.ExecuteOrFail(AddTutorRewardCommand{missing});
    }

    std::shared_ptr<const LevelStructure> GetLevelStructure(int levelNum) override {
        static constexpr const char* text = R"(moves 9
colours R G B Y
goal COLOR R 3

board
R R G R B
G B R Y G
B Y G B Y
Y G B Y G
G B Y G B
)";
        auto level = std::make_shared<LevelStructure>(LevelText::Parse(text, fmt::format("{}.level", levelNum)).record);
        level->HardnessType = LevelHardnessType::NORMAL;
        return level;
    }

    LevelSource& campaign;
    std::set<std::string> shown;
    int house = 0;
};

std::string Play(ScriptedPlayer& player) {
    TownsPlayer towns(player);
    towns.MendAll();
    return fmt::format("{} buildings restored in {} steps, {} bubbles, {} regions opened", towns.restored.size(), towns.steps,
                       towns.bubbles, towns.regions.size());
}

void MendSome(ScriptedPlayer& player) {
    TownsPlayer towns(player);
    towns.Start();
    towns.PlayTinyLevel();
    while (towns.steps < 4) {
        towns.OpenNextLevel();
        towns.PlayTinyLevel();
    }
}

const Way towns({.ends = "42 buildings restored in 171 steps, 266 bubbles, 11 regions opened", .play = Play, .playForKills = MendSome});

}
