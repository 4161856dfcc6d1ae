/*
 * Damages a sound save in one way after another and compares the validator's message with the one
 * that damage should bring. The cases sit in a table of messages and damage functions, and small
 * adapters let a case name just the part it changes: the world snapshot, the world state or a
 * party member. Before each case the shared save is put back from an untouched copy. An empty
 * message means that the save is accepted. A second test feeds bare status numbers to the status
 * check.
 */
#include "save_fixture.h"

namespace tavrel {
namespace {

using SaveValidator = SaveFixture;

TEST_F(SaveValidator, NamesTheFirstThingThatIsWrong) {
    struct Case {
        const char* message;
        std::function<void(Gen2SaveData&)> damage;
    };
    // The adapters turn a change to one part into a change to a whole save, which is the signature
    // that Case stores. They capture the change by value because the returned function runs long
    // after the adapter's own parameter has gone.
    const auto world = [](auto change) {
        return [change](Gen2SaveData& save) { change(*save.world); };
    };
    const auto state = [](auto change) {
        return [change](Gen2SaveData& save) {
            save.world->world_state.change([&](WorldValues& values) {
                change(values);
                return true;
            });
        };
    };
    const auto member = [](auto change) {
        // Index 1 is the second member and the messages count from one, hence "party member 2" in
        // these cases. PC boxes are numbered the same way: boxes[1] is reported as box 2.
        return [change](Gen2SaveData& save) { change(save.party[1]); };
    };
    using Save = Gen2SaveData;
    using World = Gen2WorldSnapshot;
    using Mon = Gen2SaveMon;
    // Two cases break two things at once and so pin the order of the checks: a wrong game is named
    // before a wrong revision, and box 2 before box 3. Others mark a limit: a player name of 10
    // characters passes and one of 11 fails; PP of 26 is refused, but 40 passes once the slot has
    // 3 PP Ups.
    const Case cases[] = {
        {"", [](Save&) {}},
        {"unsupported save format 5", [](Save& s) { s.format_version = 5; }},
        {"the save belongs to belvan, not quenloe",
         [](Save& s) { s.game_id = "belvan", s.rom_sha1 = "x"; }},
        {"the save belongs to a different cartridge revision", [](Save& s) { s.rom_sha1 = "x"; }},
        {"save slot 99 is out of range", [](Save& s) { s.slot = 99; }},
        {"the player name is empty", [](Save& s) { s.player_name = ""; }},
        {"", [](Save& s) { s.player_name = "ABCDEFGHIJ"; }},
        {"the player name is too long", [](Save& s) { s.player_name = "ABCDEFGHIJK"; }},
        {"the slot name is too long", [](Save& s) { s.label = std::string(25, 'x'); }},
        {"the party cannot contain more than six Mirelk", [](Save& s) { s.party.resize(7); }},
        {"the save does not contain exactly 14 PC boxes",
         [](Save& s) { s.boxes_shape_valid = false; }},

        {"unsupported world snapshot format -1", world([](World& w) { w.format_version = -1; })},
        {"the saved world map 9/9 is not in the cartridge cache", world([](World& w) {
             w.map_id = {9, 9};
         })},
        {"the saved player cell is outside map 24/7", world([](World& w) {
             w.player_cell = {8, 3};
         })},
        {"the saved player facing is invalid", world([](World& w) { w.player_facing = 4; })},
        {"the saved movement mode is invalid",
         world([](World& w) { w.movement_mode_valid = false; })},
        {"the saved world clock is invalid", world([](World& w) { w.world_hour = 24; })},
        {"the saved world contains unknown item 99", state([](WorldValues& v) {
             v.items = {{BERRY, 1}, {99, 1}};
         })},
        {"", state([](WorldValues& v) {
             // The same unknown number that is refused in items is accepted in pc_items.
             v.pc_items = {{99, 1}};
         })},
        {"the saved world money balance is invalid", state([](WorldValues& v) {
             v.money = {{1, 1000000}};
         })},
        {"the saved world coin balance is invalid", state([](WorldValues& v) { v.coins = 10000; })},

        {"party member 2 is missing", member([](Mon& m) { m = Mon::missing(); })},
        {"party member 2 has unknown species 99", member([](Mon& m) { m.species = 99; })},
        {"party member 2 has invalid level 0", member([](Mon& m) { m.level = 0; })},
        {"party member 2 has invalid experience", member([](Mon& m) { m.exp = -1; })},
        {"party member 2 level and experience disagree", member([](Mon& m) { m.exp = 0; })},
        {"party member 2 has invalid DVs", member([](Mon& m) { m.dvs = 65536; })},
        {"party member 2 has invalid special stat experience",
         member([](Mon& m) { m.stat_exp.special = -1; })},
        {"party member 2 has an incomplete stat block",
         member([](Mon& m) { m.stats.emplace()[Stat::SPEED] = MISSING_STAT; })},
        {"party member 2 has invalid stored speed",
         member([](Mon& m) { m.stats.emplace()[Stat::SPEED] = 65536; })},
        {"party member 2 has invalid HP", member([](Mon& m) { ++m.hp; })},
        {"party member 2 has invalid status", member([](Mon& m) { m.status = 0x18; })},
        {"party member 2 has invalid PP Ups in slot 1", member([](Mon& m) { m.pp_ups[0] = 4; })},
        {"party member 2 has PP for an empty move", member([](Mon& m) { m.pp_ups[3] = 1; })},
        {"party member 2 has a move after an empty slot",
         member([](Mon& m) { m.moves[3] = BITE, m.pp[3] = 1; })},
        {"party member 2 has unknown move 99", member([](Mon& m) { m.moves[0] = 99; })},
        {"party member 2 has invalid PP for move 2", member([](Mon& m) { m.pp[0] = 26; })},
        {"", member([](Mon& m) { m.pp[0] = 40, m.pp_ups[0] = 3; })},
        {"party member 2 has an invalid catch rate", member([](Mon& m) { m.catch_rate = 256; })},
        {"party member 2 has an invalid item", member([](Mon& m) { m.item = -1; })},
        {"party member 2 has unknown item 99", member([](Mon& m) { m.item = 99; })},

        {"PC box 2 has an invalid slot shape",
         [](Save& s) { s.boxes[1].shape_valid = false, s.boxes[2].put(Mon::missing()); }},
        {"PC box 3 slot 1 is missing", [](Save& s) { s.boxes[2].put(Mon::missing()); }},
    };
    const Gen2SaveData sound = save;
    for (const Case& c : cases) {
        SCOPED_TRACE(c.message);
        // Without this the damages would add up: the accepted pc_items case comes right after the
        // one that puts item 99 into items, and would still report that item.
        save = sound;
        c.damage(save);
        EXPECT_EQ(verdict(), c.message);
    }
    EXPECT_EQ(Gen2SaveValidator::validate(nullptr, &*game).message, "the save is missing");
    // The save still carries the last case's damage, a missing entry in box 3, so the missing
    // cartridge has to be reported ahead of it.
    EXPECT_EQ(Gen2SaveValidator::validate(&save, nullptr).message,
              "the selected cartridge cache is missing");
}

TEST_F(SaveValidator, OneAilmentAtATime) {
    // The low bits form one value, so 3 is valid although it sets two of them. 0x0B adds 0x08 to
    // that 3, and 0x18 joins 0x08 and 0x10, which makes two ailments at once.
    for (const auto& [status, valid] : std::map<int, bool>{{0, true},
                                                           {3, true},
                                                           {0x40, true},
                                                           {0x0B, false},
                                                           {0x18, false},
                                                           {0x80, false},
                                                           {-1, false}}) {
        EXPECT_EQ(Gen2SaveValidator::is_valid_status(status), valid) << status;
    }
}

} // namespace
} // namespace tavrel
