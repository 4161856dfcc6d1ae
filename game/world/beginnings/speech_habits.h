#pragma once

#include <span>
#include <string_view>

#include "game/core/picture.h"
#include "game/world/beginnings/intro_steps.h"

namespace tavrel {

class GameData;

/// One thing that the professor says, and who is seen meanwhile.
struct SpeechBeat {
    enum Who { PROFESSOR, CREATURE, PLAYER, RIVAL };
    enum Entrance { STAYS, FADES_IN, WIPES_IN, FROM_THE_RIGHT, FROM_WHITE };
    enum Asks { NOTHING, PLAYER_NAME, RIVAL_NAME };

    std::string_view text;
    Who who;
    Entrance entrance;
    bool clears = false; ///< the screen turns white before the next
    Asks asks = NOTHING;
    bool cries = false;
};

/// In what the two generations differ when the professor welcomes the player.
struct SpeechHabits {
    static const SpeechHabits& of(const GameData& data);

    std::span<const SpeechBeat> beats;
    bool clock_is_set;       ///< by the player, before all this
    bool comes_out_of_black; ///< before anybody speaks
    int music, music_bank;

    // Who is seen.

    bool in_color;        ///< otherwise all is black on white
    int professor, rival; ///< classes of trainers

    /// The creature that the professor shows, and whose cry is heard.
    struct Guest {
        int species, cry;
    };
    Guest guest, third_editions_guest;
    Guest guest_of(const GameData& data) const;

    // Names.

    IntroSteps::Slide slide;    ///< of a picture that makes room for a menu
    bool words_stay_with_names; ///< below those that are proposed
    int chosen_frames;          ///< of rest once one is chosen
    bool keyboard_shows_player;
    bool keyboard_fades;   ///< to white and back; otherwise it goes at once
    bool names_are_needed; ///< the keyboard comes again; otherwise there is a name for everybody

    // The player shrinks to walk into the game.

    std::span<const int> shrink_waits; ///< frames between the stages
    int shrink_sound;
    int silence_stage, silence_frames; ///< when the music fades out, and how long it takes
    PixelBuffer (*small_player)(const GameData& data, int size);
};

} // namespace tavrel
