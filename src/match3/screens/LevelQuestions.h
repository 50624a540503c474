#pragma once
#include "engine/ui/Layout.h"
#include "match3/board/GameCore.h"
#include "match3/screens/EventStakes.h"
#include "match3/screens/TasksPanel.h"
#include "ui/screens/CommonPopup.h"
#include "ui/screens/UIPopupBase.h"
#include "ui/widgets/Panes.h"

// What a level asks while it is played: go on for coins? leave already?

// The moves have run out: offers more of them, and sometimes boosters, for coins; or two for a film.
class PreDefeatPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"PreDefeatPopup", {"PreDefeatFilmPopup"}};
    static constexpr auto withFilm = useTemplate.optionalPaths[0];
    Ref<TasksPanel> tasksPanel;
    Ref<Label> descriptionTxt, buyBtnText, buyBtnCost;
    Ref<Btn> buyBtn, closeBtn;
    Optional<BtnTextRich> advBtn;                       // only in the template with a film
    Ref<LineLayout> buyBtnHorizontal;                   // the button's words and price
    Ref<Image> buyBtnCoin;
    Ref<Image> moves;                                   // "+5", "+15"
    std::vector<Ref<Image>> extras;                     // the boosters that come along
    Ref<CoinsPane> coinsPane;
    Ref<HeartAtStake> heart;
    Ref<EventStakes> stakes;
    FIELDS_ON(CommonPopup, tasksPanel, descriptionTxt, buyBtnText, buyBtnCost, buyBtn, buyBtnHorizontal, buyBtnCoin, closeBtn, advBtn,
              moves, extras, coinsPane, heart, stakes, widestButton, widestWords)
    float widestButton = 0, widestWords = 0;
    Listeners<> onAfterBuy, onCloseClicked;

    static PreDefeatPopup& Create(App& app, GameCore& core);        // with a film for who may watch one
    PreDefeatPopup& Init(App& newApp, GameCore& newCore);
    void BeforeFirstShow() override;

private:
    void BuyClicked();
    void AdvClicked();
    void FilmEnded(bool isWatched);
    void OfferOnlyCoins();
    void GiveUp();
    void Close();
    double asksFrom = 0;                                // until then a tap beside the popup was meant for the board
    App* app = nullptr;
    GameCore* core = nullptr;
};

// Leaving a level that is under way loses it.
class ExitLevel : public UIPopupBase {
public:
    static constexpr UseTemplate useTemplate{"ExitLevel"};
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

// A booster or trick that the player has just earned, with three of it.
class NewBoosterPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"NewBoosterPopup"};
    Ref<Label> descriptionTxt;
    Ref<Image> image;
    Ref<Btn> okBtn, closeBtn;
    FIELDS_ON(CommonPopup, descriptionTxt, image, okBtn, closeBtn)

    NewBoosterPopup& Init(ItemId itemId, std::function<void()> callback);

protected:
    void BeforeFirstShow() override;
};
