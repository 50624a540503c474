#include "app/CampaignLevels.h"
#include "engine/files/Resources.h"
#include "foundation/Log.h"

static const Log logger = Log::create<CampaignLevels>();

std::shared_ptr<const LevelStructure> CampaignLevels::GetLevelStructure(int levelNum) {
    if (levelNum > AppLevelsMeta::levelNum || brokenLevels.contains(levelNum)) return nullptr;
    try {
        return levels.GetLevelStructure(levelNum);
    } catch (const std::exception& error) {
        logger.error(error.what());
        brokenLevels.insert(levelNum);
        return nullptr;
    }
}
// Lessons aren't in the packs of levels but in the designers' text files.
const CampaignLevel* CampaignLevels::FindLesson(int levelNum) {
    auto [found, isNew] = texts.try_emplace(levelNum);
    CampaignLevel& level = found->second;
    const std::string file = AppLevels::TextFile(levelNum);
    try {
        if (isNew && GetLevelStructure(levelNum))
            if (auto text = Resources::LoadText(file)) level = LevelText::Parse(*text, file);
    } catch (const std::exception& error) { // the level can be played without its lesson
        logger.error(error.what());
    }
    return level.lesson.empty() ? nullptr : &level;
}
void CampaignLevels::Forget(int levelNum) {
    levels.Forget(levelNum);
    brokenLevels.erase(levelNum);
    texts.erase(levelNum);
}
