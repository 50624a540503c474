#include "ui/sound/MusicPlayer.h"
#include "engine/Clock.h"
#include "engine/Math.h"

std::vector<AudioSource*> MusicPlayer::Sources() {
    std::vector<AudioSource*> sources;
    for (auto* source : {audioSourceStart.get(), audioSourceLoop.get()})
        if (source) sources.push_back(source);
    return sources;
}
void MusicPlayer::SetVolume(float volume) {
    for (auto* source : Sources()) source->SetVolume(volume);
}
float MusicPlayer::Volume() { return Sources().at(0)->Volume(); }
void MusicPlayer::Stop() {
    for (auto* source : Sources()) source->Stop();
}

void MusicPlayer::FadeInAndPlay(float volume, float fadeDuration) {
    double delay = 0;
    if (audioSourceStart && audioSourceStart->clip) {
        audioSourceStart->Play();
        delay = static_cast<double>(audioSourceStart->clip->frames) / Mixer::rate;
    }
    if (audioSourceLoop) audioSourceLoop->Play(delay);
    SetVolume(0);
    StopAll();
    aimedVolume = volume;
    Start(FadeTo(volume, fadeDuration));
}
void MusicPlayer::FadeOut(float duration) {
    StopAll();
    Start(FadeTo(0, duration));
}
void MusicPlayer::TemporaryFadeOut(float volume, float duration) {
    StopAll();
    SetVolume(volume);
    // Restores the volume of the last fade-in. The present volume can't be used, because a fade or another jingle may have
    // changed it.
    Start([](MusicPlayer& self, float duration) -> Task<> {
        co_await Seconds(duration);
        co_await self.FadeTo(self.aimedVolume, 0.5f);
    }(*this, duration));
}

Task<> MusicPlayer::FadeTo(float targetVolume, float duration) {
    const float startVolume = Volume();
    const double timeStart = Clock::Time();
    while (Clock::Time() < timeStart + duration) {
        SetVolume(Lerp(startVolume, targetVolume, static_cast<float>((Clock::Time() - timeStart) / duration)));
        co_await Seconds(0.05f);
    }
    if (targetVolume == 0) Stop();
    else SetVolume(targetVolume);
}
