/*
 * Decides whether a shaken tree or a smashed rock yields a creature, and which one. Both look up
 * the table of the map, roll one number from 0 to 9 against a threshold, and on success draw a row
 * by percentage. For trees the threshold and the choice between the common and the rare rows
 * depend on score(), which uses no chance, so a tree keeps its score for a given player. A
 * separate check tells which species start asleep.
 */
#include "game/world/rules/encounters/tree_encounters.h"

#include <algorithm>

#include "game/core/random.h"
#include "game/data/game_data.h"
#include "game/data/graphics/fades.h"
#include "game/data/world/encounter_data.h"

namespace tavrel::Gen2WorldTreemon {

namespace {

// Indexed by Score, so the order must match that enum: a roll from 0 to 9 succeeds once in ten for
// a bad tree, five times for a good one and eight times for a rare one.
constexpr int TREE_THRESHOLDS[] = {1, 5, 8}; ///< of ten, by score
constexpr int ROCK_THRESHOLD = 4;
constexpr int SET_LIMIT_QUENLOE = 8, SET_LIMIT_BELVAN_CORRITH = 4;
constexpr int MAP_BORDER = 4; ///< the cartridge's coordinates begin outside the map

/// The map's table, or null.
const TreemonSet* set_of(const GameData& data, int number) {
    const int limit = data.is_quenloe_profile() ? SET_LIMIT_QUENLOE : SET_LIMIT_BELVAN_CORRITH;
    const TreemonSet& set = data.encounters().treemon_set(number);
    // Set 0 stands for no table, and the limit itself is already out of range; a negative number
    // in the record also counts as none.
    return number > 0 && number < limit && set.number >= 0 ? &set : nullptr;
}

std::optional<Find> find_in(const std::vector<TreeMon>& rows, int encounter_roll, Random& random) {
    if (rows.empty()) {
        return {};
    }
    const int slot_roll = random.between(0, 99);
    int rest = slot_roll;
    for (const TreeMon& row : rows) {
        // With rows of 50 and 30 percent, a roll of 60 passes the first, leaves 10 and takes the
        // second. If the rows add up to less than 100, the highest rolls find nothing.
        if (rest < row.percent) {
            return Find{row.mon.species, row.mon.level, encounter_roll, slot_roll};
        }
        rest -= row.percent;
    }
    return {};
}

} // namespace

Score score(Cell tree, int player_id) {
    const int x = tree.x + MAP_BORDER, y = tree.y + MAP_BORDER;
    // The tree at (1, 2) becomes x = 5, y = 6, so 6 * 6 + 5 = 41, and 41 / 5 % 10 gives place 8.
    const int place = ((y * (x + 1) + x) & 0xFFFF) / 5 % 10;
    const int distance = place - (player_id & 0xFFFF) % 10;
    // The distance runs round a ring of ten: for place 8, an id ending in 8 makes the tree rare,
    // one ending in 5 gives 3 and a good tree, and one ending in 9 gives -1, hence 9 and a bad
    // one.
    return distance == 0                                   ? SCORE_RARE
           : (distance < 0 ? distance + 10 : distance) < 5 ? SCORE_GOOD
                                                           : SCORE_BAD;
}

std::optional<Find> tree_encounter(const GameData& data, MapId map, Cell tree, int player_id,
                                   Random& random) {
    const TreemonSet* set = set_of(data, data.encounters().treemon_set_for_map(map));
    if (!set) {
        return {};
    }
    const Score tree_score = score(tree, player_id);
    const int roll = random.between(0, 9);
    if (roll >= TREE_THRESHOLDS[tree_score]) {
        return {};
    }
    // Good and bad trees share the common rows and differ only in how often they yield something.
    auto find = find_in(tree_score == SCORE_RARE ? set->rare : set->common, roll, random);
    if (find) {
        find->score = tree_score;
    }
    return find;
}

std::optional<Find> rock_encounter(const GameData& data, MapId map, Random& random) {
    const TreemonSet* set = set_of(data, data.encounters().treemon_set_for_map(map, true));
    if (!set) {
        return {};
    }
    const int roll = random.between(0, 9);
    // The row is drawn only after a successful roll, so a failed one uses up a single random
    // number. The score of the result keeps its default.
    return roll < ROCK_THRESHOLD ? find_in(set->common, roll, random) : std::nullopt;
}

bool starts_asleep(const GameData& data, int species, int time_of_day) {
    if (data.is_quenloe_profile()) {
        const std::vector<int> sleepers = data.encounters().asleep_treemons(time_of_day);
        return std::ranges::find(sleepers, species) != sleepers.end();
    }
    // The other profiles have fixed sleepers: 16 and 21 at night, 163 and 164 at all other times,
    // where the dark counts as not night.
    return time_of_day == Gen2WorldPalette::TIME_NIGHT ? species == 16 || species == 21
                                                       : species == 163 || species == 164;
}

} // namespace tavrel::Gen2WorldTreemon
