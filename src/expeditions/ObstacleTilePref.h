#pragma once
#include "expeditions/BlockMap.h"
#include "ui/events/EventSystemListener.h"
#include "ui/screens/BasePopup.h"
#include "ui/screens/Templates.h"
#include "ui/widgets/Btn.h"

class GridCtl;
struct ExpeditionTile;

// An obstacle on the map. The first tap shows how firmly it stands, the second clears it. What it doesn't take goes to its
// `childListener`.
class ObstacleTilePref : public EventSystemListener {
public:
    const ExpeditionTile* tile = nullptr;
    TilePos position;
    bool interactable = false;                          // its block is open
    Ref<GridCtl> grid;
    void OnPointerClick(PointerEvent& event) override;
    bool IsSeenAt(Vec2 screenPoint) const;              // its picture is solid there
    Vec2 Top() const;                                   // in the world: there its popup stands
};

class ObstaclePopup : public BasePopup {
public:
    static constexpr UseTemplate useTemplate{"ObstaclePopup"};
    Ref<RectTransform> popup;                           // stands on the obstacle
    Ref<Btn> clickablePopup;
    Ref<Label> text;                                    // its health
    FIELDS(popup, clickablePopup, text)
    Ref<ObstacleTilePref> tilePref;
    ObstaclePopup& InitAndShow(ObstacleTilePref& obstacle);
    void OnUpdate() override;                           // the map may move below it
};
