#include "engine/sound/SoundCard.h"
#include <emscripten.h>
#include <vector>

// Mixed in our own turns, a little ahead; web/page.js joins the pieces. Before the first tap a browser lets nobody hear anything.

// clang-format off
EM_JS(void, OpenSound, (int rate), { Module.page.sound.open(rate); });
EM_JS(void, PauseSound, (bool paused), { Module.page.sound.context?.[paused ? "suspend" : "resume"](); });
EM_JS(int, FramesWanted, (), { return Module.page.sound.framesWanted(); });
EM_JS(void, PlayMix, (const float* mix, int frames), { Module.page.sound.play(HEAPF32.subarray(mix >> 2, (mix >> 2) + 2 * frames), frames); });
// clang-format on

namespace SoundCard {

static Mix mix = nullptr;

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
    static std::vector<float> piece;
    piece.resize(static_cast<size_t>(frames) * 2);
    if (frames == 0) return true;
    mix(piece.data(), frames);
    PlayMix(piece.data(), frames);
    return true;
}
Lock::Lock() {}
Lock::~Lock() {}

}
