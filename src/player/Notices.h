#pragma once
#include <string>
#include "engine/Enums.h"

struct UIEvent;

// Problems with the save file that the player must be told about. Their texts have keys such as "saveNotice.diskFull".
enum class SaveTrouble { diskFull, noAccess, unreadable };
ENUM_NAMES(SaveTrouble, diskFull, noAccess, unreadable)

// Receives reports about the player's state: changes, and trouble with the save. The app passes them on to the screens; tests
// record them.
class Notices {
public:
    virtual ~Notices() = default;
    virtual void OnEvent(const UIEvent& event) = 0;
    virtual void OnSaveTrouble(SaveTrouble trouble, const std::string& reason) = 0;
};

// Without a listener, for example while a state is being loaded, the event is dropped.
inline void Raise(Notices* notices, const UIEvent& event) {
    if (notices) notices->OnEvent(event);
}
