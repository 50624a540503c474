#include "level/LevelQuestions.h"
#include "player/state/Constants.h"
#include "shop/AdsService.h"
#include "tests/app/FreshGame.h"
#include "tests/helpers/ScriptedPlayer.h"
#include "ui/screens/TextMessagePopup.h"
#include "ui/services/Developers.h"

TEST_CASE("Where levels offer video ads, watching one gives two more moves, and watching another one doubles the coins") {
    struct : AbTestModule {
        bool IsShowIgAds() const override { return true; }
    } open;
    FreshGame fresh;
    Game& game = *fresh.game;
    fresh.ToMap(Constants::minProgressForRewardAds + 1);
    game.platform.isIg = true;
    game.app.Register<AbTestModule>(open);
    FakeAdsProvider::fakeAdsEnabled = true;
    game.commands.ExecuteOrFail(AdmUpdateStateCommand{[](Player& player) { player.timeInGame = Constants::minSecondsInGameForAds + 1; }});
    ScriptedPlayer hand(game);
    hand.Rest();
    hand.OpenNextLevel();
    hand.WaitForLevel();
    hand.Wait("the first move", [] { return BoardHand::IsMyTurn(); });
    GameCore& core = GameCore::Instance();
    const int turns = core.TurnsManager.turns;
    core.OnPreDefeat(DefeatReason::NO_TURNS);
    hand.Tap(*hand.Wait<PreDefeatPopup>().advBtn);
    hand.Tap(*hand.Wait<TextMessagePopup>().yesBtn);
    hand.WaitUntilGone<PreDefeatPopup>();
    CHECK(core.TurnsManager.turns == turns + 2);

    core.GameFinishedPlayerWin();
    auto& win = hand.Wait<WinScreen>();
    const int coins = game.playerProxy.Get().items.GetCoins(), won = core.EndLevelManager.GetRewardAmount();
    hand.Tap(*win.advBtn);
    hand.Tap(*hand.Wait<TextMessagePopup>().yesBtn);
    hand.WaitForMap(); // no other ad is shown on the way to the map
    CHECK(game.playerProxy.Get().items.GetCoins() == coins + won);
    FakeAdsProvider::fakeAdsEnabled = false;
}
