#include "engine/sound/SoundCard.h"
#include <SDL.h>
#include <unistd.h>
#include <atomic>
#include <csignal>
#include <cstdlib>
#include <string_view>
#include <utility>
#include "engine/EngineLog.h"

namespace SoundCard {

static SDL_AudioDeviceID device = 0;
static const char* driver = nullptr;            // the library's way to the device; none: nobody ever listened
static SDL_AudioSpec wanted{};
static bool isPaused = false;
static std::atomic<bool> isLost = false;        // newer libraries tell it once, and go on playing for nobody

// Newer libraries talk to PipeWire itself, and then never hear that it was restarted. It understands PulseAudio's language, too.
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
// At the end, when all is stored. A sound server that hangs never lets us go: the window would stay, and the player be in use.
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

// A sound server that was restarted knows nothing of us, and newer libraries find it only when they begin anew themselves. One that hangs
// holds up the frame for half a minute: the longer a try took, the later comes the next. One that is still starting only refuses at first.
static void Renew() {
    static Uint64 nextTry = 0;
    const Uint64 begun = SDL_GetTicks64();
    if (begun < nextTry) return;
    isLost = false;
    const bool isBack = SDL_AudioInit(driver) == 0;     // closes the lost device, too
    device = isBack ? SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0) : 0;
    const Uint64 took = SDL_GetTicks64() - begun;
    nextTry = begun + 2000 + (device || took < 1000 ? 0 : 20 * took);
    SetPaused(isPaused);
}
bool Feed() {                                   // it takes what it needs by itself
    if (driver && (isLost || SDL_GetAudioDeviceStatus(device) == SDL_AUDIO_STOPPED)) Renew();
    return device;
}
std::vector<float> Given() { return {}; }
void AddToGiven(const std::vector<float>&) {}

Lock::Lock() {
    if (device) SDL_LockAudioDevice(device);
}
Lock::~Lock() {
    if (device) SDL_UnlockAudioDevice(device);
}

}
