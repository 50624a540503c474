#pragma once
#include <array>
#include <functional>
#include <memory>
#include "level/view/BoardGround.h"
#include "level/view/TournamentItemCollectedFxView.h"
#include "match3/board/GameCore.h"

// Draws the board. After each logic frame it compares every piece, layer and ground with what is shown, and updates the
// differences. The messages of the level (Visual) only say how something changes: a fall, a burst, a flight. A change without a
// message simply appears, and the level never waits for what is drawn.
class BoardView : public Component, public BoardViews {
public:
    BoardView();
    ~BoardView() override;
    void Open(GameCore& newCore);
    void Close(); // stops all movement, because the level is about to end
    void Show(const Visual& visual) override;
    void OnLateUpdate() override;

    void HideHandArrows(); // call it when the hand trick was used or cancelled
    // Hides the hand and its arrows until the hand swaps two pieces. Tutorials call this, because they show a hand of their own.
    void HideHand();
    // Debug texts over cells and pieces. They are switched on in the template or on the developers' page (F1).
    bool DebugCellVisualizer = false, DebugChipVisualizer = false;
    FIELDS(DebugCellVisualizer, DebugChipVisualizer)
    std::function<void(const Visual&)> onFlight; // called when something flies to the cards beside the board
    SceneObject* ViewOf(const Chip& chip) const; // null if it isn't shown
    SceneObject* SelectionMark() const;          // null if nothing is selected
    bool IsMoving() const;                       // whether any piece is moving, growing or shrinking
    const ResourceManager& Effects() const { return *effects; }

private:
    // ---- pieces
    struct Step { // one movement from a cell to another
        // enters: a new piece grows while it slides onto the board; sinks: into a teleport; emerges: out of a teleport.
        enum class Motion { even, faster, enters, smooth, jumps, thereAndBack, sinks, emerges } motion;
        Vec2 from, to;
        float start, end;
        bool isAbove = false; // drawn above the pieces that stay in place
    };
    struct LayerView {
        int number = 0; // number of the drawn layer
        Looks* looks = nullptr;
        float leaves = -1; // when it began to shrink; −1: it stays
    };
    struct PieceView {
        int number = 0; // number of the drawn piece
        SceneObject* object = nullptr;
        std::vector<LayerView> layers;
        std::vector<Step> steps;
        Vec2 rests;                                 // where the piece is when it has no steps
        float grows = -1, leaves = -1, landed = -1; // when it began to grow, began to shrink, or landed; −1: not happening now
        bool isNew = false, isSeen = false;         // isNew: the piece is still falling onto the board from outside
        LayerView* Find(int layer) {
            auto found = std::ranges::find(layers, layer, &LayerView::number);
            return found == layers.end() ? nullptr : &*found;
        }
    };
    struct Pose { // how a piece is drawn in this frame
        Vec2 place, scale{1, 1};
        bool isAbove = false;      // above the pieces that stay in place
        bool isBehindEdge = false; // masks hide the part of it that is outside the board or inside a teleport
    };
    PieceView* Find(int number);
    const Chip* ChipAt(Point pos) const;        // null if there is none
    static Vec2 MiddleOf(const Visual& visual); // the point between the two cells of `visual`
    LayerView* LayerOf(const Visual& visual);   // null if it isn't shown
    PieceView& Add(const Chip& chip);
    void Follow(PieceView& view, const Chip& chip); // updates the piece's layers and their looks
    void FollowPieces();
    void FollowDebugTexts(); // in DebugVisualizers.cpp
    bool hasDebugTexts = false;
    void Travel(int number, Step::Motion motion, Point from, Point to, int frames, float ahead = 0);
    void Teleport(const Visual& visual);
    void Rest(PieceView& view, Point pos);
    static Point PlaceOf(const PieceView& view); // the cell in which the piece is drawn now
    void Leave(PieceView* view);                 // lets the piece shrink; does nothing if `view` is null or shrinking
    void Grow(Point pos, float delay = 0);       // lets the piece in this cell grow from nothing
    void Squash(int number);                     // squashes the piece as if it had just landed
    Pose PoseOn(const Step& step) const;
    Pose FollowSteps(PieceView& view); // removes the steps that are over
    bool Place(PieceView& view);       // moves the piece to its current place; false if it has disappeared

    // ---- messages about pieces and their layers
    void ShowFall(const Visual& visual);
    void ShowBorn(const Visual& visual);
    void ShowSwap(const Visual& visual);
    void ShowAnimalStep(const Visual& visual, Step::Motion motion);
    void ShowFoxEnterDen(const Visual& visual);
    void ShowShuffle(const Visual& visual);
    void ShowMerge(const Visual& visual);
    void FlyIntoBonus(PieceView& view, const Visual& merge);
    void FlyCopyIntoBonus(const PieceView& view, const Visual& merge);
    void ShowReplaced(const Visual& visual);
    void ShowWeakened(const Visual& visual);
    void ShowDestroyed(const Visual& visual);
    void ShowOpenSack(const Visual& visual);
    void ShowShake(const Visual& visual);

    // ---- effects
    struct Flight {
        Ref<ReusableFx> rocket, fuze;
        std::array<Vec2, 4> through;
        float start, end;
    };
    ReusableFx& Effect(const std::string& path, Vec3 place, const std::string& piece = "");
    void Burst(const std::string& effect, Point pos, const std::string& piece = "");
    void Burst(const std::string& effect, Vec2 place, const std::string& piece = "");
    void ShowBlast(const Visual& visual);
    void ShowJam(const Visual& visual);
    // Shows a key, a paw or a feather that flies to the piece that takes it, and then plays `effect` there. `mouth` is the
    // distance from the middle of the picture to the key, paw or feather in it.
    void FlyMark(const Visual& visual, const char* picture, Vec2 mouth, const std::string& effect);
    void ShowScore(const Visual& visual);
    void ShowBeam(const Visual& visual);
    void ShowRocket(const Visual& visual);
    SceneObject& ShowTool(TrickId trick, Point pos);
    void Strike(const Visual& visual);
    void AimHand(const Visual& visual);
    void SwapByHand(const Visual& visual);
    void ReleaseHand(float seconds);
    void ShowHint(const Visual* visual);
    void ShowSelection(Point pos);
    void FlyRockets();

    float Seconds(int frames) const { return static_cast<float>(frames) * 0.03f; }
    float FrameStart() const { return Seconds(core->Frame()); }
    GameCore* core = nullptr;
    // The board's time in seconds, for the movements of pieces and rockets. It also advances between logic frames.
    float now = 0;
    // Time in seconds that also runs while a banner stops the board. Used only for effects, such as growing and shrinking.
    float clock = 0;
    int followed = -1;                              // the last logic frame that was compared with what is shown
    std::vector<std::unique_ptr<PieceView>> pieces; // by number of the piece; null if it isn't shown
    std::vector<int> shown;                         // numbers of the pieces that are shown
    std::vector<Flight> rockets;
    std::vector<Ref<TournamentItemCollectedFxView>> scores;
    std::unique_ptr<ResourceManager> effects;
    std::unique_ptr<BoardGround> ground;
    Ref<ReusableFx> hint, selection, handArrows;
    Ref<SceneObject> hand; // the hand of the hand trick, which holds a piece
    float blastEnds = 0;   // until this time (see `clock`), pieces burst with a smaller effect
};
