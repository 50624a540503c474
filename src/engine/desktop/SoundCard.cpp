#include "engine/sound/SoundCard.h"
#include <SDL.h>
#include <utility>
#include "engine/EngineLog.h"

namespace SoundCard {

static SDL_AudioDeviceID device = 0;

bool Open(int rate, Mix mix) {
    SDL_AudioSpec wanted{};
    wanted.freq = rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 1024;
    wanted.userdata = reinterpret_cast<void*>(mix);
    wanted.callback = [](void* mix, Uint8* out, int bytes) {
        reinterpret_cast<Mix>(mix)(reinterpret_cast<float*>(out), bytes / static_cast<int>(2 * sizeof(float)));
    };
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (device) SDL_PauseAudioDevice(device, 0);
    else EngineLog::Write(LogLevel::info, "Sound", std::string("No sound card: ") + SDL_GetError());
    return device;
}
void Close() {
    if (device) SDL_CloseAudioDevice(std::exchange(device, 0));
}
void SetPaused(bool paused) {
    if (device) SDL_PauseAudioDevice(device, paused);
}
bool Feed() { return device; }                  // it takes what it needs by itself
std::vector<float> Given() { return {}; }
void AddToGiven(const std::vector<float>&) {}

Lock::Lock() {
    if (device) SDL_LockAudioDevice(device);
}
Lock::~Lock() {
    if (device) SDL_UnlockAudioDevice(device);
}

}
