/*
 * Checks that a save survives being written as JSON and read back, and that older or damaged
 * records are read as far as they can be. The remaining tests change a save directly: new
 * creatures find a place, mods store data, letters travel between party and mailbox, the clock
 * runs to its limit and the fallen are buried. They share a fixture whose party starts with two
 * members, which the expected indices and sizes rely on.
 */
#include "save_fixture.h"

namespace tavrel {
namespace {

using SaveData = SaveFixture;

// For records that should be readable: a refusal fails the test with its message, and the save is
// returned either way.
Gen2SaveData read(std::string_view json) {
    const auto reading = Gen2SaveData::from_record(parse_json(json).value());
    EXPECT_TRUE(reading) << reading.message;
    return reading.save;
}

TEST_F(SaveData, ComesBackWhole) {
    save.label = "first";
    save.game_time = {Clamped<0, 999>{12}, Clamped<0, 59>{34}};
    // The largest 32-bit value, which would come back as -1 if it passed through a signed 32-bit
    // number.
    save.run_seed = 0xFFFFFFFF;
    save.run_mods = {{"weather", "1.2"}};
    save.run_rules = rules.duplicate_rules();
    save.boxes[13].put(mon(OTTER, 7));
    // Box names keep eight characters, so this one ends as "FISHES A". A box without a name is
    // called after its number counted from one, so index 3 gives "BOX4".
    save.set_box_name(2, "FISHES AND MORE");
    save.hall_of_fame = {{Clamped<0, 255>{4}, {{Natural{300}, Word{7}, Word{9}}}}};
    save.brennock.claim_area(12, OTTER);
    save.link_record.records[1].name = "TULVO";
    save.mystery_gift.unlock();
    save.mailbox.push_back(Gen2SaveMail::compose({}, "MIRA", 70000, OTTER, BERRY));
    ASSERT_TRUE(save.set_mod_data("weather", {{"rain", 1.5}}));
    const Record row = save.to_record();
    // Goes through the text and not just the record, so that numbers and nesting have to survive
    // the JSON as well.
    const auto back = Gen2SaveData::from_record(parse_json(write_json(row)).value());
    ASSERT_TRUE(back);
    EXPECT_FALSE(back.migrated);
    EXPECT_EQ(back.save.to_record(), row);
    EXPECT_EQ(back.save.party, save.party);
    EXPECT_EQ(back.save.run_seed, 0xFFFFFFFF);
    EXPECT_EQ(back.save.box_name(2), "FISHES A");
    EXPECT_EQ(back.save.box_name(3), "BOX4");
}

TEST_F(SaveData, ReadsEveryFormatSoFar) {
    // A list, a missing version, and the versions on either side of 1 to 6 are refused.
    for (const char* stored :
         {"[]", "{}", R"({"format_version": 0})", R"({"format_version": 7})"}) {
        EXPECT_FALSE(Gen2SaveData::from_record(parse_json(stored).value())) << stored;
    }
    EXPECT_TRUE(read(R"({"format_version": 1})").boxes_shape_valid);
    // Boxes may be absent in format 1, but in format 6 their absence counts as damage.
    EXPECT_FALSE(read(R"({"format_version": 6})").boxes_shape_valid);
    // Ids keep 16 bits: 65541 is 65536 + 5, which leaves 5.
    EXPECT_EQ(read(R"({"format_version": 3, "player_id": 65541})").player_id, 5);
    EXPECT_TRUE(Gen2SaveData::from_record(Record{{"format_version", 5}}).migrated);
}

TEST_F(SaveData, MarksDamagedStorage) {
    // A broken party entry keeps its place as a missing creature, so species 3 stays at index 2.
    // Broken box entries are dropped instead, and species 2 moves from index 3 to 1. The box
    // number 20 is pulled back to the last box, 13.
    const Gen2SaveData damaged = read(R"({"format_version": 6, "current_box": 20,
        "party": [null, {}, {"species": 3}],
        "boxes": [[null, {"species": 1}, 5, {"species": 2}], 7]})");
    EXPECT_EQ(damaged.current_box, 13);
    EXPECT_TRUE(damaged.party[0].is_missing());
    EXPECT_EQ(damaged.party[2].species, 3);
    EXPECT_FALSE(damaged.boxes_shape_valid);
    EXPECT_FALSE(damaged.boxes[0].shape_valid);
    ASSERT_EQ(damaged.boxes[0].occupied_count(), 2) << "what is left stands without gaps";
    EXPECT_EQ(damaged.boxes[0].mons[1].species, 2);
}

TEST_F(SaveData, GivesNewCreaturesAPlace) {
    // Four more fill the party from two to six, so the next creature has to go to a box.
    for (int i = 0; i < 4; ++i) {
        EXPECT_EQ(save.add_party_or_box(mon(OTTER, 5), *game).party_index, 2 + i);
    }
    save.current_box = 4;
    save.boxes[4].put(mon(OTTER, 5));
    Gen2SaveMon weak = mon(HERON, 5);
    weak.hp = 1;
    weak.pp[0] = 0;
    weak.status = 8;
    // A boxed creature goes in at slot 0, in front of the one already there.
    const auto place = save.add_party_or_box(weak, *game);
    EXPECT_EQ(std::tuple(place.party_index, place.box, place.slot), std::tuple(-1, 4, 0));
    EXPECT_EQ(save.boxes[4].mons[0], mon(HERON, 5)) << "the box healed it";
    // Only the current box is tried: storage counts as full although other boxes have room.
    save.boxes[4].mons.resize(Gen2SaveBox::CAPACITY, mon(OTTER, 5));
    EXPECT_EQ(save.add_party_or_box(weak, *game).reason, "storage_full");
}

TEST_F(SaveData, KeepsWhatModsStoreWithinBounds) {
    const std::string full(Gen2SaveData::MAX_MOD_BYTES - 8, 'x'); // {"a":""} around it
    EXPECT_TRUE(save.set_mod_data("full", {{"a", full}}));
    EXPECT_EQ(save.set_mod_data("more", {{"a", full + "x"}}).reason, "mod_save_too_large");
    EXPECT_EQ(save.set_mod_data("More", {{"a", 1}}).reason, "invalid_mod_save_id");
    Value deep = 1;
    // The lists alone reach the permitted depth, and the record around them goes beyond it.
    for (int i = 0; i < MAX_JSON_DEPTH; ++i) {
        deep = List{std::move(deep)};
    }
    EXPECT_FALSE(save.set_mod_data("deep", {{"a", std::move(deep)}})) << "no file could be read";
    // Storing an empty record removes the mod's entry altogether.
    EXPECT_TRUE(save.set_mod_data("full", {}));
    EXPECT_TRUE(save.mods.empty());
}

TEST_F(SaveData, LettersMove) {
    save.party[0].mail = Gen2SaveMail::from_script(Bytes(40, 0x80), "MIRA", 1, OTTER, BERRY);
    save.party[0].item = BERRY;
    EXPECT_EQ(save.party[0].mail->line(0), std::string(33, 'A'))
        << "a script's letter may be one line";
    // The paper leaves with the letter, so the second call finds nothing to send. Moving the
    // letter back returns the item too.
    EXPECT_TRUE(save.send_mail_to_pc(0));
    EXPECT_FALSE(save.send_mail_to_pc(0));
    EXPECT_EQ(save.party[0].item, 0);
    EXPECT_TRUE(save.move_mail_from_pc_to_party(0, 1));
    EXPECT_EQ(save.party[1].item, BERRY);
    EXPECT_TRUE(save.mailbox.empty());

    constexpr int PAPER = 181;
    // The letter has just been moved away, so this creature holds paper without any text. Sending
    // it must still work and gives a blank letter.
    Gen2SaveMon brought = save.party[0]; // as cartridges' own saves and the editor leave it
    brought.item = PAPER;
    save.party[0] = Gen2SaveMon::from_record(Value(brought.to_record()));
    EXPECT_TRUE(save.send_mail_to_pc(0));
    EXPECT_EQ(save.mailbox.at(0).item, PAPER);
    EXPECT_EQ(save.mailbox.at(0).line(0), "");

    // A full mailbox refuses the letter, which then has to stay with its holder.
    save.mailbox.resize(Gen2SaveMail::CAPACITY);
    EXPECT_FALSE(save.send_mail_to_pc(1));
    EXPECT_TRUE(save.party[1].mail);

    // 0x50 ends the text after the single letter, and the author's name is cut to ten characters.
    const auto letter = Gen2SaveMail::compose(Bytes{0x80, 0x50}, "A LONG NAME", 1, OTTER, BERRY);
    EXPECT_EQ(letter.line(0), "A");
    EXPECT_EQ(letter.line(1), "") << "the first line ends the letter";
    EXPECT_EQ(letter.author, "A LONG NAM");
}

TEST_F(SaveData, TimeStopsAtTheCartridgesLimits) {
    struct Case {
        const char* what;
        const char* edition;
        int hours, minutes, seconds;
        const char* after;
        bool shown, capped;
    };
    const Case cases[] = {
        {"a second", "quenloe", 0, 0, 58, "0:00:59", false, false},
        {"an hour", "quenloe", 0, 59, 59, "1:00:00", true, false},
        {"second generation", "quenloe", 999, 59, 59, "999:59:59", true, true},
        {"first generation", "tarsel", 254, 59, 59, "255:00:00", true, true},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        // The frames start at 59, so a single advance always completes a second.
        VellGameTime time{Clamped<0, 999>{c.hours}, Clamped<0, 59>{c.minutes},
                          Clamped<0, 59>{c.seconds}, Clamped<0, 59>{59}};
        const TestGame cartridge = TestGameBuilder(c.edition).build();
        const PlayTimeEnd& end = PlayTimeEnd::of(*cartridge);
        // True means that the display has to change. Going from 58 to 59 seconds does not count,
        // as only hours and minutes are shown, but reaching the limit does, even where the time
        // stays at 999:59:59.
        EXPECT_EQ(time.advance_frame(end), c.shown);
        EXPECT_EQ(trimmed(time.hours_text()) + ":" + time.minutes_text() +
                      format_text(":%02d", int{time.seconds}),
                  c.after);
        EXPECT_EQ(time.capped, c.capped);
        // 3600 frames are a full minute, which changes the shown time unless the clock has
        // stopped.
        EXPECT_EQ(time.advance_frames(3600, end), !c.capped);
    }
}

TEST_F(SaveData, AFallenPartyIsBuried) {
    Gen2SaveMon egg = mon(OTTER, 5);
    egg.is_egg = true;
    // An egg has no hp either, but it must not be taken for a fallen creature.
    egg.hp = 0;
    save.party[0].hp = 0;
    save.party.insert(save.party.begin(), egg);
    // The graveyard is full beforehand, so the new grave at the back has to push out an older one,
    // and the size stays at 36.
    save.brennock.graveyard.resize(Gen2Brennock::MAX_GRAVEYARD);
    const auto graves = Gen2Brennock::reap(save, Gen2Brennock::CAUSE_POISON, 12);
    ASSERT_EQ(graves.size(), 1u);
    EXPECT_EQ(Gen2Brennock::grave_name(*game, graves[0]), "OTTER");
    EXPECT_EQ(save.party.size(), 2u);
    EXPECT_EQ(save.brennock.graveyard.size(), 36u);
    EXPECT_EQ(save.brennock.graveyard.back(), graves[0]);
    // The fallen member has left the party, so nobody is buried twice.
    EXPECT_TRUE(Gen2Brennock::reap(save, Gen2Brennock::CAUSE_POISON, 12).empty());

    EXPECT_TRUE(save.brennock.claim_area(12, OTTER));
    // The first claim on an area stands, whatever species comes later.
    EXPECT_FALSE(save.brennock.claim_area(12, HERON));
    EXPECT_FALSE(save.brennock.claim_area(-1, HERON));
    save.brennock.end_run(12, 3);
    // Only the first end of a run counts, so the landmark stays 12.
    save.brennock.end_run(13, 4);
    EXPECT_EQ(save.brennock.ended->landmark, 12);
    EXPECT_EQ(Gen2Brennock::from_record(save.brennock.to_record()), save.brennock);
}

} // namespace
} // namespace tavrel
