/*
 * Builds the steps by which scripts play sounds, without playing anything itself. A schedule is
 * wrapped into a presentation, which goes either into an event, after which the script runs on, or
 * into a wait that holds it. The cries and the map's music wait for silence, while clips and
 * alternate songs count frames.
 */
#include "game/world/gen1/sounds.h"

#include <utility>

#include "game/data/game_data.h"
#include "game/data/reading.h"
#include "game/data/world/gen1_special_data.h"
#include "game/data/world/sound_data.h"
#include "game/gen1/layout/field/companion.h"

namespace tavrel::sounds {

using Kind = Sound::Kind;

events::Presentation beside(std::vector<Sound> schedule) {
    return {.sounds = std::move(schedule)};
}

step::Event play(std::vector<Sound> schedule) {
    return {beside(std::move(schedule))};
}

step::Event effect(int id, bool after_the_last) {
    return play({{.kind = Kind::GEN1_SOUND, .index = id, .wait = after_the_last}});
}

step::Event music(int bank, int id) {
    return play({{.kind = Kind::GEN1_MUSIC, .index = id, .bank = bank}});
}

step::Wait until_silent(bool music, std::vector<Sound> schedule) {
    return {{.what = pending::Wait::For::SOUND, .music = music}, beside(std::move(schedule))};
}

step::Wait cry(int species) {
    return until_silent(false, {{.kind = Kind::CRY, .index = species}});
}

step::Wait map_music() {
    return until_silent(false, {{.kind = Kind::MAP_MUSIC, .wait = true}});
}

step::Wait companion_clip(const Gen1World& gen1, int clip) {
    // The length in bytes decides how many frames the script is held; a clip without a positive
    // length holds it for 0 frames but is still scheduled.
    const int bytes =
        as_small_int(value_at(list_of(gen1.data().gen1_places().gen1_zumbrel(), "cries"), clip));
    step::Wait cry = wait_frames(bytes > 0 ? Gen1Layout::zumbrel_cry_frames(bytes) : 0,
                                 beside({{.kind = Kind::COMPANION_CLIP, .index = clip}}));
    cry.wait.is_heard = true;
    return cry;
}

Step alternate_music(const Gen1World& gen1, const std::string& routine) {
    const tavrel::Sound found = gen1.data().sounds().gen1_alternate_music(routine);
    std::vector<Sound> schedule;
    // The fade comes first in the schedule, and the song starts at the frame at which the pause
    // ends. With a fade of 10 and a delay of 20, the song is set for frame 20 and the script waits
    // 20 frames; with a delay of 0 it goes on at once.
    if (found.fade_frames > 0) {
        schedule.push_back({.kind = Kind::FADE, .index = found.fade_frames});
    }
    schedule.push_back(
        {.frame = found.delay_frames, .kind = Kind::ALTERNATE_MUSIC, .routine = routine});
    if (found.delay_frames > 0) {
        return wait_frames(found.delay_frames, beside(std::move(schedule)));
    }
    return play(std::move(schedule));
}

} // namespace tavrel::sounds
