#pragma once
#include "engine/draw/Label.h"

class GridCtl;

// One task of a quest: clear the obstacle at a certain tile, or `amount` obstacles of one kind. Checked when the map is set up.
struct QuestTask {
    std::optional<Vec2> at;
    std::string tile; // letter of the obstacles' kind
    int amount = 0;
    FIELDS(at, tile, amount)
    void Validate(const GridCtl& grid) const;
};

// A quest, shown as a card beside the map.
class Quest : public Component {
public:
    Ref<Label> title, text;
    std::vector<QuestTask> tasks;
    FIELDS(title, text, tasks)
    void Validate(const GridCtl& grid) const {
        for (auto& task : tasks) task.Validate(grid);
    }
};
