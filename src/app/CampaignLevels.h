#pragma once
#include <map>
#include <set>
#include "match3/levelfiles/AppLevels.h"
#include "match3/levelfiles/LevelText.h"
#include "ui/services/Flow.h"

// The campaign's levels and their lessons. A level or lesson that can't be read counts as missing, so that the map still works; its error
// is logged once.
class CampaignLevels : public LevelSource {
public:
    std::shared_ptr<const LevelStructure> GetLevelStructure(int levelNum) override;
    bool HasLesson(int levelNum) override { return FindLesson(levelNum); }
    void Forget(int levelNum) override;
    const CampaignLevel* FindLesson(int levelNum); // null if the level has no lesson

private:
    AppLevels levels;
    std::set<int> brokenLevels;
    std::map<int, CampaignLevel> texts;
};
