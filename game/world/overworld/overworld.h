#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <vector>

#include "game/core/picture.h"
#include "game/core/signal.h"
#include "game/world/overworld/encounters/encounter_state.h"
#include "game/world/overworld/events/phone_state.h"
#include "game/world/overworld/events/script_queue.h"
#include "game/world/overworld/events/script_wait.h"
#include "game/world/overworld/field/field_move_state.h"
#include "game/world/overworld/gen1_state.h"
#include "game/world/overworld/maps/connected_objects.h"
#include "game/world/overworld/maps/map_changes.h"
#include "game/world/overworld/maps/warp_memory.h"
#include "game/world/overworld/people/object_overrides.h"
#include "game/world/overworld/player/menu_memory.h"
#include "game/world/overworld/player/player.h"
#include "game/world/overworld/world_random.h"
#include "game/world/rules/world_time.h"

namespace tavrel {

class GameData;
class Gen1Companion;
class Gen1Scripts;
class Gen2Rules;
class Gen2WorldState;
class Log;
class ModHooks;
struct EncounterHabits;
struct EventHabits;
struct FieldHabits;
struct Gen2SaveMon;
struct Gen2WorldMap;
struct Gen2WorldTileset;
struct Gen2WorldObject;
struct GroundHabits;
struct PartySummary;
struct PeopleHabits;
struct TravelHabits;
struct WalkHabits;

/// The running overworld: all that the operations around it share.
///
/// Each topic has its own struct, and a header of free functions that take the world:
/// `player_steps.h`, `dispatch.h`, `field_move_requests.h` and so on. Gen2WorldAPI opens and owns
/// it. There is always a map, a tileset and a state.
///
/// The state tells of its changes at once, in the middle of whatever changes it, and objects are
/// then shown and hidden anew: hold their indexes, never references into `objects`.
struct Overworld {
    explicit Overworld(const GameData& data);
    ~Overworld();
    Overworld(const Overworld&) = delete;
    Overworld& operator=(const Overworld&) = delete;

    const GameData& data;
    ModHooks* mods;     ///< never null
    const bool quenloe; ///< false for the first two editions of the second generation

    // In what the generations differ
    const EncounterHabits& wild;
    const EventHabits& events;
    const FieldHabits& field;
    const GroundHabits& ground;
    const PeopleHabits& people;
    const TravelHabits& travel;
    const WalkHabits& walking;

    std::shared_ptr<const Gen2Rules> rules;
    std::shared_ptr<Gen2WorldState> state; ///< what is saved of the world
    Connection state_changed;

    // The map
    const Gen2WorldMap* map = nullptr;
    const Gen2WorldTileset* tileset = nullptr;
    MapChanges changes;
    CommandQueues command_queues;

    // The player
    Player player;
    PlayerStep step;
    std::shared_ptr<const PartySummary> party; ///< null while no save is active

    /// As it stood when a battle's menu was opened last; null: as in the save. For who only looks.
    std::shared_ptr<const std::vector<Gen2SaveMon>> party_in_battle;
    MenuMemory menus;

    // Everybody else
    std::vector<Gen2WorldObject> objects; ///< by their rows in the map's events
    std::unique_ptr<Gen2WorldObject>
        player_object; ///< the player's emote, and whether he is hidden
    ObjectOverrides object_overrides;
    int object_hour = 6;        ///< for which objects were last shown and hidden
    int object_time_of_day = 0; ///< morning 0, day 1, night 2, dark 3
    std::set<Cell> actor_cells; ///< held by the actors of mods
    std::optional<Follow> follow;
    ConnectedObjects connected;

    // Ways back, and what a script waits for
    WarpMemory warps;
    std::optional<PendingEscape> escape;
    ScriptWait wait;
    Log* log = nullptr; ///< hears of every change of map; may be missing

    // Time and chance
    WorldTime time{0, 6, 0, 0};
    int second = 0;                ///< whole seconds into the minute
    std::int64_t minute_began = 0; ///< by the host's clock, in seconds since 1970; 0: unknown
    bool daylight_saving = false;
    WorldRandom random;
    int vellrus_days = 0; ///< that passed since the party was last told
    std::int64_t frame_number = 0;

    /// Written by the host: the share of the current pass that has gone by, from 0 to 1, or 0 when
    /// nothing scrolls smoothly.
    double pass_fraction = 0;
    Size view_pixels{160, 144};

    int spawn_after_champion = 0; ///< which ending was seen last: see Gen2WorldSnapshot

    // What is under way
    EncounterState encounters;
    PendingFieldMoves field_moves;
    ScriptQueue scripts;
    PhoneState phone;
    RadioState radio;
    int previous_landmark = -1;
    int map_name_sign = -1; ///< the landmark whose sign is to be raised, -1 for none

    // First generation
    Gen1State first; ///< neutral in other games
    std::string rival_name = "???";
    std::unique_ptr<Gen1Companion> companion;  ///< null in all editions but one
    std::unique_ptr<Gen1Scripts> gen1_scripts; ///< never null
};

} // namespace tavrel
