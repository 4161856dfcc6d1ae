/*
 * Builds the table of who bites at each rod in each of the waters. The statements are read first:
 * each rod gets a marked list, and creatures that change with the time of day are gathered as
 * numbered pairs. Then each of the 13 waters gets an entry with its chance and references to its
 * three lists by their marks. Entries, lists and pairs go into one block, in that order.
 */
#include <array>

#include "cartridge_kit/gen2/world/wild_words.h"

namespace tavrel {

namespace {

constexpr std::size_t WATERS = 13, TIMES = 22;

/// Whoever bites by day, and by night. The first pair is the same on every cartridge.
class TimeGroups {
public:
    TimeGroups() { groups_.add({222, 20, 120, 20}); }

    int number_of(const WildCreature& creature) {
        groups_.add(
            {creature.species, creature.level, creature.night_species, creature.night_level});
        // Four bytes make a pair, and the fixed one is number 0: the first creature brings the
        // size to 8, and 8 / 4 - 1 is 1.
        return static_cast<int>(groups_.size() / 4) - 1;
    }

    KitBlock all() const {
        KitBlock block = groups_;
        // Filled up to 22 pairs with the fixed one, which is read from groups_ because block
        // itself grows here.
        while (block.size() < TIMES * 4) {
            block.add(ByteView(groups_.bytes).first(4));
        }
        return block;
    }

private:
    KitBlock groups_;
};

KitBlock rod_table(const std::vector<WildCreature>& creatures, TimeGroups& times) {
    constexpr int ALL = 100, END = 255;
    KitBlock table;
    for (int share = 0; const WildCreature& creature : creatures) {
        share += creature.percent;
        // The limits add up: shares of 70, 20 and 10 give 179, 230 and 255. A full 100 would give
        // 256, which no byte holds.
        table.add(share >= ALL ? END : share * 256 / ALL);
        // Species 0 says that the number of a pair follows instead of a level.
        if (creature.night_species != 0) {
            table.add({0, times.number_of(creature)});
        } else {
            table.add({creature.species, creature.level});
        }
    }
    return table;
}

} // namespace

void write_fishing(Gen2Kit& kit, const WildWords& wild) {
    constexpr std::string_view RODS[] = {"old", "good", "super"};
    struct Water {
        int chance = 0;
        std::string label;
    };
    std::array<Water, WATERS> waters;
    TimeGroups times;
    KitBlock tables;
    for (const Statement& statement : wild.statements()) {
        const std::vector<std::string_view> words = words_of(statement);
        if (words[0] != "waters" || words.size() != 3) {
            continue;
        }
        const auto number = static_cast<std::size_t>(wild.number(statement, words[1]));
        const std::vector<Statement> rods = statements_of(statement.below);
        // A negative number turns into a huge one as size_t, so the upper limit catches it too,
        // before it serves as an index.
        if (number < 1 || number > WATERS || rods.size() != std::size(RODS)) {
            wild.complain(statement, "waters have a number up to 13, and three rods");
            continue;
        }
        waters[number - 1] = {wild.chance(statement, words[2]),
                              "wild.waters." + std::string(words[1]) + "."};
        for (const Statement& rod : rods) {
            std::vector<std::string_view> bites = words_of(rod);
            // The mark ends in the rod's name as written, so that must be one of RODS for the
            // entries below to find their list.
            tables.mark(waters[number - 1].label + std::string(bites[0]));
            bites.erase(bites.begin());
            tables.add(rod_table(wild.creatures(rod, bites), times));
        }
    }
    constexpr std::size_t LAST = 12, SAME_AS = 10;
    KitBlock groups;
    for (std::size_t i = 0; i < WATERS; ++i) {
        // The 13th entry takes the waters numbered 11, at index 10. Waters that nobody told of
        // take those of number 1, so these have to be told.
        const Water& own = waters[i == LAST ? SAME_AS : i];
        const Water& water = own.label.empty() ? waters[0] : own;
        groups.add(water.chance);
        for (const std::string_view rod : RODS) {
            groups.add_near(water.label + std::string(rod));
        }
    }
    groups.add(tables);
    groups.add(times.all()); // right behind the last table, where the program looks for them
    kit.place("@wild_encounters.fish_groups", std::move(groups));
}

} // namespace tavrel
