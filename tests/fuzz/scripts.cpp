/*
 * Reads any bytes as world scripts, queue entries, tables, movements and a battle animation, and
 * demands that the results stay within their limits. The world script part runs once for each of
 * two games, first over the bare bytes and then through collect(), which places them in a
 * cartridge and follows their references as an import does.
 */
#include "game/gen2/importer/world/menu_reader.h"
#include "game/gen2/importer/world/reference_collector.h"
#include "game/gen2/script/battle_anim_script.h"
#include "game/gen2/script/movement.h"
#include "game/gen2/script/world_script.h"
#include "tests/fuzz/fuzz.h"

namespace tavrel {

std::vector<Bytes> fuzz_seeds() {
    return {
        {0x06, 0x02, 0x00, 0x40, 0x2D, 0x07, 0x05, 0x00, 0x00, 0x22, 0x00, 0x01, 0x02, 0x03, 0x91},
        {0x01, 0x03, 0x01, 0x02, 0x05, 0xFF, 0x0C, 0x46, 0x09, 0x47},
        // A script that names itself, a text, a movement, a queue and a menu.
        {0x00, 0x00, 0x40, 0x4C, 0x14, 0x40, 0x68, 0x00, 0x18, 0x40, 0x7C, 0x1A,
         0x40, 0x4F, 0x1F, 0x40, 0x58, 0x90, 0x00, 0x00, 0x16, 0x00, 0x40, 0x01,
         0x0C, 0x47, 0x02, 0x1F, 0x40, 0x00, 0x00, 0x03, 0x04, 0x00, 0x40, 0xFF},
        {0xF9, 0x03, 0xFD, 0x02, 0x02, 0x40, 0xDB, 0x05, 0xFE, 0x0D, 0x40, 0xEF, 0x00, 0x40, 0xFF}};
}

} // namespace tavrel

using namespace tavrel;

namespace {

/// Follows a script as an import does, in a cartridge that holds nothing else.
void collect(ByteView script, const char* id) {
    // Bank 1 is seen at 0x4000, so the script's first byte, at BANK_SIZE in the dump, has the
    // address {1, 0x4000}. What does not fit in the bank is cut off.
    Bytes dump(2 * RomFile::BANK_SIZE);
    std::ranges::copy(script.first(std::min<std::size_t>(script.size(), RomFile::BANK_SIZE)),
                      dump.begin() + RomFile::BANK_SIZE);
    const RomFile rom = RomFile::from_bytes(std::move(dump), id);
    Gen2Import::WorldPayloads found;
    Gen2Import::ReferenceCollector collector(rom, found);
    // The data starts one byte into the script, so the same bytes are read both as data and as
    // commands.
    collector.add_data({1, 0x4001});
    collector.add_script({1, 0x4000});
    collector.command_queues();
    Gen2Import::MenuCollector menus(rom);
    // The menus are searched in the scripts that the collector has put into `found`, so this has
    // to follow the calls above.
    for (const auto& [place, bytes] : found.scripts.entries()) {
        demand(!bytes.empty());
        menus.search(bytes, 1);
    }
    menus.section();
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    const ByteView input{data, size};
    for (const bool quenloe : {true, false}) {
        const ScriptReferences found = Gen2WorldScript::scan_references(input, 1, quenloe);
        // References cannot outnumber the bytes they were read from.
        demand(found.length <= size && found.scripts.size() + found.texts.size() <= size);
        // Commands are read from each of the first 64 offsets, so also from the middle of another
        // command.
        for (std::size_t at = 0; at < std::min<std::size_t>(size, 64); ++at) {
            const ScriptCommand command =
                Gen2WorldScript::command_at(input, static_cast<std::int64_t>(at), quenloe);
            // A sound command takes at least one byte and ends within the input: at offset 3 with
            // width 2, the size must be 5 or more.
            demand(!command.ok ||
                   (command.width > 0 && at + static_cast<std::size_t>(command.width) <= size));
            command.to_record();
        }
        collect(input, quenloe ? "quenloe" : "belvan");
    }
    Gen2WorldScript::decode_command_queue_entry(input);
    demand(Gen2WorldScript::decode_stone_table(input).rows.size() <= 16);
    demand(Gen2WorldScript::decode_elevator_floors(input).floors.size() <= 16);
    demand(Gen2WorldMovement::decode(input).commands.size() <= 128);

    Gen2BattleAnimScript animation(input, 0x4000, 0x4000, 3, {0, 1});
    // An animation of any content may loop for ever, so it gets 50 frames at most.
    for (int frame = 0; frame < 50 && !animation.finished(); ++frame) {
        animation.advance_frame();
    }
    return 0;
}
