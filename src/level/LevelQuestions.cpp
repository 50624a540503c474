#include "level/LevelQuestions.h"
#include "commands/core/CommandsOldModule.h"
#include "commands/families/LevelPlay.h"
#include "engine/Clock.h"
#include "foundation/CollectionUtils.h"
#include "level/VideoAds.h"
#include "player/gamedata/Boosters.h"
#include "ui/App.h"
#include "ui/helpers/SceneHelpers.h"
#include "ui/nls/LocalizedText.h"
#include "ui/nls/TextId.h"
#include "ui/services/Reports.h"
#include "ui/services/Shop.h"
#include "ui/sound/Sounds.h"
#include "ui/widgets/SmallViews.h"

// ---- out of moves

// Offers a video ad only once in a level, and only before any moves were bought.
PreDefeatPopup& PreDefeatPopup::Create(App& app, GameCore& core) {
    const bool isFirst = core.TurnsManager.paidContinuations == 0 && core.TurnsManager.adsContinuations == 0;
    return Templates::Create<PreDefeatPopup>(isFirst && VideoAds::CanWatchForReward(app) ? withFilm : useTemplate.path).Init(app, core);
}

static std::string Extra(int moves) { return "+" + TextId::popup_preDefeat_moves.GetText(moves); }

PreDefeatPopup& PreDefeatPopup::Init(App& newApp, GameCore& newCore) {
    app = &newApp;
    core = &newCore;
    const RebuyMovesMeta& offer = PriceHelper::GetBuyExtraTurnsRebuyMoves(*app->model, core->TurnsManager.paidContinuations);
    ShowHardness(*object, core->LevelStructure.HardnessType);
    if (advBtn) {
        buyBtnText->SetText(Extra(offer.moves));
        advBtn->SetText(Extra(VideoAds::turnsAddForAds));
        advBtn->onClick.Add(this, [this] { AdvClicked(); });
        VideoAds::EnableOnceReady(*app, *advBtn);
    } else {
        OfferOnlyCoins();
    }
    buyBtnCost->SetText(std::to_string(offer.coins));
    const bool costsCoins = core->Started().reason != Match3GameReason::LevelEditor; // a designer's test game costs nothing
    for (Component* price : std::initializer_list<Component*>{buyBtnCost.get(), buyBtnCoin.get(), coinsPane.get()})
        price->object->SetActive(costsCoins);
    // The button grows with its text up to a limit; then the text shrinks.
    auto& buyBtnRow = buyBtnHorizontal->GetRectTransform();
    auto& buyBtnPlace = buyBtn->GetRectTransform();
    Layout::RebuildNow(buyBtnRow);
    const float width = buyBtnPlace.Size().x, rim = width - buyBtnRow.Size().x;
    buyBtnPlace.SetSizeAlong(0, std::clamp(buyBtnHorizontal->sizes[0].preferred + rim, width, widestButton));
    // This picture shows the number of moves on offer. It isn't needed if there is a button for an ad, because then the texts of
    // both buttons contain the number.
    moves->object->SetActive(!advBtn);
    moves->sprite = ResourcesHelper::LoadSprite(offer.moves < 15 ? "moves-5" : "moves-15");
    for (size_t i = 0; i < extras.size(); ++i) {
        extras[i]->object->SetActive(i < offer.rewards.size());
        if (i < offer.rewards.size()) extras[i]->sprite = ResourcesHelper::LoadSprite(ItemMetas::Get(offer.rewards[i].Id).iconPath);
    }
    // The text takes the width that the pictures beside it leave free.
    auto* place = &descriptionTxt->GetRectTransform();
    const Transform& row = *place->Parent();
    float room = row.GetRectTransform().Size().x;
    for (Transform* picture : row.Children())
        if (picture != place && picture->object->IsActive())
            room -= picture->GetRectTransform().Size().x + row.object->Need<LineLayout>().spacing;
    room = std::min(room, widestWords);
    const Vec2 words = descriptionTxt->PreferredSize(room);
    // A text with too many lines gets the whole width, and shrinks until it fits.
    place->SetSizeAlong(0, words.y > place->Size().y ? room : words.x);
    tasksPanel->Initialize(core->LevelTasksProgress.Tasks);
    coinsPane->Init(*app, false);
    if (costsCoins) coinsPane->ShowPrice(*buyBtn, offer.coins);
    HideCloseButton(); // the button at the bottom does the same, and has a text
    heart->Init(*app, *core);
    stakes->AddChests(*app, *core);
    stakes->AddScores(*app, *core);
    buyBtn->onClick.Add(this, [this] { BuyClicked(); });
    closeBtn->isCostly = blackVeil->isCostly = true;
    closeBtn->onClick.Add(this, [this] { GiveUp(); });
    blackVeil->onClick.Add(this, [this] {
        if (Clock::Time() >= asksFrom) GiveUp();
    });
    Initialized();
    return *this;
}
void PreDefeatPopup::OfferOnlyCoins() {
    const int moves = PriceHelper::GetBuyExtraTurnsRebuyMoves(*app->model, core->TurnsManager.paidContinuations).moves;
    LocalizedText::Of(*descriptionTxt)
        .Initialize(UILocalizedTextData::WithReplaceConst(TextId::popup_preDefeat_add_5_moves.Key(), "{1}", std::to_string(moves)));
}
void PreDefeatPopup::BeforeFirstShow() {
    CommonPopup::BeforeFirstShow();
    asksFrom = Clock::Time() + 1;
}

void PreDefeatPopup::BuyClicked() {
    const int paid = core->TurnsManager.paidContinuations;
    const RebuyMovesMeta& offer = PriceHelper::GetBuyExtraTurnsRebuyMoves(*app->model, paid);
    auto goOn = [app = app, core = core, &offer] {
        core->TurnsManager.OnBuyExtraTurns(offer.moves);
        std::vector<BoosterId> boosters;
        for (auto& meta : app->model->boosters.GetAllMetas())
            if (Contains(offer.rewards, meta.itemId, &OldReward::Id)) boosters.push_back(meta.boosterId);
        core->AddBoostersOnField(boosters);
        core->OnGridStableManagers.IsWaitingForStable = true; // the board continues from where it stopped
    };
    if (core->Started().reason == Match3GameReason::LevelEditor) return CloseAndThen(goOn);
    const BuyExtraTurnsCommand buy{paid, offer, "PreDefeatUI"};
    if (!app->commandsOld->CheckFast(buy)) { // too few coins: opens the popup that sells coins, if the game has one
        coinsPane->ShowShortage();
        if (CommonPopup* bank = app->Get<Shop>().MaybeOpenBank(*app, this)) GoIn(*bank);
        return;
    }
    CloseAndThen([app = app, core = core, buy, &offer, goOn, after = std::make_shared<Listeners<>>(std::move(onAfterBuy))] {
        // If the purchase is refused, the moves are offered again.
        if (!app->commandsOld->TryExecute(buy)) return core->OnPreDefeat(DefeatReason::NO_TURNS);
        app->Get<StatsModule>().OnItemSpend("moves", offer.moves);
        for (auto& reward : offer.rewards) app->Get<StatsModule>().OnItemSpend(reward.Id, reward.Count);
        goOn();
        (*after)();
    });
}
void PreDefeatPopup::AdvClicked() {
    if (!app->Get<Ads>().IsRewardedVideoPreloaded()) return;
    SetInteractable(false);
    app->Get<Ads>().ShowRewardedVideo(AdRewardType::moreTurns, [self = Ref(this)](bool isWatched) {
        if (self) self->FilmEnded(isWatched);
    });
}
void PreDefeatPopup::FilmEnded(bool isWatched) {
    if (!isWatched) { // only the offer for coins is left: close the gap of the ad's button
        OfferOnlyCoins();
        advBtn->object->SetActive(false);
        const Vec2 aside{closeBtn->transform->LocalPosition().x, 0};
        for (Component* rest : std::initializer_list<Component*>{closeBtn.get(), heart.get()}) {
            auto& place = rest->GetRectTransform();
            place.SetAnchoredPosition(place.AnchoredPosition() - aside);
        }
        return SetInteractable(true);
    }
    CloseAndThen([app = app, core = core] {
        app->Get<StatsModule>().OnItemSpend("moves", VideoAds::turnsAddForAds);
        core->TurnsManager.OnExtraTurnsForAds(VideoAds::turnsAddForAds);
        core->OnGridStableManagers.IsWaitingForStable = true;
    });
}

void PreDefeatPopup::GiveUp() {
    if (stakes->Warn()) return;
    SetInteractable(false);
    VideoAds::ShowBeforeGoingOn(*app, AdInterstitialType::loseMatch3, [self = Ref(this)] {
        if (self) self->Close();
    });
}
void PreDefeatPopup::Close() {
    CloseAndThen([core = core, closed = std::make_shared<Listeners<>>(std::move(onCloseClicked))] {
        PredefeatCanceledEvent event;
        event.progress = &core->LevelTasksProgress;
        UIEventManager::OnEvent(event);
        (*closed)();
    });
}
// Calls `then` once the popup has closed, unless the level has been left by then. Developers can leave it at any moment.
void PreDefeatPopup::CloseAndThen(std::function<void()> then) {
    // Compares the statistics, because the next level may use the same memory as this one.
    HideAndClose([statistics = core->Statistics, then = std::move(then)] {
        if (GameCore::IsMatch3() && GameCore::Instance().Statistics == statistics) then();
    });
}

// ---- leave?

void ExitLevel::Initialize(const GameCore& core, std::function<void()> onContinue) {
    ShowHardness(*object, core.LevelStructure.HardnessType);
    tasksPanel->Initialize(core.LevelTasksProgress.Tasks);
    heart->Init(*app, core);
    stakes->AddChests(*app, core);
    continueBtn->onClick.Add(this, [this, onContinue] { Close(onContinue); });
    exitBtn->isCostly = blackVeil->isCostly = true;
    exitBtn->onClick.Add(this, [this, &progress = core.LevelTasksProgress] { Quit(progress); });
    blackVeil->onClick.Add(this, [this, onContinue, &progress = core.LevelTasksProgress] {
        if (stakes->HasWarned()) Quit(progress);
        else Close(onContinue);
    });
    TweenIn();
}
void ExitLevel::Quit(const LevelTasksProgress& progress) {
    if (stakes->Warn()) return;
    object->SetActive(false);      // destroyed only after this frame is drawn
    CommonPopup::UncoverInDusk(0); // until the offer to try again darkens the screen
    CloseUI();
    QuitLevelEvent event;
    event.progress = &progress;
    UIEventManager::OnEvent(event);
}
void ExitLevel::Close(std::function<void()> onClosed) {
    TweenOut([this, onClosed] {
        CloseUI();
        if (onClosed) onClosed();
    });
}

// ---- a new booster

static const TextId0& TextOf(ItemId itemId) {
    switch (itemId) {
    case ItemId::bomb: return TextId::popup_new_booster_text_bomb;
    case ItemId::rocket: return TextId::popup_new_booster_text_rocket;
    case ItemId::rainbow: return TextId::popup_new_booster_text_rainbow;
    case ItemId::pick: return TextId::popup_new_booster_text_pick;
    case ItemId::hammer: return TextId::popup_new_booster_text_hammer;
    case ItemId::hand: return TextId::popup_new_booster_text_hand;
    default: throw ArgumentError("Unknown itemId: " + EnumName(itemId));
    }
}

NewBoosterPopup& NewBoosterPopup::Init(ItemId itemId, std::function<void()> callback) {
    image->sprite = FindLargeIcon(BoosterHelper::MaybeGetBoosterAlternativeIconPath(itemId));
    LocalizedText::Of(*descriptionTxt).Initialize(TextOf(itemId));
    for (Btn* button : {okBtn.get(), closeBtn.get(), blackVeil.get()})
        button->onClick.Add(this, [this, callback] { HideAndClose(callback); });
    Initialized();
    return *this;
}
void NewBoosterPopup::Show(Callback onComplete) {
    CommonPopup::Show(std::move(onComplete));
    Sounds::PlayWindowOpen();
}
