#pragma once
#include <memory>
#include "drawing/History.h"
#include "drawing/Tools.h"
#include "engine/Listeners.h"
#include "leveleditor/LEGameStats.h"

struct App;

// What nobody has saved yet of a level: the drawing that was seen last, and others that an undo or another level has put aside.
struct KeptDrawing : LevelDrawing {
    bool isSaved = false;                               // the level server has this drawing
    std::vector<LevelDrawing> others;
    std::vector<LevelDrawing> Unsaved() const;          // the oldest first
    FIELDS_ON(LevelDrawing, isSaved, others)
};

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
    void OpenLevel(const LevelStructure& level, const std::string& place); // "copy", or the level server's stage: "draft", "production"
    void NewLevel();
    Listeners<> onOpened;                               // the panels show something else
    bool IsSaved() const { return isSaved; }
    bool UndoLeadsAway() const { return history.LeadsToAnother() || LeadsBack(); }           // to another drawing
    std::string Origin() const;                         // where it comes from: "campaign", "from draft 7"; empty: it is new
    std::string TakeTrouble() { return std::exchange(trouble, {}); }           // what went wrong while no screen was there
    void SetTrouble(const std::string& what) { trouble = what; }

    // A level on its way to the server. The designer may draw on, or open another one, before the answer comes.
    struct Upload {
        LevelStructure level;
        int openedCount = 0, changes = 0;
    };
    Upload StartUpload();
    bool IsOpen(const Upload& upload) const { return upload.openedCount == openedCount; }
    // The level has become a draft on the level server.
    void OnUploaded(const Upload& upload, int id, std::optional<LevelDrawing> replaced = {});

    // ---- saving, into the campaign or as a copy. What would go is told first, and is one undo away then.
    static constexpr const char* takesPlace = "This drawing would take its place. Undo brings it back.";
    std::string TextReplaces() const;                   // empty: nothing would go
    std::string CopyReplaces() const;
    void SaveText();
    void SaveCopy();

    // ---- trying it
    void Play();                                        // throws what it can't be built for
    // `place` is where the level lies that a test play has led on to; empty: it came from the game itself.
    void OnPlayed(std::shared_ptr<const LevelStructure> level, const std::string& place, std::shared_ptr<const GameStatistics> statistics);
    void TakeResult();                                  // of the last test play, once its board has gone

    void Update(const LEPointer& pointer);
    void Keep();                                        // writes the drawing down, if it has changed

private:
    struct Source {
        std::string place = "campaign";
        int number = 0, group = 0;                      // 0: a new level; the group counts on the server
        bool IsCampaign() const { return place == "campaign"; }
        std::string Name() const;                       // "48", "copy-48", "draft-48-1"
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
    void Replace(const Source& there, std::optional<LevelDrawing> stored);                      // the drawing will lie there
    void MoveTo(Source to, const std::optional<std::string>& formerText);                       // the drawing was saved there
    void FollowText();

    // Nothing was drawn since another level has taken the place of an unsaved one.
    bool LeadsBack() const { return isSaved && leftBehind && history.Index() == 0; }

    App& app;
    Source source;
    std::optional<Source> leftBehind;                   // what lay on the screen before, and wasn't saved
    bool isStale = false, isSaved = true;
    int openedCount = 0, changes = 0, updates = 0;
    LEGrid keptGrid;
    std::string trouble, seenText;                      // seenText: of the level's file
    std::shared_ptr<const LevelStructure> played;
    std::shared_ptr<const GameStatistics> result;
};

// Where the campaign's texts lie on this machine.
namespace CampaignText {
std::string PathOf(int number);
std::string NameOf(int number);                         // "48.level"
std::string Read(int number);                           // empty: there is none
}
