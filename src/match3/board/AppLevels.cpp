#include "match3/board/AppLevels.h"
#include <filesystem>
#include "engine/Resources.h"
#include "foundation/Log.h"
#include "match3/board/LevelText.h"

std::string AppLevels::TextFile(int levelNum) { return fmt::format("levels/campaign/{}.level", levelNum); }

static bool IsTextNewer(int levelNum) {
    using std::filesystem::last_write_time;
    const auto text = Resources::FindFile(AppLevels::TextFile(levelNum));
    const auto pack =
        Resources::FindFile(LevelPackTools::GetPackFileName(LevelPackTools::packResourceDir, LevelPackTools::GetPackNum(levelNum), true));
    return text && (!pack || last_write_time(*text) > last_write_time(*pack));
}

std::shared_ptr<const LevelStructure> AppLevels::GetLevelStructure(int levelNum) {
    if (auto known = unpackedLevels.find(levelNum); known != unpackedLevels.end()) return known->second;
    if (IsTextNewer(levelNum)) {
        const std::string file = TextFile(levelNum);
        return unpackedLevels[levelNum] =
                   std::make_shared<const LevelStructure>(LevelText::Parse(Resources::LoadText(file).value(), file).record);
    }
    static const Log log = Log::create<AppLevels>();
    log.info("Loading level pack for level " + std::to_string(levelNum));
    for (auto& record : LevelPackTools::ReadPack(LevelPackTools::packResourceDir, LevelPackTools::GetPackNum(levelNum))) {
        const int number = record.LevelId;
        if (!IsTextNewer(number)) unpackedLevels[number] = std::make_shared<const LevelStructure>(std::move(record));
    }
    const auto wanted = unpackedLevels.find(levelNum);
    if (wanted == unpackedLevels.end()) throw Error("Level not exists: " + std::to_string(levelNum));
    return wanted->second;
}
