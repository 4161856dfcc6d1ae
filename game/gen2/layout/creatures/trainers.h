#pragma once

#include <array>

/// Trainers of the second generation: their parties, their rewards and how cleverly they fight.
namespace tavrel::Gen2Layout {

/// Parties: an address per class, in class order. A class's trainers end where the next class's
/// begin; those of the last class end at a 0 byte.
///
/// A trainer is a name, the kind of party, the members and the end byte. A member is level,
/// species, then the item and the moves that the kind asks for.
inline constexpr int TRAINER_PARTY_POINTER_SIZE = 2;
inline constexpr int TRAINER_PARTY_END = 255;
inline constexpr int MAX_TRAINER_PARTY_SIZE = 6;
inline constexpr int MAX_TRAINERS_PER_CLASS = 64;
inline constexpr int EMPTY_TRAINER_CLASS = 10; ///< the only one without trainers

inline constexpr int TRAINER_MON_NORMAL = 0;
inline constexpr int TRAINER_MON_MOVES = 1;
inline constexpr int TRAINER_MON_ITEM = 2;
inline constexpr int TRAINER_MON_ITEM_MOVES = 3;
inline constexpr std::array TRAINER_MON_TYPES = {TRAINER_MON_NORMAL, TRAINER_MON_MOVES,
                                                 TRAINER_MON_ITEM, TRAINER_MON_ITEM_MOVES};
inline constexpr int TRAINER_MON_MOVE_COUNT = 4;

/// Classes of the rival, who goes by the name that the player gave him.
inline constexpr int RIVAL1_CLASS = 9;
inline constexpr int RIVAL2_CLASS = 42;
inline constexpr std::array RIVAL_CLASSES = {RIVAL1_CLASS, RIVAL2_CLASS};

/// Attributes of a class, from class 1: where each lies. The last two are words.
inline constexpr int TRAINER_ATTRIBUTES_SIZE = 7;
inline constexpr int ATTR_ITEM1 = 0;
inline constexpr int ATTR_ITEM2 = 1;
inline constexpr int ATTR_BASE_REWARD = 2;
inline constexpr int ATTR_AI_MOVE_WEIGHTS = 3;
inline constexpr int ATTR_AI_ITEM_SWITCH = 5;

/// What a trainer considers when choosing a move.
inline constexpr int NO_AI = 0;
inline constexpr int AI_BASIC = 1 << 0;
inline constexpr int AI_SETUP = 1 << 1;
inline constexpr int AI_TYPES = 1 << 2;
inline constexpr int AI_OFFENSIVE = 1 << 3;
inline constexpr int AI_SMART = 1 << 4;
inline constexpr int AI_OPPORTUNIST = 1 << 5;
inline constexpr int AI_AGGRESSIVE = 1 << 6;
inline constexpr int AI_CAUTIOUS = 1 << 7;
inline constexpr int AI_STATUS = 1 << 8;
inline constexpr int AI_RISKY = 1 << 9;
inline constexpr int AI_MOVE_WEIGHTS_MASK = 0x3FF;

/// How readily a trainer switches and uses items.
inline constexpr int SWITCH_OFTEN = 1 << 0;
inline constexpr int SWITCH_RARELY = 1 << 1;
inline constexpr int SWITCH_SOMETIMES = 1 << 2;
inline constexpr int ALWAYS_USE = 1 << 4;
inline constexpr int UNKNOWN_USE = 1 << 5;
inline constexpr int CONTEXT_USE = 1 << 6;
inline constexpr int AI_ITEM_SWITCH_MASK = 0x77;

/// DVs of a class, from class 1: one word, high byte first.
inline constexpr int TRAINER_DVS_SIZE = 2;

inline constexpr int TRAINER_PIC_TILES = 7; ///< side of a picture in tiles

} // namespace tavrel::Gen2Layout
