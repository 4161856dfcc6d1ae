/*
 * Tells which place the current map belongs to, how light it is and which song is due there. The
 * answers come from the map's own record, changed where needed by the player's mode, the story's
 * flags and the map from which he entered. map_music_track chooses the song and apply_map_music
 * stores the choice in the world's state; map_music plays that stored value, or chooses afresh
 * where sounds lie in banks. Only the name sign remembers anything between calls: it compares each
 * landmark with the one before.
 */
#include "game/world/overworld/maps/map_identity.h"

#include <algorithm>
#include <array>

#include "game/data/cartridge_habits.h"
#include "game/data/game_data.h"
#include "game/data/graphics/palettes.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/records/map_environment.h"
#include "game/data/screens/town_map_data.h"
#include "game/data/world/map_data.h"
#include "game/data/world/sound_data.h"
#include "game/gen1/layout/audio.h"
#include "game/world/overworld/encounters/bug_contest.h"
#include "game/world/overworld/maps/travel_habits.h"
#include "game/world/overworld/overworld.h"
#include "game/world/rules/field/field_moves.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

constexpr int LANDMARK_SPECIAL = 0, NO_SIGN = -1;
// Arriving at one of these raises no sign, yet it still becomes the previous landmark, so that
// leaving it can raise the next one.
constexpr std::array SILENT_LANDMARKS = {LANDMARK_SPECIAL, 17, 70, 59, 90, 68};
// These two raise no sign, and during a bug contest they play its ranking song.
constexpr std::array<MapId, 2> COMMON_PARK_GATES = {{{10, 15}, {10, 17}}};

// Headers of maps whose music follows the story.
constexpr int MUSIC_LAKENBY_MART = 100, RADIO_TOWER_MUSIC = 128;
constexpr int MUSIC_SKARROW_HIDEOUT = 72, MUSIC_BLOSSEL_CITY = 38, MUSIC_SKARROW_OVERTURE = 86,
              MUSIC_BUG_CATCHING_CONTEST_RANKING = 88;

template <typename List, typename Item>
bool contains(const List& list, const Item& item) {
    return std::find(list.begin(), list.end(), item) != list.end();
}

/// The landmark that a sign would name.
int sign_landmark(const Overworld& world) {
    return world.map->environment == MapEnvironment::GATE ||
                   contains(COMMON_PARK_GATES, map_id(world))
               ? NO_SIGN
               : landmark(world);
}

bool flag(const Overworld& world, EngineFlag flag) {
    return world.state->is_engine_flag_active(engine_flag(flag, world.quenloe));
}

// Number 100 is tested first because it lacks the bit 128 and would otherwise be returned as an
// ordinary song. With that bit set the lower seven bits are the usual song: 138 gives 138 & 127 =
// 10, unless the radio tower's flag is active.
int header_music(const Overworld& world) {
    const int music = world.map->music;
    if (music == MUSIC_LAKENBY_MART) {
        return flag(world, ENGINE_SKARROWS_IN_LAKENBY) ? MUSIC_SKARROW_HIDEOUT : MUSIC_BLOSSEL_CITY;
    }
    if ((music & RADIO_TOWER_MUSIC) == 0) {
        return music;
    }
    return flag(world, ENGINE_SKARROWS_IN_RADIO_TOWER) ? MUSIC_SKARROW_OVERTURE
                                                       : music & (RADIO_TOWER_MUSIC - 1);
}

/// A map names its song as the cartridge numbers it; those for the bicycle and the water go by the
/// numbers of both generations.
bool plays_own_song(const Overworld& world) {
    return world.player.mode == MovementMode::WALK;
}

} // namespace

MapId map_id(const Overworld& world) {
    return world.map->id();
}

int landmark(const Overworld& world) {
    return world.map->location;
}

int landmark_backup(const Overworld& world) {
    const auto& backup = world.warps.backup;
    // Stays null without a backup warp, so the town map's lookup must cope with having no map of
    // entry.
    const Gen2WorldMap* entered_from =
        backup ? world.data.maps().world_map(backup->map.group, backup->map.number) : nullptr;
    return world.data.town_map().map_landmark(world.map, entered_from);
}

int map_time_of_day(const Overworld& world) {
    return Gen2WorldPalette::map_time_of_day(world.map->palette, world.object_time_of_day,
                                             world.state->values().used_flash);
}

// Works on the difference from the last call, so it should run once for each arrival. Going from
// landmark 5 to another map of landmark 5 raises nothing. Through a gate the value goes 5, -1, 5,
// and the sign is raised again on return. Coming from landmark 0 raises none.
void init_map_name_sign(Overworld& world) {
    const int before = world.previous_landmark;
    world.previous_landmark = sign_landmark(world);
    const bool raised = world.travel.signs_greet && world.previous_landmark != before &&
                        before != LANDMARK_SPECIAL && world.previous_landmark != NO_SIGN &&
                        !contains(SILENT_LANDMARKS, world.previous_landmark);
    world.map_name_sign = raised ? world.previous_landmark : NO_SIGN;
}

// The order is the precedence: the water's song beats all others, and the contest's ranking beats
// the bicycle's. Only then does the map's own song count.
int map_music_track(const Overworld& world) {
    const MovementMode mode = world.player.mode;
    if (mode == MovementMode::SURF) {
        return Gen2WorldFieldMove::MUSIC_SURF;
    }
    if (contains(COMMON_PARK_GATES, map_id(world)) && bug_contest_active(world)) {
        return MUSIC_BUG_CATCHING_CONTEST_RANKING;
    }
    if (mode == MovementMode::BIKE) {
        return Gen2WorldFieldMove::MUSIC_BICYCLE;
    }
    return world.travel.songs_follow_story ? header_music(world) : world.map->music;
}

// The bank must match the track from map_music_track: the map's own while walking, otherwise that
// of the song's role. It is 0 where there are no banks or the song has no role.
int map_music_bank(const Overworld& world) {
    if (!CartridgeHabits::of(world.data).sounds_lie_in_banks) {
        return 0;
    }
    if (plays_own_song(world)) {
        return world.map->music_bank;
    }
    const auto song = Gen1Layout::music_role(map_music_track(world));
    return song ? song->bank : 0;
}

Sound map_music(const Overworld& world) {
    const SoundData& sounds = world.data.sounds();
    if (!CartridgeHabits::of(world.data).sounds_lie_in_banks) {
        return sounds.music(world.state->values().map_music); // perhaps the radio's
    }
    const int track = map_music_track(world);
    // On foot the number means something only together with the map's bank, hence the separate
    // lookup.
    return plays_own_song(world) ? sounds.own_music(track, world.map->music_bank)
                                 : sounds.music(track);
}

bool apply_map_music(Overworld& world) {
    return world.state->set(&WorldValues::map_music, map_music_track(world));
}

} // namespace tavrel
