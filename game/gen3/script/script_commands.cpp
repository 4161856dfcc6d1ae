/*
 * Tells how long each script instruction is and what it is called, for each group of editions. One
 * base table, indexed by opcode, serves Thessol as it stands; for the others commands_of cuts a
 * copy to the group's length and lays the group's replacements over it. Trainer battles stand
 * apart: their entry has no widths because the length depends on the mode byte, so trainer_widths
 * takes them from a second table, which group_of limits as well. In a width string such as "11122"
 * the digits add up to the operands' length, here seven bytes.
 */
#include "game/gen3/script/script_commands.h"

#include <span>

#include "game/core/bytes.h"

namespace tavrel::Gen3Script {

namespace {

// clang-format off
constexpr Command COMMANDS[] = {
    // 0
    {"nop"}, {"nop1"}, {"end"}, {"return"}, {"call", "4"}, {"goto", "4"}, {"goto_if", "14"},
    {"call_if", "14"}, {"gotostd", "1"}, {"callstd", "1"},
    // 10
    {"gotostd_if", "11"}, {"callstd_if", "11"}, {"returnram"}, {"endram"},
    {"setmysteryeventstatus", "1"}, {"loadword", "14"}, {"loadbyte", "11"}, {"setptr", "14"},
    {"loadbytefromptr", "14"}, {"setptrbyte", "14"},
    // 20
    {"copylocal", "11"}, {"copybyte", "44"}, {"setvar", "22"}, {"addvar", "22"}, {"subvar", "22"},
    {"copyvar", "22"}, {"setorcopyvar", "22"}, {"compare_local_to_local", "11"},
    {"compare_local_to_value", "11"}, {"compare_local_to_ptr", "14"},
    // 30
    {"compare_ptr_to_local", "41"}, {"compare_ptr_to_value", "41"}, {"compare_ptr_to_ptr", "44"},
    {"compare_var_to_value", "22"}, {"compare_var_to_var", "22"}, {"callnative", "4"},
    {"gotonative", "4"}, {"special", "2"}, {"specialvar", "22"}, {"waitstate"},
    // 40
    {"delay", "2"}, {"setflag", "2"}, {"clearflag", "2"}, {"checkflag", "2"}, {"initclock", "22"},
    {"dotimebasedevents"}, {"gettime"}, {"playse", "2"}, {"waitse"}, {"playfanfare", "2"},
    // 50
    {"waitfanfare"}, {"playbgm", "21"}, {"savebgm", "2"}, {"fadedefaultbgm"}, {"fadenewbgm", "2"},
    {"fadeoutbgm", "1"}, {"fadeinbgm", "1"}, {"warp", "11122"}, {"warpsilent", "11122"},
    {"warpdoor", "11122"},
    // 60
    {"warphole", "11"}, {"warpteleport", "11122"}, {"setwarp", "11122"},
    {"setdynamicwarp", "11122"}, {"setdivewarp", "11122"}, {"setholewarp", "11122"},
    {"getplayerxy", "22"}, {"getpartysize"}, {"additem", "22"}, {"removeitem", "22"},
    // 70
    {"checkitemspace", "22"}, {"checkitem", "22"}, {"checkitemtype", "2"}, {"addpcitem", "22"},
    {"checkpcitem", "22"}, {"adddecoration", "2"}, {"removedecoration", "2"}, {"checkdecor", "2"},
    {"checkdecorspace", "2"}, {"applymovement", "24"},
    // 80
    {"applymovementat", "2411"}, {"waitmovement", "2"}, {"waitmovementat", "211"},
    {"removeobject", "2"}, {"removeobjectat", "211"}, {"addobject", "2"}, {"addobjectat", "211"},
    {"setobjectxy", "222"}, {"showobjectat", "211"}, {"hideobjectat", "211"},
    // 90
    {"faceplayer"}, {"turnobject", "21"}, {"trainerbattle"}, {"dotrainerbattle"},
    {"gotopostbattlescript"}, {"gotobeatenscript"}, {"checktrainerflag", "2"},
    {"settrainerflag", "2"}, {"cleartrainerflag", "2"}, {"setobjectxyperm", "222"},
    // 100
    {"copyobjectxytoperm", "2"}, {"setobjectmovementtype", "21"}, {"waitmessage"},
    {"message", "4"}, {"closemessage"}, {"lockall"}, {"lock"}, {"releaseall"}, {"release"},
    {"waitbuttonpress"},
    // 110
    {"yesnobox", "11"}, {"multichoice", "1111"}, {"multichoicedefault", "11111"},
    {"multichoicegrid", "11111"}, {"drawbox"}, {"erasebox", "1111"}, {"drawboxtext", "1111"},
    {"showmonpic", "211"}, {"hidemonpic"}, {"showcontestpainting", "1"},
    // 120
    {"braillemessage", "4"}, {"givemon", "212441"}, {"giveegg", "2"}, {"setmonmove", "112"},
    {"checkpartymove", "2"}, {"bufferspeciesname", "12"}, {"bufferleadmonspeciesname", "1"},
    {"bufferpartymonnick", "12"}, {"bufferitemname", "12"}, {"bufferdecorationname", "12"},
    // 130
    {"buffermovename", "12"}, {"buffernumberstring", "12"}, {"bufferstdstring", "12"},
    {"bufferstring", "14"}, {"vellmart", "4"}, {"vellmartdecoration", "4"},
    {"vellmartdecoration2", "4"}, {"playslotmachine", "2"}, {"setberrytree", "111"},
    {"choosecontestmon"},
    // 140
    {"startcontest"}, {"showcontestresults"}, {"contestlinktransfer"}, {"random", "2"},
    {"addmoney", "41"}, {"removemoney", "41"}, {"checkmoney", "41"}, {"showmoneybox", "111"},
    {"hidemoneybox"}, {"updatemoneybox", "111"},
    // 150
    {"getvellnewsactive", "2"}, {"fadescreen", "1"}, {"fadescreenspeed", "11"},
    {"setflashlevel", "2"}, {"animateflash", "1"}, {"messageautoscroll", "4"},
    {"dofieldeffect", "2"}, {"setfieldeffectargument", "12"}, {"waitfieldeffect", "2"},
    {"setrespawn", "2"},
    // 160
    {"checkplayergender"}, {"playmoncry", "22"}, {"setmetatile", "2222"}, {"resetweather"},
    {"setweather", "2"}, {"doweather"}, {"setstepcallback", "1"}, {"setmaplayoutindex", "2"},
    {"setobjectsubpriority", "2111"}, {"resetobjectsubpriority", "211"},
    // 170
    {"createvobject", "112211"}, {"turnvobject", "11"}, {"opendoor", "22"}, {"closedoor", "22"},
    {"waitdooranim"}, {"setdooropen", "22"}, {"setdoorclosed", "22"}, {"addelevmenuitem", "1222"},
    {"showelevmenu"}, {"checkcoins", "2"},
    // 180
    {"addcoins", "2"}, {"removecoins", "2"}, {"setwildbattle", "212"}, {"dowildbattle"},
    {"setvaddress", "4"}, {"vgoto", "4"}, {"vcall", "4"}, {"vgoto_if", "14"}, {"vcall_if", "14"},
    {"vmessage", "4"},
    // 190
    {"vbuffermessage", "4"}, {"vbufferstring", "14"}, {"showcoinsbox", "11"},
    {"hidecoinsbox", "11"}, {"updatecoinsbox", "11"}, {"incrementgamestat", "1"},
    {"setescapewarp", "11122"}, {"waitmoncry"}, {"bufferboxname", "12"}, {"nop1"},
    // 200
    {"nop1"}, {"nop1"}, {"nop1"}, {"nop1"}, {"nop1"}, {"setmodernfatefulencounter", "2"},
    {"checkmodernfatefulencounter", "2"}, {"trywondercardscript"}, {"nop1"},
    {"warpspinenter", "11122"},
    // 210
    {"setmonmetlocation", "21"}, {"moverotatingtileobjects", "2"}, {"turnrotatingtileobjects"},
    {"initrotatingtilepuzzle", "2"}, {"freerotatingtilepuzzle"}, {"warpbrakkelgym", "11122"},
    {"selectapproachingtrainer"}, {"lockfortrainer"}, {"closebraillemessage"},
    {"messageinstant", "4"},
    // 220
    {"fadescreenswapbuffers", "1"}, {"buffertrainerclassname", "12"}, {"buffertrainername", "12"},
    {"vellnavcall", "4"}, {"warpwhitefade", "11122"}, {"buffercontestname", "12"},
    {"bufferitemnameplural", "122"},
};

// Name and widths are replaced together. Widths left out mean no operands, not those of the base
// table, so a mere change of name must repeat them, as opcode 17 does with "14".
struct Replacement {
    int opcode;
    Command command;
};
// Only opcodes 114 and 148 change in length here: drawbox takes four bytes of operands instead of
// none, and hidemoneybox two. The rest keep the base widths under another name.
constexpr Replacement FP_COMMANDS[] = {
    {12, {"gotoram"}}, {13, {"killscript"}}, {17, {"writebytetoaddr", "14"}},
    {18, {"loadbytefromaddr", "14"}}, {29, {"compare_local_to_addr", "14"}},
    {30, {"compare_addr_to_local", "41"}}, {31, {"compare_addr_to_value", "41"}},
    {32, {"compare_addr_to_addr", "44"}}, {80, {"applymovement_at", "2411"}},
    {82, {"waitmovement_at", "211"}}, {84, {"removeobject_at", "211"}},
    {86, {"addobject_at", "211"}}, {93, {"trainerbattlebegin"}},
    {100, {"moveobjectoffscreen", "2"}}, {114, {"drawbox", "1111"}},
    {119, {"showcontestwinner", "1"}}, {148, {"hidemoneybox", "11"}},
    {150, {"getpricereduction", "2"}}, {153, {"setflashradius", "2"}},
    {168, {"setobjectpriority", "2111"}}, {169, {"resetobjectpriority", "211"}},
    {190, {"vloadptr", "4"}},
};
// Several of these change the length: initclock takes one byte with its opcode here, but five in
// the base table. Opcodes 199 to 204 fill entries that are nop1 there, and 212 holds
// bufferitemnameplural, which the base table has at 226.
constexpr Replacement HAWE_COMMANDS[] = {
    {44, {"initclock"}}, {116, {"drawboxtext"}}, {138, {"setberrytree"}},
    {150, {"getvellnewsactive"}}, {177, {"addelevmenuitem"}}, {199, {"textcolor", "1"}},
    {200, {"loadhelp", "4"}}, {201, {"unloadhelp"}}, {202, {"signmsg"}}, {203, {"normalmsg"}},
    {204, {"comparestat", "14"}}, {205, {"setmonmodernfatefulencounter", "2"}},
    {206, {"checkmonmodernfatefulencounter", "2"}}, {208, {"setworldmapflag", "2"}},
    {211, {"getbraillestringwidth", "4"}}, {212, {"bufferitemnameplural", "122"}},
};

// Indexed by mode, from 0 to 12. The leading 1 is the mode byte itself, so a reader that has
// already passed it must not count it again. Mode 0 adds up to 13 bytes after the opcode, mode 6
// to 21. Equal widths do not mean equal roles: modes 1 and 4 are both "122444", but only mode 1 is
// among CONTINUATION_MODES.
constexpr std::string_view TRAINER_WIDTHS[] = {
    "12244", "122444", "122444",  "1224",  "122444", "12244", "1224444",
    "122444", "1224444", "12244", "12244", "12244",  "12244",
};
// clang-format on

struct Group {
    // Counts, not highest numbers: 198 commands are opcodes 0 to 197, and 9 modes are 0 to 8.
    std::size_t commands, trainer_modes;
    std::span<const Replacement> replacements;
};

constexpr Group group_of(Gen3Group group) {
    switch (group) {
        case Gen3Group::FP:
            return {198, 9, FP_COMMANDS};
        case Gen3Group::HAWE:
            return {213, 10, HAWE_COMMANDS};
        case Gen3Group::THESSOL:
            break;
    }
    // The full tables with nothing laid over them. These sizes follow the arrays, so an entry
    // appended to COMMANDS reaches this group alone; the fixed counts above keep it out of the
    // other two.
    return {std::size(COMMANDS), std::size(TRAINER_WIDTHS), {}};
}

} // namespace

// Each call builds a new vector, so a caller that decodes many instructions does well to keep it.
// The names and widths in it are views of string literals and outlive it.
std::vector<Command> commands_of(Gen3Group edition) {
    const Group group = group_of(edition);
    std::vector<Command> commands(COMMANDS, COMMANDS + group.commands);
    for (const Replacement& replacement : group.replacements) {
        // The opcode must lie below the group's command count, since the table is already cut to
        // it. The highest are 190 of 198 entries for FP and 212 of 213 for HAWE.
        commands[static_cast<std::size_t>(replacement.opcode)] = replacement.command;
    }
    return commands;
}

// An empty result means an unknown mode, not a lack of operands: each known mode has at least its
// own byte.
std::string_view trainer_widths(Gen3Group edition, int mode) {
    // The group's count decides, not the length of the table: mode 9 has a row, yet it is unknown
    // to FP and known to HAWE. The check must come before the cast, which would turn -1 into a
    // huge index.
    return fits(mode, 1, group_of(edition).trainer_modes)
               ? TRAINER_WIDTHS[static_cast<std::size_t>(mode)]
               : std::string_view();
}

} // namespace tavrel::Gen3Script
