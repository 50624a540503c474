#include "match3/levelfiles/AppLevels.h"
#include <filesystem>
#include <doctest/doctest.h>
#include "engine/files/AtomicWrite.h"
#include "engine/files/Resources.h"
#include "match3/levelfiles/PackedTexts.h"
#include "tests/helpers/ContentFolder.h"

TEST_CASE("Campaign levels are found in their packs by the numbers that they contain") {
    const TempFolder folder;
    const auto before = Resources::SetFolders({folder.Text()});
    auto write = [&](int pack, std::initializer_list<int> numbers) {
        std::vector<LevelStructure> levels;
        for (int number : numbers) levels.push_back({.LevelId = number, .MovesCount = number + 1});
        AtomicWrite((folder.path / LevelPackTools::GetPackFileName("Match3Levels", pack, true)).string(),
                    LevelPackTools::WritePack(levels));
    };
    write(1, {2, 3, 55});
    write(2, {11});

    AppLevels levels;
    CHECK(levels.GetLevelStructure(3)->MovesCount == 4);
    CHECK(levels.GetLevelStructure(11)->MovesCount == 12);
    std::filesystem::remove_all(folder.path); // levels that were read stay in memory
    CHECK(levels.GetLevelStructure(2)->MovesCount == 3);
    CHECK(levels.GetLevelStructure(55)->MovesCount == 56);
    CHECK_THROWS_WITH(levels.GetLevelStructure(21), "Cannot read level pack from Match3Levels, packNum: 3");
    write(1, {2});
    CHECK_THROWS_WITH(levels.GetLevelStructure(7), "Level not exists: 7");
    Resources::SetFolders(before);
}

TEST_CASE("A level file that has changed since it was packed is used, whatever its date; file and pack replace each other") {
    ContentFolder content;
    const std::string pack = LevelPackTools::GetPackFileName(LevelPackTools::packResourceDir, 1, true);
    auto textOf = [](int moves) { return fmt::format("moves {}\ncolours R G\ngoal ICE\n\nboard\nR G+ICE1\n", moves); };
    auto write = [&](int number, int moves) {
        content.Write(AppLevels::TextFile(number), textOf(moves));
        const std::string file = *Resources::FindFile(AppLevels::TextFile(number));
        std::filesystem::last_write_time(file, std::filesystem::last_write_time(file) - std::chrono::hours(24));
    };
    write(2, 22), write(3, 23);
    content.Write(fmt::format("{}/{}", LevelPackTools::packResourceDir, PackedTexts::file),
                  PackedTexts::LineOf(2, textOf(22)) + PackedTexts::LineOf(3, textOf(13)));
    content.Write(pack, LevelPackTools::WritePack({{.LevelId = 2, .MovesCount = 12}, {.LevelId = 3, .MovesCount = 13}}));

    AppLevels levels;
    CHECK(levels.GetLevelStructure(2)->MovesCount == 12);
    CHECK(levels.GetLevelStructure(3)->MovesCount == 23);
    write(2, 32);
    levels.Forget(2);
    CHECK(levels.GetLevelStructure(2)->MovesCount == 32);

    content.Write(AppLevels::TextFile(2), "half a te");
    CHECK(AppLevels().GetLevelStructure(2)->MovesCount == 12);
    write(2, 22);
    for (const char* broken : {"half a pack", ""}) {
        content.Write(pack, broken);
        CHECK(AppLevels().GetLevelStructure(2)->MovesCount == 22);
    }
}
