#pragma once
#include "leveleditor/LECore.h"
#include "leveleditor/LevelServerService.h"

class LEPanel;
class MessagePanel;
class ServerLoginPanel;
class ServerOpenLevelPanel;

// What the editor does with the level server, and what it says when that goes wrong.
class LevelServerCtl {
public:
    using Action = std::function<Task<>()>;
    std::function<void(LEPanel&)> showPanelFn;
    MessagePanel* messagePanel = nullptr;
    ServerLoginPanel* serverLoginPanel = nullptr;
    ServerOpenLevelPanel* serverOpenLevelPanel = nullptr;

    // Runs it. Without a login the form comes up, and then it runs again; other troubles are told.
    Task<> WrapAction(Action action);
    Task<> Open();                                      // the browser
    Task<> Save();                                      // a draft; one at a time
    Task<> OpenLevel(LevelDto level);
    Task<> Step(int way);                               // to the level before or behind in the browser's list; one at a time
    Task<ProjectData> GetProjectDataAsync();
    LevelStructure LevelStructureFromDto(const LevelDataDto& level) const;
    static Task<> LogGameStatistics(const std::vector<GameStatsRow>& rows);
    std::optional<ProjectData> projectData;

private:
    Task<> CheckAndLoadProjectData();
    Task<> Save0();
    bool isSaving = false, isStepping = false;
};
