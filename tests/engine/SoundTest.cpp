#include <chrono>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <thread>
#include <unistd.h>
#include "engine/draw/Window.h"
#include "engine/sound/AudioSource.h"
#include "tests/helpers/ContentFolder.h"
#include "tests/helpers/TempFolder.h"
#include "tests/helpers/TestWorld.h"

static float Loudest(const std::vector<float>& sound, double from, double to) {
    float peak = 0;
    for (auto i = static_cast<size_t>(from * Mixer::rate) * 2; i < static_cast<size_t>(to * Mixer::rate) * 2 && i < sound.size(); ++i)
        peak = std::max(peak, std::abs(sound[i]));
    return peak;
}

TEST_CASE("A delayed loop begins exactly on the sample at which the intro ends") {
    TestWorld world;
    AudioSource& intro = SceneObject::New("intro").Add<AudioSource>();
    AudioSource& loop = SceneObject::New("loop").Add<AudioSource>();
    intro.clip.clip = AudioClip::Find("theme-intro");
    loop.clip.clip = AudioClip::Find("theme-loop");
    loop.loop = true;
    REQUIRE(intro.clip);
    intro.Play();
    loop.Play(intro.clip->length);
    double join = intro.clip->length, again = join + loop.clip->length;
    auto sound = Mixer::Render(again + 1);
    // There is neither a gap nor a click: no step between two samples is larger than in the music around it.
    auto step = [&](double at, double span) {
        float largest = 0;
        for (auto i = static_cast<size_t>((at - span) * Mixer::rate) * 2; i < static_cast<size_t>((at + span) * Mixer::rate) * 2; ++i)
            largest = std::max(largest, std::abs(sound[i + 2] - sound[i]));
        return largest;
    };
    for (double at : {join, again}) {
        CHECK(step(at, 0.0005) < step(at, 0.2) * 0.9f + 0.01f);
        CHECK(Loudest(sound, at - 0.02, at + 0.02) > 0.01f);
    }
}

TEST_CASE("Music that begins before the first tap, while a browser is still silent, is heard from its beginning") {
    TestWorld world;
    AudioSource &intro = SceneObject::New("intro").Add<AudioSource>(), &loop = SceneObject::New("loop").Add<AudioSource>();
    intro.clip.clip = AudioClip::Find("theme-intro");
    loop.clip.clip = AudioClip::Find("theme-loop");
    auto heardAfter = [&](float seconds) {
        intro.Play();
        loop.Play(intro.clip->length);
        world.Run(seconds);
        return Mixer::Render(intro.clip->length + 2);
    };
    const auto atOnce = heardAfter(0);
    CHECK(heardAfter(4) == atOnce);
}

TEST_CASE("A sound played an octave higher is half as long, but equally loud") {
    TestWorld world;
    AudioSource& source = SceneObject::New("source").Add<AudioSource>();
    const ClipRef usual{AudioClip::Find("clear")}, higher{AudioClip::FindHigher("clear", 12)};
    CHECK(higher->length == doctest::Approx(usual->length / 2).epsilon(0.01));
    auto loudest = [&](const ClipRef& clip) {
        source.PlayOneShot(clip);
        return Loudest(Mixer::Render(0.5), 0, 0.5);
    };
    CHECK(loudest(higher) == doctest::Approx(loudest(usual)).epsilon(0.2));
}

TEST_CASE("A sound is the same the first time, when it is decoded piece by piece, and the next time") {
    TestWorld world;
    Mixer::Render(2); // so that the limiter no longer reacts to sounds of other tests
    AudioSource& source = SceneObject::New("source").Add<AudioSource>();
    const ClipRef chest{AudioClip::Find("chestOpen")};
    constexpr double bit = 0.03;
    std::vector<float> first;
    source.PlayOneShot(chest);
    while (Mixer::VoiceCount() > 0) {
        const auto next = Mixer::Render(bit);
        first.insert(first.end(), next.begin(), next.end());
    }
    source.PlayOneShot(chest);
    CHECK(Loudest(first, 0, chest->length) > 0.1f);
    CHECK(first == Mixer::Render(static_cast<double>(first.size() / 2) / Mixer::rate));
}

TEST_CASE("Four big bombs together with the music don't cause clipping") {
    TestWorld world;
    AudioSource& source = SceneObject::New("source").Add<AudioSource>();
    ClipRef bomb{AudioClip::Find("bigBomb")}, theme{AudioClip::Find("theme-loop")};
    source.PlayOneShot(theme, 0.5f);
    for (int i = 0; i < 4; ++i) source.PlayOneShot(bomb);
    auto sound = Mixer::Render(1.5);
    CHECK(Loudest(sound, 0, 1.5) <= 0.981f);
    CHECK(Loudest(sound, 0, 1.5) > 0.5f);
}

TEST_CASE("When many sounds begin together, the volume falls gradually, without a click") {
    TestWorld world;
    Mixer::Render(2); // so that the limiter no longer reacts to sounds of other tests
    AudioSource& source = SceneObject::New("source").Add<AudioSource>();
    auto play = [&](float volume) {
        for (int i = 0; i < 4; ++i)
            for (const char* name : {"bomb", "gemDrop", "rocketExplode"}) source.PlayOneShot({AudioClip::Find(name)}, volume);
        auto sound = Mixer::Render(1);
        source.Stop();
        return sound;
    };
    const auto soft = play(0.25f), loud = play(1);
    float gain = 1, fall = 0;
    for (size_t i = 0; i < soft.size(); ++i) {
        if (std::abs(soft[i]) < 0.02f) continue;
        const float before = std::exchange(gain, loud[i] / soft[i] / 4);
        fall = std::max(fall, before - gain);
    }
    CHECK(Loudest(loud, 0, 1) < 3 * Loudest(soft, 0, 1)); // the limiter has lowered the volume
    CHECK(fall < 0.02f);
}

TEST_CASE("Sounds end in game time even without an output device, and together with their object") {
    TestWorld world;
    SceneObject& object = SceneObject::New("source");
    AudioSource& source = object.Add<AudioSource>();
    source.clip.clip = AudioClip::Find("click");
    source.Play(0.3);
    world.Run(0.2f);
    CHECK(source.IsPlaying());
    world.Run(0.3f + source.clip->length);
    CHECK_FALSE(source.IsPlaying());
    source.loop = true;
    source.Play();
    object.Destroy();
    world.Frame();
    world.Frame();
    CHECK(Mixer::VoiceCount() == 0);
}

TEST_CASE("A short looping sound can still be heard after a while without an output device") {
    TestWorld world;
    AudioSource& source = SceneObject::New("source").Add<AudioSource>();
    source.clip.clip = AudioClip::Find("click");
    source.loop = true;
    source.Play();
    world.Run(source.clip->length * 20);
    CHECK(Loudest(Mixer::Render(source.clip->length), 0, 10) > 0.01f);
}

TEST_CASE("Sounds started while the game is paused are dropped, but music begins when the player returns") {
    TestWorld world;
    AudioSource& source = SceneObject::New("source").Add<AudioSource>();
    auto heard = [&](const char* name) {
        Mixer::SetPaused(true);
        source.PlayOneShot({AudioClip::Find(name)});
        world.Frame();
        Mixer::SetPaused(false);
        return Loudest(Mixer::Render(1), 0, 1);
    };
    CHECK(heard("bigBomb") == 0);
    CHECK(heard("theme-loop") > 0.01f);
}

TEST_CASE("Music whose file arrives late begins then, and no other sound waits for it") {
    TestWorld world;
    ContentFolder content("late-sounds.json", R"({"late-music": 441000, "late-click": 4410})");
    AudioSource &music = SceneObject::New("music").Add<AudioSource>(), &late = SceneObject::New("late").Add<AudioSource>(),
                &click = SceneObject::New("click").Add<AudioSource>();
    music.clip.clip = AudioClip::Find("late-music");
    late.clip.clip = AudioClip::Find("late-click");
    click.clip.clip = AudioClip::Find("click");
    for (AudioSource* source : {&music, &late, &click}) source->Play();
    CHECK(Loudest(Mixer::Render(0.1), 0, 0.1) > 0); // the click is heard
    CHECK_FALSE(late.IsPlaying());                  // its file is missing, and only music waits for a missing file
    CHECK(music.IsPlaying());
    Mixer::Render(1);
    content.Write("audio/ogg/late-music.ogg", *Resources::LoadText("audio/ogg/theme-loop.ogg"));
    CHECK(Loudest(Mixer::Render(2), 0, 2) > 0.01f);
}

// A "sound card" that writes to disk.
static void OpenCard(const std::filesystem::path& file) {
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILE", file.c_str(), 1);
    setenv("SDL_DISKAUDIODELAY", "1", 1);
    Mixer::Open();
}

TEST_CASE("When a sound card is lost, the next one is used") {
    TestWorld world;
    const TempFolder folder;
    const auto next = folder.path / "sound.raw";
    int ends[2];
    REQUIRE(pipe(ends) == 0);
    std::signal(SIGPIPE, SIG_IGN);
    OpenCard("/proc/self/fd/" + std::to_string(ends[1]));
    for (int end : ends) close(end); // looks as if the device was unplugged
    setenv("SDL_DISKAUDIOFILE", next.c_str(), 1);
    auto isHeard = [&] { return std::filesystem::exists(next) && std::filesystem::file_size(next) > 0; };
    for (int i = 0; i < 1000 && !isHeard(); ++i) {
        Window::PollEvents([](const SDL_Event&) {}); // newer versions of SDL report the loss only while events are read
        world.Frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    Mixer::Close();
    unsetenv("SDL_AUDIODRIVER");
    CHECK(isHeard());
}

TEST_CASE("Everything that is played reaches the sound card, each sound once, and two equal sounds are as loud as two different ones") {
    TestWorld world;
    const TempFolder folder;
    const auto file = folder.path / "sound.raw";
    OpenCard(file);
    AudioSource& source = SceneObject::New("source").Add<AudioSource>();
    source.clip.clip = AudioClip::Find("click");
    source.Play();
    source.PlayOneShot(source.clip);
    for (int i = 0; i < 1000 && Mixer::VoiceCount() > 0; ++i) {
        world.Frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    CHECK_FALSE(source.IsPlaying());
    Mixer::Close();
    unsetenv("SDL_AUDIODRIVER");
    std::vector<float> written(std::filesystem::file_size(file) / sizeof(float));
    std::ifstream(file, std::ios::binary)
        .read(reinterpret_cast<char*>(written.data()), static_cast<std::streamsize>(written.size() * sizeof(float)));

    source.Play();
    const float once = Loudest(Mixer::Render(source.clip->length), 0, 10);
    CHECK(Loudest(written, 0, 1e6) == doctest::Approx(std::sqrt(2) * once).epsilon(0.01));
}
