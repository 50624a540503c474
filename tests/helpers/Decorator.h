#pragma once
#include "commands/families/Bonuses.h"
#include "events/HappyTimes.h"
#include "rooms/RoomDecorScene.h"
#include "rooms/RoomList.h"
#include "rooms/RoomPopups.h"
#include "tests/helpers/ScriptedPlayer.h"
#include "town/RoomDecorBtn.h"
#include "town/story/TutorialComix.h"
#include "ui/rewards/PrizeBoxes.h"

// A scripted player who furnishes rooms. A command gives the coupons that a player would win in levels.
class Decorator : public ScriptedPlayer {
public:
    explicit Decorator(const ScriptedPlayer& player) : ScriptedPlayer(player) {}
    int steps = 0, finished = 0, runOut = 0;

    // Furnishes a whole room. Begins on the map and returns to it.
    void FurnishRoom(int id) {
        AllOrNothing("a room and its gift", [&] { EnterRoom(id); });
        WatchIntro();
        if (id == RoomDecors::firstRoomId) SpendGiftAndComeBack();
        while (CanGoOn()) DoStep();
        TakeReward();
        finished += State(id) == RoomDecorState::endedComplete;
        LeaveRoom();
    }

    // Begins a room, and starts the game again when the room's week is over.
    void LetRoomRunOut() {
        EnterRoom(RoomDecors::firstRoomId);
        WatchIntro();
        DoStep();
        LeaveRoom();
        StartAgain(8 * 24);
        ToMap();
        Wait("the end of the room's week", [this] { return State(RoomDecors::firstRoomId) == RoomDecorState::endedTimeout; });
        OpenList();
        Show("run-out");
        ++runOut;
    }

    // ---- entering and leaving a room

    RoomDecorScene& Room() const { return *World::FindFirst<RoomDecorScene>(); }
    RoomDecorState State(int id) const { return game->playerProxy.Get().roomDecors.GetByIdOrFail(id).state; }
    RoomDecorListPopup& OpenList() {
        Rest();
        Show("map");
        Tap(*World::FindFirst<RoomDecorBtn>()->rootClickable);
        return Wait<RoomDecorListPopup>();
    }
    void EnterRoom(int id) {
        auto& list = OpenList();
        auto* card = list.object->GetAllInChildren<RoomDecorListItem>().at(static_cast<size_t>(id) - 1);
        Wait("the play button on the room's card", [&] { return card->playBtn->object->IsActive(); });
        Frames(0.3f);
        Show(fmt::format("list-{}", id));
        Tap(*card->backImage); // a tap on the card's picture must do nothing, even during the lesson
        Frames(0.5f);
        Tap(*card->playBtn);
        Wait("the room", [this] { return game->fsm.Get<RoomDecorGameState>(); });
    }
    void WatchIntro() {
        Wait<TutorialComix>(); // the comic's pictures may load later than the room
        ReadComix("intro");
        auto& photo = Wait<RoomIntroPopup>();
        Frames(2);
        Show("photo");
        Tap(*photo.rootBtn);
        WaitForScreen();
    }
    void ReadComix(const std::string& moment) {
        Frames(0.9f);
        while (Ref<TutorialComix> comix = World::FindFirst<TutorialComix>()) {
            Show(moment);
            TapAt({960, 540});
            Wait("the end of a comic", [&] { return !comix; }, 5);
            Frames(0.7f);
        }
    }
    void WaitForScreen() {
        Wait("the room's screen", [this] { return !Room().taskManager.IsBusy(); });
        Frames(0.5f);
    }
    void LeaveRoom() {
        Tap(*Room().Ui().backBtn);
        WaitForMap();
    }

    // ---- decorating

    bool CanGoOn() const { return !Room().decorStepList->GetAvailableStepIndices().empty(); }
    int Coupons() const { return game->playerProxy.Get().items.GetAmount(ItemId::decorCoupon); }
    void DoStep() {
        constexpr int plenty = 100;
        if (Coupons() < plenty && steps >= giftedSteps)
            game->commands.ExecuteOrFail(TransferRewardsCommand({ItemReward(ItemId::decorCoupon, plenty)}, StatRewardType::levelWin));
        AllOrNothing(fmt::format("step {}", steps + 1), [this] {
            PullRing();
            if (auto* ui = &Room().Ui(); ui->State() != RoomDecorUiState::Main) Choose(*ui);
        });
        ++steps;
        ReadComix("comic");
    }
    // Begins a step: taps its circle and drags the circle's icon onto the ring.
    void PullRing() {
        ActionPopup* popup = nullptr;
        Wait("the circle of a step", [&] { return popup = Circle(); });
        Frames(0.3f);
        Tap(*popup->actionIcon);
        Wait("the opened circle", [&] { return popup->Mode() == ActionPopupMode::Popup; });
        if (steps < shownSteps) Show("circle");
        Drag(popup->actionIcon->transform->Position(), popup->targetRing->Position());
        Frames(0.15f);
    }
    // Tries all variants of the step and keeps the last one.
    void Choose(const RoomDecorUi& ui) {
        Frames(0.6f);
        auto icons = ui.decorVariants->object->GetAllInChildren<DecorVariantIcon>();
        for (size_t i = 0; i < icons.size(); ++i) {
            Tap(*icons[(i + static_cast<size_t>(steps)) % icons.size()]->button);
            if (steps < shownSteps) {
                Frames(0.5f);
                Show(fmt::format("choice-{}", i + 1));
            }
        }
        Tap(*ui.decorOkBtn);
    }
    void TakeReward() {
        auto& box = Wait<BlueBoxRewardsScreen>();
        Wait("the end of the box's animation", [&] { return box.okBtn->transform->LocalScale().x >= 1; });
        Frames(0.3f);
        Show("reward");
        Tap(*box.okBtn);
        WaitForScreen();
        Show("finished");
    }

private:
    static constexpr int giftedSteps = 6, shownSteps = 3;

    // Returns the circle of a step that the player can tap. In a narrow window, other circles may be outside the screen.
    static ActionPopup* Circle() {
        const Rect screen{0, 0, Screen::Size().x, Screen::Size().y};
        for (ActionPopup* popup : World::FindAll<ActionPopup>())
            if (popup->Mode() == ActionPopupMode::Circle && screen.Contains(PlaceOf(*popup->actionIcon))) return popup;
        return nullptr;
    }
    // A new player gets some coupons for the first steps. When they are spent, the player leaves the room to win more.
    void SpendGiftAndComeBack() {
        while (Coupons() > 0) DoStep();
        Show("gift-spent");
        PullRing();
        Wait("the offer of coupons", [] { return World::FindFirst<DecorCouponsPopup>() || World::FindFirst<HappyTimesPopup>(); });
        Frames(0.6f);
        Show("no-coupons");
        Tap("okBtn");
        WaitForScreen();
        Tap(*Room().Ui().playBtn);
        WaitForMap();
        EnterRoom(RoomDecors::firstRoomId);
        Frames(0.5f);
    }
};
