/*
 * Turns fresh key presses into shortcuts on the stage and puts its current state into one line of
 * text. The two functions share nothing but the stage: a digit stores a rod there, and F later
 * casts whichever rod is stored. Both ask the world anew which rods there are, so neither keeps a
 * list that could go stale.
 */
#include "game/world/screen/player/developer_keys.h"

#include <string_view>
#include <vector>

#include "game/core/text.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/input/keys.h"
#include "game/world/overworld/encounters/encounters.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/rules/creatures/creature_habits.h"
#include "game/world/screen/map/fishing_line.h"
#include "game/world/screen/map/gates.h"
#include "game/world/screen/mod_view.h"
#include "game/world/screen/player/player_gear.h"
#include "game/world/screen/world_saving.h"
#include "game/world/screen/world_stage.h"
#include "game/world/state/world_state.h"

namespace tavrel {

bool press_developer_key(WorldStage& stage, const InputEvent& event) {
    // Releases and the repeats of a held key are left to others, so holding F5 saves once and not
    // on every repeat.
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
    // F5 and V are handled above this test and so work even while the start menu is blocked; the
    // keys below do not. The size test also lets key[0] be read below, as an empty name ends here.
    if (key.size() != 1 || start_menu_blocked(stage)) {
        return false;
    }
    const std::vector<EncounterMethod> rods = available_fishing_rods(stage.world);
    // The digit is a place in the list of owned rods, not a fixed rod. With two rods, "3" gives
    // index 2, which is out of range: the choice stays as it was, but the key still counts as
    // used.
    if (key[0] >= '1' && key[0] <= '3') {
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

std::string developer_readout(const WorldStage& stage) {
    const Overworld& world = stage.world;
    const MapId map = world.map->id();
    const Cell cell = world.player.cell;
    // The mask keeps the collision code to its low eight bits, so a negative one prints as two
    // digits too: -1 would read FF.
    std::string line = stage.data.title() +
                       format_text("   map %d/%d   cell %d,%d   collision %02X   time %02d:%02d",
                                   map.group, map.number, cell.x, cell.y,
                                   static_cast<unsigned>(collision_code_at(world, cell)) & 0xFFU,
                                   world.time.hour, world.time.minute);
    for (const EncounterMethod rod : available_fishing_rods(world)) {
        line += "   " + std::string(name_of(rod));
    }
    for (const int ball : CreatureHabits::of(stage.data).balls) {
        if (const int count = world.state->item_quantity(ball); count > 0) {
            line += format_text("   %s x%d", stage.data.items().item(ball).name.c_str(), count);
        }
    }
    return stage.notes.empty() ? line : line + "   " + stage.notes.back();
}

} // namespace tavrel
