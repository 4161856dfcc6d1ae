/*
 * Turns one movie event into calls on the sound port: music is marked to start over, and an effect
 * that wants to be alone first stops the others.
 */
#include "game/world/cutscenes/movie.h"

#include "game/core/sound/sound_port.h"
#include "game/data/game_data.h"
#include "game/data/world/sound_data.h"

namespace tavrel {

void play(const MovieEvent& event, const GameData& data, SoundPort& sound) {
    if (event.kind == MovieEvent::Kind::MUSIC) {
        Sound music = data.sounds().music(event.sound);
        music.restart = true;
        sound.play(music);
        return;
    }
    if (event.alone) {
        sound.stop_effects();
    }
    sound.play(data.sounds().effect(event.sound));
}

} // namespace tavrel
