#include "engine/sound/SoundCard.h"
#include <SDL.h>
#include <atomic>
#include <csignal>
#include <cstdlib>
#include <string_view>
#include <unistd.h>
#include <utility>
#include "engine/EngineLog.h"

namespace SoundCard {

static SDL_AudioDeviceID device = 0;
static const char* driver = nullptr; // SDL's audio driver; null until a device has been opened, and after Close
static SDL_AudioSpec wanted{};
static bool isPaused = false;
static std::atomic<bool> isLost = false; // SDL has reported that the device was lost; newer versions do so only once

// Newer versions of SDL use PipeWire directly, and then aren't notified when it restarts. PipeWire also
// accepts PulseAudio clients, so we try that first.
static bool Begin() {
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
    auto hear = [](void*, SDL_Event* event) {
        if (event->type == SDL_AUDIODEVICEREMOVED && !event->adevice.iscapture) isLost = true;
        return 0;
    };
    SDL_AddEventWatch(hear, nullptr);
    if (std::string_view(SDL_GetCurrentAudioDriver()) != "pipewire") return true;
    return SDL_AudioInit("pulseaudio") == 0 || SDL_AudioInit("pipewire") == 0;
}

bool Open(int rate, Mix mix) {
    wanted.freq = rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 1024;
    wanted.userdata = reinterpret_cast<void*>(mix);
    wanted.callback = [](void* mix, Uint8* out, int bytes) {
        reinterpret_cast<Mix>(mix)(reinterpret_cast<float*>(out), bytes / static_cast<int>(2 * sizeof(float)));
    };
    if (Begin()) device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (device) {
        driver = SDL_GetCurrentAudioDriver();
        SetPaused(false);
    } else EngineLog::Write(LogLevel::info, "Sound", std::string("No sound card: ") + SDL_GetError());
    return device;
}
// Called at the end, when everything is saved. A sound server that hangs would block us forever: the window would stay open and the
// player's folder locked. So the program exits after 5 seconds.
void Close() {
    driver = nullptr;
    if (!device) return;
    std::signal(SIGALRM, [](int) { std::_Exit(1); });
    alarm(5);
    SDL_CloseAudioDevice(std::exchange(device, 0));
    alarm(0);
}
void SetPaused(bool paused) {
    isPaused = paused;
    if (device) SDL_PauseAudioDevice(device, paused);
}

// After a restart of the sound server, our connection to it is lost, and newer versions of SDL find the server only if SDL's
// audio is initialised again. A server that hangs blocks the frame for half a minute, so after a slow attempt we wait longer
// before the next one. A server that is still starting refuses immediately, and we soon try again.
static void Renew() {
    static Uint64 nextTry = 0;
    const Uint64 begun = SDL_GetTicks64();
    if (begun < nextTry) return;
    isLost = false;
    const bool isBack = SDL_AudioInit(driver) == 0; // also closes the lost device
    device = isBack ? SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0) : 0;
    const Uint64 took = SDL_GetTicks64() - begun;
    nextTry = begun + 2000 + (device || took < 1000 ? 0 : 20 * took);
    SetPaused(isPaused);
}
bool Feed() { // nothing to feed: the sound card fetches the samples by itself
    if (driver && (isLost || SDL_GetAudioDeviceStatus(device) == SDL_AUDIO_STOPPED)) Renew();
    return device;
}
std::vector<float> Unplayed() { return {}; }
void MixIntoUnplayed(const std::vector<float>&) {}

Lock::Lock() {
    if (device) SDL_LockAudioDevice(device);
}
Lock::~Lock() {
    if (device) SDL_UnlockAudioDevice(device);
}

}
