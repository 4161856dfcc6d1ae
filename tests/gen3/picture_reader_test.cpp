/*
 * Checks the readers of creature pictures and of trainers against dumps built in memory.
 * put_packed writes the compressed streams, and the two sketch structs place tables and streams in
 * a dump and note the same places in their layout, so both must change together. Tests either read
 * a sound sketch and compare fields, or spoil one thing and compare the exact message. The atlas
 * test also runs the import to its end and looks at single pixels in the cache.
 */
#include <gtest/gtest.h>

#include "game/gen3/importer/creatures/picture_reader.h"
#include "game/gen3/importer/creatures/trainer_reader.h"
#include "game/gen3/layout/layout_fields.h"
#include "game/gen3/layout/pictures.h"
#include "game/gen3/layout/species.h"
#include "game/gen3/layout/trainers.h"
#include "game/rom/rom_registry.h"
#include "tests/gen3/sketched_dump.h"

namespace tavrel::Gen3Import {
namespace {

using namespace Gen3Layout;

/// A stream that unpacks to so many bytes, all of them alike.
void put_packed(SketchedDump& dump, int at, int size, int byte) {
    // The console's LZ77 form: 0x10, the unpacked size in three bytes, then blocks of a flag byte
    // and eight units. 0x7F announces one literal byte and seven back-references. The top byte of
    // the size is fixed at 0, so size must stay below 65536.
    dump.put(at, {0x10, size, size >> 8, 0, 0x7F, byte});
    at += 6;
    // The literal already takes one of the eight units under the first flag byte.
    int units = 1;
    for (int left = size - 1; left > 0; ++units) {
        if (units == 8) {
            dump.put(at++, {0xFF});
            // The loop's own ++units counts the reference written below, so a new block starts
            // from 0.
            units = 0;
        }
        // A reference copies 3 to 18 bytes, so the rest must not shrink to 1 or 2. With 19 left,
        // taking 18 would strand one byte; min(16, 18) takes 16 and leaves 3. For the same reason
        // a size of 2 or 3 cannot be written.
        const int length = left <= 18 ? left : std::min(left - 3, 18);
        // The high nibble is the length less 3. Distance 0 means one byte back, so the literal is
        // repeated to the end.
        dump.put(at, {(length - 3) << 4, 0});
        at += 2;
        left -= length;
    }
}

constexpr int STREAMS = 0x4000; ///< two frames, four frames, a palette, four palettes, one frame
// The gaps must hold the packed streams. The longest, FOUR, packs 8192 bytes into 975.
constexpr int TWO = STREAMS, FOUR = TWO + 0x400, COLORS = FOUR + 0x800, FOUR_COLORS = COLORS + 0x40,
              ONE = FOUR_COLORS + 0x40;

/// The tables of all creatures' pictures over five shared streams.
struct SketchedPictures {
    LayoutProfile layout;
    SketchedDump dump{0x5000};

    explicit SketchedPictures(std::string_view id) : layout(blank_profile(id)) {
        constexpr int TABLE = PIC_TABLE_COUNT * PIC_ENTRY_SIZE;
        layout.front_pics = 0;
        layout.back_pics = TABLE;
        layout.normal_palettes = 2 * TABLE;
        layout.shiny_palettes = 3 * TABLE;
        // One table serves both sides, so writing a front entry changes the back one too.
        layout.front_coords = layout.back_coords = 4 * TABLE;
        // Each stream repeats a byte of its own, so one pixel tells which was unpacked: 0x21
        // starts with pixel 1, 0x65 with pixel 5.
        put_packed(dump, ONE, PIC_BYTES, 0x21);
        put_packed(dump, TWO, 2 * PIC_BYTES, 0x43);
        put_packed(dump, FOUR, 4 * PIC_BYTES, 0x65);
        put_packed(dump, COLORS, PALETTE_BYTES, 1);
        put_packed(dump, FOUR_COLORS, 4 * PALETTE_BYTES, 2);
        const bool is_thessol = layout.group == Gen3Group::THESSOL;
        const bool is_fp = layout.group == Gen3Group::FP;
        for (int index = 0; index < PIC_TABLE_COUNT; ++index) {
            const int row = index * PIC_ENTRY_SIZE;
            // Nimbrel has four frames in each edition, Spiralor two outside the FP group.
            const int one = index == NIMBREL ? FOUR : index == SPIRALOR && !is_fp ? TWO : ONE;
            // Thessol's other fronts have two frames as well, while their backs keep one.
            dump.point(layout.front_pics + row, is_thessol && one == ONE ? TWO : one);
            dump.point(layout.back_pics + row, one);
            for (const int table : {layout.front_pics, layout.back_pics}) {
                // The size word is that of a single frame, even where the stream holds two or
                // four.
                dump.put_word(table + row + 4, PIC_BYTES);
                dump.put_word(table + row + 6, index);
            }
            for (const int table : {layout.normal_palettes, layout.shiny_palettes}) {
                dump.point(table + row, index == NIMBREL ? FOUR_COLORS : COLORS);
            }
            // Palette rows have no size word, so their tag sits at byte 4 and not at 6.
            dump.put_word(layout.normal_palettes + row + 4, index);
            dump.put_word(layout.shiny_palettes + row + 4, index + SHINY_TAG_BASE);
        }
    }

    Result check() const { return check_pictures(dump.rom(layout.id), layout); }
};

// A sound sketch of each edition must pass first, as the spoiled cases run on Falvik alone.
TEST(PictureReader, ChecksEveryRow) {
    for (const std::string& id : RomRegistry::ids_of_generation(RomRegistry::GEN3)) {
        EXPECT_EQ(SketchedPictures(id).check().message, "Pictures verified.") << id;
    }
    const struct {
        const char* message;
        void (*spoil)(SketchedPictures& pictures);
    } cases[] = {
        {"back_coords is outside the dump.",
         [](SketchedPictures& p) { p.layout.back_coords = 0x4FFF; }},
        {"front_pics row 0 has the wrong tag.",
         [](SketchedPictures& p) { p.dump.put_word(p.layout.front_pics + 6, 1); }},
        {"back_pics row 3 decodes to 4096 bytes.",
         [](SketchedPictures& p) { p.dump.point(p.layout.back_pics + 3 * PIC_ENTRY_SIZE, TWO); }},
        {"back_pics row 3 decodes to 2048 bytes.",
         [](SketchedPictures& p) {
             // The stream still unpacks to 2048 bytes and only the size word asks for 4096. The
             // message names what was unpacked, not what was asked for.
             p.dump.put_word(p.layout.back_pics + 3 * PIC_ENTRY_SIZE + 4, 4096);
         }},
        {"shiny_palettes row 2 has the wrong tag.",
         [](SketchedPictures& p) {
             // Tag 2 would be right in the normal table, so this shows that shiny rows are held to
             // their own base.
             p.dump.put_word(p.layout.shiny_palettes + 2 * PIC_ENTRY_SIZE + 4, 2);
         }},
    };
    for (const auto& c : cases) {
        SketchedPictures pictures(RomRegistry::FALVIK);
        c.spoil(pictures);
        EXPECT_EQ(pictures.check().message, c.message);
    }
}

TEST(PictureReader, SpeciesKnowTheirFrames) {
    const struct {
        std::string_view id;
        // The frame counts of both sides, the front frame shown by default, and the length of the
        // shiny palette.
        int species, front, back, first, colors;
    } cases[] = {
        {RomRegistry::FALVIK, SPIRALOR, 1, 1, 0, 16},
        {RomRegistry::HADRUNE, SPIRALOR, 2, 2, 1, 16},
        {RomRegistry::THESSOL, SPIRALOR, 2, 2, 1, 16},
        {RomRegistry::THESSOL, 1, 2, 1, 0, 16},
        {RomRegistry::THESSOL, NIMBREL, 4, 4, 0, 64},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(std::string(c.id) + " " + std::to_string(c.species));
        SketchedPictures pictures(c.id);
        // The nibbles of 0x58 give width and height in tiles of 8 pixels: 5 * 8 = 40 and 8 * 8 =
        // 64. The next byte is the y offset.
        pictures.dump.put(pictures.layout.front_coords + 4 * c.species, {0x58, 3});
        Record row;
        add_picture_fields(pictures.dump.rom(c.id), pictures.layout, c.species, row);
        EXPECT_EQ(row["pic_frames"], (Value(Record{{"front", c.front}, {"back", c.back}})));
        EXPECT_EQ(int_of(record_of(row, "pic_default_frames"), "front"), c.first);
        EXPECT_EQ(list_of(record_of(row, "palette"), "shiny").size(),
                  static_cast<std::size_t>(c.colors));
        EXPECT_EQ(record_of(record_of(row, "pic_coordinates"), "front"),
                  (Record{{"width", 40}, {"height", 64}, {"y_offset", 3}}));
    }
}

TEST(PictureReader, WritesAnAtlasForEachFrame) {
    const SketchedPictures pictures(RomRegistry::FALVIK);
    constexpr KeptSection SECTIONS[] = {{RomCache::SPECIES, "species"}};
    ImportJob job(pictures.dump.rom(RomRegistry::FALVIK), SECTIONS, RomCache::in_memory());
    // The index picks the table row and the number the order in the atlas, so Nimbrel comes first.
    job.keep(RomCache::SPECIES,
             List{Record{{"index", NIMBREL}, {"number", 1}}, Record{{"index", 1}, {"number", 2}}});
    LongStep step = import_pictures(job, pictures.layout);
    // The import works in portions, and its results are complete once go_on answers false.
    while (step.go_on()) {
    }
    ASSERT_FALSE(job.failed()) << job.outcome().message;
    const Record& atlases = job.atlases();
    EXPECT_EQ(atlases.size(), 2U * (4 + 1)) << "four frames of each side, and the letters";
    EXPECT_EQ(int_of(record_of(atlases, "front"), "decoded"), 2);
    // Of the two creatures only Nimbrel has a fourth frame.
    EXPECT_EQ(int_of(record_of(atlases, "back_3"), "decoded"), 1);
    EXPECT_EQ(int_of(record_of(atlases, "glyvane_front"), "decoded"), GLYVANE_FORMS);
    const Bytes front = job.cache().read_indices(RomCache::pic("front"));
    EXPECT_EQ(front[0], 5) << "the first pixel of Nimbrel";
    // Cells are 64 pixels wide, so this is the second cell's first pixel, the low nibble of 0x21.
    EXPECT_EQ(front[64], 1) << "and that of the next";
}

/// One trainer with one creature, and what belongs to him.
struct SketchedTrainer {
    // The trainer sits in the second row, since the reader passes over the first.
    static constexpr int TRAINER = TRAINER_SIZE, PARTY = 128, MONEY = 160, NAMES = 192, PICS = 208,
                         PALETTES = 216, COORDS = 224, STREAM = 256, NUMBERS = 0x300, END = 0x700;
    LayoutProfile layout = blank_profile(RomRegistry::FALVIK);
    SketchedDump dump{END};

    SketchedTrainer() {
        layout.trainers = 0;
        layout.trainer_count = 2;
        layout.trainer_class_names = NAMES;
        layout.trainer_class_count = 1;
        layout.trainer_money = MONEY;
        layout.trainer_pics = PICS;
        layout.trainer_palettes = PALETTES;
        layout.trainer_coords = COORDS;
        layout.trainer_pic_count = 1;
        layout.species_to_national = NUMBERS;
        // 0x85 packs two things: its top bit means female, the other seven give encounter music 5.
        // 0xBB is the letter A, and 0xFF ends the name.
        dump.put(TRAINER, {3, 0, 0x85, 0, 0xBB, 0xFF});
        dump.put(TRAINER + 28, {0, 0, 0, 0x80, 1});
        dump.point(TRAINER + 36, PARTY);
        // Words for IV 10, level 7, species 1, item 4 and the moves 33 and 34. The last two moves
        // are left at zero.
        dump.put(PARTY, {10, 0, 7, 0, 1, 0, 4, 0, 33, 0, 34, 0});
        dump.put(NUMBERS, {25});
        // 255 marks the end row, whose 9 serves a class that has no row of its own.
        dump.put(MONEY, {255, 9});
        dump.put(NAMES, {0xBC, 0xFF});
        dump.point(PICS, STREAM);
        dump.put_word(PICS + 4, PIC_BYTES);
        put_packed(dump, STREAM, PIC_BYTES, 0);
        // The packed picture takes 248 bytes, so the palette can start 0x140 after it.
        dump.point(PALETTES, STREAM + 0x140);
        put_packed(dump, STREAM + 0x140, PALETTE_BYTES, 1);
    }

    RomFile rom() const { return dump.rom(RomRegistry::FALVIK); }
};

TEST(TrainerReader, ReadsTrainersWithTheirParties) {
    const SketchedTrainer sketch;
    List trainers;
    EXPECT_EQ(read_trainers(sketch.rom(), sketch.layout, trainers).message, "Trainers verified.");
    ASSERT_EQ(trainers.size(), 1U) << "the first row is nobody";
    const Record& trainer = as_record(trainers[0]);
    EXPECT_EQ(text_of(trainer, "name"), "A");
    EXPECT_EQ(text_of(trainer, "class_name"), "B");
    EXPECT_TRUE(flag_of(trainer, "female"));
    EXPECT_EQ(int_of(trainer, "encounter_music"), 5);
    EXPECT_EQ(int_of(trainer, "ai_flags"), 0x80000000);
    EXPECT_EQ(int_of(trainer, "base_money"), 9) << "the end row's, for a class without its own";
    EXPECT_EQ(list_of(trainer, "party"), (List{Record{{"species", 25},
                                                      {"level", 7},
                                                      {"iv", 10},
                                                      {"item", 4},
                                                      {"moves", List{33, 34, 0, 0}}}}));
}

TEST(TrainerReader, NamesWhatIsBroken) {
    using S = SketchedTrainer;
    constexpr const char* BROKEN = "Trainer 1 has an invalid header or party.";
    // A 1 at PARTY + 1 raises the IV to 0x010A, which is 266, and a 2 at PARTY + 9 turns move 33
    // into 545. With one class, 0 is the only valid class number. A 12 at PICS + 5 makes the size
    // word 0x0C00 where 0x0800 is due. A 0 at PALETTES moves the pointer from 0x240 to 0x200,
    // where zeros lie and no packed stream.
    const struct {
        const char* message;
        int at;
        std::initializer_list<int> bytes;
    } cases[] = {
        {BROKEN, S::TRAINER, {4}},
        {BROKEN, S::TRAINER + 24, {2}},
        {BROKEN, S::TRAINER + 32, {0}},
        {BROKEN, S::TRAINER + 32, {7}},
        {BROKEN, S::TRAINER + 36, {130}},
        {BROKEN, S::PARTY + 1, {1}},
        {BROKEN, S::PARTY + 2, {101}},
        {BROKEN, S::NUMBERS, {0}},
        {BROKEN, S::PARTY + 9, {2}},
        {"Trainer class 0 has no name end.", S::NAMES + 1, {0}},
        {"Trainer money row 0 names an invalid class.", S::MONEY, {1}},
        {"trainer_pics row 0 has an invalid tag.", S::PICS + 6, {1}},
        {"trainer_pics row 0 has an invalid size.", S::PICS + 5, {12}},
        {"trainer_palettes row 0 has an invalid size.", S::PALETTES, {0}},
    };
    List rows;
    for (const auto& c : cases) {
        S sketch;
        sketch.dump.put(c.at, c.bytes);
        EXPECT_EQ(read_trainers(sketch.rom(), sketch.layout, rows).message, c.message) << c.at;
    }
    S sketch;
    // A thousand rows cannot fit into 0x700 bytes, and the message names the table as a whole, not
    // a row.
    sketch.layout.trainer_count = 1000;
    EXPECT_EQ(read_trainers(sketch.rom(), sketch.layout, rows).message,
              "Trainers leaves the dump.");
}

} // namespace
} // namespace tavrel::Gen3Import
