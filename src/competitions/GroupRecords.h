#pragma once
#include "commands/sync/SyncRecords.h"
#include "competitions/GroupService.h"

// The requests that competitions send to the game server, and its replies.

struct TntGroupReq : BaseAuthReq {
    std::string groupId;
    FIELDS_ON(BaseAuthReq, groupId)
};
struct TntGroupScoresResp {
    std::optional<OrderedMap<std::string, int>> scores;
    FIELDS(scores)
};
struct TntGroupPlayerDto {
    std::string nick;
    std::optional<std::string> fbUserId;
    std::optional<int> avatarEmbedded;
    std::optional<bool> c; // the server considers this player a cheater
    FIELDS(nick, fbUserId, avatarEmbedded, c)
};
struct TntGroupPlayersResp {
    std::optional<OrderedMap<std::string, TntGroupPlayerDto>> players;
    FIELDS(players)
};

struct GroupPlayerDto {
    std::string id;
    int score = 0;
    FIELDS(id, score)
};
struct GroupInitReq : BaseAuthReq {
    int durationSeconds = 0;
    std::string start; // the time of this request; durationSeconds are counted from here
    int score = 0;
    int groupSize = GroupService::groupSize;
    FIELDS_ON(BaseAuthReq, durationSeconds, start, score, groupSize)
};
struct GroupInitResp {
    std::string id;
    std::optional<std::vector<GroupPlayerDto>> competitors; // none: this reply contains no group
    FIELDS(id, competitors)
    bool IsAnswer() const { return !id.empty() && competitors; }
};
struct GroupScoresReq : BaseAuthReq {
    int score = 0;
    FIELDS_ON(BaseAuthReq, score)
};
struct GroupScoresResp {
    bool finished = false;                                  // only for races: the server has closed the group
    std::optional<std::vector<GroupPlayerDto>> competitors; // an empty list: nobody else has joined yet
    FIELDS(finished, competitors)
    bool IsAnswer() const { return competitors.has_value(); }
};
struct Tracks {
    std::vector<ScoreStamp> entries;
    FIELDS(entries)
};
struct TrackDataReq : BaseAuthReq {
    Tracks track;
    FIELDS_ON(BaseAuthReq, track)
};
struct TrackDataResp {
    std::optional<bool> unused;
    FIELDS(unused)
    bool IsAnswer() const { return true; } // the contents aren't used, so every reply counts
};
