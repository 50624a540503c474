#include "events/core/EventPacks.h"
#include "commands/families/EventLifecycle.h"
#include "engine/draw/Image.h"
#include "foundation/EvtType.h"
#include "tests/events/EventsWorld.h"
#include "ui/screens/Templates.h"

TEST_CASE("An event waits for the pack that it names, and then uses the screens and pictures in it") {
    const std::string url = "https://packs/autumn.pack";
    const std::string pack = std::string(SecureBundleLib::eventPackHead) +
                             SecureBundleLib::MakeBundle({{"BraceletEventBtn.json", R"({"use": "EventToken", "look": "leaf.png"})"},
                                                          {"leaf.png", EncodePng(Pixels(8, 6))}});
    EventsWorld world;
    const DateTime now = ServerTime::GetUtcNow();
    std::vector<BundleEventMeta> events{{.id = 7,
                                         .tpe = EvtType::bracelet,
                                         .start = now,
                                         .end = now + TimeSpan::FromDays(2),
                                         .durationMinutes = 2880,
                                         .assetBundleUrl = url}};
    world.player.commandsOld.Execute(ActivateBundleEventCommand{events[0]});
    world.web.On("GET " + url, {.body = "<html>Soon</html>"});
    world.web.On("GET " + url, {.body = pack});
    const std::string folder = world.player.folder.Text() + "/cache";
    std::weak_ptr<Sprite> leaf;
    {
        EventPacks packs(folder);
        packs.ForgetOthers(events);
        for (bool isThere : {false, true}) {
            packs.GiveTo(events, world.player.player());
            CHECK(packs.IsLoading(url));
            world.Run(isThere ? 31 : 1);
            packs.GiveTo(events, world.player.player());
            CHECK(events[0].IsPackThere() == isThere);
        }
        const auto images = EventPack::TemplateOf(events[0], "BraceletEventBtn").GetAllInChildren<Image>();
        for (Image* image : images)
            if (image->sprite && image->sprite->name == "leaf.png") leaf = image->sprite.own;
        CHECK_FALSE(leaf.expired());
        // The pack has no such template, so the game's own one is used.
        CHECK(&EventPack::TemplateOf(events[0], "BraceletPopup") == &Templates::Load("BraceletPopup"));
        CHECK_FALSE(EventPack::FindTemplate(events[0], "BraceletPopup"));
    }
    events[0].pack.reset();
    world.Run(0.1f);
    CHECK(leaf.expired());   // nothing uses the pack's picture any more
    EventPacks next(folder); // at the next start the pack is already on this machine
    next.ForgetOthers(events);
    next.GiveTo(events, world.player.player());
    CHECK(events[0].IsPackThere());
    next.ForgetOthers({});
    CHECK_FALSE(next.IsCached(url));
    CHECK(world.web.requests.size() == 2);
    CHECK(world.TakeWarnings().size() == 2); // the server first sent a web page instead of the pack
}

namespace {

struct Leaf : Component {
    int timesRead = 0;
    void OnFieldsChanged() override { ++timesRead; }
};

}

TEST_CASE("A pack with a mistake leaves nothing behind") {
    ComponentTypes::Add<Leaf>();
    EventsWorld world;
    auto open = [](const std::string& last) {
        return EventPack(
            std::string(SecureBundleLib::eventPackHead) +
            SecureBundleLib::MakeBundle(
                {{"a.json", R"({"Leaf": {}, "image": "leaf.png"})"}, {"b.json", last}, {"leaf.png", EncodePng(Pixels(8, 6))}}));
    };
    for (const char* broken : {R"({"image": "forgotten.png"})", R"({"Twig": {}})"}) {
        CAPTURE(broken);
        CHECK_THROWS(open(broken));
        world.Frame();
        CHECK_FALSE(World::FindInTemplates<Leaf>());
    }
    const EventPack whole = open(R"({"image": "coin"})");
    CHECK(World::FindInTemplates<Leaf>()->timesRead == 1);
}

TEST_CASE("A pack's pictures don't replace those of the game") {
    const Sprite* coin = Sprite::Find("coin");
    EventPack(std::string(SecureBundleLib::eventPackHead) + SecureBundleLib::MakeBundle({{"coin", EncodePng(Pixels(8, 6))}}));
    CHECK(Sprite::Find("coin") == coin);
}
