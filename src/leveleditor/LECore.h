#pragma once
#include <memory>
#include "drawing/History.h"
#include "drawing/Tools.h"
#include "engine/Listeners.h"
#include "leveleditor/LEGameStats.h"

struct App;

// The level being drawn. It stays while somebody tries it, and what a frame has shown of it is on the disk: whatever ends the
// program, the next start brings it back.
class LECore {
public:
    explicit LECore(App& app);
    ~LECore();
    LECore(const LECore&) = delete;
    static LECore& Instance();                          // throws when there is none

    // ---- what is drawn
    LevelDrawing drawing;
    LEHistory history;
    LEInputManager InputManager;
    bool transparency = false;
    std::vector<GameStatsRow> gameStats;                // of this run
    LevelStructure& Settings() { return drawing.Settings; }
    int Number() const { return drawing.Settings.LevelId; }

    void AddInputAction() { history.AddInputAction(drawing.Grid); }
    void InputHistoryStepBack();
    void InputHistoryStepForward();
    void ClearLvl();                                    // the board alone; no step of its own
    void Changed() { isStale = true; }                  // the settings, by a panel

    // ---- levels. What is opened is shown as it is stored; what was drawn of it and not saved is one step back. When the program
    // begins it is the other way round.
    void Start();                                       // the last drawing, or the level that the command line names
    void OpenNumber(int number);                        // of the campaign
    void OpenLevel(const LevelStructure& level);
    void NewLevel();
    Listeners<> onOpened;                               // the panels show something else
    bool IsSaved() const { return isSaved; }
    int OpenedCount() const { return openedCount; }     // so many levels have been shown: an answer may come to another one
    void OnUploaded(int id);                            // it is the level server's draft

    // ---- saving
    std::string Replaces() const;                       // a level of the campaign that would go; empty: none
    void SaveText();                                    // into the campaign
    void Save();                                        // a copy for this machine

    // ---- trying it
    void Play();                                        // throws what it can't be built for
    void OnPlayed(std::shared_ptr<const LevelStructure> level, std::shared_ptr<const GameStatistics> statistics);
    void TakeResult();                                  // of the last test play, once its board has gone

    void Update(const LEPointer& pointer);
    void Keep();                                        // writes the drawing down, if it has changed

private:
    struct Source {
        int number = 0;                                 // 0: a new level
        bool isText = false;                            // it was read from the campaign's text
    };
    void Show(LevelDrawing stored, Source from);
    std::string DrawingFile(int number) const;
    std::optional<LevelDrawing> Kept(int number) const;

    App& app;
    Source source;
    bool isStale = false, isSaved = true;
    int openedCount = 0;
    LEGrid keptGrid;
    std::shared_ptr<const LevelStructure> played;
    std::shared_ptr<const GameStatistics> result;
};

// Where the campaign's texts lie on this machine.
namespace CampaignText {
std::string PathOf(int number);
std::string Read(int number);                           // empty: there is none
}
