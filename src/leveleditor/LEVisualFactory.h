#pragma once
#include "drawing/LEGrid.h"
#include "engine/scene/Component.h"

// Shows what is drawn. A cell is made anew in the frame after it changed, all others stay.
class LEVisualFactory : public Component {
public:
    void OnLateUpdate() override;

private:
    void ShowCell(const LEGrid& grid, Point p);
    LEGrid shown;
    bool isTransparent = false;
    std::vector<Ref<SceneObject>> cells;
};

// On the editor's camera: the board takes the two thirds of the screen beside the tools.
struct LECamera : Component {
    static constexpr float toolsWidth = 633;            // pixels
    void OnUpdate() override;
};
