#pragma once
#include "engine/scene/Component.h"
#include "foundation/DateTime.h"
#include "ui/tasks/UITask.h"

class CommonPopup;
class EventButtonsPane;
struct App;
struct BundleEventMeta;
struct ExtraPanel;
struct ExtraPanelProvider;

enum class BundleEventMetaMode { prod, dev, none };     // which events file is read

// The live events of one screen: their buttons and popups.
struct EventHub : Component {
    virtual UITaskRef MaybeShowNextPopupTask() { return {}; }
    virtual std::vector<ExtraPanelProvider*> GetExtraLeftPanelCandidates() { return {}; }
    virtual void UpdateFromAdm() {}                     // events have changed: in the console, or with a new file
    virtual void Disable() {}                           // the screen is being left: nothing more opens
};

// What others show of the live events; what runs now stands in app.game->events. A task that is empty has nothing to show.
struct LiveEventsInfo {
    virtual ~LiveEventsInfo() = default;
    virtual BundleEventMetaMode GetBundleEventMetaMode() const { return BundleEventMetaMode::prod; }
    virtual void StartMetaLoader() {}                   // once; the events file is fetched from then on
    virtual void ShowFirstTryCrownTooltip(App&, const Component& /*anchor*/, const BundleEventMeta&) {}
    // What the event brings along under this name, to be copied; null: it has to do with the game's own.
    virtual const SceneObject* FindOwnTemplate(const BundleEventMeta&, std::string_view /*name*/) { return nullptr; }

    virtual EventHub& AddHub(App&, Component& screen, UITaskManager&, EventButtonsPane& /*left*/, EventButtonsPane& /*right*/,
                             bool /*isWinScreen*/) {
        return screen.object->Add<EventHub>();
    }
    virtual UITaskRef DailyGift(App&) { return {}; }
    virtual UITaskRef HappyTimes(App&) { return {}; }   // the popup of the event that doubles the coupons for rooms
    virtual UITaskRef LevelOfTheDayRetry(App&, int /*eventId*/) { return {}; }
    virtual void AddWheelBtn(App&, UITaskManager&, EventButtonsPane& /*right*/) {}
};

// The second town's own lives, for a time.
struct WoodenLivesModule {
    virtual ~WoodenLivesModule() = default;
    virtual bool IsActive() const { return false; }
    virtual bool IsVisible() const { return false; }    // active, and the player has heard of it
    virtual bool CanShowPopup() const { return false; }
    virtual void UpdateActiveState(DateTime /*now*/) {}
    virtual CommonPopup* MaybeShowStartPopup(App&) { return nullptr; }          // once
    virtual CommonPopup* CreateInfoScreen(App&) { return nullptr; }
    virtual ExtraPanelProvider* SidePanel() { return nullptr; }                 // of the lives popups
};
