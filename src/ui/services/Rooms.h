#pragma once

class CommonPopup;
struct App;

// Rooms to decorate.
struct Rooms {
    virtual ~Rooms() = default;
    virtual CommonPopup* CreateRoomList(App&) { return nullptr; }              // filled and ready for the queue; null: there is no room
};
