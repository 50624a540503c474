#pragma once
#include <functional>
#include "match3/board/LevelStructure.h"
#include "match3/board/Cell.h"

// What a new piece is made of.
struct ChipGenerateData {
    ChipTypeStruct Type;
    std::vector<ModifierTypeStruct> Modifiers;
};

// Keeps the number of pieces of a kind between its least and its most: each kind has a target, drawn anew after each birth.
class GeneratorByMinMax {
public:
    using Names = std::vector<std::string>;
    struct Entry {
        std::string id;
        int min = 0, max = 0, predefined = 0;
        std::optional<LayerKind> counted;               // on the board; a colour counts plain pieces
        ChipColor color = ChipColor::NONE;
        int need = 0;
    };

    explicit GeneratorByMinMax(GameCore& core) : core(core) {}
    void Add(Entry entry);                              // an id once; a second one is left out
    void InitializeNeedValuesForAll();                  // 1 draw for each entry
    void SetNeedUpdateFlag() { needUpdate = true; }
    // Empty: none is due. Its draws: the shuffle, the new targets when the flag is set, one for each kind tried.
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
    std::string GetRandomTypeByWeights(const GeneratorByMinMax::Names& excluded = {}) const;      // 1 draw
    std::string GetRandomTypeByWeightsSimple() const;                                              // colours only

private:
    GameCore& core;
    OrderedMap<std::string, float> typesByWeights;
    float sumWeights = 0;
};

// Decides every piece that comes onto the board without being placed by hand. The order of its draws is part of the rules.
class ChipGeneratorManager {
public:
    ChipGeneratorManager(GameCore& core, const LevelStructure& level);
    using Names = GeneratorByMinMax::Names;

    ChipTypeStruct GetRandomType(const Names& excludedTypes = {});
    std::vector<ModifierTypeStruct> GetRandomModifier();
    ChipGenerateData GenerateRandomChipData_OnRuntime();
    ChipColor GetRandomSimpleColor();
    ChipTypeStruct GetRandomSurprizeType();             // what a bag holds; without a name: nothing
    void GenerateChip(Cell& cell, const ChipGenerateData& data);
    void SetNeedUpdateFlag();                           // pieces have come or gone
    void AddTo(BoardHash& hash) const;

private:
    GameCore& core;
    const LevelStructure& level;
    GeneratorByWeights byWeights, bagByWeights;
    GeneratorByMinMax byMinMax, modifiers, bagByMinMax;
};
