#include "game/core/json.h"
#include "game/core/json_text.h"
#include "game/core/text.h"
#include "game/gen3/codecs/gen3_text.h"
#include "game/gen3/codecs/vka_lz.h"
#include "game/gen3/codecs/vka_tiles.h"
#include "game/gen3/importer/world/event_reader.h"
#include "game/gen3/importer/world/script_reader.h"
#include "game/gen3/layout/layout_fields.h"
#include "game/import/cache/rom_cache.h"
#include "game/rom/rom_registry.h"
#include "tests/fuzz/fuzz.h"

namespace tavrel {

std::vector<Bytes> fuzz_seeds() {
    return {{0x10, 0x20, 0, 0, 0x1A, 1, 2, 3, 0xF0, 0, 4, 0x30, 3, 5, 0x10, 7, 0x80, 0xF0, 1},
            {0xBB, 0xFC, 0x0B, 1, 2, 0xFD, 8, 0xF7, 1, 0x53, 0x54, 0xFC, 4, 1, 2, 3, 0xFF},
            // A call, a message, steps, a battle, goods and a jump back to the call.
            {4, 8, 0, 0, 8, 3, 0, 0, 103, 60, 0, 0, 8, 79, 1, 0, 62, 0,    0,    8,   92, 0,
             1, 0, 0, 0, 0, 0, 0, 0, 0,   0,  0, 0, 0, 0,  0, 0, 0,  0,    0,    134, 64, 0,
             0, 8, 5, 0, 0, 0, 8, 2, 2,   2,  0, 0, 0, 0,  0, 0, 0,  0xFF, 0xFE, 0,   0,  0},
            // Events of each kind and the scripts of a map.
            {1, 1, 1, 1, 20, 0, 0, 8, 44, 0, 0,  8, 52, 0, 0, 8, 68, 0, 0, 8, 1, 2, 0, 0, 3, 0,
             4, 0, 3, 8, 17, 0, 1, 0, 2,  0, 20, 0, 0,  8, 0, 0, 0,  0, 5, 0, 5, 0, 0, 0, 1, 0}};
}

} // namespace tavrel

using namespace tavrel;

namespace {

/// Follows a script and reads a map's events as an import does, in a cartridge that holds nothing
/// else.
void read_world(ByteView input, std::string_view id) {
    Gen3Layout::LayoutProfile layout = Gen3Layout::blank_profile(id);
    const RomFile rom = RomFile::from_bytes(Bytes(input.begin(), input.end()), std::string(id));
    layout.standard_scripts = 0;
    layout.standard_script_count = 1;
    layout.trainer_battle_scripts.fill(LayoutNumber(0));
    for (Gen3Layout::NamedPlace& script : layout.native_scripts) {
        script.place = 0;
    }
    std::vector<int> found;
    Gen3Import::read_events(rom, layout, 0, found);
    Gen3Import::read_map_scripts(rom, layout, 1, found);
    for (const int script : found) {
        demand(rom.in_bounds(script));
    }
    // The script's first four bytes serve as the table of standard scripts, too.
    Gen3Import::ScriptsRead scripts;
    LongStep reading = Gen3Import::read_scripts(rom, layout, found, scripts);
    while (reading.go_on()) {
    }
    if (scripts.ok) {
        JsonText section;
        SectionBytes bytes;
        LongStep storing = Gen3Import::store_scripts(rom, layout, scripts, section, bytes);
        while (storing.go_on()) {
        }
        demand(parse_json(section.finish()).has_value());
    }
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    const ByteView input{data, size};
    const Bytes unpacked = VkaLz::decompress(input, 0);
    demand(unpacked.size() <= VkaLz::MAX_OUTPUT);
    VkaTiles::decode(input, size > 0 ? data[0] : 1, 1, 2);
    for (const std::string& id : RomRegistry::ids_of_generation(RomRegistry::GEN3)) {
        const Gen3Text text(id);
        demand(text.span(input, 1, 40) <= 40);
        demand(is_sound_text(text.decode(input, 0, static_cast<std::int64_t>(size))));
        read_world(input, id);
    }
    return 0;
}
