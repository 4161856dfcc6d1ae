#pragma once

#include <optional>
#include <vector>

#include "game/data/records/map_events.h"
#include "game/data/records/map_place.h"
#include "game/data/records/movement_mode.h"

namespace tavrel {

struct Gen1Aftermath;
struct Overworld;
struct Pending;
struct RuntimeAnswer;
struct ScriptResult;

/// What the overworld and the screens ask of the first generation's map scripts. These hold the map
/// while they have steps left, and no other script runs then. This class itself stands in where
/// there are none, and answers so.
class Gen1Scripts {
public:
    using Results = std::vector<ScriptResult>;

    virtual ~Gen1Scripts() = default;

    virtual bool holding() const { return false; }

    /// What the first of the steps waits for, or null.
    virtual const Pending* pending() const { return nullptr; }

    /// Answers it and goes on; `answer` is that to a request.
    virtual Results advance(Overworld& world, int choice, const RuntimeAnswer* answer = nullptr);

    /// Somebody leads the player through a town, even while neither of them takes a step.
    virtual bool leads_player() const { return false; }

    /// The map's script sends somebody about who never comes to rest. The player need not wait for
    /// such walks any more.
    virtual bool somebody_patrols() const { return false; }

    /// The player is free to act: no walk has held him for ever.
    virtual void note_free_player() {}

    /// Where somebody stood who was led into the cable club; a saved game goes on there.
    struct SavedPlace {
        MapId map;
        Cell cell;
        int facing = 0, sprite = 1, last_map = 0;
        MovementMode mode = MovementMode::WALK;
    };
    virtual std::optional<SavedPlace> saved_place() const { return {}; }

    /// What the next state of the map's script may ask for; null where there are none.
    virtual const Gen1Aftermath* aftermath() const { return nullptr; }
    virtual void go_on_after(Overworld& /*world*/, const Gen1Aftermath& /*left*/) {}

    /// The A button, and whatever the player runs into: dust, the map's own script, trainers.
    virtual Results interact(Overworld& world);
    virtual Results look_around(Overworld& world);

    /// The warp that is really taken: lifts lead to where the player chose.
    virtual WarpEvent warp_taken(const Overworld& /*world*/, const WarpEvent& warp) const {
        return warp;
    }

    /// Whoever lost is about to wake up elsewhere. The map's script notes that, in the state in
    /// which it is; nobody sees what else it would ask for.
    virtual void note_blackout(Overworld& /*world*/) {}

    /// Puts the script of any map into one of its states.
    virtual void set_map_script(Overworld& /*world*/, int /*map*/, int /*state*/) {}

    /// Counts a step of the safari game, if one runs; true if none was left, so that it is over.
    virtual bool safari_ends_with_step(Overworld& /*world*/) { return false; }

    /// Ends the safari game, if one runs.
    virtual void leave_safari_zone(Overworld& /*world*/) {}

    /// Poison has laid the whole party low. In the third edition that ends the safari game too.
    virtual void faint_on_map(Overworld& /*world*/) {}

    /// How a tree or grass falls that the player has cut.
    virtual Results show_cut(Overworld& world, bool grass);

    /// What lies there unseen is picked up.
    virtual Results run_hidden_event(Overworld& world, const HiddenEvent& event);

    /// The text that the flute had an effect, its tune and then the map's music again; at last the
    /// companion, if it was the one who woke.
    virtual Results play_flute(Overworld& world, bool companion_woke);

    /// The map changes: steps, texts and marks of the old one are forgotten, the new one's load
    /// script is made ready.
    virtual void leave_map(Overworld& /*world*/, MapId /*target*/) {}
    virtual void enter_map(Overworld& /*world*/) {}
};

} // namespace tavrel
