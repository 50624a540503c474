#pragma once
#include "engine/scene/Component.h"
#include "foundation/time/DateTime.h"
#include "ui/tasks/UITask.h"

class CommonPopup;
class EventButtonsPane;
struct App;
struct BundleEventMeta;
struct ExtraPanel;
struct ExtraPanelProvider;

enum class BundleEventMetaMode { prod, dev, none }; // which events file is read

// The live events of one screen: their buttons and popups.
struct EventHub : Component {
    virtual UITaskRef MaybeShowNextPopupTask() { return {}; }
    virtual std::vector<ExtraPanelProvider*> GetExtraLeftPanelCandidates() { return {}; }
    virtual void UpdateFromAdm() {} // called after a change by the developer console or a new events file
    virtual void Disable() {}       // called when the player leaves the screen: no more popups may open
};

// The parts of the live events that other features show; the events that are running are in app.game->events. An empty task means that
// there is nothing to show.
struct LiveEventsInfo {
    virtual ~LiveEventsInfo() = default;
    virtual BundleEventMetaMode GetBundleEventMetaMode() const { return BundleEventMetaMode::prod; }
    virtual void StartMetaLoader() {} // call it once: loads the events file, and starts due events from then on
    virtual void ShowFirstTryCrownTooltip(App&, const Component& /*anchor*/, const BundleEventMeta&) {}
    // Returns the event's own version of the template with this name, for copying; null if the event uses the game's template.
    virtual const SceneObject* FindOwnTemplate(const BundleEventMeta&, std::string_view /*name*/) { return nullptr; }

    virtual EventHub& AddHub(App&, Component& screen, UITaskManager&, EventButtonsPane& /*left*/, EventButtonsPane& /*right*/,
                             bool /*isWinScreen*/) {
        return screen.object->Add<EventHub>();
    }
    virtual UITaskRef DailyGift(App&) { return {}; }
    virtual UITaskRef HappyTimes(App&) { return {}; } // the popup of the event that doubles the coupons for rooms
    virtual UITaskRef LevelOfTheDayRetry(App&, int /*eventId*/) { return {}; }
    virtual void AddWheelBtn(App&, UITaskManager&, EventButtonsPane& /*right*/) {}
};

// Separate lives for the second town, during a limited time.
struct WoodenLivesModule {
    virtual ~WoodenLivesModule() = default;
    virtual bool IsActive() const { return false; }
    virtual bool IsVisible() const { return false; } // true: active, and the player knows how to travel to the first town
    virtual bool CanShowPopup() const { return false; }
    virtual void UpdateActiveState(DateTime /*now*/) {}
    // Each player sees this popup only once. Returns null if CanShowPopup is false.
    virtual CommonPopup* MaybeShowStartPopup(App&) { return nullptr; }
    virtual CommonPopup* CreateInfoScreen(App&) { return nullptr; }
    virtual ExtraPanelProvider* SidePanel() { return nullptr; } // shown beside the popups about lives
};
