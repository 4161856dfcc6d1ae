/*
 * Checks how a tileset header and the tables it points to become a row and its payload bytes, and
 * how tile animations are recognised. SketchedTileset lays a complete tileset into a small dump,
 * and the tests read it as it is, spoil one place in it or add an animation. Animations also need
 * the layout, which says where routines and tables lie, so those tests fill in its places before
 * they read.
 */
#include <gtest/gtest.h>

#include <utility>

#include "game/gen3/importer/world/tileset_reader.h"
#include "game/gen3/layout/layout_fields.h"
#include "game/import/cache/rom_cache.h"
#include "game/rom/rom_registry.h"
#include "tests/gen3/sketched_dump.h"

namespace tavrel::Gen3Import {
namespace {

using namespace Gen3Layout;

// The gaps matter as much as the places: 560 - 512 = 48 bytes between metatiles and attributes
// make three metatiles of 16 bytes.
constexpr int HEADER = 0, PALETTES = 64, METATILES = 512, ATTRIBUTES = 560, TILES = 700,
              ROUTINE = 800, FRAMES = 900, PLACES = 1000, END = 1100;

/// A packed secondary tileset of three metatiles, near the end of its dump.
struct SketchedTileset {
    LayoutProfile layout;
    SketchedDump dump{END};

    explicit SketchedTileset(std::string_view id) : layout(blank_profile(id)) {
        // In the HAWE group the attributes pointer is at 20. Elsewhere it is at 16, and 20 holds
        // the animation routine, which stays zero here and so means no animation.
        const bool is_hawe = layout.group == Gen3Group::HAWE;
        dump.put(HEADER, {1, 1});
        dump.point(HEADER + 4, TILES);
        dump.point(HEADER + 8, PALETTES);
        dump.point(HEADER + 12, METATILES);
        dump.point(HEADER + (is_hawe ? 20 : 16), ATTRIBUTES);
        // One tile: a byte, then copies of it.
        dump.put(TILES, {0x10, 32, 0, 0, 0x60, 7, 0xF0, 0, 0xA0, 0});
        dump.put(PALETTES + 6 * 32, {1});
    }

    // Builds a new RomFile from the dump on each call, so changes made to the dump in between are
    // seen. That file is gone on return; the tests that call stored() keep one of their own.
    TilesetRead read() const { return read_tileset(dump.rom(layout.id), layout, HEADER); }
};

TEST(TilesetReader, ReadsWhatMapsAreDrawnFrom) {
    const SketchedTileset sketch(RomRegistry::FALVIK);
    const RomFile rom = sketch.dump.rom(RomRegistry::FALVIK);
    const TilesetRead read = read_tileset(rom, sketch.layout, HEADER);
    ASSERT_TRUE(read.ok) << read.message;
    SectionBytes bytes;
    const Record row = read.stored(bytes);
    // A payload is a start and a length within the bytes that stored() has filled, so the view is
    // good only while those bytes stay as they are.
    const auto part = [&](std::string_view key) {
        const List& span = list_of(record_of(row, key), "payload");
        return ByteView(bytes.all())
            .subspan(static_cast<std::size_t>(int_at(span, 0)),
                     static_cast<std::size_t>(int_at(span, 1)));
    };
    EXPECT_EQ(int_of(row, "tile_offset"), 512);
    EXPECT_EQ(int_of(row, "metatile_count"), 3) << "by the distance of two tables";
    // The packed data give one literal 7 and two copies from one byte back, of 15 + 3 and 10 + 3
    // bytes: 1 + 18 + 13 = 32, the size of one tile.
    EXPECT_EQ(part("tiles").size(), 32U);
    EXPECT_EQ(part("tiles")[31], 7);
    EXPECT_EQ(part("attributes").size(), 6U);
    EXPECT_EQ(part("attribute_tail").size(), END - ATTRIBUTES - 6U) << "up to the dump's end";
    EXPECT_EQ(int_of(row, "palette_count"), 6);
    EXPECT_EQ(part("palettes")[0], 1) << "a secondary tileset's palettes begin with the seventh";
    EXPECT_TRUE(record_of(row, "animation").empty());

    const TilesetRead hawe = SketchedTileset(RomRegistry::HADRUNE).read();
    ASSERT_TRUE(hawe.ok) << hawe.message;
    EXPECT_EQ(int_of(hawe.row, "metatile_offset"), 640);
    EXPECT_EQ(int_of(hawe.row, "attribute_size"), 4);
}

TEST(TilesetReader, RefusesBrokenTables) {
    // Each case spoils one thing, and its word must turn up in the message, so that a refusal for
    // another reason does not pass. The metatile cases make the distance of the tables 50 bytes,
    // which is no multiple of 16, and then 0. Palettes at 1000 would run past the end at 1100. The
    // animation pointer first lacks the low bit that marks Thumb code, then has it but leads to a
    // routine that the layout does not name.
    const struct {
        const char* what;
        void (*spoil)(SketchedDump& dump);
    } cases[] = {
        {"kind", [](SketchedDump& dump) { dump.put(HEADER, {2}); }},
        {"metatiles", [](SketchedDump& dump) { dump.point(HEADER + 16, ATTRIBUTES + 2); }},
        {"metatiles", [](SketchedDump& dump) { dump.point(HEADER + 16, METATILES); }},
        {"tiles", [](SketchedDump& dump) { dump.put(TILES + 1, {31}); }},
        {"palettes", [](SketchedDump& dump) { dump.point(HEADER + 8, 1000); }},
        {"animation", [](SketchedDump& dump) { dump.point(HEADER + 20, ROUTINE); }},
        {"routine", [](SketchedDump& dump) { dump.point(HEADER + 20, ROUTINE + 1); }},
    };
    for (const auto& c : cases) {
        SketchedTileset sketch(RomRegistry::FALVIK);
        c.spoil(sketch.dump);
        const TilesetRead read = sketch.read();
        EXPECT_FALSE(read.ok);
        EXPECT_NE(read.message.find(c.what), std::string::npos) << read.message;
    }
}

TEST(TilesetReader, ReadsMovingTiles) {
    SketchedTileset sketch(RomRegistry::FALVIK);
    for (NamedPlace& routine : sketch.layout.tileset_anims.routines) {
        // The layout holds the place without the Thumb bit, while the header points to ROUTINE +
        // 1. The other routines are absent, so only this one can match.
        routine.place = routine.name == "Ferrowan" ? ROUTINE : ABSENT;
    }
    for (NamedPlace& table : sketch.layout.tileset_anims.tables) {
        table.place = table.name == "FerrowanVDests0" ? PLACES : FRAMES;
    }
    sketch.dump.point(HEADER + 20, ROUTINE + 1);
    for (int i = 0; i < 8; ++i) {
        sketch.dump.point(FRAMES + 4 * i, 2 * i);
        // Places are addresses in video memory, where a tile takes 32 bytes. Steps of 64 are
        // therefore two tiles, and place 3 is tile 6.
        sketch.dump.put_address(PLACES + 4 * i, 0x06000000U + static_cast<unsigned>(64 * i));
    }
    const RomFile rom = sketch.dump.rom(RomRegistry::FALVIK);
    const TilesetRead read = read_tileset(rom, sketch.layout, HEADER);
    ASSERT_TRUE(read.ok) << read.message;
    SectionBytes bytes;
    const Record row = read.stored(bytes);
    const Record& animation = record_of(row, "animation");
    EXPECT_EQ(int_of(animation, "length"), -1);
    EXPECT_EQ(record_of(animation, "frames").size(), 8U);
    const List& rows = list_of(animation, "rows");
    ASSERT_EQ(rows.size(), 9U) << "one for each place, and the fountain";
    EXPECT_EQ(int_of(as_record(rows[3]), "at"), 3);
    EXPECT_EQ(int_of(as_record(rows[3]), "sub"), 3);
    EXPECT_EQ(int_of(as_record(rows[3]), "tile"), 6);
    EXPECT_EQ(int_of(as_record(rows[8]), "tile"), 960);

    // Offset 28 is the last of the eight places, and the address lies two bytes below the start of
    // video memory, so one bad entry at the end is enough to refuse the tileset.
    sketch.dump.put_address(PLACES + 28, 0x05FFFFFE);
    EXPECT_FALSE(sketch.read().ok) << "a place outside of video memory";
}

/// The layout names the tables and the routines, the reader says what is done with them.
TEST(TilesetReader, UsesEveryTableOfTheLayouts) {
    for (const std::string& id : RomRegistry::ids_of_generation(RomRegistry::GEN3)) {
        SCOPED_TRACE(id);
        // All tables lie in two places, and everything that they name in a third.
        SketchedDump dump(8192);
        constexpr int ALL_FRAMES = 0, ALL_PLACES = 1024;
        for (int i = 0; i < 16; ++i) {
            dump.point(ALL_FRAMES + 4 * i, 64);
            dump.put_address(ALL_PLACES + 4 * i, 0x06000000);
        }
        const RomFile rom = dump.rom(id);
        LayoutProfile layout = blank_profile(id);
        auto& routines = layout.tileset_anims.routines;
        auto& tables = layout.tileset_anims.tables;
        for (NamedPlace& table : tables) {
            table.place = table.name.ends_with("VDests") || table.name.ends_with("VDests0") ||
                                  table.name.ends_with("VDests1")
                              ? ALL_PLACES
                              : ALL_FRAMES;
        }
        for (std::size_t i = 0; i < routines.size(); ++i) {
            // Any distinct numbers will do, since the place only has to lead read_tileset_anim()
            // to the right routine.
            routines[i].place = static_cast<int>(i);
        }
        // Counts the routines that cannot be read with the table places as they are at the moment
        // of the call.
        const auto broken = [&] {
            return std::ranges::count_if(routines, [&](const NamedPlace& routine) {
                return !read_tileset_anim(rom, layout, routine.place).ok;
            });
        };
        EXPECT_EQ(broken(), 0);
        for (NamedPlace& table : tables) {
            // One table at a time is taken away and put back, so a failure can only come from that
            // table. If no routine fails without it, the layout names a table that the reader does
            // not use.
            const int kept = std::exchange(table.place, ABSENT);
            EXPECT_GT(broken(), 0) << table.name;
            table.place = kept;
        }
    }
}

} // namespace
} // namespace tavrel::Gen3Import
