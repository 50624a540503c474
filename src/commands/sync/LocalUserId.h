#pragma once
#include <string>
#include "foundation/Platform.h"

// The id under which the game server knows this device. It is the one that the server returned last, stored in the file
// "LocalUserId". Until there is one, it is made from the platform and the device.
class LocalUserIdProperty {
public:
    LocalUserIdProperty(const Platform& platform, std::string dataFolder);

    std::string ReadOrDefault() const;                 // the default if the file can't be read
    void Write(const std::string& userId) const;       // throws if the file can't be written
    const std::string& GetDefaultPlayerId() const { return defaultPlayerId; }

private:
    std::string path;
    std::string defaultPlayerId;
};
