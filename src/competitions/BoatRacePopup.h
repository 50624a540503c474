#pragma once
#include "competitions/BoatRaceCtl.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Slider.h"
#include "ui/screens/CommonPopup.h"
#include "ui/screens/Templates.h"
#include "ui/widgets/Btn.h"
#include "ui/widgets/SmallViews.h"

// The plate with medal and prize that slides into a lane once its boat has won a prize.
class BoatRaceWinPlate : public Component {
public:
    Ref<Image> medal, prize;
    Ref<Label> placeTxt;
    Ref<Btn> tooltipBtn;
    Ref<RectTransform> tooltipAnchor;
    // The plate slides in from `outside` to `beyond`, and then back to `rest`. These are x in pixels, from the lane's middle.
    float outside = 955, beyond = 635, rest = 655;
    FIELDS(medal, prize, placeTxt, tooltipBtn, tooltipAnchor, outside, beyond, rest)

    void Init(App& app, int place);
    void ShowAnimation(float delay);
};

// The medal beside a name. It rises and disappears before its boat sails across the finish line.
class BoatRacePlaceMarker : public Component {
public:
    Ref<Btn> selfBtn;
    Ref<Image> medal;
    Ref<Label> placeTxt;
    Ref<CanvasGroup> canvasGroup;
    Ref<RectTransform> tooltipAnchor;
    FIELDS(selfBtn, medal, placeTxt, canvasGroup, tooltipAnchor)

    void Init(App& app, int place);
    Sequence AnimateWin();
};

class BoatRacePlayerTrack : public Component {
public:
    Listeners<> onFinish;                        // called when the boat crosses the finish line
    Ref<Image> playerIcon, hull, jetty, pennant; // pennant: on the jetty, in the colours of the boat
    Optional<SceneObject> playerLoadingIcon;
    Ref<Label> playerNameTxt;
    Ref<Slider> boatSlider;     // 0 to 2; the finish is 1
    Ref<RectTransform> ship;    // moves with the slider's handle, but more slowly beyond the finish line
    Ref<Animator> boatAnimator; // has the triggers "Start", "Home" and "Finish"
    Ref<PaneText> scorePaneTxt;
    Ref<Label> gainTxt; // over the boat: levels won since the player last saw it
    Ref<BoatRacePlaceMarker> placeMarker;
    Optional<BoatRaceWinPlate> winPlate;
    Optional<SceneObject> feast; // shown behind a boat that crosses the finish
    Optional<PaneText> ownPlace; // the place of a player without a prize, shown once the race is over
    float home = 245;            // pixels from the finish line to the place where a boat stops
    FIELDS(playerIcon, hull, jetty, pennant, playerLoadingIcon, playerNameTxt, boatSlider, ship, boatAnimator, scorePaneTxt, gainTxt,
           placeMarker, winPlate, feast, ownPlace, home)

    void ShowBoat(const std::string& look);
    void Stretch(float factor); // for a tall window, where lanes have more room
    void FillInfo(App& newApp, const CompetitionTableRow& usr, int newPlace, bool newPlayerWin, AvatarCache& avatars);
    void LeaveFree();                                        // shows a lane without a boat, because no player has this place yet
    float AnimateBoatProgress(int prevScore, int currScore); // returns the seconds until the boat has arrived
    void ShowOwnPlace();
    void KeepBoat() { MoveBoat(boatSlider->value); } // places the boat again after its lane's length has changed

private:
    void ShowScore(int score);
    void MoveBoat(float progress);
    void ShowFinishPlate();
    App* app = nullptr;
    int place = 0;
    bool playerWin = false; // whether the player has won a prize; the same on every lane
};

// Shows five lanes. Each boat sails from where the player saw it last to where it is now.
class BoatRaceLeaderboardPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"BoatRaceLedearboardPopup"};
    Ref<Btn> closeBtn, infoBtn, claimBtn;
    Ref<Label> titleTxt, descriptionTxt, timerTxt;
    std::vector<Ref<BoatRacePlayerTrack>> opponents; // the lanes of the other players, from the top down
    Ref<BoatRacePlayerTrack> self;
    Ref<SceneObject> leaderboardItemsPane, loadingIcon, descriptionPane;
    Ref<Animator> crowd; // has the triggers "Cheer" and "Feast"
    FIELDS_ON(CommonPopup, closeBtn, infoBtn, claimBtn, titleTxt, descriptionTxt, timerTxt, opponents, self, leaderboardItemsPane,
              loadingIcon, descriptionPane, crowd)

    BoatRaceLeaderboardPopup& Init(std::shared_ptr<BoatRaceCtl> newCtl);

private:
    std::vector<Ref<BoatRacePlayerTrack>> Lanes() const; // all of them, from the top down
    void ArrangeParts() override;
    void RememberParts();
    void RestoreParts();
    void FillHeight();
    void EnlargeLowerEdge();
    Task<> LoadTable();
    void Fill(const GroupTable& competitors);
    void UpdateTimer();
    std::string Outcome();
    void OfferPrize();
    void MakeRoomForClaim();
    struct Usual {
        Ref<RectTransform> part;
        Vec2 at, size;
        Vec3 scale;
    };
    std::vector<Usual> usual; // the parts that FillHeight changes, as in the template
    Vec2 letters;             // their font sizes: of the text and of the timer
    std::shared_ptr<BoatRaceCtl> ctl;
    int ownPlace = 5; // the player's place in the table; shown once the boats have arrived
    bool haveBoatsArrived = false;
};
