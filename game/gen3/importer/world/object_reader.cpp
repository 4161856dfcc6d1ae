/*
 * Turns the tables of movement types, field objects, footsteps and berries into rows of `members`,
 * and refuses at the first broken entry. The objects and berries share `tables`, which is handed
 * the place of each animation, image and affine table that a row names. Steps are attached to
 * animation tables, so they are read once the objects are done. Berries look up their stages among
 * the finished rows of "object_graphics", so read_objects() has to run before read_berries(). A
 * list enters `members` only when all its rows have been read.
 */
#include "game/gen3/importer/world/object_reader.h"

#include <algorithm>
#include <array>
#include <optional>
#include <vector>

#include "game/core/text.h"
#include "game/gen3/layout/pointers.h"

namespace tavrel::Gen3Import {

using namespace Gen3Layout;

namespace {

constexpr int GRAPHICS_BYTES = 36, OAM_BYTES = 8, IMAGE_ENTRY_BYTES = 8, SUBSPRITES_BYTES = 48;

// Where an object's graphics have their pointers.
constexpr int OAM_AT = 16, SUBSPRITES_AT = 20, ANIMS_AT = 24, IMAGES_AT = 28, AFFINE_AT = 32;

// Takes bit fields out of three 16-bit words. A first word of 0x8000 gives shape 2, and a second
// of 0x4000 gives size 1. These two need no mask, as a shift by 14 leaves just two bits.
Record oam_of(const RomFile& rom, int at) {
    const int first = rom.u16le(at), second = rom.u16le(at + 2), third = rom.u16le(at + 4);
    return {{"affine_mode", first >> 8 & 3},
            {"obj_mode", first >> 10 & 3},
            {"shape", first >> 14},
            {"size", second >> 14},
            {"priority", third >> 10 & 3}};
}

/// The row of an object, or nothing if any of its tables is broken.
std::optional<Record> read_object(const RomFile& rom, int at, SpriteTables& tables) {
    const int anims = read_pointer(rom, at + ANIMS_AT, POINTER_SIZE);
    const int oam = read_pointer(rom, at + OAM_AT, OAM_BYTES);
    const int images = read_pointer(rom, at + IMAGES_AT, IMAGE_ENTRY_BYTES);
    const int affine = read_pointer(rom, at + AFFINE_AT, POINTER_SIZE);
    // Zero means that the object is not drawn in parts, which is no error; any other value has to
    // lead to a table.
    const bool in_parts = rom.u32le(at + SUBSPRITES_AT) != 0;
    const int subsprites = read_pointer(rom, at + SUBSPRITES_AT, SUBSPRITES_BYTES);
    // The order matters: offsets are tested before `tables` gets them, and the animations are
    // known to be there before their highest image decides how many images to ask for.
    if (anims < 0 || oam < 0 || images < 0 || affine < 0 || (in_parts && subsprites < 0) ||
        tables.anims(anims).empty() || tables.affine_anims(affine).empty() ||
        tables.images(images, SpriteTables::highest_image(tables.anims(anims))).empty() ||
        (in_parts && !tables.keep_subsprites(subsprites))) {
        return std::nullopt;
    }
    // One byte holds four values: 0x5A gives slot 10 and shadow size 1, sets `inanimate` and
    // leaves the reflection flag clear.
    const int bits = rom.u8(at + 12);
    return Record{{"palette_tag", rom.u16le(at + 2)},
                  {"reflection_palette_tag", rom.u16le(at + 4)},
                  {"size", rom.u16le(at + 6)},
                  {"width", rom.s16le(at + 8)},
                  {"height", rom.s16le(at + 10)},
                  {"palette_slot", bits & 15},
                  {"shadow_size", bits >> 4 & 3},
                  {"inanimate", (bits & 64) != 0},
                  {"disable_reflection_palette_load", (bits & 128) != 0},
                  {"tracks", rom.u8(at + 13)},
                  {"oam", oam_of(rom, oam)},
                  {"images", images},
                  {"subsprite_tables", in_parts ? subsprites : 0},
                  {"affine_anims", affine},
                  {"anims", anims}};
}

Result read_steps(const RomFile& rom, const LayoutProfile& layout, SpriteTables& tables) {
    constexpr std::array FALVIK_STEP_POSITIONS = {1, 3, 0, 2};
    constexpr int STEP_ANIMS_LIMIT = 16, ENTRY_BYTES = 8;
    // Without a table of steps, all animation tables known by now get the same four positions.
    if (layout.step_anims == ABSENT) {
        for (const auto& [offset, sequences] : tables.all_anims()) {
            tables.set_steps(offset, FALVIK_STEP_POSITIONS);
        }
        return {};
    }
    for (int at = layout.step_anims; rom.in_bounds(at, ENTRY_BYTES); at += ENTRY_BYTES) {
        // A zero pointer is the only good end of the table; running out of the dump or meeting a
        // bad row leads to the refusal below.
        if (rom.u32le(at) == 0) {
            return {};
        }
        const int anims = read_pointer(rom, at, POINTER_SIZE);
        // The limit is tested before a row is added, so 16 tables may have steps, and a further
        // row is refused.
        if (anims < 0 || tables.anims(anims).empty() ||
            tables.tables_with_steps() == STEP_ANIMS_LIMIT) {
            break;
        }
        tables.set_steps(anims, {rom.u8(at + 4), rom.u8(at + 5), rom.u8(at + 6), rom.u8(at + 7)});
    }
    return Result::refusal("The table of steps is broken.");
}

/// What a berry looks like in each of its stages; false if any of it is broken.
bool read_berry_looks(const RomFile& rom, const LayoutProfile& layout, int berry,
                      const List& objects, SpriteTables& tables, Record& row) {
    constexpr int STAGES = 5;
    const struct {
        const char* key;
        int place;
    } lists[] = {{"berry_graphics", layout.berry_graphics},
                 {"berry_palettes", layout.berry_palettes}};
    // Both places hold one pointer for each berry, and each pointer leads to five single bytes,
    // one for each stage.
    for (const auto& list : lists) {
        const int stages = read_pointer(rom, list.place + berry * POINTER_SIZE, STAGES, 1);
        if (stages < 0) {
            return false;
        }
        const ByteView numbers = rom.view(stages, STAGES);
        row[list.key] = List(numbers.begin(), numbers.end());
    }
    // All stages draw from one table of images, so it is asked for up to the highest image that
    // the animations of any stage show.
    int highest = -1;
    for (const Value& id : list_of(row, "berry_graphics")) {
        const Record& object = as_record(value_at(objects, as_int(id)));
        if (object.empty()) {
            return false;
        }
        const auto& anims = tables.anims(small_int_of(object, "anims"));
        highest = std::max(highest, SpriteTables::highest_image(anims));
    }
    const int images =
        read_pointer(rom, layout.berry_pics + berry * POINTER_SIZE, IMAGE_ENTRY_BYTES);
    if (images < 0) {
        return false;
    }
    // Unlike in read_object(), an empty result is let through here; only a bad pointer makes the
    // berry broken.
    tables.images(images, highest); // the last berry may have none
    row["berry_images"] = images;
    return true;
}

} // namespace

Result read_movement_types(const RomFile& rom, const LayoutProfile& layout, Record& members) {
    constexpr int LAST_FACING = 4;
    const int count = layout.movement_type_count;
    List types;
    for (int type = 0; type < count; ++type) {
        // Two arrays of `count` bytes follow each other: with 80 types, type 5 has its range flag
        // at 5 and its facing at 85.
        const int at = layout.movement_types + type;
        const int ranged = rom.u8(at), facing = rom.u8(at + count);
        // The farther of the two bytes is the one tested against the end of the dump, before
        // either value is stored.
        if (!rom.in_bounds(at + count) || ranged > 1 || facing > LAST_FACING) {
            return Result::refusal(format_text("Movement type %d is broken.", type));
        }
        types.push_back(Record{{"ranged", ranged == 1}, {"facing", facing}});
    }
    members["movement_types"] = std::move(types);
    return {};
}

Result read_objects(const RomFile& rom, const LayoutProfile& layout, SpriteTables& tables,
                    Record& members) {
    const struct {
        const char* key;
        int place, count;
    } lists[] = {{"object_graphics", layout.object_graphics, layout.object_graphics_count},
                 {"kettrin_graphics", layout.kettrin_graphics, layout.kettrin_graphics_count}};
    for (const auto& list : lists) {
        if (list.place == ABSENT) {
            continue;
        }
        List rows;
        for (int id = 0; id < list.count; ++id) {
            const int at = read_pointer(rom, list.place + id * POINTER_SIZE, GRAPHICS_BYTES);
            std::optional<Record> row = at < 0 ? std::nullopt : read_object(rom, at, tables);
            if (!row) {
                return Result::refusal(format_text("Row %d of %s is broken.", id, list.key));
            }
            // One broken row refuses the whole list, so a row's index is its id;
            // read_berry_looks() relies on that.
            rows.push_back(std::move(*row));
        }
        members[list.key] = std::move(rows);
    }
    return read_steps(rom, layout, tables);
}

Result read_berries(const RomFile& rom, const LayoutProfile& layout, SpriteTables& tables,
                    Record& members) {
    constexpr int BERRIES = 43, BERRY_BYTES = 28;
    constexpr int MAX_YIELD_AT = 10, MIN_YIELD_AT = 11, STAGE_HOURS_AT = 20, MINUTES = 60;
    const bool has_looks = layout.berry_graphics != ABSENT; // of one berry more
    List rows;
    // With looks there are 44 rounds. The last has no growth data, so `is_sound` stays true and
    // its looks alone decide.
    for (int berry = 0; berry < (has_looks ? BERRIES + 1 : BERRIES); ++berry) {
        Record row;
        bool is_sound = true;
        if (berry < BERRIES) {
            const int at = layout.berries + berry * BERRY_BYTES;
            const int hours = rom.u8(at + STAGE_HOURS_AT);
            const int most = rom.u8(at + MAX_YIELD_AT), least = rom.u8(at + MIN_YIELD_AT);
            // A berry needs a stage of at least one hour and a least yield that is not above the
            // most; equal yields are fine.
            is_sound = rom.in_bounds(at, BERRY_BYTES) && hours != 0 && least <= most;
            row = {{"stage_minutes", hours * MINUTES}, {"min_yield", least}, {"max_yield", most}};
        }
        if (!is_sound ||
            (has_looks && !read_berry_looks(rom, layout, berry, list_of(members, "object_graphics"),
                                            tables, row))) {
            // Messages count berries from 1, while the loop and the tables count from 0.
            return Result::refusal(format_text("Berry %d is broken.", berry + 1));
        }
        rows.push_back(std::move(row));
    }
    members["berries"] = std::move(rows);
    return {};
}

} // namespace tavrel::Gen3Import
