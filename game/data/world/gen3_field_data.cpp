#include "game/data/world/gen3_field_data.h"

#include <algorithm>

#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/game_tables.h"
#include "game/data/reading.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

// Field effects that have a template of their own, by the cartridge's numbers.
constexpr int EFFECT_SURF_BLOB = 8, EFFECT_BIRD = 26, EFFECT_ASH = 49, EFFECT_CUT_GRASS = 58;

const Record& nothing() {
    return *no_row();
}

const Record& keyed(const Record& table, std::int64_t number) {
    return record_of(table, std::to_string(number));
}

const List& list_keyed(const Record& table, std::int64_t number) {
    return list_of(table, std::to_string(number));
}

} // namespace

const Record& Gen3FieldData::scripts() const {
    return data_.generation() == RomRegistry::GEN3 ? tables().record(Section::SCRIPTS) : nothing();
}

const Record& Gen3FieldData::graphics(std::string_view table, std::int64_t offset) const {
    return data_.generation() == RomRegistry::GEN3
               ? keyed(record_of(tables().record(Section::TILESETS), table), offset)
               : nothing();
}

const Record& Gen3FieldData::world_map_header(int group, int number) const {
    return data_.generation() == RomRegistry::GEN3
               ? record_of(tables().record(Section::MAPS), format_text("%d:%d", group, number))
               : nothing();
}

std::vector<const Record*> Gen3FieldData::world_map_headers() const {
    std::vector<const Record*> headers;
    if (data_.generation() == RomRegistry::GEN3) {
        for (const auto& [key, header] : tables().record(Section::MAPS)) {
            headers.push_back(&as_record(header));
        }
    }
    return headers;
}

const Record& Gen3FieldData::world_map_events(int group, int number) const {
    return record_of(world_map_header(group, number), "events");
}

const List& Gen3FieldData::world_map_script_entries(int group, int number) const {
    return list_of(world_map_header(group, number), "map_scripts");
}

const Record& Gen3FieldData::world_map_layout(int group, int number) const {
    return graphics("layouts", int_of(world_map_header(group, number), "layout_offset", -1));
}

const Record& Gen3FieldData::world_map_tileset(int group, int number, bool secondary) const {
    const char* key = secondary ? "secondary_tileset_offset" : "primary_tileset_offset";
    return graphics("tilesets", int_of(world_map_header(group, number), key, -1));
}

ByteView Gen3FieldData::world_graphics_bytes(const Record& part) const {
    return data_.generation() == RomRegistry::GEN3 ? tables().bytes(Section::TILESETS, part)
                                                   : ByteView{};
}

std::optional<Gen3Metatile> Gen3FieldData::world_metatile(int group, int number,
                                                          int metatile) const {
    const bool secondary = metatile >= Gen3World::primary_tile_count(data_.id());
    return Gen3World::metatile(world_map_tileset(group, number, secondary), metatile,
                               [this](const Record& part) { return world_graphics_bytes(part); });
}

bool Gen3FieldData::world_surfable(int behavior) const {
    const List& behaviors = list_of(scripts(), "surfable_behaviors");
    return std::any_of(behaviors.begin(), behaviors.end(),
                       [behavior](const Value& entry) { return as_int(entry, -1) == behavior; });
}

std::vector<int> Gen3FieldData::world_script_offsets(std::string_view table) const {
    std::vector<int> offsets;
    for (const auto& [key, row] : record_of(scripts(), table)) {
        offsets.push_back(static_cast<int>(number_of_text(key, -1)));
    }
    std::sort(offsets.begin(), offsets.end());
    return offsets;
}

const Record& Gen3FieldData::world_script_instruction(int offset) const {
    return world_script_data("instructions", offset);
}

const Record& Gen3FieldData::world_script_data(std::string_view table, int offset) const {
    return keyed(record_of(scripts(), table), offset);
}

ByteView Gen3FieldData::world_script_bytes(const Record& row) const {
    return data_.generation() == RomRegistry::GEN3 ? tables().bytes(Section::SCRIPTS, row)
                                                   : ByteView{};
}

int Gen3FieldData::world_standard_script_offset(int index) const {
    return as_small_int(value_at(list_of(scripts(), "standard"), index), -1);
}

int Gen3FieldData::world_native_script_offset(std::string_view routine) const {
    return small_int_of(record_of(scripts(), "native"), routine, -1);
}

const Record& Gen3FieldData::world_movement_type(int type) const {
    return record_at(list_of(scripts(), "movement_types"), type);
}

const Record& Gen3FieldData::world_berry(int berry) const {
    return record_at(list_of(scripts(), "berries"), std::int64_t{berry} - 1);
}

SharedRecord Gen3FieldData::world_object_graphics(int index, bool kettrin) const {
    SharedRecord& kept = objects_[{kettrin, index}];
    if (kept) {
        return kept;
    }
    const Record& tables = scripts();
    const Record& stored =
        record_at(list_of(tables, kettrin ? "kettrin_graphics" : "object_graphics"), index);
    if (stored.empty()) {
        objects_.erase({kettrin, index});
        return no_row();
    }
    const std::int64_t anims = int_of(stored, "anims", -1);
    Record row = stored;
    row["anims"] = list_keyed(record_of(tables, "sprite_anims"), anims);
    row["affine_anims"] =
        list_keyed(record_of(tables, "affine_anims"), int_of(stored, "affine_anims", -1));
    row["step_positions"] = list_keyed(record_of(tables, "step_anims"), anims);
    row["images"] = world_sprite_images(small_int_of(stored, "images", -1));
    row["subsprite_tables"] =
        list_keyed(record_of(tables, "subsprite_tables"), int_of(stored, "subsprite_tables"));
    kept = std::make_shared<const Record>(std::move(row));
    return kept;
}

const List& Gen3FieldData::world_sprite_images(int offset) const {
    return list_keyed(record_of(scripts(), "sprite_images"), offset);
}

ByteView Gen3FieldData::world_sprite_image(int data_offset, int size) const {
    const ByteView data = world_graphics_bytes(graphics("sprite_images", data_offset));
    return data.first(std::min(data.size(), static_cast<std::size_t>(std::max(size, 0))));
}

ByteView Gen3FieldData::world_object_palette(int tag) const {
    for (const Value& entry : list_of(world_object_palette_sets(), "rows")) {
        const List& row = as_list(entry);
        if (int_at(row, 0, -1) == tag) {
            return world_graphics_bytes(graphics("object_palettes", int_at(row, 1, -1)));
        }
    }
    return {};
}

const Record& Gen3FieldData::world_object_palette_sets() const {
    return record_of(scripts(), "object_palettes");
}

Gen3EffectGraphics Gen3FieldData::effect(const Record& row) const {
    return {row, world_sprite_images(small_int_of(row, "images", -1)),
            world_graphics_bytes(graphics("object_palettes", int_of(row, "palette_offset", -1)))};
}

Gen3EffectGraphics Gen3FieldData::effect(std::string_view table, int number) const {
    return effect(keyed(record_of(scripts(), table), number));
}

Gen3EffectGraphics Gen3FieldData::world_shadow_graphics(int size) const {
    return effect(record_at(list_of(scripts(), "shadow_templates"), size));
}

Gen3EffectGraphics Gen3FieldData::world_grass_graphics(int number) const {
    return effect("grass_templates", number);
}

Gen3EffectGraphics Gen3FieldData::world_map_effect_graphics(int number) const {
    return effect("map_effect_templates", number);
}

Gen3EffectGraphics Gen3FieldData::world_ash_graphics() const {
    return effect("ash_template", EFFECT_ASH);
}

Gen3EffectGraphics Gen3FieldData::world_surf_blob_graphics() const {
    return effect("surf_blob_template", EFFECT_SURF_BLOB);
}

Gen3EffectGraphics Gen3FieldData::world_cut_grass_graphics() const {
    return effect("cut_grass_template", EFFECT_CUT_GRASS);
}

Gen3EffectGraphics Gen3FieldData::world_fly_bird_graphics() const {
    return effect("fly_bird_template", EFFECT_BIRD);
}

Gen3EffectGraphics Gen3FieldData::world_secret_power_graphics(int number) const {
    return effect("secret_power_templates", number);
}

Gen3EffectGraphics Gen3FieldData::world_icon_graphics(int number) const {
    return effect("icon_templates", number);
}

std::optional<Gen3WeatherGraphics> Gen3FieldData::world_weather() const {
    const Record& row = record_of(scripts(), "weather");
    if (row.empty()) {
        return std::nullopt;
    }
    const auto bytes_at = [this](const Value& offset) {
        return world_graphics_bytes(graphics("weather", as_int(offset, -1)));
    };
    Gen3WeatherGraphics weather;
    weather.palette = bytes_at(value_of(row, "palette"));
    for (const Value& offset : list_of(row, "drought")) {
        weather.drought.push_back(bytes_at(offset));
    }
    for (const auto& [name, offset] : record_of(row, "sheets")) {
        weather.sheets.emplace(name, bytes_at(offset));
    }
    weather.summed = flag_of(row, "summed");
    return weather;
}

ByteView Gen3FieldData::world_field_move_streaks(bool outdoors) const {
    const List& offsets = list_of(scripts(), "field_move_streaks");
    return offsets.size() == 2
               ? world_graphics_bytes(graphics("field_move_streaks", int_at(offsets, outdoors, -1)))
               : ByteView{};
}

ByteView Gen3FieldData::world_wobrelle_spots() const {
    return world_graphics_bytes(
        graphics("wobrelle_spots", int_of(scripts(), "wobrelle_spots", -1)));
}

} // namespace tavrel
