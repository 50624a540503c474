#pragma once
#include <string>
#include "foundation/Platform.h"

// The id of this device's player on the game server: the id that the server returned last, stored in the file "LocalUserId".
// Until the server has returned an id, it is made from the platform and the device's own id.
class LocalUserIdProperty {
public:
    LocalUserIdProperty(const Platform& platform, std::string dataFolder);

    std::string ReadOrDefault() const;           // the default if the file can't be read
    void Write(const std::string& userId) const; // throws if the file can't be written
    const std::string& GetDefaultPlayerId() const { return defaultPlayerId; }

private:
    std::string path;
    std::string defaultPlayerId;
};
