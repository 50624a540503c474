// Precompiled headers of the player's state and the commands.
#pragma once
#include "CommonHeaders.h"
#include "player/PlayerProxy.h"
#include "player/rewards/RewardLists.h"
