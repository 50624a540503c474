#pragma once
#include "level/LevelPopup.h"
#include "player/gamedata/GameData.h"
#include "player/state/Buildings.h"
#include "ui/effects/FlyGroup.h"
#include "ui/screens/CommonPopup.h"
#include "ui/widgets/Btn.h"
#include "ui/widgets/SmallViews.h"

class Slider;
struct ExtraPanelProvider;

// A tap on a house opens one of these three popups, depending on the house's state.

// For a restored house: its next level.
class BuildingAvailablePopup : public LevelPopup {
public:
    static constexpr UseTemplate useTemplate{"BuildingAvailablePopup"};
    Ref<SceneObject> decorCoupons, decorCoupons2x; // shown if the level also gives coupons for the player's room
    Ref<Transform> extraLeftPanelContainer;
    FIELDS_ON(LevelPopup, decorCoupons, decorCoupons2x, extraLeftPanelContainer)

    BuildingAvailablePopup& Init(App& newApp, int buildingId, std::shared_ptr<const LevelStructure> level,
                                 ExtraPanelProvider* extraPanelProvider);
};

// One of the materials that a restoration step needs.
class BuildingBrokenMaterialSlot : public Component {
public:
    Ref<Btn> mainBtn;
    Ref<Image> icon;
    Ref<CanvasGroup> iconCanvasGroup;
    Ref<Label> countTxt;
    Ref<SceneObject> checkIcon, cardGlow, arrowContainer;
    FIELDS(mainBtn, icon, iconCanvasGroup, countTxt, checkIcon, cardGlow, arrowContainer)

    void Init(int have, const ItemAndCount& need, std::function<void()> onSearch);
    void ActivateSlot(bool isActive); // highlights this slot, or dims it while another one is explained
    void PlayNotAvailableAnim();
    bool IsComplete() const { return isComplete; }

private:
    bool isComplete = false;
};

// For a broken house: what it still needs, and the button that restores it.
class BuildingBrokenPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"BuildingBrokenPopup"};
    Ref<Btn> closeBtn, restoreBtn, info;
    Ref<Label> titleTxt, disenchantedTimesTxt, descriptionTxt, progressCountTxt;
    Ref<Image> house;
    std::vector<Ref<BuildingBrokenMaterialSlot>> materialSlots;
    Ref<Slider> progressBar;
    Ref<ComixPane> dark; // a character who explains how to search for materials; shown once
    Ref<FlyTextAnimator> flyText;
    FIELDS_ON(CommonPopup, closeBtn, restoreBtn, info, titleTxt, disenchantedTimesTxt, descriptionTxt, progressCountTxt, house,
              materialSlots, progressBar, dark, flyText)
    Listeners<ItemId> onSearchMaterial; // called once the popup has closed
    Listeners<int> onRestore;           // called once the popup has closed
    Listeners<> onInfo;

    BuildingBrokenPopup& Init(App& newApp, int newBuildingId);
    int BuildingId() const { return buildingId; }
    void Show(Callback onComplete = {}) override;

private:
    void FillSlots(const std::vector<ItemAndCount>& materials);
    void MaybeExplainSearch();
    void HighlightMaterial();
    App* app = nullptr;
    int buildingId = 0;
};

// For a locked house: another one must be restored first.
class BuildingLockedPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"BuildingLockedPopup"};
    Ref<Label> title, description;
    Ref<Image> house; // the house to restore first
    Ref<Btn> okBtn, closeBtn;
    FIELDS_ON(CommonPopup, title, description, house, okBtn, closeBtn)
    Listeners<> onGoToBroken; // called once the popup has closed

    BuildingLockedPopup& Init(App& app, int buildingId);
};

// Returns the name of a house's picture in the town, such as "town-1-hotel-broken".
std::string HouseLook(const BuildingMeta& meta, BuildingState state);
