#include "ui/rewards/RewardScreens.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/Bonuses.h"
#include "engine/draw/Screen.h"
#include "ui/App.h"
#include "ui/nls/LocalizedText.h"
#include "ui/rewards/RewardCounters.h"
#include "ui/sound/Sounds.h"
#include "ui/widgets/Layouts.h"

void RewardListScreen::Fill(App& newApp, std::vector<Reward> newRewards, std::optional<StatRewardType> type, std::optional<int> tier,
                            float size, float width) {
    app = &newApp;
    rewards = std::move(newRewards);
    applyRewardType = type;
    applyRewardTier = tier;
    SimpleRewardItem::Fill(*rewardContainer, newApp, rewards);
    sizeInRow = size;
    rowWidth = width;
    slotsInRow = rewardContainer->object->Need<GridLayoutGroupTailCentering>().constraintCount;
    ArrangeParts(); // sets the screen's scale, which Keep() needs before the screen is shown
}
void RewardListScreen::ArrangeParts() {
    PresentScreen::ArrangeParts();
    constexpr float widest = 1000;
    auto& grid = rewardContainer->object->Need<GridLayoutGroupTailCentering>();
    const Vec2 slot = grid.cellSize + grid.spacing;
    const size_t inRow = CardsInRow(rewards.size());
    const bool hasRows = inRow < rewards.size();
    Transform& slots = *rewardContainer->Parent();
    slots.SetLocalScale(hasRows ? std::min(rowHeight / slot.y, widest / (slot.x * static_cast<float>(inRow))) : sizeInRow);
    grid.SetConstraintCount(hasRows ? static_cast<int>(inRow) : slotsInRow);
    Spread(slots, rewards.size(), rowWidth);
}
void RewardListScreen::Show(Callback onComplete) {
    PresentScreen::Show(std::move(onComplete));
    Sounds::PlayChestOpen();
}
void RewardListScreen::Credit() {
    if (applyRewardType) app->commands->ExecuteOrFail(TransferRewardsCommand(rewards, *applyRewardType, applyRewardTier));
}
void RewardListScreen::OnOkClicked() {
    if (IsFinishingOrFinished()) return;
    Credit();
    std::vector<const Image*> pictures;
    for (auto* slot : rewardContainer->object->GetAllInChildren<SimpleRewardItem>()) pictures.push_back(slot->icon.get());
    RewardCounters::Collect(*app, rewards, pictures, later);
    HideAndClose();
}

SimpleRewardsScreen& SimpleRewardsScreen::Init(App& newApp, std::vector<Reward> newRewards, std::optional<StatRewardType> type,
                                               std::optional<int> tier) {
    okBtn->onClick.Add(this, [this] { OnOkClicked(); });
    okBtn->transform->SetLocalScale(0);
    static constexpr float sizes[] = {1.3f, 1.3f, 1.2f, 1.2f, 1.06f, 1.06f, 1}; // scale of the slots, by the number of rewards
    constexpr float inTwoRows = 0.8f;                                           // so that two rows fit between the ribbon and the box
    const float size = newRewards.size() < std::size(sizes) ? sizes[newRewards.size()] : inTwoRows;
    const float width = static_cast<float>(newRewards.size()) * 290 * size;
    Fill(newApp, std::move(newRewards), type, tier, size, width);
    rewardContainer->SetLocalScale(0);
    Initialized();
    return *this;
}
SimpleRewardsScreen& SimpleRewardsScreen::OutOf(std::string_view templatePath, const std::string& skin) {
    auto& other = Templates::Create<Animator>(templatePath, Templates::Under(*box->transform->Parent()));
    box->object->Destroy();
    box = other;
    box->SetSkin(skin);
    return *this;
}
SceneObject& SimpleRewardsScreen::Keep(SceneObject& seen, Vec2 to, float scale) {
    show->SetActive(false);
    SceneObject& copy = seen.Copy(show->transform->Parent());
    copy.transform->SetAsFirstSibling();
    // Calculates where `seen` is in this screen's coordinates. The screen's transform can't do it yet: its scale is set, but it
    // is moved to the middle of the display only when the screen is shown.
    const float size = transform->LocalScale().x;
    copy.transform->SetLocalPosition((Vec2(seen.transform->Position()) - Screen::Size() / 2) / size);
    copy.transform->SetLocalScale(1 / size);
    Tweens::LocalMove(copy.transform, to, glideDuration).SetEase(Ease::InOutSine);
    Tweens::Scale(copy.transform, scale, glideDuration).SetEase(Ease::InOutSine);
    return copy;
}
void SimpleRewardsScreen::Show(Callback onComplete) {
    RewardListScreen::Show(std::move(onComplete));
    if (show->IsActive()) Invoke(opensAfter, [this] { box->Play("box_opening2"); });
    Tweens::Scale(rewardContainer.get(), 1, rewardScaleDuration).SetEase(Ease::OutBack).OnComplete([this] {
        Tweens::Scale(okBtn->transform, 1, okBtnScaleDuration);
    });
    float after = opensAfter + firstSlotAfter;
    for (auto* slot : rewardContainer->object->GetAllInChildren<SimpleRewardItem>()) {
        slot->card->transform->SetLocalScale(0);
        Invoke(std::exchange(after, after + betweenSlots), [this, slot] { Launch(*slot); });
    }
}
void SimpleRewardsScreen::Launch(SimpleRewardItem& slot) {
    Transform* card = slot.card->transform;
    card->SetLocalPosition(slot.transform->LocalPoint(mouth->Position()));
    card->SetLocalAngle(-14);
    Tweens::Scale(card, 1, slotFlyDuration);
    Tweens::Rotate(card, 0, slotFlyDuration);
    Tweens::LocalMoveY(card, 0, slotFlyDuration).SetEase(Ease::OutBack);
    Tweens::LocalMoveX(card, 0, slotFlyDuration).SetEase(Ease::Linear).OnComplete([&slot] {
        Sounds::PlayCardOpen();
        slot.card->SetTrigger("run");
    });
}

EventStartRewardScreen& EventStartRewardScreen::Init(App& newApp, std::vector<Reward> newRewards, std::optional<StatRewardType> type,
                                                     const TextId0& title, std::optional<int> tier) {
    selfBtn->onClick.Add(this, [this] { OnOkClicked(); });
    LocalizedText::Of(*titleTxt).Initialize(title);
    const auto count = static_cast<float>(newRewards.size());
    const float size = std::min(1.5f, 5.2f / count); // scale of the slots: the fewer there are, the larger
    Fill(newApp, std::move(newRewards), type, tier, size, std::max(1100.0f, 300 * size * count));
    Initialized();
    return *this;
}
