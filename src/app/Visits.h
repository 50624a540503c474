#pragma once
#include "engine/scene/Component.h"

struct App;

// A visit begins when the game starts. Another one begins whenever the clock jumps during the game, because the machine has slept or
// somebody has set the clock.
class Visits : public Component {
public:
    void Begin(App& newApp); // call it as soon as a player is loaded
    // Begins a new visit if the clock has jumped. Runs in each frame, before rooms and events see the new date.
    void OnUpdate() override;

private:
    void BeginNow();
    void Note();
    App* app = nullptr;
    int64_t clockWas = 0; // Unix milliseconds
    double timeWas = 0;   // the game's own clock at the same moment
};
