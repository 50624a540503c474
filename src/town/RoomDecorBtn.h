#pragma once
#include "ui/widgets/TownBtn.h"

// The town's button that opens the rooms. It shows how long the current room stays open, or that a new one can be started.
class RoomDecorBtn : public TownBtn {
public:
    Ref<SceneObject> textPane, bgTextPane; // the remaining time, and its background
    // x2Badge is shown while coupons count twice, exclamationSign while a new room can be started.
    Ref<SceneObject> x2Badge, exclamationSign;
    FIELDS_ON(TownBtn, textPane, bgTextPane, x2Badge, exclamationSign)

    void Init(App& newApp);
    void UpdateState() override;

protected:
    DateTime GetFinishTime() const override { return app->player().roomDecors.GetByIdOrFail(*activeRoomDecor).GetEndTime(); }
    void UpdateTimer() override;
    void OnZeroTimer() override; // called when the room's week is over

private:
    std::optional<int> activeRoomDecor; // id of the room being decorated
};
