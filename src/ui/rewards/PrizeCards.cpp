#include "ui/rewards/PrizeCards.h"
#include "engine/motion/Tween.h"
#include "foundation/time/TimeFormat.h"
#include "ui/helpers/SceneHelpers.h"
#include "ui/sound/Sounds.h"

// ---- the card

void IconTextParticle::Init(const Reward& reward) {
    SetIcon(FindLargeIcon(ItemIdTools::Meta(reward.GetItemId()).iconPath));
    SetText(InitPrizeAmount(reward));
}
std::string IconTextParticle::InitPrizeAmount(const Reward& reward) {
    switch (reward.type) {
    case RewardType::Item: return (reward.IsCoins() ? "" : "+") + std::to_string(reward.amount);
    case RewardType::Life: return reward.amount == 1 ? "" : "+" + std::to_string(reward.amount);
    case RewardType::UnlimitedLives: return reward.GetShortNlsString();
    case RewardType::UnlimitedItems: return TimeFormatUtils::SecondsDurationToTimerTextShort(reward.amount);
    }
    throw InvalidOperationError("Unknown reward type Core.Models.Rewards.Reward");
}
void IconTextParticle::RunParticlesAnim() {
    particles->object->SetActive(true);
    particles->Play();
    animator->SetTrigger("run");
}

// ---- the flight

void PrizeFlight::Arrange(size_t count) {
    card->object->SetActive(false);
    const auto& all = panels->Children();
    for (auto* panel : all) panel->object->SetActive(false);
    activePanel = all.at(count >= 1 && count <= all.size() ? count - 1 : 0)->object;
    activePanel->SetActive(true);
    for (auto* image : activePanel->GetAllInChildren<Image>(true)) image->SetEnabled(false);
    for (size_t i = 0; i < flown.size(); ++i)
        if (flown[i]) flown[i]->transform->SetPosition(activePanel->transform->Children().at(i)->Position());
}

void PrizeFlight::Fly(size_t number, float firstAfter, std::function<void(IconTextParticle&)> fill) {
    const Transform& mark = *activePanel->transform->Children().at(number);
    Invoke(firstAfter + appearanceDelay * static_cast<float>(number), [this, &mark, fill = std::move(fill)] { Launch(mark, fill); });
}

void PrizeFlight::Launch(const Transform& mark, const std::function<void(IconTextParticle&)>& fill) {
    auto& flying = Templates::Create<IconTextParticle>(*card->object, Templates::Under(*card->transform->Parent()));
    flown.push_back(flying.object);
    Transform* place = flying.transform;
    place->SetLocalPosition({});
    place->SetLocalScale(0.3f);
    place->SetLocalAngle(-14);
    flying.particles->object->SetActive(false);
    fill(flying);
    flying.object->SetActive(true);
    Tweens::Scale(place, mark.LocalScale(), flyDuration);
    Tweens::Rotate(place, 0, flyDuration);
    Tweens::MoveY(place, mark.Position().y, flyDuration).SetEase(Ease::OutCubic);
    Tweens::MoveX(place, mark.Position().x, flyDuration).SetEase(Ease::Linear).OnComplete([&flying, &mark] {
        // If the window's size has changed during the flight, `mark` is in another place now.
        flying.transform->SetPosition(mark.Position());
        Sounds::PlayCardOpen();
        flying.RunParticlesAnim();
    });
}

std::vector<const Image*> PrizeFlight::Pictures() const {
    std::vector<const Image*> pictures;
    for (auto& landed : flown)
        if (landed) pictures.push_back(landed->Need<IconTextParticle>().icon.get());
    return pictures;
}
