#pragma once
#include <string>
#include "foundation/Platform.h"

// Under which id the game server knows this device: the one that it answered last, kept in the file "LocalUserId". Until
// there is one, an id made from the platform and the device.
class LocalUserIdProperty {
public:
    LocalUserIdProperty(const Platform& platform, std::string dataFolder);

    std::string ReadOrDefault() const;                 // a file that can't be read counts as none
    void Write(const std::string& userId) const;       // throws what went wrong
    const std::string& GetDefaultPlayerId() const { return defaultPlayerId; }

private:
    std::string path;
    std::string defaultPlayerId;
};
