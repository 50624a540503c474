#pragma once
#include <string>
#include <variant>

// Where the picture of a player or a competitor comes from.

struct AvatarPicResource { // one of the game's own pictures
    std::string path;
    static AvatarPicResource Embedded(int index); // a built-in avatar, 1 to 49
    friend bool operator==(const AvatarPicResource&, const AvatarPicResource&) = default;
};

struct AvatarPicUrl {
    std::string url;
    bool logRequest = false;
    friend bool operator==(const AvatarPicUrl&, const AvatarPicUrl&) = default;
};

struct AvatarPicFile { // a file on this device
    std::string path;
    friend bool operator==(const AvatarPicFile&, const AvatarPicFile&) = default;
};

using AvatarPic = std::variant<AvatarPicResource, AvatarPicUrl, AvatarPicFile>;

inline AvatarPicResource AvatarPicResource::Embedded(int index) { return {"Players/Avatars/" + std::to_string(index)}; }
