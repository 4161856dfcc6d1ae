#pragma once

#include <deque>
#include <memory>
#include <vector>

namespace tavrel {

class Gen2WorldScriptRunner;
struct ScriptRequest;

/// The scripts of the overworld: one at most runs or waits, the others stand in line. dispatch.h
/// runs them.
struct ScriptQueue {
    std::deque<ScriptRequest> waiting;
    std::unique_ptr<Gen2WorldScriptRunner> active;

    /// Scripts that have led the player onto another map. The last goes on as soon as nothing
    /// stands in line: the map's callbacks come first.
    std::vector<std::unique_ptr<Gen2WorldScriptRunner>> travelling;

    // When nothing is left to run:
    bool scene_pending = false; ///< the map's scene script follows
    bool masks_pending = false; ///< objects appear and go by their flags

    bool scene_ran = false; ///< on this map

    bool talk_click = false;       ///< the last press of A found something to run
    bool warp_check_armed = false; ///< a script wants the warp under the player to be taken
};

} // namespace tavrel
