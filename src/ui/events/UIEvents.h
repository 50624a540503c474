#pragma once
#include <vector>
#include "foundation/UIEvent.h"
#include "player/gamedata/BundleEventMeta.h"
#include "player/gamedata/Records.h"

// The events that UIEventManager passes on, apart from those of lower layers (items and lives: player/state; purchases: commands;
// events of a level: match3/board/Match3Events.h).

class UiBase;
struct ActiveEventMeta;
struct BundleEvent;

// ---- screens
struct UICreatedEvent : UIEvent {
    explicit UICreatedEvent(UiBase& ui) : Ui(ui) {}
    UiBase& Ui;
};
struct UIClosedEvent : UIEvent {
    explicit UIClosedEvent(UiBase& ui) : Ui(ui) {}
    UiBase& Ui;
};
struct UIEventChangeLang : UIEvent {}; // the player has chosen another language
struct PlayerAvatarChangedEvent : UIEvent {};

// ---- levels
struct Match3TutorLoaded : UIEvent {
    explicit Match3TutorLoaded(bool enableTricks) : enableTricks(enableTricks) {}
    bool enableTricks;
};
struct Match3TutorUnloaded : UIEvent {};
struct BoosterClickedEvent : UIEvent {
    explicit BoosterClickedEvent(bool locked) : locked(locked) {}
    bool locked;
};

// ---- live events
struct BundleEventsReadEvent : UIEvent {}; // the events file has been read; the current events may have changed
struct BundleActiveEvent : UIEvent {       // raised for each running event whenever EventActivation checks the events
    explicit BundleActiveEvent(const ActiveEventMeta& activeEvent, EvtType tpe) : activeEvent(activeEvent), tpe(tpe) {}
    const ActiveEventMeta& activeEvent;
    EvtType tpe; // the event's type, for handlers that don't include ActiveEventMeta
};
struct BundleReadyEvent : UIEvent {
    explicit BundleReadyEvent(const BundleEvent& bundleEvent) : bundleEvent(bundleEvent) {}
    const BundleEvent& bundleEvent;
};
struct CompetitionTableUpdatedEvent : UIEvent {
    CompetitionTableUpdatedEvent(const BundleEventMeta& eventMeta, const std::vector<CompetitionTableRow>& sortedRows)
        : eventMeta(eventMeta),
          sortedRows(sortedRows) {}
    const BundleEventMeta& eventMeta;
    const std::vector<CompetitionTableRow>& sortedRows;
};

// ---- shop
struct PricesLoadedEvent : UIEvent {};
struct BankBuyClickedEvent : UIEvent {};
