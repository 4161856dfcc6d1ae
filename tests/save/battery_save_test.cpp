#include "battery_file.h"
#include "game/data/creatures/creature_data.h"
#include "game/save/battery/sram_adapter.h"
#include "game/world/state/progress.h"
#include "save_fixture.h"

namespace tavrel {
namespace {

struct BatterySave : SaveFixture {
    explicit BatterySave(const char* edition = "quenloe") : SaveFixture(edition) {
        facts.add(edition, {{"sha1", game->sha1()}});
    }
    Gen2SramAdapter::Imported import(const Bytes& bytes) const {
        return Gen2SramAdapter::import_bytes(facts, *game, 3, bytes);
    }
    Gen2SramAdapter::Exported export_into(const Bytes& bytes) const {
        return Gen2SramAdapter::export_bytes(facts, *game, save, bytes);
    }
    EditionFacts facts;
};

/// Places of the few differences between two files.
std::vector<int> differences(const Bytes& a, const Bytes& b) {
    std::vector<int> places;
    for (std::size_t at = 0; at < a.size(); ++at) {
        if (a[at] != b[at]) {
            places.push_back(static_cast<int>(at));
        }
    }
    return places;
}

struct Gen2Battery : BatterySave {
    explicit Gen2Battery(const char* edition = "quenloe")
        : BatterySave(edition), third(game->is_quenloe_profile()), party(third ? 0x2865 : 0x288A) {
        Gen2SaveMon egg = mon(HERON, 5);
        egg.is_egg = true;
        file.set16(0x2009, 0xABCD);
        file.set_name(0x200B, "MIRA");
        file.set(third ? 0x2051 : 0x2052, {0xFE, 1, 2, 3, 4, 5});
        file.set(party, {2});
        file.set_gen2_mon(party, 0, mon(OTTER, 5), "SPLASHY");
        file.set_gen2_mon(party, 1, egg, "EGG");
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

    bool third;
    int party;
    BatteryFile file;
};
struct FirstEditionsBattery : Gen2Battery {
    FirstEditionsBattery() : Gen2Battery("belvan") {}
};

TEST_F(Gen2Battery, AnUnchangedFileStaysAsItIs) {
    check_round();
}
TEST_F(FirstEditionsBattery, AnUnchangedFileStaysAsItIs) {
    check_round();
}

TEST_F(Gen2Battery, ABrokenCopyIsRestoredFromTheOther) {
    const Bytes whole = file.bytes;
    file.bytes[0x2100] ^= 1;
    save = import(file.bytes).save;
    const auto exported = export_into(file.bytes);
    EXPECT_EQ(exported.copy, "backup");
    EXPECT_EQ(differences(exported.raw, whole), std::vector<int>{});
    file.bytes[0x1300] ^= 1;
    EXPECT_EQ(import(file.bytes).message,
              "both cartridge save copies failed their markers or checksum");
}

TEST_F(Gen2Battery, AFullPartyHasItsEnd) {
    save = import(file.bytes).save;
    save.party.resize(6, mon(OTTER, 7));
    save.party[2].nickname = "A VERY LONG NAME";
    save.gender = Gen2SaveData::GENDER_FEMALE;
    const auto exported = export_into(file.bytes);
    ASSERT_TRUE(exported) << exported.message;
    EXPECT_EQ(exported.raw[party + 7], 255);
    EXPECT_EQ(exported.raw[0x3E3D] ^ file.bytes[0x3E3D], ~file.bytes[0x3E3D] & 1);
    const auto back = import(exported.raw);
    ASSERT_TRUE(back) << back.message;
    EXPECT_EQ(back.save.party.size(), 6u);
    EXPECT_EQ(back.save.party[2].nickname, "A VERY LON");
    EXPECT_EQ(back.save.party[3].level, 7);
    EXPECT_EQ(back.save.party[3].nickname, game->creatures().species(OTTER).name);
    EXPECT_EQ(back.save.party[3].original_trainer, "MIRA") << "nobody else is known";
}

TEST_F(Gen2Battery, RefusesWhatMakesNoSense) {
    const auto party_with = [&](int offset, int value) {
        BatteryFile broken = file;
        broken.set(party + offset, {value});
        broken.seal_gen2(third);
        return import(broken.bytes).message;
    };
    for (const auto& [offset, value] :
         std::vector<std::pair<int, int>>{{0, 0}, {0, 7}, {3, 1}, {1, HERON}, {8, 0}}) {
        EXPECT_EQ(party_with(offset, value), "the cartridge party data is malformed") << offset;
    }
    EXPECT_EQ(party_with(8 + 31, 50),
              "cartridge party is invalid: party member 1 level and experience disagree");
    EXPECT_EQ(import(Bytes(32767)).message, "cartridge save is shorter than 32 KiB");

    save.slot = 100;
    EXPECT_EQ(export_into(file.bytes).message, "save slot 100 is out of range");
    save.slot = 3;
    save.player_name = "";
    EXPECT_EQ(export_into(file.bytes).message, "save cannot be exported: the player name is empty");
    const EditionFacts strangers;
    EXPECT_EQ(Gen2SramAdapter::import_bytes(strangers, *game, 3, file.bytes).message,
              "the save belongs to an unsupported cartridge revision");
}

struct Gen1Battery : BatterySave {
    static constexpr int OTTER_INDEX = 0x99, HERON_INDEX = 0x21; ///< as the cartridge numbers them

    explicit Gen1Battery(const char* edition = "ostrin") : BatterySave(edition) {
        file.set_name(0x2598, "MIRA");
        for (int at = 0x25B6; at < 0x25C9; ++at) {
            file.set(at, {255}); // all were seen
        }
        file.set(0x25C9, {2, BERRY, 7, BERRY + 1, 99, 255});
        file.set(0x25F3, {0x12, 0x34, 0x56});
        file.set(0x260A, {2});
        file.set(0x260D, {3, 5});
        file.set(0x27E6, {0, 255});
        file.set(0x284C, {0x80 + 3});
        file.set(0x284E, {2});
        file.set(0x2850, {0x09, 0x99});
        file.set(0x29AC, {2});
        file.set(0x2CED, {200, 7, 59, 58, 57});
        file.set(0x2CF4, {1});
        file.set_gen1_mon(0x2D0B, HERON_INDEX, mon(HERON, 12), false);

        file.set(0x2F2C, {2, OTTER_INDEX, HERON_INDEX, 255});
        file.set_gen1_mon(0x2F34, OTTER_INDEX, mon(OTTER, 5), true);
        file.set_gen1_mon(0x2F34 + 44, HERON_INDEX, mon(HERON, 9), true);
        file.set_name(0x2F2C + 338, "SPLASHY");

        for (const int bank : {0x4000, 0x6000}) {
            for (int box = 0; box < 6; ++box) {
                file.set(bank + 0x462 * box, {0, 255});
            }
        }
        file.set(0x30C0, {1, OTTER_INDEX, 255});
        file.set_gen1_mon(0x30C0 + 22, OTTER_INDEX, mon(OTTER, 20), false);
        file.set(0x6000, {1, HERON_INDEX, 255}); // box 7
        file.set_gen1_mon(0x6000 + 22, HERON_INDEX, mon(HERON, 30), false);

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
    save.world->world_state.apply_changes({.items = {{BERRY, 1}}, .money = {{0, 7}}});
    save.world->world_state.set_engine_flag(gen1_badge_flag(7));
    save.hall_of_fame.insert(save.hall_of_fame.begin(), save.hall_of_fame[0]);
    save.hall_of_fame[0].win_count = 3;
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
}

TEST_F(Gen1Battery, BoxesThatWereNeverChangedStayUntouched) {
    file.set(0x284C, {3});
    file.set(0x4000, {99}); // the banks hold whatever was there
    file.seal_gen1();
    save = import(file.bytes).save;
    EXPECT_TRUE(save.boxes[6].mons.empty());
    EXPECT_EQ(differences(export_into(file.bytes).raw, file.bytes), std::vector<int>{});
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
    EXPECT_EQ(import(file.bytes).save.world->continue_spawn_index(), -1);
    file.set(0x260A, {118}); // in the hall of fame, where the cartridge saves
    file.seal_gen1();
    const auto imported = import(file.bytes);
    ASSERT_TRUE(imported) << imported.message;
    EXPECT_EQ(imported.save.world->spawn_after_champion, Gen2WorldSnapshot::SPAWN_AFTER_SCALORN);
}

TEST_F(Gen1Battery, WhatDoesNotFitIntoOneStackGoesToTheItemPc) {
    file.set(0x25C9, {3, BERRY, 99, BERRY, 90, BERRY, 5, 255});
    file.set(0x27E6, {1, BERRY, 10, 255});
    file.seal_gen1();
    const auto imported = import(file.bytes);
    ASSERT_TRUE(imported) << imported.message;
    const WorldValues& values = imported.save.world->world_state.values();
    EXPECT_EQ(values.items, (Counts{{BERRY, 99}}));
    EXPECT_EQ(values.pc_items, (Counts{{BERRY, 99}}));
    EXPECT_EQ(imported.left_behind, "6 BERRY");
}

TEST_F(Gen1Battery, RefusesWhatTheOtherSideCannotHold) {
    struct Wrong {
        const char* message;
        int at;
        std::initializer_list<int> bytes;
    };
    const Wrong files[] = {
        {"The movement byte is 3, which is none of walking, biking and surfing", 0x29AC, {3}},
        {"the money is not packed decimal", 0x25F3, {0x1A}},
        {"the bag holds 21 stacks or no end marker", 0x25C9, {21}},
        {"the current box is 13, and the cartridge has 12", 0x284C, {0x8C}},
        {"a Mirelk is species $42, which no Velldex entry names", 0x2F34, {0x42}},
        {"a Mirelk list names a species its struct does not hold", 0x2F2D, {HERON_INDEX}},
        {"a Mirelk list holds 7 entries or no end marker", 0x2F2C, {7}},
    };
    for (const Wrong& wrong : files) {
        BatteryFile broken = file;
        broken.set(wrong.at, wrong.bytes);
        EXPECT_EQ(import(broken.bytes).message, "the cartridge save failed its checksum");
        broken.seal_gen1();
        EXPECT_EQ(import(broken.bytes).message, wrong.message);
    }

    struct Case {
        const char* message;
        std::function<void(Gen2SaveData&)> change;
    };
    const auto state = [](ChangeSet changes) {
        return [=](Gen2SaveData& save) { save.world->world_state.apply_changes(changes); };
    };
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
