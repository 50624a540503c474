#pragma once
#include "engine/Listeners.h"
#include "ui/services/Reports.h"

struct App;

// Asks the profiles' server as soon as there is a player who has said yes, and after a failure whenever somebody needs the answer.
// Where there is no such server everybody is somebody who never paid.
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
    std::string playerId;                               // whose profile this is
    std::optional<UserAnalyticsDto> profile;
    Listeners<const UserAnalyticsDto&> userAnalyticsCallbacks;
};
