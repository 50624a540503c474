#pragma once
#include "engine/scene/Component.h"
#include "leveldrawing/LEGrid.h"

// Shows the level that is being edited. Late in each frame it rebuilds only the cells that have changed.
class LEVisualFactory : public Component {
public:
    void OnLateUpdate() override;

private:
    void ShowCell(const LEGrid& grid, Point p);
    LEGrid shown;
    bool isTransparent = false;
    std::vector<Ref<SceneObject>> cells;
};

// A component of the editor's camera. It fits the board into the part of the screen beside the tools.
struct LECamera : Component {
    static constexpr float toolsWidth = 633; // pixels
    void OnUpdate() override;
};
