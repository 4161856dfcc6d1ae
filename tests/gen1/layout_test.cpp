/*
 * Checks how supplied facts become a layout profile and pins entries of the tables around it. The
 * layout tests build a complete record with whole_facts, wrap it with file_of, add it to an
 * EditionFacts and ask for_id, which answers with a profile or with a reason and a detail. Tests
 * of refusals spoil one key of such a complete record, so that key alone explains the outcome. The
 * table tests call lookup functions with literal arguments and share no state.
 */
#include <gtest/gtest.h>

#include <set>

#include "game/gen1/layout/audio.h"
#include "game/gen1/layout/cable_club.h"
#include "game/gen1/layout/facilities.h"
#include "game/gen1/layout/facility_texts.h"
#include "game/gen1/layout/items.h"
#include "game/gen1/layout/layout_fields.h"
#include "game/gen1/layout/layouts.h"
#include "game/gen1/layout/moves.h"
#include "game/gen1/layout/trades.h"
#include "game/import/layout/shared_content.h"
#include "game/rom/edition_facts.h"

namespace tavrel::Gen1Layout {
namespace {

/// Facts that supply every open place, and what they supplied.
Record whole_facts(std::string_view id) {
    LayoutProfile layout = blank_profile(id);
    // Each kind of fact counts in a range of its own, because the range is checked: further down
    // 0x4000 is refused both as code and as memory. The counters step before they are used, so the
    // first numbers handed out are 0x4010, 0x1010 and 0xC801.
    int place = 0x4000, routine = 0x1000, memory = 0xC800;
    for (const LayoutField& field : fields_of(layout)) {
        // Places that blank_profile already knows keep their numbers; only the open ones are
        // filled, each with a number that no other open place of its kind gets.
        if (field.known == NOT_SUPPLIED) {
            *field.place = field.kind == FactKind::FIXED_BANK ? routine += 16
                           : field.kind == FactKind::MEMORY   ? ++memory
                                                              : place += 16;
        }
    }
    return layout_facts(layout);
}

// A SHA-1 has 40 hexadecimal digits, so forty times the letter a has the form of one without
// belonging to a real dump.
Record file_of(Record layout) {
    return Record{{"sha1", std::string(40, 'a')}, {"layout", std::move(layout)}};
}

TEST(Gen1Layouts, EachEditionHasItsOwnPlaces) {
    // A field added to or dropped from the record changes these counts, so they have to be
    // adjusted together with the fields.
    EXPECT_EQ(whole_facts(RomRegistry::TARSEL).size(), 537U);
    EXPECT_EQ(whole_facts(RomRegistry::MIRAVO).size(), 537U);
    EXPECT_EQ(whole_facts(RomRegistry::OSTRIN).size(), 656U);

    std::set<std::string_view> names;
    bool memory = false;
    for (const PlaceRow& row : place_rows()) {
        names.insert(row.name);
        // Switches on at link_enemy_trainer_name, that row included, and off at species_names,
        // that row excluded. The check therefore depends on the order of place_rows: a memory row
        // placed outside this stretch is not compared.
        memory = (memory || row.place == &Places::link_enemy_trainer_name) &&
                 row.place != &Places::species_names;
        // Rows in which either edition has zero or a negative number are skipped, since there is
        // no distance to compare.
        if (memory && row.first > 0 && row.third > 0) {
            // Work memory from the text buffer on lies one byte lower in the third edition.
            const bool moved = row.first >= 0xCF4B && row.first < 0xE000;
            // For example, 0xCF4B in the first edition must be 0xCF4A in the third, while 0xCF4A
            // and everything from 0xE000 up must be equal in both.
            EXPECT_EQ(row.third, row.first - (moved ? 1 : 0)) << row.name;
        }
    }
    // The set swallows duplicates, so the sizes agree only if no name occurs twice.
    EXPECT_EQ(names.size(), place_rows().size());
}

TEST(Gen1Layouts, TheSecondEditionIsTheFirstWithEightPlacesMoved) {
    EditionFacts facts;
    ASSERT_TRUE(facts.add(RomRegistry::TARSEL, file_of(whole_facts(RomRegistry::TARSEL))));
    // The second edition supplies nothing but its font and is still complete: for_id takes the
    // other places from the first edition's facts and shifts those that moved.
    ASSERT_TRUE(facts.add(RomRegistry::MIRAVO, file_of(Record{{"font", 4711}})));
    const LayoutResult tarsel = for_id(RomRegistry::TARSEL, facts);
    const LayoutResult miravo = for_id(RomRegistry::MIRAVO, facts);
    // Stops here on a refusal, because the profiles are dereferenced from now on.
    ASSERT_TRUE(tarsel.ok && miravo.ok) << tarsel.message << miravo.message;

    EXPECT_EQ(miravo.profile->default_names_rival, tarsel.profile->default_names_rival + 2);
    EXPECT_EQ(miravo.profile->credits_the_end, tarsel.profile->credits_the_end + 1);
    EXPECT_EQ(miravo.profile->font, 4711);
    int moved = 0;
    for (const PlaceRow& row : place_rows()) {
        // row.place is a pointer to a member, so one row reads the same field from both profiles;
        // each difference adds one.
        moved += (*miravo.profile).*row.place != (*tarsel.profile).*row.place;
    }
    // Eight places differ by themselves and the ninth is the font given above. 4711 is not a
    // multiple of 16 and lies below the memory range, so whole_facts cannot have handed out the
    // same number.
    EXPECT_EQ(moved, 8 + 1);
    // A place that an edition does not have stays ABSENT and does not make for_id refuse it.
    EXPECT_EQ(tarsel.profile->surfing_minigame, ABSENT);
}

TEST(Gen1Layouts, AnOpenOrImpossiblePlaceRefusesTheEdition) {
    struct Case {
        const char* what;
        const char* key;
        Value value;
        const char* reason;
    };
    // The fixed bank of the Game Boy ends at 0x3FFF, so 0x4000 is the first address too high for
    // print_text; work memory begins at 0xC000, so the same number is too low for event_flags. The
    // text of an unfilled form counts as missing, any other text as wrong.
    const Case cases[] = {
        {"left out", "credits_order", nullptr, "missing_fact"},
        {"beyond the dump", "credits_order", 1 << 20, "wrong_fact"},
        {"negative", "credits_order", ABSENT, "wrong_fact"},
        {"not a number", "credits_order", "here", "wrong_fact"},
        {"as the empty form has it", "credits_order", "an offset in the dump", "missing_fact"},
        {"code outside its bank", "print_text", 0x4000, "wrong_fact"},
        {"memory in the dump", "event_flags", 0x4000, "wrong_fact"},
        {"more sheets than there are names", "emote_sheets", 13, "wrong_fact"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Record layout = whole_facts(RomRegistry::OSTRIN);
        // Null in a case means that the key is taken out, not that null is stored. The key must be
        // one that whole_facts wrote, since the end iterator may not be erased.
        if (c.value.is_null()) {
            layout.stable_erase(layout.find(c.key));
        } else {
            layout[c.key] = c.value;
        }
        EditionFacts facts;
        // Adding succeeds even with a spoilt value; the places are judged only when for_id builds
        // the profile.
        ASSERT_TRUE(facts.add(RomRegistry::OSTRIN, file_of(std::move(layout))));
        const LayoutResult result = for_id(RomRegistry::OSTRIN, facts);
        EXPECT_FALSE(result.ok);
        EXPECT_EQ(result.profile, nullptr);
        EXPECT_EQ(result.reason, c.reason);
        // The detail has to name the culprit by its full path, such as "layout.credits_order is".
        EXPECT_NE(result.detail.find(std::string("layout.") + c.key + " is"), std::string::npos)
            << result.detail;
    }
    EXPECT_FALSE(for_id(RomRegistry::BELVAN, EditionFacts()).ok);
    EXPECT_FALSE(is_characterised(RomRegistry::BELVAN));
    EXPECT_FALSE(is_characterised(""));
}

TEST(Gen1Layouts, TextsLieBehindTheStartOfTheirRun) {
    LayoutProfile layout;
    layout.intro_name_text = 1000;
    layout.colosseum2_text = 2000;
    // The result is the start of the run plus the text's distance from it: 1000 + 72 here and 2000
    // + 75 below. A name that the run does not list gives ABSENT instead of an offset.
    EXPECT_EQ(facility_text_offset(layout, INTRO_NAME_TEXT_AT, "his_name_is"), 1072);
    EXPECT_EQ(facility_text_offset(layout, COLOSSEUM2_TEXT_AT, "ineligible"), 2075);
    EXPECT_EQ(facility_text_offset(layout, COLOSSEUM2_TEXT_AT, ""), ABSENT);
    EXPECT_EQ(facility_text_offset(layout, INTRO_NAME_TEXT_AT, "her_name_is"), ABSENT);
    EXPECT_EQ(facility_text_offset(layout, MART_TEXT_AT, "thanks"), ABSENT);
    EXPECT_EQ(COLOSSEUM2_TEXT_AT.texts().size(), 16U);
    EXPECT_EQ(MART_TEXT_AT.texts().size(), 11U);
}

TEST(Gen1Tables, MovesBecomeMovesOfTheSharedEngine) {
    struct Case {
        const char* what;
        int number, effect, shared;
    };
    // Moves 49 and 91 have effects of their own that override the byte. Move 1 has none, so its
    // rows show the mapping of the byte alone, and bytes outside the table, 87 and -1, fall back
    // to 0 like a plain hit.
    const Case cases[] = {
        {"the move wins over its byte", 49, 3, 41},
        {"so does the one that digs", 91, 39, 155},
        {"special counts as special attack", 1, 13, 13},
        {"accuracy comes after a gap", 1, 14, 15},
        {"a byte out of line", 1, 16, 34},
        {"higher chances share an effect", 1, 34, 4},
        {"a plain hit", 1, 78, 0},
        {"the last byte", 1, 86, 86},
        {"beyond it", 1, 87, 0},
        {"before the first", 1, -1, 0},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(move_effect(c.number, c.effect), c.shared) << c.what;
    }
    // Power works the same way: move 82 replaces the 1 it is given with 40, while 83 passes its 15
    // through.
    EXPECT_EQ(move_power(82, 1), 40);
    EXPECT_EQ(move_power(83, 15), 15);

    // Every byte that the battle asks for stands in one list only.
    std::set<int> residual(RESIDUAL_EFFECTS_1.begin(), RESIDUAL_EFFECTS_1.end());
    residual.insert(RESIDUAL_EFFECTS_2.begin(), RESIDUAL_EFFECTS_2.end());
    // A byte that stood twice, within one list or across both, would make the set smaller than the
    // sum.
    EXPECT_EQ(residual.size(), RESIDUAL_EFFECTS_1.size() + RESIDUAL_EFFECTS_2.size());
}

TEST(Gen1Tables, ItemsOpenTheRightBattleMenu) {
    struct Case {
        std::vector<int> items;
        int menu;
    };
    // Numbers such as 0 and 250 are answered with ITEMMENU_NOUSE rather than with an error.
    const Case cases[] = {
        {{1, 2, 3, 4, 8, 46, 51, 55, 58, 65, 68, 73}, SharedContent::ITEMMENU_CLOSE},
        {{11, 16, 20, 52, 53, 54, 62, 80, 83}, SharedContent::ITEMMENU_PARTY},
        {{0, 6, 21, 22, 40, 79, 196, 250}, SharedContent::ITEMMENU_NOUSE},
    };
    for (const Case& c : cases) {
        for (const int item : c.items) {
            EXPECT_EQ(item_battle_menu(item), c.menu) << "item " << item;
        }
    }
}

TEST(Gen1Tables, TradedCreaturesEvolveByNameOrByNumber) {
    // The first two editions go by the name and ignore the number; the third goes by the number
    // and ignores the name, which is why 75 evolves there with no name at all.
    EXPECT_TRUE(trade_evolves(RomRegistry::TARSEL, 1, "SPOONREK"));
    EXPECT_TRUE(trade_evolves(RomRegistry::MIRAVO, 1, "GRAVLET"));
    EXPECT_FALSE(trade_evolves(RomRegistry::TARSEL, 75, "MUG"));
    EXPECT_FALSE(trade_evolves(RomRegistry::TARSEL, 75, ""));
    EXPECT_TRUE(trade_evolves(RomRegistry::OSTRIN, 75, ""));
    EXPECT_FALSE(trade_evolves(RomRegistry::OSTRIN, 1, "SPOONREK"));
}

TEST(Gen1Tables, CupsRefuseWhoeverIsOutOfBoundsFirst) {
    struct Case {
        const char* what;
        int cup;
        std::vector<int> levels;
        const char* refusal;
    };
    // Cup 0 takes levels 50 to 55 and a sum of at most 155: 50 + 50 + 55 just fits, 52 + 52 + 52 =
    // 156 does not. In 49, 56, 50 the 49 comes first and decides; in 50, 56, 49 it is the 56. An
    // unknown cup or an empty team is not refused.
    const Case cases[] = {
        {"fits", 0, {50, 50, 55}, ""},
        {"too low", 0, {49, 50, 50}, "min_l50"},
        {"the first out of bounds decides", 0, {49, 56, 50}, "min_l50"},
        {"too high", 0, {50, 56, 49}, "max_l55"},
        {"too much together", 0, {52, 52, 52}, "total_l155"},
        {"another cup", 2, {30, 30, 31}, "max_l30"},
        {"no cup", 3, {99, 99, 99}, ""},
        {"nobody", 0, {}, ""},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(cup_level_refusal(c.cup, c.levels), c.refusal) << c.what;
    }
}

TEST(Gen1Tables, SafariBallsForAllTheMoney) {
    EXPECT_EQ(safari_low_cost_balls(0), 1);
    // The count does not grow with the money: 499 and 1699 both give 29, and one more than 1699
    // drops it to 1, as with no money.
    EXPECT_EQ(safari_low_cost_balls(499), 29);
    EXPECT_EQ(safari_low_cost_balls(1699), 29);
    EXPECT_EQ(safari_low_cost_balls(1700), 1);
}

TEST(Gen1Tables, SoundsTakeOverRoles) {
    EXPECT_EQ(sfx_role(0), sfx_role(1));
    // Having no role is told in two ways: sounds answer -1, music answers nullopt.
    EXPECT_EQ(sfx_role(3), -1);
    EXPECT_EQ(music_role(41), (Song{8, 240}));
    EXPECT_EQ(music_role(2), std::nullopt);
    EXPECT_EQ(audio_record_counts(RomRegistry::OSTRIN).size(), 4U);
    EXPECT_EQ(audio_record_counts(RomRegistry::MIRAVO).size(), 3U);
    EXPECT_EQ(audio_wave_pointers(RomRegistry::OSTRIN, 2), 0);
    EXPECT_EQ(audio_wave_pointers(RomRegistry::TARSEL, 2), 0x4361);
    for (const Keyed<Song>& row : MUSIC_ROLES) {
        const auto bank = std::ranges::find(AUDIO_BANK_ROM, row.value.bank);
        // AUDIO_BANK_ROM and AUDIO_MAX_SFX_ID run in parallel, so the position of the bank in one
        // is the index into the other. A bank that is not found must stop the test, or the index
        // would point past the end.
        ASSERT_NE(bank, AUDIO_BANK_ROM.end());
        const auto index = static_cast<std::size_t>(bank - AUDIO_BANK_ROM.begin());
        // Songs are numbered above the highest sound effect of their bank, so one number cannot
        // mean both.
        EXPECT_GT(row.value.id, AUDIO_MAX_SFX_ID[index]) << "track " << row.key;
    }
}

} // namespace
} // namespace tavrel::Gen1Layout
