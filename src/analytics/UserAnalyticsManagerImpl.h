#pragma once
#include "engine/Listeners.h"
#include "ui/services/Reports.h"

struct App;

// Requests the player's profile from a server as soon as the player has given consent. If that fails, the request is repeated
// when the profile is needed. Without such a server, every player counts as one who has never paid.
class UserAnalyticsManagerImpl : public UserAnalyticsManager, public Owner {
public:
    explicit UserAnalyticsManagerImpl(App& app);
    ~UserAnalyticsManagerImpl() override { StopAll(); }
    std::string Describe() const override { return "UserAnalyticsManager"; }

    Task<std::optional<UserAnalyticsDto>> GetPlayerInfo() override;
    const UserAnalyticsDto* GetCachedPlayerInfo() const override;
    void GetDataOnReady(const Referable* owner, std::function<void(const UserAnalyticsDto&)> callback) override;

private:
    Task<> LoadData();
    App& app;
    std::optional<Pending<>> loading;
    std::string playerId; // the player to whom the profile belongs
    std::optional<UserAnalyticsDto> profile;
    Listeners<const UserAnalyticsDto&> userAnalyticsCallbacks;
};
