#pragma once
#include "engine/draw/Canvas.h"
#include "engine/draw/Label.h"
#include "match3/board/Grid.h"
#include "match3/screens/CornerTiles.h"
#include "ui/nls/LocalizedText.h"

// Darkens the screen but for some cells and things, and takes every tap but those on open cells and on these things.
class LessonShade : public CornerTiles {
public:
    std::vector<Rect> holes;                            // on the screen, round the things
    void Light(PointGrid<bool> lit, PointGrid<bool> newOpen);       // cells that stay bright; cells that can be tapped
    void Close();                                       // to all taps; what is lit stays so while it fades
    void Draw(Painter& painter) override;
    bool Hits(Vec2 worldPoint) const override;
    FIELDS_ON(CornerTiles, shade)

private:
    Color shade;                                        // of all that is not lit
    PointGrid<bool> cells, open;                        // lit, and open to taps
};

// What any lesson shows over the board: the shade, somebody who speaks beside it, and a hand that shows a move.
class LessonPicture : public Component {
public:
    Ref<LessonShade> blackout;
    Ref<SceneObject> speaker, tail, hand, swipe;
    Ref<Image> mila;
    Ref<RectTransform> bubble;
    Ref<Label> textMessage;
    FIELDS(blackout, speaker, tail, hand, swipe, mila, bubble, textMessage)

    void Show(const std::optional<TextDataBase>& message, bool hasSpeaker = true);         // none: nobody speaks beside the board
    void Hide();                                        // it fades, and is closed to taps
    void SetTakesTaps(bool takesTaps) { Group().blocksRaycasts = takesTaps; }               // false: they all go through
    void Light(PointGrid<bool> lit, PointGrid<bool> open, bool lightsGoals);       // cells; the goals stand beside them

    bool IsInPlace() const;                             // false: the window has changed its shape
    void Arrange(const Grid& grid, bool isLeft);        // the speaker stands at that side, and covers no cell
    void ShowSwipe(Vec2 from, Vec2 to);                 // places on the screen
    void ShowTaps(Vec2 place, int count);
    void HideHand() { hand->SetActive(false), swipe->SetActive(false); }

    void OnDestroyed() override { LiftGoals(false); }

private:
    static void LiftGoals(bool isLifted);               // above the shade
    CanvasGroup& Group() const { return object->Need<CanvasGroup>(); }
    Sequence MoveHand(Vec2 from);
    void FitBubble();
    Vec2 board;                                         // where its first cell was when all was arranged round it
    float size = 1, width = 430;                        // of who speaks, and of his bubble
    bool isLying = false;                               // he stands above or below the board, not beside it
};
