#include "game/world/state/battle_tower.h"

#include "game/core/stored_form.h"
#include "game/gen2/layout/creatures/battle_tower.h"

namespace tavrel {

namespace {

static_assert(Gen2BattleTower::STREAK_LENGTH == Gen2Layout::BATTLETOWER_STREAK_LENGTH &&
              Gen2BattleTower::PARTY_LENGTH == Gen2Layout::BATTLETOWER_PARTY_LENGTH &&
              Gen2BattleTower::LEVEL_GROUPS == Gen2Layout::BATTLETOWER_LEVEL_GROUPS);

/// The stored form, for reading and writing.
template <typename Tower, typename Visitor>
void each_stored(Tower& tower, Visitor&& visit) {
    visit("challenge_state", tower.challenge_state);
    visit("beaten", tower.beaten);
    visit("level_group", tower.level_group);
    visit("chosen_group", tower.chosen_group);
    visit("trainers", tower.trainers);
    visit("save_file_flags", tower.save_file_flags);
    visit("bc_ball_flag", tower.bc_ball_flag);
    visit("reward", tower.reward);
    visit("previous_mons", tower.previous_mons);
    visit("earlier_mons", tower.earlier_mons);
}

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

Record Gen2BattleTower::to_record() const {
    Record row;
    each_stored(*this, StoredWriter{row});
    return row;
}

Gen2BattleTower Gen2BattleTower::from_record(const Value& stored) {
    Gen2BattleTower tower;
    each_stored(tower, StoredReader{as_record(stored)});
    return tower;
}

} // namespace tavrel
