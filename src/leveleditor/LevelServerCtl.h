#pragma once
#include "leveleditor/LECore.h"
#include "leveleditor/LevelServerService.h"

class LEPanel;
class MessagePanel;
class ServerLoginPanel;
class ServerOpenLevelPanel;

// The editor's actions on the level server, with their error messages. This object outlives the editor's screen, so that an upload
// continues even during a test play.
class LevelServerCtl {
public:
    using Action = std::function<Task<>()>;
    std::function<void(LEPanel&)> showPanelFn; // usable only while the panels below exist
    Ref<MessagePanel> messagePanel;
    Ref<ServerLoginPanel> serverLoginPanel;
    Ref<ServerOpenLevelPanel> serverOpenLevelPanel;
    void OnScreen(); // call when a new screen has opened

    // Runs `action`. If a login is needed, shows the login form, and then runs `afterLogin`, or `action` again if there is none. Other
    // errors are shown as a message.
    Task<> WrapAction(Action action, Action afterLogin = {});
    Task<> Open(); // opens the level browser
    // Saves a draft, one at a time. `replaces`: id of another draft that the designer has agreed to replace; 0: none.
    void Save(int replaces = 0);
    Task<> OpenLevel(LevelDto level);
    Task<> Step(int direction); // opens the previous or next level in the browser's list; one at a time
    LevelStructure LevelStructureFromDto(const LevelDataDto& level) const;
    void LogGameStatistics(const std::vector<GameStatsRow>& rows);
    std::optional<ProjectData> projectData;

private:
    Task<> CheckAndLoadProjectData();
    Task<> Save0(int replaces);
    struct OtherDraft {
        int id = 0;                          // 0: there is none
        std::optional<LevelDrawing> drawing; // empty: it can't be read
    };
    // Returns the designer's newest draft of this level on the server, unless it is the opened one or has the same content.
    Task<OtherDraft> FindOtherDraft(const LECore::Upload& upload) const;
    // Loads the level browser's list, so that the buttons `back` and `forward` of a test play work even if that browser was never opened.
    Task<> LoadList();
    bool isSaving = false, isStepping = false;
    std::optional<LECore::Upload> lost; // an upload without a reply: the server may still have stored it
    Owner background;                   // tasks that continue when the screen closes
};
