#include "app/BackKey.h"
#include "app/Game.h"
#include "app/States.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Pointer.h"
#include "events/LevelOfTheDayStart.h"
#include "level/LevelPopup.h"
#include "level/LevelQuestions.h"
#include "level/Match3MainUI.h"
#include "level/Match3Strips.h"

static CommonPopup* TopPopup() {
    auto order = [](const CommonPopup& popup) {
        const auto* canvas = popup.object->Get<Canvas>();
        return canvas ? canvas->sortingOrder : 0;
    };
    CommonPopup* top = nullptr;
    for (auto* popup : World::FindAll<CommonPopup>())
        if (popup->UITask::State() == UITaskState::running && (!top || order(*popup) >= order(*top))) top = popup;
    return top;
}

// Returns the popup's close button, or the dark background if a tap there closes the popup; null if the player has to choose one of the
// popup's buttons.
static Button* WayOutOf(const CommonPopup& popup) {
    for (auto* button : popup.object->GetAllInChildren<Btn>())
        if (button->object->name == "closeBtn" && button->object->IsActiveInTree() && button->IsInteractable()) return button;
    return popup.blackVeil && popup.blackVeil->onClick ? popup.blackVeil.get() : nullptr;
}

// Returns the button that covers the whole screen, as for "press to continue"; null if there is none.
static Button* CoverOfScreen() {
    auto clicked = [](Vec2 place) -> SceneObject* {
        const auto hits = Pointer::HitsAt(place);
        return hits.empty() ? nullptr : Pointer::HandlerFor<PointerClickHandler>(hits.front()->object);
    };
    SceneObject* middle = clicked(Screen::Size() / 2);
    return middle && middle == clicked({1, 1}) ? middle->Get<Button>() : nullptr;
}

template<class... Popups> static bool IsOne(const CommonPopup& popup) { return (dynamic_cast<const Popups*>(&popup) || ...); }
static bool AsksToGoOn(const CommonPopup& popup) { return IsOne<PreDefeatPopup, LevelPopup, LevelOfTheDayStartMatch3Popup>(popup); }

bool BackKey::CloseInLevel() const {
    if (auto* question = UiManager::GetUI<ExitLevel>()) {
        question->continueBtn->Press();
        return true;
    }
    if (UiManager::GetUI<Match3TrickUsageHintUI>()) {
        GameCore::Instance().TrickManager.CancelUseTrickMode();
        return true;
    }
    auto* ui = UiManager::GetUI<Match3MainUI>();
    if (!ui || !ui->settingsPanel->shadowBtn->object->IsActiveInTree()) return false;
    ui->settingsPanel->Close();
    return true;
}

void BackKey::OnUpdate() {
    if (!Pointer::WasKeyPressed("Escape")) return;
    const bool isInLevel = game->fsm.Get<Match3State>();
    if (isInLevel && CloseInLevel()) return;
    Button* cover = CoverOfScreen();
    if (cover && cover->IsInteractable() && cover->onClick) return cover->Press();
    if (CommonPopup* popup = TopPopup(); popup && !(isInLevel && AsksToGoOn(*popup)))
        if (Button* out = WayOutOf(*popup)) return out->Press();
    // Nothing was closed, so the key leaves full-screen mode. But if a button covers the screen, the player meant this button,
    // which can't be pressed yet.
    if (Screen::IsFullScreen() && !cover) Screen::SetFullScreen(false);
}
