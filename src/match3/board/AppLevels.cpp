#include "match3/board/AppLevels.h"
#include "foundation/Log.h"

std::shared_ptr<const LevelStructure> AppLevels::GetLevelStructure(int levelNum) {
    if (auto known = unpackedLevels.find(levelNum); known != unpackedLevels.end()) return known->second;
    static const Log log = Log::create<AppLevels>();
    log.info("Loading level pack for level " + std::to_string(levelNum));
    std::shared_ptr<const LevelStructure> wanted;
    for (auto& record : LevelPackTools::ReadPack(LevelPackTools::packResourceDir, LevelPackTools::GetPackNum(levelNum))) {
        auto level = std::make_shared<const LevelStructure>(std::move(record));
        if (level->LevelId == levelNum) wanted = level;
        unpackedLevels[level->LevelId] = std::move(level);
    }
    if (!wanted) throw Error("Level not exists: " + std::to_string(levelNum));
    return wanted;
}
