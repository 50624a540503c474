#include "match3/board/LevelText.h"
#include "match3/screens/BoardView.h"
#include "match3/screens/Match3Utils.h"
#include "player/state/Constants.h"
#include "tests/ContentFolder.h"
#include "tests/screens/ScreensWorld.h"
#include "tutorial/LessonExecutor.h"
#include "ui/nls/NLS.h"

Feature TutorialFeature();

namespace {

using Options = TutorialOverlayOptions;
using enum Match3Event::Kind;

// A lesson over a board on which only the test moves anything.
struct LessonWorld : ScreensWorld {
    explicit LessonWorld(const TutorialLesson& lesson)
        : core(BoardWorld{.views = &SceneObject::New("Board").Add<BoardView>()},
               StartLevel(std::make_shared<LevelStructure>(LevelText::Parse("moves 9\ncolours R G B\ngoal COLOR R 9\n\nboard\nR G B\nB R G\n", "lesson").record), 0, Match3GameReason::Common)) {
        static const bool started = (TutorialFeature().addComponents(), true);
        static_cast<void>(started);
        auto& executor = Templates::Create<LessonExecutor>();
        overlay = executor.overlay;
        executor.StartLesson(app, core, lesson);
    }
    void Tap(Vec2 place) {
        Pointer::Down(place);
        Frame();
        Pointer::Up(place);
        Frame();
        Frame();
    }
    std::string Text() const { return overlay && overlay->IsVisible() ? overlay->picture->textMessage->Text() : ""; }
    GameCore core;
    Ref<TutorialOverlay> overlay;
};
void Tell(Match3Event::Kind kind) { Match3EventManager::OnEvent({.kind = kind}); }

Options Says(const std::string& text, Options::ExitRule rule = Options::ExitRule::successInteractWithMatch3) { return {.message = text, .exitRule = rule}; }
constexpr const char *one = "universal.playBtn", *two = "universal.tapToSkip";

}

TEST_CASE("lesson: a step waits for its own moment, and what ended the step before doesn't count") {
    std::string log;
    bool mayGoOn = false;
    LessonWorld world({.lessonId = "test", .stepInfos = {
        {.overlayOptions = Says(one), .postAction = [&](App&) { log += "read "; }},
        {.triggerId = OnGridStable, .triggerPredicate = [&](App&) { return mayGoOn; }, .overlayOptions = Says(two), .preAction = [&](App&) { log += "again "; }, .activationDelaySec = 1},
        {.postAction = [&](App&) { log += "over"; }}}});
    CHECK(world.Text() == NLS::GetText(one));
    Tell(OnPredefeat);
    Tell(OnHintShown);
    CHECK(world.Text() == NLS::GetText(one));                         // nothing that the player did
    Tell(OnGridStable);
    world.Run(1.5f);
    CHECK(world.Text() == "");
    Tell(OnGridStable);                                 // not yet
    mayGoOn = true;
    Tell(OnMoveMade);
    world.Run(1.5f);
    CHECK(log == "read ");
    Tell(OnGridStable);
    CHECK(world.Text() == "");
    world.Run(1.1f);
    CHECK(log == "read again ");
    CHECK(world.Text() == NLS::GetText(two));
    Tell(TutorSingleClick);
    CHECK(log == "read again over");
    world.Run(0.5f);
    CHECK_FALSE(world.overlay);
}

TEST_CASE("lesson: whatever ends it early takes its shade away") {
    struct {
        const char* what;
        Match3Event::Kind event;
        size_t errors;
    } const cases[] = {{"the level is left", OnExit, 0}, {"it was learnt already", TrickUsed, 0}, {"something else matters more", TrickClicked, 0}, {"an error in a step", OnMoveMade, 1}};
    for (auto& [what, event, errors] : cases) {
        CAPTURE(what);
        bool hasGoneOn = false;
        LessonWorld world({.lessonId = "test", .stepInfos = {{.overlayOptions = Says(one)},
                                                             {.triggerId = OnMoveMade, .preAction = [](App&) { throw Error("broken"); }},
                                                             {.preAction = [&](App&) { hasGoneOn = true; }}},
                           .preCompleteTriggers = {TrickUsed}, .interruptTriggers = {TrickClicked}});
        if (errors) Tell(TutorSingleClick);
        Tell(event);
        CHECK(world.Text() == "");
        world.Run(0.5f);
        CHECK_FALSE(world.overlay);
        CHECK_FALSE(hasGoneOn);
        CHECK(world.TakeErrors().size() == errors);
    }
}

TEST_CASE("lesson: a thing that is pointed at stands above the shade, and a tap on it goes on; while it is missing, any tap does") {
    ContentFolder content("templates/Screen.json", R"({"fill": 0, "canvas": 0, "children": [
        {"name": "button", "size": [100, 40], "color": "#FFFFFF", "button": true, "layer": "UI", "HighlightElementId": {"elementId": 7}, "Canvas": {"order": 7, "overrideSorting": true, "enabled": false}}]})");
    Options options = Says(one, Options::ExitRule::tapOnElement);
    options.elements = {7};
    LessonWorld world({.lessonId = "test", .stepInfos = {{.overlayOptions = options}, {.overlayOptions = options}, {.triggerId = OnMoveMade}}});
    world.Run(0.6f);
    SceneObject& screen = Templates::Load("Screen").Copy();                     // it comes late
    screen.Need<Canvas>().SetCamera(UiManager::GetCamera(), Constants::UiCameraDistance);
    auto& button = screen.Find("button")->Need<HighlightElementId>();
    int taps = 0, presses = 0;
    button.onActivate = [&] { ++taps; };
    screen.Find("button")->Need<Button>().onClick.Add([&] { ++presses; });
    world.Run(0.1f);
    CHECK(button.object->Need<Canvas>().IsActiveAndEnabled());
    world.Tap({200, 200});
    CHECK(taps == 0);
    const Vec2 place = static_cast<RectTransform&>(*button.transform).WorldRect().Center();
    world.Tap(place);
    CHECK(taps == 1);
    CHECK(presses == 0);
    screen.Destroy();                                   // the next step points at nothing
    world.Run(0.6f);
    CHECK(world.overlay->IsVisible());
    world.Tap({200, 200});
    CHECK_FALSE(world.overlay->IsVisible());
}

// Which corners of a cell are round: those of lit cells outwards, those beside them inwards.
struct Shape : LessonShade {
    static std::string Of(const PointGrid<bool>& cells, Point cell) {
        std::string corners;
        for (auto [name, place] : {std::pair("top left", Point{0, 0}), {"top right", {1, 0}}, {"bottom left", {0, 1}}, {"bottom right", {1, 1}}}) {
            const int own = 1 << ((1 - place.X) + 2 * (1 - place.Y)), tile = TileAt(cells, cell + place);
            if (tile == own || tile == 15 - own) corners += (corners.empty() ? "" : ", ") + std::string(name);
        }
        return corners;
    }
};

TEST_CASE("lesson: lit cells are one shape with round corners") {
    struct {
        std::vector<Point> lit;
        std::vector<std::pair<Point, std::string>> corners;
    } const cases[] = {
        {{{5, 3}, {5, 2}, {4, 3}, {5, 4}}, {{{5, 2}, "top left, top right"}, {{5, 3}, ""}, {{5, 4}, "bottom left, bottom right"}, {{4, 3}, "top left, bottom left"}, {{4, 2}, "bottom right"}, {{4, 4}, "top right"}}},
        {{{2, 2}}, {{{2, 2}, "top left, top right, bottom left, bottom right"}}},
        {{{2, 2}, {3, 2}}, {{{2, 2}, "top left, bottom left"}, {{3, 2}, "top right, bottom right"}}},
        {{{2, 1}, {2, 2}, {2, 3}}, {{{2, 1}, "top left, top right"}, {{2, 2}, ""}, {{2, 3}, "bottom left, bottom right"}}}};
    for (auto& [lit, corners] : cases) {
        PointGrid<bool> cells(8, 8);
        for (Point cell : lit) cells[cell] = true;
        for (auto& [cell, expected] : corners) {
            CAPTURE(cell.X);
            CAPTURE(cell.Y);
            CHECK(Shape::Of(cells, cell) == expected);
        }
    }
}
