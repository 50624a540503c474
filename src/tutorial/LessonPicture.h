#pragma once
#include "engine/draw/Canvas.h"
#include "engine/draw/Label.h"
#include "engine/motion/Tween.h"
#include "level/view/CornerTiles.h"
#include "match3/board/Grid.h"
#include "ui/nls/LocalizedText.h"

// Darkens the screen except for some cells and elements. It blocks all taps except those on open cells and on these elements.
class LessonShade : public CornerTiles {
public:
    std::vector<Rect> holes;                                  // the places of the elements, on the screen
    void Light(PointGrid<bool> lit, PointGrid<bool> newOpen); // cells that stay bright; cells that can be tapped
    void Close();                                             // blocks taps on all cells; bright ones stay bright while the shade fades
    void Draw(Painter& painter) override;
    bool Hits(Vec2 worldPoint) const override;
    FIELDS_ON(CornerTiles, shade)

private:
    Color shade;                 // the colour of everything that isn't bright
    PointGrid<bool> cells, open; // the cells that are bright; those that can be tapped
};

// The parts that every lesson shows over the board: the shade, a speaker beside it, and a hand that demonstrates a move.
class LessonPicture : public Component {
public:
    Ref<LessonShade> blackout;
    Ref<SceneObject> speaker, tail, hand, swipe;
    Ref<Image> mila;
    Ref<RectTransform> bubble;
    Ref<Label> textMessage;
    FIELDS(blackout, speaker, tail, hand, swipe, mila, bubble, textMessage)

    void Show(const std::optional<TextDataBase>& message, bool hasSpeaker = true); // without a message, the speaker is hidden
    void Hide();                                                              // fades everything out, but still blocks taps on the board
    void SetTakesTaps(bool takesTaps) { Group().blocksRaycasts = takesTaps; } // false: all taps pass through
    // `lit` are the cells that stay bright, `open` those that can be tapped. With lightsGoals, the goals beside the board stay bright,
    // too.
    void Light(PointGrid<bool> lit, PointGrid<bool> open, bool lightsGoals);

    bool IsInPlace() const; // false after the window has changed its shape
    // Places the speaker at the left of the board (isLeft) or at its right; in a tall window, above it (isLeft) or below it.
    void Arrange(const Grid& grid, bool isLeft);
    void ShowSwipe(Vec2 from, Vec2 to); // places on the screen
    void ShowTaps(Vec2 place, int count);
    void HideHand() { hand->SetActive(false), swipe->SetActive(false); }

    void OnDestroyed() override { LiftGoals(false); }

private:
    static void LiftGoals(bool isLifted); // draws the goals above the shade
    CanvasGroup& Group() const { return object->Need<CanvasGroup>(); }
    Sequence MoveHand(Vec2 from);
    void FitBubble();
    Vec2 board;                  // the place of the board's first cell when the parts were arranged
    Rect safe;                   // the screen without its notch at that time
    float size = 1, width = 430; // the scale of the speaker; the width of the bubble
    bool isLying = false;        // the speaker is above or below the board, not beside it
};
