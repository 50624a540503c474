#include "engine/sound/SoundCard.h"
#include <emscripten.h>

// Every few frames, the game mixes a piece of sound, some time before it is played. web/page.js plays the pieces without gaps. A
// browser plays nothing before the first tap.

// clang-format off
EM_JS(void, OpenSound, (int rate), { Module.page.sound.open(rate); });
EM_JS(void, PauseSound, (bool paused), { Module.page.sound.context?.[paused ? "suspend" : "resume"](); });
EM_JS(int, FramesWanted, (), { return Module.page.sound.framesWanted(); });
EM_JS(int, FramesToCome, (), { return Module.page.sound.framesToCome(); });
EM_JS(void, PlayMix, (const float* mix, int frames, int back), { Module.page.sound.play(HEAPF32.subarray(mix >> 2, (mix >> 2) + 2 * frames), frames, back); });
// clang-format on

namespace SoundCard {

static Mix mix = nullptr;
static std::vector<float> given; // the last part of the mix, which hasn't been played yet

bool Open(int rate, Mix wanted) {
    mix = wanted;
    OpenSound(rate);
    return true;
}
void Close() { SetPaused(true); }
void SetPaused(bool paused) { PauseSound(paused); }
bool Feed() {
    const int frames = FramesWanted();
    if (frames < 0) return false;
    if (frames == 0) return true;
    Unplayed(); // removes the played part from `given`
    const size_t before = given.size();
    given.resize(before + static_cast<size_t>(frames) * 2);
    mix(&given[before], frames);
    PlayMix(&given[before], frames, 0);
    return true;
}
std::vector<float> Unplayed() {
    const size_t toCome = std::min(given.size(), static_cast<size_t>(FramesToCome()) * 2);
    given.erase(given.begin(), given.end() - static_cast<std::ptrdiff_t>(toCome));
    return given;
}
void MixIntoUnplayed(const std::vector<float>& more) {
    for (size_t i = 0; i < more.size(); ++i) given[i] += more[i];
    const int frames = static_cast<int>(more.size() / 2);
    PlayMix(more.data(), frames, frames);
}

Lock::Lock() {}
Lock::~Lock() {}

}
