#include <array>

#include "cartridge_kit/gen1/world/script_writer.h"
#include "cartridge_kit/script/script_assembler.h"
#include "game/gen1/layout/script/address_names.h"
#include "game/gen1/layout/script/routines.h"

namespace tavrel {

namespace {

/// Routines that scripts call by their number in this list.
constexpr auto PREDEFINED = std::to_array<std::string_view>(
    {"pick_up_item", "hide_object", "show_object", "sub_bcd", "add_bcd", "in_game_trade",
     "replace_tile_block", "elevator_floor_menu", "heal_party", "emotion_bubble", "hall_of_fame_pc",
     "save_game_data", "display_dex_rating", "flag_action", "get_item_quantity", "hollicks_aide",
     "calc_player_relative", "find_path_to_player"});

/// Others, which are called where they lie.
constexpr auto OTHERS = std::to_array<std::string_view>(
    {"display_town_map", "display_diploma", "hidden_items", "hidden_coins", "bench_guy_text",
     "gym_statues", "gym_trash", "update_gym_gates_far", "ss_caledra_leaves"});

/// Those that an annex has beside its scripts, which call them in their own bank.
constexpr auto BESIDE_SCRIPTS = std::to_array<std::string_view>(
    {"is_player_on_dungeon_warp", "jadreth_granny_thresholds", "try_apply_zumbrel_movement"});

} // namespace

int predefined_number(std::string_view routine) {
    return static_cast<int>(std::ranges::find(PREDEFINED, routine) - PREDEFINED.begin());
}

/// The program never reads routines, it only knows them by their places. One byte for each is
/// enough.
void Gen1Topics::write_banked_routines(Gen1Kit& kit) {
    constexpr std::uint8_t RETURN = 0xC9;
    const auto place = [&](std::string_view routine) {
        if (Gen1Layout::place_named(kit.layout, routine) != Gen1Layout::ABSENT) {
            kit.place("@" + std::string(routine), Bytes{RETURN});
        }
    };
    KitBlock numbers;
    for (const std::string_view routine : PREDEFINED) {
        place(routine);
        numbers.add_far("@" + std::string(routine));
    }
    kit.place("@predef_pointers", std::move(numbers));
    for (const std::string_view routine : Gen1Layout::SCRIPT_BANKED_CALLS) {
        // Those that start a song belong to the sounds, the minigame and the printer to the beach.
        if (!std::ranges::count(PREDEFINED, routine) && routine != "surfing_minigame" &&
            routine != "print_diploma" &&
            !std::ranges::count(Gen1Layout::SCRIPT_ALTERNATE_MUSIC, routine) &&
            (kit.annex.empty() || !std::ranges::count(BESIDE_SCRIPTS, routine))) {
            place(routine);
        }
    }
    std::ranges::for_each(OTHERS, place);
}

/// What happens on the maps of our country.
void Gen1Topics::write_map_scripts(Gen1Kit& kit) {
    const FirstCountry country(kit);
    for (const FirstCountry::File& file : country.files()) {
        declare_events(file.scripts, kit.names);
        declare_events(file.retold, kit.names);
    }
    for (const FirstMap& map : country.maps()) { // last, so that begun games keep their numbers
        for (int scene = 1; scene < map.scenes() && !map.state_is_the_games(); ++scene) {
            kit.names.add_event(map.scene_event(scene));
        }
    }
    for (const FirstCountry::File& file : country.files()) {
        ScriptWriter(kit, country, file).write();
    }
}

} // namespace tavrel
