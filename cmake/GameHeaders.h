// Precompiled headers of everything that plays the whole game: its tests and tools.
#pragma once
#include "ScreenHeaders.h"
#include "commands/core/CommandsModule.h"
#include "match3/board/GameCore.h"
#include "ui/services/Flow.h"
#include "ui/widgets/Btn.h"
