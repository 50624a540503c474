#pragma once
#include <string>
#include "engine/SplitMix.h"

// Simulates a full disk and power cuts for one folder. It replaces functions of the system, so the game writes as usual.
namespace TestDisk {

void Watch(const std::string& folder); // watches the folder in this process; existing files count as flushed
void SetFull(bool isFull);

// Call it after the process has died. Leaves the folder as after a power cut: content that was never flushed is lost, and names
// that files got since the folder's last flush may be lost.
void CutPower(const std::string& folder, SplitMix& random);

}
