#include "offers/StepPopups.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/EventLifecycle.h"
#include "engine/Clock.h"
#include "engine/overlay/Gui.h"
#include "events/core/BundleEventCtl.h"
#include "foundation/time/TimeFormat.h"
#include "offers/OfferKinds.h"
#include "offers/OfferManager.h"
#include "ui/events/UIEvents.h"
#include "ui/nls/TextId.h"
#include "ui/services/Reports.h"
#include "ui/services/Shop.h"
#include "ui/sound/Sounds.h"
#include "ui/tooltips/FlexibleTooltip.h"

// ---- the common part

void StepOfferPopup::Fill(App& newApp, const BundleEventMeta& meta) {
    app = &newApp;
    event = meta;
    chain.emplace(*app, event);
    app->Get<PayController>().TryInitialize();
    closeBtn->onClick.Add(this, [this] {
        Sounds::PlayWindowClose();
        HideAndClose();
    });
    admPane = AdmPane(*app, this, {200, 80});
    Initialized();
}
void StepOfferPopup::BeforeFirstShow() {
    InvokeRepeating(0, 1, [this] { UpdateTimer(); });
    app->commands->CheckAndExecute(BundleEventPopupShownCommand{event.id, ServerTime::GetUtcNow()});
}
void StepOfferPopup::UpdateTimer() {
    if (const EventState* state = app->player().bundleEvents.GetOrNull(event.id))
        timerTxt->SetText(TimeFormatUtils::GetTimerTextShort(ServerTime::GetUtcNow(), event.GetDisplayFinishTime(*state),
                                                             [this] { return GetPastText(); }));
    if (chain->IsOver() && !isReceiveAnim) HideAndClose();
}

StepTab& StepOfferPopup::AddTab(std::string_view path, Vec2 place) {
    auto& tab = Templates::Create<StepTab>(path, Templates::Under(*offersParent));
    tab.GetRectTransform().SetAnchoredPosition(place);
    tab.Init(*app, chain->Steps()[static_cast<size_t>(chain->CurrentLevel()) + tabs.size()], [this] { OnBuyClicked(); });
    tabs.emplace_back(&tab);
    return tab;
}

void StepOfferPopup::OnUpdate() {
    if (!app || State() != UITaskState::running) return;
    if (!allAppeared) {
        if (MakeNext() || Clock::Time() < lastAppearsAt) return;
        allAppeared = true;
    }
    if (isReceiveAnim || tabs.empty()) return;
    if (auto paid = chain->Owed()) {
        if (chain->CompletePurchase(*paid)) ShowReceived();
    } else {
        tabs.front()->SetCanBuy(!OfferManager::Of(*app).IsPaying());
    }
}

// A tap before all cards have appeared makes the rest appear immediately.
void StepOfferPopup::OnBuyClicked() {
    while (!allAppeared && MakeNext()) {}
    if (!std::exchange(allAppeared, true))
        for (auto& tab : tabs) Tweens::Kill(tab->transform, true);
    if (isReceiveAnim || chain->Owed()) return;
    const bool isFree = !tabs.front()->Step().inApp;
    if (!isFree && !OfferManager::Of(*app).IsPaying()) Sounds::PlayBuyPack();
    if (chain->Press()) ShowReceived();
    Sounds::PlayClick();
}
void StepOfferPopup::ShowReceived() {
    isReceiveAnim = true;
    FlexibleTooltipWrapper::CloseAll<SimpleFlexibleRewardsTooltip>(); // an open tooltip would stay when its card leaves
    for (auto& tab : tabs) tab->infoBtn->SetInteractable(false);
    const Ref<StepTab> tab = tabs.front();
    tabs.pop_front();
    tab->SetReceived([this, tab] {
        Tweens::Scale(tab->transform, 0, 0.25f).SetEase(Ease::InBack).OnComplete([this, tab] {
            tab->object->Destroy();
            if (chain->IsComplete()) HideAndClose();
            else MoveOn();
        });
    });
}
void StepOfferPopup::OpenNextOffer() {
    isReceiveAnim = false;
    for (auto& tab : tabs) tab->infoBtn->SetInteractable(true);
    tabs.front()->SetAvailable(true);
}

void StepOfferPopup::OnUiEvent(const UIEvent& heard) {
    if (heard.Is<PricesLoadedEvent>())
        for (auto& tab : tabs) tab->UpdatePrice();
}
void StepOfferPopup::OnGui() {
    if (!admPane.StartGui() || chain->IsComplete() || !Gui::Button("Receive Offer") || !allAppeared || isReceiveAnim) return;
    chain->ReceiveForFree();
    ShowReceived();
}

// ---- gem fever: the rope

static float PlaceOnRope(size_t index) { return index == 0 ? 242 : 274 + 330 * static_cast<float>(index); }

GemFeverPopup& GemFeverPopup::Init(App& newApp, const BundleEventMeta& meta) {
    Fill(newApp, meta);
    for (int i = 0; i < 3 && MakeNext(); ++i) {} // the other cards are added while the popup opens, one per frame
    return *this;
}
bool GemFeverPopup::MakeNext() {
    const size_t left = chain->Steps().size() - static_cast<size_t>(chain->CurrentLevel());
    if (tabs.size() >= left) return false;
    StepTab& tab = AddTab("GemFeverTab", {PlaceOnRope(tabs.size()), -12});
    if (tabs.size() == 1) tab.SetAvailable(false);
    FitContent();
    return true;
}
void GemFeverPopup::FitContent() { offersParent->SetSizeAlong(0, PlaceOnRope(tabs.size()) - 120); }

void GemFeverPopup::MoveOn() {
    constexpr float duration = 0.4f;
    scrollView->StopMovement();
    scrollView->SetPosition({0, 1});
    for (size_t i = 0; i < tabs.size(); ++i)
        Tweens::AnchorMoveX(&tabs[i]->GetRectTransform(), PlaceOnRope(i), duration).SetEase(Ease::InOutQuad);
    Invoke(duration, [this] {
        FitContent();
        OpenNextOffer();
    });
}

// ---- gem river

GemRiverPopup& GemRiverPopup::Init(App& newApp, const BundleEventMeta& meta) {
    Fill(newApp, meta);
    ShowRiver(0);
    return *this;
}
std::string GemRiverPopup::GetPastText() const { return TextId::Universal_finish.GetText(); }
Vec2 GemRiverPopup::PlaceOf(size_t stone) const { return offerPoints[stone]->AnchoredPosition() + Vec2{0, 14}; }

bool GemRiverPopup::MakeNext() {
    const size_t left = chain->Steps().size() - static_cast<size_t>(chain->CurrentLevel());
    if (tabs.size() >= std::min(left, offerPoints.size())) return false;
    StepTab& tab = AddTab("GemRiverTab", PlaceOf(tabs.size()));
    if (tabs.size() == 1) {
        tab.SetAvailable(false);
        ShowRiver(1);
    }
    const float size = tab.transform->LocalScale().x, delay = 0.3f + 0.1f * static_cast<float>(tabs.size());
    tab.transform->SetLocalScale(0);
    Tweens::Scale(tab.transform, size, 0.2f).SetEase(Ease::OutBack).SetDelay(delay);
    lastAppearsAt = Clock::Time() + delay + 0.2;
    return true;
}

// Fills the river with water as far as the stone of the last card, within `seconds`. ShowRiver(0) empties the river.
void GemRiverPopup::ShowRiver(float seconds) {
    static constexpr float segmentValues[] = {0, 0.35f, 0.45f, 0.55f, 0.65f, 0.75f, 0.85f, 1};
    const size_t left = chain->Steps().size() - static_cast<size_t>(chain->CurrentLevel()), count = std::min(left, offerPoints.size());
    for (size_t i = 0; i < arrows.size(); ++i) arrows[i]->SetActive(i + 1 < count);
    if (count == 0) return;
    // The upper part of the river runs to the right, the lower part back to the left. Each part has its own picture. The first
    // number of a pair is how far the water has come along the whole river, the second is how much of the picture is filled then.
    // Most pairs were measured at the middle of a stone.
    using Points = std::vector<std::pair<float, float>>;
    static const Points upper{{0, 0.2f}, {0.35f, 0.41f}, {0.45f, 0.625f}, {0.55f, 0.825f}, {0.6f, 1}},
        lower{{0.55f, 0}, {0.65f, 0.17f}, {0.75f, 0.37f}, {0.85f, 0.57f}, {1, 1}};
    static const auto At = [](const Points& points, float value) {
        for (size_t i = 1; i < points.size(); ++i)
            if (value <= points[i].first) {
                const float part = std::max(0.0f, (value - points[i - 1].first) / (points[i].first - points[i - 1].first));
                return points[i - 1].second + part * (points[i].second - points[i - 1].second);
            }
        return points.back().second;
    };
    auto show = [this](float value) {
        riverShown = value;
        upperWater->fillAmount = At(upper, value);
        lowerWater->fillAmount = At(lower, value);
    };
    if (seconds > 0) Tweens::Between(this, riverShown, segmentValues[count - 1], seconds, show);
    else show(0);
}

void GemRiverPopup::MoveOn() {
    constexpr float hop = 0.3f, between = 0.08f, high = 40;
    float at = 0;
    for (size_t i = 0; i < tabs.size(); ++i, at += between) {
        auto* rect = &tabs[i]->GetRectTransform();
        const Vec2 from = rect->AnchoredPosition(), to = PlaceOf(i);
        Invoke(at, [] { Sounds::PlayRandomWhoosh(); });
        Tweens::Between(rect, 0, 1, hop, [rect, from, to](float part) {
            rect->SetAnchoredPosition(from + (to - from) * part + Vec2{0, high * 4 * part * (1 - part)});
        }).SetDelay(at);
        Tweens::NewSequence(offerPoints[i].get())
            .AppendInterval(at + hop)
            .Append(Tweens::AnchorMoveY(offerPoints[i].get(), offerPoints[i]->AnchoredPosition().y - 6, 0.08f))
            .Append(Tweens::AnchorMoveY(offerPoints[i].get(), offerPoints[i]->AnchoredPosition().y, 0.15f));
    }
    Invoke(at + hop, [this] {
        if (chain->Steps().size() - static_cast<size_t>(chain->CurrentLevel()) > tabs.size()) {
            StepTab& next = AddTab("GemRiverTab", PlaceOf(tabs.size()));
            const float size = next.transform->LocalScale().x;
            next.transform->SetLocalScale(0);
            Tweens::Scale(next.transform, size, 0.2f).SetEase(Ease::OutBack);
        } else {
            ShowRiver(1);
        }
        OpenNextOffer();
    });
}

// ---- the buttons in town

void StepOfferBtn::Init(App& newApp, const BundleEventMeta& meta) {
    BaseInit(newApp, meta);
    StartTimer(1);
    InvokeRepeating(0, 1, [this] { UpdateBtn(); });
}
void StepOfferBtn::UpdateBtn() {
    const EventState* state = app->player().bundleEvents.GetOrNull(eventMeta.id);
    if (!state) return;
    const StepChain chain(*app, eventMeta);
    object->SetActive(!chain.IsComplete());
    ShowMark(chain.Owed().has_value());
}

template<class Popup> static EventKind ChainKind(const char* button, const char* click) {
    return PaidEventKind([=](BundleEventCtl& hub, const BundleEventMeta& meta) {
        auto& made = hub.right().CreateAndAddCustomButton<StepOfferBtn>(Templates::Load(button));
        made.Init(hub.app(), meta);
        hub.OpenOnTap<Popup>(made);
        made.onClick.Add(&hub, [&hub, click] {
            Sounds::PlayClick();
            hub.app().template Get<StatsModule>().TrackClickEvent(click, 1);
        });
    });
}
EventKind GemFeverKind() { return ChainKind<GemFeverPopup>("GemFeverEventBtn", "gemFeverOpen"); }
EventKind GemRiverKind() { return ChainKind<GemRiverPopup>("GemRiverEventBtn", "gemRiverOpen"); }
