/*
 * Builds the view through which hosts see the running overworld, and carries their changes back to
 * world and save. host_of() fills the view, commit_changes() applies a set of changes inside a
 * transaction, and resume_with() gives a waiting script its answer, then finishes the open
 * transaction or undoes it. They share the live world state through the view, so a change is in
 * the world before the save has it.
 */
#include "game/world/hosts/host_world.h"

#include "game/battle/rules/battle_mods.h"
#include "game/core/mod_hooks.h"
#include "game/world/hosts/save_summary.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/party_sources.h"
#include "game/world/overworld/world_api.h"
#include "game/world/script/script_result.h"

namespace tavrel {

// The callbacks hold references to `api` and its world, so the view must not outlive them. Map,
// landmark and times are read once here and do not follow later changes.
HostWorld host_of(Gen2WorldAPI& api, Gen2SaveData* save, Gen2SaveStore* store, Random& random) {
    Overworld& world = api.world();
    HostWorld host{.saved = {.data = world.data,
                             .state = *world.state,
                             .snapshot = [&api] { return api.snapshot(); },
                             .store = store,
                             .script_runs = [&world] { return script_busy(world); }},
                   .save = save,
                   .random = random,
                   .rules = world.rules ? *world.rules : Gen2Rules()};
    host.map = map_id(world);
    host.entered_from = world.warps.backup ? world.warps.backup->map : MapId();
    host.landmark = landmark_backup(world);
    host.object_time_of_day = world.object_time_of_day;
    host.map_time_of_day = map_time_of_day(world);
    host.player_female = world.player.female;
    host.brennock_area_open = world.encounters.brennock_area_open;
    host.companion = world.companion.get();
    host.mods = world.mods;
    host.battle_mods = world.mods->of<BattleMods>().battle_hooks();
    host.request = pending_runtime_request(world);
    host.resume = [&world](const RuntimeAnswer& answer, const Gen2SaveData* party) {
        // Set before the answer is given, so that the script runs on with the new party's summary.
        // Without a party the old summary stays.
        if (party) {
            set_party_summary(world, summary_of(world.data, *party));
        }
        return complete_runtime_request(world, answer);
    };
    return host;
}

Result keep_party_and_world(const HostWorld& host) {
    if (!host.save || !host.saved.store) {
        return {};
    }
    take_world(*host.save, host.saved);
    return keep_with_script(*host.save, host.saved);
}

Result commit_changes(const HostWorld& host, const ChangeSet& changes) {
    if (!host.save) {
        return host.state().apply_changes(changes);
    }
    Gen2WorldTransaction transaction(host.saved, *host.save);
    if (!transaction) {
        return transaction.result();
    }
    const Result applied = host.state().apply_changes(changes);
    return applied ? transaction.commit() : applied;
}

HostAnswer resume_with(const HostWorld& host, Gen2WorldTransaction& transaction,
                       const RuntimeAnswer& answer) {
    if (const Result& checked = transaction.check(); !checked) {
        return {checked};
    }
    // Taken before the script runs on: whatever differs in `now` is the script's own doing, and
    // that is laid over the restored values below.
    const WorldValues changed = host.state().values();
    ScriptResults results = host.resume(answer, &transaction.candidate());
    if (results.empty() || !results.front().ok()) {
        // Only this change goes back, not what the script has kept of earlier ones or set right.
        const WorldValues now = host.state().values();
        transaction.restore();
        host.state().change([&](WorldValues& values) {
            values.take_changes(changed, now);
            return changed != now;
        });
        return {Result::failure("runtime_request_failed"), std::move(results)};
    }
    return {transaction.finish(), std::move(results)};
}

} // namespace tavrel
