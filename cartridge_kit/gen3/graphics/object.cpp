/*
 * Writes the tables through which the game finds its map objects: graphics by number, the steps of
 * walks, and palettes by tag. write_objects reads the looks once; place_objects gives a look to
 * each number, and object_label writes the block behind it with its coverings, sequences, pictures
 * and turning. Those blocks name their palettes by tag, and write_palettes files the palettes
 * under the same tags, so both sides depend on SLOTS and tag_of.
 */
#include <algorithm>
#include <set>

#include "cartridge_kit/gen3/graphics/object_looks.h"
#include "cartridge_kit/gen3/graphics/wide_colours.h"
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
// The common tag sets cover slots 0 to 9. The beast's slots 10 and 11 lie outside them.
constexpr int PLAYER = 0, SPECIAL = 10, SET_SLOTS = 10, SETS = 4;
constexpr int tag_of(int slot) {
    return 0x1100 + slot;
}

/// Looks that the game itself asks for by number, in Falvik, Pellisk and Thessol, then in the
/// others.
struct Known {
    std::string_view look;
    int tolquay, other;
};
// A look may hold several numbers, and -1 says that it has none in those editions. Names have to
// match those from read_object_looks, since place_objects looks them up there.
constexpr Known KNOWN[] = {
    {"BOY", 0, 0},          {"BOY.bike", 1, 1},    {"BOY.bike", 63, -1},   {"BOY.surf", 2, 2},
    {"BOY.surf", 111, -1},  {"BOY.pose", 3, 3},    {"BOY.pose", 137, 4},   {"BOY.pose", 191, 5},
    {"GIRL", 89, 7},        {"GIRL.bike", 90, 8},  {"GIRL.bike", 91, -1},  {"GIRL.surf", 92, 9},
    {"GIRL.surf", 112, -1}, {"GIRL.pose", 93, 10}, {"GIRL.pose", 138, 11}, {"GIRL.pose", 192, 12},
    {"boulder", 87, 97},    {"bush", 82, 95},      {"rock", 86, 96},       {"berry_tree", 60, 60},
    {"ball", 59, 92},       {"HOUND", 229, 150}};

/// Which parts of a sprite lie above what covers people: all of it, or only the upper half. From
/// long grass a little more looks out, which takes another part.
KitBlock covering(const Gen3Kit& kit, Size size) {
    constexpr int TABLES = 6, CHEST = 8;
    struct Part {
        int top, height, priority;
    };
    // For a height of 32, half is 16, the legs start at 24 and 8 rows are left for them. At a
    // height of 16 nothing would be left, and object_label asks for coverings only above that.
    const int half = size.height / 2, legs = half + CHEST, rest = half - CHEST;
    // A lower priority number is drawn further in front. The last two tables split the lower half,
    // so that eight more rows keep the priority of the upper one.
    const std::vector<Part> parts[TABLES] = {{},
                                             {{0, size.height, 2}},
                                             {{0, size.height, 1}},
                                             {{0, half, 2}, {half, half, 3}},
                                             {{0, half, 2}, {half, CHEST, 2}, {legs, rest, 3}},
                                             {{0, half, 1}, {half, CHEST, 1}, {legs, rest, 2}}};
    KitBlock table, rows;
    for (int i = 0; i < TABLES; ++i) {
        table.add_long(std::ssize(parts[i]));
        // A zero stands in for the pointer, so that this header is as long as the others.
        if (parts[i].empty()) {
            table.add_long(0);
            continue;
        }
        const std::string label = format_text("covering.%dx%d.%d", size.width, size.height, i);
        table.add_pointer(label);
        rows.mark(label);
        for (const Part& part : parts[i]) {
            const SpriteShape shape = shape_of({size.width, part.height});
            // The parts share the tiles of the whole sprite, so each starts at the tile where its
            // first row begins. The legs of a 16 by 32 sprite start at tile 24 / 8 * 2 = 6, and
            // their y is 24 - 16 = 8, counted from the middle.
            const int tile = part.top / 8 * (size.width / 8);
            const int x = -size.width / 2, y = part.top - half;
            // The shape takes the lowest two bits, the size starts at bit 2, the tile at bit 4 and
            // the priority at bit 14.
            const int bits = shape.shape | shape.size << 2 | tile << 4 | part.priority << 14;
            if (kit.is(Gen3Group::FP)) {
                rows.add_words({x, y, bits, 0});
            } else {
                rows.add({x, y});
                rows.add_word(bits);
            }
        }
    }
    // The rows come after the six headers, which have to lie next to each other to be reached by
    // number.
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
            // As a signed byte 252 is -4, so the odd sequences turn against the even ones.
            steps.add_words({0, 0, 16 << 8 | (i % 2 == 0 ? 4 : 252), 0});
            steps.add_words({END, 0, 0, 0});
            table.add_pointer(kit.label_of("turning", std::move(steps.bytes)));
        }
        table.add_long(0);
        return table;
    });
}

// The block is kept under the name of the look, so numbers with the same look share it. The first
// picture gives the size for all of them, so the pictures of a look have to be equally large, and
// its colours have to be listed in SLOTS.
std::string object_label(Gen3Kit& kit, const KitObjectLook& look) {
    return kit.place_once("object." + look.name, [&] {
        constexpr int SHADOW = 1, NO_TAG = 0xFFFF, STANDS = 1 << 6;
        const Size size = {look.pictures[0].width, look.pictures[0].height};
        const auto* slot = std::ranges::find(SLOTS, look.colours, &Slot::colours);
        const bool is_thing = look.habit == ObjectHabit::STILL ||
                              look.habit == ObjectHabit::OBSTACLE ||
                              look.habit == ObjectHabit::GROWS;
        KitBlock block;
        // A pixel takes four bits, so a picture of 16 by 32 has 256 bytes.
        block.add_words({NO_TAG, tag_of(slot->slot), tag_of(slot->reflection),
                         size.width * size.height / 2, size.width, size.height});
        // The slot fills the low four bits and must stay below 16. A boulder in slot 5 gets 5 + 16
        // + 64 = 85.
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
    for (const ObjectHabit habit : {ObjectHabit::WALKS, ObjectHabit::PLAYS, ObjectHabit::RIDES}) {
        table.add_pointer(sequence_table(kit, sequences_of(habit)));
        // In the four steps that walk makes, 1 and 3 are the standing pictures, 0 and 2 the
        // strides.
        table.add({1, 3, 0, 2});
    }
    // Two zeros are as long as one entry, a pointer and four bytes, and close the table.
    table.add_long(0);
    table.add_long(0);
    kit.place_table("step_anims", std::move(table));
}

void place_objects(Gen3Kit& kit, const std::vector<KitObjectLook>& looks) {
    const bool in_tolquay = is_tolquay(kit.layout.group);
    // A null pointer marks a number that is still free. The others point into looks, which must
    // not change meanwhile.
    std::vector<const KitObjectLook*> objects(
        static_cast<std::size_t>(kit.layout.object_graphics_count));
    std::set<std::string_view> numbered;
    for (const Known& known : KNOWN) {
        const int number = in_tolquay ? known.tolquay : known.other;
        const auto look = std::ranges::find(looks, known.look, &KitObjectLook::name);
        if (number >= 0 && number < std::ssize(objects)) {
            objects[static_cast<std::size_t>(number)] = &*look;
            kit.names.add("sprite", look->name, number);
            // Only a look that really got a number is kept out of the round below.
            numbered.insert(known.look);
        }
    }
    // Everybody else moves into what is free, again and again.
    std::vector<const KitObjectLook*> others;
    for (const KitObjectLook& look : looks) {
        if (!numbered.contains(look.name)) {
            others.push_back(&look);
        }
    }
    KitBlock table;
    for (std::size_t number = 0, next = 0; number < objects.size(); ++number) {
        const KitObjectLook*& look = objects[number];
        if (!look) {
            // Needs at least one look without a number, or the remainder would divide by zero.
            look = others[next++ % others.size()];
            // A look gets its name on the first round only. With three others, the third free
            // number makes next 3 and is named; the fourth makes it 4 and is not.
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
    // Every slot gives two rows, its own colours and the bluish ones, each with the tag that
    // object_label writes into the blocks.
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
    // The four sets are the same list, so they share one label.
    for (int i = 0; i < SETS; ++i) {
        sets.add_pointer(label);
    }
    kit.place_table("object_palette_tags", std::move(sets));

    for (const auto& [table, slot] : {std::pair("player_reflection_palettes", PLAYER),
                                      std::pair("special_reflection_palettes", SPECIAL)}) {
        KitBlock tags, reflections;
        for (int i = 0; i < SETS; ++i) {
            // This counts on the reflection lying right behind its slot, which holds for 0 and 10
            // but not for rose with 2 and 6. The player's tag 0x1100 leads to four times 0x1101.
            tags.add_word(tag_of(slot + 1));
        }
        reflections.add_words({tag_of(slot), 0});
        reflections.add_pointer(kit.label_of("tags", std::move(tags.bytes)));
        // The closing row is as long as the one before it, two words and a pointer.
        reflections.add_words({NO_TAG, 0, 0, 0});
        kit.place_table(table, std::move(reflections));
    }
}

} // namespace

void Gen3Topics::write_objects(Gen3Kit& kit) {
    const std::vector<KitObjectLook> looks = read_object_looks(kit);
    place_objects(kit, looks);
    write_steps(kit);
    write_palettes(kit);
}

} // namespace tavrel
