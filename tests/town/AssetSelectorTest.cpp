#include "town/scene/AssetSelector.h"
#include "engine/scene/ComponentFields.h"
#include "tests/helpers/ContentFolder.h"
#include "tests/helpers/TestWorld.h"

using Texts = std::vector<std::string>;

// A house with three variants, each of which takes as long to load as the test says.
struct House {
    House() {
        for (auto* state : {"locked", "broken", "available"}) content.Write(fmt::format("templates/{}.json", state), "{}");
        selector.templates = {"locked", "broken", "available"};
        selector.targetContainer = SceneObject::New("container", selector.transform);
    }
    auto Add() {
        return [this](auto& handle) { told.push_back(handle && handle->Result() ? handle->Result()->name : "none"); };
    }
    Texts Shown() {
        Texts names;
        for (Transform* child : selector.targetContainer->transform->Children())
            if (child->object->IsActive()) names.push_back(child->object->name);
        return names;
    }
    static AssetSelectorTemplate& New() {
        ComponentTypes::Add<AssetSelectorTemplate, AssetSelectorSprite>();
        return SceneObject::New("House").Add<AssetSelectorTemplate>();
    }
    ContentFolder content;
    AssetSelectorTemplate& selector = New();
    Texts told;
};
static const auto once = InternalRemoteContentsLoader::MustLoad<Ref<SceneObject>>;

TEST_CASE("Asset selector: the old variant stays until the new one is loaded, and each is loaded once") {
    TestWorld world;
    House house;
    house.selector.LoadTemplate(0, once, house.Add());
    CHECK(house.selector.CurrentTemplateIdx() == 0);
    world.Frame();
    CHECK(house.Shown() == Texts{"locked"});

    Content::SetScript([](const std::string&) { return Content::Answer{0.3f}; });
    house.selector.LoadTemplate(1, once, house.Add());
    // This variant is already being loaded. So the second call reports the variant that is still shown, and does so immediately.
    house.selector.LoadTemplate(1, once, house.Add());
    CHECK(house.told == Texts{"locked", "locked"});
    world.Run(0.2f);
    CHECK(house.Shown() == Texts{"locked"});
    world.Run(0.2f);
    CHECK(house.Shown() == Texts{"broken"});
    CHECK(house.told == Texts{"locked", "locked", "broken"});

    SceneObject::New("smoke", house.selector.targetContainer->transform);
    house.selector.ClearTemplate();
    CHECK(house.Shown().empty());
    CHECK_THROWS_AS(house.selector.LoadTemplate(3, once), OutOfRangeError);
    CHECK(house.selector.CurrentTemplateIdx() == -1);
}

TEST_CASE("Asset selector: a slow variant never replaces one that was requested later, and every caller is notified") {
    TestWorld world;
    House house;
    Content::SetScript([](const std::string& address) { return Content::Answer{address == "broken" ? 0.5f : 0.1f}; });
    house.selector.LoadTemplate(1, once, house.Add());
    house.selector.LoadTemplate(2, once, house.Add());
    world.Run(1);
    CHECK(house.Shown() == Texts{"available"});
    CHECK(house.told == Texts{"available", "available"});
}

TEST_CASE("Asset selector: a failure changes nothing, and nothing is called once the selector is gone") {
    TestWorld world;
    House house;
    house.selector.LoadTemplate(0, once);
    world.Frame();
    Content::SetScript([](const std::string&) { return Content::Answer{0, true}; });
    Content::SetErrorHandler([](const std::string&) {});
    house.selector.LoadTemplate(2, once, house.Add());
    world.Frame();
    CHECK(house.Shown() == Texts{"locked"});
    CHECK(world.TakeErrors() == Texts{"AssetSelector: Failed to load asset"});

    int asked = 0;
    std::function<void()> retry;
    Addrs::SetConnectionErrorPopup([&](std::function<void()> onRetry) { ++asked, retry = std::move(onRetry); });
    house.selector.LoadTemplate(1, Addrs::Loader(house.selector), house.Add());
    world.Frame();
    Content::SetScript({});
    retry();
    world.Frame();
    CHECK(asked == 1);
    CHECK(house.told == Texts{"broken"});

    Content::SetScript([](const std::string&) { return Content::Answer{0.1f}; });
    house.selector.LoadTemplate(0, once, house.Add());
    house.selector.object->Destroy();
    world.Run(0.2f);
    CHECK(house.told == Texts{"broken"});
    Addrs::SetConnectionErrorPopup({});
}

TEST_CASE("Asset selector: it can also choose an image's sprite") {
    TestWorld world;
    House house;
    auto& selector = house.selector.object->Add<AssetSelectorSprite>();
    auto& image = SceneObject::NewRect("picture").Add<Image>();
    const auto load = InternalRemoteContentsLoader::MustLoad<SpriteRef>;
    selector.LoadSprite(0, load);
    selector.sprites = {"coin", "heart"};
    selector.LoadSprite(0, load);
    CHECK(world.TakeWarnings() == Texts{"AssetSelectorSprite: sprites is null", "AssetSelectorSprite: targetImage is null"});
    selector.targetImage = &image;
    selector.LoadSprite(1, load);
    world.Frame();
    CHECK(image.sprite == Sprite::Find("heart"));
    selector.ClearSprite();
    CHECK_FALSE(image.sprite);
}
