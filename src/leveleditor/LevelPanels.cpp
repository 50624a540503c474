#include "leveleditor/LevelPanels.h"
#include "engine/files/Files.h"
#include "foundation/text/TextParser.h"
#include "leveleditor/LevelServerCtl.h"
#include "match3/mechanics/LevelTasks.h"

static LevelStructure& Settings() { return LECore::Instance().Settings(); }

template<NamedEnum E> static std::vector<std::string> NamesOf(const std::vector<E>& values) {
    std::vector<std::string> names;
    for (E value : values) names.push_back(EnumName(value));
    return names;
}
template<class E> static int PlaceOf(const std::vector<E>& values, E value) {
    auto there = std::ranges::find(values, value);
    return there == values.end() ? -1 : static_cast<int>(there - values.begin());
}

// ---- goals

static const std::vector<LevelTaskType>& GoalTypes() {
    static const std::vector<LevelTaskType> types = [] {
        auto all = EnumValues<LevelTaskType>();
        std::vector<LevelTaskType> list(all.begin(), all.end());
        std::ranges::sort(list);
        return list;
    }();
    return types;
}
static const std::vector<ChipColor> goalColors = {ChipColor::RED,    ChipColor::GREEN,   ChipColor::BLUE, ChipColor::YELLOW,
                                                  ChipColor::ORANGE, ChipColor::EMERALD, ChipColor::PINK};
static const std::vector<BonusType> goalBonuses = {BonusType::LINE_H,    BonusType::LINE_V, BonusType::BOMB,
                                                   BonusType::LIGHTNING, BonusType::PLANE,  BonusType::BIG_BOMB};

static LevelTaskData NewGoal(LevelTaskType type) {
    using enum LevelTaskType;
    LevelTaskData goal{type};
    if (type == REMOVE_COLOR || type == REMOVE_BONUS || type == REMOVE_HOURGLASS || type == BIRD || type == REMOVE_BONUS_ANY)
        goal.Parameters.Set("amount", "100");
    if (type == REMOVE_COLOR) goal.Parameters.Set("color", "0");
    if (type == REMOVE_BONUS) goal.Parameters.Set("bonusType", std::to_string(static_cast<int>(BonusType::BOMB)));
    return goal;
}

void TaskListPanel::Fill() {
    amounts.clear();
    counted.reset();
    for (size_t i = 0; i < Settings().LevelTasksData.size(); ++i) AddGoal(i);
    Command(Row(), "Add a goal", 180, [this] {
        Settings().LevelTasksData.push_back({LevelTaskType::REMOVE_COLOR, {{"amount", "111"}, {"color", "3"}}});
        Changed();
        Refill();
    });
    Text(Row(), "Goals without a field count what is drawn.", 560);
}

void TaskListPanel::AddGoal(size_t number) {
    auto goal = [number]() -> LevelTaskData& { return Settings().LevelTasksData.at(number); };
    LevelGoal shown{goal().Type};
    if (auto* color = goal().Parameters.Find("color")) shown.Color = TextParser::Enum<ChipColor>(*color).value_or(ChipColor::RED);
    if (auto* bonus = goal().Parameters.Find("bonusType")) shown.Bonus = TextParser::Enum<BonusType>(*bonus).value_or(BonusType::BOMB);

    SceneObject& row = Row();
    Icon(row, shown.GetTaskIconPath());
    Choice(row, "type", 262, NamesOf(GoalTypes()), PlaceOf(GoalTypes(), goal().Type), [=, this](int index) {
        goal() = NewGoal(GoalTypes()[static_cast<size_t>(index)]);
        Refill();
    });
    auto choice = [&](const std::string& parameter, const auto& values, auto chosen) {
        Choice(row, parameter, 130, NamesOf(values), PlaceOf(values, chosen), [=, &values, this](int index) {
            goal().Parameters.Set(parameter, std::to_string(static_cast<int>(values[static_cast<size_t>(index)])));
            Refill();
        });
    };
    for (auto& [parameter, value] : goal().Parameters) {
        if (parameter == "color") choice(parameter, goalColors, shown.Color);
        else if (parameter == "bonusType") choice(parameter, goalBonuses, shown.Bonus);
        else
            Field(
                row, parameter, 84, TextInput::Kind::whole, [goal, parameter] { return goal().Parameters.At(parameter); },
                [goal, parameter](const std::string& text) {
                    const bool isNumber = TextParser::Int(text).has_value();
                    if (isNumber) goal().Parameters.Set(parameter, text);
                    return isNumber;
                });
    }
    amounts.push_back(goal().Parameters.empty() ? &Text(row, "", 84) : nullptr);
    Command(row, "×", 40, [=, this] {
        Settings().LevelTasksData.erase(Settings().LevelTasksData.begin() + static_cast<ptrdiff_t>(number));
        Changed();
        Refill();
    }).object->name = "remove";
}
void TaskListPanel::OnUpdate() {
    const LevelDrawing& drawing = LECore::Instance().drawing;
    if (counted == drawing.Grid) return;
    counted = drawing.Grid;
    try {
        const auto goals = LevelTasksProgress::GoalsOf(drawing.Result());
        for (size_t i = 0; i < std::min(goals.size(), amounts.size()); ++i)
            if (amounts[i]) amounts[i]->SetText(std::to_string(goals[i].InitialAmount));
    } catch (const std::exception&) { // the level is incomplete: it has no cell, or a goal has no number
    }
}

// ---- which pieces fall in, and how often

template<class List> void SpawnBalancePanel::Rows(List list, bool hasModes) {
    Text(Row(),
         hasModes ? "Weights: how often. MinMax: minimum and maximum on the board." : "The minimum and maximum on the board at a time.",
         590);
    for (size_t i = 0; i < list().size(); ++i) {
        auto entry = [list, i]() -> auto& { return list().at(i); }; // looked up each time, because undo may have replaced it
        std::string id;
        if constexpr (requires { EnumName(entry().Id); }) id = EnumName(entry().Id);
        else id = entry().Id;
        SceneObject& row = Row();
        row.name = id;
        Icon(row, GetChipIconSpritePath(id));
        Text(row, id, 160);
        const bool isMinMax = !hasModes || entry().BalanceType == BalanceType::MinMax;
        if (hasModes)
            Choice(row, id + " mode", 130, {"Weights", "MinMax"}, static_cast<int>(entry().BalanceType), [this, entry](int mode) {
                entry().BalanceType = static_cast<BalanceType>(mode);
                Refill();
            });
        auto number = [&](const char* what, auto value) {
            TextInput& input = Number(row, id + what, 84, std::function<float&()>([entry, value]() -> float& { return entry().*value; }));
            // These rows only have a minimum and a maximum. If an older level has another balance type, an edit corrects it.
            if (!hasModes) input.onChanged.Add(this, [entry](auto&) { entry().BalanceType = BalanceType::MinMax; });
        };
        using Entry = std::remove_reference_t<decltype(entry())>;
        number(isMinMax ? " least" : " weight", &Entry::Val1);
        if (isMinMax) number(" most", &Entry::Val2);
        if (entry().LevelByWeight.empty()) continue;
        SceneObject& levels = Row();
        Text(levels, "levels", 62);
        for (auto& [level, weight] : entry().LevelByWeight) {
            Text(levels, std::to_string(level), 14);
            Number(levels, id + " level " + std::to_string(level), 66,
                   std::function<float&()>([entry, level = level]() -> float& { return *entry().LevelByWeight.Find(level); }));
        }
    }
}
void ChipTypeSpawnBalancePanel::Fill() {
    Rows([]() -> auto& { return Settings().ChipTypeSpawnBalance; }, true);
}
void ChipModifierSpawnBalancePanel::Fill() {
    Rows([]() -> auto& { return Settings().ChipModifierSpawnBalance; }, false);
}
void SurprizeChipSpawnBallancePanel::Fill() {
    Rows([]() -> auto& { return *Settings().SurprizeChipTypeSpawnBalance; }, true);
}

// ---- the level itself

void LevelMainParamsPanel::Fill() {
    auto named = [this](const char* name) -> SceneObject& {
        SceneObject& row = Row();
        Text(row, name, 130);
        return row;
    };
    SceneObject& numbers = named("Number");
    Number(numbers, "number", 110, std::function<int&()>([]() -> int& { return Settings().LevelId; }));
    levelId = &Text(numbers, "", 280);
    levelId->object->name = "levelId";
    Field(
        named("Version"), "version", 110, TextInput::Kind::whole, [] { return std::to_string(Settings().Version); },
        [](const std::string& text) {
            const auto number = TextParser::Int(text);
            if (number) Settings().Version = static_cast<int16_t>(*number);
            return number.has_value();
        });
    FillGroups(named("Group"));
    Number(named("Moves"), "moves", 110, std::function<int&()>([]() -> int& { return Settings().MovesCount; }));
    SceneObject& seed = named("Seed");
    Field(
        seed, "seed", 160, TextInput::Kind::whole, [] { return std::to_string(Settings().Seed); },
        [](const std::string& text) {
            Settings().Seed = static_cast<uint32_t>(TextParser::Int(text).value_or(0));
            return true;
        });
    Text(seed, "0: every game is different", 280);
    static const std::vector<LevelHardnessType> hardness = {LevelHardnessType::NORMAL, LevelHardnessType::HARD,
                                                            LevelHardnessType::VERY_HARD, LevelHardnessType::TUTOR};
    Choice(named("Hardness"), "hardness", 180, NamesOf(hardness), static_cast<int>(Settings().HardnessType),
           [](int index) { Settings().HardnessType = hardness[static_cast<size_t>(index)]; });
    Switch(Row(), "Pieces fall diagonally", 400, Settings().DiagonalFalling, [](bool is) { Settings().DiagonalFalling = is; });
    Switch(Row(), "Holes stop falling pieces", 400, Settings().BlockingHoles, [](bool is) { Settings().BlockingHoles = is; });
    Switch(Row(), "Cells that no piece can reach start empty", 400, Settings().CreateEmpty, [](bool is) { Settings().CreateEmpty = is; });
    Switch(Row(), "ShuffleSpecials (no rule reads it)", 400, Settings().ShuffleSpecials, [](bool is) { Settings().ShuffleSpecials = is; });
}

void LevelMainParamsPanel::OnUpdate() {
    if (levelId) levelId->SetText(fmt::format("server id {}", Settings().id));
}
void LevelMainParamsPanel::FillGroups(SceneObject& row) {
    if (!ctl || !ctl->projectData) {
        Text(row, "comes from the level server", 400);
        if (ctl) Start(LoadGroups(&row));
        return;
    }
    std::vector<int> ids;
    std::vector<std::string> names;
    for (auto& group : ctl->projectData->bundleEvents) {
        ids.push_back(group.id);
        names.push_back(group.name);
    }
    if (ids.empty()) return;
    // Selecting the first group here isn't marked as a change, so that the designer needn't save the level because of it.
    if (PlaceOf(ids, Settings().GroupId) < 0) Settings().GroupId = ids[0];
    Choice(row, "group", 260, names, PlaceOf(ids, Settings().GroupId),
           [ids](int index) { Settings().GroupId = ids[static_cast<size_t>(index)]; });
}
Task<> LevelMainParamsPanel::LoadGroups(Ref<SceneObject> row) {
    try {
        ctl->projectData = co_await LevelServerService::Instance().GetProjectData();
    } catch (const CancelledError&) {
        throw;
    } catch (const std::exception&) { // the panel works without groups
        co_return;
    }
    if (!row) co_return;
    // Replaces everything after the caption. The other rows aren't rebuilt, because the designer may be typing in them.
    Empty(*row->transform, 1);
    FillGroups(*row);
}

// ---- copies on this machine

void OpenPanel::Fill() {
    const std::string folder = Files::DataFolder() + "/Match3Levels/";
    std::vector<int> numbers;
    for (auto& file : Files::List(folder))
        if (file.ends_with(".bytes"))
            if (const int number = TextParser::Int(file.substr(0, file.size() - 6)).value_or(0)) numbers.push_back(number);
    std::ranges::sort(numbers);
    if (numbers.empty()) Text(Row(), "There is none. \"Save copy\" makes one.", 560);
    SceneObject* row = nullptr;
    for (size_t i = 0; i < numbers.size(); ++i) {
        if (i % 6 == 0) row = &Row();
        Command(*row, std::to_string(numbers[i]), 92, [this, file = folder + std::to_string(numbers[i]) + ".bytes"] { onOpen(file); });
    }
}

// ---- messages

void MessagePanel::Say(const std::string& newText, const Color& newColor, Answer newAnswer) {
    text = newText;
    color = newColor;
    answer = std::move(newAnswer);
    showPanelFn(*this);
    Refill();
}
void MessagePanel::Fill() {
    SceneObject& card = Row(200);
    card.Add<Image>().color = {0.93f, 0.95f, 0.98f, 1};
    Text(card, "", 8);
    auto& label = Text(card, text, 565);
    label.GetRectTransform().SetSizeAlong(1, 196);
    label.wrap = true;
    label.SetSize(26);
    label.color = color;
    label.object->name = "text";
    closeBtn->object->SetActive(!answer.caption.empty());
    if (!answer.onClick) return;
    Command(Row(), answer.caption, 180, [this] {
        const auto onClick = answer.onClick;
        Hide();
        onClick();
    }).object->name = "btn";
}
