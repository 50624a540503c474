#pragma once
#include "match3/board/GameStatistics.h"
#include "player/gamedata/GameData.h"
#include "ui/screens/UiBase.h"
#include "ui/tooltips/FlexibleTooltip.h"
#include "ui/widgets/Btn.h"

// A booster to take into a level: how many the player has, that it is chosen, or until when it is free.
class BoosterSlot : public Component {
public:
    Ref<Btn> btn;
    Ref<Image> icon, badge;
    Ref<Label> countTxt;
    Ref<RectTransform> hintPlace;                       // a bubble points here
    FIELDS(btn, icon, badge, countTxt, hintPlace)
    Listeners<const BoosterMeta&> onBuyBooster;

    void Initialize(const BoosterMeta& newMeta, App& newApp, SelectedBoosters& newSelected);
    void InitState();
    bool MaybeIntroduce(int levelNum);                  // in its first level, once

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

// The boosters of the game side by side; the popup that holds it reads what was chosen.
class BoosterPanel : public Component {
public:
    Ref<BoosterSlot> slotTemplate;
    FIELDS(slotTemplate)
    Listeners<const BoosterMeta&> onBuy;

    void Initialize(App& newApp);
    void UpdateSlots();                                 // back from a purchase: what was bought is chosen
    void ShowNewBooster(int levelNum);
    const SelectedBoosters& GetSelected() const { return selected; }

private:
    App* app = nullptr;
    SelectedBoosters selected;
    const BoosterMeta* buying = nullptr;
    std::vector<Ref<BoosterSlot>> slots;
};
