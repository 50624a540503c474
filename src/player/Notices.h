#pragma once
#include <string>
#include "engine/Enums.h"

struct UIEvent;

// What the player must be told about the save; the text is "saveNotice." and the name.
enum class SaveTrouble { diskFull, noAccess, unreadable };
ENUM_NAMES(SaveTrouble, diskFull, noAccess, unreadable)

// What the player's state has to tell the rest of the game. The app hands these on to the screens; tests listen.
class Notices {
public:
    virtual ~Notices() = default;
    virtual void OnEvent(const UIEvent& event) = 0;
    virtual void OnSaveTrouble(SaveTrouble trouble, const std::string& reason) = 0;
};

// A state that nobody listens to (one being loaded, say) raises nothing.
inline void Raise(Notices* notices, const UIEvent& event) {
    if (notices) notices->OnEvent(event);
}
