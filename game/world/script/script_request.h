#pragma once

#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/data/records/map_place.h"
#include "game/rom/rom_file.h"
#include "game/world/rules/phone_call.h"
#include "game/world/state/party_summary.h"

namespace tavrel {

/// Map objects by their place in the map's list, and two numbers beyond it.
inline constexpr int PLAYER_OBJECT = -1, NO_OBJECT = -2;

/// What started a script.
enum class ScriptKind {
    NONE,
    COORD_EVENT,
    SIGN,
    OBJECT,
    TRAINER,
    ITEM_BALL,
    HIDDEN_ITEM,
    CALLBACK,
    SCENE,
    TILE,
    STONE_TABLE,
    CONTEST_OVER,
    ITEM, ///< used from the pack
    PHONE_OUTGOING,
    PHONE_INCOMING,
    PHONE_SPECIAL,

    // The cartridge has no script for these; the runner writes one.
    FIELD_MOVE_PROMPT,
    PITFALL,
    BC_BALL,
    ITEM_GIFT,
    MOD_TEXT,
    ROCK_SMASH_USED,
};
std::span<const std::string_view> enum_names(ScriptKind);

constexpr bool is_synthesized(ScriptKind kind) {
    return kind >= ScriptKind::FIELD_MOVE_PROMPT;
}
constexpr bool is_received_call(ScriptKind kind) {
    return kind == ScriptKind::PHONE_INCOMING || kind == ScriptKind::PHONE_SPECIAL;
}

/// A trainer who stands on a map.
struct ScriptTrainer {
    int trainer_group = 0;
    int trainer_id = 0; ///< from 1
    int event_flag = -1;
    BankedAddress seen_text, win_text, loss_text; ///< bank 0 is that of the map's events
    int after_script = 0;
};

/// The game's clock when the script was asked for.
struct ScriptClock {
    int day = 0; ///< 0 is Sunday
    int hour = 0, minute = 0;
    std::optional<int> cur_day;

    static void fields(auto& self, auto&& field) {
        field("day", self.day), field("hour", self.hour), field("minute", self.minute);
        field("cur_day", self.cur_day);
    }
};

/// One script to run, with all that it may ask about its moment. The overworld fills in the second
/// half of the fields when it queues a request.
struct ScriptRequest {
    enum class Phase { NONE, INITIAL, AFTER };               ///< of a talk with a trainer
    enum class BallQuest { NONE, DELIVERY, PRUVIN, SHRINE }; ///< the BC BALL's errand

    ScriptKind kind = ScriptKind::NONE;
    MapId map;
    std::optional<Cell> cell;     ///< where the event stands
    int bank = 0, script = 0;     ///< the bank also of texts, menus and movements
    int offset = 0;               ///< bytes to skip, for items that enter a script in its middle
    int event_index = -1;         ///< in the map's list of its kind
    int event_flag = 0;           ///< of that event
    int object_index = NO_OBJECT; ///< the object that talks
    int callback_type = -1, scene = -1;

    std::optional<ScriptTrainer> trainer;
    Phase trainer_phase = Phase::NONE;
    Cell direction; ///< the way a trainer who saw the player walks up
    int distance = 0;
    int trigger = -1;

    int item = 0, quantity = 1, flag = -1;
    int move = 0;
    bool tile_ok = true; ///< the tile allows the move
    BallQuest action = BallQuest::NONE;
    std::string text; ///< a mod's words
    bool yes_no = false;

    std::optional<PhoneCall> phone;
    bool reset_receive_timer = false; ///< the next call takes its full time
    int special_phone_call = 0;

    // The moment.
    int collision = -1; ///< of the cell, else of the player's
    std::optional<ScriptClock> clock;
    int facing = -1;
    std::optional<Cell> player_cell;
    std::vector<int> object_event_flags; ///< by object; 0 for none
    std::vector<bool> objects_there;     ///< by object: whether it is to be seen
    int environment = -1;
    int landmark = 0;
    int contest_minutes = 0; ///< left of the insect contest
    int player_id = -1;
    SharedPartySummary party;
    std::map<int, int> field_move_items; ///< items that stand in for a move, by move
    std::string player_name, rival_name;

    // Only for those who want to fix chance or memory.
    std::optional<int> battle_tower_seed;
    std::map<int, BankedAddress> memory_pointers; ///< scripts that memcall and memjump find

    Record to_record() const;
};

} // namespace tavrel
