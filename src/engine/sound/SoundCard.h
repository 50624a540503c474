#pragma once
#include <vector>

// Where the mix is heard: a sound card, or a browser's own way out. For Mixer.cpp.
namespace SoundCard {

using Mix = void (*)(float* out, int frames);   // left and right in turn; a card may ask for it from a thread of its own
bool Open(int rate, Mix mix);                   // false: there is none
void Close();
void SetPaused(bool paused);
bool Feed();                                    // once a frame; false: nobody listens

// A browser is given the mix before its time, lest a long frame tears a hole into it. What of that hasn't been heard can still be added
// to, so that a sound begins at once all the same. Elsewhere there is none.
std::vector<float> Given();
void AddToGiven(const std::vector<float>& more);

struct Lock {                                   // nothing is mixed while it lives
    Lock();
    ~Lock();
};

}
