#include "app/PlayerRights.h"
#include "engine/files/Files.h"
#include "engine/files/Preferences.h"
#include "player/state/Player.h"
#include "tests/app/GameWorld.h"
#include "tests/helpers/ContentFolder.h"
#include "tests/helpers/WithSettings.h"

namespace {

struct SomePlayer : PlayerListener {
    PlatformImpl platform = PlatformImpl::DefaultInit();
    PlayerProxy proxy{*this};
    SomePlayer() { proxy.SetPlayer(std::make_unique<Player>(platform, "u1")); }
    void OnEvent(const UIEvent&) override {}
    void OnSaveError(SaveError, const std::string&) override {}
};

}

TEST_CASE("Developer tools are granted only to the player they are meant for, and only until they expire") {
    GameWorld world;
    SomePlayer test;
    AdmModuleImpl adm(test.proxy);
    const std::string id = test.proxy.Get().userId;
    CHECK_FALSE(adm.IsAdm());
    const std::string later = "2100-01-01T00:00:00Z";
    struct {
        DeveloperToolsDto grant;
        bool isAdm;
    } const cases[] = {{{true, id, later}, true},          {{false, id, later}, false},
                       {{true, "somebody", later}, false}, {{true, id, "2001-01-01T00:00:00Z"}, false},
                       {{true, id, "soon"}, false},        {{true, id, ""}, false}};
    for (auto& [grant, isAdm] : cases) {
        CAPTURE(grant.expires);
        adm.Grant(grant);
        CHECK(adm.IsAdm() == isAdm);
    }
    const WithSettings listed([&](GameSettings& settings) { settings.admUsers = {id}; });
    adm.Grant(std::nullopt);
    CHECK(adm.IsAdm()); // because the settings list this player as a developer
}

TEST_CASE("The option --developer unlocks everything in developers' own builds, and nothing in a build from a build server") {
    GameWorld world;
    SomePlayer test;
    const AdmModuleImpl adm(test.proxy);
    const auto folders = Resources::SetFolders({}); // without this build's own BuildInfo.txt, which a build server may have written
    AdmModuleImpl::BeginDeveloperRun();
    Resources::SetFolders(folders);
    CHECK(adm.IsAdm());
    const ContentFolder named("BuildInfo.txt", R"({"branchName": "release", "buildNum": "12"})");
    AdmModuleImpl::BeginDeveloperRun();
    CHECK_FALSE(adm.IsAdm());
    CHECK(world.TakeWarnings().size() == 1);
}

TEST_CASE("A player's cohort is drawn once; a developer's override takes precedence, and an invalid one is deleted") {
    GameWorld world;
    SomePlayer test;
    AbTestModuleImpl abTest(test.proxy);
    Preferences::Remove(AbTestModuleImpl::prefsAdmKey);
    CHECK(abTest.Cohort() == 0);
    AbTestModuleImpl::AdmOverrideCohort(2);
    CHECK_FALSE(abTest.CanActivateHourCompetition()); // this player doesn't take part in the A/B test yet
    AbTestModuleImpl::AdmOverrideCohort({});
    abTest.OnPlayerLoaded();
    const int drawn = abTest.Cohort();
    CHECK((drawn == 1 || drawn == 2));
    abTest.OnPlayerLoaded();
    CHECK(abTest.Cohort() == drawn);
    AbTestModuleImpl::AdmOverrideCohort(2);
    CHECK(abTest.CanActivateHourCompetition());
    CHECK(abTest.CohortAB() == "B");
    AbTestModuleImpl::AdmOverrideCohort(3);
    CHECK(abTest.CohortAB() == "N/A");
    Preferences::Set(AbTestModuleImpl::prefsAdmKey, "woodenLives,2");
    CHECK(abTest.Cohort() == drawn);
    CHECK_FALSE(Preferences::Has(AbTestModuleImpl::prefsAdmKey));
}
