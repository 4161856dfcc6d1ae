/*
 * Checks how layout profiles are made from edition facts and how places in the dump are worked out
 * from them. Most tests fill a blank profile with made-up places, turn it into a facts file, add
 * that to EditionFacts and read it back through for_id. Others skip the facts and pass such a
 * profile straight to the offset functions, comparing distances, since the places themselves mean
 * nothing. The last tests cover pointers followed through a small dump, the text runs of each
 * edition and the rules for tiles and letters.
 */
#include <gtest/gtest.h>

#include "game/gen2/layout/creatures/creature_offsets.h"
#include "game/gen2/layout/creatures/trainer_offsets.h"
#include "game/gen2/layout/format_rules.h"
#include "game/gen2/layout/layout_fields.h"
#include "game/gen2/layout/layouts.h"
#include "game/gen2/layout/screens/screen_offsets.h"
#include "game/gen2/layout/texts/text_runs.h"
#include "game/gen2/layout/world/world_offsets.h"
#include "game/rom/edition_facts.h"

namespace tavrel::Gen2Layout {
namespace {

/// A profile whose supplied places are all different.
LayoutProfile full_profile(std::string_view id) {
    LayoutProfile layout = blank_profile(id);
    // Supplied places become 101000, 102000 and so on, while those that blank_profile already
    // knows keep their values. As no two supplied places are equal, a field that is read into the
    // wrong slot shows up in differences().
    int next = 100000;
    // The fields point into the profile, so writing through them changes the layout that is
    // returned.
    for (const LayoutField& field : fields_of(layout)) {
        if (*field.place == NOT_SUPPLIED) {
            *field.place = next += 1000;
        }
    }
    return layout;
}

Record file_of(const LayoutProfile& layout, Record texts = {}) {
    // A hash of the right length in hexadecimal digits. It belongs to no dump.
    return Record{{"sha1", std::string(40, 'a')},
                  {"layout", layout_facts(layout)},
                  {"texts", std::move(texts)}};
}

/// Texts that only the facts know.
const Record GUESTS = {{"battle_tower.first_trainer", "ADA"}, {"battle_tower.last_trainer", "BO"}};

std::vector<std::string> differences(const LayoutProfile& one, const LayoutProfile& other) {
    // Copies, because fields_of hands out pointers through which a profile can be changed.
    LayoutProfile a = one, b = other;
    const auto left = fields_of(a), right = fields_of(b);
    std::vector<std::string> paths;
    // Fields are paired by index, so both profiles must list the same fields in the same order.
    // Compare only profiles whose lists of palettes are equally long.
    for (std::size_t i = 0; i < left.size(); ++i) {
        if (*left[i].place != *right[i].place) {
            paths.push_back(left[i].path);
        }
    }
    return paths;
}

TEST(Layouts, AreReadFromFactsAndRefusedForTheFirstMissingOne) {
    for (const std::string_view id : {"belvan", "quenloe"}) {
        SCOPED_TRACE(id);
        const LayoutProfile full = full_profile(id);
        EditionFacts facts;
        // Takes the place of nothing yet, but later calls of add with the same id replace the
        // facts given here.
        ASSERT_TRUE(facts.add(id, file_of(full, GUESTS)));
        const LayoutResult read = for_id(id, facts);
        ASSERT_TRUE(read.ok) << read.message;
        // The round trip through the facts must lose no place and invent none.
        EXPECT_EQ(differences(full, *read.profile), std::vector<std::string>());

        // What a blank profile lacks is exactly what the facts have to supply. Each of these is
        // taken out in turn from an otherwise full profile.
        for (const std::string& path : missing_fields(blank_profile(id))) {
            LayoutProfile holed = full;
            for (const LayoutField& field : fields_of(holed)) {
                if (field.path == path) {
                    *field.place = NOT_SUPPLIED;
                }
            }
            facts.add(id, file_of(holed, GUESTS));
            const LayoutResult refused = for_id(id, facts);
            EXPECT_FALSE(refused.ok) << path;
            EXPECT_EQ(refused.profile, nullptr);
            if (!path.starts_with("special_map_palettes")) { // a list closes up
                // One hole must lead to one fault, so that a single gap does not drag others into
                // the report.
                EXPECT_EQ(refused.faults.size(), 1u);
                EXPECT_NE(refused.detail.find(path + " is missing"), std::string::npos);
            }
        }
    }
}

TEST(Layouts, TellAbsentFromZeroFromNonsense) {
    struct Case {
        const char* what;
        Value value;
        bool ok;
        int read;
    };
    // A place must be a whole number from 1 to 0x1FFFFF, the last byte of a dump of 2 MiB. Values
    // are refused and not bent into shape: 4096.5 is not rounded, and "4096" is not parsed. For
    // refused values the last column is not looked at.
    const Case cases[] = {
        {"absent", -1, false, 0},
        {"the first byte, where nothing lies", 0, false, 0},
        {"the last byte", 0x1FFFFF, true, 0x1FFFFF},
        {"beyond the dump", 0x200000, false, 0},
        {"below everything", -2, false, 0},
        {"beyond any number", 1e300, false, 0},
        {"between two bytes", 4096.5, false, 0},
        {"a text", "4096", false, 0},
        {"nothing", nullptr, false, 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Record file = file_of(full_profile("quenloe"), GUESTS);
        // Overwrites one place in a complete file, so the single fault that the message counts can
        // only be this one.
        file["layout"].as_object()["velldex"].as_object()["gfx"] = c.value;
        EditionFacts facts;
        facts.add("quenloe", file);
        const LayoutResult result = for_id("quenloe", facts);
        ASSERT_EQ(result.ok, c.ok);
        if (c.ok) {
            EXPECT_EQ(result.profile->velldex.gfx, c.read);
        } else {
            EXPECT_EQ(result.message, "The facts of Quenloe are not complete: 1 of no use.");
            EXPECT_TRUE(result.detail.starts_with("layout.velldex.gfx is ")) << result.detail;
        }
    }
}

TEST(Layouts, TheSecondEditionFollowsTheFirst) {
    EditionFacts facts;
    facts.add("corrith", Record{{"sha1", std::string(40, 'b')}});
    // Corrith has its own hash here, but that alone is not enough while there are no facts of
    // belvan to build on.
    EXPECT_EQ(for_id("corrith", facts).reason, "missing_fact");

    facts.add("belvan", file_of(full_profile("belvan"), {{"first", "ONE"}, {"last", "TWO"}}));
    const LayoutResult belvan = for_id("belvan", facts);
    LayoutResult corrith = for_id("corrith", facts);
    ASSERT_TRUE(belvan.ok && corrith.ok) << corrith.message;
    // With no layout facts of its own, corrith takes over belvan's places except at these fifteen
    // paths, where the profile has values of its own. The list is compared in the order of
    // fields_of, so moving a field there changes the expected order here.
    EXPECT_EQ(differences(*belvan.profile, *corrith.profile),
              (std::vector<std::string>{
                  "item_attributes", "item_status_actions", "item_healing_hp", "happiness_changes",
                  "overworld_icons", "held_item_icons", "copyright.string", "kestrune_presents.gfx",
                  "kestrune_presents.stars", "title.logo_top", "title.tilemap", "title.trail_tiles",
                  "title.bird", "title.bird_tiles", "bc_intro.section"}));
    // Not a value from full_profile, whose made-up places are all multiples of 1000.
    EXPECT_EQ(corrith.profile->title.bird, 934432);
    EXPECT_TRUE(corrith.profile->battle_text.belvan_corrith);

    // Also where a dump of the first has moved something that is known of both.
    LayoutProfile moved = full_profile("belvan");
    // A place that both editions share follows belvan when its facts move it. The bird differs
    // between the two, so belvan's 1234 must not reach corrith.
    moved.named_items.no_evolution = moved.named_items.no_evolution + 1;
    moved.title.bird = 1234;
    facts.add("belvan", file_of(moved, {{"first", "ONE"}, {"last", "TWO"}}));
    // Read again, because the facts were replaced after the earlier profile was made.
    corrith = for_id("corrith", facts);
    EXPECT_EQ(corrith.profile->named_items.no_evolution, moved.named_items.no_evolution);
    EXPECT_EQ(corrith.profile->title.bird, 934432);

    // What its own facts say wins, down to a single place or text.
    facts.add("corrith", Record{{"sha1", std::string(40, 'b')},
                                {"layout", Record{{"title", Record{{"bird", 5}}}, {"font", 6}}},
                                {"texts", Record{{"last", "THREE"}}}});
    corrith = for_id("corrith", facts);
    ASSERT_TRUE(corrith.ok);
    // Own facts are laid over belvan's entry by entry. Naming the bird does not discard the rest
    // of the title, and giving the text "last" leaves "first" as belvan has it.
    EXPECT_EQ(corrith.profile->title.bird, 5);
    EXPECT_EQ(corrith.profile->font, 6);
    EXPECT_EQ(corrith.profile->text("first"), "ONE");
    EXPECT_EQ(corrith.profile->text("last"), "THREE");

    Record broken = file_of(full_profile("belvan"));
    // The fault lies in belvan's facts though corrith is asked for, so the detail has to name the
    // file in which it is to be mended.
    broken["layout"].as_object()["base_stats"] = "here";
    facts.add("belvan", broken);
    EXPECT_TRUE(for_id("corrith", facts).detail.starts_with("belvan.json: layout.base_stats is "));
}

TEST(Layouts, CarryWhatIsKnownOfTheEditions) {
    EditionFacts facts;
    facts.add("belvan", file_of(full_profile("belvan"), {{"trainer_last_class", "OURS"}}));
    facts.add("quenloe", file_of(full_profile("quenloe"), GUESTS));
    const LayoutResult first = for_id("belvan", facts), third = for_id("quenloe", facts);
    ASSERT_TRUE(first.ok && third.ok);
    const LayoutProfile &belvan = *first.profile, &quenloe = *third.profile;

    // A text from the facts goes before the built-in one, which quenloe shows where its facts are
    // silent.
    EXPECT_EQ(belvan.text("trainer_last_class"), "OURS");
    EXPECT_EQ(quenloe.text("trainer_last_class"), "MYSTICALMAN");
    EXPECT_EQ(map_count(belvan), 368);
    EXPECT_EQ(map_count(quenloe), 388);
    // One more than the highest tileset number, 28 or 36, as number 0 is counted too.
    EXPECT_EQ(tileset_count(belvan), 29);
    EXPECT_EQ(tileset_count(quenloe), 37);
    EXPECT_EQ(tileset_block_count(quenloe, 31), 40);
    EXPECT_EQ(credits_mon_tiles(belvan), 208);
    EXPECT_EQ(credits_mon_tiles(quenloe), 256);
    EXPECT_EQ(animation_assets(belvan).size(), 5u);
    EXPECT_EQ(animation_assets(quenloe)[2].name, "fountain");
    EXPECT_FALSE(has_battle_tower(belvan) || has_pic_anim(belvan));
    EXPECT_TRUE(has_battle_tower(quenloe) && has_pic_anim(quenloe));
    // 0xE8DB2 is 953778, again no multiple of 1000, so it was known before full_profile filled the
    // gaps.
    EXPECT_EQ(quenloe.wave_samples, 0xE8DB2);
    EXPECT_EQ(quenloe.special_map_palettes.size(), 6u);

    // Belvan's stored banks have no common distance to the real ones: 19 gains 12, 31 gains 15,
    // and 18 stays as it is. Quenloe turns the same 19 into 73.
    for (const auto& [stored, real] : {std::pair(19, 31), {20, 32}, {31, 46}, {18, 18}}) {
        EXPECT_EQ(fix_pic_bank(belvan, stored), real);
    }
    EXPECT_EQ(fix_pic_bank(quenloe, 19), 73);

    EXPECT_EQ(for_id("tarsel", facts).message, "No layout for tarsel.");
    EXPECT_FALSE(is_characterised("falvik") || is_characterised(""));
    // Answers from the id alone; no facts of corrith were added in this test.
    EXPECT_TRUE(is_characterised("corrith"));
}

TEST(Layouts, RecordsLieAtTheirStrideFromTheirTable) {
    const LayoutProfile p = full_profile("quenloe");
    struct Case {
        const char* what;
        int offset, table, distance;
    };
    // Strides can be read from the distances. Base stats count from 1, so 250 * 32 = 8000, while
    // palettes count from 0, so species 1 is at 8. Pictures take 6 bytes, the front pointer first
    // and the back 3 bytes later; form 25 gives 25 * 6 + 3 = 153, so forms count from 0. A
    // negative distance means that the data lies before the table by which it is found.
    const Case cases[] = {
        {"first species name", species_name_offset(p, 1), p.species_names, 0},
        {"last base stats", base_stats_offset(p, 251), p.base_stats, 8000},
        {"colours of species 1", palette_offset(p, 1), p.palettes, 8},
        {"back of species 1", pic_pointer_offset(p, 1, true), p.pic_pointers, 3},
        {"front of species 2", pic_pointer_offset(p, 2, false), p.pic_pointers, 6},
        {"back of form 25", glyvane_pic_pointer_offset(p, 25, true), p.glyvane_pic_pointers, 153},
        {"class 1's music", trainer_encounter_music_offset(p, 1), p.trainer_encounter_music, 1},
        {"class 2's attributes", trainer_attributes_offset(p, 2), p.trainer_attributes, 7},
        {"tower woman's last words", battle_tower_text_offset(p, true, 0, 2),
         p.battle_tower.trainer_text, 385},
        {"tower creature", battle_tower_mon_offset(p, 1, 2), p.battle_tower.mons, 23 * 59},
        {"second tileset", tileset_offset(p, 1), p.tilesets, 15},
        {"second icon", overworld_icon_offset(p, 2), p.overworld_icons, 128},
        {"icon pointers", icon_pointers_offset(p), p.overworld_icons, -78},
        {"icons of the species", mon_menu_icons_offset(p), p.overworld_icons, -329},
        {"second frame", frame_offset(p, 1), p.frames, 48},
        {"text box tiles", font_extra_offset(p), p.font, -512},
        {"summary tiles", stats_tiles_offset(p), p.enemy_hud, -272},
        {"last page's tint", stats_page_tint_offset(p, 2), p.stats_screen_palettes, 28},
        {"upper case names", name_input_table_offset(p, 2), p.name_input_chars, 187},
        {"upper case boxes", name_input_table_offset(p, 3), p.name_input_chars, 272},
        {"naming border", naming_border_offset(p), p.name_input_chars, -48},
        {"naming cursor", naming_cursor_offset(p), p.name_input_chars, -32},
        {"naming lines", naming_under_line_offset(p), p.name_input_chars, 390},
        {"mail's lower case", mail_input_table_offset(p, 1), p.mail.input_chars, 114},
        {"pockets", pack_gfx_offset(p), p.pack.menu_gfx, 1280},
        {"nest icon", dex_nest_icon_offset(p), p.town_map.durnholt, 361},
        {"fly label", fly_map_label_offset(p), p.town_map.durnholt, 377},
        {"credits' creatures", credits_mon_gfx_offset(p), p.credits.gfx, 144},
        {"shared palette 27", predef_palette_offset(p, 27), p.predef_pals, 216},
        {"name rater's last", name_rater_text_offset(p, "named"), p.name_rater_text, 45},
        {"a mart text", mart_text_offset(p, "sell_price"), p.mart_text, 362},
        {"a PC text", vellcenter_pc_text_offset(p, "closed"), p.vellcenter_pc, 1094},
        {"a slots text", slots_text_offset(p, "darn"), p.slots_result_text, 5},
        {"day care, fourth run", day_care_text_offset(p, "left_with_man"),
         p.day_care_left_with_text, 5},
        {"an irregular run", special_text_offset(p, "bug_contest", "third_score"),
         p.bug_contest_text, 64},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(c.offset - c.table, c.distance) << c.what;
    }

    // With no table to start from, the result must be ABSENT itself. Adding a distance to ABSENT
    // would give a number that looks like a place. Unknown names and species outside the table get
    // the same answer.
    const LayoutProfile none;
    for (const int offset :
         {species_name_offset(none, 9), icon_pointers_offset(none), map_record_offset(none, 0, 1),
          fly_map_label_offset(none), mart_text_offset(none, "welcome"),
          name_rater_text_offset(none, "hello"), stats_page_tint_offset(none, 1),
          mart_text_offset(p, "unknown"), day_care_text_offset(p, "unknown"),
          dex_entry_offset(p, 257, 0x4000), dex_entry_offset(p, 0, 0x4000)}) {
        EXPECT_EQ(offset, ABSENT);
    }
    // Entry 65 is in bank 110, and 0x4001 is the second byte of a bank's window, which gives 110 *
    // 0x4000 + 1 = 1802241.
    EXPECT_EQ(dex_entry_offset(p, 65, 0x4001), 110 * 0x4000 + 1);
    // Indices outside the tables count as empty groups and tilesets.
    EXPECT_EQ(map_group_count(p, 0) + map_group_count(p, 27) + tileset_block_count(p, -1), 0);
}

TEST(Layouts, FollowPointersOnlyInsideTheDump) {
    Bytes bytes(0x8000);
    LayoutProfile p;
    // All four tables share one spot in bank 1, so the few bytes set below serve each of them in
    // its own format.
    p.glyvane_words = p.hollick_ratings = p.credits.strings = p.town_map.landmarks = 0x7F00;
    p.credits.strings_bank = 3;
    p.credits.string_count = 2;
    bytes[0x7F02] = 0x34; // the second word of a table, and a landmark's name
    bytes[0x7F03] = 0x52; // a rating's text lies at 0x0052
    const RomFile rom = RomFile::from_bytes(std::move(bytes));
    // Word 1 is at 0x7F02 and reads 0x5234. In bank 1 a near pointer equals its offset, so the
    // result is the same number. A landmark has its name pointer 2 bytes into the record and thus
    // reads the same word.
    EXPECT_EQ(glyvane_word_offset(rom, p, 1), 0x5234);
    EXPECT_EQ(landmark_name_offset(rom, p, 0), 0x5234);
    // The bank comes from strings_bank and not from the table's own place: 3 * 0x4000 + 0x1234 =
    // 0xD234.
    EXPECT_EQ(credits_string_offset(rom, p, 1), 0xD234);
    // Only the distance between two stubs is compared, which leaves out where the run begins.
    EXPECT_EQ(hollick_text_stub_offset(rom, p, "closed") - hollick_text_stub_offset(rom, p, "ask"),
              110);

    // From here 53 bytes remain, one fewer than 27 words need.
    p.glyvane_words = 0x8000 - 53;
    // The rating's text pointer takes bytes 3 and 4 of the record, and with 4 bytes left its
    // second half would be past the end.
    p.hollick_ratings = 0x8000 - 4;
    p.town_map.landmarks = ABSENT;
    for (const int offset :
         {glyvane_word_offset(rom, p, 0), glyvane_word_offset(rom, p, 27),
          landmark_name_offset(rom, p, 0), credits_string_offset(rom, p, 2),
          credits_string_offset(rom, p, -1), hollick_text_stub_offset(rom, p, "ask")}) {
        EXPECT_EQ(offset, ABSENT);
    }
}

TEST(TextRuns, AreThoseOfTheEdition) {
    const LayoutProfile belvan = full_profile("belvan"), quenloe = full_profile("quenloe");
    const auto third = battle_text_order(quenloe), first = battle_text_order(belvan);
    ASSERT_EQ(third.size(), 194u);
    // An empty name keeps the place of an entry without a text, so that the later ones keep their
    // index.
    EXPECT_EQ(third[59], "");
    // A profile with no edition set gets the same order as quenloe.
    EXPECT_EQ(third, battle_text_order(LayoutProfile()));
    ASSERT_EQ(first.size(), 189u);
    EXPECT_EQ(std::ranges::count(first, ""), 0);
    const auto trapped = std::ranges::find(first, "WasTrappedText");
    ASSERT_NE(trapped, first.end());
    // The neighbours show that the shorter list keeps its order around this text. The indexing
    // needs one entry on either side of it.
    EXPECT_EQ(trapped[-1], "UsedBindText");
    EXPECT_EQ(trapped[1], "WrappedByText");

    int in_first = 0, in_third = 0;
    for (const SpecialTextRun& run : SPECIAL_TEXT_RUNS) {
        // Each true adds 1, so these count the runs that an edition has.
        in_first += has_special_text_run(belvan, run.name);
        in_third += has_special_text_run(quenloe, run.name);
    }
    EXPECT_EQ(in_first, 10);
    EXPECT_EQ(in_third, 14);
    EXPECT_FALSE(has_special_text_run(quenloe, "unknown"));
    EXPECT_EQ(special_text_offset(belvan, "vell_seer", "trade"), ABSENT);
    EXPECT_EQ(special_text_names("trade"),
              (std::vector<std::string_view>{"was_sent", "bids_farewell", "name_bids_farewell",
                                             "take_good_care", "for_your_mon_sends", "ot_sends",
                                             "will_trade", "for_your_mon_will_trade"}));
    EXPECT_EQ(names_of_runs(DAY_CARE_TEXT_RUNS).size(), 33u);
}

TEST(FormatRules, PlaceTilesAndLetters) {
    // A picture is placed column by column in a box 7 tiles high. With side 5 it starts at column
    // 1, row 2, so tile 0 goes to 7 + 2 = 9 and tile 24 to 5 * 7 + 6 = 41. Tile 25 is no longer
    // part of the picture and follows the box at 49. Sides 7 and 0 change nothing.
    for (const auto& [tile, side, place] :
         {std::array{0, 5, 9}, {24, 5, 41}, {25, 5, 49}, {3, 7, 3}, {8, 0, 8}}) {
        EXPECT_EQ(pic_anim_box_tile(tile, side), place);
    }
    // Letters are two tiles wide and high, eight to a band of 32 codes. Z has index 25 = 3 * 8 +
    // 1, so its code is 3 * 32 + 2 = 98. Codes that are not the top left tile of a letter, such as
    // 3 or 16, give an empty text.
    for (const auto& [code, letter] : {std::pair<int, std::string_view>(0, "A"),
                                       {14, "H"},
                                       {16, ""},
                                       {32, "I"},
                                       {98, "Z"},
                                       {100, "-"},
                                       {102, ""},
                                       {3, ""},
                                       {-2, ""}}) {
        EXPECT_EQ(glyvane_wall_letter(code), letter) << code;
    }
    EXPECT_EQ(pic_anim_bitmask_bytes(4) + pic_anim_bitmask_bytes(8), 0);
    // One bit for each tile, rounded up to bytes: 25 bits take 4 bytes and 49 take 7. Sides 4 and
    // 8 are no picture sizes and give 0.
    EXPECT_EQ(pic_anim_bitmask_bytes(5), 4);
    EXPECT_EQ(pic_anim_bitmask_bytes(7), 7);
    // One byte for the item and four for the moves.
    EXPECT_EQ(trainer_mon_extra_size(TRAINER_MON_ITEM_MOVES), 5);
    // 10 is inside the range of type numbers and still no matchup type; 28 and -1 are outside it.
    EXPECT_FALSE(is_matchup_type(10) || is_matchup_type(28) || is_matchup_type(-1));
}

} // namespace
} // namespace tavrel::Gen2Layout
