/*
 * Builds the world from the place files: a header for each map, what the header points to, and the
 * table by which maps are found. write_world gathers the maps and has write_tilesets turn their
 * land into blocks. A MapWriter for each map then places attributes, hooks and events and returns
 * the header. The parts find one another by labels such as "maps.NAME.events", so the names of
 * maps must agree throughout. The scripts follow when the people have their numbers.
 */
#include <algorithm>

#include "cartridge_kit/gen2/world/world_maps.h"
#include "cartridge_kit/land/neighbour_strip.h"

namespace tavrel {

namespace {

// NEVER fills the hours of a person who is not bound to any, and NO_EVENT stands where no event
// decides whether somebody is there.
constexpr int NEVER = 0xFF, NO_EVENT = 0xFFFF;

// The result points into the table itself, or is null if no row has the name.
template <typename Row, std::size_t N>
const Row* find(const Row (&rows)[N], std::string_view name) {
    const auto* const found = std::ranges::find(rows, name, &Row::name);
    return found == std::end(rows) ? nullptr : found;
}

struct Word {
    std::string_view name;
    int number;
};
constexpr Word KINDS[] = {{"town", 1}, {"route", 2}, {"indoors", 3},
                          {"cave", 4}, {"gate", 6},  {"dungeon", 7}};
constexpr Word LIGHTS[] = {{"auto", 0}, {"day", 1}, {"night", 2}, {"morning", 3}, {"dark", 4}};
constexpr Word SIDES[] = {{"any", 0}, {"below", 1}, {"above", 2}, {"left", 3}, {"right", 4}};
constexpr Word HOOKS[] = {{"tiles", 1}, {"objects", 2}, {"newmap", 5}};
// These go on where SIDES ends, because the same byte of a sign holds either a side or one of
// them.
constexpr int WHEN = 5, UNLESS = 6, HIDDEN_ITEM = 7;

/// How somebody on a map behaves.
constexpr Word WAYS[] = {
    {"stands", 1},    {"strolls", 2}, {"turns", 3},     {"up_down", 4}, {"left_right", 5},
    {"down", 6},      {"up", 7},      {"left", 8},      {"right", 9},   {"looks_about", 10},
    {"big", 21},      {"hops", 22},   {"odd_tree", 23}, {"rock", 24},   {"boulder", 25},
    {"big_doll", 33}, {"swims", 36},
};
// A person who is neither has kind 0.
constexpr int ITEM_BALL = 1, TRAINER = 2;

/// Writes one map. Everything that its scripts' file holds lies in one bank.
class MapWriter {
public:
    // The map and the list of maps are not copied; both must outlive the writer and stay unchanged
    // meanwhile.
    MapWriter(Gen2Kit& kit, const KitMap& map, std::span<const KitMap> all, int beyond)
        : kit_(kit), map_(map), all_(all), beyond_(beyond) {}

    /// The nine bytes by which the cartridge knows the map; the rest is put in.
    KitBlock write() {
        write_attributes();
        write_hooks();
        write_events();
        KitBlock header;
        header.add_bank(label(".attributes"));
        header.add({look_number(kit_, map_.look), word(KINDS, map_.kind)});
        header.add_address(label(".attributes"));
        header.add({named("landmark", map_.landmark), named("music", map_.music)});
        // The light takes the lower four bits and 0x10 says that there is no telephone: a night
        // map without one has 0x12.
        header.add((map_.has_phone ? 0 : 0x10) + word(LIGHTS, map_.light));
        header.add(map_.fish);
        return header;
    }

private:
    std::string label(const char* part) const { return "maps." + map_.name + part; }
    // Scripts belong to the file and not to the map, so maps of one file can share them.
    std::string script(const std::string& name) const { return map_.file + "." + name; }

    void complain(int line, const std::string& what) {
        kit_.complain("places/" + map_.file + ".txt", line, what);
    }

    template <std::size_t N>
    int word(const Word (&words)[N], const std::string& name) {
        const Word* found = find(words, name);
        if (!found) {
            complain(map_.line, "Nobody knows what \"" + name + "\" means.");
        }
        // An unknown word is reported and counts as 0, so that the writing goes on and further
        // mistakes are reported as well. named does the same.
        return found ? found->number : 0;
    }

    int named(const char* kind, const std::string& name) {
        const auto number = kit_.names.find(kind, name);
        if (!number) {
            complain(map_.line, "There is no " + std::string(kind) + " " + name + ".");
        }
        return number.value_or(0);
    }

    const KitMap* map_named(std::string_view name) const {
        const auto found = std::ranges::find(all_, name, &KitMap::name);
        return found == all_.end() ? nullptr : &*found;
    }

    void write_attributes() {
        KitBlock block;
        // Land is measured in cells and the cartridge counts blocks of two by two: 20 cells by 18
        // are written as height 9, width 10.
        block.add({beyond_, map_.land.height() / 2, map_.land.width() / 2});
        block.add_far(label(".blocks"));
        // One bank serves both hooks and events, which is why both are placed in the bank of the
        // map's file.
        block.add_bank(label(".events"));
        block.add_address(label(".hooks"));
        block.add_address(label(".events"));
        int flags = 0;
        KitBlock records;
        constexpr Word FLAGS[] = {{"north", 8}, {"south", 4}, {"west", 2}, {"east", 1}};
        // The outer loop goes by side, so the records come as north, south, west, east, whatever
        // order the file lists them in. Neighbours in the north and east give the flags 8 | 1 = 9.
        for (const Word& side : FLAGS) {
            for (const KitMap::Neighbour& neighbour : map_.neighbours) {
                if (neighbour.side == side.name) {
                    flags |= side.number;
                    add_neighbour(records, neighbour);
                }
            }
        }
        block.add(flags);
        block.add(records);
        kit_.place(label(".attributes"), std::move(block));
    }

    void add_neighbour(KitBlock& block, const KitMap::Neighbour& neighbour) {
        constexpr int BUFFER = 0xC800;
        const KitMap* other = map_named(neighbour.map);
        // A shift is counted in cells, two to a block, so an odd one cannot be written. Comparing
        // with 0 catches negative ones too, since -3 % 2 is -1.
        if (!other || neighbour.shift % 2 != 0) {
            complain(map_.line,
                     "There is no map " + neighbour.map + ", or it lies half a block off.");
            return;
        }
        block.add({other->group, other->number});
        add_strip(block, map_, *other, neighbour, BUFFER);
    }

    void write_hooks() {
        KitBlock block;
        block.add(std::ssize(map_.scenes));
        for (const std::string& scene : map_.scenes) {
            block.add_near(script(scene));
            block.add_word(0);
        }
        block.add(std::ssize(map_.hooks));
        for (const KitMap::Hook& hook : map_.hooks) {
            block.add(word(HOOKS, hook.when));
            block.add_near(script(hook.script));
        }
        // Scripts are referred to without a bank, so the hooks must lie in the same one as the
        // scripts of the file.
        kit_.place(label(".hooks"), std::move(block), Place::in_bank_of(map_.file));
    }

    void write_events() {
        // Rows in block have a fixed length. What a row merely points to is collected in data and
        // added behind the last table.
        KitBlock block, data;
        block.add_word(0);
        block.add(std::ssize(map_.doors));
        for (const KitMap::Door& door : map_.doors) {
            block.add({door.y, door.x});
            add_destination(block, door);
        }
        block.add(std::ssize(map_.steps));
        for (const KitMap::Step& step : map_.steps) {
            block.add({step.scene, step.y, step.x, 0});
            block.add_near(script(step.script));
            block.add_word(0);
        }
        block.add(std::ssize(map_.signs));
        for (const KitMap::Sign& sign : map_.signs) {
            block.add({sign.y, sign.x});
            // A sign is one of three things: a script that depends on an event, a plain script, or
            // a hidden item. The first and the last need an entry in data.
            if (!sign.event.empty()) {
                // The size of data makes the label unique, because every entry makes data longer.
                // The first is ".asks_0"; its event and address take four bytes, so the next
                // number is 4.
                const std::string asks = label((".asks_" + std::to_string(data.size())).c_str());
                block.add(sign.side == "when" ? WHEN : UNLESS);
                block.add_near(asks);
                data.mark(asks);
                data.add_word(named("event", sign.event));
                data.add_near(script(sign.script));
                continue;
            }
            if (sign.item.empty()) {
                block.add(word(SIDES, sign.side.empty() ? "any" : sign.side));
                block.add_near(script(sign.script));
                continue;
            }
            block.add(HIDDEN_ITEM);
            const std::string hidden = label((".hidden_" + std::to_string(data.size())).c_str());
            block.add_near(hidden);
            data.mark(hidden);
            // The same item may be hidden twice on a map, so the size of data becomes part of the
            // event's name and each gets its own. The event therefore changes its name when
            // entries before it are added or removed.
            data.add_word(found(sign.item + std::to_string(data.size())));
            data.add(named("item", sign.item));
        }
        block.add(std::ssize(map_.people));
        for (const KitMap::Person& person : map_.people) {
            add_person(block, data, person);
        }
        block.add(data);
        kit_.place(label(".events"), std::move(block), Place::in_bank_of(map_.file));
    }

    /// What the game remembers of a thing that lies about.
    int found(const std::string& what) {
        const std::string event = "found_" + what + "_at_" + map_.name;
        // The event must be added before it can be found.
        kit_.names.add_event(event);
        return kit_.names.find("event", event).value_or(0);
    }

    void add_destination(KitBlock& block, const KitMap::Door& door) {
        constexpr int BACK = 255;
        // "house.front" means the door "front" of the map "house". Without a dot, a door with an
        // empty name is looked for.
        const std::size_t dot = door.to.find('.');
        const KitMap* target = map_named(door.to.substr(0, dot));
        if (door.to == "back") {
            // "back" names no door of its own; 255 and this map's own numbers are written instead.
            block.add({BACK, map_.group, map_.number});
            return;
        }
        const std::string name = dot == door.to.npos ? "" : door.to.substr(dot + 1);
        const auto there = target ? std::ranges::find(target->doors, name, &KitMap::Door::name)
                                  : std::vector<KitMap::Door>::const_iterator();
        // Without a target, there is an empty iterator that must not be compared, so the target
        // has to be asked about first.
        if (!target || there == target->doors.end()) {
            complain(map_.line, "The door " + door.name + " leads nowhere: " + door.to);
            // Three zeros keep the row at its full length, so that the doors after it stay in
            // step.
            block.add({0, 0, 0});
            return;
        }
        // Doors are counted from 1 in the order of the target's file, so moving one there changes
        // the numbers written here.
        block.add(there - target->doors.begin() + 1);
        block.add({target->group, target->number});
    }

    void add_person(KitBlock& block, KitBlock& data, const KitMap::Person& person) {
        constexpr int FIRST_CELL = 4, OWN_COLOURS = 8;
        const Word* way = find(WAYS, person.way);
        const auto sprite = kit_.names.find("sprite", person.sprite);
        if (!way || !sprite) {
            complain(person.line,
                     "There is nobody like " + person.sprite + " who " + person.way + ".");
            return;
        }
        // An item takes precedence: somebody who has one is an item ball, even if sees is set.
        const int kind = !person.item.empty() ? ITEM_BALL : person.sees > 0 ? TRAINER : 0;
        int colours = 0;
        if (!person.colours.empty()) {
            // Own colours are 8 to 15 and go into the upper half of the byte. A blue trainer has 8
            // + 1 = 9 and gets 9 << 4 | 2 = 0x92. Without colours the upper half stays 0.
            colours = OWN_COLOURS + word(COLOURS, person.colours);
        }
        block.add({*sprite, person.y + FIRST_CELL, person.x + FIRST_CELL, way->number});
        // Both distances share a byte and must be below 16: 2 across and 1 down give 0x12.
        block.add(person.across | person.down << 4);
        block.add({NEVER, person.times == 0 ? NEVER : person.times});
        block.add({colours << 4 | kind, person.sees});
        int event = NO_EVENT;
        if (!person.until.empty()) {
            event = named("event", person.until);
        }
        if (kind == ITEM_BALL) {
            const std::string item = label(("." + person.name).c_str());
            block.add_near(item);
            data.mark(item);
            data.add({named("item", person.item), person.count});
            // An item ball is governed by the event of its having been found, which replaces the
            // one named by "until".
            event = found(person.name);
        } else {
            block.add_near(script(person.script));
        }
        block.add_word(event);
    }

    static constexpr Word COLOURS[] = {{"red", 0},  {"blue", 1},   {"green", 2}, {"brown", 3},
                                       {"pink", 4}, {"silver", 5}, {"tree", 6},  {"rock", 7}};

    Gen2Kit& kit_;
    const KitMap& map_;
    const std::span<const KitMap> all_;
    const int beyond_;
};

KitMap meadow(std::string_view name, int group, int number, int width, int height) {
    KitMap map;
    map.file = "meadows";
    map.name = name;
    map.group = group;
    map.number = number;
    map.kind = "route";
    map.look = "outdoors";
    map.landmark = "NOWHERE";
    map.music = "route";
    map.beyond = '.';
    // The land is nothing but '.', as is what lies beyond it.
    map.land.rows.assign(static_cast<std::size_t>(height),
                         std::string(static_cast<std::size_t>(width), '.'));
    return map;
}

} // namespace

void write_world(Gen2Kit& kit) {
    std::vector<PlaceFile> files = places_of(kit);
    std::vector<KitMap> maps;
    for (const PlaceFile& file : files) {
        maps.insert(maps.end(), file.maps.begin(), file.maps.end());
    }
    // Every other number is the same small piece of land.
    maps.push_back(meadow(SMALL_MEADOW, 1, 1, 2, 2));
    // The meadows come last, so their headers replace those of other maps with the numbers 1, 1
    // and 1, 2. After this the list must not change, as the writers below refer to it.
    maps.push_back(meadow(LARGE_MEADOW, 1, 2, 32, 76));
    // The meadows have no scripts, but their hooks and events are placed in the bank of "meadows",
    // so something must bear that name.
    kit.place("meadows", Bytes{0});

    write_land_colours(kit);
    write_motions(kit);
    // This places the blocks that the attributes of the maps point to, and tells which block
    // surrounds each map.
    const auto beyond = write_tilesets(kit, maps);

    std::map<std::pair<int, int>, KitBlock> headers;
    for (const KitMap& map : maps) {
        // A map is missing here if its look is not in the list of looks. It gets no header, and
        // its number falls back to the small meadow.
        const auto outside = beyond.find(map.name);
        if (outside == beyond.end()) {
            kit.complain("places/" + map.file + ".txt: No land looks like " + map.look + ".");
            continue;
        }
        headers[{map.group, map.number}] = MapWriter(kit, map, maps, outside->second).write();
    }
    KitBlock groups, all;
    for (int group = 1; const int count : kit.layout.map_group_counts) {
        const std::string label = "maps.group." + std::to_string(group);
        // The addresses of the groups come first and their headers after them, group by group, as
        // the headers of a group are found by counting from its label.
        groups.add_near(label);
        all.mark(label);
        for (int number = 1; number <= count; ++number) {
            const auto own = headers.find({group, number});
            // Gaps are filled with the small meadow at 1, 1, because a missing header would shift
            // those behind it.
            all.add(own == headers.end() ? headers[{1, 1}] : own->second);
        }
        ++group;
    }
    groups.add(all);
    kit.place("@map_group_pointers", std::move(groups));

    // The scripts come last: they know people by the places that these have on their maps.
    for (const PlaceFile& file : files) {
        // People are numbered from 2 in the order of the map's file, which is also the order of
        // their rows in the events: the first is 2, the next 3.
        constexpr int FIRST_PERSON = 2;
        for (const KitMap& map : file.maps) {
            for (int number = FIRST_PERSON; const KitMap::Person& person : map.people) {
                kit.names.add("person", person.name, number++);
            }
        }
        kit.place_scripts(file.name, file.scripts);
    }
    write_standard_scripts(kit);
}

} // namespace tavrel
