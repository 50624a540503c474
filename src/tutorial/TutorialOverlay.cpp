#include "tutorial/TutorialOverlay.h"
#include "engine/Clock.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Pointer.h"
#include "foundation/Log.h"
#include "level/view/Match3Utils.h"
#include "match3/board/GameCore.h"
#include "ui/events/UIEventManager.h"
#include "ui/events/UIEvents.h"
#include "ui/widgets/SafeArea.h"

using Options = TutorialOverlayOptions;
using enum Options::ExitRule;
using HintType = Options::HintType;

static const Log logger = Log::create<TutorialOverlayOptions>();

void MessageLayer::StandAt(Options::AvatarPlace place) {
    constexpr float margin = 32;
    const Vec2 corner{static_cast<float>(Column(place)) / 2, 1 - static_cast<float>(static_cast<int>(place) / 3) / 2};
    const Rect safe = SafeAreaProxy::SafeArea();
    transform->SetLocalScale(Screen::ZoomFor({960, 1080})); // in an upright window, nearly as wide as the window
    GetRectTransform().SetPivot(corner);
    transform->SetPosition(
        {safe.x + margin + corner.x * (safe.width - 2 * margin), safe.y + margin + corner.y * (safe.height - 2 * margin)});
}
void MessageLayer::Init(Options::AvatarPlace place, Options::Avatar speaker, const TextDataBase& message) {
    const bool isMirrored = Column(place) == 2, hasSpeaker = speaker != Options::Avatar::none;
    avatar->object->SetActive(hasSpeaker);
    avatar->mirrored = isMirrored;
    for (auto& own : corners) own->SetActive(hasSpeaker);
    for (auto& text : texts) LocalizedText::Of(*text).Initialize(std::vector{message});
    for (auto& [balloon, isUsed] : {std::pair(leftBalloon, isMirrored), {rightBalloon, !isMirrored}}) {
        balloon->SetActive(isUsed);
        balloon->transform->SetLocalScale(0);
        Tweens::Kill(balloon->transform);
        Tweens::Scale(balloon->transform, 1, 0.25f).SetDelay(0.2f).SetEase(Ease::OutBack);
    }
}

Pending<> TutorialOverlay::Show(Options newOptions) {
    Hide();
    if (newOptions.exitRule == tapOnElement && newOptions.elements.empty()) {
        logger.warn("There is no elements to tap!");
        newOptions.exitRule = tapOnScreen; // otherwise nothing would close the step
    }
    options = std::move(newOptions);
    hidden = {};
    shownAt = Clock::Time();
    Light();
    // A speaker beside the board needs the place of the trick buttons, so they are hidden.
    if (SpeaksBesideBoard()) UIEventManager::OnEvent(Match3TutorLoaded(false));
    else UIEventManager::OnEvent(Match3TutorUnloaded());
    Arrange();
    if (EndsWithMove()) highlights->onAreaClick = {};
    else
        highlights->onAreaClick = [this](HighlightElementId& element) {
            if (element.onActivate) element.onActivate();
            Hide();
        };
    for (int id : options->elements) highlights->AddElement(id);
    picture->blackout->holes = highlights->Holes();
    for (Transform* skin : stepSkins->transform->Children()) skin->object->SetActive(skin->object->name == options->stepSkinId);
    const bool hasPlace = options->message && options->showTextBalloon && options->place;
    messageLayer->object->SetActive(hasPlace);
    if (hasPlace) messageLayer->Init(*options->place, options->avatar, *options->message);
    picture->Show(SpeaksBesideBoard() ? options->message : std::nullopt, options->avatar != Options::Avatar::none);
    GameEvents<TutorialOverlayEnterEvent>::Fire(TutorialOverlayEnterEvent(*options));
    return hidden.Get();
}

void TutorialOverlay::Hide() {
    if (!options) return;
    const Options closed = *std::exchange(options, std::nullopt);
    highlights->Clear();
    picture->Hide();
    picture->SetTakesTaps(false);
    GameEvents<TutorialOverlayExitEvent>::Fire(TutorialOverlayExitEvent(closed));
    CompletionSource<>(hidden).Set(); // a copy: `hidden` is replaced if the next step begins during this call
}

void TutorialOverlay::Light() {
    const GameCore& core = GameCore::Instance();
    const Grid& grid = core.Grid;
    const bool isPlayed = core.GameStatistics.gameResultState == Match3GameResult::GameOn;
    auto& [points, handPos, handType, useScreenBlocker] = options->match3Options;
    PointGrid<bool> lit(grid.Width, grid.Height), open(grid.Width, grid.Height, isPlayed && points.empty() && !useScreenBlocker);
    for (Point cell : points)
        if (lit.Contains(cell)) lit[cell] = open[cell] = true; // the board may be smaller than the lesson expects
    picture->Light(lit, open, SpeaksBesideBoard() && points.empty() && options->elements.empty());
    picture->blackout->color.a = options->useScreenShading ? 1 : 0;
    picture->SetTakesTaps(options->useScreenShading || useScreenBlocker || options->exitRule == tapOnScreen);
}
void TutorialOverlay::Arrange() {
    picture->Arrange(GameCore::Instance().Grid, false);
    if (options->place) messageLayer->StandAt(*options->place);
    static const std::map<HintType, Point> directions = {
        {HintType::swipeLeft, {-1, 0}}, {HintType::swipeRight, {1, 0}}, {HintType::swipeTop, {0, -1}}, {HintType::swipeDown, {0, 1}}};
    const auto& match3 = options->match3Options;
    const Vec2 from = Match3Utils::GridToScreen(match3.hintHandPos);
    if (auto direction = directions.find(match3.hintHandType); direction != directions.end())
        picture->ShowSwipe(from, Match3Utils::GridToScreen(match3.hintHandPos + direction->second));
    else if (match3.hintHandType == HintType::doubleTap) picture->ShowTaps(from, 2);
    else picture->HideHand();
}

void TutorialOverlay::OnUpdate() {
    if (!options) return;
    if (!picture->IsInPlace()) Arrange();
    picture->blackout->holes = highlights->Holes();
    // If the player has to tap something that isn't there, any tap closes the step. Otherwise the player couldn't continue.
    const bool anyTapCloses = options->exitRule == tapOnScreen || highlights->HasMissingElements();
    if (anyTapCloses && Pointer::WentUp() && Clock::Time() >= shownAt + 0.4) Hide();
}
