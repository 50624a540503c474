#include "rooms/RoomList.h"
#include "engine/Clock.h"
#include "foundation/time/TimeFormat.h"
#include "ui/App.h"
#include "ui/nls/LocalizedText.h"
#include "ui/nls/TextId.h"
#include "ui/nls/TextIdFn.h"
#include "ui/services/Flow.h"

// ---- a card

const PlayerRoomDecor* RoomDecorListItem::Record() const { return app->player().roomDecors.GetByIdOrDefault(roomId); }

void RoomDecorListItem::Init(App& newApp, int newRoomId) {
    app = &newApp;
    roomId = newRoomId;
    const std::string& address = RoomDecors::addressById.at(roomId);
    object->SetActive(false); // hidden until its picture has loaded
    const auto picture = Content::LoadSprite(address + RoomDecors::miniPictureSuffix);
    picture.OnComplete(this, [this, picture] {
        if (picture.Status() != LoadStatus::succeeded) return;
        object->SetActive(true);
        backImage->sprite = picture.Result();
    });
    for (auto& title : {roomTitle, roomCompletedTitle}) LocalizedText::Of(*title).Initialize(TextIdFn::RoomDecorRoomTitle(roomId));
    const PlayerRoomDecor* record = Record();
    if (app->player().roomDecors.GetNextNewRoomId() == roomId || (record && record->state != RoomDecorState::endedTimeout)) {
        downloadHandle = Content::Fetch({address, address + RoomDecors::introPopupSuffix});
        Pending<> progress = InvokeRepeating(loadProgressUpdateTime, loadProgressUpdateTime, [this] { UpdateLoadProgress(); });
        downloadHandle->OnComplete(this, [this, progress]() mutable {
            progress.Stop();
            UpdateState();
        });
    }
    playBtn->onClick.Add(this, [this] { OnPlay(); });
    UpdateState();
    InvokeRepeating(0, 1, [this] { UpdateTimer(true); });
}

RoomDecorListItem::State RoomDecorListItem::FindState() const {
    if (downloadHandle) return State::loading;
    if (const PlayerRoomDecor* record = Record()) {
        switch (record->state) {
        case RoomDecorState::active: return State::active;
        case RoomDecorState::endedComplete: return State::complete;
        case RoomDecorState::endedTimeout: return State::timedOut;
        }
    }
    return app->player().roomDecors.GetNextNewRoomId() == roomId ? State::unopened : State::locked;
}

void RoomDecorListItem::UpdateState() {
    if (downloadHandle && downloadHandle->Status() == LoadStatus::succeeded) downloadHandle.reset();
    const State state = FindState();
    const bool isLoading = state == State::loading, isLocked = state == State::locked, isComplete = state == State::complete,
               isTimedOut = state == State::timedOut, isPlayable = state == State::active || state == State::unopened;

    const RoomDecorListItemColors& colors = isLocked     ? lockedColors
                                            : isPlayable ? activeColors
                                            : isComplete ? completeColors
                                            : isTimedOut ? timeoutColors
                                                         : loadingColors;
    backImage->color = colors.backColor;
    bottomPane->color = colors.bottomColor;
    lockIcon->SetActive(isLocked);
    if (isTimedOut || isLocked) backImageGrayscale->Show();
    else backImageGrayscale->Hide();

    backText->object->SetActive(isLoading || isTimedOut);
    LocalizedText::Of(*backText).Initialize(isTimedOut ? TextId::roomDecor_timeoutSorry : TextId::universal_loadingEllipsis);
    loadSlider->object->SetActive(isLoading);
    loadProgressText->object->SetActive(isLoading);
    if (isLoading && downloadHandle->Status() == LoadStatus::failed) {
        loadSlider->SetValue(0);
        loadProgressText->SetText("Error");
    }
    playBtn->object->SetActive(isComplete || isPlayable);
    LocalizedText::Of(*playBtn->buttonText).Initialize(isPlayable ? TextId::universal_playBtn : TextId::universal_show);

    SwitchCompleteTitles(isComplete);
    roomStatus->object->SetActive(isTimedOut);
    if (isComplete) LocalizedText::Of(*roomCompletedStatus).Initialize(TextId::universal_completed);
    if (isTimedOut) LocalizedText::Of(*roomStatus).Initialize(TextId::universal_notCompleted);
    timerPane->SetActive(state == State::active);
    UpdateTimer(false);
}
void RoomDecorListItem::SwitchCompleteTitles(bool isComplete) {
    for (auto& text : {roomCompletedStatus, roomCompletedTitle}) text->object->SetActive(isComplete);
    for (auto& text : {roomStatus, roomTitle}) text->object->SetActive(!isComplete);
}
void RoomDecorListItem::UpdateLoadProgress() {
    if (!downloadHandle) return;
    loadSlider->SetValue(downloadHandle->Progress());
    loadProgressText->SetText(fmt::format("{:.0f} %", downloadHandle->Progress() * 100));
}
void RoomDecorListItem::UpdateTimer(bool canUpdateState) {
    if (!timerPane->IsActive()) return;
    const PlayerRoomDecor* record = Record();
    const DateTime now = ServerTime::GetUtcNow();
    const bool isOver = !record || record->state != RoomDecorState::active || now >= record->GetEndTime();
    if (isOver && canUpdateState) UpdateState();
    if (record && record->state == RoomDecorState::active)
        timerText->SetText(TimeFormatUtils::GetTimerTextShort(now, record->GetEndTime(), [] { return std::string(); }));
}
void RoomDecorListItem::OnPlay() {
    OpenRoom();
    app->flow->EnterRoom(RoomDecors::addressById.at(roomId));
}

// ---- the list

RoomDecorListPopup& RoomDecorListPopup::Init(App& newApp) {
    app = &newApp;
    for (Button* button : {blackVeil.get(), static_cast<Button*>(closeBtn.get()), &tutorialShade->object->Need<Button>()})
        button->onClick.Add(this, [this] { HideAndClose(); });
    filling = Start(FillItems());
    Initialized();
    return *this;
}
// Adds one card per frame, because each loads a picture as wide as the list.
Task<> RoomDecorListPopup::FillItems() {
    listContent->SetSizeAlong(1, RoomDecorListItem::bodyHeight * RoomDecors::maxRoomId);
    // Scrolls to the room that the player is decorating, or can begin next: finished rooms are above it.
    const PlayerRoomDecors& rooms = app->player().roomDecors;
    const PlayerRoomDecor* active = rooms.GetActiveRoom();
    const int id = active ? active->id : rooms.GetNextNewRoomId().value_or(RoomDecors::firstRoomId);
    scrollView->SetPosition({0, static_cast<float>(RoomDecors::maxRoomId - id) / (RoomDecors::maxRoomId - RoomDecors::firstRoomId)});
    for (int roomId = RoomDecors::firstRoomId; roomId <= RoomDecors::maxRoomId; ++roomId) {
        auto& item = Templates::Create<RoomDecorListItem>(Templates::Under(*listContent));
        item.Init(*app, roomId);
        item.OpenRoom.Add(this, [this] {
            for (auto& any : roomItems) any->SetInteractablePlayButton(false); // only one room can be entered
        });
        roomItems.push_back(item);
        co_await NextFrame();
    }
    // What is on this machine already is found within a few frames. Only a download takes longer, and its card shows the progress.
    const double latest = Clock::Time() + RoomDecorListItem::loadProgressUpdateTime;
    auto isLoading = [](auto& item) { return item->IsLoading(); };
    while (std::ranges::any_of(roomItems, isLoading) && Clock::Time() < latest) co_await NextFrame();
}
void RoomDecorListPopup::BeforeFirstShow() {
    if (RoomDecors::IsNeedToShowTutorialInTown(app->player())) tutorialShade->ShadeAndPointToTask(*scrollView->object)->StartTask();
}
