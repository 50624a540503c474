#pragma once

class CommonPopup;
struct App;

// Rooms to decorate.
struct Rooms {
    virtual ~Rooms() = default;
    virtual CommonPopup* CreateRoomList(App&) { return nullptr; }              // ready to be queued; null if there are no rooms
};
