#pragma once
#include "competitions/GroupService.h"

// Loads the table of the player's group in a competition from the game server. Only one request runs at a time, and all callers
// that ask meanwhile share its reply. If a request fails, the last valid table stays. When the player joins another group, the
// old group's data is deleted, and a late reply about that group is ignored.
class GroupClient : public GroupService {
public:
    using GroupService::GroupService;
    std::string Describe() const override { return "GroupClient"; }

    GroupTable GetSortedTable(const std::string& groupId, int playerScore) const override;
    Task<GroupTable> LazyUpdateScoreTable(std::string groupId, int playerScore, TableRefresh refresh) override;

    static constexpr int64_t lazyUpdateTimeoutSeconds = 60;

protected:
    virtual Task<GroupTable> Ask(std::string groupId, int playerScore) = 0;
    virtual void OnNewTable() {}
    void BeginGroup(const std::string& id, GroupTable itsMembers);

    // The members in the server's order, which decides between equal scores. None: no reply yet. Empty: nobody else has joined yet.
    std::optional<GroupTable> members;

private:
    void SwitchToGroup(const std::string& groupId);
    bool IsFreshEnough(DateTime notBefore) const;
    Task<> Refresh(std::string groupId, int playerScore);

    std::string group; // id of the player's group; everything below refers to it
    DateTime askedAt;
    int64_t nextLazyUpdateTime = 0, nextTryTime = 0; // Unix seconds
    std::exception_ptr failure;                      // the error of the last request; null if it succeeded
    std::optional<Pending<>> underWay;
};

class TournamentServiceImpl : public GroupClient {
public:
    using GroupClient::GroupClient;
    Task<std::string> InitGroup() override; // always throws, because the server assigns the groups
    Task<> SendTrackedData(std::string, std::vector<ScoreStamp>) override { co_return; }

protected:
    Task<GroupTable> Ask(std::string groupId, int playerScore) override;
    void OnNewTable() override;
};

// The client for hour competitions and boat races, which use the same protocol.
class SmallGroupClient : public GroupClient {
public:
    using GroupClient::GroupClient;
    Task<std::string> InitGroup() override;
    Task<> SendTrackedData(std::string groupId, std::vector<ScoreStamp> tracks) override;

protected:
    Task<GroupTable> Ask(std::string groupId, int playerScore) override;

private:
    std::string InitPath() const;
};
