#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>
#include "ui/people/PlayerInfo.h"

class CommonPopup;
struct App;
struct CompetitionTableRow;
struct PayloadSocialDto;

struct PlayerInfoManager {
    virtual ~PlayerInfoManager() = default;
    virtual PlayerInfo GetMe() const { return {}; }
    virtual PlayerInfo GetForCompetition(const CompetitionTableRow&) { return {}; }
    // Called with the players of a whole table, before its rows are filled.
    virtual void PreGenerateCompetitorsInfo(const std::vector<std::string>& /*userIds*/) {}
};

struct ProfilePopups { // popups that are filled and ready to be queued; null if there is nothing to show
    virtual ~ProfilePopups() = default;
    virtual CommonPopup* CreateSettings(App&) { return nullptr; }
    virtual CommonPopup* CreateEditProfile(App&) { return nullptr; }
    virtual CommonPopup* MaybeCreateLoginReward(App&) { return nullptr; }
};

struct OutsideServices {
    virtual ~OutsideServices() = default;
    virtual void WhenReady(std::function<void()> action) { action(); }
};

struct SocialUserModule {
    virtual ~SocialUserModule() = default;
    virtual void Init(const std::optional<PayloadSocialDto>&) {}          // empty if the server sent nothing
    virtual std::optional<AvatarPic> GetSelfAvatar() const { return {}; } // the player's picture on the social network
    virtual void SetAvatar(std::optional<AvatarPic>) {}
    virtual void SetNickIfEmpty(const std::string&) {}
};
struct FacebookModule {
    virtual ~FacebookModule() = default;
    virtual bool IsAvailable() const { return false; } // whether this build contains Facebook's library
    virtual bool IsInitialized() const { return false; }
    virtual bool IsConnected() const { return false; }         // the player's Facebook id is known, even if they aren't logged in
    virtual void Init(std::function<void()> /*onComplete*/) {} // onComplete runs only if this starts the library
    virtual bool IsLoggedIn() const { return false; }
    virtual void OnLoggedIn() {}                                         // downloads name and picture
    virtual void Connect(std::function<void()> onResult) { onResult(); } // onResult is always called
    virtual void Disconnect() {}
    virtual bool MaybeDoLoginReward() { return false; }                   // true: this call has given the reward
    virtual std::optional<AvatarPic> GetSelfAvatar() const { return {}; } // from the last login on this device
    // Empty if the settings name no server for pictures.
    virtual std::optional<AvatarPic> GetAvatarForId(const std::string& /*fbUserId*/, int /*width*/) const { return {}; }
    virtual void LogInAppPurchase(const std::string& /*currency*/, double /*price*/) {}
};
struct IgSocialModule {
    virtual ~IgSocialModule() = default;
    virtual bool IsAvailable() const { return false; }
    virtual void Invite(const std::string& /*text*/, const std::string& /*picture, as a data URL*/) {}
    virtual void MaybeCreateShortcutOrSubscribeBot() {}
    virtual bool IsShareAvailable() const { return false; }
    virtual void Share(const std::string& /*text*/, const std::string& /*picture, as a data URL*/) {}
};
