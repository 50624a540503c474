#pragma once
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "match3/board/GameCore.h"

struct App;
struct BundleEventMeta;

// The live events that give a chest for a level: a golden one at the first try, silver at the second, bronze at the third.
namespace ChestEvents {
constexpr int chests = 3;
std::vector<const BundleEventMeta*> Giving(const App& app, int attempts);      // to who has lost the level so often
// Beside `usual`, a copy of it, or of what the event brings along under that name. Of what stands in there, only `part` is seen.
SceneObject& Show(const App& app, const BundleEventMeta& event, const SceneObject& usual, std::string_view part);
}

// The live event that gives a crown for winning this level now, at the first try; null: none does.
const BundleEventMeta* FindCrownEvent(const App& app, int levelNum);

// Beside the button that gives a level up: the heart that this costs, if it costs one.
struct HeartAtStake : Component {
    Ref<Image> left, right;
    FIELDS(left, right)
    void Init(const App& app, const GameCore& core);
};

struct StakeSlot : Component {
    Ref<Image> icon;
    Ref<Label> count;
    FIELDS(icon, count)
};

// "If you stop now, you lose this": what the live events of the day have at stake in a level. A question that can end the
// level shows it before it does.
class EventStakes : public Component {
public:
    Ref<StakeSlot> slotTemplate;
    Ref<SceneObject> confirmPopupIcon;                  // of a chest event
    FIELDS(slotTemplate, confirmPopupIcon)

    void AddChests(App& newApp, const GameCore& core);
    void AddScores(App& newApp, const GameCore& core);  // and the chest of a first try
    bool Warn();                                        // false: there is nothing to lose, or the player knows
    bool HasWarned() const { return object->IsActive(); }

private:
    void Add(const std::string& picture, const std::string& count);
    App* app = nullptr;
    bool isEmpty = true;
};
