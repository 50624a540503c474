#include "ui/nls/TextIdFn.h"
#include <fmt/format.h>
#include "foundation/EvtType.h"
#include "player/gamedata/GameData.h"
#include "ui/nls/TextId.h"

template<class... Args> static TextId0 Key(fmt::format_string<Args...> pattern, Args&&... args) {
    return TextId0(fmt::format(pattern, std::forward<Args>(args)...));
}

namespace TextIdFn {

TextId0 RoomDecorRoomStepAction(int roomId, std::string_view step) { return Key("roomDecor.room{}.step.{}.action", roomId, step); }
TextId0 RoomDecorRoomStepAfter(int roomId, std::string_view step, int after) {
    return Key("roomDecor.room{}.step.{}.after{}", roomId, step, after);
}
TextId0 RoomDecorRoomIntroComix(int roomId, int comix) { return Key("roomDecor.room{}.intro.comix{}", roomId, comix); }
TextId0 RoomDecorRoomIntroPhoto(int roomId) { return Key("roomDecor.room{}.intro.photo", roomId); }
TextId0 RoomDecorRoomTitle(int roomId) { return Key("roomDecor.room{}.title", roomId); }
TextId0 RoomDecorTutorialStep(int step) { return Key("roomDecor.tutorial.step{}", step); }
TextId0 ComixHouse(int houseId, int stage, int step, std::optional<ComixSpeaker> speaker) {
    const char* who = !speaker ? "" : *speaker == ComixSpeaker::Emily ? ".emily" : ".villageGirl";
    return Key("comix.house{:02}.stage{}.step{}{}", houseId, stage, step, who);
}
TextId0 PlotPlantName(int plotId) { return Key("popup.harvest.plant_name.{}", plotId); }
TextId0 GetBuildingTitle(const BuildingMeta& building) { return TextId0(building.titleTextId); }

const TextId1& StartMatch3LevelNumber(LevelHardnessType hardness) {
    switch (hardness) {
    case LevelHardnessType::HARD: return TextId::start_match3_level_number_hard;
    case LevelHardnessType::VERY_HARD: return TextId::start_match3_level_number_veryHard;
    default: return TextId::start_match3_level_number;
    }
}
const TextId0& LivesName(int townId) {
    if (townId == 1) return TextId::LivesPane_town;
    if (townId == 2) return TextId::LivesPane_village;
    throw OutOfRangeError(fmt::format("No lives name for town with id {} (townId: {})", townId, townId));
}
const TextId0& Place(int place) {
    switch (place) {
    case 1: return TextId::Competition_firstPlace;
    case 2: return TextId::Competition_secondPlace;
    case 3: return TextId::Competition_thirdPlace;
    default: throw OutOfRangeError(fmt::format("There is no text for place {}", place));
    }
}

TextId0 CompetitionTargetTitle(TournamentTarget target) { return Key("competition.target.{}.title", EnumName(target)); }
TextId0 CompetitionTargetGoal(TournamentTarget target) { return Key("competition.target.{}.goal", EnumName(target)); }
TextId0 CompetitionTargetHint(TournamentTarget target) { return Key("competition.target.{}.Hint", EnumName(target)); }
TextId0 MinGoalTaskPopupDescription(TournamentTarget target) {
    return Key("competition.target.{}.minGoalTaskPopup.Description", EnumName(target));
}
TextId0 CompetitionLeague(int league) { return Key("competition.league.{}", league); }

}
