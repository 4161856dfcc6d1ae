/*
 * Checks a party against the tower's entry rules, draws opponents with their teams, and answers
 * the numbered requests of the tower's scripts. The state lies in Gen2BattleTower, which the
 * caller owns: load_opponent notes trainers and species there so that later draws can avoid them,
 * and act reads and writes its flags, level group and reward. act also turns the member index that
 * level_check or ubers_check finds into an answer for the script. Resetting the data through act
 * comes before a new streak, since it frees the trainers met and sets the count of beaten ones to
 * 0.
 */
#include "game/world/rules/tower_rules.h"

#include <algorithm>

#include "game/core/random.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/game_data.h"
#include "game/gen2/layout/creatures/battle_tower.h"
#include "game/world/rules/pack/pack_rules.h"
#include "game/world/state/battle_tower.h"

namespace tavrel::TowerRules {

namespace {

constexpr int TRAINERS = Gen2Layout::BATTLETOWER_NUM_UNIQUE_TRAINERS,
              MONS_PER_GROUP = Gen2Layout::BATTLETOWER_NUM_UNIQUE_MON, TRIES = 256;
// REWARD_FULL_PACK is answered in place of the reward's item number when the pocket has no room
// for REWARD_QUANTITY more.
constexpr int REWARD_QUANTITY = 5, REWARD_FULL_PACK = 18;

/// The first index that chance gives and that is free; else the first free one, -1 for none.
template <typename Free>
int draw_free(Random& random, int mask, int count, Free&& free) {
    for (int i = 0; i < TRIES; ++i) {
        // The mask keeps the low bits, so mask 31 gives 0 to 31. A value at or above count is
        // drawn again, not folded back, which would favour the low indices.
        const int drawn = static_cast<int>(random.draw()) & mask;
        if (drawn < count && free(drawn)) {
            return drawn;
        }
    }
    // Bad luck must not hang the game, so after TRIES misses the indices are tried in order. On
    // both ways out, free was last called with the index returned; draw_team relies on that.
    for (int i = 0; i < count; ++i) {
        if (free(i)) {
            return i;
        }
    }
    return -1;
}

// Compares each pair once. Eggs and a value of 0 don't count, so three members without an item
// don't hold the same one.
template <typename Field>
bool repeats(const PartySummary& party, Field PartySummary::Member::*field) {
    for (int a = 0; a < party.count(); ++a) {
        for (int b = 0; b < a; ++b) {
            const auto& one = party.members[a];
            const auto& other = party.members[b];
            if (!one.egg && !other.egg && one.*field != 0 && one.*field == other.*field) {
                return true;
            }
        }
    }
    return false;
}

// The species that ubers_check holds to a least level. Both ends of the range belong to it: 249,
// 250 and 251.
bool is_uber(int species) {
    return species == 150 || species == 151 || (species >= 249 && species <= 251);
}

int of_class(const GameData& data, std::string_view list, int trainer_class) {
    // Classes count from 1 and the lists from 0, so class 1 reads entry 0.
    return as_small_int(value_at(list_of(data.trainers().battle_tower(), list), trainer_class - 1));
}

std::vector<Gen2SaveMon> draw_team(const GameData& data, Gen2BattleTower& tower, Random& random) {
    // The group counts from 1 in the record and from 0 in the table. The clamp brings a group of 0
    // to the first one.
    const int group = std::clamp<int>(tower.chosen_group, 1, Gen2BattleTower::LEVEL_GROUPS) - 1;
    const auto met_before = [&tower](int species) {
        const auto in = [species](const auto& mons) {
            return std::ranges::any_of(mons, [species](int mon) { return mon == species; });
        };
        // These are the teams of the last two opponents, as load_opponent left them.
        return in(tower.previous_mons) || in(tower.earlier_mons);
    };
    std::vector<Gen2SaveMon> team;
    for (int place = 0; place < Gen2BattleTower::PARTY_LENGTH; ++place) {
        std::optional<Gen2SaveMon> mon;
        // The test also fills mon as a side effect. draw_free returns as soon as a test succeeds,
        // so mon then holds the creature at the returned index.
        const int index = draw_free(random, 31, MONS_PER_GROUP, [&](int i) {
            mon = Gen2MonBytes::read_nicknamed_mon(data.trainers().battle_tower_mon(group, i));
            // A record that can't be read counts as taken. Within a team neither species nor item
            // may repeat, and unlike in repeats, two creatures without an item clash as well.
            return mon && !met_before(mon->species) &&
                   std::ranges::none_of(team, [&mon](const Gen2SaveMon& other) {
                       return other.species == mon->species || other.item == mon->item;
                   });
        });
        // With -1 mon may still hold a refused creature, so the index decides. The place is then
        // left out and the team is shorter.
        if (index >= 0) {
            mon->nickname = data.creatures().species(mon->species).name;
            team.push_back(*mon);
        }
    }
    return team;
}

int choose_reward(Random& random) {
    constexpr int FIRST = 26, LUCKY_PUNCH = 30, COUNT = 6;
    for (int i = 0; i < TRIES; ++i) {
        // The mask gives 0 to 7 and the remainder folds 6 and 7 onto 0 and 1, so 26 and 27 come up
        // twice as often as 28, 29 or 31. A 30 is drawn again.
        const int reward = FIRST + (static_cast<int>(random.draw()) & 7) % COUNT;
        if (reward != LUCKY_PUNCH) {
            return reward;
        }
    }
    return FIRST;
}

} // namespace

// Collects all failures, in the order of the checks, instead of stopping at the first. The views
// point at string literals and stay valid after the call.
std::vector<std::string_view> rule_failures(const PartySummary& party) {
    using Member = PartySummary::Member;
    std::vector<std::string_view> failures;
    if (party.count() != Gen2BattleTower::PARTY_LENGTH) {
        failures.push_back("only_three_may_be_entered");
    }
    if (repeats(party, &Member::species)) {
        failures.push_back("must_all_be_different_kinds");
    }
    if (repeats(party, &Member::held_item)) {
        failures.push_back("must_not_hold_the_same_items");
    }
    if (std::ranges::any_of(party.members, &Member::egg)) {
        failures.push_back("you_cant_take_an_egg");
    }
    return failures;
}

// A level equal to the cap passes: in group 3 level 30 may enter and 31 may not. The result is the
// member's place, counted from 0.
int level_check(const PartySummary& party, int group) {
    const auto above = std::ranges::find_if(
        party.members, [group](const auto& member) { return member.level > group_level(group); });
    return above == party.members.end() ? -1 : static_cast<int>(above - party.members.begin());
}

int ubers_check(const PartySummary& party, int group) {
    constexpr int UBER_LEVEL = 70;
    // From group 7 on the cap is 70 or more and the rule falls away. Below that, a listed species
    // at level 70 passes here, but level_check stops it at a cap of 60 or less.
    if (group_level(group) >= UBER_LEVEL) {
        return -1;
    }
    const auto banned = std::ranges::find_if(party.members, [](const auto& member) {
        return is_uber(member.species) && member.level < UBER_LEVEL;
    });
    return banned == party.members.end() ? -1 : static_cast<int>(banned - party.members.begin());
}

std::optional<Opponent> load_opponent(const GameData& data, Gen2BattleTower& tower,
                                      Random& random) {
    const List& rows = list_of(data.trainers().battle_tower(), "trainers");
    if (rows.empty()) {
        return std::nullopt;
    }
    // Draws a trainer who isn't yet noted in the record. If all are, draw_free gives -1 and max
    // turns that into trainer 0.
    const int trainer =
        std::max(draw_free(random, 127, TRAINERS,
                           [&tower](int drawn) {
                               return std::ranges::none_of(
                                   tower.trainers, [drawn](int met) { return met == drawn; });
                           }),
                 0);
    // Past the streak's length nothing is noted. The count of beaten trainers isn't raised here.
    if (tower.beaten < Gen2BattleTower::STREAK_LENGTH) {
        tower.trainers[tower.beaten] = trainer;
    }
    // The remainder lets a table with fewer rows than TRAINERS serve too; the opponent keeps the
    // number that was drawn.
    const Record& row = as_record(value_at(rows, trainer % static_cast<int>(rows.size())));
    // The team has to be drawn before the species lists move on below, because draw_team reads
    // both of them.
    Opponent opponent{trainer, small_int_of(row, "class"), text_of(row, "name"),
                      draw_team(data, tower, random)};
    tower.earlier_mons = tower.previous_mons;
    // Emptied first, so that a team with fewer creatures leaves no species of the older one
    // behind.
    tower.previous_mons = {};
    for (std::size_t i = 0; i < opponent.mons.size(); ++i) {
        tower.previous_mons[i] = opponent.mons[i].species;
    }
    return opponent;
}

int class_sprite(const GameData& data, int trainer_class) {
    return of_class(data, "class_sprites", trainer_class);
}

Line trainer_line(const GameData& data, int trainer_class, LineKind kind, int remembered,
                  Random& random) {
    // Indexed by LineKind, so the order must stay that of the enum.
    constexpr std::string_view KINDS[] = {"greeting", "loss", "win"};
    const bool female = of_class(data, "class_genders", trainer_class) != 0;
    const Record& texts = record_of(data.trainers().battle_tower(), "texts");
    const List& lines = list_of(record_of(texts, KINDS[kind]), female ? "female" : "male");
    const int count = static_cast<int>(lines.size());
    if (count == 0) {
        return {};
    }
    int index = remembered;
    // A greeting draws a new line. A loss or win takes the remembered index, unless it doesn't fit
    // this list, which may have another length.
    if (kind == GREETING || remembered < 0 || remembered >= count) {
        // With 25 lines a draw of 30 becomes 5. With 5 lines a draw of 12 becomes 7, and the
        // remainder brings it to 2.
        index = static_cast<int>(random.draw()) & (count > 16 ? 31 : 15);
        index = (index >= count ? index - count : index) % count;
    }
    return {index, as_text(lines[index])};
}

int act(Gen2BattleTower& tower, int action, const PartySummary& party, const Counts& pocket,
        Random& random) {
    // The values are the scripts' own numbers, so entries can't be moved freely: LEVEL_CHECK is 24
    // and CHOOSE_REWARD comes out as 30. Numbers left out here end in the default case.
    enum Action {
        CHECK_EXPLANATION_READ,
        SET_EXPLANATION_READ,
        GET_CHALLENGE_STATE,
        SAVE_AND_QUIT,
        CHALLENGE_CANCELED,
        MOBILE_RECORD_CHECK,
        SAVE_LEVEL_GROUP = 7,
        LOAD_LEVEL_GROUP,
        CHECK_SAVE_FILE_IS_YOURS,
        BC_BALL = 11,
        LEVEL_CHECK = 24,
        UBERS_CHECK,
        RESET_DATA,
        GIVE_REWARD,
        SET_WON_CHALLENGE,
        SET_RECEIVED_REWARD,
        CHOOSE_REWARD,
    };
    constexpr int EXPLANATION_READ = 2, NO_ANSWER = -1;
    // Takes a member's index, where 0 is a failure too, and answers 0 if nobody failed or else the
    // group's level cap, such as 40 for group 4.
    const auto cap_unless = [&tower](int failed) {
        return failed < 0 ? 0 : group_level(tower.chosen_group);
    };
    switch (action) {
        case CHECK_EXPLANATION_READ:
            return tower.save_file_flags & EXPLANATION_READ;
        case SET_EXPLANATION_READ:
            tower.save_file_flags = tower.save_file_flags | EXPLANATION_READ;
            return NO_ANSWER;
        case GET_CHALLENGE_STATE:
            return tower.challenge_state;
        case SAVE_AND_QUIT:
            tower.challenge_state = Gen2BattleTower::SAVED_AND_LEFT;
            return NO_ANSWER;
        case CHALLENGE_CANCELED:
            tower.challenge_state = Gen2BattleTower::NO_CHALLENGE;
            return NO_ANSWER;
        case MOBILE_RECORD_CHECK:
            return 0;
        case SAVE_LEVEL_GROUP:
            tower.level_group = tower.chosen_group;
            return NO_ANSWER;
        case LOAD_LEVEL_GROUP:
            tower.chosen_group = tower.level_group;
            return tower.chosen_group;
        case CHECK_SAVE_FILE_IS_YOURS:
            return 1;
        case BC_BALL:
            return tower.bc_ball_flag;
        case LEVEL_CHECK:
            return cap_unless(level_check(party, tower.chosen_group));
        case UBERS_CHECK:
            return cap_unless(ubers_check(party, tower.chosen_group));
        case RESET_DATA:
            tower.trainers.fill(Byte{Gen2BattleTower::NO_TRAINER});
            tower.beaten = 0;
            return NO_ANSWER;
        case GIVE_REWARD: {
            // Only answers whether the reward fits; the pocket isn't changed. A stack already held
            // must take all 5 within its limit, while a new one needs a free place in the pocket.
            // CHOOSE_REWARD has to come earlier, as it sets the reward read here.
            const int held = pocket.of(tower.reward);
            const bool room =
                held > 0
                    ? held + REWARD_QUANTITY <= Gen2WorldPack::MAX_ITEM_STACK
                    : pocket.size() < Gen2WorldPack::pocket_capacity(Gen2WorldPack::POCKET_ITEM);
            return room ? int{tower.reward} : REWARD_FULL_PACK;
        }
        case SET_WON_CHALLENGE:
            tower.challenge_state = Gen2BattleTower::WON_CHALLENGE;
            return NO_ANSWER;
        case SET_RECEIVED_REWARD:
            tower.challenge_state = Gen2BattleTower::RECEIVED_REWARD;
            return NO_ANSWER;
        case CHOOSE_REWARD:
            tower.reward = choose_reward(random);
            return NO_ANSWER;
        default:
            return NO_ANSWER;
    }
}

} // namespace tavrel::TowerRules
