#pragma once
#include <string>
#include <vector>
#include "ui/people/PlayerInfo.h"

// Names and pictures for strangers who have none of their own. There is one pool for men and one for women.
class AvatarPool {
public:
    void AddName(std::string name) { names.push_back(std::move(name)); }
    void AddPicture(AvatarPic picture) { pictures.push_back({std::move(picture), 0}); }
    void AddPicturesAt(const std::string& folderUrl, int imagesCount); // adds 0001.jpg, 0002.jpg and so on

    // Chooses one of the least used pictures: the first one at or after the position `key`.
    PlayerInfo MakeInfo(std::string userId, uint32_t key);
    void ResetUses();
    void CountUse(const AvatarPic& picture);

private:
    struct Picture {
        AvatarPic avatar;
        int uses;
    };
    std::vector<std::string> names;
    std::vector<Picture> pictures;
};
