#pragma once
#include "player/gamedata/AvatarPic.h"

// Name and face of the player, or of somebody whom the game compares the player with.
struct PlayerInfo {
    std::string playerId;
    std::string name;
    AvatarPic avatar;
    bool isMe = false;
};
