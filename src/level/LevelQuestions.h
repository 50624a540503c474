#pragma once
#include "engine/ui/Layout.h"
#include "level/EventStakes.h"
#include "level/TasksPanel.h"
#include "match3/board/GameCore.h"
#include "player/state/Items.h"
#include "ui/screens/CommonPopup.h"
#include "ui/screens/UIPopupBase.h"
#include "ui/widgets/Panes.h"

// Popups that ask the player something during a level, for example whether to continue for coins, or to leave.

// No moves are left: offers more of them for coins, sometimes with boosters; or two moves for watching a video ad.
class PreDefeatPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"PreDefeatPopup", {"PreDefeatFilmPopup"}};
    static constexpr auto withFilm = useTemplate.optionalPaths[0];
    Ref<TasksPanel> tasksPanel;
    Ref<Label> descriptionTxt, buyBtnText, buyBtnCost;
    Ref<Btn> buyBtn, closeBtn;
    Optional<BtnTextRich> advBtn;     // for a video ad; only in the template that offers one
    Ref<LineLayout> buyBtnHorizontal; // text and price of the button
    Ref<Image> buyBtnCoin;
    Ref<Image> moves;               // a picture of "+5" or "+15"
    std::vector<Ref<Image>> extras; // the boosters that are part of the offer
    Ref<CoinsPane> coinsPane;
    Ref<HeartAtStake> heart;
    Ref<EventStakes> stakes;
    FIELDS_ON(CommonPopup, tasksPanel, descriptionTxt, buyBtnText, buyBtnCost, buyBtn, buyBtnHorizontal, buyBtnCoin, closeBtn, advBtn,
              moves, extras, coinsPane, heart, stakes, widestButton, widestWords)
    float widestButton = 0, widestWords = 0;
    Listeners<> onAfterBuy, onCloseClicked;

    static PreDefeatPopup& Create(App& app, GameCore& core); // offers a video ad if the player may watch one
    PreDefeatPopup& Init(App& newApp, GameCore& newCore);
    void BeforeFirstShow() override;

private:
    void BuyClicked();
    void AdvClicked();
    void FilmEnded(bool isWatched);
    void OfferOnlyCoins();
    void GiveUp();
    void Close();
    void CloseAndThen(std::function<void()> then);
    // Taps beside the popup are ignored before this time, because they were meant for the board.
    double asksFrom = 0;
    App* app = nullptr;
    GameCore* core = nullptr;
};

// Asks whether to leave a level in which the player has already made a move. A player who leaves loses the level.
class ExitLevel : public UIPopupBase {
public:
    static constexpr UseTemplate useTemplate{"Prefabs/UI/PREF_UI_ExitLevel"};
    Ref<TasksPanel> tasksPanel;
    Ref<Btn> exitBtn, continueBtn;
    Ref<HeartAtStake> heart;
    Ref<EventStakes> stakes;
    FIELDS_ON(UIPopupBase, tasksPanel, exitBtn, continueBtn, heart, stakes)

    void Initialize(const GameCore& core, std::function<void()> onContinue);
    void Close(std::function<void()> onClosed);

private:
    void Quit(const LevelTasksProgress& progress);
};

// Presents a new booster or trick, of which the player has just received three.
class NewBoosterPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"NewBoosterPopup"};
    Ref<Label> descriptionTxt;
    Ref<Image> image;
    Ref<Btn> okBtn, closeBtn;
    FIELDS_ON(CommonPopup, descriptionTxt, image, okBtn, closeBtn)

    NewBoosterPopup& Init(ItemId itemId, std::function<void()> callback);
    void Show(Callback onComplete = {}) override;
};
