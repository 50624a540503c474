#pragma once

class CommonPopup;
struct App;

// Lets other features open the rooms that the player decorates. src/rooms implements it.
struct Rooms {
    virtual ~Rooms() = default;
    // Creates the popup that lists the rooms; the caller must enqueue it. Null if the game has no rooms.
    virtual CommonPopup* CreateRoomList(App&) { return nullptr; }
};
