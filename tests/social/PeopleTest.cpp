#include <map>
#include <set>
#include "player/gamedata/Records.h"
#include "social/PlayerInfoManagerImpl.h"
#include "social/StringHash.h"
#include "tests/helpers/FakeWeb.h"
#include "tests/helpers/WithSettings.h"
#include "tests/level/ScreensWorld.h"
#include "ui/people/AvatarCache.h"
#include "ui/people/RoundAvatar.h"

struct PeopleWorld : ScreensWorld {
    using ScreensWorld::ScreensWorld;
    PlayerInfoManagerImpl people{app};
    PlayerInfo Stranger(const std::string& id) { return people.GetForCompetition({.userId = id, .nick = "not shown"}); }
};

TEST_CASE("The hash that decides the names of strangers never changes") {
    for (auto [text, hash] : std::map<std::string, int32_t>{{"", 371857150}, {"abc", 1099313834}, {std::string("abc\0d", 5), 1099313834}})
        CHECK(StringHash(text) == hash);
    CHECK(StringHash("Ж") == static_cast<int32_t>((5381u * 33 ^ 0x416) + 5381u * 1566083941u));
    CHECK(StringHash("😀") == static_cast<int32_t>((5381u * 33 ^ 0xD83D) + (5381u * 33 ^ 0xDE00) * 1566083941u));
}

TEST_CASE("A rival looks the same on every screen and after every restart") {
    PeopleWorld world;
    const PlayerInfo first = world.Stranger("abc");
    CHECK(first.name.size() > 1);
    world.Stranger("user-42");
    const PlayerInfo again = PlayerInfoManagerImpl(world.app).GetForCompetition({.userId = "abc"});
    CHECK(world.Stranger("abc").name == first.name);
    CHECK(again.name == first.name);
    CHECK(again.avatar == first.avatar);
    CHECK_FALSE(again.isMe);
}

TEST_CASE("The rivals of a race have different names, even if their ids are consecutive") {
    PeopleWorld world;
    for (int race = 0; race < 200; ++race) {
        std::set<std::string> names;
        std::set<char> letters;
        for (int member = 1; member <= 4; ++member) {
            const std::string name = world.Stranger(fmt::format("1000032950-{}-{}", 1'766'000'000 + 997 * race, member)).name;
            names.insert(name);
            letters.insert(name.front());
        }
        CHECK(names.size() == 4);
        CHECK(letters.size() > 1);
    }
}

TEST_CASE("With a server for pictures, each rival has a picture from one of its two folders") {
    PeopleWorld world;
    const WithSettings own([](GameSettings& settings) { settings.avatarsServer = "https://faces"; });
    CHECK(world.Stranger("user-42").avatar == AvatarPic(AvatarPicUrl{"https://faces/avatars/male/0481.jpg"}));
    CHECK(world.Stranger("abc").avatar == AvatarPic(AvatarPicUrl{"https://faces/avatars/female/0628.jpg"}));
}

TEST_CASE("In a table of 49 players, no face appears more than twice, and each keeps it if the order changes") {
    PeopleWorld world;
    auto facesOf = [](PlayerInfoManager& people, const std::vector<std::string>& ids) {
        people.PreGenerateCompetitorsInfo(ids);
        std::map<std::string, std::string> faces;
        for (auto& id : ids) faces[id] = std::get<AvatarPicResource>(people.GetForCompetition({.userId = id}).avatar).path;
        return faces;
    };
    for (int table = 0; table < 20; ++table) {
        std::vector<std::string> ids;
        for (int i = 0; i < 49; ++i) ids.push_back(std::to_string(100000 + table * 977 + i));
        const auto faces = facesOf(world.people, ids);
        std::map<std::string, int> uses;
        for (auto& [id, face] : faces) CHECK(++uses[face] <= 2);
        std::ranges::reverse(ids);
        PlayerInfoManagerImpl tomorrow(world.app);
        CHECK(facesOf(tomorrow, ids) == faces);
    }
}

TEST_CASE("No rival in a race has the player's own face") {
    const std::vector<std::string> rivals{"a", "b", "c", "d"};
    for (int face = 1; face <= 49; ++face) {
        PeopleWorld world(fmt::format(R"("social":{{"avatarEmbedded":{}}})", face));
        world.people.PreGenerateCompetitorsInfo(rivals);
        for (auto& rival : rivals) CHECK(world.Stranger(rival).avatar != world.people.GetMe().avatar);
    }
}

TEST_CASE("The player has the nick and the face she chose, and before that the first face") {
    PeopleWorld plain, chosen(R"("social":{"nick":"Emily","avatarEmbedded":7})");
    CHECK(plain.people.GetMe().avatar == AvatarPic(AvatarPicResource::Embedded(1)));
    const PlayerInfo me = chosen.people.GetMe();
    CHECK(me.name == "Emily");
    CHECK(me.avatar == AvatarPic(AvatarPicResource::Embedded(7)));
    CHECK(me.isMe);
}

TEST_CASE("A friend from a network keeps her nick, and her own picture if there is one") {
    struct Network : FacebookModule {
        std::optional<AvatarPic> GetAvatarForId(const std::string& id, int width) const override {
            return AvatarPicUrl{fmt::format("https://net/{}?{}", id, width)};
        }
    };
    PeopleWorld world;
    const CompetitionTableRow row{.userId = "u7", .fbUserId = "123", .nick = "Zoe"};
    CHECK(world.people.GetForCompetition(row).name == "Zoe");
    for (const char* nick : {"", "李明"}) // our font can't write the second name
        CHECK(world.people.GetForCompetition({.userId = "u7", .fbUserId = "1", .nick = nick}).name ==
              world.people.GetForCompetition({.userId = "u7"}).name);
    CHECK(std::holds_alternative<AvatarPicResource>(world.people.GetForCompetition(row).avatar));
    world.app.Register<FacebookModule>(std::make_shared<Network>());
    CHECK(world.people.GetForCompetition(row).avatar == AvatarPic(AvatarPicUrl{"https://net/123?35"}));
}

TEST_CASE("A photo is cut round, and a built-in face replaces a file that is no picture") {
    PeopleWorld world;
    FakeWeb web;
    Pixels blue(300, 200);
    for (int i = 0; i < 300 * 200; ++i) blue.bytes[i * 4 + 2] = blue.bytes[i * 4 + 3] = 255;
    web.On("GET https://net/photo", {.body = EncodePng(blue)});
    web.On("GET https://net/page", {.body = "<html>Sign in</html>"});
    AvatarCache cache(5);
    auto& image = SceneObject::New("Face").Add<Image>();
    cache.LoadAvatarTo(image, AvatarPicUrl{"https://net/photo"});
    world.Run(0.3f);
    CHECK(image.sprite->size == Vec2{256, 256});
    cache.LoadAvatarTo(image, AvatarPicUrl{"https://net/page"});
    world.Run(0.3f);
    CHECK(image.sprite->name == StartingWith("avatar-"));
    REQUIRE(world.lines.size() == 1);
    CHECK(world.lines[0] == Containing("The downloaded file is no picture"));

    const Pixels face = RoundAvatar(blue);
    auto colour = [&](int x, int y) { return std::vector<int>(face.At(x, y), face.At(x, y) + 4); };
    CHECK(colour(5, 5) == std::vector{0, 0, 0, 0});
    CHECK(colour(128, 132) == std::vector{0, 0, 255, 255});
    CHECK(colour(128, 132 + 101) == std::vector{255, 255, 255, 255});
}
