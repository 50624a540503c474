// Precompiled headers for tests and tools that run the whole game.
#pragma once
#include "ScreenHeaders.h"
#include "commands/core/CommandsModule.h"
#include "match3/board/GameCore.h"
#include "ui/services/Flow.h"
#include "ui/widgets/Btn.h"
