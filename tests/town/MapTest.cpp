#include "engine/draw/Screen.h"
#include "tests/helpers/ContentFolder.h"
#include "tests/town/OpenTown.h"
#include "ui/helpers/SceneHelpers.h"

static const Vec2 windows[] = {{1280, 960}, {1440, 900}, {1920, 1080}, {2560, 1080}, {3440, 1440}, {900, 1200}};

// The open town's picture. At the left of the harbour town there is more sea.
static Rect Picture() {
    const bool isHarbour = World::FindFirst<TownManager>()->townId == TownInfos::firstTownId;
    return isHarbour ? Rect{-36.8f, -18, 68.8f, 36} : Rect{-32, -18, 64, 36};
}

static void CheckInside(const Rect& view) {
    CHECK(view.x >= Picture().x - 1e-3f);
    CHECK(view.y >= Picture().y - 1e-3f);
    CHECK(view.Right() <= Picture().Right() + 1e-3f);
    CHECK(view.Top() <= Picture().Top() + 1e-3f);
}

TEST_CASE("Town map: it follows the finger to the pixel until its edge is reached, and nothing beyond is ever visible") {
    for (Vec2 window : windows) {
        CAPTURE(window.x);
        OpenTown town("", window);
        town.afterFrame = [&] { CheckInside(town.View()); };
        for (Vec2 way : {Vec2{1, 1}, {-1, 1}, {-1, -1}, {1, -1}}) {
            for (int drag = 0; drag < 6; ++drag) {
                const Vec2 middle = Screen::Size() / 2, from = middle - way * Vec2{middle.x * 0.8f, middle.y * 0.8f};
                const Vec2 held = town.PlaceUnder(from);
                bool isHeldX = false, isHeldY = false;
                Pointer::Down(from);
                town.Frame();
                for (int step = 1; step <= 40; ++step) {
                    const Vec2 finger = from + way * Vec2{middle.x, middle.y} * (1.6f * static_cast<float>(step) / 40);
                    Pointer::Move(finger);
                    town.Frame(1.0f / 60);
                    const Rect view = town.View();
                    CheckInside(view);
                    // How far the map has slipped under the finger, in pixels.
                    const Vec2 off = (town.PlaceUnder(finger) - held) * (Screen::Size().y / view.height);
                    // Once the view has reached an edge, the map needn't follow the finger in this direction.
                    isHeldX = isHeldX || view.x < Picture().x + 0.5f || view.Right() > Picture().Right() - 0.5f;
                    isHeldY = isHeldY || view.y < Picture().y + 0.5f || view.Top() > Picture().Top() - 0.5f;
                    CHECK((isHeldX || std::abs(off.x) < 0.1f));
                    CHECK((isHeldY || std::abs(off.y) < 0.1f));
                }
                Pointer::Up(from);
                for (int i = 0; i < 90; ++i) {
                    town.Frame(1.0f / 60);
                    CheckInside(town.View());
                }
            }
            // The drags have reached both edges of the map in this direction, and the map has sprung back by half a unit.
            const Rect view = town.View();
            CHECK((way.x > 0 ? view.x - Picture().x : Picture().Right() - view.Right()) == doctest::Approx(0.5).epsilon(0.05));
            CHECK((way.y > 0 ? view.y - Picture().y : Picture().Top() - view.Top()) == doctest::Approx(0.5).epsilon(0.05));
        }
    }
}

TEST_CASE("Town map: nothing beyond it is visible if the window is resized during a drag") {
    OpenTown town;
    Pointer::Down({100, 100});
    for (int step = 0; step < 120; ++step) {
        Pointer::Move({100 + 14 * static_cast<float>(step), 100 + 8 * static_cast<float>(step)});
        Screen::SetDeviceSize({1280 + 12 * static_cast<float>(step), 960 + static_cast<float>(step)});
        town.Frame(1.0f / 60);
        CheckInside(town.View());
    }
}

TEST_CASE("Town map: an upright window shows two houses side by side, even if it was turned while the camera moved by itself") {
    const Vec2 upright{1170, 2532}, lying{2532, 1170};
    for (bool isMoving : {false, true}) {
        CAPTURE(isMoving);
        OpenTown town("", upright);
        town.manager->scrollView->PanTo(0, Picture().y, nullptr, true);
        CHECK(town.View().width == doctest::Approx(12));
        for (Vec2 window : {lying, upright}) {
            if (isMoving) {
                bool isTurned = false;
                town.afterFrame = [&] {
                    if (!std::exchange(isTurned, true)) Screen::SetDeviceSize(window);
                };
                town.RunTask(town.manager->OpenRegionTask(0));
                town.afterFrame = nullptr;
                for (int i = 0; i < 60; ++i) town.Frame(1.0f / 60);
            } else {
                Screen::SetDeviceSize(window);
                town.Frame();
                CHECK(town.View().y < Picture().y + 1); // the houses at the lower edge stay visible
            }
            CheckInside(town.View());
            CHECK(town.View().height == doctest::Approx(window == lying ? 15 : 12 * upright.y / upright.x));
        }
    }
}

TEST_CASE("Town map: automatic moves and pinches stay inside it in any window, ignore drags and end at the normal size") {
    for (int place = 0; place < 2 * static_cast<int>(std::size(windows)); ++place) {
        const Vec2 window = windows[place / 2];
        const TownInfo& info = TownInfos::GetOrFail(1 + place % 2);
        CAPTURE(window.x);
        CAPTURE(info.id);
        OpenTown town(fmt::format(R"("towns":{{"activeTownId":{0},"towns":[{{"id":{0},"regionId":0}}]}})", info.id), window);
        const float size = town.manager->scrollView->camera->orthographicSize;
        float widest = 0;
        town.afterFrame = [&] {
            CheckInside(town.View());
            widest = std::max(widest, town.View().height / 2);
            Pointer::Move(Pointer::Position() + Vec2{20, 0}); // a finger drags the map all the time
        };
        Pointer::Down({400, 500});
        for (auto& region : town.manager->regions) town.RunTask(town.manager->OpenRegionTask(region->id));
        CHECK(town.app.player().towns.ActiveTown().regionId == town.manager->regions.back()->id);
        town.RunTask(town.manager->ShowFullTownTask(info.lastBuildingId, true));
        for (int id : {info.firstBuildingId, info.lastBuildingId}) town.RunTask(town.manager->AnimateBuildingRestoration(id, true));
        CHECK(widest == doctest::Approx(std::min(18.0f, Picture().width / 2 * window.y / window.x)));
        CHECK(town.manager->scrollView->camera->orthographicSize == doctest::Approx(size));
        Pointer::Up({400, 500});
        town.Frame();

        const Vec2 middle = Screen::Size() / 2;
        for (int finger : {1, 2}) Pointer::Down(middle + Vec2{finger == 1 ? -400.0f : 400.0f, 0}, finger);
        town.Frame();
        for (int step = 1; step <= 30; ++step) {
            for (int finger : {1, 2})
                Pointer::Move(middle + Vec2{(finger == 1 ? -1 : 1) * (400 - 12.0f * static_cast<float>(step)), 0}, finger);
            town.Frame(1.0f / 60);
            CheckInside(town.View());
        }
        CHECK(town.manager->scrollView->camera->orthographicSize > size + 0.5f);
        for (int finger : {1, 2}) Pointer::Up(middle, finger);
        for (int i = 0; i < 120; ++i) {
            town.Frame(1.0f / 60);
            CheckInside(town.View());
        }
        CHECK(town.manager->scrollView->camera->orthographicSize == size);
    }
}

TEST_CASE("Town map: in an upright window, the house that is repaired next is visible while its region opens") {
    OpenTown town(R"("buildings":[{"id":0,"stateId":2},{"id":1,"stateId":2},{"id":2,"stateId":2},{"id":3,"stateId":1}])", {1170, 2532});
    const Vec2 bakery = town.manager->GetBuildingOrFail(3).transform->Position();
    const double began = Clock::Time();
    town.afterFrame = [&] {
        if (Clock::Time() > began + 2.1f) CHECK(town.View().Contains(bakery));
    };
    town.RunTask(town.manager->OpenRegionTask(2));
}

TEST_CASE("Town map: a tap speeds up the opening of a region, and nothing else") {
    for (bool isTapped : {false, true}) {
        CAPTURE(isTapped);
        OpenTown town;
        const double began = Clock::RealTime();
        town.afterFrame = [&] {
            if (isTapped && Clock::RealTime() > began + 1) {
                Pointer::Down({400, 500});
                Pointer::Up({400, 500});
            }
        };
        town.RunTask(town.manager->OpenRegionTask(1));
        CHECK(Clock::RealTime() - began == doctest::Approx(isTapped ? 1 + 7.0 / 4 : 8).epsilon(0.05));
        CHECK(Clock::TimeScale() == 1);
    }
}

TEST_CASE("Town map: a new pan ends the old one, whose caller is notified") {
    OpenTown town;
    std::vector<int> told;
    auto& camera = *town.manager->scrollView;
    camera.PanTo(20, 0, [&] { told.push_back(1); }, false);
    town.Frame();
    camera.PanTo(-30, 0, [&] { told.push_back(2); }, false);
    CHECK(told == std::vector{1});
    town.Wait([&] { return told.size() == 2; });
    CHECK(town.View().x == doctest::Approx(Picture().x + 0.8).epsilon(0.01));
    camera.PanTo(0, 0, [&] { told.push_back(3); }, true);
    CHECK(told.size() == 3);
    CHECK(town.View().Center().x == doctest::Approx(0));
}

TEST_CASE("Town map: a pan to the edge arrives even if the window gets wider on the way") {
    OpenTown town("", {900, 1200});
    bool arrived = false;
    town.manager->scrollView->PanTo(30, 0, [&] { arrived = true; }, false);
    town.Frame();
    Screen::SetDeviceSize({2560, 1080});
    town.Wait([&] { return arrived; });
}

TEST_CASE("Town map: a window that was flat for a moment shows as much as before, even if an automatic move began") {
    for (bool hasShow : {false, true}) {
        CAPTURE(hasShow);
        OpenTown town;
        const Rect before = town.View();
        const Vec2 window = Screen::DeviceSize();
        Screen::SetDeviceSize({1920, 40});
        town.Frame();
        CheckInside(town.View());
        const UITaskRef show = hasShow ? town.manager->ShowFullTownTask(1, false) : nullptr;
        town.afterFrame = [&] { Screen::SetDeviceSize(window); };
        if (show) town.RunTask(show);
        town.afterFrame();
        town.Frame();
        CheckInside(town.View());
        CHECK(town.View().height == doctest::Approx(before.height));
    }
}

TEST_CASE("Town map: a house with an arrow stays visible in a narrower window, unless the player has moved away from it") {
    OpenTown town("", {2560, 1080});
    auto& house = town.manager->GetBuildingOrFail(1);
    town.manager->ArrowToBuilding(1);
    for (bool isSeen : {true, false}) {
        Screen::SetDeviceSize({2560, 1080});
        town.Frame();
        town.manager->scrollView->PanTo(isSeen ? -4.0f : 20.0f, house.transform->Position().y, {}, true);
        town.Frame();
        Screen::SetDeviceSize({900, 1200});
        town.Frame();
        CHECK(town.View().Contains(house.transform->Position()) == isSeen);
    }
}

TEST_CASE("Town map: a highlighted house is as near to the middle of a turned phone as if the phone had always been held like that") {
    auto placeOf = [](Vec2 opened, Vec2 now) {
        OpenTown town("", opened);
        town.Frame();
        Screen::SetDeviceSize(now);
        auto& house = town.manager->GetBuildingOrFail(1);
        house.Highlight(true);
        town.Frame();
        return house.transform->Position().x - town.View().Center().x;
    };
    for (Vec2 phone : {Vec2{1170, 2532}, {2532, 1170}})
        CHECK(placeOf({phone.y, phone.x}, phone) == doctest::Approx(placeOf({phone.x - 10, phone.y}, phone)).epsilon(0.01));
}

TEST_CASE("Town map: a tap on a house or its arrow reports the house's state, and a highlighted house takes only one tap") {
    OpenTown town(R"("buildings":[{"id":0,"stateId":2},{"id":1,"stateId":2},{"id":2,"stateId":1}])");
    std::vector<std::string> told;
    town.manager->onAvailableBuildingClick.Add([&](auto& house) { told.push_back(fmt::format("available {}", house.id)); });
    town.manager->onBrokenBuildingClick.Add([&](auto& house) { told.push_back(fmt::format("broken {}", house.id)); });
    town.manager->onLockedBuildingClick.Add([&](auto& house) { told.push_back(fmt::format("locked {}", house.id)); });
    auto tap = [&](int id) {
        town.RunTask(town.manager->CameraToBuildingTask(id, true, false));
        town.Tap(town.manager->GetBuildingOrFail(id).ScreenRect().Center());
        return std::exchange(told, {});
    };
    CHECK(tap(1) == std::vector<std::string>{"available 1"});
    CHECK(tap(2) == std::vector<std::string>{"broken 2"});
    CHECK(tap(26) == std::vector<std::string>{"locked 26"});
    auto& house = town.manager->GetBuildingOrFail(1);
    house.ShowArrowContainer(true);
    const auto& arrow = *house.arrowContainer->GetInChildren<SpriteRenderer>();
    town.RunTask(town.manager->CameraToBuildingTask(1, true, false));
    town.Tap(Camera::Main()->WorldToScreen(arrow.transform->WorldPoint(arrow.Bounds().Center())));
    CHECK(std::exchange(told, {}) == std::vector<std::string>{"available 1"});
    house.ShowArrowContainer(false);
    town.manager->SetInteractable(false);
    CHECK(tap(1).empty());
    house.onHighlightedClick.Add([&] {
        told.push_back("lit");
        house.Highlight(false);
    });
    house.Highlight(true);
    house.Highlight(true);
    CHECK(tap(1) == std::vector<std::string>{"lit"});
    CHECK(tap(1).empty());
}

TEST_CASE("Town map: two fingers never open a house, whichever is lifted first") {
    OpenTown town;
    auto& house = town.manager->GetBuildingOrFail(1);
    town.RunTask(town.manager->CameraToBuildingTask(1, true, false));
    int taps = 0;
    house.onClick.Add([&] { ++taps; });
    const Vec2 place = house.ScreenRect().Center();
    for (int lifted : {1, 2}) {
        for (int finger : {1, 2}) Pointer::Down(place, finger);
        town.Frame();
        for (int finger : {lifted, 3 - lifted}) {
            Pointer::Up(place, finger);
            town.Frame();
        }
    }
    CHECK(taps == 0);
    town.Tap(place);
    CHECK(taps == 1);
}

TEST_CASE("Town map: on an upright phone, a finger that slides by a millimetre opens a house, and one that slides by two moves the map") {
    OpenTown town;
    Screen::SetDeviceSize({390, 844});
    Screen::SetDpi(160);
    auto& house = town.manager->GetBuildingOrFail(1);
    town.RunTask(town.manager->CameraToBuildingTask(1, true, false));
    int taps = 0;
    house.onClick.Add([&] { ++taps; });
    for (float slide : {1.0f, 2.0f}) {
        const Vec2 place = house.ScreenRect().Center(), end = place + Vec2{slide * Screen::Millimetre(), 0};
        Pointer::Down(place, 1);
        Pointer::Move(end, 1);
        Pointer::Up(end, 1);
        town.Frame();
        CHECK(taps == 1);
        CHECK((house.ScreenRect().Center().x > place.x + 1) == (slide > 1));
    }
    const Vec2 place = house.ScreenRect().Center();
    Pointer::Down(place, 1);
    for (float slide : {1.4f, 1.6f}) Pointer::Move(place + Vec2{slide * Screen::Millimetre(), 0}, 1);
    town.Frame();
    CHECK(house.ScreenRect().Center().x == doctest::Approx(place.x + 0.2f * Screen::Millimetre())); // the map doesn't jump
}

TEST_CASE("Town map: the surroundings of a house are hidden while the house is highlighted") {
    ContentFolder content("templates/Towns/town-1-hotel-available.json",
                          R"({"sprite": "town-1-hotel-available", "TownBuildingAvailable": {}, "children": [{"name": "external"}]})");
    OpenTown town(R"("buildings":[{"id":0,"stateId":2},{"id":1,"stateId":2}])");
    auto& hotel = town.manager->GetBuildingOrFail(1);
    const SceneObject& garden = *hotel.object->GetInChildren<TownBuildingAvailable>()->external;
    CHECK(garden.IsActive());
    hotel.Highlight(true);
    CHECK_FALSE(garden.IsActive());
    hotel.Highlight(false);
    CHECK(garden.IsActive());
}

TEST_CASE("Town map: after a win, the game goes on with a house where something can be done") {
    // The next house to restore is the bakery. It needs two of material8 and two of material3.
    struct {
        std::string items;
        int played;
        std::optional<int> next;
    } const cases[] = {
        {R"({"id":"material8","count":2},{"id":"material3","count":2})", 1, 3}, // the bakery can be restored now
        {R"({"id":"material3","count":2})", 2, 2},                              // the café, just played, gives material8
        {R"({"id":"material8","count":2})", 1, 0},                              // the station gives material3
    };
    for (auto& [items, played, next] : cases) {
        CAPTURE(items);
        OpenTown town(R"("buildings":[{"id":0,"stateId":2},{"id":1,"stateId":2},{"id":2,"stateId":2},{"id":3,"stateId":1}],"items":[)" +
                      items + "]");
        const auto found = town.manager->GetBuildingToOpenPopupAfterWin(played);
        CHECK((found ? std::optional(found->id) : std::nullopt) == next);
    }
}
