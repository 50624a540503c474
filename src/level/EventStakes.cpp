#include "level/EventStakes.h"
#include "commands/core/CommandContext.h"
#include "engine/motion/Tween.h"
#include "foundation/EvtType.h"
#include "foundation/time/ServerTime.h"
#include "player/gamedata/BundleEventMeta.h"
#include "player/state/Player.h"
#include "ui/App.h"
#include "ui/helpers/ResourcesHelper.h"
#include "ui/services/LiveEventsInfo.h"
#include "ui/services/Reports.h"
#include "ui/widgets/TownBtn.h"

const BundleEventMeta* FindCrownEvent(const App& app, int levelNum) {
    const BundleEventMeta* event = app.game->events.GetFirstActive(EvtType::firstTry, app.player(), ServerTime::GetUtcNow());
    return event && app.player().bundleEvents.Get(event->id).firsttry.IsCrownAvailable(levelNum) ? event : nullptr;
}

void HeartAtStake::Init(const App& app, const GameCore& core) {
    object->SetActive(core.PledgeLifeOnLevelStart() && !app.game->Lives().IsUnlimitedLives());
    const bool isWooden = app.player().woodenLives.active && app.player().ActiveTownId() == TownInfos::secondTownId;
    for (auto [half, side] : {std::pair(left.get(), "left"), {right.get(), "right"}})
        half->sprite = ResourcesHelper::LoadSprite(fmt::format("heart-{}{}", isWooden ? "wooden-" : "", side));
}

std::vector<const BundleEventMeta*> ChestEvents::Giving(const App& app, int attempts) {
    if (attempts >= chests) return {};
    auto events = app.game->events.GetActive(app.player(), ServerTime::GetUtcNow());
    std::erase_if(events, [](auto* event) { return event->tpe != EvtType::chest || !event->IsPackThere(); });
    return events;
}
SceneObject& ChestEvents::Show(const App& app, const BundleEventMeta& event, const SceneObject& usual, std::string_view part) {
    const SceneObject* own = app.Get<LiveEventsInfo>().FindOwnTemplate(event, usual.name);
    SceneObject& copy = (own ? *own : usual).Copy(usual.transform->Parent());
    for (Transform* child : copy.transform->Children()) child->object->SetActive(child->object->name == part);
    copy.SetActive(true);
    return copy;
}

void EventStakes::AddChests(App& newApp, const GameCore& core) {
    app = &newApp;
    const int attempts = core.GetAttemptsCount();
    for (const BundleEventMeta* event : ChestEvents::Giving(*app, attempts)) {
        ChestEvents::Show(*app, *event, *confirmPopupIcon, fmt::format("attempt{}", attempts));
        isEmpty = false;
    }
}

void EventStakes::AddScores(App& newApp, const GameCore& core) {
    app = &newApp;
    const DateTime now = ServerTime::GetUtcNow();
    const auto scores = core.TOM2Manager.GetActiveTOsScores();
    const auto running = app->game->events.GetActive(app->player(), now);
    for (EvtType type : {EvtType::tournament, EvtType::hourCompetition, EvtType::bracelet}) {
        const auto atStake = std::ranges::find_if(running, [&](auto* one) {
            const bool isOpen = type != EvtType::tournament || !one->IsPassed(now);
            return one->tpe == type && isOpen && scores.contains(one->id) && scores.at(one->id) > 0;
        });
        if (atStake == running.end()) continue;
        const BundleEventMeta* meta = *atStake;
        const EventState* state = app->player().bundleEvents.GetOrNull(meta->id);
        if (type == EvtType::hourCompetition && (!state || !state->GetStarted(*meta) || meta->IsCollectRewardState(*state, now))) continue;
        Add(EventBtn::TokenOf(*meta), fmt::format("−{}", scores.at(meta->id)));
    }
    const BundleEventMeta* firstTry = FindCrownEvent(*app, core.LevelStructure.LevelId);
    if (!firstTry || !firstTry->firstTry) return;
    // Each step of the event has a better chest. The player loses only one of the keys that it needs.
    const auto& steps = firstTry->firstTry->steps;
    const int score = app->player().bundleEvents.Get(firstTry->id).firsttry.prevScore;
    const auto active = std::ranges::find_if(steps, [&](auto& step) { return step.count > score; });
    static constexpr const char* metals[] = {"bronze", "silver", "gold"};
    if (active == steps.end()) return;
    const std::string metal = metals[std::min<size_t>(static_cast<size_t>(active - steps.begin()), 2)];
    Add("chest-" + metal, fmt::format("−1<sprite=\"first-try-key-{}\" index=0>", metal));
}

void EventStakes::Add(const std::string& picture, const std::string& count) {
    isEmpty = false;
    SceneObject& copy = slotTemplate->object->Copy(slotTemplate->transform->Parent());
    copy.SetActive(true);
    auto& slot = copy.Need<StakeSlot>();
    slot.icon->sprite = ResourcesHelper::LoadSprite(picture);
    slot.count->SetText(count);
}

static constexpr float mostStakes = 4; // if there are more stakes than this, they are drawn smaller
bool EventStakes::Warn() {
    if (isEmpty || HasWarned()) return false;
    object->SetActive(true);
    Transform& row = *slotTemplate->transform->Parent();
    const auto stakes = std::ranges::count_if(row.Children(), [](Transform* stake) { return stake->object->IsActive(); });
    row.SetLocalScale(std::min(1.0f, mostStakes / static_cast<float>(stakes)));
    transform->SetLocalScale(0.1f);
    Tweens::Scale(transform, 1, 0.5f).SetEase(Ease::OutBack);
    app->Get<StatsModule>().OnPredefeatConfirmShow();
    return true;
}
