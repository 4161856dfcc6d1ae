/*
 * Turns the nodes of a script into steps. resolve() walks a list and calls the handler of each
 * node, which adds steps and notes in `to.run` what they will change, so that later nodes can look
 * there. Meanwhile a chain of NodesBehind, kept on the stack, tells what still follows in this
 * list and the outer ones. A node that has to wait for an answer copies that chain into a callback
 * and sets `parted`, which stops the loops around it. A handler that returns false makes the whole
 * script fail.
 */
#include "game/world/gen1/resolution.h"

#include <algorithm>
#include <utility>

#include "game/core/random.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/gen1/layout/script/memory.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/import/text/text_filling.h"
#include "game/world/gen1/node_table.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

/// Where the cartridge keeps the number, from 1, of whoever was last talked to.
constexpr int SPRITE_INDEX = 0xCF13;

/// The nodes, and then all that stands behind.
bool resolve_all(Resolution& to, std::span<const NodePtr> nodes) {
    bool done = resolve(to, nodes);
    // Goes outwards list by list. If a test between A and B has the arm C, D and C is being
    // resolved, D stands behind it and then B. The link is taken off before its nodes are
    // resolved, since resolve() puts back whatever it found in `behind`. After a parting the
    // callbacks own the rest.
    while (done && !to.parted && to.behind) {
        const NodesBehind& next = *to.behind;
        to.behind = next.outer;
        done = resolve(to, next.nodes);
    }
    return done;
}

/// All that stands behind a node, for a time when its lists may be gone.
class Remainder {
public:
    explicit Remainder(const Resolution& from) {
        // The links are locals of resolve() and gone when the answer comes, so the lists are
        // copied, the innermost first.
        for (const NodesBehind* behind = from.behind; behind; behind = behind->outer) {
            lists_.emplace_back(behind->nodes.begin(), behind->nodes.end());
        }
    }

    // True without any list as well.
    bool empty() const { return std::ranges::all_of(lists_, &NodeList::empty); }

    /// The steps of some nodes and then of these.
    Steps resolve_behind(Resolution& to, const NodeList& nodes) const {
        // The vector gets its full size first, so that the pointers between its elements stay
        // valid. Two lists make three links; the extra one lets data() point to a link even when
        // there are no lists.
        std::vector<NodesBehind> behind(lists_.size() + 1); // the last one is empty
        for (std::size_t i = 0; i < lists_.size(); ++i) {
            behind[i] = {lists_[i], &behind[i + 1]};
        }
        // This chain ends with the call, so `to.behind` must not be read afterwards.
        to.behind = behind.data();
        return resolve_all(to, nodes) ? std::move(to.steps) : Steps();
    }

private:
    std::vector<NodeList> lists_;
};

void read_belongings(Resolution& to) {
    const WorldValues& values = to.state().values();
    // Copies that the nodes can change ahead of the world. follow_later() takes them anew, once
    // earlier steps have had their effect.
    to.run.bag = values.items;
    to.run.money = to.state().money();
    to.run.coins = values.coins;
}

} // namespace

Resolution Resolution::begin(const Gen1World& gen1, int object) {
    Resolution to{gen1};
    to.run.object = object;
    read_belongings(to);
    to.run.scratch = gen1.memory.scratch;
    to.run.text_table = gen1.memory.text_table;
    to.run.known = gen1.memory.names;
    // Has to come after the scratch bytes are copied, because talk_to() writes one of them. The
    // script's own object goes before the last one talked to; with neither, the byte stays as it
    // was.
    if (const int talked_to = object >= 0 ? object : gen1.memory.last_object; talked_to >= 0) {
        talk_to(to.run, talked_to);
    }
    to.run.safari_balls = gen1.memory.safari_balls;
    return to;
}

bool resolve(Resolution& to, std::span<const NodePtr> nodes) {
    const NodesBehind* const outer = to.behind;
    bool done = true;
    for (std::size_t i = 0; i < nodes.size() && done && !to.parted; ++i) {
        // While the handler runs, `to.behind` leads to this local link, then to the lists outside.
        // It is put back below however the loop ends, so no pointer to a dead link remains.
        const NodesBehind behind{nodes.subspan(i + 1), outer};
        to.behind = &behind;
        done = handler_of(nodes[i]->op)(to, *nodes[i]);
        if (nodes[i]->op == NodeOp::TRADE) { // which says its last words by itself
            break;
        }
    }
    to.behind = outer;
    return done;
}

bool lead_into(Resolution& to, const NodeList& nodes) {
    constexpr int MOST_ROUNDS = 8;
    std::vector<const NodeList*>& through = to.memory.led_through;
    // Counts how often this very list is open at the moment, by its address. Eight nested rounds
    // are allowed and the ninth fails. Leading into it again and again, one after the other, is
    // fine, as each round is taken off when it ends.
    if (std::ranges::count(through, &nodes) == MOST_ROUNDS) {
        return false;
    }
    through.push_back(&nodes);
    const bool done = resolve(to, nodes);
    through.pop_back();
    return done;
}

Steps resolve_script(const Gen1World& gen1, const NodeList& nodes, int object) {
    Resolution to = Resolution::begin(gen1, object);
    return resolve(to, nodes) ? std::move(to.steps) : Steps();
}

std::optional<Steps> resolve_apart(Resolution& from, std::span<const NodePtr> nodes) {
    return resolve_apart(from, nodes, from.run);
}

std::optional<Steps> resolve_apart(Resolution& from, std::span<const NodePtr> nodes, NodeRun run,
                                   Steps begun) {
    // Stops the loops around the node, but leaves `from.behind` as it is, so a node can resolve
    // several arms this way and each gets all that follows. The new resolution itself begins
    // unparted. A failure gives nullopt, which differs from an arm that merely has no steps.
    from.parted = true;
    Resolution apart{from, std::move(run), std::move(begun), from.behind};
    return resolve_all(apart, nodes) ? std::optional(std::move(apart.steps)) : std::nullopt;
}

std::span<const NodePtr> arm_of(const ScriptNode& node, Arm arm) {
    const NodeList* nodes = node.arm(arm);
    // A missing arm becomes an empty list, which resolves successfully to nothing.
    return nodes ? std::span<const NodePtr>(*nodes) : std::span<const NodePtr>();
}

bool take_side(Resolution& to, const ScriptNode& node, bool holds) {
    // Noted before the arm is resolved, so that its nodes can already ask for it; a test inside
    // the arm replaces it.
    to.run.held = holds;
    return resolve(to, arm_of(node, holds ? Arm::THEN : Arm::ELSE));
}

bool take_side_by_count(Resolution& to, const ScriptNode& node, int count, int asked) {
    return take_side(to, node, node.get(Node::TEST) == "exactly" ? count == asked : count >= asked);
}

void ask_first(Resolution& to, const ScriptNode& node, RuntimeRequest::Values request,
               TakeAnswer take) {
    // The arms are copied, as the node may be gone when the answer arrives.
    const auto arms = [&node](Arm arm) {
        const auto nodes = arm_of(node, arm);
        return NodeList(nodes.begin(), nodes.end());
    };
    to.parted = true;
    to.steps.push_back(step::Ask{
        std::move(request), [run = to.run, take = std::move(take), cancelled = arms(Arm::THEN),
                             answered = arms(Arm::ELSE),
                             rest = Remainder(to)](Gen1World& gen1, const RuntimeAnswer& answer) {
            // Built from the world at the time of the answer, with a copy of the run as it was
            // when the question was put.
            Resolution later{gen1, run};
            // Mind the sides: an answer leads into the ELSE arm, none into the THEN arm.
            const NodeList& nodes = take(later.run, answer) ? answered : cancelled;
            // If `take` has put a name into the buffers, the step that keeps it goes before those
            // of the arm.
            if (later.run.buffers != run.buffers) {
                keep_names(later);
            }
            return rest.resolve_behind(later, nodes);
        }});
}

void follow_later(Resolution& to) {
    Remainder rest(to);
    // With nothing left to wait for there is no step, and the script does not part.
    if (rest.empty()) {
        return;
    }
    to.parted = true;
    to.steps.push_back(step::GoOn{[run = to.run, rest = std::move(rest)](Gen1World& gen1) {
        Resolution later{gen1, run};
        later.run.question.clear(); // it no longer stands there
        // Bag, money and coins come from the world again, while flags, scratch bytes and the rest
        // stay as this script left them.
        read_belongings(later);
        return rest.resolve_behind(later, {});
    }});
}

int scratch_at(const Resolution& to, int address, int offset) {
    // Wraps both ways: 254 with offset 3 gives 1, and 0 with offset -1 gives 255.
    return ((to.run.scratch.of(address) & 0xFF) + offset) & 0xFF;
}

bool is_flag_set(const Resolution& to, int flag, bool engine) {
    const auto& known = engine ? to.run.engine_flags : to.run.flags;
    const auto changed = known.find(flag);
    // A flag that this script has cleared is found with false and does not fall back on the world,
    // where it may still be set.
    return changed != known.end() ? changed->second
           : engine               ? to.state().is_engine_flag_active(flag)
                                  : to.state().is_event_flag_active(flag);
}

void set_flag(Resolution& to, int flag, bool set, bool engine) {
    (engine ? to.run.engine_flags : to.run.flags)[flag] = set;
    to.steps.push_back(step::Flag{flag, set, engine});
}

void talk_to(NodeRun& run, int object) {
    run.talked_to = object;
    // The byte counts from 1: object 2 is stored as 3.
    run.scratch.set(SPRITE_INDEX, object + 1);
}

bool was_talked_to(const Resolution& to, int object) {
    // Asks the byte and not `talked_to`, so a script that writes the byte changes the answer.
    return scratch_at(to, SPRITE_INDEX, 0) == object + 1;
}

int object_of(const Resolution& to, const ScriptNode& node) {
    return node.has(Node::OBJECT)
               ? node.get(Node::OBJECT)
               : scratch_at(to, node.get(Node::OBJECT_FROM), node.get(Node::OBJECT_OFFSET));
}

int item_of(const Resolution& to, int item) {
    return item == Gen1Layout::SCRIPT_FOSSIL_ITEM_SOURCE ? fossil_item(to)
           : item == Gen1Layout::SCRIPT_MENU_ITEM_SOURCE ? to.run.menu.item
                                                         : item;
}

int fossil_item(const Resolution& to) {
    const auto& stored = to.world.first.fossil;
    return to.run.fossil_item.value_or(stored ? int{stored->item} : 0);
}

int fossil_species(const Resolution& to) {
    const auto& stored = to.world.first.fossil;
    const int index = to.run.fossil_mon.value_or(stored ? int{stored->mon} : 0);
    // The stored number is an index in the game's own order and has to be translated; 0 means none
    // and is not looked up.
    return index > 0 ? to.data().creatures().gen1_dex_of_index(index) : 0;
}

void name(Resolution& to, const ScriptNode& node, std::string name) {
    if (name.empty()) {
        // Must happen before keep_names(), which would otherwise pass on the old last name.
        to.run.known = {};
    }
    if (node.has(Node::BUFFER)) {
        to.run.buffers[node.get(Node::BUFFER)] = name;
    }
    to.run.named = std::move(name);
    keep_names(to);
}

void keep_names(Resolution& to) {
    step::Names& known = to.run.known;
    if (!to.run.named.empty()) {
        known.last = to.run.named;
    }
    for (const auto& [address, name] : to.run.buffers) {
        known.at[address] = name;
    }
    // Adds a copy of all names known so far, not just the new ones.
    to.steps.push_back(known);
}

step::Names shown_names(const Resolution& to) {
    return to.run.named.empty() ? to.run.known : step::Names{to.run.named, to.run.buffers};
}

int roll(const Gen1World& gen1) {
    return gen1.world.random.script ? gen1.world.random.script->byte() : 0;
}

bool sound_follows(const Resolution& to) {
    const auto goes_with_it = [](const NodePtr& node) {
        return node->op == NodeOp::DELAY || node->op == NodeOp::FLAG ||
               node->op == NodeOp::FLAG_TEST;
    };
    // Looks only at the rest of the innermost list, and needs `to.behind`, which resolve() sets
    // while a handler runs. Delay, flag, sound gives true; text, sound gives false.
    const auto next = std::ranges::find_if_not(to.behind->nodes, goes_with_it);
    return next != to.behind->nodes.end() && (*next)->op == NodeOp::SOUND;
}

Steps::reverse_iterator last_said(Steps& steps) {
    return std::find_if(steps.rbegin(), steps.rend(), [](const Step& step) {
        return step.as<step::Text>() || step.as<step::Button>() || step.as<step::Choice>() ||
               step.as<step::Ask>();
    });
}

bool leave_unread(Steps& steps) {
    const auto last = last_said(steps);
    const auto* press = last == steps.rend() ? nullptr : last->as<step::Button>();
    // Only a postponed button can be dropped. If a text, a choice or a request came last, the
    // steps stay as they are.
    if (!press || !press->postponed) {
        return false;
    }
    // base() of a reverse iterator points one element further on, hence the next(): for the step
    // at index 3, last.base() is at 4 and this one at 3.
    steps.erase(std::next(last).base());
    return true;
}

step::Text text_step(const Resolution& to, std::string_view text, bool press) {
    TextContext names;
    const step::Names shown = shown_names(to);
    for (const auto& [address, name] : shown.at) {
        names.ram[address & 0xFFFF] = name;
    }
    const TextData& texts = to.data().texts();
    // Taken from the run, so a text after a payment in the same script shows the new amount.
    names.decimals[texts.special_text_ram("player_money")] = std::to_string(to.run.money);
    names.decimals[texts.special_text_ram("player_coins")] = std::to_string(to.run.coins);
    const std::string words = Gen2TextStream::fill_context(with_names(to, text), names);
    return {filled(words, {shown.last}), press};
}

} // namespace tavrel
