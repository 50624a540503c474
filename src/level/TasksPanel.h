#pragma once
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "match3/mechanics/LevelTasks.h"

// One goal: its picture, and how much of it is left or already collected.
struct TaskSlot : Component {
    Ref<Image> icon;
    Optional<Label> count;
    Optional<SceneObject> checkMark, openMark; // checkMark: visible once the goal is reached; openMark: before that
    FIELDS(icon, count, checkMark, openMark)
};

// The goals of a level, in their order, side by side or one below the other as the template lays them out.
class TasksPanel : public Component {
public:
    enum class Amount { left, gathered, none }; // "18", "12/30", or only the marks
    Amount amount = Amount::left;
    bool isLarge = false;       // shows large pictures
    Ref<TaskSlot> slotTemplate; // hidden; its copies are added beside it
    FIELDS(amount, isLarge, slotTemplate)

    void Initialize(const std::vector<LevelGoal>& goals);
    void UpdateTaskProgress(const std::vector<LevelGoal>& goals);
    TaskSlot& Slot(size_t goal) const { return *slots.at(goal); }
    size_t Count() const { return slots.size(); }

private:
    void ShrinkToPlate(); // makes the row of goals smaller if it is too wide for its plate
    std::vector<Ref<TaskSlot>> slots;
};
ENUM_NAMES(TasksPanel::Amount, left, gathered, none)
