#pragma once

// Runs lessons that are written in code. The campaign's levels have lessons in their own files.
struct TutorialModule {
    virtual ~TutorialModule() = default;
    virtual bool IsBusy() const { return false; } // true: a lesson is running, so the level's own lesson doesn't start
};
