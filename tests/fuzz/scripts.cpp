#include "game/import/script/battle_anim_script.h"
#include "game/import/script/movement.h"
#include "game/import/script/world_script.h"
#include "tests/fuzz/fuzz.h"

namespace tavrel {

std::vector<Bytes> fuzz_seeds() {
    return {
        {0x06, 0x02, 0x00, 0x40, 0x2D, 0x07, 0x05, 0x00, 0x00, 0x22, 0x00, 0x01, 0x02, 0x03, 0x91},
        {0x01, 0x03, 0x01, 0x02, 0x05, 0xFF, 0x0C, 0x46, 0x09, 0x47},
        {0xF9, 0x03, 0xFD, 0x02, 0x02, 0x40, 0xDB, 0x05, 0xFE, 0x0D, 0x40, 0xEF, 0x00, 0x40, 0xFF}};
}

} // namespace tavrel

using namespace tavrel;

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    const ByteView input{data, size};
    for (const bool quenloe : {true, false}) {
        const ScriptReferences found = Gen2WorldScript::scan_references(input, 1, quenloe);
        demand(found.scripts.size() + found.texts.size() <= 2 * Gen2WorldScript::MAX_COMMANDS);
        for (std::size_t at = 0; at < std::min<std::size_t>(size, 64); ++at) {
            const ScriptCommand command =
                Gen2WorldScript::command_at(input, static_cast<std::int64_t>(at), quenloe);
            demand(!command.ok ||
                   (command.width > 0 && at + static_cast<std::size_t>(command.width) <= size));
            command.to_record();
        }
    }
    Gen2WorldScript::decode_command_queue_entry(input);
    demand(Gen2WorldScript::decode_stone_table(input).rows.size() <= 16);
    demand(Gen2WorldScript::decode_elevator_floors(input).floors.size() <= 16);
    demand(Gen2WorldMovement::decode(input).commands.size() <= 128);

    Gen2BattleAnimScript animation(input, 0x4000, 0x4000, 3, {0, 1});
    for (int frame = 0; frame < 50 && !animation.finished(); ++frame) {
        animation.advance_frame();
    }
    return 0;
}
