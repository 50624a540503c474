#pragma once
#include "foundation/time/DateTime.h"
#include "match3/board/LevelDto.h"

// The requests and replies of the level server. Addresses and their records:
//
//     POST /auth              LoginReq        LoginResp
//     GET  /project/1                         ProjectData
//     POST /level-query       LevelQueryReq   LevelQueryResp
//     GET  /level/ID-HASH                     LevelDataResp
//     POST /level             LevelPostReq    LevelPostResp
//     POST /v2/game-stat-log  GameStatReq     GameStatResp

struct LoginReq {
    std::string login, password;
    FIELDS(login, password)
};
struct StaffDto {
    int id = 0;
    std::string login, fullname;
    int staffRoleId = 0;
    FIELDS(id, login, fullname, staffRoleId)
};
struct LoginResp {
    std::optional<std::string> token;
    std::optional<StaffDto> staff;
    std::optional<std::string> error;
    FIELDS(token, staff, error)
    bool IsAnswer() const { return error || !token.value_or("").empty(); }
};

struct Stage {
    int id;
    const char* name;
    static const Stage Draft, Default, Production;
    static const char* NameOf(int id);
};
inline constexpr Stage Stage::Draft{1, "draft"}, Stage::Default{2, "default"}, Stage::Production{3, "production"};
inline const char* Stage::NameOf(int id) { return id == Draft.id ? Draft.name : id == Default.id ? Default.name : Production.name; }
struct StageDto {
    int id = 0;
    std::string name;
    FIELDS(id, name)
};
struct BundleEventDto { // a group of levels
    int id = 0;
    std::string name;
    std::optional<int64_t> startOn, endOn;
    std::optional<int> durationDays;
    FIELDS(id, name, startOn, endOn, durationDays)
};
struct ProjectData {
    std::vector<StageDto> stages;
    std::vector<StaffDto> staffList;
    std::vector<BundleEventDto> bundleEvents;
    FIELDS(stages, staffList, bundleEvents)
};

struct LevelQueryReq { // values that aren't set match every level
    std::optional<int> id;
    int16_t projectId = 0;
    std::optional<int> bundleEvent, levelNum;
    std::optional<int16_t> version;
    std::optional<int> stage, draftStaffId;
    FIELDS(id, projectId, bundleEvent, levelNum, version, stage, draftStaffId)
};
struct LevelQueryResp {
    std::vector<LevelDto> levels;
    FIELDS(levels)
};
struct LevelDataDto {
    int id = 0, bundleEvent = 0, levelNum = 0;
    int16_t version = 0;
    std::string minClientVersion, data; // data: the level's record as JSON
    FIELDS(id, bundleEvent, levelNum, version, minClientVersion, data)
};
struct LevelDataResp {
    LevelDataDto level;
    FIELDS(level)
    bool IsAnswer() const { return !level.data.empty(); }
};
struct LevelPostReq {
    int16_t projectId = 0;
    int bundleEvent = 0, levelNum = 0;
    int16_t version = 0;
    std::string minClientVersion, data, picture; // picture: a PNG as Base64
    std::optional<std::string> comment;
    FIELDS(projectId, bundleEvent, levelNum, version, minClientVersion, data, picture, comment)
};
struct LevelPostResp {
    int id = 0;
    FIELDS(id)
    bool IsAnswer() const { return id > 0; }
};

struct GameStatReqEntry { // statistics of a test game
    DateTime started, finished;
    int levelNum = 0, levelVersion = 0, turnsTotal = 0, turnsTaken = 0, turnsLeft = 0, turnsContinued = 0;
    bool complete = false, win = false;
    FIELDS(started, finished, levelNum, levelVersion, turnsTotal, turnsTaken, turnsLeft, turnsContinued, complete, win)
};
struct GameStatReq {
    std::vector<GameStatReqEntry> entries;
    FIELDS(entries)
};
struct GameStatResp {
    bool logged = false;
    FIELDS(logged)
};
