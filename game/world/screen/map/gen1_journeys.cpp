/*
 * Takes the player from map to map, one frame at a time, in two ways. A door follows a fixed count
 * of frames, with the new map put in while the screen is black. The other journeys work through a
 * list of steps; one of these changes the map and puts the list for the arrival in place of the
 * one for leaving. All progress lives in the stage's map fade, so what is needed after the end has
 * to be read before that is cleared.
 */
#include "game/world/screen/map/gen1_journeys.h"

#include <utility>

#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/world/sound_data.h"
#include "game/gen1/layout/field/map_rules.h"
#include "game/world/overworld/maps/escapes.h"
#include "game/world/overworld/maps/gen1_travel.h"
#include "game/world/overworld/maps/warps.h"
#include "game/world/overworld/people/companion.h"
#include "game/world/screen/map/map_fades.h"
#include "game/world/screen/map/map_view.h"
#include "game/world/screen/settling.h"
#include "game/world/screen/world_sounds.h"
#include "game/world/screen/world_stage.h"

namespace tavrel {
namespace {

using Gen2WorldPalette::FADE_IDENTITY;
using Stage = MapFade::Stage;
constexpr int BLACK_ORDER = 255;

void show_order(WorldStage& stage, int order) {
    if (std::exchange(stage.map_fade.order, order) != order) {
        show_fade(stage);
    }
}

// Clears first, so that show_fade no longer finds a journey and goes back to the order of the
// script fade.
void end_fade(WorldStage& stage) {
    stage.map_fade = {};
    show_fade(stage);
}

// Through a door

void advance_warp(WorldStage& stage) {
    // The picture darkens up to frame 31, is black from 32, changes its map at 36 and is back at
    // 39, or at 41 outside. The last constants count from there: indoors all is over at 39 + 13 =
    // 52.
    constexpr int STEP_FRAMES = 8, BLACK_FRAME = 32, SWAP_FRAME = 36;
    constexpr int BACK_FRAME = 39, BACK_OUTSIDE_FRAME = 41;
    // Frames after the picture is back.
    constexpr int COMPANION = 10, LAST_PASS = 12, OVER = 13;

    MapFade& fade = stage.map_fade;
    int& frame = fade.frames;
    ++frame;
    if (frame == 1 && stage.world.first.palette_offset != 0) {
        // Frame 1 becomes 33, past the darkening but still before the change of maps, which
        // follows three frames later.
        frame += BLACK_FRAME; // a dark cave is black at once
    }
    if (frame == SWAP_FRAME) {
        take_map_warp(stage, MAP_ENTRY_DOOR);
        // Asked after the warp, because the tileset of the new map decides.
        fade.back = Gen1Layout::is_outside_tileset(stage.world.map->tileset) ? BACK_OUTSIDE_FRAME
                                                                             : BACK_FRAME;
    }
    const int since = fade.back > 0 ? frame - fade.back : -1;
    if (since == COMPANION) {
        stage.redraw |= advance_companion_pass(stage.world, &stage.object_random, false);
    } else if (since == LAST_PASS) {
        stage.pass.delay = 1;
    } else if (since == OVER) {
        // The fade is empty from here on, hence the return: the lines below would write an order
        // into it.
        end_fade(stage);
        after_map_settled(stage, false);
        return;
    }
    // Frames 1 to 8 give step 0, and 25 to 31 give step 3. Later frames give higher steps, but the
    // table is read only before the black.
    const auto step = static_cast<std::size_t>((frame - 1) / STEP_FRAMES);
    show_order(stage, frame < BLACK_FRAME ? Gen2WorldPalette::FADE_TO_BLACK_ORDERS[step]
                      : since >= 0        ? FADE_IDENTITY
                                          : BLACK_ORDER);
}

// Journeys

int player_image(const WorldStage& stage) {
    return companion_view(stage.world).facing;
}

void end_journey(WorldStage& stage) {
    // Kept aside because end_fade wipes the journey.
    const Gen1Journey kind = stage.map_fade.journey.kind;
    stage.effects.clear_player_pose();
    end_fade(stage);
    if (stage.world.companion) {
        stage.world.companion->set_hidden(false);
    }
    stage.pass.delay = 1;
    stage.redraw = true;
    if (kind == Gen1Journey::PAD || kind == Gen1Journey::HOLE) {
        after_map_settled(stage, false);
    }
}

// A pad takes the ordinary warp under the player, after the switch; the others have ways of their
// own.
MoveResult change_map(WorldStage& stage) {
    Overworld& world = stage.world;
    const JourneyUnderWay& journey = stage.map_fade.journey;
    switch (journey.kind) {
        case Gen1Journey::FLY:
            return gen1_fly_to(world, journey.town);
        case Gen1Journey::ESCAPE:
            return complete_escape(world);
        case Gen1Journey::HOLE:
            return gen1_dungeon_fall(world);
        case Gen1Journey::PAD:
            break;
    }
    return try_warp(world, world.player.cell);
}

/// False if the player cannot get away.
bool arrive(WorldStage& stage) {
    // On failure the old steps stay as they are, and take_steps ends the journey where the player
    // stands.
    if (!change_map(stage).ok) {
        return false;
    }
    JourneyUnderWay& journey = stage.map_fade.journey;
    show_map_after_journey(stage, false);
    const bool on_pad = gen1_warp_pad_or_hole(stage.world) == Gen1Floor::WARP_PAD;
    // Chosen only now, since the pad under the player and his image are those of the new map.
    journey.steps = gen1_enter_steps(journey.kind, stage.data.id(), player_image(stage), on_pad);
    journey.next = 0;
    return true;
}

/// The steps that are due. A step that takes time, or has something to wait for, ends it.
void take_steps(WorldStage& stage) {
    JourneyUnderWay& journey = stage.map_fade.journey;
    SoundPort& sound = stage.services.sound;
    while (true) {
        // A wait set by one step is served before the next is taken. If the sound still plays, the
        // next frame asks again.
        if (journey.waits != Gen1WarpStep::NOTHING) {
            if (sound.still_waiting(journey.watch, journey.waits == Gen1WarpStep::MUSIC)) {
                return;
            }
            journey.waits = Gen1WarpStep::NOTHING;
        }
        if (journey.next == journey.steps.size()) {
            end_journey(stage);
            return;
        }
        // A copy, for arrive replaces the whole list in the midst of this step, and its music and
        // hold are read after that.
        const Gen1WarpStep step = journey.steps[journey.next++];
        stage.redraw |= stage.effects.apply_warp_step(step);
        if (step.sfx >= 0) {
            sound.play(stage.data.sounds().gen1_sound(-1, step.sfx));
        }
        if (step.fade >= 0) {
            show_order(stage, step.fade);
        }
        if (step.stop_music > 0) {
            sound.fade_out(step.stop_music);
        }
        journey.waits = step.wait;
        journey.watch = {};
        if (step.swap && !arrive(stage)) {
            end_journey(stage);
            return;
        }
        if (step.music) {
            play_map_music(stage);
        }
        if (step.hold > 0) {
            journey.hold = step.hold;
            return;
        }
    }
}

} // namespace

void leave_gen1_map(WorldStage& stage, bool fall) {
    if (fall || gen1_warp_pad_pending(stage.world)) {
        start_gen1_journey(stage, fall ? Gen1Journey::HOLE : Gen1Journey::PAD);
        return;
    }
    play_effect(stage, gen1_entered_a_door(stage.world) ? Gen2Sfx::SFX_ENTER_DOOR
                                                        : Gen2Sfx::SFX_EXIT_BUILDING);
    stage.map_fade = {.stage = Stage::GEN1_WARP};
    show_fade(stage);
}

void start_gen1_journey(WorldStage& stage, Gen1Journey kind, int town) {
    hide_place_sign(stage);
    stage.map_fade = {.stage = Stage::GEN1_JOURNEY};
    stage.map_fade.journey = {
        .kind = kind,
        .town = town,
        .steps = gen1_leave_steps(kind, stage.data.id(), player_image(stage))};
    take_steps(stage);
}

void advance_gen1_journey(WorldStage& stage) {
    if (stage.map_fade.stage == Stage::GEN1_WARP) {
        advance_warp(stage);
        return;
    }
    int& hold = stage.map_fade.journey.hold;
    // A hold of 3 lets two frames pass and goes on in the third. Without a hold the steps are
    // tried at once, which is how a wait for a sound is asked again.
    if (hold > 0 && --hold > 0) {
        return;
    }
    take_steps(stage);
}

} // namespace tavrel
