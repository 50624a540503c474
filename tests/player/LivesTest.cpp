#include "tests/player/TestPlayer.h"

using Lines = TestPlayer::Lines;

static int LivesAt(const PlayerLives& lives, int64_t now, int town = 1, bool wooden = false) {
    return lives.Context(town, wooden, now).GetCurrentLivesNoInf();
}

TEST_CASE("A lost life returns after half an hour, the next one half an hour later") {
    PlayerLives lives;
    CHECK(lives.Context(1, false, 1000).GetSecondsLeftToNextLife() == -1);
    lives.Context(1, false, 1000).RemoveOneLife();
    CHECK(LivesAt(lives, 2799) == 4);
    CHECK(LivesAt(lives, 2800) == 5);
    lives.Context(1, false, 1100).RemoveOneLife();
    CHECK(LivesAt(lives, 1100) == 3);
    CHECK(lives.Context(1, false, 1100).GetSecondsLeftToNextLife() == 1700);
    CHECK(LivesAt(lives, 1'000'000) == 5);
}

TEST_CASE("Lives above five are kept, and are used first") {
    PlayerLives lives;
    lives.Context(1, false, 1000).RemoveOneLife();
    lives.Context(1, false, 1000).AddLives(3);
    CHECK(LivesAt(lives, 1000) == 7);
    lives.Context(1, false, 1000).RemoveOneLife();
    CHECK(LivesAt(lives, 1000) == 6);

    for (int i = 0; i < 6; ++i) lives.Context(1, false, 2000).RemoveOneLife();
    CHECK(lives.Context(1, false, 2000).IsZeroLives());
    CHECK_THROWS_WITH_AS(lives.Context(1, false, 2000).RemoveOneLife(), "Cannot remove life when player has zero lives",
                         InvalidOperationError);
    lives.Context(1, false, 2600).AddLives(1);
    CHECK(LivesAt(lives, 2600) == 1);
    CHECK(lives.Context(1, false, 2600).GetSecondsLeftToNextLife() == 1200); // the wait for the next life continues
}

TEST_CASE("While lives are unlimited, none is taken or given") {
    TestPlayer test;
    auto now = [&] { return test.player.lives.ContextNow(1, false); };
    for (int i = 0; i < 5; ++i) now().RemoveOneLife();
    test.events.clear();
    now().AddUnlimitedLives(7200);
    now().AddUnlimitedLives(7200);
    now().RemoveOneLife();
    now().AddLives(2);
    CHECK(test.events.empty());
    CHECK(!now().IsZeroLives());
    CHECK(now().IsMaxLivesOrUnlimited());
    CHECK(now().GetCurrentLives() == 2147483647);
    CHECK(now().GetSecondsOfRemainUnlimited() == 14400);

    TestPlayer::SetNow(1'700'000'000 + 14400);
    now().RemoveOneLife();
    CHECK(test.events == Lines{"lives -1"});
    CHECK(now().GetCurrentLives() == 4);
    CHECK(test.player.lives.unlimitedLivesTimeEnd == 0);
    CHECK(now().GetSecondsOfRemainUnlimited() == -1);
    CHECK(test.log == Lines{"Invalid state for Lives:GetSecondsOfRemainUnlimited"});
}

TEST_CASE("Each town has lives of its own only in the wooden-lives mode") {
    PlayerLives lives;
    lives.Context(2, true, 1000).RemoveOneLife();
    CHECK(LivesAt(lives, 1000, 1, true) == 5);
    CHECK(LivesAt(lives, 1000, 2, true) == 4);
    CHECK(LivesAt(lives, 1000, 2, false) == 5);
    CHECK_THROWS(lives.Context(3, true, 1000));
}

TEST_CASE("If a life was lost while the clock was ahead, all lives are back after the time of five lives at the latest") {
    PlayerLives lives;
    lives.Context(1, false, 99'000'000).RemoveOneLife();
    lives.PullBackRefill(1000);
    CHECK(LivesAt(lives, 1000) == 0);
    CHECK(LivesAt(lives, 1000 + 5 * 1800) == 5);
}
