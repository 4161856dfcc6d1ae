/*
 * Holds one constant table of habits for each of three generations and hands out the one that fits
 * a cartridge. Callers read a flag or call an entry of the table instead of asking for the
 * generation themselves. The callable entries have the same parameters in every table, so small
 * lambdas adapt layout functions that take other arguments. The first two tables are written out
 * in full, and the third is derived from the second.
 */
#include "game/data/cartridge_habits.h"

#include <algorithm>
#include <functional>

#include "game/data/game_data.h"
#include "game/gen1/layout/field/events.h"
#include "game/gen1/layout/field/sprites.h"
#include "game/gen1/layout/field_rules.h"
#include "game/gen1/layout/items.h"
#include "game/gen1/layout/palettes.h"
#include "game/gen1/layout/tilesets.h"
#include "game/gen2/layout/creatures/glyvane.h"
#include "game/gen2/layout/creatures/items.h"
#include "game/gen2/layout/graphics/battle_screen.h"
#include "game/gen2/layout/world/maps.h"
#include "game/gen2/layout/world/sprites.h"
#include "game/gen2/layout/world/tilesets.h"
#include "game/gen3/layout/pictures.h"
#include "game/import/text/gen1_text.h"
#include "game/import/text/gen2_text.h"
#include "game/rom/rom_registry.h"

#pragma GCC diagnostic error "-Wmissing-field-initializers" // no habit is left out

namespace tavrel {

namespace {

// Gives the position of the first entry whose name equals kind, or -1 if there is none. The last
// argument says how to get the name out of an entry: a pointer to a member, or std::identity where
// the entry is itself the name.
template <typename Kinds, typename Name>
int slot_of(const Kinds& kinds, std::string_view kind, Name name) {
    const auto found = std::ranges::find(kinds, kind, name);
    return found == kinds.end() ? -1 : static_cast<int>(found - kinds.begin());
}

// The machine lambdas drop the count of machines and map_name drops the group, since the layout
// functions here do not take them. Map and tileset names depend on the cartridge's id as well as
// the number.
constexpr CartridgeHabits FIRST_GENERATION = {
    .levels_teach_one_move = true,
    .pictures_unpack_slowly = true,
    .pictures_have_frames = false,
    .forms_have_palettes = false,
    .glyvane_forms = Gen2Layout::GLYVANE_FORMS,
    .trainers_stand_alone = false,
    .trainer_dvs = Gen1Layout::TRAINER_DVS,
    .machine_number = [](int item, int /*machines*/) { return Gen1Layout::machine_number(item); },
    .machine_item = [](int number, int /*machines*/) { return Gen1Layout::machine_item(number); },
    .maps_are_field_data = false,
    .maps_have_environments = false,
    .maps_are_landmarks = true,
    .wild_creatures_keep_hours = false,
    .simple_rods_fish_anywhere = true,
    .map_name = [](const GameData& data, int /*group*/,
                   int number) { return Gen1Layout::map_name(data.id(), number); },
    .tileset_name = [](const GameData& data,
                       int number) { return Gen1Layout::tileset_name(data.id(), number); },
    .letter = Gen1Text::character,
    .backpic_slot =
        [](std::string_view kind) {
            return slot_of(Gen1Layout::PLAYER_BACKPICS, kind, &Gen1Layout::Backpic::name);
        },
    .icons_are_halves = true,
    .menu_icons = Gen1Layout::MON_ICON_NYBBLES,
    .green_bar_pixels = Gen1Layout::HP_GREEN_PIXELS,
    .sounds_lie_in_banks = true,
};

// The machine functions fit the shared parameters as they are and need no lambda. Unlike in the
// first generation, a map is named by group and number together.
constexpr CartridgeHabits SECOND_GENERATION = {
    .levels_teach_one_move = false,
    .pictures_unpack_slowly = false,
    .pictures_have_frames = false,
    .forms_have_palettes = false,
    .glyvane_forms = Gen2Layout::GLYVANE_FORMS,
    .trainers_stand_alone = false,
    .trainer_dvs = -1,
    .machine_number = Gen2Layout::tmhm_number_for_item,
    .machine_item = Gen2Layout::item_for_tmhm_number,
    .maps_are_field_data = false,
    .maps_have_environments = true,
    .maps_are_landmarks = false,
    .wild_creatures_keep_hours = true,
    .simple_rods_fish_anywhere = false,
    .map_name =
        [](const GameData& data, int group, int number) {
            return Gen2Layout::map_name(data.is_quenloe_profile(), group, number);
        },
    .tileset_name =
        [](const GameData& data, int number) {
            // The explicit std::string makes the lambda return a text of its own, whatever string
            // type the layout function gives.
            return std::string(Gen2Layout::tileset_name(data.is_quenloe_profile(), number));
        },
    .letter =
        [](int code, const CartridgeWords& words) {
            // The shared parameters have no place for a font, so the main one is fixed here.
            return Gen2Text::character(code, Gen2Text::FONT_MAIN, words);
        },
    .backpic_slot =
        [](std::string_view kind) {
            return slot_of(Gen2Layout::PLAYER_BACKPICS, kind, std::identity());
        },
    .icons_are_halves = false,
    .menu_icons = Gen2Layout::MON_ICON_COUNT,
    .green_bar_pixels = Gen2Layout::HP_GREEN_PIXELS,
    .sounds_lie_in_banks = false,
};

/// Like the second in what nobody asks of it.
constexpr CartridgeHabits THIRD_GENERATION = [] {
    CartridgeHabits habits = SECOND_GENERATION;
    habits.pictures_have_frames = habits.forms_have_palettes = true;
    habits.glyvane_forms = Gen3Layout::GLYVANE_FORMS;
    habits.trainers_stand_alone = habits.maps_are_field_data = true;
    return habits;
}();

} // namespace

// Whatever is neither GEN1 nor GEN3 gets the second generation's table. The reference is to a
// constant that lasts as long as the program, so callers may keep it.
const CartridgeHabits& CartridgeHabits::of(const GameData& data) {
    return data.generation() == RomRegistry::GEN1   ? FIRST_GENERATION
           : data.generation() == RomRegistry::GEN3 ? THIRD_GENERATION
                                                    : SECOND_GENERATION;
}

} // namespace tavrel
