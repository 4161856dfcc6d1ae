/*
 * Puts the running map on the screen and passes changes of map on to the animation, the mods, the
 * palettes and the music. show_world keeps the drawn layers in stage.picture and makes them anew
 * only if stage.redraw is set or the host's sizes have changed, so whatever alters the look has to
 * set that flag. Windows, text and the shown creature are laid over those layers on each call, in
 * this order.
 */
#include "game/world/screen/map/map_view.h"

#include <algorithm>

#include "game/core/mod_hooks.h"
#include "game/data/game_data.h"
#include "game/options/options.h"
#include "game/render/host/screen_host.h"
#include "game/render/world/world_renderer.h"
#include "game/save/save_data.h"
#include "game/world/hosts/capture.h"
#include "game/world/overworld/maps/map_entry.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/screen/map/map_fades.h"
#include "game/world/screen/map/world_scene.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/player/reset_question.h"
#include "game/world/screen/world_mods.h"
#include "game/world/screen/world_saving.h"
#include "game/world/screen/world_sounds.h"
#include "game/world/screen/world_stage.h"
#include "game/world/state/engine_flags.h"

namespace tavrel {
namespace {

// The forest's flag is read at the time of the question, through a reference: the world has to
// outlive whatever holds this Place.
Gen2WorldAnimation::Place moving_tiles(const Overworld& world) {
    return {.data = &world.data,
            .map = world.map,
            .tileset = world.tileset,
            .forest_is_restless = [&world] {
                return world.state->is_engine_flag_active(
                    engine_flag(ENGINE_FOREST_IS_RESTLESS, world.quenloe));
            }};
}

/// Whether the picture of the last frame still holds; if not, what the new one is made for.
bool is_fresh(WorldStage& stage, const MapPicture::Made& made) {
    // Asking also answers for the future: the new values are stored and redraw is cleared, so a
    // second call in the same frame would find the picture fresh. Ask once, and draw if it says
    // no.
    const bool fresh = !stage.redraw && stage.picture.made == made;
    stage.picture.made = made;
    stage.redraw = false;
    return fresh;
}

} // namespace

void show_current_map(WorldStage& stage) {
    stage.animation.configure(moving_tiles(stage.world), map_time_of_day(stage.world));
    stage.services.mods.of<WorldMods>().show_map();
    stage.redraw = true;
}

void show_neighbouring_map(WorldStage& stage) {
    stage.animation.reload_tileset(moving_tiles(stage.world), map_time_of_day(stage.world));
    stage.services.mods.of<WorldMods>().show_map();
}

void follow_the_map(WorldStage& stage) {
    // The animation still holds the map it was last set up with; a difference means that the new
    // one has not been shown yet.
    if (stage.animation.map() != stage.world.map) {
        // A text from show_map_text stays; any other that is still open goes.
        stage.text_box.visible &= stage.message.shown; // it was said on the old map
        show_map_after_journey(stage);
    }
}

void show_map_after_journey(WorldStage& stage, bool music) {
    // The party is given back and kept first, so that refresh_party at the end works with the one
    // the player has from now on.
    if (take_contest_abort(stage.world) && stage.save()) {
        Capture::contest_return_mons(*stage.save(), stage.data);
        keep_party_with_script(stage, "return from the contest");
    }
    load_map_palettes(stage);
    show_current_map(stage);
    if (music) {
        play_map_music(stage);
    }
    refresh_party(stage);
}

void show_world(WorldStage& stage, ScreenHost& host) {
    const bool native = stage.mod_view.native();
    host.set_interface_masked(!native);
    host.set_white(stage.transition.covered() && !reset_question(stage)); // it has to be read
    host.set_subpixel(stage.services.options.smooth_scroll && !native);
    const int steps = host.subpixel_steps();
    // A scale of 0.25 gives 4; one of 2 would give 0 and is raised to 1.
    const int side = native ? 1 : std::max(static_cast<int>(1 / host.map().scale), 1);
    // The native size counts only in native mode; otherwise an empty Size stands in, and a change
    // of it alone draws nothing anew.
    if (!is_fresh(stage, {host.map().view, native ? host.native_size() : Size(), steps, side})) {
        stage.world.view_pixels = host.map().view;
        BattleWipe wipe;
        if (stage.fight.transition) {
            wipe = stage.fight.transition->wipe();
            wipe.opponent = stage.fight.order.opponent;
        }
        // Only a wipe that shifts lines has the scene made with FURTHEST to spare.
        const int sway = wipe.line_offsets.empty() ? 0 : BattleWipe::FURTHEST;
        WorldScene scene = world_scene(stage.world, stage.mod_view.reach_pixels, sway);
        stage.services.mods.of<WorldMods>().add_figures(scene);
        WorldLook look{.light = world_light(stage.world)};
        look.light.fade_order = stage.fade_order;
        look.light.white_fill = stage.fade_white_fill;
        look.light.water_color = stage.animation.water_palette_color();
        look.light.cave_color = stage.animation.cave_palette_color();
        look.poison_flash = stage.poison_flash.frames > 0;
        look.sprites_hidden = stage.sprites_hidden;
        // This points to the local wipe, so the look must not be kept beyond the draw call.
        look.wipe = stage.fight.transition ? &wipe : nullptr;
        const bool by_mod = stage.mod_view.renderer != nullptr;
        stage.picture.layers = by_mod ? draw_by_mod(stage, host, scene, look)
                                      : stage.picture.renderer.draw(scene, look, stage.effects,
                                                                    &stage.animation, steps, side);
        // The mod's renderer may be gone after its own draw. Its layers are not shown then:
        // everything that depended on it, native mode and sizes included, is worked out again.
        if (by_mod && !stage.mod_view.renderer) {
            return show_world(stage, host);
        }
    }
    for (const Layer& layer : stage.picture.layers) {
        if (native) {
            host.display_native(layer);
        } else {
            host.display_map(layer);
        }
    }
    show_map_windows(stage, host);
    // A script's fade can hold the text back although the box itself stays visible.
    if (const Layer text = stage.text_box.layer();
        text.picture && !stage.script_fade.holds_text()) {
        host.display(text);
    }
    if (stage.windows.creature) { // its frame reaches into the text's
        host.display(*stage.windows.creature);
    }
}

} // namespace tavrel
