#pragma once
#include "player/gamedata/BundleEventMeta.h"
#include "player/state/EventStates.h"
#include "player/state/Player.h"
#include "ui/App.h"
#include "ui/events/UIEventManager.h"
#include "ui/screens/Templates.h"
#include "ui/widgets/Btn.h"

class LineLayout;
struct ExtraPanelProvider;

// A button at the side of the town for something that ends at some time: a live event, an offer, a room. A derived
// class overrides GetFinishTime and starts the timer:
//
//     class WheelBtn : public TownBtn {
//         void Init(App& app) { BaseInit(app); StartTimer(1); }
//         DateTime GetFinishTime() const override { … }
//     };
class TownBtn : public UIEventComponent {
public:
    Ref<Btn> rootClickable;
    Optional<Label> text;          // the time that is left
    Optional<SceneObject> nameTag; // shown beside the button while the pointer is over it or presses it
    Optional<Label> title;         // on the name tag
    FIELDS(rootClickable, text, nameTag, title)
    Listeners<> onClick, onDestroy;
    using EventScores = std::map<int, int>; // points from the level that was just won, by the event's id

    virtual std::string GetTextDataForPastTime() const { return "123"; }
    virtual void UpdateState() {}
    virtual void RunWinAnim(const EventScores&) {}
    virtual void SetWinScreenMode(const EventScores&) {}
    virtual bool StandsOnTop() const { return false; } // true: placed above all other buttons of its pane
    void SetTextFont();                                // sets the game's default text style if the template names none
    void OnUpdate() override;

protected:
    void BaseInit(App& newApp);
    void StartTimer(float everySeconds);
    virtual bool IsCanDestroy() const { return false; }
    virtual DateTime GetFinishTime() const { return {}; }
    virtual std::string GetTimerText(DateTime now) const;
    virtual void UpdateTimer();
    virtual void OnZeroTimer() { DestroySelf(); }
    void DestroySelf();
    App* app = nullptr;

private:
    ListenerId languageTick;
    float pointedAtFor = 0, heldFor = 0; // seconds
};

// The button of a live event.
class EventBtn : public TownBtn {
public:
    Optional<SceneObject> exclamationMark; // shown if something can be taken, or if this is the latest new event
    Optional<SceneObject> reminder;        // shown if the popup was never opened or, for some events, not today
    FIELDS_ON(TownBtn, exclamationMark, reminder)
    void UpdateState() override { UpdateEventMeta(); }
    const BundleEventMeta& Meta() const { return eventMeta; }
    static std::string TokenOf(const BundleEventMeta& meta); // the sprite for the points of this event
    // The button passes these calls to the event's controller, which it owns.
    virtual ExtraPanelProvider* SidePanel() { return nullptr; } // shown beside the popups of buildings
    virtual void UpdateFromAdm() {}
    virtual void Disable() {} // called when the player leaves the screen: no more popups may open

protected:
    void BaseInit(App& newApp, const BundleEventMeta& meta);
    void UpdateEventMeta(); // reads the event again from the current events file
    // Marks the button if something is waiting, or if the event's popup has never been opened. Of several new events only the
    // latest is marked. After its popup has been opened, the next one is marked.
    void ShowMark(bool somethingWaits, bool remindsEachDay = false);
    void HideMark();
    bool IsCanDestroy() const override;
    virtual bool HasPrize() const { return false; } // true: a prize is waiting, so the button stays after the event's end
    void OnZeroTimer() override;
    DateTime GetFinishTime() const override { return eventMeta.GetFinishTime(State()); }
    std::string GetTimerText(DateTime now) const override;
    const EventState& State() const { return app->player().bundleEvents.Get(eventMeta.id); }
    BundleEventMeta eventMeta;

private:
    // Whether the player has never opened the event's popup. Always false until ShowMark is called.
    bool IsNew() const;
    bool showsNews = false;
};

// One of the two columns of buttons. If the buttons don't fit into the pane, all of them shrink equally; in a tall window they
// grow.
class EventButtonsPane : public Component {
public:
    Ref<RectTransform> container;
    Ref<LineLayout> verticalLayout;
    int defaultHeight = 200;           // height of a button at full size
    Optional<RectTransform> neighbour; // an object below the column; moves aside if the buttons need its room
    FIELDS(container, verticalLayout, defaultHeight, neighbour)

    void Init();
    template<class T> T& CreateAndAddButton() { return CreateAndAddCustomButton<T>(Templates::Load(T::useTemplate.path)); }
    template<class T> T& CreateAndAddCustomButton(SceneObject& original) {
        T& button = original.Copy(container.get()).Need<T>();
        OnAddButton(button);
        return button;
    }
    // Adds a button that is created asynchronously: `instantiate` gets the parent and passes the finished object to its callback.
    template<class T>
    void CreateAndAddCustomButtonAsync(const std::function<void(Transform&, std::function<void(SceneObject&)>)>& instantiate,
                                       std::function<void(T&)> onComplete) {
        instantiate(*container, [self = Ref<EventButtonsPane>(this), onComplete = std::move(onComplete)](SceneObject& made) {
            if (!self) return made.Destroy();
            self->OnAddButton(made.Need<T>());
            onComplete(made.Need<T>());
        });
    }
    void RemoveButton(TownBtn& button);
    void UpdateButtonStates();
    std::vector<TownBtn*> Buttons() const; // including hidden buttons
    void RunOnActiveButtons(const std::function<void(TownBtn&)>& action);

private:
    void OnAddButton(TownBtn& button);
    void UpdateScales();
    void MoveNeighbour(float x);
    std::optional<float> spacing; // between buttons at full size
    std::optional<float> neighbourAt;
    std::vector<TownBtn*> ActiveButtons() const;
    std::vector<Ref<TownBtn>> buttons;
};

class FullScreenBtn : public Component {
public:
    Ref<Btn> btn;
    Ref<Image> iconIn, iconOut; // for entering full screen; for leaving it
    FIELDS(btn, iconIn, iconOut)
    void Init(const App& app);
    void OnCreated() override;
    void OnEnabled() override { ShowIcon(); }
    void OnUpdate() override;

private:
    void ShowIcon();
    bool prevState = false;
};
