#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/files/Resources.h"
#include "engine/scene/ComponentFields.h"
#include "tests/helpers/ContentFolder.h"
#include "tests/helpers/TestWorld.h"

namespace {

struct Shop : Component {
    Ref<Image> icon;
    Ref<SceneObject> price;
    Optional<Label> hint;
    std::vector<Ref<Image>> star;
    int packs = 1;
    struct Row {
        Ref<Label> text;
        int count = 0;
        FIELDS(text, count)
    } first, second;
    FIELDS(icon, price, hint, star, packs, first, second)
};

struct Lamp : Component {
    Ref<Image> bulb;
    FIELDS(bulb)
};

struct Types {
    Types() { ComponentTypes::Add<Shop, Lamp>(); }
} types;

std::string FaultOf(const std::string& path) {
    try {
        Resources::LoadTemplate(path);
    } catch (const std::exception& error) {
        return error.what();
    }
    return "none";
}

}

TEST_CASE("A component finds its parts by their names") {
    TestWorld world;
    ContentFolder content("templates/UI/Shop.json", R"({
        "size": [100, 100], "Shop": {"packs": 3, "second": {"count": 7}},
        "children": [
            {"name": "icon"},                                  // has no Image, so it isn't Shop.icon
            {"name": "deep", "children": [{"name": "icon", "image": "coin"}, {"name": "star", "image": "star"}]},
            {"name": "price", "children": [{"name": "star", "image": "star"}]},
            {"name": "first", "children": [{"name": "text", "label": "one"}]},
            {"name": "second", "children": [{"name": "text", "label": "two"}]}]})");
    Shop& shop = Resources::LoadTemplate("ui/shop")->Copy().Need<Shop>();
    CHECK(shop.icon->object->Path() == "Shop/deep/icon");
    CHECK(shop.price->name == "price");
    CHECK_FALSE(shop.hint);
    CHECK(shop.star.size() == 2);
    CHECK(shop.star[1]->object->Path() == "Shop/price/star");
    CHECK(shop.packs == 3);
    CHECK(shop.first.text->Text() == "one");
    CHECK(shop.second.text->Text() == "two");
    CHECK(shop.second.count == 7);
}

TEST_CASE("A path in the template selects one of several parts with the same name") {
    TestWorld world;
    ContentFolder content("templates/Lamp.json", R"({"size": [9, 9], "Lamp": {"bulb": "right/bulb"}, "children": [
        {"name": "left", "children": [{"name": "bulb", "image": "star"}]}, {"name": "right", "children": [{"name": "bulb", "image": "coin"}]}]})");
    CHECK(Resources::LoadTemplate("Lamp")->Copy().Need<Lamp>().bulb->object->Path() == "Lamp/right/bulb");
    content.Write("templates/Lamp.json", R"({"size": [9, 9], "Lamp": {}, "children": [
        {"name": "left", "children": [{"name": "bulb", "image": "star"}]}, {"name": "right", "children": [{"name": "bulb", "image": "coin"}]}]})");
    CHECK(FaultOf("Lamp") ==
          "Template \"Lamp\" has 1 fault:\n"
          "  templates/Lamp.json:1:26: Lamp needs an Image called \"bulb\"; both Lamp/left/bulb and Lamp/right/bulb match");
}

TEST_CASE("One message lists everything that is wrong with a template, and none of its objects are left") {
    TestWorld world;
    const int before = World::ObjectCount();
    ContentFolder content("templates/Shop.json", R"({"size": [9, 9], "Shop": {}, "children": [
    {"name": "first", "at": "here"},
    {"name": "second", "colour": "red"},
    {"name": "third", "Shopp": {}},
    {"name": "fourth", "Image": {"enabled": true, "gray": true}}]})");
    CHECK(FaultOf("Shop") ==
          "Template \"Shop\" has 9 faults:\n"
          "  templates/Shop.json:2:29: a list was expected, not a text\n"
          "  templates/Shop.json:3:34: unknown key \"colour\"\n"
          "  templates/Shop.json:4:32: there is no component type \"Shopp\"\n"
          "  templates/Shop.json:1:26: Shop needs an Image called \"icon\"\n"
          "  templates/Shop.json:1:26: Shop needs a SceneObject called \"price\"\n"
          "  templates/Shop.json:1:26: Shop needs an Image called \"star\"\n"
          "  templates/Shop.json:1:26: Shop.first needs a Label called \"text\"\n"
          "  templates/Shop.json:1:26: Shop.second needs a Label called \"text\"\n"
          "  templates/Shop.json:5:59: Image has no field \"gray\"");
    world.Frame();
    CHECK(World::ObjectCount() == before);
    content.Write("templates/Shop.json", "{\"size\": [9, 9],\n \"image\" \"coin\"}");
    CHECK(FaultOf("Shop") == StartingWith("templates/Shop.json:2:10: "));
}

TEST_CASE("Template fragments take parameters, children and keys, and can use each other") {
    TestWorld world;
    ContentFolder content;
    content.Write("templates/Frame.json", R"({"parameters": {"title": "none", "width": 100}, "size": ["$width", 50], "children": [
        {"name": "title", "label": "$title"}, {"name": "panel", "slot": true, "children": [{"name": "back"}]}]})");
    content.Write("templates/BlueFrame.json",
                  R"({"parameters": {"caption": "blue"}, "use": "Frame", "title": "$caption", "color": "sky"})");
    content.Write("templates/Popup.json",
                  R"({"use": "BlueFrame", "caption": "Bank", "width": 300, "tag": "money", "children": [{"name": "coins"}]})");
    SceneObject& popup = Resources::LoadTemplate("Popup")->Copy();
    CHECK(popup.Find("title")->Need<Label>().Text() == "Bank");
    CHECK(popup.Find("panel/coins"));
    CHECK(popup.Find("panel")->transform->Children().size() == 2);
    CHECK(popup.GetRectTransform().Size().x == 300);
    CHECK(popup.Need<Image>().color == Color::Parse("sky"));
    CHECK(popup.tag == "money");
    // A fragment that is loaded on its own uses its defaults.
    CHECK(Resources::LoadTemplate("Frame")->Find("title")->Need<Label>().Text() == "none");
}

TEST_CASE("A fragment that contains itself is reported with the whole chain") {
    TestWorld world;
    ContentFolder content("templates/A.json", R"({"children": [{"use": "B"}]})");
    content.Write("templates/B.json", R"({"use": "C"})");
    content.Write("templates/C.json", R"({"use": "B"})");
    CHECK(FaultOf("A") == "Template \"A\" has 1 fault:\n  templates/B.json:1:9: C uses itself: C > B > C");
    content.Write("templates/Tree.json", R"({"children": [{"name": "branch", "use": "Tree"}]})");
    CHECK(FaultOf("Tree") == "Template \"Tree\" has 1 fault:\n  templates/Tree.json:1:41: Tree uses itself: Tree > Tree");
}

TEST_CASE("A missing picture is logged with its path, and does no other harm") {
    TestWorld world;
    ContentFolder content("templates/Icon.json", R"({"size": [9, 9], "image": "Sprites/Icons/unicorn"})");
    SceneObject& icon = Resources::LoadTemplate("Icon")->Copy();
    CHECK(icon.Need<Image>().sprite.sprite == nullptr);
    CHECK(world.TakeErrors() ==
          std::vector<std::string>{"Sprite: templates/Icon.json:1:27: Can't find sprite in path: Sprites/Icons/unicorn"});
}

TEST_CASE("A template can be changed before it is copied, and its own components never run") {
    TestWorld world;
    ContentFolder content("templates/Sign.json", R"({"size": [9, 9], "label": "old"})");
    SceneObject* sign = Resources::LoadTemplate("Sign");
    sign->Need<Label>().SetText("new");
    CHECK(sign->Copy().Need<Label>().Text() == "new");
    CHECK(World::FindAll<Label>().size() == 1);
    CHECK(World::FindInTemplates<Label>()->Text() == "new");
    CHECK(Resources::LoadTemplate("Sign") == sign);
}
