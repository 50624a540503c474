#include "commands/families/Adm.h"
#include "engine/files/Resources.h"
#include "match3/levelfiles/AppLevels.h"
#include "match3/levelfiles/LevelText.h"
#include "tests/helpers/RunningEvents.h"
#include "tests/helpers/Way.h"

// A new player's first hours: seven levels, one of which is lost at the first try, and one level that the player leaves.

namespace {

void LeaveLevel(ScriptedPlayer& player) {
    player.OpenNextLevel();
    player.WaitForLevel();
    player.Wait("the first move", [] { return BoardHand::IsMyTurn() && !World::FindFirst<TutorialMatch3>(); });
    player.Play(BoardHand::ChooseMove(GameCore::Instance()).value());
    player.Frames(3);
    Settings& settings = *UiManager::GetUI<Match3MainUI>()->settingsPanel;
    player.Tap(*settings.toggle);
    player.Frames(0.5f);
    player.Show("settings");
    player.Tap(*settings.exit);
    player.Frames(0.6f);
    player.Show("exit");
    player.Tap(*UiManager::GetUI<ExitLevel>()->exitBtn);
    player.Wait("a popup or the map", [&] { return World::FindFirst<RetryMatch3Popup>() || player.game->fsm.Get<TownState>(); });
    if (World::FindFirst<RetryMatch3Popup>()) player.Tap(*player.Wait<RetryMatch3Popup>().closeBtn);
    player.WaitForMap();
}

std::string Play(ScriptedPlayer& player) {
    player.badDay = 6;
    player.WinFirstLevels(7);
    // With --jump, the player had already won other levels, and the checks below don't apply.
    if (player.game->playerProxy.Get().CampaignProgress() != 7) return fmt::format("{} levels won", player.won);
    for (int level = 1; level <= 7; ++level) {
        const std::string file = AppLevels::TextFile(level);
        for (const LessonStep& step : LevelText::Parse(Resources::LoadText(file).value(), file).lesson)
            if (!player.taught.contains({level, step.move})) throw Error(fmt::format("{} has skipped \"lesson {}\"", file, step.move));
    }
    LeaveLevel(player);
    player.Frames(1);
    player.Show("map");
    return fmt::format("{} levels won, {} lost, 1 quit", player.won, player.lost);
}

// The possessions of the player that a win changes.
struct Owned {
    explicit Owned(const Game& game) {
        const Player& player = game.playerProxy.Get();
        levels = player.CampaignProgress();
        lives = game.context.Lives().GetCurrentLivesNoInf();
        coins = player.items.GetCoins();
        rockets = player.items.GetAmount(ItemId::rocket);
        race = player.bundleEvents.Get(raceId).boatRace.GetScore();
        piggy = player.piggyBank.coins;
    }
    int levels, lives, coins, rockets, race, piggy;
};

// The win of level 5 returns the life that the level has cost. It also brings coins, rockets, a point in the boat race, and coins for the
// piggy bank.
void WinWhileEventsRun(ScriptedPlayer& player) {
    player.WinFirstLevels(4);
    BeginRaceAndPiggy(*player.game);
    // A house's gift may contain unlimited lives. With these, a level would cost no life.
    player.game->commands.ExecuteOrFail(AdmSetLivesCommand{.clearUnlimited = true});
    player.OpenNextLevel();
    player.WaitForLevel();
    if (player.PlayMoves() != BoardHand::End::won) throw Error("Level 5 was not won");
    player.Wait("the last fireworks", [] { return GameCore::Instance().EndLevelManager.GetRewardAmount(); });

    const Owned before(*player.game);
    player.AllOrNothing("a win", [&] {
        player.TapAt({960, 200}); // skips the fireworks
        player.Wait("the win screen", [] { return World::FindFirst<WinScreen>(); });
    });
    const Owned after(*player.game);
    if (after.levels != before.levels + 1 || after.lives != before.lives + 1 || after.rockets != before.rockets + 3 ||
        after.coins <= before.coins || after.race != before.race + 1 || after.piggy != before.piggy + 3 * (after.coins - before.coins))
        throw Error("The win of level 5 didn't add the expected coins, rockets, points and lives");
    player.TakeWin();
}

const Way tour({.ends = "7 levels won, 1 lost, 1 quit", .play = Play, .playForKills = WinWhileEventsRun});

}
