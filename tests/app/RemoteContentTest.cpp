#include "app/RemoteContentManager.h"
#include "engine/draw/Font.h"
#include "engine/draw/Texture.h"
#include "foundation/encoding/Md5.h"
#include "tests/app/GameWorld.h"
#include "tests/helpers/ContentFolder.h"
#include "tests/helpers/FakeWeb.h"
#include "tests/helpers/WithSettings.h"

namespace {

const std::string sign = "Pier/old sign.png";

// A game that downloads content from a server. The template "Pier" is only on the server; "Quay" also ships with the game.
struct FarWorld : GameWorld {
    explicit FarWorld(float seconds = 0) {
        web.On("GET https://far/files.md5", [this](auto&) { return isDown ? FakeWeb::Lost() : Answer(List()); }, seconds);
        for (const std::string name : {"templates/Pier.json", "templates/Quay.json"}) Serve(name, name);
        Serve("Pier/old%20sign.png", sign);
    }
    void Serve(const std::string& address, const std::string& name) {
        web.On("GET https://far/" + address, [this, name](auto&) { return isDown ? FakeWeb::Lost() : Answer(files[name]); });
    }
    static WebReply Answer(const std::string& body) { return {WebResult::success, 200, "", body}; }
    std::string List() const {
        std::string list;
        for (auto& [name, bytes] : files) list += Md5(bytes) + "  " + name + "\n";
        return list;
    }
    // The template's width; 0: it couldn't be loaded.
    float Load(const std::string& address) {
        const auto loading = Content::LoadTemplate(address);
        Run(1);
        REQUIRE(loading.IsDone());
        return loading.Result() ? loading.Result()->Need<RectTransform>().Size().x : 0;
    }
    const WithSettings settings{[](GameSettings& own) { own.remoteContentUrl = "https://far"; }};
    const ContentFolder shipped{"templates/Quay.json", R"({"size": [1, 1], "image": "coin"})"};
    std::map<std::string, std::string> files;
    bool isDown = false;
    FakeWeb web;
};

}

TEST_CASE("Content that doesn't ship is downloaded when needed, with its pictures, and kept until the server withdraws it") {
    FarWorld world;
    world.files = {{"templates/Pier.json", R"({"size": [7, 7], "image": "Pier/old sign.png"})"}, {sign, EncodePng(Pixels(40, 20))}};
    const std::string folder = Files::DataFolder();
    {
        const RemoteContentManager content(folder);
        world.Run(1);
        CHECK(world.web.requests.empty());
        CHECK(world.Load("Pier") == 7);
        CHECK(world.Load("Pier") == 7);
        auto signSize = [] { return Resources::LoadTemplate("Pier")->Need<Image>().sprite->size; };
        CHECK(signSize() == Vec2(40, 20));
        CHECK(world.web.requests.size() == 3);
        world.files[sign] = EncodePng(Pixels(60, 20));
        world.Run(61);
        CHECK(world.Load("Pier") == 7);
        CHECK(world.Load("Pier") == 7);
        CHECK(signSize() == Vec2(60, 20));
    }
    world.isDown = true;
    {
        const RemoteContentManager content(folder);
        CHECK(world.Load("Pier") == 7);
        CHECK(world.TakeWarnings().size() == 1);
    }
    world.isDown = false;
    const std::string picture = std::exchange(world.files, {})[sign];
    {
        const RemoteContentManager content(folder);
        CHECK(world.Load("Pier") == 7); // the server's list is empty, so it is ignored
        CHECK(world.TakeWarnings().size() == 1);
    }
    world.files = {{sign, picture}};
    const RemoteContentManager content(folder);
    CHECK(world.Load("Pier") == 7); // the new list hasn't arrived yet
    CHECK(world.Load("Pier") == 0);
    CHECK(world.TakeErrors().size() == 1);
}

TEST_CASE("Downloaded content keeps its pictures until its newer version, which may have others, is complete") {
    FarWorld world;
    const std::string newSign = "Pier/new.png";
    world.Serve(newSign, newSign);
    world.files = {{"templates/Pier.json", R"({"size": [7, 7], "image": "Pier/old sign.png"})"}, {sign, EncodePng(Pixels(40, 20))}};
    const std::string folder = Files::DataFolder();
    {
        const RemoteContentManager content(folder);
        world.Load("Pier");
    }
    world.files = {{"templates/Pier.json", R"({"size": [8, 8], "image": "Pier/new.png"})"}, {newSign, EncodePng(Pixels(60, 20))}};
    const RemoteContentManager content(folder);
    world.Load("Quay"); // makes the game read the server's list
    for (float width : {7, 8}) {
        CHECK(world.Load("Pier") == width);
        CHECK(Resources::LoadTemplate("Pier")->Need<Image>().sprite);
    }
    CHECK_FALSE(Resources::FindFile(sign)); // pictures of old versions are deleted
}

TEST_CASE("Content that is already here loads without waiting for the server's list") {
    FarWorld world(10);
    const RemoteContentManager content(Files::DataFolder());
    world.files = {{"templates/Quay.json", R"({"size": [2, 2], "image": "coin"})"}};
    CHECK(world.Load("Quay") == 1);
    world.Run(10);
    CHECK(world.Load("Quay") == 2);
}

TEST_CASE("If newer content can't be downloaded, the shipped version is used; content that doesn't ship can be requested again") {
    FarWorld world;
    const RemoteContentManager content(Files::DataFolder());
    world.isDown = true;
    CHECK(world.Load("Quay") == 1);
    CHECK(world.Load("Pier") == 0);
    CHECK(world.TakeErrors().size() == 1);
    world.isDown = false;
    world.files = {{"templates/Pier.json", R"({"size": [7, 7], "image": "coin"})"},
                   {"templates/Quay.json", R"({"size": [2, 2], "image": "coin"})"}};
    CHECK(world.Load("Pier") == 7);
    const std::string newer = std::exchange(world.files["templates/Quay.json"], "<html>");
    for (int i = 0; i < 2; ++i) CHECK(world.Load("Quay") == 1);
    world.files["templates/Quay.json"] = newer;
    CHECK(world.Load("Quay") == 1);
    CHECK(world.Load("Quay") == 2);
    CHECK(world.TakeWarnings().size() == 4);
}

TEST_CASE("A second request gets what has changed on the server in the meantime") {
    FarWorld world;
    const RemoteContentManager content(Files::DataFolder());
    world.files = {{"templates/Pier.json", "{}"}};
    CHECK(world.Load("Quay") == 1); // makes the game read the server's list
    world.files = {{"templates/Pier.json", R"({"size": [7, 7], "image": "coin"})"}};
    CHECK(world.Load("Pier") == 0);
    CHECK(world.Load("Pier") == 7);
    CHECK(world.TakeErrors().size() == 1);
}

TEST_CASE("The shipped version is used if this program can't read the newer one") {
    FarWorld world;
    const RemoteContentManager content(Files::DataFolder());
    world.files = {{"templates/Quay.json", R"({"size": [2, 2], "Hologram": {}})"}, {"templates/Pier.json", "{"}};
    CHECK(world.Load("Quay") == 1);
    CHECK(world.Load("Quay") == 1);
    CHECK(world.TakeErrors().size() == 1);
    const auto pier = Content::LoadTemplate("Pier");
    world.Run(1);
    CHECK(pier.IsBroken()); // the file can't be read, so loading it again wouldn't help
    CHECK(world.TakeErrors().size() == 2);

    world.files = {{"templates/Quay.json", R"({"size": [2, 2], "image": "Quay/forgotten.png"})"}};
    world.Run(61);
    for (int i = 0; i < 2; ++i) CHECK(world.Load("Quay") == 1);
    CHECK(world.TakeErrors().size() == 1);
}
