#include "ui/rewards/RewardItems.h"
#include "foundation/time/TimeFormat.h"
#include "ui/helpers/SceneHelpers.h"
#include "ui/widgets/Layouts.h"

void IconText::SetText(std::string description) {
    if (alone && description.empty()) {
        auto& picture = icon->GetRectTransform();
        picture.SetAnchoredPosition(alone->AnchoredPosition());
        picture.SetSize(alone->Size());
    }
    descriptionTxt->SetText(std::move(description));
}

void SimpleRewardItem::SetTime(const std::string& text) {
    if (!timer || !ribbon) return SetText(text);
    descriptionTxt->object->SetActive(false);
    timer->transform->Parent()->object->SetActive(true);
    ribbon->SetActive(true);
    if (ribbonBg) ribbonBg->SetActive(true);
    timer->SetText(text);
}

void SimpleRewardItem::Init(App&, const Reward& reward) {
    const std::string& path = ItemIdTools::Meta(reward.GetItemId()).iconPath;
    SetIcon(card ? SpriteRef(FindLargeIcon(path)) : ResourcesHelper::LoadSprite(path));
    switch (reward.type) {
    case RewardType::Item: return SetText((reward.IsCoins() ? "" : "+") + std::to_string(reward.amount));
    case RewardType::Life: return SetText(reward.amount == 1 ? "" : "+" + std::to_string(reward.amount));
    case RewardType::UnlimitedItems: return SetTime(TimeFormatUtils::SecondsDurationToTimerTextShort(reward.amount));
    case RewardType::UnlimitedLives: return SetTime(reward.GetShortNlsString());
    }
    throw InvalidOperationError("Unknown reward type Core.Models.Rewards.Reward");
}

void SimpleRewardItem::Fill(Transform& container, App& app, const std::vector<Reward>& rewards) {
    const std::string_view path = rewards.size() > 5 ? smallerTemplate.path : useTemplate.path;
    for (auto& reward : rewards) Templates::Create<SimpleRewardItem>(path, Templates::Under(container)).Init(app, reward);
    auto* grid = container.object->Get<GridLayoutGroupTailCentering>();
    if (!grid || rewards.empty()) return;
    grid->cellSize = container.Children().back()->GetRectTransform().Size();
    const size_t rows = (rewards.size() + 5) / 6; // at most six rewards in a row, and rows of nearly the same length
    grid->constraint = GridLayoutGroupTailCentering::Constraint::FixedColumnCount;
    grid->SetConstraintCount(static_cast<int>((rewards.size() + rows - 1) / rows));
}
