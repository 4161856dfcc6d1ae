/*
 * Runs a radio programme in the map's text box while a script waits. Turning it on leaves turn_off
 * as the message's continuation, advance_house_radio brings new lines and music, and turn_off
 * restores the old music and answers the script. The music number in the world state is compared
 * around these steps, and a tune is started only when it has changed.
 */
#include "game/world/screen/scripts/house_radio.h"

#include <utility>

#include "game/data/game_data.h"
#include "game/data/world/sound_data.h"
#include "game/world/overworld/events/radio.h"
#include "game/world/phone/radio_show.h"
#include "game/world/screen/scripts/script_results.h"
#include "game/world/screen/world_stage.h"
#include "game/world/script/script_result.h"
#include "game/world/state/field_settings.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

int state_music(const WorldStage& stage) {
    return stage.world.state->values().map_music;
}

void play_state_music(const WorldStage& stage) {
    stage.services.sound.play(stage.data.sounds().music(state_music(stage)));
}

/// Whole lines at once, and no arrow: they go by themselves.
void show_lines(WorldStage& stage) {
    const auto& [upper, lower] = stage.world.radio.show->lines();
    stage.text_box.show_text(upper + "\n" + lower, false);
    stage.text_box.finish();
}

void turn_off(WorldStage& stage) {
    // Resetting the whole record also clears `on`, so advance_house_radio does nothing from here
    // on.
    const int before = std::exchange(stage.house_radio, {}).music_before;
    stage.world.radio.show.reset();
    if (state_music(stage) != before) {
        play_map_music(*stage.world.state, before);
        play_state_music(stage);
    }
    show_script_results(stage, complete_runtime_request(stage.world, RuntimeAnswer::of(1)));
}

} // namespace

bool turn_house_radio_on(WorldStage& stage, int station) {
    // Read before the station starts, because that may replace the number that turn_off needs
    // later.
    const int before = state_music(stage);
    if (!play_map_radio(stage.world, station)) {
        return false;
    }
    stage.house_radio = {.on = true, .music_before = before};
    stage.message = {.shown = true, .after = [&stage] { turn_off(stage); }};
    stage.text_box.take_settings(stage.services.options);
    stage.text_box.visible = true;
    show_lines(stage);
    return true;
}

void advance_house_radio(WorldStage& stage) {
    if (!stage.house_radio.on) {
        return;
    }
    // Taken before the radio moves on, so that a tune already playing is not started again on each
    // frame.
    const int music = state_music(stage);
    if (advance_radio_frame(stage.world)) {
        show_lines(stage);
    }
    if (state_music(stage) != music) {
        play_state_music(stage);
    }
}

} // namespace tavrel
