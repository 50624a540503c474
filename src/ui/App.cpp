#include "ui/App.h"
#include "player/PlayerProxy.h"

const Player& App::player() const { return playerProxy.Get(); }
