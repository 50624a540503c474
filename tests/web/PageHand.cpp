#include <emscripten.h>
#include "app/main/main.cpp" // the complete game with its main(); this file adds a scripted player
#include "commands/JumpPoints.h"
#include "social/EditProfilePopup.h"
#include "tests/helpers/Way.h"
#include "ui/services/People.h"

// A scripted player in a real page: the browser requests the frames and passes the player's touches to the game. browser.js starts it,
// and makes the program wait for the promises that the first three functions below return.

// clang-format off
EM_JS(void, WaitForFrame, (), { return new Promise(requestAnimationFrame); });
EM_JS(void, TouchPage, (const char* how, float x, float y), { return touchPage(UTF8ToString(how), x * innerWidth, y * innerHeight); });
EM_JS(void, ShowPage, (const char* moment), { return showPage(UTF8ToString(moment)); });
EM_JS(bool, IsGameWaiting, (), {
    const { boot, page } = Module;
    return boot.wanted.size > 0 || [...page.pictures.values()].includes(null);
});
// Simulates a slow connection: the pictures of a group such as "people" arrive later. "": those of all groups; null: they arrive now.
EM_JS(void, HoldPictures, (const char* group), {
    const { page } = Module;
    page.look = page.look || page.hasPicture;
    page.hasPicture = (file, isDrawn) => !(group && file.startsWith(UTF8ToString(group))) && page.look(file, isDrawn);
});
EM_JS(void, TurnWheel, (float x, float y), { Module.canvas.dispatchEvent(new WheelEvent('wheel', { deltaX: x, deltaY: y })); });
// clang-format on

// Without a GPU, drawing a frame takes much longer than everything else in it. So only some frames are drawn. Between them, game time
// passes as fast as possible. While the game waits for files, it runs at normal speed, because downloads take real time. Prefetched files
// are not waited for.
struct PageBody : Hand::Body {
    int unseen = 20; // how many frames are skipped after each frame that is drawn
    int left = 0;

    // Waits until the game runs its next frame. To save power, the game skips some of the browser's frames. Without this wait, a
    // button that is still sliding in would seem to stand still.
    static void WaitForTurn() {
        const int64_t before = Clock::Frame();
        for (int i = 0; i < 60 && Clock::Frame() == before; ++i) WaitForFrame();
    }
    void Touch(const char* how, Vec2 place) {
        // No frames are drawn while the browser passes on the touch.
        Engine::DelayUntil(std::chrono::steady_clock::now() + std::chrono::seconds(10));
        TouchPage(how, place.x / Screen::Size().x, 1 - place.y / Screen::Size().y);
        Engine::DelayUntil({});
        left = 0; // the next frame is drawn by the browser, and handles the touch
    }
    void Frame() override {
        if (left-- > 0 && !IsGameWaiting()) return Engine::Frame(1.0 / 60);
        WaitForTurn();
        left = unseen;
    }
    void Down(Vec2 place) override { Touch("touchStart", place); }
    void Move(Vec2 place) override { Touch("touchMove", place); }
    void Up(Vec2 place) override { Touch("touchEnd", place); }
    static void Show(const std::string& moment) {
        WaitForTurn(); // so that the screenshot shows the latest frame
        ShowPage(moment.c_str());
    }
};

// Turns a new player, who is at the first question, into one who has won the first level.
static void SkipFirstLevel(ScriptedPlayer& player) {
    player.Tap(*player.Wait<AppStartGDPRScreen>().acceptBtn);
    player.Wait<AppStartScreen>();
    Game& game = *player.game;
    JumpPoints::Run(game.context, game.commands, game.changes, "level-1");
}

// Returns what a new player has typed as their name, and taps the text field again, so that it has the focus.
static std::string NameOf(ScriptedPlayer& player) {
    if (!World::FindFirst<EditProfilePopup>()) {
        player.Tap(*player.Wait<AppStartGDPRScreen>().acceptBtn);
        player.Wait<AppStartScreen>().object->SetActive(false); // this screen and the next one would cover the popup
        AppLoadingScreen::Close();
        App& app = player.game->app;
        app.Get<ProfilePopups>().CreateEditProfile(app)->StartTask();
    }
    auto& profile = player.Wait<EditProfilePopup>();
    player.Tap(*profile.avatarContainer->object->Find("1")->transform);
    player.Tap(*profile.input);
    return profile.input->Value();
}

// Returns after how many seconds the player sees a sign that something is loading, on a connection so slow that the town's first popup
// waits for its pictures.
static std::string TimeOfSign(ScriptedPlayer& player) {
    HoldPictures("people");
    player.ToMap();
    auto sign = [] { return World::Find("WaitSign"); };
    player.Wait("a popup", [] {
        const auto* popup = World::FindFirst<TutorialComix>(true); // true: finds it even while it is hidden
        return popup && popup->State() == UITaskState::running;
    });
    const double begun = Clock::RealTime();
    // On a slow machine, a frame of the browser can take longer than the popup waits.
    while (!sign() && Clock::RealTime() < begun + 10) Engine::Frame(1.0 / 60);
    const double seconds = Clock::RealTime() - begun;
    HoldPictures(nullptr);
    player.Wait("the popup's pictures", [&] { return !sign(); });
    return fmt::format("{:.1f} s", seconds);
}

// Whether the first level's curtain or its card appears without its picture, on a connection so slow that the pictures arrive later.
static bool HasEmptyCurtain(ScriptedPlayer& player) {
    HoldPictures("");
    player.Start();
    player.Wait("the curtain", [] { return UiManager::GetUI<CurtainUI>(); });
    player.Frames(0.1f);
    const CurtainUI& curtain = *UiManager::GetUI<CurtainUI>();
    const bool isEmpty = curtain.object->Need<CanvasGroup>().alpha > 0 ||
                         std::ranges::any_of(curtain.bonuses, [](auto& bonus) { return bonus->IsActive(); });
    HoldPictures(nullptr);
    return isEmpty;
}

// Turns a mouse wheel, and returns the steps that the game receives.
static std::string StepsOfWheel(ScriptedPlayer& player) {
    TurnWheel(200, 100);
    player.Wait("the wheel", [] { return Pointer::Wheel() != Vec2(); });
    return fmt::format("{} to the right, {} up", Pointer::Wheel().x, Pointer::Wheel().y);
}

// Plays the page's own game, as it is for a player who has just opened the address.
static std::string PlayOn(const std::string& part) {
    ScriptedPlayer player(*World::FindFirst<GameLoop>(true)->game);
    player.onShow = PageBody::Show;
    if (part == "name") return NameOf(player);
    if (part == "wheel") return StepsOfWheel(player);
    if (part == "sign") return TimeOfSign(player);
    std::string curtain;
    if (part == "first-level") {
        player.WinFirstLevels(1);
    } else if (part == "level") {
        if (HasEmptyCurtain(player)) curtain = ", an empty curtain";
        player.WaitForLevel();
    } else if (part == "fireworks") {
        player.PlayMoves();
    } else if (part == "skip") {
        SkipFirstLevel(player);
    }
    return fmt::format("{} levels won{}", player.game->playerProxy.Get().CampaignProgress(), curtain);
}
// Runs a playthrough of tests/scenarios, with a player of its own.
static std::string PlayWay(const Way& way) {
    Content::Forget();
    World::Clear();
    game.reset();
    emscripten_cancel_main_loop();
    Engine::Run(Engine::RunIteration, [] { return 0; });
    WayRun run(way, "/way");
    run.player.onShow = PageBody::Show;
    try {
        const std::string said = run.Play();
        return (run.WentWell() ? "" : "failed: ") + said;
    } catch (const std::exception&) {
        PageBody::Show("failed");
        throw;
    }
}

extern "C" EMSCRIPTEN_KEEPALIVE const char* PlayInPage(const char* name) {
    static std::string answer;
    static PageBody body;
    if (!name) return nullptr;
    Hand::body = &body;
    try {
        const Way* way = Way::Find(name);
        if (way) body.unseen = 100; // draws fewer frames, because playthroughs are long
        answer = way ? PlayWay(*way) : PlayOn(name);
    } catch (const std::exception& error) {
        answer = std::string("failed: ") + error.what();
    }
    return answer.c_str();
}
