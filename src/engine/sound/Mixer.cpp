#include "engine/sound/Mixer.h"
#include <algorithm>
#include <cmath>
#include <map>
#include <fmt/format.h>
#include "engine/EngineLog.h"
#include "engine/files/Resources.h"
#include "engine/sound/SoundCard.h"
#define STB_VORBIS_HEADER_ONLY
#include <stb_vorbis.h>

static constexpr float keptLength = 6;  // seconds; longer sounds are music, and are decoded as they play
static constexpr float loudness = 1.8f; // how much louder than the files everything is; a level with music then has about -18 LUFS

// ---- clips

static std::optional<std::string> ReadClip(std::string_view name) { return Resources::LoadText("audio/ogg/" + std::string(name) + ".ogg"); }

// In a browser the game starts before its sounds have arrived. Until then their lengths come from late-sounds.json.
static int64_t FramesOfLateClip(std::string_view name) {
    static const JsonValue late = [] {
        auto text = Resources::LoadText("late-sounds.json");
        return text ? JsonValue::Parse(*text, "late-sounds.json") : JsonValue::Object();
    }();
    const JsonValue* frames = late.Find(name);
    return frames ? frames->Integer() : 0;
}
static bool HasArrived(AudioClip& clip) {
    if (clip.file.empty() && clip.samples.empty()) clip.file = ReadClip(clip.name).value_or("");
    return !clip.file.empty() || !clip.samples.empty();
}

// Returns the number of samples per channel in an Ogg file; 0 if it isn't one with our sample rate. The rate is in the file's first page,
// the length in its last one. Opening the sound to get them would take half as long as all the game's own work for a frame.
static int64_t FramesOf(std::string_view file) {
    auto number = [&](size_t at, size_t bytes) {
        int64_t value = 0;
        while (bytes > 0) value = value << 8 | static_cast<uint8_t>(file[at + --bytes]);
        return value;
    };
    constexpr size_t firstPacket = 28, rateAt = 40, endAt = 6;
    const size_t lastPage = file.rfind("OggS");
    const bool isOurs = file.size() > 64 && file.starts_with("OggS") && file.substr(firstPacket).starts_with("\x01vorbis") &&
                        number(rateAt, 4) == Mixer::rate && lastPage + endAt + 8 <= file.size();
    return isOurs ? number(lastPage + endAt, 8) : 0;
}

std::shared_ptr<AudioClip> AudioClip::Find(std::string_view name) {
    static std::map<std::string, std::shared_ptr<AudioClip>, std::less<>> known;
    if (auto found = known.find(name); found != known.end()) return found->second;
    auto file = ReadClip(name);
    std::shared_ptr<AudioClip> clip;
    if (const int64_t frames = file ? 0 : FramesOfLateClip(name)) {
        clip = std::make_shared<AudioClip>();
        clip->name = name;
        clip->frames = frames;
        clip->length = static_cast<float>(frames) / Mixer::rate;
    }
    if (file) {
        if (const int64_t frames = FramesOf(*file); frames == 0) {
            EngineLog::Write(LogLevel::error, "Sound",
                             fmt::format("{} isn't an Ogg Vorbis file with {} samples per second", name, Mixer::rate));
        } else {
            clip = std::make_shared<AudioClip>();
            clip->name = name;
            clip->frames = frames;
            clip->length = static_cast<float>(frames) / Mixer::rate;
            clip->file = std::move(*file);
        }
    }
    return known[std::string(name)] = clip;
}

void ReadOwnJson(const JsonValue& json, ClipRef& value) {
    value = {};
    if (json.IsNull() || json.Text().empty()) return;
    value.clip = AudioClip::Find(json.Text());
    if (!value) EngineLog::Write(LogLevel::error, "Sound", json.Place() + "There is no sound \"" + json.Text() + "\"");
}

// ---- voices

namespace Mixer {

struct Voice {
    std::shared_ptr<AudioClip> clip;
    float volume = 1, heardVolume = 1; // heardVolume follows volume gradually, to avoid clicks
    float gain = loudness;             // less if equal sounds begin together
    bool loop = false, started = false, over = false;
    int64_t startsAt = 0; // counted in samples, like `now`
    int64_t place = 0;
    std::shared_ptr<stb_vorbis> stream;
};

static std::vector<std::shared_ptr<Voice>> voices; // shared with the sound card's thread: use them only while a SoundCard::Lock exists
static std::vector<std::pair<std::shared_ptr<Voice>, double>> ordered;
static int64_t now = 0;
static float limiterGain = 1;
static bool isPaused = false;

// Decodes the next samples of a file ("frames": samples per channel). A single channel is copied to both sides.
static int DecodeNext(stb_vorbis* stream, float* out, int frames) {
    const int read = stb_vorbis_get_samples_float_interleaved(stream, 2, out, frames * 2);
    if (stb_vorbis_get_info(stream).channels == 1)
        for (int i = 0; i < read; ++i) out[i * 2 + 1] = out[i * 2];
    return read;
}

static std::shared_ptr<stb_vorbis> OpenStream(const AudioClip& clip) {
    int error = 0;
    const auto* bytes = reinterpret_cast<const unsigned char*>(clip.file.data());
    return {stb_vorbis_open_memory(bytes, static_cast<int>(clip.file.size()), &error, nullptr), stb_vorbis_close};
}

// Decodes a short sound only as far as it is needed now. Decoding the whole sound would delay the frame in which it begins.
static void Decode(AudioClip& clip, int64_t upTo) {
    const int64_t known = std::ssize(clip.samples) / 2, missing = std::min(upTo, clip.frames) - known;
    if (missing <= 0) return;
    if (known == 0) {
        clip.rest = OpenStream(clip);
        clip.samples.reserve(static_cast<size_t>(clip.frames) * 2);
    }
    clip.samples.resize(static_cast<size_t>(known + missing) * 2);
    if (clip.rest) DecodeNext(clip.rest.get(), clip.samples.data() + known * 2, static_cast<int>(missing));
    if (known + missing == clip.frames) clip.rest.reset();
}

}

std::shared_ptr<AudioClip> AudioClip::FindHigher(std::string_view name, int halfTones) {
    static std::map<std::pair<std::string, int>, std::shared_ptr<AudioClip>> known;
    const auto original = Find(name);
    if (!original || halfTones == 0) return original;
    auto& clip = known[{original->name, halfTones}];
    if (clip) return clip;
    if (original->length > keptLength || !HasArrived(*original)) return original;
    SoundCard::Lock lock;
    Mixer::Decode(*original, original->frames);
    const double speed = std::pow(2, halfTones / 12.0);
    clip = std::make_shared<AudioClip>();
    clip->name = original->name;
    clip->frames = static_cast<int64_t>(static_cast<double>(original->frames - 1) / speed);
    clip->length = static_cast<float>(clip->frames) / Mixer::rate;
    clip->samples.resize(static_cast<size_t>(clip->frames) * 2);
    for (size_t i = 0; i < clip->samples.size(); ++i) {
        const double place = static_cast<double>(i / 2) * speed;
        const size_t from = static_cast<size_t>(place) * 2 + i % 2;
        clip->samples[i] = std::lerp(original->samples[from], original->samples[from + 2], static_cast<float>(place - std::floor(place)));
    }
    return clip;
}

namespace Mixer {

// Copies the next samples of a voice, and returns how many per channel: fewer than `frames` at the end of the sound.
static int Read(Voice& voice, float* out, int frames) {
    AudioClip& clip = *voice.clip;
    if (clip.length <= keptLength) {
        Decode(clip, voice.place + frames);
        int count = static_cast<int>(std::min<int64_t>(frames, clip.frames - voice.place));
        std::copy_n(clip.samples.data() + voice.place * 2, count * 2, out);
        return count;
    }
    if (!voice.stream) voice.stream = OpenStream(clip);
    return voice.stream ? DecodeNext(voice.stream.get(), out, frames) : 0;
}

static void Add(Voice& voice, float* out, int frames) {
    int from = 0;
    if (!voice.started) {
        if (voice.startsAt >= now + frames) return;
        from = static_cast<int>(std::max<int64_t>(0, voice.startsAt - now));
        voice.started = true;
    }
    static std::vector<float> part;
    part.resize(static_cast<size_t>(frames) * 2);
    while (from < frames) {
        int count = Read(voice, part.data(), frames - from);
        for (int i = 0; i < count; ++i) {
            voice.heardVolume += std::clamp(voice.volume - voice.heardVolume, -0.0005f, 0.0005f);
            const float gain = voice.gain * voice.heardVolume;
            out[(from + i) * 2] += part[static_cast<size_t>(i) * 2] * gain;
            out[(from + i) * 2 + 1] += part[static_cast<size_t>(i) * 2 + 1] * gain;
        }
        voice.place += count;
        from += count;
        if (from == frames) return;
        if (!voice.loop || voice.place == 0) { // place 0: the sound is empty, and would repeat endlessly
            voice.over = true;
            return;
        }
        voice.place = 0;
        if (voice.stream) stb_vorbis_seek_start(voice.stream.get());
    }
}

// The limiter: lowers the volume just before it gets too loud, and raises it again slowly. If it fell within a single sample, that would be
// heard as a click.
static void Limit(float* out, int frames, float& gain) {
    static std::vector<float> allowed;
    allowed.assign(static_cast<size_t>(frames) + 1, 1);
    for (int i = frames - 1; i >= 0; --i) {
        const float peak = std::max({std::abs(out[i * 2]), std::abs(out[i * 2 + 1]), 0.98f});
        allowed[i] = std::min(allowed[i + 1] + 0.005f, 0.98f / peak);
    }
    for (int i = 0; i < frames; ++i) {
        gain = std::min(gain + 0.00002f, allowed[i]);
        out[i * 2] *= gain;
        out[i * 2 + 1] *= gain;
    }
}

static void Mix(float* out, int frames) {
    std::fill_n(out, frames * 2, 0.0f);
    for (auto& voice : voices) Add(*voice, out, frames);
    std::erase_if(voices, [](auto& voice) { return voice->over; });
    now += frames;
    Limit(out, frames, limiterGain);
}

std::shared_ptr<Voice> Play(const Order& order) {
    auto voice = std::make_shared<Voice>();
    voice->clip = order.clip;
    voice->volume = voice->heardVolume = order.volume;
    voice->loop = order.loop;
    if (!order.clip) voice->over = true;
    else ordered.emplace_back(voice, order.delay);
    return voice;
}
void Stop(Voice& voice) {
    SoundCard::Lock lock;
    voice.over = true;
}
void SetVolume(Voice& voice, float volume) {
    SoundCard::Lock lock;
    voice.volume = volume;
    if (!voice.started) voice.heardVolume = volume;
}
bool IsPlaying(const Voice& voice) {
    SoundCard::Lock lock;
    return !voice.over;
}

// Returns the requested voices that can start now, and removes them from `ordered`. Music waits until the files of all requested
// music have arrived, so that it begins together. Effects never wait: they are dropped if their file hasn't arrived yet. During a
// pause all effects are dropped, because otherwise they would all begin when it ends.
static std::vector<std::pair<std::shared_ptr<Voice>, double>> TakeReady() {
    auto isMusic = [](auto& order) { return order.first->clip->length > keptLength; };
    const bool musicWaits = std::ranges::any_of(ordered, [&](auto& order) { return isMusic(order) && !HasArrived(*order.first->clip); });
    std::vector<std::pair<std::shared_ptr<Voice>, double>> ready, waiting;
    for (auto& order : ordered)
        if (isMusic(order)) (musicWaits ? waiting : ready).push_back(order);
        else if (!isPaused && HasArrived(*order.first->clip)) ready.push_back(order);
        else order.first->over = true;
    ordered = std::move(waiting);
    return ready;
}

// Starts the requested voices. They are also mixed into the part that the sound card already has but hasn't played.
static void StartOrdered() {
    auto ready = TakeReady();
    std::erase_if(ready, [](auto& order) { return order.first->over; }); // stopped before they began
    if (ready.empty()) return;
    SoundCard::Lock lock;
    // Decoding a sound for the first time takes long on a slow phone. So this is done before the call of Unplayed() that says from when on
    // the mix can still be changed. Otherwise the sound would be late, and its beginning would be missing.
    for (auto& order : ready)
        if (AudioClip& clip = *order.first->clip; clip.length <= keptLength && clip.samples.empty())
            Decode(clip, static_cast<int64_t>(SoundCard::Unplayed().size() / 2));
    const std::vector<float> given = SoundCard::Unplayed();
    const int frames = static_cast<int>(given.size() / 2);
    std::vector<float> sum(given.size());
    now -= frames;
    for (auto& [voice, delay] : ready) {
        // Equal sounds that begin in the same frame add up to a single one of several times the volume: four landing pieces would be
        // louder than a bomb. So four get only twice the volume of one, which is how loud four different sounds are.
        auto isCopy = [&](auto& other) { return other.first->clip == voice->clip && other.second == delay; };
        voice->gain = loudness / std::sqrt(static_cast<float>(std::ranges::count_if(ready, isCopy)));
        voice->startsAt = now + std::llround(delay * rate);
        voices.push_back(voice);
        if (frames > 0) Add(*voice, sum.data(), frames);
    }
    now += frames;
    std::erase_if(voices, [](auto& voice) { return voice->over; });
    if (frames == 0) return;
    for (size_t i = 0; i < sum.size(); ++i) sum[i] = given[i] + sum[i] * limiterGain;
    // `given` and the new voices are already multiplied by limiterGain, but together they may be too loud. `gain` corrects that.
    float gain = 1;
    Limit(sum.data(), frames, gain);
    limiterGain *= gain;
    for (size_t i = 0; i < sum.size(); ++i) sum[i] -= given[i];
    SoundCard::MixIntoUnplayed(sum);
}

void Open() {
    Close();
    SoundCard::Open(rate, Mix);
}
void Close() {
    SoundCard::Close();
    voices.clear();
    ordered.clear();
}
void SetPaused(bool paused) {
    isPaused = paused;
    SoundCard::SetPaused(paused);
}

void Update(float seconds) {
    StartOrdered();
    if (SoundCard::Feed()) return;
    // Nothing is played now, for example because there is no sound card. Effects still end at the right time. Music is
    // postponed, and so is the loop that follows an intro: otherwise it would later begin while the intro is still playing.
    auto frames = static_cast<int64_t>(std::llround(static_cast<double>(seconds) * rate));
    now += frames;
    for (auto& voice : voices) {
        const bool isMusic = voice->clip->length > keptLength;
        if (isMusic) voice->startsAt += frames;
        if (isMusic || voice->startsAt > now) continue;
        voice->started = true;
        voice->place = now - voice->startsAt;
        if (voice->loop) voice->place %= voice->clip->frames;
        else if (voice->place >= voice->clip->frames) voice->over = true;
    }
    std::erase_if(voices, [](auto& voice) { return voice->over; });
}
int VoiceCount() {
    SoundCard::Lock lock;
    return static_cast<int>(voices.size() + ordered.size());
}

std::vector<float> Render(double seconds) {
    StartOrdered();
    std::vector<float> out(static_cast<size_t>(std::llround(seconds * rate)) * 2);
    constexpr int block = 1024;
    for (size_t at = 0; at < out.size(); at += block * 2)
        Mix(out.data() + at, static_cast<int>(std::min<size_t>(block, (out.size() - at) / 2)));
    return out;
}

}
