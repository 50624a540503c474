#pragma once
#include <string>
#include "foundation/GameEnums.h"
#include "match3/board/BoardEnums.h"

// Constants of the board, in seconds unless a line says otherwise. Those for the player and the screens are in
// player/state/Constants.h, in the same namespace.
namespace Constants {

inline constexpr int WidthMax = 12, HeightMax = 9; // cells
inline constexpr int WallLevelConsiderInfinite = 999;
inline constexpr int campaignBundleEventId = 1; // id of the level group that contains the campaign
inline constexpr int loseLifeFromLevelNum = 4;  // from this many completed levels on, an attempt costs a life
inline constexpr int canExitFromLevelNum = 2;   // from this many completed levels on, the player can leave a level

inline constexpr float DoubleClickMaxDelay = 0.4f;
inline constexpr float Timing_SwapChipProcess = 0.16f;
inline constexpr float Timing_HitCooldown = 0.33f;
inline constexpr float Timing_SimpleMatchDestroyingChip = 0.4f;
inline constexpr float Timing_HitTunerTileProcess = 0.5f;
inline constexpr float Timing_SpiderWebGrow = 0.35f;
inline constexpr float Timing_AddMoveFlightToUI = 1;
inline constexpr float ReshuffleDuration = 2;

// Falls: duration of the first row, duration of each further row, delay before the next piece of the column follows
inline constexpr float NewFallTiming = 0.13f, SecondFallTiming = 0.05f, NewFallDelay = 0.013f;
inline bool NeedDelayedFallForEachChip = true, BornWithDelay = true; // the developer's panel can change them

// Explosions: duration, delay for each cell of distance from the centre, radius in cells
inline constexpr float Timing_Explode_Line = 1, Explode_Line_HitDelay = 0.06f;
inline constexpr float Timing_Explode_Rect = 0.6f, BombExplodeDelay = 0.02f, FlowerExplodeDelay = 0.2f;
inline constexpr float PlaneActivateRadius = 1, BogBombRadius = 2.5f;
inline constexpr float BombFeatBombRadius = 2.5f, BigBombFeatBombRadius = 3.5f, BigBombFeatBigBombRadius = 4.2f;
inline constexpr float TimingDoubleRainbow = 3, RainbowExplodeDelay = 1.9f, RainbowExplodeSpeed = 0.05f; // only the last is for each cell
inline constexpr float LightningsStartDuration = 0.7f, RainbowDestroyDelay = 0.25f;
inline constexpr float JamVisualAppearDelay = 0.1f; // for each cell of distance from the nearest jam
constexpr float PlaneFlyDurationByDistance(float cells) { return 0.4f + 0.05f * cells; }

// The fox takes one step for each paw that the player collects: duration of the step, and of eating the paw before it
inline constexpr float FoxMoveDurationSimple = 0.84f, FrogEatingDuration = 1.15f;

}

// Resource paths of the items that fly from the board to the goals. For a wrong argument these functions log an error and return an
// INVALID_ name.
namespace PrefsFn {
std::string GetChipCollectedFlyTemplateName(ChipColor color);
std::string GetTaskFlyJarCollected(ChipColor color);
std::string GetTaskFlyAddMovesCollected(int level);
std::string GetTaskFlyUndertileObject(int width, int height);
}

namespace TextureIdFn {
std::string TaskColor(ChipColor color);     // icon of a colour goal
std::string GetBraceletIconById(int gemId); // gemId: 1 to 7
}

namespace Match3Prefs {
const char* RemoveChipFx(ChipColor color); // template of the effect that a removed piece shows
const char* TrickTool(TrickId id);         // template of the tool shown while the trick is used
}
