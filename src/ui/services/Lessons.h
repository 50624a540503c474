#pragma once

// Lessons beside those of the campaign's own levels.
struct TutorialModule {
    virtual ~TutorialModule() = default;
    virtual bool IsBusy() const { return false; }       // one runs: that of the level itself stays away
};
