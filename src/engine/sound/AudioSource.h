#pragma once
#include "engine/scene/Component.h"
#include "engine/sound/Mixer.h"

// Plays a clip of its own, and any number of others as one-shots.
class AudioSource : public Component {
public:
    ClipRef clip;
    bool loop = false;
    bool playOnEnable = false;

    void Play(double delay = 0); // plays from the beginning; the delay is in seconds, exact to the sample
    void PlayOneShot(const ClipRef& other, float volumeScale = 1);
    void Stop();            // stops its own clip and all one-shots
    bool IsPlaying() const; // whether its own clip plays, or waits for the end of its delay

    float Volume() const { return volume; }
    void SetVolume(float value); // 0 to 1; also changes sounds that are playing
    bool IsMuted() const { return muted; }
    void SetMuted(bool value);

    void OnEnabled() override;
    void OnDisabled() override { Stop(); }
    FIELDS(clip, loop, playOnEnable, volume, muted)

private:
    struct Playing {
        std::shared_ptr<Mixer::Voice> voice;
        float scale;
    };
    void Forget();
    void Apply();
    std::shared_ptr<Mixer::Voice> own;
    std::vector<Playing> playing;
    float volume = 1;
    bool muted = false;
};
