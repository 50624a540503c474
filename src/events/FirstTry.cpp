#include "events/FirstTry.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/ProgressEvents.h"
#include "engine/draw/Canvas.h"

using Info = FirstTryEventStateInfo;

Info::FirstTryEventStateInfo(const EventState* state, const BundleEventMeta& meta) {
    if (!meta.firstTry) return;
    const FirstTryEventState keys = state ? state->firsttry : FirstTryEventState();
    const auto& steps = meta.firstTry->steps;
    const auto active = std::ranges::find_if(steps, [&](const FirstTryStep& step) { return keys.prevScore < step.count; });
    if (active == steps.end()) { // all steps are passed: the last step's bar stays full
        if (steps.size() >= 2) uiMaxScore = uiCurrentScore = uiPrevScore = steps.back().count - steps[steps.size() - 2].count;
        return;
    }
    activeStep = &*active;
    activeStepIndex = static_cast<int>(active - steps.begin());
    const int before = active == steps.begin() ? 0 : std::prev(active)->count;
    currentClampedScore = std::min(keys.score, active->count);
    uiMaxScore = active->count - before;
    uiCurrentScore = currentClampedScore - before;
    uiPrevScore = keys.prevScore - before;
    uiPrevScoreForWinScreen = keys.prevScoreForWinScreen - before;
    isActiveStepCompleted = currentClampedScore == active->count;
}
bool Info::IsEventPopupHasChanges(const EventState& state, const BundleEventMeta& meta) {
    const auto& steps = meta.firstTry->steps;
    const size_t taken = state.rewardsTaken.size();
    return taken < steps.size() && (state.firsttry.prevScore < state.firsttry.score || state.firsttry.score >= steps[taken].count);
}
int Info::OwedStep(const EventState& state, const BundleEventMeta& meta) {
    const auto& steps = meta.firstTry->steps;
    for (size_t i = 0; i < steps.size() && steps[i].count <= state.firsttry.prevScore; ++i)
        if (!state.HasTaken(static_cast<int>(i))) return static_cast<int>(i);
    return -1;
}

SpriteRef FirstTryKey(int step) {
    static constexpr const char* keys[] = {"first-try-key-bronze", "first-try-key-silver", "first-try-key-gold"};
    return ResourcesHelper::LoadSprite(keys[std::clamp(step, 0, 2)]);
}

// ---- the button: its key is bronze, then silver, then gold

void FirstTryEventBtn::Init(App& newApp, const BundleEventMeta& meta) {
    BaseInit(newApp, meta);
    UpdateScore();
    InvokeRepeating(1, 1, [this] { UpdateScore(); }); // UpdateScore also removes the button at the event's end
}
void FirstTryEventBtn::UpdateState() {
    EventBtn::UpdateState();
    UpdateScore();
}
void FirstTryEventBtn::UpdateScore() {
    if (IsCanDestroy() || (eventMeta.IsFinished(State(), ServerTime::GetUtcNow()) && !HasPrize())) return DestroySelf();
    const Info info = Keys();
    const int step = info.activeStep ? info.activeStepIndex : 2;
    rootClickable->SetSprite(ResourcesHelper::LoadSprite(fmt::format("token-first-try-{}", std::min(step, 2) + 1)));
    ShowProgress(info.uiCurrentScore, info.uiMaxScore);
    if (exclamationMark) exclamationMark->SetActive(info.uiCurrentScore >= info.uiMaxScore);
}
void FirstTryEventBtn::SetWinScreenMode(const EventScores&) {
    StopAll();
    rootClickable->SetEnabled(false);
    if (exclamationMark) exclamationMark->SetActive(false);
    ShowProgress(Keys().uiPrevScoreForWinScreen, Keys().uiMaxScore);
}
void FirstTryEventBtn::RunWinAnim(const EventScores& scores) {
    const int gained = GainOf(scores);
    if (gained < 1) return;
    const Info info = Keys();
    RunGain(gained, info.uiPrevScoreForWinScreen, info.uiCurrentScore, info.uiMaxScore, [this, score = info.currentClampedScore] {
        app->commands->ExecuteOrFail(UpdateFirstTryOldScoreWinScreenCommand{eventMeta.id, score});
    });
}

// ---- in a level

FirstTryCrownTooltip& FirstTryCrownTooltip::Init(App& app, const BundleEventMeta& meta) {
    const Info info(app.player().bundleEvents.GetOrNull(meta.id), meta);
    if (info.activeStep) {
        key->sprite = FirstTryKey(info.activeStepIndex);
        progress->SetValue(static_cast<float>(info.uiCurrentScore) / static_cast<float>(info.uiMaxScore), false);
        counter->SetText(fmt::format("{}/{}", info.uiCurrentScore, info.uiMaxScore));
    }
    Initialized();
    return *this;
}
void FirstTryCrownTooltip::ShowAt(const Transform& crown) {
    object->Need<Canvas>().DrawAsLargeAs(crown);
    StandAt(crown.Position());
    ShowTooltip();
}
