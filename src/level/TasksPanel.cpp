#include "level/TasksPanel.h"
#include "engine/ui/Layout.h"
#include "ui/helpers/ResourcesHelper.h"
#include "ui/helpers/SceneHelpers.h"

void TasksPanel::Initialize(const std::vector<LevelGoal>& goals) {
    for (auto& slot : slots)
        if (slot) slot->object->Destroy();
    slots.clear();
    slotTemplate->object->SetActive(false);
    for (auto& goal : goals) {
        SceneObject& copy = slotTemplate->object->Copy(slotTemplate->transform->Parent());
        copy.SetActive(true);
        auto& slot = copy.Need<TaskSlot>();
        slot.icon->sprite =
            isLarge ? SpriteRef(FindLargeIcon(goal.GetTaskIconPath())) : ResourcesHelper::LoadSprite(goal.GetTaskIconPath());
        // Pictures of blockers fill a whole cell, those of pieces don't. So blockers are shown a little smaller.
        if (goal.Type != LevelTaskType::REMOVE_COLOR) slot.icon->transform->SetLocalScale(0.83f);
        slots.push_back(slot);
    }
    ShrinkToPlate();
    UpdateTaskProgress(goals);
}

void TasksPanel::ShrinkToPlate() {
    auto& row = slotTemplate->transform->Parent()->GetRectTransform();
    Layout::RebuildNow(row);
    const float room = row.Size().x, wanted = row.object->Need<LineLayout>().sizes[0].preferred;
    if (wanted <= room) return;
    row.SetSizeAlong(0, wanted);
    row.SetLocalScale(room / wanted);
}

void TasksPanel::UpdateTaskProgress(const std::vector<LevelGoal>& goals) {
    for (size_t i = 0; i < slots.size() && i < goals.size(); ++i) {
        const LevelGoal& goal = goals[i];
        const bool isComplete = goal.IsComplete() && (amount != Amount::left || goal.IsVisualComplete());
        TaskSlot& slot = *slots[i];
        if (slot.checkMark) slot.checkMark->SetActive(isComplete);
        if (slot.openMark) slot.openMark->SetActive(!isComplete);
        if (!slot.count) continue;
        if (amount == Amount::left && !isLarge && !goal.NeedAmountDigitInUI()) // without a number the picture is centred
            slot.icon->GetRectTransform().SetAnchoredPosition({0, 0});
        slot.count->object->SetActive(amount == Amount::gathered || (amount == Amount::left && goal.NeedAmountDigitInUI() && !isComplete));
        // Webs and ivy spread, so there can be more of them now than at the start.
        const int all = std::max(goal.InitialAmount, goal.CurrentAmount), gathered = all - goal.CurrentAmount;
        if (amount == Amount::left) slot.count->SetText(std::to_string(goal.VisualAmount));
        else slot.count->SetText(fmt::format(fmt::runtime(isComplete ? "{}/{}" : "<color=#C92F57>{}</color>/{}"), gathered, all));
    }
}
