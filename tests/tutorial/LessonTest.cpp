#include "engine/files/Preferences.h"
#include "level/view/BoardView.h"
#include "level/view/Match3Utils.h"
#include "match3/levelfiles/LevelText.h"
#include "player/state/Constants.h"
#include "tests/helpers/ContentFolder.h"
#include "tests/helpers/FreshDataFolder.h"
#include "tests/level/ScreensWorld.h"
#include "tutorial/TutorialModule.h"
#include "ui/effects/TutorialFXShading.h"
#include "ui/events/UIEventManager.h"
#include "ui/events/UIEvents.h"
#include "ui/nls/NLS.h"

Feature TutorialFeature();

namespace {

using Options = TutorialOverlayOptions;
using StepInfo = TutorialLesson::StepInfo;
using Triggers = TutorialLesson::Triggers;
using enum TutorialTriggerId;

struct LessonsWorld : ScreensWorld {
    LessonsWorld() { TutorialFeature().addComponents(); }
    TutorialModuleImp lessons{app};
};

// A lesson over a board on which only the test moves anything.
struct LessonWorld : LessonsWorld {
    explicit LessonWorld(const std::vector<StepInfo>& steps, const Triggers& preComplete = {}, const Triggers& interrupt = {},
                         int level = 1)
        : core(BoardContext{.views = &SceneObject::New("Board").Add<BoardView>()}, StartLevel(Level(level))) {
        auto lesson = std::make_shared<TutorialLesson>(LessonId::none, LessonStartContext{}, preComplete, interrupt);
        for (auto& step : steps) lesson->Step(step);
        if (steps.empty()) return;
        lessons.StartLesson(lesson);
        overlay = World::FindFirst<TutorialOverlay>();
    }
    static std::shared_ptr<LevelStructure> Level(int number) {
        auto level = std::make_shared<LevelStructure>(
            LevelText::Parse("moves 9\ncolours R G B\ngoal COLOR R 9\n\nboard\nR G B\nB R G\n", "lesson").record);
        level->LevelId = number;
        return level;
    }
    std::string Text() const { return overlay && overlay->IsVisible() ? overlay->picture->textMessage->Text() : ""; }
    GameCore core;
    Ref<TutorialOverlay> overlay;
};

Options Says(const std::string& text, Options::ExitRule rule = Options::ExitRule::successInteractWithMatch3) {
    return {.message = ConstTextData(text), .exitRule = rule};
}

}

TEST_CASE("Lesson: a step waits for its own trigger, and whatever ended the previous step doesn't count") {
    std::string log;
    // hasTools: the tricks beside the board are visible. They disappear while the lesson shows a text there.
    bool mayGoOn = false, hasTools = true;
    const Referable owner;
    UIEventManager::Subscribe(&owner, [&](const UIEvent& event) {
        hasTools = event.Is<Match3TutorLoaded>() ? false : hasTools || event.Is<Match3TutorUnloaded>();
    });
    LessonWorld world({{.overlayOptions = Options{.message = LocalizedTextData("universal.playBtn"),
                                                  .exitRule = Options::ExitRule::successInteractWithMatch3},
                        .postAction = [&](App&) { log += "read "; }},
                       {.triggerId = onMatch3GridStable,
                        .triggerPredicate = [&](App&) { return mayGoOn; },
                        .overlayOptions = Says("two"),
                        .preAction = [&](App&, auto&) { log += "again "; },
                        .activationDelaySec = 1},
                       {.postAction = [&](App&) { log += "over"; }}});
    CHECK(world.Text() == NLS::GetText("universal.playBtn"));
    CHECK_FALSE(hasTools);
    TutorialTriggerEvent::Fire(onHintShown);
    // The step stays, because a hint isn't an action of the player.
    CHECK(world.Text() == NLS::GetText("universal.playBtn"));
    TutorialTriggerEvent::Fire(onMatch3GridStable);
    world.Run(1.5f);
    CHECK(world.Text() == "");
    TutorialTriggerEvent::Fire(onMatch3GridStable); // ignored, because `mayGoOn` is still false
    mayGoOn = true;
    TutorialTriggerEvent::Fire(onMoveMade);
    world.Run(1.5f);
    CHECK(log == "read ");
    TutorialTriggerEvent::Fire(onMatch3GridStable);
    CHECK(world.Text() == "");
    world.Run(1.1f);
    CHECK(log == "read again ");
    CHECK(world.Text() == "two");
    TutorialTriggerEvent::Fire(singleClick);
    CHECK(log == "read again over");
    CHECK_FALSE(world.lessons.IsBusy());
    CHECK(hasTools);
    world.Run(0.5f);
    CHECK_FALSE(world.overlay);
}

TEST_CASE("Lesson: anything that happens on the board can start a step, which receives the event's data") {
    for (TutorialTriggerId trigger : EnumValues<TutorialTriggerId>()) {
        CAPTURE(EnumName(trigger));
        int caught = 0;
        auto note = [&](App&, const std::any& data) { caught = std::any_cast<int>(data); };
        LessonWorld world({{.triggerId = trigger, .overlayOptions = Says("now"), .preAction = note}});
        for (TutorialTriggerId other : {onMoveMade, singleClick})
            if (other != trigger) TutorialTriggerEvent::Fire(other);
        CHECK(world.Text() == "");
        TutorialTriggerEvent::Fire(trigger, 12);
        CHECK(caught == 12);
        CHECK(world.Text() == "now");
    }
}

TEST_CASE("Lesson: it is notified of what the player does on the board") {
    LessonWorld world({});
    std::string heard;
    const Referable owner;
    GameEvents<TutorialTriggerEvent>::handlers.Add(&owner, [&](auto& event) { heard += EnumName(event.triggerId) + " "; });
    GameCore& core = world.core;
    core.StartGame();
    auto rest = [&] {
        for (int frame = 0; frame < 100; ++frame) core.FixedUpdate();
    };
    rest();
    core.InputManager.OnSwap({0, 0}, {1, 0}, Point::NaN());
    rest();
    core.TrickManager.OnTrickClicked(TrickId::hammer);
    core.TrickManager.CancelUseTrickMode();
    core.GameFinishedPlayerExited();
    CHECK(heard == "onMatch3GridStable onHintShown startWaitingForStable swapBack trickClicked trickUsed onExit ");
}

TEST_CASE("Lesson: its shade disappears, whatever ends it early") {
    struct {
        const char* what;
        TutorialTriggerId trigger;
        int finished;
        size_t errors;
    } const cases[] = {{"the level is left", onExit, 0, 0},
                       {"it was learnt already", trickUsed, 1, 0},
                       {"something else matters more", trickClicked, 0, 0},
                       {"an error in a step", onMoveMade, 0, 1}};
    for (auto& [what, trigger, finished, errors] : cases) {
        CAPTURE(what);
        bool hasGoneOn = false;
        LessonWorld world({{.overlayOptions = Says("one"), .postAction = [&](App&) { hasGoneOn = !errors; }},
                           {.triggerId = onMoveMade, .overlayOptions = Says("two"), .postAction = [](App&) { throw Error("broken"); }},
                           {.preAction = [&](App&, auto&) { hasGoneOn = true; }}},
                          {trickUsed}, {trickClicked});
        int heard = 0;
        GameEvents<TutorialLessonFinishedEvent>::handlers.Add(world.overlay.get(), [&](auto&) { ++heard; });
        if (errors) {
            TutorialTriggerEvent::Fire(singleClick);
            TutorialTriggerEvent::Fire(onMoveMade);
            CHECK(world.Text() == "two");
        }
        TutorialTriggerEvent::Fire(trigger);
        CHECK(world.Text() == "");
        CHECK(heard == finished);
        CHECK_FALSE(world.lessons.IsBusy());
        world.Run(0.5f);
        CHECK_FALSE(world.overlay);
        CHECK_FALSE(hasGoneOn);
        CHECK(world.TakeErrors().size() == errors);
    }
}

TEST_CASE("Lesson: before and between its steps the level can be played") {
    LessonWorld world(
        {{.triggerId = onMoveMade, .overlayOptions = Says("one", Options::ExitRule::tapOnScreen)}, {.triggerId = onMoveMade}});
    const Vec2 beside{960, 40};
    world.Run(0.6f);
    CHECK(Pointer::HitsAt(beside).empty());
    TutorialTriggerEvent::Fire(onMoveMade);
    world.Run(0.6f);
    CHECK(Pointer::HitsAt(beside).size() == 1);
    world.Tap(beside);
    CHECK(world.Text() == "");
    CHECK(Pointer::HitsAt(beside).empty());
}

TEST_CASE("Lesson: it doesn't start in ordinary play; if a developer chooses it, its level opens and it starts there") {
    const FreshDataFolder data;
    struct : LevelSource {
        std::shared_ptr<const LevelStructure> GetLevelStructure(int levelNum) override { return LessonWorld::Level(levelNum); }
    } levels;
    using enum LessonStartTriggerEvent;
    const LessonStartContext adm{levelStart, true};
    struct {
        const char* what;
        int level;
        LessonStartContext ctx;
        bool isAutoStartEnabled, starts;
    } const cases[] = {{"ordinary play", 1, {levelStart}, true, false},
                       {"a developer", 1, adm, true, true},
                       {"another level", 2, adm, true, false},
                       {"switched off", 1, adm, false, false}};
    for (auto& [what, level, ctx, isAutoStartEnabled, starts] : cases) {
        CAPTURE(what);
        LessonWorld world({}, {}, {}, level);
        world.app.levels = &levels;
        if (!isAutoStartEnabled) world.lessons.SetAutoStartEnabled(false);
        CHECK(world.lessons.AutoStartEnabled() == isAutoStartEnabled);
        TutorialStartTriggerEvent::Fire(levelStart, ctx);
        CHECK(world.roads.level == (starts ? 1 : 0));
        CHECK_FALSE(world.lessons.IsBusy());
        TutorialStartTriggerEvent::Fire(levelStart); // now the lesson's level is open
        CHECK(world.lessons.CurrentLessonId() == (starts ? LessonId::tutorialLesson_01_FirstLevel : LessonId::none));
    }
}

TEST_CASE("Lesson: only one runs at a time, and a broken one doesn't start") {
    {
        LessonsWorld town; // a lesson can't start here, because there is no board
        auto lesson = std::make_shared<TutorialLesson>(LessonId::none);
        lesson->Step({.triggerId = onMoveMade});
        town.lessons.StartLesson(lesson);
        CHECK(town.TakeErrors().size() == 1);
        CHECK_FALSE(town.lessons.IsBusy());
    }
    LessonWorld world({{.overlayOptions = Says("one")}});
    auto next = std::make_shared<TutorialLesson>(LessonId::none, LessonStartContext{}, Triggers{onMoveMade});
    next->Step({.triggerId = onMoveMade, .overlayOptions = Says("two")});
    next->Step({}); // never reached, because a move ends the lesson
    CHECK(next->stepInfos.size() == 1);
    world.lessons.StartLesson(next);
    CHECK(world.Text() == "");
    CHECK(world.lessons.IsBusy());
    CHECK(world.TakeWarnings() == std::vector<std::string>{"TutorialLesson: Steps in lesson none are not reachable after step 1!",
                                                           "TutorialModuleImp: Interrupting another active lesson: none."});
    world.lessons.StartLesson(std::make_shared<TutorialLesson>(LessonId::none));
    CHECK(world.TakeErrors().size() == 1);
    CHECK_FALSE(world.lessons.IsBusy());
    CHECK_THROWS_WITH(world.lessons.StartLesson(LessonId::none, {}), "Cant create lesson with id none");
}

TEST_CASE("Lesson: each speaker appears at their place on the screen, in any window") {
    for (Vec2 size : {Vec2{1920, 1080}, {1280, 960}, {2560, 1080}})
        for (auto place : EnumValues<Options::AvatarPlace>()) {
            CAPTURE(EnumName(place));
            LessonWorld world({{.overlayOptions = Options{.message = ConstTextData("Hello!"), .place = place}}});
            Screen::SetDeviceSize(size);
            world.Run(0.6f);
            const Rect panel = world.overlay->messageLayer->GetRectTransform().WorldRect();
            const Vec2 screen = Screen::Size();
            const int column = static_cast<int>(place) % 3, row = static_cast<int>(place) / 3;
            const float left = panel.x, right = screen.x - panel.Right(), below = panel.y, above = screen.y - panel.Top();
            CHECK(std::min({left, right, below, above}) >= 32);
            CHECK((std::abs(left - right) < 1 ? 1 : left < right ? 0 : 2) == column);
            CHECK((std::abs(above - below) < 1 ? 1 : above < below ? 0 : 2) == row);
            CHECK(world.overlay->messageLayer->leftBalloon->IsActive() == (column == 2));
        }
}

TEST_CASE("Lesson: the speech bubble also stays clear of a notch that the phone reports late") {
    LessonWorld world({{.overlayOptions = Says("Hello!")}});
    Screen::SetDeviceSize({1400, 1020});
    for (float notch : {0, 141}) {
        Screen::SetInsets({.right = notch});
        world.Run(0.6f);
        CHECK(world.overlay->picture->bubble->WorldRect().Right() <= Screen::SafeArea().Right());
    }
}

TEST_CASE("Lesson: only what a step allows can be tapped") {
    struct {
        const char* what;
        bool useScreenShading;
        Options::Match3TutorialOptions match3;
        bool isCellOpen, isOtherOpen, isRestOpen;
    } const cases[] = {{"the shade lies round the board", true, {}, true, true, false},
                       {"and on all cells but one", true, {.points = {{1, 0}}}, true, false, false},
                       {"no shade", false, {}, true, true, true},
                       {"a blocker alone", false, {.useScreenBlocker = true}, false, false, false},
                       {"a blocker but for one cell", false, {.points = {{1, 0}}, .useScreenBlocker = true}, true, false, false}};
    for (auto& [what, useScreenShading, match3, isCellOpen, isOtherOpen, isRestOpen] : cases) {
        CAPTURE(what);
        Options options = Says("one");
        options.useScreenShading = useScreenShading;
        options.match3Options = match3;
        LessonWorld world({{.overlayOptions = options}});
        world.Run(0.6f);
        CHECK(Pointer::HitsAt(Match3Utils::GridToScreen({1, 0})).empty() == isCellOpen);
        CHECK(Pointer::HitsAt(Match3Utils::GridToScreen({2, 1})).empty() == isOtherOpen);
        CHECK(Pointer::HitsAt(Match3Utils::GridToScreen({1, 3})).empty() == isRestOpen);
    }
}

TEST_CASE("Lesson: a step shows its own drawing, and stays fully visible while the previous one fades") {
    Options sun = Says("one"), plain = Says("two");
    sun.stepSkinId = "sun";
    LessonWorld world({{.triggerId = onMoveMade, .overlayOptions = sun}, {.overlayOptions = plain}});
    std::vector<std::string> seen;
    for (const char* name : {"boat", "sun"}) SceneObject::New(name, world.overlay->stepSkins->transform);
    for (int i = 0; i < 2; ++i) {
        TutorialTriggerEvent::Fire(onMoveMade);
        for (Transform* skin : world.overlay->stepSkins->transform->Children())
            if (skin->object->IsActive()) seen.push_back(world.Text() + " " + skin->object->name);
    }
    CHECK(seen == std::vector<std::string>{"one sun"});
    world.Run(1);
    CHECK(CanvasGroup::At(world.overlay->picture->textMessage->transform).alpha == 1);
}

// A screen with one button, whose elementId in lessons is 7.
struct LitButton {
    ContentFolder content{"templates/Screen.json", R"({"fill": 0, "canvas": 0, "children": [
        {"name": "button", "size": [100, 40], "color": "#FFFFFF", "button": true, "layer": "UI", "HighlightElementId": {"elementId": 7}, "Canvas": {"order": 7, "overrideSorting": true, "enabled": false}}]})"};
    int taps = 0, presses = 0;
    Ref<SceneObject> button;
    void Open() {
        SceneObject& screen = Templates::Load("Screen").Copy();
        screen.Need<Canvas>().SetCamera(UiManager::GetCamera(), Constants::UiCameraDistance);
        button = screen.Find("button");
        button->Need<HighlightElementId>().onActivate = [this] { ++taps; };
        button->Need<Button>().onClick.Add([this] { ++presses; });
    }
    bool IsLit() const { return button->Need<Canvas>().IsActiveAndEnabled(); }
    Vec2 Place() const { return button->GetRectTransform().WorldRect().Center(); }
};

TEST_CASE("Lesson: each step closes with the taps it allows, and none locks the player in") {
    using enum Options::ExitRule;
    struct {
        const char* what;
        Options::ExitRule rule;
        std::vector<int> elements;
        bool isOnButton, closes;
        int taps, presses; // taps that reach the lesson; presses of the button itself
    } const cases[] = {{"anywhere", tapOnScreen, {}, false, true, 0, 0},
                       {"anywhere, so on the button too", tapOnScreen, {7}, true, true, 1, 0},
                       {"only on the button: beside it", tapOnElement, {7}, false, false, 0, 0},
                       {"only on the button: on it", tapOnElement, {7}, true, true, 1, 0},
                       {"on something that isn't there", tapOnElement, {7, 8}, false, true, 0, 0},
                       {"on nothing at all", tapOnElement, {}, false, true, 0, 0},
                       {"only a move: the button is there to be used", successInteractWithMatch3, {7}, true, false, 0, 1},
                       {"only a move: beside it", successInteractWithMatch3, {}, false, false, 0, 0}};
    for (auto& [what, rule, elements, isOnButton, closes, taps, presses] : cases) {
        CAPTURE(what);
        LitButton screen;
        Options options = Says("one", rule);
        options.elements = elements;
        LessonWorld world({{.triggerId = onMoveMade, .overlayOptions = options}});
        screen.Open();
        TutorialTriggerEvent::Fire(onMoveMade);
        CHECK(screen.IsLit() == (std::ranges::count(elements, 7) == 1));
        world.Run(0.6f);
        world.Tap(isOnButton ? screen.Place() : Vec2{200, 200});
        CHECK((world.Text() == "") == closes);
        CHECK(screen.taps == taps);
        CHECK(screen.presses == presses);
        if (closes) CHECK_FALSE(screen.IsLit());
        CHECK(world.TakeWarnings().size() == (rule == tapOnElement && elements.empty() ? 1 : 0));
    }
}

TEST_CASE("Lesson: the element that a step highlights may appear late, disappear and return") {
    LitButton screen;
    Options options = Says("one", Options::ExitRule::tapOnElement);
    options.elements = {7};
    LessonWorld world({{.overlayOptions = options}});
    screen.Open();
    CHECK(screen.IsLit());
    screen.button->SetActive(false);
    CHECK(world.overlay->highlights->HasMissingElements());
    screen.button->SetActive(true);
    CHECK(screen.IsLit());
    world.Run(0.6f);
    world.Tap({200, 200});
    CHECK(world.Text() == "one");
    world.Tap(screen.Place());
    CHECK(screen.taps == 1);
}

TEST_CASE("Lesson: a screen that a step has highlighted as a whole stays open") {
    const ContentFolder content{"templates/Screen.json", R"({"fill": 0, "canvas": 0, "HighlightElementId": {"elementId": 7}})"};
    Options options = Says("one", Options::ExitRule::tapOnScreen);
    options.elements = {7};
    LessonWorld world({{.overlayOptions = options}});
    SceneObject& screen = Templates::Load("Screen").Copy();
    world.Run(0.6f);
    world.Tap({200, 200});
    CHECK(world.Text() == "");
    CHECK(screen.Need<Canvas>().IsActiveAndEnabled());
}

TEST_CASE("Lesson: a step may highlight something in the world, which can be used through a hole in the shade") {
    for (auto rule : {Options::ExitRule::tapOnElement, Options::ExitRule::successInteractWithMatch3}) {
        CAPTURE(static_cast<int>(rule));
        Options options = Says("one", rule);
        options.elements = {7};
        LessonWorld world({{.triggerId = onMoveMade, .overlayOptions = options}});
        SceneObject& boat = SceneObject::New("boat");
        boat.Add<BoxCollider>().size = {2, 1};
        auto& element = boat.Add<HighlightElementId>();
        element.elementId = 7;
        int taps = 0;
        element.onActivate = [&] { ++taps; };
        TutorialTriggerEvent::Fire(onMoveMade);
        boat.transform->SetPosition(Camera::Main()->ScreenToWorld({300, 750})); // the boat sails on, and the hole follows
        world.Run(0.6f);
        const Vec2 seen = PlaceOnScreen(*boat.transform).Center();
        CHECK_FALSE(Pointer::HitsAt(seen - Vec2{0, 200}).empty());
        const bool waitsForMove = rule == Options::ExitRule::successInteractWithMatch3;
        CHECK(Pointer::HitsAt(seen).empty() == waitsForMove);
        world.Tap(seen);
        CHECK(taps == (waitsForMove ? 0 : 1));
        CHECK(world.Text() == (waitsForMove ? "one" : ""));
    }
}

// `Of` returns the names of a cell's round corners. Lit cells can have such corners, and so can dark cells beside them.
struct Shape : LessonShade {
    static std::string Of(const PointGrid<bool>& cells, Point cell) {
        std::string corners;
        for (auto [name, place] :
             {std::pair("top left", Point{0, 0}), {"top right", {1, 0}}, {"bottom left", {0, 1}}, {"bottom right", {1, 1}}}) {
            const int own = 1 << ((1 - place.X) + 2 * (1 - place.Y)), tile = TileAt(cells, cell + place);
            if (tile == own || tile == 15 - own) corners += (corners.empty() ? "" : ", ") + std::string(name);
        }
        return corners;
    }
};

TEST_CASE("Lesson: lit cells are one shape with round corners") {
    struct {
        std::string_view lit; // three rows of three cells; "#": lit
        std::string corners;
    } const cases[] = {{".#. ### .#.", ""},
                       {"... ### .#.", ""},
                       {".#. ### ...", ""},
                       {".#. ##. .#.", ""},
                       {".#. .## .#.", ""},
                       {".#. .#. .#.", ""},
                       {"... ### ...", ""},
                       {"... .#. ...", "top left, top right, bottom left, bottom right"},
                       {"... .#. .#.", "top left, top right"},
                       {".#. .#. ...", "bottom left, bottom right"},
                       {"... .## ...", "top left, bottom left"},
                       {"... ##. ...", "top right, bottom right"},
                       {"##. #.. ...", "top left"},
                       {".## ..# ...", "top right"},
                       {"... #.. ##.", "bottom left"},
                       {"... ..# .##", "bottom right"},
                       {"... ##. .#.", "top right"}}; // the outer corner of an L
    for (auto& [lit, corners] : cases) {
        CAPTURE(lit);
        PointGrid<bool> cells(3, 3);
        for (int x = 0; x < 3; ++x)
            for (int y = 0; y < 3; ++y) cells[{x, y}] = lit[static_cast<size_t>(x + 4 * y)] == '#';
        CHECK(Shape::Of(cells, {1, 1}) == corners);
    }
}
