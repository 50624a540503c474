#pragma once
#include "expeditions/BlockMap.h"
#include "ui/events/EventSystemListener.h"
#include "ui/screens/BasePopup.h"
#include "ui/screens/Templates.h"
#include "ui/widgets/Btn.h"

class GridCtl;
struct ExpeditionTile;

// An obstacle on the map. The first tap opens a popup with its health, the second clears it. Events that it doesn't handle are passed on
// to its `childListener`.
class ObstacleTilePref : public EventSystemListener {
public:
    const ExpeditionTile* tile = nullptr;
    TilePos position;
    bool interactable = false; // true if the block of the map that contains the obstacle is open
    Ref<GridCtl> grid;
    void OnPointerClick(PointerEvent& event) override;
    bool IsSeenAt(Vec2 screenPoint) const; // whether the obstacle's picture is opaque at this point
    Vec2 Top() const;                      // where the obstacle's popup is shown, in world coordinates
};

class ObstaclePopup : public BasePopup {
public:
    static constexpr UseTemplate useTemplate{"ObstaclePopup"};
    Ref<RectTransform> popup; // placed on top of the obstacle
    Ref<Btn> clickablePopup;
    Ref<Label> text; // the obstacle's health
    FIELDS(popup, clickablePopup, text)
    Ref<ObstacleTilePref> tilePref;
    ObstaclePopup& InitAndShow(ObstacleTilePref& obstacle);
    void OnUpdate() override; // follows the obstacle when the map moves
};
