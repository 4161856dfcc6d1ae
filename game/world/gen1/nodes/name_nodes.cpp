/*
 * Sets the names that texts show and keeps the choices that scripts come back to: starters,
 * fossils and a chosen party member. Names live in to.run, as the last name and as numbered
 * buffers, and keep_names follows a direct change to them. A starter or fossil is written to
 * to.run and also queued as a step, so later nodes of the same run read the new value before the
 * step has happened. Answers about the party arrive through ask_first, whose callbacks fill in the
 * run.
 */
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/world/gen1/node_table.h"
#include "game/world/gen1/sites.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

// A starter set in this run goes before the saved one. Any name other than rival or player gives
// 0.
int starter_of(const Resolution& to, std::string_view who) {
    const Gen1Starters& kept = to.state().values().gen1_starters;
    return who == "rival"    ? to.run.rival_starter.value_or(int{kept.rival})
           : who == "player" ? to.run.player_starter.value_or(int{kept.player})
                             : 0;
}

bool name_item(Resolution& to, const ScriptNode& node) {
    const bool fossil = node.get(Node::FROM_NAME) == "fossil_item";
    const int own = fossil ? fossil_item(to) : item_of(to, node.get(Node::ITEM));
    // A hidden item is looked up by the same kind of site and number as in give_item, so the name
    // fits what is found there.
    const int item = node.has(Node::HIDDEN_ITEM)
                         ? small_int_of(site_of(to, CheckKind::ITEM, SiteSource::HIDDEN,
                                                node.get(Node::HIDDEN_ITEM), {{"item", own}}),
                                        "item")
                         : own;
    name(to, node, to.data().items().item(item).name);
    return true;
}

/// A creature by the cartridge's number, or whom mods give on this map in its place.
int given_species(const Resolution& to, int own) {
    // The first kind of site that shows another species wins. If 25 stays 25 as a starter but
    // becomes 40 as a prize, the result is 40 and gifts are not asked about.
    for (const CheckKind kind : {CheckKind::STARTER, CheckKind::PRIZE, CheckKind::GIFT}) {
        const int given = small_int_of(shown_site(to, kind, {{"species", own}}), "species");
        if (given != own) {
            return given;
        }
    }
    return own;
}

int named_species(const Resolution& to, const ScriptNode& node) {
    const CreatureData& creatures = to.data().creatures();
    const std::string from = node.get(Node::FROM_NAME);
    // FROM_NAME goes before SCRATCH, and SCRATCH before SPECIES. Starters and the scratch byte
    // hold index numbers and are converted, since names are looked up by the other numbering.
    return from == "player_starter"  ? creatures.gen1_dex_of_index(starter_of(to, "player"))
           : from == "rival_starter" ? creatures.gen1_dex_of_index(starter_of(to, "rival"))
           : from == "fossil_mon"    ? fossil_species(to)
           : node.has(Node::SCRATCH)
               ? creatures.gen1_dex_of_index(scratch_at(to, node.get(Node::SCRATCH), 0))
               : given_species(to, node.get(Node::SPECIES));
}

bool choose_member(Resolution& to, const ScriptNode& node) {
    ask_first(to, node, requests::PartySelection{.routine = requests::Selection::NAME_RATER},
              [](NodeRun& run, const RuntimeAnswer& answer) {
                  // A choice without a valid place in the party counts as none, and the member
                  // chosen before stays.
                  const bool chosen = answer.choice && answer.choice->party_index >= 0;
                  if (chosen) {
                      run.party = answer.choice;
                  }
                  return chosen;
              });
    return true;
}

bool rename_member(Resolution& to, const ScriptNode& node) {
    // There must be a chosen member, so a PARTY_MENU has to come before this node.
    if (!to.run.party) {
        return false;
    }
    ask_first(to, node, requests::Nickname{.party_index = to.run.party->party_index},
              [buffer = node.get(Node::BUFFER)](NodeRun& run, const RuntimeAnswer& answer) {
                  const bool named = answer.name && !answer.name->empty();
                  if (named) {
                      run.buffers[buffer] = *answer.name;
                  }
                  return named;
              });
    return true;
}

/// Whether somebody else was the chosen creature's first trainer.
bool came_from_others(const Resolution& to) {
    const Player& player = to.world.player;
    // Name and number must both match for the creature to be the player's own; the same name with
    // another number still counts as somebody else's. Without a chosen member the answer is true.
    return !to.run.party || to.run.party->original_trainer != player.name ||
           to.run.party->ot_id != player.id;
}

bool keep_fossil(Resolution& to, const ScriptNode& node) {
    // With a FROM_NAME the value is the item of the menu row that led here, so the node belongs
    // behind a menu of items.
    const bool item = node.get(Node::WHICH) == "item";
    const int value =
        node.has(Node::FROM_NAME) ? to.run.menu.item : item_of(to, node.get(Node::VALUE));
    (item ? to.run.fossil_item : to.run.fossil_mon) = value;
    to.steps.push_back(step::Fossil{item, value});
    return true;
}

bool keep_starter(Resolution& to, const ScriptNode& node) {
    // This is an index number, as starter_of and the STARTER test expect it.
    int starter = node.has(Node::SCRATCH) ? scratch_at(to, node.get(Node::SCRATCH), 0)
                                          : node.get(Node::VALUE);
    const bool player = node.get(Node::WHO) == "player";
    if (player) { // who may have chosen a mod's
        const CreatureData& creatures = to.data().creatures();
        // The site works with the converted number, so the index is turned into it here and the
        // result is turned back below. A species without a positive index leaves the script's own
        // starter in place.
        const Record chosen = linked_site(to, CheckKind::STARTER, "starter_address", node,
                                          {{"species", creatures.gen1_dex_of_index(starter)}});
        const int index = creatures.species(small_int_of(chosen, "species")).index;
        starter = index > 0 ? index : starter;
    }
    (player ? to.run.player_starter : to.run.rival_starter) = starter;
    to.steps.push_back(step::Starter{player, starter});
    return true;
}

constexpr NodeRow NAME_NODES[] = {
    {NodeOp::NAME_ITEM, name_item},
    {NodeOp::NAME_SPECIES,
     [](Resolution& to, const ScriptNode& node) {
         const int species = named_species(to, node);
         // A number below 1 names nobody, and the texts then show an empty name instead of a
         // failed lookup.
         name(to, node, species > 0 ? to.data().creatures().species(species).name : std::string());
         return true;
     }},
    {NodeOp::NAME_BADGE,
     [](Resolution& to, const ScriptNode& node) {
         to.run.named = node.get(Node::NAME);
         keep_names(to);
         return true;
     }},
    {NodeOp::NAME_PARTY_MON,
     [](Resolution& to, const ScriptNode& node) {
         // Without a chosen member the name is empty, and the script goes on.
         name(to, node, to.run.party ? to.run.party->nickname : std::string());
         return true;
     }},
    {NodeOp::COPY_NAME,
     [](Resolution& to, const ScriptNode& node) {
         // The names are taken before the buffer is written. A source buffer without a name gives
         // the last name instead.
         const step::Names names = shown_names(to);
         const auto copied = names.at.find(node.get(Node::FROM));
         to.run.buffers[node.get(Node::TO)] =
             copied == names.at.end() ? names.last : copied->second;
         keep_names(to);
         return true;
     }},
    {NodeOp::PARTY_MENU, choose_member},
    {NodeOp::NAME_MON, rename_member},
    {NodeOp::MON_OT,
     [](Resolution& to, const ScriptNode& node) {
         return take_side(to, node, came_from_others(to));
     }},
    {NodeOp::SET_FOSSIL, keep_fossil},
    {NodeOp::SET_STARTER, keep_starter},
    {NodeOp::STARTER,
     [](Resolution& to, const ScriptNode& node) {
         // Both sides are index numbers, so no conversion is needed.
         return take_side(to, node, starter_of(to, node.get(Node::WHO)) == node.get(Node::VALUE));
     }},
};

} // namespace

std::span<const NodeRow> node_table::names() {
    return NAME_NODES;
}

} // namespace tavrel
