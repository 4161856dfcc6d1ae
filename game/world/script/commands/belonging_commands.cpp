/*
 * Script commands for items, money, coins and phone contacts. The rows unpack operands and leave
 * the change itself to shared functions, where taking is a change by a negative amount. The checks
 * leave their result in `run.value`, which the branch commands read afterwards.
 */
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/gen2/layout/texts/text_runs.h"
#include "game/world/script/command_table.h"
#include "game/world/script/deeds/belongings.h"
#include "game/world/script/runtime_variables.h"

namespace tavrel {

namespace {

using Run = ScriptRun;
using Command = ScriptCommand;

/// Stands for the item whose number is the script value.
constexpr int ITEM_FROM_VALUE = 255;

int given_item(const Run& run, int item) {
    return item == ITEM_FROM_VALUE ? run.value : item;
}

/// Six decimal digits, two a byte.
int amount(const Command& command) {
    int total = 0;
    for (const int digits : command.amount_bytes) {
        // Each byte holds a tens digit in its high half and a units digit in its low half. Bytes
        // 0x01, 0x23, 0x45 give 1, then 123, then 12345.
        total = total * 100 + (digits >> 4) * 10 + (digits & 15);
    }
    return total;
}

/// A gift that texts name.
void give_by_name(Run& run, int item, int quantity) {
    // The name goes into the buffer first, so that it is there when the player is told.
    run.set_text_buffer(Gen2Layout::STRING_BUFFER_4, run.data.items().item(item).name, "item_name",
                        {{"item", item}});
    change_item(run, item, quantity);
    tell_received(run, item);
}

constexpr CommandRow BELONGING_COMMANDS[] = {
    {"giveitem",
     [](Run& run, const Command& c) { change_item(run, given_item(run, c.value), c.value_2); }},
    {"takeitem", [](Run& run, const Command& c) { change_item(run, c.value, -c.value_2); }},
    {"checkitem", [](Run& run, const Command& c) { run.value = run.item_quantity(c.value) > 0; }},
    {"verbosegiveitem",
     [](Run& run, const Command& c) { give_by_name(run, given_item(run, c.item), c.quantity); }},
    {"verbosegiveitemvar",
     [](Run& run, const Command& c) {
         // Must be settled before the variable is read: that puts the quantity into `run.value`,
         // the very place from which item 255 takes its number.
         const int item = given_item(run, c.item);
         read_variable(run, c.variable);
         // A variable that cannot be read gives nothing; a negative one counts as 0.
         if (!run.failed()) {
             give_by_name(run, item, std::max(run.value, 0));
         }
     }},

    {"givemoney", [](Run& run, const Command& c) { change_money(run, c.account, amount(c)); }},
    {"takemoney", [](Run& run, const Command& c) { change_money(run, c.account, -amount(c)); }},
    {"checkmoney",
     [](Run& run, const Command& c) {
         run.value = compare_amounts(run.money(c.account), amount(c));
     }},
    {"givecoins", [](Run& run, const Command& c) { change_coins(run, c.value); }},
    {"takecoins", [](Run& run, const Command& c) { change_coins(run, -c.value); }},
    {"checkcoins",
     [](Run& run, const Command& c) { run.value = compare_amounts(run.coins(), c.value); }},

    {"addcellnum", [](Run& run, const Command& c) { add_phone_contact(run, c.value); }},
    {"delcellnum", [](Run& run, const Command& c) { remove_phone_contact(run, c.value); }},
    {"checkcellnum",
     [](Run& run, const Command& c) { run.value = run.has_phone_contact(c.value); }},
};

} // namespace

std::span<const CommandRow> script_table::belongings() {
    return BELONGING_COMMANDS;
}

} // namespace tavrel
