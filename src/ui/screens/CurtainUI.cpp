#include "ui/screens/CurtainUI.h"
#include "engine/Clock.h"
#include "engine/EngineLog.h"
#include "engine/GlobalRandom.h"
#include "ui/nls/TextId.h"
#include "ui/screens/TweenKeeper.h"

// The card that the curtain shows before each of these levels, as an index into `bonuses`. Before other levels, it is a random one.
static const std::map<int, size_t> bonusSpriteFromLevel = {{0, 2},  {1, 0},  {2, 0},  {3, 2},  {4, 1},  {7, 4},   {8, 3},
                                                           {10, 2}, {18, 2}, {26, 1}, {32, 3}, {37, 1}, {101, 0}, {108, 1}};

// In a browser, unpacking the picture can take 0.2 s, half as long as the fade. So the fade waits for the picture, but still ends before
// the screen changes.
static Task<> FadeInWithPicture(CurtainUI& curtain) {
    curtain.screenLoadingAnimator->speed = 0;
    for (const double latest = Clock::Time() + 0.4; !AreSpritesLoaded(*curtain.object) && Clock::Time() < latest;) co_await NextFrame();
    curtain.screenLoadingAnimator->speed = 1;
}

void CurtainUI::Initialize(std::optional<int> withHintsForLevel) {
    // Stops ShowWithPicture, which may still be waiting for the picture of an earlier level that failed to load.
    StopAll();
    GetCanvas().mode = Canvas::Mode::onTop; // covers everything, whatever the cameras do meanwhile
    LocalizedText::Of(*loadingText).Initialize(TextId::universal_loadingEllipsis);
    boat->SetActive(!withHintsForLevel);
    if (withHintsForLevel) {
        loadingText->transform->SetPosition(bottomTextLocator->Position());
        SetBonusSprite(*withHintsForLevel);
    } else {
        for (auto& bonus : bonuses) bonus->SetActive(false);
    }
    Tweens::Kill(verticalGroup.get());
    verticalGroup->alpha = 0;
    Tweens::Fade(verticalGroup.get(), 1, 0.5f).SetDelay(0.5f);
    Start(FadeInWithPicture(*this));
}

// In a browser the picture may still be downloading.
static Task<> ShowWithPicture(Ref<SceneObject> bonus) {
    while (bonus && !AreSpritesLoaded(*bonus)) co_await NextFrame();
    if (bonus) bonus->SetActive(true);
}
void CurtainUI::SetBonusSprite(int levelNum) {
    auto known = bonusSpriteFromLevel.find(levelNum);
    const size_t shown = known != bonusSpriteFromLevel.end()
                             ? known->second
                             : static_cast<size_t>(GlobalRandom().NextInt(0, static_cast<int>(bonuses.size())));
    for (auto& bonus : bonuses) bonus->SetActive(false);
    Start(ShowWithPicture(bonuses[shown]));
}

void CurtainUI::FadeOut() {
    Tweens::Kill(verticalGroup.get());
    verticalGroup->alpha = 1;
    Tweens::Fade(verticalGroup.get(), 0, 0.5f);
    screenLoadingAnimator->SetTrigger("open");
}

// ---- the black screen

Tween BlackScreen::FadeTo(float opacity, float duration, const char* logged) {
    EngineLog::Write(LogLevel::info, "", logged);
    Tween fade = Tweens::Tint(&object->Need<Image>(), {0, 0, 0, opacity}, duration);
    TweenKeeper::Add(*object, fade);
    return fade;
}
void BlackScreen::OnShow() {
    GetCanvas().mode = Canvas::Mode::onTop; // so that it also covers the start screen
    object->Need<Image>().color = {0, 0, 0, 0};
    fadeInTween = FadeTo(1, inDuration, "BlackScreen fade in");
}
void BlackScreen::FadeOut(std::function<void(Action fadeOut)> startFadeOutFn) {
    auto ask = [this, startFadeOutFn = std::move(startFadeOutFn)] {
        startFadeOutFn([self = Ref<BlackScreen>(this)] {
            if (!self) return;
            self->fadeOutTween = self->FadeTo(0, self->outDuration, "BlackScreen fade out");
            self->fadeOutTween.OnComplete([screen = self.get()] { screen->CloseUI(); });
        });
    };
    if (fadeInTween.IsActive()) fadeInTween.OnComplete(ask);
    else ask();
}
void BlackScreen::CloseUI() {
    // Completing the fade-out calls CloseUI again, so each tween is removed from its member first.
    for (Tween* fade : {&fadeInTween, &fadeOutTween}) std::exchange(*fade, Tween()).Complete();
    UiBase::CloseUI();
}

// ---- the pause screen

void GamePauseScreen::CreateAndShow() {
    if (!World::FindFirst<GamePauseScreen>(true)) Templates::Create<GamePauseScreen>().Init();
}
void GamePauseScreen::Init() {
    Clock::SetTimeScale(0);
    LocalizedText::Of(*pauseTxt).Initialize(TextId::gamePausedScreen_title);
    LocalizedText::Of(*continueTxt).Initialize(TextId::universal_tapToContinue);
    selfBtn->onClick.Add(this, [this] { object->Destroy(); });
}
void GamePauseScreen::OnDestroyed() { Clock::SetTimeScale(1); }
