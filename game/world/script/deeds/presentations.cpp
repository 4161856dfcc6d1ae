/*
 * Holds the timing of fades and of sound sequences as plain data, for the screen to play. Fades
 * are looked up by the number of the script routine; the sounds are built anew for each request.
 */
#include "game/world/script/deeds/presentations.h"

#include "game/core/sound/gen2_sfx.h"
#include "game/data/graphics/fades.h"

namespace tavrel {

namespace {

using namespace Gen2WorldPalette;

constexpr FadeRoutine FADES[] = {
    {46, FADE_OUT_ORDERS, FADE_STEP_FRAMES, true},
    {47, FADE_OUT_ORDERS, BATTLE_TOWER_FADE_STEP_FRAMES, true},
    {48, FADE_TO_BLACK_ORDERS, FADE_STEP_FRAMES, false},
    {49, FADE_IN_ORDERS, FADE_STEP_FRAMES, false},
    {50, FADE_FROM_BLACK_ORDERS, FADE_STEP_FRAMES, false},
};

} // namespace

const FadeRoutine* script_fade(int special) {
    // The pointer leads into the constant table, so callers may keep it but never free it.
    for (const FadeRoutine& fade : FADES) {
        if (fade.special == special) {
            return &fade;
        }
    }
    return nullptr;
}

// Two balls sound at frames 0 and 30, so the end is 60. In the Hall of Fame the logo sound comes
// at 60 and the last one at 140; other types start the healing music at 60. Without balls the list
// is empty.
std::vector<events::ScheduledSound> heal_machine_sounds(int machine_type, int balls) {
    constexpr int MUSIC_HEAL = 13, STUDIO_LOGO = 170;
    std::vector<events::ScheduledSound> sounds;
    for (int ball = 0; ball < balls; ++ball) {
        sounds.push_back({.frame = ball * HEAL_MACHINE_BALL_FRAMES,
                          .index = Gen2Sfx::SFX_SECOND_PART_OF_DOWSEL});
    }
    const int end = balls * HEAL_MACHINE_BALL_FRAMES;
    if (balls > 0 && machine_type == HEAL_MACHINE_HALL_OF_FAME) {
        sounds.push_back({.frame = end, .index = STUDIO_LOGO});
        sounds.push_back({.frame = end + HEAL_MACHINE_FLASH_FRAMES,
                          .index = Gen2Sfx::SFX_BOOT_PC,
                          .wait = true});
    } else if (balls > 0) {
        sounds.push_back(
            {.frame = end, .kind = events::ScheduledSound::Kind::MUSIC, .index = MUSIC_HEAL});
    }
    return sounds;
}

std::vector<events::ScheduledSound> dowsel_sounds() {
    constexpr int PASSES = 4;
    std::vector<events::ScheduledSound> sounds;
    for (int pass = 0; pass < PASSES; ++pass) {
        // No frame is set here: the sounds are marked to wait, so their order in the list gives
        // the sequence of four pairs.
        sounds.push_back({.index = Gen2Sfx::SFX_SECOND_PART_OF_DOWSEL, .wait = true});
        sounds.push_back({.index = Gen2Sfx::SFX_TRANSACTION, .wait = true});
    }
    return sounds;
}

} // namespace tavrel
