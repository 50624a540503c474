#pragma once
#include <functional>

class UITaskManager;
struct App;

struct AdmModule {
    static inline bool isDeveloperRun = false;          // ./run --developer, and tests of the tools: everybody may
    static inline bool isEditorRun = false;             // ./run --editor 212: it begins in the level editor
    static inline int editorLevel = 0;
    virtual ~AdmModule() = default;
    virtual bool IsAdm() const { return isDeveloperRun; }      // may open the developers' tools
};
class Transform;

struct DevConsole {
    virtual ~DevConsole() = default;
    // Opens the console in the queue of the screen that asks for it. Its changes may need a refresh of the town, or a town made anew.
    virtual void Open(App&, UITaskManager&, std::function<void()> /*updateTown*/, std::function<void()> /*updateTownFull*/) {}
    virtual void AddCheatPane(App&, Transform& /*town*/) {}    // the way into the level editor, if there is one
};
struct AbTestModule {
    virtual ~AbTestModule() = default;
    virtual bool CanActivateHourCompetition() const { return false; }
    virtual bool CanActivateWoodenLives() const { return false; }
    virtual bool IsShowIgAds() const { return false; }  // levels offer films
};
