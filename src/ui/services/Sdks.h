#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>
#include "engine/EngineLog.h"
#include "engine/Task.h"
#include "engine/json/JsonValue.h"

// Third-party libraries that a build may contain, each reduced to what this game uses. Our own builds contain none of them, so these
// defaults do nothing. A build that has one adds it in Features::RegisterServices: app.Register<AttributionSdk>(std::make_shared<…>()).
// None of them receives anything before the player has agreed (ui/Consent.h). Their callbacks must run on the game's own thread.

struct OnlineServicesSdk { // the store starts only after this library has been initialized
    virtual ~OnlineServicesSdk() = default;
    virtual Task<> Initialize(std::string /*environment*/) { co_return; }
};
struct CrashReportsSdk {
    virtual ~CrashReportsSdk() = default;
    virtual void Start(const std::string& /*platform*/, const std::string& /*build*/,
                       std::function<bool(const LogLine&)> /*which lines to send in addition to errors*/) {}
    virtual void SetUser(const std::string& /*userId*/, const std::string& /*socialUserId; empty outside social networks*/) {}
    virtual void SetLevel(const std::string& /*such as "8, version 1, seed 7, event 0"; empty: no level is being played*/) {}
};
struct AttributionSdk { // finds out which advert a player came from
    virtual ~AttributionSdk() = default;
    virtual void Start(bool /*isDebug*/) {}
    virtual void SetCustomerUserId(const std::string&) {}
    virtual void SendEvent(const std::string& /*name*/, const std::map<std::string, std::string>& /*values*/) {}
};
struct AdvertisingIdSdk { // the advertising id of a phone's operating system
    using OnAnswer = std::function<void(const std::string& id, bool trackingEnabled, const std::string& error)>;
    virtual ~AdvertisingIdSdk() = default;
    virtual bool Request(OnAnswer) { return false; } // returns false if there is no id; otherwise calls OnAnswer once
};
struct PushSdk {
    virtual ~PushSdk() = default;
    virtual void Start() {}
    virtual void SetExternalUserId(const std::string&) {}
};
// The games service of a phone. Code that signs the player in must run SetPlayGamesUserIdCommand.
struct GamesServiceSdk {
    virtual ~GamesServiceSdk() = default;
    virtual std::string UserId() const { return ""; } // empty if the player isn't signed in
};

struct FirebaseEvent {
    std::string name, parameter; // the parameter may be empty
    int value = 0;
};
struct FirebaseSdk {
    virtual ~FirebaseSdk() = default;
    virtual bool IsAvailable() const { return false; }
    virtual Task<std::string> CheckDependencies() { co_return "available"; } // any other result: the library can't be used
    virtual void SetUserId(const std::string&) {}
    virtual void LogEvent(const FirebaseEvent&) {}
    virtual void LogException(const std::string&) {}
    virtual void ForceCrash(const std::string& /*kind*/) {}
    virtual bool IsCollectionEnabled() const { return false; } // whether crashes are collected
    virtual std::string LogLevel() const { return ""; }        // the level of the library's own log
    virtual void SetLogLevel(const std::string& /*"Info" or "Debug"*/) {}
};

struct FacebookSdk {
    virtual ~FacebookSdk() = default;
    virtual bool IsAvailable() const { return false; }
    virtual void Init(std::function<void()> /*onComplete*/) {}
    virtual bool IsInitialized() const { return false; }
    virtual bool IsLoggedIn() const { return false; }
    virtual void LogIn(const std::vector<std::string>& /*permissions*/, std::function<void()> /*onResult*/) {}
    virtual void LogOut() {}
    virtual void Get(const std::string& /*path*/, std::function<void(const JsonValue&)> /*onReply*/) {}
    virtual void LogPurchase(double /*amount*/, const std::string& /*currency*/) {}
};

struct VkSdk {
    virtual ~VkSdk() = default;
    virtual void AskForGift(std::function<void(bool)> onReply) { onReply(false); } // true: a gift is waiting for the player
    virtual void UseGift() {}                                                      // marks the gift as used, so that it isn't given again
};

struct IgSdk { // the platform for instant games; each callback is called once
    virtual ~IgSdk() = default;
    virtual void CreateShortcut(std::function<void(bool)> onResult) { onResult(false); }
    virtual void SubscribeBot(std::function<void(bool)> onResult) { onResult(false); }
    virtual void Share(const std::string& /*text*/, const std::string& /*picture, as a data URL*/) {}
    virtual void Invite(const std::string& /*text*/, const std::string& /*picture*/) {}
    virtual void ChooseContext() {}
};
