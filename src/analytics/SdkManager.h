#pragma once
#include <deque>
#include "engine/Listeners.h"
#include "ui/services/People.h"
#include "ui/services/Sdks.h"

// Starts the third-party libraries once the player has given consent, and keeps events for them until then.
class SdkManager : public OutsideServices, public Owner {
public:
    static constexpr size_t eventBufferLimit = 30;

    explicit SdkManager(App& app);
    ~SdkManager() override { StopAll(); }
    std::string Describe() const override { return "SdkManager"; }

    // Calls `action` when the online services are ready, never if they fail.
    void WhenReady(std::function<void()> action) override;
    void OnPlayerLoaded();
    // Sends an event to the attribution service.
    void SendEvent(const std::string& name, const std::map<std::string, std::string>& values = {});
    void LogEvent(FirebaseEvent event);

private:
    enum class State { waiting, ready, broken };
    Task<> StartAll();
    Task<> StartOnlineServices();
    Task<> StartFirebase();

    App& app;
    bool hasBegun = false;
    State online = State::waiting, firebase = State::waiting;
    Listeners<> onInit;
    std::deque<std::function<void()>> untilConsent;
    std::deque<FirebaseEvent> buffer;
};
