#pragma once
#include "foundation/UIEvent.h"
#include "player/PlayerListener.h"
#include "player/state/PlayerDto.h"

// A level costs a life. Lives refill one by one, up to five. The save file contains the time at which all five are back instead of the
// number of lives, so that they refill while the game is closed.

struct LivesCountChangedEvent : UIEvent {
    explicit LivesCountChangedEvent(int delta) : Delta(delta) {}
    int Delta; // lives added; negative: lives taken
};

struct TownLives {
    int64_t livesRefillTimeEnd = 0; // Unix seconds; after this time, no life is missing
    int extraLives = 0;             // lives above five
};

class PlayerLives {
public:
    // The lives of one town at a fixed time, so that all queries for one decision use the same time.
    class TimeContext {
    public:
        bool IsUnlimitedLives() const { return nowSeconds < lives->unlimitedLivesTimeEnd; }
        int GetCurrentLivesNoInf() const;
        int GetCurrentLives() const; // the greatest int while lives are unlimited
        bool IsZeroLives() const { return !IsUnlimitedLives() && GetCurrentLivesNoInf() == 0; }
        bool IsMaxLivesOrUnlimited() const;
        int64_t GetSecondsLeftToNextLife() const;    // -1 if no life is being refilled
        int64_t GetSecondsOfRemainUnlimited() const; // -1, and an error in the log, outside an unlimited period
        int64_t GetUnlimitedLivesEndOrNull() const { return lives->unlimitedLivesTimeEnd; }
        int64_t GetSecondsToRefillAllLives() const { return townLives->livesRefillTimeEnd - nowSeconds; }

    protected:
        friend class PlayerLives;
        TimeContext(const PlayerLives& lives, const TownLives& townLives, int64_t nowSeconds)
            : lives(&lives),
              townLives(&townLives),
              nowSeconds(nowSeconds) {}
        const PlayerLives* lives;
        const TownLives* townLives;
        int64_t nowSeconds;
    };

    // A TimeContext with functions that change the lives.
    class ChangingContext : public TimeContext {
    public:
        void RemoveOneLife();     // throws at zero lives; does nothing while lives are unlimited
        void AddLives(int count); // negative: removes lives; does nothing while lives are unlimited
        void AddUnlimitedLives(int64_t durationSeconds);
        void ClearUnlimitedLives() { changing.unlimitedLivesTimeEnd = 0; }
        void MaybeCleanUnlimitedLivesTimeEnd();

    private:
        friend class PlayerLives;
        ChangingContext(PlayerLives& lives, TownLives& townLives, int64_t nowSeconds)
            : TimeContext(lives, townLives, nowSeconds),
              changing(lives),
              changingTown(townLives) {}
        PlayerLives& changing;
        TownLives& changingTown;
    };

    PlayerLives() = default;
    explicit PlayerLives(const LivesDto& dto);
    LivesDto ToDto() const;

    // Outside the wooden-lives mode, both towns use the lives of town 1.
    TimeContext Context(int townId, bool woodenLivesActive, int64_t nowSeconds) const;
    ChangingContext Context(int townId, bool woodenLivesActive, int64_t nowSeconds);
    TimeContext ContextNow(int townId, bool woodenLivesActive) const;
    ChangingContext ContextNow(int townId, bool woodenLivesActive);

    // Limits each town's livesRefillTimeEnd to the time at which five lives lost now would be back. Otherwise a life that was
    // lost while the device's clock was ahead would stay missing until the real time catches up.
    void PullBackRefill(int64_t nowSeconds);

    int64_t unlimitedLivesTimeEnd = 0; // Unix seconds, for both towns; 0: none
    PlayerListener* playerListener = nullptr;

private:
    const TownLives& Town(int townId, bool woodenLivesActive) const;
    std::array<TownLives, 2> townLives;
};

struct PlayerWoodenLives {
    bool welcomePopupShown = false;
    bool active = false; // whether the mode is on now; not saved

    PlayerWoodenLives() = default;
    explicit PlayerWoodenLives(const WoodenLivesDto& dto) : welcomePopupShown(dto.welcomePopupShown.value_or(false)) {}
    std::optional<WoodenLivesDto> ToDto() const;
};
