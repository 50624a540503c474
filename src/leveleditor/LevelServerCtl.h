#pragma once
#include "leveleditor/LECore.h"
#include "leveleditor/LevelServerService.h"

class LEPanel;
class MessagePanel;
class ServerLoginPanel;
class ServerOpenLevelPanel;

// What the editor does with the level server, and what it says when that goes wrong. It outlives the screen: a level on its way to
// the server arrives even during a test play.
class LevelServerCtl {
public:
    using Action = std::function<Task<>()>;
    std::function<void(LEPanel&)> showPanelFn;          // as long as these panels are there
    Ref<MessagePanel> messagePanel;
    Ref<ServerLoginPanel> serverLoginPanel;
    Ref<ServerOpenLevelPanel> serverOpenLevelPanel;
    void OnScreen();                                    // a new one is there

    // Runs it. Without a login the form comes up, and then it runs again, or what is given for that; other troubles are told.
    Task<> WrapAction(Action action, Action afterLogin = {});
    Task<> Open();                                      // the browser
    void Save(int replaces = 0);                     // a draft, one at a time; it replaces another one only if the designer has said so
    Task<> OpenLevel(LevelDto level);
    Task<> Step(int way);                               // to the level before or behind in the browser's list; one at a time
    LevelStructure LevelStructureFromDto(const LevelDataDto& level) const;
    void LogGameStatistics(const std::vector<GameStatsRow>& rows);
    std::optional<ProjectData> projectData;

private:
    Task<> CheckAndLoadProjectData();
    Task<> Save0(int replaces);
    struct OtherDraft {
        int id = 0;                                     // 0: there is none
        std::optional<LevelDrawing> drawing;            // empty: it can't be read
    };
    Task<OtherDraft> FindOtherDraft(const LECore::Upload& upload) const;    // the designer's own, in that place, but not the one opened
    Task<> LoadList();                                  // for `back` and `forward`, before anybody has opened the browser
    bool isSaving = false, isStepping = false;
    std::optional<LECore::Upload> lost;                 // a draft whose answer hasn't come: it may have arrived all the same
    Owner background;                                   // what no screen ends
};
