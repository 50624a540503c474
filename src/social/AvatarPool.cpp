#include "social/AvatarPool.h"
#include <algorithm>
#include <fmt/format.h>

void AvatarPool::AddPicturesAt(const std::string& folderUrl, int imagesCount) {
    for (int number = 1; number <= imagesCount; ++number) AddPicture(AvatarPicUrl{fmt::format("{}/{:04}.jpg", folderUrl, number)});
}

PlayerInfo AvatarPool::MakeInfo(std::string userId, uint32_t key) {
    const int fewest = std::ranges::min(pictures, {}, &Picture::uses).uses;
    size_t index = key % pictures.size();
    while (pictures[index].uses > fewest) index = (index + 1) % pictures.size();
    ++pictures[index].uses;
    return {.playerId = std::move(userId), .name = names.at(key % names.size()), .avatar = pictures[index].avatar};
}

void AvatarPool::ResetUses() {
    for (Picture& picture : pictures) picture.uses = 0;
}
void AvatarPool::CountUse(const AvatarPic& avatar) {
    const auto found = std::ranges::find(pictures, avatar, &Picture::avatar);
    if (found != pictures.end()) ++found->uses;
}
