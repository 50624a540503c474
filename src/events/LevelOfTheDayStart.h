#pragma once
#include "level/BoosterPanel.h"
#include "player/gamedata/BundleEventMeta.h"
#include "ui/screens/CommonPopup.h"

// The popup before the level of the day, and beside the board after a lost try. It rises from the sea with three lifebelts: one per try.
class LevelOfTheDayStartMatch3Popup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"LevelOfTheDayStartMatch3Popup"};
    static constexpr float bottomPosY = -1000; // where the popup rises from, unless a part of it could be seen there
    Ref<Label> bannerTitleText, bannerDescrText, mainButtonText, bottomDescrText;
    Ref<Btn> closeBtn, mainBtn;
    std::vector<Ref<SceneObject>> slotBlockers; // cover the lifebelts of lost tries
    Ref<BoosterPanel> boosterPanel;
    Ref<SceneObject> bottomInfoBlock;
    FIELDS_ON(CommonPopup, ("bannerTitleText", bannerTitleText), bannerDescrText, mainButtonText, bottomDescrText, closeBtn, mainBtn,
              ("slotBlocker", slotBlockers), boosterPanel, bottomInfoBlock)

    LevelOfTheDayStartMatch3Popup& Init(App& newApp, const BundleEventMeta& meta, bool newRetryMode);
    void Show(Callback onComplete = {}) override;

protected:
    void InitBindings() override;
    void BeforeFirstShow() override;
    void ArrangeParts() override;
    Vec2 PlaceOfWindow() const override;

private:
    const EventState& PlayerState() const;
    Vec2 PlaceInSea() const; // just below the screen
    void MainBtnClick();
    void CloseBtnClick();
    App* app = nullptr;
    BundleEventMeta event;
    Tween slide; // out of the sea, or back into it
    int fails = 0;
    bool canPlay = false, retryMode = false;
    bool hadNoMove = false; // the last try ended without a possible move, and doesn't count
};
