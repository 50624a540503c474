#include "match3/levelfiles/AppLevels.h"
#include "engine/files/Resources.h"
#include "foundation/Log.h"
#include "match3/levelfiles/LevelText.h"
#include "match3/levelfiles/PackedTexts.h"

std::string AppLevels::TextFile(int levelNum) { return fmt::format("levels/campaign/{}.level", levelNum); }

// If the level's text is damaged, its pack is used instead, and vice versa.
std::shared_ptr<const LevelStructure> AppLevels::GetLevelStructure(int levelNum) {
    if (auto known = unpackedLevels.find(levelNum); known != unpackedLevels.end()) return known->second;
    static const Log log = Log::create<AppLevels>();
    const std::string packed = Resources::LoadText(fmt::format("{}/{}", LevelPackTools::packResourceDir, PackedTexts::file)).value_or("");
    auto hasChanged = [&](int number, const std::optional<std::string>& text) {
        return text && !packed.contains(PackedTexts::LineOf(number, *text));
    };
    const auto text = Resources::LoadText(TextFile(levelNum));
    auto readText = [&] {
        return unpackedLevels[levelNum] = std::make_shared<const LevelStructure>(LevelText::Parse(*text, TextFile(levelNum)).record);
    };
    auto readPack = [&] {
        log.info("Loading level pack for level " + std::to_string(levelNum));
        for (auto& record : LevelPackTools::ReadPack(LevelPackTools::packResourceDir, LevelPackTools::GetPackNum(levelNum))) {
            const int number = record.LevelId;
            if (number == levelNum || !hasChanged(number, Resources::LoadText(TextFile(number))))
                unpackedLevels[number] = std::make_shared<const LevelStructure>(std::move(record));
        }
        const auto wanted = unpackedLevels.find(levelNum);
        if (wanted == unpackedLevels.end()) throw Error("Level not exists: " + std::to_string(levelNum));
        return wanted->second;
    };
    if (!text) return readPack();
    const bool isTextFirst = hasChanged(levelNum, text);
    try {
        return isTextFirst ? readText() : readPack();
    } catch (const std::exception& error) {
        std::shared_ptr<const LevelStructure> other;
        try {
            other = isTextFirst ? readPack() : readText();
        } catch (const std::exception&) { // ignored, because the first error is thrown below
        }
        if (!other) throw;
        log.error(fmt::format("Level {} comes from its {}: {}", levelNum, isTextFirst ? "pack" : "text", error.what()));
        return other;
    }
}
