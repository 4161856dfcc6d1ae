#include "game/world/script/deeds/presentations.h"

#include "game/core/sound/gen2_sfx.h"

namespace tavrel {

namespace {

constexpr FadeRoutine FADES[] = {
    {46, {228, 144, 64, 0}, 2, true},     // out to white
    {47, {228, 144, 64, 0}, 7, true},     // likewise, in the battle tower
    {48, {228, 249, 254, 255}, 2, false}, // out to black
    {49, {0, 64, 144, 228}, 2, false},    // in from white
    {50, {255, 254, 249, 228}, 2, false}, // in from black
};

} // namespace

const FadeRoutine* script_fade(int special) {
    for (const FadeRoutine& fade : FADES) {
        if (fade.special == special) {
            return &fade;
        }
    }
    return nullptr;
}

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
        sounds.push_back({.index = Gen2Sfx::SFX_SECOND_PART_OF_DOWSEL, .wait = true});
        sounds.push_back({.index = Gen2Sfx::SFX_TRANSACTION, .wait = true});
    }
    return sounds;
}

} // namespace tavrel
