#pragma once

#include <optional>
#include <string_view>

namespace tavrel {

/// Everything that a script of the first generation can do or ask, once it is translated. The names
/// in stored scripts are these in small letters.
enum class NodeOp {
    // clang-format off
    // Texts, names and numbers
    TEXT, MAP_TEXT, TEXT_TABLE, FACILITY, NAME_ITEM, NAME_SPECIES, NAME_BADGE, NAME_PARTY_MON,
    COPY_NAME, ZUMBREL_TEXT, ZUMBREL_TALK, TOWN_MAP, HELP_MENU, DEX_RATING, VELLDEX, PICTURE,
    DIPLOMA,
    // Flags, bytes and values that are known only while the game runs
    FLAG, FLAG_RANGE, FLAG_TEST, VOLATILE, STORE_BYTE, SCRATCH, SET_MAP_SCRIPT, MAP_SCRIPT_TABLE,
    MAP_LOAD_BIT, SAVE_COORD_INDEX, COORD_LOOKUP, SET_FOSSIL, SET_STARTER, LINK_STATE,
    SET_LAST_MAP, SET_BLACKOUT_MAP, ZUMBREL,
    // Tests, with the arms THEN and ELSE
    BRANCH, BADGE, BADGES_BYTE, BADGE_COUNT, HAS_ITEM, HAS_MONEY, HAS_COINS, FACING, PLAYER_COORD,
    PLAYER_IN_ARRAY, COORD_INDEX, SAVED_COORD_INDEX, BOULDER_ON, ARROW_MOVEMENT, SCREEN_TILE,
    TILESET, DESTINATION_WARP, DEX_COUNT, FLAG_COUNT, MOVEMENT_RUNNING, MOVEMENT_SCRIPT_RUNNING,
    RIDING, STARTER, BATTLE_OUTCOME, GUARD_DRINK, VOLATILE_TEST, RANDOM, RANDOM_BIT, TALKING_TO,
    SCRATCH_TEST, SERIAL_STATUS, ZUMBREL_TEST, SAFARI_ADMISSION, FILTERED_BAG, MENU_CANCEL,
    MENU_ROW, MENU_ITEM, MON_OT, PARTY_MENU, NAME_MON,
    // Items, money and creatures
    GIVE_ITEM, GIVE_MIRELK, TAKE_ITEM, PICK_UP_ITEM, SPEND_MONEY, ADD_COINS, MONEY_BOX, COIN_BOX,
    TRADE, HOLLICKS_AIDE, HEAL_PARTY, DAY_CARE,
    // Objects, the player and movement
    WALK, OBJECT_MOVE, OBJECT_PATH, OBJECT_STAY, OBJECT_FACING, OBJECT_COORD_MOVE, OBJECT_POSITION,
    OBJECT_POSITION_SAVE, OBJECT_POSITION_RESTORE, NPC_MOVEMENT_SCRIPT, TOGGLE_OBJECT, EMOTE,
    PLAYER_FACING, SET_PLAYER_COORD, SET_RIDING, ZUMBREL_MOVEMENT, BAWLINET,
    // Maps, blocks, warps and battles
    REPLACE_BLOCK, REDRAW_MAP_VIEW, WARP_TO, ELEVATOR, WILD_BATTLE, TRAINER_BATTLE,
    TRAINER_BATTLE_OBJECT, BADGE_GUARDS, GYM_TRASH, SS_CALEDRA_LEAVES, SAFARI_BALLS, SAFARI_STEPS,
    // Sounds, waits and screens
    SOUND, DELAY, FADE, SLOT_MACHINE, SURFING_MINIGAME, PRINTER, HALL_OF_FAME, SAVE_GAME,
    RESET_GAME,
    // Menus and choices
    CHOICE, MENU, LIST_MENU,
    // What only the import sees, and an arm that it could not read
    CARD_KEY_DOORS, UNKNOWN,
    // clang-format on
};
inline constexpr int NODE_OPS = static_cast<int>(NodeOp::UNKNOWN) + 1;

std::string_view name_of(NodeOp op);

/// Nothing for a name that is no operation.
std::optional<NodeOp> node_op_named(std::string_view name);

} // namespace tavrel
