#pragma once
#include "engine/motion/Animator.h"
#include "foundation/time/DateTime.h"
#include "player/gamedata/GameData.h"
#include "ui/App.h"
#include "ui/rewards/PresentScreen.h"
#include "ui/screens/Templates.h"
#include "ui/widgets/Btn.h"

// The daily gift. Every 18 hours, by the device's own clock, the player turns one of several cards and gets what it shows. Then the other
// cards turn, too, and show what they were hiding.

class DailyGiftCard : public Component {
public:
    static constexpr UseTemplate useTemplate{"DailyGiftCard"};
    Ref<Btn> button;
    Ref<Image> icon;
    Ref<Label> descriptionTxt, countTxt;
    Ref<Animator> animator; // "run" turns the card over; "win" also makes the card shine
    FIELDS(button, icon, descriptionTxt, countTxt, animator)
    void Turn(const DailyBonusMeta* gift, bool isChosen); // null: there is no gift left to show
};

class DailyGiftPopup : public PresentScreen {
public:
    static constexpr UseTemplate useTemplate{"DailyGiftPopup"};
    static constexpr int dailyBonusMinLevel = 5;
    std::vector<Ref<RectTransform>> cardPlaceholders;
    Ref<Btn> okBtn;
    Ref<Label> description;
    Ref<RectTransform> basketPlace;
    // blackLayer is behind the chosen card; transparentScreen covers everything while the cards are dealt.
    Ref<SceneObject> blackLayer, transparentScreen;
    Ref<DailyGiftCard> cardTemplate;     // copied for each card; the copies fly out of the basket
    float delay = 0.3f, duration = 0.3f; // seconds between two cards, and for each movement
    FIELDS_ON(PresentScreen, ("cardPlaceholder", cardPlaceholders), okBtn, description, basketPlace, blackLayer, transparentScreen,
              cardTemplate, delay, duration)

    DailyGiftPopup& Init(App& newApp);
    void Show(Callback onComplete = {}) override;
    void Clicked(size_t card); // the first call chooses the card; later ones are ignored
    const std::vector<Ref<DailyGiftCard>>& Cards() const { return cards; }

    static bool IsCanShowButtonNow(const App& app);
    // Returns the same gift for the same `openedTime`; null if there are no gifts.
    static const DailyBonusMeta* GetGiftRandomlyUsingWeight(const std::vector<const DailyBonusMeta*>& rows,
                                                            std::optional<DateTime> openedTime);

protected:
    void BeforeFirstShow() override;

private:
    void Deal();
    Task<> TurnNonSelectedCard(DailyGiftCard& card);
    void Take();
    App* app = nullptr;
    std::vector<const DailyBonusMeta*> bonusMetas; // gifts that no card has shown yet
    std::vector<Ref<DailyGiftCard>> cards;
    std::optional<size_t> chosenCard;
    const DailyBonusMeta* gift = nullptr; // the gift on the chosen card
};
