#pragma once

#include <functional>
#include <memory>

#include "game/core/result.h"
#include "game/world/script/script_result.h"

namespace tavrel {

class GameData;
class Gen2WorldState;
class Random;
struct ScriptRun;

/// Where a script may send the player: the overworld's answer.
using WarpValidator = std::function<Result(MapId map, Cell cell)>;

/// Runs one map script of the second generation, over as many frames as it takes.
///
///     Gen2WorldScriptRunner runner(data, state, request, validator, random);
///     ScriptResult result = runner.advance();
///     while (result.status == ScriptResult::Status::WAITING) { ... answer result.pending ... }
///
/// It never blocks: whatever it needs from the player, from time or from the rest of the game
/// stands in the result, one thing at a time, and one of the calls below answers it. What the
/// script changes in the world is kept at its end, all or nothing.
class Gen2WorldScriptRunner {
public:
    /// The references must stay as long as the runner. A start that fails is told by the first
    /// advance(). Without a source of chance the runner makes its own.
    Gen2WorldScriptRunner(const GameData& data, Gen2WorldState& state, ScriptRequest request,
                          WarpValidator validator = {}, Random* random = nullptr);
    ~Gen2WorldScriptRunner();

    /// The types of the map's command queues, 0 for a free one; the overworld sets them at the
    /// start.
    void set_command_queues(std::span<const int> types);

    /// Before each of the following: what the next commands can ask about. Where the script has led
    /// the player elsewhere, it goes on there.
    void notice(const ScriptRequest& moment);

    /// Runs on. A text, a button, a choice or a menu is answered by `acknowledge`, the latter two
    /// with the row that was chosen.
    ScriptResult advance(bool acknowledge = false, int choice = -1);

    /// The player turned away from a choice or a menu.
    ScriptResult cancel_input();

    /// The frames have passed, the movement has ended, the player has arrived.
    ScriptResult complete_wait();

    /// Answers a request. Answers that do not fit what the script waits for change nothing.
    ScriptResult complete_runtime_request(const RuntimeAnswer& answer);

    // What it waits for; null for nothing of the kind.

    const Pending* pending() const;
    const pending::Wait* pending_wait() const;
    bool is_waiting() const { return pending() != nullptr; }
    bool is_finished() const;

private:
    std::unique_ptr<ScriptRun> run_;
};

} // namespace tavrel
