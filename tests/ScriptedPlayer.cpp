#include "tests/ScriptedPlayer.h"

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
    PlayOneLevel();
    WinLevels(count - 1);
}

void ScriptedPlayer::OpenNextLevel() {
    auto isOpen = [] { return World::FindFirst<BuildingAvailablePopup>(); };
    for (int i = 0; i < 120 && !isOpen(); ++i) Engine::Frame(frame);      // after a win it comes by itself
    if (!isOpen()) Tap(*World::FindFirst<TownMain>()->playBtn);
    Wait("the next level's popup", isOpen);
    Frames(0.6f);
    auto* popup = World::FindFirst<BuildingAvailablePopup>();
    if (!IsBadDay()) TakeBoosters(*popup);
    Show("popup");
    Tap(*popup->playBtn);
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
        GiveUpAndRetry();
    }
    throw Error("A level can't be won in ten tries");
}

void ScriptedPlayer::TakeWin() {
    Wait("the way on", [] { return World::FindFirst<WinScreen>()->tapToContinueTxt->object->IsActive(); });
    Frames(0.5f);
    Show("win");
    TapAt({960, 200});
    Frames(0.5f);
    Show("win-flight");
    Wait("the map", [this] {
        if (auto* booster = World::FindFirst<NewBoosterPopup>(); booster && booster->State() == UITaskState::running) {
            Frames(0.5f);
            Show("new-booster");
            Tap(*booster->okBtn);
        }
        return game->fsm.Get<TownState>();
    });
    ++won;
}

void ScriptedPlayer::TakeBoosters(const LevelPopup& popup) {
    for (auto* booster : popup.boosterPanel->object->GetAllInChildren<BoosterSlot>())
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

void ScriptedPlayer::GiveUpAndRetry() {
    ++lost;
    Frames(0.6f);
    Show("out-of-moves");
    Tap(*World::FindFirst<PreDefeatPopup>()->closeBtn);
    Wait("another try", [] { return World::FindFirst<RetryMatch3Popup>(); });
    Frames(0.6f);
    auto* retry = World::FindFirst<RetryMatch3Popup>();
    TakeBoosters(*retry);
    Show("retry");
    Tap(*retry->playBtn);
}
