#pragma once
#include <string>
#include "engine/SplitMix.h"

// Simulates a full disk and power cuts for one folder. It replaces functions of the system, so the game writes as usual.
namespace TestDisk {

void Watch(const std::string& folder);                 // for this process; existing files count as flushed
void SetFull(bool isFull);

// To be called after the process has died: leaves the folder as after a power cut. Content that was never flushed is lost, and so may be
// names that files got since the folder's last flush.
void CutPower(const std::string& folder, SplitMix& random);

}
