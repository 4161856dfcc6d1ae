/*
 * Records a faint as an event and applies what follows from it: gen1_result, the end of the
 * opponent's loop and, for the player's battler, the cost in happiness. note_faint passes the
 * player's side on to charge_faint, which marks the party place so that a repeated call costs
 * nothing.
 */
#include "game/battle/rules/fainting.h"

#include "game/battle/rules/battle.h"
#include "game/growth/happiness.h"

namespace tavrel {

namespace {

constexpr int STRONG_FOE_LEVELS = 30;

/// Once for each faint in the battle; a revived battler can faint again.
void charge_faint(Battle& battle) {
    const int index = battle.party(Side::PLAYER).active;
    BattleMon& mon = battle.player();
    if (!mon.is_fainted() || battle.faint_charged[static_cast<std::size_t>(index)]) {
        return;
    }
    battle.faint_charged.set(static_cast<std::size_t>(index));
    mon.status = Gen2Status::NONE;
    const int foe_level = battle.enemy().level;
    battle.party_log.faints.push_back({index, mon.level, foe_level});
    // At level 20, a foe of level 50 counts as strong and one of 49 does not.
    mon.happiness = change_happiness(battle.data, mon.happiness,
                                     foe_level >= mon.level + STRONG_FOE_LEVELS
                                         ? HappinessChange::BEATEN_BY_STRONG_FOE
                                         : HappinessChange::FAINTED);
}

} // namespace

void note_faint(Battle& battle, Side side, BattleEvents& events) {
    BattleEvent fainted{.type = BattleEventType::FAINTED, .side = side};
    // A pursued battler gets an event with its party index, and nothing below is applied.
    if (battle.pursued == side) {
        fainted.index = battle.party(side).active;
        fainted.pursuit = true;
        events.push_back(std::move(fainted));
        return;
    }
    events.push_back(std::move(fainted));
    // With both down, the result becomes 0 if the player has anyone left, and otherwise stays as
    // it was.
    if (battle.player().is_fainted() && !battle.enemy().is_fainted()) {
        battle.gen1_result = 1;
    } else if (battle.enemy().is_fainted() && !battle.party(Side::PLAYER).is_wiped()) {
        battle.gen1_result = 0;
    }
    battle.mon(opponent_of(side)).clear(Gen2Substatus::IN_LOOP);
    if (side == Side::PLAYER) {
        charge_faint(battle);
    }
}

} // namespace tavrel
