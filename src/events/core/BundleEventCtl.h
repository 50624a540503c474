#pragma once
#include <deque>
#include <set>
#include "player/gamedata/LiveEvents.h"
#include "ui/events/UIEventManager.h"
#include "ui/screens/Templates.h"
#include "ui/services/LiveEventsInfo.h"
#include "ui/tasks/UITaskManager.h"
#include "ui/widgets/TownBtn.h"

// The live events of one screen. Each running event is passed to its kind (EventKind.h) until the kind has accepted it. The kind adds a
// button to one of the panes, and may offer a popup, which the screen opens by itself when it has time for it.
class BundleEventCtl : public UIEventReceiver<EventHub> {
public:
    void Init(App& newApp, UITaskManager& newTaskManager, EventButtonsPane& leftPane, EventButtonsPane& rightPane, bool onWinScreen);

    // ---- called by event kinds
    App& app() const { return *appOrNull; }
    UITaskManager& taskManager() const { return *tasks; } // the screen's queue of popups
    EventButtonsPane& left() const { return *leftButtons; }
    EventButtonsPane& right() const { return *rightButtons; }
    bool IsWinScreen() const { return isWinScreen; }
    bool HasButton(EvtType type) const; // includes hidden buttons

    // Opens a popup when the button is tapped. `make`, like `makeTask` below, receives the event's newest data.
    template<class Popup> using MakePopup = std::function<Popup&(const BundleEventMeta&)>;
    template<class Popup> void OpenOnTap(EventBtn& button, MakePopup<Popup> make) {
        button.onClick.Add(this, [this, &button, make = std::move(make)] {
            const BundleEventMeta* now = Newest(button.Meta().id);
            if (!now) return; // the event has just been cancelled
            taskManager().EnqueueUniqueType([&]() -> Popup& {
                Popup& popup = make(*now);
                popup.onFinish.Add(&button, [&button] { button.UpdateState(); });
                return popup;
            });
        });
    }
    template<class Popup> void OpenOnTap(EventBtn& button) {
        OpenOnTap<Popup>(button, [this](const BundleEventMeta& meta) -> Popup& { return Templates::Create<Popup>().Init(app(), meta); });
    }
    // Calls `makeTask` when the screen asks for the event's popup, or immediately if the screen has already asked every event. The popup
    // then waits in the queue. Nothing is shown if the event no longer exists, or if `makeTask` returns an empty task.
    using MakeTask = std::function<UITaskRef(const ActiveEventMeta&)>;
    void AddedEventPopupTask(const BundleEventMeta& meta, MakeTask makeTask);

    // ---- called by the screen
    UITaskRef MaybeShowNextPopupTask() override;
    std::vector<ExtraPanelProvider*> GetExtraLeftPanelCandidates() override;
    void UpdateFromAdm() override;
    void Disable() override;

    void OnUiEvent(const UIEvent& event) override;

private:
    struct EventPopup {
        int eventId;
        MakeTask makeTask;
    };
    void InitButtons();
    void OnBundleActiveEvent(const ActiveEventMeta& active);
    void ForgetWithButton(int eventId);
    void ReadPictures();
    UITaskRef MaybeMakeEventPopupTask(const EventPopup& popup) const;
    std::vector<EventBtn*> Buttons() const;
    const BundleEventMeta* Newest(int eventId) const; // null: the event no longer exists

    App* appOrNull = nullptr;
    UITaskManager* tasks = nullptr;
    Ref<EventButtonsPane> leftButtons, rightButtons;
    bool isWinScreen = false;
    std::set<int> activeEventIds;         // events that this screen has already shown, or failed to show
    std::set<std::string> picturesToRead; // atlas groups that are still to be loaded
    std::deque<EventPopup> eventPopupsToShow;
    bool eventPopupsQueueFinished = false; // every event was asked once for a popup; later popups go straight into the queue
};
