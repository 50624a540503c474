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

// A button at the side of the town that stands for something with an end: a live event, an offer, a room. A new kind says
// when it ends and starts its ticks:
//
//     class WheelBtn : public TownBtn {
//         void Init(App& app) { BaseInit(app); StartTimer(1); }
//         DateTime GetFinishTime() const override { … }
//     };
class TownBtn : public UIEventComponent {
public:
    Ref<Btn> rootClickable;
    Optional<Label> text;                               // the time that is left
    Optional<SceneObject> nameTag;                      // beside it, while it is pointed at or held
    Optional<Label> title;                              // on it
    FIELDS(rootClickable, text, nameTag, title)
    Listeners<> onClick, onDestroy;
    using EventScores = std::map<int, int>;             // of the level just won, by event

    virtual std::string GetTextDataForPastTime() const { return "123"; }
    virtual void UpdateState() {}
    virtual void RunWinAnim(const EventScores&) {}
    virtual void SetWinScreenMode(const EventScores&) {}
    virtual bool StandsOnTop() const { return false; }  // of its pane
    void SetTextFont();                                 // the game's own, if its template has none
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
    float pointedAtFor = 0, heldFor = 0;                // seconds
};

// The button of a live event.
class EventBtn : public TownBtn {
public:
    Optional<SceneObject> exclamationMark;              // something waits to be taken, or is new
    Optional<SceneObject> reminder;                     // nobody has looked yet, or today
    FIELDS_ON(TownBtn, exclamationMark, reminder)
    void UpdateState() override { UpdateEventMeta(); }
    const BundleEventMeta& Meta() const { return eventMeta; }
    static std::string TokenOf(const BundleEventMeta& meta);           // the look of an event that counts points
    // The event's controller belongs to the button.
    virtual ExtraPanelProvider* SidePanel() { return nullptr; }         // beside the popups of buildings
    virtual void UpdateFromAdm() {}
    virtual void Disable() {}                           // the screen is being left: nothing more opens

protected:
    void BaseInit(App& newApp, const BundleEventMeta& meta);
    void UpdateEventMeta();                             // as the events file has it now
    // Something waits, or it was never opened: of several new ones only the latest is marked, the next as soon as that was opened.
    void ShowMark(bool somethingWaits, bool remindsEachDay = false);
    void HideMark();
    bool IsCanDestroy() const override;
    virtual bool HasPrize() const { return false; }     // a won one waits: the button stays after the event's end
    void OnZeroTimer() override;
    DateTime GetFinishTime() const override { return eventMeta.GetFinishTime(State()); }
    std::string GetTimerText(DateTime now) const override;
    const EventState& State() const { return app->player().bundleEvents.Get(eventMeta.id); }
    BundleEventMeta eventMeta;

private:
    bool IsNew() const;                                 // and says so
    bool showsNews = false;
};

// One of the two columns of buttons. When they would be higher than the pane, all shrink alike; in a tall window they grow.
class EventButtonsPane : public Component {
public:
    Ref<RectTransform> container;
    Ref<LineLayout> verticalLayout;
    int defaultHeight = 200;                            // of one button at its full size
    Optional<RectTransform> neighbour;                  // at the column's lower end; it steps aside when they would get small above it
    FIELDS(container, verticalLayout, defaultHeight, neighbour)

    void Init();
    template<class T> T& CreateAndAddButton() { return CreateAndAddCustomButton<T>(Templates::Load(T::useTemplate.path)); }
    template<class T> T& CreateAndAddCustomButton(SceneObject& original) {
        T& button = original.Copy(container.get()).Need<T>();
        OnAddButton(button);
        return button;
    }
    // For buttons that arrive later: `instantiate` gets the parent and calls back with the finished object.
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
    std::vector<TownBtn*> Buttons() const;              // hidden ones too
    void RunOnActiveButtons(const std::function<void(TownBtn&)>& action);

private:
    void OnAddButton(TownBtn& button);
    void UpdateScales();
    void MoveNeighbour(float x);
    std::optional<float> spacing;                       // at full size
    std::optional<float> neighbourAt;
    std::vector<TownBtn*> ActiveButtons() const;
    std::vector<Ref<TownBtn>> buttons;
};

class FullScreenBtn : public Component {
public:
    Ref<Btn> btn;
    Ref<Image> iconIn, iconOut;                         // what a tap leads to: into full screen, out of it
    FIELDS(btn, iconIn, iconOut)
    void Init(const App& app);
    void OnCreated() override;
    void OnEnabled() override { ShowIcon(); }
    void OnUpdate() override;

private:
    void ShowIcon();
    bool prevState = false;
};
