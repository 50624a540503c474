#include "player/PlayerProxy.h"
#include "tests/player/TestPlayer.h"

// The compiler checks who may change the player: this file can't be compiled if write access becomes possible.
template<class P> concept CanAddCoins = requires(P player) { player.items.AddAmount(ItemId::coin, 1); };
template<class P> concept CanWinLevels = requires(P player) { player.levels.Get(1)->complete = true; };
template<class P> concept CanFinishEvents = requires(P player) { player.bundleEvents.GetOrNull(1)->finished = true; };
template<class C> concept CanTakeLives = requires(C context) { context.RemoveOneLife(); };
template<class P> concept OpensForAll = requires(P proxy) { proxy.GetForCommand({}); };

static_assert(CanAddCoins<Player&> && CanWinLevels<Player&> && CanFinishEvents<Player&>);
static_assert(!CanAddCoins<const Player&> && !CanWinLevels<const Player&> && !CanFinishEvents<const Player&>);
static_assert(CanTakeLives<decltype(std::declval<Player&>().lives.ContextNow(1, false))>);
static_assert(!CanTakeLives<decltype(std::declval<PlayerProxy&>().GetActiveTownLivesContext())>);
static_assert(std::is_same_v<decltype(std::declval<PlayerProxy&>().Get()), const Player&>);
static_assert(!std::is_default_constructible_v<PlayerWriteKey> && !OpensForAll<PlayerProxy&>);

TEST_CASE("The proxy holds the loaded player and passes their events on") {
    TestPlayer test;
    PlayerProxy proxy(test);
    CHECK_THROWS_AS(proxy.Get(), NullReferenceError);
    auto player = std::make_unique<Player>(test.platform, "u2");
    Player& writable = *player;
    proxy.SetPlayer(std::move(player));
    writable.items.AddAmount(ItemId::coin, 5);
    CHECK(test.events == TestPlayer::Lines{"coin 0->5"});

    writable.towns.AddTownIfNeed(2);
    writable.towns.SetActiveTown(2);
    writable.lives.ContextNow(2, true).RemoveOneLife();
    CHECK(proxy.GetActiveTownLivesContext().GetCurrentLives() == 5);
    writable.woodenLives.active = true;
    CHECK(proxy.GetActiveTownLivesContext().GetCurrentLives() == 4);
    proxy.AssignCohort(8, 2);
    CHECK(proxy.Get().abTests.cohort == 2);
}
