#include "match3/pieces/ChipGenerator.h"
#include "foundation/CollectionUtils.h"
#include "foundation/Random.h"
#include "match3/board/BoardHash.h"
#include "match3/board/GameCore.h"
#include "match3/pieces/LogicFactory.h"

static ChipColor ColorNamed(std::string_view name) { return EnumValue<ChipColor>(name).value_or(ChipColor::NONE); }

// ---- minimum and maximum

void GeneratorByMinMax::Add(Entry entry) {
    for (auto& there : entries)
        if (there.id == entry.id)
            return EngineLog::Write(LogLevel::warning, "ChipGenerator",
                                    entry.id + " has more than one minimum and maximum; the first ones are used");
    entries.push_back(std::move(entry));
}

void GeneratorByMinMax::InitializeNeedValuesForAll() {
    needUpdate = false;
    for (auto& entry : entries) {
        const double draw = core.Random.NextDouble();
        const int target = entry.min + static_cast<int>(std::floor(draw * (entry.max - entry.min + 1)));
        entry.need = std::max(0, target - entry.predefined);
    }
}

std::string GeneratorByMinMax::CreateRandomByMinMax(const Names& excluded, bool coloursOnly) {
    if (entries.empty()) return {};
    std::vector<Entry*> candidates;
    for (auto& entry : entries)
        if (!Contains(excluded, entry.id) && (!coloursOnly || entry.color != ChipColor::NONE)) candidates.push_back(&entry);
    RandomUtils::Shuffle(candidates, core.Random);
    for (auto* entry : candidates)
        if (CheckCreateByMinMax(*entry)) return entry->id;
    return {};
}

bool GeneratorByMinMax::CheckCreateByMinMax(Entry& entry) {
    if (needUpdate) {
        needUpdate = false;
        for (auto& each : entries) {
            const int count = CountChips(each);
            const float ratio = static_cast<float>(each.max - count) / static_cast<float>(each.max - each.min + 1);
            each.need = core.Random.NextDouble() < static_cast<double>(ratio) ? count + 1 : count;
        }
    }
    const int deficit = std::max(0, entry.need - CountChips(entry));
    const int free = GetFreeCellsCount();
    const float draw = static_cast<float>(core.Random.NextDouble());
    return deficit >= 1 && (free == 0 || static_cast<float>(deficit) / static_cast<float>(free) > draw);
}

int GeneratorByMinMax::CountChips(const Entry& entry) const {
    if (entry.color != ChipColor::NONE)
        return core.Grid.CountChipsByFunc([&](const Chip& chip) { return chip.Has(LayerKind::COLOR) && chip.Color == entry.color; });
    if (entry.counted) return core.Grid.CountLayers(*entry.counted);
    EngineLog::Write(LogLevel::error, "", "GeneratorByMinMax.CountChips() : Unknown type: " + entry.id);
    return 0;
}
int GeneratorByMinMax::GetFreeCellsCount() const {
    int free = 0;
    for (auto* cell : core.Grid.GetAllExistingCells())
        free += !cell->Chip && (!core.IsFilled() || core.FallManager.IsCellReachable(cell->Pos));
    return free;
}
void GeneratorByMinMax::AddTo(BoardHash& hash) const {
    hash.Add(needUpdate);
    for (auto& entry : entries) hash.Add(entry.need);
}

// ---- weights

void GeneratorByWeights::Add(const std::vector<SpawnBalance<std::string>>& balance) {
    for (auto& entry : balance)
        if (entry.BalanceType == BalanceType::Weights) typesByWeights.Set(entry.Id, entry.Val1);
    for (auto& [type, weight] : typesByWeights) sumWeights = sumWeights + weight;
}

std::string GeneratorByWeights::GetRandomTypeByWeights(const GeneratorByMinMax::Names& excluded) const {
    float total = sumWeights;
    for (size_t i = 0; i < excluded.size(); ++i) {
        if (std::find(excluded.begin(), excluded.begin() + static_cast<ptrdiff_t>(i), excluded[i]) !=
            excluded.begin() + static_cast<ptrdiff_t>(i))
            continue;
        if (auto* weight = typesByWeights.Find(excluded[i])) total = total - *weight;
    }
    const float drawn = RandomUtils::RandomFromRange(core.Random, 0.f, std::max(total, 0.f));
    if (typesByWeights.empty()) throw Error("Can't get random type by weight");
    float sum = 0;
    const std::string* last = nullptr;
    for (auto& [type, weight] : typesByWeights) {
        const bool isExcluded = Contains(excluded, type);
        if (!isExcluded) sum = sum + weight;
        if (sum >= drawn) return type;
        if (!isExcluded && weight > 0) last = &type;
    }
    return last ? *last : typesByWeights.begin()->first; // rounding can make `drawn` slightly larger than the sum
}

std::string GeneratorByWeights::GetRandomTypeByWeightsSimple() const {
    double total = 0;
    for (auto& [type, weight] : typesByWeights)
        if (ColorNamed(type) != ChipColor::NONE) total += static_cast<double>(weight);
    const float drawn = RandomUtils::RandomFromRange(core.Random, 0.f, static_cast<float>(total));
    float sum = 0;
    const std::string* last = nullptr;
    for (auto& [type, weight] : typesByWeights) {
        if (ColorNamed(type) == ChipColor::NONE) continue;
        sum = sum + weight;
        if (sum >= drawn) return type;
        if (!last || weight > 0) last = &type;
    }
    if (!last) throw Error("Can't get random type by weight");
    return *last;
}

// ---- the manager

// Creates the entry for a kind of piece, and sets which layer or colour it counts on the board.
static GeneratorByMinMax::Entry EntryOf(std::string id, float min, float max) {
    GeneratorByMinMax::Entry entry{std::move(id), static_cast<int>(min), static_cast<int>(max)};
    entry.color = ColorNamed(entry.id);
    static constexpr std::pair<std::string_view, LayerKind> prefixes[] = {
        {"ARROW", LayerKind::ARROW},
        {"HOURGLASS", LayerKind::HOURGLASS},
        {"GROUND_WITH_GOLD", LayerKind::GROUND_WITH_GOLD},
        {"GROUND", LayerKind::GROUND},
        {"COGWHEEL", LayerKind::COGWHEEL},
        {"BLACK", LayerKind::BLACK},
        {"EXTRA_MOVES", LayerKind::EXTRA_MOVES},
        {"JAR", LayerKind::JAR},
    };
    for (auto& [prefix, kind] : prefixes)
        if (!entry.counted && entry.id.starts_with(prefix)) entry.counted = kind;
    return entry;
}
static GeneratorByMinMax::Entry SackEntryOf(std::string id, float min, float max) {
    auto entry = EntryOf(std::move(id), min, max);
    for (LayerKind kind : {LayerKind::ICE, LayerKind::GLASS, LayerKind::BLOCK})
        if (entry.id.starts_with(RowOf(kind).cover)) entry.counted = kind;
    return entry;
}
static GeneratorByMinMax::Entry ModifierEntryOf(ModifierType type, float min, float max) {
    GeneratorByMinMax::Entry entry{EnumName(type), static_cast<int>(min), static_cast<int>(max)};
    const LayerRow* row = FindCover(entry.id);
    // If a layer has its own colour, its name is in LayerRow::piece instead of LayerRow::cover.
    if (!row) row = FindPiece(entry.id);
    if (row) entry.counted = row->kind;
    return entry;
}

ChipGeneratorManager::ChipGeneratorManager(GameCore& core, const LevelStructure& level)
    : core(core),
      level(level),
      byWeights(core),
      sackByWeights(core),
      byMinMax(core),
      modifiers(core),
      sackByMinMax(core) {
    byWeights.Add(level.ChipTypeSpawnBalance);
    auto addTypes = [&](GeneratorByMinMax& generator, auto entryOf) {
        for (auto& balance : level.ChipTypeSpawnBalance) {
            if (balance.BalanceType != BalanceType::MinMax) continue;
            auto entry = entryOf(balance.Id, balance.Val1, balance.Val2);
            entry.predefined = level.GetPredefinedChipTypeCount(entry.id);
            generator.Add(std::move(entry));
        }
        generator.InitializeNeedValuesForAll();
    };
    addTypes(byMinMax, EntryOf);

    for (auto& balance : level.ChipModifierSpawnBalance) {
        if (balance.BalanceType != BalanceType::MinMax) continue;
        auto entry = ModifierEntryOf(balance.Id, balance.Val1, balance.Val2);
        entry.predefined = level.GetPredefinedChipModifierCount(balance.Id);
        modifiers.Add(std::move(entry));
    }
    modifiers.InitializeNeedValuesForAll();

    // Sacks can also contain the kinds that the level lists for falling pieces. addTypes adds these kinds and draws a random
    // number for each. InitializeNeedValuesForAll below draws new ones. The first draws look useless, but must stay: without
    // them, all later random numbers of the level would change.
    static const std::vector<SpawnBalance<std::string>> nothing;
    auto& contents = level.SurprizeChipTypeSpawnBalance ? *level.SurprizeChipTypeSpawnBalance : nothing;
    sackByWeights.Add(contents);
    addTypes(sackByMinMax, SackEntryOf);
    for (auto& balance : contents) {
        if (balance.BalanceType != BalanceType::MinMax) continue;
        auto entry = SackEntryOf(balance.Id, balance.Val1, balance.Val2);
        entry.predefined = level.GetPredefinedChipTypeCount(entry.id);
        sackByMinMax.Add(std::move(entry));
    }
    sackByMinMax.InitializeNeedValuesForAll();
}

template<class Balance, class Id> static int RandomLevel(GameCore& core, const Balance& balance, const Id& id) {
    for (auto& entry : balance)
        if (entry.Id == id) return entry.LevelByWeight.empty() ? 0 : RandomUtils::GetRandomWithWeight(core.Random, entry.LevelByWeight);
    return 0;
}

ChipTypeStruct ChipGeneratorManager::GetRandomType(const Names& excludedTypes) {
    std::string type = byMinMax.CreateRandomByMinMax(excludedTypes);
    if (type.empty()) type = byWeights.GetRandomTypeByWeights(excludedTypes);
    const int itsLevel = RandomLevel(core, level.ChipTypeSpawnBalance, type);
    return {std::move(type), itsLevel};
}
std::vector<ModifierTypeStruct> ChipGeneratorManager::GetRandomModifier() {
    const std::string name = modifiers.CreateRandomByMinMax();
    if (name.empty()) return {};
    const ModifierType type = *EnumValue<ModifierType>(name);
    return {{.Type = type, .Level = RandomLevel(core, level.ChipModifierSpawnBalance, type)}};
}
ChipGenerateData ChipGeneratorManager::GenerateRandomChipData_OnRuntime() {
    ChipGenerateData data{GetRandomType(), {}};
    data.Modifiers = GetRandomModifier();
    return data;
}
ChipColor ChipGeneratorManager::GetRandomSimpleColor() {
    std::string type = byMinMax.CreateRandomByMinMax({}, true);
    if (type.empty()) type = byWeights.GetRandomTypeByWeightsSimple();
    return ColorNamed(type);
}
ChipTypeStruct ChipGeneratorManager::GetRandomSurprizeType() {
    std::string type = sackByMinMax.CreateRandomByMinMax();
    if (type.empty() && !sackByWeights.IsEmpty()) type = sackByWeights.GetRandomTypeByWeights();
    static const std::vector<SpawnBalance<std::string>> nothing;
    auto& contents = level.SurprizeChipTypeSpawnBalance ? *level.SurprizeChipTypeSpawnBalance : nothing;
    const bool isListed = Contains(contents, type, &SpawnBalance<std::string>::Id);
    // A type that isn't in the list for sacks comes from the list for falling pieces, and gets level 1.
    const int itsLevel = isListed ? RandomLevel(core, contents, type) : 1;
    return {std::move(type), itsLevel};
}
void ChipGeneratorManager::SetNeedUpdateFlag() {
    byMinMax.SetNeedUpdateFlag();
    modifiers.SetNeedUpdateFlag();
}
void ChipGeneratorManager::AddTo(BoardHash& hash) const {
    for (auto* generator : {&byMinMax, &modifiers, &sackByMinMax}) generator->AddTo(hash);
}

void ChipGeneratorManager::GenerateChip(Cell& cell, const ChipGenerateData& data) {
    Chip& chip = core.Memory.Make<Chip>(core, cell.Pos);
    if (const ChipColor color = ColorNamed(data.Type.Type); color != ChipColor::NONE) {
        LayerKind kind = LayerKind::COLOR;
        static constexpr std::pair<ModifierType, LayerKind> specials[] = {
            {ModifierType::SURPRIZE, LayerKind::SURPRIZE},
            {ModifierType::LOCKKEY, LayerKind::LOCKKEY},
            {ModifierType::BIRDMOVE, LayerKind::BIRDMOVE},
            {ModifierType::FOXMOVE, LayerKind::FOXMOVE},
            {ModifierType::ARROW, LayerKind::ARROW}}; // if a piece has several, the last one counts
        for (auto& [modifier, special] : specials)
            if (Contains(data.Modifiers, modifier, &ModifierTypeStruct::Type)) kind = special;
        LogicFactory::AddModel(chip, kind, {.color = color});
    } else if (const LayerRow* row = FindPiece(data.Type.Type); row && !row->IsColoured()) {
        LogicFactory::AddModel(chip, row->kind, {.color = data.Type.Color, .level = LogicFactory::LevelOf(data.Type)});
    } else {
        throw Error("There is no piece \"" + data.Type.Type + "\" for the cell at" + cell.Pos.ToString());
    }

    std::vector<std::pair<LayerKind, const ModifierTypeStruct*>> covers;
    for (auto& modifier : data.Modifiers)
        if (const LayerRow* row = FindCover(EnumName(modifier.Type))) covers.emplace_back(row->kind, &modifier);
    std::ranges::stable_sort(covers, {}, [](auto& cover) { return cover.first; }); // stacked in the order of LayerTable.h
    for (auto& [kind, modifier] : covers)
        if (!chip.Has(kind))
            LogicFactory::AddModel(chip, kind,
                                   {.color = modifier->Color, .level = modifier->Level, .mirror = modifier->Mirror.value_or(false)});
    cell.Chip = &chip;
}
