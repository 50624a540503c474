#pragma once
#include <unordered_map>
#include "social/AvatarPool.h"
#include "ui/services/People.h"

// Names and faces of all people whom the game shows.
class PlayerInfoManagerImpl : public PlayerInfoManager {
public:
    explicit PlayerInfoManagerImpl(App& app) : app(app) {}
    PlayerInfo GetMe() const override;
    PlayerInfo GetForCompetition(const CompetitionTableRow& row) override;
    void PreGenerateCompetitorsInfo(const std::vector<std::string>& userIds) override;

private:
    const PlayerInfo& GetFakeCompetitor(const std::string& userId);
    void LazyLoadPools();
    AvatarPool& PoolOf(uint32_t key) { return key % 10 < 2 ? male : female; }

    App& app;
    AvatarPool male, female;
    std::unordered_map<uint32_t, PlayerInfo> fakeCompetitorsByHash;
    bool isLoaded = false;
};
