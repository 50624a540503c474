#pragma once

class GameCore;
struct App;

// Lessons beside those of the campaign's own levels.
struct TutorialModule {
    virtual ~TutorialModule() = default;
    virtual bool StartLesson(App&, GameCore&) { return false; }     // as a level begins; true: its own stays away
};
