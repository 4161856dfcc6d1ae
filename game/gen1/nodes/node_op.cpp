/*
 * Turns operations into the names that stored scripts use and back again. One array holds the
 * names, and a name's position in it is the number of its operation. Going from operation to name
 * is a plain index. The way back goes through a hash map that is filled from the same array, so
 * both directions agree.
 */
#include "game/gen1/nodes/node_op.h"

#include <array>
#include <unordered_map>

namespace tavrel {
namespace {

// In the order of the operations
constexpr auto NAMES = std::to_array<std::string_view>({
    // clang-format off
    "text", "map_text", "text_table", "facility", "name_item", "name_species", "name_badge",
    "name_party_mon", "copy_name", "zumbrel_text", "zumbrel_talk", "town_map", "help_menu",
    "dex_rating", "velldex", "picture", "diploma",
    "flag", "flag_range", "flag_test", "volatile", "store_byte", "scratch", "set_map_script",
    "map_script_table", "map_load_bit", "save_coord_index", "coord_lookup", "set_fossil",
    "set_starter", "link_state", "set_last_map", "set_blackout_map", "zumbrel",
    "branch", "badge", "badges_byte", "badge_count", "has_item", "has_money", "has_coins", "facing",
    "player_coord", "player_in_array", "coord_index", "saved_coord_index", "boulder_on",
    "arrow_movement", "screen_tile", "tileset", "destination_warp", "dex_count", "flag_count",
    "movement_running", "movement_script_running", "riding", "starter", "battle_outcome",
    "guard_drink", "volatile_test", "random", "random_bit", "talking_to", "scratch_test",
    "serial_status", "zumbrel_test", "safari_admission", "filtered_bag", "menu_cancel", "menu_row",
    "menu_item", "mon_ot", "party_menu", "name_mon",
    "give_item", "give_mirelk", "take_item", "pick_up_item", "spend_money", "add_coins",
    "money_box", "coin_box", "trade", "hollicks_aide", "heal_party", "day_care",
    "walk", "object_move", "object_path", "object_stay", "object_facing", "object_coord_move",
    "object_position", "object_position_save", "object_position_restore", "npc_movement_script",
    "toggle_object", "emote", "player_facing", "set_player_coord", "set_riding",
    "zumbrel_movement", "bawlinet",
    "replace_block", "redraw_map_view", "warp_to", "elevator", "wild_battle", "trainer_battle",
    "trainer_battle_object", "badge_guards", "gym_trash", "ss_caledra_leaves", "safari_balls",
    "safari_steps",
    "sound", "delay", "fade", "slot_machine", "surfing_minigame", "printer", "hall_of_fame",
    "save_game", "reset_game",
    "choice", "menu", "list_menu",
    "card_key_doors", "unknown",
    // clang-format on
});
// Only the count is checked here. Two names in swapped places would still compile and give scripts
// the wrong operations, so a new operation needs its name at the same position as in the enum.
static_assert(NAMES.size() == NODE_OPS);

} // namespace

// There is no bounds check: op must be one of the enumerators, as any other number would read past
// the array.
std::string_view name_of(NodeOp op) {
    return NAMES[static_cast<std::size_t>(op)];
}

std::optional<NodeOp> node_op_named(std::string_view name) {
    // Filled on the first call and kept from then on. The keys are views of string literals, which
    // live as long as the program, so no text is copied.
    static const auto ops = [] {
        std::unordered_map<std::string_view, NodeOp> map;
        for (std::size_t i = 0; i < NAMES.size(); ++i) {
            map.emplace(NAMES[i], static_cast<NodeOp>(i));
        }
        return map;
    }();
    const auto found = ops.find(name);
    return found == ops.end() ? std::nullopt : std::optional(found->second);
}

} // namespace tavrel
