#pragma once
#include "ui/screens/Templates.h"
#include "ui/widgets/Btn.h"

struct App;

// On the map, for developers: the way into the level editor.
class TownCheatPane : public Component {
public:
    static constexpr UseTemplate useTemplate{"TownCheatPane"};
    Ref<Btn> levelEditor, replay, hide;
    FIELDS(levelEditor, replay, hide)
    void Init(App& app);
};
