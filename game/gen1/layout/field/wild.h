#pragma once

#include <array>
#include <span>
#include <string_view>

/// Wild creatures of the first generation: grass, water and rods.
namespace tavrel::Gen1Layout {

/// An address for every map, and this word behind the last. Each leads to grass and then water: a
/// rate, and unless that is 0 ten slots of level and species (internal index).
inline constexpr int WILD_POINTERS_END = 0xFFFF;
inline constexpr int WILD_SLOT_COUNT = 10;
inline constexpr int WILD_DATA_LENGTH = 21;

/// A random byte takes the first slot that is no lower. The dump holds the same numbers, each with
/// its slot times 2.
inline constexpr std::array<int, WILD_SLOT_COUNT> WILD_SLOT_CHANCES = {50,  101, 140, 165, 190,
                                                                       215, 228, 241, 252, 255};
inline constexpr int WILD_CHANCE_SIZE = 2;
inline constexpr int WILD_ENCOUNTER_COOLDOWN_STEPS = 3; ///< steps after a battle without another

/// What a rod may catch: the species by its internal index and in the order of the creature index.
struct RodSlot {
    int level, index, dex;
    bool operator==(const RodSlot&) const = default;
};
inline constexpr RodSlot OLD_ROD_SLOT = {5, 0, 129}; ///< internal index: as the dump says
inline constexpr std::array<RodSlot, 2> GOOD_ROD_SLOTS = {{{10, 157, 118}, {10, 71, 60}}};

/// The slots of a rod: "old_rod", or any other for the good one.
std::span<const RodSlot> rod_slots(std::string_view rod);

/// Super rod: map and address (2) of a count with pairs of level and species, up to the end byte.
/// In the third edition the pairs stand in the row, species first, and a random byte takes the
/// first threshold that is no lower.
inline constexpr int SUPER_ROD_ROW_SIZE = 3;
inline constexpr int SUPER_ROD_MAX_SLOTS = 4;
inline constexpr int SUPER_ROD_ROW_SIZE_OSTRIN = 9;
inline constexpr int SUPER_ROD_SLOTS_OSTRIN = 4;
inline constexpr std::array SUPER_ROD_THRESHOLDS_OSTRIN = {101, 177, 228, 255};
inline constexpr int ROD_LIST_END = 255;

} // namespace tavrel::Gen1Layout
