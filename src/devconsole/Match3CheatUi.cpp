#include "devconsole/Match3CheatUi.h"
#include "engine/Clock.h"
#include "engine/draw/Atlas.h"
#include "level/WinScreen.h"
#include "level/view/Match3Utils.h"
#include "match3/moves/Match3CheatHelper.h"
#include "ui/App.h"
#include "ui/adm/AdmServices.h"
#include "ui/widgets/UniversalButton.h"

UniversalButton& Match3CheatUi::Control(const char* name) const {
    for (auto* button : object->GetAllInChildren<UniversalButton>(true))
        if (button->Name() == name) return *button;
    throw InvalidOperationError(std::string("The template Match3CheatUi has no button called ") + name);
}

void Match3CheatUi::Initialize(GameCore& newCore) {
    core = &newCore;
    object->SetActive(true);
    HidePanels();
    for (auto [toggle, panel, other] : {std::tuple{ToggleMechanics, Panel_Mechanics, Panel_GlobalCheats},
                                        std::tuple{ToggleGlobalCheats, Panel_GlobalCheats, Panel_Mechanics}}) {
        toggle->SetActive(true);
        toggle->Need<UniversalButton>().SetCallback([panel, other] {
            panel->SetActive(!panel->IsActive());
            other->SetActive(false);
        });
    }
    SetBoardCheats();
    SetGlobalCheats();
    SetLevelCheats();
    for (const char* hidden : {"Replay", "BOT"}) Control(hidden).object->SetActive(false);
}
void Match3CheatUi::OnUiEvent(const UIEvent& event) {
    if (event.Is<WinScreenOpenEvent>()) object->SetActive(false);
}
void Match3CheatUi::HidePanels() {
    Panel_Mechanics->SetActive(false);
    Panel_GlobalCheats->SetActive(false);
}

// Buttons that change the cell that the player has selected.
void Match3CheatUi::SetBoardCheats() {
    using Cheat = void (Match3CheatHelper::*)(Point);
    // clang-format off
    static constexpr std::pair<const char*, Cheat> cheats[] = {
        {"NORMAL", &Match3CheatHelper::CheatCreateNextColorNormalChip}, {"BOMB", &Match3CheatHelper::CheatCreateBonusBomb},
        {"BOMB_BIG", &Match3CheatHelper::CheatCreateBonusBombBig}, {"LINEV", &Match3CheatHelper::CheatCreateBonusLineV},
        {"LINEH", &Match3CheatHelper::CheatCreateBonusLineH}, {"LIGHTNING", &Match3CheatHelper::CheatCreateBonusLightning},
        {"BLACK", &Match3CheatHelper::CheatCreateBlackChip}, {"CgW", &Match3CheatHelper::CheatCreateCogwheelChip},
        {"Block", &Match3CheatHelper::CheatAddBlockModelOnTop}, {"Stone", &Match3CheatHelper::CheatCreateStoneChip},
        {"Ice", &Match3CheatHelper::CheatAddIceModelOnTop}, {"SpiderWeb", &Match3CheatHelper::CheatCreateSpiderWeb},
        {"Spider", &Match3CheatHelper::CheatCreateSpider}, {"Glass", &Match3CheatHelper::CheatAddGlassModelOnTop},
        {"HourGlass", &Match3CheatHelper::CheatCreateHourGlass}, {"MetalSpiderWeb", &Match3CheatHelper::CheatCreateMetalSpiderWeb},
        {"AddMove", &Match3CheatHelper::CheatCreateAddMoves}, {"Jam", &Match3CheatHelper::CheatCreateTunerJam},
        {"Petard", &Match3CheatHelper::CheatCreateBonusPlane}, {"Ivy", &Match3CheatHelper::CheatCreateTunerIvy}};
    // clang-format on
    for (auto& [name, cheat] : cheats)
        Control(name).SetCallback([this, cheat] { (Match3CheatHelper(*core).*cheat)(core->InputManager.SelectedChip()); });
    Control("Reshuffle").SetCallback([this] { Match3CheatHelper(*core).CheatReshuffle(); });
}

// Controls whose effect lasts beyond the level.
void Match3CheatUi::SetGlobalCheats() {
    auto speed = [this](const char* name, float (*change)(float)) {
        Control(name).SetCallback([change] { Clock::SetTimeScale(change(Clock::TimeScale())); });
    };
    speed("TS_PLUS", [](float scale) { return scale + 0.2f; });
    speed("TS_MINUS", [](float scale) { return scale * 0.5f; });
    speed("TS_RESET", [](float) { return 1.0f; });
    Control("GC_Btn").SetCallback([] {
        Atlas::Forget(); // pictures that are on the screen are loaded again immediately
        EngineLog::Write(LogLevel::info, "Match3CheatUi", "Unloaded all pictures that aren't on the screen");
    });
    Control("CAM_PLUS").SetCallback([] { Match3Camera::ZoomOut(0.5f); });
    Control("CAM_MINUS").SetCallback([] { Match3Camera::ZoomOut(-0.5f); });
    Control("TGL_DF").SetCallback([] { Constants::NeedDelayedFallForEachChip ^= true; });
    Control("TGL_BRN_DL").SetCallback([] { Constants::BornWithDelay ^= true; });
}

void Match3CheatUi::SetLevelCheats() {
    Control("LeftOneTurn").SetCallback([this] {
        core->TurnsManager.CheatSetTurnCount(1);
        HidePanels();
    });
    Control("InfiniteTurns").SetCallback([this] { core->TurnsManager.CheatSetTurnCount(32767); });
    Control("LeftOneTaskAmount").SetCallback([this] { Match3CheatHelper(*core).CheatLeaveOneOfEachGoal(); });
    Control("WinLevel").SetCallback([this] {
        core->GameFinishedPlayerWin();
        HidePanels();
    });
    Control("hide").SetCallback([this] {
        HidePanels();
        ToggleMechanics->SetActive(false);
        ToggleGlobalCheats->SetActive(false);
    });
    Control("back").SetCallback([this] { core->PlayPreviousLevel(); });
    Control("forward").SetCallback([this] { core->PlayNextLevel(); });
    Control("_editor").SetCallback([this] { BackToEditor(); });
    Control("_editor").object->SetActive(app->Get<AdmLevelEditor>().IsAvailable());
}

void Match3CheatUi::BackToEditor() {
    auto& result = core->GameStatistics.gameResultState;
    if (result == Match3GameResult::GameOn) result = Match3GameResult::PlayerExit;
    app->Get<AdmLevelEditor>().Open(*app, core->Started().level, core->Statistics);
}
