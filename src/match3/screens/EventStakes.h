#pragma once
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "match3/board/GameCore.h"

struct App;
struct BundleEventMeta;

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
    FIELDS(slotTemplate)

    void AddChests(App& newApp, const GameCore& core);
    void AddScores(App& newApp, const GameCore& core);  // and the chest of a first try
    bool Warn();                                        // false: there is nothing to lose, or the player knows
    bool HasWarned() const { return object->IsActive(); }

    // What a chest event gives for a level after so many attempts; empty: nothing.
    static std::string ChestPicture(const App& app, int attempts);

private:
    void Add(const std::string& picture, const std::string& count);
    App* app = nullptr;
    bool isEmpty = true;
};
