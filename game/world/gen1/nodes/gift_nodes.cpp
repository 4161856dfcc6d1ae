/*
 * Hands items and creatures to the player. Each gift first goes through site_of, which may put
 * another one in its place. Items are entered in to.run.bag while the script is being resolved, so
 * later nodes see what room is left, and a step::Item is queued alongside. Whether a creature is
 * accepted is known only from the answer to a request, so both continuations are prepared
 * beforehand.
 */
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/text/number_text.h"
#include "game/import/text/text_filling.h"
#include "game/world/gen1/facilities.h"
#include "game/world/gen1/movement.h"
#include "game/world/gen1/node_table.h"
#include "game/world/gen1/sites.h"
#include "game/world/rules/pack/pack_rules.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

/// Whether there was room.
bool put_in_bag(Resolution& to, int item, int quantity) {
    // A quantity below 1 counts as 1.
    const auto receipt =
        Gen2WorldPack::receive_check(to.data(), to.run.bag, item, std::max(quantity, 1));
    if (!receipt) {
        return false;
    }
    // The receipt's quantity is stored as what the bag holds of the item, and the step carries
    // that same number, not the quantity asked for.
    to.run.bag.set(item, receipt.quantity);
    to.run.named = to.data().items().item(item).name;
    to.run.buffers.clear(); // this is the name that texts show from now on
    to.run.known = {};
    // This comes after the changes to the names, so that it keeps the new ones.
    keep_names(to);
    to.steps.push_back(step::Item{item, receipt.quantity});
    return true;
}

bool give_item(Resolution& to, const ScriptNode& node) {
    const bool hidden = node.has(Node::HIDDEN_ITEM);
    const Record own{{"item", node.get(Node::ITEM)}, {"quantity", node.get(Node::COUNT)}};
    const Record gift =
        hidden ? site_of(to, CheckKind::ITEM, SiteSource::HIDDEN, node.get(Node::HIDDEN_ITEM), own)
               : site_of(to, {CheckKind::ITEM}, node, own);
    // The bag and the shown name change before an arm is resolved, so the arm's texts and tests
    // already see the gift.
    const bool taken = put_in_bag(to, small_int_of(gift, "item"), small_int_of(gift, "quantity"));
    // A node without an OK arm does not tell how it went: it succeeds even when the bag had no
    // room.
    if (!node.arm(Arm::OK)) {
        return true;
    }
    const step::Button read;
    // For a hidden item the button press stands before the steps of the FULL arm, but after those
    // of the OK arm.
    if (hidden && !taken) {
        to.steps.push_back(read);
    }
    if (!resolve(to, arm_of(node, taken ? Arm::OK : Arm::FULL))) {
        return false;
    }
    if (hidden && taken) {
        to.steps.push_back(read);
    }
    return true;
}

bool give_creature(Resolution& to, const ScriptNode& node) {
    const int species =
        node.get(Node::FROM_NAME) == "fossil_mon" ? fossil_species(to) : node.get(Node::SPECIES);
    // Without a species the node fails before anything is named or queued.
    if (species < 1) {
        return false;
    }
    const Record gift = site_of(to, {CheckKind::STARTER, CheckKind::PRIZE, CheckKind::GIFT}, node,
                                {{"species", species}, {"level", node.get(Node::LEVEL)}});
    // The name is set before the arms are resolved, so that their texts can show it.
    name(to, node, to.data().creatures().species(small_int_of(gift, "species")).name);
    step::Ask ask{requests::Gift{.mirelk = small_int_of(gift, "species"),
                                 .level = small_int_of(gift, "level"),
                                 .bare = node.get(Node::ROUTINE) == "add_party_mon"},
                  {}};
    if (node.arm(Arm::OK)) {
        // Both arms are resolved now, since the answer comes later. If either cannot be resolved,
        // the node fails and no request is queued.
        const auto ok = resolve_apart(to, arm_of(node, Arm::OK)),
                   full = resolve_apart(to, arm_of(node, Arm::FULL));
        if (!ok || !full) {
            return false;
        }
        // The steps are copied into the callback because it runs after this function has returned.
        // An answer that does not say whether it was accepted counts as a refusal.
        ask.then = [ok = *ok, full = *full](Gen1World&, const RuntimeAnswer& answer) {
            return answer.accepted.value_or(false) ? ok : full;
        };
    }
    to.steps.push_back(std::move(ask));
    return true;
}

/// The ball that the player talks to.
bool pick_up(Resolution& to, const ScriptNode& /*node*/) {
    const ObjectEvent* ball = object_row(to, to.run.object);
    if (!ball) {
        return false;
    }
    const Record found_there = site_of(to, CheckKind::ITEM, SiteSource::OBJECT, to.run.object,
                                       {{"item", ball->item}, {"quantity", 1}});
    const int item = small_int_of(found_there, "item");
    // This check stands before put_in_bag, so a ball without an item or a toggle leaves the bag as
    // it was.
    if (item < 1 || ball->toggle_index < 0) {
        return false;
    }
    // Without room the ball's toggle is left alone and the player only gets the text. That is a
    // regular outcome, hence true.
    if (!put_in_bag(to, item, small_int_of(found_there, "quantity"))) {
        to.steps.push_back(facility_text(to, "pick_up_item", "no_room"));
        return true;
    }
    to.steps.push_back(step::Toggle{ball->toggle_index, true});
    // The text is filled with to.run.named, which put_in_bag has just set, so it cannot be built
    // any earlier.
    const std::string found = special_text(to, "pick_up_item", "found");
    to.steps.push_back(step::Text{filled(found, {to.run.named}), false});
    return true;
}

/// The professor's aide gives something to whoever has caught enough.
class Aide {
public:
    // The object keeps references to both arguments and must not outlive the handler call that
    // makes it. Only the item of the placed record is used; reward gives one of it.
    Aide(Resolution& to, const ScriptNode& node)
        : to_(to),
          node_(node),
          item_(small_int_of(site_of(to, {CheckKind::ITEM}, node,
                                     {{"item", node.get(Node::ITEM)}, {"quantity", 1}}),
                             "item")),
          caught_(to.state().values().caught_species.size()) {}

    // Both replies are resolved before the question is queued, so a failure adds no step. With a
    // REQUIREMENT of 10, a player who has caught 9 hears uh_oh after a yes, and one with 10 gets
    // the reward.
    bool add() {
        auto no = answer("come_back", Arm::OTHER, to_.run);
        auto yes = caught_ < node_.get(Node::REQUIREMENT) ? answer("uh_oh", Arm::OTHER, to_.run)
                                                          : reward();
        if (!no || !yes) {
            return false;
        }
        to_.steps.push_back(step::Choice{says("hi").text, std::move(*yes), std::move(*no)});
        return true;
    }

private:
    step::Text says(std::string_view name) const {
        constexpr std::string_view WISHED = "<NUM_FFDB>", CAUGHT = "<NUM_FFDD>"; // in memory
        return {filled(special_text(to_, "hollicks_aide", name),
                       {to_.data().items().item(item_).name},
                       {{WISHED, padded_number(node_.get(Node::REQUIREMENT), 3)},
                        {CAUGHT, padded_number(caught_, 3)}})};
    }

    // The words go behind the steps already begun, and the arm is resolved after both. The run
    // comes by value, so what the arm changes stays within this reply.
    std::optional<Steps> answer(std::string_view words, Arm arm, NodeRun run, Steps begun = {}) {
        begun.push_back(says(words));
        return resolve_apart(to_, arm_of(node_, arm), std::move(run), std::move(begun));
    }

    std::optional<Steps> reward() {
        // The gift is put in the bag of a Resolution made for this reply. Its run and steps then
        // move on into the answer, so got_item and its arm follow the item step.
        Resolution given{to_, to_.run, {says("here_you_go")}};
        const bool taken = put_in_bag(given, item_, 1);
        return answer(taken ? "got_item" : "no_room", taken ? Arm::GOT : Arm::OTHER,
                      std::move(given.run), std::move(given.steps));
    }

    Resolution& to_;
    const ScriptNode& node_;
    int item_, caught_;
};

constexpr NodeRow GIFT_NODES[] = {
    {NodeOp::GIVE_ITEM, give_item},
    {NodeOp::GIVE_MIRELK, give_creature},
    {NodeOp::PICK_UP_ITEM, pick_up},
    {NodeOp::HOLLICKS_AIDE,
     [](Resolution& to, const ScriptNode& node) { return Aide(to, node).add(); }},
};

} // namespace

std::span<const NodeRow> node_table::gifts() {
    return GIFT_NODES;
}

} // namespace tavrel
