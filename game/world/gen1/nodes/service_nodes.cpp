/*
 * Resolves the nodes for services: shops and other facilities, day care, trades, healing, the hall
 * of fame, saving, resetting and the link cable. Helpers build most of the longer step lists, and
 * an empty list makes the node report false. Saving also reorders steps that are already queued,
 * so the order in which nodes are resolved matters here.
 */
#include <algorithm>

#include "game/gen1/layout/cable_club.h"
#include "game/world/gen1/facilities.h"
#include "game/world/gen1/node_table.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

bool add_if_any(Resolution& to, Steps more, bool changes_belongings = false) {
    // Must be asked before the list is moved away in the next line.
    const bool any = !more.empty();
    add(to.steps, std::move(more));
    if (any && changes_belongings) {
        follow_later(to);
    }
    return any;
}

// Steps of these kinds make the script wait for the player, an answer or time.
bool holds_the_script(const Step& what) {
    return what.as<step::Text>() || what.as<step::Button>() || what.as<step::Choice>() ||
           what.as<step::Ask>() || what.as<step::Wait>();
}

bool is_hall_of_fame(const Step& what) {
    const auto* const ask = what.as<step::Ask>();
    return ask && ask->request.as<requests::HallOfFame>();
}

/// The hall and the credits are long, and the game is saved before them. What the script would
/// change only then happens first: whoever leaves meanwhile finds the league ready for the next
/// time.
void change_before_the_hall(Steps& steps) {
    const auto hall = std::ranges::find_if(steps, is_hall_of_fame);
    // The hall moves only if nothing behind it holds the script: hall, flag, map load becomes
    // flag, map load, hall. The first test also keeps hall + 1 from being formed at the end of the
    // list.
    if (hall != steps.end() && std::none_of(hall + 1, steps.end(), holds_the_script)) {
        std::rotate(hall, hall + 1, steps.end());
    }
}

/// Whose clock the cable follows: this side's as soon as somebody is there.
int cable_status(const Resolution& to) {
    return to.state().link_transport.connected() ? Gen2LinkTransport::USING_INTERNAL_CLOCK
                                                 : Gen2LinkTransport::CONNECTION_NOT_ESTABLISHED;
}

constexpr NodeRow SERVICE_NODES[] = {
    {NodeOp::FACILITY,
     [](Resolution& to, const ScriptNode& node) {
         const int command = node.get(Node::COMMAND);
         // The command decides both which steps are built and whether the belongings count as
         // changed; without any steps the second has no effect.
         return add_if_any(
             to, facility_steps(to, {{"command", command}, {"items", node.get(Node::ITEMS)}}),
             changes_belongings(command));
     }},
    {NodeOp::DAY_CARE,
     [](Resolution& to, const ScriptNode&) { return add_if_any(to, day_care_steps(to), true); }},
    {NodeOp::TRADE,
     [](Resolution& to, const ScriptNode& node) { return add_if_any(to, trade_steps(to, node)); }},
    {NodeOp::HEAL_PARTY,
     [](Resolution& to, const ScriptNode&) {
         to.steps.push_back(step::Ask{requests::PartyHeal{}, {}});
         return true;
     }},
    {NodeOp::HALL_OF_FAME,
     [](Resolution& to, const ScriptNode&) {
         // The flag is set before the hall is queued.
         set_flag(to, ENGINE_HALL_OF_FAME, true, true);
         to.steps.push_back(step::Ask{requests::HallOfFame{}, {}});
         return true;
     }},
    {NodeOp::SAVE_GAME,
     [](Resolution& to, const ScriptNode&) {
         // This has to run before the save is queued. The save is an Ask too, and standing behind
         // the hall it would stop the steps from being moved.
         change_before_the_hall(to.steps);
         to.steps.push_back(step::Ask{requests::QuickSave{}, {}});
         return true;
     }},
    {NodeOp::RESET_GAME,
     [](Resolution& to, const ScriptNode&) {
         to.steps.push_back(step::Event{events::SoftReset{}});
         return true;
     }},
    {NodeOp::LINK_STATE,
     [](Resolution& to, const ScriptNode& node) {
         const int state = node.get(Node::VALUE);
         // These two states are also noted for add_text, whose next text then leads into the room.
         // Other states are just queued and leave an earlier note alone.
         if (state == Gen1Layout::LINK_STATE_START_TRADE ||
             state == Gen1Layout::LINK_STATE_START_BATTLE) {
             to.run.cable_club = state;
         }
         to.steps.push_back(step::LinkState{state});
         return true;
     }},
    {NodeOp::SERIAL_STATUS,
     [](Resolution& to, const ScriptNode& node) {
         return take_side(to, node, cable_status(to) == node.get(Node::STATUS));
     }},
};

} // namespace

std::span<const NodeRow> node_table::services() {
    return SERVICE_NODES;
}

} // namespace tavrel
