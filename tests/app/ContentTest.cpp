#include "tests/ContentFolder.h"
#include "tests/app/GameWorld.h"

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

TEST_CASE("The page about templates shows only what works") {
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
