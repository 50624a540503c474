#include "town/story/TownComix.h"
#include "engine/draw/Screen.h"
#include "foundation/Log.h"
#include "player/state/ZqConstants.h"
#include "town/story/TutorialStory.h"
#include "ui/App.h"
#include "ui/nls/TextId.h"
#include "ui/nls/TextIdFn.h"

static const Log logger = Log::create<TownComix>();

// The comics of each house. The string has one word for each stage of the house, beginning before the first repair, and each word
// has one letter for each comic of that stage. "h": the house is highlighted, and a tap on it continues. "v": a veil covers the
// town, and any tap continues. In the second town, "M" (Mila) and "R" (Runa) work like "h" and also name the speaker.
// clang-format off
static constexpr struct {
    int buildingId;
    std::string_view stages;
} houseStages[] = {
    {1, "h h"}, {2, "h h"}, {3, "h hv"}, {4, "h h hh"}, {5, "h hh h"}, {6, "hh hh h"}, {7, "vh h h h"},
    {8, "h h h h h"}, {9, "hh h h hh h h"}, {10, "hh h h h h h"}, {11, "h h hh h h h"}, {12, "hh h h h h hh"},
    {13, "hh h h h h h"}, {14, "hh h h h h h"}, {15, "hh h h h h"}, {16, "hh h h h h hh"}, {17, "hh h h h h h h"},
    {18, "hh h h h h h h"}, {19, "hh h h h h hh"}, {20, "hh h h h h h h"}, {21, "hh h h h h h h"},
    {22, "hh h h h h h h"}, {23, "hh h h h h h h h"}, {24, "hh h h h h h h"}, {25, "hh h h h h h h"},
    {26, "hh h h h h h h"}, {28, "R R"}, {29, "R M"}, {30, "R R"}, {31, "RM M R"}, {32, "RM M R"}, {33, "M M R"},
    {34, "MM M M R"}, {35, "RM M M M R"}, {36, "RR M M M M R"}, {37, "MM M M M M R"}, {38, "RM M M M M R"},
    {39, "MM M M M M R"}, {40, "RM M M M M R"}, {41, "RM M M M R R"}, {42, "RM M M M M R"}, {43, "RM M M M M R"}};
// clang-format on

static std::string_view StepsOf(int buildingId, int stage) {
    auto house = std::ranges::find(houseStages, buildingId, &std::remove_cvref_t<decltype(houseStages[0])>::buildingId);
    if (house == std::end(houseStages)) return {};
    std::string_view rest = house->stages;
    for (; stage > 0 && !rest.empty(); --stage) {
        const size_t blank = rest.find(' ');
        rest.remove_prefix(blank == std::string_view::npos ? rest.size() : blank + 1);
    }
    return rest.substr(0, rest.find(' '));
}
int TownComix::StepCount(int buildingId, int stage) { return static_cast<int>(StepsOf(buildingId, stage).size()); }
std::optional<ComixSpeaker> TownComix::SpeakerOf(int buildingId, int stage, int step) {
    const char kind = StepsOf(buildingId, stage).at(static_cast<size_t>(step));
    return kind == 'M' ? std::optional(ComixSpeaker::Emily) : kind == 'R' ? std::optional(ComixSpeaker::VillageGirl) : std::nullopt;
}

// Moves the camera to the house first if the player has dragged the map away during the restoration: the comic waits for a tap on
// the house, so the house must be visible.
UITaskRef TownComix::ShowBuildingComixTask(int buildingId, int startStep, int endStep) {
    return SimpleUITask::New([this, buildingId, startStep, endStep](const SimpleUITask::Finished& finished) {
        const int stage = app.player().buildings.GetById(buildingId).restoreStep;
        if (startStep >= StepCount(buildingId, stage)) return finished();
        auto begin = [=, this] { ShowStep(buildingId, stage, startStep, endStep, finished); };
        const Vec2 screen = Screen::Size(), house = townManager.GetBuildingOrFail(buildingId).ScreenRect().Center();
        if (Rect{80, 80, screen.x - 160, screen.y - 160}.Contains(house)) return begin();
        const UITaskRef camera = townManager.CameraToBuildingTask(buildingId, false, true);
        camera->onFinish.Add(&townManager, begin);
        camera->StartTask();
    });
}

void TownComix::ShowStep(int buildingId, int stage, int step, int endStep, const SimpleUITask::Finished& onEnd) {
    const auto speaker = SpeakerOf(buildingId, stage, step);
    const bool isLit = StepsOf(buildingId, stage)[static_cast<size_t>(step)] != 'v';
    const TextId0 text = TextIdFn::ComixHouse(buildingId, stage, step, speaker);
    logger.info("Showing " + text.Key());
    auto& comix =
        Templates::Create<TutorialComix>(isLit ? TutorialComix::beside : TutorialComix::useTemplate.path)
            .Init(text, {}, !isLit, isLit ? std::nullopt : std::optional(ComixVeil::Black), speaker.value_or(ComixSpeaker::Emily));
    if (isLit) HighlightOnComix(townManager.GetBuildingOrFail(buildingId), comix);
    comix.onFinish.Add(&townManager, [=, this] {
        const bool goesOn = step < endStep && step + 1 < StepCount(buildingId, stage);
        if (!goesOn || !TryToOpen([&] { ShowStep(buildingId, stage, step + 1, endStep, onEnd); })) onEnd();
    });
    comix.StartTask();
}

void TownComix::HighlightOnComix(TownTapTarget& target, TutorialComix& comix) {
    target.Highlight(true);
    comix.AvoidCovering(target);
    target.onHighlightedClick.Add(&comix, [&comix] { comix.HideAndClose(); });
    comix.onFinish.Add(&target, [&target] { target.Highlight(false); });
}

// Creates each popup only when it is its turn, because the house may have changed by then.
static UITaskRef Say(std::function<TutorialComix&()> make) {
    return SimpleUITask::New([make = std::move(make)]() -> UITaskRef { return make(); }, false);
}

UITaskRef TownComix::MaybeShowFirstTutorialTask() {
    if (app.player().CampaignProgress() != 1 || !townManager.Buildings().contains(ZqConstants::firstBuildingId)) return nullptr;
    UITaskRef first = townManager.CameraToBuildingTask(ZqConstants::firstBuildingId, true, true);
    auto welcome = []() -> TutorialComix& {
        auto& comix = Templates::Create<TutorialComix>();
        return comix.Init(TextId::tutor_highlight_house_0, {}, true, ComixVeil::Black, ComixSpeaker::Emily);
    };
    auto showHouse = [this]() -> TutorialComix& {
        auto& comix = Templates::Create<TutorialComix>(TutorialComix::beside);
        comix.Init(TextId::tutor_highlight_house_1, TutorialComix::AnimateText, false, {}, ComixSpeaker::Emily);
        HighlightOnComix(townManager.GetBuildingOrFail(ZqConstants::firstBuildingId), comix);
        return comix;
    };
    // When the player opens the popup of the first house, the house gets its next level. Until then, a welcome is shown first.
    const bool isNew = app.player().buildings.GetLevelNum(ZqConstants::firstBuildingId) == ZqConstants::firstLevelNum;
    if (isNew) UITaskTools::AndThen(first, Say(welcome));
    UITaskTools::AndThen(first, Say(showHouse));
    return first;
}

UITaskRef TownComix::MaybeShowFirstTownBuildingTutorialTask(const TownInfo& townInfo) {
    const TextId0* text = TutorialStory::IntroOf(townInfo.id);
    if (!text) return nullptr;
    const int buildingId = townInfo.firstBuildingId;
    UITaskRef first = townManager.ShowFullTownTask(buildingId, true);
    UITaskTools::AndThen(first, townManager.CameraToBuildingTask(buildingId, false, true));
    auto showHouse = [this, text, buildingId]() -> TutorialComix& {
        auto& comix = Templates::Create<TutorialComix>(TutorialComix::beside);
        comix.Init(*text, TutorialComix::AnimateText, false, {}, ComixSpeaker::VillageGirl);
        HighlightOnComix(townManager.GetBuildingOrFail(buildingId), comix);
        return comix;
    };
    UITaskTools::AndThen(first, Say(showHouse));
    return first;
}
