#pragma once
#include "engine/sound/AudioSource.h"

// A theme of two parts: an intro, played once, and a loop that begins on the very sample on which the intro ends. One fade
// runs at a time; a newer one takes over.
class MusicPlayer : public Component {
public:
    Optional<AudioSource> audioSourceStart, audioSourceLoop;        // at least one
    FIELDS(audioSourceStart, audioSourceLoop)

    void FadeInAndPlay(float volume, float fadeDuration);           // from the beginning; seconds
    void FadeOut(float duration);                                   // and stops
    void TemporaryFadeOut(float volume, float duration);            // quieter at once, for a jingle; then back
    void SetVolume(float volume);
    float Volume();
    void Stop();

private:
    std::vector<AudioSource*> Sources();
    Task<> FadeTo(float targetVolume, float duration);
    float aimedVolume = 0;                                          // of the last fade-in
};
