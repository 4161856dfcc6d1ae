/*
 * Checks how an edition's layout profile is completed and looked up. A blank profile leaves some
 * places open, supplied facts close them, and for_id answers either a usable profile or a refusal
 * that names the faults. Places and texts can also pass from an elder edition to its follower,
 * under rules of precedence that the tests spell out. The last two tests turn to raw pointers and
 * to species and map numbers, where input out of range answers -1, 0 or false.
 */
#include <gtest/gtest.h>

#include "game/gen3/layout/layout_fields.h"
#include "game/gen3/layout/layouts.h"
#include "game/gen3/layout/maps.h"
#include "game/gen3/layout/pointers.h"
#include "game/gen3/layout/species.h"
#include "game/rom/edition_facts.h"

namespace tavrel::Gen3Layout {
namespace {

/// Facts that supply every open place.
Record whole_facts(std::string_view id) {
    LayoutProfile layout = blank_profile(id);
    int place = 0x400000;
    // The fields point into the local layout, so writing through field.place changes the profile
    // that layout_facts then turns into a record. The first open place becomes 0x400010 and each
    // later one lies 16 higher, so no two share a value.
    for (const LayoutField& field : fields_of(layout)) {
        if (field.known == NOT_SUPPLIED) {
            *field.place = place += 16;
        }
    }
    return Record{{"sha1", std::string(40, 'a')}, {"layout", layout_facts(layout)}};
}

TEST(Gen3Layouts, OnlyTheTilesetsMotionIsOpen) {
    struct Case {
        std::string_view id;
        std::size_t open;
    };
    const Case cases[] = {{RomRegistry::FALVIK, 47},
                          {RomRegistry::PELLISK, 47},
                          {RomRegistry::HADRUNE, 13},
                          {RomRegistry::WENTHAL, 13},
                          {RomRegistry::THESSOL, 60}};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.id);
        const std::vector<std::string> open = missing_fields(blank_profile(c.id));
        EXPECT_EQ(open.size(), c.open);
        EXPECT_TRUE(std::ranges::all_of(
            open, [](const std::string& path) { return path.starts_with("tileset_anims."); }));

        // Without facts the edition is refused, with one fault for each open field and the first
        // of them named in the detail.
        EditionFacts facts;
        const LayoutResult refused = for_id(c.id, facts);
        EXPECT_FALSE(refused.ok);
        EXPECT_NE(refused.detail.find(open.front()), std::string::npos) << refused.detail;
        EXPECT_EQ(refused.faults.size(), c.open);

        ASSERT_TRUE(facts.add(c.id, whole_facts(c.id)));
        EXPECT_TRUE(for_id(c.id, facts).ok) << for_id(c.id, facts).message;

        // The count is not an open field, so a supplied value is checked even where the profile
        // already knows one. The second add for the same id must replace the first, or the layout
        // would still pass.
        Record lacking = whole_facts(c.id);
        lacking["layout"].as_object()["movement_type_count"] = ABSENT;
        ASSERT_TRUE(facts.add(c.id, lacking));
        EXPECT_TRUE(for_id(c.id, facts).detail.starts_with("layout.movement_type_count is -1"));
    }
    EXPECT_EQ(for_id(RomRegistry::QUENLOE, {}).message, "No Generation 3 layout for quenloe.");
}

// Facts are given for the elders alone, so Pellisk and Wenthal can pass only if their open places
// are derived.
TEST(Gen3Layouts, TwoEditionsFollowTheirElders) {
    EditionFacts facts;
    ASSERT_TRUE(facts.add(RomRegistry::FALVIK, whole_facts(RomRegistry::FALVIK)));
    ASSERT_TRUE(facts.add(RomRegistry::HADRUNE, whole_facts(RomRegistry::HADRUNE)));
    const LayoutResult falvik = for_id(RomRegistry::FALVIK, facts);
    const LayoutResult pellisk = for_id(RomRegistry::PELLISK, facts);
    const LayoutResult wenthal = for_id(RomRegistry::WENTHAL, facts);
    ASSERT_TRUE(falvik.ok && pellisk.ok && wenthal.ok) << pellisk.message << wenthal.message;

    const auto& elder = falvik.profile->tileset_anims;
    const auto& follower = pellisk.profile->tileset_anims;
    EXPECT_EQ(place_of(elder.routines, "General"), 471012);
    // Routines move by +4 and tables by -112, so one common shift for both would fail here.
    EXPECT_EQ(place_of(follower.routines, "General"), 471016);
    EXPECT_EQ(place_of(follower.routines, "Cave"), place_of(elder.routines, "Cave") + 4);
    EXPECT_EQ(place_of(follower.tables, "LastFour1"), place_of(elder.tables, "LastFour1") - 112);
    // A name that the tables lack answers plain ABSENT, with no shift applied to it.
    EXPECT_EQ(place_of(follower.tables, "Nowhere"), ABSENT);
    EXPECT_EQ(place_of(wenthal.profile->tileset_anims.routines, "General"), 459112);
    EXPECT_EQ(pellisk.profile->species_names, 0x1F7114);
}

TEST(Gen3Layouts, TheirEldersAlsoLendThemTexts) {
    const auto file_with = [](std::string_view id, Record texts) {
        Record file = whole_facts(id);
        file["texts"] = std::move(texts);
        return file;
    };
    const auto text_of_pellisk = [](const EditionFacts& facts, std::string_view name) {
        const LayoutResult pellisk = for_id(RomRegistry::PELLISK, facts);
        // ASSERT_TRUE returns without a value and cannot be used in a lambda that answers a
        // string. A refusal is noted here instead, and the choice below keeps the profile from
        // being read.
        EXPECT_TRUE(pellisk.ok) << pellisk.detail;
        return pellisk.ok ? pellisk.profile->text(name).value() : std::string();
    };
    EditionFacts facts;
    ASSERT_TRUE(facts.add(
        RomRegistry::PELLISK,
        file_with(RomRegistry::PELLISK,
                  {{"game_code", "KTPA"}, {"first_item", "MASTER BALL"}, {"last_type", "DUSK"}})));
    EXPECT_EQ(text_of_pellisk(facts, "first_move"), "POUND") << "without an elder";

    Record elder = file_with(RomRegistry::FALVIK, {{"game_code", "XXXX"},
                                                   {"version", 9},
                                                   {"first_move", "SLAP"},
                                                   {"first_item", "FINE BALL"},
                                                   {"last_type", "NIGHT"},
                                                   {"last_move", 5}});
    // A word in place of a number makes Falvik's own layout fail. Its texts still reach Pellisk,
    // whose layout is whole by its own facts.
    elder["layout"].as_object()["species_names"] = "somewhere";
    ASSERT_TRUE(facts.add(RomRegistry::FALVIK, elder));
    EXPECT_FALSE(for_id(RomRegistry::FALVIK, facts).ok);
    EXPECT_EQ(text_of_pellisk(facts, "first_move"), "SLAP");
    // The elder's text beats the MASTER BALL from Pellisk's facts, unlike last_type, where DUSK
    // holds against NIGHT.
    EXPECT_EQ(text_of_pellisk(facts, "first_item"), "FINE BALL") << "its own form is still open";
    EXPECT_EQ(text_of_pellisk(facts, "last_type"), "DUSK") << "its own wins";
    // The elder gives the number 5 here, which does not count as a text, so the built-in one
    // stays.
    EXPECT_EQ(text_of_pellisk(facts, "last_move"), "PSYCHO BOOST") << "the elder has none";
    EXPECT_EQ(text_of_pellisk(facts, "game_code"), "KTPA") << "each cartridge has its own";
    EXPECT_FALSE(for_id(RomRegistry::PELLISK, facts).profile->texts.contains("version"));
}

TEST(Gen3Layouts, PointersLeadIntoTheDump) {
    EXPECT_EQ(rom_offset(ROM_BASE), 0);
    EXPECT_EQ(rom_offset(ROM_BASE + ROM_WINDOW - 1), static_cast<int>(ROM_WINDOW) - 1);
    // The window is half open: this is the first address past it.
    EXPECT_EQ(rom_offset(ROM_BASE + ROM_WINDOW), -1);
    EXPECT_EQ(rom_offset(0), -1);

    // Pointers to offset 5 and far past the dump.
    const RomFile rom = RomFile::from_bytes({5, 0, 0, 8, 0, 0, 0, 9});
    // After the pointer's place come the bytes needed at its target and the alignment. Offset 5
    // plus 3 bytes just fills the dump of eight, while 4 bytes would end at 9.
    EXPECT_EQ(read_pointer(rom, 0, 3, 1), 5);
    EXPECT_EQ(read_pointer(rom, 0, 4, 1), -1);
    // Left to its default, the alignment refuses the odd target 5.
    EXPECT_EQ(read_pointer(rom, 0, 1), -1);
    EXPECT_EQ(read_pointer(rom, 4, 1, 1), -1);
    // A pointer takes four bytes, and from 6 on only two are left.
    EXPECT_EQ(read_pointer(rom, 6, 0, 1), -1);
}

TEST(Gen3Layouts, SpeciesAndMapsHaveTheirBounds) {
    LayoutProfile layout = blank_profile(RomRegistry::FALVIK);
    layout.species_to_national = 0;
    const RomFile rom = RomFile::from_bytes(Bytes(2 * SPECIES_COUNT, 1));
    // The table holds 0x0101 throughout, so the 0 for species 0 comes from the rule and not from
    // the dump.
    EXPECT_EQ(national_number(rom, layout, 0), 0);
    EXPECT_EQ(national_number(rom, layout, 1), 0x0101);
    EXPECT_EQ(national_number(rom, layout, 411), 0x0101);
    EXPECT_EQ(national_number(rom, layout, 412), 0);

    // Group 0 holds the maps 0 to 53, and group 34 is refused even for map 0.
    EXPECT_TRUE(valid_map(layout, 0, 53));
    EXPECT_FALSE(valid_map(layout, 0, 54));
    EXPECT_FALSE(valid_map(layout, 0, -1));
    EXPECT_FALSE(valid_map(layout, 34, 0));
}

} // namespace
} // namespace tavrel::Gen3Layout
