#pragma once
#include "ui/screens/Templates.h"
#include "ui/widgets/Btn.h"

struct App;

// Developers' buttons on the map. One of them opens the level editor.
class TownCheatPane : public Component {
public:
    static constexpr UseTemplate useTemplate{"TownCheatPane"};
    Ref<Btn> levelEditor, replay, hide;
    FIELDS(levelEditor, replay, hide)
    void Init(App& app);
};
