#pragma once
#include "engine/files/Content.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "player/state/RoomDecors.h"
#include "town/story/TutorialShade.h"
#include "ui/screens/CommonPopup.h"
#include "ui/widgets/UniversalButton.h"

// The two colours of a card: one is shown behind its picture, the other on its lower edge.
struct RoomDecorListItemColors {
    Color backColor, bottomColor;
    FIELDS(backColor, bottomColor)
};

// A room's card in the list: locked, new, being decorated, finished or timed out. It downloads the room's content before it can be opened.
class RoomDecorListItem : public Component {
public:
    static constexpr UseTemplate useTemplate{"RoomDecorListItem"};
    static constexpr float loadProgressUpdateTime = 0.2f; // seconds
    static constexpr float bodyHeight = 482;              // height of one card in the list

    Ref<Image> backImage, bottomPane;
    Ref<GrayscaleEffect> backImageGrayscale;
    Ref<SceneObject> lockIcon, timerPane;
    Ref<Label> backText, roomTitle, roomCompletedTitle, roomStatus, roomCompletedStatus, loadProgressText, timerText;
    Ref<BtnTextRich> playBtn;
    Ref<Slider> loadSlider;
    RoomDecorListItemColors lockedColors, activeColors, completeColors, timeoutColors, loadingColors;
    FIELDS(backImage, bottomPane, backImageGrayscale, lockIcon, timerPane, backText, roomTitle, roomCompletedTitle, roomStatus,
           roomCompletedStatus, loadProgressText, timerText, playBtn, loadSlider, lockedColors, activeColors, completeColors, timeoutColors,
           loadingColors)
    Listeners<> OpenRoom; // called when the player enters the room

    void Init(App& newApp, int newRoomId);
    void UpdateState();
    // Whether the card's picture or the room's content is still being loaded.
    bool IsLoading() const { return !object->IsActive() || (downloadHandle && !downloadHandle->IsDone()); }
    void SetInteractablePlayButton(bool isInteractable) { playBtn->SetInteractable(isInteractable); }

private:
    enum class State { locked, loading, unopened, active, complete, timedOut };
    State FindState() const;
    void UpdateLoadProgress();
    void SwitchCompleteTitles(bool isComplete);
    void UpdateTimer(bool canUpdateState);
    void OnPlay();
    const PlayerRoomDecor* Record() const; // null: the room was never started

    App* app = nullptr;
    int roomId = 0;
    std::optional<AnyLoading> downloadHandle; // set during the download, and after it has failed
};

class RoomDecorListPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"RoomDecorListPopup"};
    Ref<Btn> closeBtn;
    Ref<RectTransform> listContent;
    Ref<ScrollView> scrollView;
    Ref<TutorialShade> tutorialShade;
    FIELDS_ON(CommonPopup, closeBtn, listContent, scrollView, tutorialShade)
    RoomDecorListPopup& Init(App& newApp);

protected:
    void BeforeFirstShow() override;
    bool IsReadyToShow() const override { return filling->IsDone() && CommonPopup::IsReadyToShow(); }

private:
    Task<> FillItems();
    App* app = nullptr;
    std::vector<Ref<RoomDecorListItem>> roomItems;
    std::optional<Pending<>> filling; // the list opens when this is done
};
