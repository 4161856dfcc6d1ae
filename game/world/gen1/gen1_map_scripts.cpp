/*
 * Connects the overworld with the script code of the first generation. Each call joins the world
 * with the one script memory kept here, and free functions do the work on the pair. What has to be
 * said or shown becomes a list of steps that is run at once; whatever has to wait remains in the
 * memory until advance() brings the next choice or answer. Since that memory outlives the calls,
 * leaving a map has to come before entering the next.
 */
#include "game/world/gen1/gen1_map_scripts.h"

#include "game/core/sound/gen1_sfx.h"
#include "game/data/game_data.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/field/companion.h"
#include "game/gen1/layout/field_effects.h"
#include "game/world/gen1/companion_talk.h"
#include "game/world/gen1/facilities.h"
#include "game/world/gen1/map_script.h"
#include "game/world/gen1/resolution.h"
#include "game/world/gen1/safari.h"
#include "game/world/gen1/sounds.h"
#include "game/world/gen1/step_runner.h"
#include "game/world/gen1/talk.h"
#include "game/world/script/script_result.h"
#include "game/world/state/world_state.h"

namespace tavrel {

using Results = Gen1Scripts::Results;

Results Gen1MapScripts::advance(Overworld& world, int choice, const RuntimeAnswer* answer) {
    Gen1World gen1{world, memory_};
    // A missing answer is replaced by an empty one, so the code behind it has no null to deal
    // with.
    return answer_step(gen1, choice, answer ? *answer : RuntimeAnswer());
}

void Gen1MapScripts::go_on_after(Overworld& world, const Gen1Aftermath& left) {
    Gen1World gen1{world, memory_};
    take_up(gen1, left);
}

Results Gen1MapScripts::interact(Overworld& world) {
    Gen1World gen1{world, memory_};
    return run_steps(gen1, talk_steps(gen1));
}

Results Gen1MapScripts::look_around(Overworld& world) {
    Gen1World gen1{world, memory_};
    // The namespace is needed: the bare name would find this method and not the free function.
    return tavrel::look_around(gen1);
}

Results Gen1MapScripts::run_hidden_event(Overworld& world, const HiddenEvent& event) {
    Gen1World gen1{world, memory_};
    return run_steps(gen1, resolve_script(gen1, nodes_from(list_of(event.row, "script"))));
}

Results Gen1MapScripts::play_flute(Overworld& world, bool companion_woke) {
    constexpr int MUSIC_BANK = 2, THIRD_VOICE = 2;
    Gen1World gen1{world, memory_};
    Steps steps{facility_text(gen1, "vell_flute", "had_effect"), sounds::effect(sounds::STOP_ALL),
                sounds::music(MUSIC_BANK, Gen1Sfx::SFX_VELLFLUTE)};
    // The wait is narrowed to one voice and one sound, so it follows the flute's tune and not
    // whatever else may be heard. Only then does the map's music return.
    step::Wait tune = sounds::until_silent(true);
    tune.wait.channel = THIRD_VOICE;
    tune.wait.sound = Gen1Sfx::SFX_VELLFLUTE;
    steps.push_back(std::move(tune));
    steps.push_back(sounds::map_music());
    if (companion_woke) {
        // The flute's text has to be closed before the companion answers. Its emotion is named
        // outright, so how it feels now plays no part.
        steps.push_back(step::Event{events::TextClosed{}});
        add(steps, companion_talk(gen1, Gen1Layout::ZUMBREL_EMOTION_OSSARD_ASLEEP));
    }
    return run_steps(gen1, std::move(steps));
}

WarpEvent Gen1MapScripts::warp_taken(const Overworld& world, const WarpEvent& warp) const {
    return tavrel::warp_taken(world, warp);
}

void Gen1MapScripts::note_blackout(Overworld& world) {
    Gen1World gen1{world, memory_};
    tavrel::note_blackout(gen1);
}

void Gen1MapScripts::set_map_script(Overworld& world, int map, int state) {
    Gen1World gen1{world, memory_};
    const int byte = script_byte_of(gen1, map);
    world.state->change([byte, state](WorldValues& values) {
        // A map without a script table has the byte -1. The change then reports false and no state
        // is written.
        return byte >= 0 && values.gen1_map_scripts.set(byte, state);
    });
}

bool Gen1MapScripts::safari_ends_with_step(Overworld& world) {
    Gen1World gen1{world, memory_};
    return count_safari_step(gen1);
}

void Gen1MapScripts::leave_safari_zone(Overworld& world) {
    Gen1World gen1{world, memory_};
    leave_safari(gen1);
}

void Gen1MapScripts::faint_on_map(Overworld& world) {
    // Only some editions end the safari this way. Elsewhere this call does nothing.
    if (Gen1Layout::poison_blackout_ends_safari(world.data.id())) {
        leave_safari_zone(world);
        // Steps left over would otherwise keep counting after the visit has ended.
        world.state->set(&WorldValues::safari_steps, Natural(0));
        memory_.saved_coord_index = 0;
    }
}

Results Gen1MapScripts::show_cut(Overworld& world, bool grass) {
    Gen1World gen1{world, memory_};
    const int frames = Gen1Layout::cut_animation_frames(grass);
    return run_steps(
        gen1, {wait_for_redraw(),
               wait_frames(frames,
                           events::Presentation{.kind = events::Show::CUT,
                                                .facing = world.player.facing,
                                                .grass = grass,
                                                .sounds = {{.frame = frames,
                                                            .kind = sounds::Sound::Kind::GEN1_SOUND,
                                                            .index = Gen1Sfx::SFX_CUT}}}),
               wait_for_redraw()});
}

void Gen1MapScripts::leave_map(Overworld& world, MapId target) {
    Gen1World gen1{world, memory_};
    // This empties the steps, the pending question and what the map had begun. Called after
    // enter_map, it would also throw away what the new map has kept for its first pass.
    tavrel::leave_map(gen1, target);
}

void Gen1MapScripts::enter_map(Overworld& world) {
    Gen1World gen1{world, memory_};
    // Only what can happen unseen runs now. The rest waits in the memory until look_around() takes
    // it up.
    tavrel::enter_map(gen1);
}

} // namespace tavrel
