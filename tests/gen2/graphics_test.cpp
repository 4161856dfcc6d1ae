/*
 * Checks the graphics of composed dumps from both ends: damaged bytes must bring the right
 * refusal, and imported pictures must equal the sketches they were drawn from. Dumps are costly
 * enough to share, so drawn_dump() keeps one for each edition, and a test that wants to damage one
 * works on a copy. Jobs from job_on() write to a cache in memory, while whole imports go through
 * imported() with the tables of checks, steps and sections below. Further tests cover the list of
 * sheets and the palette readers, including what an edition or a layout lacks.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/sketch/sketch_book.h"
#include "game/data/graphics/picture_data.h"
#include "game/gen2/importer/import_steps.h"
#include "game/gen2/importer/layout_checks.h"
#include "game/gen2/layout/creatures/creature_offsets.h"
#include "tests/gen2/kit_dump.h"

namespace tavrel::Gen2Import {
namespace {

constexpr LayoutCheck CHECKS[] = {
    {"verify_palettes", verify_palettes},
    {"verify_font", verify_font},
    {"verify_frames", verify_frames},
    {"verify_battle_graphics", verify_battle_graphics},
    {"verify_text_bg_palette", verify_text_bg_palette},
    {"verify_shrink_pics", verify_shrink_pics},
    {"verify_gender_screen", verify_gender_screen},
};
// The order matters to LeavesOutWhatCannotBeRight, which runs the first two as a pair and
// import_pic_anims after them.
constexpr ImportStep STEPS[] = {
    {"import_species", import_species},     {"import_pics", import_pics},
    {"import_pic_anims", import_pic_anims}, {"import_shrink_pics", import_shrink_pics},
    {"import_tiles", import_tiles},         {"import_trainers", import_trainers},
};
constexpr ManifestSection SECTIONS[] = {
    {"atlases", nullptr}, {"egg_pic", read_egg_pic}, {"tiles", nullptr}};

/// All that the kit draws, in a dump that serves all tests.
const KitDump& drawn_dump(const std::string& id) {
    // Lives as long as the program. The references handed out stay valid when other editions are
    // added, as each dump has its own allocation.
    static std::map<std::string, std::unique_ptr<KitDump>> dumps;
    // A reference to the slot in the map, which is null at the first request, so filling it below
    // stores the dump for later callers.
    std::unique_ptr<KitDump>& dump = dumps[id];
    if (!dump) {
        const auto topics = {write_moves,    write_items,  write_species, write_trainers,
                             write_pictures, write_sheets, write_palettes};
        dump = std::make_unique<KitDump>(id.c_str(), topics);
    }
    return *dump;
}

// Each call gives a fresh job with an empty cache, so nothing carries over between jobs on the
// same dump.
std::unique_ptr<Gen2Job> job_on(const KitDump& dump) {
    return std::make_unique<Gen2Job>(dump.rom(), dump.layout, RomCache::in_memory());
}

TEST(GraphicsChecks, EachFindsItsOwnFault) {
    const KitDump& dump = drawn_dump("quenloe");
    const Gen2Layout::LayoutProfile& places = *dump.layout;
    // The extra font fills the 512 bytes before the main one: 32 tiles of 16 bytes from code $60,
    // so tile 3 is $63 and tile 21 is $75. The main font has 8 bytes for a glyph and starts at
    // $80, which makes glyph 58 code $BA.
    const int font = places.font, extra = font - 512, frames = places.frames;
    // A frame is six tiles of 8 bytes, 48 in all. Written over the next frame, these bytes make a
    // perfect but repeated one.
    const Bytes first_frame(dump.bytes.begin() + frames, dump.bytes.begin() + frames + 48);
    // The first HUD tile, to be written over tile 3 at 3 * 8 = 24.
    const Bytes side(dump.bytes.begin() + places.player_hud,
                     dump.bytes.begin() + places.player_hud + 8);
    // Colours are two bytes, low byte first. Bar palettes hold two colours, so yellow's second is
    // at 4 + 2 = 6; stats pages hold four, so page 1 colour 1 is at 8 + 2 = 10, and tint 2 follows
    // three pages at 24 + 4 = 28. In the battle font the empty HP level is tile 2, hence level 3
    // is tile 5. The byte $E0 sets three pixels side by side, one too many for the divider. A
    // leading 255 ends the compressed data at once, which gives 0 of the 49 * 16 = 784 bytes.
    expect_faults(
        dump,
        {
            {verify_font, font, Bytes(8), "Font: code $80 (A) has no glyph."},
            {verify_font, font + 58 * 8, {1}, "Font: code $BA has a glyph but no character."},
            {verify_font, font + 3, {255}, "Font: solid row at byte 3; not font data."},
            {verify_font, extra + 3 * 16, Bytes(16), "FontExtra: code $63 has no glyph."},
            {verify_font, extra + 21 * 16 + 3, {1}, "FontExtra: $75 is not the ellipsis."},

            {verify_frames, frames + 9, {1}, "Frame 0 tile 1 has ink on row 1 of its top edge."},
            {verify_frames,
             frames + 48 + 32,
             {0},
             "Frame 1 corners do not meet its sides ($00, $24)."},
            {verify_frames, frames + 24, Bytes(8),
             "Frame 0 side never draws $18, which its corners do."},
            {verify_frames, frames + 48, first_frame, "Frame 1 repeats an earlier frame."},

            {verify_battle_graphics,
             places.bar_palettes + 6,
             {0, 0},
             "Bar palette hp_yellow colour 1: expected $02BF, read $0000."},
            {verify_battle_graphics,
             places.stats_screen_palettes + 10,
             {0, 0},
             "Stats page palette 1 colour 1: expected $3BF5, read $0000."},
            {verify_battle_graphics,
             places.stats_screen_palettes + 28,
             {0, 0},
             "Stats page tint 2: expected $7FF1, read $0000."},
            {verify_battle_graphics,
             places.battle_object_palettes + 46,
             {1, 0},
             "Battle object palette brown colour 3: expected $0000, read $0001."},
            {verify_battle_graphics, places.battle_font + 32, Bytes(16),
             "HP bar: the empty level has no ink."},
            {verify_battle_graphics,
             places.battle_font + 5 * 16,
             {1},
             "HP bar: level 3 has 23 pixels, expected 22."},
            {verify_battle_graphics,
             places.exp_bar + 16,
             {1},
             "exp bar: level 1 has 21 pixels, expected 20."},
            {verify_battle_graphics,
             places.minimize_pic + 5,
             {0},
             "Minimize pic: row 2 column 3 is colour 1."},
            {verify_battle_graphics,
             places.egg_hatch + 16,
             {0},
             "Egg hatch tile 1: row 0 column 4."},
            {verify_battle_graphics,
             places.enemy_hud - 272 + 4,
             {0xE0},
             "Stats tiles: the vertical divider is not two columns wide."},
            {verify_battle_graphics, places.enemy_hud - 3 * 16, Bytes(16),
             "Stats tiles: the shiny icon is blank."},
            {verify_battle_graphics, places.enemy_hud + 8, Bytes(8), "enemy_hud tile 1 is blank."},
            {verify_battle_graphics, places.player_hud + 24, side,
             "player_hud tile 3 repeats an earlier one."},

            {verify_shrink_pics,
             places.shrink_pics.second,
             {255},
             "Shrink pic second decompressed to 0 bytes, wanted 784."},
        });

    // With a layout that has nothing filled in, the checks have to answer with a message and not
    // read beyond the dump.
    const Gen2Layout::LayoutProfile blank;
    EXPECT_EQ(verify_font(dump.rom(), blank).message, "Font runs past the end of the dump.");
    EXPECT_EQ(verify_frames(dump.rom(), blank).message, "Frame 0 runs past the end of the dump.");
    EXPECT_EQ(verify_shrink_pics(dump.rom(), blank).message,
              "Shrink pic first is outside the cartridge.");
}

/// The picture that a frame of an animation makes out of a still one.
PixelBuffer animated(const GameData& data, const PictureRef& still, const PictureRef& more,
                     const PictureAnimation& animation, std::size_t frame) {
    const PixelBuffer base = data.pictures().picture_pixels(still),
                      extra = data.pictures().picture_pixels(more);
    // Counted in tiles, not pixels. The pictures are square, so one side is enough.
    const int side = animation.height;
    const ByteView bytes = animation.frames[frame];
    // One bit for each tile, rounded up to whole bytes: a side of 5 has 25 bits in 4 bytes, a side
    // of 7 has 49 bits in 7.
    const auto mask = static_cast<std::size_t>((side * side + 7) / 8);
    // A copy to draw on: tiles are still taken from the untouched base, even where the result has
    // already changed.
    PixelBuffer result = base;
    // The tile numbers follow the mask, one for each bit that is set and none for the others.
    std::size_t next = mask;
    // Places run down the columns. With a side of 5, place 7 is column 1, row 2, so it is drawn at
    // x 8, y 16.
    for (int place = 0; place < side * side; ++place) {
        // The lowest bit comes first: place 7 is bit 7 of the first byte, place 8 is bit 0 of the
        // second.
        if (bytes[static_cast<std::size_t>(place / 8)] >> place % 8 & 1) {
            // Numbers below side * side mean the still picture, those from there on the extra one.
            // With a side of 5, tile 27 is tile 2 of the extra picture.
            const int tile = bytes[next++], index = tile % (side * side);
            result.blit(tile < side * side ? base : extra,
                        {index / side * 8, index % side * 8, 8, 8}, place / side * 8,
                        place % side * 8);
        }
    }
    // Bytes left over would mean that mask and tile numbers do not belong together.
    EXPECT_EQ(next, bytes.size());
    return result;
}

TEST(GraphicsImport, ShowsWhatWasDrawn) {
    for (const char* id : {"belvan", "corrith", "quenloe"}) {
        SCOPED_TRACE(id);
        const KitDump& dump = drawn_dump(id);
        const TestGame game = dump.imported({CHECKS, STEPS, SECTIONS});
        const GameData& data = *game;
        Gen2Kit kit(id);
        const SketchBook creatures(kit, "creatures.sketch.txt"), letters(kit, "letters.sketch.txt"),
            people(kit, "people.sketch.txt");
        // The sketches are what the imported pixels are measured against. They are references, so
        // the three books have to live to the end of the loop body.
        const Sketch &fox = *creatures.find("KILNFOX"), &deer = *creatures.find("EMBERHART"),
                     &letter = *letters.find("Q"), &egg = *creatures.find("EGG");

        EXPECT_EQ(data.pictures().picture_pixels(data.pictures().species_pic(5)), fox.front(48));
        EXPECT_EQ(data.pictures().picture_pixels(data.pictures().species_pic(5, true)),
                  fox.back(48));
        // Forms count from 0 in this call, so A is 0 and Q is 16. Species 201 without a form shows
        // the A, as tested below.
        EXPECT_EQ(data.pictures().picture_pixels(data.pictures().glyvane_pic(16)),
                  letter.front(40));
        EXPECT_EQ(data.pictures().picture_pixels(data.pictures().glyvane_pic(16, true)),
                  letter.back(48));
        EXPECT_EQ(data.pictures().picture_pixels(data.pictures().species_pic(201)),
                  letters.find("A")->front(40));
        EXPECT_EQ(data.pictures().picture_pixels(data.pictures().egg_pic()), egg.front(40));
        EXPECT_EQ(data.pictures().picture_pixels(data.pictures().trainer_pic(1)),
                  people.find("MASON")->front(56));
        EXPECT_EQ(data.pictures().picture_pixels(data.pictures().player_backpic("tovan")),
                  people.find("BOY")->back(48));
        EXPECT_EQ(data.pictures().atlas("front").decoded, 251);
        // The third edition has one player back picture more, the one asked for as nerra below.
        EXPECT_EQ(data.pictures().atlas("player_back").decoded, kit.third() ? 3 : 2);

        EXPECT_EQ(bool(data.pictures().pic_animation(5)), kit.third());
        EXPECT_EQ(bool(data.pictures().atlas("front_anim")), kit.third());
        if (!kit.third()) {
            // The other editions have no animations and no second back picture, so the rest would
            // find nothing to compare.
            continue;
        }
        EXPECT_EQ(data.pictures().picture_pixels(data.pictures().player_backpic("nerra")),
                  people.find("GIRL")->back(48));
        for (std::size_t frame = 0; frame < 2; ++frame) {
            // Form 0 means a species without forms. Other forms count from 1 here but from 0 in
            // glyvane_pic, hence the step down: form 17 is letter 16, the Q.
            const auto moving = [&](int species, int form) {
                return animated(data,
                                form ? data.pictures().glyvane_pic(form - 1)
                                     : data.pictures().species_pic(species),
                                data.pictures().species_pic_animation(species, form),
                                *data.pictures().pic_animation(species, form), frame);
            };
            EXPECT_EQ(moving(5, 0), fox.front(48, fox.frames[frame]));
            EXPECT_EQ(moving(244, 0), deer.front(56, deer.frames[frame]));
            EXPECT_EQ(moving(201, 17), letter.front(40, letter.frames[frame]));
        }
        // The egg has its own picture, extra cell and animation, outside the numbering of the
        // species.
        EXPECT_EQ(
            animated(data, data.pictures().egg_pic(), data.pictures().egg_pic_animation_cell(),
                     *data.pictures().egg_pic_animation(), 0),
            egg.front(40, egg.frames[0]));
    }
}

TEST(GraphicsImport, LeavesOutWhatCannotBeRight) {
    // A copy, as the shared dump has to stay whole for the other tests.
    KitDump dump = drawn_dump("quenloe");
    const auto break_at = [&](int offset, std::initializer_list<std::uint8_t> bytes) {
        std::ranges::copy(bytes, dump.bytes.begin() + offset);
    };
    // Two faults in different pictures: the size byte of species 5 spoils its front, the pointer
    // of species 6 its back. Each atlas should therefore lose one of 251 and no more.
    break_at(base_stats_offset(*dump.layout, 5) + Gen2Layout::OFFSET_PIC_SIZE, {0xFF});
    break_at(pic_pointer_offset(*dump.layout, 6, true), {200});
    // Made after the damage, so that the ROM it is given contains the broken bytes.
    const auto job = job_on(dump);
    for (const ImportStep& step : std::span(STEPS).first(2)) {
        step.finish(*job);
    }
    EXPECT_EQ(int_of(record_of(job->atlases(), "front"), "decoded"), 250)
        << "a size beyond the cell leaves it blank";
    EXPECT_EQ(int_of(record_of(job->atlases(), "back"), "decoded"), 250);
    // A still picture that cannot be decoded is left blank and the import goes on, but here the
    // animations make the whole job fail.
    import_pic_anims(*job);
    EXPECT_EQ(job->outcome().message, "Could not decode pic animations.");
}

TEST(SheetImport, ListsEachSheetOfTheEdition) {
    const auto sheets = [](const KitDump& dump) {
        const auto job = job_on(dump);
        import_shrink_pics(*job);
        import_tiles(*job);
        EXPECT_FALSE(job->failed());
        // The pair holds its own copies, since the job ends with this call. The cache in memory
        // can still be read through its copy.
        return std::pair(job->sheets(), job->cache());
    };
    const KitDump &first = drawn_dump("belvan"), &third = drawn_dump("quenloe");
    const auto [old_sheets, old_cache] = sheets(first);
    const auto [new_sheets, new_cache] = sheets(third);
    // 128 glyphs in a single row: 128 * 8 = 1024 pixels wide and 8 high.
    EXPECT_EQ(
        old_sheets.at("font"),
        Value(Record{
            {"width", 1024}, {"height", 8}, {"tiles", 128}, {"first_code", 128}, {"bits", 1}}));
    // 56 pixels are 7 tiles, in line with the 784 bytes that the check wants for a shrink picture.
    EXPECT_EQ(int_of(record_of(old_sheets, "shrink_2"), "height"), 56);
    for (const char* name : {"map_entry_sign", "gender_screen", "card_pic_female",
                             "card_right_corner", "intro_player_male"}) {
        EXPECT_FALSE(has(old_sheets, name)) << name;
        EXPECT_TRUE(has(new_sheets, name)) << name;
    }
    EXPECT_EQ(old_cache.read_indices(RomCache::tile("card_pic_male")),
              new_cache.read_indices(RomCache::tile("card_pic_male")))
        << "one edition stores the player column by column";

    // What the layout does not know is there all the same, and blank.
    KitDump poor = first;
    // The copied dump still points to the layout of the first, so it gets one of its own before
    // the edits. Otherwise the shared dump would change for other tests too.
    poor.layout = std::make_shared<Gen2Layout::LayoutProfile>(*first.layout);
    poor.layout->up_arrow = {};
    poor.layout->credits.gfx = 0;
    poor.layout->credits.frames = {};
    const auto [poor_sheets, poor_cache] = sheets(poor);
    EXPECT_EQ(int_of(record_of(poor_sheets, "up_arrow"), "bits"), 2);
    // One blank tile: 8 * 8 pixels, all colour 0.
    EXPECT_EQ(poor_cache.read_indices(RomCache::tile("up_arrow")), Bytes(64));
    const Record& none = record_of(poor_sheets, "credits_mons");
    // The fallback of -1 tells a width of 0 from a missing field.
    EXPECT_EQ(int_of(none, "width", -1), 0);
    EXPECT_EQ(int_of(none, "height"), 8);
}

TEST(PaletteImport, KeepsTheCartridgesOwnWords) {
    const KitDump &first = drawn_dump("belvan"), &third = drawn_dump("quenloe");
    struct Case {
        const char* what;
        ManifestSection::Reader* read;
        const KitDump& dump;
        Value expected;
    };
    // The words are kept as they stand in the cartridge, not turned into red, green and blue: 703
    // is the $02BF that the check expects of hp_yellow. A table that the edition lacks gives an
    // empty list.
    const Case cases[] = {
        {"bars", read_bar_palettes, first,
         Record{{"hp_green", List{16222, 736}},
                {"hp_yellow", List{16222, 703}},
                {"hp_red", List{16222, 31}},
                {"exp", List{16222, 32292}}}},
        {"a table that the edition lacks", read_gender_screen_palette, first, List()},
        {"the same in the third", read_gender_screen_palette, third, List{32767, 32713, 32097, 0}},
        {"text background", read_text_bg_palette, third, List{32767, 29288, 16549, 0}},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(c.read(c.dump.rom(), *c.dump.layout), c.expected) << c.what;
    }

    const Value pages = read_stats_screen_palettes(third.rom(), *third.layout);
    // The last of the three, 32753, is the $7FF1 that the check expects of tint 2.
    EXPECT_EQ(as_record(pages).at("tints"), Value(List{32383, 15349, 32753}));
    // Without a layout the record is empty, not a record of empty lists.
    EXPECT_TRUE(as_record(read_stats_screen_palettes(third.rom(), {})).empty());

    const Value read = read_card_palettes(first.rom(), *first.layout);
    const RomFile rom = first.rom();
    std::vector<std::int64_t> found;
    // Only the first colour of each pair is compared, which is enough to tell the order.
    for (const Value& pair : list_of(as_record(read), "background")) {
        found.push_back(int_at(as_list(pair), 0));
    }
    std::vector<std::int64_t> expected;
    // The card does not follow the order of the trainer palettes: its third pair is entry 3, at 3
    // * 4 = 12 bytes, and the last three run backwards. An entry is two colours of two bytes.
    for (const int entry : {0, 1, 3, 2, 4, 7, 6, 5}) {
        expected.push_back(rom.u16le(first.layout->trainer_palettes + entry * 4));
    }
    EXPECT_EQ(found, expected);

    // A copy of the layout itself, so that taking out the dark palette leaves the shared dump as
    // it was.
    Gen2Layout::LayoutProfile bright = *first.layout;
    bright.battle_transition.dark_palette = Gen2Layout::ABSENT;
    const Value transition = read_transition_palettes(rom, bright);
    // The absent palette leaves no key behind, so day stands alone.
    EXPECT_EQ(as_record(transition).size(), 1u);
    EXPECT_TRUE(has(as_record(transition), "day"));
}

} // namespace
} // namespace tavrel::Gen2Import
