#pragma once
#include "engine/Ref.h"
#include "match3/board/BoardContext.h"

// Plays the sounds of the board. Each further match of a chain has a higher pitch.
class BoardSoundPlayer : public BoardSounds, public Referable {
public:
    BoardSoundPlayer();
    void Play(BoardSound sound) override;

private:
    void PlayMatch();
    size_t match = 0; // index of the latest match within this move
    double matchedAt = -1;
};
