#include "engine/sound/AudioSource.h"

void AudioSource::OnEnabled() {
    if (playOnEnable) Play();
}
void AudioSource::Forget() {
    std::erase_if(playing, [](auto& one) { return !Mixer::IsPlaying(*one.voice); });
}
void AudioSource::Apply() {
    for (auto& one : playing) Mixer::SetVolume(*one.voice, muted ? 0 : volume * one.scale);
}

void AudioSource::Play(double delay) {
    if (own) Mixer::Stop(*own);
    Forget();
    own = Mixer::Play({clip.clip, muted ? 0 : volume, loop, delay});
    playing.push_back({own, 1});
}
void AudioSource::PlayOneShot(const ClipRef& other, float volumeScale) {
    if (muted || !other) return;
    Forget();
    playing.push_back({Mixer::Play({other.clip, volume * volumeScale}), volumeScale});
}
void AudioSource::Stop() {
    for (auto& one : std::exchange(playing, {})) Mixer::Stop(*one.voice);
    own.reset();
}
bool AudioSource::IsPlaying() const { return own && Mixer::IsPlaying(*own); }

void AudioSource::SetVolume(float value) {
    volume = std::clamp(value, 0.0f, 1.0f);
    Apply();
}
void AudioSource::SetMuted(bool value) {
    muted = value;
    Apply();
}
