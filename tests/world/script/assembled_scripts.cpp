/*
 * Turns script source in plain lines into cartridge content. The lines are assembled into one
 * block, whose fixups are then filled in as though it began at 0x4000 of SCRIPT_BANK. Every label
 * goes to the builder as script, text and movement alike, and menus are gathered by a search over
 * the same bytes. The answer maps each name to its address, which is how tests find a script
 * again.
 */
#include "tests/world/script/assembled_scripts.h"

#include <gtest/gtest.h>

#include "cartridge_kit/script/script_assembler.h"
#include "game/gen2/importer/world/menu_reader.h"

namespace tavrel {

namespace {

constexpr int BASE = 0x4000;
constexpr std::string_view FILE_NAME = "bench";

/// The block as it stands at the start of its bank.
Bytes placed(const KitBlock& block) {
    Bytes bytes = block.bytes;
    for (const KitBlock::Fixup& fixup : block.fixups) {
        if (fixup.part == KitBlock::Part::BANK) {
            bytes[fixup.at] = SCRIPT_BANK;
            continue;
        }
        const auto label = block.labels.find(fixup.label);
        EXPECT_NE(label, block.labels.end()) << fixup.label;
        const std::size_t address =
            label == block.labels.end() ? 0 : BASE + label->second + fixup.distance;
        // The low byte comes first: a label 0x123 bytes into the block, without distance, is
        // written as 0x23, 0x41.
        bytes[fixup.at] = static_cast<std::uint8_t>(address);
        bytes[fixup.at + 1] = static_cast<std::uint8_t>(address >> 8);
    }
    return bytes;
}

} // namespace

std::map<std::string, int, std::less<>> add_scripts(TestGameBuilder& cartridge,
                                                    std::string_view source,
                                                    std::string_view edition) {
    constexpr int FIRST_EVENT = 100;
    const std::vector<SourceLine> lines = read_lines(source);
    ScriptNames names(FIRST_EVENT);
    declare_events(lines, names);
    const AssembledScripts assembled = assemble_scripts(
        std::string(FILE_NAME), lines, names,
        edition == "quenloe" ? ScriptNumbering::QUENLOE : ScriptNumbering::FIRST_TWO);
    EXPECT_TRUE(assembled.ok) << assembled.message;

    // Whatever has a name may be asked for as a script, a text or a movement. Menus are found by
    // walking the scripts, as an import does.
    const Bytes bytes = placed(assembled.block);
    // Banks 0 to SCRIPT_BANK, with the block in the last; it has to fit into that one bank.
    Bytes dump((SCRIPT_BANK + 1) * RomFile::BANK_SIZE);
    std::ranges::copy(bytes, dump.end() - RomFile::BANK_SIZE);
    Gen2Import::MenuCollector menus(RomFile::from_bytes(std::move(dump), std::string(edition)));
    std::map<std::string, int, std::less<>> addresses;
    for (const auto& [label, at] : assembled.block.labels) {
        const int place = BASE + static_cast<int>(at);
        // Runs to the end of the block and not to the next label, because a script may carry on
        // past one.
        const Bytes rest(bytes.begin() + static_cast<std::ptrdiff_t>(at), bytes.end());
        // Skips the block's name and one separator, 5 + 1 characters.
        addresses[label.substr(FILE_NAME.size() + 1)] = place;
        cartridge.script(SCRIPT_BANK, place, rest)
            .text(SCRIPT_BANK, place, rest)
            .movement(SCRIPT_BANK, place, rest);
        menus.search(rest, SCRIPT_BANK);
    }
    cartridge.section(RomCache::WORLD_MENUS, menus.section());
    return addresses;
}

} // namespace tavrel
