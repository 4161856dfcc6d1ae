/*
 * Heals the party, halves the money, warps the player to the escape point and then updates the
 * stored save, in this order. A step that fails does not undo the ones before it; it is only
 * reported in the result.
 */
#include "game/world/hosts/whiteout.h"

#include "game/save/save_store.h"
#include "game/world/hosts/party_requests.h"
#include "game/world/overworld/maps/map_entry.h"

namespace tavrel {

Whiteout white_out(const HostWorld& host, Overworld& world) {
    Whiteout done;
    if (host.save) {
        done.healed_members = heal_party(host.data(), *host.save);
    }
    done.money_before = host.state().money();
    // Rounds down: 1001 becomes 500, and 1 becomes 0.
    done.money_after = done.money_before / 2;
    host.state().apply_changes({.money = {{WorldValues::YOUR_MONEY, done.money_after}}});

    done.warp = warp_to_escape_point(world, whiteout_spawn(world));
    // Without a warp the function ends here, before the store is updated.
    if (!done.warp.ok) {
        static_cast<Result&>(done) = Result::failure(
            done.warp.reason.empty() ? "missing_spawn" : done.warp.reason, done.warp.detail);
        return done;
    }
    if (host.save && host.saved.store) {
        take_world(*host.save, host.saved); // what it has cost is kept with it
        if (const Result kept = host.saved.store->update(*host.save, host.data()); !kept) {
            static_cast<Result&>(done) = Result::failure("whiteout_save_failed", kept.message);
        }
    }
    return done;
}

} // namespace tavrel
