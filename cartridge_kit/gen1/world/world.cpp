/*
 * Turns a country's maps into the first generation's tables: a header per map with its neighbours,
 * doors, signs and people, and lists that lead from a map's number to its bank, address and song.
 * write_world counts through the numbers and adds to each list every time, because the place in a
 * list is the number itself. Numbers without a map share the one header that write_nowhere places.
 * For the others a MapWriter builds the header from the map and from its look, which
 * write_first_tilesets returned earlier. Faults become complaints to the kit, and writing goes on.
 */
#include "cartridge_kit/gen1/world/first_world.h"

#include <algorithm>

#include "cartridge_kit/country_words.h"
#include "cartridge_kit/land/neighbour_strip.h"
#include "cartridge_kit/terminators.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/field/events.h"
#include "game/gen1/layout/field/map_rules.h"

namespace tavrel {

namespace {

using namespace Gen1Layout;

// The buffer holds SHOWN more blocks than the map on each side, so one of its rows is width + 2 *
// SHOWN blocks long.
constexpr int MAP_BUFFER = 0xC6E8, SHOWN = 3;
constexpr std::string_view NOWHERE =
    "nowhere"; ///< what numbers lead to that the country leaves open

/// How somebody on a map behaves: whether they walk, and where.
struct Way {
    std::string_view word;
    int movement, detail;
};
constexpr int STAYS = OBJECT_MOVEMENT_STAY, WALKS = 254;
// Several words share a pair: "hops" and "rock" are written just like "down", and "looks_about"
// like "turns". A word that is missing here makes add_person complain.
constexpr Way WAYS[] = {
    {"stands", STAYS, 208},   {"down", STAYS, 208},        {"up", STAYS, 209},
    {"left", STAYS, 210},     {"right", STAYS, 211},       {"boulder", STAYS, 16},
    {"turns", STAYS, 255},    {"looks_about", STAYS, 255}, {"hops", STAYS, 208},
    {"rock", STAYS, 208},     {"strolls", WALKS, 0},       {"up_down", WALKS, 1},
    {"left_right", WALKS, 2},
};

/// How somebody strolls. These cartridges know no reach, but whoever keeps to a row or a column
/// does so here, too: otherwise he soon stands in somebody's door.
std::string_view way_of(const KitMap::Person& person) {
    // With across 2 and down 0 a stroller gets "left_right", with across 0 and down 3 "up_down".
    // If both are 0, the row wins, as down is tested first.
    if (person.way != "strolls" || (person.across > 0 && person.down > 0)) {
        return person.way;
    }
    return person.down == 0 ? "left_right" : "up_down";
}

/// Writes one map. It lies in one bank with everything that happens there.
class MapWriter {
public:
    MapWriter(Gen1Kit& kit, const FirstCountry& country, const FirstMap& map, FirstLook look)
        : kit_(kit), country_(country), first_(map), map_(map.map), look_(look) {}

    void write() {
        KitBlock header, sides;
        // The land is measured in half blocks but the header wants whole ones, height before
        // width: a land 20 wide and 18 high gives 9, 10.
        header.add({look_.tileset, map_.land.height() / 2, map_.land.width() / 2});
        header.add_near(label(".blocks"));
        header.add_near(label(".texts"));
        header.add_near(label(".script"));
        // The flags stand before the records they announce, yet both come from one pass. So the
        // records gather in a block of their own, which is added once the flags are written.
        header.add(add_neighbours(sides));
        header.add(sides);
        header.add_near(label(".things"));
        header.mark(label(".things"));
        write_things(header);
        // Near addresses name no bank, so the header must share one with the scripts. Its labels
        // go by the map's name, the bank by its file.
        kit_.place(label(".header"), std::move(header), Place::in_bank_of("scripts." + map_.file));
    }

private:
    std::string label(const char* part) const { return "maps." + map_.name + part; }

    void complain(int line, const std::string& what) {
        kit_.complain("places/" + map_.file + ".txt", line, what);
    }

    /// The flags of all sides with a neighbour, whose records come in a fixed order.
    int add_neighbours(KitBlock& block) {
        constexpr struct {
            std::string_view name;
            int flag;
        } SIDES[] = {{"north", MAP_CONNECTION_FLAG_NORTH},
                     {"south", MAP_CONNECTION_FLAG_SOUTH},
                     {"west", MAP_CONNECTION_FLAG_WEST},
                     {"east", MAP_CONNECTION_FLAG_EAST}};
        int flags = 0;
        // The sides are the outer loop, so that records come out north, south, west, east, however
        // the file orders its neighbours. A neighbour the country does not know gets neither flag
        // nor record.
        for (const auto& [side, flag] : SIDES) {
            for (const KitMap::Neighbour& neighbour : map_.neighbours) {
                const FirstMap* other = country_.find(neighbour.map);
                if (neighbour.side == side && other) {
                    flags |= flag;
                    block.add(other->map.number);
                    add_strip(block, map_, other->map, neighbour, MAP_BUFFER);
                }
            }
        }
        return flags;
    }

    void write_things(KitBlock& block) {
        block.add(look_.beyond);
        block.add(std::ssize(map_.doors));
        for (const KitMap::Door& door : map_.doors) {
            block.add({door.y, door.x});
            add_destination(block, door);
        }
        // The count and the loop below must use the same test, or the count would not match the
        // signs that follow. Signs with an item are left out of both.
        const auto is_sign = [](const KitMap::Sign& sign) { return sign.item.empty(); };
        block.add(std::ranges::count_if(map_.signs, is_sign));
        for (const KitMap::Sign& sign : map_.signs) {
            if (is_sign(sign)) {
                block.add({sign.y, sign.x, first_.text(sign.script)});
            }
        }
        block.add(std::ssize(map_.people));
        for (const KitMap::Person& person : map_.people) {
            add_person(block, person);
        }
        for (const KitMap::Door& door : map_.doors) { // where the picture begins for who comes in
            const int width = map_.land.width() / 2;
            // The picture begins two blocks above and two to the left of the door's block. In a
            // map 10 blocks wide, a door at y 5, x 7 lies in row 2, column 3: 6 + 1 + 10 + 16 * 2
            // + 3 = 52 blocks into the buffer, which is 0xC71C. These records keep the order of
            // the doors above, so both lists share their numbering.
            block.add_word(MAP_BUFFER + 2 * SHOWN + 1 + width + (width + 2 * SHOWN) * (door.y / 2) +
                           door.x / 2);
            block.add({door.y, door.x});
        }
    }

    /// The number of the door there, from 0, and the map.
    void add_destination(KitBlock& block, const KitMap::Door& door) {
        // "mill.front" means the door "front" of the map "mill". Without a dot, find gives npos,
        // which is cut down to the length, so the whole word is the map and the door's name is
        // empty.
        const std::size_t dot = std::min(door.to.find('.'), door.to.size());
        const FirstMap* target = country_.find(door.to.substr(0, dot));
        if (door.to == "back") {
            block.add({0, WARP_TO_LAST_MAP});
            return;
        }
        // Without a dot, dot + 1 would lie past the end, where substr throws.
        const std::string name = door.to.substr(std::min(dot + 1, door.to.size()));
        // Without a target the other end only gives the expression a value; the test below looks
        // at target first and never compares it.
        const auto there = target ? std::ranges::find(target->map.doors, name, &KitMap::Door::name)
                                  : map_.doors.end();
        if (!target || there == target->map.doors.end()) {
            complain(map_.line, "The door " + door.name + " leads nowhere: " + door.to);
            return;
        }
        block.add({static_cast<int>(there - target->map.doors.begin()), target->map.number});
    }

    void add_person(KitBlock& block, const KitMap::Person& person) {
        const auto* const way = std::ranges::find(WAYS, way_of(person), &Way::word);
        const auto sprite = kit_.names.find("sprite", person.sprite);
        if (way == std::end(WAYS) || !sprite) {
            complain(person.line,
                     "There is nobody like " + person.sprite + " who " + person.way + ".");
            return;
        }
        const auto trainer = country_.trainer(map_.file, person.script);
        const bool lies = !person.item.empty();
        // An item goes before a trainer: whatever lies on the ground is written as an item even if
        // its script has a trainer.
        const int flags = lies ? OBJECT_ITEM_FLAG : trainer ? OBJECT_TRAINER_FLAG : 0;
        // The flags share a byte with the number of the text, which must therefore leave their
        // bits free. Something to pick up shows the common PICK_UP text in place of its script.
        block.add({*sprite, person.y + OBJECT_COORD_BIAS, person.x + OBJECT_COORD_BIAS,
                   way->movement, way->detail,
                   first_.text(lies ? PICK_UP : std::string_view(person.script)) | flags});
        // The length of a record depends on its flag: one more byte for an item, two for a
        // trainer, none for the rest. A kind is looked up as a species first and only then as a
        // class, whose number is raised by OPPONENT_ID_OFFSET.
        if (lies) {
            block.add(named("item", person.item, person.line));
        } else if (const auto wild = kit_.names.find("species", trainer ? trainer->kind : "")) {
            block.add({*wild, trainer->party}); // somebody wild, and the level
        } else if (trainer) {
            block.add(
                {named("class", trainer->kind, person.line) + OPPONENT_ID_OFFSET, trainer->party});
        }
    }

    int named(const char* kind, const std::string& name, int line) {
        const auto number = kit_.names.find(kind, name);
        if (!number) {
            complain(line, "There is no " + std::string(kind) + " " + name + ".");
        }
        // After a complaint 0 fills the place, so the record keeps its length and later faults are
        // found, too.
        return number.value_or(0);
    }

    Gen1Kit& kit_;
    const FirstCountry& country_;
    // map_ is the map inside first_. Both are only referred to, so the country must outlive the
    // writer.
    const FirstMap& first_;
    const KitMap& map_;
    const FirstLook look_;
};

/// One block of meadow where nothing happens.
void write_nowhere(Gen1Kit& kit) {
    constexpr int RETURN = 0xC9, MEADOW = 10;
    KitBlock header;
    // The fields follow the same order as in MapWriter::write: tileset, height, width, three
    // addresses, flags of the neighbours, address of the things.
    header.add({0, 1, 1});
    for (const char* part : {"blocks", "texts", "script"}) {
        header.add_near(std::string("nowhere.") + part);
    }
    header.add(0);
    header.add_near("nowhere.things");
    header.mark("nowhere.blocks");
    header.add(MEADOW);
    // Texts and script share a single byte. The script returns at once, and with no signs or
    // people nothing asks for a text.
    header.mark("nowhere.texts");
    header.mark("nowhere.script");
    header.add(RETURN);
    header.mark("nowhere.things");
    // What lies beyond, then no doors, no signs and no people.
    header.add({MEADOW, 0, 0, 0});
    // The label has to agree with NOWHERE, from which write_world builds it.
    kit.place("maps.nowhere.header", std::move(header));
}

/// Who comes and goes: everybody is there at first.
void write_passers(Gen1Kit& kit, const FirstCountry& country) {
    KitBlock pointers, states;
    const std::vector<Passer>& passers = country.passers();
    for (int map = 0; map < map_count(kit.id()); ++map) {
        // Only the first passer of a map is pointed to, so those of one map have to stand
        // together. A map without any gets the end of the list: after 5 passers that is 5 *
        // TOGGLE_STATE_SIZE, where END_OF_LIST stands.
        const auto first = std::ranges::find(
            passers, map, [](const Passer& passer) { return passer.map->map.number; });
        pointers.add_near("@toggleable_states",
                          static_cast<int>(first - passers.begin()) * TOGGLE_STATE_SIZE);
    }
    pointers.mark("@toggleable_states");
    for (const Passer& passer : passers) {
        pointers.add({passer.map->map.number, passer.person, TOGGLE_ON});
    }
    pointers.add(END_OF_LIST);
    kit.place("@toggleable_pointers", std::move(pointers));
}

} // namespace

void Gen1Topics::write_world(Gen1Kit& kit) {
    // The order matters: the tilesets need the country, and the maps need the looks that come from
    // the tilesets.
    const FirstCountry country(kit);
    write_first_walkers(kit);
    const auto looks = write_first_tilesets(kit, country);
    write_nowhere(kit);
    KitBlock banks, headers, songs;
    for (int number = 0; number < map_count(kit.id()); ++number) {
        const auto map = std::ranges::find(country.maps(), number,
                                           [](const FirstMap& first) { return first.map.number; });
        const bool own = map != country.maps().end();
        const std::string header =
            "maps." + (own ? map->map.name : std::string(NOWHERE)) + ".header";
        banks.add_bank(header);
        headers.add_address(header);
        const std::string music = own ? map->map.music : std::string("route");
        // 0 stands for an unknown song here, so no real song may have that number.
        const int song = kit.names.find("music", music).value_or(0);
        if (song == 0) {
            kit.complain("first/sounds.txt: No bank has the song " + music + ".");
        }
        // Low byte first: 0x1F05 becomes 0x05, 0x1F.
        songs.add({song & 0xFF, song >> 8});
        // Numbers without a map are done once their entries stand in the lists, since their header
        // is already placed.
        if (!own) {
            continue;
        }
        const auto look = looks.find(map->map.name);
        if (look == looks.end()) {
            kit.complain("first/tilesets.txt: No tileset has the map " + map->map.name + ".");
            continue;
        }
        MapWriter(kit, country, *map, look->second).write();
    }
    kit.place("@map_header_banks", std::move(banks));
    // Bank 0 can be read whichever other bank is switched in.
    kit.place("@map_headers", std::move(headers), Place::in_bank(0));
    kit.place("@map_songs", std::move(songs));
    write_passers(kit, country);
    write_hidden_things(kit, country, looks);
    kit.place_code("first/guides.txt", Place::in_bank_of("@item_names"));
}

} // namespace tavrel
