#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/record.h"
#include "game/data/game_topic.h"
#include "game/gen3/world/metatile.h"

namespace tavrel {

/// What a field effect is drawn from.
struct Gen3EffectGraphics {
    const Record& row; ///< the template; empty if the edition has none
    const List& images;
    ByteView palette;
};

struct Gen3WeatherGraphics {
    ByteView palette;
    std::vector<ByteView> drought;
    std::map<std::string, ByteView, std::less<>> sheets;
    bool summed = false;
};

/// The third generation's maps, scripts and field graphics. Other generations have nothing here.
/// Maps are numbered from 0, scripts and graphics by their offset in the dump.
class Gen3FieldData : GameTopic {
public:
    explicit Gen3FieldData(const GameData& data) : GameTopic(data) {}

    // Maps.

    const Record& world_map_header(int group, int number) const;
    std::vector<const Record*> world_map_headers() const;
    const Record& world_map_events(int group, int number) const;
    const List& world_map_script_entries(int group, int number) const;

    const Record& world_map_layout(int group, int number) const;
    const Record& world_map_tileset(int group, int number, bool secondary = false) const;

    /// The bytes of a part of those two: of the "blocks" of a layout, the "tiles" of a tileset.
    ByteView world_graphics_bytes(const Record& part) const;

    /// Nothing for a number beyond the map's tilesets.
    std::optional<Gen3Metatile> world_metatile(int group, int number, int metatile) const;

    bool world_surfable(int behavior) const;

    // Scripts.

    std::vector<int> world_script_offsets(std::string_view table = "instructions") const;
    const Record& world_script_instruction(int offset) const;
    const Record& world_script_data(std::string_view table, int offset) const;

    /// The bytes of a row of those tables.
    ByteView world_script_bytes(const Record& row) const;

    int world_standard_script_offset(int index) const;              ///< -1 for none
    int world_native_script_offset(std::string_view routine) const; ///< -1 for none
    const Record& world_movement_type(int type) const;
    const Record& world_berry(int berry) const; ///< from 1

    // Objects.

    /// An object's graphics with its "anims", "affine_anims", "step_positions", "images" and
    /// "subsprite_tables" filled in.
    SharedRecord world_object_graphics(int index, bool kettrin = false) const;

    /// Pairs of a data offset and a size.
    const List& world_sprite_images(int offset) const;
    ByteView world_sprite_image(int data_offset, int size) const;
    ByteView world_object_palette(int tag) const;
    const Record& world_object_palette_sets() const;

    // Field effects and weather.

    Gen3EffectGraphics world_shadow_graphics(int size) const;
    Gen3EffectGraphics world_grass_graphics(int effect) const;
    Gen3EffectGraphics world_map_effect_graphics(int effect) const;
    Gen3EffectGraphics world_ash_graphics() const;
    Gen3EffectGraphics world_surf_blob_graphics() const;
    Gen3EffectGraphics world_cut_grass_graphics() const;
    Gen3EffectGraphics world_fly_bird_graphics() const;
    Gen3EffectGraphics world_secret_power_graphics(int effect) const;
    Gen3EffectGraphics world_icon_graphics(int effect) const;

    std::optional<Gen3WeatherGraphics> world_weather() const;
    ByteView world_field_move_streaks(bool outdoors) const;
    ByteView world_wobrelle_spots() const;

private:
    const Record& scripts() const;
    const Record& graphics(std::string_view table, std::int64_t offset) const;
    Gen3EffectGraphics effect(const Record& row) const;
    Gen3EffectGraphics effect(std::string_view table, int number) const;

    mutable std::map<std::pair<bool, int>, SharedRecord> objects_;
};

} // namespace tavrel
