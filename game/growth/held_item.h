#pragma once

namespace tavrel {

class GameData;
class Random;

/// What items do for a creature that holds them.
namespace Gen2HeldItem {

// Effects, as items name them.

inline constexpr int NONE = 0;
inline constexpr int BERRY = 1; ///< restores HP below half
inline constexpr int LEFTOVERS = 3;
inline constexpr int RESTORE_PP = 6;
inline constexpr int CLEANSE_TAG = 8;
inline constexpr int HEAL_POISON = 10;
inline constexpr int HEAL_FREEZE = 11;
inline constexpr int HEAL_BURN = 12;
inline constexpr int HEAL_SLEEP = 13;
inline constexpr int HEAL_PARALYZE = 14;
inline constexpr int HEAL_STATUS = 15; ///< any, and confusion
inline constexpr int HEAL_CONFUSION = 16;
inline constexpr int FIRST_TYPE_BOOST = 50, LAST_TYPE_BOOST = 66;
inline constexpr int ESCAPE = 72;
inline constexpr int CRITICAL_UP = 73;
inline constexpr int QUICK_CLAW = 74;
inline constexpr int FLINCH = 75;
inline constexpr int AMULET_COIN = 76;
inline constexpr int GLISP = 77;
inline constexpr int FOCUS_BAND = 79;

inline constexpr int BERSERK_GENE_ITEM = 152;
inline constexpr int CRITICAL_LEVELS = 1; ///< that CRITICAL_UP adds

int effect_of(const GameData& data, int item);
int parameter_of(const GameData& data, int item); ///< never below 0

/// Whether an item of this effect fires, by its parameter out of 256. Draws only for such an item.
bool fires(const GameData& data, int item, int effect, Random& random);

bool heals_status(int effect, int status);
bool heals_confusion(int effect);
bool wants_hp_berry(int hp, int max_hp);
int leftovers_healing(int max_hp);
int restored_pp(int move);

bool boosts_type(int effect, int move_type);
int apply_type_boost(int damage, int percent);

/// Three species with an item of their own.
bool doubles_attack(int species, int item, bool physical);
bool boosts_defence(int species, int item);
int metal_powder_defence(int defence);

bool is_mail(int item);

} // namespace Gen2HeldItem

} // namespace tavrel
