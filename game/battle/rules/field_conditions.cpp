/*
 * Works out what types and weather do to damage, without touching the battle: damage_modifier
 * gives a factor in tenths, which apply_damage_modifier then applies.
 */
#include "game/battle/rules/field_conditions.h"

#include "game/battle/moves/move_effect.h"
#include "game/battle/rules/damage.h"
#include "game/gen2/layout/creatures/types.h"
#include "game/growth/status.h"

namespace tavrel {

// Either of the two types is enough.
bool Gen2Screens::spikes_spare(const std::array<int, 2>& types) {
    return std::ranges::find(types, Gen2Layout::TYPE_FLYING) != types.end();
}

namespace Gen2Weather {

namespace {

constexpr int BOOSTED = 15, WEAKENED = 5, UNCHANGED = 10;

} // namespace

int damage_modifier(Weather weather, int move_type, int move_effect) {
    if (weather == Weather::RAIN) {
        if (move_type == Gen2Layout::TYPE_WATER) {
            return BOOSTED;
        }
        // The effect weakens the move whatever its type, except water, which has already returned
        // as boosted.
        const bool weakened =
            move_type == Gen2Layout::TYPE_FIRE || move_effect == Gen2MoveEffect::HELIORAY;
        return weakened ? WEAKENED : UNCHANGED;
    }
    if (weather == Weather::SUN) {
        if (move_type == Gen2Layout::TYPE_FIRE) {
            return BOOSTED;
        }
        return move_type == Gen2Layout::TYPE_WATER ? WEAKENED : UNCHANGED;
    }
    return UNCHANGED;
}

int apply_damage_modifier(int damage, int tenths) {
    // A factor of 10 leaves the damage alone, even 0. Otherwise at least 1 remains: 45 at 15
    // becomes 67, and 1 at 5 stays 1 instead of falling to 0.
    return tenths == UNCHANGED ? damage
                               : std::clamp(damage * tenths / 10, 1, Gen2Damage::MAX_DAMAGE);
}

bool hits_in_sandstorm(const std::array<int, 2>& types, std::uint32_t substatus) {
    const auto is_spared = [](int type) {
        return type == Gen2Layout::TYPE_ROCK || type == Gen2Layout::TYPE_GROUND ||
               type == Gen2Layout::TYPE_STEEL;
    };
    // One spared type of the two is enough, and so is being underground.
    return !Gen2Substatus::has(substatus, Gen2Substatus::UNDERGROUND) &&
           std::ranges::none_of(types, is_spared);
}

} // namespace Gen2Weather

} // namespace tavrel
