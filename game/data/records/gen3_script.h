#pragma once

#include <array>
#include <cstdint>
#include <string_view>

#include "game/core/bytes.h"

namespace tavrel {

/// The commands of the third generation's scripts that its field carries out. The editions number
/// them differently, so they are told apart by their names.
enum class Gen3Command : std::uint8_t {
    OTHER, ///< any other, which stops a script

    NOP,
    END,
    RETURN,
    CALL,
    GOTO,
    CALL_IF,
    GOTO_IF,
    CALLSTD,
    GOTOSTD,
    CALLSTD_IF,
    GOTOSTD_IF,
    DELAY,
    WAITSTATE,

    SETFLAG,
    CLEARFLAG,
    CHECKFLAG,
    INCREMENTGAMESTAT,
    RANDOM,
    SETVAR,
    ADDVAR,
    SUBVAR,
    COPYVAR,
    SETORCOPYVAR,
    COMPARE_VAR_TO_VALUE,
    COMPARE_VAR_TO_VAR,
    LOADWORD,
    LOADBYTE,
    COPYLOCAL,
    COMPARE_LOCAL_TO_LOCAL,
    COMPARE_LOCAL_TO_VALUE,

    MESSAGE,
    MESSAGEAUTOSCROLL,
    MESSAGEINSTANT,
    VELLNAVCALL,
    WAITMESSAGE,
    CLOSEMESSAGE,
    WAITBUTTONPRESS,
    LOCK,
    LOCKALL,
    RELEASE,
    RELEASEALL,

    FACEPLAYER,
    TURNOBJECT,
    APPLYMOVEMENT,
    APPLYMOVEMENTAT,
    WAITMOVEMENT,
    WAITMOVEMENTAT,
    REMOVEOBJECT,
    REMOVEOBJECTAT,
    ADDOBJECT,
    ADDOBJECTAT,
    SETOBJECTXY,
    SETOBJECTXYPERM,
    COPYOBJECTXYTOPERM,
    SHOWOBJECTAT,
    HIDEOBJECTAT,
    SETOBJECTMOVEMENTTYPE,
    SETMETATILE,
    GETPLAYERXY,

    SETWARP,
    SETDYNAMICWARP,
    SETDIVEWARP,
    SETHOLEWARP,
    SETESCAPEWARP,

    WARP, ///< this and all that follow leave the map
    WARPSILENT,
    WARPDOOR,
    WARPHOLE,
    WARPTELEPORT,
    WARPBRAKKELGYM,
    WARPSPINENTER,
    WARPWHITEFADE
};

/// OTHER for a name that the field does not know. Some editions write "at" apart.
Gen3Command gen3_command(std::string_view name);

/// "warpdoor" and so on; empty for OTHER.
std::string_view name_of(Gen3Command command);

constexpr bool is_warp(Gen3Command command) {
    return command >= Gen3Command::WARP;
}

/// An instruction by its place in the cartridge.
struct Gen3Instruction {
    int offset = -1, next = -1;
    Gen3Command command = Gen3Command::OTHER;
    std::uint8_t operand_count = 0;
    std::array<std::uint32_t, 7> operands{}; ///< those that it lacks are 0
    ByteView bytes;                          ///< the command's number first
};

} // namespace tavrel
