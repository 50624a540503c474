#pragma once
#include <memory>
#include "engine/Listeners.h"
#include "leveldrawing/History.h"
#include "leveldrawing/Tools.h"
#include "leveleditor/LEGameStats.h"

struct App;

// The drawings of one level as they are stored on disk: the one shown last, and unsaved ones that are no longer shown, but that
// the designer might want back.
struct KeptDrawing : LevelDrawing {
    bool isSaved = false; // the designer has saved this drawing; `others` are always unsaved ones
    std::vector<LevelDrawing> others;
    std::vector<LevelDrawing> Unsaved() const; // oldest first
    FIELDS_ON(LevelDrawing, isSaved, others)
};

// The level being drawn. It survives test plays, and every change is written to disk in the same frame: however the program ends, the next
// start restores it.
class LECore {
public:
    explicit LECore(App& app);
    ~LECore();
    LECore(const LECore&) = delete;
    static LECore& Instance(); // throws if there is none

    // ---- the drawing
    LevelDrawing drawing;
    LEHistory history;
    LEInputManager InputManager;
    bool transparency = false;
    std::vector<GameStatsRow> gameStats; // test plays since the program started
    LevelStructure& Settings() { return drawing.Settings; }
    int Number() const { return drawing.Settings.LevelId; }

    void AddInputAction() { history.AddInputAction(drawing.Grid); }
    void InputHistoryStepBack();
    void InputHistoryStepForward();
    void ClearLvl();                   // clears only the board; adds no undo step of its own
    void Changed() { isStale = true; } // call after a panel has changed the settings

    // ---- levels. Opening one shows it as it was saved, and undo shows its unsaved drawing. When the program starts, the unsaved
    // drawing is shown, and undo shows the saved level.
    void Start();                // opens the last drawing, or the level given on the command line
    void OpenNumber(int number); // a level of the campaign
    // `place`: "copy", or the stage on the level server: "draft", "production".
    void OpenLevel(const LevelStructure& level, const std::string& place);
    void NewLevel();
    Listeners<> onOpened; // called when the panels must show new values
    bool IsSaved() const { return isSaved; }
    bool UndoSwitchesDrawing() const { return history.UndoSwitchesDrawing() || LeadsBack(); } // the next undo brings another drawing
    // Where the level comes from: "campaign", "from draft 7"; empty if it is new.
    std::string Origin() const;
    std::string TakeTrouble() { return std::exchange(trouble, {}); } // an error that occurred while there was no screen to show it
    void SetTrouble(const std::string& what) { trouble = what; }

    // A level that is being sent to the server. Before the reply arrives, the designer may change the drawing or open another one.
    struct Upload {
        LevelStructure level;
        int openedCount = 0, changes = 0;
    };
    Upload StartUpload();
    bool IsOpen(const Upload& upload) const { return upload.openedCount == openedCount; }
    // Call when the level server has stored the level as a draft.
    void OnUploaded(const Upload& upload, int id, std::optional<LevelDrawing> replaced = {});

    // ---- saving, into the campaign or as a copy. TextReplaces and CopyReplaces return a warning if saving would overwrite
    // another drawing. After saving, one undo brings that drawing back.
    static constexpr const char* replacesDrawing = "This drawing would take its place. Undo brings it back.";
    std::string TextReplaces() const; // empty: nothing would be overwritten
    std::string CopyReplaces() const;
    void SaveText();
    void SaveCopy();
    // Returns what the message after saving must add, such as ", but it isn't finished: there is no goal"; empty if nothing is wrong.
    static std::string Unfinished(const LevelStructure& level, bool hasLesson);

    // ---- test plays
    void Play(); // throws the reason if the level can't be played
    // `level` is the level that was played last. If the designer has continued the test play with a level from the level server,
    // `place` is the stage of that level; otherwise it is empty.
    void OnPlayed(std::shared_ptr<const LevelStructure> level, const std::string& place, std::shared_ptr<const GameStatistics> statistics);
    void TakeResult(); // adds the last test play to gameStats; call when its board is closed

    void Update(const LEPointer& pointer);
    void Keep(); // writes the drawing to disk if it has changed

private:
    struct Source {
        std::string place = "campaign";
        int number = 0, group = 0; // number 0: a new level; group: its level group on the level server
        bool IsCampaign() const { return place == "campaign"; }
        std::string Name() const; // "48", "copy-48", "draft-48-1"
        static Source Of(const std::string& name);
        friend bool operator==(const Source&, const Source&) = default;
    };
    void Show(LevelDrawing stored, Source from);
    void Reopen(const Source& there);
    void ComeBack(Source from);
    bool TryTo(const std::string& what, const std::function<void()>& open);
    static std::string DrawingFile(const Source& of);
    static std::optional<KeptDrawing> Kept(const Source& of);
    void Write();
    // Adds everything that is stored at `there` to the undo history. Call it before this drawing takes that place.
    void Replace(const Source& there, std::optional<LevelDrawing> stored);
    // Makes `to` the source of this drawing. Call it after the drawing was saved there.
    void MoveTo(Source to, const std::optional<std::string>& formerText);
    void FollowText();

    // Whether undo returns to the level shown before: its drawing wasn't saved, and nothing has been drawn since then.
    bool LeadsBack() const { return isSaved && leftBehind && history.Index() == 0; }

    App& app;
    Source source;
    std::optional<Source> leftBehind; // the level shown before, if its drawing wasn't saved
    bool isStale = false, isSaved = true;
    int openedCount = 0, changes = 0, updates = 0;
    LEGrid keptGrid;
    std::string trouble, seenText; // seenText: content of the level's file when last checked
    std::shared_ptr<const LevelStructure> played;
    std::shared_ptr<const GameStatistics> result;
};

// The level files of the campaign on this machine.
namespace CampaignText {
std::string PathOf(int number);
std::string NameOf(int number); // "48.level"
std::string Read(int number);   // empty: there is no such file
}
