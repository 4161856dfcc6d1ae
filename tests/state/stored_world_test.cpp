/*
 * Reads world values and snapshots from records, writes them back and checks what is left. Single
 * values go from JSON text through a one-key record, from_record and to_record to JSON again.
 * WorldValues mends or drops what does not fit, while a snapshot lets some wrong values stand or
 * marks them. The last test sends a well-filled snapshot through the text form and expects it back
 * without loss.
 */
#include <gtest/gtest.h>

#include "game/core/json.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/world_snapshot.h"

namespace tavrel {
namespace {

Value json(std::string_view text) {
    return parse_json(text).value();
}

/// What a value becomes once it was read and written again.
Value kept(std::string_view key, std::string_view stored) {
    const Record row{{key, json(stored)}};
    return value_of(WorldValues::from_record(row).to_record(), key);
}

TEST(StoredWorld, AFreshWorldIsWhatNothingReadsAs) {
    EXPECT_EQ(WorldValues::from_record(7), WorldValues{});
    const Record row = WorldValues{}.to_record();
    EXPECT_EQ(row.at("phone_receive_minutes"), 20);
    EXPECT_EQ(row.at("mom_item_trigger_balance"), 2300);
    EXPECT_EQ(row.at("radio_channel"), -1);
    EXPECT_EQ(row.at("swarm_map"), json("[-1, -1]"));
    // A fresh world has [0, 0] here, but a stored value that is no pair becomes [-1, -1], as the
    // table below shows for 4.
    EXPECT_EQ(row.at("card_key_door"), json("[0, 0]"));
    EXPECT_EQ(row.at("day_care_mons"), json("[{}, {}]"));
    EXPECT_EQ(row.at("variable_sprites"),
              json(R"({"244": 82, "245": 4, "246": 53, "247": 10, "248": 10, "249": 10, "250": 10,
                       "251": 40, "252": 40})"));
}

TEST(StoredWorld, MendsWhatDoesNotFit) {
    struct Case {
        const char *key, *stored, *kept;
    };
    // Numbers out of range go different ways. Script memory keeps the low byte, so 257 becomes 1,
    // and 256 becomes 0 and is dropped; gen1_bytes stops at the top, so 300 becomes 255. The radio
    // knob is capped, 81 to 80, and made even, 7 to 6. Of eleven phone contacts the first ten in
    // stored order stay. Species 3 is lost from day_care_mons because it stands third and there
    // are two places.
    const Case cases[] = {
        {"items", R"({"9": 2, "0": 4, "4": 0, "x": 1, "3": 5.0})", R"({"9": 2, "3": 5})"},
        {"event_flags", R"({"9": true, "4": false, "-1": true, "2": 1})",
         R"({"2": true, "9": true})"},
        {"map_scenes", R"({"24:7": 0, "3:1": 2, "1:1": -1, "town": 1})",
         R"({"3:1": 2, "24:7": 0})"},
        {"phone_contacts", R"({"9": true, "2": true, "8": true, "1": true, "7": true, "3": true,
                               "6": true, "4": true, "5": true, "10": true, "11": true})",
         R"({"9": true, "2": true, "8": true, "1": true, "7": true, "3": true, "6": true, "4": true,
             "5": true, "10": true})"},
        {"script_memory", R"({"5": 256, "6": 257, "7": 3})", R"({"6": 1, "7": 3})"},
        {"glyvane_dex", "[3, 3, 30, 5]", "[3, 5]"},
        {"radio_knob", "81", "80"},
        {"radio_knob", "7", "6"},
        {"radio_channel", "-5", "-5"},
        {"last_dex_mode", "3", "0"},
        {"card_key_door", "4", "[-1, -1]"},
        {"mom_item_trigger_balance", "1e300", "999999"},
        {"day_care_mons", R"([{"species": 0}, 5, {"species": 3}])", "[{}, {}]"},
        {"contest_mon", R"({"species": 0, "level": 9})", "{}"},
        {"fishing_swarm_species", "212", "0"},
        {"variable_sprites", R"({"244": 0, "239": 5, "255": 7, "-9223372036854775808": 7})",
         R"({"244": 82, "245": 4, "246": 53, "247": 10, "248": 10, "249": 10, "250": 10, "251": 40,
             "252": 40, "255": 7})"},
        {"gen1_bytes", R"({"lucky_slot_index": 300, "none": 0})", R"({"lucky_slot_index": 255})"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(std::string(c.key) + " " + c.stored);
        EXPECT_EQ(write_json(kept(c.key, c.stored)), write_json(json(c.kept)));
    }
}

TEST(StoredWorld, ReadsWhatOlderFilesSaidElsewhere) {
    const WorldValues values = WorldValues::from_record(json(R"({
        "engine_flags": {"6": true, "9": true, "30": true}, "day_care_man": 128,
        "caught_species": {"25": true}, "glyvane_dex": [7, 2]})"));
    // Flag 6 adds the has-mon bit to the stored 128, and flag 9 becomes mom's active bit, so 30
    // alone remains an engine flag.
    EXPECT_EQ(values.day_care_man, DAY_CARE_ACTIVE | DAY_CARE_HAS_MON);
    EXPECT_EQ(values.mom_savings_flags, MOM_ACTIVE);
    EXPECT_EQ(values.engine_flags, NumberSet{30});
    EXPECT_TRUE(values.seen_species.contains(25));
    EXPECT_EQ(values.first_glyvane_seen, 7);
}

TEST(StoredWorld, ASnapshotKeepsWhatTheValidatorMustRefuse) {
    const auto snapshot = Gen2WorldSnapshot::from_record(json(R"({
        "player_cell": {"x": 5}, "movement_mode": "fly", "clock": [2, 25, 45, -1],
        "frame_number": -10, "world_clock_stamp": -3.5, "spawn_after_champion": 5,
        "dig_warp": {"warp": 2, "door": 1}, "backup_warp": []})"));
    EXPECT_EQ(snapshot.format_version, -1);
    EXPECT_EQ(snapshot.player_cell, (Cell{5, -1}));
    EXPECT_FALSE(snapshot.movement_mode_valid);
    // Hour 25 is kept as it was stored, yet the day -1 wraps to 139, and the negative frame number
    // and stamp become 0.
    EXPECT_EQ(snapshot.world_hour, 25);
    EXPECT_EQ(snapshot.world_cur_day, 139);
    EXPECT_EQ(snapshot.frame_number, 0);
    EXPECT_EQ(snapshot.world_clock_stamp, 0.0);
    EXPECT_EQ(snapshot.continue_spawn_index(), 26);
    // A warp without a map keeps its number and gets map {0, 0}, while an empty list gives no warp
    // at all.
    EXPECT_EQ(snapshot.dig_warp, (WarpPoint{2, {0, 0}}));
    EXPECT_FALSE(snapshot.backup_warp);

    const Record surfing{{"format_version", 1}, {"movement_mode", "surf"}, {"clock", List{1, 2}}};
    EXPECT_EQ(Gen2WorldSnapshot::from_record(surfing).player_sprite_number, 83);
    // A clock with two entries is not read in part: the hour is 6, not the stored 2.
    EXPECT_EQ(Gen2WorldSnapshot::from_record(surfing).world_hour, 6);
}

TEST(StoredWorld, ASnapshotComesBackWhole) {
    Gen2WorldSnapshot snapshot;
    snapshot.map_id = {24, 7};
    snapshot.player_cell = {3, 4};
    snapshot.movement_mode = MovementMode::BIKE;
    snapshot.world_clock_stamp = 1700000000.123456;
    snapshot.backup_warp = WarpPoint{2, {3, 44}};
    snapshot.gen1_fossil = Gen1Fossil{Byte{31}, Byte{138}};
    snapshot.gen1_zumbrel.emplace().mood = 200;
    Gen2SaveMon egg;
    egg.species = 175;
    egg.is_egg = true;
    egg.stats.emplace()[Stat::SPEED] = 17;
    egg.mail = Gen2SaveMail::compose({}, "TULVO", 518, 175, 181);
    snapshot.world_state.change([&](WorldValues& values) {
        // The first place stays empty, so the egg must come back in the second and not move up.
        values.day_care_mons[1] = egg;
        values.items = {{17, 3}, {4, 1}};
        values.roaming_mons = {{243, 40, {2, 5}, 77, 0x1234}};
        values.bug_contest_started = ContestStart{2, 13, 45, 9};
        return true;
    });
    const Record row = snapshot.to_record();
    const auto back = Gen2WorldSnapshot::from_record(parse_json(write_json(row)).value());
    EXPECT_EQ(back.to_record(), row);
    // Equal records could hide a world value that to_record leaves out, so the values are compared
    // as well.
    EXPECT_EQ(back.world_state.values(), snapshot.world_state.values());
}

} // namespace
} // namespace tavrel
