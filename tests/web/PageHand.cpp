#include <emscripten.h>
#include "engine/Content.h"
#include "tests/Way.h"

// A scripted player in a real page: the frames are the browser's, and his finger touches its screen. check.js starts him, and gives
// the three functions below a program that stands still until they are done.

// clang-format off
EM_JS(void, WaitForFrame, (), { return new Promise(requestAnimationFrame); });
EM_JS(void, TouchPage, (const char* how, float x, float y), { return touchPage(UTF8ToString(how), x * innerWidth, y * innerHeight); });
EM_JS(void, ShowPage, (const char* moment), { return showPage(UTF8ToString(moment)); });
// clang-format on

struct PageBody : Hand::Body {
    static void Touch(const char* how, Vec2 place) { TouchPage(how, place.x / Screen::Size().x, 1 - place.y / Screen::Size().y); }
    void Frame() override { WaitForFrame(); }
    void Down(Vec2 place) override { Touch("touchStart", place); }
    void Move(Vec2 place) override { Touch("touchMove", place); }
    void Up(Vec2 place) override { Touch("touchEnd", place); }
};

// The page's own game, as somebody finds it who has opened the address.
static std::string PlayOn(const std::string& part) {
    ScriptedPlayer player(*World::FindFirst<GameLoop>(true)->game);
    player.onShow = [](const std::string& moment) { ShowPage(moment.c_str()); };
    if (part == "first-level") player.WinFirstLevels(1);
    else player.ToMap();
    return fmt::format("{} levels won", player.game->playerProxy.Get().CampaignProgress());
}
// A way of tests/scenarios, with a player of its own.
static std::string PlayWay(const Way& way) {
    Content::Forget();
    World::Clear();
    WayRun run(way, "/way");
    run.player.onShow = [](const std::string& moment) { ShowPage(moment.c_str()); };
    return run.Play();
}

extern "C" EMSCRIPTEN_KEEPALIVE const char* PlayInPage(const char* name) {
    static std::string answer;
    static PageBody body;
    if (!name) return nullptr;
    Hand::body = &body;
    try {
        const Way* way = Way::Find(name);
        answer = way ? PlayWay(*way) : PlayOn(name);
    } catch (const std::exception& error) {
        answer = std::string("failed: ") + error.what();
    }
    return answer.c_str();
}
