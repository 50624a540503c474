#pragma once
#include "engine/Task.h"
#include "ui/App.h"
#include "ui/services/People.h"

// Extras of the platform for instant games: an icon on the home screen, messages, invitations.
class IgSocialModuleImpl : public IgSocialModule, public Owner {
public:
    explicit IgSocialModuleImpl(App& app) : app(app) {}
    ~IgSocialModuleImpl() override { StopAll(); }
    std::string Describe() const override { return "IgSocialModule"; }
    bool IsAvailable() const override;
    void Invite(const std::string& text, const std::string& picture) override;
    void MaybeCreateShortcutOrSubscribeBot() override;
    bool IsShareAvailable() const override { return IsAvailable(); }
    void Share(const std::string& text, const std::string& picture) override;

private:
    Task<> Offer();
    App& app;
    std::optional<Pending<>> offering;
};
