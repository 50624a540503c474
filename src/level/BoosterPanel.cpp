#include "level/BoosterPanel.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/TownCommands.h"
#include "foundation/time/TimeFormat.h"
#include "player/gamedata/Boosters.h"
#include "player/state/Player.h"
#include "ui/App.h"
#include "ui/events/UIEvents.h"
#include "ui/nls/TextId.h"
#include "ui/screens/CommonPopup.h"
#include "ui/services/Shop.h"

void BoosterSlot::Initialize(const BoosterMeta& newMeta, App& newApp, SelectedBoosters& newSelected) {
    meta = &newMeta;
    app = &newApp;
    selected = &newSelected;
    btn->onClick.Add(this, [this] { OnClick(); });
    const ItemMeta& item = ItemMetas::Get(meta->itemId);
    icon->sprite = ResourcesHelper::LoadSprite(item.iconPath);
    app->player().items.GetReactive(item.itemId).Subscribe(this, [this](int) { InitState(); }); // a purchase may arrive at any time
}

bool BoosterSlot::IsUnlimited() const { return app->player().items.IsInfinite(meta->itemId); }

void BoosterSlot::InitState() {
    isUnlocked = BoosterHelper::IsBoosterUnlocked(*app->model, app->player(), meta->boosterId);
    const int count = app->player().items.GetItemCount(meta->itemId);
    const bool isUnlimited = isUnlocked && IsUnlimited();
    if (isUnlimited && !selected->IsBoosterSelected(meta->boosterId)) selected->SelectBooster(meta->boosterId);
    const bool isChosen = selected->IsBoosterSelected(meta->boosterId);
    btn->interactable = !isUnlimited;
    icon->grey = !isUnlocked;
    btn->SetSprite(ResourcesHelper::LoadSprite(isChosen ? "slot-chosen" : "slot"));
    badge->object->SetActive(isUnlocked);
    badge->sprite = ResourcesHelper::LoadSprite(isUnlimited ? "badge"
                                                : isChosen  ? "badge-chosen"
                                                : count > 0 ? "badge"
                                                            : "button-round-plus");
    badge->GetRectTransform().SetSizeDelta({isUnlimited ? 132.0f : 72.0f, 72});
    countTxt->SetText(!isChosen && count > 0 ? std::to_string(count) : "");
    if (isUnlimited) {
        UpdateTimer();
        if (!std::exchange(ticks, true)) InvokeRepeating(1, 1, [this] { UpdateTimer(); });
    }
}
void BoosterSlot::UpdateTimer() {
    if (!ticks && !IsUnlimited()) return;
    const int64_t left = app->player().items.GetSecondsOfRemainUnlimited(meta->itemId);
    if (left > 0) return countTxt->SetText(TimeFormatUtils::SecondsDurationToFormatHourMinSecOrMinSec(left));
    if (!std::exchange(ticks, false)) return;
    StopAll(); // the free time is over: deselect the booster if the player owns none
    if (app->player().items.GetItemCount(meta->itemId) < 1) selected->DeselectBooster(meta->boosterId);
    InitState();
}

void BoosterSlot::OnClick() {
    UIEventManager::OnEvent(BoosterClickedEvent(!isUnlocked));
    if (!isUnlocked) return ShowHint(TextId::popup_building_available_text_continue_playing, 2.5f);
    if (selected->IsBoosterSelected(meta->boosterId)) selected->DeselectBooster(meta->boosterId);
    else if (app->player().items.GetItemCount(meta->itemId) > 0) selected->SelectBooster(meta->boosterId);
    else return onBuyBooster(*meta);
    InitState();
}

// Shows the hint to the right of the slot. There it covers only boosters that aren't available yet, but no goals or prizes. In a
// narrow window there is only room below the slot.
void BoosterSlot::ShowHint(const TextId0& text, float seconds) {
    const bool isWide = transform->Root().GetRectTransform().Size().x > 1700;
    hintPlace->SetAnchoredPosition(isWide ? Vec2{110, 8} : Vec2{0, -66});
    ShowBubble(*hintPlace, isWide ? TooltipArrowDirection::Left : TooltipArrowDirection::TopLeft, text, seconds);
}
bool BoosterSlot::MaybeIntroduce(int levelNum) {
    const PlayerTutorial& tutorial = app->player().tutorial;
    const struct {
        BoosterId id;
        int levelNum;
        bool isNew;
        const TextId0& text;
    } hints[] = {{BoosterId::BOMB, 4, tutorial.bombOpening, TextId::popup_building_available_text_bomb},
                 {BoosterId::ROCKET, 6, tutorial.rocketOpening, TextId::popup_building_available_text_rocket},
                 {BoosterId::LIGHTNING, 8, tutorial.rainbowOpening, TextId::popup_building_available_text_rainbow}};
    for (auto& hint : hints) {
        if (hint.id != meta->boosterId || hint.levelNum != levelNum || !hint.isNew) continue;
        app->commands->CheckAndExecute(MarkTutorForOpenCommand{hint.id, false});
        ShowHint(hint.text, 5);
        return true;
    }
    return false;
}

// ---- the panel

void BoosterPanel::Initialize(App& newApp) {
    app = &newApp;
    slotTemplate->object->SetActive(false);
    for (BoosterId id : {BoosterId::BOMB, BoosterId::ROCKET, BoosterId::LIGHTNING, BoosterId::LINE})
        for (auto& meta : app->model->boosters.GetAllMetas()) {
            if (meta.boosterId != id) continue;
            SceneObject& copy = slotTemplate->object->Copy(slotTemplate->transform->Parent());
            copy.SetActive(true);
            auto& slot = copy.Need<BoosterSlot>();
            slot.Initialize(meta, *app, selected);
            slot.onBuyBooster.Add(this, [this](const BoosterMeta& wanted) {
                buying = &wanted;
                onBuy(wanted);
            });
            slots.push_back(slot);
        }
}
void BoosterPanel::Sell(const BoosterMeta& booster, BasePopup& popup) const {
    const ItemId item = ItemIdTools::ParseOrFail(booster.itemId);
    CommonPopup* sale = app->Get<Shop>().CreateBuyBoosters(*app, item, booster.shopOffer, booster.descriptionTextId);
    if (sale) popup.GoIn(*sale);
}
void BoosterPanel::ShowNewBooster(int levelNum) {
    for (auto& slot : slots)
        if (slot->MaybeIntroduce(levelNum)) return;
}
void BoosterPanel::UpdateSlots() {
    if (buying && app->player().items.GetItemCount(buying->itemId) > 0) selected.SelectBooster(buying->boosterId);
    buying = nullptr;
    for (auto& slot : slots) slot->InitState();
}
