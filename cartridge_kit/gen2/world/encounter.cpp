/*
 * Turns the country's wild.txt into the tables of who lives in the grass and water of each map.
 * The statements are first read into records by kind; each table of the edition then takes a fixed
 * number of rows from the records of its kind, with other maps to fill it up. Tables of one kind
 * share a set of maps already used, so that no map fills two of them. After them come the roads of
 * the roaming ones, then fishing, trees and the contest, and these last three read through the
 * same WildWords.
 */
#include <map>
#include <set>

#include "cartridge_kit/gen2/world/wild_words.h"
#include "cartridge_kit/terminators.h"

namespace tavrel {

namespace {

/// A cartridge's table of maps. It always begins and ends with the same ones.
struct MapTable {
    const char* place;
    // The key under which read_dwellers files its records, so both must spell it alike.
    std::string_view kind;
    // Rows, with the first and the last counted in. With 1 there is only the first.
    int count;
    WildMap first, last;
};

// clang-format off
constexpr MapTable FIRST_TWO_TABLES[] = {
    {"@wild_encounters.grass_quessaly", "grass", 61, {3, 2},  {19, 2}},
    {"@wild_encounters.water_quessaly", "water", 38, {3, 22}, {15, 1}},
    {"@wild_encounters.grass_durnholt", "grass", 30, {3, 75}, {19, 1}},
    {"@wild_encounters.water_durnholt", "water", 24, {7, 12}, {15, 2}},
    {"@wild_encounters.swarm_grass",    "swarm", 4,  {10, 2}, {3, 49}},
    {"@wild_encounters.swarm_water",    "swarm on water", 1, {3, 49}, {3, 49}},
};
constexpr MapTable THIRD_TABLES[] = {
    {"@wild_encounters.grass_quessaly", "grass", 61, {3, 2},  {19, 2}},
    {"@wild_encounters.water_quessaly", "water", 38, {3, 22}, {19, 2}},
    {"@wild_encounters.grass_durnholt", "grass", 30, {3, 84}, {19, 1}},
    {"@wild_encounters.water_durnholt", "water", 24, {3, 83}, {6, 8}},
    {"@wild_encounters.swarm_grass",    "swarm", 2,  {3, 78}, {10, 2}},
};
// clang-format on

/// Who lives on each map, in the form of the tables but without the map, and for all other maps.
struct Dwellers {
    std::map<WildMap, Bytes> known;
    Bytes elsewhere;

    // A second record for a map replaces the first. The first record that is not empty also serves
    // the maps that have none of their own.
    void add(WildMap map, const Bytes& record) {
        known[map] = record;
        elsewhere = elsewhere.empty() ? record : elsewhere;
    }
    const Bytes& of(WildMap map) const {
        const auto found = known.find(map);
        return found == known.end() ? elsewhere : found->second;
    }
};

/// So many slots; a short list begins again.
void add_slots(Bytes& record, const std::vector<WildCreature>& creatures, std::size_t count) {
    // With three creatures, seven slots get 0, 1, 2, 0, 1, 2, 0. An empty list adds nothing, and
    // the test for it also keeps the modulo from dividing by zero.
    for (std::size_t i = 0; i < count && !creatures.empty(); ++i) {
        const WildCreature& creature = creatures[i % creatures.size()];
        record.push_back(static_cast<std::uint8_t>(creature.level));
        record.push_back(static_cast<std::uint8_t>(creature.species));
    }
}

constexpr std::size_t GRASS_SLOTS = 7, WATER_SLOTS = 3;

// The three chances come before all the slots, so the two are gathered apart and joined at the
// end: 3 bytes and 3 * 7 * 2 make 45.
Bytes grass_record(const WildWords& wild, const Statement& grass) {
    constexpr std::string_view TIMES[] = {"morning", "day", "night"};
    Bytes rates, slots;
    for (const Statement& time : statements_of(grass.below)) {
        const std::vector<std::string_view> words = words_of(time);
        // The number of chances read so far tells which time is due, which fixes the order. Its
        // test stands first, or a fourth line would read past the end of TIMES.
        if (rates.size() == std::size(TIMES) || words[0] != TIMES[rates.size()] ||
            words.size() != 2) {
            wild.complain(time, "grass has a line for the morning, the day and the night");
            return {};
        }
        rates.push_back(static_cast<std::uint8_t>(wild.chance(time, words[1])));
        add_slots(slots, wild.creatures(time, WildWords::words_below(time)), GRASS_SLOTS);
    }
    rates.insert(rates.end(), slots.begin(), slots.end());
    return rates;
}

/// Reads everything that is told map by map.
std::map<std::string_view, Dwellers> read_dwellers(const WildWords& wild) {
    std::map<std::string_view, Dwellers> all;
    for (const Statement& statement : wild.statements()) {
        const std::vector<std::string_view> words = words_of(statement);
        if (words[0] == "grass" && words.size() == 2) {
            all["grass"].add(wild.map(statement, words[1]), grass_record(wild, statement));
        } else if (words[0] == "water" && words.size() == 3) {
            Bytes record = {static_cast<std::uint8_t>(wild.chance(statement, words[2]))};
            add_slots(record, wild.creatures(statement, WildWords::words_below(statement)),
                      WATER_SLOTS);
            all["water"].add(wild.map(statement, words[1]), record);
        } else if (words[0] == "swarm") {
            constexpr std::uint8_t RATE = 26, TIMES = 3;
            const auto crowd = wild.creatures(statement, WildWords::words_below(statement));
            Bytes grass(TIMES, RATE), water = {RATE};
            // The crowd runs on through all 21 slots and does not begin again with each time: with
            // five creatures the morning ends at the second, and the day begins with the third.
            add_slots(grass, crowd, TIMES * GRASS_SLOTS);
            add_slots(water, crowd, WATER_SLOTS);
            // A swarm names no map, so its record is the one for elsewhere, and a later swarm
            // replaces an earlier one.
            all["swarm"].elsewhere = grass;
            all["swarm on water"].elsewhere = water;
        }
    }
    return all;
}

/// The maps of a table: its first, those of our country, others that nobody uses, and its last.
std::vector<WildMap> maps_of(const MapTable& table, const Dwellers& dwellers,
                             std::set<WildMap>& taken) {
    const auto count = static_cast<std::size_t>(table.count);
    std::vector<WildMap> maps = {table.first};
    // One row is kept free for the last map. The room is tested before the insert, so a map that
    // finds none is not marked as taken and is left for the next table of its kind.
    const auto add = [&](WildMap map) {
        if (maps.size() + 1 < count && taken.insert(map).second) {
            maps.push_back(map);
        }
    };
    for (const auto& [map, record] : dwellers.known) {
        add(map);
    }
    constexpr WildMap LARGE_GROUPS[] = {{3, 82}, {21, 26}}; // and how many maps they have
    // A WildMap here holds a group and its size. Together that is 108 maps to fill up with, while
    // the two grass tables need at most 61 + 30 - 4 = 87 between their ends.
    for (const auto& [group, size] : LARGE_GROUPS) {
        for (int number = 1; number <= size; ++number) {
            add({group, number});
        }
    }
    if (count > 1) {
        maps.push_back(table.last);
    }
    return maps;
}

/// Where the great ones roam: along a ring of maps, from each to both of its neighbours.
void write_roads(Gen2Kit& kit) {
    constexpr WildMap ROADS[] = {{24, 3}, {26, 1}, {2, 5}, {2, 6}, {10, 4}, {10, 3},
                                 {1, 12}, {1, 13}, {9, 5}, {8, 6}, {11, 1}, {12, 2},
                                 {13, 1}, {25, 1}, {5, 8}, {5, 9}};
    constexpr std::size_t COUNT = std::size(ROADS);
    KitBlock table;
    for (std::size_t i = 0; i < COUNT; ++i) {
        // Going COUNT - 1 steps on is one step back: for the first map (0 + 15) % 16 gives the
        // last, and for the last (15 + 1) % 16 gives the first.
        const WildMap &back = ROADS[(i + COUNT - 1) % COUNT], &on = ROADS[(i + 1) % COUNT];
        table.add(
            {ROADS[i].group, ROADS[i].number, 2, back.group, back.number, on.group, on.number, 0});
    }
    table.add(END_OF_LIST);
    kit.place("@wild_encounters.roam_maps", std::move(table));
}

} // namespace

int WildWords::chance(const Statement& statement, std::string_view word) const {
    const bool percent = word.ends_with('%');
    if (!percent) {
        complain(statement, std::string(word) + " is no chance, such as 10%");
    }
    // Multiplied before it is divided, or the fraction would be lost: 10% gives 2560 / 100 = 25.
    // The bool counts as 1 or 0, so only a sign that is there is cut off.
    return number(statement, word.substr(0, word.size() - percent)) * 256 / 100;
}

// Each creature is a share, a species and a level, then "or" with a species and level for the
// night; the share and the night may be left out. "30% NAME 5 or OTHER 6" gives percent 30, level
// 5 and night_level 6.
std::vector<WildCreature> WildWords::creatures(const Statement& statement,
                                               std::vector<std::string_view> words) const {
    std::vector<WildCreature> creatures;
    std::size_t at = 0;
    // Past the end it gives an empty word, so a list that breaks off is never read beyond its
    // words.
    const auto next = [&] { return at < words.size() ? words[at++] : std::string_view(); };
    while (at < words.size()) {
        WildCreature creature;
        if (words[at].ends_with('%')) {
            const std::string_view share = next();
            creature.percent = number(statement, share.substr(0, share.size() - 1));
        }
        creature.species = named(statement, "species", next());
        creature.level = number(statement, next());
        if (at < words.size() && words[at] == "or") {
            next();
            creature.night_species = named(statement, "species", next());
            creature.night_level = number(statement, next());
        }
        creatures.push_back(creature);
    }
    if (creatures.empty()) {
        complain(statement, "nobody lives here");
    }
    return creatures;
}

// Joins all the lines, so a creature may begin on one line and go on in the next.
std::vector<std::string_view> WildWords::words_below(const Statement& statement) {
    std::vector<std::string_view> words;
    for (const SourceLine& line : statement.below) {
        const std::vector<std::string_view> more = words_of(line.text);
        words.insert(words.end(), more.begin(), more.end());
    }
    return words;
}

void write_encounters(Gen2Kit& kit) {
    const WildWords wild(kit);
    const std::map<std::string_view, Dwellers> dwellers = read_dwellers(wild);
    const std::span<const MapTable> tables =
        kit.third() ? std::span<const MapTable>(THIRD_TABLES) : FIRST_TWO_TABLES;
    std::map<std::string_view, std::set<WildMap>> taken;
    // All ends must be taken before any table is filled. Otherwise {3, 75}, which begins the
    // second grass table of the first editions, could turn up again among the maps that fill it.
    for (const MapTable& table : tables) {
        taken[table.kind].insert({table.first, table.last});
    }
    for (const MapTable& table : tables) {
        const auto living = dwellers.find(table.kind);
        if (living == dwellers.end()) {
            kit.complain("wild.txt tells of no " + std::string(table.kind) + ".");
            continue;
        }
        KitBlock rows;
        for (const WildMap& map : maps_of(table, living->second, taken[table.kind])) {
            rows.add({map.group, map.number});
            rows.add(living->second.of(map));
        }
        rows.add(END_OF_LIST);
        kit.place(table.place, std::move(rows));
    }
    write_roads(kit);
    write_fishing(kit, wild);
    write_trees(kit, wild);
    write_contest(kit, wild);
}

} // namespace tavrel
