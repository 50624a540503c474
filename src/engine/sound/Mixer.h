#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>
#include "engine/json/JsonValue.h"

struct stb_vorbis;

// A sound of content/audio, decoded while it plays. Short ones stay decoded for the next time.
struct AudioClip {
    std::string name;   // "bomb": the file name without folder and extension
    float length = 0;   // seconds
    int64_t frames = 0; // the length in samples per channel

    static std::shared_ptr<AudioClip> Find(std::string_view name);                      // null when there is none
    static std::shared_ptr<AudioClip> FindHigher(std::string_view name, int halfTones); // a short sound, played faster and so higher
    std::string file;                                                                   // the bytes of the file, not decoded
    std::vector<float> samples;       // left and right alternating, decoded as far as it was played; empty for music
    std::shared_ptr<stb_vorbis> rest; // decodes what hasn't been played
};

// A sound in a template: {"clip": "bomb"}.
struct ClipRef {
    std::shared_ptr<AudioClip> clip;
    explicit operator bool() const { return clip != nullptr; }
    AudioClip* operator->() const { return clip.get(); }
    AudioClip* get() const { return clip.get(); }
};
void ReadOwnJson(const JsonValue& json, ClipRef& value);

// Mixes all sounds into one stream. The delays of sounds requested in the same frame count from the same sample, so that one with
// a delay of 10.24 s starts exactly that much later than the others. A limiter keeps many explosions at the same time from
// clipping.
namespace Mixer {

constexpr int rate = 44100;

struct Voice;
struct Order {
    std::shared_ptr<AudioClip> clip;
    float volume = 1;
    bool loop = false;
    double delay = 0; // seconds
};
std::shared_ptr<Voice> Play(const Order& order);
void Stop(Voice& voice);
void SetVolume(Voice& voice, float volume);
bool IsPlaying(const Voice& voice); // also true while the voice waits for its start

void Open(); // opens the sound card; without one the game continues silently
void Close();
void SetPaused(bool paused); // call it when the program enters or leaves the background
void Update(float seconds);  // call it once a frame; it starts the requested sounds
int VoiceCount();

// Returns what the player would hear next, left and right alternating. For tests and recordings, without a sound card.
std::vector<float> Render(double seconds);

}
