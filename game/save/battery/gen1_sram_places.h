#pragma once

#include <array>
#include <string_view>

#include "game/gen1/layout/items.h"
#include "game/gen1/layout/script/memory.h"

/// Where a first-generation battery file keeps the world.
namespace tavrel::Gen1SramPlaces {

inline constexpr int CAUGHT_AT = 9635, SEEN_AT = 9654;
inline constexpr int BAG_AT = 9673, BAG_CAPACITY = Gen1Layout::BAG_ITEM_CAPACITY;
inline constexpr int MONEY_AT = 9715, MONEY_BYTES = Gen1Layout::MONEY_BYTES, COINS_AT = 10320,
                     COINS_BYTES = 2;
inline constexpr int RIVAL_NAME_AT = 9718, BADGES_AT = 9730, PLAYER_ID_AT = 9733;

// Where the player stands.
inline constexpr int MAP_PAL_OFFSET_AT = 9737, MAP_AT = 9738;
inline constexpr int VIEW_POINTER_AT = 9739; ///< low byte first
inline constexpr int Y_AT = 9741, X_AT = 9742, Y_IN_BLOCK_AT = 9743, X_IN_BLOCK_AT = 9744;
inline constexpr int LAST_MAP_AT = 9745, LAST_BLACKOUT_AT = 10693, MOVEMENT_AT = 10668;

inline constexpr int PC_AT = 10214, PC_CAPACITY = 50;
inline constexpr int TOGGLES_AT = 10322, TOGGLE_COUNT = 256; ///< a set bit hides an object
inline constexpr int MAP_SCRIPTS_AT = 10396;
inline constexpr int SAFARI_STEPS_AT = 10681, SAFARI_BALLS_AT = 11507;
inline constexpr int FOSSIL_AT = 10683;
inline constexpr int RIVAL_STARTER_AT = 10689, PLAYER_STARTER_AT = 10691;
inline constexpr int STATUS_FLAGS_6_AT = 10718;
inline constexpr int TRADES_AT = 10723, TRADE_COUNT = 16;
inline constexpr int CARD_KEY_Y_AT = 10731, CARD_KEY_X_AT = 10732;
inline constexpr int EVENT_FLAGS_AT = 10739;
inline constexpr int EVENT_FLAG_COUNT = 8 * Gen1Layout::EVENT_FLAG_BYTES;
inline constexpr int PLAY_TIME_AT = 11501; ///< hours, cap, minutes, seconds, frames

inline constexpr int DAY_CARE_AT = 11508, DAY_CARE_NAME_AT = 11509, DAY_CARE_TRAINER_AT = 11520,
                     DAY_CARE_MON_AT = 11531;

// Third edition: the walking companion.
inline constexpr int ZUMBREL_FLAGS_AT = 9948, ZUMBREL_SPAWN_AT = 9949, ZUMBREL_HAPPINESS_AT = 10012,
                     ZUMBREL_MOOD_AT = 10013, ZUMBREL_EMOTION_AT = 10056;

/// Bytes whose bits are engine flags, one after another.
struct FlagRun {
    std::string_view name; ///< of Gen1Layout::ENGINE_FLAG_BYTES, in that order
    int at;
    bool third_edition = false;
};
inline constexpr std::array<FlagRun, 8> FLAG_RUNS = {{
    {"status_flags_4", 10714},
    {"obtained_hidden_items", 10652},
    {"obtained_hidden_coins", 10666},
    {"town_visited", 10679},
    {"status_flags_1", 10708},
    {"elite_4_flags", 10720},
    {"beat_gym_flags", 10710},
    {"zumbrel_map_script_flags", 10047, true},
}};

/// Bytes that scripts know by name.
struct NamedByte {
    std::string_view name;
    int at; ///< 0: the file has no place for it, and needs none
    bool third_edition = false;
};
inline constexpr std::array<NamedByte, 7> NAMED_BYTES = {{
    {"first_lock_trash_can", 10735},
    {"second_lock_trash_can", 10736},
    {"second_lock_trash_can_alt", 10737, true},
    {"surf_hi_score_low", 10049, true},
    {"surf_hi_score_high", 10050, true},
    {"lucky_slot_index", 0},
    {"cur_map_text_ptr_high", 0},
}};

} // namespace tavrel::Gen1SramPlaces
