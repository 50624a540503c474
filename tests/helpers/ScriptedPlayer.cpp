#include "tests/helpers/ScriptedPlayer.h"
#include "events/DailyGift.h"
#include "ui/rewards/PrizeBoxes.h"
#include "ui/screens/TextMessagePopup.h"

void ScriptedPlayer::StartAgain(float hoursLater) { game = &session->StartAgain(hoursLater); }

void ScriptedPlayer::Start() {
    Frames(0.05f);
    Show("start");
    Wait("a first screen", [] { return World::FindFirst<AppStartScreen>() || World::FindFirst<AppStartGDPRScreen>(); });
    if (auto* consent = World::FindFirst<AppStartGDPRScreen>()) {
        Frames(0.5f);
        Show("consent");
        Tap(*consent->acceptBtn);
    }
    Wait("the start screen", [] { return World::FindFirst<AppStartScreen>(); });
    Frames(0.5f);
    Show("play");
    Tap(*World::FindFirst<AppStartScreen>()->playBtn);
}

void ScriptedPlayer::ToMap() {
    Start();
    WaitForMap();
}

void ScriptedPlayer::WaitForMap() {
    Wait("the map", [this] { return game->fsm.Get<TownState>(); });
}

void ScriptedPlayer::WinLevel() {
    OpenNextLevel();
    PlayOneLevel();
}

void ScriptedPlayer::WinLevels(int count) {
    for (int i = 0; i < count; ++i) WinLevel();
}

void ScriptedPlayer::WinFirstLevels(int count) {
    Start();
    if (game->playerProxy.Get().CampaignProgress() > 0) return WinLevels(count); // a player with progress starts in town
    PlayOneLevel();
    WinLevels(count - 1);
}

void ScriptedPlayer::OpenNextLevel() {
    Wait("the next level's popup", [this] { return DoTown(); }, 600);
    auto& popup = Wait<BuildingAvailablePopup>();
    if (!IsBadDay()) TakeBoosters(*popup.boosterPanel);
    Show("popup");
    Tap(*popup.playBtn);
}

// Returns the button that closes a popup which has opened by itself, such as an event, a lesson or a gift; null if it has none.
static SceneObject* WayOutOf(const BasePopup& popup) {
    for (const char* name : {"closeBtn", "okBtn", "continueBtn", "claimRewardBtn", "laterBtn"})
        for (auto* button : popup.object->GetAllInChildren<Btn>())
            if (button->object->name == name && button->object->IsActiveInTree() && button->IsInteractable()) return button->object;
    return nullptr;
}
void ScriptedPlayer::Leave(const BasePopup& popup) {
    const Ref<const BasePopup> still = &popup;
    Frames(0.8f);
    if (!still) return; // the popup has closed by itself
    Show("opens-by-itself");
    if (auto* gift = dynamic_cast<const DailyGiftPopup*>(&popup); gift && !gift->okBtn->object->IsActive())
        return Tap(*gift->Cards().front()->button);
    SceneObject* button = WayOutOf(popup);
    TapAt(button ? PlaceOf(*button->transform) : Vec2{960, 60});
    Frames(0.6f);
}

void ScriptedPlayer::Rest() {
    for (int quiet = 0, turns = 0; quiet < 3; ++quiet) {
        if (++turns > 3000) throw Error("The town is still busy after 10 minutes");
        Frames(0.2f);
        auto* town = World::FindFirst<TownMain>(); // looked up each time, because a story can lead to the other town
        if (town && !town->IsBusy() && !UiManager::GetUI<CurtainUI>()) continue;
        quiet = -1;
        if (auto* comix = World::FindFirst<TutorialComix>(); comix && comix->State() == UITaskState::running) ReadComic(*comix);
        else if (auto* popup = Opened()) Leave(*popup);
        else if (town && town->tutorialShade->object->IsActive()) {
            Frames(0.5f);
            Show("pointer");
            Tap(*town->roomDecorBtn->rootClickable);
        }
    }
}
const BasePopup* ScriptedPlayer::Opened() {
    for (auto* popup : World::FindAll<BasePopup>())
        if (popup->State() == UITaskState::running) return popup;
    return nullptr;
}

bool ScriptedPlayer::DoTown() {
    auto isOpen = [](auto* popup) { return popup && popup->State() == UITaskState::running; };
    if (World::FindFirst<BuildingAvailablePopup>()) return true;
    if (auto* comix = World::FindFirst<TutorialComix>(); isOpen(comix)) ReadComic(*comix);
    else if (auto* broken = World::FindFirst<BuildingBrokenPopup>(); isOpen(broken)) Restore(*broken);
    else if (auto* box = World::FindFirst<BlueBoxRewardsScreen>(); isOpen(box) && box->okBtn->transform->LocalScale().x >= 1) {
        Frames(0.3f);
        Show("prizes");
        Tap(*box->okBtn);
        Frames(0.4f);
    } else if (auto* popup = Opened(); popup && !box) Leave(*popup);
    auto* town = World::FindFirst<TownMain>();
    if (town && town->tutorialShade->object->IsActive()) Tap(*town->roomDecorBtn->rootClickable);
    auto isIdle = [&] { return town && !town->IsBusy() && !UiManager::GetUI<CurtainUI>(); };
    if (!isIdle()) return false;
    Frames(0.3f);
    if (!isIdle()) return false;
    Show("town");
    GoOn(*town);
    return false;
}

void ScriptedPlayer::ReadComic(TutorialComix& comix) {
    Frames(0.9f);
    Show("comic");
    const TownTapTarget* lit = nullptr;
    for (auto* target : World::FindAll<TownTapTarget>())
        if (target->IsHighlighted()) lit = target;
    if (!comix.innerClickables.empty()) Tap(*comix.innerClickables[0]);
    else TapAt(lit ? lit->ScreenRect().Center() : Vec2{960, 60});
    Frames(0.4f);
}

void ScriptedPlayer::Restore(BuildingBrokenPopup& popup) {
    Frames(0.8f);
    Show("broken-house");
    for (auto& slot : popup.materialSlots) {
        if (!slot->object->IsActive() || slot->IsComplete()) continue;
        Tap(*slot->mainBtn);
        return Frames(3); // the camera moves to where the material can be won
    }
    AllOrNothing("a restoration", [&] {
        Tap(*popup.restoreBtn);
        Frames(0.4f);
    });
    Show("broken");
    Frames(1.8f);
    Show("restored");
}

// Whether a tap here hits no button, not even a small one beside this place.
static bool IsFree(Vec2 place) {
    const float reach = Screen::Fingertip() / 2;
    for (float x : {-reach, 0.0f, reach})
        for (float y : {-reach, 0.0f, reach})
            if (!Pointer::HitsAt(place + Vec2{x, y}).empty()) return false;
    return true;
}
void ScriptedPlayer::GoOn(TownMain& town) {
    // Taps the house that an arrow points at. If a button covers it, "Play" opens the same house.
    for (auto* target : World::FindAll<TownTapTarget>()) {
        const Vec2 place = target->ScreenRect().Center();
        if (target->arrowContainer->IsActive() && IsOnScreen(place) && IsFree(place)) return TapAt(place);
    }
    Tap(*town.playBtn);
}

void ScriptedPlayer::WaitForLevel() {
    Wait("the curtain", [] { return UiManager::GetUI<CurtainUI>(); }, 3);
    Frames(0.8f);
    Show("loading");
    Wait("the level", [this] { return game->fsm.Get<Match3State>(); });
    Frames(1.2f);
    Show("strip");
}

void ScriptedPlayer::PlayOneLevel() {
    for (int tries = 1; tries <= 10; ++tries) {
        const bool badly = IsBadDay() && tries == 1;
        WaitForLevel();
        End end = PlayBoard(badly);
        if (end == End::outOfMoves && BuyMoves()) end = PlayBoard(badly);
        if (end == End::won) return TakeWin();
        lost += badly;
        GiveUpAndRetry();
    }
    throw Error(fmt::format("Level {} wasn't won in ten tries", game->playerProxy.Get().CampaignProgress() + 1));
}

void ScriptedPlayer::TakeWin() {
    const auto& win = *World::FindFirst<WinScreen>();
    Wait("the button after the win", [&] { return win.tapToContinueTxt->object->IsActive() || win.bottomButtons->object->IsActive(); });
    Frames(0.5f);
    Show("win");
    if (win.bottomButtons->object->IsActive()) Tap(*win.continueBtn);
    else TapAt({960, 200});
    Frames(0.5f);
    Show("win-flight");
    TapAt({960, 200}); // continues without waiting for the last coin
    Wait("the map", [this] {
        SeeFilm();
        if (auto* booster = World::FindFirst<NewBoosterPopup>(); booster && booster->State() == UITaskState::running) {
            Frames(0.5f);
            Show("new-booster");
            Tap(*booster->okBtn);
        }
        return game->fsm.Get<TownState>();
    });
    ++won;
}

bool ScriptedPlayer::SeeFilm() {
    auto* film = World::FindFirst<TextMessagePopup>();
    if (!film || film->State() != UITaskState::running) return false;
    Frames(0.5f);
    Show("film");
    Tap(*film->continueBtn);
    return true;
}

void ScriptedPlayer::TakeBoosters(const BoosterPanel& panel) {
    for (auto* booster : panel.object->GetAllInChildren<BoosterSlot>())
        if (!booster->countTxt->Text().empty()) Tap(*booster->btn);
}

bool ScriptedPlayer::BuyMoves() {
    Frames(0.6f);
    Show("out-of-moves");
    auto* offer = World::FindFirst<PreDefeatPopup>();
    if (game->playerProxy.Get().items.GetCoins() < std::stoi(offer->buyBtnCost->Text())) return false;
    Tap(*offer->buyBtn);
    Wait("the moves that were bought", [] { return !World::FindFirst<PreDefeatPopup>(); });
    return true;
}

void ScriptedPlayer::GiveUp() {
    Frames(0.6f);
    Show("out-of-moves");
    // One tap may not be enough: the first one can show a warning about what the player would lose in live events.
    while (auto* offer = World::FindFirst<PreDefeatPopup>()) {
        if (!SeeFilm() && offer->State() == UITaskState::running) Tap(*offer->closeBtn);
        Frames(0.6f);
    }
}

void ScriptedPlayer::GiveUpAndRetry() {
    GiveUp();
    Wait("the offer to try again", [] { return World::FindFirst<RetryMatch3Popup>(); });
    Frames(0.6f);
    auto* retry = World::FindFirst<RetryMatch3Popup>();
    TakeBoosters(*retry->boosterPanel);
    Show("retry");
    Tap(*retry->playBtn);
}
