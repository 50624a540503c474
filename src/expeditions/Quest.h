#pragma once
#include "engine/draw/Label.h"

class GridCtl;

// What is to be cleared: the obstacle of one place, or some of a kind. Checked as the map is set up.
struct QuestTask {
    std::optional<Vec2> at;
    std::string tile;                                   // its letter
    int amount = 0;
    FIELDS(at, tile, amount)
    void Validate(const GridCtl& grid) const;
};

// A card beside the map.
class Quest : public Component {
public:
    Ref<Label> title, text;
    std::vector<QuestTask> tasks;
    FIELDS(title, text, tasks)
    void Validate(const GridCtl& grid) const {
        for (auto& task : tasks) task.Validate(grid);
    }
};
