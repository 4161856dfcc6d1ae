/*
 * Keeps the roaming creatures in a list of slots and moves them between maps. A free slot has
 * species 0 and the default map; slots are filled by a release or by place_roamer, and freed when
 * the creature is beaten or caught. Both ways of moving share move_roamers, which also records
 * where the player is and was, so that a roamer avoids the map the player came from. Random draws
 * are retried a limited number of times, after which the creature stays put.
 */
#include "game/world/state/roamers.h"

#include "game/core/random.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

constexpr int ROAM_ROLL_ATTEMPTS = 128;
constexpr int JUMP_MASK = 0x1F; ///< one step in 32 is a jump
constexpr int CONNECTION_MASK = 0x03;

struct Target {
    MapId map;
    bool jumped = false;
};

/// Any map but the player's.
std::optional<Target> random_jump(std::span<const RoamingMap> maps, Random& random,
                                  MapId player_map) {
    // The mask is one below the next power of two. With 12 maps it is 15, so indexes 12 to 15 can
    // come up and are rolled again, which keeps the maps equally likely.
    const unsigned mask = std::bit_ceil(static_cast<unsigned>(maps.size())) - 1;
    // The limit ends the search when nothing can fit, as when the only map is the player's.
    for (int attempt = 0; attempt < ROAM_ROLL_ATTEMPTS; ++attempt) {
        const unsigned index = static_cast<unsigned>(random.byte()) & mask;
        if (index < maps.size() && maps[index].map != player_map) {
            return Target{maps[index].map, true};
        }
    }
    return std::nullopt;
}

/// To a neighbour, but not back to where the player was last.
std::optional<Target> roam_step(MapId from, MapId last_map, std::span<const RoamingMap> maps,
                                Random& random, MapId player_map) {
    // A map that has no row or no connections keeps its roamer where it is; not even a jump is
    // rolled.
    const auto row = std::ranges::find(maps, from, &RoamingMap::map);
    if (row == maps.end() || row->connections.empty()) {
        return std::nullopt;
    }
    for (int attempt = 0; attempt < ROAM_ROLL_ATTEMPTS; ++attempt) {
        const int roll = random.byte();
        // Tested on every attempt, before the connection is read from the same byte. A roll of
        // 0x20 jumps, while 0x25 goes on with its low two bits, 1, to the second connection.
        if ((roll & JUMP_MASK) == 0) {
            return random_jump(maps, random, player_map);
        }
        const auto connection = static_cast<std::size_t>(roll & CONNECTION_MASK);
        // Two bits reach the first four connections. A roll beyond the row's end or towards
        // `last_map` is drawn again, so a roamer whose only neighbour is that map can leave just
        // by a jump.
        if (connection < row->connections.size() && row->connections[connection] != last_map) {
            return Target{row->connections[connection]};
        }
    }
    return std::nullopt;
}

std::vector<RoamMove> move_roamers(Gen2WorldState& state, std::span<const RoamingMap> maps,
                                   Random* random, MapId player_map, bool all_jump) {
    std::vector<RoamMove> moves;
    // Leaving here also leaves the record of the player's maps untouched.
    if (state.values().roaming_mons.empty() || maps.empty() || !random) {
        return moves;
    }
    state.change([&](WorldValues& values) {
        for (int index = 0; Roamer & mon : values.roaming_mons) {
            // The default group marks a creature that is on no map, such as a beaten one; it must
            // not be moved back into the world.
            if (mon.map.group != MapId{}.group) {
                const auto target =
                    all_jump ? random_jump(maps, *random, player_map)
                             : roam_step(mon.map, values.roam_last_map, maps, *random, player_map);
                // A jump can draw the map the roamer is already on, which is not reported as a
                // move.
                if (target && target->map != mon.map) {
                    moves.push_back({index, mon.species, mon.map, target->map, target->jumped});
                    mon.map = target->map;
                }
            }
            ++index;
        }
        // This shift must follow the loop, which still needs the older `roam_last_map`. With last
        // B and current A, a player now on C leaves last A and current C.
        values.roam_last_map = std::exchange(values.roam_cur_map, player_map);
        // Answers for the roamers alone: when none moved the result is false, although the
        // player's maps were updated.
        return !moves.empty();
    });
    return moves;
}

} // namespace

void init_roaming_mons(Gen2WorldState& state, std::span<const Roamer> definitions) {
    state.change([&](WorldValues& values) {
        values.roaming_mons.assign(definitions.begin(), definitions.end());
        // Pads a short list with free slots and cuts a long one, so the list ends with exactly
        // ROAM_SLOTS entries.
        values.roaming_mons.resize(ROAM_SLOTS);
        for (Roamer& mon : values.roaming_mons) {
            // Zeros stand for values not drawn yet, whatever the definitions held.
            mon.hp = mon.dvs = 0;
        }
        return true;
    });
}

void settle_roaming_mons(Gen2WorldState& state) {
    state.change([&](WorldValues& values) {
        if (!state.habits->creatures_roam ||
            !state.is_event_flag_active(EVENT_RELEASED_THE_BEASTS)) {
            // Before the release, or in a world without roamers, old entries are dropped. The next
            // step then adds free slots where creatures roam, and otherwise the list stays empty.
            values.roaming_mons.clear();
        }
        if (state.habits->creatures_roam && values.roaming_mons.size() < ROAM_SLOTS) {
            values.roaming_mons.resize(ROAM_SLOTS);
        }
        // False keeps this from counting as a change even when the list was altered.
        return false;
    });
}

std::string_view place_roamer(Gen2WorldState& state, int slot, int species, int level,
                              std::span<const RoamingMap> maps, Random& random, MapId player_map) {
    const auto& mons = state.values().roaming_mons;
    // The slot must be checked first, because `mons[slot]` is read below. An empty list refuses
    // every slot.
    if (!state.habits->creatures_roam || slot < 0 || slot >= static_cast<int>(mons.size())) {
        return "no_such_roam_slot";
    }
    if (!state.is_event_flag_active(EVENT_RELEASED_THE_BEASTS)) {
        return "beasts_not_released";
    }
    if (mons[slot].species > 0) {
        return "roam_slot_taken";
    }
    // The map is drawn before anything is written, so a failed draw leaves the slot free.
    const auto target = maps.empty() ? std::nullopt : random_jump(maps, random, player_map);
    if (!target) {
        return "no_roam_map";
    }
    state.change([&](WorldValues& values) {
        values.roaming_mons[slot] = {species, level, target->map};
        return true;
    });
    return {};
}

std::vector<RoamerOnMap> roaming_mons_on(const Gen2WorldState& state, MapId map) {
    std::vector<RoamerOnMap> found;
    for (int index = 0; const Roamer& mon : state.values().roaming_mons) {
        // The species test keeps free slots out, whose default map could otherwise match.
        if (mon.species > 0 && mon.map == map) {
            found.push_back({index, mon});
        }
        // Counts skipped entries too, so `index` is the slot and not the position in `found`.
        ++index;
    }
    return found;
}

std::vector<RoamMove> advance_roaming(Gen2WorldState& state, std::span<const RoamingMap> maps,
                                      Random* random, MapId player_map) {
    return move_roamers(state, maps, random, player_map, false);
}

std::vector<RoamMove> jump_roaming(Gen2WorldState& state, std::span<const RoamingMap> maps,
                                   Random* random, MapId player_map) {
    return move_roamers(state, maps, random, player_map, true);
}

bool note_roam_battle_end(Gen2WorldState& state, int species, bool won, int hp, int dvs) {
    return state.change([&](WorldValues& values) {
        const auto mon = std::ranges::find(values.roaming_mons, species, &Roamer::species);
        if (mon == values.roaming_mons.end()) {
            return false;
        }
        if (won) {
            // Clearing both species and map frees the slot: place_roamer accepts it again and
            // move_roamers passes over it.
            mon->species = mon->hp = 0;
            mon->map = {};
        } else {
            // Health is held to one byte, so 300 is stored as 255; `dvs` keeps its low 16 bits.
            mon->hp = std::clamp(hp, 0, 255);
            mon->dvs = dvs & 0xFFFF;
        }
        return true;
    });
}

bool swarm_active_on(const Gen2WorldState& state, MapId map) {
    const auto& maps = state.values().swarm_maps;
    return std::ranges::find(maps, map) != maps.end();
}

} // namespace tavrel
