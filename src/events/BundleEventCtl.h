#pragma once
#include <deque>
#include <set>
#include "player/gamedata/LiveEvents.h"
#include "ui/events/UIEventManager.h"
#include "ui/screens/Templates.h"
#include "ui/services/LiveEventsInfo.h"
#include "ui/tasks/UITaskManager.h"
#include "ui/widgets/TownBtn.h"

// The live events of one screen. Each running event is handed once to its kind (EventKind.h), which adds a button to one of the
// panes and may offer a popup that opens by itself when the screen's turn for such things has come.
class BundleEventCtl : public HearsUiEvents<EventHub> {
public:
    void Init(App& newApp, UITaskManager& newTaskManager, EventButtonsPane& leftPane, EventButtonsPane& rightPane, bool onWinScreen);

    // ---- for kinds
    App& app() const { return *appOrNull; }
    UITaskManager& taskManager() const { return *tasks; }           // of the screen
    EventButtonsPane& left() const { return *leftButtons; }
    EventButtonsPane& right() const { return *rightButtons; }
    bool IsWinScreen() const { return isWinScreen; }
    bool HasButton(EvtType type) const;                             // a hidden one counts, too

    // A tap on the button opens this popup. Here as below it gets the event as the events file has it by then.
    template<class Popup> using MakePopup = std::function<Popup&(const BundleEventMeta&)>;
    template<class Popup> void OpenOnTap(EventBtn& button, MakePopup<Popup> make) {
        button.onClick.Add(this, [this, &button, make = std::move(make)] {
            const BundleEventMeta* now = Newest(button.Meta().id);
            if (!now) return;                                       // called off a moment ago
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
    // `makeTask` is asked when the popup could be shown, if the event is still there; it may answer that there is none.
    using MakeTask = std::function<UITaskRef(const ActiveEventMeta&)>;
    void AddedEventPopupTask(const BundleEventMeta& meta, MakeTask makeTask);

    // ---- for the screen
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
    const BundleEventMeta* Newest(int eventId) const;               // null: there is no such event any more

    App* appOrNull = nullptr;
    UITaskManager* tasks = nullptr;
    Ref<EventButtonsPane> leftButtons, rightButtons;
    bool isWinScreen = false;
    std::set<int> activeEventIds;                                   // events that have begun on this screen, and needn't again
    std::set<std::string> picturesToRead;                           // atlas groups
    std::deque<EventPopup> eventPopupsToShow;
    bool eventPopupsQueueFinished = false;                          // all events were asked for a popup once; later ones open at once
};
