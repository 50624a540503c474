#include "ui/rewards/PrizeBoxes.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/Bonuses.h"
#include "engine/GlobalRandom.h"
#include "foundation/CollectionUtils.h"
#include "foundation/time/TimeFormat.h"
#include "player/PlayerProxy.h"
#include "player/gamedata/GiftLinks.h"
#include "ui/App.h"
#include "ui/helpers/SceneHelpers.h"
#include "ui/nls/LocalizedText.h"
#include "ui/nls/TextId.h"
#include "ui/rewards/RewardCounters.h"
#include "ui/sound/Sounds.h"

// ---- the box that opens by itself

BlueBoxRewardsScreen& BlueBoxRewardsScreen::Init(App& newApp, std::vector<Reward> newRewards, std::optional<StatRewardType> type,
                                                 std::optional<int> tier, std::string skeletonSkinName) {
    app = &newApp;
    rewards = std::move(newRewards);
    if (rewards.size() > maxRewards) rewards.erase(rewards.begin() + maxRewards, rewards.end());
    applyRewardType = type;
    applyRewardTier = tier;
    skinName = std::move(skeletonSkinName);
    Initialized();
    return *this;
}

void BlueBoxRewardsScreen::BeforeFirstShow() {
    PresentScreen::BeforeFirstShow();
    if (applyRewardType) app->commands->ExecuteOrFail(TransferRewardsCommand(rewards, *applyRewardType, applyRewardTier));
}
void BlueBoxRewardsScreen::Show(Callback onComplete) {
    PresentScreen::Show(std::move(onComplete));
    okBtn->onClick.Add(this, [this] { Take(); });
    okBtn->transform->SetLocalScale(0);

    rewardSkeleton->SetSkin(skinName);
    rewardSkeleton->Play("box_opening");
    Sounds::PlayChestOpenDelayed(1);
    for (size_t i = 0; i < rewards.size(); ++i)
        flight->Fly(i, lidIsOff, [reward = rewards[i]](IconTextParticle& card) { card.Init(reward); });
    Tweens::Scale(okBtn->transform, 1, 0.2f).SetDelay(lidIsOff + flight->appearanceDelay * static_cast<float>(rewards.size()));
}

void BlueBoxRewardsScreen::ArrangeParts() {
    PresentScreen::ArrangeParts();
    Spread(*flight->panels, rewards.size(), static_cast<float>(rewards.size()) * 300);
    flight->Arrange(rewards.size());
}

void BlueBoxRewardsScreen::Take() {
    if (IsFinishingOrFinished()) return;
    RewardCounters::Collect(*app, rewards, flight->Pictures());
    HideAndClose();
}

std::vector<Reward> BlueBoxRewardsScreen::GetBuildingRepairRewards(App& app) {
    std::vector<Reward> drawn;
    std::vector<std::string> names;
    for (int i = 0; i < 3; ++i)
        if (auto reward = GetBuildingRepairRewardRandomlyUsingWeight(app, names)) {
            drawn.push_back(*reward);
            names.push_back(ItemIdTools::Name(reward->GetItemId()));
        }
    return drawn;
}

std::optional<Reward> BlueBoxRewardsScreen::GetBuildingRepairRewardRandomlyUsingWeight(App& app, const std::vector<std::string>& excluded) {
    const bool hasUnlimitedLives = app.playerProxy.GetActiveTownLivesContext().IsUnlimitedLives();
    std::vector<const RepairRewardMeta*> rows;
    int total = 0;
    for (auto& row : app.model->repairRewards.GetAllMetas()) {
        if ((hasUnlimitedLives && row.itemId == "unlimitedLives") || Contains(excluded, row.itemId)) continue;
        rows.push_back(&row);
        total += row.weight;
    }
    int draw = total > 0 ? GlobalRandom().NextInt(0, total) : 0;
    for (auto* row : rows) {
        draw -= row->weight;
        if (draw >= 0) continue;
        const int count = row->min < row->max ? GlobalRandom().NextInt(row->min, row->max) : row->min;
        return ItemIdTools::Reward(ItemIdTools::ParseOrFail(row->itemId), count);
    }
    return {};
}

// ---- the box that the player opens

ChestRewardsPopup& ChestRewardsPopup::Init(std::vector<Prize> newPrizes) {
    prizes = std::move(newPrizes);
    Initialized();
    return *this;
}

ChestRewardsPopup& ChestRewardsPopup::ForGiftLink(App& app, const GiftLink& gift) {
    auto showChest = [&](const std::vector<Prize>& prizes, std::function<void()> onOpened) {
        auto& chest = Templates::Create<ChestRewardsPopup>().Init(prizes);
        chest.app = &app;
        chest.rewards = gift.rewards;
        chest.onOpenChest.Add(std::move(onOpened));
        return &chest;
    };
    return *GiftLinks::OpenGiftPopupTask(gift, showChest, [&app](const GiftLink& opened) {
        app.commands->ExecuteOrFail(GiftLinkRewardsCommand{opened.name, opened.rewards});
    });
}

void ChestRewardsPopup::Show(Callback onComplete) {
    PresentScreen::Show(std::move(onComplete));
    openBtn->onClick.Add(this, [this] { isOpen ? Take() : Open(); });
}
void ChestRewardsPopup::ArrangeParts() {
    PresentScreen::ArrangeParts();
    Spread(*flight->panels, Cards(), static_cast<float>(Cards()) * 300);
    flight->Arrange(Cards());
}

void ChestRewardsPopup::Open() {
    isOpen = true;
    Sounds::PlayChestOpen();
    box->Play("box_opening2");
    Invoke(cardsAnimationDelay, [this] { OnChestOpenEnd(); });
    openBtn->object->SetActive(false);
    LocalizedText::Of(*openTxt).Initialize(TextId::text_gotit);
    onOpenChest();
}

void ChestRewardsPopup::OnChestOpenEnd() {
    for (size_t i = 0; i < Cards(); ++i)
        flight->Fly(i, 0, [prize = prizes[i]](IconTextParticle& card) {
            card.SetIcon(FindLargeIcon(prize.iconPath));
            const bool isTime = prize.itemId == ItemId::unlimitedLives; // if so, prize.count is in minutes
            card.SetText(isTime ? TimeFormatUtils::FormatSecondsToMinutesTxt(60 * prize.count) : "+" + std::to_string(prize.count));
        });
    openBtn->transform->SetLocalScale(0);
    openBtn->object->SetActive(true);
    Tweens::Scale(openBtn->transform, 1, 0.2f).SetEase(Ease::OutBack).SetDelay(flight->appearanceDelay * static_cast<float>(Cards()));
}

void ChestRewardsPopup::Take() {
    if (IsFinishingOrFinished()) return;
    if (app) RewardCounters::Collect(*app, rewards, flight->Pictures());
    HideAndClose();
    onTakePrizes();
}
