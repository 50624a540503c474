#pragma once

class CommonPopup;
struct App;

// Rooms to decorate.
struct Rooms {
    virtual ~Rooms() = default;
    virtual CommonPopup* CreateRoomList(App&) { return nullptr; }              // filled and ready to be queued; null: there are no rooms
};
