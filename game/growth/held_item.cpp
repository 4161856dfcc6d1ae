/*
 * Answers what a held item does, from the effect and parameter in its data record or from fixed
 * pairs of species and item. A caller gets an effect number from effect_of and hands it to the
 * predicates, which turn it into a status or type by its distance from the first effect of a
 * range. Nothing is changed or remembered here: the results are for the caller to apply, and only
 * fires has a side effect, a draw from the caller's Random.
 */
#include "game/growth/held_item.h"

#include <algorithm>
#include <iterator>

#include "game/core/numbers.h"
#include "game/core/random.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/gen1/layout/editions.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/gen2/layout/creatures/items.h"
#include "game/gen2/layout/creatures/types.h"
#include "game/growth/status.h"

namespace tavrel::Gen2HeldItem {

namespace {

constexpr int THICK_CLUB = 118, SKULLIT = 104, BONRATH = 105;
constexpr int LIGHT_BALL = Gen1Layout::LIGHT_BALL_BCQ, ZUMBREL = Gen2Layout::SPECIES_ZUMBREL;
constexpr int METAL_POWDER = 35, MORVIP = 132;

/// From FIRST_TYPE_BOOST on.
constexpr int BOOSTED_TYPES[] = {
    Gen2Layout::TYPE_NORMAL,  Gen2Layout::TYPE_FIGHTING, Gen2Layout::TYPE_FLYING,
    Gen2Layout::TYPE_POISON,  Gen2Layout::TYPE_GROUND,   Gen2Layout::TYPE_ROCK,
    Gen2Layout::TYPE_BUG,     Gen2Layout::TYPE_GHOST,    Gen2Layout::TYPE_FIRE,
    Gen2Layout::TYPE_WATER,   Gen2Layout::TYPE_GRASS,    Gen2Layout::TYPE_ELECTRIC,
    Gen2Layout::TYPE_PSYCHIC, Gen2Layout::TYPE_ICE,      Gen2Layout::TYPE_DRAGON,
    Gen2Layout::TYPE_DARK,    Gen2Layout::TYPE_STEEL,
};
// An effect less 50 is the index, so the table needs 66 - 50 + 1 = 17 entries in the order of the
// effects. Effect 58, for example, reads entry 8, fire.
static_assert(std::size(BOOSTED_TYPES) == LAST_TYPE_BOOST - FIRST_TYPE_BOOST + 1);

/// From HEAL_POISON on.
constexpr int HEALED_STATUSES[] = {Gen2Status::POISON,     Gen2Status::FREEZE,    Gen2Status::BURN,
                                   Gen2Status::SLEEP_MASK, Gen2Status::PARALYSIS, Gen2Status::ANY};

} // namespace

int effect_of(const GameData& data, int item) {
    return item > 0 ? data.items().item(item).effect : NONE;
}

int parameter_of(const GameData& data, int item) {
    return item > 0 ? std::max(data.items().item(item).parameter, 0) : 0;
}

bool fires(const GameData& data, int item, int effect, Random& random) {
    // The effect is compared first, so an item with another effect uses up no random number and
    // later draws stay as they were. A parameter of 30 fires on bytes 0 to 29, one of 0 on none.
    return effect_of(data, item) == effect && random.byte() < parameter_of(data, item);
}

bool heals_status(int effect, int status) {
    // HEAL_CONFUSION, 16, lies one past the table and cures no status; the range check keeps it
    // from being used as an index.
    return effect >= HEAL_POISON && effect <= HEAL_STATUS &&
           Gen2Status::has(status, HEALED_STATUSES[effect - HEAL_POISON]);
}

bool heals_confusion(int effect) {
    return effect == HEAL_CONFUSION || effect == HEAL_STATUS;
}

bool wants_hp_berry(int hp, int max_hp) {
    // Doubling HP avoids rounding the half: 12 of 25 counts as below half, since 24 < 25.
    return hp * 2 < max_hp;
}

int leftovers_healing(int max_hp) {
    return std::max(max_hp / 16, 1);
}

int restored_pp(int move) {
    return move == Gen2Layout::SKETCH_MOVE ? 1 : 5;
}

bool boosts_type(int effect, int move_type) {
    return effect >= FIRST_TYPE_BOOST && effect <= LAST_TYPE_BOOST &&
           BOOSTED_TYPES[effect - FIRST_TYPE_BOOST] == move_type;
}

int apply_type_boost(int damage, int percent) {
    // Multiplies before dividing, so only the final result is rounded down: 7 damage with 10
    // percent is 770 / 100 = 7, and 50 becomes 55.
    return damage * (100 + percent) / 100;
}

bool doubles_attack(int species, int item, bool physical) {
    return physical ? item == THICK_CLUB && (species == SKULLIT || species == BONRATH)
                    : item == LIGHT_BALL && species == ZUMBREL;
}

bool boosts_defence(int species, int item) {
    return species == MORVIP && item == METAL_POWDER;
}

int metal_powder_defence(int defence) {
    return defence * 3 / 2;
}

bool is_mail(int item) {
    return is_one_of(item, Gen2Layout::MAIL_ITEMS);
}

} // namespace tavrel::Gen2HeldItem
