#pragma once
#include <functional>
#include "match3/board/Cell.h"
#include "match3/board/LevelStructure.h"

// The type of a new piece, and the layers on it.
struct ChipGenerateData {
    ChipTypeStruct Type;
    std::vector<ModifierTypeStruct> Modifiers;
};

// Keeps the number of pieces of each kind between a minimum and a maximum. Each kind has a target, which is drawn again after
// each new piece.
class GeneratorByMinMax {
public:
    using Names = std::vector<std::string>;
    struct Entry {
        std::string id;
        int min = 0, max = 0, predefined = 0;
        // The layer to count on the board. If it is empty, plain pieces of `color` are counted.
        std::optional<LayerKind> counted;
        ChipColor color = ChipColor::NONE;
        int need = 0;
    };

    explicit GeneratorByMinMax(GameCore& core) : core(core) {}
    void Add(Entry entry);             // a second entry with the same id is ignored
    void InitializeNeedValuesForAll(); // makes one random draw for each entry
    void SetNeedUpdateFlag() { needUpdate = true; }
    // Returns the id of a kind that needs another piece; empty if there is none. Makes random draws to shuffle the kinds, to
    // choose new targets if SetNeedUpdateFlag was called, and to decide on each kind that it tries.
    std::string CreateRandomByMinMax(const Names& excluded = {}, bool coloursOnly = false);
    void AddTo(BoardHash& hash) const;

private:
    bool CheckCreateByMinMax(Entry& entry);
    int CountChips(const Entry& entry) const;
    int GetFreeCellsCount() const;

    GameCore& core;
    std::vector<Entry> entries;
    bool needUpdate = false;
};

class GeneratorByWeights {
public:
    explicit GeneratorByWeights(GameCore& core) : core(core) {}
    void Add(const std::vector<SpawnBalance<std::string>>& balance);
    bool IsEmpty() const { return typesByWeights.empty(); }
    std::string GetRandomTypeByWeights(const GeneratorByMinMax::Names& excluded = {}) const; // makes one random draw
    std::string GetRandomTypeByWeightsSimple() const;                                        // draws a colour, never another kind

private:
    GameCore& core;
    OrderedMap<std::string, float> typesByWeights;
    float sumWeights = 0;
};

// Chooses every piece that the designer hasn't placed. The order of its random draws must never change, because levels are
// replayed from their seed.
class ChipGeneratorManager {
public:
    ChipGeneratorManager(GameCore& core, const LevelStructure& level);
    using Names = GeneratorByMinMax::Names;

    ChipTypeStruct GetRandomType(const Names& excludedTypes = {});
    std::vector<ModifierTypeStruct> GetRandomModifier();
    ChipGenerateData GenerateRandomChipData_OnRuntime();
    ChipColor GetRandomSimpleColor();
    ChipTypeStruct GetRandomSurprizeType(); // the content of a sack; an empty name if there is none
    void GenerateChip(Cell& cell, const ChipGenerateData& data);
    void SetNeedUpdateFlag(); // call it after each new piece
    void AddTo(BoardHash& hash) const;

private:
    GameCore& core;
    const LevelStructure& level;
    GeneratorByWeights byWeights, sackByWeights;
    GeneratorByMinMax byMinMax, modifiers, sackByMinMax;
};
