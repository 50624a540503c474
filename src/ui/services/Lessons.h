#pragma once

// Lessons beside those of the campaign's own levels.
struct TutorialModule {
    virtual ~TutorialModule() = default;
};
