/*
 * Builds the tables for trees and rocks and those of the contest. For the trees, a list of maps
 * gives each map the number of a set, and a table of sets leads to lists of creatures; the
 * editions differ in how many sets there are and which one is for the rocks. The contest has the
 * creatures that can be met, and the neighbours with their catches. Where a table refers to marked
 * lists, the references are written first and the lists are added behind them in the same block.
 */
#include "cartridge_kit/gen2/world/wild_words.h"
#include "cartridge_kit/terminators.h"
#include "game/core/text.h"

namespace tavrel {

namespace {

/// What each edition numbers otherwise.
struct Trees {
    // How many sets there are, then the set for the first map and ours, the one for the last map
    // and the one for rocks.
    int sets, first_set, last_set, rock_set;
    WildMap last;
    WildMap rocks[4];
};
constexpr Trees FIRST_TWO = {6, 1, 1, 3, {3, 44}, {{22, 3}, {22, 1}, {3, 70}, {3, 32}}};
constexpr Trees THIRD = {9, 4, 6, 7, {3, 52}, {{22, 3}, {22, 1}, {3, 78}, {3, 40}}};

KitBlock tree_list(const WildWords& wild, const Statement& statement) {
    KitBlock list;
    std::vector<std::string_view> words = words_of(statement);
    words.erase(words.begin()); // "common" or "rare"
    // Three bytes for each creature. The share stays a plain percentage here and is not added up
    // as it is for the rods.
    for (const WildCreature& creature : wild.creatures(statement, words)) {
        list.add({creature.percent, creature.species, creature.level});
    }
    list.add(END_OF_LIST);
    return list;
}

void write_asleep(Gen2Kit& kit, const WildWords& wild) {
    constexpr std::pair<std::string_view, const char*> TIMES[] = {
        {"morning", "@wild_encounters.asleep_treemons.morn"},
        {"day", "@wild_encounters.asleep_treemons.day"},
        {"night", "@wild_encounters.asleep_treemons.nite"}};
    // Each time is placed as a list of its own; a line that begins with any other word writes
    // nothing.
    for (const Statement& statement : wild.section("asleep")) {
        const std::vector<std::string_view> words = words_of(statement);
        for (const auto& [time, place] : TIMES) {
            if (words[0] != time) {
                continue;
            }
            Bytes list;
            for (std::size_t i = 1; i < words.size(); ++i) {
                list.push_back(
                    static_cast<std::uint8_t>(wild.named(statement, "species", words[i])));
            }
            list.push_back(END_OF_LIST);
            kit.place(place, std::move(list));
        }
    }
}

} // namespace

void write_trees(Gen2Kit& kit, const WildWords& wild) {
    // Rows in the table of maps, with the fixed first and last counted in.
    constexpr std::size_t MAPS = 34;
    const Trees& trees = kit.third() ? THIRD : FIRST_TWO;
    KitBlock maps, sets, lists;
    maps.add({24, 1, trees.first_set});
    for (const Statement& statement : wild.statements()) {
        const std::vector<std::string_view> words = words_of(statement);
        if (words[0] != "trees" && words[0] != "rocks") {
            continue;
        }
        // The mark must come before the lists, since it stands for the place where the next bytes
        // go.
        lists.mark("wild." + std::string(words[0]));
        for (const Statement& list : statements_of(statement.below)) {
            lists.add(tree_list(wild, list));
        }
        lists.add(END_OF_LIST); // an empty list: no rare ones if there were none
        for (std::size_t i = 1; i < words.size(); ++i) {
            const WildMap map = wild.map(statement, words[i]);
            maps.add({map.group, map.number, trees.first_set});
        }
    }
    // Filled up to 33 rows of three bytes, and the last map below makes 34. The first map and five
    // of ours are 6 rows, so {3, 1} to {3, 27} follow. One of these may repeat a map of ours,
    // which changes nothing, as it has the same set.
    for (int number = 1; maps.size() < (MAPS - 1) * 3; ++number) {
        maps.add({3, number, trees.first_set});
    }
    maps.add({trees.last.group, trees.last.number, trees.last_set, END_OF_LIST});
    for (int set = 0; set < trees.sets; ++set) {
        // Every set but one leads to the same trees. In the third edition the sets are 0 to 8, and
        // number 7 is the rocks.
        sets.add_near(set == trees.rock_set ? "wild.rocks" : "wild.trees");
    }
    sets.add(lists);

    KitBlock rocks;
    for (const WildMap& map : trees.rocks) {
        rocks.add({map.group, map.number, trees.rock_set});
    }
    rocks.add(END_OF_LIST);
    kit.place("@wild_encounters.tree_maps", std::move(maps));
    kit.place("@wild_encounters.rock_maps", std::move(rocks));
    kit.place("@wild_encounters.treemon_sets", std::move(sets));
    if (kit.third()) {
        write_asleep(kit, wild);
    }
}

void write_contest(Gen2Kit& kit, const WildWords& wild) {
    // The ends of both lists are the same on every cartridge.
    constexpr int PUPIL = 22;
    KitBlock creatures, pointers, records;
    creatures.add({20, 10, 7, 18});
    const std::vector<Statement> visitors = wild.section("contest");
    for (const Statement& visitor : visitors) {
        const std::vector<std::string_view> words = words_of(visitor);
        if (words.size() != 4 || !words[0].ends_with('%')) {
            wild.complain(visitor, "a line is \"10% NAME 7 18\"");
            continue;
        }
        creatures.add({wild.number(visitor, words[0].substr(0, words[0].size() - 1)),
                       wild.named(visitor, "species", words[1]), wild.number(visitor, words[2]),
                       wild.number(visitor, words[3])});
    }
    creatures.add({255, 49, 30, 40});
    // Counts the lines of the section, also those that got a complaint above.
    wild.expect("contest", visitors.size(), 9);
    kit.place("@wild_encounters.bug_contest_mons", std::move(creatures));

    const auto add_neighbour = [&](int trainer_class, int number,
                                   const std::vector<WildCreature>& catches) {
        // Named after the size before the reference is added. The player's reference makes that 2,
        // so the first neighbour is number 2 and the next is 4. As the block only grows, no label
        // comes twice.
        const std::string label = format_text("wild.neighbour.%zu", pointers.size());
        pointers.add_near(label);
        records.mark(label);
        records.add({trainer_class, number});
        for (const WildCreature& caught : catches) {
            records.add(caught.species);
            // A word, because points such as 300 are too large for a byte.
            records.add_word(caught.level); // their points
        }
    };
    pointers.add_near("wild.neighbour.2"); // the player's, which is never read
    add_neighbour(PUPIL, 1, {{14, 300}, {11, 285}, {10, 226}});
    const std::vector<Statement> neighbours = wild.section("neighbours");
    for (const Statement& neighbour : neighbours) {
        std::vector<std::string_view> words = words_of(neighbour);
        // A class, a number and three pairs of name and points: 2 + 3 * 2.
        constexpr std::size_t WORDS = 8;
        if (words.size() != WORDS) {
            wild.complain(neighbour, "a neighbour has a class, a number and three catches");
            continue;
        }
        const int trainer_class = wild.named(neighbour, "class", words[0]);
        const int number = wild.number(neighbour, words[1]);
        // What is left reads like a list of creatures, with the points in the place of the level.
        words.erase(words.begin(), words.begin() + 2);
        add_neighbour(trainer_class, number, wild.creatures(neighbour, words));
    }
    // The fixed pupil stands at both ends. With the player's reference and eight neighbours, that
    // makes eleven references.
    add_neighbour(PUPIL, 1, {{48, 267}, {46, 254}, {14, 259}});
    wild.expect("neighbours", neighbours.size(), 8);
    pointers.add(records);
    kit.place("@wild_encounters.bug_contestants", std::move(pointers));
}

} // namespace tavrel
