#pragma once
#include "match3/board/GameStatistics.h"
#include "player/gamedata/GameData.h"
#include "ui/screens/UiBase.h"
#include "ui/tooltips/FlexibleTooltip.h"
#include "ui/widgets/Btn.h"

// A booster to take into a level. Shows how many the player has, whether it is selected, or how long it is free.
class BoosterSlot : public Component {
public:
    Ref<Btn> btn;
    Ref<Image> icon, badge;
    Ref<Label> countTxt;
    Ref<RectTransform> hintPlace; // the bubble with the hint points here
    FIELDS(btn, icon, badge, countTxt, hintPlace)
    Listeners<const BoosterMeta&> onBuyBooster;

    void Initialize(const BoosterMeta& newMeta, App& newApp, SelectedBoosters& newSelected);
    void InitState();
    bool MaybeIntroduce(int levelNum); // shows a hint in the booster's first level, once; true if it did

private:
    void OnClick();
    bool IsUnlimited() const;
    void ShowHint(const TextId0& text, float seconds);
    void UpdateTimer();
    const BoosterMeta* meta = nullptr;
    App* app = nullptr;
    SelectedBoosters* selected = nullptr;
    bool isUnlocked = false, ticks = false;
};

// All boosters side by side. The popup that contains the panel reads the selection.
class BoosterPanel : public Component {
public:
    Ref<BoosterSlot> slotTemplate;
    FIELDS(slotTemplate)
    Listeners<const BoosterMeta&> onBuy; // the player has tapped a booster that they lack

    void Initialize(App& newApp);
    void Sell(const BoosterMeta& booster, BasePopup& popup) const; // opens the shop's offer in place of `popup`
    void UpdateSlots();                                            // after a purchase, selects what was bought
    void ShowNewBooster(int levelNum);
    const SelectedBoosters& GetSelected() const { return selected; }

private:
    App* app = nullptr;
    SelectedBoosters selected;
    const BoosterMeta* buying = nullptr;
    std::vector<Ref<BoosterSlot>> slots;
};
