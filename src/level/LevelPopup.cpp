#include "level/LevelPopup.h"
#include "commands/families/LevelPlay.h"
#include "level/EventStakes.h"
#include "player/rewards/MaterialRewards.h"
#include "player/state/Player.h"
#include "ui/App.h"
#include "ui/nls/LocalizedText.h"
#include "ui/nls/TextId.h"
#include "ui/nls/TextIdFn.h"
#include "ui/services/Flow.h"
#include "ui/services/Offers.h"
#include "ui/services/Reports.h"
#include "ui/services/Shop.h"
#include "ui/sound/Sounds.h"
#include "ui/widgets/SmallViews.h"

void HouseNeed::Init(const App& app, ItemId material, int wonNow) {
    const auto step = MaterialRewards::NextStep(app.model->buildings, app.player(), app.player().ActiveTownId());
    const auto cost = std::ranges::find(step, material, &ItemAndCount::itemId);
    const int have = app.player().items.GetAmount(material);
    const bool isNeeded = cost != step.end() && have - wonNow < cost->count;
    object->SetActive(isNeeded);
    if (!isNeeded) return;
    count->SetText(fmt::format("{}/{}", std::min(have, cost->count), cost->count));
    done->SetActive(have >= cost->count);
    plate->SetActive(!done->IsActive());
}

void LevelPopup::Fill(App& newApp, int newBuildingId, std::shared_ptr<const LevelStructure> newLevel) {
    app = &newApp;
    buildingId = newBuildingId;
    const BuildingMeta* meta = app->model->buildings.GetMetaById(buildingId);
    const PlayerBuilding building = app->player().buildings.GetById(buildingId);
    sagaLoop = building.sagaLoop;
    level = newLevel ? std::move(newLevel) : app->levels->GetLevelStructure(building.levelNum);
    if (!level) throw InvalidOperationError(fmt::format("There is no level {} for building {}", building.levelNum, buildingId));

    playBtn->onClick.Add(this, [this] { OnPlayClicked(); });
    closeBtn->onClick.Add(this, [this] { OnCloseClicked(); });
    blackVeil->onClick.Add(this, [this] { OnCloseClicked(); });

    // The level's hardness is shown on a plate of its own, below the ribbon.
    const TextId1& number = TextIdFn::StartMatch3LevelNumber(level->HardnessType);
    for (auto [label, line] : {std::pair(levelNumber.get(), 0), std::pair(hardness.get(), 1)}) {
        auto& text = LocalizedText::Of(*label);
        text.line = line;
        text.Initialize(UILocalizedTextData::WithReplaceConst(number.Key(), "{1}", std::to_string(building.levelsPassed + 1)));
    }
    if (meta) LocalizedText::Of(*title).Initialize(meta->titleTextId);
    else title->SetText("");
    taskPanel->Initialize(LevelTasksProgress::GoalsOf(*level));
    boosterPanel->Initialize(*app);
    boosterPanel->onBuy.Add(this, [this](const BoosterMeta& booster) { boosterPanel->Sell(booster, *this); });
    for (size_t i = 0; i < materials.size(); ++i) {
        const bool isThere = meta && i < meta->givesMaterials.size();
        materials[i]->object->SetActive(isThere);
        if (!isThere) continue;
        materials[i]->sprite = ResourcesHelper::LoadSprite(ItemMetas::Get(meta->givesMaterials[i]).iconPath);
        needs[i]->Init(*app, meta->givesMaterials[i]);
    }
    ShowHardness(*object, level->HardnessType);
    if (hardness->transform->Parent()->object->IsActive()) MakeRoomForHardness();
    crown->SetActive(FindCrownEvent(*app, level->LevelId));
    ShowChests();
    if (tutor) {
        tutor->object->SetActive(buildingId == TownInfos::firstBuildingId && app->player().CampaignProgress() == 1);
        tutor->Init(TextId::tutorial_start_match3_text);
    }
    Initialized();
}

void LevelPopup::MakeRoomForHardness() {
    auto raise = [](Transform* part, float by) {
        auto& rect = part->GetRectTransform();
        rect.SetAnchoredPosition(rect.AnchoredPosition() + Vec2{0, by});
    };
    const HardnessPlate& plate = hardness->transform->Parent()->object->Need<HardnessPlate>();
    raise(title->transform->Parent(), plate.raisesRibbon);
    for (Transform* part : plate.transform->Parent()->Children()) {
        const float y = part->GetRectTransform().AnchoredPosition().y;
        const auto row = std::ranges::find_if(plate.lowers, [y](Vec2 row) { return y > row.x; });
        if (part != plate.transform && row != plate.lowers.end()) raise(part, -row->y);
    }
}

static void OpenForAWhile(Btn& button, SceneObject& tooltip) {
    Sounds::PlayClick();
    button.SetInteractable(false);
    Vec3 beside = tooltip.transform->Position();
    beside.y = button.transform->Position().y; // next to the chest that was tapped: there may be several
    tooltip.transform->SetPosition(beside);
    tooltip.transform->SetLocalScale(0);
    tooltip.transform->SetAsLastSibling();
    tooltip.SetActive(true);
    Tweens::NewSequence(tooltip.transform)
        .Append(Tweens::Scale(tooltip.transform, 1, 0.5f))
        .AppendInterval(2)
        .Append(Tweens::Scale(tooltip.transform, 0, 0.5f))
        .AppendCallback([button = Ref(&button), &tooltip] {
            tooltip.SetActive(false);
            if (button) button->SetInteractable(true);
        });
}
void LevelPopup::ShowChests() {
    static const struct {
        // Names of objects in the template. Each tooltip is named after the number of attempts left.
        const char *icon, *tooltip;
        const TextId0& title;
    } chests[ChestEvents::chests] = {{"gold", "3", TextId::tooltip_gold_title},
                                     {"silver", "2", TextId::tooltip_silver_title},
                                     {"bronze", "1", TextId::tooltip_bronze_title}};
    const PlayerZqLevel* record = app->player().levels.Get(level->LevelId);
    const int attempts = record ? record->attempts : 0;
    for (const BundleEventMeta* event : ChestEvents::Giving(*app, attempts)) {
        SceneObject& icon = ChestEvents::Show(*app, *event, *startIcon, chests[attempts].icon);
        SceneObject& hint = ChestEvents::Show(*app, *event, *tooltip, chests[attempts].tooltip);
        if (auto* title = hint.GetInChildren<LocalizedText>()) title->Initialize(chests[attempts].title);
        hint.SetActive(false);
        for (Btn* button : icon.GetAllInChildren<Btn>()) button->onClick.Add(this, [button, &hint] { OpenForAWhile(*button, hint); });
    }
}

void LevelPopup::Show(Callback onComplete) {
    boosterPanel->UpdateSlots();
    CommonPopup::Show([this, onComplete = std::move(onComplete)] {
        if (onComplete) onComplete();
        boosterPanel->ShowNewBooster(level->LevelId);
    });
    if (tutor && tutor->object->IsActive()) tutor->AnimateCharThenText({});
}

void LevelPopup::OnPlayClicked() {
    if (app->game->Lives().IsZeroLives()) {
        if (CommonPopup* refill = app->Get<LivesPopups>().CreateNoLives(*app)) GoIn(*refill);
        return;
    }
    StartLevel start(level, sagaLoop, Match3GameReason::Common, boosterPanel->GetSelected(), {}, {}, buildingId);
    if (!StartMatch3Command::IsCanStartLevel(*app->game, start.boosters.Boosters, false)) return;
    onPlay();
    Callback play = [app = app, start = std::move(start)] {
        app->Get<StatsModule>().OnPreLevelStart(start);
        app->Get<DuvadeModule>().TrackGameplayMarker("startGame");
        app->flow->PlayLevel(start);
    };
    if (GameCore::IsMatch3()) return HideAndClose(std::move(play)); // a lost level stays in view until the popup has closed
    HideAndClose();
    play(); // the curtain closes at the same time as the popup
}

RetryMatch3Popup& RetryMatch3Popup::Init(App& newApp, int buildingId, std::shared_ptr<const LevelStructure> level) {
    Fill(newApp, buildingId, std::move(level));
    livesPane->Init(*app);
    livesPane->onClick.Add(this, [this] { GoIn(livesPane->InitTemplateOnClick()); });
    return *this;
}
void RetryMatch3Popup::SayThatNoMoveWasLeft() {
    for (Transform* part : levelNumber->transform->Parent()->Children()) part->object->SetActive(part == levelNumber->transform);
    LocalizedText::Of(*levelNumber).Initialize(TextId::popup_retry_noMove);
}
void RetryMatch3Popup::OnCloseClicked() {
    app->Get<StatsModule>().OnInventory();
    app->Get<DuvadeModule>().TrackGameplayMarker("endGame");
    HideAndClose([] { UIEventManager::OnEvent(RetryCanceledEvent()); });
}
