/*
 * Checks the slot store against real files. The tests write games through the store, then damage,
 * move, lock or close files behind its back and look at what it loads, lists or refuses. A slot is
 * a main file with a backup beside it, and many checks rest on one of the two standing in for the
 * other. Where games move between cartridges, `dump` is the current one and `former` has the same
 * game id but another digest. Later tests bring in a second store, a held folder lock and a killed
 * process.
 */
#include <gmock/gmock.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <future>
#include <random>
#include <thread>

#include "game/core/files/files.h"
#include "game/core/files/folder_lock.h"
#include "game/core/random.h"
#include "game/data/game_library.h"
#include "game/data/overlay/content_overlay.h"
#include "game/save/new_game.h"
#include "game/save/slot_file.h"
#include "save_fixture.h"
#include "tests/full_disk.h"

namespace tavrel {
namespace {

namespace fs = std::filesystem;

struct SaveStore : SaveFixture {
    fs::path file(int slot) const { return store.path_for(dump, slot); }
    fs::path backup(int slot) const { return store.backup_path_for(dump, slot); }

    // Leaves slot and label changed in the shared save, and later steps build on that. A failed
    // ASSERT_TRUE leaves only this helper; the test itself goes on.
    void write(int slot, const std::string& label) {
        save.slot = slot;
        save.label = label;
        const Result saved = store.save(save, *game);
        ASSERT_TRUE(saved) << saved.message;
    }
};

TEST_F(SaveStore, KeepsGamesBySlot) {
    EXPECT_EQ(store.next_free_slot(dump), 0);
    for (const int slot : {0, 1, 7}) {
        write(slot, "game " + std::to_string(slot));
    }
    // Slot 7 now lives on its backup alone and still counts as occupied. The two stray files must
    // not count: 120 is out of range, and a .part file is no finished save. That makes 2 the
    // lowest free slot.
    fs::remove(file(7));
    write_file(store.directory_for(dump) / "slot_120.json", "");
    write_file(store.directory_for(dump) / "slot_5.json.part", "");
    EXPECT_EQ(store.occupied_slots(dump), (std::vector{0, 1, 7}));
    EXPECT_EQ(store.next_free_slot(dump), 2);

    const auto loaded = store.load_result(7, *game);
    ASSERT_TRUE(loaded) << loaded.message;
    EXPECT_TRUE(loaded.recovered);
    EXPECT_EQ(loaded.save->label, "game 7");
    EXPECT_EQ(loaded.save->world->world_clock_stamp, 1700000000.0);

    // Even without the space this is 25 characters, one over the limit.
    EXPECT_EQ(store.rename_slot(0, " " + std::string(25, 'x'), *game).message,
              "a slot name is at most 24 characters");
    // A rename three days later must keep the old stamp. Moving it on to 1700259200 would swallow
    // the days the game has yet to catch up on.
    clock.advance(3 * 24 * 3600);
    EXPECT_TRUE(store.rename_slot(0, "  mine ", *game));
    EXPECT_EQ(store.load_result(0, *game).save->label, "mine");
    EXPECT_EQ(store.load_result(0, *game).save->world->world_clock_stamp, 1700000000.0)
        << "the days since the last play are not lost";
    EXPECT_TRUE(store.delete_slot(dump, 0));
    EXPECT_FALSE(store.delete_slot(dump, 0));
    // Messages count slots from 1, so slot 0 is "save slot 1", but a number out of range is given
    // as it came.
    EXPECT_EQ(store.load_result(0, *game).message, "save slot 1 is empty");
    EXPECT_EQ(store.load_result(99, *game).message, "save slot 99 is out of range");
}

TEST_F(SaveStore, ACopiedFileBelongsToItsNewSlot) {
    write(0, "old");
    write(1, "new");
    // The copy still says slot 1 inside. The file's name has to win, or the next save of the
    // loaded game would go to slot 1.
    fs::copy_file(file(1), file(4));
    const auto loaded = store.load_result(4, *game);
    ASSERT_TRUE(loaded);
    EXPECT_EQ(loaded.save->slot, 4);
}

// Our own cartridges are composed anew with every version of the program.
TEST_F(SaveStore, GamesGoOnWhenACartridgeIsReplaced) {
    const DumpId former{dump.game_id, std::string(40, 'a')};
    write(2, "the former one's");
    for (const int slot : {0, 2}) {
        const std::string text = read_text_file(file(2)).value();
        fs::create_directories(store.directory_for(former));
        write_file(store.path_for(former, slot), text);
    }
    write(2, "here already");
    // Slots 0 and 1 are free here and 2 is taken, so the two former games end up in 0 and 1. The
    // damaged file stays behind without making the call fail.
    write_file(store.path_for(former, 4), std::string_view("damaged"));
    EXPECT_TRUE(store.hand_over(former, dump));
    EXPECT_EQ(store.occupied_slots(dump), (std::vector{0, 1, 2}));
    EXPECT_EQ(store.occupied_slots(former), (std::vector{4}));
    EXPECT_TRUE(store.load_result(1, *game));

    write(5, "lives on its backup");
    fs::rename(backup(5), store.backup_path_for(former, 5));
    // The main file gets a valid wrapper around an unsound game, so it passes the checksum and
    // fails only at validation. The backup is then the one good copy, and the move has to carry it
    // along.
    Record unsound = as_record(*parse_json(SlotFile::unwrap(*read_text_file(file(5))).json));
    unsound["player_name"] = "";
    write_file(store.path_for(former, 5), SlotFile::wrap(write_json(unsound)));
    fs::remove(file(5));
    EXPECT_TRUE(store.hand_over(former, dump));
    const auto recovered = store.load_result(5, *game);
    EXPECT_TRUE(recovered && recovered.recovered) << recovered.message;
    store.delete_slot(dump, 5);

    EXPECT_TRUE(store.hand_over(dump, dump)) << "when it is only imported anew";
    EXPECT_EQ(store.occupied_slots(dump), (std::vector{0, 1, 2}));
    // Puts a game that has already arrived back into the old folder. The repeated move must
    // recognise it and add no slot. With slot 1 copied to the old slot 0, the match cannot rest on
    // equal slot numbers.
    for (const int slot : {0, 1}) { // stopped before it was taken away there
        fs::copy_file(file(slot), store.path_for(former, 0));
        EXPECT_TRUE(store.hand_over(former, dump));
        EXPECT_EQ(store.occupied_slots(dump), (std::vector{0, 1, 2}));
    }
    EXPECT_EQ(store.occupied_slots(former), (std::vector{4}));
}

TEST_F(SaveStore, GamesOfAnotherDumpAreFoundAndThoseThatFitGoOn) {
    const DumpId former{dump.game_id, std::string(40, 'a')};
    fs::create_directories(store.directory_for(former));
    // Only the main file goes to the old folder. delete_slot() then clears the backup, which would
    // otherwise keep the slot occupied here.
    const auto leave_there = [&](int slot) {
        save.rom_sha1 = dump.sha1;
        write(slot, "former");
        fs::rename(file(slot), store.path_for(former, slot));
        store.delete_slot(dump, slot);
    };
    leave_there(0);
    leave_there(3);
    write_file(store.path_for(former, 1), std::string_view("damaged"));
    // Slot 3 is left with a backup only, slot 1 with a damaged file. All three slots are listed
    // because files are there, but just 0 and 3 hold a game that fits.
    fs::rename(store.path_for(former, 3), store.backup_path_for(former, 3));
    write(0, "here already");

    const auto found = store.former_games(*game);
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(found[0].slots, (std::vector{0, 1, 3}));
    EXPECT_EQ(store.count_fitting(found[0], *game), 2u);
    EXPECT_EQ(store.directory_for(found[0].dump), store.directory_for(former));
    // Leaves a file named "apart" in the folder. While it is there, nothing counts as fitting and
    // nothing is taken, though the call succeeds. Removing it below undoes the choice.
    store.set_apart(former);
    EXPECT_EQ(store.count_fitting(found[0], *game), 0u);
    EXPECT_TRUE(store.take_former_games(*game));
    EXPECT_EQ(store.occupied_slots(former), (std::vector{0, 1, 3}));
    fs::remove(store.directory_for(former) / "apart");

    EXPECT_TRUE(store.take_former_games(*game));
    // The former slot 0 finds its number taken and goes to 1, slot 3 keeps its own, and the
    // damaged one stays.
    EXPECT_EQ(store.occupied_slots(dump), (std::vector{0, 1, 3}));
    EXPECT_EQ(store.load_result(1, *game).save->label, "former");
    EXPECT_TRUE(store.load_result(3, *game));
    EXPECT_EQ(store.occupied_slots(former), (std::vector{1}));
}

TEST_F(SaveStore, NoCopyOfAFolderIsTakenForAnotherDump) {
    write(0, "mine");
    const fs::path home = store.directory_for(dump);
    for (const char* const name : {" (copy)", ".bak"}) {
        // += appends to the name without a separator, which makes a sibling of the folder and not
        // an entry inside it.
        fs::copy(home, fs::path(home) += name);
    }
    fs::copy(home, home.parent_path() / (dump.game_id + "_old"));
    // The link has a well-formed name but leads to the current folder. Moving games out of it
    // would take them away from the very place they should arrive in.
    const DumpId linked{dump.game_id, std::string(40, 'a')};
    fs::create_directory_symlink(home, store.directory_for(linked));
    EXPECT_TRUE(store.former_games(*game).empty());
    EXPECT_TRUE(store.hand_over(linked, *game));
    EXPECT_EQ(store.load_result(0, *game).save->label, "mine");
}

TEST_F(SaveStore, WritesNothingUnsound) {
    save.player_name = "";
    // Validation comes before any work on the disk: a refused save does not even create the
    // folder.
    EXPECT_FALSE(store.save(save, *game));
    EXPECT_FALSE(fs::exists(store.directory_for(dump)));
}

TEST_F(SaveStore, OnlyOneCatchPerAreaIsWrittenAtOnce) {
    // Without a challenge update() succeeds and writes nothing. Once the run rules set one, the
    // same call writes the slot.
    EXPECT_TRUE(store.update(save, *game));
    EXPECT_FALSE(store.exists(dump, save.slot));
    save.run_rules = rules.duplicate_rules();
    save.run_rules->set_challenge(Gen2Rules::CHALLENGE_BRENNOCK);
    EXPECT_TRUE(store.update(save, *game));
    EXPECT_TRUE(store.exists(dump, save.slot));

    // The written copy has the fallen one in the graveyard and a party of one, while the save in
    // memory keeps both. With the second down too, the copy counts the run as over.
    save.party[0].hp = 0; // in a battle, which counts on his place
    EXPECT_TRUE(store.update(save, *game));
    EXPECT_EQ(save.party.size(), 2u);
    auto written = store.load_result(save.slot, *game).save;
    EXPECT_EQ(written->party.size(), 1u);
    EXPECT_EQ(written->brennock.graveyard.size(), 1u);
    EXPECT_FALSE(written->brennock.run_over());
    save.party[1].hp = 0;
    EXPECT_TRUE(store.update(save, *game));
    written = store.load_result(save.slot, *game).save;
    EXPECT_TRUE(written->brennock.run_over());
}

TEST_F(SaveStore, ATowersPrizeIsHadOnce) {
    Gen2BattleTower& tower = save.world->world_state.battle_tower();
    // If this state came back from the file, loading again would hand out the prize again, so it
    // has to read back as no challenge.
    tower.challenge_state = Gen2BattleTower::RECEIVED_REWARD;
    ASSERT_TRUE(store.save(save, *game));
    const auto again = store.load_result(save.slot, *game).save;
    EXPECT_EQ(again->world->world_state.battle_tower().challenge_state,
              Gen2BattleTower::NO_CHALLENGE);
}

TEST_F(SaveStore, AFileCutAnywhereIsToldAndRecovered) {
    write(2, "whole");
    const std::string text = *read_text_file(file(2));
    // Tries at most 97 lengths from 0 up, each short of the whole. With 970 bytes the step is 1 +
    // 10 = 11, which gives 89 cuts.
    for (std::size_t length = 0; length < text.size(); length += 1 + text.size() / 97) {
        write_file(file(2), text.substr(0, length));
        const auto loaded = store.load_result(2, *game);
        ASSERT_TRUE(loaded.ok && loaded.recovered) << length;
        EXPECT_EQ(loaded.save->label, "whole");
    }
    // The last cut is still in place, so the export has to take its text from the backup.
    const fs::path out = folder.path() / "out.json";
    EXPECT_TRUE(store.export_slot(2, *game, out));
    EXPECT_TRUE(*read_text_file(out) == text) << "what is damaged does not leave";
    std::string changed = text;
    // One flipped bit keeps the length, so the checksum has to catch it. Emptying the backup takes
    // away the way out, and the slot stays in the list as an invalid row.
    changed[text.size() - 5] ^= 1;
    write_file(file(2), changed);
    write_file(backup(2), "");
    EXPECT_EQ(store.load_result(2, *game).message,
              "save slot 3: the save data failed its checksum");
    const auto rows = store.slots_for(*game);
    ASSERT_EQ(rows.size(), 1u);
    EXPECT_FALSE(rows[0].valid);
}

TEST_F(SaveStore, RowsFollowTheFiles) {
    save.world->world_clock_stamp = 1600000000; // its clock was set: days have yet to go by
    write(2, "one");
    const auto rows = store.slots_for(*game);
    SlotRow row{2, true, true, "one", "MIRA", "Ready"};
    row.map = save.world->map_id;
    // The row shows the time of saving, 1700000000, and not the world clock's 1600000000.
    row.saved_at = static_cast<double>(clock.unix_seconds());
    EXPECT_EQ(rows, std::vector{row});
    lines.clear();
    write(2, "other");
    EXPECT_EQ(store.slots_for(*game)[0].label, "other");

    // Slot 2 is taken, so the game goes to slot 0 and becomes the first row. With a saved_at of 0
    // the row falls back to the stamp of the world clock.
    save.saved_at = 0; // as an older program leaves it
    ASSERT_TRUE(store.save_in_free_slot(save, *game));
    EXPECT_EQ(store.slots_for(*game)[0].saved_at, 1600000000);
}

TEST_F(SaveStore, ReadsTheHeaderStrictly) {
    // An empty message means accepted. A header needs its line end, version 1 and exactly one
    // number after it. A doubled space does no harm, and text without a header is taken as it is.
    for (const auto& [text, message] : std::map<std::string, const char*>{
             {"#gen2save 1 5", "the save header is incomplete"},
             {"#gen2save 2 0\n", "unsupported save container"},
             {"#gen2save 1 0 0\n", "unsupported save container"},
             {"#gen2save 1 x\n", "unsupported save container"},
             {"#gen2save 1 1\n", "the save data failed its checksum"},
             {"#gen2save 1  0\n", ""},
             {"{}", ""}}) {
        EXPECT_EQ(SlotFile::unwrap(text).message, message) << text;
    }
}

TEST_F(SaveStore, CountsResetsAndChangesNothingElse) {
    write(2, "x");
    Record row = *parse_json(SlotFile::unwrap(*read_text_file(file(2))).json)->if_object();
    // A negative count starts over from 0, so the next is 1. The unknown format and the extra
    // list, with a number beyond a signed 32-bit int, a fraction and a non-ASCII letter, must
    // survive the rewrite byte for byte.
    row["reset_count"] = -4;
    row["format_version"] = 99;
    row["future"] = List{4294967295, 0.1, "é"};
    write_file(file(2), SlotFile::wrap(write_json(row)));
    EXPECT_EQ(store.bump_reset_count(dump, 2), 1);
    row["reset_count"] = 1;
    EXPECT_TRUE(read_text_file(file(2)) == SlotFile::wrap(write_json(row)));
    // The main file now claims format 99, so the game comes from the backup. It has to show the
    // new count too, or a reset would be forgotten on recovery.
    const auto loaded = store.load_result(2, *game);
    ASSERT_TRUE(loaded) << "the backup, which was played, is gone";
    EXPECT_EQ(loaded.save->reset_count, 1);
    const fs::path out = folder.path() / "out.json";
    EXPECT_TRUE(store.export_slot(2, *game, out));
    EXPECT_TRUE(read_text_file(out) == read_text_file(backup(2))) << "and so it leaves";
    EXPECT_EQ(store.bump_reset_count(dump, 5), -1);
    // At the top of the range the count stays where it is, because one more would overflow a
    // signed int.
    constexpr int MOST = std::numeric_limits<int>::max();
    row["reset_count"] = MOST;
    write_file(file(2), SlotFile::wrap(write_json(row)));
    EXPECT_EQ(store.bump_reset_count(dump, 2), MOST);
}

TEST_F(SaveStore, GamesLeaveAndComeBack) {
    write(0, "mine");
    const fs::path out = folder.path() / "mine.json";
    EXPECT_TRUE(store.export_slot(0, *game, out));
    // The import takes the next free slot and keeps the stamp from the export, so the three days
    // in between are still to be caught up on.
    clock.advance(3 * 24 * 3600);
    const auto imported = store.import_slot(out, *game);
    ASSERT_TRUE(imported) << imported.message;
    EXPECT_EQ(imported.save->slot, 1);
    EXPECT_EQ(imported.save->world->world_clock_stamp, 1700000000.0) << "its days count, too";
    EXPECT_EQ(store.load_result(1, *game).save->label, "mine");

    const TestGame other = small_game("corrith");
    EXPECT_EQ(store.import_slot(out, *other).message, "that save belongs to a different cartridge");
    // Both texts are well-formed JSON, and the second even has a format_version, so parsing alone
    // cannot decide.
    for (const char* const foreign : {"{}", R"({"format_version": 2, "ui_theme": "dark"})"}) {
        write_file(out, foreign);
        EXPECT_EQ(store.import_slot(out, *game).message, "that file is not valid save data");
    }
    EXPECT_EQ(store.import_slot(folder.path(), *game).message, "that file could not be read");
    EXPECT_FALSE(store.export_slot(0, *game, folder.path() / "no" / "where"));
}

TEST_F(SaveStore, BeginsNewGames) {
    // The draws are used in this order: the player id, a run seed of 0 that is rejected, then the
    // seed that stays. 65535 and 0xFFFFFFFF are the largest 16-bit and 32-bit values, so neither
    // may be cut or turn negative on the way.
    ScriptedRandom random{65535, 0, 0xFFFFFFFF};
    auto fresh = create_new_game(*game, 4, "MIRA", random);
    ASSERT_TRUE(fresh && fresh->world);
    EXPECT_EQ(fresh->player_id, 65535);
    EXPECT_EQ(fresh->run_seed, 0xFFFFFFFF) << "0 is drawn again";
    EXPECT_EQ(fresh->world->random_seed, 0xFFFFFFFF);
    EXPECT_FALSE(fresh->save_file_exists);
    const Gen2WorldState& state = fresh->world->world_state;
    EXPECT_EQ(state.money(), 3000);
    EXPECT_EQ(state.values().maptile_decorations.of("poster"), 16);
    EXPECT_TRUE(store.save(*fresh, *game));
    EXPECT_FALSE(create_new_game(*game, 99, "MIRA", random));
    EXPECT_FALSE(create_new_game(*game, 4, "ABCDEFGHIJK", random));
}

TEST_F(SaveStore, AModThatChangesTheRulesDamagesNoGame) {
    // Moves the points off the first of the level, so that the last comparison can tell kept
    // points from recomputed ones.
    save.party[0].exp += 5;
    write(2, "mine");
    Gen2ContentOverlay& mods = game.content();
    ASSERT_TRUE(mods.patch("move", "lamp", BITE, {{"pp", 10}}));
    ASSERT_TRUE(mods.patch(
        "species", "lamp", OTTER,
        {{"growth_rate", static_cast<int>(Gen2Experience::GROWTH_SLOW)}, {"stats", {{"hp", 5}}}}));
    EXPECT_TRUE(store.slots_for(*game)[0].valid);
    // Loading fits the game to the patched rules. The level stays 5 and the points move to the
    // start of that level on the slow curve, 5 * 125 / 4 = 156.25, cut to 156.
    const auto loaded = store.load_result(2, *game);
    ASSERT_TRUE(loaded) << loaded.message;
    const Gen2SaveMon& otter = loaded.save->party[0];
    EXPECT_EQ(otter.level, 5);
    EXPECT_EQ(otter.exp, 156) << "the first point of that level";
    EXPECT_EQ(otter.pp[0], 10);
    EXPECT_EQ(otter.hp, max_hp(otter, *game));
    EXPECT_EQ(Gen2SaveValidator::validate(*loaded.save, *game).message, "");

    // Mods that change the rules for each save come when it is played: nothing is lost till then.
    EXPECT_TRUE(store.rename_slot(2, "still mine", *game));
    // The rename wrote the file while the mod was on. The party still equals the one first saved,
    // so a rename must not write the fitted values.
    mods.clear_owner("lamp");
    EXPECT_EQ(store.load_result(2, *game).save->party, save.party);
}

TEST_F(SaveStore, AGameWaitsForAMissingMod) {
    write(2, "before");
    const std::string older = *read_text_file(backup(2));
    Gen2ContentOverlay& mods = game.content();
    // Clears both owners first, so 300 and 301 belong to one mod at a time and can pass from one
    // to the other.
    const auto bring = [&](const char* mod) {
        mods.clear_owner("lamp");
        mods.clear_owner("oil");
        ASSERT_TRUE(mods.define("species", mod, 300, {{"name", "WICK"}}));
        ASSERT_TRUE(mods.define("item", mod, 301, {{"name", "MATCH"}}));
    };
    bring("lamp");
    save.party[1] = mon(300, 5);
    save.world->world_state.apply_changes({.items = {{301, 2}}});
    write(2, "with WICK");
    // This backup loads without any mod, so a store that fell back to it would succeed with
    // "before" and hide what the slot needs.
    write_file(backup(2), older); // a game from before the catch is no answer
    const std::string text = *read_text_file(file(2));

    const std::string needs =
        "species 300 of the mod \"lamp\", which is off, missing or no longer has it";
    const std::string waits = "save slot 3 needs " + needs;
    mods.clear_owner("lamp");
    const SlotRow row = store.slots_for(*game)[0];
    EXPECT_TRUE(!row.needs.empty() && !row.valid);
    EXPECT_EQ(row.message, waits);
    EXPECT_FALSE(store.rename_slot(2, "x", *game));
    EXPECT_EQ(store.import_slot(file(2), *game).message, "that save needs " + needs);
    // The number alone does not decide. The save also knows the mod it came from, so the same 300
    // under "oil" leaves it waiting and the file unchanged.
    bring("oil"); // another's creature of that number
    EXPECT_EQ(store.load_result(2, *game).message, waits);
    EXPECT_TRUE(*read_text_file(file(2)) == text);
    bring("lamp");
    const auto back = store.load_result(2, *game);
    ASSERT_TRUE(back) << back.message;
    EXPECT_EQ(back.save->label, "with WICK");
}

TEST_F(SaveStore, ADiskThatIsFullAtAnySizeIsToldAndLosesNothing) {
    write(2, "old");
    const std::size_t whole = fs::file_size(file(2));
    // Tries at most 50 limits, each below the size of the finished file.
    for (std::size_t size = 0; size < whole; size += 1 + whole / 50) {
        save.label = "new";
        // The limit lasts as long as `disk`, so it ends with the lambda, and the load below runs
        // without it.
        const auto fail = [&] {
            const FullDisk disk(size);
            EXPECT_FALSE(store.try_writing(dump, 2)) << "told before anybody plays";
            return store.save(save, *game);
        };
        const Result failed = fail();
        ASSERT_EQ(failed.message, "could not finish writing the save") << size;
        ASSERT_EQ(failed.detail, "File too large.") << "what the player may read, too";
        const auto loaded = store.load_result(2, *game);
        ASSERT_TRUE(loaded.ok && !loaded.recovered);
        ASSERT_EQ(loaded.save->label, "old");
    }
    {
        // Room for the old file is enough to save slot 2 again, but not for a new slot. The answer
        // of try_writing() thus depends on whether a slot is given.
        const FullDisk disk(whole);
        EXPECT_TRUE(store.try_writing(dump, 2)) << "this one can be saved";
        EXPECT_FALSE(store.try_writing(dump)) << "a new one becomes longer";
    }
    EXPECT_TRUE(store.try_writing(dump));
    // Main file and backup, nothing else: neither failed saves nor trial writes may leave files
    // behind.
    EXPECT_EQ(entries_of(store.directory_for(dump)).size(), 2U);

    // A plain file stands where the store wants its root, so no folder can be made below it.
    write_file(folder.path() / "blocked", "");
    Gen2SaveStore nowhere(folder.path() / "blocked", clock, log);
    EXPECT_EQ(nowhere.save(save, *game).message, "could not create the save directory");
    EXPECT_FALSE(nowhere.try_writing(dump));
}

/// Somebody to whom folders can be closed: nothing is closed to the administrator.
class Somebody {
public:
    Somebody() { become(65534); }
    ~Somebody() { become(0); }

private:
    // Changes the effective user only. The real one stays 0, which is why the destructor passes
    // the check and may switch back. Under an ordinary user both calls do nothing.
    static void become(uid_t user) {
        if (::getuid() == 0 && ::seteuid(user) != 0) {
            ADD_FAILURE() << "user " << user;
        }
    }
};

TEST_F(SaveStore, AFolderThatCannotBeListedIsNotEmpty) {
    write(0, "long game");
    const fs::path home = store.directory_for(dump);
    // The other user has to get through the parents, so that only the mode of `home` decides what
    // he meets.
    fs::permissions(folder.path(), fs::perms(0755));
    fs::permissions(home.parent_path(), fs::perms(0755));
    for (const fs::path& path : {home, file(0), backup(0)}) {
        ASSERT_EQ(::chown(path.c_str(), ::getuid() == 0 ? 65534 : -1, -1), 0);
    }
    // 0300 lets the owner open files by name but not list the folder, so slot 0 can be found only
    // by trying its name.
    fs::permissions(home, fs::perms(0300));
    {
        const Somebody somebody;
        EXPECT_TRUE(store.reach(dump));
        EXPECT_EQ(store.next_free_slot(dump), 1);
        EXPECT_EQ(store.load_result(0, *game).save->label, "long game");
    }
    // With no rights left, -1 says that the slots are unknown. Calling slot 0 free would invite a
    // new game over the long one.
    fs::permissions(home, fs::perms(0));
    {
        const Somebody somebody;
        EXPECT_THAT(store.reach(dump).message, testing::HasSubstr("Permission denied"));
        EXPECT_EQ(store.next_free_slot(dump), -1);
    }
    fs::permissions(home, fs::perms(0700));
}

TEST_F(SaveStore, AGameThatCannotLeaveItsFolderIsNotThereTwice) {
    const DumpId former{dump.game_id, std::string(40, 'a')};
    write(0, "former");
    fs::rename(store.directory_for(dump), store.directory_for(former));
    write(0, "here already");
    for (const fs::path& path :
         {folder.path(), store.directory_for(dump).parent_path(), store.directory_for(former)}) {
        // 0555 lets the old game be read but not removed, while the new folder below stays
        // writable. A copy would succeed and leave the game in both places, so the move has to end
        // without one.
        fs::permissions(path, fs::perms(0555));
    }
    fs::permissions(store.directory_for(dump), fs::perms(0777));
    {
        const Somebody somebody;
        EXPECT_THAT(store.hand_over(former, *game).message,
                    testing::HasSubstr("cannot be changed"));
        EXPECT_EQ(store.occupied_slots(dump), (std::vector{0}));
    }
    for (const fs::path& path :
         {folder.path(), store.directory_for(dump).parent_path(), store.directory_for(former)}) {
        fs::permissions(path, fs::perms(0755));
    }
    EXPECT_TRUE(store.hand_over(former, *game));
    EXPECT_EQ(store.occupied_slots(dump), (std::vector{0, 1}));
    EXPECT_EQ(store.load_result(1, *game).save->label, "former");
}

TEST_F(SaveStore, GamesOfADumpWaitForNoClosedFolderOfAnother) {
    // The first folder can be read but not changed, the second not even listed, the third is open.
    // Renaming the current folder each time makes the next write() start a fresh one.
    for (const auto& [digest, permissions] : {std::pair('a', 0555), {'b', 0}, {'c', 0777}}) {
        const fs::path former = store.directory_for({dump.game_id, std::string(40, digest)});
        write(0, std::string(1, digest));
        fs::rename(store.directory_for(dump), former);
        fs::permissions(former, fs::perms(permissions));
    }
    const fs::path all = store.directory_for(dump).parent_path();
    fs::permissions(folder.path(), fs::perms(0755));
    fs::permissions(all, fs::perms(0777));
    {
        const Somebody somebody;
        EXPECT_EQ(store.former_games(*game).size(), 2u) << "nobody knows what is in the second";
        // The error comes from the folder that cannot be changed, yet the game from the open one
        // has arrived: one failure must not stop the rest.
        EXPECT_THAT(store.take_former_games(*game).message,
                    testing::HasSubstr("cannot be changed"));
        const auto taken = store.load_result(0, *game);
        ASSERT_TRUE(taken) << taken.message;
        EXPECT_EQ(taken.save->label, "c");
    }
    for (const fs::path& former : entries_of(all)) {
        fs::permissions(former, fs::perms(0777));
    }
}

// A folder in a file's place cannot be removed like one.
TEST_F(SaveStore, ASlotIsGoneWhenNeitherFileIsLeft) {
    write(0, "mine");
    fs::remove(backup(0));
    // A filled folder in the backup's place makes its removal fail. The main file has to survive
    // that, so it may go only after the backup.
    fs::create_directories(backup(0) / "kept");
    EXPECT_THAT(store.delete_slot(dump, 0).message, testing::HasSubstr("not empty"));
    EXPECT_EQ(store.load_result(0, *game).save->label, "mine");
    fs::remove_all(backup(0));
    EXPECT_TRUE(store.delete_slot(dump, 0));
    EXPECT_FALSE(store.exists(dump, 0));
}

TEST_F(SaveStore, AMoveThatWasCutOffLosesNothingThatIsPlayedSince) {
    const DumpId former{dump.game_id, std::string(40, 'a')};
    const fs::path old = store.path_for(former, 0), spare = store.backup_path_for(former, 0);
    // Each case starts from the same half-finished move: the game has reached slot 1, but its
    // source could not be cleared. Then `since` changes something, the move is repeated, and
    // `games` gives the expected labels in slot order.
    struct Case {
        const char* what;
        std::function<void()> since;
        std::vector<std::string> games; ///< in the end
    };
    const Case cases[] = {
        {"nothing", [] {}, {"here already", "former"}},
        {"played on",
         [&] { EXPECT_TRUE(store.rename_slot(1, "played on", *game)); },
         {"here already", "played on"}},
        {"another game has the slot",
         [&] {
             // Another player id makes it another game, so the former one needs a slot of its own
             // again and gets 2. The new id stays in `save` for the later cases.
             save.player_id = save.player_id + 1;
             write(1, "another");
         },
         {"here already", "another", "former"}},
        {"an earlier copy has the slot",
         [&] {
             // One hour against the former game's two: this is an older state, and dropping the
             // source would lose the hour since.
             save.game_time.hours = 1;
             write(1, "earlier");
         },
         {"here already", "earlier", "former"}},
        {"played on with the old dump",
         [&] {
             // Here the source has changed since the copy was made, so the two differ and both are
             // kept.
             Record row = parse_json(SlotFile::unwrap(*read_text_file(old)).json)->as_object();
             row["label"] = "played there";
             write_file(old, SlotFile::wrap(write_json(row)));
         },
         {"here already", "former", "played there"}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        fs::remove_all(folder.path() / "save_slots");
        // An earlier case sets this to 1, and all cases share `save`.
        save.game_time.hours = 2;
        write(0, "former");
        fs::rename(store.directory_for(dump), store.directory_for(former));
        write(0, "here already");
        fs::remove(spare);
        fs::create_directories(spare / "kept"); // cannot be cleared away
        EXPECT_THAT(store.hand_over(former, *game).message, testing::HasSubstr("not empty"));
        EXPECT_EQ(store.load_result(1, *game).save->label, "former");

        c.since();
        fs::remove_all(spare);
        EXPECT_TRUE(store.hand_over(former, *game));
        std::vector<std::string> games;
        for (const int slot : store.occupied_slots(dump)) {
            games.push_back(store.load_result(slot, *game).save->label);
        }
        EXPECT_EQ(games, c.games);
        EXPECT_TRUE(entries_of(store.directory_for(former)).empty());
    }
}

TEST_F(SaveStore, NoticesWhatAnotherWindowHasSaved) {
    write(2, "both");
    // A second store on the same folder acts as the other window. A store refuses to replace or
    // delete a file that has changed since it last dealt with it.
    Gen2SaveStore other(folder.path() / "save_slots", clock, log);
    ASSERT_TRUE(other.load_result(2, *game));
    ASSERT_TRUE(store.load_result(2, *game));
    EXPECT_EQ(store.bump_reset_count(dump, 2), 1);
    EXPECT_TRUE(store.rename_slot(2, "mine", *game));
    write(2, "ours"); // what it wrote itself is no reason to ask

    Gen2SaveData theirs = save;
    theirs.label = "theirs";
    // Peeking does not count as having taken note of the new state: the delete after it is still
    // refused.
    EXPECT_TRUE(other.peek(2, *game));
    EXPECT_FALSE(other.delete_slot(dump, 2));
    EXPECT_EQ(other.save(theirs, *game).reason, Gen2SaveStore::CHANGED_ELSEWHERE);
    theirs.run_rules = rules.duplicate_rules();
    theirs.run_rules->set_challenge(Gen2Rules::CHALLENGE_BRENNOCK);
    // Both calls succeed but write nothing over the other window's game, and the question is
    // raised once for the two.
    EXPECT_TRUE(other.update(theirs, *game) && other.update(theirs, *game)) << "play goes on";
    EXPECT_TRUE(other.take_question());
    EXPECT_FALSE(other.take_question()) << "the player has heard of it";
    EXPECT_EQ(store.load_result(2, *game).save->label, save.label) << "but nothing is lost";
    EXPECT_EQ(other.bump_reset_count(dump, 2), 1);
    EXPECT_FALSE(other.save(theirs, *game)) << "its own count does not make the game its own";
    // Takes the file as it now is for known, after which this store may replace it.
    other.accept(dump, 2);
    EXPECT_TRUE(other.save(theirs, *game));

    // From here on this store knows slot 0 as free, so a file that turns up there counts as a
    // change. save_in_free_slot() goes round it and puts the new number into `save`.
    EXPECT_EQ(store.slots_for(*game).size(), 1U);
    theirs.slot = 0;
    EXPECT_TRUE(other.save(theirs, *game));
    save.slot = 0;
    EXPECT_FALSE(store.save(save, *game)) << "the slot was free when it was looked at";
    EXPECT_TRUE(store.save_in_free_slot(save, *game));
    EXPECT_EQ(save.slot, 1);
}

TEST_F(SaveStore, DeletesNothingThatIsSavedAtThatMoment) {
    write(3, "played on");
    const std::string newer = read_text_file(file(3)).value();
    write(2, "listed");
    // Declared outside the block because a future from std::async waits in its destructor. Inside,
    // it would wait for the delete while the lock is still held.
    std::future<Result> deleted;
    {
        const FolderLock saving(store.directory_for(dump)); // another window
        deleted = std::async(std::launch::async, [&] { return store.delete_slot(dump, 2); });
        // Gives the delete time to reach the lock. If it comes late it finds the newer file all
        // the same, so the result does not hang on the 20 ms.
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        EXPECT_TRUE(write_file(file(2), newer));
    }
    EXPECT_EQ(deleted.get().reason, Gen2SaveStore::CHANGED_ELSEWHERE);
    EXPECT_EQ(store.load_result(2, *game).save->label, "played on");
}

TEST_F(SaveStore, GamesTakenAlongLeaveTheSlotThatIsSavedAtThatMoment) {
    const DumpId former{dump.game_id, std::string(40, 'a')};
    write(2, "somebody's");
    const std::string theirs = read_text_file(file(2)).value();
    write(2, "taken along");
    fs::create_directories(store.directory_for(former));
    fs::rename(file(2), store.path_for(former, 2));
    store.delete_slot(dump, 2);
    Gen2SaveStore fresh(folder.path() / "save_slots", clock, log); // has seen no slot yet
    std::future<Result> taken;
    {
        const FolderLock saving(store.directory_for(dump)); // another window
        taken = std::async(std::launch::async, [&] { return fresh.take_former_games(*game); });
        // The lock keeps the move from finishing in slot 2. Filling that slot now forces it to
        // choose again, and it takes 0.
        while (!fs::exists(store.path_for(former, 2) += ".moved")) { // it has chosen its slot
            std::this_thread::yield();
        }
        EXPECT_TRUE(write_file(file(2), theirs));
    }
    EXPECT_TRUE(taken.get());
    EXPECT_EQ(store.load_result(2, *game).save->label, "somebody's");
    EXPECT_EQ(store.load_result(0, *game).save->label, "taken along");
    EXPECT_TRUE(entries_of(store.directory_for(former)).empty());
}

TEST_F(SaveStore, OneWindowAtATimeTakesGamesAlong) {
    const DumpId former{dump.game_id, std::string(40, 'a')};
    write(2, "mine");
    fs::rename(store.directory_for(dump), store.directory_for(former));
    {
        // This lock is on the root above all dumps, not on one dump's folder. The call has to give
        // up at once: waiting would never end, as this same thread holds the lock.
        const FolderLock taking(folder.path() / "save_slots"); // another window
        EXPECT_FALSE(store.take_former_games(*game));
        EXPECT_TRUE(store.exists(former, 2));
    }
    EXPECT_TRUE(store.take_former_games(*game));
    EXPECT_EQ(store.occupied_slots(dump), (std::vector{2}));
}

/// A process saves without a pause until it is killed. TAVREL_KILLS sets how often.
TEST_F(SaveStore, AKillWhileSavingLeavesAWholeGame) {
    const char* wanted = std::getenv("TAVREL_KILLS");
    const int kills = wanted ? std::atoi(wanted) : 20;
    write(2, "0");
    // A fixed seed gives the same waits in each run, from 500 to 20499 microseconds. Where in a
    // save the kill lands still varies.
    std::mt19937 moments(7);
    int last = 0, interrupted = 0;
    for (int kill = 0; kill < kills; ++kill) {
        const pid_t child = ::fork();
        ASSERT_GE(child, 0);
        if (child == 0) {
            // The child never leaves this loop, so it cannot run on into the rest of the tests.
            // Labels count up from the last one found, so a label tells how new a game is.
            for (int label = last + 1;; ++label) {
                save.label = std::to_string(label);
                store.save(save, *game);
            }
        }
        ::usleep(500 + moments() % 20000);
        ::kill(child, SIGKILL);
        ::waitpid(child, nullptr, 0);
        // Counts the kills that hit a write, seen by a leftover third file or by two copies that
        // differ. It is only reported, since timing decides it.
        interrupted += entries_of(store.directory_for(dump)).size() > 2 ||
                       read_text_file(file(2)) != read_text_file(backup(2));
        // Both copies must be whole after each kill, which rules out writing either of them in
        // place.
        for (const fs::path& copy : {file(2), backup(2)}) {
            const auto text = read_text_file(copy);
            ASSERT_TRUE(text && SlotFile::unwrap(*text)) << "kill " << kill;
        }
        const auto loaded = store.load_result(2, *game);
        ASSERT_TRUE(loaded.ok && !loaded.recovered) << loaded.message;
        const int label = std::stoi(loaded.save->label);
        // An equal label is allowed, because the kill may come before the child has finished its
        // first save.
        ASSERT_GE(label, last) << "never an older game than the last one that was whole";
        last = label;
    }
    write(2, "after all kills");
    EXPECT_EQ(entries_of(store.directory_for(dump)).size(), 2U) << "what was left is cleared";
    RecordProperty("interrupted", interrupted);
    std::printf("%d kills, %d of them in the middle of a write, %d saves\n", kills, interrupted,
                last);
}

} // namespace
} // namespace tavrel
