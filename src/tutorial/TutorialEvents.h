#pragma once
#include <any>
#include <functional>
#include <optional>
#include "engine/Enums.h"
#include "ui/events/GameEvents.h"

class TutorialLesson;
struct App;
struct TutorialOverlayOptions;

// Events that lessons receive from the game, and events that they raise. Each type has a channel of its own:
//
//     GameEvents<TutorialLessonFinishedEvent>::handlers.Add(this, [this](auto& event) { … });

// ---- from the board

// clang-format off
enum class TutorialTriggerId {
    onMoveMade, onMatch3GridStable, startWaitingForStable, singleClick, doubleClick, tutorSwitchInstantly, swapBack, onHintShown, trickUsed,
    trickClicked, onWin, onExit, onDefeat
};
// clang-format on
ENUM_NAMES(TutorialTriggerId, onMoveMade, onMatch3GridStable, startWaitingForStable, singleClick, doubleClick, tutorSwitchInstantly,
           swapBack, onHintShown, trickUsed, trickClicked, onWin, onExit, onDefeat)

struct TutorialTriggerEvent : GameEvent {
    TutorialTriggerEvent(TutorialTriggerId triggerId, std::any capturedData)
        : triggerId(triggerId),
          capturedData(std::move(capturedData)) {}
    static void Fire(TutorialTriggerId triggerId, std::any capturedData = {}) {
        GameEvents<TutorialTriggerEvent>::Fire({triggerId, std::move(capturedData)});
    }
    TutorialTriggerId triggerId;
    std::any capturedData; // passed to the step that this event starts
};

// ---- moments at which a lesson may start

enum class LessonStartTriggerEvent { none, levelStart };
ENUM_NAMES(LessonStartTriggerEvent, none, levelStart)

struct LessonStartContext {
    LessonStartTriggerEvent startTriggerEvent = LessonStartTriggerEvent::none;
    bool useAdmSetup = false;                    // first prepares the game for the lesson; only for developers
    std::function<void(App&)> onPostAction = {}; // called when the lesson has finished
};
struct TutorialStartTriggerEvent : GameEvent {
    TutorialStartTriggerEvent(LessonStartTriggerEvent triggerId, LessonStartContext ctx) : triggerId(triggerId), ctx(std::move(ctx)) {}
    static void Fire(LessonStartTriggerEvent triggerId, std::optional<LessonStartContext> ctx = {}) {
        GameEvents<TutorialStartTriggerEvent>::Fire({triggerId, ctx.value_or(LessonStartContext{triggerId})});
    }
    LessonStartTriggerEvent triggerId;
    LessonStartContext ctx;
};

// ---- from the lessons themselves

template<class Subject> struct TutorialNews : GameEvent {
    explicit TutorialNews(Subject& subject) : subject(subject) {}
    Subject& subject;
};
// clang-format off
struct TutorialLessonPreStartEvent : TutorialNews<const TutorialLesson> { using TutorialNews::TutorialNews; };
struct TutorialLessonFinishedEvent : TutorialNews<const TutorialLesson> { using TutorialNews::TutorialNews; };
struct TutorialOverlayEnterEvent : TutorialNews<const TutorialOverlayOptions> { using TutorialNews::TutorialNews; };
struct TutorialOverlayExitEvent : TutorialNews<const TutorialOverlayOptions> { using TutorialNews::TutorialNews; };
// clang-format on
