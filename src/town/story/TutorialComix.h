#pragma once
#include "ui/screens/BasePopup.h"
#include "ui/screens/Templates.h"
#include "ui/widgets/Btn.h"
#include "ui/widgets/SmallViews.h"

class TextId0;
enum class ComixSpeaker;
enum class ComixVeil { Black, Transparent };            // what lies behind the speaker: a light veil, or one that only takes taps

// Somebody of the town says something. A tap leads on: on the comic itself, on one of its buttons, or on the house that it
// speaks of; then it has no veil and leaves that house free.
class TutorialComix : public BasePopup {
public:
    static constexpr UseTemplate useTemplate{"TutorialComix", {"TutorialComix_Beside"}};
    static constexpr auto beside = useTemplate.optionalPaths[0];

    Optional<Btn> rootClickable;
    Optional<Image> blackVeil;
    Ref<ComixPane> comixPane;
    std::vector<Optional<Btn>> innerClickables;
    Optional<Image> speakerImage;
    Optional<Label> speakerName;
    std::string emily, villageGirl;                     // their pictures
    FIELDS(rootClickable, blackVeil, comixPane, innerClickables, speakerImage, speakerName, emily, villageGirl)
    Listeners<int> onClickElement;                      // an inner button's number; −1: the comic itself
    Listeners<> onClick;

    TutorialComix& Init(const TextId0& textId, const Anim& newShowAnim, bool closeOnClick, std::optional<ComixVeil> veil,
                        std::optional<ComixSpeaker> speaker);
    static void AnimateCharThenText(BasePopup& popup, Callback onComplete);
    static void AnimateText(BasePopup& popup, Callback onComplete);
    static void Leave(BasePopup& popup, Callback onComplete);

    float Covers(const Rect& place) const;              // how much of that part of the screen
    void StandAtRight();                                // and look to the left
    // Stands where it covers least of what is spoken of, in any window: at the lower edge, or at the upper one.
    template<std::derived_from<Component> Shown> void KeepFree(const Shown& shown) {
        KeepFree([shown = Ref(shown)] { return shown ? shown->ScreenRect() : Rect(); });
    }
    void KeepFree(std::function<Rect()> partOfScreen);
    void OnLateUpdate() override;

private:
    void OnTap(int element);
    bool closeOnClick = false;
    std::function<Rect()> freePlace;
    Vec2 placedOn;                                      // the screen's size
};
