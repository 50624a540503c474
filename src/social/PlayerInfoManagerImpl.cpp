#include "social/PlayerInfoManagerImpl.h"
#include <algorithm>
#include "engine/draw/Font.h"
#include "engine/files/Resources.h"
#include "foundation/GameSettings.h"
#include "foundation/text/Csv.h"
#include "player/gamedata/Records.h"
#include "player/state/Player.h"
#include "social/StringHash.h"
#include "ui/App.h"

static constexpr size_t mostRemembered = 2000;
static constexpr int avatarSize = 35;                          // size of a social network's picture, in pixels
static constexpr int malePictures = 686, femalePictures = 887; // how many pictures GameSettings::avatarsServer has

struct NameRow {
    std::string name;
    int gender = 0; // 1: male
    FIELDS(name, gender)
};
struct FaceRow {
    int avatar = 0, gender = 0;
    FIELDS(avatar, gender)
};
template<class Row> static std::vector<Row> ReadTable(const std::string& file) {
    const auto text = Resources::LoadText(file);
    if (!text) throw IoError(file + " is missing among the game's content");
    return ReadCsv<Row>(*text, file);
}

static uint32_t KeyOf(const std::string& userId) { return static_cast<uint32_t>(StringHash(userId)) & 0x7FFFFFFF; }

PlayerInfo PlayerInfoManagerImpl::GetMe() const {
    const Player& player = app.player();
    if (player.userId.empty()) throw InvalidOperationError("app.player.userId is null for PlayerInfoManager.GetMe");
    const auto own = app.Get<SocialUserModule>().GetSelfAvatar();
    return {.playerId = player.userId,
            .name = player.social.nick.value_or(""),
            .avatar = own ? *own : AvatarPicResource::Embedded(player.social.avatarEmbedded.value_or(1)),
            .isMe = true};
}

PlayerInfo PlayerInfoManagerImpl::GetForCompetition(const CompetitionTableRow& row) {
    if (row.fbUserId.value_or("").empty()) return GetFakeCompetitor(row.userId);
    const auto picture = app.Get<FacebookModule>().GetAvatarForId(*row.fbUserId, avatarSize);
    return {.playerId = row.userId,
            .name = row.nick.empty() || !Font::CanWrite(row.nick) ? GetFakeCompetitor(row.userId).name : row.nick,
            .avatar = picture ? *picture : GetFakeCompetitor(row.userId).avatar};
}

// Chooses faces for the players in a competition's table. Players who already have a face keep it. The others get the least used
// faces, in the order of their ids. So the table shows the same faces after a restart, even if its rows have moved.
void PlayerInfoManagerImpl::PreGenerateCompetitorsInfo(const std::vector<std::string>& userIds) {
    LazyLoadPools();
    for (AvatarPool* pool : {&male, &female}) {
        pool->ResetUses();
        pool->CountUse(GetMe().avatar); // so that no rival looks like the player
    }
    std::vector<std::string> strangers;
    for (const std::string& id : userIds) {
        const auto known = fakeCompetitorsByHash.find(KeyOf(id));
        if (known == fakeCompetitorsByHash.end()) strangers.push_back(id);
        else PoolOf(known->first).CountUse(known->second.avatar);
    }
    std::ranges::sort(strangers);
    for (const std::string& id : strangers) GetFakeCompetitor(id);
}

const PlayerInfo& PlayerInfoManagerImpl::GetFakeCompetitor(const std::string& userId) {
    LazyLoadPools();
    const uint32_t key = KeyOf(userId);
    if (const auto known = fakeCompetitorsByHash.find(key); known != fakeCompetitorsByHash.end()) return known->second;
    if (fakeCompetitorsByHash.size() >= mostRemembered) {
        fakeCompetitorsByHash.clear();
        male.ResetUses();
        female.ResetUses();
    }
    return fakeCompetitorsByHash[key] = PoolOf(key).MakeInfo(userId, key);
}

void PlayerInfoManagerImpl::LazyLoadPools() {
    if (isLoaded) return;
    const Platform& platform = app.platform;
    const bool isRussian = platform.isOk || platform.isVk || platform.isMm || platform.isFs;
    AvatarPool men, women;
    for (NameRow& row : ReadTable<NameRow>(isRussian ? "players/names/ru.csv" : "players/names/en.csv"))
        (row.gender == 1 ? men : women).AddName(std::move(row.name));
    if (const std::string& server = GameSettings::Get().avatarsServer; !server.empty()) {
        men.AddPicturesAt(server + "/avatars/male", malePictures);
        women.AddPicturesAt(server + "/avatars/female", femalePictures);
    } else {
        for (const FaceRow& row : ReadTable<FaceRow>("players/faces.csv"))
            (row.gender == 1 ? men : women).AddPicture(AvatarPicResource::Embedded(row.avatar));
    }
    male = std::move(men);
    female = std::move(women);
    isLoaded = true;
}
