#include "tests/player/TestPlayer.h"

using Lines = TestPlayer::Lines;

TEST_CASE("Items are counted, and every change is reported") {
    TestPlayer test;
    PlayerItems& items = test.player.items;
    std::vector<int> shown;
    items.GetReactive(ItemId::coin).Subscribe([&](int coins) { shown.push_back(coins); });

    items.AddAmount(ItemId::coin, 120);
    items.SetAmount(ItemId::coin, 0);
    CHECK(!items.GetItemState("coin"));
    items.AddAmount(ItemId::coin, 7); // observers are still notified, although the item was removed at 0
    items.SetAmount(ItemId::hammer, -2);
    CHECK(test.events == Lines{"coin 0->120", "coin 120->0", "coin 0->7", "hammer 0->0"});
    CHECK(shown == std::vector{0, 120, 0, 7});
    CHECK(test.log == Lines{"Item count < 0: hammer delta: -2 value: -2"});
    CHECK_THROWS_AS(items.SetAmount(ItemId::live, 1), ArgumentError);
}

TEST_CASE("An unlimited item costs nothing while its time runs") {
    TestPlayer test;
    PlayerItems& items = test.player.items;
    items.SetAmount(ItemId::bomb, 3);
    items.AddInfinite("bomb", 3600);
    items.AddInfinite("bomb", 3600);
    test.events.clear();

    CHECK(items.GetAmount(ItemId::bomb) == 999);
    CHECK(items.GetSecondsOfRemainUnlimited("bomb") == 7200);
    items.AddAmount(ItemId::bomb, -1);
    CHECK(test.events.empty());
    items.AddAmount(ItemId::bomb, 2);
    CHECK(test.events == Lines{"bomb 3->5"});

    TestPlayer::SetNow(1'700'000'000 + 7200);
    CHECK(items.GetAmount(ItemId::bomb) == 5);
    CHECK(!items.IsInfinite("bomb"));
}

TEST_CASE("Every item has a number, a name and a picture") {
    struct {
        ItemId id;
        int number;
        const char *name, *icon;
    } cases[] = {{ItemId::coin, 0, "coin", "Sprites/Icons/hard_coin"},
                 {ItemId::hand, 3, "hand", "Sprites/Icons/trick_hand"},
                 {ItemId::material1, 8, "material1", "Sprites/Icons/materials/material1"},
                 {ItemId::material132, 139, "material132", "Sprites/Icons/materials/material132"},
                 {ItemId::unlimitedLives, 141, "unlimitedLives", "Sprites/Icons/heart_infinity"}};
    for (const auto& item : cases) {
        CHECK(static_cast<int>(item.id) == item.number);
        CHECK(ItemIdTools::ParseOrFail(item.name) == item.id);
        CHECK(ItemMetas::Get(item.id).iconPath == item.icon);
    }
    CHECK(ItemMetas::All().size() == 142);
    CHECK_THROWS_WITH_AS(ItemIdTools::ParseOrFail("Coin"), "Cannot parse itemId: Coin", InvalidOperationError);
}
