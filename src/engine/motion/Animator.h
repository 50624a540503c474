#pragma once
#include <map>
#include "engine/Listeners.h"
#include "engine/scene/Component.h"

struct AnimationFile;

// For components whose functions an animation calls at certain times of a clip: "calls": [[0.25, "OnAnimOpened"]].
struct AnimationCallHandler {
    virtual void OnAnimationCall(const std::string& operation) = 0;
};

// Animates an object and everything below it, as a file in content/animations describes it: states with clips, and the transitions
// between them. Movements that are always the same belong there, not into the code:
//
//     {
//         "start": "closed",
//         "states": {
//             "closed": {"to": {"open": "opening"}},
//             "opening": {
//                 "clip": {"root": {"scale": [[0, 0], [0.25, 1, "OutBack"]]}, ".": {"CanvasGroup.alpha": [[0, 0], [0.1, 1]]}},
//                 "calls": [[0.25, "OnAnimOpened"]],
//                 "then": "opened"
//             },
//             "opened": {"to": {"close": "closing"}} …
//         }
//     }
//
// A clip lists objects by their path from the Animator's own object ("."), each with its animated fields. "scale" is a field of
// the transform, "CanvasGroup.alpha" one of another component, and "active" shows and hides the object. A key is [seconds, value,
// ease], where ease is the curve that leads to this value (default: Linear). Numbers, positions and colours are interpolated; all
// other values change at their key. A state lasts until its last key or call, or "length".
//
// "to" lists the next states by their condition: a trigger ("open"), a switch that is on ("Pressed") or off ("!Pressed"), or a
// number ("step 3"). Several conditions are separated by blanks, and all of them must be met. "anywhere", beside "states",
// applies to all states. With "loop" a state starts again at its end. "exitTrigger" and "finishTrigger" are passed to onReport
// when the state is left, or has played to its end.
//
// The animation starts from the beginning whenever its object is shown again, and loses all parameters that were set before.
class Animator : public Component {
public:
    Animator();
    ~Animator() override;
    std::string animation; // the name of the file, without folder and extension
    float speed = 1;
    bool keepsPace = false; // on a slow device, skips frames instead of playing in slow motion
    std::string skin;       // one of the file's "skins"; it gives objects other sprites or positions

    void SetTrigger(const std::string& name); // the trigger stays set until a transition uses it
    void SetBool(const std::string& name, bool value) { Set(name, value); }
    void SetInt(const std::string& name, int value) { Set(name, value); }
    bool Has(const std::string& parameter) const; // whether any condition uses this parameter
    void Play(const std::string& state);          // starts this state immediately, from its beginning
    void SetSkin(const std::string& name);
    const std::string& State() const; // name of the current state; empty before the animation begins
    Listeners<const std::string&> onReport;

    void OnEnabled() override;
    void OnDisabled() override;
    FIELDS(animation, speed, skin)

    static void UpdateAll(float seconds, bool onlyNew = false); // onlyNew: only animations that haven't begun yet

private:
    static constexpr int trigger = -1'000'000'000; // value of a parameter: a trigger that no transition has used yet
    struct Part;                                   // an animated field of an object
    void Set(const std::string& name, int value);
    const AnimationFile& File();
    void Enter(const std::string& state);
    bool FollowConditions(bool isOver);
    void Advance(float seconds);
    void Apply(float from, float to);
    void Call(const std::string& operation);
    std::vector<Part>& PartsOf(size_t state);

    std::shared_ptr<const AnimationFile> file;
    std::string loadedFrom;
    std::map<std::string, int> parameters;
    std::map<size_t, std::vector<Part>> parts; // animated fields, by the number of the state
    int state = -1;
    float time = 0;
    bool finished = false;
};
