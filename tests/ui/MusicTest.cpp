#include "tests/ui/UiWorld.h"
#include "ui/sound/Sounds.h"

TEST_CASE("At most four copies of a limited sound play at the same time") {
    UiWorld world;
    Sounds::Instance();
    world.Frame(0); // the sounds of an earlier test end
    const int before = Mixer::VoiceCount();
    auto started = [&] {
        world.Frame(0);
        return Mixer::VoiceCount() - before;
    };
    Sounds::EnableSounds(false);
    for (int i = 0; i < 5; ++i) Sounds::PlayBomb();
    CHECK(started() == 0);
    Sounds::EnableSounds(true);
    for (int i = 0; i < 5; ++i) Sounds::PlayBomb();
    CHECK(started() == 4);
    for (int i = 0; i < 5; ++i) Sounds::PlayClick(); // the number of clicks isn't limited
    CHECK(started() == 9);
    world.Run(3);
    CHECK(started() == 0);
    Sounds::Play("bomb");
    CHECK(started() == 1);
    Sounds::StopSound();
}

TEST_CASE("Every sound of the game has its clip") {
    UiWorld world;
#define HAS_CLIP(Name, clip) CHECK_MESSAGE(AudioClip::Find(#clip), #clip);
    NAMED_SOUNDS(HAS_CLIP, HAS_CLIP)
    Sounds::PlayRandomWhoosh();
    Sounds::StopSound();
}

TEST_CASE("Music fades in, is quieter during a jingle, and then has its old volume again") {
    UiWorld world;
    MusicPlayer& music = *Sounds::Instance().mainThemePlayer;
    Sounds::SwitchMusic(Sounds::MusicTheme::mainTheme);
    CHECK_FALSE(music.audioSourceLoop->IsPlaying()); // music is still switched off
    Sounds::EnableMusic(true);
    world.Run(0.5f);
    CHECK(music.Volume() == doctest::Approx(0.25).epsilon(0.15));

    Sounds::TemporaryFadeOutMusic(0.3f); // while the music is still fading in
    CHECK(music.Volume() == doctest::Approx(0.1));
    world.Run(0.2f);
    Sounds::TemporaryFadeOutMusic(0.3f); // again, before the first fade-out is over
    world.Run(0.2f);
    CHECK(music.Volume() == doctest::Approx(0.1));
    world.Run(0.8f);
    CHECK(music.Volume() == doctest::Approx(0.5));

    Sounds::SwitchMusic(Sounds::MusicTheme::none);
    world.Run(1.2f);
    CHECK_FALSE(music.audioSourceLoop->IsPlaying());
}
