#pragma once
#include <memory>
#include "foundation/GameEnums.h"
#include "match3/board/BoardContext.h"

class BoardHash;

enum class CheckSwapResult { CAN_SWAP, NOT_NEAR, NO_CELL, NO_CHIP, CANT_SWAP_NOW, WALL_BETWEEN_EXISTS };

// Turns the player's pointer into moves: taps, drags and double taps, whose meaning depends on the mode.
class InputManager {
public:
    explicit InputManager(GameCore& core) : core(core) {}

    bool IsActive = false; // set by the board; false until the board first comes to rest
    Point SelectedChip() const { return selectedChip; }
    void SetSelectedChip(Point pos) { selectedChip = pos; }
    void SetIsSwapping(bool value) { isSwapping = value; }
    bool IsInputAllowed() const; // whether the board accepts any input
    void Update();

    // ---- modes
    enum class Mode { Common, SimpleTrick, Hand1, Hand2 };
    void SetInputStateCommon() { SetMode(Mode::Common); }
    void SetInputStateUseSimpleTrick(TrickId trick) { SetMode(Mode::SimpleTrick), trickId = trick; }
    void SetInputStateUseHandTrick1() { SetMode(Mode::Hand1); }
    void SetInputStateUseHandTrick2(Point pos, BooleanSides sides);

    // ---- gestures; a call has the same effect as the player's gesture
    void OnSingleClick(Point pos);
    // For a drag off the board, pos2 is NaN, and `direction` is the position outside.
    void OnSwap(Point pos1, Point pos2, Point direction);
    void OnDoubleClick(Point pos);
    CheckSwapResult CheckSwap(Point pos1, Point pos2) const;
    void AddTo(BoardHash& hash) const;

private:
    void SetMode(Mode newMode);
    void SelectChip(Point pos);
    void DoSwap(Point pos1, Point pos2);
    void DoBounceAnimation(Point pos1, Point target);
    void Detect(const BoardPointer& pointer, double time); // reacts to the pointer as it was at this time
    void DetectDoubleClick(const BoardPointer& pointer, double now);
    void DetectSingleClick(const BoardPointer& pointer);
    Point NextOnTheWay(const BoardPointer& pointer) const;
    bool HasLeftOverOpenCell(const BoardPointer& pointer) const;
    void DetectSwap(const BoardPointer& pointer);
    void HandleDeveloperKey(char key, const BoardPointer& pointer);

    GameCore& core;
    Mode mode = Mode::Common;
    TrickId trickId = TrickId::hammer;
    Point selectedChip = Point::NaN(), handPos = Point::NaN();
    // Two pieces are being swapped. Whether this counts as a move is decided when the swap ends.
    bool isSwapping = false;
    Point tapDown = Point::NaN(), swapDown = Point::NaN(), doubleDown = Point::NaN();
    std::vector<std::pair<BoardPointer, double>> waiting; // presses and releases while the board is busy, with their times
    Vec2 swapDownPosition;
    double doubleDownTime = 0; // game seconds
};
