/*
 * Looks sounds up in the game data, adjusts a copy where the battle needs it, and hands it to the
 * port that plays it. Cries are limited to the tracks of the battler's side, while animation
 * effects take their tracks from the panning they are given. The class holds only references, so
 * the progress of the flute lives with the caller in a Tune.
 */
#include "game/battle/screen/show/battle_sounds.h"

#include <algorithm>
#include <utility>

#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/data/world/sound_data.h"
#include "game/gen1/layout/battle_animation.h"
#include "game/gen2/layout/creatures/types.h"
#include "game/gen2/script/battle_anim_script.h"

namespace tavrel {

namespace {

constexpr int PLAYER_TRACKS = 240, ENEMY_TRACKS = 15;

// The masks, 0xF0 and 0x0F, share no bit. Side::NONE gets the player's tracks.
int tracks_of(Side side) {
    return side == Side::ENEMY ? ENEMY_TRACKS : PLAYER_TRACKS;
}

} // namespace

BattleSounds::BattleSounds(const GameData& data, SoundPort& port) : data_(data), port_(port) {}

void BattleSounds::effect(int number, bool waited) {
    port_.play(data_.sounds().effect(number, waited));
}

void BattleSounds::own_effect(int number) {
    port_.play(data_.sounds().own_effect(number));
}

void BattleSounds::music(int number) {
    if (number == 0) {
        port_.stop_all();
        return;
    }
    Sound music = data_.sounds().music(number);
    music.restart = true;
    port_.play(music);
}

// A clip of 0 or more is played as it is: neither species nor side has a say, and it gets no track
// mask here.
void BattleSounds::cry(Side side, int species, int clip) {
    if (clip >= 0) {
        port_.play_zumbrel_clip(data_.sounds().gen1_zumbrel_cry(clip));
        return;
    }
    Sound cry = data_.sounds().cry(species);
    cry.track_mask = tracks_of(side);
    port_.play(cry);
}

void BattleSounds::hit(int effectiveness) {
    if (effectiveness > 0) {
        effect(effectiveness > Gen2Layout::MATCHUP_EFFECTIVE   ? Gen2Sfx::SFX_SUPER_EFFECTIVE
               : effectiveness < Gen2Layout::MATCHUP_EFFECTIVE ? Gen2Sfx::SFX_NOT_VERY_EFFECTIVE
                                                               : Gen2Sfx::SFX_DAMAGE,
               true);
    }
}

void BattleSounds::animation_effect(int number, int panning) {
    Sound sound = data_.sounds().effect(number);
    sound.kind = SoundKind::STEREO_EFFECT;
    sound.track_mask = panning;
    port_.play(sound);
}

void BattleSounds::animation_cry(Side side, int species, int variant) {
    Sound cry = data_.sounds().cry(species);
    cry.track_mask = tracks_of(side);
    port_.play(Gen2BattleAnimScript::cry_with_offsets(std::move(cry), variant));
}

void BattleSounds::move_sound(const Gen1BattleAnimTables::MoveSound& row, int move, int species) {
    if (std::ranges::find(Gen1Layout::CRY_MOVES, move) != std::end(Gen1Layout::CRY_MOVES)) {
        Sound cry = data_.sounds().cry(species);
        cry.kind = SoundKind::EFFECT;
        // Both sums wrap at a byte: 0xF0 plus 0x20 gives 0x10. A cry without a pitch or length of
        // its own counts from 0.
        cry.cry_pitch = (cry.cry_pitch.value_or(0) + row.pitch) & 0xFF;
        cry.cry_length = (cry.cry_length.value_or(0) + row.tempo) & 0xFF;
        port_.play(cry);
        return;
    }
    Sound sound = data_.sounds().gen1_sound(-1, row.sound);
    sound.cry_pitch = row.pitch;
    sound.cry_length = row.tempo;
    port_.play(sound);
}

bool BattleSounds::flute_sounds(Tune& tune) {
    constexpr int CHANNEL = 6;
    if (port_.low_health_alarm()) {
        return false;
    }
    // While earlier sounds last, the answer is true and nothing is begun. The fresh Tune then
    // drops the old watch, so the wait on the channel starts anew, already in this same call.
    if (!tune.begun) {
        if (port_.still_waiting(tune.watch)) {
            return true;
        }
        port_.play(data_.sounds().gen1_vell_flute());
        tune = {.begun = true};
    }
    return port_.still_waiting_on_channel(tune.watch, CHANNEL);
}

void BattleSounds::set_alarm(bool on) {
    if (port_.low_health_alarm() != on) {
        port_.set_low_health_alarm(on);
    }
}

} // namespace tavrel
