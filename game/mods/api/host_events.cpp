/*
 * Lets scripts hear what happens in the game and ask it for things. The first table ties handlers
 * to channels or to events of the host, under the mod's id; the second passes wishes to mods.world
 * or mods.channels, which carry them out. Answers about handlers go through told() first, those
 * about requests go straight to the script. Such an answer does not yet tell what came of a
 * creature that was asked for: that is heard on the channel "world", so a mod subscribes there
 * before it asks.
 */
#include "game/data/game_data.h"
#include "game/mods/api/host_topics.h"
#include "game/mods/api/mod_apis.h"
#include "game/mods/host/mod_host.h"
#include "game/mods/world/mod_progress.h"
#include "game/world/overworld/overworld.h"
#include "game/world/screen/world_stage.h"

namespace tavrel {

namespace {

// These handlers have no id of their own. The mod's id stands in for it, both in the answer and
// when one is taken back: unsubscribe and unregister_event_mutator name only channel and mod.
constexpr ModMethod EVENTS[] = {
    {"subscribe", "(channel, handler) -> result",
     "\"world\": handler(result) hears what scripts did, told apart by status; that of a creature "
     "which a mod gave has the type \"mirelk_gift\" instead. \"battle\": it hears the battle's "
     "events, by type. What it does to its copy changes nothing.",
     [](ModCall& call) {
         // The mod's id goes between the script's two arguments: channel, mod, handler. It comes
         // from the call and not from the script, so a mod cannot subscribe in another's name.
         answer_result(
             call,
             told(call, host(call).channels.subscribe(call.text(1), call.mod(), call.object(2))),
             call.mod());
     }},
    {"unsubscribe", "(channel)", "",
     [](ModCall& call) { host(call).channels.unsubscribe(call.text(1), call.mod()); }},
    {"register_event_mutator", "(channel, handler) -> result",
     "handler(event) gives back what shall count instead, of the same kind. What it leaves out "
     "stays, and so does what the running battle does not know: a seventh member, a move that "
     "there is not. One mod for a channel.",
     [](ModCall& call) {
         // Kept apart from subscribe because its handler's answer is used: it replaces the event,
         // where a subscriber only gets a copy.
         answer_result(call,
                       told(call, host(call).channels.register_event_mutator(
                                      call.text(1), call.mod(), call.object(2))),
                       call.mod());
     }},
    {"unregister_event_mutator", "(channel)", "",
     [](ModCall& call) { host(call).channels.unregister_event_mutator(call.text(1), call.mod()); }},
    {"listen", "(event, handler) -> result",
     "\"option_changed\" (mod, key, value), \"action_changed\" (mod, key, pressed), "
     "\"view_changed\" (view) or \"progress_changed\" (progress).",
     [](ModCall& call) {
         // Goes to the host itself and not to its channels, as these events come from options,
         // actions, views and progress. The table has no method that takes a listener back.
         answer_result(call,
                       told(call, host(call).listen(call.text(1), call.mod(), call.object(2))),
                       call.mod());
     }},
};

// Requests carry the mod's id where the receiver takes it. Methods whose signature names no result
// answer nothing, so the script cannot learn from them whether the wish was taken.
constexpr ModMethod REQUESTS[] = {
    {"request_item_gift", "(item, quantity)",
     "The player receives it once nothing else goes on. No call takes an item or money from "
     "him; he pays for what a mart sells, rows of yours included.",
     [](ModCall& call) {
         // The quantity falls back to 1: (50) asks for one of item 50, (50, 3) for three.
         host(call).world.request_item_gift(call.mod(), call.number(1), call.number(2, 1));
     }},
    {"request_hidden_item", "(cell)", "The player finds the item that lies hidden there.",
     [](ModCall& call) { host(call).world.request_hidden_item(call.cell(1)); }},
    {"request_mirelk_gift", "(species, level, tag) -> result",
     "A creature. The world's channel tells what came of it: ok, the tag, newly_caught, and a "
     "destination, \"party\" or \"box\" with its number from 0.",
     [](ModCall& call) {
         // The tag is handed on as it came. It is what lets the script match the later event to
         // this request when it has asked for several creatures.
         answer_result(call, host(call).world.request_mirelk_gift(call.mod(), call.number(1),
                                                                  call.number(2), call.text(3)));
     }},
    {"request_notice", "(notice) -> result",
     "A banner on the map: title and line, of up to 15 letters each, sound (\"item\", "
     "\"key_item\", \"get_badge\", \"transaction\", \"none\"; the first generation is silent for "
     "\"key_item\" and \"get_badge\") and icon ({badge=}, {species=}, {sprite=} or {tile=}).",
     [](ModCall& call) {
         // The whole record is passed on, so title, line, sound and icon are checked where the
         // banner is made and not here.
         answer_result(call, host(call).world.request_notice(call.mod(), call.record(1)));
     }},
    {"request_battle_message", "(text) -> result",
     "One line of up to 18 letters, while a battle is shown. Whoever asks when an event is told "
     "speaks behind the event's own words. The first generation has no words for the weather: say "
     "them when the channel \"battle\" tells \"weather_started\". Asked for in a step of the move, "
     "they would come before the turn.",
     [](ModCall& call) {
         // The channels take this one and not the world, since the line has to find its place
         // among the battle's events.
         answer_result(call, host(call).channels.request_battle_message(call.mod(), call.text(1)));
     }},
    {"request_roamer", "(slot, species, level) -> result",
     "Lets a creature roam. Slots: 0 to 2. It is refused where no creatures roam, which is all of "
     "the first generation, before the cartridge's own have been released, and in a slot that is "
     "taken; the launcher tells that later.",
     [](ModCall& call) {
         // The fallback for the slot is -1 because 0 is a real slot: a script that forgets the
         // argument must not fill the first one by mistake.
         answer_result(call, host(call).world.request_roamer(call.mod(), call.number(1, -1),
                                                             call.number(2), call.number(3)));
     }},
    {"request_bc_ball", "() -> result", "Opens the errand of the special ball.",
     [](ModCall& call) {
         // Gives no result that could be passed on, so the answer below is an empty Result each
         // time: it says that the errand was asked for, not that it has opened.
         host(call).world.request_bc_ball(call.mod());
         answer_result(call, {});
     }},
};

} // namespace

// Two spans, so that events and requests can be listed as topics of their own. Both only point
// into the tables above, which last as long as the program.
constinit const std::span<const ModMethod> HOST_EVENTS{EVENTS};
constinit const std::span<const ModMethod> HOST_REQUESTS{REQUESTS};

} // namespace tavrel
