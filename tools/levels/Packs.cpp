// Writes the packs that the game ships with, and prints single records for the level editor.
#include <fmt/format.h>
#include "engine/files/AtomicWrite.h"
#include "engine/files/Files.h"
#include "engine/json/Json.h"
#include "match3/levelfiles/PackedTexts.h"
#include "tools/levels/Commands.h"

// Reads everything before it writes anything, so an error in a file leaves the old packs as they are.
bool Pack(const std::string& folder) {
    std::vector<std::string> packs;
    std::string texts;
    int count = 0;
    for (int pack = LevelPackTools::firstPackNum; pack <= LevelPackTools::GetPackNum(AppLevelsMeta::levelNum); ++pack) {
        std::vector<LevelStructure> levels;
        const int first = LevelPackTools::GetFirstLevelNum(pack);
        for (int number = first; number < first + LevelPackTools::levelsPerPack; ++number)
            if (Campaign::Has(number)) {
                const std::string text = Files::ReadOrFail(Campaign::PathOf(number));
                levels.push_back(LevelText::Parse(text, Campaign::PathOf(number)).record);
                texts += PackedTexts::LineOf(number, text);
            }
        count += static_cast<int>(levels.size());
        packs.push_back(LevelPackTools::WritePack(levels));
    }
    for (size_t i = 0; i < packs.size(); ++i) AtomicWrite(LevelPackTools::GetPackFileName(folder, static_cast<int>(i) + 1, true), packs[i]);
    // Written last: if writing the packs is interrupted, the game must not treat the old packs as up to date.
    AtomicWrite(fmt::format("{}/{}", folder, PackedTexts::file), texts);
    fmt::print("{}: {} levels in {} packs\n", folder, count, packs.size());
    return true;
}

bool Record(int number) {
    fmt::print("{}\n", JsonHelper::ToJson(Campaign::Read(number).record));
    return true;
}
