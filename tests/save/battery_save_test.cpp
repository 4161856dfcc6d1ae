/*
 * Carries battery files through import and export and demands that what the player has not changed
 * comes back byte for byte, noise and odd values included. The fixtures compose a sound file for
 * either generation; a test alters it, seals it again, imports it and exports the save into the
 * same bytes. Since an export starts from a given file, differences() shows exactly what it
 * touched. Other tests change the save in between and import the result, or expect the message
 * that refuses a file or a save.
 */
#include "battery_file.h"
#include "game/data/creatures/creature_data.h"
#include "game/save/battery/sram_adapter.h"
#include "game/world/state/creature_records.h"
#include "game/world/state/progress.h"
#include "save_fixture.h"

namespace tavrel {
namespace {

struct BatterySave : SaveFixture {
    // The item has a row with an empty name, so messages have to fall back on its number, 158 or
    // $9E.
    static constexpr int LETTER = 158;

    explicit BatterySave(const char* edition = "quenloe")
        : SaveFixture(game_rows(edition).item(LETTER, {{"name", ""}}).build()) {
        // The game is recognised by its digest; without this entry an import is refused as an
        // unsupported revision.
        facts.add(edition, {{"sha1", game->sha1()}});
    }
    Gen2SramAdapter::Imported import(const Bytes& bytes) const {
        return Gen2SramAdapter::import_bytes(facts, *game, 3, bytes);
    }
    /// As it is when its slot is played again.
    Gen2SaveData reopened(const Gen2SaveData& imported) const {
        // Goes through a record and back and then through the validator, so whatever tells an
        // export that nothing has changed must survive both.
        Gen2SaveData again = Gen2SaveData::from_record(imported.to_record()).save;
        EXPECT_EQ(Gen2SaveValidator::settle_and_validate(again, *game).message, "");
        return again;
    }
    // Exports the member save, which has to be set first; bytes is the file that it is written
    // into.
    Gen2SramAdapter::Exported export_into(const Bytes& bytes) const {
        return Gen2SramAdapter::export_bytes(facts, *game, save, bytes);
    }
    EditionFacts facts;
};

/// Places of the few differences between two files.
std::vector<int> differences(const Bytes& a, const Bytes& b) {
    std::vector<int> places;
    // Goes by the length of a, so b must be at least as long.
    for (std::size_t at = 0; at < a.size(); ++at) {
        if (a[at] != b[at]) {
            places.push_back(static_cast<int>(at));
        }
    }
    return places;
}

struct Gen2Battery : BatterySave {
    // The two layouts differ in their places: the party lies at 0x2865 or 0x288A, and the clock is
    // one byte apart.
    explicit Gen2Battery(const char* edition = "quenloe")
        : BatterySave(edition), third(game->is_quenloe_profile()), party(third ? 0x2865 : 0x288A) {
        Gen2SaveMon egg = mon(HERON, 5);
        egg.is_egg = true;
        file.set16(0x2009, 0xABCD);
        file.set_name(0x200B, "MIRA");
        // The hours are two bytes, high byte first: 1 * 256 + 2 = 258. In the 0xFE before them
        // only the lowest bit is clear, and the clock must not read as capped.
        file.set(third ? 0x2051 : 0x2052, {0xFE, 1, 2, 3, 4, 5});
        file.set(party, {2});
        file.set_gen2_mon(party, 0, mon(OTTER, 5), "SPLASHY");
        file.set_gen2_mon(party, 1, egg, "EGG");
        // The list ends with 255 right behind the count and its two entries.
        file.set(party + 3, {255});
        file.seal_gen2(third);
    }

    void check_round() {
        const auto imported = import(file.bytes);
        ASSERT_TRUE(imported) << imported.message;
        save = imported.save;
        EXPECT_EQ(imported.copy, "primary");
        EXPECT_EQ(save.player_name, "MIRA");
        EXPECT_EQ(save.player_id, 0xABCD);
        EXPECT_EQ(save.game_time.hours, 258);
        EXPECT_FALSE(save.game_time.capped);
        ASSERT_EQ(save.party.size(), 2u);
        EXPECT_EQ(save.party[0].nickname, "SPLASHY");
        EXPECT_EQ(save.party[0].caught_time, 2);
        EXPECT_EQ((*save.party[0].stats)[Stat::SP_DEFENSE], 45);
        EXPECT_TRUE(save.party[1].is_egg);
        EXPECT_EQ(save.party[1].species, HERON);
        const auto exported = export_into(file.bytes);
        ASSERT_TRUE(exported) << exported.message;
        EXPECT_EQ(differences(exported.raw, file.bytes), std::vector<int>{});
    }

    // Has to stay above party, whose initial value depends on it.
    bool third;
    int party;
    BatteryFile file;
};
// Runs the same round over the layout whose backup lies in five pieces.
struct FirstEditionsBattery : Gen2Battery {
    FirstEditionsBattery() : Gen2Battery("belvan") {}
};

TEST_F(Gen2Battery, AnUnchangedFileStaysAsItIs) {
    check_round();
}
TEST_F(FirstEditionsBattery, AnUnchangedFileStaysAsItIs) {
    check_round();
}

TEST_F(Gen2Battery, ASoundFileOfOtherCartridgesIsToldApart) {
    struct Case {
        const char* edition;
        const char* origin;
        std::function<void(BatteryFile&)> seal;
    };
    // Puts a party of one where the first generation keeps its own; otherwise noise would stand
    // there when seal_gen1() is the seal.
    BatteryFile first = file;
    first.set(0x2F2C, {1, 1, 255});
    for (const auto& [edition, origin, seal] :
         {Case{"quenloe", "Belvan or Corrith", [](auto& other) { other.seal_gen2(false); }},
          {"corrith", "Quenloe", [](auto& other) { other.seal_gen2(true); }},
          {"tarsel", "Quenloe", [](auto& other) { other.seal_gen2(true); }},
          {"quenloe", "the first generation", [](auto& other) { other.seal_gen1(); }}}) {
        BatteryFile other = first;
        // Clears the opening markers that the fixture's own seal has set; seal() then writes those
        // that its layout needs.
        other.set(0x2008, {0});
        other.set(0x1208, {0});
        seal(other);
        // The importing game is another one in each case, so it needs facts with its own digest.
        const TestGame own = small_game(edition);
        EditionFacts known;
        known.add(edition, {{"sha1", own->sha1()}});
        EXPECT_EQ(Gen2SramAdapter::import_bytes(known, *own, 3, other.bytes).message,
                  std::string("this save comes from ") + origin);
    }
}

TEST_F(Gen2Battery, ABrokenCopyIsRestoredFromTheOther) {
    const Bytes whole = file.bytes;
    // 0x2100 lies in the primary copy, whose checksum fails from now on. The backup is read
    // instead, and the export makes both copies whole again.
    file.bytes[0x2100] ^= 1;
    save = import(file.bytes).save;
    const auto exported = export_into(file.bytes);
    EXPECT_EQ(exported.copy, "backup");
    EXPECT_EQ(differences(exported.raw, whole), std::vector<int>{});
    // 0x1300 lies in the backup. The repair above went into the exported bytes and not into file,
    // so now neither copy is sound.
    file.bytes[0x1300] ^= 1;
    EXPECT_EQ(import(file.bytes).message,
              "both cartridge save copies failed their markers or checksum");
}

TEST_F(Gen2Battery, AFullPartyHasItsEnd) {
    save = import(file.bytes).save;
    // Keeps the two members and adds four at level 7.
    save.party.resize(6, mon(OTTER, 7));
    save.party[2].nickname = "A VERY LONG NAME";
    save.gender = Gen2SaveData::GENDER_FEMALE;
    const auto exported = export_into(file.bytes);
    ASSERT_TRUE(exported) << exported.message;
    // One count and six entries put the end of a full list at party + 7.
    EXPECT_EQ(exported.raw[party + 7], 255);
    // The XOR shows which bits changed: 1 if the lowest bit was clear, 0 if it was set already.
    // The other seven belong to the noise and must stay.
    EXPECT_EQ(exported.raw[0x3E3D] ^ file.bytes[0x3E3D], ~file.bytes[0x3E3D] & 1);
    const auto back = import(exported.raw);
    ASSERT_TRUE(back) << back.message;
    EXPECT_EQ(back.save.party.size(), 6u);
    // The 11 bytes of a name hold ten letters and the end.
    EXPECT_EQ(back.save.party[2].nickname, "A VERY LON");
    EXPECT_EQ(back.save.party[3].level, 7);
    EXPECT_EQ(back.save.party[3].nickname, game->creatures().species(OTTER).name);
    EXPECT_EQ(back.save.party[3].original_trainer, "MIRA") << "nobody else is known";
}

/// A creature that the second generation's cartridges can hold, and what becomes of it here.
struct OddMon {
    const char* what;
    int at; ///< in the party's first record
    std::initializer_list<int> bytes;
    std::function<int(const Gen2SaveMon&)> value;
    int expected;
};

TEST_F(Gen2Battery, OddCreaturesComeAlong) {
    const auto level = [](const Gen2SaveMon& mon) { return mon.level; };
    const auto status = [](const Gen2SaveMon& mon) { return mon.status; };
    const auto first_move = [](const Gen2SaveMon& mon) { return mon.moves[0]; };
    // The offsets follow set_gen2_mon(): 1 is the item, 2 the first move, 31 the level, 32 the
    // status, 34 the HP and 36 the first of six stats. That stat is 40, hence the limit for the
    // HP. The level goes by its own byte and not by the experience, and an impossible mix of
    // ailments is dropped altogether.
    const OddMon cases[] = {
        {"no level", 31, {0}, level, 1},
        {"a level beyond 100", 31, {255}, level, 100},
        {"experience of another level", 31, {50}, level, 50},
        {"all ailments at once", 32, {0xFF}, status, 0},
        {"asleep", 32, {3}, status, 3},
        {"a move that nobody knows", 2, {200}, first_move, SPLASH},
        {"a gap between moves", 2, {0}, first_move, SPLASH},
        {"PP without a move", 2, {0, 0, 0, 0}, [](const auto& mon) { return mon.pp[0]; }, 0},
        {"an item that nobody knows", 1, {200}, [](const auto& mon) { return mon.item; }, 0},
        {"more HP than it can have", 34, {0xFF, 0xFF}, [](const auto& mon) { return mon.hp; }, 40},
        {"no stats", 36, {0, 0, 0, 0}, [](const auto& mon) { return int{mon.hp > 0}; }, 1},
    };
    for (const OddMon& odd : cases) {
        SCOPED_TRACE(odd.what);
        BatteryFile other = file;
        other.set(party + 8 + odd.at, odd.bytes);
        // The changed bytes upset the checksum, so the file has to be sealed again before the
        // import.
        other.seal_gen2(third);
        const auto imported = import(other.bytes);
        ASSERT_TRUE(imported) << imported.message;
        EXPECT_EQ(odd.value(imported.save.party[0]), odd.expected);
        EXPECT_TRUE(imported.left_out.empty());
        // The save now holds corrected values, such as level 1 where the file says 0. The export
        // must still leave the odd bytes alone.
        save = reopened(imported.save);
        EXPECT_EQ(differences(export_into(other.bytes).raw, other.bytes), std::vector<int>{})
            << "nobody has changed it";
    }
}

TEST_F(Gen2Battery, WhoeverCannotBeNamedIsLeftOut) {
    // The offsets count from the party: 0 is the number of members, 1 the first entry of the list,
    // 3 its end and 8 the species in the first record.
    const auto with = [&](std::initializer_list<std::pair<int, int>> changes) {
        BatteryFile other = file;
        for (const auto& [at, value] : changes) {
            other.set(party + at, {value});
        }
        other.seal_gen2(third);
        return import(other.bytes);
    };
    // Neither the list nor the record gives a known species, so the creature is dropped and the
    // egg moves up to the first place. The message keeps the old place.
    const auto one = with({{1, 200}, {8, 200}});
    ASSERT_EQ(one.save.party.size(), 1u);
    EXPECT_TRUE(one.save.party[0].is_egg);
    EXPECT_EQ(one.left_out,
              std::vector<std::string>{"Nobody can name the Mirelk at place 1 of the party."});

    // Count and end each limit the list, and whichever comes first stops it: with the end gone the
    // count of 2 holds, and with a count of 7 the end does.
    EXPECT_EQ(with({{3, 1}}).save.party.size(), 2u) << "a list without an end";
    EXPECT_EQ(with({{0, 7}}).save.party.size(), 2u) << "a list that counts too many";
    // The species in the record goes before that in the list, and the list steps in when the
    // record holds 0.
    EXPECT_EQ(with({{1, HERON}}).save.party[0].species, OTTER) << "two names for one";
    EXPECT_EQ(with({{8, 0}}).save.party[0].species, OTTER) << "only the list knows it";
    // In both cases no member is left, which is refused in this generation.
    for (const auto& nobody : {with({{0, 0}}), with({{0, 1}, {1, 200}, {8, 200}})}) {
        EXPECT_EQ(nobody.message, "the cartridge party data is malformed");
    }
}

TEST_F(Gen2Battery, LettersStayInTheFile) {
    // Byte 1 of the first record is the item it holds.
    file.set(party + 8 + 1, {LETTER});
    file.seal_gen2(third);
    save = reopened(import(file.bytes).save);
    ASSERT_TRUE(save.party[0].mail) << "a blank sheet";
    const auto exported = export_into(file.bytes);
    EXPECT_EQ(exported.letters, std::vector<std::string>{});
    EXPECT_EQ(differences(exported.raw, file.bytes), std::vector<int>{});
    // A change that has nothing to do with the letter must not cause it to be reported.
    save.party[0].exp++;
    EXPECT_EQ(export_into(file.bytes).letters, std::vector<std::string>{});

    // letters names the holders whose letter differs from what the file has in their place: first
    // because the holder stands elsewhere, then, back in the old place, because the sheet is no
    // longer blank.
    std::swap(save.party[0], save.party[1]);
    EXPECT_EQ(export_into(file.bytes).letters, std::vector<std::string>{"SPLASHY"}) << "moved";
    std::swap(save.party[0], save.party[1]);
    save.party[0].mail->author = "MIRA";
    EXPECT_EQ(export_into(file.bytes).letters, std::vector<std::string>{"SPLASHY"}) << "written";
}

/// A changed creature in another place, whose trainer's name has codes that nobody can type.
void check_foreign_names(BatterySave& battery, BatteryFile& file, int trainers,
                         const std::function<void()>& seal) {
    // The names are 11 bytes apart, so a creature that moves from the first place to the second
    // has its trainer's name at trainers + 11.
    constexpr int WIDTH = 11;
    for (const Bytes& name :
         {Bytes{0x8C, 0xC9, 0x80, 0x50}, Bytes{0x5D, 0x05, 0x50}, Bytes{0x05, 0x50}}) {
        std::ranges::copy(name, file.bytes.begin() + trainers);
        seal();
        battery.save = battery.reopened(battery.import(file.bytes).save);
        // With its HP changed and its place swapped, the creature cannot simply stay as the file
        // had it.
        battery.save.party[0].hp = 1;
        std::swap(battery.save.party[0], battery.save.party[1]);
        const Bytes raw = battery.export_into(file.bytes).raw;
        // Compares up to the end code; what follows it in the field is left open.
        EXPECT_TRUE(std::ranges::equal(
            name, std::span(raw).subspan(static_cast<std::size_t>(trainers + WIDTH), name.size())));
    }
}

TEST_F(Gen2Battery, WhoeverComesFromAbroadKeepsHisTrainersName) {
    // The seal is handed in because each generation closes its file in its own way.
    check_foreign_names(*this, file, party + 296, [this] { file.seal_gen2(third); });
}

TEST_F(Gen2Battery, OddBytesNeitherRefuseAFileNorAreTouched) {
    // The seed is fixed, so the round in the trace leads to the same file again.
    std::mt19937 random(7);
    for (int round = 0; round < 1000; ++round) {
        SCOPED_TRACE(round);
        BatteryFile odd = file;
        for (int i = 0; i < 12; ++i) {
            // Reaches over the whole primary copy of this layout, 0x2009 to 0x2B82. The count and
            // the first record's species are spared, since a party in which nobody can be named is
            // refused.
            const int at = 0x2009 + static_cast<int>(random() % 0xB7A);
            if (at != party && at != party + 8) { // the first member stays who he is
                odd.set(at, {static_cast<int>(random() % 256)});
            }
        }
        for (int i = 0; i < 12; ++i) {
            // A second dozen aims at the party alone, from party + 9 to party + 427, where the
            // last nickname ends: 362 + 6 * 11 = 428. set() cuts the random value down to a byte.
            odd.set(party + 9 + static_cast<int>(random() % 419), {static_cast<int>(random())});
        }
        odd.seal_gen2(third);
        const auto imported = import(odd.bytes);
        ASSERT_TRUE(imported) << imported.message;
        save = reopened(imported.save);
        ASSERT_EQ(differences(export_into(odd.bytes).raw, odd.bytes), std::vector<int>{});
    }
}

TEST_F(Gen2Battery, RefusesWhatMakesNoSense) {
    // One byte short of 32 * 1024.
    EXPECT_EQ(import(Bytes(32767)).message, "cartridge save is shorter than 32 KiB");

    save.slot = 100;
    EXPECT_EQ(export_into(file.bytes).message, "save slot 100 is out of range");
    // Put right again, or the message about the slot would hide the next one.
    save.slot = 3;
    save.player_name = "";
    EXPECT_EQ(export_into(file.bytes).message, "save cannot be exported: the player name is empty");
    // Without facts the digest of the game belongs to no known edition.
    const EditionFacts strangers;
    EXPECT_EQ(Gen2SramAdapter::import_bytes(strangers, *game, 3, file.bytes).message,
              "the save belongs to an unsupported cartridge revision");
}

struct Gen1Battery : BatterySave {
    static constexpr int OTTER_INDEX = 0x99, HERON_INDEX = 0x21; ///< as the cartridge numbers them
    static constexpr int GROWN = 30000;                          ///< since somebody looks after it

    explicit Gen1Battery(const char* edition = "ostrin") : BatterySave(edition) {
        file.set_name(0x2598, "MIRA");
        for (int at = 0x25B6; at < 0x25C9; ++at) {
            file.set(at, {255}); // all were seen
        }
        // A count, then pairs of item and amount, then 255 as the end.
        file.set(0x25C9, {2, BERRY, 7, BERRY + 1, 99, 255});
        // Decimal digits, two to a byte: 0x12, 0x34, 0x56 is 123456. The coins at 0x2850 are
        // written alike, 0x09, 0x99 for 999.
        file.set(0x25F3, {0x12, 0x34, 0x56});
        file.set(0x260A, {2});
        // The row comes before the column, so this is Cell{5, 3}.
        file.set(0x260D, {3, 5});
        file.set(0x27E6, {0, 255});
        // The low bits are the current box, counted from 0. The top bit tells that the boxes in
        // the two banks are in use; without it the import takes them for empty.
        file.set(0x284C, {0x80 + 3});
        file.set(0x284E, {2});
        file.set(0x2850, {0x09, 0x99});
        file.set(0x29AC, {2});
        file.set(0x2CED, {200, 7, 59, 58, 57});
        file.set(0x2CF4, {1});
        // The guest's record says level 12 whatever its experience is, and the import has to bring
        // both over as they stand.
        Gen2SaveMon guest = mon(HERON, 12);
        guest.exp = GROWN;
        file.set_gen1_mon(0x2D0B, HERON_INDEX, guest, false);

        // Laid out as in the second generation, but with records of 44 bytes: the trainers' names
        // start at 8 + 6 * 44 = 272 and the nicknames at 338.
        file.set(0x2F2C, {2, OTTER_INDEX, HERON_INDEX, 255});
        file.set_gen1_mon(0x2F34, OTTER_INDEX, mon(OTTER, 5), true);
        file.set_gen1_mon(0x2F34 + 44, HERON_INDEX, mon(HERON, 9), true);
        file.set_name(0x2F2C + 338, "SPLASHY");

        // Empties all twelve boxes, where noise stands until now. Box 7 is filled further down and
        // would be lost if this came later.
        for (const int bank : {0x4000, 0x6000}) {
            for (int box = 0; box < 6; ++box) {
                file.set(bank + 0x462 * box, {0, 255});
            }
        }
        // The current box, number 3, is kept here and not in its bank. A count, 20 entries and an
        // end come before the records, hence the 22.
        file.set(0x30C0, {1, OTTER_INDEX, 255});
        file.set_gen1_mon(0x30C0 + 22, OTTER_INDEX, mon(OTTER, 20), false);
        file.set(0x6000, {1, HERON_INDEX, 255}); // box 7
        file.set_gen1_mon(0x6000 + 22, HERON_INDEX, mon(HERON, 30), false);

        // A team takes 96 bytes, six members of 16, and a member starts with species, level and
        // name. 255 ends the first team and 0 the second, so both kinds of end are covered. The
        // file has the older team first, the save the latest.
        file.set(0x0598, {OTTER_INDEX, 50});
        file.set_name(0x059A, "FIRST");
        file.set(0x0598 + 16, {255});
        file.set(0x0598 + 96, {HERON_INDEX, 60});
        file.set_name(0x059A + 96, "SECOND");
        file.set(0x0598 + 96 + 16, {0});
        file.seal_gen1();
    }

    void check_round() {
        const auto imported = import(file.bytes);
        ASSERT_TRUE(imported) << imported.message;
        save = imported.save;
        EXPECT_EQ(save.party[0].nickname, "SPLASHY");
        // The last of the five values that set_gen1_mon() writes, 40 to 44.
        EXPECT_EQ((*save.party[1].stats)[Stat::SP_DEFENSE], 44);
        EXPECT_EQ(save.current_box, 3);
        EXPECT_EQ(save.boxes[3].mons[0].level, 20);
        EXPECT_EQ(save.boxes[6].mons[0].level, 30);
        ASSERT_EQ(save.hall_of_fame.size(), 2u);
        EXPECT_EQ(save.hall_of_fame[0].win_count, 2);
        EXPECT_EQ(save.hall_of_fame[0].mons[0].nickname, "SECOND");
        const Gen2WorldSnapshot& world = *save.world;
        EXPECT_EQ(world.player_cell, (Cell{5, 3}));
        EXPECT_EQ(world.movement_mode, MovementMode::SURF);
        const WorldValues& values = world.world_state.values();
        EXPECT_EQ(values.money.of(0), 123456);
        EXPECT_EQ(values.coins, 999);
        EXPECT_EQ(values.items, (Counts{{BERRY, 7}, {BERRY + 1, 99}}));
        EXPECT_EQ(values.day_care_mons[0]->level, 12);
        EXPECT_EQ(values.day_care_mons[0]->exp, GROWN);
        EXPECT_TRUE(hall_of_fame(world.world_state));

        const auto exported = export_into(file.bytes);
        ASSERT_TRUE(exported) << exported.message;
        EXPECT_EQ(differences(exported.raw, file.bytes), std::vector<int>{});
    }

    BatteryFile file;
};
struct FirstTwoGen1Battery : Gen1Battery {
    FirstTwoGen1Battery() : Gen1Battery("tarsel") {}
};

TEST_F(Gen1Battery, AnUnchangedFileStaysAsItIs) {
    check_round();
}
TEST_F(FirstTwoGen1Battery, AnUnchangedFileStaysAsItIs) {
    check_round();
}

TEST_F(Gen1Battery, WhatChangedArrives) {
    save = import(file.bytes).save;
    save.world->player_cell = {6, 4};
    save.boxes[0].put(mon(OTTER, 2));
    save.world->world_state.apply_changes(
        {.items = {{BERRY, 1}}, .money = {{0, 7}}, .coins = 1234});
    save.world->world_state.set_engine_flag(gen1_badge_flag(7));
    set_species_seen(save.world->world_state, 150, false);
    save.game_time = {Clamped<0, 999>{12}, Clamped<0, 59>{34}};
    // The argument is an element of the vector itself, which this insert() has to cope with by the
    // standard. Two equal teams now stand in front.
    save.hall_of_fame.insert(save.hall_of_fame.begin(), save.hall_of_fame[0]);
    save.hall_of_fame[0].win_count = 3;
    // Species 300 cannot be written into the file. Once the export has dropped it, the team equals
    // the one behind it, from which it was copied.
    save.hall_of_fame[0].mons.insert(save.hall_of_fame[0].mons.begin(), {.species = Natural{300}});
    const auto exported = export_into(file.bytes);
    ASSERT_TRUE(exported) << exported.message;
    // Four blocks and a border of three on both sides make a row of ten.
    EXPECT_EQ(exported.raw[0x260B] | exported.raw[0x260C] << 8, 0xC6E8 + 3 * 10 + 4);
    const auto back = import(exported.raw);
    ASSERT_TRUE(back) << back.message;
    EXPECT_EQ(back.save.boxes[0].mons[0].level, 2);
    ASSERT_EQ(back.save.hall_of_fame.size(), 3u);
    EXPECT_EQ(back.save.hall_of_fame[0].mons, back.save.hall_of_fame[1].mons)
        << "a mod's creature has no place there";
    EXPECT_EQ(back.save.world->world_state.values(), save.world->world_state.values());
    EXPECT_EQ(back.save.game_time, save.game_time);
}

TEST_F(Gen1Battery, BoxesThatWereNeverChangedStayUntouched) {
    // Clears the top bit, so the banks count as not yet used.
    file.set(0x284C, {3});
    // A count of 99 stands in the first box, which must be neither read nor tidied up.
    file.set(0x4000, {99}); // the banks hold whatever was there
    file.seal_gen1();
    save = import(file.bytes).save;
    EXPECT_TRUE(save.boxes[6].mons.empty());
    EXPECT_EQ(differences(export_into(file.bytes).raw, file.bytes), std::vector<int>{});
    // The first change to a stored box has the export take the banks into use: the byte becomes
    // 0x80 + 3 = 0x83. Box 7 must then be empty in the file too, although a creature stood in its
    // bytes.
    save.boxes[0].put(mon(OTTER, 2));
    const auto exported = export_into(file.bytes);
    ASSERT_TRUE(exported) << exported.message;
    EXPECT_EQ(exported.raw[0x284C], 0x83);
    const auto back = import(exported.raw);
    ASSERT_TRUE(back) << back.message;
    EXPECT_EQ(back.save.boxes[0].mons.size(), 1u);
    EXPECT_TRUE(back.save.boxes[6].mons.empty());
}

TEST_F(Gen1Battery, AChampionGoesOnAtHome) {
    // The fixture saves on map 2, which leaves nothing to continue from elsewhere, hence -1.
    EXPECT_EQ(import(file.bytes).save.world->continue_spawn_index(), -1);
    file.set(0x260A, {118}); // in the hall of fame, where the cartridge saves
    file.seal_gen1();
    const auto imported = import(file.bytes);
    ASSERT_TRUE(imported) << imported.message;
    EXPECT_EQ(imported.save.world->spawn_after_champion, Gen2WorldSnapshot::SPAWN_AFTER_SCALORN);
}

TEST_F(Gen1Battery, WhatDoesNotFitIntoOneStackGoesToTheItemPc) {
    // The berries add up to 99 + 90 + 5 = 194: 99 stay in the bag and 95 go to the PC, which has
    // 10 and takes 89 more, so 6 are left over. Of the 198 letters 99 go to the PC, which has 57
    // and room for 42, so 57 are left over.
    file.set(0x25C9, {5, BERRY, 99, BERRY, 90, BERRY, 5, LETTER, 99, LETTER, 99, 255});
    file.set(0x27E6, {2, BERRY, 10, LETTER, 57, 255});
    file.seal_gen1();
    const auto imported = import(file.bytes);
    ASSERT_TRUE(imported) << imported.message;
    const WorldValues& values = imported.save.world->world_state.values();
    EXPECT_EQ(values.items, (Counts{{BERRY, 99}, {LETTER, 99}}));
    EXPECT_EQ(values.pc_items, (Counts{{BERRY, 99}, {LETTER, 99}}));
    EXPECT_EQ(imported.left_out,
              std::vector<std::string>{"There was no room for 6 BERRY, 57 item $9E."})
        << "the second has no name";
}

TEST_F(Gen1Battery, OddRecordsComeAlong) {
    struct Odd {
        const char* what;
        int at;
        std::initializer_list<int> bytes;
        std::function<int(const Gen2SaveData&)> value;
        int expected;
        // Stays empty where the import puts a value right without a word.
        const char* left_out = "";
    };
    // The returned function keeps its own copy of item, as the parameter is gone by the time a
    // case runs.
    const auto bag = [](int item) {
        return [item](const Gen2SaveData& save) {
            return save.world->world_state.values().items.of(item);
        };
    };
    const auto pc = [](const Gen2SaveData& save) {
        return save.world->world_state.values().pc_items.of(BERRY);
    };
    // Half-bytes above 9 count as 9: 0x1A, 0xF0, 0x05 reads as 1, 9, 9, 0, 0, 5, which makes
    // 199005.
    const auto money = [](const Gen2SaveData& save) { return save.world->world_state.money(); };
    const auto movement = [](const Gen2SaveData& save) {
        return static_cast<int>(save.world->movement_mode);
    };
    // Of 120 berries 99 stay in the bag and 21 go to the PC. 0x8C asks for box 12 where 11 is the
    // last, so the current box becomes number 0 and shows the creature of level 20. In the party
    // and the box 0x42 stands only in the list, and the record still names the creature; the Hall
    // of Fame has no second mention, so that champion is lost and reported.
    const Odd cases[] = {
        {"more than a stack holds", 0x25C9, {1, BERRY, 120, 255}, bag(BERRY), 99},
        {"the rest goes into the PC", 0x25C9, {1, BERRY, 120, 255}, pc, 21},
        {"an item that nobody knows",
         0x25C9,
         {2, 200, 3, BERRY, 4, 255},
         bag(BERRY),
         4,
         "Nobody can name item $C8 in the bag."},
        {"the same in the PC",
         0x27E6,
         {2, 200, 3, BERRY, 4, 255},
         pc,
         4,
         "Nobody can name item $C8 in the item PC."},
        {"a bag that counts too many", 0x25C9, {255, BERRY, 4, 255}, bag(BERRY), 4},
        {"a bag without an end", 0x25C9, {1, BERRY, 4, BERRY}, bag(BERRY), 4},
        {"money that is no number", 0x25F3, {0x1A, 0xF0, 0x05}, money, 199005},
        {"no way to move", 0x29AC, {3}, movement, static_cast<int>(MovementMode::WALK)},
        {"a box that is none",
         0x284C,
         {0x8C},
         [](const auto& save) { return int{save.boxes[0].mons.at(0).level}; },
         20},
        {"a place that is none",
         0x260A,
         {200},
         [](const auto& save) { return save.world->map_id.number; },
         118,
         "The place where this game was saved does not exist. It goes on at home."},
        {"nobody's name in the party",
         0x2F2D,
         {0x42},
         [](const auto& save) { return save.party.at(0).species; },
         OTTER},
        {"nobody in a box",
         0x30C1,
         {0x42, 255},
         [](const auto& save) { return static_cast<int>(save.boxes[3].mons.size()); },
         1},
        {"a champion whom nobody can name",
         0x0598,
         {0x42},
         [](const auto& save) { return static_cast<int>(save.hall_of_fame.at(1).mons.size()); },
         0,
         "Nobody can name the Mirelk at place 1 of the Hall of Fame's team 1."},
        {"no name",
         0x2598,
         {0x50},
         [](const auto& save) { return int{save.player_name == "PLAYER"}; },
         1},
    };
    for (const Odd& odd : cases) {
        SCOPED_TRACE(odd.what);
        BatteryFile other = file;
        other.set(odd.at, odd.bytes);
        other.seal_gen1();
        const auto imported = import(other.bytes);
        ASSERT_TRUE(imported) << imported.message;
        EXPECT_EQ(odd.value(imported.save), odd.expected);
        EXPECT_EQ(join_texts(imported.left_out, " "), odd.left_out);
        save = reopened(imported.save);
        EXPECT_EQ(differences(export_into(other.bytes).raw, other.bytes), std::vector<int>{})
            << "nobody has changed it";
    }
}

TEST_F(Gen1Battery, APartyMayBeEmptyButNotUnknown) {
    // No members at all are accepted in this generation. A member whom neither list nor record can
    // name is not.
    for (const auto& [count, message] :
         {std::pair(0, ""), {1, "the cartridge party data is malformed"}}) {
        file.set(0x2F2C, {count, 0x42, 255});
        file.set(0x2F34, {0x42});
        file.seal_gen1();
        EXPECT_EQ(import(file.bytes).message, message);
    }
}

TEST_F(Gen1Battery, WhoeverComesFromAbroadKeepsHisTrainersName) {
    check_foreign_names(*this, file, 0x2F2C + 272, [this] { file.seal_gen1(); });
}

TEST_F(Gen1Battery, BoxesChangePlacesAsTheyAre) {
    // THIRD is where the first bank has room for box number 3 while another box is the current
    // one.
    constexpr int CURRENT = 0x30C0, SIZE = 0x462, THIRD = 0x4000 + 3 * SIZE;
    const auto box = [](const Bytes& bytes, int at) {
        return Bytes(bytes.begin() + at, bytes.begin() + at + SIZE);
    };
    // Runs once with the banks in use and once without; after the change of boxes the byte must be
    // 0x86 either way.
    for (const int changed_before : {0x80, 0}) {
        // The import cannot show the second creature, so it comes through only if the bytes of the
        // box are copied whole.
        file.set(CURRENT, {2, OTTER_INDEX, 0x42, 255}); // and one whom nobody can name
        file.set(CURRENT + 22 + 33, {0x42});
        file.set(0x284C, {changed_before + 3});
        file.seal_gen1();
        save = reopened(import(file.bytes).save);
        save.current_box = 6;
        // Making box 6 the current one sends box 3 to its place in the bank, noise and nameless
        // creature included.
        const Bytes away = export_into(file.bytes).raw;
        EXPECT_EQ(away[0x284C], 0x86);
        EXPECT_EQ(box(away, THIRD), box(file.bytes, CURRENT));
        EXPECT_EQ(import(away).save.boxes, save.boxes);
        // Going back starts from the file just written, so the bytes have made the trip to the
        // bank and home again.
        save.current_box = 3;
        EXPECT_EQ(box(export_into(away).raw, CURRENT), box(file.bytes, CURRENT));
    }
}

TEST_F(Gen1Battery, OddBytesNeitherRefuseAFileNorAreTouched) {
    constexpr int PARTY = 0x2F2C, SUM = 0x3523;
    std::mt19937 random(7);
    // Never gives to itself; to must be greater than from.
    const auto between = [&](int from, int to) {
        return from + static_cast<int>(random() % static_cast<unsigned>(to - from));
    };
    for (int round = 0; round < 1000; ++round) {
        SCOPED_TRACE(round);
        BatteryFile odd = file;
        for (int i = 0; i < 40; ++i) {
            // The first area is all that the main checksum covers. The others make hits more
            // likely where lists and records lie: the bag, the party, the current box, the first
            // stored box and the Hall of Fame.
            const std::pair<int, int> areas[] = {{0x2598, SUM},    {0x2598, 0x2852},
                                                 {PARTY, 0x30C0},  {0x30C0, 0x3200},
                                                 {0x4000, 0x4100}, {0x0598, 0x0700}};
            const auto [from, to] = areas[random() % std::size(areas)];
            const int at = between(from, to);
            // The count and the first record's species are spared, since a party of unknown
            // members is refused. The list entry between them may change, as the record goes
            // before it.
            if (at != PARTY && at != PARTY + 8) { // the first member stays who he is
                odd.set(at, {between(0, 256)});
            }
        }
        odd.seal_gen1();
        const auto imported = import(odd.bytes);
        ASSERT_TRUE(imported) << imported.message;
        save = reopened(imported.save);
        const auto exported = export_into(odd.bytes);
        ASSERT_TRUE(exported) << exported.message;
        ASSERT_EQ(differences(exported.raw, odd.bytes), std::vector<int>{});

        // Whoever plays on changes what he has changed, and no more.
        save.party[0].hp = 1;
        save.world->world_state.apply_changes({.items = {{BERRY, 1}}, .money = {{0, 7}}});
        // Writes into the odd bytes once more, now with a changed save. Reading the result back
        // must give that save, so no leftover oddity may show through in what was changed.
        const auto played = export_into(odd.bytes);
        ASSERT_TRUE(played) << played.message;
        const auto back = import(played.raw);
        ASSERT_TRUE(back) << back.message;
        // A creature that is written again gets a nickname and a trainer even if it had none. The
        // expected save receives the same names before the comparison.
        Gen2SaveMon& changed = save.party[0]; // gets the names that he lacked
        changed.nickname = display_name(changed, *game);
        if (changed.original_trainer.empty()) {
            changed.original_trainer = save.player_name;
        }
        ASSERT_EQ(back.save.party, save.party);
        ASSERT_EQ(back.save.boxes, save.boxes);
        ASSERT_EQ(back.save.world->world_state.values(), save.world->world_state.values());
    }
}

TEST_F(Gen1Battery, RefusesWhatTheFileCannotHold) {
    BatteryFile broken = file;
    // 0x2600 lies under the main checksum, and this generation has no second copy to fall back on.
    broken.bytes[0x2600] ^= 1;
    EXPECT_EQ(import(broken.bytes).message, "the cartridge save failed its checksum");

    struct Case {
        // Serves as the label of the case and as the expected message; the one that begins with 50
        // marks the save that must pass.
        const char* message;
        std::function<void(Gen2SaveData&)> change;
    };
    // Captures the changes by value, because the parameter is gone when the case runs.
    const auto state = [](ChangeSet changes) {
        return [=](Gen2SaveData& save) { save.world->world_state.apply_changes(changes); };
    };
    // The save counts boxes from 0 and the messages from 1, so boxes[13] is box 14 and a
    // current_box of 12 is the 13th. The Hall of Fame is tried on both sides of its limit, with 50
    // teams and with 51.
    const Case saves[] = {
        {"box 14 holds Mirelk, and the cartridge has 12 boxes",
         [&](Gen2SaveData& save) { save.boxes[13].put(mon(OTTER, 2)); }},
        {"the current box is 13, and the cartridge has 12",
         [](Gen2SaveData& save) { save.current_box = 12; }},
        {"engine flag 30 has no byte in a Generation 1 save",
         state({.engine_flags = {{30, true}}})},
        {"event flag 2560 has no place in the cartridge file",
         state({.event_flags = {{2560, true}}})},
        {"item $05 is stacked past 99", state({.items = {{BERRY, 100}}})},
        {"50 Hall of Fame teams", [](Gen2SaveData& save) { save.hall_of_fame.resize(50); }},
        {"51 Hall of Fame teams, and the cartridge keeps 50",
         [](Gen2SaveData& save) { save.hall_of_fame.resize(51); }},
    };
    // Each case starts from this copy, so the change of one cannot cause the message of the next.
    const Gen2SaveData sound = import(file.bytes).save;
    for (const Case& c : saves) {
        SCOPED_TRACE(c.message);
        save = sound;
        c.change(save);
        const bool allowed = std::string_view(c.message).starts_with("50");
        EXPECT_EQ(export_into(file.bytes).message, allowed ? "" : c.message);
    }
}

} // namespace
} // namespace tavrel
