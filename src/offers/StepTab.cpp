#include "offers/StepTab.h"
#include "engine/draw/Screen.h"
#include "engine/motion/Tween.h"
#include "foundation/time/TimeFormat.h"
#include "player/gamedata/Records.h"
#include "ui/App.h"
#include "ui/nls/TextId.h"
#include "ui/services/Shop.h"
#include "ui/sound/Sounds.h"
#include "ui/tooltips/BaseTooltip.h"
#include "ui/tooltips/FlexibleTooltip.h"

// ---- an item of an offer

// Some items have another picture here: their usual icon is on the board's atlas page, and loading that would delay a newly opened town.
static SpriteRef PictureOf(const Reward& reward) {
    switch (reward.GetItemId()) {
    case ItemId::bomb: return ResourcesHelper::LoadSprite("bomb-in-offer");
    case ItemId::rocket: return ResourcesHelper::LoadSprite("rocket-in-offer");
    case ItemId::rainbow: return ResourcesHelper::LoadSprite("rainbow-in-offer");
    case ItemId::coin: return ResourcesHelper::LoadSprite("coins");
    default: return ResourcesHelper::LoadSprite(ItemIdTools::Meta(reward.GetItemId()).iconPath);
    }
}

void OfferIcon::Init(const Reward& newReward, Wording wording) {
    reward = newReward;
    icon->sprite = PictureOf(reward);
    const bool isTimed = reward.type == RewardType::UnlimitedItems || reward.type == RewardType::UnlimitedLives;
    timerTxt->transform->Parent()->object->SetActive(isTimed);
    text->object->SetActive(!isTimed);
    if (isTimed)
        timerTxt->SetText(wording == forSale ? TimeFormatUtils::FormatSecondsToMinutesTxt(reward.amount)
                                             : TimeFormatUtils::SecondsDurationToTimerTextShort(reward.amount));
    else
        text->SetText(reward.IsCoins() ? std::to_string(reward.amount)
                      : reward.type == RewardType::Life && reward.amount == 1
                          ? ""
                          : fmt::format("{}{}", wording == forSale ? "x" : "+", reward.amount));
}
void OfferIcon::FlyAway(Vec2 offset) {
    auto& rect = GetRectTransform();
    auto& group = object->GetOrAdd<CanvasGroup>();
    const float size = transform->LocalScale().x;
    Tweens::NewSequence(this)
        .Append(Tweens::Scale(transform, size * 1.25f, 0.16f).SetEase(Ease::OutBack))
        .Append(Tweens::AnchorMove(&rect, rect.AnchoredPosition() + offset, 0.5f))
        .Join(Tweens::Fade(&group, 0, 0.5f).SetEase(Ease::InQuad))
        .AppendCallback([this] { object->SetActive(false); });
}

// ---- the card

void StepTab::Init(App& newApp, const OfferStepReward& newStep, std::function<void()> onBuyClicked) {
    app = &newApp;
    step = &newStep;
    // Coins are moved to the end, so that they are drawn on top of the other items. Only a gift box comes after them.
    std::vector<Reward> shown = step->rewards;
    if (auto coins = std::ranges::find_if(shown, &Reward::IsCoins); coins != shown.end()) std::iter_swap(coins, shown.end() - 1);
    struct Slot {
        Vec2 place;
        float side;
    };
    static const std::vector<Slot> slots[] = {
        {{{0, 24}, 156}},
        {{{43, -13}, 116}, {{-43, 55}, 116}},
        {{{-49, -24}, 98}, {{49, -24}, 98}, {{0, 78}, 98}},
        {{{-47, -20}, 88}, {{47, -20}, 88}, {{47, 70}, 88}, {{-47, 70}, 88}},
    };
    const size_t count = shown.size() + (step->HasBox() ? 1 : 0);
    if (count < 1 || count > std::size(slots)) throw InvalidOperationError(fmt::format("doesn't have icons for {} items", count));
    const auto& places = slots[count - 1];
    for (size_t i = 0; i < shown.size(); ++i) icons.push_back(AddThing(shown[i], places[i].place, places[i].side));
    box->object->SetActive(step->HasBox());
    if (step->HasBox()) {
        const std::string look = shown.empty() ? "gift-big" : "gift-small";
        boxBody->sprite = ResourcesHelper::LoadSprite(look + "-box");
        lid->sprite = ResourcesHelper::LoadSprite(look + "-lid");
        box->SetAnchoredPosition(places.back().place - Vec2{0, 6});
        box->SetLocalScale(places.back().side / box->Size().x * 1.2f);
    }
    infoBtn->object->SetActive(step->HasBox());
    infoBtn->onClick.Add(this, [this] { ShowBoxRewards(); });
    lockBtn->onClick.Add(this, [this] {
        Sounds::PlayClickMuted();
        Templates::Create<TextTooltip>()
            .Init(lockBtn->transform->Position(), TextId::GemScreen_tooltip.GetText(), true, false)
            .ShowTooltip();
    });
    buyBtn->isCostly = step->inApp;
    buyBtn->onClick.Add(this, std::move(onBuyClicked));
    buyBtn->object->SetActive(false);
    check->SetActive(false);
    transform->SetLocalScale(waitingScale);
}
OfferIcon& StepTab::AddThing(const Reward& reward, Vec2 place, float side) {
    auto& icon = Templates::Create<OfferIcon>(Templates::Under(*things));
    auto& rect = icon.GetRectTransform();
    rect.SetAnchoredPosition(place);
    icon.transform->SetLocalScale(side / rect.Size().x);
    icon.Init(reward);
    return icon;
}

void StepTab::ShowBoxRewards() {
    using Box = SimpleFlexibleRewardsTooltip;
    const Vec3 place = transform->Position();
    const bool isRight = place.x > Screen::Size().x * 0.75f, isHigh = place.y > Screen::Size().y / 2;
    const auto direction = isRight  ? (isHigh ? TooltipArrowDirection::TopLeft : TooltipArrowDirection::BottomRight)
                           : isHigh ? TooltipArrowDirection::TopRight
                                    : TooltipArrowDirection::BottomLeft;
    if (auto* tooltip = FlexibleTooltipWrapper::CreateIfNotShownAndCloseOthers<Box>(infoBtn->GetRectTransform(), {direction}))
        tooltip->Init(*app, step->boxRewards, "", 150)
            .SetLayout(Box::Constraint::FixedColumnCount, static_cast<int>(step->boxRewards.size()))
            .ShowTooltip();
    Sounds::PlayClick();
}

// ---- its states: locked, available, received

void StepTab::SetAvailable(bool withAnim) {
    card->sprite = ResourcesHelper::LoadSprite("step-card-now");
    lockBtn->SetInteractable(false);
    buyBtn->object->SetActive(true);
    UpdatePrice();
    SetCanBuy(true);
    if (arrow) arrow->SetActive(false);
    Sounds::PlayUnlockBtn();
    if (!withAnim) {
        lockBtn->object->SetActive(false);
        transform->SetLocalScale(currentScale);
        return;
    }
    Tweens::Scale(transform, currentScale, 0.3f).SetEase(Ease::OutBack);
    buyBtn->transform->SetLocalScale(0);
    Tweens::Scale(buyBtn->transform, 1, 0.25f).SetEase(Ease::OutBack).SetDelay(0.1f);
    Tweens::AnchorMoveY(padlock.get(), padlock->AnchoredPosition().y + 60, 0.3f);
    Tweens::Rotate(padlock.get(), 40, 0.3f);
    Tweens::Fade(&lockBtn->object->GetOrAdd<CanvasGroup>(), 0, 0.3f).OnComplete([this] { lockBtn->object->SetActive(false); });
}
void StepTab::UpdatePrice() {
    const auto price = step->inApp ? app->Get<PayController>().GetPrice(step->inApp->productId) : std::nullopt;
    isPriceReady = !step->inApp || price;
    buyBtn->SetText(!step->inApp ? TextId::universal_freePrice.GetText() : price ? price->title : "...");
}

void StepTab::SetReceived(std::function<void()> onComplete) {
    constexpr float between = 0.15f;
    Sounds::PlayReward();
    buyBtn->SetInteractable(false);
    buyBtn->object->SetActive(false);
    infoBtn->object->SetActive(false);
    float at = 0;
    for (auto& icon : icons) Invoke(std::exchange(at, at + between), [&icon = *icon] { icon.FlyAway({0, 150}); });
    if (step->HasBox()) { // the lid flies off, and everything comes out in a fan
        Invoke(at, [this] {
            Sounds::PlayChestOpen();
            auto& top = lid->GetRectTransform();
            Tweens::AnchorMoveY(&top, top.AnchoredPosition().y + 60, 0.3f);
            Tweens::Rotate(&top, -20, 0.3f);
            Tweens::Fade(lid.get(), 0, 0.4f);
        });
        const float middle = static_cast<float>(step->boxRewards.size() - 1) / 2;
        for (size_t i = 0; i < step->boxRewards.size(); ++i)
            Invoke(at += between, [this, i, middle] {
                AddThing(step->boxRewards[i], box->AnchoredPosition(), 80).FlyAway({(static_cast<float>(i) - middle) * 70, 160});
            });
    }
    Invoke(at + 0.3f, [this] {
        check->SetActive(true);
        check->transform->SetLocalScale(0);
        Tweens::Scale(check->transform, 1, 0.25f).SetEase(Ease::OutBack);
    });
    Invoke(at + 0.8f, std::move(onComplete));
}
