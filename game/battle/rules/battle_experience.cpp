/*
 * Pays the player's party for defeated, caught or conceded enemies and appends what happens to a
 * list of battle events. Award works out the shares for the current enemy, give_experience applies
 * one share to one member, and raise_levels and teach follow when it reaches a new level. Besides
 * the members themselves they update state of the battle: the participants, the party log, the
 * move offers and the members that may evolve. An Award reads battle.enemy() when it is built, so
 * the defeated battler must still be the current one then.
 */
#include "game/battle/rules/battle_experience.h"

#include "game/battle/rules/battle_habits.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/growth/experience.h"
#include "game/growth/happiness.h"
#include "game/growth/item_roles.h"

namespace tavrel {

namespace {

using Gen2Experience::MAX_EXP;
using Gen2Experience::Yield;

constexpr int LUCKY_EGG = 126;

/// How an award came about.
struct Share {
    bool exp_share = false; ///< through an item that shares
    bool bystander = false; ///< a mod's gift to those who did nothing
};

// Returns indexes into the party in ascending order, not the members themselves.
std::vector<int> living_members(const Party& party) {
    std::vector<int> living;
    for (int index = 0; index < party.size(); ++index) {
        if (!party[index].is_fainted()) {
            living.push_back(index);
        }
    }
    return living;
}

/// Living members that get a part without fighting.
std::vector<int> share_holders(const Battle& battle) {
    const Party& party = battle.party(Side::PLAYER);
    std::vector<int> holders = living_members(party);
    // Where the bag does the sharing, the test ignores the index: all living members are holders
    // or none is. Otherwise the held item of each member decides.
    std::erase_if(holders, [&](int index) {
        return battle.habits.experience_is_shared_by_bag
                   ? !battle.exp_all_in_bag
                   : !shares_experience(battle.data, party[index].item);
    });
    return holders;
}

bool is_traded(const Battle& battle, const BattleMon& mon) {
    // A negative id on either side means that the owner is not known, and then the member does not
    // count as traded.
    return mon.ot_id >= 0 && battle.player_id >= 0 && mon.ot_id != battle.player_id;
}

/// Awards after what mods make of them; whoever earns something keeps at least one point.
int scaled(int award, double factor) {
    // An award of 0 stays 0 here, since the clamp below would raise it to 1. With a factor of 0.1
    // an award of 3 becomes 0.3 and is lifted to 1; with a factor of 10 it becomes 30.
    if (factor == 1.0 || award <= 0) {
        return award;
    }
    return static_cast<int>(std::clamp(award * factor, 1.0, static_cast<double>(MAX_EXP)));
}

double held_within(double value, double low, double high, double neutral) {
    // A factor that is NaN or infinite becomes the neutral value, while a finite one is moved to
    // the nearer bound: 25 with bounds of 0.1 and 10 gives 10.
    return std::isfinite(value) ? std::clamp(value, low, high) : neutral;
}

void teach(Battle& battle, BattleMon& mon, int index, int level, int move, BattleEvents& events) {
    // Compares with the persistent moves, so a move that the member has for good is neither
    // learned twice nor offered.
    const auto known = mon.persistent_moves();
    if (std::ranges::find(known, move) != known.end()) {
        return;
    }
    BattleEvent event{.type = BattleEventType::MOVE_LEARNED,
                      .side = Side::PLAYER,
                      .index = index,
                      .species = mon.species,
                      .name = mon.display_name(),
                      .move = move};
    // If learn_move refuses, the same event is turned into an offer, and the move is queued in
    // move_offers with the level that brought it. A learned move is expected at the end of the
    // list, hence the slot.
    if (mon.learn_move(move)) {
        event.slot = static_cast<int>(mon.moves.size()) - 1;
        battle.party_log.learned.push_back({index, move});
    } else {
        event.type = BattleEventType::MOVE_OFFERED;
        event.level = level;
        battle.move_offers.push_back({index, move, level});
    }
    events.push_back(std::move(event));
}

/// Takes a member to the level that its experience reaches, and teaches what it learns there.
void raise_levels(Battle& battle, BattleMon& mon, int index, BattleEvents& events) {
    const int start = mon.level;
    const int target = mon.level_for_exp();
    const bool at_once = battle.habits.levels_are_gained_at_once;
    // The active member tells each level separately unless the habit forbids it. From 10 to 13 it
    // gives three events, 10 to 11, 11 to 12 and 12 to 13; a benched member gives a single one
    // from 10 to 13.
    const bool one_by_one = !at_once && index == battle.party(Side::PLAYER).active;
    while (mon.level < target) {
        // The old level and stats must be copied before level_up changes them.
        BattleEvent grew{.type = BattleEventType::GREW_LEVEL,
                         .side = Side::PLAYER,
                         .index = index,
                         .species = mon.species,
                         .name = mon.display_name(),
                         .old_level = mon.level,
                         .old_stats = mon.stats};
        const int stop = one_by_one ? mon.level + 1 : target;
        while (mon.level < stop) {
            mon.level_up();
        }
        grew.new_level = mon.level;
        grew.new_stats = mon.stats;
        events.push_back(std::move(grew));
    }
    // Moves come after all the level events. From 10 to 13 the levels 11, 12 and 13 are looked up,
    // or just 13 when levels are gained at once. If no level was gained, start + 1 lies above the
    // member's level and the loop does not run.
    for (int level = at_once ? std::max(mon.level, start + 1) : start + 1; level <= mon.level;
         ++level) {
        for (const int move : battle.data.creatures().moves_learned_at(mon.species, level)) {
            teach(battle, mon, index, level, move, events);
        }
    }
}

void give_experience(Battle& battle, int index, int award, const StatExp& gains, Share share,
                     BattleEvents& events) {
    BattleMon& mon = battle.party(Side::PLAYER)[index];
    // Comes before the event, which tells the new total in exp.
    mon.gain_exp(award);
    events.push_back({.type = BattleEventType::EXP_GAINED,
                      .side = Side::PLAYER,
                      .index = index,
                      .species = mon.species,
                      .name = mon.display_name(),
                      .amount = award,
                      .exp = mon.exp,
                      .exp_share = share.exp_share,
                      .bystander = share.bystander,
                      .boosted = is_traded(battle, mon)});
    // A member whose vellrus is not 0 adds the stat experience twice.
    for (int times = mon.vellrus != 0 ? 2 : 1; times > 0; --times) {
        mon.gain_stat_exp(gains);
    }
    events.push_back({.type = BattleEventType::STAT_EXP_GAINED,
                      .side = Side::PLAYER,
                      .index = index,
                      .gains = gains});
    if (mon.level >= mon.level_for_exp()) {
        return;
    }
    // The log's size before and after shows whether a move was really learned; a move that was
    // merely offered does not change the moves used in battle.
    const std::size_t learned = battle.party_log.learned.size();
    mon.with_own_record([&] { raise_levels(battle, mon, index, events); });
    if (battle.party_log.learned.size() > learned) {
        adopt_learned_moves(battle, index);
    }
    if (index == battle.party(Side::PLAYER).active) {
        mon.hold_stats(HeldStats::LEVEL_UP);
    }
    // From here on things happen once per award, however many levels it brought: one entry in grew
    // and one change of happiness.
    battle.party_log.grew.push_back(index);
    mon.happiness =
        change_happiness(battle.data, mon.happiness,
                         level_up_happiness(battle.data, mon.caught_location, battle.landmark));
    // A member can grow several times in a battle but is listed here once.
    if (std::ranges::find(battle.evolvable, index) == battle.evolvable.end()) {
        battle.evolvable.push_back(index);
    }
}

/// One defeated battler's experience on its way to the party.
class Award {
public:
    Award(Battle& battle, BattleEvents& events)
        : battle_(battle),
          events_(events),
          defeated_(battle.enemy()),
          scale_(held_within(battle.hooks.experience_scale(), 0.1, 10.0, 1.0)) {}

    void hand_out() {
        const ExperienceContext context{battle_.participants.indexes(), share_holders(battle_),
                                        living_members(battle_.party(Side::PLAYER)),
                                        battle_.is_trainer_battle};
        const double bystander_share =
            held_within(battle_.hooks.experience_bystander_share(context), 0.0, 1.0, 0.0);
        // With a bystander share above 0 the fighters' block is not halved, even if there are
        // holders.
        const bool halved = !context.exp_share_holders.empty() && bystander_share <= 0.0;
        const Yield all{defeated_.base_stat_exp_shape(), defeated_.base_exp()};
        const Yield fought = Gen2Experience::shared_block(
            all, halved, static_cast<int>(context.participants.size()));

        // A member that fought and also holds a share is paid twice, with an event for each.
        give(context.participants, fought, {});
        if (battle_.habits.experience_is_shared_by_bag) {
            if (battle_.exp_all_in_bag) {
                // Fainted members count here although they get nothing: with two of six fainted, 6
                // is passed to shared_block and four members are paid.
                const int everybody = battle_.party(Side::PLAYER).size();
                give(context.living, Gen2Experience::shared_block(fought, false, everybody),
                     {.exp_share = true});
            }
        } else {
            const int holders = static_cast<int>(context.exp_share_holders.size());
            // Starts again from the whole yield, whereas sharing by bag above divides what the
            // fighters' block came to.
            give(context.exp_share_holders, Gen2Experience::shared_block(all, halved, holders),
                 {.exp_share = true});
        }
        if (!context.participants.empty()) {
            give_bystanders(context, fought, bystander_share);
        }
        // Has to come last, because the shares above depend on who took part against this enemy.
        battle_.participants.begin_with(battle_.party(Side::PLAYER).active);
    }

private:
    int award_of(const Yield& yield, Gen2Experience::AwardBonuses bonuses) const {
        bonuses.trainer_battle = battle_.is_trainer_battle;
        return scaled(Gen2Experience::award_for(defeated_.level, yield.base_exp, bonuses), scale_);
    }

    void give(const std::vector<int>& recipients, const Yield& yield, Share share) {
        for (const int index : recipients) {
            const BattleMon& mon = battle_.party(Side::PLAYER)[index];
            // Participants are not filtered for living members beforehand, so the check is made
            // here.
            if (!mon.is_fainted()) {
                const int award = award_of(
                    yield, {.traded = is_traded(battle_, mon),
                            .lucky_egg = battle_.habits.held_items_work && mon.item == LUCKY_EGG});
                give_experience(battle_, index, award, yield.stats, share, events_);
            }
        }
    }

    void give_bystanders(const ExperienceContext& context, const Yield& fought, double share) {
        // Worked out without the bonuses for traded members and held items; those of a trainer
        // battle and the mods' scale still apply.
        const int plain = award_of(fought, {});
        if (share <= 0.0 || plain <= 0) {
            return;
        }
        const auto is_in = [](const std::vector<int>& indexes, int index) {
            return std::ranges::find(indexes, index) != indexes.end();
        };
        for (const int index : context.living) {
            if (!is_in(context.participants, index) && !is_in(context.exp_share_holders, index)) {
                // The fraction is cut off, but at least 1 is paid: 45 at a share of 0.5 gives 22,
                // and 1 gives 1. The stat experience is not reduced by the share.
                give_experience(battle_, index, std::max(static_cast<int>(plain * share), 1),
                                fought.stats, {.bystander = true}, events_);
            }
        }
    }

    Battle& battle_;
    BattleEvents& events_;
    const BattleMon& defeated_;
    double scale_;
};

/// Some keep their fanfare for when somebody gets something.
bool nobody_gains(const Battle& battle) {
    // Money from Pay Day or any member with a share counts as a gain, whatever became of the
    // fighters.
    if (!battle.habits.fanfare_waits_for_gains || battle.pay_day_money > 0 ||
        !share_holders(battle).empty()) {
        return false;
    }
    return std::ranges::all_of(battle.participants.indexes(), [&](int index) {
        return battle.party(Side::PLAYER)[index].is_fainted();
    });
}

} // namespace

void adopt_learned_moves(Battle& battle, int index) {
    BattleMon& mon = battle.party(Side::PLAYER)[index];
    // A benched member needs nothing, and a transformed one keeps its copied moves unless the
    // habit says otherwise.
    if (index == battle.party(Side::PLAYER).active &&
        (battle.habits.transformed_learn_at_once || !mon.is_transformed())) {
        mon.adopt_persistent_moves();
    }
}

std::size_t award_experience(Battle& battle, BattleEvents& events, std::size_t since) {
    // Fixed before the loop, so events that the awards append are not scanned. The returned size
    // can serve as the next since.
    const std::size_t end = events.size();
    if (battle.is_link_battle || battle.in_battle_tower) {
        return end;
    }
    for (std::size_t i = since; i < end; ++i) {
        if (events[i].type != BattleEventType::FAINTED) {
            continue;
        }
        const Side side = events[i].side;
        const bool pursuit = events[i].pursuit;
        if (side == Side::PLAYER) {
            // In a pursuit the event names the member that fell, which need not be the active one.
            battle.participants.leave(pursuit ? events[i].index
                                              : battle.party(Side::PLAYER).active);
        }
        if (side != Side::ENEMY || pursuit) {
            continue;
        }
        // Stands before the award, because nobody_gains looks at the participants and hand_out
        // resets them at its end.
        if (!battle.is_trainer_battle && !battle.party(Side::PLAYER).is_wiped()) {
            events.push_back(
                {.type = BattleEventType::VICTORY_MUSIC, .silent = nobody_gains(battle)});
        }
        Award(battle, events).hand_out();
        if (const int frames = battle.habits.foe_faint_frames; frames > 0) {
            events.push_back({.type = BattleEventType::DELAY, .frames = frames});
        }
    }
    return events.size();
}

BattleEvents award_capture_experience(Battle& battle) {
    BattleEvents events;
    // Pays as for a defeated enemy, but without the music and the delay that award_experience
    // adds.
    Award(battle, events).hand_out();
    return events;
}

BattleEvents award_win_experience(Battle& battle) {
    BattleEvents events;
    Party& enemies = battle.party(Side::ENEMY);
    for (int index = 0; index < enemies.size(); ++index) {
        if (!enemies[index].is_fainted()) {
            enemies[index].hp = 0;
            // The enemy must be made active before its Award is built. After the first one the
            // participants start again with the player's active member, so later enemies are paid
            // on that basis.
            enemies.active = index;
            Award(battle, events).hand_out();
        }
    }
    return events;
}

} // namespace tavrel
