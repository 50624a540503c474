// Compiled once for the board and what plays on it without a screen.
#pragma once
#include "CommonHeaders.h"
#include "match3/board/GameCore.h"
