#pragma once

// The clock of the board: logic frames of 0.03 s.
class FrameManager {
public:
    int FrameCount = 0;

    void OnStartGame() { gameIsOn = true; }
    void Tick() { FrameCount += gameIsOn; } // has no effect until the game starts

    static int TimeToFrames(float duration); // rounds up to whole frames; a remainder of up to 0.0001 s is ignored
    static float FramesToTime(int frames) { return static_cast<float>(frames) * 0.03f; }

private:
    bool gameIsOn = false;
};
