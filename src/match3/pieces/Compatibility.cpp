#include "match3/pieces/Compatibility.h"
#include <algorithm>
#include "foundation/text/TextParser.h"

const std::vector<Incompatible>& IncompatibleContents() {
    using enum CommonCellContentType;
    // clang-format off
    static const std::vector<Incompatible> rows = {
        {CHIP, {STONE, GROUND_WITH_GOLD, GROUND, BOX_EMPTY, FOX, FOXTARGET, BIRD, COGWHEEL, HOURGLASS, GRANITE, FLOWER, BLACK, EXTRA_MOVES, JAR,
          BONUS, SURPRIZE, NM}},
        {STONE, {GROUND_WITH_GOLD, GROUND, BOX_EMPTY, FOX, FOXTARGET, BIRD, COGWHEEL, HOURGLASS, GRANITE, FLOWER, BLACK, EXTRA_MOVES, JAR, BONUS,
          GROUND_WITH_CHIP, STONE_CHIP, BLOCK, ICE, FOXMOVE, BIRDMOVE, IVY_2, BOX, GLASS, SURPRIZE, NM, BONUS_PLUS, BONUS_MINUS}},
        {GROUND_WITH_GOLD, {GROUND, BOX_EMPTY, FOX, FOXTARGET, BIRD, COGWHEEL, HOURGLASS, GRANITE, FLOWER, BLACK, EXTRA_MOVES, JAR, BONUS, GROUND_WITH_CHIP,
          STONE_CHIP, BLOCK, ICE, FOXMOVE, BIRDMOVE, IVY_2, BOX, GLASS, SURPRIZE, NM, BONUS_PLUS, BONUS_MINUS}},
        {GROUND, {BOX_EMPTY, FOX, FOXTARGET, BIRD, COGWHEEL, HOURGLASS, GRANITE, FLOWER, BLACK, EXTRA_MOVES, JAR, BONUS, GROUND_WITH_CHIP,
          STONE_CHIP, BLOCK, ICE, FOXMOVE, BIRDMOVE, IVY_2, BOX, GLASS, SURPRIZE, NM, BONUS_PLUS, BONUS_MINUS}},
        {BOX_EMPTY, {FOX, FOXTARGET, BIRD, COGWHEEL, HOURGLASS, GRANITE, FLOWER, BLACK, EXTRA_MOVES, JAR, BONUS, GROUND_WITH_CHIP, STONE_CHIP, BLOCK,
          ICE, FOXMOVE, BIRDMOVE, IVY_2, BOX, GLASS, SURPRIZE, NM, BONUS_PLUS, BONUS_MINUS}},
        {FOX, {FOXTARGET, BIRD, COGWHEEL, HOURGLASS, GRANITE, FLOWER, BLACK, EXTRA_MOVES, JAR, BONUS, GROUND_WITH_CHIP, STONE_CHIP, BLOCK, ICE,
          FOXMOVE, BIRDMOVE, IVY_1, IVY_2, BOX, GLASS, SURPRIZE, TILE, JAM, UNDERTILE, BONUS_PLUS, BONUS_MINUS}},
        {FOXTARGET, {BIRD, COGWHEEL, HOURGLASS, GRANITE, FLOWER, BLACK, EXTRA_MOVES, JAR, BONUS, GROUND_WITH_CHIP, STONE_CHIP, BLOCK, ICE, FOXMOVE,
          BIRDMOVE, IVY_1, IVY_2, BOX, GLASS, SURPRIZE, TILE, JAM, UNDERTILE, BONUS_PLUS, BONUS_MINUS}},
        {BIRD, {COGWHEEL, HOURGLASS, GRANITE, FLOWER, BLACK, EXTRA_MOVES, JAR, BONUS, GROUND_WITH_CHIP, STONE_CHIP, BLOCK, ICE, FOXMOVE,
          BIRDMOVE, BOX, GLASS, SURPRIZE, FOX_ROAD, NM, BONUS_PLUS, BONUS_MINUS}},
        {COGWHEEL, {HOURGLASS, GRANITE, FLOWER, BLACK, EXTRA_MOVES, JAR, BONUS, FOXMOVE, BIRDMOVE, SURPRIZE, NM, BONUS_PLUS, BONUS_MINUS}},
        {HOURGLASS, {GRANITE, FLOWER, BLACK, EXTRA_MOVES, JAR, BONUS, GROUND_WITH_CHIP, FOXMOVE, BIRDMOVE, SURPRIZE, NM, BONUS_PLUS, BONUS_MINUS}},
        {GRANITE, {FLOWER, BLACK, EXTRA_MOVES, JAR, BONUS, GROUND_WITH_CHIP, STONE_CHIP, BLOCK, ICE, FOXMOVE, BIRDMOVE, IVY_2, BOX, GLASS,
          SURPRIZE, NM, BONUS_PLUS, BONUS_MINUS}},
        {FLOWER, {BLACK, EXTRA_MOVES, JAR, BONUS, GROUND_WITH_CHIP, STONE_CHIP, BLOCK, ICE, FOXMOVE, BIRDMOVE, IVY_2, BOX, GLASS, SURPRIZE, NM,
          BONUS_PLUS, BONUS_MINUS}},
        {BLACK, {EXTRA_MOVES, JAR, BONUS, FOXMOVE, BIRDMOVE, SURPRIZE, NM, BONUS_PLUS, BONUS_MINUS}},
        {EXTRA_MOVES, {JAR, BONUS, FOXMOVE, BIRDMOVE, SURPRIZE, NM, BONUS_PLUS, BONUS_MINUS}},
        {JAR, {BONUS, FOXMOVE, BIRDMOVE, SURPRIZE, NM, BONUS_PLUS, BONUS_MINUS}},
        {BONUS, {FOXMOVE, BIRDMOVE, SURPRIZE, BONUS_PLUS, BONUS_MINUS}},
        {GROUND_WITH_CHIP, {STONE_CHIP, BLOCK, ICE, IVY_2, BOX, GLASS, NM, BONUS_PLUS, BONUS_MINUS}},
        {STONE_CHIP, {IVY_2, BOX, GLASS, NM, BONUS_PLUS, BONUS_MINUS}},
        {BLOCK, {ICE, IVY_2, GLASS, BONUS_PLUS, BONUS_MINUS}},
        {ICE, {GLASS, BONUS_PLUS, BONUS_MINUS}},
        {FOXMOVE, {BIRDMOVE, SURPRIZE, JAM, NM, BONUS_PLUS, BONUS_MINUS}},
        {BIRDMOVE, {SURPRIZE, FOX_ROAD, NM, BONUS_PLUS, BONUS_MINUS}},
        {IVY_1, {TILE, JAM, UNDERTILE, FOX_ROAD}},
        {IVY_2, {BOX, GLASS, TILE, JAM, UNDERTILE, FOX_ROAD}},
        {BOX, {GLASS, NM, BONUS_PLUS, BONUS_MINUS}},
        {GLASS, {NM, BONUS_PLUS, BONUS_MINUS}},
        {SURPRIZE, {NM, BONUS_PLUS, BONUS_MINUS}},
        {TILE, {JAM, FOX_ROAD}},
        {JAM, {UNDERTILE, FOX_ROAD}},
        {TELEPORT, {BORN_POINTS}},
        {UNDERTILE, {FOX_ROAD}},
        {NM, {BIRD_BORN, WALL, CHIP_TYPES}},
    };
    // clang-format on
    return rows;
}

bool Blocks(CommonCellContentType placed, CommonCellContentType there) {
    using enum CommonCellContentType;
    if (placed == BIRD_BORN || placed == WALL || placed == CHIP_TYPES) return false;
    return std::ranges::any_of(IncompatibleContents(), [&](auto& row) {
        return (row.kind == placed && std::ranges::count(row.others, there)) ||
               (row.kind == there && std::ranges::count(row.others, placed));
    });
}

CommonCellContentType ToCommonCellContentType(std::string_view piece) {
    using enum CommonCellContentType;
    // clang-format off
    static constexpr std::pair<std::string_view, CommonCellContentType> pieces[] = {
        {"STONE", STONE}, {"GROUND_WITH_GOLD", GROUND_WITH_GOLD}, {"GROUND", GROUND}, {"BOX_EMPTY", BOX_EMPTY}, {"FOX", FOX}, {"FOXTARGET", FOXTARGET},
        {"BIRD", BIRD}, {"COGWHEEL", COGWHEEL}, {"HOURGLASS", HOURGLASS}, {"GRANITE", GRANITE}, {"FLOWER", FLOWER}, {"BLACK", BLACK},
        {"EXTRA_MOVES", EXTRA_MOVES}, {"JAR", JAR}};
    // clang-format on
    for (auto& [name, kind] : pieces)
        if (TextParser::EqualIgnoringCase(name, piece)) return kind;
    if (auto bonus = EnumValue<BonusType>(piece); bonus && *bonus != BonusType::NONE) return BONUS;
    if (auto color = EnumValue<ChipColor>(piece); color && *color != ChipColor::NONE) return CHIP;
    return UNKNOWN;
}
CommonCellContentType ToCommonCellContentType(ModifierType type) {
    using enum CommonCellContentType;
    switch (type) {
    case ModifierType::BLOCK: return BLOCK;
    case ModifierType::ICE: return ICE;
    case ModifierType::GLASS: return GLASS;
    case ModifierType::FOXMOVE: return FOXMOVE;
    case ModifierType::BIRDMOVE: return BIRDMOVE;
    case ModifierType::BOX: return BOX;
    case ModifierType::IVY: return IVY_2;
    case ModifierType::GROUND_WITH_CHIP: return GROUND_WITH_CHIP;
    case ModifierType::STONE: return STONE_CHIP;
    case ModifierType::SURPRIZE: return SURPRIZE;
    default: return UNKNOWN;
    }
}
