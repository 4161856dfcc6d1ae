/*
 * Writes which creatures live in the grass and water of each map, and which ones the best rod
 * brings up there. read_homes() and read_waters() turn the statements into blocks and lists;
 * write_wild() sets a table of addresses, in order of map number, before the blocks, and
 * place_rod() writes a list of the maps whose water has something to catch. Each table is placed
 * as one piece with the blocks it points at.
 */
#include <algorithm>
#include <array>

#include "cartridge_kit/country_words.h"
#include "cartridge_kit/gen1/world/first_country.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/field/wild.h"

namespace tavrel {

namespace {

using namespace Gen1Layout;

constexpr const char *FILE = "wild.txt", *OWN_FILE = "first/wild.txt";

struct WildCreature {
    int species = 0, level = 0;
};

/// "50% NAME 10, 50% NAME 12 or NAME 14", with or without how often they come. Whoever only the
/// second generation knows stays away, and night is like day.
std::vector<WildCreature> creatures_in(Gen1Kit& kit, const std::vector<std::string_view>& words) {
    std::vector<WildCreature> creatures;
    // Looks for a name followed by a level. In the example above, NAME 10 and NAME 12 count, but
    // NAME 14 does not, as "or" stands before it. The shares have no effect; only the order
    // matters.
    for (std::size_t i = 0; i + 1 < words.size(); ++i) {
        const int level = number_word(words[i + 1]);
        if (level > 0 && (i == 0 || words[i - 1] != "or")) {
            if (const auto species = kit.names.find("species", words[i])) {
                creatures.push_back({*species, level});
            }
        }
    }
    return creatures;
}

// Goes round the list until the slots are full: with ten slots, the first of three creatures gets
// four and the others three each. The list must not be empty, since the slot is divided by its
// size.
void add_slots(KitBlock& block, const std::vector<WildCreature>& creatures, std::size_t count,
               bool species_first = false) {
    for (std::size_t slot = 0; slot < count; ++slot) {
        const auto& [species, level] = creatures[slot % creatures.size()];
        block.add({species_first ? species : level, species_first ? level : species});
    }
}

/// "8%" of all steps, as the cartridge counts them.
int chance_word(std::string_view word) {
    // "8%" gives 8 * 256 / 100 = 20, rounded down.
    return number_word(word.substr(0, word.find('%'))) * 256 / 100;
}

/// Who lives on a map: in its grass by day, and in its water.
struct Homes {
    KitBlock grass, water;
};

std::map<std::string, Homes, std::less<>> read_homes(Gen1Kit& kit,
                                                     std::span<const SourceLine> lines) {
    std::map<std::string, Homes, std::less<>> homes;
    const auto describe = [&kit](std::string_view rate,
                                 const std::vector<std::string_view>& words) {
        KitBlock block;
        const std::vector<WildCreature> creatures = creatures_in(kit, words);
        // If no creature is known, the block stays empty, without even the rate; write_wild() then
        // puts a single 0 in its place.
        if (!creatures.empty()) {
            block.add(chance_word(rate));
            add_slots(block, creatures, WILD_SLOT_COUNT);
        }
        return block;
    };
    for (const Statement& statement : statements_of(lines)) {
        const std::vector<std::string_view> words = words_of(statement);
        const std::vector<Statement> below = statements_of(statement.below);
        // For water the rate stands in the heading, for grass beside "day" one level below.
        if (words[0] == "water" && words.size() == 3 && below.size() == 1) {
            homes[std::string(words[1])].water = describe(words[2], words_of(below[0]));
        }
        for (const Statement& time : below) {
            const std::vector<std::string_view> hours = words_of(time);
            const std::vector<Statement> who = statements_of(time.below);
            // Other hours are passed over. Grass and water of one map fill the same entry, and a
            // later statement of the same kind replaces the earlier one.
            if (words[0] == "grass" && hours[0] == "day" && who.size() == 1) {
                homes[std::string(words.at(1))].grass = describe(hours.at(1), words_of(who[0]));
            }
        }
    }
    return homes;
}

/// What the best rod brings up, for the waters that maps name.
std::map<int, std::vector<WildCreature>> read_waters(Gen1Kit& kit,
                                                     std::span<const SourceLine> lines) {
    std::map<int, std::vector<WildCreature>> waters;
    for (const Statement& statement : statements_of(lines)) {
        const std::vector<std::string_view> words = words_of(statement);
        for (const Statement& rod : statements_of(statement.below)) {
            if (words[0] == "waters" && words_of(rod)[0] == "super") {
                waters[number_word(words.at(1))] = creatures_in(kit, words_of(rod));
            }
        }
    }
    return waters;
}

void place_rod(Gen1Kit& kit, const FirstCountry& country,
               const std::map<int, std::vector<WildCreature>>& waters) {
    const auto label = [](int water) { return "wild.water." + std::to_string(water); };
    KitBlock table, groups;
    for (const auto& [map, state, texts] : country.maps()) {
        const auto here = waters.find(map.fish);
        if (here == waters.end() || here->second.empty()) {
            continue;
        }
        table.add(map.number);
        // The third edition has its slots right behind the map's number, always the same count and
        // species first. The others have an address there, of a group that begins with its own
        // count.
        if (kit.third()) {
            add_slots(table, here->second, SUPER_ROD_SLOTS_OSTRIN, true);
            continue;
        }
        table.add_near(label(map.fish));
        // Maps with the same water share one group, which is written when the first of them needs
        // it.
        if (!groups.labels.contains(label(map.fish))) {
            // This is never more than the list holds, so no creature is repeated here.
            const std::size_t count =
                std::min<std::size_t>(here->second.size(), SUPER_ROD_MAX_SLOTS);
            groups.mark(label(map.fish));
            groups.add(static_cast<std::int64_t>(count));
            add_slots(groups, here->second, count);
        }
    }
    // The end mark has to stand before the groups, or the list of maps would run on into them.
    table.add(ROD_LIST_END);
    table.add(groups);
    kit.place("@super_rod", std::move(table));
}

} // namespace

void Gen1Topics::write_wild(Gen1Kit& kit) {
    const std::vector<SourceLine> lines = kit.country(FILE);
    const FirstCountry country(kit);
    auto homes = read_homes(kit, lines);
    // merge() keeps what is already there: for a map that wild.txt names, the entry in
    // first/wild.txt is ignored altogether, grass and water alike.
    homes.merge(read_homes(kit, kit.country(OWN_FILE)));
    // There is one label for each map number, so the table has no gaps. Maps that nobody describes
    // share one block of two zeros, for no grass and no water.
    std::vector<std::string> labels(static_cast<std::size_t>(map_count(kit.id())), "wild.nobody");
    KitBlock table, blocks;
    blocks.mark("wild.nobody");
    blocks.add({0, 0});
    for (const auto& [name, who] : homes) {
        if (const FirstMap* map = country.find(name)) {
            std::string& label = labels[static_cast<std::size_t>(map->map.number)];
            label = "wild." + name;
            blocks.mark(label);
            for (const KitBlock* block : {&who.grass, &who.water}) {
                // Grass goes before water, and a rate of 0 has no slots behind it.
                block->size() > 0 ? blocks.add(*block) : blocks.add(0);
            }
        }
    }
    for (const std::string& label : labels) {
        table.add_near(label);
    }
    table.add_word(WILD_POINTERS_END);
    table.add(blocks);
    kit.place("@wild_data", std::move(table));
    place_rod(kit, country, read_waters(kit, lines));
}

} // namespace tavrel
