/*
 * Turns the map files of an edition into the blocks that hold its world: a header, a layout,
 * events, hooks and neighbours for each map, then the tables by which a map is found from its
 * group and number. The constructor reads all places and names their maps and scene variables
 * first, because doors, neighbours, clones and scripts may speak of maps that are written later.
 * write() then goes through the same list, place by place, and links the pieces by labels such as
 * "map.NAME.events". Problems are reported to the kit with file and line, and the work goes on, so
 * one run can show many of them.
 */
#include <algorithm>

#include "cartridge_kit/country_words.h"
#include "cartridge_kit/gen3/gen3_kit.h"
#include "cartridge_kit/gen3/world/land_painter.h"
#include "cartridge_kit/gen3/world/wide_script.h"
#include "cartridge_kit/gen3/world/wide_weathers.h"
#include "cartridge_kit/land/kit_map.h"
#include "game/core/text.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

struct Word {
    std::string_view word;
    int number;
};

// A word of the table wins. Any other word goes through number_word(), and the larger of its
// result and `otherwise` counts, so `otherwise` is a lower limit as well as a default.
// number_of(KINDS, "cave", 1) gives 4, while a word whose number comes out below 1 gives 1.
int number_of(std::span<const Word> words, std::string_view word, int otherwise) {
    const auto found = std::ranges::find(words, word, &Word::word);
    return found != words.end() ? found->number : std::max(number_word(word), otherwise);
}

constexpr Word KINDS[] = {{"town", 1},       {"city", 2},  {"route", 3},   {"cave", 4},
                          {"underwater", 5}, {"ocean", 6}, {"indoors", 8}, {"base", 9}};
constexpr Word SIDES[] = {{"south", 1}, {"north", 2}, {"west", 3},
                          {"east", 4},  {"below", 5}, {"above", 6}};

/// How people move, by the words of a map; any other way is a number.
constexpr Word WAYS[] = {{"stands", 8},     {"down", 8},   {"up", 7},      {"left", 9},
                         {"right", 10},     {"turns", 1},  {"strolls", 2}, {"up_down", 3},
                         {"left_right", 5}, {"grows", 12}, {"buried", 63}, {"unseen", 76}};
// Both repeat numbers from WAYS, because add_person() compares against them. They have to change
// together with the table.
constexpr int BURIED = 63, GROWS = 12;

/// When a map's own script runs. Some depend on the map's scene.
constexpr Word HOOKS[] = {{"load", 1}, {"frame", 2}, {"arrive", 3}, {"place", 4}, {"resume", 5}};
// 2 and 4 are "frame" and "place" in HOOKS. For these write_hooks() points to a small table with
// the scene variable instead of pointing straight to the script.
constexpr bool asks_for_scene(int hook) {
    return hook == 2 || hook == 4;
}
/// A "sign" where a room of one's own can be opened. Hadrune and Wenthal know none.
constexpr std::string_view SECRET_BASE = "secret_base";

constexpr int SCENES = 0x4050; ///< the variable of the first map's scene

// Holds every place in memory from construction on. Scene numbers depend on the order of places_,
// and find() hands out pointers into it, so nothing may be added, removed or reordered once the
// constructor is through.
class WorldWriter {
public:
    explicit WorldWriter(Gen3Kit& kit) : kit_(kit), painter_(kit) {
        name_events();
        // The shared places come first, so that the maps an edition adds of its own are counted
        // behind them and don't shift their scene variables.
        add_places("wide/places");
        constexpr const char* OWN[] = {"wide/fp", "wide/hawe", "wide/thessol"};
        // The group's value is the index here, so OWN has to keep the order in which Gen3Group
        // lists its groups.
        add_places(OWN[static_cast<int>(kit.layout.group)]);
        for (PlaceFile& place : places_) {
            for (KitMap& map : place.maps) {
                // The group is corrected in the stored map itself, before its name is registered.
                // Names, doors, clones, neighbours and the group tables thereby all use the same
                // final number.
                map.group = group_of(map.group);
                kit.names.add_map(map.name, map.group, map.number);
                // Scripts can reach a map's scene variable by this name, for instance "scene_of_"
                // followed by the map's name. It needs the complete list of places, which is why
                // it happens after both calls of add_places().
                kit.names.add("event", "scene_of_" + map.name, scene_of(map));
            }
        }
    }

    // Meant to run once per kit: a second run would place blocks under the same labels again.
    void write() {
        for (const PlaceFile& place : places_) {
            // One table for all maps of a place, since its scripts are written together. If two
            // maps of a place have somebody of the same name, the later map's number stays.
            std::map<std::string, int, std::less<>> people;
            for (const KitMap& map : place.maps) {
                for (std::size_t i = 0; i < map.people.size(); ++i) {
                    // People count from 1 in the order of the file. write_events() gives out the
                    // same ids, and the two have to agree, or a script would move somebody else.
                    people[map.people[i].name] = static_cast<int>(i) + 1;
                }
                write_map(map);
            }
            // Scripts follow the maps of their place because they need the numbers of its people,
            // which the loop above collects.
            place_wide_scripts(kit_, place.name, place.scripts, people);
        }
        write_groups();
        // The painter comes last, after write_layout() has asked it for the land of each map.
        painter_.write();
    }

private:
    // Appends in the order of reading, which decides the scene numbers that scene_of() counts out.
    void add_places(const std::string& folder) {
        std::vector<PlaceFile> files = read_places(kit_, folder);
        std::ranges::move(files, std::back_inserter(places_));
    }

    /// Hadrune and Wenthal have their large groups elsewhere.
    int group_of(int group) const {
        constexpr int OTHER_HOME = 3;
        // Only group 0 moves, and only for HAWE: there it becomes 3, and any other group stays
        // what the file says.
        return group == 0 && kit_.is(Gen3Group::HAWE) ? OTHER_HOME : group;
    }

    /// What the game itself remembers under fixed numbers.
    void name_events() {
        struct Known {
            const char* name;
            int fp, hawe, thessol;
        };
        // One row for each event, one column for each group of editions. Scripts and people then
        // use the name, and the number that fits the edition is chosen here once.
        constexpr Known KNOWN[] = {{"running", 2144, 2095, 2240},
                                   {"strength", 2089, 2053, 2185},
                                   {"hound_away", 718, 718, 718}, // only Thessol asks for it
                                   {"hedge_away", 20, 20, 20}};   // only for as long as one stays
        for (const Known& known : KNOWN) {
            kit_.names.add("event", known.name,
                           kit_.is(Gen3Group::FP)     ? known.fp
                           : kit_.is(Gen3Group::HAWE) ? known.hawe
                                                      : known.thessol);
        }
    }

    // Searches all places, so a map may refer to one from another file. Gives the first map of
    // that name, or null if there is none, which callers check before they use it.
    const KitMap* find(std::string_view name) const {
        for (const PlaceFile& place : places_) {
            for (const KitMap& map : place.maps) {
                if (map.name == name) {
                    return &map;
                }
            }
        }
        return nullptr;
    }

    void complain(const KitMap& map, const std::string& what) {
        kit_.complain(map.file, map.line, map.name + ": " + what);
    }

    // The member pointer chooses which of a weather's two numbers is wanted: `number` for a map's
    // header, `trigger` for a spot that changes the weather. An unknown word is reported and
    // counts as 0.
    int weather_of(const KitMap& map, std::string_view word, int WideWeather::*number) {
        const auto* weather = std::ranges::find(WIDE_WEATHERS, word, &WideWeather::word);
        if (weather == std::end(WIDE_WEATHERS)) {
            complain(map, "There is no weather called " + std::string(word) + ".");
            return 0;
        }
        return weather->*number;
    }

    /// Each map has a variable that tells how far its story is.
    int scene_of(const KitMap& map) const {
        // Counts the maps that stand before this one: the first gets 0x4050, the third 0x4052. The
        // comparison is by address, so the argument has to be an element of places_ and not a
        // copy. Putting a new map in the middle shifts the variables of all that follow.
        int number = SCENES;
        for (const PlaceFile& place : places_) {
            for (const KitMap& other : place.maps) {
                if (&other == &map) {
                    return number;
                }
                ++number;
            }
        }
        return number;
    }

    void write_map(const KitMap& map) {
        const std::string label = "map." + map.name;
        // Without rows there is no width and no cell to repeat beyond the edge, so nothing of this
        // map is written after the complaint.
        if (map.land.rows.empty()) {
            complain(map, "It has no land.");
            return;
        }
        write_layout(map, label);
        write_events(map, label);
        // The order of the fields is fixed: four pointers, two words, then single bytes. A map
        // without hooks or neighbours still needs its four bytes, so a zero stands for the missing
        // pointer.
        KitBlock header;
        header.add_pointer(label + ".layout");
        header.add_pointer(label + ".events");
        if (map.hooks.empty()) {
            header.add_long(0);
        } else {
            header.add_pointer(write_hooks(map, label));
        }
        if (map.neighbours.empty()) {
            header.add_long(0);
        } else {
            header.add_pointer(write_neighbours(map, label));
        }
        constexpr int SONG = 350;
        // A landmark without a number of its own, or with one below 1, falls back to 1, so the
        // layout number never becomes 0.
        const int layout_id = std::max(number_word(map.landmark), 1);
        header.add_words({SONG, layout_id});
        const bool is_dark = map.light == "dark";
        // A map that names no weather gets 0 without a complaint; only a word that isn't in the
        // table is reported. A kind that nobody knows becomes 1, the same as "town".
        header.add({88, is_dark ? 1 : 0,
                    map.weather.empty() ? 0 : weather_of(map, map.weather, &WideWeather::number),
                    number_of(KINDS, map.kind, 1)});
        // Cycling, escaping, running and the sign with the map's name are allowed everywhere.
        switch (kit_.layout.group) {
            case Gen3Group::FP:
                header.add({1, 1, 1});
                break;
            case Gen3Group::HAWE:
                header.add({1, 7, 0});
                break;
            case Gen3Group::THESSOL:
                header.add({0, 0, 15});
                break;
        }
        // The last byte brings the header to 28: 16 for the pointers, 4 for the two words, 4 for
        // light, weather and kind, 3 that differ by group, and this one.
        header.add(0);
        kit_.place(label, std::move(header));
    }

    void write_layout(const KitMap& map, const std::string& label) {
        KitBlock layout;
        layout.add_long(map.land.width());
        layout.add_long(map.land.height());
        // What one sees past the edge is a pattern of its own if the map describes it. Otherwise
        // the top left cell is repeated as two rows of two, which agrees with the 2 by 2 written
        // at the end of the layout.
        const Land beyond =
            map.beyond
                ? map.outside()
                : Land{{std::string(2, map.land.at(0, 0)), std::string(2, map.land.at(0, 0))}};
        // The edge goes before the land itself; both are drawn with the map's own look, so that
        // they share its tiles.
        layout.add_pointer(kit_.label_of("land", painter_.blocks_of(map.look, beyond)));
        layout.add_pointer(kit_.label_of("land", painter_.blocks_of(map.look, map.land)));
        layout.add_pointer("tileset.common");
        layout.add_pointer("tileset." + map.look);
        layout.add({2, 2, 0, 0}); // how much of the edge there is, where editions ask
        kit_.place(label + ".layout", std::move(layout));
    }

    std::string write_neighbours(const KitMap& map, const std::string& label) {
        KitBlock list;
        // The block starts with the number of neighbours and a pointer to the list, which lies
        // right behind in the same block.
        list.add_long(std::ssize(map.neighbours));
        list.add_pointer(label + ".list");
        list.mark(label + ".list");
        for (const KitMap::Neighbour& neighbour : map.neighbours) {
            const KitMap* other = find(neighbour.map);
            if (!other) {
                complain(map, "Nobody knows its neighbour " + neighbour.map + ".");
                continue;
            }
            // Each entry takes 12 bytes: side and shift as four bytes each, then group, number and
            // two bytes of filling. The group comes before the number here, the other way round
            // than in doors and clones.
            list.add_long(number_of(SIDES, neighbour.side, 0));
            list.add_long(neighbour.shift);
            list.add({other->group, other->number, 0, 0});
        }
        kit_.place(label + ".neighbours", std::move(list));
        return label + ".neighbours";
    }

    std::string write_hooks(const KitMap& map, const std::string& label) {
        // Two blocks grow side by side, because the list of hooks has to be in one piece while the
        // scene tables it points to lie behind it.
        KitBlock hooks, tables;
        for (const KitMap::Hook& hook : map.hooks) {
            const int type = number_of(HOOKS, hook.when, 0);
            const std::string script = map.file + "." + hook.script;
            // An entry is one byte for the type and four for the pointer, with no filling between
            // them.
            hooks.add(type);
            if (asks_for_scene(type)) {
                const std::string table = label + ".when." + hook.when;
                hooks.add_pointer(table);
                tables.mark(table);
                // The table has one row: the map's scene variable, the value 0 to compare it with,
                // and the script. The zero word after it ends the table, which works because scene
                // variables start at 0x4050 and are never 0.
                tables.add_words({scene_of(map), 0});
                tables.add_pointer(script);
                tables.add_word(0);
            } else {
                hooks.add_pointer(script);
            }
        }
        // A type of 0 ends the list, so it has to stand before the tables. With a single "frame"
        // hook the list takes 5 bytes, the end lies at 5 and its table starts at 6; add() moves
        // the table's label along.
        hooks.add(0);
        hooks.add(tables);
        kit_.place(label + ".hooks", std::move(hooks));
        return label + ".hooks";
    }

    void add_script(KitBlock& block, const KitMap& map, const std::string& script) {
        // A dash in the map file means that there is nothing to run, which the cartridge knows as
        // a null pointer.
        if (script == "-") {
            block.add_long(0);
        } else {
            block.add_pointer(map.file + "." + script);
        }
    }

    int level_of(const KitMap& map, int x, int y) {
        return painter_.level_of(map.look, map.land, x, y);
    }

    /// Somebody of another map who is seen from this one too: "says MAP.NAME" tells who.
    void add_clone(KitBlock& block, const KitMap& map, const KitMap::Person& person, int id) {
        constexpr int CLONE = 255;
        // Parts "MAP.NAME" at its first dot. The first half finds the home map, the second the
        // person in it.
        const std::size_t dot = std::min(person.script.find('.'), person.script.size() - 1);
        const KitMap* home = find(std::string_view(person.script).substr(0, dot));
        const auto twin = home ? std::ranges::find(home->people, person.script.substr(dot + 1),
                                                   &KitMap::Person::name)
                               : map.people.end();
        if (!home || twin == home->people.end()) {
            kit_.complain(map.file, person.line, "Nobody is called " + person.script + ".");
            return;
        }
        // The clone takes its looks from the person at home, but its id and its place from this
        // map.
        block.add({id, kit_.names.find("sprite", twin->sprite).value_or(0), CLONE, 0});
        block.add_words({person.x, person.y});
        // Counts from 1, as write_events() numbers the people of the home map.
        block.add_long(twin - home->people.begin() + 1);
        block.add_words({home->number, home->group});
        block.add_long(0);
        block.add_long(0);
    }

    void add_person(KitBlock& block, const KitMap& map, const KitMap::Person& person, int id) {
        // A clone has another record of the same length, so it leaves before its sprite is looked
        // up; "clone" is no sprite.
        if (person.sprite == "clone") {
            add_clone(block, map, person, id);
            return;
        }
        const auto sprite = kit_.names.find("sprite", person.sprite);
        if (!sprite) {
            kit_.complain(map.file, person.line, "Nobody looks like " + person.sprite + ".");
            return;
        }
        const int way = number_of(WAYS, person.way, 0);
        // Both events have to be known before they are looked up by name further down, or the
        // lookup would find nothing and leave a 0.
        for (const std::string& event : {person.until, person.item}) {
            if (!event.empty()) {
                kit_.names.add_event(event);
            }
        }
        // A boulder that falls through a hole takes back the event that it holds.
        const int trainer = !person.item.empty() ? kit_.names.find("event", person.item).value_or(0)
                            : way == GROWS || person.sees == 0 ? 0
                            : way == BURIED                    ? 3
                                                               : 1;
        block.add({id, *sprite, 0, 0});
        block.add_words({person.x, person.y});
        // The two ranges of movement share a byte, across in the lower half and down in the upper:
        // 2 across and 3 down give 0x32. Each has to stay below 16.
        block.add({level_of(map, person.x, person.y), way, person.across | person.down << 4, 0});
        // The first word is the event of the item if there is one. Otherwise it is 0 for whoever
        // sees nothing or grows, 3 for the buried and 1 for the rest, so somebody who strolls and
        // sees 4 steps far gets 1 and 4.
        block.add_words({trainer, person.sees});
        add_script(block, map, person.script);
        // Without `until` the event is 0. This word and the zero behind it complete the 24 bytes
        // by which write_events() counts people.
        block.add_words(
            {person.until.empty() ? 0 : kit_.names.find("event", person.until).value_or(0), 0});
    }

    void add_door(KitBlock& block, const KitMap& map, const KitMap::Door& door) {
        constexpr int WHEREVER = 127;
        // Without a dot the whole text is taken for the map's name, so the search covers "back" as
        // well; that finds its own case below.
        const std::size_t dot = std::min(door.to.find('.'), door.to.size());
        const KitMap* target = find(std::string_view(door.to).substr(0, dot));
        block.add_words({door.x, door.y});
        // Such a door has no fixed target. Both number and group are 127, and the place it leads
        // to is left for the running game to tell.
        if (door.to == "back") {
            block.add({0, 0, WHEREVER, WHEREVER});
            return;
        }
        if (target) {
            const auto exit =
                std::ranges::find(target->doors, door.to.substr(dot + 1), &KitMap::Door::name);
            // A door is stored as its position among the doors of the target map, counted from 0.
            // Doors therefore have to be written in the order of the file, as write_events() does.
            if (exit != target->doors.end()) {
                block.add({0, static_cast<int>(exit - target->doors.begin()), target->number,
                           target->group});
                return;
            }
        }
        complain(map, "Its door " + door.name + " leads to " + door.to + ", which does not exist.");
    }

    void add_sign(KitBlock& block, const KitMap& map, const KitMap::Sign& sign, int id) {
        // From which side one reads it is told by where one looks then.
        constexpr Word READ_FROM[] = {{"below", 1}, {"above", 2}, {"left", 3}, {"right", 4}};
        constexpr int HIDDEN = 7, BASE = 8;
        const bool is_base = sign.script == SECRET_BASE;
        block.add_words({sign.x, sign.y});
        // An item decides first, then the secret base, and only an ordinary sign looks at the side
        // it is read from. A side without a name or number gives 0.
        block.add({0,
                   !sign.item.empty() ? HIDDEN
                   : is_base          ? BASE
                                      : number_of(READ_FROM, sign.side, 0),
                   0, 0});
        // The last four bytes depend on the kind chosen above: item, id and one byte more, or the
        // number of the base, or a pointer to a script. They are four in each case, which keeps
        // every sign at 12 bytes.
        if (!sign.item.empty()) {
            block.add_word(kit_.names.find("item", sign.item).value_or(1));
            block.add({id, kit_.is(Gen3Group::HAWE) ? 1 : 0});
        } else if (is_base) {
            block.add_long(id + 1);
        } else {
            add_script(block, map, sign.script);
        }
    }

    void write_events(const KitMap& map, const std::string& label) {
        KitBlock people, doors, steps, signs;
        // The id counts on for each person in the file, which keeps it equal to the number that
        // write() hands to the scripts.
        for (int id = 1; const KitMap::Person& person : map.people) {
            add_person(people, map, person, id++);
        }
        for (const KitMap::Door& door : map.doors) {
            add_door(doors, map, door);
        }
        for (const KitMap::Step& step : map.steps) {
            // The step is tied to the scene variable of its map and to the scene in which it
            // counts. Six words and a pointer make 16 bytes.
            steps.add_words({step.x, step.y, 0, scene_of(map), step.scene, 0});
            add_script(steps, map, step.script);
        }
        for (const KitMap::Sky& sky : map.skies) {
            // Weather spots share the list of steps and its 16 bytes. The null pointer in place of
            // a script sets them apart, and the word that otherwise holds a variable carries the
            // weather's trigger.
            steps.add_words(
                {sky.x, sky.y, 0, weather_of(map, sky.weather, &WideWeather::trigger), 0, 0});
            steps.add_long(0);
        }
        for (int id = 0; const KitMap::Sign& sign : map.signs) {
            // Where secret bases are unknown the sign is left out altogether, and it uses up no id
            // either, so the signs after it stay numbered without a gap.
            if (sign.script != SECRET_BASE || !kit_.is(Gen3Group::HAWE)) {
                add_sign(signs, map, sign, id++);
            }
        }
        // Counts come from the bytes written, not from the map, because steps and skies share a
        // list and some signs are left out. The sizes below have to match what the add functions
        // write: 48 bytes of people are 2.
        const auto count = [](const KitBlock& list, std::size_t size) {
            return static_cast<int>(list.size() / size);
        };
        KitBlock events;
        events.add({count(people, 24), count(doors, 8), count(steps, 16), count(signs, 12)});
        for (const char* list : {".people", ".doors", ".steps", ".signs"}) {
            events.add_pointer(label + list);
        }
        for (const auto& [name, list] :
             {std::pair(".people", &people), std::pair(".doors", &doors),
              std::pair(".steps", &steps), std::pair(".signs", &signs)}) {
            // The label is set just before the list is added, so it names the first byte of the
            // list even when the list is empty.
            events.mark(label + name);
            events.add(*list);
        }
        kit_.place(label + ".events", std::move(events));
    }

    /// Numbers without a map of ours lead nowhere in particular.
    void write_groups() {
        KitBlock groups, maps;
        // The sizes come from the edition's layout, so the tables have as many groups and numbers
        // as its programs expect, whether or not our country fills them.
        const std::span<const int> sizes = kit_.layout.map_group_sizes;
        for (int group = 0; group < std::ssize(sizes); ++group) {
            const std::string list = "maps.group." + std::to_string(group);
            groups.add_pointer(list);
            maps.mark(list);
            // Each number starts out as "map.nowhere", and the maps of this group then replace
            // their own entry. A pointer is thus written for every number.
            std::vector<std::string> labels(
                static_cast<std::size_t>(sizes[static_cast<std::size_t>(group)]), "map.nowhere");
            for (const PlaceFile& place : places_) {
                for (const KitMap& map : place.maps) {
                    // A number just as large as the group is already too much: a group of 5 takes
                    // 0 to 4.
                    if (map.group == group && map.number < std::ssize(labels)) {
                        labels[static_cast<std::size_t>(map.number)] = "map." + map.name;
                    } else if (map.group == group) {
                        complain(map, "This edition has no such number.");
                    }
                }
            }
            // The lists of all groups follow each other in one block, each starting at the label
            // that its entry in `groups` points to.
            for (const std::string& label : labels) {
                maps.add_pointer(label);
            }
        }
        kit_.place("maps", std::move(maps));
        kit_.place_table("map_groups", std::move(groups));
    }

    Gen3Kit& kit_;
    LandPainter painter_;
    std::vector<PlaceFile> places_;
};

} // namespace

// The writer lives only for this call; what it made stays behind in the kit.
void Gen3Topics::write_world(Gen3Kit& kit) {
    WorldWriter(kit).write();
}

} // namespace tavrel
