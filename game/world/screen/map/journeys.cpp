/*
 * Chooses by generation how a map is left, through a table of three functions. The first
 * generation hands all of them to its journeys. The second fades through warps, escapes at once,
 * and flies in stages that wait in the field tail, so that the map changes only when the departing
 * sprites are done.
 */
#include "game/world/screen/map/journeys.h"

#include <algorithm>
#include <vector>

#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/rom/rom_registry.h"
#include "game/world/overworld/maps/escapes.h"
#include "game/world/overworld/maps/map_entry.h"
#include "game/world/overworld/party_sources.h"
#include "game/world/rules/field/field_moves.h"
#include "game/world/screen/map/field_tail.h"
#include "game/world/screen/map/gen1_journeys.h"
#include "game/world/screen/map/map_fades.h"
#include "game/world/screen/map/map_view.h"
#include "game/world/screen/map/map_windows.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/settling.h"
#include "game/world/screen/world_sounds.h"
#include "game/world/screen/world_stage.h"

namespace tavrel {
namespace {

using Wait = TailStep::Wait;

/// The ways of a generation.
struct Ways {
    void (*leave)(WorldStage& stage, bool fall);
    void (*escape)(WorldStage& stage);
    void (*fly)(WorldStage& stage, int place);
};

// The lambdas fill in the kind of journey, so that both generations fit the same pointers.
constexpr Ways FIRST_GENERATION = {
    .leave = leave_gen1_map,
    .escape = [](WorldStage& stage) { start_gen1_journey(stage, Gen1Journey::ESCAPE); },
    .fly = [](WorldStage& stage, int town) { start_gen1_journey(stage, Gen1Journey::FLY, town); },
};

// The second generation

void escape(WorldStage& stage) {
    // If the escape fails, nothing is shown or played and the player stays.
    if (complete_escape(stage.world)) {
        show_map_after_journey(stage);
        play_effect(stage, Gen2Sfx::SFX_WARP_TO, true); // new music would silence it
        after_map_settled(stage, false);
    }
}

// The end of every flight, also of one that was refused: without it the sprites would stay hidden.
void land(WorldStage& stage) {
    stage.sprites_hidden = false;
    stage.redraw = true;
    after_map_settled(stage, false);
}

/// The flapping of wings, every eight frames.
void flap(WorldStage& stage, int times) {
    constexpr int FRAMES = 8;
    std::vector<events::ScheduledSound> sounds;
    for (int time = 0; time < times; ++time) {
        // Nine flaps fall on frames 0, 8 and so on up to 64.
        sounds.push_back({.frame = time * FRAMES, .index = Gen2Sfx::SFX_FLY});
    }
    start_sounds(stage, sounds);
}

int flying_icon(const WorldStage& stage) {
    // If nobody knows the move, -1 becomes 0 and the first member lends its icon.
    const int member = std::max(party_slot_with_move(stage.world, Gen2WorldFieldMove::MOVE_FLY), 0);
    return stage.data.sprites().mon_menu_icon(species_of_member(stage, member));
}

void fly(WorldStage& stage, int spawn) {
    constexpr int LEAVING_FLAPS = 9, LANDING_FLAPS = 1;
    const int icon = flying_icon(stage);
    stage.sprites_hidden = true;
    stage.effects.start_fly(icon, false);
    flap(stage, LEAVING_FLAPS);
    // Runs frames later, when fly has long returned; icon and spawn are therefore captured by
    // value.
    add_to_tail(stage, Wait::SPRITES, [&stage, icon, spawn] {
        if (!warp_to_spawn(stage.world, spawn, MAP_ENTRY_FLY)) {
            land(stage);
            return;
        }
        show_map_after_journey(stage);
        furnish_map(stage);
        stage.effects.start_fly(icon, true);
        flap(stage, LANDING_FLAPS);
        // Has no call of its own: it only keeps the landing from being finished while the sprites
        // still move. The effect is waited for after that.
        add_to_tail(stage, Wait::SPRITES);
        add_to_tail(stage, Wait::EFFECT, [&stage] { land(stage); });
    });
}

constexpr Ways SECOND_GENERATION = {.leave = start_map_fade, .escape = escape, .fly = fly};

const Ways& ways_of(const GameData& data) {
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

} // namespace

void leave_map(WorldStage& stage, bool fall) {
    hide_place_sign(stage);
    ways_of(stage.data).leave(stage, fall);
}

void leave_by_escape(WorldStage& stage) {
    ways_of(stage.data).escape(stage);
}

void fly_to(WorldStage& stage, int place) {
    ways_of(stage.data).fly(stage, place);
}

} // namespace tavrel
