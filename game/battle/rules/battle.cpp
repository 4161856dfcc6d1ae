/*
 * Holds the state that the battle rules share and the small operations that keep it consistent:
 * setting up both sides, badges and the enemy trainer, deciding whether and how the battle has
 * ended, and remembering damage and moves for later effects. A battle is made through create(),
 * which refuses a wiped party; the constructor then picks the active battlers, on which nearly
 * everything else depends. The ending is not stored as one flag but worked out on each call from
 * fleeing, a forced exit and the parties' health. Events are built or stamped here from the
 * current state, so they show the battle as it is at that moment.
 */
#include "game/battle/rules/battle.h"

#include "game/battle/moves/move_habits.h"
#include "game/battle/rules/battle_habits.h"
#include "game/battle/rules/damage.h"
#include "game/core/numbers.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/game_data.h"
#include "game/gen2/layout/creatures/glyvane.h"
#include "game/growth/growth_habits.h"
#include "game/growth/happiness.h"
#include "game/world/state/state_habits.h"

namespace tavrel {

namespace {

using Gen2Damage::MAX_DAMAGE;

constexpr int DURNHOLT_GYM_LEADERS[] = {17, 18, 19, 21, 26, 35, 46, 64};
constexpr int QUESSALY_GYM_LEADERS[] = {1, 2, 3, 4, 5, 6, 7, 8, 11, 13, 14, 15, 16, 63};
constexpr std::size_t MAX_USED_MOVES = 4;
constexpr int FUTURE_SIGHT_COUNT = 4;

// One instance serves all battles started without hooks and lives until the program ends, so the
// reference kept in a battle stays valid.
BattleHooks& no_mods() {
    static BattleHooks NEUTRAL;
    return NEUTRAL;
}

bool shows_annotations(BattleEventType type) {
    switch (type) {
        case BattleEventType::STAT_CHANGED:
        case BattleEventType::STAGES_CLEARED:
        case BattleEventType::STAGES_COPIED:
        case BattleEventType::SENT_OUT:
        case BattleEventType::TRANSFORMED:
        case BattleEventType::TYPE_CHANGED:
        case BattleEventType::IDENTIFIED_SET:
        case BattleEventType::WEATHER_STARTED:
        case BattleEventType::WEATHER_CONTINUES:
        case BattleEventType::WEATHER_ENDED:
            return true;
        default:
            return false;
    }
}

bool shows_statuses(BattleEventType type) {
    switch (type) {
        case BattleEventType::SENT_OUT:
        case BattleEventType::STATUS_INFLICTED:
        case BattleEventType::WOKE_UP:
        case BattleEventType::THAWED:
        case BattleEventType::CANNOT_MOVE:
        case BattleEventType::RESTED:
        case BattleEventType::WENT_TO_SLEEP:
        case BattleEventType::STAGES_CLEARED:
        case BattleEventType::RECOVERED_USING_ITEM:
        case BattleEventType::TRAINER_USED_ITEM:
            return true;
        default:
            return false;
    }
}

} // namespace

bool BattleType::always_escapes(int type) {
    return type == DEBUG || type == CONTEST || type == SAFARI;
}

bool BattleType::never_escapes(int type) {
    return type == TRAP || type == THYRWEN || type == FORCESHINY || type == HALDRITH;
}

bool is_durnholt_gym_leader(int trainer_class) {
    return is_one_of(trainer_class, DURNHOLT_GYM_LEADERS);
}

bool is_quessaly_gym_leader(int trainer_class) {
    return is_one_of(trainer_class, QUESSALY_GYM_LEADERS);
}

int glyvane_form_of(const BattleMon& mon) {
    return mon.persistent_species() == Gen2Layout::GLYVANE_SPECIES
               ? Gen2Stats::glyvane_letter(mon.persistent_dvs())
               : 0;
}

Battle::Battle(const GameData& data, Random& random, BattleStart setup)
    : data(data),
      random(random),
      rules(std::move(setup.rules)),
      hooks(setup.hooks != nullptr ? *setup.hooks : no_mods()),
      growth(GrowthHabits::of(data)),
      habits(BattleHabits::of(data)),
      move_habits(MoveHabits::of(data)),
      quenloe(data.is_quenloe_profile()),
      is_trainer_battle(setup.is_trainer_battle),
      sides_{BattleSide(std::move(setup.player)), BattleSide(std::move(setup.enemy))} {
    // This comes first because mon() goes through the active index, and the participants, badge
    // boosts and stat loading below all use it. create() has already made sure that each party has
    // somebody to pick.
    for (BattleSide& side : sides_) {
        side.party.active = side.party.first_healthy();
    }
    participants.begin_with(party(Side::PLAYER).active);
    set_player_badges(setup.player_badges);
    if (growth.changed_stats_are_kept) {
        enemy().gen1_load_stats(0);
    }
    enemy_hp_at_switch = enemy().hp;
}

std::unique_ptr<Battle> Battle::create(const GameData& data, Random& random, BattleStart setup) {
    // Checked before the setup is moved, since the constructor takes the parties out of it.
    if (setup.player.is_wiped() || setup.enemy.is_wiped()) {
        return nullptr;
    }
    // std::make_unique could not reach the private constructor.
    return std::unique_ptr<Battle>(new Battle(data, random, std::move(setup)));
}

void Battle::set_player_badges(int badges) {
    // Only the low 16 bits are kept, and the boosts are applied again at once so that the active
    // battler matches the new badges.
    player_badges_ = badges & 0xFFFF;
    apply_badge_boosts();
}

int Battle::helpful_badges() const {
    // Shifts away the badges below the first one that counts: with a first badge of 8, 0x0300
    // becomes 3.
    return player_badges_ >> StateHabits::of(data).first_badge;
}

void Battle::apply_badge_boosts() {
    player().set_badge_boosts(helpful_badges());
}

// Items and reward are reset first, so a second call replaces them, but the happiness change for a
// gym battle is applied again each time. The parties must already be in place, because the prize
// depends on the enemy's.
void Battle::init_enemy_trainer(int trainer_class, bool rewarded) {
    enemy_items.clear();
    battle_reward = 0;
    // Negative classes become 0, which means wild and ends the setup here with no items or prize.
    enemy_trainer_class = std::max(trainer_class, 0);
    if (enemy_trainer_class == 0) {
        return;
    }
    const TrainerAttributes& attributes =
        data.trainers().trainer_class(enemy_trainer_class).attributes;
    for (const int item : {attributes.item1, attributes.item2}) {
        if (item != 0) {
            enemy_items.push_back(item);
        }
    }
    if (rewarded && attributes.base_reward > 0) {
        // The level is that of the last member of the enemy party, not of the strongest or the
        // active one.
        const int prize = attributes.base_reward * party(Side::ENEMY).mons().back().level;
        // With a largest prize the amount is capped; without one it wraps at 16 bits, so 70000
        // would become 4464.
        battle_reward =
            habits.largest_prize > 0 ? std::min(prize, habits.largest_prize) : prize & 0xFFFF;
    }
    if (habits.gym_battles_please &&
        (is_durnholt_gym_leader(trainer_class) || is_quessaly_gym_leader(trainer_class))) {
        for (BattleMon& mon : party(Side::PLAYER).mons()) {
            if (!mon.is_fainted()) {
                mon.happiness = change_happiness(data, mon.happiness, HappinessChange::GYM_BATTLE);
            }
        }
    }
}

bool Battle::is_over() const {
    return fled || was_forced_out() || party(Side::PLAYER).is_wiped() ||
           party(Side::ENEMY).is_wiped();
}

// Fleeing and forced exits count as draws even if a party is wiped. Two wiped parties are a draw
// only in link battles where the habits allow it.
bool Battle::is_draw() const {
    return fled || was_forced_out() ||
           (habits.link_battles_can_be_drawn && is_link_battle && party(Side::PLAYER).is_wiped() &&
            party(Side::ENEMY).is_wiped());
}

Side Battle::winner() const {
    if (!is_over() || is_draw()) {
        return Side::NONE;
    }
    // The player's party is tested first, so when both are wiped and it is no draw, the enemy
    // wins.
    return party(Side::PLAYER).is_wiped() ? Side::ENEMY : Side::PLAYER;
}

std::optional<int> Battle::gen1_battle_result() const {
    if (!habits.results_are_numbered) {
        return std::nullopt;
    }
    // Fleeing outranks a wiped party, and a wiped party outranks the result left by the last
    // faint.
    if (fled) {
        return 2;
    }
    return party(Side::PLAYER).is_wiped() ? 1 : gen1_result;
}

void Battle::force_out(Side which) {
    // is_over() includes an earlier forced exit, which is what keeps the first side recorded. A
    // battle that ended by fleeing or a wipe is left alone too.
    if (!is_over()) {
        forced_out_side = which;
    }
}

int Battle::gen1_trapping_move(Side which) const {
    // The move is stored on the battler being held, so the holder's answer is read from its
    // opponent.
    return habits.binding_holds_the_foe ? mon(opponent_of(which)).trapping_move : 0;
}

void Battle::let_go(Side which) {
    if (gen1_trapping_move(which) != 0) {
        BattleMon& held = mon(opponent_of(which));
        // Turns and move are cleared together, so that the held battler keeps no half of the hold.
        held.trapped_turns = held.trapping_move = 0;
    }
}

void Battle::reset_damage_taken() {
    for (BattleSide& side : sides_) {
        side.damage_taken = {};
    }
}

// Damage adds up over the hits of a turn until reset_damage_taken(), while source, move and effect
// are overwritten by the latest hit. Zero or negative amounts and unknown sides leave the record
// untouched.
void Battle::record_damage_taken(Side target, Side source, int move, int effect, int amount) {
    if (amount <= 0 || target == Side::NONE || source == Side::NONE) {
        return;
    }
    DamageTaken& taken = side(target).damage_taken;
    taken = {std::min(taken.damage + amount, MAX_DAMAGE), source, move, effect};
    BattleMon& hit = mon(target);
    // Bide keeps its own total on the battler, which the reset of the side's record does not
    // clear.
    if (!habits.one_damage_for_both && hit.has(Gen2Substatus::BIDE)) {
        hit.bide_damage = std::min(hit.bide_damage + amount, MAX_DAMAGE);
    }
}

bool Battle::schedule_future_sight(Side which, int damage, int move) {
    // A pending strike is not replaced: its count stays above 0 until it is taken or has run down.
    if (which == Side::NONE || side(which).future_sight.count > 0) {
        return false;
    }
    side(which).future_sight = {FUTURE_SIGHT_COUNT, std::clamp(damage, 0, MAX_DAMAGE), move};
    return true;
}

int Battle::take_future_sight_damage(Side which) {
    // Clearing the count lets a new strike be scheduled; the damage stays stored and can still be
    // returned.
    side(which).future_sight.count = 0;
    return side(which).future_sight.damage;
}

void Battle::record_used_move(Side which, int move) {
    // A repeated move keeps its old place rather than becoming the newest. After 1, 2, 3, 4, using
    // 1 again changes nothing, and then using 5 drops 1 and leaves 2, 3, 4, 5.
    if (which != Side::PLAYER || move == 0 ||
        std::ranges::find(player_used_moves, move) != player_used_moves.end()) {
        return;
    }
    player_used_moves.push_back(move);
    if (player_used_moves.size() > MAX_USED_MOVES) {
        player_used_moves.erase(player_used_moves.begin());
    }
}

AnnotationState Battle::annotation_state() const {
    const BattleMon& foe = mon(Side::ENEMY);
    return {mon(Side::PLAYER).stages,
            foe.stages,
            foe.types(),
            Gen2Substatus::has(foe.substatus, Gen2Substatus::IDENTIFIED),
            weather,
            weather_turns};
}

// Copies the stages, types, weather and statuses as they are now, so an event must be stamped
// after its change has been made and before the next one. Events of other types pass through
// unchanged.
BattleEvent Battle::stamped(BattleEvent event) const {
    if (shows_annotations(event.type)) {
        event.annotation_state = annotation_state();
    }
    if (shows_statuses(event.type)) {
        event.statuses = {mon(Side::PLAYER).status, mon(Side::ENEMY).status};
    }
    return event;
}

BattleEvent Battle::hp_bar(Side which, bool snap) const {
    const BattleMon& shown = mon(which);
    return {.type = BattleEventType::HP_BAR,
            .side = which,
            .hp = shown.hp,
            .max_hp = shown.max_hp(),
            .snap = snap};
}

PerSide<bool> Battle::off_field() const {
    const auto is_off = [this](Side which) { return mon(which).is_hidden(); };
    return {is_off(Side::PLAYER), is_off(Side::ENEMY)};
}

} // namespace tavrel
