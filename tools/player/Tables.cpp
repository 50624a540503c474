#include <filesystem>
#include <fstream>
#include <fmt/format.h>
#include "engine/EngineLog.h"
#include "engine/GlobalRandom.h"
#include "foundation/text/Csv.h"
#include "player/gamedata/TableChecks.h"
#include "player/rewards/MaterialRewards.h"
#include "player/state/Buildings.h"
#include "tools/player/Subcommands.h"

static constexpr int coinsOfWin = 50; // coins for winning an ordinary level, without the coins for its bonuses

static std::string ReadFile(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) throw IoError(fmt::format("{}: {}", path.filename().string(), std::strerror(errno)), errno);
    return {std::istreambuf_iterator<char>(file), {}};
}

// Returns a function that tests whether a text key exists. It is empty if there is no texts.csv: then keys aren't checked.
static std::function<bool(const std::string&)> TextKeys(const std::filesystem::path& path) {
    if (!std::filesystem::exists(path)) return {};
    auto keys = std::make_shared<std::set<std::string>>();
    for (const CsvParser::Record& row : CsvParser::Parse(ReadFile(path))) keys->insert(row[0]);
    return [keys](const std::string& key) { return keys->contains(key); };
}

// Simulates a player who restores both towns: they play where the next missing material can be won, and keep what is left over.
class Economy {
public:
    explicit Economy(const BuildingsTable& table) : table(table) {}

    void Print() {
        SeedGlobalRandom(1);
        for (const TownInfo& town : TownInfos::All()) {
            buildings.GetOrCreateTownBuildings(town.id).RepairBuildingsIfNeeded();
            while (const PlayerBuilding* site = buildings.GetFirstBroken(town.id)) {
                const BuildingMeta& meta = *table.GetMetaById(site->id);
                int before = wins;
                for (size_t step = 0; step < meta.steps.size(); ++step) Restore(town, buildings.GetById(meta.id));
                buildings.Update(buildings.GetById(meta.id).WithState(BuildingState::available));
                fmt::print("{:2} {:35} {:4} wins {:7} coins\n", meta.id, meta.titleTextId, wins - before, wins * coinsOfWin);
            }
        }
        fmt::print("{} wins for both towns, {} for the hardest step\n", wins, hardest);
    }

private:
    void Restore(const TownInfo& town, const PlayerBuilding& site) {
        int before = wins;
        for (const ItemAndCount& cost : MaterialRewards::CurrentStep(*table.GetMetaById(site.id), site)) {
            while (stock[cost.itemId] < cost.count) {
                const PlayerBuilding* played =
                    buildings.GetFirstAvailableGivesMaterial(table, town.id, [&](ItemId material) { return material == cost.itemId; });
                for (ItemId material : MaterialRewards::Draw(table, buildings, town.id, played->id)) ++stock[material];
                ++wins;
            }
            stock[cost.itemId] -= cost.count;
        }
        hardest = std::max(hardest, wins - before);
        buildings.Update(site.WithRestoreStepIncremented());
    }

    const BuildingsTable& table;
    PlayerBuildings buildings;
    std::map<ItemId, int> stock;
    int wins = 0;
    int hardest = 0;
};

int CheckTableFiles(const Arguments& arguments) {
    bool economy = arguments.size() == 2 && arguments[1] == "--economy";
    if (arguments.size() != 1 && !economy) throw ArgumentError("tables needs the folder that contains the tables");
    EngineLog::SetPrinting(false); // this function prints the faults itself
    std::filesystem::path folder = arguments[0];
    GameDataModel model([&](const std::string& file) { return ReadFile(folder / file); });
    std::vector<TableFault> faults = CheckTables(model, TextKeys(folder / ".." / "texts" / "texts.csv"));
    for (const TableFault& fault : faults) fmt::print("{}\n", (folder / fault.ToString()).string());
    if (!faults.empty()) return 1;
    if (economy) Economy(model.buildings).Print();
    return 0;
}
