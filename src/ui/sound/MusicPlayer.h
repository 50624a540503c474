#pragma once
#include "engine/sound/AudioSource.h"

// A theme of two parts: an intro, played once, and a loop that begins exactly on the sample on which the intro ends. One fade runs at a
// time; a newer one replaces it.
class MusicPlayer : public Component {
public:
    Optional<AudioSource> audioSourceStart, audioSourceLoop; // at least one of them must be set
    FIELDS(audioSourceStart, audioSourceLoop)

    void FadeInAndPlay(float volume, float fadeDuration); // plays from the beginning; fadeDuration in seconds
    void FadeOut(float duration);                         // fades out, then stops
    // For a jingle: lowers the volume immediately, and restores it after `duration`.
    void TemporaryFadeOut(float volume, float duration);
    void SetVolume(float volume);
    float Volume();
    void Stop();

private:
    std::vector<AudioSource*> Sources();
    Task<> FadeTo(float targetVolume, float duration);
    float aimedVolume = 0; // the volume of the last fade-in
};
