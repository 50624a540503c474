#pragma once
#include <vector>

// Plays the mix, on a sound card or in a browser. Used by Mixer.cpp.
namespace SoundCard {

using Mix = void (*)(float* out, int frames); // left and right alternating; a sound card may call it from a thread of its own
bool Open(int rate, Mix mix);                 // false: there is no sound card
void Close();
void SetPaused(bool paused);
bool Feed(); // called once a frame, to mix more sound if necessary; false: nothing is played

// A browser gets the mix ahead of time, so that a long frame doesn't interrupt the sound. Unplayed returns the part that hasn't been
// played yet. MixIntoUnplayed adds samples to that part, so that a new sound still begins immediately. On a desktop Unplayed is empty.
std::vector<float> Unplayed();
void MixIntoUnplayed(const std::vector<float>& more);

struct Lock { // nothing is mixed while one exists
    Lock();
    ~Lock();
};

}
