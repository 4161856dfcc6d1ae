/*
 * Translates between the names of script commands and the values of Gen3Command. Both directions
 * use one table in which a name's index is the value of its command, so the table and the enum
 * have to keep the same order. gen3_command first brings variant spellings into the table's form
 * and then searches it; name_of simply indexes it. A name that is not in the table becomes OTHER,
 * whose own entry is the empty string.
 */
#include "game/data/records/gen3_script.h"

#include <algorithm>
#include <iterator>
#include <string>

namespace tavrel {

namespace {

/// In the order of the commands.
constexpr std::string_view NAMES[] = {"",
                                      "nop",
                                      "end",
                                      "return",
                                      "call",
                                      "goto",
                                      "call_if",
                                      "goto_if",
                                      "callstd",
                                      "gotostd",
                                      "callstd_if",
                                      "gotostd_if",
                                      "delay",
                                      "waitstate",
                                      "setflag",
                                      "clearflag",
                                      "checkflag",
                                      "incrementgamestat",
                                      "random",
                                      "setvar",
                                      "addvar",
                                      "subvar",
                                      "copyvar",
                                      "setorcopyvar",
                                      "compare_var_to_value",
                                      "compare_var_to_var",
                                      "loadword",
                                      "loadbyte",
                                      "copylocal",
                                      "compare_local_to_local",
                                      "compare_local_to_value",
                                      "message",
                                      "messageautoscroll",
                                      "messageinstant",
                                      "vellnavcall",
                                      "waitmessage",
                                      "closemessage",
                                      "waitbuttonpress",
                                      "lock",
                                      "lockall",
                                      "release",
                                      "releaseall",
                                      "faceplayer",
                                      "turnobject",
                                      "applymovement",
                                      "applymovementat",
                                      "waitmovement",
                                      "waitmovementat",
                                      "removeobject",
                                      "removeobjectat",
                                      "addobject",
                                      "addobjectat",
                                      "setobjectxy",
                                      "setobjectxyperm",
                                      "copyobjectxytoperm",
                                      "showobjectat",
                                      "hideobjectat",
                                      "setobjectmovementtype",
                                      "setmetatile",
                                      "getplayerxy",
                                      "setwarp",
                                      "setdynamicwarp",
                                      "setdivewarp",
                                      "setholewarp",
                                      "setescapewarp",
                                      "warp",
                                      "warpsilent",
                                      "warpdoor",
                                      "warphole",
                                      "warpteleport",
                                      "warpbrakkelgym",
                                      "warpspinenter",
                                      "warpwhitefade"};
// Compares only the length, taking WARPWHITEFADE as the last command. Two names in swapped places
// would still build and give the wrong commands, so a new command goes into the enum and the table
// at the same position, and one added at the end has to be named here as well.
static_assert(std::size(NAMES) == static_cast<std::size_t>(Gen3Command::WARPWHITEFADE) + 1);

} // namespace

// The search is for the exact name, upper and lower case being different, and runs through the
// table from the front.
Gen3Command gen3_command(std::string_view name) {
    // A copy, because the view that was passed in cannot be edited.
    std::string plain(name);
    // Drops the underscore of a separate ending: "applymovement_at" becomes "applymovementat", the
    // form that the table has. Names that already end in plain "at" pass through unchanged.
    if (plain.ends_with("_at")) {
        plain.replace(plain.size() - 3, 3, "at");
    }
    // A second name for the same command; the table can hold just one name for each value, so this
    // one is handled apart.
    if (plain == "nop1") {
        return Gen3Command::NOP;
    }
    const auto found = std::find(std::begin(NAMES), std::end(NAMES), plain);
    // The distance from the start is the command's value: "nop" is found at index 1, which is NOP.
    // An empty name matches index 0 and so gives OTHER, just as an unknown one does.
    return found == std::end(NAMES) ? Gen3Command::OTHER
                                    : static_cast<Gen3Command>(found - std::begin(NAMES));
}

// Gives the table's spelling, not the one that was read: a command found as "applymovement_at"
// comes back as "applymovementat", and one found as "nop1" as "nop". The view points at a string
// literal, so it stays valid as long as the program runs.
std::string_view name_of(Gen3Command command) {
    // The value is used as the index without a test, so the command has to be one of the
    // enumerators.
    return NAMES[static_cast<std::size_t>(command)];
}

} // namespace tavrel
