#pragma once
#include <deque>
#include "engine/SplitMix.h"
#include "tests/helpers/BoardHand.h"
#include "tests/helpers/GameSession.h"

// Taps, drags, types, closes popups, resizes the window and restarts the game at random, in fast motion. Also changes the device's clock
// and simulates machines that sleep. It finds errors that nobody would think of testing for. The same seed repeats the same actions.
class Finger : public BoardHand {
public:
    Finger(GameSession& session, uint32_t seed) : session(session), random(seed) {}
    bool Run(int actions); // false if something went wrong, which is printed immediately
    std::string Result() const { return fmt::format("{} thrown, {} frozen, {} debts", thrown, frozen, debts); }

private:
    struct Action {
        int share; // per thousand actions
        void (Finger::*act)();
    };
    static const std::vector<Action>& Actions();
    void TapButton();
    void PlayMove();
    void TapAnywhere();
    void DragAnywhere();
    void PressKey();
    void Resize();
    void Sleep();
    void TypeText();
    void UseTwoFingers();
    void ClosePopup();
    void TapEverything();
    void Restart();
    void SetClock();

    void Act();
    bool PlayOnBoard();
    void CheckLog() const;
    void CheckStuck(int action);
    void CheckFrozen(int action);
    bool CanThaw();
    void Begin(int hoursLater);
    void Note(std::string action);
    void Tell(int action, const std::string& what);

    void Pass(int frames) const;
    void Poke(Vec2 at) const;
    Vec2 Anywhere();
    std::vector<Vec2> Buttons() const;
    std::string WhatIsSeen() const;
    const Player* PlayerOrNull() const;
    template<class T, size_t count> const T& AnyOf(const T (&all)[count]) { return all[random.NextInt(0, count)]; }

    GameSession& session;
    SplitMix random;
    double frame = 0.03; // game time per frame, in seconds
    int thrown = 0, frozen = 0, debts = 0;
    std::string lastSeen;
    double lastChange = 0; // when lastSeen changed, in game time
    int actionsSince = 0;
    std::string lastPopup;
    int actionsThere = 0;
    std::deque<std::string> lastActions;
};
