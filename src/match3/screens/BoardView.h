#pragma once
#include <array>
#include <functional>
#include <memory>
#include "match3/board/GameCore.h"
#include "match3/screens/BoardGround.h"
#include "match3/screens/TournamentItemCollectedFxView.h"

// The board as the player sees it. The level is the truth: after each of its frames every piece, layer and ground is compared
// with what is shown, and follows. The words that the level sends only say how: a fall, a burst, a flight. What nobody says
// simply stands there, and nothing that is drawn can hold a game up.
class BoardView : public Component, public BoardViews {
public:
    BoardView();
    ~BoardView() override;
    void Open(GameCore& newCore);                       // shows the level that stands
    void Close();                                       // it is about to go: all stands still from now on
    void Tell(const Visual& visual) override;
    void OnLateUpdate() override;

    void HideHandArrows();                              // the hand has been put away
    void HideHand();                                    // with its arrows, until it moves: a lesson shows its own way
    // Texts over cells and pieces; for the template or the page behind F1.
    bool DebugCellVisualizer = false, DebugChipVisualizer = false;
    FIELDS(DebugCellVisualizer, DebugChipVisualizer)
    std::function<void(const Visual&)> onFlight;        // something flies to the cards beside the board
    SceneObject* ViewOf(const Chip& chip) const;        // null when it isn't shown
    SceneObject* SelectionMark() const;                 // null when nothing is chosen
    bool IsMoving() const;                              // anything at all
    const ResourceManager& Effects() const { return *effects; }

private:
    // ---- pieces
    struct Step {                                       // on the way from one cell to another
        enum class Way { even, faster, smooth, jumps, thereAndBack, sinks, emerges } way;      // the last two: through a teleport
        Vec2 from, to;
        float start, end;
        bool isAbove = false;                           // all that stays in its place
    };
    struct LayerView {
        int number = 0;                                 // of its layer
        Looks* looks = nullptr;
        float leaves = -1;                              // when it began to shrink; −1: it stays
    };
    struct PieceView {
        int number = 0;                                 // of its piece
        SceneObject* object = nullptr;
        std::vector<LayerView> layers;
        std::vector<Step> steps;
        Vec2 rests;                                     // the piece's place when no step is left
        float grows = -1, leaves = -1, landed = -1;     // when it began; −1: not
        bool isNew = false, isSeen = false;                 // new: on its way in, from behind the edge
        LayerView* Find(int layer) {
            auto found = std::ranges::find(layers, layer, &LayerView::number);
            return found == layers.end() ? nullptr : &*found;
        }
    };
    PieceView* Find(int number);
    PieceView& Add(const Chip& chip);
    void Follow(PieceView& view, const Chip& chip);     // its layers and their looks
    void FollowPieces();
    void FollowDebugTexts();                            // in DebugVisualizers.cpp
    bool hasDebugTexts = false;
    void Travel(int number, Step::Way way, Point from, Point to, int frames, float ahead = 0);
    void Teleport(const Visual& visual);
    void Rest(PieceView& view, Point pos);
    void Leave(PieceView& view);
    bool Place(PieceView& view);                        // as it stands now; false when it has gone

    // ---- effects
    struct Flight {                                     // of a rocket
        Ref<ReusableFx> rocket, fuze;
        std::array<Vec2, 4> through;
        float start, end;
    };
    ReusableFx& Effect(const std::string& path, Vec3 place, const std::string& piece = "");
    void Burst(const std::string& effect, Point pos, const std::string& piece = "");
    void Burst(const std::string& effect, Vec2 place, const std::string& piece = "");
    void ShowDestroyed(const Visual& visual);
    void ShowShuffle(const Visual& visual);
    void ShowScore(const Visual& visual);
    void ShowBeam(const Visual& visual);
    void ShowRocket(const Visual& visual);
    void ShowTrick(const Visual& visual);
    void ShowHint(const Visual* visual);
    void ShowSelection(Point pos);
    void FlyRockets();

    float Seconds(int frames) const { return static_cast<float>(frames) * 0.03f; }
    float FrameStart() const { return Seconds(core->Frame()); }
    GameCore* core = nullptr;
    float now = 0;                                      // board time; runs on between its frames. All steps follow it
    float clock = 0;                                    // of what only looks good: it goes on while the board rests behind a banner
    int followed = -1;                                  // the frame that was compared last
    std::vector<std::unique_ptr<PieceView>> pieces;     // by number of the piece; empty where none is shown
    std::vector<int> shown;                             // their numbers
    std::vector<Flight> rockets;
    std::vector<Ref<TournamentItemCollectedFxView>> scores;
    std::unique_ptr<ResourceManager> effects;
    std::unique_ptr<BoardGround> ground;
    Ref<ReusableFx> hint, selection, handArrows;
    Ref<SceneObject> hand;                              // the trick's; it holds a piece
    float blastEnds = 0;                                // until then pieces burst more quietly
};
