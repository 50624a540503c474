#include "app/Fsm.h"
#include "app/States.h"
#include "foundation/CollectionUtils.h"
#include "foundation/Log.h"
#include "ui/events/UIEventManager.h"

static const Log logger = Log::create<FSM>();

static std::string NameOf(const BaseState* state) { return state ? state->Describe() : "StartState"; }

static bool IsAllowed(const std::string& from, const std::string& to) {
    static const std::map<std::string, std::vector<std::string>> transitions = {
        {"StartState", {"PlayerLoadingState"}},
        {"PlayerLoadingState", {"AppInitState"}},
        {"AppInitState", {"StartScreenState", "InitialTownLoaderState"}},
        {"InitialTownLoaderState", {"StartScreenState"}},
        {"StartScreenState", {"ToMatch3StartFirstLevelState", "ToRoomDecorState", "RoomDecorGameState", "TownState", "SceneLoaderState"}},
        {"ToMatch3StartFirstLevelState", {"ToMatch3LoaderState", "ToTownLoaderState"}},
        {"ToMatch3LoaderState", {"Match3State", "ToTownLoaderState", "SceneLoaderState"}},
        {"Match3State", {"ToTownLoaderState", "ToMatch3LoaderState", "SceneLoaderState"}},
        {"ToTownLoaderState", {"TownState"}},
        {"TownState", {"ToMatch3LoaderState", "ToRoomDecorState", "ToTownLoaderState", "SceneLoaderState"}},
        {"ToRoomDecorState", {"RoomDecorGameState", "ToTownLoaderState"}},
        {"RoomDecorGameState", {"ToTownLoaderState"}},
        {"SceneLoaderState", {"LevelEditorState", "ToTownLoaderState"}},
        {"LevelEditorState", {"SceneLoaderState", "ToTownLoaderState", "ToMatch3LoaderState"}}};
    auto row = transitions.find(from);
    return row != transitions.end() && Contains(row->second, to);
}

void FSM::NextState(std::unique_ptr<BaseState> next) {
    if (!next) throw NullReferenceError("Cannot set null state");
    const std::string from = NameOf(state.get()), to = NameOf(next.get());
    if (!IsAllowed(from, to)) logger.error(fmt::format("State transition from {} to {} not allowed", from, to));
    EngineLog::Breadcrumb("FSM", from + " > " + to);
    logger.info("[GameState: Exit] " + from);
    if (state) {
        state->OnExit();
        UIEventManager::Unsubscribe(listening);
        left.push_back(std::move(state));
    }
    state = std::move(next);
    logger.info("[GameState: Enter] " + to);
    listening = UIEventManager::Subscribe(state.get(), [entered = state.get()](const UIEvent& event) { entered->OnUiEvent(event); });
    state->OnEnter();
}
bool FSM::NextStateIf(const std::function<bool(const BaseState&)>& isExpected,
                      const std::function<std::unique_ptr<BaseState>()>& makeNext) {
    if (!state || !isExpected(*state)) return false;
    NextState(makeNext());
    return true;
}
void FSM::Update() {
    left.clear();
    if (state) state->OnUpdate();
}
void FSM::FixedUpdate() {
    if (state) state->OnFixedUpdate();
}
void FSM::Stop() {
    state.reset();
    left.clear();
}
