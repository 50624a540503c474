#pragma once
#include "engine/scene/Component.h"

struct App;

// A visit begins with the game, and anew when the clock leaps in its midst: the machine has slept, or somebody has set it.
// Each one takes back what wrong dates of earlier ones have done (commands/families/WrongDate.h).
class Visits : public Component {
public:
    void Begin(App& newApp);                            // once there is a player
    void OnUpdate() override;                           // in each frame, before rooms and events see the new date

private:
    void BeginNow();
    void Note();
    App* app = nullptr;
    int64_t clockWas = 0;                               // Unix milliseconds
    double timeWas = 0;                                 // of the game, in the same moment
};
