#pragma once
#include "engine/Device.h"
#include "engine/Task.h"
#include "engine/json/JsonValue.h"
#include "ui/App.h"
#include "ui/services/People.h"

// The page of a social network that contains a web build.
struct NetworkPage {
    virtual ~NetworkPage() = default;
    // The answer is {"firstName": …, "pictureUrl": …} or null; it may never arrive.
    virtual void AskWhoPlays(std::function<void(const JsonValue&)> onAnswer) {
        Device::AskPage("whoPlays", [onAnswer = std::move(onAnswer)](const std::string& json) { onAnswer(JsonValue::Parse(json)); });
    }
};

// The player's name and picture on a social network. They are requested at each start. Only the name is stored, and it never replaces
// one that the player has chosen.
class SocialUserModuleImpl : public SocialUserModule, public Owner {
public:
    explicit SocialUserModuleImpl(App& app) : app(app) {}
    ~SocialUserModuleImpl() override { StopAll(); }
    std::string Describe() const override { return "SocialUserModule"; }

    void Init(const std::optional<PayloadSocialDto>& socialDto) override;
    std::optional<AvatarPic> GetSelfAvatar() const override { return selfAvatar; }
    void SetAvatar(std::optional<AvatarPic> avatar) override;
    void SetNickIfEmpty(const std::string& nick) override;

private:
    Task<> AskOk();
    void AskPage();
    void SetNickAvatar(const std::optional<std::string>& firstName, const std::optional<std::string>& pictureUrl);
    App& app;
    std::optional<AvatarPic> selfAvatar;
};
