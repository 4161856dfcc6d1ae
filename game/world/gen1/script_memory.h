#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "game/gen1/nodes/script_node.h"
#include "game/import/text/text_filling.h"
#include "game/world/gen1/step.h"
#include "game/world/overworld/gen1_ports.h"
#include "game/world/overworld/overworld.h"
#include "game/world/script/pending.h"
#include "game/world/state/world_records.h"
#include "game/world/state/world_values.h"

namespace tavrel {

class Gen2WorldState;

/// The walk on which somebody leads the player through his town.
struct LedWalk {
    int table = 0, object = 0;
    int stage = 0, steps = 0;
    int toggle_index = -1;
};

/// Walks that the map's script lets others take, one after the other, while the player has to wait.
/// If somebody sets out again, and nothing has changed since that a script can read, nothing ever
/// will: that is no scene on its way to its words, and the player is free.
class Patrol {
public:
    void begin_pass(int state); ///< of the map's script
    void reach(int state);      ///< meanwhile
    void begin_walk(int object, Cell from, const WorldValues& world, const Gen1Aftermath& memory);

    void begin_anew() { starts_.clear(); } ///< the scene has led to something
    void note_free_pass(); ///< the same, if the player is free for longer than a moment

    /// Somebody is on patrol in this state. A scene in another one holds the player.
    bool goes_on() const { return rounds_.contains(state_); }

private:
    struct Start {
        int object;
        Cell cell;
        WorldValues world;
        Gen1Aftermath memory;
        bool operator==(const Start&) const = default;
    };
    std::vector<Start> starts_;
    NumberSet passed_; ///< states since the first of them
    NumberSet rounds_; ///< through which a patrol leads
    int state_ = -1;
    bool begun_ = false;    ///< a walk, in this pass of the state
    bool was_free_ = false; ///< the player, since the last walk began
};

/// What the scripts of a first-generation game keep besides the world's own values. The player's
/// saves hold nothing of it.
struct ScriptMemory : Gen1Aftermath {
    Steps steps;                    ///< that are still to be run; the first one waits
    std::optional<Pending> pending; ///< what it waits for
    Steps entry;                    ///< what the load script of a new map left over
    int nested_entries = 0;         ///< maps that are being entered from a load script

    /// Texts and states of the map that are being resolved, each from within the one before it.
    std::vector<const NodeList*> led_through;

    // Ends with the map.
    bool money_window = false;
    bool speaks = false;        ///< a text stands there, until the steps have ended
    bool outcome_asked = false; ///< by a script, since the last defeat
    Patrol patrol;

    // Stays as long as the world.
    step::Names names;
    std::optional<LedWalk> led_walk;
    struct KeptPosition {
        int index = -1;
        Cell cell;
    } kept_position;
    int safari_balls = 0;     ///< of the last admission, 0 for none
    bool safari_over = false; ///< no step is left
    std::optional<Gen1Scripts::SavedPlace> before_cable_club;

    /// Stored scripts of the current map in the form that is played, by their places.
    std::unordered_map<const List*, NodeList> nodes;
};

/// A running world with the memory of its scripts. All functions of this folder take it.
struct Gen1World {
    Overworld& world;
    ScriptMemory& memory;

    const GameData& data() const { return world.data; }
    Gen2WorldState& state() const { return *world.state; }
};

/// The script as nodes. It has to lie in the data of the current map.
const NodeList& nodes_of(Gen1World& gen1, const List& stored);

/// Marks by name that end with the map; 0 unless set. The overworld keeps some of them itself.
int volatile_value(const Gen1World& gen1, std::string_view name);
void set_volatile(Gen1World& gen1, const std::string& name, int value);

/// Goes on from a game that was written by itself.
void take_up(Gen1World& gen1, const Gen1Aftermath& left);

/// Texts with the names of the player and the rival, and whatever else belongs there.
std::string with_names(const Overworld& world, std::string_view text,
                       const std::vector<Filling>& values = {});
std::string with_names(const Gen1World& gen1, std::string_view text);
std::string special_text(const Gen1World& gen1, std::string_view run, std::string_view name);

} // namespace tavrel
