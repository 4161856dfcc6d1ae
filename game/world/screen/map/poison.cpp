/*
 * Lets poison hurt the party after enough steps and brings flash, texts and whiteout into order.
 * spend_poison_steps decides on everything at once; what has to wait is handed on as a callback,
 * either to the texts or to stage.poison_flash, where advance_poison_flash runs it when the last
 * frame is over. StepHabits tells whether the fainting texts or the flash come first.
 */
#include "game/world/screen/map/poison.h"

#include <utility>

#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/data/world/sound_data.h"
#include "game/save/brennock.h"
#include "game/save/save_data.h"
#include "game/world/overworld/gen1_ports.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/people/companion.h"
#include "game/world/rules/creatures/party_steps.h"
#include "game/world/screen/battles/defeat.h"
#include "game/world/screen/map/map_messages.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/step_habits.h"
#include "game/world/screen/world_saving.h"
#include "game/world/screen/world_sounds.h"
#include "game/world/screen/world_stage.h"
#include "game/world/state/steps.h"

namespace tavrel {
namespace {

void flash(WorldStage& stage) {
    play_effect(stage, Gen2Sfx::SFX_POISON, true); // who has fainted may just have been read
    stage.poison_flash.frames = Gen2WorldPalette::POISON_FLASH_FRAMES;
    stage.redraw = true;
}

void after_flash(WorldStage& stage, Then then) {
    // Call it after flash(): with no flash running, the callback runs at once. There is room for a
    // single one, so a second would replace the first.
    if (stage.poison_flash.frames > 0) {
        stage.poison_flash.after = std::move(then);
    } else {
        then();
    }
}

/// In a run with one catch per area whoever fainted is gone.
void add_losses(WorldStage& stage, std::vector<std::string>& texts) {
    if (!is_brennock(stage)) {
        return;
    }
    for (const Gen2Brennock::Grave& grave : Gen2Brennock::reap(
             *stage.save(), Gen2Brennock::CAUSE_POISON, landmark_backup(stage.world))) {
        texts.push_back(Gen2Brennock::death_text(Gen2Brennock::grave_name(stage.data, grave)));
    }
}

} // namespace

bool spend_poison_steps(WorldStage& stage) {
    Gen2WorldState& state = *stage.world.state;
    if (state.values().poison_step_count < POISON_STEP_PHASE) {
        return false;
    }
    // Cleared before the checks below, so where poison is skipped the steps are spent all the
    // same.
    clear_poison_step_count(state);
    if (!stage.save() || gen1_step_effects_skipped(stage.world)) {
        return false;
    }
    PoisonPass pass = apply_poison_step(stage.data, *stage.save());
    Then cry; // of the companion
    for (const int slot : pass.fainted) {
        please_companion(stage.world, JOY_POISONED, slot);
        if (slot == companion_slot(stage.world)) {
            constexpr int FAINTED_CLIP = 3;
            cry = [&stage] {
                stage.services.sound.play_zumbrel_clip(
                    stage.data.sounds().gen1_zumbrel_cry(FAINTED_CLIP));
            };
        }
    }
    const bool texts_first =
        StepHabits::of(stage.data).fainting_comes_first && !pass.fainted.empty();
    if (pass.sfx && !texts_first) {
        flash(stage);
    }
    // Damage alone does not stop the player: the party is refreshed, and false tells that no text
    // follows.
    if (pass.texts.empty()) {
        if (!pass.damaged.empty()) {
            refresh_party(stage);
        }
        return false;
    }
    // The losses are added behind the fainting texts and read after them.
    add_losses(stage, pass.texts);
    const bool lost = pass.whiteout;
    if (lost) {
        stage.world.gen1_scripts->faint_on_map(stage.world);
    }
    // An ordinary defeat is not kept here, as start_whiteout is still to come. In a run with
    // losses it is, since the dead have been taken out by now.
    if (!lost || is_brennock(stage)) {
        if (run_ends_here(stage)) {
            keep_end_of_run(stage);
        } else {
            keep_party(stage, "poison step");
        }
        refresh_party(stage);
    }
    if (texts_first) {
        // The callback outlives this call, so it holds copies of what it needs from the pass.
        show_map_texts(stage, std::move(pass.texts), [&stage, lost, cry, heard = pass.sfx] {
            if (cry) {
                cry();
            }
            if (heard) {
                flash(stage);
            }
            if (lost) {
                // After a flash begun just above, the whiteout waits for its end; without one it
                // starts right away.
                after_flash(stage, [&stage] { start_whiteout(stage); });
            }
        });
        return true;
    }
    after_flash(stage, [&stage, lost, texts = std::move(pass.texts)] {
        show_map_texts(stage, texts, lost ? Then([&stage] { start_whiteout(stage); }) : Then());
    });
    return true;
}

void advance_poison_flash(WorldStage& stage) {
    PoisonFlash& flash = stage.poison_flash;
    // With 2 frames left, the first call leaves 1 and returns; the second reaches 0 and ends the
    // flash.
    if (flash.frames == 0 || --flash.frames > 0) {
        return;
    }
    // The flash is part of the drawn picture, so without a redraw it would stay in the kept
    // layers.
    stage.redraw = true;
    if (const Then then = std::exchange(flash.after, {})) {
        then();
    }
}

} // namespace tavrel
