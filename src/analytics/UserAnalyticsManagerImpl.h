#pragma once
#include "engine/Listeners.h"
#include "ui/services/Reports.h"

struct App;

// Asks the profiles' server once, as soon as there is a player who has said yes. Where there is no such server everybody is
// somebody who never paid.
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
    std::string playerId;                               // whose profile this is
    std::optional<UserAnalyticsDto> profile;
    Listeners<const UserAnalyticsDto&> userAnalyticsCallbacks;
};
