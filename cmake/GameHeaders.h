// Compiled once for all that plays the game: its tests and the programs around it.
#pragma once
#include "ScreenHeaders.h"
#include "commands/core/CommandsModule.h"
#include "match3/board/GameCore.h"
#include "ui/services/Flow.h"
#include "ui/widgets/Btn.h"
