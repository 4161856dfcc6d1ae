/*
 * Plays small hand-written scripts and asks the catalogue what it read out of them: gifts, battles
 * and prizes, what each asks for, and the gates that close a road. Each test lays down its texts,
 * persons or entry script first, then opens the map, and only after that reads the catalogue or
 * talks to the person. A check is found by an id made of kind, bank, address and variant, so the
 * "at" numbers in the scripts have to agree with those in the expectations.
 */
#include <gtest/gtest.h>

#include "game/import/layout/shared_content.h"
#include "game/world/catalogue/catalog.h"
#include "tests/world/gen1/played_script.h"

namespace tavrel {

namespace {

constexpr int BANK = 0x4000;

// Joins the conditions of a check, each followed by a space, so the expected texts end in a space
// too. A row without requirements gives an empty text and an id without a row gives its own words,
// which keeps the two apart.
std::string requirements(const Gen2WorldCatalog& catalog, std::int64_t id) {
    const SharedRecord row = catalog.check(id);
    std::string texts;
    for (const Value& value : row ? list_of(*row, "requires") : List()) {
        texts += Condition::of_requirement(as_record(value)).text() + " ";
    }
    return row ? texts : "no such check";
}

// Three people run one routine of the cartridge, two of whom give the same.
TEST(Gen1Catalog, TellsWhatOneRoutineGives) {
    PlayedScript play;
    play.text(1, R"({"script": [{"op": "branch", "flag": 40, "then": [], "else":
                     [{"op": "give_mirelk", "at": 21044, "species": 10, "level": 5}]}]})");
    play.text(2, R"({"script": [{"op": "give_mirelk", "at": 21044, "species": 20, "level": 5}]})");
    play.text(3, R"({"script": [{"op": "give_mirelk", "at": 21044, "species": 10, "level": 5}]})");
    // The flag is tested into snapshot 1, then set, and the branch reads the snapshot, so the
    // battle still asks for the value from before the change.
    play.text(4, R"({"script": [{"op": "flag_test", "snapshot": 1, "flag": 41},
        {"op": "flag", "flag": 41, "set": true},
        {"op": "branch", "snapshot": 1, "then": [{"op": "has_item", "item": 6, "then":
            [{"op": "wild_battle", "at": 21060, "species": 30, "level": 9}]}]}]})");
    play.person({1, 1}, 1);
    play.open({3, 4});
    const Gen2WorldCatalog& catalog = *play.world().data.catalog();
    const auto gift = [](int variant) { return gen1_check_id(CheckKind::GIFT, 1, 21044, variant); };
    // 21044 lies 4660 bytes into bank 1, and 4660 + 16384 is 21044 again. In this bank the address
    // and the place in the cartridge are one number, so the ids need no conversion.
    static_assert(21044 / BANK == 1 && 21044 % BANK + BANK == 21044);
    // Texts 1 and 3 both give species 10 at this address and share variant 0, while species 20 of
    // text 2 becomes variant 1.
    EXPECT_EQ(catalog.ids(CheckKind::GIFT), (Gen2WorldCatalog::Ids{gift(0), gift(1)}));
    EXPECT_EQ(requirements(catalog, gift(0)), "!e:40 ");
    EXPECT_EQ(value_of(*catalog.check(gift(0)), "cell"), (List{1, 1}));
    EXPECT_EQ(int_of(*catalog.gen1_site(CheckKind::GIFT, {1, 21044}, {{"species", 20}}), "id"),
              gift(1));
    EXPECT_FALSE(catalog.gen1_site(CheckKind::GIFT, {1, 21044}, {{"species", 21}}));
    EXPECT_EQ(requirements(catalog, gen1_check_id(CheckKind::STATIC, 1, 21060, 0)), "e:41 i:6 ")
        << "the flag as it was before it changed";
}

TEST(Gen1Catalog, KnowsWhatABeatenTrainerGives) {
    PlayedScript play;
    play.text(1, R"({"trainer": {"event_flag": 7, "end_script":
                     [{"op": "give_mirelk", "at": 20000, "species": 10, "level": 5}],
                     "after_script":
                     [{"op": "give_mirelk", "at": 20010, "species": 20, "level": 5}]}})");
    play.person({3, 3}, 1);
    play.open({3, 4});
    // The gifts of end_script and after_script each make a check of their own.
    EXPECT_EQ(play.world().data.catalog()->ids(CheckKind::GIFT).size(), 2u);
}

TEST(Gen1Catalog, AModSetsThePriceThatIsAskedAndTaken) {
    PlayedScript play;
    play.text(1, R"({"script": [{"op": "has_money", "price": 500, "at": 20000,
        "else": [{"op": "text", "text": "Too poor"}],
        "then": [{"op": "give_mirelk", "at": 20010, "species": 129, "level": 5,
                  "ok": [{"op": "spend_money", "amount": 500, "at": 20020}], "full": []}]}]})");
    play.person({3, 3}, 1);
    play.open({3, 4});
    play.state().apply_changes({.money = {{0, 300}}});
    EXPECT_EQ(play.talk(), "Too poor");
    // The price hangs on the id of the gift at 20010, not on has_money at 20000 or spend_money at
    // 20020. With 200 instead of 500 the 300 in hand are enough, and 300 - 200 leaves 100, though
    // the script still names 500 in both places.
    play.country.data().library().content_overlay()->patch(
        "check", "mod", gen1_check_id(CheckKind::PRIZE, 1, 20010, 0), {{"price", 200}});
    play.talk();
    EXPECT_EQ(play.state().money(0), 100);
}

TEST(Gen1Catalog, WhoeverGivesAModsCreatureNamesIt) {
    PlayedScript play;
    play.country.cartridge()
        .species(25, {{"name", "MOSS"}})
        .species(26, {{"name", "FERN"}})
        .species(27, {{"name", "REED"}});
    // 52589 is 0xCD6D, the buffer that RAM_CD6D in the texts reads. The first name is written
    // before the gift is made, so the patched species has to be known by then.
    play.text(1, R"({"script": [{"op": "name_species", "species": 25, "buffer": 52589},
        {"op": "text", "text": "Take <RAM_CD6D>!"},
        {"op": "give_mirelk", "at": 20000, "species": 25, "level": 5},
        {"op": "name_species", "species": 26, "buffer": 52589},
        {"op": "text", "text": "<RAM_CD6D> stays."}]})");
    play.person({3, 3}, 1);
    play.open({3, 4});
    play.answer = [](const RuntimeRequest& request, RuntimeAnswer& answer) {
        EXPECT_EQ(request.as<requests::Gift>()->mirelk, 27);
        answer.accepted = true;
    };
    play.country.content().patch("check", "mod", gen1_check_id(CheckKind::GIFT, 1, 20000, 0),
                                 {{"species", 27}});
    EXPECT_EQ(play.talk(), "Take REED! / mirelk / FERN stays.");
}

// A guard sends the player back from two cells until he has a drink.
TEST(Gen1Catalog, WhoIsSentBackMeetsAGate) {
    PlayedScript play;
    play.here.scripts.entry = as_list(boost::json::parse(R"([{"op": "player_in_array",
        "cells": [{"x": 3, "y": 2}, {"x": 4, "y": 2}],
        "then": [{"op": "guard_drink", "items": [60, 61], "then": [],
                  "else": [{"op": "walk"}]}]}])"));
    play.open({3, 4});
    const Gen2WorldStory& story = play.world().data.catalog()->story();
    ASSERT_EQ(story.gates.size(), 2u);
    EXPECT_EQ(story.gates[0].cells, (std::vector<Cell>{{3, 2}}));
    ASSERT_EQ(story.gates[0].closing.size(), 1u);
    // Both conditions stand in one group: the guard closes the cell only while the player has
    // neither item 60 nor item 61.
    EXPECT_EQ(story.gates[0].closing[0],
              (Conditions{Condition::parse("!i:60"), Condition::parse("!i:61")}));
}

// Each guard closes his row until he has seen a badge; the last one looks only as far as a column.
TEST(Gen1Catalog, GuardsOnARoadAreGates) {
    PlayedScript play;
    play.here.scripts.entry = as_list(boost::json::parse(R"([{"op": "badge_guards",
        "rows": [{"y": 3, "flag": 300}, {"y": 2, "flag": 301}], "past_x": 2, "past_y": 2}])"));
    play.open({3, 4});
    const Gen2WorldStory& story = play.world().data.catalog()->story();
    // Collects the cells of the gates whose first group is exactly this one condition, so it does
    // not matter whether a row became one gate or several.
    const auto closed_by = [&story](const char* condition) {
        std::vector<Cell> cells;
        for (const auto& gate : story.gates) {
            if (gate.closing[0] == Conditions{Condition::parse(condition)}) {
                cells.insert(cells.end(), gate.cells.begin(), gate.cells.end());
            }
        }
        return cells;
    };
    EXPECT_EQ(closed_by("!e:300").size(), 8u);
    // Row 2 is also past_y, so it is closed only left of past_x 2, at x 0 and 1, while row 3 is
    // closed over eight cells.
    EXPECT_EQ(closed_by("!e:301"), (std::vector<Cell>{{0, 2}, {1, 2}}));
}

// Trainers and items give way by themselves; a creature on the road has to be beaten first.
TEST(Gen1Catalog, ALoneCreatureIsAGate) {
    PlayedScript play;
    play.text(1, R"({"trainer": {"event_flag": 7}})");
    const auto fighter = [&play](Cell cell, int toggle) -> ObjectEvent& {
        ObjectEvent& object = play.person(cell, 1);
        object.object_type = SharedContent::OBJECTTYPE_TRAINER;
        object.toggle_index = toggle;
        return object;
    };
    // Both run the same trainer text. The one with a trainer class leaves no gate, and the one
    // with a species closes its cell while t:21 holds.
    fighter({1, 1}, 20).trainer_class = 3;
    fighter({5, 5}, 21).species = 30;
    play.open({3, 4});
    const Gen2WorldStory& story = play.world().data.catalog()->story();
    ASSERT_EQ(story.gates.size(), 1u);
    EXPECT_EQ(story.gates[0].cells, (std::vector<Cell>{{5, 5}}));
    EXPECT_EQ(story.gates[0].closing[0], Conditions{Condition::parse("t:21")});
}

} // namespace

} // namespace tavrel
