#include "app/AdmShellImpl.h"
#include "app/Game.h"
#include "app/ShellPopups.h"
#include "app/States.h"
#include "player/state/Constants.h"
#include "ui/screens/CurtainUI.h"
#include "ui/screens/TextMessagePopup.h"
#include "ui/tasks/SimpleUITask.h"

using Source = RemoteContentManager::Mode;
bool AdmShellImpl::IsDevContent() { return game.remoteContent.GetMode() == Source::dev; }
void AdmShellImpl::SetDevContent(bool isDev) { game.remoteContent.AdmSetMode(isDev ? Source::dev : Source::prod); }
void AdmShellImpl::LoadTown(App&) { game.fsm.Go<ToTownLoaderState>(game, TownOpenConfig{}, ToTownLoaderState::Transition::train); }

AbTestStatus AdmShellImpl::GetAbTest() {
    return {.testName = AbTestModuleImpl::activeTestName,
            .testId = AbTestModuleImpl::activeTestId,
            .isParticipant = game.abTest.IsParticipant(),
            .cohort = game.abTest.Cohort(),
            .cohortAB = game.abTest.CohortAB(),
            .overriddenCohort = AbTestModuleImpl::GetAdmOverriddenCohort().value_or(0)};
}
void AdmShellImpl::OverrideCohort(int cohort) { AbTestModuleImpl::AdmOverrideCohort(cohort ? std::optional(cohort) : std::nullopt); }

void AdmShellImpl::PlayCurtain(std::optional<int> withHintsForLevel) { Start(Play(withHintsForLevel)); }
Task<> AdmShellImpl::Play(std::optional<int> withHintsForLevel) {
    UiManager::GetOrCreateUi<CurtainUI>(game.app).Initialize(withHintsForLevel);
    co_await Seconds(Constants::LoadWithCurtainFadeInDuration + 1);
    if (auto* curtain = UiManager::GetUI<CurtainUI>()) curtain->FadeOut();
    co_await Seconds(Constants::LoadWithCurtanFadeOutDuration);
    if (auto* curtain = UiManager::GetUI<CurtainUI>()) curtain->CloseUI(); // another run of Play may have closed it already
}

static JsonValue SampleTexts() {
    return JsonValue::Object(
        {{"ru", "текст"}, {"en", "text"}, {"de", "text"}, {"fr", "texte"}, {"es", "texto"}, {"it", "testo"}, {"lv", "tekstu"}});
}

UITaskRef AdmShellImpl::CreatePopup(App& app, ShellPopup kind, const std::string& text) {
    switch (kind) {
    case ShellPopup::rateUs: return Templates::Create<AppRateUsPopup>().Init(app);
    case ShellPopup::playerReturn: return Templates::Create<PlayerReturnPopup>().Init(app, false);
    case ShellPopup::playerReturnPayer: return Templates::Create<PlayerReturnPopup>().Init(app, true);
    case ShellPopup::connectionError:
        return SimpleUITask::New([] { // as a task in the queue, so that the console closes first
            MessagePopup::ShowNow("connection.error.title", "connection.error.text", "connection.error.retry_btn");
        });
    case ShellPopup::commonMessage: return Templates::Create<CommonMessagePopup>().Init(text, CommonMessagePopup::Button{}, true);
    case ShellPopup::appUpdate: return Templates::Create<AppUpdatePopup>().Init({.localizedText = SampleTexts()});
    case ShellPopup::appUpdateReward:
        AppUpdateRewardPopup::SetAfterUpdate(
            {.localizedText = SampleTexts(), .rewards = {RewardDto{.simple = SimpleRewardDto{"coin", 100}}}});
        return Templates::Create<AppUpdateRewardPopup>().Init(app);
    case ShellPopup::textMessage: return Templates::Create<TextMessagePopup>().Init(text, TextMessagePopup::Continue, {});
    }
    return {};
}
