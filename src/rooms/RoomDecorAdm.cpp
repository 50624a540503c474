#include "rooms/RoomDecorAdm.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/Adm.h"
#include "rooms/RoomDecorScene.h"
#include "ui/App.h"
#include "ui/services/Developers.h"

void RoomDecorAdm::Init(App& newApp) {
    app = &newApp;
    isAdm = app->Get<AdmModule>().IsAdm();
}

void RoomDecorAdm::Expand(bool expand) {
    isAdmExpanded = expand;
    if (expand && !admBg) admBg = Templates::Create<AdmBg>().Init().SetSize(270, 160, guiScale);
    if (admBg) admBg->SetActive(expand);
}

void RoomDecorAdm::Draw() {
    if (!isAdm) return;
    guiScale.SetMatrix();
    if (!isAdmExpanded) {
        if (Gui::Button("Expand Adm", {.width = 200})) Expand(true);
        return;
    }
    const PlayerRoomDecor& state = room.GetPlayerRoomDecor();
    const int done = state.CompletedStepCount(), all = room.StepCount(), coupons = app->player().items.GetAmount(ItemId::decorCoupon);
    {
        Gui::Row row;
        if (Gui::Button("Close", {.width = 50})) { // hides the controls until the room is opened again
            isAdm = false;
            Expand(false);
        }
        if (Gui::Button("Collapse Adm", {.width = 150})) Expand(false);
    }
    {
        Gui::Row row;
        decorCouponField.RenderField(coupons, [this](int count) { SetCoupons(count); }, {.width = 60});
        Gui::Space(5);
        if (Gui::Button("+100", {.width = 70})) SetCoupons(coupons + 100);
    }
    {
        Gui::Row row;
        Gui::Label(fmt::format("Step: {} / {}", done, all), {.width = 100});
        stepIdxField.RenderField(done, [this](int count) { SetSteps(count); }, {.width = 30});
        if (done < all) {
            Gui::Space(5);
            if (Gui::Button("end", {.width = 35})) SetSteps(all);
        }
    }
    if (Gui::Button("Final reward")) room.ShowFinalReward(room.GiveFinalReward());
    if (Gui::Button("Show intro")) room.ShowIntro();
    if (Gui::Button("Force room timeout")) EndIn(TimeSpan::FromSeconds(15));
    if (Gui::Button("Remain 48h")) EndIn(TimeSpan::FromDays(2));
}

void RoomDecorAdm::Change(std::function<void(Player&, PlayerRoomDecor&)> action) {
    app->commands->ExecuteOrFail(AdmRoomDecorCommand{room.roomDecorId, std::move(action)});
}
void RoomDecorAdm::SetCoupons(int count) {
    Change([count](Player& player, PlayerRoomDecor&) { player.items.SetAmount(ItemId::decorCoupon, count); });
}
void RoomDecorAdm::EndIn(TimeSpan left) {
    Change([left](Player&, PlayerRoomDecor& state) {
        state.AdmOrMigrateSetActivated(ServerTime::GetUtcNow() - RoomDecors::roomLifetime + left);
    });
}
void RoomDecorAdm::SetSteps(int count) {
    Change([count = std::clamp(count, 0, room.StepCount())](Player&, PlayerRoomDecor& state) {
        state.steps.resize(static_cast<size_t>(count), 1);
        std::ranges::replace(state.steps, 0, 1);
        state.state = RoomDecorState::active;
    });
    room.decorStepList->SetNoneDecorStates(); // otherwise an open step's popup would stay
    room.RestoreState();
    room.Ui().ToMainState();
    room.Ui().UpdateDecorProgressBar(true);
}
