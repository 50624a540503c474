#include <doctest/doctest.h>
#include <filesystem>
#include "engine/AtomicWrite.h"
#include "engine/Resources.h"
#include "match3/board/AppLevels.h"
#include "tests/TempFolder.h"

TEST_CASE("the campaign's levels come out of their packs, by the numbers they carry") {
    const TempFolder folder;
    const auto before = Resources::SetFolders({folder.Text()});
    auto write = [&](int pack, std::initializer_list<int> numbers) {
        std::vector<LevelStructure> levels;
        for (int number : numbers) levels.push_back({.LevelId = number, .MovesCount = number + 1});
        AtomicWrite((folder.path / LevelPackTools::GetPackFileName("Match3Levels", pack, true)).string(), LevelPackTools::WritePack(levels));
    };
    write(1, {2, 3, 55});
    write(2, {11});

    AppLevels levels;
    CHECK(levels.GetLevelStructure(3)->MovesCount == 4);
    CHECK(levels.GetLevelStructure(11)->MovesCount == 12);
    std::filesystem::remove_all(folder.path);                           // what was read stays
    CHECK(levels.GetLevelStructure(2)->MovesCount == 3);
    CHECK(levels.GetLevelStructure(55)->MovesCount == 56);
    CHECK_THROWS_WITH(levels.GetLevelStructure(21), "Cannot read level pack from Match3Levels, packNum: 3");
    write(1, {2});
    CHECK_THROWS_WITH(levels.GetLevelStructure(7), "Level not exists: 7");
    Resources::SetFolders(before);
}
