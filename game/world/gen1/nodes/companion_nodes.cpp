/*
 * Answers script nodes about the companion that walks with the player. A handler either picks a
 * side of a branch from the state in to.world, or appends to to.steps what is to happen later. The
 * helpers above the table stay private to this place; callers reach them through the rows that
 * node_table::companion hands out, each pairing a NodeOp with its handler.
 */
#include <algorithm>

#include "game/data/reading.h"
#include "game/world/gen1/companion_talk.h"
#include "game/world/gen1/node_table.h"
#include "game/world/overworld/people/gen1_companion.h"
#include "game/world/state/party_summary.h"
#include "game/world/state/world_snapshot.h"

namespace tavrel {
namespace {

// Without a companion this is 0, so speak then takes the first text whose bound is above 0.
int happiness(const Resolution& to) {
    return to.world.companion ? int{to.world.companion->stored().happiness} : 0;
}

bool holds(const Resolution& to, const ScriptNode& node) {
    if (!to.world.companion) {
        return false;
    }
    // Without a party summary a default Companion stands in, and its initial values answer for
    // starter, surfing and ailing.
    const auto member = to.world.party ? to.world.party->companion : PartySummary::Companion();
    const std::string what = node.get(Node::WHAT);
    // Happiness is compared strictly: with BELOW at 100, a happiness of 99 holds and 100 does not.
    // A word that is not in this chain makes the test fail.
    return what == "starter"     ? member.alive
           : what == "surfing"   ? member.surfing
           : what == "following" ? to.world.companion->following()
           : what == "ailing"    ? member.ailing
           : what == "happiness" ? happiness(to) < node.get(Node::BELOW)
                                 : false;
}

/// The first of the texts that its happiness does not reach, else the last.
bool speak(Resolution& to, const ScriptNode& node) {
    // The order of the rows matters, as the first bound above the happiness wins. With bounds 50,
    // 100 and 255, a happiness of 100 passes over the first two and takes the third.
    const List& texts = node.get(Node::TEXTS);
    const auto fits = [happiness = happiness(to)](const Value& row) {
        return Node::read(as_record(row), Node::BELOW) > happiness;
    };
    const auto found = std::ranges::find_if(texts, fits);
    const Record& row =
        found == texts.end() ? record_at(texts, std::ssize(texts) - 1) : as_record(*found);
    // The chosen text goes through the ordinary TEXT handler as a node of its own, so it is
    // treated like a text that stands in the script.
    return handler_of(NodeOp::TEXT)(
        to, *make_node(NodeOp::TEXT, {{Node::TEXT, Node::read(row, Node::TEXT)}}));
}

bool move(Resolution& to, const ScriptNode& node) {
    // With a FACING the movement depends on how the two stand to each other. If a condition fails,
    // no step is added, yet the result is true, so the script goes on without the movement.
    if (node.has(Node::FACING)) {
        const auto& companion = to.world.companion;
        if (!companion || !to.world.party || !to.world.party->companion.alive ||
            to.world.player.mode != MovementMode::WALK ||
            companion->facing_toward(to.world.player.cell) != node.get(Node::FACING)) {
            return true;
        }
    }
    to.steps.push_back(step::CompanionMovement{byte_list_of(node.fields(), Node::BYTES.name),
                                               node.get(Node::REFRESH)});
    // The wait stands directly behind the movement, so that steps of later nodes come after both.
    to.steps.push_back(wait_for_movement());
    return true;
}

constexpr NodeRow COMPANION_NODES[] = {
    {NodeOp::ZUMBREL_TEST,
     [](Resolution& to, const ScriptNode& node) { return take_side(to, node, holds(to, node)); }},
    {NodeOp::ZUMBREL,
     [](Resolution& to, const ScriptNode& node) {
         // The script gives either a bool or a number here, while the step takes an int: true
         // becomes 1 and false 0.
         const Value& value = value_of(node.fields(), "value");
         to.steps.push_back(step::Companion{
             node.get(Node::WHAT), value.is_bool() ? int{value.get_bool()} : as_small_int(value)});
         return true;
     }},
    {NodeOp::ZUMBREL_MOVEMENT, move},
    {NodeOp::ZUMBREL_TALK,
     [](Resolution& to, const ScriptNode&) {
         add(to.steps, companion_talk(to));
         return true;
     }},
    {NodeOp::ZUMBREL_TEXT, speak},
    {NodeOp::BAWLINET,
     [](Resolution& to, const ScriptNode& node) {
         to.steps.push_back(wait_frames(
             UNTIL_IT_ENDS,
             events::Presentation{.kind = events::Show::SONG, .object = node.get(Node::OBJECT)}));
         return true;
     }},
};

} // namespace

std::span<const NodeRow> node_table::companion() {
    return COMPANION_NODES;
}

} // namespace tavrel
