/*
 * Builds a third-generation cartridge in memory from maps drawn as text. field_cartridge() goes
 * through the maps once and collects headers, layouts, trainer battles and special behaviours,
 * then adds the tilesets and object data that the maps share. The sections refer to each other by
 * small made-up numbers, so a number used in a header or an object row must also be a key in the
 * table that holds the thing itself. Further changes to the builder have to come before build(),
 * which field_game() calls at once.
 */
#include "test_game/test_field.h"

#include <algorithm>

#include "game/core/text.h"
#include "game/gen3/gen3_group.h"
#include "game/gen3/world/effects.h"
#include "game/gen3/world/metatile.h"
#include "game/gen3/world/sprite_format.h"

namespace tavrel {

namespace {

using Ground = TestFieldMap::Ground;

// Each map starts with its own copy, so a test can change letters on one map without touching
// another. A ground that names no metatile uses its behaviour as the metatile's number, so
// behaviours here must stay below 256, the size of the first tileset.
const std::map<char, Ground> LETTERS = {
    {'.', {}},
    {'#', {.collision = 1}},
    {',', {.elevation = 0}},
    {'w', {.behavior = 2}},
    {'W', {.behavior = 3}},
    {'s', {.behavior = 33}},
    {'_', {.behavior = 22}},
    {'~', {.behavior = 21, .elevation = 1}},
    {'D', {.behavior = 105, .collision = 1}},
    {'>', {.behavior = 56, .collision = 1}},
    {'<', {.behavior = 57, .collision = 1}},
    {'^', {.behavior = 58, .collision = 1}},
    {'v', {.behavior = 59, .collision = 1}},
};

// Where the parts of every map lie in the cartridge that never was.
constexpr int TILESET = 1, LAYOUTS = 1000, ANIMS = 1, THING_ANIMS = 2, IMAGES = 1, IMAGE = 1,
              PALETTE = 1, INDOORS = 1, OUTDOORS = 2, HEAT = 1;
constexpr int PALETTE_TAG = 4352, OBJECTS = 240, METATILES = 256, MOVEMENT_TYPES = 81;
constexpr int FIRST_SURFABLE = 16, LAST_SURFABLE = 21;

// Low byte first, and whatever lies above 16 bits is dropped: 4117 becomes 21, 16.
List word(int value) {
    return {value & 255, value >> 8 & 255};
}

void append(List& bytes, const List& more) {
    bytes.insert(bytes.end(), more.begin(), more.end());
}

Record run(List bytes) {
    return {{"bytes", std::move(bytes)}};
}

std::string key_of(MapId id) {
    return format_text("%d:%d", id.group, id.number);
}

Record cell_record(Cell cell, int elevation) {
    return {{"x", cell.x}, {"y", cell.y}, {"elevation", elevation}};
}

Record object_record(const Gen3ObjectTemplate& object) {
    Record row = cell_record(object.cell, object.elevation);
    row["local_id"] = object.local_id;
    row["graphics_id"] = object.graphics_id;
    row["kind"] = object.kind;
    // A clone stands for an object of another map, so its row names that object and ends here,
    // without movement, script or flag.
    if (object.is_clone()) {
        row["target_local_id"] = object.target_row;
        row["target_group"] = object.target.group;
        row["target_number"] = object.target.number;
        return row;
    }
    row["movement_type"] = object.movement_type;
    row["movement_range_x"] = object.movement_range.x;
    row["movement_range_y"] = object.movement_range.y;
    row["trainer_type"] = object.trainer_type;
    row["trainer_sight_or_berry_tree_id"] = object.sight_or_berry_tree;
    row["script_offset"] = object.script;
    row["flag"] = object.flag;
    return row;
}

template <typename Row, typename Make>
List records_of(const std::vector<Row>& rows, Make make) {
    List records;
    for (const Row& row : rows) {
        records.push_back(make(row));
    }
    return records;
}

Record events_record(const Gen3Map& map) {
    return {
        {"objects", records_of(map.objects, object_record)},
        {"warps", records_of(map.warps,
                             [](const Gen3WarpEvent& warp) {
                                 Record row = cell_record(warp.cell, warp.elevation);
                                 row["group"] = warp.map.group;
                                 row["number"] = warp.map.number;
                                 row["warp_id"] = warp.warp;
                                 return row;
                             })},
        {"coords", records_of(map.coords,
                              [](const Gen3CoordEvent& coord) {
                                  Record row = cell_record(coord.cell, coord.elevation);
                                  row["variable"] = coord.variable;
                                  row["value"] = coord.value;
                                  row["script_offset"] = coord.script;
                                  return row;
                              })},
        {"backgrounds", records_of(map.backgrounds,
                                   [](const Gen3BackgroundEvent& background) {
                                       Record row =
                                           cell_record(background.cell, background.elevation);
                                       row["kind"] = background.kind;
                                       row["script_offset"] = background.script;
                                       row["secret_base_id"] = background.secret_base;
                                       return row;
                                   })},
    };
}

Record script_record(const Gen3MapScript& script) {
    return {{"type", script.type},
            {"script_offset", script.script},
            {"conditions", records_of(script.conditions, [](const auto& condition) {
                 return Record{{"variable", condition.variable},
                               {"value", condition.value},
                               {"script_offset", condition.script}};
             })}};
}

// The layout number must be the key under which field_cartridge() stores the drawing of the same
// map. Both tilesets are shared by all maps, and the border of 2 by 2 matches the four blocks that
// layout_record() writes.
Record header_record(const TestFieldMap& map, int layout) {
    const Gen3Map& events = map.events;
    return {
        {"group", events.id.group},
        {"number", events.id.number},
        {"layout_offset", layout},
        {"primary_tileset_offset", TILESET},
        {"secondary_tileset_offset", TILESET + 1},
        {"width", events.width},
        {"height", events.height},
        {"border_width", 2},
        {"border_height", 2},
        {"layout_id", events.layout_id},
        {"music", events.music},
        {"map_type", events.type},
        {"weather", static_cast<int>(events.weather)},
        {"allow_running", events.allow_running},
        {"allow_cycling", events.allow_cycling},
        {"allow_escaping", events.allow_escaping},
        {"connections", records_of(events.connections,
                                   [](const Gen3Connection& connection) {
                                       return Record{
                                           {"direction", static_cast<int>(connection.side)},
                                           {"offset", connection.offset},
                                           {"group", connection.map.group},
                                           {"number", connection.map.number}};
                                   })},
        {"events", events_record(events)},
        {"map_scripts", records_of(events.scripts, script_record)},
    };
}

// The trainer's number is split low byte first: trainer 300 gives 44 and 1.
Record battle_record(const TestFieldMap::Battle& battle) {
    return {{"command", "trainerbattle"},
            {"bytes", List{92, battle.mode, battle.trainer & 255, battle.trainer >> 8}}};
}

// Packs a cell into 16 bits: metatile in bits 0 to 9, collision from bit 10, elevation from bit
// 12. A door has behaviour 105, collision 1 and elevation 3, so 105 + 1024 + 12288 = 13417. The
// metatile must stay below 1024 and the collision below 4, or they run into the next field.
int word_of(const Ground& ground) {
    const int metatile = ground.metatile < 0 ? ground.behavior : ground.metatile;
    return metatile | ground.collision << 10 | ground.elevation << 12;
}

Record layout_record(const TestFieldMap& map) {
    List blocks, border;
    for (const std::string& row : map.rows) {
        for (const char letter : row) {
            // at() throws std::out_of_range for a letter without a ground, so a slip in a drawing
            // stops the test at once.
            append(blocks, word(word_of(map.letters.at(letter))));
        }
    }
    for (int i = 0; i < 4; ++i) {
        append(border, word(word_of({})));
    }
    return {{"blocks", run(std::move(blocks))}, {"border", run(std::move(border))}};
}

/// A tileset in which every metatile below 256 behaves like its own number.
Record tileset_record(int first, int attribute_size, const std::map<int, int>& behaviors) {
    List attributes;
    for (int i = 0; i < METATILES; ++i) {
        // A behaviour given by a test wins. Otherwise the first tileset uses the metatile's own
        // number and the second uses 0: entry 5 behaves as 5 in the first and as 0 in the second.
        const auto own = behaviors.find(first + i);
        append(attributes, word(own != behaviors.end() ? own->second : first == 0 ? i : 0));
        // The behaviour fills the first two bytes and zeros pad the rest: two more where
        // attributes take 4 bytes, none where they take 2.
        append(attributes, List(static_cast<std::size_t>(attribute_size - 2), Value(0)));
    }
    return {{"secondary", first != 0},
            {"metatile_offset", first},
            {"metatile_count", METATILES},
            {"attribute_size", attribute_size},
            {"metatiles", run(List(METATILES * 16, Value(0)))},
            {"attributes", run(std::move(attributes))}};
}

/// The band behind a creature that uses a field move. Each word of it names its own column.
Record streaks(int tile_bytes) {
    // Three parts lie one after the other: the tile bytes, 32 bytes of 7, and 320 words that run
    // ten times through the columns 0 to 31. With 128 tile bytes that makes 128 + 32 + 640 = 800
    // bytes.
    List bytes(static_cast<std::size_t>(tile_bytes), Value(0x11));
    append(bytes, List(32, Value(7)));
    for (int i = 0; i < 320; ++i) {
        append(bytes, word(i % 32));
    }
    return run(std::move(bytes));
}

// The image sits in the low 16 bits and the frames above them, so command(0, 4) is 262144.
constexpr int command(int image, int frames) {
    return image | frames << 16;
}

List ending_anim() {
    return {command(0, 4), command(0, 4), Gen3SpriteFormat::END};
}

/// Standing, walking at four paces, and twenty sequences that come to an end.
List object_anims() {
    // A sequence's number is its position, so the order matters: 0 to 3 stand, 4 to 19 walk, with
    // four directions for each pace, and 20 to 39 end. That makes 40, as many as scripts_record()
    // gives to things, so a number that exists in one table exists in the other.
    List anims;
    for (int direction = 0; direction < 4; ++direction) {
        anims.push_back(List{command(0, 16), Gen3SpriteFormat::JUMP});
    }
    for (const int frames : {8, 4, 2, 1}) {
        for (int direction = 0; direction < 4; ++direction) {
            anims.push_back(List{command(0, frames), command(0, frames), command(0, frames),
                                 command(0, frames), Gen3SpriteFormat::JUMP});
        }
    }
    for (int more = 0; more < 20; ++more) {
        anims.push_back(ending_anim());
    }
    return anims;
}

Record effect_record(int height, int animations, int palette_tag = PALETTE_TAG) {
    // Ten commands of 4 frames and the end mark, 40 frames in all. Each animation is a copy of
    // this sequence, and a count of 0 leaves the list empty, as for the shadows.
    List sequence;
    for (int i = 0; i < 10; ++i) {
        sequence.push_back(command(0, 4));
    }
    sequence.push_back(Gen3SpriteFormat::END);
    return {{"images", IMAGES},
            {"anims", List(static_cast<std::size_t>(animations), Value(sequence))},
            {"width", 16},
            {"height", height},
            {"palette_tag", palette_tag},
            {"palette_offset", PALETTE}};
}

void add_effects(Record& scripts, Gen3Group group) {
    // Rows are keyed by the effect's number as text, and a number that comes twice keeps the later
    // row.
    const auto templates = [](const auto& rows) {
        Record made;
        for (const Gen3Effect::Template& row : rows) {
            made[std::to_string(row.effect)] = effect_record(row.height, row.animations);
        }
        return made;
    };
    scripts["grass_templates"] = templates(Gen3Effect::GRASS_TEMPLATES);
    Record on_map = templates(Gen3Effect::MAP_TEMPLATES);
    // These templates are added for this group alone. For the others secret_power_templates is
    // left out, not stored empty.
    if (is_tolquay(group)) {
        on_map[std::to_string(Gen3Effect::BERRY_SPARKLE)] = effect_record(16, 1);
        Record entrances;
        for (const int effect :
             {Gen3Effect::CAVE_ENTRANCE, Gen3Effect::TREE_ENTRANCE, Gen3Effect::SHRUB_ENTRANCE}) {
            entrances[std::to_string(effect)] = effect_record(16, 4);
        }
        scripts["secret_power_templates"] = std::move(entrances);
    }
    scripts["map_effect_templates"] = std::move(on_map);
    const auto single = [](int effect, Record row) {
        return Record{{std::to_string(effect), std::move(row)}};
    };
    scripts["ash_template"] = single(Gen3Effect::ASH_PUFF, effect_record(16, 1));
    scripts["surf_blob_template"] =
        single(Gen3Effect::SURF_BLOB, effect_record(32, 4, Gen3SpriteFormat::NO_TEMPLATE_TAG));
    scripts["cut_grass_template"] = single(Gen3Effect::CUT_GRASS, effect_record(8, 1));
    scripts["fly_bird_template"] =
        single(Gen3Effect::BIRD_TEMPLATE, effect_record(32, 5, Gen3SpriteFormat::NO_TEMPLATE_TAG));
    Record icons;
    for (const int effect : Gen3Effect::icons(group)) {
        icons[std::to_string(effect)] = effect_record(16, 5, Gen3SpriteFormat::NO_TEMPLATE_TAG);
    }
    scripts["icon_templates"] = std::move(icons);
    scripts["shadow_templates"] = List(4, Value(effect_record(8, 0)));
}

/// The way that an object of a type looks at first.
int facing_of_type(int type) {
    // One entry for each type from 29 to 52, so the array must keep its 24 values: type 29 gives 2
    // and type 52 gives 4.
    constexpr int ROUTES[] = {2, 4, 1, 3, 2, 3, 1, 4, 3, 2, 4, 1,
                              4, 2, 3, 1, 2, 1, 3, 4, 2, 1, 3, 4};
    if (type >= 7 && type <= 10) {
        return type == 7 ? 2 : type == 8 ? 1 : type - 6;
    }
    if (type >= 25 && type <= 28) {
        return type == 25 ? 2 : type == 26 ? 1 : type - 24;
    }
    if (type >= 29 && type <= 52) {
        return ROUTES[type - 29];
    }
    if ((type >= 53 && type <= 56) || (type >= 59 && type <= 62)) {
        constexpr int COPIES[] = {2, 1, 3, 4};
        // The two ranges start 6 apart, so the remainder maps both onto the same four entries: 53
        // and 59 give index 0, 56 and 62 give index 3.
        return COPIES[(type - 53) % 6];
    }
    // From 64 to 75 the directions 1 to 4 repeat: 64 gives 1, 67 gives 4, 68 gives 1 again. Types
    // outside all the ranges face 1.
    return type >= 64 && type <= 75 ? (type - 64) % 4 + 1 : 1;
}

List movement_types(Gen3Group group) {
    List types;
    // A type is its position in the list, so the length decides which types exist: 0 to 76 in the
    // FP group, 0 to 80 elsewhere.
    for (int type = 0; type < (group == Gen3Group::FP ? 77 : MOVEMENT_TYPES); ++type) {
        const bool ranged =
            (type >= 2 && type <= 6) || (type >= 25 && type <= 56) || (type >= 59 && type <= 62);
        types.push_back(Record{{"ranged", ranged}, {"facing", facing_of_type(type)}});
    }
    return types;
}

/// People stand and walk for ever; trees, rocks, berries and whoever poses do what they do and come
/// to an end.
List objects_record(const Record& person) {
    List objects(OBJECTS, Value(person));
    // A thing differs from a person in its animation table alone; images, size and palette stay
    // the same.
    Record thing = person;
    thing["anims"] = THING_ANIMS;
    for (const int graphics : {3, 10, 11, 12, 13, 14, 82, 86, 93, 95, 96}) {
        objects[static_cast<std::size_t>(graphics)] = thing;
    }
    return objects;
}

Record scripts_record(Gen3Group group) {
    const Record object{{"palette_tag", PALETTE_TAG},
                        {"reflection_palette_tag", PALETTE_TAG},
                        {"width", 16},
                        {"height", 32},
                        {"palette_slot", 0},
                        {"shadow_size", 1},
                        {"tracks", 1},
                        {"oam", Record{{"shape", 2}, {"size", 2}, {"priority", 2}}},
                        {"images", IMAGES},
                        {"anims", ANIMS},
                        {"affine_anims", ANIMS}};
    List surfable;
    for (int behavior = FIRST_SURFABLE; behavior <= LAST_SURFABLE; ++behavior) {
        surfable.push_back(behavior);
    }
    List berries;
    // Berries count from 1 while the list starts at 0, so berry 43 lies at index 42.
    for (int berry = 1; berry <= 43; ++berry) {
        Record row{{"stage_minutes", 60}, {"min_yield", 2}, {"max_yield", 5}};
        if (is_tolquay(group)) {
            row["berry_graphics"] = List{10, 11, 12, 13, 14};
            row["berry_palettes"] = List{2, 3, 4, 5, 6};
            row["berry_images"] = IMAGES;
        }
        berries.push_back(std::move(row));
    }
    // The tables are keyed by the same constants that the object rows hold, so both ends change
    // together. The image list names IMAGE, whose bytes field_cartridge() puts into the tileset
    // section, and the 4 beside it equals the length of that run.
    Record scripts{
        {"object_graphics", objects_record(object)},
        {"sprite_anims", Record{{std::to_string(ANIMS), object_anims()},
                                {std::to_string(THING_ANIMS), List(40, Value(ending_anim()))}}},
        {"step_anims", Record{{std::to_string(ANIMS), List{1, 3, 0, 2}}}},
        {"affine_anims",
         Record{{std::to_string(ANIMS),
                 List(4, Value(List{List{0, 0, 0, 16}, List{Gen3SpriteFormat::AFFINE_END, 0}}))}}},
        {"sprite_images", Record{{std::to_string(IMAGES), List(1, List{IMAGE, 4})}}},
        {"object_palettes",
         Record{{"rows", List(1, List{PALETTE_TAG, PALETTE})},
                {"tag_sets", List(4, Value(List(10, Value(PALETTE_TAG))))},
                {"player_reflections",
                 Record{{std::to_string(PALETTE_TAG), List(4, Value(PALETTE_TAG))}}},
                {"special_reflections",
                 Record{{std::to_string(PALETTE_TAG), List(4, Value(PALETTE_TAG))}}}}},
        {"surfable_behaviors", std::move(surfable)},
        {"movement_types", movement_types(group)},
        {"berries", std::move(berries)},
    };
    if (group == Gen3Group::THESSOL) {
        scripts["kettrin_graphics"] = List(7, Value(object));
    }
    add_effects(scripts, group);
    return scripts;
}

} // namespace

// The body reads rows because drawn has been moved from. Width comes from the first row, so the
// others must be as long, and at(0) throws std::out_of_range when nothing is drawn. Both sizes are
// set here once: a test that changes rows later has to set events.width and events.height too.
TestFieldMap::TestFieldMap(MapId id, std::vector<std::string> drawn)
    : rows(std::move(drawn)), letters(LETTERS) {
    events.id = id;
    events.width = static_cast<int>(rows.at(0).size());
    events.height = static_cast<int>(rows.size());
    events.type = 3; // a road
    events.allow_running = events.allow_cycling = true;
}

TestGameBuilder field_cartridge(std::string_view edition, const std::vector<TestFieldMap>& maps) {
    const Gen3Group group = gen3_group(edition);
    Record headers, layouts, instructions;
    std::map<int, int> behaviors;
    int layout = LAYOUTS;
    for (const TestFieldMap& map : maps) {
        headers[key_of(map.events.id)] = header_record(map, layout);
        // The number goes up after the header above has used it, so header and layout agree: 1000
        // for the first map, 1001 for the second.
        layouts[std::to_string(layout++)] = layout_record(map);
        for (const auto& [place, battle] : map.battles) {
            // Places are shared by all maps, so of two battles at the same place the later one
            // stays.
            instructions[std::to_string(place)] = battle_record(battle);
        }
        for (const auto& [letter, ground] : map.letters) {
            if (ground.metatile >= 0) {
                // Behaviours are gathered across maps because the tilesets are shared: if two
                // letters give one metatile different behaviours, the last one read holds for
                // both. A number takes effect if it lies between 0 and 255 or among the 256 that
                // start at split.
                behaviors[ground.metatile] = ground.behavior;
            }
        }
    }
    const int attribute_size = group == Gen3Group::HAWE ? 4 : 2;
    const int split = Gen3World::primary_tile_count(edition);
    Record scripts = scripts_record(group);
    // add_field_script() later writes into the same table, so scripts and battles share one range
    // of places.
    scripts["instructions"] = std::move(instructions);
    TestGameBuilder cartridge(edition);
    scripts["field_move_streaks"] = List{INDOORS, OUTDOORS};
    Record weather;
    // The script section gets a weather entry when at least one map has weather. The tileset
    // section gets its table either way, empty if none has.
    if (std::ranges::any_of(maps, [](const TestFieldMap& map) {
            return map.events.weather != Gen3Weather::NONE;
        })) {
        scripts["weather"] = Record{{"drought", List(6, Value(HEAT))}};
        weather[std::to_string(HEAT)] = run(List(Gen3WeatherFormat::DROUGHT_BYTES, Value(1)));
    }
    // section() replaces a whole section, so later additions must go through record(), or they
    // wipe out what is stored here.
    cartridge.section(RomCache::WORLD_MAPS, std::move(headers))
        .section(
            RomCache::WORLD_TILESETS,
            Record{{"layouts", std::move(layouts)},
                   {"tilesets",
                    Record{{std::to_string(TILESET), tileset_record(0, attribute_size, behaviors)},
                           {std::to_string(TILESET + 1),
                            tileset_record(split, attribute_size, behaviors)}}},
                   {"sprite_images", Record{{std::to_string(IMAGE), run({1, 2, 3, 4})}}},
                   {"field_move_streaks", Record{{std::to_string(INDOORS), streaks(128)},
                                                 {std::to_string(OUTDOORS), streaks(512)}}},
                   {"object_palettes", Record{{std::to_string(PALETTE), run(List(32, Value(7)))}}},
                   {"weather", std::move(weather)}})
        .section(RomCache::WORLD_SCRIPTS, std::move(scripts));
    return cartridge;
}

TestGame field_game(std::string_view edition, const std::vector<TestFieldMap>& maps) {
    return field_cartridge(edition, maps).build();
}

} // namespace tavrel
