#pragma once

#include <array>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/record.h"
#include "game/gen3/gen3_group.h"
#include "game/import/layout/expected_text.h"
#include "game/import/layout/layout_number.h"

namespace tavrel::Gen3Layout {

/// What an edition does not have.
inline constexpr int ABSENT = -1;

/// A place in the dump that code asks for by its name.
struct NamedPlace {
    std::string_view name;
    LayoutNumber place;
};

/// The place under a name, or ABSENT.
int place_of(std::span<const NamedPlace> places, std::string_view name);

/// Where everything lies in the dump of an edition, and how much of it there is. All places are
/// offsets into the dump.
struct LayoutProfile {
    std::string id;
    Gen3Group group = Gen3Group::FP;

    // By species index.
    LayoutNumber species_names, species_info;
    LayoutNumber species_to_national, species_to_tolquay;
    LayoutNumber learnsets, evolutions;

    LayoutNumber moves, move_names;
    LayoutNumber type_names, type_effectiveness;
    LayoutNumber ability_names, ability_descriptions;
    LayoutNumber items, item_count{0};

    LayoutNumber dex_entries; ///< by national number
    LayoutNumber dex_entry_size{0}, dex_pages{0};

    // Rows of the creatures' pictures.
    LayoutNumber front_pics, back_pics;
    LayoutNumber normal_palettes, shiny_palettes;
    LayoutNumber front_coords, back_coords;

    LayoutNumber trainers, trainer_count{0}; ///< with row 0, which is nobody
    LayoutNumber trainer_class_names, trainer_class_count{0};
    LayoutNumber trainer_pics, trainer_palettes, trainer_coords;
    LayoutNumber trainer_pic_count{0};
    LayoutNumber trainer_money; ///< rows by class up to an end row

    LayoutNumber map_groups;
    std::span<const int> map_group_sizes;
    LayoutNumber wild_headers, wild_header_count{0};

    LayoutNumber movement_types; ///< the ranged flags, then as many first facings
    LayoutNumber movement_type_count{0};
    LayoutNumber object_graphics, object_graphics_count{0};
    LayoutNumber kettrin_graphics, kettrin_graphics_count{0}; ///< of one city, in Thessol
    LayoutNumber step_anims;
    LayoutNumber object_palettes, object_palette_tags;
    LayoutNumber player_reflection_palettes, special_reflection_palettes;
    LayoutNumber surfable_behaviors;

    // Field effects.
    LayoutNumber shadow_templates; ///< pointers to all templates; the shadows are the first four
    LayoutNumber icon_template, cut_grass_template, secret_power_templates;
    LayoutNumber general_palette, grass_palette, ash_palette;
    LayoutNumber field_move_streaks, field_move_streaks_indoors;
    LayoutNumber wobrelle_spots;

    LayoutNumber weather_palette, weather_sheets;
    LayoutNumber drought_palette_pointers; ///< to packed tables
    LayoutNumber drought_colors;           ///< the tables themselves, in Thessol

    LayoutNumber berries;
    LayoutNumber berry_graphics, berry_palettes, berry_pics;

    LayoutNumber standard_scripts, standard_script_count{0};
    std::array<LayoutNumber, 5> trainer_battle_scripts{};
    std::vector<NamedPlace> native_scripts; ///< that the field starts by name

    /// How tilesets move: the routine that sets an animation up, by the animation's name, and the
    /// tables of its frames and of where these go.
    struct TilesetAnims {
        std::vector<NamedPlace> routines, tables;
    } tileset_anims;

    /// What a check expects in the dump: what the edition's facts say under this name, or what
    /// expected_texts() does.
    ExpectedText text(std::string_view name) const;
    ExpectedValue<std::vector<int>> numbers(std::string_view name) const;
    Record texts;
};

/// All that the checks expect of an edition, by the names in its facts. An empty text is one that
/// only the facts know.
const Record& expected_texts(std::string_view id);

} // namespace tavrel::Gen3Layout
