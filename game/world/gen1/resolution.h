#pragma once

#include <map>
#include <optional>
#include <span>
#include <string>

#include "game/core/numbers.h"
#include "game/gen1/nodes/script_node.h"
#include "game/world/gen1/script_memory.h"

namespace tavrel {

/// What the nodes of one script know of each other. Their steps run only later, so a test after a
/// gift has to look here, not into the world.
struct NodeRun {
    int object = -1; ///< whose script it is
    int talked_to = -1;
    Counts bag;
    int money = 0, coins = 0;
    std::map<int, bool> flags, engine_flags, flag_tests;
    Counts scratch;
    std::map<int, int> map_scripts;                ///< states of maps, by their bytes
    std::map<std::string, int, std::less<>> marks; ///< that were set or cleared
    bool held = false;                             ///< the condition of the last test
    int text_table = -1;                           ///< that texts are read from
    std::optional<int> facing;                     ///< to which the player was turned
    bool walks = false;                            ///< the player, who then looks where he goes
    std::optional<int> row, column;                ///< to which he was put
    std::optional<MovementMode> riding;            ///< how he was made to get about

    std::string named;                  ///< the last name that was looked up, for texts
    std::map<int, std::string> buffers; ///< names by the places where texts look for them
    step::Names known;                  ///< with those of earlier scripts, where this has none

    std::optional<bool> said_yes; ///< to the last question
    std::string question;         ///< which stands there until somebody speaks again

    bool unread = false; ///< the last text waits for its button behind what is heard meanwhile
    std::string told;    ///< words that the battle just before has said already

    int coord_index = 0; ///< the place, from 1, of the cell that was last found in a list
    std::optional<int> saved_coord_index, fossil_item, fossil_mon, roll;
    std::optional<int> player_starter, rival_starter;
    int safari_balls = 0; ///< of the last admission

    std::optional<PartyChoice> party;
    struct Menu {
        int row = -1, item = -1;
        bool cancelled = false;
    } menu;

    int cable_club = 0; ///< the link state into which the next text leads
};

/// What stands behind a node, in its own list and in those that led to it.
struct NodesBehind {
    std::span<const NodePtr> nodes;
    const NodesBehind* outer = nullptr;
};

/// A script on its way from nodes to steps. Conditions are looked at now, effects come later.
struct Resolution : Gen1World {
    NodeRun run;
    Steps steps;
    const NodesBehind* behind = nullptr; ///< the node that is being resolved
    bool parted = false; ///< by an answer, whose arms hold all that stands behind as well

    /// The script of an object, of the map for -1.
    static Resolution begin(const Gen1World& gen1, int object = -1);
};

/// Adds the steps of a script. False if one of its nodes cannot be done: then none of it is, since
/// a broken script must not play half of its effects.
bool resolve(Resolution& to, std::span<const NodePtr> nodes);

/// The same for a text or a state of the map. They can lead into each other, and back: some rounds
/// later that is a broken script, too.
bool lead_into(Resolution& to, const NodeList& nodes);

/// A script for itself; empty when it fails.
Steps resolve_script(const Gen1World& gen1, const NodeList& nodes, int object = -1);

/// An arm that runs only if the player or somebody else answers so, and then all that stands behind
/// the node: what it changes stays its own. It can begin with steps of the node's own.
std::optional<Steps> resolve_apart(Resolution& from, std::span<const NodePtr> nodes);
std::optional<Steps> resolve_apart(Resolution& from, std::span<const NodePtr> nodes, NodeRun run,
                                   Steps begun = {});

/// The nodes of an arm; none if there is no such arm.
std::span<const NodePtr> arm_of(const ScriptNode& node, Arm arm);

/// The arm of a test.
bool take_side(Resolution& to, const ScriptNode& node, bool holds);

/// The same where it asks for a number: exactly so many, or at least.
bool take_side_by_count(Resolution& to, const ScriptNode& node, int count, int asked);

/// A request whose answer the nodes of both arms need: they are resolved when it comes. `take`
/// looks for the answer and says whether there was one.
using TakeAnswer = std::function<bool(NodeRun& run, const RuntimeAnswer& answer)>;
void ask_first(Resolution& to, const ScriptNode& node, RuntimeRequest::Values request,
               TakeAnswer take);

/// What stands behind waits until all steps so far have ended: a shop, for one, has changed the bag
/// and the money by then.
void follow_later(Resolution& to);

// What many nodes read

/// A byte of memory plus an offset, which stays a byte.
int scratch_at(const Resolution& to, int address, int offset);

/// A flag as the nodes before have left it, and a step that changes it.
bool is_flag_set(const Resolution& to, int flag, bool engine = false);
void set_flag(Resolution& to, int flag, bool set, bool engine = false);

/// Whoever was talked to last, from 0: a byte of memory tells it, too.
void talk_to(NodeRun& run, int object);
bool was_talked_to(const Resolution& to, int object);

/// The object that a node names, perhaps by a byte of memory.
int object_of(const Resolution& to, const ScriptNode& node);

/// An item, or what stands for the one from the last menu or the fossil.
int item_of(const Resolution& to, int item);
int fossil_item(const Resolution& to);
int fossil_species(const Resolution& to); ///< 0 for none

/// Makes a name the one that the next texts show, also at the node's own place. An empty one, of
/// somebody whom only the cartridge knows, ends those of earlier scripts.
void name(Resolution& to, const ScriptNode& node, std::string name);

/// Keeps the names of this script for the texts of the next ones.
void keep_names(Resolution& to);

/// What texts show: the names of this script or, if it has none, those of earlier ones.
step::Names shown_names(const Resolution& to);

/// From 0 to 255.
int roll(const Gen1World& gen1);

/// Whether something is heard before anything else is said, asked or moved.
bool sound_follows(const Resolution& to);

/// The last step that says or asks something; rend() for none.
Steps::reverse_iterator last_said(Steps& steps);

/// Something asks under the last text: nobody has to read that first. Whether somebody had to, by a
/// press behind the sounds that go with it.
bool leave_unread(Steps& steps);

/// A text of the script, with all names known so far.
step::Text text_step(const Resolution& to, std::string_view text, bool press = true);

} // namespace tavrel
