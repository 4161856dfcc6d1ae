#include <algorithm>
#include <set>

#include "cartridge_kit/drawing.h"
#include "cartridge_kit/gen3/graphics/people.h"
#include "cartridge_kit/gen3/graphics/plants.h"
#include "cartridge_kit/gen3/graphics/sprite_parts.h"
#include "cartridge_kit/gen3/graphics/wide_colours.h"
#include "cartridge_kit/land/walkers.h"
#include "game/core/text.h"

namespace tavrel {

namespace {

/// Palettes that always lie in the same slot, each with the one of what is seen in the water.
struct Slot {
    std::string_view colours;
    int slot, reflection;
};
constexpr Slot SLOTS[] = {{"player", 0, 1}, {"rose", 2, 6},   {"moss", 3, 7},
                          {"slate", 4, 8},  {"things", 5, 9}, {"beast", 10, 11}};
constexpr int PLAYER = 0, SPECIAL = 10, SET_SLOTS = 10, SETS = 4;
constexpr int tag_of(int slot) {
    return 0x1100 + slot;
}

enum class Habit {
    STILL,
    WALKS,    ///< somebody who lives here
    PLAYS,    ///< the player on foot, who also runs
    RIDES,    ///< whose front wheel may leave the ground
    POSES,    ///< until the move begins
    OBSTACLE, ///< falls apart when it is told to
    GROWS     ///< one sequence for each stage of a plant
};

/// What an object looks like on the map.
struct Look {
    std::string name, colours;
    Habit habit = Habit::STILL;
    std::vector<PixelBuffer> pictures;
    int tracks = 0; ///< 1 of feet, 2 of wheels
};

/// Looks that the game itself asks for by number, in Falvik, Pellisk and Thessol, then in the
/// others.
struct Known {
    std::string_view look;
    int tolquay, other;
};
constexpr Known KNOWN[] = {
    {"BOY", 0, 0},          {"BOY.bike", 1, 1},    {"BOY.bike", 63, -1},   {"BOY.surf", 2, 2},
    {"BOY.surf", 111, -1},  {"BOY.pose", 3, 3},    {"BOY.pose", 137, 4},   {"BOY.pose", 191, 5},
    {"GIRL", 89, 7},        {"GIRL.bike", 90, 8},  {"GIRL.bike", 91, -1},  {"GIRL.surf", 92, 9},
    {"GIRL.surf", 112, -1}, {"GIRL.pose", 93, 10}, {"GIRL.pose", 138, 11}, {"GIRL.pose", 192, 12},
    {"boulder", 87, 97},    {"bush", 82, 95},      {"rock", 86, 96},       {"berry_tree", 60, 60},
    {"ball", 59, 92},       {"HOUND", 229, 150}};

std::vector<SpriteStep> walk(int side, int frames) {
    const bool mirrored = side == 3;
    const int stands = mirrored ? 2 : side, step = 3 + 2 * stands;
    return {{step, frames, mirrored},
            {stands, frames, mirrored},
            {step + 1, frames, mirrored},
            {stands, frames, mirrored}};
}

void add_ends(std::vector<SpriteSequence>& sequences, std::size_t count) {
    while (sequences.size() < count) {
        const int side = static_cast<int>(sequences.size() % 4);
        std::vector<SpriteStep> steps = walk(side, 4);
        sequences.push_back({{steps[1], steps[0], steps[1]}, false});
    }
}

std::vector<SpriteSequence> sequences_of(Habit habit) {
    std::vector<SpriteSequence> sequences;
    switch (habit) {
        case Habit::STILL:
            return {{{{0, 16}}}};
        case Habit::POSES:
            return {{{{0, 8}, {1, 8}, {2, 16}}, false}};
        case Habit::OBSTACLE:
            return {{{{0, 16}}}, {{{0, 6}, {1, 6}, {2, 6}, {3, 6}}, false}};
        case Habit::GROWS:
            for (int stage = 0; stage < 5; ++stage) {
                sequences.push_back({{{2 * stage, 32}, {2 * stage + 1, 32}}, false});
            }
            return sequences;
        default:
            break;
    }
    for (int side = 0; side < 4; ++side) {
        sequences.push_back({{{std::min(side, 2), 16, side == 3}}});
    }
    for (const int frames : {8, 4, 2, 1}) { // from a stroll to a rush
        for (int side = 0; side < 4; ++side) {
            sequences.push_back({walk(side, frames)});
        }
    }
    constexpr std::size_t OWN = 20, WHEELIES = 36;
    if (habit == Habit::PLAYS) {
        for (int side = 0; side < 4; ++side) {
            sequences.push_back({walk(side, 4)});
        }
        for (int first = 0; first < 4; ++first) { // whirls about
            std::vector<SpriteStep> steps;
            for (const int side : {0, 2, 1, 3}) {
                steps.push_back({std::min(side, 2), 2, side == 3});
            }
            std::ranges::rotate(steps, steps.begin() + first);
            sequences.push_back({steps});
        }
    } else if (habit == Habit::RIDES) {
        add_ends(sequences, WHEELIES);
        for (int side = 0; side < 4; ++side) {
            sequences.push_back({walk(side, 4)});
        }
    } else {
        add_ends(sequences, OWN + 12);
    }
    return sequences;
}

/// The legs give way to what carries them.
PixelBuffer riding(const PixelBuffer& person, const PixelBuffer& below, int rise) {
    constexpr int SIDE = 32, LEGS = 28;
    PixelBuffer picture(SIDE, SIDE);
    const int left = (SIDE - person.width) / 2, top = SIDE - below.height;
    picture.blit(person, {0, 0, person.width, LEGS}, left, top - LEGS + 1 - rise);
    lay_over(picture, below, (SIDE - below.width) / 2, top);
    return picture;
}

PixelBuffer raised(const PixelBuffer& picture, int rise) {
    PixelBuffer result(picture.width, picture.height);
    result.blit(picture, 0, -rise);
    return result;
}

void add_player(std::vector<Look>& looks, const WidePerson& person, const WidePictures& things) {
    const auto& pictures = person.pictures;
    looks.push_back(
        {person.name, person.colours, Habit::PLAYS, {pictures.begin(), pictures.end()}, 1});
    Look bike{person.name + ".bike", person.colours, Habit::RIDES, {}, 2};
    Look surf{person.name + ".surf", person.colours, Habit::WALKS, {}, 0};
    constexpr const char* SIDES[] = {"bicycle.down", "bicycle.up", "bicycle.left"};
    for (std::size_t i = 0; i < pictures.size(); ++i) {
        const std::size_t side = i < 3 ? i : (i - 3) / 2;
        const int rise = i >= 3 && i % 2 == 1 ? 1 : 0;
        bike.pictures.push_back(riding(pictures[side], things.at(SIDES[side]), rise));
        surf.pictures.push_back(riding(pictures[side], PixelBuffer(16, 8), 0));
    }
    looks.push_back(std::move(bike));
    looks.push_back(std::move(surf));
    looks.push_back({person.name + ".pose",
                     person.colours,
                     Habit::POSES,
                     {pictures[0], raised(pictures[3], 1), raised(pictures[0], 3)}});
}

PixelBuffer recoloured(PixelBuffer picture, int first) {
    for (std::uint8_t& pixel : picture.pixels) {
        pixel = static_cast<std::uint8_t>(pixel == 0 ? 0 : pixel + first);
    }
    return picture;
}

/// Crumbles from above.
std::vector<PixelBuffer> falling_apart(const PixelBuffer& thing) {
    std::vector<PixelBuffer> pictures = {thing};
    for (int part = 1; part < 4; ++part) {
        PixelBuffer less = thing;
        for (int y = 0; y < less.height * part / 4; ++y) {
            for (int x = 0; x < less.width; ++x) {
                if ((x + y) % 4 < part) {
                    less.set(x, y, 0);
                }
            }
        }
        pictures.push_back(less);
    }
    return pictures;
}

void add_things(Gen3Kit& kit, std::vector<Look>& looks, const WidePictures& things) {
    constexpr int LEAVES = 7;
    looks.push_back({"ball", "player", Habit::STILL, {things.at("ball")}});
    for (const Walker& walker : read_walkers(kit)) {
        const PixelBuffer picture = painted(walker.pictures.front());
        if (walker.name == "boulder") {
            looks.push_back({walker.name, "things", Habit::STILL, {picture}});
        } else if (walker.name == "rock") {
            looks.push_back({walker.name, "things", Habit::OBSTACLE, falling_apart(picture)});
        } else if (walker.name == "berry_tree") {
            looks.push_back(
                {"bush", "things", Habit::OBSTACLE, falling_apart(recoloured(picture, LEAVES))});
        }
    }
    looks.push_back({"berry_tree", "things", Habit::GROWS, plant_pictures(things)});
    Look hound{"HOUND", "beast", Habit::WALKS, {}, 1};
    for (const int picture : {0, 1, 2, 0, 0, 1, 1, 2, 2}) {
        constexpr const char* SIDES[] = {"hound.down", "hound.up", "hound.left"};
        const PixelBuffer& drawn = things.at(SIDES[picture]);
        hound.pictures.push_back(hound.pictures.size() % 2 == 1 ? raised(drawn, 1) : drawn);
    }
    looks.push_back(std::move(hound));
}

std::vector<Look> all_looks(Gen3Kit& kit) {
    const WidePictures parts(kit, "wide/people.txt"), things(kit, "wide/things.txt");
    std::vector<Look> looks;
    for (const WidePerson& person : read_people(kit, parts)) {
        if (person.colours == "player") {
            add_player(looks, person, things);
        } else {
            looks.push_back({person.name,
                             person.colours,
                             Habit::WALKS,
                             {person.pictures.begin(), person.pictures.end()},
                             1});
        }
    }
    add_things(kit, looks, things);
    return looks;
}

/// Which parts of a sprite lie above what covers people: all of it, or only the upper half where
/// long grass hides the legs.
KitBlock covering(const Gen3Kit& kit, Size size) {
    constexpr int TABLES = 6;
    struct Part {
        int top, height, priority;
    };
    const int half = size.height / 2;
    const std::vector<Part> parts[TABLES] = {{},
                                             {{0, size.height, 2}},
                                             {{0, size.height, 1}},
                                             {{0, half, 2}, {half, half, 3}},
                                             {{0, half, 2}, {half, half, 3}},
                                             {{0, half, 1}, {half, half, 2}}};
    KitBlock table, rows;
    for (int i = 0; i < TABLES; ++i) {
        table.add_long(std::ssize(parts[i]));
        if (parts[i].empty()) {
            table.add_long(0);
            continue;
        }
        const std::string label = format_text("covering.%dx%d.%d", size.width, size.height, i);
        table.add_pointer(label);
        rows.mark(label);
        for (const Part& part : parts[i]) {
            const SpriteShape shape = shape_of({size.width, part.height});
            const int tile = part.top / 8 * (size.width / 8);
            const int x = -size.width / 2, y = part.top - half;
            const int bits = shape.shape | shape.size << 2 | tile << 4 | part.priority << 14;
            if (kit.is(Gen3Group::FP)) {
                rows.add_words({x, y, bits, 0});
            } else {
                rows.add({x, y});
                rows.add_word(bits);
            }
        }
    }
    table.add(rows);
    return table;
}

/// Turning and growing, which few objects ever do.
std::string turning_table(Gen3Kit& kit) {
    constexpr int END = 0x7FFF, SEQUENCES = 4;
    return kit.place_once("turning", [&kit] {
        KitBlock table;
        for (int i = 0; i < SEQUENCES; ++i) {
            KitBlock steps;
            steps.add_words({256, 256, 0, 0});
            steps.add_words({0, 0, 16 << 8 | (i % 2 == 0 ? 4 : 252), 0});
            steps.add_words({END, 0, 0, 0});
            table.add_pointer(kit.label_of("turning", std::move(steps.bytes)));
        }
        table.add_long(0);
        return table;
    });
}

std::string object_label(Gen3Kit& kit, const Look& look) {
    return kit.place_once("object." + look.name, [&] {
        constexpr int SHADOW = 1, NO_TAG = 0xFFFF, STANDS = 1 << 6;
        const Size size = {look.pictures[0].width, look.pictures[0].height};
        const auto* slot = std::ranges::find(SLOTS, look.colours, &Slot::colours);
        const bool is_thing = look.habit == Habit::STILL || look.habit == Habit::OBSTACLE ||
                              look.habit == Habit::GROWS;
        KitBlock block;
        block.add_words({NO_TAG, tag_of(slot->slot), tag_of(slot->reflection),
                         size.width * size.height / 2, size.width, size.height});
        block.add({slot->slot | SHADOW << 4 | (is_thing ? STANDS : 0), look.tracks, 0, 0});
        block.add_pointer(shape_label(kit, size));
        if (size.height > 16) {
            block.add_pointer(kit.place_once(format_text("covering.%dx%d", size.width, size.height),
                                             [&] { return covering(kit, size); }));
        } else {
            block.add_long(0);
        }
        block.add_pointer(sequence_table(kit, sequences_of(look.habit)));
        block.add_pointer(picture_table(kit, look.pictures));
        block.add_pointer(turning_table(kit));
        return block;
    });
}

/// The command of a walk from which each foot goes on. Only where somebody walks, there are any.
void write_steps(Gen3Kit& kit) {
    if (!kit.has_table("step_anims")) {
        return;
    }
    KitBlock table;
    for (const Habit habit : {Habit::WALKS, Habit::PLAYS, Habit::RIDES}) {
        table.add_pointer(sequence_table(kit, sequences_of(habit)));
        table.add({1, 3, 0, 2});
    }
    table.add_long(0);
    table.add_long(0);
    kit.place_table("step_anims", std::move(table));
}

void place_objects(Gen3Kit& kit, const std::vector<Look>& looks) {
    const bool in_tolquay = is_tolquay(kit.layout.group);
    std::vector<const Look*> objects(static_cast<std::size_t>(kit.layout.object_graphics_count));
    std::set<std::string_view> numbered;
    for (const Known& known : KNOWN) {
        const int number = in_tolquay ? known.tolquay : known.other;
        const auto look = std::ranges::find(looks, known.look, &Look::name);
        if (number >= 0 && number < std::ssize(objects)) {
            objects[static_cast<std::size_t>(number)] = &*look;
            kit.names.add("sprite", look->name, number);
            numbered.insert(known.look);
        }
    }
    // Everybody else moves into what is free, again and again.
    std::vector<const Look*> others;
    for (const Look& look : looks) {
        if (!numbered.contains(look.name)) {
            others.push_back(&look);
        }
    }
    KitBlock table;
    for (std::size_t number = 0, next = 0; number < objects.size(); ++number) {
        const Look*& look = objects[number];
        if (!look) {
            look = others[next++ % others.size()];
            if (next <= others.size()) {
                kit.names.add("sprite", look->name, static_cast<int>(number));
            }
        }
        table.add_pointer(object_label(kit, *look));
    }
    kit.place_table("object_graphics", std::move(table));

    if (kit.has_table("kettrin_graphics")) {
        KitBlock bards;
        for (int i = 0; i < kit.layout.kettrin_graphics_count; ++i) {
            bards.add_pointer(
                object_label(kit, *others[static_cast<std::size_t>(i) % others.size()]));
        }
        kit.place_table("kettrin_graphics", std::move(bards));
    }
}

/// Seen in the water, everything is a little bluer.
Bytes reflected(const WidePalette& colours) {
    WidePalette result = colours;
    for (Color& colour : result) {
        colour = mixed(colour, {0.45F, 0.62F, 0.9F}, 0.45F);
    }
    return wide_colours(result);
}

void write_palettes(Gen3Kit& kit) {
    constexpr int NO_TAG = 0x11FF;
    const WideColours colours(kit);
    KitBlock rows, set, sets;
    for (const Slot& slot : SLOTS) {
        const WidePalette& palette = colours.at(slot.colours);
        rows.add_pointer(kit.label_of("colours", wide_colours(palette)));
        rows.add_words({tag_of(slot.slot), 0});
        rows.add_pointer(kit.label_of("colours", reflected(palette)));
        rows.add_words({tag_of(slot.reflection), 0});
    }
    rows.add_long(0);
    rows.add_long(0);
    kit.place_table("object_palettes", std::move(rows));

    for (int slot = 0; slot < SET_SLOTS; ++slot) {
        set.add_word(tag_of(slot));
    }
    const std::string label = kit.label_of("tags", std::move(set.bytes));
    for (int i = 0; i < SETS; ++i) {
        sets.add_pointer(label);
    }
    kit.place_table("object_palette_tags", std::move(sets));

    for (const auto& [table, slot] : {std::pair("player_reflection_palettes", PLAYER),
                                      std::pair("special_reflection_palettes", SPECIAL)}) {
        KitBlock tags, reflections;
        for (int i = 0; i < SETS; ++i) {
            tags.add_word(tag_of(slot + 1));
        }
        reflections.add_words({tag_of(slot), 0});
        reflections.add_pointer(kit.label_of("tags", std::move(tags.bytes)));
        reflections.add_words({NO_TAG, 0, 0, 0});
        kit.place_table(table, std::move(reflections));
    }
}

} // namespace

void Gen3Topics::write_objects(Gen3Kit& kit) {
    const std::vector<Look> looks = all_looks(kit);
    place_objects(kit, looks);
    write_steps(kit);
    write_palettes(kit);
}

} // namespace tavrel
