#include "tests/helpers/ConsoleWalk.h"
#include "tests/helpers/Way.h"

// A developer presses every control of the console.
static std::string Play(ScriptedPlayer& player) {
    DeveloperHand hand;
    ConsoleWalk walk(player, hand);
    walk.PlayAll();
    return fmt::format("{} tabs, {} controls pressed, {} grey", walk.tabs, walk.pressed, walk.grey);
}

static const Way console({.play = Play});
