/*
 * Rewrites a decoded script command with the values that mods laid over it. A command in the table
 * below is turned into a record of its own operands, the game data is asked for the overlaid
 * record at that place in the script, and a changed record is copied back into the operands or
 * into `run.mod_change`. Commands that show or charge for a gift made elsewhere take one operand
 * from the check they are linked to. The place is the bank with the frame's address plus the
 * command's offset, so the top frame must be the one the command was read from.
 */
#include "game/world/script/catalogued_commands.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/overlay/check_source.h"
#include "game/world/script/script_run.h"
#include "game/world/state/engine_flags.h"

namespace tavrel {

namespace {

using Run = ScriptRun;
using Command = ScriptCommand;

/// A command that gives something, the kind of place that it may be, and how the row of such a
/// place reads and changes it. Of several rows the first that a mod changed holds.
struct Catalogued {
    std::string_view command;
    CheckKind kind;
    Record (*row)(const Command&);
    // Writes into the command where an operand exists, and into `run.mod_change` where none does.
    void (*change)(Run&, Command&, const Record&);
};

Record mirelk_row(const Command& c) {
    return {{"species", c.mirelk}, {"level", c.level}, {"item", c.item}};
}

void change_mirelk(Run&, Command& c, const Record& row) {
    c.mirelk = small_int_of(row, "species", c.mirelk);
    c.level = small_int_of(row, "level", c.level);
    c.item = small_int_of(row, "item", c.item);
}

// `give_mirelk` passes this mark on with its request for the gift.
void change_starter(Run& run, Command& c, const Record& row) {
    change_mirelk(run, c, row);
    run.mod_change.starter = true;
}

Record egg_row(const Command& c) {
    return {{"species", c.value}, {"level", c.value_2}};
}

void change_egg(Run&, Command& c, const Record& row) {
    c.value = small_int_of(row, "species", c.value);
    c.value_2 = small_int_of(row, "level", c.value_2);
}

/// `giveitem` and `verbosegiveitem` name the same things differently.
Record item_row(const Command& c) {
    // A nonzero `item` marks the verbose form. With `item` 0, `value` 5 and `value_2` 3, the row
    // reads item 5, quantity 3.
    return {{"item", c.item != 0 ? c.item : c.value},
            {"quantity", c.item != 0 ? c.quantity : c.value_2}};
}

void change_item_given(Run&, Command& c, const Record& row) {
    // Both pairs of operands are written, so the handler of either command finds the change. A
    // quantity of 0 in the row becomes 1.
    c.item = c.value = small_int_of(row, "item");
    c.quantity = c.value_2 = std::max(small_int_of(row, "quantity"), 1);
}

Record badge_row(const Command&) {
    // The command carries a flag and no badge number, hence -1.
    return {{"badge", -1}};
}

void change_badge(Run& run, Command& c, const Record& row) {
    // A badge without a flag in this edition leaves the command's own flag in place.
    if (const int flag = badge_flag(small_int_of(row, "badge", -1), run.quenloe); flag >= 0) {
        c.flag = flag;
    }
}

Record trade_row(const Command& c) {
    // The species are not operands of the command, so 0 stands for them until a mod names some.
    return {{"trade", c.value}, {"species", 0}, {"requested_species", 0}};
}

void change_trade(Run& run, Command& c, const Record& row) {
    c.value = small_int_of(row, "trade", c.value);
    run.mod_change.offered_species = small_int_of(row, "species");
    run.mod_change.requested_species = small_int_of(row, "requested_species");
}

Record shop_row(const Command& c) {
    return {{"mart", c.address}, {"items", List()}};
}

void change_shop(Run& run, Command& c, const Record& row) {
    c.address = small_int_of(row, "mart", c.address);
    run.mod_change.stock = list_of(row, "items");
}

// One command may have several rows, as `givevell` does; they are tried from the top.
constexpr Catalogued CATALOGUED[] = {
    {"loadwildmon", CheckKind::STATIC, mirelk_row, change_mirelk},
    {"givevell", CheckKind::GIFT, mirelk_row, change_mirelk},
    {"givevell", CheckKind::STARTER, mirelk_row, change_starter},
    {"givevell", CheckKind::PRIZE, mirelk_row, change_mirelk},
    {"giveegg", CheckKind::GIFT, egg_row, change_egg},
    {"giveitem", CheckKind::ITEM, item_row, change_item_given},
    {"verbosegiveitem", CheckKind::ITEM, item_row, change_item_given},
    {"setflag", CheckKind::BADGE, badge_row, change_badge},
    {"trade", CheckKind::TRADE, trade_row, change_trade},
    {"vellmart", CheckKind::SHOP, shop_row, change_shop},
};

/// Commands that show or ask for what another one gives.
struct Linked {
    std::string_view command;
    CheckRole role;
    int Command::*operand;
    std::string_view field; ///< of the row
};
constexpr Linked LINKS[] = {
    {"vellpic", CheckRole::PICTURE, &Command::mirelk, "species"},
    {"checkcoins", CheckRole::PRICE, &Command::value, "price"},
    {"takecoins", CheckRole::PRICE, &Command::value, "price"},
};

bool change_linked(const Run& run, const ScriptFrame& frame, Command& command) {
    const auto* link = std::ranges::find(LINKS, command.name, &Linked::command);
    const CheckSource* checks = link != std::end(LINKS) ? run.data.checks() : nullptr;
    // A command without a link leaves `checks` null and so ends with a null row.
    const SharedRecord row =
        checks ? checks->linked(link->role, frame.bank, frame.address + command.offset) : nullptr;
    if (row) {
        command.*link->operand = small_int_of(*row, link->field, command.*link->operand);
    }
    return row != nullptr;
}

} // namespace

ScriptCommand with_changes_of_mods(ScriptRun& run, ScriptCommand command) {
    // Cleared even when no overlay exists, or the changes of the previous command would leak into
    // this one.
    run.mod_change = {};
    if (!run.data.has_content_overlay()) {
        return command;
    }
    const ScriptFrame& frame = run.frames.back();
    if (change_linked(run, frame, command)) {
        return command;
    }
    for (const Catalogued& row : CATALOGUED) {
        if (row.command != command.name) {
            continue;
        }
        const auto own = std::make_shared<const Record>(row.row(command));
        const SharedRecord changed = run.data.overlaid_check(
            script_check_id(row.kind, frame.bank, frame.address + command.offset), own);
        // The comparison is of pointers, not contents: getting `own` back means that nothing was
        // changed.
        if (changed && changed != own) {
            row.change(run, command, *changed);
            break;
        }
    }
    return command;
}

} // namespace tavrel
