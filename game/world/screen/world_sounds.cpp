/*
 * Brings sounds to the sound port on two paths, each with its own waiting state in the stage. A
 * script's request is looked up, started and answered, either at once or through sound_wait, which
 * advance_sound_wait works off; the script hears nothing until that answer. A scene's sounds go
 * into a queue that start_sounds fills and advance_sounds plays from the front. Whoever starts the
 * map's song directly first takes a held copy of it out of that queue.
 */
#include "game/world/screen/world_sounds.h"

#include <optional>
#include <utility>

#include "game/core/sound/gen2_sfx.h"
#include "game/data/creatures/item_data.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/game_data.h"
#include "game/data/world/sound_data.h"
#include "game/input/input_gate.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/rules/field/collision.h"
#include "game/world/screen/scripts/script_results.h"
#include "game/world/screen/world_stage.h"
#include "game/world/script/script_request.h"
#include "game/world/script/script_result.h"

namespace tavrel {
namespace {

using requests::Audio;
using Kind = requests::Sound;

Sound music_or_effect(const WorldStage& stage, const Audio& asked, const RuntimeRequest& request,
                      bool music) {
    const SoundData& sounds = stage.data.sounds();
    const int number = asked.address.value_or(0);
    if (music) {
        // The value is tried as a song's number first, and only if there is none as a place in the
        // bank from which the request came, or in bank 0 without a source. Effects have no such
        // second way.
        const Sound found = sounds.music(number);
        return found ? found : sounds.music_at(request.source ? request.source->bank : 0, number);
    }
    return sounds.effect(number);
}

int effect_of_item(const GameData& data, int item) {
    constexpr int MACHINES = 4, GOT_MACHINE = 155;
    return data.items().item(item).pocket == MACHINES ? GOT_MACHINE : Gen2Sfx::SFX_ITEM;
}

/// Nothing for a request that starts no sound.
std::optional<Sound> sound_of(const WorldStage& stage, const Audio& asked,
                              const RuntimeRequest& request) {
    const SoundData& sounds = stage.data.sounds();
    switch (asked.kind) {
        case Kind::MUSIC:
            return music_or_effect(stage, asked, request, true);
        case Kind::SOUND:
            return music_or_effect(stage, asked, request, false);
        case Kind::ENCOUNTER_MUSIC:
            return stage.data.trainers().trainer_encounter_music(asked.trainer_class.value_or(0));
        case Kind::MAP_MUSIC:
            // Must come before map_music, which reads the same world.
            if (!asked.restart) {
                apply_map_music(stage.world);
            }
            return map_music(stage.world);
        case Kind::CRY: {
            Sound cry = sounds.cry(asked.species.value_or(0));
            if (asked.slow) {
                // Both values stay within 16 bits. A cry without a pitch of its own gets 0 - 320,
                // which wraps to 65216; a missing length becomes 96.
                cry.cry_pitch = (cry.cry_pitch.value_or(0) - 320) & 0xFFFF;
                cry.cry_length = (cry.cry_length.value_or(0) + 96) & 0xFFFF;
            }
            return cry;
        }
        case Kind::WARP_SOUND:
            return sounds.effect(effect_of_warp(asked.collision.value_or(0)));
        case Kind::SPECIAL_SOUND: // the press that read the text still clicks
            return sounds.effect(effect_of_item(stage.data, asked.item.value_or(0)), true);
        case Kind::MUSIC_FADEOUT:
        // A fade never gets this far, as answer_sound_request carries it out itself, and a mere
        // wait has nothing to play.
        case Kind::SOUND_WAIT:
            break;
    }
    // This is an empty optional and not an empty Sound, so the caller does not try to play it.
    return {};
}

void answer(WorldStage& stage, const RuntimeAnswer& answer) {
    show_script_results(stage, complete_runtime_request(stage.world, answer));
}

void play_scheduled(const WorldStage& stage, const events::ScheduledSound& sound) {
    using Kind = events::ScheduledSound::Kind;
    const SoundData& sounds = stage.data.sounds();
    SoundPort& port = stage.services.sound;
    // The lookup alone does not settle the kind: gen1_sound also serves GEN1_SOUND, which is
    // played as it comes.
    const auto play_music = [&port](Sound music) {
        music.kind = SoundKind::MUSIC;
        port.play(music);
    };
    switch (sound.kind) {
        case Kind::SOUND:
            return play_effect(stage, sound.index, sound.wait);
        case Kind::MUSIC:
            return play_music(sounds.music(sound.index));
        case Kind::MAP_MUSIC:
            port.play(map_music(stage.world));
            return;
        case Kind::CRY:
            port.play(sounds.cry(sound.index));
            return;
        case Kind::FADE:
            // For a fade, the index holds what a script gives as its fade time.
            port.fade_out(sound.index);
            return;
        case Kind::GEN1_SOUND:
            port.play(sounds.gen1_sound(-1, sound.index));
            return;
        case Kind::GEN1_MUSIC:
            return play_music(sounds.gen1_sound(sound.bank, sound.index));
        case Kind::ALTERNATE_MUSIC:
            return play_music(sounds.gen1_alternate_music(sound.routine));
        case Kind::COMPANION_CLIP:
            port.play_zumbrel_clip(sounds.gen1_zumbrel_cry(sound.index));
            return;
    }
}

/// The map's song, which only waits for the end of a jingle. Another song may have no end.
void forget_held_song(SoundSchedule& schedule) {
    // Takes out songs that are due and held up only by other music, because the caller starts the
    // map's song itself and it would otherwise begin a second time. With the schedule at frame 6,
    // one for frame 5 goes and one for frame 9 stays.
    std::erase_if(schedule.sounds, [&schedule](const events::ScheduledSound& sound) {
        return sound.kind == events::ScheduledSound::Kind::MAP_MUSIC && sound.music &&
               sound.frame <= schedule.frame;
    });
}

RuntimeAnswer played(bool yes) {
    RuntimeAnswer answer;
    answer.audio_played = yes;
    return answer;
}

} // namespace

int effect_of_warp(int collision) {
    constexpr int WARP_PANEL = 0x7C;
    // Any ground but these two counts as a way out of a building, also when the request named none
    // and 0 was passed.
    return collision == Gen2WorldCollision::COLL_DOOR ? Gen2Sfx::SFX_ENTER_DOOR
           : collision == WARP_PANEL                  ? Gen2Sfx::SFX_WARP_TO
                                                      : Gen2Sfx::SFX_EXIT_BUILDING;
}

void play_effect(const WorldStage& stage, int effect, bool waited) {
    stage.services.sound.play(stage.data.sounds().effect(effect, waited));
}

void play_stereo_effect(const WorldStage& stage, int effect, int panning) {
    Sound sound = stage.data.sounds().effect(effect);
    sound.kind = SoundKind::STEREO_EFFECT;
    // The panning travels in the track mask, in place of what the effect's data had there.
    sound.track_mask = panning;
    stage.services.sound.play(sound);
}

void play_map_music(WorldStage& stage) {
    forget_held_song(stage.sounds);
    stage.services.sound.play(map_music(stage.world));
}

void fade_to_map_music(WorldStage& stage) {
    forget_held_song(stage.sounds);
    stage.services.sound.fade_to(map_music(stage.world), WARP_MUSIC_FADE_FRAMES);
}

void answer_sound_request(WorldStage& stage, const RuntimeRequest& request) {
    SoundPort& port = stage.services.sound;
    // The request must hold an Audio; the caller has to have made sure of it.
    const Audio asked = *request.as<Audio>();
    // A mere wait starts nothing, yet the script is told that its sound was played.
    bool started = asked.kind == Kind::SOUND_WAIT;
    if (asked.kind == Kind::MUSIC_FADEOUT) {
        const Sound next = stage.data.sounds().music(asked.music.value_or(0));
        // Without a next song, the present one fades into silence.
        started = next ? port.fade_to(next, asked.fade_time.value_or(0))
                       : port.fade_out(asked.fade_time.value_or(0));
    } else if (std::optional<Sound> sound = sound_of(stage, asked, request)) {
        sound->restart = asked.restart;
        const SoundResult result = port.play(*sound);
        // A sound that cannot be had is answered at once, without its wait or pause. One that the
        // port accepts but does not play goes on below and keeps both.
        if (!result) {
            stage.note("Audio unavailable: " + result.reason);
            answer(stage, played(false));
            return;
        }
        started = result.played;
    }
    // Cries, item sounds and mere waits hold the script even when it has not asked for that.
    const bool waits = asked.wait || asked.kind == Kind::CRY || asked.kind == Kind::SPECIAL_SOUND ||
                       asked.kind == Kind::SOUND_WAIT;
    if ((waits && port.effect_playing()) || asked.pause > 0) {
        // Replaces the whole state, so that the watch and the pause start afresh. The answer is
        // fixed now and only delivered later.
        stage.sound_wait = {.waiting = true, .pause_asked = asked.pause, .answer = played(started)};
        return;
    }
    answer(stage, played(started));
}

void advance_sound_wait(WorldStage& stage) {
    SoundWait& wait = stage.sound_wait;
    if (!wait.waiting) {
        return;
    }
    if (wait.pause_left > 0) {
        --wait.pause_left;
        return;
    }
    if (stage.services.sound.still_waiting(wait.watch)) {
        return;
    }
    // The pause begins after the sound and is taken once, since the exchange clears it. Asked for
    // 2 with nothing playing, the first call sets it, two more count it down and the fourth
    // answers. While text is sped up it is skipped.
    if (const int pause = std::exchange(wait.pause_asked, 0);
        pause > 0 && !stage.services.input.text_accelerating()) {
        wait.pause_left = pause;
        return;
    }
    // The state is emptied before the script goes on, because the script may ask for its next
    // sound right away and that wait must not be wiped out.
    answer(stage, std::exchange(wait, {}).answer);
}

void start_sounds(WorldStage& stage, const std::vector<events::ScheduledSound>& sounds) {
    if (sounds.empty()) {
        return;
    }
    SoundSchedule& schedule = stage.sounds;
    // What was due and is still held stays; the rest of the old scene goes. An empty list has
    // returned above and leaves the old scene running.
    std::erase_if(schedule.sounds, [&schedule](const events::ScheduledSound& sound) {
        return sound.frame > schedule.frame; // its scene is over
    });
    for (events::ScheduledSound& held : schedule.sounds) {
        // The count starts again at 0, so a sound once due at frame 5 would otherwise wait five
        // frames more.
        held.frame = 0;
    }
    // The watch belongs to the sound at the front and is kept only if that one is still there.
    schedule.watch = schedule.sounds.empty() ? SoundWatch() : schedule.watch;
    schedule.sounds.insert(schedule.sounds.end(), sounds.begin(), sounds.end());
    schedule.frame = 0;
    // Sounds for frame 0 start within this call and not a frame later.
    advance_sounds(stage);
}

void advance_sounds(WorldStage& stage) {
    SoundSchedule& schedule = stage.sounds;
    while (!schedule.sounds.empty()) {
        // A copy, since the entry is removed from the queue before it is played.
        const events::ScheduledSound next = schedule.sounds.front();
        // Only the front is looked at, so one that waits holds back all behind it, and a list has
        // to come in the order of its frames.
        if (next.frame > schedule.frame ||
            (next.wait && stage.services.sound.still_waiting(schedule.watch, next.music))) {
            break;
        }
        schedule.sounds.pop_front();
        schedule.watch = {};
        play_scheduled(stage, next);
    }
    // Counts on while a sound is held. If one for frame 0 is held until frame 3, one for frame 2
    // that need not wait follows it in the same call.
    ++schedule.frame;
}

} // namespace tavrel
