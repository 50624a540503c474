#include "town/buildings/BuildingPopups.h"
#include "commands/core/CommandContext.h"
#include "commands/core/CommandsOldModule.h"
#include "commands/families/Settings.h"
#include "engine/ui/Slider.h"
#include "foundation/EvtType.h"
#include "foundation/Requirements.h"
#include "player/rewards/MaterialRewards.h"
#include "player/state/Constants.h"
#include "ui/App.h"
#include "ui/nls/LocalizedText.h"
#include "ui/nls/TextId.h"
#include "ui/screens/Templates.h"
#include "ui/sound/Sounds.h"
#include "ui/widgets/ExtraPanel.h"

// Returns the name of the building's picture. It contains "hotel" if the key of the building's title is "building.hotel.title".
std::string HouseLook(const BuildingMeta& meta, BuildingState state) {
    const size_t from = meta.titleTextId.find('.') + 1, to = meta.titleTextId.rfind('.');
    return fmt::format("town-{}-{}-{}", TownInfos::GetTownByBuildingIdOrFail(meta.id).id, meta.titleTextId.substr(from, to - from),
                       EnumName(state));
}

// ---- a restored house

BuildingAvailablePopup& BuildingAvailablePopup::Init(App& newApp, int buildingId, std::shared_ptr<const LevelStructure> newLevel,
                                                     ExtraPanelProvider* extraPanelProvider) {
    Fill(newApp, buildingId, std::move(newLevel));
    const bool bringsCoupons = app->player().roomDecors.HasAnyActiveRoom() && level->HardnessType != LevelHardnessType::TUTOR;
    const bool isDouble = bringsCoupons && app->game->events.GetFirstActive(EvtType::happyTimes, app->player(), ServerTime::GetUtcNow());
    decorCoupons->SetActive(bringsCoupons && !isDouble);
    decorCoupons2x->SetActive(isDouble);
    if (extraPanelProvider)
        TryToOpen([&] { // if the panel fails, the popup opens without it
            if (auto* panel = extraPanelProvider->CreateExtraPanel(*extraLeftPanelContainer)) panel->SetPopup(*this);
        });
    return *this;
}

// ---- a broken house

void BuildingBrokenMaterialSlot::Init(int have, const ItemAndCount& need, std::function<void()> onSearch) {
    isComplete = have >= need.count;
    mainBtn->onClick.Add(this, Sounds::PlayClick);
    mainBtn->onClick.Add(this, std::move(onSearch));
    mainBtn->SetEnabled(!isComplete);
    iconCanvasGroup->alpha = isComplete ? Constants::CompletedMaterialSlotAlpha : Constants::IncompletedMaterialSlotAlpha;
    icon->sprite = ResourcesHelper::LoadSprite(ItemMetas::Get(need.itemId).iconPath);
    countTxt->SetText(fmt::format("{}/{}", std::min(have, need.count), need.count));
    if (!isComplete) countTxt->SetLook("missing count");
    checkIcon->SetActive(isComplete);
}
void BuildingBrokenMaterialSlot::ActivateSlot(bool isActive) {
    mainBtn->SetInteractable(isActive);
    arrowContainer->SetActive(isActive);
    object->GetOrAdd<CanvasGroup>().alpha = isActive ? 1 : 0.3f;
}
void BuildingBrokenMaterialSlot::PlayNotAvailableAnim() {
    cardGlow->SetActive(true);
    Tweens::NewSequence(this)
        .Append(Tweens::Rotate(transform, 2, 0.05f))
        .Append(Tweens::Rotate(transform, -2, 0.1f))
        .Append(Tweens::Rotate(transform, 1, 0.1f))
        .Append(Tweens::Rotate(transform, 0, 0.1f));
}

BuildingBrokenPopup& BuildingBrokenPopup::Init(App& newApp, int newBuildingId) {
    app = &newApp;
    buildingId = newBuildingId;
    for (auto& button : {closeBtn, Ref<Btn>(blackVeil)}) button->onClick.Add(this, [this] { HideAndClose(); });
    info->onClick.Add(this, [this] { onInfo(); });

    const BuildingMeta* meta = app->model->buildings.GetMetaById(buildingId);
    if (!meta) throw InvalidOperationError(fmt::format("Building {} can't be restored", buildingId));
    const PlayerBuilding building = app->player().buildings.GetById(buildingId);
    LocalizedText::Of(*titleTxt).Initialize(meta->titleTextId);
    house->sprite = ResourcesHelper::LoadSprite(HouseLook(*meta, building.state));
    const int steps = static_cast<int>(meta->steps.size());
    disenchantedTimesTxt->object->SetActive(steps > 1);
    LocalizedText::Of(*disenchantedTimesTxt)
        .Initialize(UILocalizedTextData::WithReplaceConst(TextId::repair_house_popup_disenchanted_times.Key(), "{1}",
                                                          std::to_string(std::min(building.restoreStep + 1, steps)), "{2}",
                                                          std::to_string(steps)));
    FillSlots(MaterialRewards::CurrentStep(*meta, building));
    Initialized();
    return *this;
}

void BuildingBrokenPopup::FillSlots(const std::vector<ItemAndCount>& materials) {
    int available = 0, total = 0;
    for (size_t i = 0; i < materialSlots.size(); ++i) {
        materialSlots[i]->object->SetActive(i < materials.size());
        if (i >= materials.size()) continue;
        const ItemAndCount& need = materials[i];
        const int have = app->player().items.GetAmount(need.itemId);
        materialSlots[i]->Init(have, need, [this, item = need.itemId] { HideAndClose([this, item] { onSearchMaterial(item); }); });
        available += std::min(have, need.count);
        total += need.count;
    }
    const bool isAllThere = available == total;
    LocalizedText::Of(*descriptionTxt)
        .Initialize(isAllThere ? TextId::repair_house_description_full : TextId::repair_house_description_need_more);
    progressCountTxt->SetText(fmt::format("{}/{}", available, total));
    progressBar->SetValue(total == 0 ? 1 : static_cast<float>(available) / static_cast<float>(total));
    if (!isAllThere) { // grey but not disabled: a tap shows what is missing
        restoreBtn->TargetImage()->grey = true;
        restoreBtn->object->GetAllInChildren<Label>()[0]->SetLook("grey button");
    }
    restoreBtn->onClick.Add(this, [this, isAllThere] {
        if (isAllThere) HideAndClose([this] { onRestore(buildingId); });
        else HighlightMaterial();
    });
}

void BuildingBrokenPopup::Show(Callback onComplete) {
    MaybeExplainSearch(); // first, because the speaker replaces the picture of the house
    CommonPopup::Show(std::move(onComplete));
}

static void ShakeMissing(const std::vector<Ref<BuildingBrokenMaterialSlot>>& slots) {
    for (auto& slot : slots)
        if (slot->object->IsActive() && !slot->IsComplete()) slot->PlayNotAvailableAnim();
}

// Explains where to look for a material, the first time that one is missing.
void BuildingBrokenPopup::MaybeExplainSearch() {
    auto missing = std::ranges::find_if(materialSlots, [](auto& slot) { return slot->object->IsActive() && !slot->IsComplete(); });
    if (missing == materialSlots.end() || app->player().tutorial.MaterialSearchOpenedBefore) return;
    app->commandsOld->Execute(MarkMaterialSearchTutorialAsPassedCommand());
    for (auto& slot : materialSlots) slot->ActivateSlot(slot == *missing);
    // The speaker and the arrow at the missing material need the place of the house's picture and description.
    for (SceneObject* covered : {house->object, descriptionTxt->object}) covered->SetActive(false);
    dark->object->SetActive(true);
    dark->Init(TextId::tutor_search_materials_text);
    dark->AnimateCharThenText({});
    ShakeMissing(materialSlots);
}

void BuildingBrokenPopup::HighlightMaterial() {
    if (!flyText->IsPlayAnimNow) flyText->PlayFlyTextAnim({40, TextId::repair_house_description_needCollectMissing.GetText(), 1.5f});
    ShakeMissing(materialSlots);
}

// ---- a locked house

BuildingLockedPopup& BuildingLockedPopup::Init(App& app, int buildingId) {
    blackVeil->onClick.Add(this, [this] { HideAndClose(); });
    closeBtn->onClick.Add(this, [this] { HideAndClose(); });
    okBtn->onClick.Add(this, [this] { HideAndClose([this] { onGoToBroken(); }); });
    if (auto* meta = app.model->buildings.GetMetaById(buildingId)) LocalizedText::Of(*title).Initialize(meta->titleTextId);
    const PlayerBuilding* broken = app.player().buildings.GetFirstBroken(app.player().ActiveTownId());
    const BuildingMeta* target = broken ? app.model->buildings.GetMetaById(broken->id) : nullptr;
    Requirements::TrueOrFail(target, fmt::format("TargetHouse is null for buildingId:{}", buildingId));
    LocalizedText::Of(*description)
        .Initialize(UILocalizedTextData::WithReplaceTextId(TextId::locked_house_popup_text2.Key(), "{1}", target->titleTextId));
    house->sprite = ResourcesHelper::LoadSprite(HouseLook(*target, BuildingState::broken));
    Initialized();
    return *this;
}
