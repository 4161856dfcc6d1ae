#pragma once

#include <span>
#include <string>
#include <vector>

#include "game/rom/rom_file.h"

namespace tavrel {

/// Where a block of a cartridge may lie.
///
/// Without a word it lies in any bank but the first: the processor sees that one all the time, and
/// what its tables point to cannot be told from other banks.
struct Place {
    std::vector<int> banks = {}; ///< any of these; empty: any but the first
    int offset = -1;             ///< exactly here in the dump
    std::string behind = {};     ///< right behind the end of this block...
    int gap = 0;                 ///< ...or so many bytes further on
    std::string beside = {};     ///< somewhere in the bank of this block

    static Place anywhere() { return {}; }
    static Place in_bank(int bank) { return {.banks = {bank}}; }
    static Place in_banks(std::vector<int> banks) { return {.banks = std::move(banks)}; }
    static Place at(int offset) { return {.offset = offset}; }
    static Place at(BankedAddress address) { return at(RomFile::linear(address)); }
    static Place right_behind(std::string block, int gap = 0) {
        return {.behind = std::move(block), .gap = gap};
    }
    static Place in_bank_of(std::string block) { return {.beside = std::move(block)}; }
};

struct PlannedBlock {
    std::string name;
    int size = 0;
    Place where;
    int offset = -1; ///< set by plan_cartridge(); stays -1 where a problem tells why
};

/// Finds a place for every block, those first that are hardest to please, so that the order in
/// which blocks were made hardly matters and the same blocks always lie the same way. The last
/// `kept_free` bytes stay empty. Returns a sentence for each block or family that did not fit.
std::vector<std::string> plan_cartridge(std::span<PlannedBlock> blocks, int dump_size,
                                        int kept_free);

/// The same for a cartridge without banks: blocks that insist on a place get it, and all others lie
/// behind the last of those, at multiples of four.
std::vector<std::string> plan_wide_cartridge(std::span<PlannedBlock> blocks, int dump_size,
                                             int kept_free);

} // namespace tavrel
