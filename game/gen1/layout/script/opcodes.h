#pragma once

#include <array>

#include "game/gen1/layout/rows.h"

/// The handheld's machine code, as far as the first generation's map scripts use it, and the shapes
/// by which some of its routines are recognised.
///
/// d8 and d16 stand for a value behind the instruction, a16 for an address, a8 for an address in
/// the last page of memory, r8 for a signed distance from the next instruction.
namespace tavrel::Gen1Layout {

inline constexpr int SCRIPT_LD_BC = 0x01;     ///< LD BC,d16
inline constexpr int SCRIPT_DEC_B = 0x05;     ///< DEC B
inline constexpr int SCRIPT_LD_B = 0x06;      ///< LD B,d8
inline constexpr int SCRIPT_LD_C = 0x0E;      ///< LD C,d8
inline constexpr int SCRIPT_RRCA = 0x0F;      ///< RRCA
inline constexpr int SCRIPT_LD_DE = 0x11;     ///< LD DE,d16
inline constexpr int SCRIPT_INC_DE = 0x13;    ///< INC DE
inline constexpr int SCRIPT_LD_D = 0x16;      ///< LD D,d8
inline constexpr int SCRIPT_JR = 0x18;        ///< JR r8
inline constexpr int SCRIPT_ADD_HL_DE = 0x19; ///< ADD HL,DE
inline constexpr int SCRIPT_LD_E = 0x1E;      ///< LD E,d8
inline constexpr int SCRIPT_JR_NZ = 0x20;     ///< JR NZ,r8
inline constexpr int SCRIPT_LD_HL = 0x21;     ///< LD HL,d16
inline constexpr int SCRIPT_LD_HLI_A = 0x22;  ///< LD (HL+),A
inline constexpr int SCRIPT_INC_HL = 0x23;    ///< INC HL
inline constexpr int SCRIPT_INC_H = 0x24;     ///< INC H
inline constexpr int SCRIPT_LD_A_HLI = 0x2A;  ///< LD A,(HL+)
inline constexpr int SCRIPT_DEC_L = 0x2D;     ///< DEC L
inline constexpr int SCRIPT_DEC_HL = 0x35;    ///< DEC (HL), the byte there
inline constexpr int SCRIPT_LD_HL_N = 0x36;   ///< LD (HL),d8
inline constexpr int SCRIPT_JR_CARRY = 0x38;  ///< JR C,r8
inline constexpr int SCRIPT_INC_A = 0x3C;     ///< INC A
inline constexpr int SCRIPT_DEC_A = 0x3D;     ///< DEC A
inline constexpr int SCRIPT_LD_A = 0x3E;      ///< LD A,d8
inline constexpr int SCRIPT_LD_B_L = 0x45;    ///< LD B,L
inline constexpr int SCRIPT_LD_B_A = 0x47;    ///< LD B,A
inline constexpr int SCRIPT_LD_C_A = 0x4F;    ///< LD C,A
inline constexpr int SCRIPT_LD_D_H = 0x54;    ///< LD D,H
inline constexpr int SCRIPT_LD_D_A = 0x57;    ///< LD D,A
inline constexpr int SCRIPT_LD_E_L = 0x5D;    ///< LD E,L
inline constexpr int SCRIPT_LD_E_A = 0x5F;    ///< LD E,A
inline constexpr int SCRIPT_LD_H_D = 0x62;    ///< LD H,D
inline constexpr int SCRIPT_LD_H_HL = 0x66;   ///< LD H,(HL)
inline constexpr int SCRIPT_LD_L_E = 0x6B;    ///< LD L,E
inline constexpr int SCRIPT_LD_L_A = 0x6F;    ///< LD L,A
inline constexpr int SCRIPT_LD_HL_A = 0x77;   ///< LD (HL),A
inline constexpr int SCRIPT_LD_A_B = 0x78;    ///< LD A,B
inline constexpr int SCRIPT_LD_A_C = 0x79;    ///< LD A,C
inline constexpr int SCRIPT_LD_A_H = 0x7C;    ///< LD A,H
inline constexpr int SCRIPT_LD_A_L = 0x7D;    ///< LD A,L
inline constexpr int SCRIPT_LD_A_HL = 0x7E;   ///< LD A,(HL)
inline constexpr int SCRIPT_ADD_B = 0x80;     ///< ADD A,B
inline constexpr int SCRIPT_ADD_A = 0x87;     ///< ADD A,A
inline constexpr int SCRIPT_ADC_B = 0x88;     ///< ADC A,B
inline constexpr int SCRIPT_AND_B = 0xA0;     ///< AND B
inline constexpr int SCRIPT_AND_A = 0xA7;     ///< AND A
inline constexpr int SCRIPT_XOR_A = 0xAF;     ///< XOR A
inline constexpr int SCRIPT_CP_B = 0xB8;      ///< CP B
inline constexpr int SCRIPT_CP_C = 0xB9;      ///< CP C
inline constexpr int SCRIPT_POP_BC = 0xC1;    ///< POP BC
inline constexpr int SCRIPT_JP = 0xC3;        ///< JP a16
inline constexpr int SCRIPT_PUSH_BC = 0xC5;   ///< PUSH BC
inline constexpr int SCRIPT_ADD_N = 0xC6;     ///< ADD A,d8
inline constexpr int SCRIPT_RET = 0xC9;       ///< RET
inline constexpr int SCRIPT_PREFIX = 0xCB;    ///< prefix of the bit, rotate and shift instructions
inline constexpr int SCRIPT_CALL = 0xCD;      ///< CALL a16
inline constexpr int SCRIPT_SUB_N = 0xD6;     ///< SUB d8
inline constexpr int SCRIPT_LDH_MEM_A = 0xE0; ///< LDH (a8),A
inline constexpr int SCRIPT_POP_HL = 0xE1;    ///< POP HL
inline constexpr int SCRIPT_PUSH_HL = 0xE5;   ///< PUSH HL
inline constexpr int SCRIPT_AND_N = 0xE6;     ///< AND d8
inline constexpr int SCRIPT_LD_MEM_A = 0xEA;  ///< LD (a16),A
inline constexpr int SCRIPT_LDH_A_MEM = 0xF0; ///< LDH A,(a8)
inline constexpr int SCRIPT_POP_AF = 0xF1;    ///< POP AF
inline constexpr int SCRIPT_PUSH_AF = 0xF5;   ///< PUSH AF
inline constexpr int SCRIPT_OR_N = 0xF6;      ///< OR d8
inline constexpr int SCRIPT_LD_A_MEM = 0xFA;  ///< LD A,(a16)
inline constexpr int SCRIPT_CP_N = 0xFE;      ///< CP d8

/// Behind the prefix: these two, and instructions on single bits. Those hold the bit in bits 3 to 5
/// and what they work on in bits 0 to 2.
inline constexpr int SCRIPT_SWAP_A = 0x37;
inline constexpr int SCRIPT_SRL_A = 0x3F;
inline constexpr int SCRIPT_PREFIX_BLOCK = 64; ///< codes of each of the three
inline constexpr int SCRIPT_BIT_BASE = 64;
inline constexpr int SCRIPT_RES_BASE = 128;
inline constexpr int SCRIPT_SET_BASE = 192;
inline constexpr int SCRIPT_OPERAND_HL = 6; ///< the byte that HL addresses
inline constexpr int SCRIPT_OPERAND_A = 7;
inline constexpr int SCRIPT_HIGH_BIT = 7; ///< the one that ADD A,A tests

// The importer's names for what it looks for in a few short routines
inline constexpr int OPCODE_LD_BC = SCRIPT_LD_BC;
inline constexpr int OPCODE_LD_A_FAR = SCRIPT_LD_A_MEM;
inline constexpr int OPCODE_CB_PREFIX = SCRIPT_PREFIX;
inline constexpr int OPCODE_BIT_A = SCRIPT_BIT_BASE + SCRIPT_OPERAND_A; ///< each further bit adds 8

/// Bytes of an instruction with an operand; the others have one.
inline constexpr int SCRIPT_SHORT_SIZE = 2;
inline constexpr int SCRIPT_LONG_SIZE = 3;

/// A text that opens with this byte goes on as code.
inline constexpr int TEXT_ASM = 8;

/// Instructions that act only sometimes. Two bits hold their condition: the flag, and whether it has
/// to be set.
inline constexpr int SCRIPT_JR_IF = 0x20;
inline constexpr int SCRIPT_RET_IF = 0xC0;
inline constexpr int SCRIPT_JP_IF = 0xC2;
inline constexpr int SCRIPT_CALL_IF = 0xC4;
inline constexpr std::array SCRIPT_CONDITIONALS = {SCRIPT_JR_IF, SCRIPT_RET_IF, SCRIPT_JP_IF,
                                                   SCRIPT_CALL_IF};
inline constexpr int SCRIPT_IF_SET = 0x08;
inline constexpr int SCRIPT_IF_CARRY = 0x10; ///< else zero

/// Memory: what lies below the ceiling is the cartridge.
inline constexpr int SCRIPT_CEILING = 0x8000;
inline constexpr int SCRIPT_WRAM_BASE = 0xC000;
inline constexpr int SCRIPT_HRAM_BASE = 0xFF00;

/// A map's script: addresses for its states, up to the first that can be none.
inline constexpr int MAP_SCRIPT_STATES = 32;
inline constexpr int SCRIPT_LOWEST = 0x0100;
inline constexpr int SCRIPT_CALL_DEPTH = 3; ///< calls that may be open at once

/// Lists of coordinates: y, x. Longer rows end the same way.
inline constexpr int MAP_COORD_SIZE = 2;
inline constexpr int MAP_COORD_END = 255;

/// LD D,0; LD E,A; ADD HL,DE; LD A,(HL): an entry of a list.
inline constexpr std::array SCRIPT_FILTERED_INDEX = {0x16, 0x00, 0x5F, 0x19, 0x7E};

/// Items that a routine picks from the bag, and how far it is read to find out where they are
/// printed.
inline constexpr int FILTERED_BAG_MAX = 4;
inline constexpr int FILTER_PRINT_SCAN = 32;

/// How far a routine is read that looks for an item in the bag.
inline constexpr int BAG_SCAN_SIZE = 40;

/// Tables of paths: y, x, address of a list (2); for a path of the object that was talked to, four
/// rows each.
inline constexpr int ARROW_ROW_SIZE = 4;
inline constexpr int ARROW_TILE_MAX = 64;
inline constexpr int OBJECT_COORD_ROWS = 4;

/// A gym's script names its city and its leader: LD HL, LD DE, then one of these.
inline constexpr int GYM_NAME_SEARCH = 64; ///< offsets that are tried
inline constexpr std::array GYM_NAME_TAILS = {SCRIPT_JP, SCRIPT_CALL};
inline constexpr int GYM_CITY_LENGTH = 17;
inline constexpr int GYM_LEADER_LENGTH = 11;

/// The badge guards' script is read by lengths alone, as long as it holds these instructions.
inline constexpr int ROUTE23_SCAN = 48;
inline constexpr Keyed<int> ROUTE23_OPCODE_SIZES[] = {
    {33, 3},  {250, 3}, {71, 1},  {30, 2},  {14, 2}, {42, 1},  {254, 2},
    {200, 1}, {28, 1},  {13, 1},  {184, 1}, {32, 2}, {208, 1}, {123, 1},
    {224, 2}, {121, 1}, {234, 3}, {6, 2},   {62, 2}, {205, 3},
};

/// So are the routines that start a song in their own way; instructions not listed have one byte.
inline constexpr int ALTERNATE_MUSIC_STEP_CAP = 24;
inline constexpr Keyed<int> ALTERNATE_MUSIC_OPCODE_SIZES[] = {
    {14, 2}, {62, 2}, {17, 3}, {33, 3}, {234, 3}, {205, 3}, {123, 1}, {34, 1}, {122, 1},
};

} // namespace tavrel::Gen1Layout
