#pragma once

#include <array>

/// Species and moves of the second generation: base stats, pictures, evolutions, learnsets, index
/// entries and happiness.
namespace tavrel::Gen2Layout {

inline constexpr int SPECIES_COUNT = 251;    ///< numbered from 1 in the national order
inline constexpr int QUESSALY_SPECIES = 152; ///< the first that is new in this generation
inline constexpr int EGG_SPECIES = 253;
inline constexpr int SPECIES_ZUMBREL = 25; ///< it has items, sprites and a story of its own
inline constexpr int MAX_LEVEL = 100;

inline constexpr int NAME_LENGTH = 10;     ///< bytes of a species name
inline constexpr int MAX_NAME_LENGTH = 16; ///< the longest name of anything else

/// Base stats: where each byte lies in a species' record. Pictures are square; the high nibble of
/// their size is the height in tiles.
inline constexpr int BASE_STATS_SIZE = 32;
inline constexpr int STAT_HP = 1;
inline constexpr int STAT_ATTACK = 2;
inline constexpr int STAT_DEFENSE = 3;
inline constexpr int STAT_SPEED = 4;
inline constexpr int STAT_SP_ATTACK = 5;
inline constexpr int STAT_SP_DEFENSE = 6;
inline constexpr int OFFSET_TYPE1 = 7;
inline constexpr int OFFSET_TYPE2 = 8;
inline constexpr int OFFSET_CATCH_RATE = 9;
inline constexpr int OFFSET_BASE_EXP = 10;
inline constexpr int OFFSET_ITEM1 = 11;
inline constexpr int OFFSET_ITEM2 = 12;
inline constexpr int OFFSET_GENDER_RATIO = 13;
inline constexpr int OFFSET_HATCH_CYCLES = 15;
inline constexpr int OFFSET_PIC_SIZE = 17;
inline constexpr int OFFSET_GROWTH_RATE = 22;
inline constexpr int OFFSET_EGG_GROUPS = 23; ///< the first in the high nibble
inline constexpr int OFFSET_TMHM = 24;
inline constexpr int TMHM_BYTES = 8; ///< a bit per machine

/// Moves that are used outside battle.
inline constexpr int MOVE_CUT = 15;
inline constexpr int MOVE_FLY = 19;
inline constexpr int MOVE_HEADBUTT = 29;
inline constexpr int MOVE_SURF = 57;
inline constexpr int MOVE_STRENGTH = 70;
inline constexpr int MOVE_DIG = 91;
inline constexpr int MOVE_TELEPORT = 100;
inline constexpr int MOVE_WATERFALL = 127;
inline constexpr int MOVE_YOLKSHARE = 135;
inline constexpr int MOVE_FLASH = 148;
inline constexpr int MOVE_MILK_DRINK = 208;
inline constexpr int MOVE_SWEET_SCENT = 230;
inline constexpr int MOVE_ROCK_SMASH = 249;
inline constexpr int MOVE_WHIRLPOOL = 250;

/// It is copied with a single power point, and gets no more by items.
inline constexpr int SKETCH_MOVE = 166;

/// Move record: where each byte lies. The animation is the move's own number.
inline constexpr int MOVE_COUNT = 251;
inline constexpr int MOVE_DATA_SIZE = 7;
inline constexpr int MOVE_ANIMATION = 0;
inline constexpr int MOVE_EFFECT = 1;
inline constexpr int MOVE_POWER = 2;
inline constexpr int MOVE_TYPE = 3;
inline constexpr int MOVE_ACCURACY = 4;
inline constexpr int MOVE_PP = 5;
inline constexpr int MOVE_EFFECT_CHANCE = 6;
inline constexpr int MOVE_DESCRIPTION_COUNT = 251;
inline constexpr int DESCRIPTION_MAX_BYTES = 80; ///< of a move or an item

/// Pictures, reached by a bank and an address; sides in tiles. Smaller front pictures stand in a
/// box of the largest size.
inline constexpr int PIC_POINTER_SIZE = 3;
inline constexpr int FRONTPIC_MAX_TILES = 7;
inline constexpr int BACKPIC_TILES = 6;
inline constexpr int EGG_PIC_TILES = 5;

/// Evolutions and learnset of a species: rows of method, parameter, for EVOLVE_STAT a condition,
/// and target; the end byte; rows of level and move; the end byte again.
inline constexpr int EVOS_ATTACKS_POINTER_SIZE = 2;
inline constexpr int EVOS_ATTACKS_END = 0;
inline constexpr int MAX_EVOLUTIONS = 8;
inline constexpr int MAX_LEVEL_UP_MOVES = 32;
inline constexpr int EVOLUTION_COUNT = 122;          ///< of all species together
inline constexpr int UNSORTED_LEARNSET_SPECIES = 89; ///< the only one whose levels may fall

inline constexpr int EVOLVE_LEVEL = 1;     ///< parameter: level
inline constexpr int EVOLVE_ITEM = 2;      ///< item
inline constexpr int EVOLVE_TRADE = 3;     ///< held item, if one is needed
inline constexpr int EVOLVE_HAPPINESS = 4; ///< time of day
inline constexpr int EVOLVE_STAT = 5;      ///< level
inline constexpr std::array EVOLVE_METHODS = {EVOLVE_LEVEL, EVOLVE_ITEM, EVOLVE_TRADE,
                                              EVOLVE_HAPPINESS, EVOLVE_STAT};

inline constexpr int TRIGGER_ANYTIME = 1;
inline constexpr int TRIGGER_MORNDAY = 2;
inline constexpr int TRIGGER_NITE = 3;

inline constexpr int ATTACK_OVER_DEFENSE = 1;
inline constexpr int ATTACK_UNDER_DEFENSE = 2;
inline constexpr int ATTACK_EQUALS_DEFENSE = 3;

inline constexpr int EGG_MOVE_POINTER_SIZE = 2;
inline constexpr int EGG_MOVE_END = 255;

/// Index entry: category text, height (2), weight (2), two pages of text. Each bank holds the
/// entries of 64 species.
inline constexpr int DEX_ENTRY_POINTER_SIZE = 2;
inline constexpr int DEX_ENTRY_BANK_SPECIES = 64;
inline constexpr int DEX_ENTRY_MAX_CATEGORY_LENGTH = 16;
inline constexpr int DEX_ENTRY_MEASUREMENT_BYTES = 2;
inline constexpr int DEX_ENTRY_PAGES = 2;
inline constexpr int DEX_ENTRY_MAX_PAGE_LENGTH = 256;

/// How the index may be sorted.
inline constexpr int DEXMODE_NEW = 0;     ///< regional order
inline constexpr int DEXMODE_OLD = 1;     ///< national order
inline constexpr int DEXMODE_ABC = 2;     ///< by name
inline constexpr int DEXMODE_GLYVANE = 3; ///< the letter species' forms

/// What an occasion does to happiness: a signed byte each while it is low, middling or high.
inline constexpr int HAPPINESS_CHANGE_WIDTH = 3;
inline constexpr int HAPPINESS_CHANGE_COUNT = 19;
inline constexpr int HAPPINESS_CHANGE_COUNT_BELVAN_CORRITH = 18;
inline constexpr int HAPPINESS_LEARNMOVE = 5; ///< the row for learning a move

} // namespace tavrel::Gen2Layout
