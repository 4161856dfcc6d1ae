#pragma once

#include "game/battle/animation/anim_player.h"
#include "game/battle/animation/gen1_anim_tables.h"
#include "game/core/sound/sound_port.h"

namespace tavrel {

/// All that a battle lets sound: effects by the second generation's numbers, cries from the side of
/// whoever cries, and music. What the cartridge lacks stays silent.
class BattleSounds {
public:
    BattleSounds(const GameData& data, SoundPort& port);

    void effect(int number, bool waited = false);
    void own_effect(int number); ///< by the cartridge's own number
    void music(int number);      ///< 0: silence; always from its beginning

    /// A battler's cry; `clip` is one of the walking companion's own.
    void cry(Side side, int species, int clip = -1);

    /// How well a hit was received: nothing for none at all.
    void hit(int effectiveness);

    /// What animations ask for. `species` is who acts.
    void animation_effect(int number, int panning);
    void animation_cry(Side side, int species, int variant);
    void move_sound(const Gen1BattleAnimTables::MoveSound& sound, int move, int species);

    /// Whether the effect that is waited for still sounds.
    bool waiting(SoundWatch& watch) { return port_.still_waiting(watch); }

    /// The first generation's flute, heard after what sounds already and never beside the alarm.
    struct Tune {
        bool begun = false;
        SoundWatch watch{};
    };
    bool flute_sounds(Tune& tune); ///< ask once a frame

    void set_alarm(bool on);
    SoundPort& port() { return port_; }

private:
    const GameData& data_;
    SoundPort& port_;
};

} // namespace tavrel
