#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>
#include "engine/EngineLog.h"
#include "engine/JsonValue.h"
#include "engine/Task.h"

// Libraries of others that a build may carry, each as this game uses it. Ours carries none: they do nothing, quietly. A build that
// has one plugs it in, in Features::PlugInto: app.Plug<AttributionSdk>(std::make_shared<…>()). None of them hears a word before the
// player has said yes. They answer on the game's own thread.

struct OnlineServicesSdk {                              // the store waits for it
    virtual ~OnlineServicesSdk() = default;
    virtual Task<> Initialize(std::string /*environment*/) { co_return; }
};
struct CrashReportsSdk {
    virtual ~CrashReportsSdk() = default;
    virtual void Start(const std::string& /*platform*/, const std::string& /*build*/,
                       std::function<bool(const LogLine&)> /*takesToo: errors aside*/) {}
    virtual void SetUser(const std::string& /*userId*/, const std::string& /*socialUserId: empty outside networks*/) {}
    virtual void SetLevel(const std::string& /*"8, version 1, seed 7, event 0"; empty: none is played*/) {}
};
struct AttributionSdk {                                 // which advert brought somebody
    virtual ~AttributionSdk() = default;
    virtual void Start(bool /*isDebug*/) {}
    virtual void SetCustomerUserId(const std::string&) {}
    virtual void SendEvent(const std::string& /*name*/, const std::map<std::string, std::string>& /*values*/) {}
};
struct AdvertisingIdSdk {                               // of a phone's system
    using OnAnswer = std::function<void(const std::string& id, bool trackingEnabled, const std::string& error)>;
    virtual ~AdvertisingIdSdk() = default;
    virtual bool Request(OnAnswer) { return false; }    // false: there is none; else it answers once
};
struct PushSdk {
    virtual ~PushSdk() = default;
    virtual void Start() {}
    virtual void SetExternalUserId(const std::string&) {}
};
struct GamesServiceSdk {                                // of a phone; whoever signs the player in runs SetPlayGamesUserIdCommand
    virtual ~GamesServiceSdk() = default;
    virtual std::string UserId() const { return ""; }   // empty: nobody is signed in
};

struct FirebaseEvent {
    std::string name, parameter;                        // empty: none
    int value = 0;
};
struct FirebaseSdk {
    virtual ~FirebaseSdk() = default;
    virtual bool IsThere() const { return false; }
    virtual Task<std::string> CheckDependencies() { co_return "available"; }   // anything else: it can't be used
    virtual void SetUserId(const std::string&) {}
    virtual void LogEvent(const FirebaseEvent&) {}
    virtual void LogException(const std::string&) {}
    virtual void ForceCrash(const std::string& /*kind*/) {}
    virtual bool IsCollectionEnabled() const { return false; }                 // of crashes
    virtual std::string LogLevel() const { return ""; }                        // of its own lines
    virtual void SetLogLevel(const std::string& /*"Info" or "Debug"*/) {}
};

struct FacebookSdk {
    virtual ~FacebookSdk() = default;
    virtual bool IsThere() const { return false; }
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
    virtual void AskForGift(std::function<void(bool)> onReply) { onReply(false); }         // does one wait for the player?
    virtual void UseGift() {}                                                  // it is opened, and mustn't come again
};

struct IgSdk {                                          // of the platform for instant games; each answers once
    virtual ~IgSdk() = default;
    virtual void CreateShortcut(std::function<void(bool)> onResult) { onResult(false); }
    virtual void SubscribeBot(std::function<void(bool)> onResult) { onResult(false); }
    virtual void Share(const std::string& /*text*/, const std::string& /*picture, as an address*/) {}
    virtual void Invite(const std::string& /*text*/, const std::string& /*picture*/) {}
    virtual void ChooseContext() {}
};
