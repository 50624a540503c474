#include "level/view/BoardSoundPlayer.h"
#include "engine/Clock.h"
#include "match3/board/Match3Events.h"
#include "ui/sound/Sounds.h"

BoardSoundPlayer::BoardSoundPlayer() {
    Match3EventManager::OnEventAction.Add(this, [this](const Match3Event& event) {
        if (event.kind == Match3Event::OnMoveMade) {
            match = 0;
            matchedAt = -1;
        }
    });
}
void BoardSoundPlayer::Play(BoardSound sound) {
    if (sound == BoardSound::clear) PlayMatch();
    else if (sound != BoardSound::none) Sounds::Play(FindEnumName(sound));
}
void BoardSoundPlayer::PlayMatch() {
    static constexpr std::array halfTones{0, 5, 7, 12, 17}; // these intervals fit every part of the music
    if (matchedAt >= 0 && Clock::Time() > matchedAt + 0.1) match = std::min(match + 1, halfTones.size() - 1);
    matchedAt = Clock::Time();
    Sounds::PlaySoundUsingLimiter({AudioClip::FindHigher("clear", halfTones[match])});
}
