#pragma once
#include "engine/scene/Component.h"

struct App;

// A visit begins with the game, and anew when the clock leaps in its midst: the machine has slept, or somebody has set it.
//
// Nothing tells that a date is wrong but the next one. If the visits before and after one agree, and the one between lies outside
// them, its date was wrong, and what that date alone has changed is taken back. So each visit keeps how it found the player.
class Visits : public Component {
public:
    void Begin(App& newApp);                            // once there is a player

private:
    void BeginNow();
    void Note();
    void UndoWrongDate(int64_t now);
    void KeepPlayer(int64_t now) const;
    App* app = nullptr;
    int64_t clockWas = 0;                               // Unix milliseconds
    double timeWas = 0;                                 // of the game, in the same moment
};
