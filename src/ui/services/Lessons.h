#pragma once

// Lessons beside those of the campaign's own levels.
struct TutorialModule {
    virtual ~TutorialModule() = default;
    virtual bool IsBusy() const { return false; }       // a lesson runs: the level's own one stays away
};
