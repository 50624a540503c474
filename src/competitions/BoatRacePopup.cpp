#include "competitions/BoatRacePopup.h"
#include "competitions/CompetitionUi.h"
#include "engine/draw/Screen.h"
#include "foundation/Log.h"
#include "ui/App.h"
#include "ui/helpers/ResourcesHelper.h"
#include "ui/nls/TextId.h"
#include "ui/nls/TextIdFn.h"
#include "ui/sound/Sounds.h"
#include "ui/widgets/WhenUpright.h"

static const Log logger = Log::create<BoatRaceLeaderboardPopup>();

static SpriteRef Medal(int place, bool isSmall) {
    static constexpr const char* metals[] = {"gold", "silver", "bronze"};
    return ResourcesHelper::LoadSprite(fmt::format("medal-{}{}", metals[place - 1], isSmall ? "-small" : ""));
}
static void ShowPrize(App& app, const RectTransform& anchor, int place, TooltipArrowDirection arrow) {
    const auto& rewards = BoatRaceConstants::Rewards(place);
    const int count = static_cast<int>(rewards.size());
    CompetitionUi::ShowRewards(app, anchor, arrow, rewards, TextId::BoatRacePopup_rewardTooltip.GetText(TextIdFn::Place(place).GetText()),
                               std::min(count, count < 6 ? 5 : 4));
}

// ---- the prize of a place

void BoatRaceWinPlate::Init(App& app, int place) {
    static constexpr const char* chests[] = {"chest-gold", "chest-silver", "chest-bronze"};
    medal->sprite = Medal(place, false);
    prize->sprite = ResourcesHelper::LoadSprite(chests[place - 1]);
    placeTxt->SetText(std::to_string(place));
    tooltipBtn->onClick.RemoveAll(this);
    tooltipBtn->onClick.Add(this, [this, &app, place] { ShowPrize(app, *tooltipAnchor, place, TooltipArrowDirection::Right); });
}
void BoatRaceWinPlate::ShowAnimation(float delay) {
    object->SetActive(true);
    const Vec3 at = transform->LocalPosition();
    transform->SetLocalPosition({outside, at.y, at.z});
    Tweens::NewSequence(this)
        .Append(Tweens::LocalMoveX(transform, beyond, 1).SetDelay(delay))
        .Append(Tweens::LocalMoveX(transform, rest, 1));
}

void BoatRacePlaceMarker::Init(App& app, int place) {
    object->SetActive(place <= BoatRaceConstants::prizes);
    if (place > BoatRaceConstants::prizes) return;
    medal->sprite = Medal(place, true);
    placeTxt->SetText(std::to_string(place));
    selfBtn->onClick.RemoveAll(this);
    selfBtn->onClick.Add(this, [this, &app, place] { ShowPrize(app, *tooltipAnchor, place, TooltipArrowDirection::Left); });
}
Sequence BoatRacePlaceMarker::AnimateWin() {
    selfBtn->SetInteractable(false);
    canvasGroup->alpha = 1;
    const float y = transform->LocalPosition().y;
    Sequence sequence = Tweens::NewSequence(this);
    sequence.AppendInterval(0.3f);
    sequence.Append(Tweens::LocalMoveY(transform, y + 10, 0.5f));
    sequence.Append(Tweens::Fade(canvasGroup.get(), 0, 0.5f)).Join(Tweens::LocalMoveY(transform, y - 20, 0.6f));
    return sequence;
}

// ---- a lane

void BoatRacePlayerTrack::FillInfo(App& newApp, const CompetitionTableRow& usr, int newPlace, bool newPlayerWin, AvatarCache& avatars) {
    app = &newApp;
    place = newPlace;
    playerWin = newPlayerWin;
    playerNameTxt->SetText(CompetitionUi::ShowAvatar(*app, usr, avatars, *playerIcon, playerLoadingIcon.get()).name);
    ShowScore(usr.score);
    placeMarker->Init(*app, place);
    gainTxt->object->SetActive(false);
    winPlate->object->SetActive(false);
    if (feast) feast->SetActive(false);
    if (ownPlace) ownPlace->object->SetActive(false);
}
// Hides the boat and its signs but keeps the water, without which the other lanes would hang in the air.
void BoatRacePlayerTrack::LeaveFree() {
    for (SceneObject* missing : {ship->object, pennant->object, placeMarker->transform->Parent()->object}) missing->SetActive(false);
    if (winPlate) winPlate->object->SetActive(false);
}
void BoatRacePlayerTrack::ShowScore(int score) {
    scorePaneTxt->SetText(std::to_string(score));
    scorePaneTxt->object->SetActive(score > 0);
}
void BoatRacePlayerTrack::ShowBoat(const std::string& look) {
    hull->sprite = ResourcesHelper::LoadSprite(look);
    pennant->sprite = ResourcesHelper::LoadSprite(look + "-pennant");
}
// Pixels by which the stern and the bow of a boat move outwards when it is drawn twice as large. The boat mustn't cover its name or the
// finish line.
static constexpr float stern = 160, bow = 87;

// Water and finish line stretch to the lane's height. Boats, medals and texts keep their proportions, and grow only as far as the lane's
// length allows.
void BoatRacePlayerTrack::Stretch(float factor) {
    constexpr float most = 1.35f;
    const float growth = std::min(factor, most), height = growth / factor;
    boatSlider->transform->Parent()->SetLocalScale({1, factor, 1});
    ship->SetLocalScale({growth, height, 1});
    jetty->transform->SetLocalScale({1, height, 1});
    pennant->transform->SetLocalScale({growth, height, 1});
    const float deck = jetty->transform->LocalPosition().y;
    auto moveY = [](Transform& thing, float y) { thing.SetLocalPosition({thing.LocalPosition().x, y, thing.LocalPosition().z}); };
    moveY(*pennant->transform, deck + (pennant->transform->LocalPosition().y - deck) * height);
    for (Component* onDeck : std::initializer_list<Component*>{winPlate.get(), ownPlace.get()})
        if (onDeck) moveY(*onDeck->transform, deck * factor + (onDeck->transform->LocalPosition().y - deck) * growth);

    // The plate becomes larger, and moves to the right so that the names stay inside the lane.
    constexpr float larger = 1.1f, toTheRight = 12;
    Transform& plate = *placeMarker->transform->Parent();
    plate.SetLocalScale(plate.LocalScale().x * larger);
    plate.SetLocalPosition(plate.LocalPosition() + Vec3{toTheRight, 0, 0});
    moveY(plate, plate.LocalPosition().y * factor);
    auto& course = boatSlider->GetRectTransform();
    course.SetSize(course.Size() - Vec2{2 * (stern + bow) * (growth - 1), 0});
    course.SetAnchoredPosition(course.AnchoredPosition() - Vec2{bow * (growth - 1), 0});
}
// Beyond the finish line the slider's handle moves on, while the boat slows down and comes to rest.
void BoatRacePlayerTrack::MoveBoat(float progress) {
    boatSlider->SetValue(progress);
    const float lane = boatSlider->GetRectTransform().Size().x / boatSlider->maxValue, beyond = std::max(progress - 1, 0.0f) * lane;
    constexpr float spurt = 1.4f;
    const float farthest = home + bow * (ship->LocalScale().x - 1);
    ship->SetAnchoredPosition({farthest * (1 - std::exp(-spurt * beyond / farthest)) - beyond, 0});
}
void BoatRacePlayerTrack::ShowOwnPlace() {
    if (!ownPlace) return;
    ownPlace->SetText(std::to_string(place));
    ownPlace->object->SetActive(true);
}
void BoatRacePlayerTrack::ShowFinishPlate() {
    if (place > BoatRaceConstants::prizes) return;
    winPlate->Init(*app, place);
    winPlate->ShowAnimation(0);
}

float BoatRacePlayerTrack::AnimateBoatProgress(int prevScore, int currScore) {
    static constexpr int finish = BoatRaceConstants::levelsToWin;
    static constexpr float speed = 0.2f;                                     // fraction of the whole race that a boat sails in a second
    static constexpr float markerDelay = 1.4f, plateDelay = 1.5f, glide = 2; // seconds
    const bool isIn = currScore >= finish, crosses = prevScore < finish && isIn;
    const bool hasMedal = currScore > 0 && place <= BoatRaceConstants::prizes; // a boat without a won level has no medal
    placeMarker->object->SetActive(hasMedal && (crosses || !playerWin));
    if (prevScore == currScore) {
        ShowScore(currScore);
        MoveBoat(BoatRaceRules::Progress(currScore));
        if (isIn) ShowFinishPlate();
        return 0;
    }
    const float from = BoatRaceRules::Progress(std::min(prevScore, finish - 1)), to = BoatRaceRules::Progress(currScore);
    MoveBoat(from);
    ShowScore(prevScore);
    Sequence sequence = Tweens::NewSequence(this);
    if (crosses && hasMedal) sequence.Append(placeMarker->AnimateWin());
    else if (isIn && !crosses) ShowFinishPlate();
    auto sail = [this, isInYet = false](float progress) mutable {
        const float levels = progress * finish;
        ShowScore(std::clamp(static_cast<int>(levels + 0.001f), 0, finish));
        MoveBoat(progress);
        if (isInYet || progress < 1) return;
        isInYet = true;
        onFinish();
        if (feast) feast->SetActive(true);
        Invoke(glide, [this] { boatAnimator->SetTrigger("Home"); });
        Invoke(plateDelay, [this] { ShowFinishPlate(); });
    };
    Tween sailing = Tweens::Between(this, from, to, std::abs(to - from) / speed, sail).SetEase(Ease::Linear);
    sailing.OnStart([this, gain = currScore - prevScore] {
        boatAnimator->SetTrigger("Start");
        gainTxt->SetText(fmt::format("+{}", gain));
        gainTxt->object->SetActive(gain > 0);
    });
    sailing.OnComplete([this] { boatAnimator->SetTrigger("Finish"); });
    sequence.Append(sailing);
    return (crosses && hasMedal ? markerDelay : 0) + (std::min(to, 1.0f) - from) / speed + (isIn ? glide : 0);
}

// ---- the popup

BoatRaceLeaderboardPopup& BoatRaceLeaderboardPopup::Init(std::shared_ptr<BoatRaceCtl> newCtl) {
    ctl = std::move(newCtl);
    for (Btn* button : {closeBtn.get(), blackVeil.get()})
        button->onClick.Add(this, [this] {
            Sounds::PlayWindowClose();
            HideAndClose();
        });
    claimBtn->onClick.Add(this, [this] { HideAndClose([ctl = ctl] { ctl->ReceiveRewardsAndCloseSession(); }); });
    infoBtn->onClick.Add(this, [this] { HideAndClose([ctl = ctl] { ctl->OpenStartPopup(BoatRaceStartType::info); }); });
    titleTxt->SetText(TextId::BoatRace_title.GetText());
    RememberParts();
    ArrangeParts(); // before the boats sail, because it decides how far they go
    leaderboardItemsPane->SetActive(false);
    loadingIcon->SetActive(true);
    Start(LoadTable());
    InvokeRepeating(0, 0.5f, [this] { UpdateTimer(); });
    Initialized();
    return *this;
}

std::vector<Ref<BoatRacePlayerTrack>> BoatRaceLeaderboardPopup::Lanes() const {
    auto lanes = opponents;
    lanes.push_back(self);
    return lanes;
}

// FillHeight changes the parts for one shape of the window. These functions bring them back to their places in the template, for another.
void BoatRaceLeaderboardPopup::RememberParts() {
    auto add = [this](const Component& part) {
        auto& rect = part.GetRectTransform();
        usual.push_back({rect, rect.AnchoredPosition(), rect.SizeDelta(), rect.LocalScale()});
    };
    for (Transform* part : {root->transform, descriptionPane->transform, timerTxt->transform->Parent(), claimBtn->transform}) add(*part);
    add(*descriptionTxt);
    for (auto& lane : Lanes()) {
        add(*lane);
        add(*lane->boatSlider->transform->Parent());
        add(*lane->placeMarker->transform->Parent());
        for (const Component* part :
             std::initializer_list<const Component*>{lane->boatSlider.get(), lane->ship.get(), lane->jetty.get(), lane->pennant.get(),
                                                     lane->winPlate.get(), lane->ownPlace.get()})
            if (part) add(*part);
    }
    letters = {descriptionTxt->Look().size, timerTxt->Look().size};
}
void BoatRaceLeaderboardPopup::RestoreParts() {
    for (auto& [part, at, size, scale] : usual) {
        const auto* upright = Screen::IsLandscape() ? nullptr : part->object->Get<WhenUpright>();
        if (!upright) part->SetAnchoredPosition(at);
        if (!upright || upright->size == Vec2()) part->SetSizeDelta(size);
        if ((!upright || upright->scale == 0) && part != root)
            part->SetLocalScale(scale); // the root's scale belongs to the opening animation
    }
    descriptionTxt->SetSize(letters.x);
    timerTxt->SetSize(letters.y);
}

// In a tall window that isn't upright, the popup and its lanes get taller.
void BoatRaceLeaderboardPopup::FillHeight() {
    constexpr float usualScreen = 1080, margin = 120, mostAdded = 540, lanesHeight = 740; // pixels
    const float more = std::clamp(Screen::Size().y - usualScreen - margin, 0.0f, mostAdded), factor = 1 + more / lanesHeight;
    if (more == 0) return;
    root->SetSize(root->Size() + Vec2{0, more});
    const auto lanes = Lanes();
    const float top = lanes[0]->transform->LocalPosition().y;
    for (auto& lane : lanes) {
        const Vec3 at = lane->transform->LocalPosition();
        lane->transform->SetLocalPosition({at.x, top + more / 2 - (top - at.y) * factor, at.z});
        lane->Stretch(factor);
    }
    EnlargeLowerEdge();
}
// In a tall window everything is drawn smaller, so the text gets larger letters and takes two lines.
void BoatRaceLeaderboardPopup::EnlargeLowerEdge() {
    constexpr float larger = 1.4f, letters = 40, twoLines = 136;
    auto& text = descriptionPane->GetRectTransform();
    text.SetSizeAlong(1, twoLines);
    descriptionTxt->wrap = true;
    descriptionTxt->SetSize(letters);
    for (Transform* part : {timerTxt->transform->Parent(), claimBtn->transform}) {
        auto& rect = part->GetRectTransform();
        const Vec2 grown = rect.Size() * (larger - 1);
        rect.SetSize(rect.Size() + grown);
        rect.SetAnchoredPosition(rect.AnchoredPosition() + Vec2{part == claimBtn->transform ? -grown.x / 2 : grown.x / 2, 0});
    }
    timerTxt->SetSize(letters * larger);
}

void BoatRaceLeaderboardPopup::ArrangeParts() {
    CommonPopup::ArrangeParts();
    RestoreParts();
    if (Screen::IsLandscape()) FillHeight();
    for (auto& lane : Lanes()) lane->KeepBoat();
    if (claimBtn->object->IsActive()) MakeRoomForClaim();
}

Task<> BoatRaceLeaderboardPopup::LoadTable() {
    GroupTable table;
    try {
        table = co_await ctl->UpdateScore({.ignoreRetryDelay = true});
    } catch (const Error&) {
        logger.info("The boat race's table can't be loaded:", std::current_exception());
        table = ctl->GetCachedCompetitors(); // the last valid table
    }
    if (table.empty()) co_return;
    leaderboardItemsPane->SetActive(true);
    loadingIcon->SetActive(false);
    Fill(table);
    CompetitionUi::PopupShown(ctl->app, ctl->eventMeta.id, ServerTime::GetUtcNow() + TimeSpan::FromSeconds(1));
}

void BoatRaceLeaderboardPopup::Fill(const GroupTable& competitors) {
    CompetitionUi::PrepareCompetitors(ctl->app, competitors);
    auto& shown = ctl->ShownScores();
    const bool playerWin = ctl->GetCachedPlayerPrizePlace().has_value();
    // A rival's boat looks the same after the rival has changed lanes, because boats are assigned in the order of the ids.
    static constexpr const char* boats[] = {"race-boat-duck", "race-boat-fan", "race-boat-crescent", "race-boat-tub"};
    std::vector<std::string> rivals;
    for (auto& row : competitors)
        if (row.userId != ctl->app.player().userId) rivals.push_back(row.userId);
    std::ranges::sort(rivals);
    size_t lane = 0;
    float ownSeconds = 0, slowestSeconds = 0; // how long the player's boat and the slowest boat sail, in seconds
    for (size_t i = 0; i < competitors.size(); ++i) {
        const CompetitionTableRow& row = competitors[i];
        const bool isSelf = row.userId == ctl->app.player().userId;
        if (!isSelf && lane == opponents.size()) continue;
        BoatRacePlayerTrack& track = isSelf ? *self : *opponents[lane++];
        if (!isSelf) track.ShowBoat(boats[static_cast<size_t>(std::ranges::find(rivals, row.userId) - rivals.begin()) % std::size(boats)]);
        track.FillInfo(ctl->app, row, static_cast<int>(i) + 1, playerWin, ctl->avatarCache);
        track.onFinish.Add(this, [this, isSelf] {
            crowd->SetTrigger(isSelf ? "Feast" : "Cheer");
            if (isSelf) Sounds::PlayStarComplete();
        });
        const float seconds = track.AnimateBoatProgress(shown[row.userId], row.score);
        slowestSeconds = std::max(slowestSeconds, seconds);
        if (isSelf) {
            ownSeconds = seconds;
            ownPlace = static_cast<int>(i) + 1;
        }
    }
    for (; lane < opponents.size(); ++lane) opponents[lane]->LeaveFree();
    shown.clear();
    for (auto& row : competitors) shown[row.userId] = row.score;
    Invoke(playerWin ? ownSeconds : slowestSeconds, [this] {
        haveBoatsArrived = true;
        UpdateTimer();
    });
    if (playerWin && ownSeconds == 0) crowd->SetTrigger("Feast"); // the boat arrived earlier, and the prize is still waiting
}

// Returns a sentence on how the race ended for the player. It is empty while the boats are still moving.
std::string BoatRaceLeaderboardPopup::Outcome() {
    if (!haveBoatsArrived) return "";
    if (const auto place = ctl->GetCachedPlayerPrizePlace()) {
        OfferPrize();
        return TextId::BoatRacePopup_congrats.GetText(TextIdFn::Place(*place).GetText());
    }
    self->ShowOwnPlace();
    const auto& place = ownPlace <= BoatRaceConstants::prizes ? TextIdFn::Place(ownPlace)
                        : ownPlace == 4                       ? TextId::Competition_fourthPlace
                                                              : TextId::Competition_fifthPlace;
    return TextId::BoatRacePopup_lost.GetText(place.GetText());
}

void BoatRaceLeaderboardPopup::OfferPrize() {
    if (claimBtn->object->IsActive()) return;
    claimBtn->object->SetActive(true);
    MakeRoomForClaim();
}
// Makes the text beside the claim button narrower.
void BoatRaceLeaderboardPopup::MakeRoomForClaim() {
    constexpr float gap = 24;
    auto &text = descriptionPane->GetRectTransform(), &button = claimBtn->GetRectTransform();
    // The place where the text must end, measured from the popup's middle.
    const float end = root->Size().x / 2 + button.AnchoredPosition().x - button.Size().x / 2 - gap;
    const float room = text.AnchoredPosition().x + text.Size().x / 2 - end;
    for (RectTransform* part : {&text, &descriptionTxt->GetRectTransform()}) part->SetSize(part->Size() - Vec2{room, 0});
    text.SetAnchoredPosition(text.AnchoredPosition() - Vec2{room / 2, 0});
}

void BoatRaceLeaderboardPopup::UpdateTimer() {
    const EventState* state = ctl->EventStateOrNull();
    if (!state || (ctl->eventMeta.IsFinished(*state, ServerTime::GetUtcNow()) && !ctl->GetCachedPlayerPrizePlace())) return HideAndClose();
    std::string description = TextId::BoatRace_beatLevels.GetText(BoatRaceConstants::levelsToWin);
    timerTxt->SetText(CompetitionUi::TimerText(ctl->app, ctl->eventMeta, [&] {
        if (ctl->GetState() != BoatRaceState::active) return TextId::Universal_finish.GetText();
        description = TextId::Universal_lastChance.GetText() + " " + description;
        return TextId::Universal_overtime.GetText();
    }));
    if (ctl->GetCachedPlayerPrizePlace() || ctl->GetState() != BoatRaceState::active) description = Outcome();
    descriptionTxt->SetText(description);
    descriptionPane->SetActive(!description.empty());
}
