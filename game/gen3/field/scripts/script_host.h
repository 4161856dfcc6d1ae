#pragma once

#include <functional>
#include <memory>
#include <span>

#include "game/gen3/field/scripts/field_commands.h"
#include "game/gen3/field/scripts/field_events.h"
#include "game/gen3/field/scripts/script_context.h"
#include "game/input/button.h"

namespace tavrel {

/// Plays the field, map after map: looks what the player sets off, runs the scripts and steps
/// everybody.
///
/// Its owner calls step() once a frame and shows what that hands out. It reports finish_message()
/// when a text has been printed, and complete_warp() when the screen is dark for a warp.
class Gen3ScriptHost {
public:
    Gen3ScriptHost(std::unique_ptr<Gen3ObjectEvents> objects, std::unique_ptr<Gen3Avatar> player);

    /// Whether somebody has noticed the player, who then does nothing else. It is asked while the
    /// player may move and nothing happens by itself.
    using LookOut = std::function<bool()>;

    /// One frame, with the buttons that are held and those that have just been pressed.
    Gen3Requests step(std::span<const Button> held, std::span<const Button> pressed,
                      const LookOut& look_out = {});

    /// Sets off what comes before anything that the player does; whether there was something. While
    /// the player may move, a menu between two frames has to ask, too.
    bool comes_first(const LookOut& look_out);

    // Both belong to the current map; a warp replaces them.
    Gen3ObjectEvents& objects() { return *stage_.objects; }
    Gen3Avatar& player() { return *stage_.player; }

    void finish_message() { commands_.finish_message(); }

    /// Starts a script, with the slot of who it talks to.
    void start(int script, int selected = -1);

    /// Whether the script goes on only after resume().
    bool is_waiting() const { return context_.state() == Gen3ScriptContext::State::WAITING; }

    /// Whatever the script waited for is over. Without a script the player may move again.
    void resume();

    /// After a script has failed: closes the message and lets everybody move again, unless another
    /// script has the controls.
    void recover();

    bool warp_pending() const { return stage_.warp_pending; }

    /// Opens the map that the warp leads to. If that is impossible the player stays and goes on.
    Gen3Requests complete_warp();

    /// Once after each cell that the camera has gone. Who walks into another map sets off its
    /// scripts, too.
    void follow_camera();

    /// Opens a map at once, as if a warp had led there.
    Gen3Requests enter(const Gen3WarpTarget& target);

private:
    void act(int held_keys, int new_keys, const LookOut& look_out);
    bool run_field_events();
    bool run_coord_events();
    void run_script(int new_keys);

    void run_map_script(int type);
    void run_at_once(Gen3ScriptContext& script);
    void take_controls(int selected);
    void forget_script();
    void load_map(std::shared_ptr<Gen3FieldCamera> camera);

    Gen3ScriptStage stage_;
    Gen3FieldEvents events_{stage_};
    Gen3FieldCommands commands_{stage_};
    Gen3ScriptContext context_; ///< of the script that has the controls
    bool script_active_ = false;
    bool ground_has_answered_ = false; ///< to the step that the player has just taken
};

} // namespace tavrel
