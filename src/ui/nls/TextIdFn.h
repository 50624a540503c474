#pragma once
#include <optional>
#include "ui/nls/TextId.h"

enum class TournamentTarget;
struct BuildingMeta;

enum class ComixSpeaker { Emily, VillageGirl }; // who speaks in a story comic

// Text keys that are put together from ids. LivesName and Place throw for a town or a place that has no text.
namespace TextIdFn {

TextId0 RoomDecorRoomStepAction(int roomId, std::string_view step);
TextId0 RoomDecorRoomStepAfter(int roomId, std::string_view step, int after);
TextId0 RoomDecorRoomIntroComix(int roomId, int comix);
TextId0 RoomDecorRoomIntroPhoto(int roomId);
TextId0 RoomDecorRoomTitle(int roomId);
TextId0 RoomDecorTutorialStep(int step);
TextId0 ComixHouse(int houseId, int stage, int step, std::optional<ComixSpeaker> speaker = {});
TextId0 PlotPlantName(int plotId);
TextId0 GetBuildingTitle(const BuildingMeta& building);

const TextId1& StartMatch3LevelNumber(LevelHardnessType hardness);
const TextId0& LivesName(int townId);
const TextId0& Place(int place); // "1st place"

TextId0 CompetitionTargetTitle(TournamentTarget target);
TextId0 CompetitionTargetGoal(TournamentTarget target);
TextId0 CompetitionTargetHint(TournamentTarget target);
TextId0 MinGoalTaskPopupDescription(TournamentTarget target);
TextId0 CompetitionLeague(int league);

}
