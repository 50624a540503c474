#pragma once
#include "events/competitions/GroupService.h"

// A group on the game server. One request is under way at a time, and all who ask meanwhile share its answer. The last good
// table stays whatever goes wrong.
class GroupClient : public GroupService {
public:
    using GroupService::GroupService;
    std::string Describe() const override { return "GroupClient"; }

    GroupTable GetSortedTable(const std::string& groupId, int playerScore) const override;
    Task<GroupTable> LazyUpdateScoreTable(std::string groupId, int playerScore, TableWish wish) override;

    static constexpr int64_t lazyUpdateTimeoutSeconds = 60;

protected:
    virtual Task<> Ask(std::string groupId, int playerScore) = 0;  // replaces `members`
    void BeginGroup(std::string id, GroupTable newMembers);

    GroupTable members;                                 // as the server knows them; its order decides among equals

private:
    bool WillDo(const std::string& groupId, DateTime notBefore) const;
    Task<> Refresh(std::string groupId, int playerScore);

    std::string groupOfMembers, groupAsked;             // whose table is known; whom the last request was about
    DateTime askedAt;
    int64_t nextLazyUpdateTime = 0, nextTryTime = 0;    // Unix seconds
    std::exception_ptr failure;                         // of the last request
    std::optional<Pending<>> underWay;
};

class TournamentServiceImpl : public GroupClient {
public:
    using GroupClient::GroupClient;
    Task<std::string> InitGroup() override;             // the server assigns them
    Task<> SendTrackedData(std::string, std::vector<ScoreStamp>) override { co_return; }

protected:
    Task<> Ask(std::string groupId, int playerScore) override;
};

// Hours and races speak the same protocol.
class SmallGroupClient : public GroupClient {
public:
    using GroupClient::GroupClient;
    Task<std::string> InitGroup() override;
    Task<> SendTrackedData(std::string groupId, std::vector<ScoreStamp> tracks) override;

protected:
    Task<> Ask(std::string groupId, int playerScore) override;

private:
    std::string InitPath() const;
};
