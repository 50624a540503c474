#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>
#include "engine/JsonValue.h"

struct stb_vorbis;

// A sound of content/audio, decoded as it plays. Of short ones that is kept for the next time.
struct AudioClip {
    std::string name;                           // "bomb": its file without folder and ending
    float length = 0;                           // seconds
    int64_t frames = 0;                         // the same in samples of each channel

    static std::shared_ptr<AudioClip> Find(std::string_view name);         // null when there is none
    static std::shared_ptr<AudioClip> FindHigher(std::string_view name, int halfTones);    // a short one, played faster
    std::string file;                           // its bytes, as they are stored
    std::vector<float> samples;                 // left and right in turn, as far as it has been heard; none of music
    std::shared_ptr<stb_vorbis> rest;           // what hasn't been heard
};

// A sound in a template: {"clip": "bomb"}.
struct ClipRef {
    std::shared_ptr<AudioClip> clip;
    explicit operator bool() const { return clip != nullptr; }
    AudioClip* operator->() const { return clip.get(); }
    AudioClip* get() const { return clip.get(); }
};
void ReadJson(const JsonValue& json, ClipRef& value);

// Everything that sounds, mixed into one stream. Orders given in one frame begin at one and the same sample, so that what
// starts "after 10.24 s" starts exactly there. A limiter keeps many explosions at once from clipping.
namespace Mixer {

constexpr int rate = 44100;

struct Voice;
struct Order {
    std::shared_ptr<AudioClip> clip;
    float volume = 1;
    bool loop = false;
    double delay = 0;                           // seconds
};
std::shared_ptr<Voice> Play(const Order& order);
void Stop(Voice& voice);
void SetVolume(Voice& voice, float volume);
bool IsPlaying(const Voice& voice);             // or waiting for its start

void Open();                                    // the sound card; without one all goes on in silence
void Close();
void SetPaused(bool paused);                    // while the program is in the background
void Update(float seconds);                     // once a frame: hands new orders over; without a card it also moves time on
int VoiceCount();

// What the player would hear next: left and right in turn. For tests and recordings, without a card.
std::vector<float> Render(double seconds);

}
