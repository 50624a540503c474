#pragma once
#include "ui/widgets/TownBtn.h"

// The way from the town to the rooms: how long the one under way stays open, or that a new one waits.
class RoomDecorBtn : public TownBtn {
public:
    Ref<SceneObject> textPane, bgTextPane;              // the time, and what lies behind it
    Ref<SceneObject> x2Badge, exclamationSign;          // coupons count twice; a room can be begun
    FIELDS_ON(TownBtn, textPane, bgTextPane, x2Badge, exclamationSign)

    void Init(App& newApp);
    void UpdateState() override;

protected:
    DateTime GetFinishTime() const override { return app->player().roomDecors.GetByIdOrFail(*activeRoomDecor).GetEndTime(); }
    void UpdateTimer() override;
    void OnZeroTimer() override;                        // the room's week is over

private:
    std::optional<int> activeRoomDecor;                 // id of the room being decorated
};
