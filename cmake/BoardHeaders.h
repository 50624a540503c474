// Precompiled headers of the board and of programs that play it without a screen.
#pragma once
#include "CommonHeaders.h"
#include "match3/board/GameCore.h"
