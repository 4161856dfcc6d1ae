#pragma once

#include <array>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/record.h"
#include "game/gen3/gen3_group.h"

namespace tavrel::Gen3Layout {

/// What an edition does not have.
inline constexpr int ABSENT = -1;

/// A place in the dump that code asks for by its name.
struct NamedPlace {
    std::string_view name;
    int place = ABSENT;
};

/// The place under a name, or ABSENT.
int place_of(std::span<const NamedPlace> places, std::string_view name);

/// Where everything lies in the dump of an edition, and how much of it there is. All places are
/// offsets into the dump.
struct LayoutProfile {
    std::string id;
    Gen3Group group = Gen3Group::FP;

    // By species index.
    int species_names = ABSENT, species_info = ABSENT;
    int species_to_national = ABSENT, species_to_tolquay = ABSENT;
    int learnsets = ABSENT, evolutions = ABSENT;

    int moves = ABSENT, move_names = ABSENT;
    int type_names = ABSENT, type_effectiveness = ABSENT;
    int ability_names = ABSENT, ability_descriptions = ABSENT;
    int items = ABSENT, item_count = 0;

    int dex_entries = ABSENT; ///< by national number
    int dex_entry_size = 0, dex_pages = 0;

    // Rows of the creatures' pictures.
    int front_pics = ABSENT, back_pics = ABSENT;
    int normal_palettes = ABSENT, shiny_palettes = ABSENT;
    int front_coords = ABSENT, back_coords = ABSENT;

    int trainers = ABSENT, trainer_count = 0; ///< with row 0, which is nobody
    int trainer_class_names = ABSENT, trainer_class_count = 0;
    int trainer_pics = ABSENT, trainer_palettes = ABSENT, trainer_coords = ABSENT;
    int trainer_pic_count = 0;
    int trainer_money = ABSENT; ///< rows by class up to an end row

    int map_groups = ABSENT;
    std::span<const int> map_group_sizes;
    int wild_headers = ABSENT, wild_header_count = 0;

    int movement_types = ABSENT; ///< the ranged flags, then as many first facings
    int movement_type_count = 0;
    int object_graphics = ABSENT, object_graphics_count = 0;
    int kettrin_graphics = ABSENT, kettrin_graphics_count = 0; ///< of one city, in Thessol
    int step_anims = ABSENT;
    int object_palettes = ABSENT, object_palette_tags = ABSENT;
    int player_reflection_palettes = ABSENT, special_reflection_palettes = ABSENT;
    int surfable_behaviors = ABSENT;

    // Field effects.
    int shadow_templates = ABSENT; ///< pointers to all templates; the shadows are the first four
    int icon_template = ABSENT, cut_grass_template = ABSENT, secret_power_templates = ABSENT;
    int general_palette = ABSENT, grass_palette = ABSENT, ash_palette = ABSENT;
    int field_move_streaks = ABSENT, field_move_streaks_indoors = ABSENT;
    int wobrelle_spots = ABSENT;

    int weather_palette = ABSENT, weather_sheets = ABSENT;
    int drought_palette_pointers = ABSENT; ///< to packed tables
    int drought_colors = ABSENT;           ///< the tables themselves, in Thessol

    int berries = ABSENT;
    int berry_graphics = ABSENT, berry_palettes = ABSENT, berry_pics = ABSENT;

    int standard_scripts = ABSENT, standard_script_count = 0;
    std::array<int, 5> trainer_battle_scripts{};
    std::vector<NamedPlace> native_scripts; ///< that the field starts by name

    /// How tilesets move: the routine that sets an animation up, by the animation's name, and the
    /// tables of its frames and of where these go.
    struct TilesetAnims {
        std::vector<NamedPlace> routines, tables;
    } tileset_anims;

    /// What a check expects in the dump: what the edition's facts say under this name, or the
    /// fallback.
    std::string text(std::string_view name, std::string_view fallback) const {
        return text_of(texts, name, fallback);
    }
    std::vector<int> numbers(std::string_view name, std::vector<int> fallback) const;
    Record texts;
};

} // namespace tavrel::Gen3Layout
