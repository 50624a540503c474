#pragma once
#include "match3/board/GameCore.h"
#include "match3/board/LevelText.h"
#include "match3/moves/HeadlessGame.h"
#include "match3/screens/CornerTiles.h"
#include "match3/screens/Match3MainUI.h"
#include "engine/Clock.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Label.h"
#include "ui/screens/Templates.h"

struct App;

// Darkens the screen but for some cells, and takes every tap but those on open cells.
class LessonShade : public CornerTiles {
public:
    void Light(PointGrid<bool> lit, PointGrid<bool> newOpen);       // cells that stay bright; cells that can be tapped
    void Close();                                       // to all taps; what is lit stays so while it fades
    void Draw(Painter& painter) override;
    bool Hits(Vec2 worldPoint) const override;
    FIELDS_ON(CornerTiles, shade)

private:
    Color shade;                                        // of all that is not lit
    PointGrid<bool> cells, open;                        // lit, and open to taps
};

// Leads the player through the first moves of a level: one step after the other, each with a message and, where something
// is to be done, a hand that shows it. What happens on the board moves it on.
class TutorialMatch3 : public Component {
public:
    static constexpr UseTemplate useTemplate{"Prefabs/Tutor/TutorialMatch3"};
    Ref<LessonShade> blackout;
    Ref<CanvasGroup> group;
    Ref<SceneObject> speaker, hand, swipe;
    Ref<Image> mila;
    Ref<RectTransform> bubble;
    Ref<Label> textMessage;
    FIELDS(blackout, group, speaker, hand, swipe, mila, bubble, textMessage)

    void Initialize(App& newApp, GameCore& newCore, std::vector<LessonStep> newSteps, std::vector<std::string> texts);
    const LessonStep* CurrentStep() const { return isShown ? &steps[current] : nullptr; }
    void OnUpdate() override;
    void OnDestroyed() override {
        if (goals) goals->SetEnabled(false);
    }

private:
    bool IsRead() const { return move.action == "read"; }
    bool IsTrick() const { return move.action == "hammer" || move.action == "pick" || move.action == "hand"; }
    bool IsOffered() const;                             // can the player still do it?
    // What is only to be read goes away with any tap or move, but not with one that was meant for the step before.
    bool IsSeen() const { return Clock::Time() >= shownAt + 0.4f; }
    void EnterStep();
    void ExitStep();
    void NextStep();
    void Exit();
    void OnMatch3Event(const Match3Event& event);
    void Arrange();
    void ShowHand();

    App* app = nullptr;
    GameCore* core = nullptr;
    std::vector<LessonStep> steps;
    std::vector<std::string> texts;                     // text keys, one for each step
    size_t current = 0;
    bool isShown = false, isOver = false;
    float shownAt = 0;
    Vec2 board;                                         // where its first cell was when all was arranged round it
    HeadlessGame::Entry move;                           // what the step asks for
    Ref<TrickSlot> button;                              // a trick's own, while that is what it asks for
    Ref<Canvas> goals;                                  // lifts moves and goals above the shade, where the message is about them
};
