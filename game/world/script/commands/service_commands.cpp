/*
 * Gives the script commands for marts, the elevator, trades, the phone, swarms, decorations and
 * the story's closing scenes their handlers. A handler either does its work at once, by setting
 * the script value, staging changes and emitting events, or sends a request through ask_game and
 * leaves the rest to the answer. Where an answer needs more than the usual treatment, a callback
 * such as leave_elevator or begin_swarm turns it into the script value, staged state and events.
 */
#include "game/world/rules/phone_rules.h"
#include "game/world/script/command_table.h"
#include "game/world/script/deeds/belongings.h"
#include "game/world/script/deeds/decorations.h"
#include "game/world/script/deeds/finds.h"
#include "game/world/script/deeds/tower.h"
#include "game/world/script/deeds/trades.h"
#include "game/world/script/runtime_variables.h"
#include "game/world/state/engine_flags.h"

namespace tavrel {

namespace {

using Run = ScriptRun;
using Command = ScriptCommand;

// The script value tells whether a floor was chosen: 1 with a floor, 0 without one. Without a
// floor the backup warp stays as it is, but completion is reported either way.
void leave_elevator(Run& run, const RuntimeRequest& request, const RuntimeAnswer& answer) {
    run.value = answer.floor.has_value();
    if (answer.floor) {
        run.emit(events::BackupWarpChanged{answer.floor->warp, answer.floor->map});
    }
    run.tell_completed(request, answer);
}

// The phone.

void ask_for_number(Run& run, const Command& command) {
    // Taken out of the command so that the callback holds its own number when the answer comes
    // later.
    const int contact = command.value;
    run.ask(
        {.command = "askforphonenumber",
         .choices = {"accept", "refuse"},
         .text = run.standing_text,
         .contact = contact},
        [contact](Run& r, int row) {
            // Row 0 is "accept", and the && keeps a refusal from touching the list. On acceptance
            // add_phone_contact writes the script value itself, so a full list leaves
            // CONTACTS_FULL there with accepted false. The event has to come last because it
            // reports that value.
            const bool accepted = row == 0 && add_phone_contact(r, contact);
            if (row != 0) {
                r.value = CONTACT_REFUSED;
            }
            r.emit(events::PhoneNumberResult{contact, accepted, r.value});
        },
        Run::Cancel::COUNTS);
}

void hang_up(Run& run, const Command&) {
    // The event and the wait share one frame count, so the script resumes when the announced
    // hang-up is over.
    run.emit(events::PhoneHangup{Gen2WorldPhone::HANG_UP_FRAMES});
    run.wait_frames(Gen2WorldPhone::HANG_UP_FRAMES, pending::Wait::Scene::HANG_UP);
}

// The world.

void begin_swarm(Run& run, const RuntimeRequest& request, const RuntimeAnswer& answer) {
    // A swarm in the answer wins. Otherwise the kind and map that were asked for are used, and the
    // remaining fields keep their defaults.
    SwarmChange swarm;
    if (answer.swarm) {
        swarm = *answer.swarm;
    } else if (const auto* asked = request.as<requests::Swarm>()) {
        swarm = {.kind = asked->kind, .map = asked->map};
    }
    run.staged.swarm = swarm;
    run.staged.fishing_swarm_species.reset(); // the later one counts
    run.emit(events::SwarmChanged{swarm.active, swarm.kind, swarm.map});
}

constexpr CommandRow SERVICE_COMMANDS[] = {
    {"vellmart",
     [](Run& run, const Command& c) {
         requests::Mart mart{c.value, c.address};
         // A stock in mod_change has to go into the request before it is moved into ask_game.
         if (run.mod_change.stock) {
             mart.take_stock(*run.mod_change.stock);
         }
         run.ask_game(std::move(mart), 0);
     }},
    {"elevator",
     [](Run& run, const Command& c) {
         run.ask_game(requests::Elevator{run.bank(), c.address}, 0, leave_elevator);
     }},
    {"trade", [](Run& run, const Command& c) { offer_trade(run, c); }},

    {"askforphonenumber", ask_for_number},
    {"phonecall",
     [](Run& run, const Command& c) {
         run.ask_game(requests::PhoneCall{run.text_bank(c.address), c.address}, 0);
     }},
    {"hangup", hang_up},
    {"specialphonecall",
     [](Run& run, const Command& c) {
         run.arm_phone_call(c.address);
         run.value = 1;
         run.emit(events::SpecialPhoneCallChanged{c.address});
     }},
    {"checkphonecall", [](Run& run, const Command&) { run.value = special_phone_call(run) != 0; }},

    {"describedecoration", [](Run& run, const Command& c) { describe_decoration(run, c.value); }},
    {"fruittree", [](Run& run, const Command& c) { find_fruit_tree(run, c.value); }},
    {"swarm",
     [](Run& run, const Command& c) {
         run.ask_game(requests::Swarm{c.flag, {c.map_group, c.map_number}}, 0, begin_swarm);
     }},
    {"halloffame",
     [](Run& run, const Command&) {
         // The flag is staged and the event emitted first; clearing the frames then leaves no
         // script to go on with.
         run.staged.engine_flags.set(ENGINE_HALL_OF_FAME, true);
         run.emit(events::HallOfFame{});
         run.frames.clear();
     }},
    {"credits",
     [](Run& run, const Command&) {
         // Ends the script in the same way as the hall of fame.
         run.staged.beat_tarsel = 1;
         run.emit(events::Credits{});
         run.frames.clear();
     }},
    {"battletowertext", [](Run& run, const Command& c) { say_tower_line(run, c.value); }},
};

} // namespace

std::span<const CommandRow> script_table::services() {
    return SERVICE_COMMANDS;
}

} // namespace tavrel
