#include "app/PlayerRights.h"
#include <charconv>
#include "engine/GlobalRandom.h"
#include "engine/files/Preferences.h"
#include "foundation/BuildInfo.h"
#include "foundation/CollectionUtils.h"
#include "foundation/GameSettings.h"
#include "foundation/Log.h"
#include "foundation/time/ServerTime.h"
#include "player/state/Player.h"

void AdmModuleImpl::Grant(std::optional<DeveloperToolsDto> newGrant) {
    grant = std::move(newGrant);
    answer.reset();
}
void AdmModuleImpl::BeginDeveloperRun() {
    const auto build = BuildInfo::Read();
    isDeveloperRun = !build;
    if (build)
        Log::create<AdmModuleImpl>().warn(
            "--developer has no effect in builds from a build server, such as this one: " + build->branchName + ":" + build->buildNum);
}
void AdmModuleImpl::BeginEditorRun(int level) {
    BeginDeveloperRun();
    isEditorRun = isDeveloperRun;
    editorLevel = level;
}
bool AdmModuleImpl::IsAdm() const {
    if (isDeveloperRun) return true;
    if (!players.HasPlayer()) return false;
    if (!answer) {
        auto& users = GameSettings::Get().admUsers;
        answer = Contains(users, players.Get().userId) || IsGranted();
    }
    return *answer;
}
bool AdmModuleImpl::IsGranted() const {
    if (!grant || !grant->eligible || grant->playerId != players.Get().userId) return false;
    try {
        return ServerTime::GetUtcNow() <= DateTime::Parse(grant->expires);
    } catch (const std::exception&) { // nothing is granted if the end date can't be read
        return false;
    }
}

bool AbTestModuleImpl::IsParticipant() const { return players.HasPlayer() && players.Get().abTests.testId == activeTestId; }
void AbTestModuleImpl::OnPlayerLoaded() {
    if (!IsParticipant()) players.AssignCohort(activeTestId, GlobalRandom().NextDouble() < 0.5 ? 1 : 2);
}
int AbTestModuleImpl::Cohort() const {
    if (auto tried = GetAdmOverriddenCohort()) return *tried;
    return IsParticipant() ? players.Get().abTests.cohort : 0;
}
std::string AbTestModuleImpl::CohortAB() const {
    const int cohort = Cohort();
    return cohort == 1 ? "A" : cohort == 2 ? "B" : "N/A";
}

std::optional<int> AbTestModuleImpl::GetAdmOverriddenCohort() {
    const std::string text = Preferences::GetText(prefsAdmKey);
    if (text.empty()) return std::nullopt;
    const std::string begin = std::string(activeTestName) + ",";
    int cohort = 0;
    const char* end = text.data() + text.size();
    if (text.starts_with(begin)) {
        auto [stop, error] = std::from_chars(text.data() + begin.size(), end, cohort);
        if (error == std::errc() && stop == end) return cohort;
    }
    Preferences::Remove(prefsAdmKey); // the value belongs to an older test, or is damaged
    return std::nullopt;
}
void AbTestModuleImpl::AdmOverrideCohort(std::optional<int> cohort) {
    if (cohort) Preferences::Set(prefsAdmKey, fmt::format("{},{}", activeTestName, *cohort));
    else Preferences::Remove(prefsAdmKey);
}
