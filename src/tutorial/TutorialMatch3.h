#pragma once
#include "engine/Clock.h"
#include "level/Match3MainUI.h"
#include "match3/board/GameCore.h"
#include "match3/board/HeadlessGame.h"
#include "match3/levelfiles/LevelText.h"
#include "tutorial/LessonPicture.h"
#include "ui/screens/Templates.h"

struct App;

// Leads the player through the first moves of a level, step by step. Each step has a message and, if there is something to do, a hand
// that shows it. Events on the board start the next step.
class TutorialMatch3 : public Component {
public:
    static constexpr UseTemplate useTemplate{"Prefabs/Tutor/TutorialMatch3"};
    Ref<LessonPicture> picture;
    FIELDS(picture)

    void Initialize(App& newApp, GameCore& newCore, std::vector<LessonStep> newSteps, std::vector<std::string> texts);
    const LessonStep* CurrentStep() const { return isShown ? &steps[current] : nullptr; }
    void OnUpdate() override;

private:
    bool IsRead() const { return move.action == "read"; }
    bool IsTrick() const { return move.action == "hammer" || move.action == "pick" || move.action == "hand"; }
    bool IsOffered() const; // whether the player can still do what the step asks for
    // Any tap or move ends a step that only has a text. In the step's first 0.4 s they are ignored, because they were meant for
    // the previous step.
    bool IsSeen() const { return Clock::Time() >= shownAt + 0.4f; }
    void EnterStep();
    void ExitStep();
    void NextStep();
    void Exit();
    void OnMatch3Event(const Match3Event& event);
    void Light();
    void Arrange();

    App* app = nullptr;
    GameCore* core = nullptr;
    std::vector<LessonStep> steps;
    std::vector<std::string> texts; // text keys, one for each step
    size_t current = 0;
    bool isShown = false, isOver = false;
    float shownAt = 0;
    HeadlessGame::Entry move; // the move that the step asks for
    Ref<TrickSlot> button;    // a trick's button, if the step asks the player to tap it
};
