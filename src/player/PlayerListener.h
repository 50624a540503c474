#pragma once
#include <string>
#include "engine/Enums.h"

struct UIEvent;

// Problems with the save file. The player is notified of each one with its own text, such as "saveNotice.diskFull".
enum class SaveError { diskFull, noAccess, unreadable };
ENUM_NAMES(SaveError, diskFull, noAccess, unreadable)

// Receives reports about the player's state: changes, and trouble with the save. The app passes them on to the screens; tests
// record them.
class PlayerListener {
public:
    virtual ~PlayerListener() = default;
    virtual void OnEvent(const UIEvent& event) = 0;
    virtual void OnSaveError(SaveError kind, const std::string& reason) = 0;
};

// Without a listener, for example while a state is being loaded, the event is dropped.
inline void Raise(PlayerListener* playerListener, const UIEvent& event) {
    if (playerListener) playerListener->OnEvent(event);
}
