#include "ui/widgets/SmallViews.h"
#include "engine/EngineLog.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Style.h"
#include "ui/nls/LocalizedText.h"

// ---- pictures and buttons

void ImageStretcher::OnUpdate() {
    if (parent != transform->Parent()) Resize();
}
void ImageStretcher::Resize() {
    parent = transform->Parent();
    Image* image = object->GetInParents<Image>(true);
    if (!image || !image->sprite) return EngineLog::Write(LogLevel::warning, Describe(), "No image to stretch");
    const Vec2 own = GetRectTransform().Size(), picture = image->sprite->size;
    const float ratio = own.x / own.y / (picture.x / picture.y), k = std::max(ratio, 1 / ratio);
    image->transform->SetLocalScale({k, k, 1});
}

void UiPositionAnimator::OnStarted() {
    auto* rect = dynamic_cast<RectTransform*>(transform);
    if (!rect) throw NullReferenceError(Name() + " has no recttransform");
    Tweens::AnchorMove(rect, rect->AnchoredPosition() + Vec2{XOffset, YOffset}, Duration).SetDelay(Delay).SetEase(EaseType);
}

void AnimationUIElement::Tell(const char* trigger, const char* state, bool value) {
    if (animator->Has(trigger)) animator->SetTrigger(trigger);
    animator->SetBool(state, value);
}

// ---- hardness

void ShowHardness(SceneObject& screen, LevelHardnessType hardness) {
    const bool isHard = hardness == LevelHardnessType::HARD, isVeryHard = hardness == LevelHardnessType::VERY_HARD;
    for (auto* image : screen.GetAllInChildren<Image>(true))
        if (image->Name() == "tag") image->object->SetActive(isHard || isVeryHard);
    if (!isHard && !isVeryHard) return;
    const std::string word = isHard ? "hard " : "very hard ";
    for (auto* image : screen.GetAllInChildren<Image>(true)) {
        if (image->sprite) {
            std::string name = image->sprite->name;
            if (name.ends_with("-hard")) name.resize(name.size() - 5); // the template may use the "-hard" picture
            if (const Sprite* look = Sprite::Find(name + (isHard ? "-hard" : "-very-hard"))) image->sprite = look;
        }
        for (const char* name : {"veil", "rule"})
            if (image->color == *Style::FindColor(name)) image->color = *Style::FindColor(word + name);
    }
    for (auto* label : screen.GetAllInChildren<Label>(true))
        if (std::string look = word + label->LookName(); Style::FindText(look)) label->SetLook(look);
}

// ---- speech

void ComixPane::Init(const TextId0& textId) { LocalizedText::Of(*text).Initialize(textId); }
void ComixPane::PopIn(SceneObject& part, float delay, std::function<void()> onComplete) {
    part.transform->SetLocalScale(0);
    Tween tween = Tweens::Scale(part.transform, 1, 0.2f).SetDelay(delay);
    if (onComplete) tween.OnComplete(std::move(onComplete));
}
void ComixPane::AnimateCharThenText(std::function<void()> onComplete) {
    PopIn(*charIcon, 0.2f, {});
    PopIn(*textPane, 0.5f, std::move(onComplete));
}

// ---- off the screen

void MoveOffScreenByPivot::OnCreated() {
    initPivot = GetRectTransform().Pivot();
    initialized = true;
    if (startAnimated) ShowAnimated(shown);
    else if (!shown) Show(false, false);
}
void MoveOffScreenByPivot::Show(bool show, bool anim, Callback onComplete) {
    shown = show;
    if (!initialized) return;
    awayFrom = Screen::SafeArea();
    const Vec2 pivot = show ? initPivot : initPivot - WayOut();
    if (onComplete) atRest.Add(std::move(onComplete));
    move.Kill(); // a move in the other direction may still be running
    if (anim) {
        move = Tweens::Pivot(&GetRectTransform(), pivot, animDuration).SetEase(show ? easeShow : easeHide).OnComplete([this] {
            NotifyAtRest();
        });
    } else {
        GetRectTransform().SetPivot(pivot);
        NotifyAtRest();
    }
}
// Returns how far the element must move to leave the screen, in units of its own size. The way is longer where the screen
// continues outside the safe area, for example beside a notch.
Vec2 MoveOffScreenByPivot::WayOut() const {
    const Vec2 screen = Screen::Size(), size = GetRectTransform().Size(), distance = offPivotByNegated;
    auto farther = [](float distance, float low, float high, float size) {
        return distance == 0 || size <= 0 ? distance : distance < 0 ? distance - low / size : distance + high / size;
    };
    return {farther(distance.x, awayFrom.x, screen.x - awayFrom.Right(), size.x),
            farther(distance.y, awayFrom.y, screen.y - awayFrom.Top(), size.y)};
}
void MoveOffScreenByPivot::OnLateUpdate() {
    // If the screen has changed, for example because the phone was turned, moves the hidden element out of the new screen.
    if (!shown && !move.IsActive() && awayFrom != Screen::SafeArea()) Show(false, false);
}
void MoveOffScreenByPivot::NotifyAtRest() {
    const auto waiting = std::move(atRest);
    atRest.Clear();
    waiting();
}
void MoveOffScreenByPivot::ShowAnimated(bool show) {
    if (initialized) Show(!show, false);
    else startAnimated = true;
    Show(show, true);
}

void MoveOffScreenGroup::OnCreated() {
    for (auto& element : elements) element->SetupAnimParams(animDuration, easeShow, easeHide);
}
void MoveOffScreenGroup::Show(bool show, bool anim, MoveOffScreenBase::Callback onComplete) {
    for (auto& element : elements) element->Show(show, anim, std::exchange(onComplete, nullptr));
}
void MoveOffScreenGroup::ShowAnimated(bool show) {
    for (auto& element : elements) element->ShowAnimated(show);
}
