/*
 * Tries the script runner: whether its tables cover the commands, what value a script ends with,
 * which changes reach the world, where runaway scripts stop and how waits and questions are
 * answered. Runs usually go through the bench, which answers each wait and lists what was seen.
 * Two tests also build a runner themselves, to give answers that do not fit or to refuse a warp. A
 * bench keeps its world state between runs, so the order of plays in a test matters.
 */
#include "game/world/script/script_runner.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/world/script/command_table.h"
#include "tests/world/script/script_bench.h"

namespace tavrel {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::Not;
using Status = ScriptResult::Status;

TEST(ScriptTable, HasARowForEverythingThatCartridgesUse) {
    // Both numberings are walked over every byte value. A number without a form is passed over,
    // but a form without a handler fails by name; callasm and memcallasm are exempt.
    for (const bool quenloe : {true, false}) {
        for (int opcode = 0; opcode < 256; ++opcode) {
            const ScriptForm* form = script_form(opcode, quenloe);
            if (form && form->name != "callasm" && form->name != "memcallasm") {
                EXPECT_TRUE(command_handler(form->name)) << form->name;
            }
        }
    }
    // The numbers that must have a handler. The check below goes both ways, so a handler for a
    // number missing here, such as 44 or 54, fails as well; the list has to grow with the
    // handlers.
    constexpr int SPECIALS[] = {
        0,   1,   2,   3,   4,   5,   6,   7,   8,   9,   10,  11,  12,  13,  14,  15,  16,
        17,  18,  19,  20,  21,  22,  23,  24,  25,  26,  27,  28,  29,  30,  31,  32,  33,
        34,  35,  36,  37,  38,  39,  40,  41,  42,  43,  46,  47,  48,  49,  50,  51,  52,
        53,  55,  56,  57,  59,  60,  61,  62,  66,  67,  69,  70,  71,  72,  73,  74,  75,
        76,  77,  78,  79,  80,  81,  82,  83,  84,  85,  86,  87,  88,  89,  90,  91,  92,
        93,  94,  95,  96,  97,  98,  99,  100, 101, 102, 103, 104, 105, 106, 107, 108, 116,
        119, 122, 124, 125, 126, 131, 132, 134, 135, 136, 141, 143, 144, 145, 146, 147, 148,
        149, 150, 151, 152, 157, 158, 160, 163, 164, 166, 167};
    for (int special = -1; special < 256; ++special) {
        const bool known = std::ranges::find(SPECIALS, special) != std::end(SPECIALS);
        EXPECT_EQ(special_handler(special) != nullptr, known) << special;
    }
}

TEST(ScriptRunner, TalksAsksAndRemembers) {
    for (const char* edition : {"quenloe", "belvan"}) {
        SCOPED_TRACE(edition);
        ScriptBench bench(R"(
events
    got_rod

script fisher
    greet
    if happened got_rod
        say
            Fish well!
        bye
    say
        Want my rod,
        <PLAYER>?
    if yes
        remember got_rod
        say
            Here!
    else
        say
            Oh well.
    bye
)",
                          edition);
        // Row 1 is "no" and serves the first run only. The queue is then empty, so the second run
        // gets row 0, "yes", and sets got_rod, which sends the third run into the first branch.
        bench.choices = {1};
        EXPECT_THAT(bench.play("fisher"),
                    ElementsAre("Want my rod, ANNA?", "? yes/no", "Oh well.", "(waitbutton)"));
        EXPECT_THAT(bench.play("fisher"),
                    ElementsAre("Want my rod, ANNA?", "? yes/no", "Here!", "(waitbutton)"));
        EXPECT_THAT(bench.play("fisher"), ElementsAre("Fish well!", "(waitbutton)"));
    }
}

TEST(ScriptRunner, ComputesTheScriptValue) {
    struct Case {
        const char* what;
        const char* lines;
        int value;
    };
    // 255 + 1 wraps to 0, and 3 is not greater than 3, so that branch is left. Checks of money and
    // coins answer 0 for less than asked, 1 for exactly as much and 2 for more; the 1 after 999999
    // + 5 therefore shows a cap. Items are refused instead: 98 and then 2 more would be 100, and
    // the second gift answers 0. The script "other" leaves 77, which is how a jump, a call or
    // memjump shows itself.
    const Case cases[] = {
        {"sums stay in a byte", " setval 255\n addval 1\n end", 0},
        {"a branch not taken", " setval 3\n ifgreater 3 other\n end", 3},
        {"a branch taken", " setval 0\n iffalse other\n end", 77},
        {"a call returns", " scall other\n addval 1\n end", 78},
        {"chance below one is no chance", " random 1\n end", 0},
        {"the last cent", " givemoney 0 999999\n givemoney 0 5\n checkmoney 0 999999\n end", 1},
        {"too little", " takemoney 0 10\n checkmoney 0 1\n end", 0},
        {"more coins than asked for", " givecoins 8\n checkcoins 7\n end", 2},
        {"memory is read back", " loadmem $D073 9\n setval 0\n readmem $D073\n end", 9},
        {"a staged 0 hides the world's value", " loadmem $D000 0\n readmem $D000\n end", 0},
        {"so does a cleared event", " clearevent 5\n checkevent 5\n end", 0},
        {"a staged scene", " setscene 2\n checkscene\n end", 2},
        {"a map without scenes", " checkscene\n end", 255},
        {"day and night", " checktime 4\n end", 1},
        {"the contest's minutes", " readvar 17\n end", 12},
        {"the third edition is not the second", " checkver\n end", 0},
        {"the player's cell", " readvar 18\n end", 7},
        {"and its row", " readvar 19\n end", 9},
        {"where he looks", " readvar 9\n end", FACING_LEFT},
        {"his badges", " setflag 27\n setflag 34\n readvar 7\n end", 2},
        {"the map", " readvar 12\n end", 24},
        {"its number", " readvar 13\n end", 4},
        {"the hour", " readvar 10\n end", 20},
        {"the time of day", " readvar 4\n end", 2},
        {"another map's scene", " setmapscene 3/1 6\n checkmapscene 3/1\n end", 6},
        {"the call that waits", " readvar 20\n end", 4},
        {"a caller whom the script names", " loadvar 23 9\n readvar 23\n end", 9},
        {"a member", " checkvell 25\n end", 1},
        {"an egg is nobody yet", " checkvell 26\n end", 0},
        {"an armed call is heard of at once", " specialphonecall 0\n checkphonecall\n end", 0},
        {"things are counted as they are given", " giveitem 1 98\n giveitem 1 2\n end", 0},
        {"the item whose number is the value", " setval 1\n giveitem 255 1\n checkitem 1\n end", 1},
        {"nothing that is not there is taken", " takeitem 1 1\n end", 0},
        {"a script that somebody left in memory", " memjump 1\n end", 77},
        {"how many were seen", " readvar 6\n end", 2},
        {"what kind of place this is", " readvar 15\n end", 3},
        {"the word on the radio", " readvar 25\n end", 8},
        {"how long a caller rests", " readvar 26\n end", 5},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        ScriptBench bench(std::string("script s\n") + c.lines +
                          "\nscript other\n setval 77\n end\n");
        bench.cartridge.item(1, {{"pocket", 1}});
        bench.request.contest_minutes = 12;
        // Hour 20 is time of day 2, and checktime takes a bit for it: 1 << 2 is the 4 in the case
        // above.
        bench.request.clock = ScriptClock{.day = 3, .hour = 20};
        bench.request.player_cell = Cell{7, 9};
        bench.request.facing = FACING_LEFT;
        PartySummary party = *party_of({25, 26});
        party.members[1].egg = true;
        bench.request.party = std::make_shared<const PartySummary>(party);
        ChangeSet world;
        // These give the staged cases something to hide: without the 5 in memory and event 5 set,
        // reading 0 would prove nothing.
        world.script_memory.set(0xD000, 5);
        world.event_flags.set(5, true);
        world.pending_special_phone_call = 4;
        world.jarrik_break_timer = 5;
        bench.state.apply_changes(world);
        bench.state.change([](WorldValues& values) {
            values.farelles_password = 8;
            return values.seen_species.set(25) && values.seen_species.set(26);
        });
        bench.request.environment = 3;
        bench.request.memory_pointers[1] = {ScriptBench::BANK, bench.address("other")};
        EXPECT_THAT(bench.play("s"), ElementsAre());
        EXPECT_EQ(bench.result.status, Status::COMPLETE);
        EXPECT_EQ(bench.result.script_value, c.value);
    }
}

TEST(ScriptRunner, KeepsAllOrNothing) {
    ScriptBench bench(R"(
script good
    setevent 9
    givemoney 0 300
    setmapscene 3/1 0
    end
script bad
    setevent 10
    givemoney 0 5000
    memcall 1
    end
)");
    bench.play("good");
    EXPECT_TRUE(bench.state.is_event_flag_active(9));
    EXPECT_EQ(bench.state.money(), 300);
    EXPECT_NE(bench.state.values().map_scenes.find({3, 1}), nullptr) << "0 is a scene, too";
    ASSERT_TRUE(bench.last<events::StateChanged>());

    // memcall 1 has no pointer in this request and fails. By then event 10 and 5000 more were
    // staged but not kept, so the money is 300 and not 5300.
    EXPECT_THAT(bench.play("bad"), ElementsAre("failed: missing_runtime_pointer"));
    EXPECT_FALSE(bench.state.is_event_flag_active(10));
    EXPECT_EQ(bench.state.money(), 300);
    EXPECT_TRUE(bench.last<events::MoneyChanged>()) << "what was told stays told";
}

// A counter that sells prizes in a long loop: the host has put the creature into the save, so the
// coins must go as well.
TEST(ScriptRunner, KeepsThePaymentOfAPrizeEvenIfItFailsLater) {
    ScriptBench bench(R"(
script counter
    givevell 25 5 0
    takecoins 100
    waitbutton
    memcall 1
    end
script late
    setval 0
    again:
    addval 1
    ifequal 155 buy
    sjump again
script buy
    givevell 25 5 0
    takecoins 100
    end
)");
    ChangeSet purse;
    purse.coins = 300;
    bench.state.apply_changes(purse);
    // The gift has been answered before memcall fails, so 300 - 100 = 200 is kept, unlike the
    // money in the test above.
    EXPECT_THAT(bench.play("counter"), ElementsAre("[mirelk_requested]", "(waitbutton)",
                                                   "failed: missing_runtime_pointer"));
    EXPECT_EQ(bench.state.coins(), 200);
    // By the lines, setval is 1 command, 154 full rounds of three make 462, and the last addval
    // and ifequal bring the count to 465. That is below 512, yet the run stops before the gift is
    // asked for: a gift this late is refused up front, so it cannot be given and then go unpaid.
    EXPECT_THAT(bench.play("late"), ElementsAre("failed: command_limit")) << "nothing was given";
    EXPECT_EQ(bench.state.coins(), 200);

    bench.answers["mirelk_requested"] = RuntimeAnswer::failure("party_full");
    EXPECT_THAT(bench.play("counter"), ElementsAre("[mirelk_requested]", "failed: party_full"));
    EXPECT_EQ(bench.state.coins(), 200);
}

TEST(ScriptRunner, StopsScriptsThatWouldNeverEnd) {
    ScriptBench bench(R"(
script loop
    again:
    sjump again
script waits
    next:
    pause 1
    sjump next
script machine
    addval 1
    waitbutton
    ifless 255 machine
    end
script deep
    scall deep
    end
)");
    EXPECT_THAT(bench.play("loop"), ElementsAre("failed: command_limit"));
    EXPECT_EQ(bench.result.commands, 512);
    // Waiting for time does not start the count afresh. A round is pause and sjump, so 512
    // commands are 256 pauses, well within the 1000 answers that play() gives.
    EXPECT_THAT(bench.play("waits"), Contains("failed: command_limit"));
    EXPECT_EQ(bench.result.commands, 512);
    // 255 rounds of three commands are 765, more than 512. The run gets through because a button
    // press starts the count again.
    EXPECT_THAT(bench.play("machine"), Not(Contains("failed: command_limit")))
        << "who presses a button wants it to go on";
    EXPECT_THAT(bench.play("deep"), ElementsAre("failed: call_depth_limit"));
    // The script does nothing but call itself, so the count is also the number of calls tried: the
    // eighth is refused.
    EXPECT_EQ(bench.result.commands, 8);
}

TEST(ScriptRunner, TakesOnlyAnswersThatFit) {
    ScriptBench bench("script s\n yesorno\n setevent 1\n end\n");
    bench.request.script = bench.address("s");
    Gen2WorldScriptRunner runner(bench.data(), bench.state, bench.request);

    EXPECT_EQ(runner.advance().status, Status::WAITING);
    // Answers of the wrong kind name a reason but leave the question open, which is_waiting()
    // confirms below.
    EXPECT_EQ(runner.complete_wait().reason, "script_wait_not_pending");
    EXPECT_EQ(runner.complete_runtime_request({}).reason, "runtime_request_not_pending");
    // -1 is also the bench's NO, which is why the bench turns it into cancel_input() instead of
    // passing it as a row.
    EXPECT_EQ(runner.advance(true, -1).status, Status::WAITING) << "no row is no answer";
    ASSERT_TRUE(runner.is_waiting());

    const ScriptResult done = runner.cancel_input();
    EXPECT_EQ(done.status, Status::COMPLETE);
    EXPECT_EQ(done.script_value, 0);
    EXPECT_EQ(runner.cancel_input().reason, "script_input_not_cancellable");

    const ScriptResult again = runner.advance();
    EXPECT_EQ(again.status, Status::COMPLETE);
    EXPECT_TRUE(again.events.empty()) << "every event is told once";
}

TEST(ScriptRunner, ReportsAMissingScript) {
    ScriptBench bench("script s\n end\n");
    bench.request.script = 0x7000;
    EXPECT_THAT(bench.play(), ElementsAre("failed: missing_script"));
    bench.request.script = bench.address("s");
    bench.request.offset = 9000;
    EXPECT_THAT(bench.play(), ElementsAre("failed: missing_script"));
}

TEST(ScriptRunner, OffersMenusAndKeepsTheQuestionAboveThem) {
    ScriptBench bench(R"(
script s
    say
        What is it?
    choose
        TEA
        MILK
    end
script lost
    verticalmenu
    end
)");
    // The value is the row plus one, so row 1, MILK, gives 2, and 0 is left for turning away.
    bench.choices = {1};
    EXPECT_THAT(bench.play("s"), ElementsAre("What is it?", "? TEA/MILK"));
    EXPECT_EQ(bench.result.script_value, 2);
    bench.choices = {ScriptBench::NO};
    bench.play("s");
    EXPECT_EQ(bench.result.script_value, 0);
    // Each run has its own runner, so the menu that "s" loaded is not there for "lost".
    EXPECT_THAT(bench.play("lost"), ElementsAre("failed: menu_header_missing"));
}

TEST(ScriptRunner, GoesOnWhereThereIsNothingToChoose) {
    constexpr int SCRIPT = 0x7000, SETVAL = 21, LOADMENU = 79, VERTICALMENU = 89, END = 145;
    ScriptBench bench("script s\n end\n");
    // loadmenu names 0x5000, low byte first, where no menu was put. Unlike a script that loads
    // none, this one goes on without asking, and the 5 from setval shows that verticalmenu itself
    // sets 0.
    bench.add_script(ScriptBench::BANK, SCRIPT,
                     {SETVAL, 5, LOADMENU, 0x00, 0x50, VERTICALMENU, END});
    bench.request.script = SCRIPT;
    EXPECT_THAT(bench.play(), ElementsAre());
    EXPECT_EQ(bench.result.script_value, 0);
}

TEST(ScriptRunner, FillsInDaysAndNamesThatTheCartridgeKeeps) {
    constexpr int TEXT = 0x6000, SCRIPT = 0x7000, JUMPTEXT = 83;
    ScriptBench bench("script s\n end\n");
    // TARSEL, DRAVEL and MOM, the day, and a number that nobody knows.
    bench.cartridge.text(ScriptBench::BANK, TEXT,
                         {0x00, 0x38, 0x7F, 0x39, 0x7F, 0x49, 0x7F, 0x50, 0x15, 0x09, 0x51, 0xD1,
                          0x13, 0x00, 0xE7, 0x57});
    bench.add_script(ScriptBench::BANK, SCRIPT, {JUMPTEXT, TEXT & 0xFF, TEXT >> 8});
    bench.request.script = SCRIPT;
    // Days count from 0 for Sunday, so 3 is Wednesday.
    bench.request.clock = ScriptClock{.day = 3};
    EXPECT_THAT(bench.play(), ElementsAre("TARSEL DRAVEL MOM WEDNESDAY!"));
}

TEST(ScriptRunner, SendsThePlayerOnlyWhereHeCanStand) {
    ScriptBench bench("script s\n warp 3/1 4 5\n warpfacing left 3/2 6 7\n end\n");
    bench.play("s");
    // The bench completes both arrivals without an entry, and the result holds the last warp only.
    const auto& last = bench.result.warp;
    ASSERT_TRUE(last);
    EXPECT_EQ(last->map, (MapId{3, 2}));
    EXPECT_EQ(last->cell, (Cell{6, 7}));
    EXPECT_EQ(last->facing, FACING_LEFT);

    // Only maps with number 1 are accepted. The first warp, to 3/1, passes; completing its wait
    // runs on to 3/2, which fails as invalid_warp whatever reason the check gave. The request
    // still holds the script that play("s") set.
    Gen2WorldScriptRunner walled(bench.data(), bench.state, bench.request, [](MapId map, Cell) {
        return map.number == 1 ? Result::success() : Result::failure("invalid_target_cell");
    });
    EXPECT_TRUE(walled.advance().ok());
    const ScriptResult refused = walled.complete_wait();
    EXPECT_EQ(refused.reason, "invalid_warp");
    EXPECT_FALSE(refused.warp);
}

TEST(ScriptRunner, SoundsLeaveTheValueAlone) {
    ScriptBench bench(
        "script s\n setval 7\n playmusic 1\n playsound 2\n waitsfx\n cry 3\n"
        " special 106\n end\n");
    bench.play("s");
    EXPECT_EQ(bench.asked.size(), 5u);
    EXPECT_EQ(bench.result.script_value, 7);
    bench.answers["audio_requested"] = RuntimeAnswer::of(2);
    bench.play("s");
    EXPECT_EQ(bench.result.script_value, 2) << "unless the answer has one";
}

TEST(ScriptRunner, SaysWhatIsHeard) {
    constexpr int BIRD = 16, BERRY = 1;
    ScriptBench bench(R"(
script s
    musicfadeout 5 8
    warpsound
    giveitem 1 1
    specialsound
    special 76
    special 100
    setval 16
    special 95
    special 59
    special 61
    end
)");
    bench.cartridge.item(BERRY, {{"pocket", 1}});
    // special 76 asks for a member and special 100 lets the chosen one cry, so this answer decides
    // the species heard at place 4.
    bench.answers["party_selection_requested"].choice =
        PartyChoice{.party_index = 0, .species = BIRD};
    EXPECT_THAT(bench.play("s"), ElementsAre("[music_fadeout]", "[warp_sound]", "[special_sound]",
                                             "[party_selection_requested]", "[cry]", "[cry]",
                                             "[sound_wait]", "[map_music]"));
    // Places count all requests, not just sounds. Place 3 is the party selection, which is no
    // Audio and must not be asked for here.
    const auto heard = [&bench](std::size_t place) {
        return *bench.asked.at(place).as<requests::Audio>();
    };
    EXPECT_EQ(heard(0).fade_time, 8);
    EXPECT_EQ(heard(2).item, BERRY);
    EXPECT_EQ(heard(4).species, BIRD) << "whoever was chosen";
    EXPECT_TRUE(heard(5).slow);
    EXPECT_TRUE(heard(7).restart);
}

TEST(ScriptRunner, WaitsForTimeAndMovement) {
    ScriptBench bench(R"(
script s
    pause 5
    pause 0
    deactivatefacing 3
    wait 2
    applymovement player walk
    hangup
    end
movement walk
    step left 1
)");
    // pause and deactivatefacing wait 2 frames for each unit, 5 giving 10 and 3 giving 6, while
    // wait takes 6 for each, 2 giving 12. pause 0 waits another 10, the length of the pause before
    // it. hangup adds 140 of its own, and the player walks as object -1.
    EXPECT_THAT(bench.play("s"), ElementsAre("(10 frames)", "(10 frames)", "(6 frames)",
                                             "(12 frames)", "(object -1 moves)", "(140 frames)"));
    EXPECT_EQ(bench.last<events::PlayerMovement>()->address, bench.address("walk"));
}

} // namespace
} // namespace tavrel
