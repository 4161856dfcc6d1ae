/*
 * Turns script source written in a test into the records a cartridge would have after an import.
 * add_scripts reads the lines, assembles them into one block, fixes the block's addresses for the
 * start of a bank, and files the bytes behind every label as script, text and movement alike, with
 * the menus found on the way. The other two functions read those records back from the cartridge,
 * so they come after add_scripts and take an address that it answered.
 */
#include "test_game/test_scripts.h"

#include <algorithm>
#include <stdexcept>

#include "cartridge_kit/script/script_assembler.h"
#include "game/gen2/importer/world/menu_reader.h"
#include "game/gen2/layout/world/maps.h"
#include "game/gen2/script/movement.h"
#include "game/gen2/script/world_script.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

constexpr int BASE = 0x4000;
constexpr std::string_view FILE_NAME = "test";

/// The block as it stands at the start of its bank.
Bytes placed(const KitBlock& block, int bank) {
    // Works on a copy, in which each fixup is a gap to fill. A bank takes one byte; an address
    // takes two, the low one first. A label 0x12 bytes into the block with a distance of 1 becomes
    // 0x4013, stored as 13 40. A label that the block lacks throws, so a misspelt name fails the
    // test at once.
    Bytes bytes = block.bytes;
    for (const KitBlock::Fixup& fixup : block.fixups) {
        if (fixup.part == KitBlock::Part::BANK) {
            bytes[fixup.at] = static_cast<std::uint8_t>(bank);
            continue;
        }
        const auto label = block.labels.find(fixup.label);
        if (label == block.labels.end()) {
            throw std::invalid_argument("A test's script names what is not there: " + fixup.label);
        }
        const std::size_t address = BASE + label->second + fixup.distance;
        bytes[fixup.at] = static_cast<std::uint8_t>(address);
        bytes[fixup.at + 1] = static_cast<std::uint8_t>(address >> 8);
    }
    return bytes;
}

} // namespace

std::map<std::string, int, std::less<>> add_scripts(TestGameBuilder& cartridge,
                                                    std::string_view source, int bank) {
    constexpr int FIRST_EVENT = 100;
    const bool third = cartridge.id() == RomRegistry::QUENLOE;
    const std::vector<SourceLine> lines = read_lines(source);
    ScriptNames names(FIRST_EVENT);
    declare_events(lines, names);
    AssembledScripts assembled =
        assemble_scripts(std::string(FILE_NAME), lines, names,
                         third ? ScriptNumbering::QUENLOE : ScriptNumbering::FIRST_TWO);
    if (!assembled.ok) {
        throw std::invalid_argument("A test's scripts: " + assembled.message);
    }
    // Joined before placed runs, because that looks up labels in this one block only.
    assembled.block.add(assembled.elsewhere);

    // Whatever has a name may be asked for as a script, a text or a movement, as long as a cache
    // keeps each. Menus are found by walking the scripts, as an import does.
    const Bytes bytes = placed(assembled.block, bank);
    // The image reaches just to the end of the bank and holds the block in its last BANK_SIZE
    // bytes, so that bank and address lead the menu collector to the same bytes as in a whole
    // cartridge.
    Bytes dump(static_cast<std::size_t>(RomFile::bank_end(bank)));
    std::ranges::copy(bytes, dump.end() - RomFile::BANK_SIZE);
    Gen2Import::MenuCollector menus(RomFile::from_bytes(std::move(dump), cartridge.id()));
    std::map<std::string, int, std::less<>> addresses;
    for (const auto& [label, at] : assembled.block.labels) {
        // Never reads past the block: of 30 bytes, a label at 20 gets 10, however many are asked
        // for.
        const auto rest = [&, at = at](std::size_t longest) {
            const auto start = bytes.begin() + static_cast<std::ptrdiff_t>(at);
            return Bytes(start,
                         start + static_cast<std::ptrdiff_t>(std::min(longest, bytes.size() - at)));
        };
        const int place = BASE + static_cast<int>(at);
        const Bytes script = rest(
            Gen2WorldScript::stored_script(ByteView(bytes).subspan(at), third).size());
        // The assembler puts the file name and one more character before each label; both are cut
        // off, so that tests ask for the bare name.
        addresses[label.substr(FILE_NAME.size() + 1)] = place;
        cartridge.script(bank, place, script)
            .text(bank, place, rest(Gen2WorldScript::MAX_TEXT_BYTES))
            .movement(bank, place, rest(Gen2WorldMovement::MAX_BYTES));
        menus.search(script, bank);
    }
    Record& known = cartridge.record(RomCache::WORLD_MENUS);
    for (const auto& [place, menu] : menus.section()) {
        known[place] = menu;
    }
    return addresses;
}

void add_standard_script(TestGameBuilder& cartridge, int number, int address, int bank) {
    cartridge.record(RomCache::WORLD_STANDARD_SCRIPTS)[std::to_string(number)] =
        Record{{"bank", bank},
               {"address", address},
               {"bytes", number_list(cartridge.code(RomCache::WORLD_SCRIPTS, bank, address))}};
}

TrainerEvent trainer_event(TestGameBuilder& cartridge, int address, int bank) {
    // The header is read in place: flag in bytes 0 and 1, group in 2, id in 3, then three text
    // addresses of two bytes each. They name no bank, so the texts must lie in the bank of the
    // header.
    const RomFile row = RomFile::from_bytes(cartridge.code(RomCache::WORLD_SCRIPTS, bank, address));
    return {.event_flag = row.u16le(0),
            .group = row.u8(2),
            .id = row.u8(3),
            .seen_text = {bank, row.u16le(4)},
            .win_text = {bank, row.u16le(6)},
            .loss_text = {bank, row.u16le(8)},
            .after_script = address + Gen2Layout::MAP_TRAINER_SIZE};
}

} // namespace tavrel
