#pragma once
#include "engine/Ref.h"
#include "match3/board/BoardWorld.h"

// What the board wants to be heard. Each further match of a chain sounds higher.
class BoardSoundPlayer : public BoardSounds, public Referable {
public:
    BoardSoundPlayer();
    void Play(BoardSound sound) override;

private:
    void PlayMatch();
    size_t match = 0;                                               // of this move
    double matchedAt = -1;
};
