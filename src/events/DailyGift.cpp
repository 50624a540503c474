#include "events/DailyGift.h"
#include "commands/core/CommandsOldModule.h"
#include "commands/families/Bonuses.h"
#include "engine/GlobalRandom.h"
#include "engine/motion/Tween.h"
#include "foundation/time/TimeFormat.h"
#include "ui/helpers/SceneHelpers.h"
#include "ui/nls/LocalizedText.h"
#include "ui/nls/TextId.h"
#include "ui/rewards/RewardCounters.h"
#include "ui/sound/Sounds.h"

bool DailyGiftPopup::IsCanShowButtonNow(const App& app) {
    const Player& player = app.player();
    const TimeSpan wait = player.dailyGift.GetNextGiftTime() - app.game->clock.DeviceNow();
    // A wait of more than a day is impossible, unless the device's clock was wrong when the last gift was opened.
    const bool isDue = wait < TimeSpan() || wait > TimeSpan::FromDays(1);
    return isDue && player.CampaignProgress() >= dailyBonusMinLevel && !app.model->dailyBonus.GetAllMetas().empty();
}

static bool IsUnlimitedLives(const DailyBonusMeta& gift) { return gift.itemId == "unlimitedLives"; }

static Reward ToReward(const DailyBonusMeta& gift) {
    return IsUnlimitedLives(gift) ? Reward(UnlimitedLivesReward(gift.amount))
                                  : Reward(ItemReward(ItemIdTools::ParseOrFail(gift.itemId), gift.amount));
}

void DailyGiftCard::Turn(const DailyBonusMeta* gift, bool isChosen) {
    button->SetEnabled(false);
    animator->SetTrigger(isChosen ? "win" : "run");
    icon->object->SetActive(gift);
    descriptionTxt->object->SetActive(gift);
    countTxt->object->SetActive(gift);
    if (!gift) return;
    const ItemMeta& item = ItemMetas::Get(gift->itemId);
    icon->sprite = FindLargeIcon(item.iconPath);
    LocalizedText::Of(*descriptionTxt).Initialize(item.title);
    countTxt->SetText(IsUnlimitedLives(*gift) ? TimeFormatUtils::FormatSecondsToMinutesTxt(gift->amount) : std::to_string(gift->amount));
}

DailyGiftPopup& DailyGiftPopup::Init(App& newApp) {
    app = &newApp;
    for (const DailyBonusMeta& row : app->model->dailyBonus.GetAllMetas()) bonusMetas.push_back(&row);
    For(TextId::daily_bonus_title);
    okBtn->onClick.Add(this, [this] { Take(); });
    okBtn->object->SetActive(false);
    blackLayer->SetActive(false);
    cardTemplate->object->SetActive(false);
    Initialized();
    return *this;
}
void DailyGiftPopup::BeforeFirstShow() {
    PresentScreen::BeforeFirstShow();
    for (auto& place : cardPlaceholders) {
        auto& card = cardTemplate->object->Copy(place.get()).Need<DailyGiftCard>();
        card.object->name = std::to_string(cards.size());
        card.object->SetActive(true);
        card.transform->SetLocalScale(0); // the card is still in the basket
        card.button->onClick.Add(this, [this, i = cards.size()] { Clicked(i); });
        cards.push_back(card);
    }
}
void DailyGiftPopup::Show(Callback onComplete) {
    PresentScreen::Show(std::move(onComplete));
    Deal();
}

// The cards fly out of the basket one after the other, and then sway for as long as the popup is open. Each belongs to its placeholder, so
// that it stays there when the window is turned.
void DailyGiftPopup::Deal() {
    transparentScreen->SetActive(true);
    for (size_t i = 0; i < cards.size(); ++i) {
        const DailyGiftCard& card = *cards[i];
        card.transform->SetLocalPosition(basketPlace->LocalPosition() - cardPlaceholders[i]->LocalPosition());
        const float after = delay * static_cast<float>(i + 1);
        Tweens::Scale(card.transform, cardTemplate->transform->LocalScale().x, duration).SetDelay(after);
        Tweens::LocalMoveX(card.transform, 0, duration).SetEase(Ease::InCubic).SetDelay(after);
        Tweens::LocalMoveY(card.transform, 0, duration)
            .SetEase(Ease::Linear)
            .SetDelay(after)
            .OnStart([] { Sounds::PlayCardOpen(); })
            .OnComplete([this, sheet = card.transform] {
                Sequence wobble = TweenKeeper::Sequence(*object);
                for (auto [angle, ease] :
                     {std::pair(10.0f, Ease::OutSine), {0.0f, Ease::InSine}, {-10.0f, Ease::OutSine}, {0.0f, Ease::InSine}})
                    wobble.Append(Tweens::Rotate(sheet, angle, 0.5f).SetEase(ease));
                wobble.SetLoops(-1);
            });
    }
    Invoke(delay * static_cast<float>(cardPlaceholders.size()) + duration, [this] { transparentScreen->SetActive(false); });
}

const DailyBonusMeta* DailyGiftPopup::GetGiftRandomlyUsingWeight(const std::vector<const DailyBonusMeta*>& rows,
                                                                 std::optional<DateTime> openedTime) {
    int total = 0;
    for (const DailyBonusMeta* row : rows) total += row->weight;
    if (total <= 0) return nullptr;
    // The same `openedTime` always gives the same gift. No other code uses this generator, so no other random numbers become
    // predictable.
    SplitMix random(openedTime ? static_cast<uint32_t>(openedTime->Ticks()) : 1);
    int place = random.NextInt(0, total);
    for (const DailyBonusMeta* row : rows) {
        if (place < row->weight) return row;
        place -= row->weight;
    }
    return nullptr;
}

// The gift is credited before the card turns; the animation only shows it.
void DailyGiftPopup::Clicked(size_t chosen) {
    if (chosenCard) return;
    chosenCard = chosen;
    const auto openedTime = app->player().dailyGift.openedTime;
    const auto first = std::ranges::find_if(bonusMetas, &DailyBonusMeta::dropsAsFirst);
    gift = openedTime || first == bonusMetas.end() ? GetGiftRandomlyUsingWeight(bonusMetas, openedTime) : *first;
    if (!gift) return HideAndClose();
    app->commandsOld->Execute(ApplyDailyBonusCommand{{ToReward(*gift)}});
    std::erase(bonusMetas, gift);

    LocalizedText::Of(*description).Initialize(TextId::daily_bonus_text_clicked);
    Sounds::PlayCardOpen();
    blackLayer->SetActive(true);
    blackLayer->transform->SetAsLastSibling();
    cardPlaceholders[chosen]->SetAsLastSibling();
    cards[chosen]->Turn(gift, true);
    for (auto& card : cards)
        if (card != cards[chosen]) Start(TurnNonSelectedCard(*card));
}
void DailyGiftPopup::Take() {
    if (IsFinishingOrFinished()) return;
    RewardCounters::Collect(*app, {ToReward(*gift)}, {cards[*chosenCard]->icon.get()});
    HideAndClose();
}
Task<> DailyGiftPopup::TurnNonSelectedCard(DailyGiftCard& card) {
    co_await Seconds(1);
    if (!okBtn->object->IsActive()) { // this card is the first one; the others turn at the same time
        Sounds::PlayCardOpen();
        okBtn->object->SetActive(true);
        okBtn->transform->SetLocalScale(0);
        Tweens::Scale(okBtn->transform, 1, duration).SetEase(Ease::InCubic);
    }
    const DailyBonusMeta* shown = nullptr;
    if (!bonusMetas.empty()) {
        const auto drawn = bonusMetas.begin() + GlobalRandom().NextInt(0, static_cast<int>(bonusMetas.size()));
        shown = *drawn;
        bonusMetas.erase(drawn);
    }
    card.Turn(shown, false);
}
