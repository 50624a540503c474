#include "match3/board/AppLevels.h"
#include "engine/Resources.h"
#include "foundation/Log.h"
#include "match3/board/LevelText.h"
#include "match3/board/PackedTexts.h"

std::string AppLevels::TextFile(int levelNum) { return fmt::format("levels/campaign/{}.level", levelNum); }

static std::shared_ptr<const LevelStructure> Parse(int levelNum, const std::string& text) {
    return std::make_shared<const LevelStructure>(LevelText::Parse(text, AppLevels::TextFile(levelNum)).record);
}

std::shared_ptr<const LevelStructure> AppLevels::GetLevelStructure(int levelNum) {
    if (auto known = unpackedLevels.find(levelNum); known != unpackedLevels.end()) return known->second;
    const std::string packed = Resources::LoadText(fmt::format("{}/{}", LevelPackTools::packResourceDir, PackedTexts::file)).value_or("");
    auto hasChanged = [&](int number, const std::optional<std::string>& text) {
        return text && !packed.contains(PackedTexts::LineOf(number, *text));
    };
    const auto text = Resources::LoadText(TextFile(levelNum));
    if (hasChanged(levelNum, text)) return unpackedLevels[levelNum] = Parse(levelNum, *text);

    static const Log log = Log::create<AppLevels>();
    log.info("Loading level pack for level " + std::to_string(levelNum));
    try {
        for (auto& record : LevelPackTools::ReadPack(LevelPackTools::packResourceDir, LevelPackTools::GetPackNum(levelNum))) {
            const int number = record.LevelId;
            if (!hasChanged(number, Resources::LoadText(TextFile(number))))
                unpackedLevels[number] = std::make_shared<const LevelStructure>(std::move(record));
        }
    } catch (const std::exception& error) {             // a broken pack keeps nobody from a level whose text is there
        if (!text) throw;
        log.error(fmt::format("The pack of level {} can't be read: {}", levelNum, error.what()));
    }
    if (auto wanted = unpackedLevels.find(levelNum); wanted != unpackedLevels.end()) return wanted->second;
    if (!text) throw Error("Level not exists: " + std::to_string(levelNum));
    return unpackedLevels[levelNum] = Parse(levelNum, *text);
}
