#include "match3/mechanics/LevelTasks.h"
#include "foundation/CollectionUtils.h"
#include "foundation/CommonUtils.h"
#include "match3/board/BoardHash.h"
#include "match3/board/GameCore.h"
#include "match3/mechanics/FoxRoad.h"
#include "match3/mechanics/Ivy.h"
#include "match3/mechanics/JamManager.h"
#include "match3/mechanics/TileManager.h"
#include "match3/pieces/Layers.h"

using Flight = CollectLevelTask_LogicProcess::Flight;

// Where a goal's initial amount comes from: the goal's parameter, the number 1, or a count of something on the board.
enum class Amount { parameter, one, cells, tiles, undertiles, ivy, jam, webs };

// A row of GoalTable.h. A goal counts layers when they are destroyed.
struct GoalRow {
    const char *icon, *action, *planes; // icon: sprite; action: end of the text key; planes: targets of rockets
    Amount amount;
    std::vector<LayerKind> layers{}; // the layers that the goal counts
    bool takes = false;              // a counted layer flies to the goal instead of breaking
    Flight flight = Flight::none;
    bool onlyWhileOpen = false;
};

static const GoalRow& RowOf(LevelTaskType type) {
#define GOAL_ROW(type, ...) {__VA_ARGS__},
    static const std::vector<GoalRow> rows = {EACH_GOAL(GOAL_ROW)};
#undef GOAL_ROW
    const size_t index = static_cast<size_t>(type);
    if (index >= rows.size()) throw InvalidOperationError("Unknown LevelTaskType: " + EnumName(type));
    return rows[index];
}

// ---- a goal

int LevelGoal::GetProgressPercents() const {
    if (InitialAmount == 0) return 100;
    return static_cast<int>(std::max(InitialAmount - CurrentAmount, 0) * 100.0 / InitialAmount);
}
std::string LevelGoal::GetTaskIconPath() const {
    if (Type == LevelTaskType::REMOVE_COLOR) return TextureIdFn::TaskColor(Color);
    const std::string folder = "Sprites/Icons/task/";
    switch (Bonus) {
    case BonusType::NONE: return folder + RowOf(Type).icon;
    case BonusType::LIGHTNING: return folder + "bonus_rainbow";
    case BonusType::PLANE: return folder + "bonus_rocket";
    default: {
        std::string name = EnumName(Bonus);
        std::ranges::transform(name, name.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c | 32) : c; });
        return folder + "bonus_" + name;
    }
    }
}
std::string LevelGoal::GetTaskActionText() const { return std::string("task.type.action.") + RowOf(Type).action; }

// How often a level's record contains a layer, as a piece or as a cover.
static int CountDrawn(const LevelStructure& level, LayerKind kind) {
    const LayerRow& row = ::RowOf(kind);
    int count = 0;
    if (auto modifier = EnumValue<ModifierType>(row.cover.empty() ? row.piece : row.cover))
        count += level.GetPredefinedChipModifierCount(*modifier);
    if (!row.piece.empty()) count += level.GetPredefinedChipTypeCount(row.piece);
    if (kind == LayerKind::METAL_WEB) count += level.GetPredefinedChipTypeCount("SPIDERWEB_METAL_2_TYPE");
    return count;
}

static int JamToSpread(const LevelStructure& level, const GameCore* core) {
    if (!core) return level.CountCells([&](int x, int y) { return level.GetFieldValue(x, y) && !level.HasJam(x, y); });
    const int cells = static_cast<int>(core->Grid.GetAllExistingCells().size());
    const int undestroyable = core->Grid.CountChipsByFunc([](const Chip& chip) { return chip.IsUndestroyable(); });
    const int jam = core->JamManager.GetJamAmountForLevelTask();
    if (cells >= undestroyable + jam) return cells - undestroyable - jam;
    EngineLog::Write(LogLevel::error, "",
                     fmt::format("Existing cells count: {} undestroyable: {} jamManuallyset: {}", cells, undestroyable, jam));
    return 0;
}

std::vector<LevelGoal> LevelTasksProgress::MakeGoals(const LevelStructure& level, const GameCore* core) {
    std::vector<LevelGoal> goals;
    for (auto& data : level.LevelTasksData) {
        const GoalRow& row = RowOf(data.Type);
        LevelGoal goal{data.Type};
        int amount = 0;
        switch (row.amount) {
        case Amount::parameter: amount = CommonUtils::GetInt(data.Parameters.At("amount")); break;
        case Amount::one: amount = 1; break;
        case Amount::cells:
            for (LayerKind kind : row.layers) amount += CountDrawn(level, kind);
            break;
        case Amount::tiles:
            amount = core ? core->TileManager.GetTilesAmountForLevelTask()
                          : level.CountCells([&](int x, int y) { return level.GetTunerTile(x, y); });
            break;
        case Amount::undertiles:
            amount = core ? core->TileManager.GetGoldbarAmountForLevelTask()
                          : level.CountCells([&](int x, int y) { return level.GetUndertileObjectData(x, y).has_value(); });
            break;
        case Amount::ivy:
            amount = core ? core->IvyManager.GetAmountForLevelTask()
                          : level.CountCells([&](int x, int y) { return level.GetTunerIvy(x, y) != 0; });
            break;
        case Amount::jam: amount = JamToSpread(level, core); break;
        case Amount::webs:
            for (LayerKind kind : row.layers) amount += core ? core->Grid.CountLayers(kind) : CountDrawn(level, kind);
            break;
        }
        if (data.Type == LevelTaskType::REMOVE_COLOR) goal.Color = CommonUtils::GetEnumFromString<ChipColor>(data.Parameters.At("color"));
        if (data.Type == LevelTaskType::REMOVE_BONUS)
            goal.Bonus = CommonUtils::GetEnumFromString<BonusType>(data.Parameters.At("bonusType"));
        goal.CurrentAmount = goal.VisualAmount = goal.InitialAmount = amount;
        goals.push_back(goal);
    }
    return goals;
}

// ---- all goals

void LevelTasksProgress::Load() {
    Tasks = MakeGoals(core.LevelStructure, &core);
    for (auto& goal : Tasks) selectors.emplace_back(RowOf(goal.Type).planes, goal.Color, goal.Bonus);
}
bool LevelTasksProgress::IsOneRemain() const {
    return std::ranges::all_of(Tasks, [](auto& goal) { return goal.IsComplete() || goal.CurrentAmount == 1; });
}
bool LevelTasksProgress::BirdTaskExistsAndNotComplete() const {
    auto bird = std::ranges::find(Tasks, LevelTaskType::BIRD, &LevelGoal::Type);
    return bird != Tasks.end() && !bird->IsComplete();
}
void LevelTasksProgress::ChangeAll(LevelTaskType type, int delta) {
    for (auto& goal : Tasks)
        if (goal.Type == type) core.Start<CollectLevelTask_LogicProcess>(goal, delta);
}

static bool Counts(const LevelGoal& goal, const ChipModelBase& model) {
    const BonusType bonus = model.row.bonus;
    switch (goal.Type) {
    case LevelTaskType::REMOVE_BONUS: return bonus == goal.Bonus;
    case LevelTaskType::REMOVE_BONUS_ANY: return bonus != BonusType::NONE;
    case LevelTaskType::REMOVE_COLOR: return model.Kind() == LayerKind::COLOR && model.GetColor() == goal.Color;
    default: return Contains(RowOf(goal.Type).layers, model.Kind());
    }
}
bool LevelTasksProgress::OnChipModelDestroyed(const ChipModelBase& model) {
    // The fox's road needs this call even in a level without a fox goal.
    if (model.Kind() == LayerKind::FOXTARGET) core.OnGridStableManagers.FoxRoadManager.OnFoxCollected();
    bool isTaken = false;
    for (auto& goal : Tasks) {
        const GoalRow& row = RowOf(goal.Type);
        if (!Counts(goal, model) || (row.onlyWhileOpen && goal.IsComplete())) continue;
        core.Start<CollectLevelTask_LogicProcess>(goal, -1, row.flight, model.rootChip.Pos, &model);
        isTaken |= row.takes;
    }
    return isTaken;
}
void LevelTasksProgress::OnChipLost(const Chip& chip) {
    for (auto* model : chip.Models)
        if (model->Kind() != LayerKind::COLOR) OnChipModelDestroyed(*model);
}
void LevelTasksProgress::OnUndertileDestroyed(const UndertileObject& object) {
    for (auto& goal : Tasks)
        if (goal.Type == LevelTaskType::REMOVE_GOLDBAR && !goal.IsComplete())
            core.Start<CollectLevelTask_LogicProcess>(goal, -1, Flight::goldbar, object.pos);
}

void LevelTasksProgress::OnSpiderWebCreated() {
    for (auto& goal : Tasks) {
        if (goal.Type != LevelTaskType::REMOVE_SPIDERWEB) continue;
        ++goal.CurrentAmount;
        ++goal.VisualAmount;
        core.SendEvent(LevelProgressVisualAmountChangedEvent(&goal));
    }
}

PlaneTargetSelector* LevelTasksProgress::GetPetardTargetSelector() {
    std::vector<PlaneTargetSelector*> open;
    for (size_t i = 0; i < Tasks.size(); ++i)
        if (!Tasks[i].IsComplete()) open.push_back(&selectors[i]);
    if (open.empty()) return selectors.empty() ? nullptr : &selectors[0];
    RandomUtils::Shuffle(open, core.Random);
    return open[0];
}
void LevelTasksProgress::AddTo(BoardHash& hash) const {
    for (auto& goal : Tasks) {
        hash.Add(goal.CurrentAmount);
        hash.Add(goal.VisualAmount);
    }
    for (auto& selector : selectors) selector.AddTo(hash);
}

// ---- changes

static float SecondsOf(Flight flight, Point from) {
    switch (flight) {
    case Flight::none: return 0;
    case Flight::goldbar: return 2;
    case Flight::jar: return 1.7f;
    default: return Point::Distance({9, -5}, from) / 15; // as if the goals were always at {9, -5}, above the board
    }
}
CollectLevelTask_LogicProcess::CollectLevelTask_LogicProcess(GameCore& core, LevelGoal& goal, int delta, Flight flight, Point from,
                                                             const ChipModelBase* model)
    : LogicProcessTimedBase(core, SecondsOf(flight, from)),
      goal(goal),
      delta(delta),
      flight(flight),
      from(from),
      model(model) {}
void CollectLevelTask_LogicProcess::DoOnEnter() {
    goal.CurrentAmount = std::max(0, goal.CurrentAmount + delta);
    if (delta > 0) goal.VisualAmount += delta;
    // Once all goals are reached, the level can't be left any more, even if pieces are still falling.
    if (core.LevelTasksProgress.IsComplete()) core.Context.screens->CloseExitQuestion();
}
void CollectLevelTask_LogicProcess::DoOnExit() {
    if (delta < 0) goal.VisualAmount = std::max(0, goal.VisualAmount + delta);
    if (goal.Type == LevelTaskType::REMOVE_GROUND_WITH_GOLD) core.PlaySound(BoardSound::groundCrystalComplete);
    core.SendEvent(LevelProgressVisualAmountChangedEvent(&goal));
}
void CollectLevelTask_LogicProcess::Show(BoardViews& views) const {
    if (flight == Flight::none) return;
    std::string icon;  // resource path of the item that flies to the goal
    Point last = from; // differs from `from` only for gold bars, which cover several cells
    const std::string folder = "Prefabs/UI/Match3MainElements/TaskFly/";
    if (goal.Type == LevelTaskType::REMOVE_COLOR) icon = PrefsFn::GetChipCollectedFlyTemplateName(goal.Color);
    else if (flight == Flight::jar) icon = PrefsFn::GetTaskFlyJarCollected(model->GetColor());
    else if (flight == Flight::flower) icon = folder + "FlowerCollected";
    else if (goal.Type == LevelTaskType::REMOVE_HOURGLASS) icon = folder + "LadybugCollected";
    else if (goal.Type == LevelTaskType::REMOVE_GROUND_WITH_GOLD) icon = folder + "GroundWithGoldCollected";
    else if (goal.Type == LevelTaskType::FOX) icon = folder + "FoxTargetCollected";
    else if (goal.Type == LevelTaskType::BIRD) icon = folder + "BirdCollected";
    else if (auto& objects = core.TileManager.Undertiles(); flight == Flight::goldbar) {
        auto gold = std::ranges::find(objects, from, &UndertileObject::pos);
        icon = PrefsFn::GetTaskFlyUndertileObject(gold->Width, gold->Height);
        last = from + Point(gold->Width - 1, gold->Height - 1);
    }
    views.Show({.kind = Visual::Kind::collect,
                .frames = DurationFrames(),
                .from = from,
                .to = last,
                .delay = flight == Flight::jar ? 1.0f : 0, // a jar first shows what it has collected
                .effect = icon,
                .goal = static_cast<size_t>(&goal - core.LevelTasksProgress.Tasks.data())});
}
