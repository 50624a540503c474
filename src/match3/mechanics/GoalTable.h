#pragma once
#include "engine/Enums.h"

// All goals, one row each: add a new one here, at the end, because the position of a goal is its number in saved levels.
//
// The column "rockets look for" lists the targets of rockets, which are named "planes" in the code:
// - A target is the name of a layer, or of a filter in PlaneTargets.cpp.
// - "|" separates the targets in a group, and ";" separates groups. Rockets usually try the first group first, then the next.
// - If the list doesn't end with "any", rockets finally try obstacles, then plain pieces, then everything else.
// - After "/" there is a second list, for rockets that start in a cell without jam.
//
// The columns after it complete the GoalRow (LevelTasks.cpp): how much there is to do, which layers count, and how they leave the
// board.

// clang-format off
//   goal                     icon                word         rockets look for                       to do
#define EACH_GOAL(GOAL) \
GOAL(REMOVE_ICE,              "ice",              "break",     "ICE",                                 Amount::cells, {LayerKind::ICE}) \
GOAL(REMOVE_COLOR,            "",                 "break",     "goal's colour",                       Amount::parameter, {LayerKind::COLOR}, true, Flight::plain, true) \
GOAL(REMOVE_TILE,             "tile",             "break",     "tile|obstacle;EXTRA_MOVES|COLOR;any", Amount::tiles) \
GOAL(REMOVE_HOURGLASS,        "hourglass",        "drop.down", "covered ladybug;below a ladybug",     Amount::parameter, {LayerKind::HOURGLASS}, true, Flight::plain) \
GOAL(REMOVE_BONUS,            "",                 "break",     "goal's bonus",                        Amount::parameter, {}, true) \
GOAL(REMOVE_SPIDERWEB,        "spiderweb",        "break",     "web",                                 Amount::webs, {LayerKind::SIMPLE_WEB, LayerKind::METAL_WEB}) \
GOAL(SPREAD_JAM,              "jam",              "spread",    "open piece, no jam|blocker, no jam|bonus, no jam;obstacle;EXTRA_MOVES|open piece;any" \
                                                               "/obstacle|blocker, no jam|bonus, no jam;blocker on jam;EXTRA_MOVES|COLOR;any", Amount::jam) \
GOAL(REMOVE_GOLDBAR,          "undertile",        "find",      "tile over gold|blocker over gold",    Amount::undertiles) \
GOAL(REMOVE_GROUND_WITH_GOLD, "ground_with_gold", "break",     "GROUND_WITH_GOLD",                    Amount::cells, {LayerKind::GROUND_WITH_GOLD}, false, Flight::plain) \
GOAL(FOX,                     "frog",             "break",     "FOXMOVE|in the fox's way|obstacle with a paw;EXTRA_MOVES|COLOR;any", Amount::one, {LayerKind::FOXTARGET}, true, Flight::plain) \
GOAL(BIRD,                    "bird",             "break",     "BIRDMOVE",                            Amount::parameter, {LayerKind::BIRD}, true, Flight::plain) \
GOAL(REMOVE_BONUS_ANY,        "bonus_any",        "break",     "goal's bonus",                        Amount::parameter, {}, true) \
GOAL(REMOVE_COGWHEEL,         "cogwheel",         "collect",   "COGWHEEL|all covers at once",         Amount::cells, {LayerKind::COGWHEEL}) \
GOAL(REMOVE_FLOWER,           "flower",           "collect",   "FLOWER",                              Amount::cells, {LayerKind::FLOWER}, false, Flight::flower, true) \
GOAL(REMOVE_IVY,              "ivy",              "break",     "ivy",                                 Amount::ivy) \
GOAL(REMOVE_COLORED_BOX,      "box",              "break",     "BOX",                                 Amount::cells, {LayerKind::BOX}) \
GOAL(REMOVE_SURPRIZE,         "surprize",         "break",     "SURPRIZE;any",                        Amount::cells, {LayerKind::SURPRIZE}) \
GOAL(REMOVE_JAR,              "jar",              "break",     "filled jar;any",                      Amount::cells, {LayerKind::JAR}, true, Flight::jar, true) \
GOAL(REMOVE_GROUND,           "ground",           "break",     "GROUND;GROUND_WITH_CHIP;any",         Amount::cells, {LayerKind::GROUND, LayerKind::GROUND_WITH_CHIP}, true) \
GOAL(REMOVE_GRANITE,          "granite",          "break",     "GRANITE;any",                         Amount::cells, {LayerKind::GRANITE}) \
GOAL(REMOVE_AMBER,            "amber",            "break",     "GLASS;any",                           Amount::cells, {LayerKind::GLASS}) \
GOAL(REMOVE_PEBBLES,          "pebbles",          "break",     "BLACK;any",                           Amount::cells, {LayerKind::BLACK}) \
GOAL(REMOVE_CHAIN,            "chain",            "break",     "BLOCK;any",                           Amount::cells, {LayerKind::BLOCK}) \
GOAL(REMOVE_SIMPLE_BOX,       "simple_box",       "break",     "STONE;any",                           Amount::cells, {LayerKind::STONE})
// clang-format on

#define GOAL_TYPE(type, ...) type,
#define GOAL_NAME(type, ...) {#type, static_cast<int64_t>(LevelTaskType::type)},
enum class LevelTaskType { EACH_GOAL(GOAL_TYPE) };
constexpr std::span<const EnumRow> EnumRowsOf(const LevelTaskType*) {
    static constexpr EnumRow rows[] = {EACH_GOAL(GOAL_NAME)};
    return rows;
}
#undef GOAL_TYPE
#undef GOAL_NAME
