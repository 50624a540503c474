#include "engine/draw/Atlas.h"
#include "engine/draw/SceneDrawing.h"
#include "engine/files/Resources.h"
#include "rooms/RoomCamera.h"
#include "rooms/RoomList.h"
#include "rooms/RoomPopups.h"
#include "tests/helpers/DeveloperHand.h"
#include "tests/rooms/RoomWorld.h"
#include "town/story/TutorialComix.h"
#include "ui/rewards/PrizeBoxes.h"
#include "ui/services/Offers.h"
#include "ui/services/Reports.h"
#include "ui/tooltips/FlexibleTooltip.h"

TEST_CASE("Single steps come one after the other, those of a group in any order") {
    RoomWorld world;
    RoomDecorScene& room = world.Open();
    struct {
        const char* done;
        std::vector<int> next;
    } cases[] = {{"", {0}}, {"1", {1, 2}}, {"102", {1}}, {"111", {3}}, {"1112", {}}};
    for (auto& [done, next] : cases) {
        INFO(done);
        for (int i = 0; i < 4; ++i)
            world.player.commands.ExecuteOrFail(
                ApplyRoomDecorVariantCommand{2, i, i < static_cast<int>(std::strlen(done)) ? done[i] - '0' : 0, 0});
        CHECK(room.decorStepList->GetAvailableStepIndices() == next);
    }
}

TEST_CASE("Furnishing a room: removing is paid immediately, a choice when it is confirmed, and the last step ends the room in one save") {
    struct HeardSteps : StatsModule {
        explicit HeardSteps(TestGame& game) : game(game) {}
        TestGame& game;
        void OnDecorItem(int, const std::string& step, int, int cost, int left) override {
            game.Tell("{} for {}, {} left", step, cost, left);
        }
    };
    RoomWorld world;
    world.app.Register<StatsModule>(std::make_shared<HeardSteps>(world.player));
    RoomDecorScene& room = world.Open();
    const auto& steps = room.decorStepList->AllSteps();
    world.DoAction(*steps[0]);
    CHECK(world.Steps() == "1");
    CHECK(world.Coupons() == 30);
    CHECK(steps[1]->Popup()->Mode() == ActionPopupMode::Circle);

    world.DoAction(*steps[2]);       // steps 1 and 2 are a group, so their order is free
    CHECK(steps[2]->Variant() == 1); // visible, but not paid yet
    CHECK(world.Coupons() == 30);
    auto icons = room.Ui().decorVariants->object->GetAllInChildren<DecorVariantIcon>();
    REQUIRE(icons.size() == 2);
    world.Tap(*icons[1]->button);
    CHECK(steps[2]->decorVariants[1]->object->IsActive()); // the new variant is visible in the same frame as the tap
    world.Tap(*room.Ui().decorOkBtn);
    world.Tap(*room.Ui().decorOkBtn); // ignored, because the button is already sliding away
    CHECK(world.Steps() == "102");
    CHECK(world.Coupons() == 20);
    world.Run(0.5f);
    room.ApplyDecorStepVariant(*steps[2], 1); // choosing another variant later is free
    CHECK(world.Steps() == "101");
    CHECK(world.Coupons() == 20);
    room.ApplyDecorStepVariant(*steps[2], 2);

    world.DoAction(*steps[1]);
    world.Tap(*room.Ui().decorCancelBtn);
    CHECK(steps[1]->Variant() == 0);
    CHECK(world.Coupons() == 20);
    world.Run(1);
    world.DoAction(*steps[1]);
    world.Tap(*room.Ui().decorOkBtn);
    world.Run(1);
    REQUIRE(world.Steps() == "112");
    world.DoAction(*steps[3]);
    world.player.told.clear();
    world.Tap(*room.Ui().decorOkBtn);
    CHECK(world.Steps() == "1121");
    const auto& told = world.player.told;
    const auto mat = std::ranges::find(told, "mat for 10, 0 left");
    CHECK(mat != told.end());
    CHECK(std::find(mat, told.end(), "room 2 endedComplete") != told.end()); // reported in this order
    CHECK(world.player.player().roomDecors.GetByIdOrFail(2).state == RoomDecorState::endedComplete);
    CHECK(world.player.player().items.GetCoins() == 70); // credited before the box shows them
    world.Run(4);
    auto* box = World::FindFirst<BlueBoxRewardsScreen>();
    REQUIRE(box);
    box->okBtn->Press();
    world.Run(1);
    CHECK(world.player.player().items.GetCoins() == 70);
    CHECK_FALSE(room.Ui().playBtn->object->IsActive());
    CHECK_FALSE(room.Ui().timerPane->object->IsActive());
}

TEST_CASE("All pictures of a choice are on the GPU before it begins, and those that weren't chosen leave it") {
    RoomWorld world;
    world.player.commands.ExecuteOrFail(ActivateRoomDecorCommand{1, ServerTime::GetUtcNow()});
    auto& room = *Resources::LoadScene("RoomDecor/Emily")->Copy().GetInChildren<RoomDecorScene>();
    room.Init(world.app);
    auto draw = [] {
        Engine::Frame(0.03, true);
        return Atlas::GpuBytes("room-1");
    };
    int64_t most = 0;
    for (DecorStep* step : room.decorStepList->AllSteps()) {
        CAPTURE(step->object->name);
        world.Run(1);
        const int64_t loaded = draw();
        most = std::max(most, loaded);
        for (int variant = 1; variant == 1 || variant <= std::ssize(step->decorVariants); ++variant) {
            step->SetVariant(variant, false);
            CHECK(draw() == loaded);
        }
        world.player.commands.ExecuteOrFail(ApplyRoomDecorVariantCommand{1, step->StepIdx(), 1, 0});
        room.RestoreState();
        step->onDecorVariantClicked();   // begins another choice
        if (step->HasMultipleVariants()) // the previous choice's buttons are gone immediately
            CHECK(room.Ui().decorVariants->object->GetAllInChildren<DecorVariantIcon>().size() == step->decorVariants.size());
        world.Run(0.3f);
        room.Ui().onDecorCancel();
    }
    CHECK(most < 30'000'000); // all variants would take 46 MB
}

TEST_CASE("The window of the living room hides the edges of the sea behind it, also while a new window grows into place") {
    RoomWorld world;
    auto& room = *Resources::LoadScene("RoomDecor/Emily")->Copy().GetInChildren<RoomDecorScene>();
    DecorStep& window = *room.decorStepList->AllSteps()[4];
    const auto& sea = window.since.at(0)->Need<SpriteRenderer>();
    REQUIRE(sea.sprite->name == "room-1-view");
    const Rect area = sea.Bounds();
    for (int variant : {1, 2, 3}) {
        const auto& frame = window.decorVariants[static_cast<size_t>(variant) - 1]->object->Need<SpriteRenderer>();
        window.SetVariant(variant, true);
        for (float after : {0.0f, 0.3f}) {
            CAPTURE(variant);
            CAPTURE(after);
            world.Run(after);
            int seen = 0;
            for (float part = 0; part <= 1; part += 0.125f)
                for (Vec2 edge : {Vec2{part, 0}, {part, 1}, {0, part}, {1, part}}) {
                    const Vec2 point = sea.transform->WorldPoint({area.x + edge.x * area.width, area.y + edge.y * area.height});
                    seen += !SceneDrawing::IsSolidAt(frame, Vec2(room.camera->WorldToScreen(Vec3(point))));
                }
            CHECK(seen == 0);
        }
    }
}

TEST_CASE("When the player confirms the first choice, the teacher makes room for the next speaker, and no cancel button appears") {
    RoomWorld world;
    world.player.commands.ExecuteOrFail(ActivateRoomDecorCommand{1, ServerTime::GetUtcNow()});
    world.player.commands.ExecuteOrFail(ApplyRoomDecorVariantCommand{1, 0, 1, 0});
    auto& room = *Resources::LoadScene("RoomDecor/Emily")->Copy().GetInChildren<RoomDecorScene>();
    room.Init(world.app);
    world.Run(0.5f);
    auto speakers = [] {
        return std::ranges::count_if(World::FindAll<ComixPane>(), [](auto* pane) { return pane->object->IsActiveInTree(); });
    };
    world.DoAction(*room.tutorialStep);
    world.Run(0.5f);
    REQUIRE(room.Ui().State() == RoomDecorUiState::DecorationTutorial);
    CHECK(speakers() == 1);
    room.Ui().decorOkBtn->Press();
    CHECK(speakers() == 1); // already in the frame of the tap
    CHECK(World::FindFirst<TutorialComix>());
    CHECK_FALSE(room.Ui().decorCancelBtn->object->IsActive());
}

TEST_CASE("If a newer room no longer has the chosen variant, another one is shown") {
    RoomWorld world;
    RoomDecorScene& room = world.Open();
    const DecorStep& cupboard = *room.decorStepList->AllSteps()[1];
    world.player.commands.ExecuteOrFail(ApplyRoomDecorVariantCommand{2, cupboard.StepIdx(), 3, 0});
    room.RestoreState();
    CHECK(cupboard.decorVariants[1]->object->IsActive());
}

TEST_CASE("Without enough coupons nothing is paid, the player learns where to get them, and the circle appears again") {
    struct SlowOffers : DuvadeModule {
        CompletionSource<> thought;
        Pending<> TrackGameplayMarkerAsync(std::string) override { return thought.Get(); }
    };
    RoomWorld world(R"("items":[{"id":"decorCoupon","count":9}])");
    world.app.Register<DuvadeModule>(std::make_shared<SlowOffers>());
    RoomDecorScene& room = world.Open();
    DecorStep& first = *room.decorStepList->AllSteps()[0];
    world.Tap(*first.Popup()->actionIcon);
    world.Run(0.6f);
    world.Drag(first.Popup()->actionIcon->transform->Position(), first.Popup()->targetRing->Position());
    world.Tap(*room.Ui().decorCouponPane); // ignored, because the game is already requesting an offer
    CHECK_FALSE(World::FindFirst<DecorCouponsPopup>());
    world.Run(1.5f);
    REQUIRE(World::FindAll<DecorCouponsPopup>().size() == 1);
    auto* popup = World::FindFirst<DecorCouponsPopup>();
    CHECK(first.Popup()->Mode() == ActionPopupMode::None);
    popup->closeBtn->Press();
    world.Run(1);
    CHECK(first.Popup()->Mode() == ActionPopupMode::Circle);
    CHECK(world.Steps().empty());
    CHECK(world.Coupons() == 9);
}

TEST_CASE("The player can go on choosing after another screen has appeared in between") {
    RoomWorld world;
    RoomDecorScene& room = world.Open();
    const auto& steps = room.decorStepList->AllSteps();
    world.DoAction(*steps[0]);
    world.Run(1);
    world.DoAction(*steps[2]);
    REQUIRE(room.Ui().State() == RoomDecorUiState::Decoration);
    room.taskManager.Enqueue(SimpleUITask::WaitForSeconds(0.1f));
    world.Run(1);
    for (int open : {1, 2}) CHECK(steps[static_cast<size_t>(open)]->Popup()->Mode() == ActionPopupMode::None);
    world.Tap(*room.Ui().decorOkBtn);
    CHECK(world.Steps() == "101");
}

TEST_CASE("A tap that closes the list of prizes doesn't also choose the thing behind it") {
    RoomWorld world;
    RoomDecorScene& room = world.Open();
    const DecorStep& cupboard = *room.decorStepList->AllSteps()[1];
    world.player.commands.ExecuteOrFail(ApplyRoomDecorVariantCommand{2, cupboard.StepIdx(), 1, 0});
    room.RestoreState();
    cupboard.transform->SetPosition({-4, 0, 0}); // beside the circles
    world.Tap(*room.Ui().decorProgressBar->giftBoxBtn);
    world.Run(0.5f);
    REQUIRE(World::FindFirst<SimpleFlexibleRewardsTooltip>());
    for (auto state : {RoomDecorUiState::Main, RoomDecorUiState::Decoration}) {
        world.Tap(cupboard.decorVariants[0]->ScreenRect().Center());
        world.Run(0.5f);
        CHECK_FALSE(World::FindFirst<SimpleFlexibleRewardsTooltip>());
        CHECK(room.Ui().State() == state);
    }
}

TEST_CASE("In a furnished room, a tap chooses the thing that is visible there") {
    const struct {
        int room;
        Vec2 place; // in the room's picture, as in content/rooms
        const char* thing;
    } taps[] = {{1, {1500, 360}, "window"},   // the sea behind a pane
                {2, {945, 184}, "lamps"},     // below the bulbs of the garland
                {2, {1796, 692}, "flowers"}}; // the second vase
    for (auto& [id, place, thing] : taps) {
        CAPTURE(thing);
        RoomWorld world;
        world.player.commands.ExecuteOrFail(ActivateRoomDecorCommand{id, ServerTime::GetUtcNow()});
        auto& room = *Resources::LoadScene(RoomDecors::addressById.at(id))->Copy().GetInChildren<RoomDecorScene>();
        for (int step = 0; step < room.StepCount(); ++step)
            world.player.commands.ExecuteOrFail(ApplyRoomDecorVariantCommand{id, step, 1, 0});
        room.Init(world.app);
        world.Run(0.3f);
        world.Tap(RoomDecorScene::WorldToCanvasPoint(Vec2{place.x - 1200, 540 - place.y} / SpriteRenderer::pixelsPerUnit));
        REQUIRE(room.Ui().SelectedDecorStep());
        CHECK(room.Ui().SelectedDecorStep()->object->name == thing);
    }
}

TEST_CASE("A speaker never covers the new thing in the room, wherever that is") {
    for (float height : {-3.5f, 3.5f}) {
        RoomWorld world;
        RoomDecorScene& room = world.Open(RoomWorld::Scene(
            R"({"name": "decorStepList", "DecorStepList": {"steps": ["jukebox"]}, "children": [)" + RoomWorld::Step("jukebox", 2) + "]}"));
        DecorStep& step = *room.decorStepList->AllSteps()[0];
        step.transform->SetPosition({0, height, 0});
        room.ApplyDecorStepVariant(step, 2);
        world.Run(1);
        auto* comix = World::FindFirst<TutorialComix>();
        REQUIRE(comix);
        const Rect jukebox = step.decorVariants[1]->ScreenRect();
        REQUIRE_FALSE(jukebox.Intersection({0, 0, 1920, 1080}).IsEmpty());
        for (auto& part : {comix->comixPane->charIcon, comix->comixPane->textPane})
            CHECK(part->GetRectTransform().WorldRect().Intersection(jukebox).IsEmpty());
    }
}

TEST_CASE("The notch of a phone covers nobody who speaks about a new thing") {
    RoomWorld world;
    Screen::SetDeviceSize({2532, 1170});
    Screen::SetInsets({.left = 141, .right = 141});
    auto& speaker = Templates::Create<TutorialComix>("Decor/RemarkAside");
    const auto& pane = speaker.comixPane->GetRectTransform();
    CHECK(pane.WorldRect().x >= Screen::SafeArea().x);
    speaker.StandAtRight();
    CHECK(pane.WorldRect().Right() <= Screen::SafeArea().Right());

    Screen::SetDeviceSize({1170, 2532});
    Screen::SetInsets({.top = 141});
    auto& above = Templates::Create<TutorialComix>("Decor/Remark");
    above.AvoidCovering([] { return Rect{0, 0, Screen::Size().x, 500}; });
    CHECK(above.comixPane->GetRectTransform().WorldRect().Top() <= Screen::SafeArea().Top());
}

TEST_CASE("A developer can jump to any step, whatever is open, and get the final reward again") {
    DeveloperHand hand;
    RoomWorld world;
    RoomDecorScene& room = world.Open();
    const auto& steps = room.decorStepList->AllSteps();
    world.Tap(*steps[0]->Popup()->actionIcon);
    world.Run(0.7f);
    hand.Press("Expand Adm");
    hand.Type("Step:", "1");
    hand.Press("apply", "Step:");
    world.Run(0.5f);
    CHECK(world.Steps() == "1");
    CHECK(steps[0]->Popup()->Mode() == ActionPopupMode::None);
    for (int next : {1, 2}) CHECK(steps[static_cast<size_t>(next)]->Popup()->Mode() == ActionPopupMode::Circle);
    hand.Press("Final reward");
    CHECK(world.player.player().items.GetCoins() == 70);
}

TEST_CASE("An icon counts only if it is dropped inside the ring, or the finger that holds it is there") {
    struct {
        float held, away; // how far the finger is from the icon's middle, and then from the ring's
        bool isCancelled, counts;
    } const cases[] = {
        {0, 100, false, true},  {0, 100.5f, false, false}, {-50, 100, false, true},
        {50, 150, false, true}, {0, 0, true, false}, // cancelled by the system
    };
    for (auto& [held, away, isCancelled, counts] : cases) {
        CAPTURE(held);
        CAPTURE(away);
        RoomWorld world;
        RoomDecorScene& room = world.Open();
        DecorStep& first = *room.decorStepList->AllSteps()[0];
        world.Tap(*first.Popup()->actionIcon);
        world.Run(0.6f);
        world.Drag(Vec2(first.Popup()->actionIcon->transform->Position()) + Vec2{held, 0},
                   Vec2(first.Popup()->targetRing->Position()) + Vec2{away, 0}, isCancelled);
        CHECK(first.Popup()->Mode() == (counts ? ActionPopupMode::None : ActionPopupMode::Popup));
        world.Run(0.6f);
        CHECK(world.Steps() == (counts ? "1" : ""));
    }
}

TEST_CASE("A circle still works after it was hidden or the window was resized, at any moment") {
    RoomWorld world;
    RoomDecorScene& room = world.Open();
    DecorStep& first = *room.decorStepList->AllSteps()[0];
    ActionPopup& popup = *first.Popup();
    const Vec2 rest = popup.actionIcon->transform->Position();
    enum Moment { opening, open, dragging };
    for (Moment moment : {opening, open, dragging}) {
        CAPTURE(moment);
        world.Tap(*popup.actionIcon);
        world.Run(moment == opening ? 0.2f : 0.7f);
        if (moment == dragging) {
            Pointer::Down(popup.actionIcon->transform->Position());
            world.Frame();
            Pointer::Move({900, 900});
            world.Frame();
            CHECK(popup.Mode() == ActionPopupMode::DraggingIcon);
        }
        room.decorStepList->SetNoneDecorStates(); // the room does the same while its buttons are hidden
        world.Run(0.1f);
        Pointer::Up({900, 900});
        world.Run(1);
        CHECK(popup.Mode() == ActionPopupMode::None);
        room.decorStepList->SetDecorStates();
        world.Run(0.5f);
        CHECK(popup.Mode() == ActionPopupMode::Circle);
        CHECK((Vec2(popup.actionIcon->transform->Position()) - rest).Length() < 1);
    }
    int selected = 0;
    popup.onSelected.Add([&] { ++selected; });
    world.Tap(*popup.actionIcon);
    world.Run(0.7f);
    Screen::SetDeviceSize({2560, 1080});
    world.Run(0.7f);
    CHECK(popup.Mode() == ActionPopupMode::Popup);
    CHECK(selected == 2);
    CHECK((Vec2(popup.targetRing->Position()) - RoomDecorScene::WorldToCanvasPoint(first.actionPos->Position())).Length() < 1);
}

TEST_CASE("The card of a ring near the window's edge is readable, and doesn't cover the ring") {
    for (const auto& [window, place] : {std::pair(Vec2{1920, 1080}, Vec2{-4, 4.3f}),
                                        {{1920, 1080}, {-4, -4.3f}},
                                        {{1920, 1080}, {7, 0}},
                                        {{1080, 1920}, {0, 4.3f}},
                                        {{1080, 1920}, {1, 0}},
                                        {{1170, 2532}, {0, 0}},
                                        {{1170, 2532}, {1.7f, 0}}}) {
        CAPTURE(window.x);
        CAPTURE(place.y);
        RoomWorld world;
        Screen::SetDeviceSize(window);
        RoomDecorScene& room = world.Open();
        const DecorStep& first = *room.decorStepList->AllSteps()[0];
        first.transform->SetPosition({place.x, place.y, 0});
        world.Run(0.3f);
        world.Tap(*first.Popup()->actionIcon);
        world.Run(0.7f);
        const Rect bar = room.Ui().decorProgressBar->GetRectTransform().WorldRect();
        const Rect card = first.Popup()->popupBody->GetRectTransform().WorldRect();
        CHECK(card.Intersection({0, 0, Screen::Size().x, bar.y}) == card);
        const Rect ring = first.Popup()->targetRing->WorldRect(); // it grows and shrinks a little
        CHECK(card.Intersection(ring).width < ring.width / 10);
    }
}

TEST_CASE("The lesson about choosing a variant is readable on an upright phone, also above the phone's own bar") {
    RoomWorld world;
    Screen::SetDeviceSize({1170, 2532});
    Screen::SetDpi(480);
    Screen::SetInsets({.bottom = 102});
    const RoomDecorUi& ui = world.Open().Ui();
    ui.decorationUiOffScreen->Show(true, false);
    auto& lesson = Templates::Create<RoomDecorUiTutorial>();
    lesson.ShowStep(1);
    world.Run(1);
    const Label& text = *lesson.steps[0]->comixPane->text;
    CHECK(text.ShownSize() * text.transform->ToWorld().a >= 2 * Screen::Millimetre());
    CHECK(text.GetRectTransform().WorldRect().y > ui.decorVariants->Parent()->GetRectTransform().WorldRect().Top());
}

TEST_CASE("The list of rooms opens with all its cards, and mentions loading only if a room must be downloaded") {
    for (float download : {0, 2}) {
        CAPTURE(download);
        RoomWorld world;
        Content::SetScript([&](const std::string& address) {
            return Content::Answer{.seconds = address.ends_with(RoomDecors::miniPictureSuffix) ? 0 : download};
        });
        auto& list = Templates::Create<RoomDecorListPopup>().Init(world.app);
        list.StartTask();
        auto isOpen = [&] { return list.root->LocalScale().x > 0; };
        for (int i = 0; i < 20 && !isOpen(); ++i) world.Frame();
        REQUIRE(isOpen());
        const auto cards = list.object->GetAllInChildren<RoomDecorListItem>(); // only those that can be seen
        CHECK(cards.size() == RoomDecors::maxRoomId);
        CHECK(cards.at(0)->loadSlider->object->IsActive() == (download > 0));
        CHECK(cards.at(0)->playBtn->object->IsActive() == (download == 0));
    }
}

TEST_CASE("An upright phone shows the whole list of rooms") {
    RoomWorld world;
    Screen::SetDeviceSize({1170, 2532});
    const SceneObject& popup = Templates::Load("RoomDecorListPopup").Copy();
    world.Frame();
    const SceneObject& view = *popup.Find("root/scrollView/viewport");
    CHECK(view.GetRectTransform().Size().y >= view.Find("listContent")->GetRectTransform().Size().y);
}

TEST_CASE("A wide screen shows the whole room, all others a part of it at full height") {
    RoomWorld world;
    world.content.Write("templates/Eye.json", R"({"Camera": {}, "RoomCamera": {"sceneRect": [2400, 1080], "camOrthoRef": 4.909}})");
    const Camera& camera = Templates::Load("Eye").Copy().Need<Camera>();
    const struct {
        Vec2 screen;
        double size;
        float x; // where the camera is after the player has dragged it to 2
    } cases[] = {{{1920, 1440}, 4.909, 2}, {{1920, 1080}, 4.909, 0}, {{2560, 1080}, 4.602, 0}};
    for (auto& [screen, size, x] : cases) {
        camera.transform->SetPosition({2, 0, 0});
        Screen::SetDeviceSize(screen);
        world.Frame();
        CHECK(camera.orthographicSize == doctest::Approx(size).epsilon(0.001));
        CHECK(camera.transform->Position().x == x);
    }
}

TEST_CASE("On an upright phone, a finger that slides by a millimetre doesn't move the room, and a longer drag begins without a jump") {
    RoomWorld world;
    world.content.Write("templates/Eye.json", R"({"Camera": {}, "RoomCamera": {"sceneRect": [2400, 1080], "camOrthoRef": 4.909}})");
    Screen::SetDeviceSize({390, 844});
    Screen::SetDpi(160);
    const Camera& camera = Templates::Load("Eye").Copy().Need<Camera>();
    world.Frame();
    const Vec2 place = Screen::Size() / 2;
    Pointer::Down(place, 1);
    for (auto [slide, moved] : {std::pair(1.0f, 0.0f), {2.0f, 0.5f}, {3.0f, 1.5f}}) { // millimetres
        Pointer::Move(place + Vec2{slide * Screen::Millimetre(), 0}, 1);
        world.Frame();
        CHECK(camera.WorldToScreen({}).x - place.x == doctest::Approx(moved * Screen::Millimetre()));
    }
}

TEST_CASE("In a narrow or flat window the camera moves to the next ring, whatever else is tapped meanwhile") {
    const std::array<Vec2, 3> cases[] = {{{{960, 1080}, {6, 0}, {6, 0}}},
                                         {{{3840, 1080}, {0, 2.6f}, {0, 1.841f}}},
                                         {{{1920, 1080}, {3, 4}, {0, 0}}}}; // already visible, so the camera stays
    for (auto& [window, ring, middle] : cases) {
        RoomWorld world;
        Screen::SetDeviceSize(window);
        const Btn& button = Templates::Create<Btn>("Button", Templates::Under(*world.Open().Ui().transform));
        world.content.Write("templates/Eye.json", R"({"Camera": {}, "RoomCamera": {"sceneRect": [2400, 1080], "camOrthoRef": 4.909}})");
        auto& camera = Templates::Load("Eye").Copy().Need<RoomCamera>();
        world.Frame();
        camera.ShowOneOf({ring});
        world.Run(0.1f);
        world.Tap(button);
        world.Run(2);
        CHECK((Vec2(camera.transform->Position()) - middle).Length() < 0.02f);
    }
}

TEST_CASE("The game can be closed while somebody speaks in a room") {
    RoomWorld world;
    auto& room = world.Open();
    room.taskManager.Enqueue(SimpleUITask::WaitForSeconds(0.1f));
    World::FindFirst<RoomDecorUi>()->object->Destroy();
    world.Run(0.2f); // a logged error would fail the test

    World::Clear();
    auto& speaker =
        Templates::Create<TutorialComix>().Init(TextId::universal_freePrice, TutorialComix::AnimateText, true, ComixVeil::Transparent, {});
    auto& next = Templates::Load("SmallRoom").Copy().Need<RoomDecorScene>();
    next.taskManager.Enqueue(speaker);
    next.Init(world.app);
    world.Run(0.2f);
    // When the game is closed, the button of a step (ActionPopup) may be destroyed before the speaker. The end of the speech must
    // not create a new button, because the room no longer exists.
    World::FindFirst<ActionPopup>()->object->Destroy();
    World::DestroyMarked();
    World::Clear();
    CHECK_FALSE(World::FindFirst<ActionPopup>());
}

TEST_CASE("A room with a fault starts nothing and costs nothing") {
    struct {
        std::string steps;
        const char* fault;
    } cases[] = {
        {RoomWorld::Step("step", 0, 0), "step: Cost must be positive"},
        {R"({"name": "step", "DecorStep": {"cost": 5, "actionIcon": "coin", "decorIcons": ["coin"]}, "children": [{"name": "actionPos"}, {"name": "popupArrowPos"}]})",
         "step: Inconsistent sizes decorVariants and decorIcons"}};
    for (auto& [steps, fault] : cases) {
        RoomWorld world;
        world.content.Write(
            "templates/Faulty.json",
            RoomWorld::Scene(R"({"name": "decorStepList", "DecorStepList": {"steps": ["step"]}, "children": [)" + steps + "]}"));
        auto& room = Templates::Load("Faulty").Copy().Need<RoomDecorScene>();
        CHECK_THROWS_WITH(room.Init(world.app), doctest::Contains(fault));
        CHECK_FALSE(world.player.player().roomDecors.HasRoom(2));
    }
}

TEST_CASE("A room's card in the list shows whether the room is open, unfinished or done") {
    struct {
        const char* rooms;
        int id;
        bool fails;
        const char *title, *button, *status;
    } cases[] = {{"", 1, false, "Mila’s living room", "Play", ""},
                 {"", 2, false, "Nella’s café", "", ""},
                 {"", 1, true, "Mila’s living room", "", "Error"},
                 {R"({"id":1})", 1, false, "Mila’s living room", "Play", "6d 23h"},
                 {R"({"id":1,"state":1})", 1, false, "Mila’s living room", "", "Not finished"},
                 {R"({"id":1,"state":2})", 1, false, "Mila’s living room", "Take a look", "Done"}};
    for (auto& card : cases) {
        INFO(card.rooms << " " << card.id);
        std::string rooms = card.rooms;
        if (!rooms.empty())
            rooms.insert(rooms.size() - 1, fmt::format(R"(,"activated":{})", (now - TimeSpan::FromSeconds(60)).ToUnixMillis()));
        RoomWorld world(R"("roomDecors":{"rooms":[)" + rooms + "]}");
        Content::SetErrorHandler([](const std::string&) {});
        Content::SetScript([&](const std::string& address) {
            return Content::Answer{.seconds = 0.1f, .fails = card.fails && !address.ends_with("MiniPicture")};
        });
        auto& item = Templates::Create<RoomDecorListItem>();
        item.Init(world.app, card.id);
        world.Run(1.2f);
        auto seen = [](const Ref<Label>& label) {
            return label->IsActiveAndEnabled() && label->object->IsActiveInTree() ? label->Text() : "";
        };
        CHECK(seen(item.roomTitle) + seen(item.roomCompletedTitle) == card.title);
        CHECK(seen(item.playBtn->buttonText) == card.button);
        CHECK(seen(item.timerText) + seen(item.roomStatus) + seen(item.roomCompletedStatus) + seen(item.loadProgressText) == card.status);
    }
}
