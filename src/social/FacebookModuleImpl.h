#pragma once
#include "foundation/http/HttpRoutine.h"
#include "ui/App.h"
#include "ui/services/People.h"
#include "ui/services/Sdks.h"

// The player's identity on Facebook: name and picture, and the gift for the first login. It changes the player's state only by
// commands; the picture is stored in a file of its own.
class FacebookModuleImpl : public FacebookModule, public Owner {
public:
    static constexpr float longestLogin = 60; // seconds that Connect waits for a reply; a later login still counts

    explicit FacebookModuleImpl(App& app);
    ~FacebookModuleImpl() override { StopAll(); }
    std::string Describe() const override { return "FacebookModule"; }
    static std::string PicturePath();

    bool IsAvailable() const override { return Sdk().IsAvailable(); }
    bool IsInitialized() const override { return Sdk().IsInitialized(); }
    bool IsLoggedIn() const override { return Sdk().IsLoggedIn(); }
    bool IsConnected() const override;
    void Init(std::function<void()> onInitComplete) override;
    void Connect(std::function<void()> onResult) override;
    void OnLoggedIn() override;
    void Disconnect() override;
    bool MaybeDoLoginReward() override;
    void LogInAppPurchase(const std::string& currency, double amount) override;
    std::optional<AvatarPic> GetSelfAvatar() const override;
    std::optional<AvatarPic> GetAvatarForId(const std::string& fbUserId, int width) const override;

private:
    FacebookSdk& Sdk() const { return app.Get<FacebookSdk>(); }
    void OnInitComplete();
    void TakeUserData(const JsonValue& reply);
    Task<> LoadAndSavePic(std::string url);

    App& app;
    HttpRoutine http;
    std::vector<std::function<void()>> delayedActions; // actions that wait until the Facebook SDK has started
};
