/*
 * Turns the battle nodes of a script into steps that ask for a battle, and answers nodes that
 * branch on how one ended. The three kinds of fight differ in where the opponent comes from: the
 * node itself, a trainer class and number, or the object last talked to. The outcome is read from
 * the script memory, not from the steps added here.
 */
#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/gen1/layout/field/events.h"
#include "game/gen1/layout/script/memory.h"
#include "game/world/gen1/movement.h"
#include "game/world/gen1/node_table.h"
#include "game/world/gen1/sites.h"
#include "game/world/gen1/trainers.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

/// Lessons in catching, and the safari's own way to fight.
void set_type(BattleSetup& setup, int raw) {
    // A raw type without values leaves the setup as it was built, `gen1_type` included.
    const Record values = Gen1Layout::battle_type_values(raw);
    if (!values.empty()) {
        setup.battle_type = small_int_of(values, "battle_type");
        setup.gen1_type = raw;
        setup.tutorial = flag_of(values, "tutorial");
    }
}

bool fight_wild(Resolution& to, const ScriptNode& node) {
    // The node's species and level are handed in as values of the site; the battle uses what comes
    // back, so read them from `wild` and not from the node.
    const Record wild =
        site_of(to, {CheckKind::STATIC}, node,
                {{"species", node.get(Node::SPECIES)}, {"level", node.get(Node::LEVEL)}});
    BattleSetup setup{.kind = BattleSetup::Kind::WILD,
                      .mirelk = small_int_of(wild, "species"),
                      .level = small_int_of(wild, "level")};
    set_type(setup, node.get(Node::BATTLE_TYPE));
    to.steps.push_back(step::Ask{requests::Battle{std::move(setup)}, {}});
    return true;
}

std::string last_words(const ScriptNode& node) {
    return Node::read(node.get(Node::END_TEXTS), Node::WON);
}

bool fight_trainer(Resolution& to, const ScriptNode& node) {
    const bool rival = node.get(Node::NUMBER_FROM) == "rival_starter";
    // For the rival, his starter is added to the node's number: 7 with a starter of 2 gives 9. A
    // starter set during this run goes before the one in the world state.
    const int number =
        node.get(Node::NUMBER) +
        (rival ? to.run.rival_starter.value_or(int{to.state().values().gen1_starters.rival}) : 0);
    to.steps.push_back(step::Ask{
        requests::Battle{trainer_battle(to, node.get(Node::CLASS), number, last_words(node))}, {}});
    return true;
}

/// Whoever was talked to last.
bool fight_object(Resolution& to, const ScriptNode& node) {
    const int index = to.run.talked_to;
    const ObjectEvent* object = object_row(to, index);
    // An object with neither a species nor a trainer class cannot be fought, so the node is
    // refused before any step is added.
    if (!object || (object->species <= 0 && object->trainer_class <= 0)) {
        return false;
    }
    announce_trainer(to, object->trainer_class, to.steps);
    // The announcement has to be in the steps before the battle. A species decides for a creature
    // even if a trainer class is set too.
    to.steps.push_back(
        step::Ask{requests::Battle{object->species > 0
                                       ? standing_creature(to, index)
                                       : trainer_battle(to, object->trainer_class,
                                                        object->trainer_number, last_words(node))},
                  {},
                  index});
    return true;
}

bool ended_so(const Resolution& to, std::string_view outcome) {
    constexpr int WON = 0, ESCAPED = 2;
    // Noted for every question, even for an outcome that is not known and answers false. A loss
    // has its own flag and is not read from `battle_result`.
    to.memory.outcome_asked = true;
    return outcome == Gen1Layout::BATTLE_OUTCOME_LOST      ? to.memory.lost
           : outcome == Gen1Layout::BATTLE_OUTCOME_ESCAPED ? to.memory.battle_result == ESCAPED
           : outcome == Gen1Layout::BATTLE_OUTCOME_WON     ? to.memory.battle_result == WON
                                                           : false;
}

constexpr NodeRow BATTLE_NODES[] = {
    {NodeOp::WILD_BATTLE, fight_wild},
    {NodeOp::TRAINER_BATTLE, fight_trainer},
    {NodeOp::TRAINER_BATTLE_OBJECT, fight_object},
    {NodeOp::BATTLE_OUTCOME,
     [](Resolution& to, const ScriptNode& node) {
         return take_side(to, node, ended_so(to, node.get(Node::OUTCOME)));
     }},
};

} // namespace

std::span<const NodeRow> node_table::battles() {
    return BATTLE_NODES;
}

} // namespace tavrel
