#pragma once
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "match3/board/GameCore.h"

struct App;
struct BundleEventMeta;

// The live events that give a chest for winning a level: a golden one at the first attempt, silver at the second, bronze at the third.
namespace ChestEvents {
constexpr int chests = 3;
// Returns the running events that give a chest if the player wins the level now. `attempts`: how often the player has lost it.
std::vector<const BundleEventMeta*> Giving(const App& app, int attempts);
// Copies the object `usual` and places the copy beside it. If the event has its own template with the same name as `usual`,
// copies that template instead. Of the copy's children, only the one named `part` is visible.
SceneObject& Show(const App& app, const BundleEventMeta& event, const SceneObject& usual, std::string_view part);
}

// The live event that gives a crown for winning this level now, at the first attempt; null if there is none.
const BundleEventMeta* FindCrownEvent(const App& app, int levelNum);

// The heart next to the button that gives up the level. It is visible only if giving up costs a life.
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

// "If you stop now, you lose this": what the player would lose in the running live events. A popup that can end the
// level shows it first.
class EventStakes : public Component {
public:
    Ref<StakeSlot> slotTemplate;
    Ref<SceneObject> confirmPopupIcon; // template for the chests that chest events would give
    FIELDS(slotTemplate, confirmPopupIcon)

    void AddChests(App& newApp, const GameCore& core);
    void AddScores(App& newApp, const GameCore& core); // also adds the next chest of the crown event, see FindCrownEvent
    bool Warn();                                       // false: there is nothing to lose, or it was shown already
    bool HasWarned() const { return object->IsActive(); }

private:
    void Add(const std::string& picture, const std::string& count);
    App* app = nullptr;
    bool isEmpty = true;
};
