#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>
#include "engine/Fields.h"

// One stored version of a level on the level server, for designers.
struct LevelDto {
    int id = 0;
    int16_t projectId = 0;
    int bundleEvent = 0, levelNum = 0; // id of the level's group, and the level's number in it
    int16_t version = 0;
    std::optional<int> draftStaffId; // id of the designer whose draft it is; empty if it is no draft
    int stage = 0;
    bool embedded = false, published = false;
    std::string minClientVersion, hash;
    std::optional<int> authorStaffId;
    std::string pictureUrl;
    std::optional<std::string> comment;
    FIELDS(id, projectId, bundleEvent, levelNum, version, draftStaffId, stage, embedded, published, minClientVersion, hash, authorStaffId,
           pictureUrl, comment)
};
using LevelsDictionary = std::map<int, std::vector<LevelDto>>; // versions by level number
