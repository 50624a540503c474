#pragma once
#include "engine/motion/Animator.h"
#include "level/TasksPanel.h"
#include "match3/board/GameCore.h"
#include "ui/screens/UiBase.h"
#include "ui/tasks/UITaskManager.h"
#include "ui/widgets/Panes.h"
#include "ui/widgets/SmallViews.h"
#include "ui/widgets/SoundSwitch.h"
#include "ui/widgets/TownBtn.h"

class Match3MainUI;

// The button of one of the three tricks beside the board.
class TrickSlot : public Component {
public:
    Ref<Btn> button;
    Ref<Image> icon;
    Ref<Label> countTxt;
    Ref<SceneObject> countRoot, plus; // countRoot: how many the player has; plus: visible if there are none
    Ref<Animator> animator;           // its flag "active" makes the button rock while the trick is being aimed
    Ref<Canvas> above;
    FIELDS(button, icon, countTxt, countRoot, plus, animator, above)

    void Initialize(App& newApp, TrickId newId);
    void SetSelected(bool isSelected);
    void SetLit(bool isLit) { above->SetEnabled(isLit); } // draws the slot above the shade of a tutorial
    TrickId id{};

private:
    App* app = nullptr;
};

// The settings that fold out of the gear button: music, sound, full screen, and leaving the level.
class Settings : public Component {
public:
    Ref<Btn> toggle, exit, shadowBtn; // shadowBtn: covers the rest of the screen; a tap closes the panel
    std::vector<Ref<SoundSwitch>> switches;
    Ref<FullScreenBtn> fullScreenBtn;
    Ref<RectTransform> panelOpen;
    FIELDS(toggle, exit, shadowBtn, ("switch", switches), fullScreenBtn, panelOpen)

    void Initialize(Match3MainUI& screen);
    void Toggle();
    void Close() {
        if (isOpen) Toggle();
    }

private:
    Match3MainUI* ui = nullptr;
    bool isOpen = false;
    Tween fold;
};

// The two cards beside the board: moves and goals on the left, tricks and settings on the right; in a tall window they are above
// and below it. The level's popups wait in taskManager; while one is open, the cards are hidden.
class Match3MainUI : public UiBase {
public:
    static constexpr UseTemplate useTemplate{"Prefabs/UI/Match3MainUI"};
    Ref<Label> movesCount;
    Ref<Animator> movesAnimator;
    Ref<TasksPanel> tasksPanel;
    Ref<Settings> settingsPanel;
    std::vector<Ref<TrickSlot>> tricks; // in the order of TrickId
    Ref<RectTransform> leftPanel, rightPanel, goalsCard, coinsIcon;
    Ref<SceneObject> goals, coinsPanel;
    Ref<Label> coinsCounter;
    Ref<Btn> wholeScreenBtn;
    Ref<RectTransform> skipTxt; // "tap to skip" during the fireworks, instead of the tricks
    Ref<SceneObject> skipHand;  // points at skipTxt until the player has skipped once
    Ref<Btn> crown;             // visible if this level can still be won at the first try
    FIELDS(crown, movesCount, movesAnimator, tasksPanel, settingsPanel, tricks, leftPanel, rightPanel, goalsCard, goals, coinsPanel,
           coinsIcon, coinsCounter, wholeScreenBtn, skipTxt, skipHand)

    void Initialize(GameCore& newCore);
    // Fades the cards while the player aims a trick, and shows them again afterwards. `hint` is the area of the trick's
    // description; the left card is hidden if it overlaps this area.
    void Shade(bool isShaded, const Rect& hint = {}, float seconds = 0.3f);
    void SelectTrick(std::optional<TrickId> id);
    void SetEndLevelMode();        // shows coins instead of the goals
    Listeners<> onArranged;        // called after the cards were arranged for a new window size
    float RoomBesideBoard() const; // width on each side, to the edge of the screen
    float RoomAboveBoard() const;
    float GrowthAboveBoard() const;        // from 1 to 1.4: how much the parts above and below a board may grow into free space
    bool IsTall() const { return isTall; } // the cards are above and below the board
    void Fly(const Visual& visual);        // shows something flying from the board to its place on the cards
    Vec2 GetTaskIconPosition(size_t goal) const { return tasksPanel->Slot(goal).icon->transform->Position(); }

    void OnUiEvent(const UIEvent& event) override;
    void OnUpdate() override; // arranges the cards again when the window has changed

    UITaskManager taskManager{*this};
    GameCore* core = nullptr;

private:
    void ShowCrown();
    void ShowMoves(int count);
    void ShowCoins(int count);
    void UpdateMovesCount();
    void HurryFireworks() const;
    void StandBeside(Vec2 board);
    void StandAbove(Vec2 board);
    void TurnCards();
    void SizeCards();
    void FlyTo(const std::string& icon, Vec2 start, Vec2 to, float seconds, std::function<void()> onLanded = {}, float waits = 0);
    void FadeLeftPanel(float seconds = 0.3f);
    int shownMoves = 0, shownCoins = 0;
    bool shaded = false, isUnderHint = false, isUnderTeacher = false;
    static inline bool hasSkipped = false; // the player has skipped fireworks since the program started
    std::optional<double> fireworksBegan;
    bool isTall = false;
    Rect arrangedFor; // the part of the screen that the cards were last arranged for
};
