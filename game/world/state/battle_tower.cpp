/*
 * Settles the challenge state around saving and loading: RECEIVED_REWARD becomes NO_CHALLENGE on
 * saving and WON_CHALLENGE on loading, and every other state stays as it is.
 */
#include "game/world/state/battle_tower.h"

#include "game/gen2/layout/creatures/battle_tower.h"

namespace tavrel {

namespace {

static_assert(Gen2BattleTower::STREAK_LENGTH == Gen2Layout::BATTLETOWER_STREAK_LENGTH &&
              Gen2BattleTower::PARTY_LENGTH == Gen2Layout::BATTLETOWER_PARTY_LENGTH &&
              Gen2BattleTower::LEVEL_GROUPS == Gen2Layout::BATTLETOWER_LEVEL_GROUPS);

} // namespace

void Gen2BattleTower::on_save() {
    if (challenge_state == RECEIVED_REWARD) {
        challenge_state = NO_CHALLENGE;
    }
}

void Gen2BattleTower::on_load() {
    if (challenge_state == RECEIVED_REWARD) {
        challenge_state = WON_CHALLENGE;
    }
}

} // namespace tavrel
