#pragma once
#include <functional>

class UITaskManager;
struct App;

struct AdmModule {
    static inline bool isDeveloperRun = false; // every player may open the developers' tools (./run --developer, tests)
    static inline bool isEditorRun = false;    // set by ./run --editor 212: the game starts in the level editor
    static inline int editorLevel = 0;
    virtual ~AdmModule() = default;
    virtual bool IsAdm() const { return isDeveloperRun; } // whether this player may open the developers' tools
};
class Transform;

struct DevConsole {
    virtual ~DevConsole() = default;
    // Opens the console in the task queue of the calling screen. The two callbacks run after changes that make the town out of date:
    // one refreshes it, the other rebuilds it.
    virtual void Open(App&, UITaskManager&, std::function<void()> /*updateTown*/, std::function<void()> /*updateTownFull*/) {}
    virtual void AddCheatPane(App&, Transform& /*town*/) {} // adds a button for the level editor, if this build has the editor
};
struct AbTestModule {
    virtual ~AbTestModule() = default;
    virtual bool CanActivateHourCompetition() const { return false; }
    virtual bool CanActivateWoodenLives() const { return false; }
    virtual bool IsShowIgAds() const { return false; } // whether levels offer video ads
};
