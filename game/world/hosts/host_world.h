#pragma once

#include <functional>
#include <vector>

#include "game/options/rules.h"
#include "game/save/world_transaction.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/rules/creatures/caught_data.h"

namespace tavrel {

class BattleHooks;
class Gen1Companion;
class Gen2WorldAPI;
class ModHooks;
class Random;
struct RuntimeAnswer;
struct RuntimeRequest;

/// The running game as its hosts see it: those who carry out what scripts ask for and what the
/// player does in menus. The world screen fills one for each call.
struct HostWorld {
    SavedWorld saved;             ///< with the store if changes may be written
    Gen2SaveData* save = nullptr; ///< null: a world that is played without one
    Random& random;
    Gen2Rules rules;

    // Where and when.

    MapId map;
    MapId entered_from;         ///< the map that led into it
    int landmark = 0;           ///< of the map, or of the one that led into it
    int object_time_of_day = 0; ///< morning, day, night, dark
    int map_time_of_day = 0;    ///< likewise, as evolutions know it
    bool player_female = false;

    /// In which area a run with one catch per area allows one now; -1: nowhere.
    int brennock_area_open = -1;

    Gen1Companion* companion = nullptr; ///< null in all editions but one
    ModHooks* mods = nullptr;           ///< these two may be missing
    BattleHooks* battle_mods = nullptr;

    /// What the waiting script asks; null if none does. resume() answers it, and the script runs
    /// on with the party of a save, which may be kept only afterwards.
    const RuntimeRequest* request = nullptr;
    std::function<ScriptResults(const RuntimeAnswer&, const Gen2SaveData* party)> resume;

    const GameData& data() const { return saved.data; }
    Gen2WorldState& state() const { return saved.state; }

    /// Caught here and now.
    CaughtData caught_here(int level) const {
        return {level, object_time_of_day, player_female, landmark};
    }
};

/// The host's view of a running overworld. `save` and `store` may be missing.
HostWorld host_of(Gen2WorldAPI& world, Gen2SaveData* save, Gen2SaveStore* store, Random& random);

/// What came of it for the waiting script.
struct HostAnswer : Result {
    ScriptResults results; ///< of the script, since it went on
};

/// Keeps in the save what has just happened to the party, with the world of the same moment. A run
/// with one catch per area is written at once, or when the running script has ended.
Result keep_party_and_world(const HostWorld& host);

/// Changes the world all at once, and keeps the change in the save if there is one.
Result commit_changes(const HostWorld& host, const ChangeSet& changes);

/// Lets the script go on with an answer and finishes the change that it brings. Without results, or
/// with a failed first one, everything goes back ("runtime_request_failed").
HostAnswer resume_with(const HostWorld& host, Gen2WorldTransaction& transaction,
                       const RuntimeAnswer& answer);

} // namespace tavrel
