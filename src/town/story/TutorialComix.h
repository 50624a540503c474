#pragma once
#include "ui/screens/BasePopup.h"
#include "ui/screens/Templates.h"
#include "ui/widgets/Btn.h"
#include "ui/widgets/SmallViews.h"

class TextId0;
enum class ComixSpeaker;
// The veil that covers the screen behind the speaker. Black is in fact light blue; Transparent is invisible and only takes taps.
enum class ComixVeil { Black, Transparent };

// Shows one of the town's people saying something. A tap continues: on the comic itself, on one of its buttons, or on the house that it
// talks about. In the last case the comic has no veil and doesn't cover the house.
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
    std::string emily, villageGirl; // names of their pictures
    FIELDS(rootClickable, blackVeil, comixPane, innerClickables, speakerImage, speakerName, emily, villageGirl)
    Listeners<int> onClickElement; // index of the tapped inner button; −1: the comic itself
    Listeners<> onClick;

    TutorialComix& Init(const TextId0& textId, const Anim& newShowAnim, bool closeOnClick, std::optional<ComixVeil> veil,
                        std::optional<ComixSpeaker> speaker);
    static void AnimateCharThenText(BasePopup& popup, Callback onComplete);
    static void AnimateText(BasePopup& popup, Callback onComplete);
    static void Leave(BasePopup& popup, Callback onComplete);

    float Covers(const Rect& place) const; // how much of this part of the screen the comic covers
    void StandAtRight();                   // also turns the speaker to the left
    // Places the comic at the lower or upper edge, where it covers less of `shown`, and again when the window's size changes.
    template<std::derived_from<Component> Shown> void AvoidCovering(const Shown& shown) {
        AvoidCovering([shown = Ref(shown)] { return shown ? shown->ScreenRect() : Rect(); });
    }
    void AvoidCovering(std::function<Rect()> partOfScreen);
    void OnLateUpdate() override;

private:
    bool HasVeil() const { return blackVeil && blackVeil->object->IsActive() && blackVeil->color.a > 0; }
    void TakeVeil();
    void LeaveVeil();
    void OnTap(int element);
    bool closeOnClick = false;
    std::function<Rect()> freePlace;
    Vec2 placedOn; // the screen's size when the comic was last placed
};
