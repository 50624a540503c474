#pragma once
#include <string>
#include "engine/Math.h"

// Fixed numbers and names that the player's state, the town and the screens use. Those of the board are in
// match3/board/BoardConstants.h, in the same namespace.

namespace Constants {

// Lives and items
inline constexpr int MaxLives = 5; // lives refill up to this number
inline constexpr int SecondsForRefillOneLife = 1800;
inline constexpr int InfiniteItemsCount = 999; // shown while an item is unlimited
inline constexpr int facebookLoginRewardCoins = 1000;

// Advertising
inline constexpr int minProgressForRewardAds = 23; // more levels than this must be complete
inline constexpr int minProgressForAds = 10;
inline constexpr int minSecondsInGameForAds = 86'400;
inline constexpr int igSubscribeNotificationsLevel = 12;
inline constexpr int igCreateShortcutLevel = 1;

// The look of screens
inline constexpr float LoadWithCurtainFadeInDuration = 0.85f; // seconds
inline constexpr float LoadWithCurtanFadeOutDuration = 0.75f;
inline constexpr float UiCameraDistance = 1;
inline constexpr Vec3 UIPosition{0, -100, 0};
inline constexpr float CompletedMaterialSlotAlpha = 0.45f;
inline constexpr float IncompletedMaterialSlotAlpha = 1;
inline constexpr float HighlightedBuildingZ = -20;
inline constexpr float HighlightedBuildingAnimZ = -21; // for objects that move in front of a highlighted house

// Scenes and layers
inline constexpr const char* Match3SceneName = "Match3Scene";
inline constexpr const char* LevelEditorSceneName = "LevelEditorScene";
inline constexpr const char* Match3Raycast = "Match3Raycast";

// Files and folders in the data folder
inline constexpr const char* PlayerProgressFileName = "PlayerProgress";
inline constexpr const char* LocalUserIdFileName = "LocalUserId";
inline constexpr const char* ServerAnswersFileName = "ServerAnswers";
inline constexpr const char* BundleEventCacheDir = "BundleEventCache";

}

namespace TextureIdFn {
std::string GetLivesSprite(int townId, bool woodenLivesActive); // resource path of the heart
}
