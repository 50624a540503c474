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
    // Told of a whole table, before its rows are filled.
    virtual void PreGenerateCompetitorsInfo(const std::vector<std::string>& /*userIds*/) {}
};

struct ProfilePopups {                                  // filled and ready for the queue; null: nothing to show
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
    virtual void Init(const std::optional<PayloadSocialDto>&) {}               // none: the server said nothing
    virtual std::optional<AvatarPic> GetSelfAvatar() const { return {}; }      // the player's own picture there
    virtual void SetAvatar(std::optional<AvatarPic>) {}
    virtual void SetNickIfEmpty(const std::string&) {}
};
struct FacebookModule {
    virtual ~FacebookModule() = default;
    virtual bool IsThere() const { return false; }      // the program can reach that network
    virtual bool IsInitialized() const { return false; }
    virtual bool IsConnected() const { return false; }  // the player is known there, logged in or not
    virtual void Init(std::function<void()> /*onComplete*/) {}                 // never calls where nobody can connect
    virtual bool IsLoggedIn() const { return false; }
    virtual void OnLoggedIn() {}                        // fetches name and picture
    virtual void Connect(std::function<void()> onResult) { onResult(); }       // always answers
    virtual void Disconnect() {}
    virtual bool MaybeDoLoginReward() { return false; } // true: it was given just now
    virtual std::optional<AvatarPic> GetSelfAvatar() const { return {}; }      // of the last login, on this device
    // Empty: there is no address to ask for a picture.
    virtual std::optional<AvatarPic> GetAvatarForId(const std::string& /*fbUserId*/, int /*width*/) const { return {}; }
    virtual void LogInAppPurchase(const std::string& /*currency*/, double /*price*/) {}
};
struct IgSocialModule {
    virtual ~IgSocialModule() = default;
    virtual bool IsAvailable() const { return false; }
    virtual void Invite(const std::string& /*text*/, const std::string& /*picture, as an address*/) {}
    virtual void MaybeCreateShortcutOrSubscribeBot() {}
    virtual bool IsShareAvailable() const { return false; }
    virtual void Share(const std::string& /*text*/, const std::string& /*picture, as an address*/) {}
};
