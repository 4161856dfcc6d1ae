/*
 * Turns key presses into shortcuts for saving, the view, fishing and the phone, and tells the
 * caller whether the key was used up. F5 and V work at any time; the others only while the start
 * menu is not blocked. A number key only chooses the rod in stage.chosen_rod, which F casts later.
 */
#include "game/world/screen/developer_keys.h"

#include <string_view>
#include <vector>

#include "game/input/keys.h"
#include "game/world/overworld/encounters.h"
#include "game/world/screen/fishing_line.h"
#include "game/world/screen/gates.h"
#include "game/world/screen/mod_view.h"
#include "game/world/screen/player_gear.h"
#include "game/world/screen/world_saving.h"
#include "game/world/screen/world_stage.h"

namespace tavrel {

bool press_developer_key(WorldStage& stage, const InputEvent& event) {
    if (event.kind != InputKind::KEY || !event.pressed || event.repeat) {
        return false;
    }
    const std::string_view key = keys::name(event.code);
    if (key == "F5") {
        const Result saved = save_world(stage);
        stage.note(saved ? "World saved" : "Save failed: " + saved.reason);
        return true;
    }
    if (key == "V") {
        cycle_view(stage);
        return true;
    }
    // Longer and empty names end here, so key[0] below is the whole key.
    if (key.size() != 1 || start_menu_blocked(stage)) {
        return false;
    }
    const std::vector<EncounterMethod> rods = available_fishing_rods(stage.world);
    if (key[0] >= '1' && key[0] <= '3') {
        // Key 1 gives index 0. With two rods, key 3 gives index 2 and changes nothing, but still
        // counts as used.
        const auto chosen = static_cast<std::size_t>(key[0] - '1');
        if (chosen < rods.size()) {
            stage.chosen_rod = rods[chosen];
        }
        return true;
    }
    if (key == "F") {
        cast_line(stage, stage.chosen_rod);
        return true;
    }
    if (key == "P") {
        open_phone(stage);
        return true;
    }
    return false;
}

} // namespace tavrel
