#include "ui/sound/Sounds.h"
#include "engine/GlobalRandom.h"
#include "foundation/Log.h"

static const Log logger = Log::create<Sounds>();

Sounds& Sounds::Instance() {
    static Ref<Sounds> instance;
    if (!instance) {
        instance = Templates::Create<Sounds>();
        instance->object->KeepAcrossScenes();
    }
    return *instance;
}

// ---- effects

void Sounds::PlaySound(const ClipRef& clip, float volumeScale) { Instance().soundSource->PlayOneShot(clip, volumeScale); }

void Sounds::PlaySoundUsingLimiter(const ClipRef& clip) {
    Sounds& self = Instance();
    if (self.soundSource->IsMuted()) return;
    if (!clip) return logger.error("Null sound sent to PlaySoundUsingLimiter");
    int& count = self.cooldowns[clip->name];
    if (count > self.maxSimultaneousSounds) return;
    PlaySound(clip, 1);
    ++count;
    self.Invoke(clip->length, [&count] { --count; });
}

void Sounds::PlayLevelWin() {
    const ClipRef clip = Clip("levelWin");
    if (clip) TemporaryFadeOutMusic(clip->length);
    PlaySound(clip, 1);
}
void Sounds::PlayChestOpenDelayed(float seconds) { Instance().Invoke(seconds, PlayChestOpen); }
void Sounds::PlayRandomWhoosh() { PlaySound(Clip(fmt::format("whoosh{}", GlobalRandom().NextInt(1, 5))), 1); }

void Sounds::Play(std::string_view name) {
    // clang-format off
    static const std::map<std::string_view, void (*)()> all = {
        {"levelWin", PlayLevelWin},
#define NAMED(Name, clip) {#clip, Play##Name},
        NAMED_SOUNDS(NAMED, NAMED)
#undef NAMED
    };
    // clang-format on
    if (auto found = all.find(name); found != all.end()) found->second();
    else logger.error("There is no sound called " + std::string(name));
}

// ---- music

void Sounds::PlayMusic() {
    if (MusicPlayer* player = CurrentPlayer()) player->FadeInAndPlay(musicVolume, musicFadeDuration);
}
void Sounds::StopMusic() {
    if (MusicPlayer* player = CurrentPlayer()) player->FadeOut(musicFadeDuration);
}
void Sounds::EnableMusic(bool enable) {
    Sounds& self = Instance();
    if (std::exchange(self.musicEnabled, enable) == enable) return;
    if (enable) self.PlayMusic();
    else self.StopMusic();
}
void Sounds::SwitchMusic(MusicTheme theme) {
    Sounds& self = Instance();
    if (theme != self.musicTheme) self.StopMusic();
    self.musicTheme = theme;
    if (self.musicEnabled) self.PlayMusic();
}
void Sounds::TemporaryFadeOutMusic(float duration) {
    Sounds& self = Instance();
    MusicPlayer* player = self.CurrentPlayer();
    if (self.musicEnabled && player) player->TemporaryFadeOut(0.1f, duration);
}
