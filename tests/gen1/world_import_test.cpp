/*
 * Imports the world from dumps and checks maps 0 and 12 through game->maps(), then breaks one dump
 * a few bytes at a time and checks what verify_world says about it. The first test goes through
 * imported(), while the second stays with raw bytes and runs no import. Both rely on fixed
 * contents of the dumps, so a change to either map there has to be followed here.
 */
#include "game/data/records/gen2_world_map.h"
#include "game/data/world/map_data.h"
#include "game/gen1/layout/field/events.h"
#include "game/gen1/layout/field_effects.h"
#include "game/gen1/layout/offsets.h"
#include "game/gen1/layout/tilesets.h"
#include "tests/gen1/kit_dump.h"

namespace tavrel::Gen1Import {
namespace {

using namespace Gen1Layout;

constexpr int FENMOUTH = 0, SALT_ROAD = 12, HOME = 37;

TEST(Gen1WorldImport, ReadsTheCountry) {
    static constexpr ImportStep WORLD[] = {{"world", import_world}};
    for (const char* id : {"tarsel", "ostrin"}) {
        SCOPED_TRACE(id);
        const TestGame game = KitDump::of(id).imported({{}, WORLD, manifest_sections().first(1)});
        const Gen2WorldMap& town = *game->maps().world_map(0, FENMOUTH);
        ASSERT_EQ(town.connections.size(), 1u);
        EXPECT_EQ(town.connections[0].map, (MapId{0, SALT_ROAD}));
        EXPECT_EQ(town.events.warps.at(0).map, (MapId{0, HOME}));
        // Texts of a map are numbered from 1, objects first: with 4 objects the first sign has
        // text 5.
        EXPECT_EQ(town.events.bg_events.at(0).text,
                  static_cast<int>(town.events.objects.size()) + 1)
            << "signs speak after people";
        EXPECT_EQ(town.scripts.callbacks.size(), 2u) << "its lamp is lit when one comes in";
        EXPECT_GT(town.scripts.states.size(), 3u);
        EXPECT_TRUE(town.movement_scripts.contains(MOVEMENT_SCRIPT_BRISBY));
        const auto hidden = [](const HiddenEvent& event) { return has(event.row, "hidden_item"); };
        EXPECT_TRUE(std::ranges::any_of(town.events.hidden_events, hidden));

        const Gen2WorldMap& road = *game->maps().world_map(0, SALT_ROAD);
        const auto trainer = std::ranges::find(road.events.objects, 2, &ObjectEvent::object_type);
        // Ends the test if nobody has type 2, since the lines below read through the iterator.
        ASSERT_NE(trainer, road.events.objects.end());
        EXPECT_GT(trainer->sight_range, 0);
        EXPECT_GT(trainer->trainer_class, 0);
        ASSERT_TRUE(trainer->trainer);
        EXPECT_GT(trainer->trainer->event_flag, 0);
        const auto thing = std::ranges::find_if(road.events.objects, &ObjectEvent::item);
        ASSERT_NE(thing, road.events.objects.end());
        EXPECT_GE(thing->toggle_index, 0) << "it goes once it is taken";
    }
}

TEST(Gen1WorldImport, TellsWhatIsWrong) {
    const KitDump& dump = KitDump::of("tarsel");
    const LayoutProfile& layout = *dump.layout;
    const RomFile rom = dump.rom();
    const int header = map_header_offset(rom, layout, FENMOUTH),
              bank = map_bank(rom, layout, FENMOUTH);
    // Follows a pointer of map 0: the two bytes at `at` are an address in the map's own bank.
    const auto behind = [&](int at) { return banked(bank, rom.u16le(at)); };
    // The pointer to the events lies behind the header and one connection record, so this holds
    // only while map 0 has exactly one connection. The events are a border block, a warp count and
    // the warps, a sign count and the signs, then the people, so each place depends on the counts
    // before it.
    const int things = behind(header + MAP_HEADER_SIZE + MAP_CONNECTION_RECORD_SIZE);
    const int signs = things + 2 + rom.u8(things + 1) * WARP_EVENT_SIZE;
    const int people = signs + 1 + rom.u8(signs) * SIGN_EVENT_SIZE;
    const int tileset = tileset_offset(layout, 0);
    const int grass =
        banked(RomFile::bank_of(layout.wild_data), rom.u16le(layout.wild_data + SALT_ROAD * 2));
    KitBlock close; // tileset 1, as if it lay right behind the first block of tileset 0
    close.add_words({rom.u16le(tileset + 1) + 32, rom.u16le(tileset + 1) + 16});
    struct Fault {
        int at;
        Bytes with;
        const char* message;
    };
    // Words are stored low byte first, so 0x3F at sprite_offset + 1 is a high byte and puts the
    // address below $4000. The map is 20x24 cells, counted from 0, so a warp at row 24 and a sign
    // at column 20 each lie just outside.
    const Fault faults[] = {
        {layout.super_palettes + 1, {0x80}, "Palette row 0 has bit 15 set."},
        {sprite_offset(layout, 3) + 1, {0x3F}, "Sprite 3 names CPU address $3F"},
        {sprite_offset(layout, 3) + 2, {64}, "Sprite 3 is 64 bytes, wanted 192."},
        {grass + 2, {0}, "Map 12's wild slot 0 names index 0."},
        {layout.wild_data + 248 * 2, {0}, "WildDataPointers does not end behind map 247."},
        {layout.super_rod, {11}, "The Super Rod names map 11."},
        {layout.super_rod, {255}, "The Super Rod table is empty."},
        {layout.heal_machine_gfx, {1}, "The heal_machine sheet is not at"},
        {layout.heal_machine_gfx + HEAL_MACHINE_SIZE, {1}, "Heal machine OAM row 0 is not"},
        {layout.mon_icons + 5, {0x88}, "Icon header 0 lands outside the icon strip."},
        {tileset + 3, {0, 0}, "Tileset 0 keeps"},
        {tileset + TILESET_RECORD_SIZE + 1, close.bytes, "Tileset 0's 128 blocks reach"},
        {RomFile::linear(0, rom.u16le(tileset + 5)), {255}, "Tileset 0 has no passable tiles."},
        {header, {99}, "Map 0 references tileset 99."},
        {header + 1, {73}, "Map 0 is 10x73 blocks."},
        {header + 9, {16}, "Map 0 has undefined connection flags $10."},
        {behind(header + 3), {200}, "Map 0 uses block 200 in a 128-block tileset."},
        {things, {254}, "Map 0's border block is 254 in a 128-block tileset."},
        {things + 1, {33}, "Map 0 has 33 warps."},
        {things + 2, {24}, "Map 0 has a warp at 13,24 outside its 20x24 cells."},
        {signs, {17}, "Map 0 has 17 signs."},
        {signs + 2, {20}, "Map 0 has a sign at 20,"},
        {people, {17}, "Map 0 has 17 objects."},
    };
    for (const Fault& fault : faults) {
        // A fresh copy keeps the faults apart. Bytes are overwritten and none inserted, so the
        // places worked out above still hold.
        KitDump broken = dump;
        std::ranges::copy(fault.with, broken.bytes.begin() + fault.at);
        const Result result = verify_world(broken.rom(), layout);
        // Only the start is compared, because several entries stop before the part that varies.
        EXPECT_TRUE(!result.ok && result.message.starts_with(fault.message))
            << fault.message << "\n"
            << result.message;
    }
}

} // namespace
} // namespace tavrel::Gen1Import
