/*
 * Script commands that give creatures and eggs, look through the party, handle mail and show
 * pictures. A gift is not made here: the command builds a request, the game answers it, and
 * `receive_gift` turns the answer into a script value and a slot.
 */
#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/records/gen2_save_mon.h"
#include "game/data/world/map_data.h"
#include "game/import/text/gen2_text.h"
#include "game/world/script/command_table.h"
#include "game/world/script/deeds/mail.h"
#include "game/world/script/script_run.h"

namespace tavrel {

namespace {

using Run = ScriptRun;
using Command = ScriptCommand;

/// The name that somebody else gave to a gift.
std::string given_name(const Run& run, int address) {
    // The bank of the running script comes before that of the request, and in each the texts
    // before the scripts. The first bytes found are decoded; with none the name is empty.
    for (const int bank : {run.bank(), run.request->bank}) {
        for (const ByteView codes : {run.data.maps().world_text(bank, address),
                                     run.data.maps().world_script_at(bank, address)}) {
            if (!codes.empty()) {
                return Gen2Text::decode(codes, 0, Gen2MonBytes::MON_NAME_LENGTH, run.data.words());
            }
        }
    }
    return {};
}

void receive_gift(Run& run, const RuntimeRequest& request, const RuntimeAnswer& answer) {
    // An answer without a value of its own counts as 1, so `iftrue` takes it for success.
    run.value = answer.script_value.value_or(1);
    run.gift_slot = answer.party_slot.value_or(Run::UNSET);
    run.tell_completed(request, answer);
}

void give_mirelk(Run& run, const Command& command) {
    run.party_species = command.mirelk;
    requests::Gift gift{.mirelk = command.mirelk,
                        .level = command.level,
                        .item = command.item,
                        .starter = run.mod_change.starter};
    // A nonzero operand means that the gift comes with a nickname and a trainer name of its own;
    // otherwise both addresses are ignored.
    if (command.trainer != 0) {
        gift.named = true;
        gift.nickname = given_name(run, command.nickname_address);
        gift.original_trainer = given_name(run, command.ot_name_address);
    }
    run.ask_game(std::move(gift), 0, receive_gift);
}

void show_mirelk(Run& run, const Command& command) {
    // Species 0 stands for the one in the script value.
    run.party_species = command.mirelk != 0 ? command.mirelk : run.value;
    run.emit(events::MirelkPicture{run.party_species});
}

constexpr CommandRow CREATURE_COMMANDS[] = {
    {"checkvell",
     [](Run& run, const Command& c) {
         // Without a party to look at, the script value stays as it was. Eggs of the wanted
         // species do not count.
         if (const PartySummary* party = run.party()) {
             run.value = std::ranges::any_of(party->members, [&c](const auto& member) {
                 return member.species == c.value && !member.egg;
             });
         }
     }},
    {"givevell", give_mirelk},
    {"giveegg",
     [](Run& run, const Command& c) {
         run.party_species = 0;
         run.ask_game(
             requests::Gift{
                 .kind = requests::Gift::Kind::EGG, .mirelk = c.value, .level = c.value_2},
             0, receive_gift);
     }},
    {"givevellmail", [](Run& run, const Command& c) { give_mail(run, c.address); }},
    {"checkvellmail", [](Run& run, const Command& c) { ask_for_mail(run, c.address); }},
    {"vellpic", show_mirelk},
    {"closevellpic", [](Run& run, const Command&) { run.emit(events::MirelkPictureClosed{}); }},
};

} // namespace

std::span<const CommandRow> script_table::creatures() {
    return CREATURE_COMMANDS;
}

} // namespace tavrel
