#pragma once
#include <map>
#include "engine/Enums.h"
#include "ui/screens/Templates.h"
#include "ui/sound/MusicPlayer.h"

// Every sound that the game makes, by name:
//
//     Sounds::PlayClick();
//
// The names are in the table below; each plays the clip of the same name in content/audio. Sounds that can occur many times in one move
// are limited: at most four copies of a clip play at the same time. Effects and music can be switched off separately.
// clang-format off
#define NAMED_SOUNDS(PLAIN, LIMITED)                                                                                          \
    PLAIN(Click, click) PLAIN(ClickMuted, clickMuted) PLAIN(UnlockBtn, unlockBtn)                                               \
    PLAIN(WindowOpen, windowOpen) PLAIN(WindowClose, windowClose)                                                               \
    PLAIN(BuyCoins, buyCoins) PLAIN(BuyPack, buyPack) PLAIN(Reward, reward) PLAIN(ChestOpen, chestOpen) LIMITED(CardOpen, cardOpen) \
    PLAIN(StarComplete, starComplete) PLAIN(LevelLose, levelLose) PLAIN(ZqDisenchantHouse, zqDisenchantHouse)                   \
    PLAIN(SwapWrong, swapWrong) PLAIN(SwapStop, swapStop) LIMITED(Clear, clear) LIMITED(GemDrop, gemDrop)                       \
    LIMITED(CreateBonus, createBonus) LIMITED(CreateBonusEndLvl, createBonusEndLvl) LIMITED(Line, line) LIMITED(Bomb, bomb)     \
    LIMITED(BigBomb, bigBomb) PLAIN(Rainbow, rainbow) LIMITED(RocketStart, rocketStart) LIMITED(RocketExplode, rocketExplode)   \
    PLAIN(Hammer, hammer) PLAIN(BreakChain, breakChain) PLAIN(BreakIce, breakIce) PLAIN(BreakBox, breakBox)                     \
    LIMITED(BreakStone, breakStone) LIMITED(BreakGround, breakGround) LIMITED(BreakGroundGrass, breakGroundGrass)               \
    PLAIN(GroundCrystalComplete, groundCrystalComplete) LIMITED(BreakAcorn, breakAcorn) LIMITED(BreakBlackAcorn, breakBlackAcorn) \
    LIMITED(JamExpansion, jamExpansion) LIMITED(BreakJar, breakJar) LIMITED(HitJar, hitJar) LIMITED(WrongHitJar, wrongHitJar)   \
    LIMITED(Flower, flower) PLAIN(GetPaw, getPaw) PLAIN(GetFeather, getFeather) PLAIN(MoveFrog, moveFrog) PLAIN(MoveBird, moveBird)
// clang-format on

class Sounds : public Component {
public:
    static constexpr UseTemplate useTemplate{"Sounds"};
    enum class MusicTheme { none, mainTheme };
    static constexpr float musicFadeDuration = 1, musicVolume = 0.5f;

    // clang-format off
#define PLAIN(Name, clip) static void Play##Name() { PlaySound(Clip(#clip), 1); }
#define LIMITED(Name, clip) static void Play##Name() { PlaySoundUsingLimiter(Clip(#clip)); }
    // clang-format on
    NAMED_SOUNDS(PLAIN, LIMITED)
#undef PLAIN
#undef LIMITED
    static void PlayLevelWin(); // lowers the music while the sound plays
    static void PlayChestOpenDelayed(float seconds);
    static void PlaySpin(float volumeScale) { PlaySound(Clip("spin"), volumeScale); }
    static void PlayRandomWhoosh();
    static void Play(std::string_view name); // a name from the table

    static void PlaySound(const ClipRef& clip, float volumeScale);
    static void PlaySoundUsingLimiter(const ClipRef& clip);
    static void StopSound() { Instance().soundSource->Stop(); }
    static void EnableSounds(bool enable) { Instance().soundSource->SetMuted(!enable); }

    static bool IsMusicEnabled() { return Instance().musicEnabled; }
    static void EnableMusic(bool enable);
    static void SwitchMusic(MusicTheme theme); // starts the theme from its beginning, even if it is playing
    static void TemporaryFadeOutMusic(float duration);

    static Sounds& Instance(); // created on first use; not destroyed when scenes change

    Ref<AudioSource> soundSource;
    // A limited clip isn't started while more copies of it than this are playing.
    int maxSimultaneousSounds = 3;
    Ref<MusicPlayer> mainThemePlayer;
    FIELDS(soundSource, maxSimultaneousSounds, mainThemePlayer)

private:
    static ClipRef Clip(std::string_view name) { return {AudioClip::Find(name)}; }
    MusicPlayer* CurrentPlayer() { return musicTheme == MusicTheme::mainTheme ? mainThemePlayer.get() : nullptr; }
    void PlayMusic();
    void StopMusic();

    MusicTheme musicTheme = MusicTheme::none;
    bool musicEnabled = false;
    std::map<std::string, int> cooldowns; // how many copies of each limited clip are playing
};
