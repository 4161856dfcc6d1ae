/*
 * Follows the tables behind fights from raw cartridge bytes up to the records a game reads. One
 * test plants faults in a good dump and expects the matching verify function to name them, two
 * feed bytes made by hand to the trainer and description readers to find their limits, and the
 * last two run the import and read the results back. FightDump hands CHECKS, STEPS and SECTIONS to
 * the import, while the fault test calls the checks directly. The expected values are fixed
 * contents of the dumps, so the two have to change together.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/core/text.h"
#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/creatures/type_data.h"
#include "game/data/records/gen2_save_mon.h"
#include "game/data/world/facility_data.h"
#include "game/gen2/importer/creatures/move_reader.h"
#include "game/gen2/importer/creatures/trainer_reader.h"
#include "game/gen2/importer/import_steps.h"
#include "game/gen2/importer/layout_checks.h"
#include "tests/gen2/kit_dump.h"

namespace tavrel::Gen2Import {
namespace {

constexpr LayoutCheck CHECKS[] = {
    {"verify_move_names", verify_move_names},
    {"verify_move_data", verify_move_data},
    {"verify_item_names", verify_item_names},
    {"verify_item_metadata", verify_item_metadata},
    {"verify_world_trades", verify_world_trades},
    {"verify_type_names", verify_type_names},
    {"verify_matchups", verify_matchups},
    {"verify_trainers", verify_trainers},
    {"verify_trainer_parties", verify_trainer_parties},
    {"verify_trainer_attributes", verify_trainer_attributes},
    {"verify_trainer_dvs", verify_trainer_dvs},
    {"verify_trainer_encounter_music", verify_trainer_encounter_music},
    {"verify_battle_tower", verify_battle_tower},
    {"verify_descriptions", verify_descriptions},
};
constexpr ImportStep STEPS[] = {
    {"import_species", import_species},           {"import_moves", import_moves},
    {"import_tmhm_moves", import_tmhm_moves},     {"import_items", import_items},
    {"import_world_trades", import_world_trades}, {"import_types", import_types},
    {"import_matchups", import_matchups},         {"import_trainers", import_trainers},
    {"import_battle_tower", import_battle_tower},
};
constexpr ManifestSection SECTIONS[] = {{"atlases", nullptr}};

/// What the kit writes about fights, in a dump.
struct FightDump : KitDump {
    explicit FightDump(const char* id)
        : KitDump(id, {write_moves, write_items, write_types, write_species, write_trades,
                       write_trainers, write_battle_tower, write_pictures}) {}

    // This hides the base's imported(), so the call has to name KitDump.
    TestGame imported() const { return KitDump::imported({CHECKS, STEPS, SECTIONS}); }
};

TEST(FightChecks, EachFindsItsOwnFault) {
    const FightDump dump("quenloe");
    const Gen2Layout::LayoutProfile& places = *dump.layout;
    // A guest's class stands 10 bytes into the row, behind the name. A creature takes 59 bytes and
    // 21 of them share a level, so mons + 21 * 59 + 31 is the level byte of creature 0 in row 1,
    // which has to be 20.
    const auto& tower = places.battle_tower;
    // A row is attacker, defender and multiplier, 3 bytes. last_row is the 108th; behind it come
    // the marker 254 at + 3, the Foresight rows at + 4 and + 7, and the end, 255, at + 10. 108 and
    // 2 make the 110 rows the check expects.
    const int chart = places.type_matchups, last_row = chart + 107 * 3;
    // The name takes five letters and a closing 0x50, so + 6 is the kind of party, + 7 the first
    // level and + 9 the second. Kind 4 and level 101 do not parse, while level 8 at + 9 parses but
    // no longer matches the known party.
    const int mason = dump.behind(places.trainer_parties, 0); // HILDA, 0, 7 16, 9 17, 255
    // Entries count from 0, so this is class 67, the last. A 0 over its first letter costs a
    // trainer, while 0x81 only changes the name, since 0x80 is A and 0x81 is B.
    const int rainmaker = dump.behind(places.trainer_parties, 66);
    // Pointers are stored low byte first.
    const auto digits = [](int address) {
        return Bytes{static_cast<std::uint8_t>(address), static_cast<std::uint8_t>(address >> 8)};
    };
    // The message is a string and not a pointer, because format_text makes some of them on the
    // spot.
    struct Case {
        LayoutCheck::Function* check;
        int at; ///< where the dump is broken
        Bytes bytes;
        std::string message;
    };
    // A fault has to get past whatever its check looks at earlier. The long one at last_row shows
    // how: 107 rows and 3 behind the marker still make 110, so the total is right and only the
    // split is wrong. Palettes take 4 bytes, picture pointers 3 and party pointers 2, so
    // trainer_parties + 2 is class 2's pointer. Set to $4000 it falls before class 1's, and set to
    // mason + 3 it falls inside HILDA; both are reported for class 1. The 79 letters without an
    // end are one more than a description may have.
    const Case cases[] = {
        {verify_matchups, chart, Bytes(256 * 3, 1), "Type matchups: no terminator within reach."},
        {verify_matchups, chart + 3, {19}, "Type matchup 1: attacker is $13, not a type."},
        {verify_matchups, chart + 4, {10}, "Type matchup 1: defender is $0A, not a type."},
        {verify_matchups,
         chart + 5,
         {10},
         "Type matchup 1 has multiplier 10, which the chart never stores."},
        {verify_matchups, last_row, {255}, "Type matchups: read 107 rows, expected 110."},
        {verify_matchups,
         last_row,
         {254, 9, 9, 5, 0, 8, 0, 1, 8, 0, 255},
         "Type matchups: 3 rows past the Foresight marker, expected 2."},
        {verify_matchups,
         chart + 2,
         {20},
         "Type matchups: the first row is $00 against $05 at x20/10."},
        {verify_matchups,
         last_row + 1,
         {5},
         "Type matchups: the last row is $09 against $05 at x5/10."},
        {verify_matchups,
         last_row + 5,
         {7},
         "Type matchups: the first Foresight row is $00 against $07 at x0/10."},
        {verify_matchups,
         last_row + 7,
         {0},
         "Type matchups: the second Foresight row is $00 against $08 at x0/10."},
        {verify_descriptions,
         places.item_descriptions + 9,
         {0x80},
         "The item descriptions do not decode."},
        {verify_descriptions, dump.behind(places.move_descriptions, 0), Bytes(79, 0x80),
         "The move descriptions do not decode."},

        {verify_trainers,
         places.trainer_class_names,
         {0x80},
         "Trainer class 1: expected MASON, read AASON."},
        {verify_trainers, places.trainer_palettes + 9, {0x80}, "Trainer palette 2 has bit 15 set"},
        {verify_trainers, places.trainer_palettes + 8, {0, 0, 0, 0}, "Trainer palette 2 is blank."},
        {verify_trainers,
         places.trainer_palettes + 68 * 4,
         {1},
         "Trainer palette table has a 69th entry; it should end at 68."},
        {verify_trainers,
         places.trainer_pic_pointers + 4,
         {0, 0x80},
         "Trainer pic 2 points at $8000, outside the banked window."},
        {verify_trainers,
         places.trainer_pic_pointers + 3,
         {200},
         "Trainer pic 2 points past the dump."},
        {verify_trainers,
         places.trainer_pic_pointers + 66 * 3,
         {0, 0, 0x40},
         "Trainer pic 67 decompressed to 0 bytes, wanted 784."},

        {verify_trainer_parties, places.trainer_parties + 1, {0x12}, "outside the banked window."},
        {verify_trainer_parties,
         places.trainer_parties + 2,
         {0, 0x40},
         "Trainer class 1's party pointer goes backwards."},
        {verify_trainer_parties, places.trainer_parties + 2, digits(0x4000 + (mason + 3) % 0x4000),
         "Trainer class 1: a trainer's own party walked past the next class."},
        {verify_trainer_parties,
         mason + 6,
         {4},
         format_text("Trainer class 1: a trainer at $%X did not parse.",
                     static_cast<unsigned>(mason))},
        {verify_trainer_parties,
         mason + 7,
         {101},
         format_text("Trainer class 1: a trainer at $%X did not parse.",
                     static_cast<unsigned>(mason))},
        {verify_trainer_parties, rainmaker, {0}, "Read 540 trainers, expected 541."},
        {verify_trainer_parties,
         mason,
         {0x80},
         "Trainer class 1's first trainer: expected HILDA, read AILDA."},
        {verify_trainer_parties,
         mason + 9,
         {8},
         "Skyvald's party does not match what is known of it."},
        {verify_trainer_parties,
         rainmaker,
         {0x81},
         "Last trainer class's first trainer: expected ALDOUS, read BLDOUS."},

        {verify_battle_tower,
         tower.trainers + 10,
         {68},
         "BattleTowerTrainers row 0 has class 68, outside 1..67."},
        {verify_battle_tower,
         tower.trainers,
         {0x80},
         "BattleTowerTrainers row 0 is \"AINAR\", expected \"EINAR\"."},
        {verify_battle_tower, tower.mons + 59, {0}, "BattleTowerMons 0/1 is species 0."},
        {verify_battle_tower,
         tower.mons + 21 * 59 + 31,
         {10},
         "BattleTowerMons 1/0 is level 10, expected 20."},
        {verify_battle_tower,
         tower.class_genders + 5,
         {2},
         "TowerClassGenders entry 5 is not MALE or FEMALE."},
        {verify_battle_tower,
         tower.class_sprites + 65,
         {0},
         "BTTrainerClassSprites entry 65 is zero."},
        {verify_battle_tower,
         tower.trainer_text + 119 * 5,
         {0},
         "Battle Tower text stub 119 is not a text_far."},
        {verify_battle_tower,
         tower.level_strings + 80,
         {0x80},
         "Strings_L10ToL100 ends on \"AANCEL\", expected \"CANCEL\"."},
        {verify_battle_tower,
         tower.challenge_menu + 1,
         {4},
         "The challenge menu does not have three rows."},
        {verify_battle_tower,
         tower.challenge_menu + 2,
         {0x80},
         "Row 1 of the challenge menu is \"Ahallenge\", not \"Challenge\"."},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.message);
        // The intact dump has to pass first, so that a failure below can only come from the
        // planted bytes.
        EXPECT_TRUE(c.check(dump.rom(), places).ok);
        Bytes broken = dump.bytes;
        std::ranges::copy(c.bytes, broken.begin() + c.at);
        const Result result = c.check(RomFile::from_bytes(std::move(broken), "quenloe"), places);
        EXPECT_FALSE(result.ok);
        // Part of the message is enough, since some cases give only its end.
        EXPECT_THAT(result.message, testing::HasSubstr(c.message));
    }
    // A layout with nothing filled in has to be refused with a result as well.
    for (const auto& check :
         {verify_matchups, verify_descriptions, verify_trainers, verify_trainer_parties}) {
        EXPECT_FALSE(check(dump.rom(), Gen2Layout::LayoutProfile()).ok);
    }

    // Who the tower's guests are, only the facts can say.
    Gen2Layout::LayoutProfile ignorant = places;
    ignorant.texts.clear();
    EXPECT_EQ(verify_battle_tower(dump.rom(), ignorant).message,
              "The facts of this edition lack the text battle_tower.first_trainer.");
}

TEST(TrainerReader, TakesWhatATrainerCanBe) {
    // The parentheses matter: they make 16 bytes of 0x80, where braces would make the two bytes 16
    // and 0x80. A member is a level and a species, so `party` is six creatures at level 5.
    const Bytes name(16, 0x80), member = {5, 1}, party = {5, 1, 5, 1, 5, 1, 5, 1, 5, 1, 5, 1};
    const auto joined = [](std::initializer_list<Bytes> parts) {
        Bytes all;
        for (const Bytes& part : parts) {
            all.insert(all.end(), part.begin(), part.end());
        }
        return all;
    };
    struct Case {
        const char* what;
        Bytes trainer;
        bool reads;
    };
    // A trainer is a name closed by 0x50, the kind of party, its members and 255. Kind 1 adds four
    // moves to each member, kind 3 an item and then four moves: in 5, 1, 9, 33, 0, 0, 251 the item
    // is 9. A move of 0 is an empty slot, 251 still passes and 252 does not.
    const Case cases[] = {
        {"a name of 16 letters", joined({name, {0x50, 0}, member, {255}}), true},
        {"a name of 17 letters", joined({name, {0x80, 0x50, 0}, member, {255}}), false},
        {"six creatures", joined({{0x80, 0x50, 0}, party, {255}}), true},
        {"seven creatures", joined({{0x80, 0x50, 0}, party, member, {255}}), false},
        {"no creature", {0x80, 0x50, 0, 255}, false},
        {"an item and moves", {0x80, 0x50, 3, 5, 1, 9, 33, 0, 0, 251, 255}, true},
        {"a move that does not exist", {0x80, 0x50, 1, 5, 1, 252, 0, 0, 0, 255}, false},
        {"an unknown kind of party", {0x80, 0x50, 4, 5, 1, 255}, false},
        {"level 0", {0x80, 0x50, 0, 0, 1, 255}, false},
        {"no end before that of the dump", {0x80, 0x50, 0, 5, 1}, false},
    };
    Gen2Layout::LayoutProfile layout;
    // With one class the pointer table is two bytes long, so the trainers begin at $4002, the
    // address in the message below.
    layout.trainer_classes = 1;
    layout.trainer_parties = 0x4000;
    // Builds an empty first bank, the one pointer and `times` copies of the trainer. No next class
    // follows to bound them, so the data runs to the end of the dump.
    const auto read = [&](const Bytes& trainer, int times) {
        Bytes dump(0x4000);
        dump.insert(dump.end(), {0x02, 0x40});
        while (times-- > 0) {
            dump.insert(dump.end(), trainer.begin(), trainer.end());
        }
        return read_trainer_parties(RomFile::from_bytes(std::move(dump)), layout);
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        EXPECT_EQ(read(c.trainer, 1).message,
                  c.reads ? "" : "Trainer class 1: a trainer at $4002 did not parse.");
    }
    // A class may hold 64 trainers. The 65th is as well formed as the rest, so it is refused for
    // the count and gets a message of its own.
    EXPECT_EQ(read(cases[0].trainer, 64).total, 64);
    EXPECT_EQ(read(cases[0].trainer, 65).message,
              "Trainer class 1: more trainers than any real class carries.");
}

TEST(DescriptionReader, TakesTextsOf78LettersAllOrNone) {
    Bytes dump(0x4000);
    // Both pointers lead to $4004, right behind the table of four bytes, so one text is read
    // twice.
    dump.insert(dump.end(), {0x04, 0x40, 0x04, 0x40});
    dump.insert(dump.end(), 78, 0x80);
    dump.push_back(0x50);
    // The lambda holds `dump` by reference, so each call sees the bytes as they stand. The edits
    // below build on one another and their order matters.
    const auto read = [&] { return read_descriptions(RomFile::from_bytes(dump), 0x4000, 2); };
    EXPECT_EQ(read(), std::vector(2, std::string(78, 'A')));
    // The address becomes $3F04. The second pointer is still good, yet nothing is returned: one
    // bad text empties the whole list.
    dump[0x4001] = 0x3F; // the first pointer leaves the bank
    EXPECT_TRUE(read().empty());
    dump[0x4001] = 0x40;
    // The letter goes in before the closing 0x50, which makes 79, one too many.
    dump.insert(dump.end() - 1, 0x80);
    EXPECT_TRUE(read().empty());
    dump.pop_back();
    dump.pop_back(); // short enough again, but the dump ends first
    EXPECT_TRUE(read().empty());
}

TEST(FightImport, ReadsBackWhatTheKitWrote) {
    for (const char* id : {"belvan", "corrith", "quenloe"}) {
        SCOPED_TRACE(id);
        // This dump differs from the other two: 60 machine moves instead of 57, a trade number 6
        // and a 67th trainer class.
        const bool third = std::string_view(id) == "quenloe";
        const TestGame game = FightDump(id).imported();

        EXPECT_EQ(*game->moves().move_record(52),
                  Record({{"number", 52},
                          {"name", "CINDERS"},
                          {"description", "Some sparks from\nthe hearth."},
                          {"effect", 4},
                          {"power", 40},
                          {"type", 20},
                          {"accuracy", 255},
                          {"pp", 25},
                          {"effect_chance", 25}}));
        EXPECT_EQ(game->moves().tmhm_move(51), 15);
        EXPECT_EQ(game->moves().tmhm_moves().size(), third ? 60u : 57u);

        EXPECT_EQ(*game->items().item_record(14),
                  Record({{"number", 14},
                          {"name", "GRAND FEAST"},
                          {"price", 3000},
                          {"effect", 0},
                          {"parameter", -1},
                          {"permissions", 64},
                          {"pocket", 1},
                          {"field_menu", 5},
                          {"battle_menu", 5},
                          {"description", "All HP back, and\nno complaints."},
                          {"status_mask", 255},
                          {"heal_amount", 999}}));
        // The key is absent here and not set to 0, so a reader has to ask with has() first.
        EXPECT_FALSE(has(*game->items().item_record(58), "heal_amount"));
        EXPECT_EQ(game->items().item(243).name, "HM01");

        EXPECT_EQ(game->facilities().npc_trade(6) != nullptr, third);
        const NpcTrade& trade = *game->facilities().npc_trade(2);
        EXPECT_EQ(trade.requested_species, 42);
        EXPECT_EQ(trade.offered_species, 37);
        EXPECT_EQ(trade.nickname, "TURNIP");
        EXPECT_EQ(trade.dvs, 0x9666);
        EXPECT_EQ(trade.item, 174);
        EXPECT_EQ(trade.ot_id, 31509);
        EXPECT_EQ(trade.ot_name, "JASPER");
        EXPECT_EQ(trade.gender, 2);

        EXPECT_EQ(game->types().type(20).name, "FIRE");
        EXPECT_EQ(game->types().type_matchup(20, 22), 20);
        EXPECT_EQ(game->types().type_matchup(0, 8), 0);
        // Multipliers are in tenths, so 10 is plain damage. The 0 above comes from a row behind
        // the Foresight marker; passing true leaves that row out, and the pair falls back to 10.
        EXPECT_EQ(game->types().type_matchup(0, 8, true), 10);

        EXPECT_EQ(game->trainers().trainer_count(), third ? 67 : 66);
        EXPECT_EQ(game->trainers().trainer_class(24).name, "SAILOR");
        const auto baker = game->trainers().trainer_party(23);
        ASSERT_TRUE(baker);
        EXPECT_EQ(baker->name, "EMIL");
        // The second member comes out right only if the first was stepped over by its full width,
        // which is larger for a member with moves than for a plain one.
        EXPECT_EQ(baker->party.at(1), (TrainerMon{6, 4, 0, 0, {33, 39, 0, 0}}));
        EXPECT_EQ(game->trainers().trainer_party(24, 1)->party.at(1),
                  (TrainerMon{10, 24, 173, 0, {}}));
        // Item 14 is the GRAND FEAST read above.
        EXPECT_EQ(game->trainers().trainer_class(16).attributes.item1, 14);
        EXPECT_EQ(game->trainers().trainer_class(1).dvs, 0x9A77);
    }
}

TEST(FightImport, KnowsTheGuestsOfTheTower) {
    // The tower's check and import step run for this dump too, and have to get through without a
    // tower.
    EXPECT_FALSE(FightDump("belvan").imported()->trainers().has_battle_tower());

    const TestGame game = FightDump("quenloe").imported();
    const Record& tower = game->trainers().battle_tower();
    EXPECT_EQ(value_at(list_of(tower, "trainers"), 69), Value({{"name", "TJARK"}, {"class", 2}}));
    EXPECT_EQ(list_of(tower, "class_genders").size(), 66u);
    // Ten levels from 10 to 100, and CANCEL as the last row.
    EXPECT_EQ(list_of(tower, "level_rows").size(), 11u);
    const Record& wins = record_of(record_of(tower, "texts"), "win");
    EXPECT_EQ(as_text(list_of(wins, "male").at(24)), "The view is even\nbetter from here.");
    EXPECT_EQ(list_of(wins, "female").size(), 15u);
    EXPECT_EQ(text_of(record_of(tower, "menu_text"), "what_level"),
              "What level do you\nwant to challenge?");

    // Row 9 is the tenth level, 100, and 1 is the second creature in it. It comes as raw bytes,
    // which read_nicknamed_mon takes apart.
    const auto fox = Gen2MonBytes::read_nicknamed_mon(game->trainers().battle_tower_mon(9, 1));
    ASSERT_TRUE(fox);
    EXPECT_EQ(fox->species, 5);
    EXPECT_EQ(fox->nickname, "KILNFOX");
    EXPECT_EQ(fox->level, 100);
    // This number needs three bytes, and the HP below, 73 * 2 + 110 = 256, needs two, so reading
    // too few would show.
    EXPECT_EQ(fox->exp, 1000000);
    EXPECT_EQ(fox->pp, (std::array{15, 25, 30, 20}));
    EXPECT_EQ(fox->hp, (58 + 15) * 2 + 110);
}

} // namespace
} // namespace tavrel::Gen2Import
