#include "engine/draw/Label.h"
#include "tests/app/GameWorld.h"
#include "tests/helpers/ContentFolder.h"
#include "ui/nls/TextId.h"
#include "ui/screens/BasePopup.h"
#include "ui/widgets/Btn.h"

TEST_CASE("Every template and scene of the game can be read") {
    GameWorld world;
    for (auto& path : Resources::TemplatePaths()) {
        CAPTURE(path);
        CHECK_NOTHROW(Resources::LoadTemplate(path));
    }
    for (auto& file : Resources::ListFiles("scenes")) {
        CAPTURE(file);
        CHECK_NOTHROW(Resources::LoadScene(file.substr(0, file.rfind('.'))));
    }
}

// Shows each popup of the game as it is after it has fully appeared.
static void ForEachPopup(const std::function<void(const SceneObject&)>& check) {
    for (auto& path : Resources::TemplatePaths()) {
        const SceneObject* original = Resources::LoadTemplate(path);
        if (!original->Get<BasePopup>()) continue;
        SceneObject& popup = original->Copy();
        popup.SetActive(true);
        if (SceneObject* root = popup.Find("root")) root->transform->SetLocalScale(1);
        check(popup);
        popup.Destroy();
        World::DestroyMarked();
    }
}

// Checks the whole area in which a text can be, because long words or a small screen can make its lines fill this area.
TEST_CASE("No text in a popup runs under the button beside it") {
    GameWorld world;
    ForEachPopup([](const SceneObject& popup) {
        for (Label* text : popup.GetAllInChildren<Label>())
            for (Btn* button : popup.GetAllInChildren<Btn>()) {
                if (!text->wrap || text->transform->Parent() != button->transform->Parent()) continue;
                CAPTURE(text->object->Path());
                CAPTURE(button->object->name);
                auto place = [](const Component& thing) { return thing.GetRectTransform().WorldRect(); };
                const Rect common = place(*text).Intersection(place(*button));
                CHECK(std::min(common.width, common.height) < 1);
            }
    });
}

TEST_CASE("Where a screen says \"Press to continue\", a press on these words does so") {
    GameWorld world;
    int screens = 0;
    ForEachPopup([&](const SceneObject& popup) {
        for (Label* words : popup.GetAllInChildren<Label>()) {
            if (words->Text() != TextId::universal_tapToContinue.GetText()) continue;
            CAPTURE(words->object->Path());
            ++screens;
            const auto hits = Pointer::HitsAt(words->GetRectTransform().WorldRect().Center());
            CHECK((!hits.empty() && Pointer::HandlerFor<PointerClickHandler>(hits[0]->object)));
        }
    });
    CHECK(screens > 3);
}

TEST_CASE("Every example in the documentation of templates works") {
    GameWorld world;
    std::ifstream file(SOURCE_DIR "/docs/template.md");
    const std::string page(std::istreambuf_iterator<char>(file), {});
    const std::string begin = "```jsonc\n", end = "\n```";
    int examples = 0;
    for (size_t at = 0; (at = page.find(begin, at)) != std::string::npos; ++examples) {
        at += begin.size();
        ContentFolder content("templates/Example.json", page.substr(at, page.find(end, at) - at));
        CHECK_NOTHROW(Resources::LoadTemplate("Example")->Copy());
    }
    CHECK(examples > 3);
}
