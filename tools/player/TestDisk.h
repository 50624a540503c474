#pragma once
#include <string>
#include "engine/SplitMix.h"

// A disk whose troubles a test chooses, for one folder. It stands in place of the system's own functions, so that the game
// writes as it always does.
namespace TestDisk {

void Watch(const std::string& folder);                 // in this process; what is there now counts as kept
void SetFull(bool isFull);

// After the process has died: the folder as a power cut leaves it. Content that was never flushed is gone, and names that
// were given since the folder's last flush may be.
void CutPower(const std::string& folder, SplitMix& random);

}
