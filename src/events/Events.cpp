#include "commands/core/CommandContext.h"
#include "events/Bracelet.h"
#include "events/DailyGift.h"
#include "events/EventsAdm.h"
#include "events/FirstTryPopup.h"
#include "events/HappyTimes.h"
#include "events/Kinds.h"
#include "events/LevelOfTheDay.h"
#include "events/LevelOfTheDayStart.h"
#include "events/WheelOfFortunePopup.h"
#include "events/WoodenLives.h"
#include "events/core/BundleEventCtl.h"
#include "foundation/EvtType.h"
#include "ui/App.h"
#include "ui/Feature.h"

Samples EventSamples();

struct LiveEventsService : LiveEventsInfo {
    explicit LiveEventsService(App& app) : manager(app), wheel(app), adm(app, manager) {}
    BundleEventMetaMode GetBundleEventMetaMode() const override { return manager.GetBundleEventMetaMode(); }
    void StartMetaLoader() override { manager.StartMetaLoader(); }
    EventHub& AddHub(App& app, Component& screen, UITaskManager& taskManager, EventButtonsPane& left, EventButtonsPane& right,
                     bool isWinScreen) override {
        auto& hub = screen.object->Add<BundleEventCtl>();
        hub.Init(app, taskManager, left, right, isWinScreen);
        return hub;
    }
    void ShowFirstTryCrownTooltip(App& app, const Component& crown, const BundleEventMeta& meta) override {
        Templates::Create<FirstTryCrownTooltip>().Init(app, meta).ShowAt(*crown.transform);
    }
    const SceneObject* FindOwnTemplate(const BundleEventMeta& event, std::string_view name) override {
        return EventPack::FindTemplate(event, name);
    }
    UITaskRef DailyGift(App& app) override {
        return DailyGiftPopup::IsCanShowButtonNow(app) ? UITaskRef(Templates::Create<DailyGiftPopup>().Init(app)) : UITaskRef();
    }
    UITaskRef HappyTimes(App& app) override {
        const auto active = HappyTimesEvents::GetActiveSimple(app);
        return active ? UITaskRef(Templates::Create<HappyTimesPopup>().Init(*active)) : UITaskRef();
    }
    UITaskRef LevelOfTheDayRetry(App& app, int eventId) override {
        const BundleEventMeta* meta = app.game->events.GetBundleEventMeta(eventId);
        const bool isOver = !meta || !LiveEvents::IsActive(*meta, app.player(), ServerTime::GetUtcNow());
        return isOver ? UITaskRef() : UITaskRef(Templates::Create<LevelOfTheDayStartMatch3Popup>().Init(app, *meta, true));
    }
    void AddWheelBtn(App& app, UITaskManager& taskManager, EventButtonsPane& right) override {
        wheel.OnReadyAndEnabled(&right, [this, &app, &taskManager, &right] {
            auto& button = right.CreateAndAddButton<WheelOfFortuneEventBtn>();
            button.Init(app, wheel);
            button.onClick.Add(&right, [this, &app, &taskManager] {
                taskManager.EnqueueUniqueType([&]() -> WheelOfFortunePopup& {
                    return Templates::Create<WheelOfFortunePopup>().Init(app, wheel.spinStrategy, wheel.wheelRewards, wheel.boxRewards);
                });
            });
        });
    }
    BundleEventManager manager;
    WheelOfFortuneCtl wheel;
    EventsAdm adm;
};

Feature EventsFeature() {
    return {
        .addComponents =
            ComponentTypes::Add<BundleEventCtl, BraceletEventBtn, Locket, BraceletPopup, FirstTryEventBtn, FirstTryCrownTooltip,
                                FirstTryChest, FirstTryPopup, HappyTimesPopup, LevelOfTheDayEventBtn, DayLook, LevelOfTheDayStepBtn,
                                LevelOfTheDayPopup, LevelOfTheDayStartMatch3Popup, DailyGiftCard, DailyGiftPopup, WheelOfFortuneEventBtn,
                                WheelOfFortuneSector, WheelOfFortunePopup, WoodenLivesStartPopup, WoodenLivesInfoScreen, WoodenLivesPanel>,
        .samples = EventSamples(),
        .registerServices = [](App& app) {
            SetEventKind(EvtType::levelOfTheDay, LevelOfTheDayKind());
            SetEventKind(EvtType::bracelet, BraceletKind());
            SetEventKind(EvtType::firstTry, FirstTryKind());
            SetEventKind(EvtType::happyTimes, HappyTimesKind());
            // Events of the type `chest` have no button in town: the popups of levels show their chests. They can't begin yet,
            // because CanHaveBundle still returns false for this type.
            if (BundleEventMeta::CanHaveBundle(EvtType::chest)) SetEventKind(EvtType::chest, {});
            auto events = std::make_shared<LiveEventsService>(app);
            app.Register<AdmLiveEvents>(events->adm);
            app.Register<LiveEventsInfo>(std::move(events));
            app.Register<WoodenLivesModule>(std::make_shared<WoodenLives>(app));
        }};
}
