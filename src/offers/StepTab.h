#pragma once
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "offers/StepLadders.h"
#include "ui/screens/Templates.h"
#include "ui/widgets/Btn.h"

struct App;

// An item of an offer: its picture, and its amount or duration.
class OfferIcon : public Component {
public:
    static constexpr UseTemplate useTemplate{"OfferIcon"};
    Ref<Image> icon;
    Ref<Label> text, timerTxt; // the parent of timerTxt is the plate behind it
    FIELDS(icon, text, timerTxt)
    enum Wording { asGift, forSale }; // asGift: "+3", "12h"; forSale: "x3", "720m"
    void Init(const Reward& newReward, Wording wording = asGift);
    const Reward& Shown() const { return reward; }
    void FlyAway(Vec2 offset); // jumps up, rises and disappears

private:
    Reward reward;
};

// The card of one step: its items, a gift box, and the price or a padlock.
class StepTab : public Component {
public:
    Ref<Image> card;
    Ref<RectTransform> things; // parent of the items, which are created in code
    Ref<Btn> lockBtn, infoBtn; // lockBtn covers a card whose turn hasn't come
    Ref<RectTransform> padlock;
    Optional<SceneObject> arrow; // points from the previous card to this one
    Ref<BtnTextRich> buyBtn;
    Ref<RectTransform> box; // hidden if the step has no box
    Ref<Image> boxBody, lid;
    Ref<SceneObject> check; // shown once the step is taken
    float waitingScale = 1, currentScale = 1.26f;
    FIELDS(card, things, lockBtn, padlock, arrow, infoBtn, buyBtn, box, boxBody, lid, check, waitingScale, currentScale)

    void Init(App& newApp, const OfferStepReward& newStep, std::function<void()> onBuyClicked);
    void SetAvailable(bool withAnim);
    void SetReceived(std::function<void()> onComplete);
    void UpdatePrice();
    void SetCanBuy(bool canBuy) { buyBtn->SetInteractable(!step->inApp || (canBuy && isPriceReady)); }
    const OfferStepReward& Step() const { return *step; }

private:
    void ShowBoxRewards();
    OfferIcon& AddThing(const Reward& reward, Vec2 place, float side);
    App* app = nullptr;
    const OfferStepReward* step = nullptr;
    std::vector<Ref<OfferIcon>> icons;
    bool isPriceReady = false;
};
