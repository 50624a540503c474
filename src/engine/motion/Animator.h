#pragma once
#include <map>
#include "engine/Listeners.h"
#include "engine/scene/Component.h"

struct AnimationFile;

// Whoever wants to be called at a moment of a clip: "calls": [[0.25, "OnAnimOpened"]].
struct AnimationCallHandler {
    virtual void OnAnimationCall(const std::string& operation) = 0;
};

// Moves an object and what stands below it by a file of content/animations: states with clips, and what leads from one to
// the next. What moves the same way each time is drawn there, not coded:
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
// A clip names objects by their path from here ("." is this one) and the fields of their transform or, behind its name, of
// another component; "active" shows and hides. A key is [seconds, value, ease]; the ease says how the value is reached
// (Linear). Numbers, places and colours flow, all else changes at its key. A state lasts until its last key, or "length".
//
// "to" leads from a condition to a state: a trigger ("open"), a switch that is on ("Pressed") or off ("!Pressed"), a number
// ("step 3"); several conditions are parted by blanks and an "and" is meant. "anywhere" beside "states" holds for all of
// them. "loop" begins anew at the end. "exitTrigger" and "finishTrigger" name what onReport tells when the state is left,
// or has played to its end.
//
// It starts anew whenever its object is shown again.
class Animator : public Component {
public:
    Animator();
    ~Animator() override;
    std::string animation;                              // the file, without folder and ending
    float speed = 1;
    std::string skin;                                   // one of the file's "skins": sprites, or places on the canvas, by object path

    void SetTrigger(const std::string& name);           // stays set until it leads somewhere
    void SetBool(const std::string& name, bool value) { Set(name, value); }
    void SetInt(const std::string& name, int value) { Set(name, value); }
    bool Has(const std::string& parameter) const;       // does any condition ask for it?
    void Play(const std::string& state);                // at once, from its beginning
    void SetSkin(const std::string& name);
    const std::string& State() const;                   // its name; empty before it plays
    Listeners<const std::string&> onReport;

    void OnEnabled() override;
    void OnDisabled() override;
    FIELDS(animation, speed, skin)

    static void UpdateAll(float seconds);               // by the frame

private:
    static constexpr int trigger = -1'000'000'000;      // the value of a parameter that leads somewhere once
    struct Part;                                        // a moving field, found among the objects below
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
    std::map<size_t, std::vector<Part>> parts;          // by the number of the state
    int state = -1;
    float time = 0;
    bool finished = false;
};
