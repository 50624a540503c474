#include "rooms/DecorSteps.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Image.h"
#include "foundation/CollectionUtils.h"
#include "foundation/Requirements.h"
#include "ui/nls/TextIdFn.h"

// ---- a step

void DecorStep::Validate() const {
    auto require = [this](bool isOk, const char* what) { Requirements::TrueOrFail(isOk, fmt::format("{}: {}", object->Path(), what)); };
    auto exists = [this](const auto& part, const char* name) {
        Requirements::RequireNotNull(part, fmt::format("{}: {} is null", object->Path(), name));
    };
    require(cost > 0, "Cost must be positive");
    require(decorVariants.size() == decorIcons.size(), "Inconsistent sizes decorVariants and decorIcons");
    require(std::ranges::all_of(decorVariants, [](auto& one) { return static_cast<bool>(one); }), "decorVariants has null object");
    require(std::ranges::all_of(decorIcons, [](auto& one) { return static_cast<bool>(one); }), "decorIcons has null object");
    exists(actionPos, "actionPos");
    exists(actionIcon, "actionIcon");
    exists(popupArrowPos, "popupArrowPos");
}

void DecorStep::Init(int newRoomDecorId, int newStepIdx, App& newApp) {
    app = &newApp;
    roomDecorId = newRoomDecorId;
    stepIdx = newStepIdx;
    for (auto& one : decorVariants) one->onClick.Add(this, [this] { onDecorVariantClicked(); });
}

void DecorStep::SetVariant(int newVariant, bool animate) {
    const int last = IsSimpleStep() ? 1 : static_cast<int>(decorVariants.size());
    variant = std::min(newVariant, last); // a newer version of the room may have fewer variants
    if (removeObject) removeObject->SetActive(variant == 0);
    for (auto& thing : since) thing->SetActive(variant != 0);
    for (int i = 0; i < static_cast<int>(decorVariants.size()); ++i) decorVariants[i]->object->SetActive(i + 1 == variant);
    if (animate && !IsSimpleStep()) decorVariants.at(variant - 1)->PlaySelectAnim(scaleAnim);
}

Task<> DecorStep::LoadOneByOne() const {
    std::vector<const Sprite*> pictures;
    for (const SpriteRef& icon : decorIcons) pictures.push_back(icon.sprite);
    for (const SpriteRenderer* part : object->GetAllInChildren<SpriteRenderer>(true))
        if (!Contains(pictures, part->sprite.sprite)) pictures.push_back(part->sprite.sprite);
    for (const Sprite* picture : pictures) {
        while (!picture->IsLoaded()) co_await NextFrame();
        co_await NextFrame();
    }
}
void DecorStep::UnloadHidden() const {
    if (variant == 0) return;
    auto unload = [](const SceneObject& object) {
        if (object.IsActive()) return;
        for (const SpriteRenderer* part : object.GetAllInChildren<SpriteRenderer>(true)) Atlas::Unload(*part->sprite.sprite);
    };
    if (removeObject) unload(*removeObject);
    for (auto& one : decorVariants) unload(*one->object);
}

void DecorStep::ShowPlaceholder(bool show) {
    if (placeholder) placeholder->SetActive(show);
}
void DecorStep::SetNoneState() {
    ShowPlaceholder(false);
    if (actionPopup && actionPopup->IsActiveAndEnabled()) actionPopup->HideIfNotHidden();
}
void DecorStep::SetAvailableState() {
    ShowPlaceholder(true);
    LoadPictures();
    if (!actionPopup) {
        actionPopup = Templates::Create<ActionPopup>();
        actionPopup->Init(*actionPos, *popupArrowPos, actionIcon, TextIdFn::RoomDecorRoomStepAction(roomDecorId, Name()), cost, *app);
        actionPopup->onSelected.Add(this, [this] { onSelected(); });
        actionPopup->onActionSuccess.Add(this, [this] { OnActionSuccess(); });
        actionPopup->onCancel.Add(this, [this] { onCancel(); });
    }
    actionPopup->ShowCircle();
}
void DecorStep::OnActionSuccess() {
    ShowPlaceholder(false);
    onActionSuccess();
}
void DecorStep::OnLateUpdate() {
    destructionAnim.ApplyPendingRun();
    finishAnim.ApplyPendingRun();
}

// ---- a list

const std::vector<DecorStep*>& DecorStepList::AllSteps() {
    if (allSteps) return *allSteps;
    allSteps.emplace();
    for (auto& entry : steps)
        if (auto* step = dynamic_cast<DecorStep*>(entry.get())) allSteps->push_back(step);
        else if (auto* group = dynamic_cast<DecorStepList*>(entry.get()))
            allSteps->insert(allSteps->end(), group->AllSteps().begin(), group->AllSteps().end());
    return *allSteps;
}

void DecorStepList::OnCreated() {
    for (DecorStep* step : AllSteps()) step->object->SetActive(true);
}
void DecorStepList::Init(std::function<const PlayerRoomDecor&()> provider, App& app) {
    playerRoomDecorProvider = std::move(provider);
    int index = 0;
    for (DecorStep* step : AllSteps()) {
        step->Init(playerRoomDecorProvider().id, index++, app);
        step->onSelected.Add(this, [this, step] {
            selectedStep = step;
            SetDecorStates();
        });
        step->onActionSuccess.Add(this, [this, step] {
            selectedStep = nullptr;
            onStepAction(*step);
        });
        step->onCancel.Add(this, [this] {
            selectedStep = nullptr;
            SetDecorStates();
        });
        step->onDecorVariantClicked.Add(this, [this, step] { onDecorVariantClicked(*step); });
    }
}

std::vector<int> DecorStepList::GetAvailableStepIndices() {
    const PlayerRoomDecor& room = playerRoomDecorProvider();
    for (auto& entry : steps) {
        std::vector<int> open;
        auto look = [&](DecorStep* step) {
            if (room.GetStepVariant(step->StepIdx()) == 0) open.push_back(step->StepIdx());
        };
        if (auto* step = dynamic_cast<DecorStep*>(entry.get())) look(step);
        else if (auto* group = dynamic_cast<DecorStepList*>(entry.get())) std::ranges::for_each(group->AllSteps(), look);
        if (!open.empty()) return open;
    }
    return {};
}

void DecorStepList::SetDecorStates() {
    const std::vector<int> available = GetAvailableStepIndices();
    for (DecorStep* step : AllSteps()) {
        const bool isAvailable = Contains(available, step->StepIdx());
        if (isAvailable && step == selectedStep) continue;
        if (isAvailable && !selectedStep) step->SetAvailableState();
        else step->SetNoneState();
    }
}
void DecorStepList::SetNoneDecorStates() {
    selectedStep = nullptr; // otherwise the selected step's popup would stay open
    for (DecorStep* step : AllSteps()) step->SetNoneState();
}
