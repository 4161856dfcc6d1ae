/*
 * Builds the graphics rows of objects, effects, shadows and berries, with palettes and movement
 * types, from one stored record. A row names its shared tables by number, and the builders look
 * these up in the same record, while pixels and colors come through the two functions given to the
 * constructor. Object and effect rows both get a program of animations and images, held by shared
 * pointer so that copies of a row share it. Each call builds its result anew, so callers should
 * keep what they get.
 */
#include "game/data/world/gen3_sprite_rows.h"

#include <algorithm>
#include <utility>

#include "game/core/text.h"
#include "game/data/reading.h"

namespace tavrel {

namespace {

// The tables are keyed by number written as decimal text: table 1200 is looked up as "1200". A row
// that names no table mostly comes here as -1, which is looked up in the same way.
const List& list_keyed(const Record& table, std::int64_t number) {
    return list_of(table, std::to_string(number));
}

Gen3AffineCommand affine_command_of(const List& row) {
    // A command without its first number reads as the end of the sequence.
    return {static_cast<int>(int_at(row, 0, Gen3SpriteFormat::AFFINE_END)),
            static_cast<int>(int_at(row, 1)), static_cast<int>(int_at(row, 2)),
            static_cast<int>(int_at(row, 3))};
}

Size sprite_size(const Record& row) {
    // The masks keep both indexes within 0 to 3 whatever is stored: 5 reads as 1, and -1 as 3.
    return Gen3SpriteFormat::SIZES[int_of(row, "shape") & 3][int_of(row, "size") & 3];
}

Gen3Subsprite subsprite_of(const Record& row) {
    return {small_int_of(row, "x"), small_int_of(row, "y"), sprite_size(row),
            small_int_of(row, "tile_offset"), small_int_of(row, "priority")};
}

std::map<int, std::vector<int>> number_lists_of(const Record& table) {
    std::map<int, std::vector<int>> lists;
    for (const auto& [key, numbers] : table) {
        lists[static_cast<int>(number_of_text(key, -1))] = numbers_of(numbers);
    }
    return lists;
}

} // namespace

// Each entry of an image table is a pair, the place of the picture and the length of the frame in
// bytes. The views point into what image_ returns, so those bytes have to stay in place as long as
// the rows are used.
std::vector<ByteView> Gen3SpriteRows::images_at(int table) const {
    std::vector<ByteView> images;
    for (const Value& entry : list_keyed(record_of(scripts_, "sprite_images"), table)) {
        const List& frame = as_list(entry);
        // image_ is asked for -1 where the entry names no place, so it has to accept that; the
        // same goes for palette_ below.
        const ByteView bytes = image_(static_cast<int>(int_at(frame, 0, -1)));
        // Raised to 0 before the cast to an unsigned size, where -1 would turn into a huge length.
        const std::int64_t size = std::max<std::int64_t>(int_at(frame, 1), 0);
        // first() must not be asked for more than there is, so the length is cut to the bytes at
        // hand: a frame of 128 bytes with 96 left gets 96. A frame without bytes is still added,
        // empty, because the frames are told apart by position.
        images.push_back(bytes.first(std::min(bytes.size(), static_cast<std::size_t>(size))));
    }
    return images;
}

std::vector<Gen3FrameSequence> Gen3SpriteRows::anims_of(const List& sequences) const {
    std::vector<Gen3FrameSequence> anims;
    for (const Value& sequence : sequences) {
        // This reference holds only until the next emplace_back on the outer list, so a sequence
        // is filled completely before another is begun.
        Gen3FrameSequence& made = anims.emplace_back();
        for (const Value& word : as_list(sequence)) {
            made.push_back({static_cast<std::uint32_t>(as_int(word))});
        }
    }
    return anims;
}

Gen3ObjectGraphics Gen3SpriteRows::object_of(const Record& row) const {
    // One number leads to two tables, the animations and their step positions, so both are looked
    // up with it.
    const int anims = small_int_of(row, "anims", -1);
    auto program = std::make_shared<Gen3SpriteProgram>();
    program->anims = anims_of(list_keyed(record_of(scripts_, "sprite_anims"), anims));
    program->images = images_at(small_int_of(row, "images", -1));
    program->step_positions = numbers_of(record_of(scripts_, "step_anims"), std::to_string(anims));

    auto affine = std::make_shared<std::vector<Gen3AffineSequence>>();
    const Record& affine_tables = record_of(scripts_, "affine_anims");
    for (const Value& sequence : list_keyed(affine_tables, int_of(row, "affine_anims", -1))) {
        Gen3AffineSequence& made = affine->emplace_back();
        for (const Value& command : as_list(sequence)) {
            made.push_back(affine_command_of(as_list(command)));
        }
    }

    const Record& oam = record_of(row, "oam");
    Gen3ObjectGraphics graphics;
    graphics.exists = true;
    graphics.size = {small_int_of(row, "width"), small_int_of(row, "height")};
    // Two sizes are kept apart: the one above is written in the row, and this one follows from the
    // shape and size codes of its oam record.
    graphics.oam_size = sprite_size(oam);
    graphics.priority = small_int_of(oam, "priority");
    graphics.palette_slot = small_int_of(row, "palette_slot");
    // A missing tag becomes the explicit mark for none, because 0 could be read as a tag.
    graphics.palette_tag = small_int_of(row, "palette_tag", Gen3SpriteFormat::NO_PALETTE_TAG);
    graphics.reflection_palette_tag =
        small_int_of(row, "reflection_palette_tag", Gen3SpriteFormat::NO_PALETTE_TAG);
    graphics.shadow_size = small_int_of(row, "shadow_size") & 3;
    graphics.inanimate = flag_of(row, "inanimate");
    graphics.fixed_reflection_palette = flag_of(row, "disable_reflection_palette_load");
    const std::int64_t tracks = int_of(row, "tracks");
    // Values other than 1 and 2 leave no tracks.
    graphics.tracks = tracks == 1   ? Gen3Tracks::FOOT
                      : tracks == 2 ? Gen3Tracks::BIKE_TIRE
                                    : Gen3Tracks::NONE;
    graphics.program = std::move(program);
    graphics.affine_program = std::move(affine);
    const Record& subsprites = record_of(scripts_, "subsprite_tables");
    for (const Value& table : list_keyed(subsprites, int_of(row, "subsprite_tables"))) {
        // A table without parts still gets its empty list, so the later tables keep their numbers.
        std::vector<Gen3Subsprite>& parts = graphics.subsprites.emplace_back();
        for (const Value& part : as_list(table)) {
            parts.push_back(subsprite_of(as_record(part)));
        }
    }
    return graphics;
}

std::vector<Gen3ObjectGraphics> Gen3SpriteRows::objects(std::string_view table) const {
    std::vector<Gen3ObjectGraphics> objects;
    for (const Value& row : list_of(scripts_, table)) {
        // An empty row keeps its place as a default object, for which exists is not set here.
        // Leaving it out would shift the rows behind it: without row 4, row 5 would be found at 4.
        objects.push_back(as_record(row).empty() ? Gen3ObjectGraphics()
                                                 : object_of(as_record(row)));
    }
    return objects;
}

Gen3EffectGraphics Gen3SpriteRows::effect_of(const Record& row) const {
    auto program = std::make_shared<Gen3SpriteProgram>();
    // Unlike an object, an effect has its animations in its own row; its images are still named by
    // table number.
    program->anims = anims_of(list_of(row, "anims"));
    program->images = images_at(small_int_of(row, "images", -1));
    Gen3EffectGraphics graphics;
    graphics.program = std::move(program);
    graphics.size = {small_int_of(row, "width"), small_int_of(row, "height")};
    graphics.palette_tag = small_int_of(row, "palette_tag", Gen3SpriteFormat::NO_TEMPLATE_TAG);
    // palette_offset is the place of the colors, while palette below is a slot number. Either is
    // -1 where missing.
    graphics.palette = palette_(small_int_of(row, "palette_offset", -1));
    graphics.palette_slot = small_int_of(row, "palette", -1);
    graphics.anim = small_int_of(row, "anim");
    return graphics;
}

std::vector<Gen3EffectGraphics> Gen3SpriteRows::shadows() const {
    std::vector<Gen3EffectGraphics> shadows;
    for (const Value& row : list_of(scripts_, "shadow_templates")) {
        shadows.push_back(effect_of(as_record(row)));
    }
    return shadows;
}

std::map<int, Gen3EffectGraphics> Gen3SpriteRows::effects() const {
    std::map<int, Gen3EffectGraphics> effects;
    for (const char* table :
         {"grass_templates", "map_effect_templates", "ash_template", "surf_blob_template",
          "icon_templates", "cut_grass_template", "secret_power_templates", "fly_bird_template"}) {
        for (const auto& [effect, row] : record_of(scripts_, table)) {
            // emplace keeps what is already there, so if two tables name the same effect, the one
            // listed first above wins. Changing the order of the list can change the result.
            effects.emplace(static_cast<int>(number_of_text(effect, -1)),
                            effect_of(as_record(row)));
        }
    }
    return effects;
}

Gen3ObjectPalettes Gen3SpriteRows::object_palettes() const {
    const Record& stored = record_of(scripts_, "object_palettes");
    Gen3ObjectPalettes palettes;
    for (const Value& set : list_of(stored, "tag_sets")) {
        palettes.sets.push_back(numbers_of(set));
    }
    palettes.player_reflections = number_lists_of(record_of(stored, "player_reflections"));
    palettes.special_reflections = number_lists_of(record_of(stored, "special_reflections"));
    for (const Value& row : list_of(stored, "rows")) {
        const List& entry = as_list(row);
        // A row is a pair of tag and place of the colors. The first row of a tag wins.
        palettes.colors.emplace(static_cast<int>(int_at(entry, 0, -1)),
                                palette_(static_cast<int>(int_at(entry, 1, -1))));
    }
    return palettes;
}

std::vector<Gen3Berry> Gen3SpriteRows::berries() const {
    std::vector<Gen3Berry> berries;
    for (const Value& value : list_of(scripts_, "berries")) {
        const Record& row = as_record(value);
        // Empty rows stay in the list, marked by the first value, so the positions of the other
        // berries do not move.
        berries.push_back({!row.empty(), small_int_of(row, "stage_minutes"),
                           small_int_of(row, "min_yield"), small_int_of(row, "max_yield"),
                           numbers_of(row, "berry_graphics"), numbers_of(row, "berry_palettes"),
                           images_at(small_int_of(row, "berry_images", -1))});
    }
    return berries;
}

std::vector<Gen3MovementType> Gen3SpriteRows::movement_types() const {
    std::vector<Gen3MovementType> types;
    for (const Value& value : list_of(scripts_, "movement_types")) {
        const Record& row = as_record(value);
        types.push_back({flag_of(row, "ranged"), gen3_direction(small_int_of(row, "facing"))});
    }
    return types;
}

} // namespace tavrel
