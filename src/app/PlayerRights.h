#pragma once
#include "commands/sync/SyncRecords.h"
#include "player/PlayerProxy.h"
#include "ui/services/Developers.h"

// Special rights of this player.

// Decides whether this player may use the developer tools. The settings list some users, and the game server can grant the right to
// others.
class AdmModuleImpl : public AdmModule {
public:
    explicit AdmModuleImpl(const PlayerProxy& players) : players(players) {}
    void Grant(std::optional<DeveloperToolsDto> newGrant); // called with the server's reply at each start; none: no rights
    static void BeginDeveloperRun();                       // for ./run --developer; has no effect in builds from a build server
    static void BeginEditorRun(int level);                 // for ./run --editor 212; has no effect in such builds, either
    // Always true in a developer run. Otherwise false until the player is loaded. The first call after that decides, and its
    // result stays valid until Grant is called again.
    bool IsAdm() const override;

private:
    bool IsGranted() const;
    const PlayerProxy& players;
    std::optional<DeveloperToolsDto> grant;
    mutable std::optional<bool> answer;
};

// The A/B test that is running: half of the players see hour competitions. Developers can switch to either half on their machine.
class AbTestModuleImpl : public AbTestModule {
public:
    static constexpr int activeTestId = 8;
    static constexpr const char *activeTestName = "hourCompetition", *prefsAdmKey = "abTestsOverride";

    explicit AbTestModuleImpl(PlayerProxy& players) : players(players) {}
    void OnPlayerLoaded();        // assigns a random cohort to a player who has none
    int Cohort() const;           // 1 or 2; 0: the player isn't in the test
    std::string CohortAB() const; // "A", "B", "N/A"
    bool IsParticipant() const;
    bool CanActivateHourCompetition() const override { return IsParticipant() && Cohort() == 2; }
    static std::optional<int> GetAdmOverriddenCohort();
    static void AdmOverrideCohort(std::optional<int> cohort);

private:
    PlayerProxy& players;
};
