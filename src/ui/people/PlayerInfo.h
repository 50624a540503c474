#pragma once
#include "player/gamedata/AvatarPic.h"

// Somebody with a name and a face: the player, or one of those whom the game compares them with.
struct PlayerInfo {
    std::string playerId;
    std::string name;
    AvatarPic avatar;
    bool isMe = false;
};
