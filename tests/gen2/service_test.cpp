/*
 * Builds small made-up cartridges and tests three things against them: the checks on service and
 * sound tables, the import of those tables, and the reader that finds menus through scripts. The
 * fault test lays a few wrong bytes over a good dump and expects the exact message for them. The
 * import test turns whole dumps into a game and asks that game for its shops, calls and sounds,
 * edition by edition. The menu test does without the kit: it writes one bank by hand and feeds
 * short scripts to a collector, which gathers what they load.
 */
#include <gtest/gtest.h>

#include "game/core/sound/sound_assets.h"
#include "game/data/world/facility_data.h"
#include "game/data/world/map_data.h"
#include "game/data/world/sound_data.h"
#include "game/gen2/importer/world/menu_reader.h"
#include "game/gen2/script/world_script.h"
#include "tests/gen2/kit_dump.h"

namespace tavrel::Gen2Import {
namespace {

/// Our country's shops, telephones and sounds.
struct ServiceDump : KitDump {
    explicit ServiceDump(const char* id)
        : KitDump(id, {write_moves, write_items, write_species, write_trainers, write_town_map,
                       write_places, write_services, write_home, write_world_services,
                       write_telephone}),
          at(*layout) {}

    // Refers to the profile that the base class points to, so it can only be bound once the base
    // has been built. The member initialiser relies on that order.
    const Gen2Layout::LayoutProfile& at;
};

TEST(WorldServiceChecks, EachTableFindsItsOwnFault) {
    const ServiceDump dump("quenloe");
    const auto& at = dump.at;
    const auto check = verify_services;
    // Both are places reached through a pointer table, not places in the table itself. At shop
    // lies the item count of mart 2, with its first item at shop + 1, which is why the rows below
    // can break the two separately.
    const int shop = dump.behind(at.mart_table, 2),
              name = dump.behind(at.phone_non_trainer_names, 1);
    // Each row names a check, an offset, the bytes to put there and the message expected. The
    // offsets follow the table's stride: mart pointers take two bytes, so +10 is mart 5, and 0x34,
    // 0x12 reads low byte first as $1234. Far pointers take three, bank first, so +5 in the sound
    // effects is the high byte of entry 1, and 0x80 lifts it past $7FFF, the end of the switchable
    // bank. Cry rows take six bytes, so 6 * 9 starts row 10 counted from one. A message holds only
    // if no other row's bytes are in place.
    expect_faults(
        dump,
        {
            {check, at.mart_table + 10, {0x34, 0x12}, "Mart 5: invalid CPU address $1234"},
            {check, shop, {17}, "Mart 2: item count 17 is too large"},
            {check, shop + 1, {0}, "Mart 2: item 0 is invalid"},
            {check, shop, {9}, "Mart 2: missing $FF terminator"},
            {check, at.default_mart + 2, {255}, "Default mart: item 255 is invalid"},
            {check, at.bargain_mart, {17}, "bargain mart is truncated."},
            {check, at.bargain_mart + 4, {0}, "bargain mart item 1 is invalid."},
            {check, at.rooftop_mart_2, {3}, "rooftop_mart_2 mart is missing its terminator."},

            {check, name, Bytes(32, 0x80), "Phone non-trainer caller name 1 has no terminator."},
            {check,
             at.phone_non_trainer_names + 3,
             {0x80},
             "Phone non-trainer caller name 1 has an invalid pointer."},
            {check,
             at.phone_contacts + 12 + 7,
             {0x3F},
             "Phone contact 1 has an invalid script pointer."},
            {check,
             at.phone_contacts + 12 + 9,
             {0x80},
             "Phone contact 1 has an invalid script pointer."},
            {check,
             at.special_phone_calls + 5,
             {0x80},
             "Special phone call 0 has an invalid script pointer."},
            {check, at.phone_call_texts, {0x50}, "The hang-up texts did not decode."},

            {check,
             at.music_pointers,
             {0x3B},
             "music pointer table starts at $3B:$51A3, expected $3A:$51A3."},
            {check, at.sfx_pointers + 5, {0x80}, "sfx 1 has an invalid far pointer."},
            {check,
             at.cry_pointers + 2,
             {0x75},
             "cry pointer table starts at $3C:$757D, expected $3C:$747D."},
            {check,
             at.wave_samples + 159,
             {0},
             "Audio wave-sample table does not match the known cartridge data."},
            {check,
             at.drumkits + 371,
             {0},
             "Audio drum-kit data does not match the known cartridge data."},
            {check, at.mon_cries + 6 * 9, {68}, "Mirelk cry row 10 names cry 68."},
            {check,
             at.mon_cries + 6 * 250 + 2,
             {0},
             "Mirelk cry row 251 does not match the pinned values."},

            {check, at.fruit_trees + 5, {0}, "Fruit tree 6 holds invalid item 0."},
            {check,
             at.fruit_trees + 16,
             {173},
             "Fruit tree rows 17 to 23 are not the seven nutrelles."},
            {check, at.fruit_trees + 23, {85}, "Fruit tree 24 breaks the nutrelle run."},
            {check,
             at.fruit_trees + 3,
             {174},
             "The first four fruit trees do not share one berry."},

            {check,
             at.spawn_points + 4 * 4 + 2,
             {14},
             "Spawn 4 is not at the coordinates the table pins."},
            {check,
             at.spawn_points + 28 * 4 + 3,
             {0},
             "The spawn point table does not end where it should."},
            {check, at.flypoints + 1, {15}, "Flypoint 0 does not name the spawn the table pins."},
            {check, at.flypoints + 48, {0}, "The flypoint table does not end where it should."},
        });

    // Here the bytes stay good and the profile is wrong instead. The pointer to member picks the
    // one field to change in a copy, so the shared profile keeps its values for the next call.
    const auto refusal = [&](LayoutNumber Gen2Layout::LayoutProfile::*field, int value) {
        Gen2Layout::LayoutProfile wrong = at;
        wrong.*field = value;
        return check(dump.rom(), wrong).message;
    };
    using Layout = Gen2Layout::LayoutProfile;
    EXPECT_EQ(refusal(&Layout::music_count, 513), "music pointer table is outside the cartridge.");
    // Only the bank changes, while the offset of the samples stays right. A bank that disagrees
    // with its offset has to be refused as well.
    EXPECT_EQ(refusal(&Layout::wave_samples_bank, 0x3B),
              "Audio wave-sample table is outside the cartridge.");
    // One below $4000, where the switchable bank begins, so this is the highest address that must
    // still be refused.
    EXPECT_EQ(refusal(&Layout::phone_just_talk_address, 0x3FFF),
              "Phone service script pointers are invalid.");
    EXPECT_EQ(refusal(&Layout::mart_table, -1), "Mart pointer table is outside the cartridge.");
}

TEST(WorldServiceImport, ReadsBackWhatTheCountryTells) {
    constexpr LayoutCheck CHECKS[] = {{"verify_services", verify_services}};
    constexpr ImportStep STEPS[] = {{"import_services", import_services},
                                    {"import_world_payloads", import_world_payloads}};
    for (const char* id : {"belvan", "corrith", "quenloe"}) {
        SCOPED_TRACE(id);
        const bool third = std::string_view(id) == "quenloe";
        // The dump is a temporary that ends with this statement, so the game has to stand on its
        // own for all the lookups below.
        const TestGame game = ServiceDump(id).imported({CHECKS, STEPS, {}});

        const FacilityData& services = game->facilities();
        // An ordinary mart gives the item alone and leaves the second value empty. The bargain
        // mart below fills both, as in 146 with 150.
        EXPECT_EQ(services.mart(0), (std::vector<MartItem>{{5, {}}, {18, {}}, {9, {}}, {20, {}}}));
        EXPECT_EQ(services.mart(40), (std::vector<MartItem>{{5, {}}, {18, {}}}));
        EXPECT_EQ(services.special_mart("bargain").at(3), (MartItem{146, 150}));
        // Asking for a mart that an edition lacks must give an empty list, so the same call works
        // for all three dumps.
        EXPECT_EQ(services.special_mart("rooftop_mart_1").size(), third ? 4u : 0u);
        EXPECT_EQ(services.fruit_tree_item(17), 85);
        EXPECT_EQ(services.spawn_point(0), (SpawnPoint{24, 7, 3, 3}));
        EXPECT_EQ(services.spawn_point(17), (SpawnPoint{1, 2, 11, 74}));
        // A flypoint's own number is not its spawn number: flypoint 3 leads to spawn 18.
        EXPECT_EQ(services.flypoint(3)->spawn, 18);

        const PhoneContact& finn = *services.phone_contact(5);
        EXPECT_EQ(finn.trainer_class, 24);
        EXPECT_EQ(finn.callee_time, 3);
        EXPECT_EQ(services.phone_contact(4)->label, "HOLLICK:");
        EXPECT_EQ(services.special_phone_call(0)->condition, SpecialPhoneCall::Condition::OUTSIDE);
        EXPECT_EQ(services.special_phone_call(1)->condition, SpecialPhoneCall::Condition::ANYWHERE);
        EXPECT_EQ(services.phone().hang_up_click, "Click!");

        // What is said over the phone came along, with the texts of the switchboard.
        const BankedAddress script = finn.callee_script.value();
        // The contact keeps only the bank and address of its script. The same pair must find the
        // script's content among the maps, or the call would have nothing to run.
        EXPECT_FALSE(game->maps().world_script(script.bank, script.address).empty());
        EXPECT_TRUE(services.phone().just_talk_script);

        // The last piece of music must be there and the number after it must not, which catches a
        // count that is off by one in either direction.
        EXPECT_TRUE(game->sounds().music(third ? 102 : 92));
        EXPECT_FALSE(game->sounds().music(third ? 103 : 93));
        EXPECT_TRUE(game->sounds().effect(third ? 206 : 187));
        EXPECT_EQ(game->sounds().cry(1).cry_pitch, 128);

        // Sounds of one bank share its bytes, and drums sound to their end.
        const auto assets = game->sounds().audio_assets();
        EXPECT_EQ(assets->bank(0x3A)->bytes->size(), 16384u);
        EXPECT_LT(assets->banks.size(), 12u);
        // The drum kits start 0xE52 bytes into their bank and are kept up to the bank's end: 16384
        // - 3666 = 12718 bytes.
        EXPECT_EQ(assets->drumkits->size(), 16384u - 0xE52u);
    }
}

TEST(MenuReader, FollowsScriptsToTheirMenus) {
    // The menus of a bank: headers of eight bytes, each followed by its data.
    Bytes dump(3 * 0x4000);
    // Takes an address as the console sees it in bank 2 and turns it into an offset in the dump:
    // 0x4200 becomes 0x8000 + 0x200 = 0x8200. Bank 2 is the last of the three, so 0x8000 would
    // already lie past the end.
    const auto put = [&](int address, const Bytes& bytes) {
        std::ranges::copy(bytes, dump.begin() + (0x8000 + address - 0x4000));
    };
    // Bytes 5 and 6 hold the address of the menu's data, low byte first: 0x4010 is stored as 0x10,
    // 0x40.
    const auto header = [](int data) {
        return Bytes{0x40,
                     2,
                     3,
                     9,
                     14,
                     static_cast<std::uint8_t>(data),
                     static_cast<std::uint8_t>(data >> 8),
                     1};
    };
    constexpr std::uint8_t A = 0x80, END = 0x50;
    put(0x4000, header(0x4010));
    put(0x4010, {0xB1, 2, A, END, A + 1, END, 4, A + 2, END}); // cursor, wrap, title, no B
    put(0x4200, header(0x4210));
    // 0x22 asks for two rows by two columns, so four options are read. Two far pointers follow,
    // bank first: 2, 0x00, 0x43 leads to the strings at 0x4300, and 2, 0x00, 0x44 is the function
    // pointer checked below.
    put(0x4210, {0x80, 0x22, 5, 2, 0x00, 0x43, 2, 0x00, 0x44, A, END});
    put(0x4300, {A, END, A + 1, END, A + 2, END, A + 3, END});
    put(0x4400, header(0x4410));
    put(0x4410, {0, 33});
    put(0x4500, header(0));
    put(0x4600, header(0x4610));
    put(0x4610, {0, 1});
    put(0x4612, Bytes(64, A));   // no end within reach
    put(0x7F00, header(0x7FF0)); // the data leaves the dump

    const auto load = [](int address) {
        return Bytes{79, static_cast<std::uint8_t>(address),
                     static_cast<std::uint8_t>(address >> 8)};
    };
    const auto script = [](std::initializer_list<Bytes> commands) {
        Bytes bytes;
        for (const Bytes& command : commands) {
            bytes.insert(bytes.end(), command.begin(), command.end());
        }
        return bytes;
    };
    const Bytes two_columns = {87}, one_column = {88}, close = {80}, end = {144};

    MenuCollector menus(RomFile::from_bytes(dump, "belvan"));
    // The first command comes before any header is loaded and has nothing to belong to. Later ones
    // belong to the header loaded last, so 0x4000 becomes vertical and 0x4200 two-dimensional. The
    // load after the end command must not be reached.
    menus.search(script({two_columns, load(0x4000), one_column, close, load(0x4200), two_columns,
                         end, load(0x4600)}),
                 2);
    menus.search(script({load(0x4400), end}), 2);
    // Loads 0x4000 a second time with the same command. Its record must stay single and its uses
    // must not list "vertical" twice.
    menus.search(script({load(0x4500), load(0x7F00), load(0x4000), one_column, end}), 2);
    const Record section = menus.section();
    // The four are 0x4000, 0x4200, 0x4400 and 0x4500. The menu at 0x7F00 is dropped because its
    // data at 0x7FF0 has 16 bytes left before the dump ends, and the one at 0x4600 stands behind
    // the end of its script.
    EXPECT_EQ(section.size(), 4u);

    const Record& column = record_of(section, "2:4000");
    EXPECT_EQ(list_of(column, "uses"), List({"vertical"}));
    EXPECT_EQ(list_of(column, "options"), List({"A", "B"}));
    EXPECT_EQ(text_of(column, "title"), "C");
    EXPECT_TRUE(flag_of(column, "cursor") && flag_of(column, "wrap") &&
                flag_of(column, "disable_b"));
    // The raw data is kept as a fixed 256 bytes, however short the menu itself is.
    EXPECT_EQ(list_of(column, "data").size(), 256u);

    const Record& grid = record_of(section, "2:4200");
    EXPECT_EQ(text_of(grid, "kind"), "2d");
    EXPECT_EQ(list_of(grid, "options"), List({"A", "B", "C", "D"}));
    EXPECT_EQ(record_of(grid, "function_pointer"), Record({{"bank", 2}, {"address", 0x4400}}));

    EXPECT_EQ(text_of(record_of(section, "2:4400"), "decode_error"),
              "vertical menu has too many items");
    // A data address of 0 still leaves a record for the header, but one without a kind.
    EXPECT_FALSE(has(record_of(section, "2:4500"), "kind"));

    // In the third edition the same byte means the other kind.
    MenuCollector third(RomFile::from_bytes(dump, "quenloe"));
    // Command 88 opened a vertical menu above and opens a grid here, and 145 ends the script in
    // place of 144. The second header has one item whose string runs on for 64 letters, which
    // gives the error expected below.
    third.search(script({load(0x4200), one_column, load(0x4600), {145}}), 2);
    EXPECT_EQ(text_of(record_of(third.section(), "2:4200"), "kind"), "2d");
    EXPECT_EQ(text_of(record_of(third.section(), "2:4600"), "decode_error"),
              "menu string has no terminator");
}

} // namespace
} // namespace tavrel::Gen2Import
