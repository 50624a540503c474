#pragma once

// Where the mix is heard: a sound card, or a browser's own way out. For Mixer.cpp.
namespace SoundCard {

using Mix = void (*)(float* out, int frames);   // left and right in turn; a card may ask for it from a thread of its own
bool Open(int rate, Mix mix);                   // false: there is none
void Close();
void SetPaused(bool paused);
bool Feed();                                    // once a frame; false: nobody listens

struct Lock {                                   // nothing is mixed while it lives
    Lock();
    ~Lock();
};

}
