/*
 * Resolves nodes that change the map or ask where the player is: script states, warps, the lift,
 * blocks, fades and the ship's departure. Changes are queued in to.steps, while tests compare
 * to.world as it is during resolving. Since queued steps have not happened yet, a new script state
 * is also written to to.run.map_scripts, where run_map_state looks before it turns to the saved
 * state.
 */
#include <algorithm>

#include "game/core/sound/gen1_sfx.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/gen1/layout/field_effects.h"
#include "game/gen1/layout/script/routines.h"
#include "game/rom/rom_registry.h"
#include "game/world/gen1/map_script.h"
#include "game/world/gen1/node_table.h"
#include "game/world/gen1/sounds.h"
#include "game/world/overworld/ground/gen1_tiles.h"
#include "game/world/overworld/view.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

using namespace Gen1Layout;

bool set_map_script(Resolution& to, const ScriptNode& node) {
    const int byte = node.get(Node::BYTE);
    // A negative byte means there is nothing to store; the script goes on as if the node were
    // absent.
    if (byte >= 0) {
        // With a FROM_NAME the state is the saved coordinate index: the one from this run if it
        // has one, else the one in memory.
        const int state = node.has(Node::FROM_NAME)
                              ? to.run.saved_coord_index.value_or(to.memory.saved_coord_index)
                              : node.get(Node::VALUE);
        // The state is stored twice: in the run for nodes resolved after this one, and as a step
        // for the game itself.
        to.run.map_scripts[byte] = state;
        to.steps.push_back(step::MapScript{byte, state});
    }
    return true;
}

bool run_map_state(Resolution& to, const ScriptNode& node) {
    const int byte = node.get(Node::BYTE);
    // A change made in this run goes before the saved state. If byte 5 is saved as 0 and an
    // earlier node has set it to 2, the nodes for state 2 are led into.
    const auto changed = to.run.map_scripts.find(byte);
    return lead_into(to, state_nodes(to, changed != to.run.map_scripts.end()
                                             ? changed->second
                                             : to.state().values().gen1_map_scripts.of(byte)));
}

/// The lift goes nowhere by itself: its door opens on another floor.
bool ask_for_floor(Resolution& to, const ScriptNode& node) {
    std::vector<Gen1State::WarpedFrom> floors;
    requests::ScriptList list{.text = special_text(to, "elevator", "which_floor"),
                              .at_once = to.data().id() == RomRegistry::OSTRIN};
    // Both lists grow in the same pass, so that row n of the menu belongs to floors[n]. The labels
    // are item names, looked up by the FLOOR number.
    for (const Value& value : node.get(Node::FLOORS)) {
        const Record& row = as_record(value);
        floors.push_back({Node::read(row, Node::WARP), Node::read(row, Node::MAP)});
        list.rows.push_back(to.data().items().item(Node::read(row, Node::FLOOR)).name);
    }
    if (floors.empty()) {
        return false;
    }
    // The callback holds its own copy of the floors, as the answer comes after this function has
    // returned.
    to.steps.push_back(step::Ask{
        std::move(list), [floors](Gen1World& gen1, const RuntimeAnswer& answer) -> Steps {
            const int row = answer.row.value_or(-1);
            // Leaving the list gives no row, which becomes -1 here, so the lift keeps its old
            // target and does not shake.
            if (row < 0 || row >= std::ssize(floors)) {
                return {};
            }
            // Choosing a floor only stores where the lift leads; no warp is queued here.
            gen1.world.first.lift = floors[static_cast<std::size_t>(row)];
            return {wait_frames(ELEVATOR_SHAKE_FRAMES,
                                events::Presentation{.kind = events::Show::ELEVATOR_SHAKE})};
        }});
    return true;
}

bool fade(Resolution& to, const ScriptNode& node) {
    const auto* routine = std::ranges::find(VK_FADES, node.get(Node::FADE), &VkFade::routine);
    // A fade that the table does not know is passed over, and the script goes on.
    if (routine == VK_FADES.end()) {
        return true;
    }
    // Only the first steps entries of the palettes belong to this routine. The time per palette is
    // raised to at least 1, even where the routine has no frames.
    const events::Presentation show{
        .kind = events::Show::PALETTE_FADE,
        .orders = {routine->palettes.begin(), routine->palettes.begin() + routine->steps},
        .step_frames = std::max(routine->frames, 1)};
    // A routine with frames holds the script until its palettes have been shown: 4 steps of 8
    // frames wait 32 frames. One without frames is sent as a plain event, with no wait.
    if (routine->frames > 0) {
        to.steps.push_back(wait_frames(routine->steps * routine->frames, show));
    } else {
        to.steps.push_back(step::Event{show});
    }
    return true;
}

/// The ship sounds its horn, drifts out of the picture, and leaves water behind.
bool let_ship_leave(Resolution& to, const ScriptNode& /*node*/) {
    // The frame at which the ship is gone: the lead, all drifts of all columns, and the erasing.
    // With a lead of 10, 2 columns of 3 drifts at 4 frames, and 5 frames to erase, that would be
    // 10 + 24 + 5 = 39.
    constexpr int DRIFTED = SS_CALEDRA_LEAD_FRAMES +
                            SS_CALEDRA_COLUMNS * SS_CALEDRA_DRIFTS * SS_CALEDRA_DRIFT_FRAMES +
                            SS_CALEDRA_ERASE_FRAMES;
    constexpr int MUSIC_SURF = 33, TILE_PIXELS = 8;
    using Kind = sounds::Sound::Kind;
    const auto horn = [](int frame) {
        return sounds::Sound{
            .frame = frame, .kind = Kind::GEN1_SOUND, .index = Gen1Sfx::SFX_SS_CALEDRA_HORN};
    };
    to.steps.push_back(step::PlayerFacing{tavrel::FACING_DOWN});
    // One wait carries the whole show. The music has no frame set, the first horn sounds when the
    // lead is over, and the second when the ship is gone, with the tail frames still to run.
    to.steps.push_back(
        wait_frames(DRIFTED + SS_CALEDRA_TAIL_FRAMES,
                    events::Presentation{.kind = events::Show::SHIP_LEAVES,
                                         .sounds = {{.kind = Kind::MUSIC, .index = MUSIC_SURF},
                                                    horn(SS_CALEDRA_LEAD_FRAMES),
                                                    horn(DRIFTED)}}));
    // The band is given in pixels, but rows are counted in tiles of 8: a band from 64 to 112 would
    // start at row 8 and be 6 rows high.
    to.steps.push_back(step::EraseRows{SS_CALEDRA_BAND_TOP / TILE_PIXELS,
                                       (SS_CALEDRA_BAND_BOTTOM - SS_CALEDRA_BAND_TOP) / TILE_PIXELS,
                                       SS_CALEDRA_WATER_TILE});
    // Besides the rows on the screen, the blocks of the map are replaced, from the first place to
    // the right along one line. These steps stand behind the wait, so they come after the show.
    for (int block = 0; block < SS_CALEDRA_ERASE_BLOCKS; ++block) {
        to.steps.push_back(step::Block{{SS_CALEDRA_ERASE_AT.x + block, SS_CALEDRA_ERASE_AT.y},
                                       SS_CALEDRA_WATER_BLOCK});
    }
    to.steps.push_back(step::DropLastWarp{});
    return true;
}

constexpr NodeRow MAP_NODES[] = {
    {NodeOp::SET_MAP_SCRIPT, set_map_script},
    {NodeOp::MAP_SCRIPT_TABLE, run_map_state},
    {NodeOp::MAP_LOAD_BIT,
     [](Resolution& to, const ScriptNode& node) {
         to.steps.push_back(step::MapLoad{node.get(Node::BIT)});
         return true;
     }},
    {NodeOp::SET_LAST_MAP,
     [](Resolution& to, const ScriptNode& node) {
         to.steps.push_back(step::LastMap{node.get(Node::MAP)});
         return true;
     }},
    {NodeOp::SET_BLACKOUT_MAP,
     [](Resolution& to, const ScriptNode& node) {
         to.steps.push_back(step::BlackoutMap{node.get(Node::MAP)});
         return true;
     }},
    {NodeOp::WARP_TO,
     [](Resolution& to, const ScriptNode& node) {
         to.steps.push_back(step::WarpTo{node.get(Node::MAP), node.get(Node::WARP)});
         to.run.walks = false; // a walk ends with its map
         return true;
     }},
    {NodeOp::ELEVATOR, ask_for_floor},
    {NodeOp::REPLACE_BLOCK,
     [](Resolution& to, const ScriptNode& node) {
         to.steps.push_back(step::Block{{node.get(Node::X), node.get(Node::Y)},
                                        node.get(Node::BLOCK),
                                        node.get(Node::REDRAW)});
         return true;
     }},
    {NodeOp::REDRAW_MAP_VIEW,
     [](Resolution& to, const ScriptNode&) {
         to.steps.push_back(wait_for_redraw());
         return true;
     }},
    {NodeOp::SS_CALEDRA_LEAVES, let_ship_leave},
    {NodeOp::TILESET,
     [](Resolution& to, const ScriptNode& node) {
         // The tests of this table look at the world during resolving, so they do not see a warp
         // or block that is still queued in to.steps.
         return take_side(to, node, to.world.map->tileset == node.get(Node::TILESET));
     }},
    {NodeOp::SCREEN_TILE,
     [](Resolution& to, const ScriptNode& node) {
         // SCREEN counts the tiles of the view row by row, so the remainder is the column and the
         // quotient the row. In a view 20 tiles wide, 45 is column 5 of row 2.
         const int place = node.get(Node::SCREEN);
         return take_side(to, node,
                          gen1_screen_tile(to.world, place % VIEW_TILES.width,
                                           place / VIEW_TILES.width) == node.get(Node::TILE));
     }},
    {NodeOp::DESTINATION_WARP,
     [](Resolution& to, const ScriptNode& node) {
         return take_side(to, node, to.world.first.destination_warp == node.get(Node::WARP));
     }},
    {NodeOp::DELAY,
     [](Resolution& to, const ScriptNode& node) {
         to.steps.push_back(wait_frames(node.get(Node::FRAMES)));
         return true;
     }},
    {NodeOp::FADE, fade},
};

} // namespace

std::span<const NodeRow> node_table::maps() {
    return MAP_NODES;
}

} // namespace tavrel
