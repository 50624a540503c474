#include "tests/ui/TestApp.h"
#include "ui/effects/AnimationTools.h"
#include "ui/widgets/Panes.h"

TEST_CASE("Many coins are shown by a few flying icons") {
    for (auto [value, icons] : {std::pair{1, 1}, {37, 37}, {38, 38}, {39, 38}, {100, 48}, {1000, 72}, {10000, 96}, {100000, 120}})
        CHECK(FlyGroupAnimatorImpl::CommonItemsFromDelta(value) == icons);
}

TEST_CASE("The counter doesn't include coins that are still flying") {
    UiWorld world;
    TestApp app;
    app.player->items.SetAmount(ItemId::coin, 100);
    CoinsPane& pane = Templates::Create<CoinsPane>("CoinsPane");
    pane.Init(app, true);
    CHECK(pane.numberTxt->Text() == "100");
    const size_t parts = pane.transform->Children().size();
    SceneObject& chest = SceneObject::NewRect("chest");
    Pending<> landed = app.flyHub.coins.TriggerAnim(FlyGroup::Coins(10, *chest.transform));
    app.player->items.AddAmount(ItemId::coin, 10);
    CHECK(pane.numberTxt->Text() == "100");
    app.player->items.AddAmount(ItemId::coin, 5); // these coins don't fly, so they are counted immediately
    CHECK(pane.numberTxt->Text() == "105");
    pane.object->SetActive(false); // hidden and shown again while the coins are flying
    pane.object->SetActive(true);
    CHECK(pane.numberTxt->Text() == "105");
    world.Run(1.15f);
    CHECK_FALSE(landed.IsDone());
    world.Run(1);
    CHECK(landed.IsDone());
    CHECK(pane.numberTxt->Text() == "115");
    CHECK(pane.transform->Children().size() == parts); // no icon is left

    pane.DeferIncrease(15);       // 15 of the next 30 coins fly only at the end
    for (int bought : {10, 20}) { // the second group starts while the first one is still flying
        app.player->items.AddAmount(ItemId::coin, bought);
        FlyOwnCoins(app, bought, *chest.transform);
        CHECK(pane.numberTxt->Text() == "100");
        world.Run(0.5f);
    }
    world.Run(3);
    CHECK(pane.numberTxt->Text() == "130");
    app.flyHub.coins.TriggerAnim(FlyGroup::Coins(15, *chest.transform));
    world.Run(3);
    CHECK(pane.numberTxt->Text() == "145");
}

TEST_CASE("Waiting for flying coins never hangs") {
    UiWorld world;
    TestApp app;
    CoinsPane* pane = &Templates::Create<CoinsPane>("CoinsPane");
    pane->Init(app, false);
    SceneObject& chest = SceneObject::NewRect("chest");
    FlyGroup late = FlyGroup::Coins(7, *chest.transform), early = FlyGroup::Coins(0, *chest.transform);
    CHECK(app.flyHub.coins.TriggerAnim(early).IsDone());
    chest.Destroy();
    world.Frame();
    CHECK(app.flyHub.coins.TriggerAnim(late).IsDone()); // the chest is gone, so the coins are added without flying
    CHECK(pane->flyGroupPaneAnimator->number == 7);

    Pending<> flying = app.flyHub.coins.TriggerAnim(FlyGroup::FromCenter(20));
    CoinsPane& newer = Templates::Create<CoinsPane>("CoinsPane");
    newer.Init(app, false);
    pane->object->Destroy();
    world.Frame();
    CHECK(flying.IsCancelled());
    CHECK_FALSE(app.flyHub.coins.TriggerAnim(FlyGroup::FromCenter(3)).IsDone());
    CHECK(newer.flyGroupPaneAnimator->number == 0);
    world.Run(3);
    CHECK(newer.flyGroupPaneAnimator->number == 3);
}

TEST_CASE("Coins that are offered to several counters fly only to the right ones") {
    UiWorld world;
    TestApp app;
    SceneObject& chest = SceneObject::NewRect("chest");
    CoinsPane* panes[3];
    for (size_t i = 0; i < 3; ++i) {
        panes[i] = &Templates::Create<CoinsPane>("CoinsPane");
        panes[i]->Init(app, false);
        panes[i]->flyGroupPaneAnimator->slotTag = i == 1 ? "shop" : "town";
    }
    panes[2]->object->SetActive(false);
    for (CoinsPane* pane : panes) pane->flyGroupPaneAnimator->OnNewAnimation(FlyGroup::Coins(5, *chest.transform, nullptr, "town"));
    for (CoinsPane* pane : panes) pane->flyGroupPaneAnimator->OnNewAnimation(FlyGroup::Coins(2, *chest.transform));
    world.Run(3);
    CHECK(panes[0]->flyGroupPaneAnimator->number == 7);
    CHECK(panes[1]->flyGroupPaneAnimator->number == 2);
    CHECK(panes[2]->flyGroupPaneAnimator->number == 0);
}

TEST_CASE("A flying object follows an arc that begins where the object is when the flight starts") {
    UiWorld world;
    Transform* coin = SceneObject::New("coin").transform;
    FlyMoverTweenExtensions::TweenMoveWithCurvatureY(coin, {400, 0, 0}, 0.5f, 0.6f).SetEase(Ease::Linear).SetDelay(0.3f);
    world.Run(0.15f);
    coin->SetPosition({0, 100, 0});
    world.Run(0.45f);
    CHECK(coin->Position().y == doctest::Approx(50 + 0.5f * std::sqrt(400.0f * 400 + 100 * 100)).epsilon(0.02));

    FlyMover& mover = coin->object->Add<FlyMover>();
    SceneObject& flown = SceneObject::NewRect("flown");
    SceneObject& finish = SceneObject::New("finish");
    finish.transform->SetPosition({100, 0, 0});
    mover.target = &flown.GetRectTransform();
    mover.finishTr = finish.transform;
    mover.curvatureY = 0.2f;
    for (auto [progress, place] : {std::pair{0.5f, Vec3{50, 20, 0}}, {1.5f, Vec3{100, -20, 0}}}) {
        mover.progress = progress;
        world.Frame();
        CHECK((flown.transform->Position() - place).Length() < 0.01f);
    }
}

TEST_CASE("Panes show the lives, a room's progress and the remaining time") {
    UiWorld world;
    TestApp app;
    LivesPane& lives = Templates::Create<LivesPane>("LivesPane");
    lives.Init(app);
    CHECK(lives.text->Text() == "Full");
    app.player->lives.ContextNow(1, false).RemoveOneLife();
    world.Run(1.1f);
    CHECK(lives.count->Text() == "4");
    CHECK(lives.text->Text().size() == 5); // 29:59
    app.player->lives.ContextNow(1, false).AddUnlimitedLives(7200);
    world.Run(1.1f);
    CHECK(lives.unlimitedIcon->IsActive());
    CHECK(lives.text->Text() == StartingWith("0"));

    DecorProgressBar& room = Templates::Create<DecorProgressBar>("DecorProgressBar");
    for (auto [value, min, max, part] : {std::tuple{5, 0, 10, 0.5f}, {12, 10, 20, 0.2f}, {3, 3, 3, 1.0f}}) {
        room.UpdateProgress(value, min, max, false);
        CHECK(room.slider->value == doctest::Approx(part));
    }
    CHECK(room.text->Text() == "3/3");
    room.UpdateProgress(0, 0, 10, true);
    world.Run(0.6f);
    CHECK(room.slider->value == 0);

    TimerPane& timer = Templates::Create<TimerPane>("TimerPane");
    CHECK_THROWS(timer.InitForRoomDecor(app, 2));
    app.player->roomDecors.CreateRoomDecor(1, ServerTime::GetUtcNow() - TimeSpan::FromSeconds(8 * 86400));
    int ended = 0;
    timer.onEnd.Add([&] { ++ended; });
    timer.InitForRoomDecor(app, 1);
    world.Run(2.5f);
    CHECK(ended == 1);
    CHECK(timer.text->Text().empty());
}
