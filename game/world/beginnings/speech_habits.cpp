/*
 * Fixed tables that steer the professor's speech, one for each generation, with the beats, waits
 * and choices that the speech reads as it goes. of() picks a table by generation, and guest_of()
 * then picks the creature by edition. The tables are constants, so references to them stay valid
 * for the whole run, and the small_player pointer hides that the two generations keep the shrunken
 * player in different kinds of data.
 */
#include "game/world/beginnings/speech_habits.h"

#include <algorithm>
#include <string>

#include "game/core/sound/gen1_sfx.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/gen1/layout/cutscenes.h"
#include "game/rom/rom_registry.h"

#pragma GCC diagnostic error "-Wmissing-field-initializers" // no habit is left out

namespace tavrel {

namespace {

using enum SpeechBeat::Who;
using enum SpeechBeat::Entrance;
using enum SpeechBeat::Asks;

// NOTHING is written out where cries follows, as the fields are filled by position. Each beat that
// asks for a name is followed by one that stays and can speak it.
constexpr SpeechBeat FIRST_BEATS[] = {
    {"hollick_speech_1", PROFESSOR, FADES_IN, true},
    {"hollick_speech_2", CREATURE, FROM_THE_RIGHT, true, NOTHING, true},
    {"introduce_player", PLAYER, FROM_THE_RIGHT, false, PLAYER_NAME},
    {"your_name_is", PLAYER, STAYS, true},
    {"introduce_rival", RIVAL, FADES_IN, false, RIVAL_NAME},
    {"his_name_is", RIVAL, STAYS, true},
    {"hollick_speech_3", PLAYER, FROM_WHITE},
};

// hollick_2 does not clear, so the creature is still there for hollick_4, which merely adds words.
// No beat here shows or names a rival.
constexpr SpeechBeat SECOND_BEATS[] = {
    {"hollick_1", PROFESSOR, FADES_IN, true},
    {"hollick_2", CREATURE, WIPES_IN, false, NOTHING, true},
    {"hollick_4", CREATURE, STAYS, true},
    {"hollick_5", PROFESSOR, FADES_IN, true},
    {"hollick_6", PLAYER, FADES_IN, false, PLAYER_NAME},
    {"hollick_7", PLAYER, STAYS},
};

// One entry for each stage of shrink(), 78 frames in the first generation and 77 in the second.
// Fewer than four would leave out stage 3, which takes the picture away.
constexpr int FIRST_WAITS[] = {4, 4, 20, 50}, SECOND_WAITS[] = {8, 8, 8, 3, 50};

constexpr int BUBBRON = 183, BLUPWEN = 194;

PixelBuffer small_front_picture(const GameData& data, int size) {
    return data.pictures().picture_pixels(data.pictures().player_frontpic(size));
}

PixelBuffer small_sheet(const GameData& data, int size) {
    const std::string sheet = "shrink_" + std::to_string(size);
    const Record& row = data.pictures().tile_sheet(sheet);
    PixelBuffer shades(small_int_of(row, "width"), small_int_of(row, "height"));
    const ByteView pixels = data.pictures().tile_indices(sheet);
    // A mismatch with the row's size gives an empty picture, and shrink() then keeps the one
    // before; copying regardless could write past the buffer.
    if (pixels.size() != shades.pixels.size()) {
        return {};
    }
    std::ranges::copy(pixels, shades.pixels.begin());
    return shades;
}

constexpr SpeechHabits FIRST_GENERATION = {
    .beats = FIRST_BEATS,
    .clock_is_set = false,
    .comes_out_of_black = false,
    .music = Gen1Layout::MUSIC_ROUTES2,
    .music_bank = 2,
    .in_color = false,
    .professor = 26,
    .rival = 25,
    .guest = {Gen1Layout::INTRO_SPECIES_DURNHOLT, Gen1Layout::INTRO_CRY_DURNHOLT},
    .third_editions_guest = {Gen1Layout::INTRO_SPECIES_OSTRIN, Gen1Layout::INTRO_SPECIES_OSTRIN},
    .slide = {.aside = 12, .frames = 3, .leaves_at_once = true},
    .words_stay_with_names = true,
    .chosen_frames = 13,
    .keyboard_shows_player = false,
    .keyboard_fades = false,
    .names_are_needed = true,
    .shrink_waits = FIRST_WAITS,
    .shrink_sound = Gen1Sfx::SFX_SHRINK,
    .silence_stage = 2,
    .silence_frames = 10,
    .small_player = small_front_picture,
};

constexpr SpeechHabits SECOND_GENERATION = {
    .beats = SECOND_BEATS,
    .clock_is_set = true,
    .comes_out_of_black = true,
    .music = 43,
    .music_bank = 0,
    .in_color = true,
    .professor = 10,
    .rival = 0,
    .guest = {BUBBRON, BUBBRON},
    .third_editions_guest = {BLUPWEN, BLUPWEN},
    .slide = {.aside = 13, .frames = 5, .leaves_at_once = false},
    .words_stay_with_names = false,
    .chosen_frames = 0,
    .keyboard_shows_player = true,
    .keyboard_fades = true,
    .names_are_needed = false,
    .shrink_waits = SECOND_WAITS,
    .shrink_sound = Gen2Sfx::SFX_ESCAPE_ROPE,
    .silence_stage = 0,
    .silence_frames = 32,
    .small_player = small_sheet,
};

} // namespace

const SpeechHabits& SpeechHabits::of(const GameData& data) {
    // Whatever is not the first generation gets the second's table.
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

SpeechHabits::Guest SpeechHabits::guest_of(const GameData& data) const {
    // Both tables carry a guest for these two editions, so one test serves them. Picture and cry
    // are both taken from the result, which keeps them in agreement.
    const bool third = data.id() == RomRegistry::OSTRIN || data.id() == RomRegistry::QUENLOE;
    return third ? third_editions_guest : guest;
}

} // namespace tavrel
