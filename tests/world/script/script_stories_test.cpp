/*
 * Plays short scripts, written here as text, on a ScriptBench and checks what the player would
 * notice and what the world remembers. play() returns the spoken lines in order, with bracketed
 * marks between them for things such as sounds and battles, while status, script value, requests
 * and world state are read from the bench afterwards. Answers to battles and menus are laid down
 * beforehand; where a test lays down none, the bench goes on with its own. State outlives a play,
 * so a second play on the same bench meets what the first one left.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/world/state/engine_flags.h"
#include "tests/world/script/script_bench.h"

/// What players live through: trainers, finds, trees, boulders, phone calls.
namespace tavrel {
namespace {

using testing::Contains;
using testing::ElementsAre;
using Status = ScriptResult::Status;

// Fills in nothing but the outcome. A test that loses a battle for good has to add the recovery
// itself.
RuntimeAnswer battle(BattleOutcome outcome) {
    RuntimeAnswer answer;
    answer.outcome = outcome;
    return answer;
}

// The script value tells how a finished battle went: 0 for won or caught, 1 for lost, 2 for ran. A
// loss ends the script as RECOVERED unless it was allowed beforehand, and a battle without an
// outcome is a failure.
TEST(ScriptBattle, EndsAsTheOutcomeSays) {
    struct Case {
        const char* what;
        const char* lines;
        BattleOutcome outcome;
        Status status;
        int value;
        bool just_battled;
    };
    const char* const WILD = " loadwildmon 25 5\n startbattle\n end\n";
    // Setting variable 3 to 1 allows the loss, and a wild setup that follows leaves it in force.
    const char* const LOSABLE = " loadvar 3 1\n loadwildmon 25 5\n startbattle\n end\n";
    // Here loadtrainer comes after loadvar and takes the permission back, so the same LOST outcome
    // ends in RECOVERED instead of the value 1.
    const char* const CLEARED = " loadvar 3 1\n loadtrainer 9 1\n startbattle\n end\n";
    const Case cases[] = {
        {"won", WILD, BattleOutcome::WON, Status::COMPLETE, 0, true},
        {"caught", WILD, BattleOutcome::CAUGHT, Status::COMPLETE, 0, false},
        {"ran", WILD, BattleOutcome::RAN, Status::COMPLETE, 2, true},
        {"may be lost", LOSABLE, BattleOutcome::LOST, Status::COMPLETE, 1, false},
        {"blacked out", WILD, BattleOutcome::LOST, Status::RECOVERED, 0, false},
        {"a trainer forgets the type", CLEARED, BattleOutcome::LOST, Status::RECOVERED, 0, false},
        {"no outcome", WILD, BattleOutcome::NONE, Status::FAILED, 0, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        // Flag 7 is set before the battle, so it shows whether the script's earlier changes were
        // kept: they stand after COMPLETE and are dropped after RECOVERED or FAILED.
        ScriptBench bench("script s\n setevent 7\n" + std::string(c.lines));
        RuntimeAnswer answer = battle(c.outcome);
        answer.recovery = BattleRecovery{};
        bench.answers["battle_requested"] = answer;
        bench.play("s");
        EXPECT_EQ(bench.result.status, c.status);
        EXPECT_EQ(bench.result.script_value, c.value);
        EXPECT_EQ(bench.state.values().just_battled, c.just_battled);
        EXPECT_EQ(bench.state.is_event_flag_active(7), c.status == Status::COMPLETE);
    }
}

// The command has no operands, yet the setup must carry number 25 at level 5.
TEST(ScriptBattle, OneMouseIsKnownByHeart) {
    ScriptBench bench("script s\n loadzumbreldata\n startbattle\n end\n");
    bench.answers["battle_requested"] = battle(BattleOutcome::WON);
    bench.play("s");
    const BattleSetup& met = bench.asked.at(0).as<requests::Battle>()->setup;
    EXPECT_EQ(met.mirelk, 25);
    EXPECT_EQ(met.level, 5);
}

// "Take these 5 balls and catch it!"
TEST(ScriptBattle, FindsWhatTheScriptGaveAndLeavesWhatItChanged) {
    ScriptBench bench(R"(
script warden
    giveitem 4 5
    takemoney 0 200
    loadwildmon 25 5
    startbattle
    givemoney 0 50
    end
)");
    bench.cartridge.item(4, {{"pocket", 1}});
    ChangeSet purse;
    purse.money.set(0, 1000);
    bench.state.apply_changes(purse);
    bench.request.script = bench.address("warden");
    // The runner is driven by hand because the state has to change between the battle request and
    // its answer.
    Gen2WorldScriptRunner runner(bench.data(), bench.state, bench.request);
    runner.advance();
    // The gift must be in the state while the battle is still waiting, or there would be no balls
    // to throw.
    EXPECT_EQ(bench.state.item_quantity(4), 5);
    ChangeSet fought; // two balls were thrown, and there was a prize
    fought.items.set(4, 3);
    fought.money.set(0, 900);
    bench.state.apply_changes(fought);
    runner.complete_runtime_request(battle(BattleOutcome::WON));
    // Before the fight there were 5 balls and 1000 - 200 = 800 money; the fight left 3 and 900.
    // The last command adds its 50 to that, giving 950. A runner working on with its own older
    // numbers would end at 5 balls and 850.
    EXPECT_EQ(bench.state.item_quantity(4), 3);
    EXPECT_EQ(bench.state.money(), 950);
}

// One request is played four times with small changes. The INITIAL phase goes through the whole
// meeting each time, even though flag 812 is already set from the second play on.
TEST(ScriptBattle, TrainerWalksUpSpeaksFightsAndRemembers) {
    ScriptBench bench(R"(
text seen
    You there!
text beaten
    It turned!
script after
    jumptext seen
script broken
    verticalmenu
)");
    bench.request.kind = ScriptKind::TRAINER;
    bench.request.script = bench.address("seen");
    bench.request.trainer_phase = ScriptRequest::Phase::INITIAL;
    bench.request.trainer = ScriptTrainer{.trainer_group = 40,
                                          .trainer_id = 3,
                                          .event_flag = 812,
                                          .seen_text = {0, bench.address("seen")},
                                          .win_text = {0, bench.address("beaten")},
                                          .after_script = bench.address("after")};
    // The second "You there!" comes from the after script, which runs in the same play once the
    // battle is won.
    const std::vector<std::string> met = {"[encounter_music]", "You there!", "(waitbutton)",
                                          "[battle_requested]", "You there!"};
    EXPECT_EQ(bench.play(), met) << "spoken to, he need not walk";
    EXPECT_TRUE(bench.state.is_event_flag_active(812));
    const BattleSetup& setup = bench.asked.back().as<requests::Battle>()->setup;
    EXPECT_EQ(setup.trainer_group, 40);
    // The request counts trainers from one and the setup from zero, so 3 becomes 2.
    EXPECT_EQ(setup.trainer_id, 2);
    // The text came with bank 0, and the setup must name the bank of the script instead.
    EXPECT_EQ(setup.win_text, (BankedAddress{ScriptBench::BANK, bench.address("beaten")}));

    // A direction means that he saw the player from afar, which puts the approach right after the
    // music and before his words.
    bench.request.direction = RIGHT;
    std::vector<std::string> seen = met;
    seen.insert(seen.begin() + 1, "[trainer_approach_requested]");
    EXPECT_EQ(bench.play(), seen);

    bench.request.trainer->event_flag = -1; // nobody remembers that he was beaten
    EXPECT_EQ(bench.play(), seen);

    // The after script now opens a menu without a header and fails. The victory has to be stored
    // before that script starts, or its failure would undo the flag.
    bench.request.trainer->event_flag = 813;
    bench.request.trainer->after_script = bench.address("broken");
    EXPECT_EQ(bench.play().back(), "failed: menu_header_missing");
    EXPECT_TRUE(bench.state.is_event_flag_active(813)) << "he was beaten all the same";
}

// trainertext 0 is the seen text and 1 the win text. Number 2 has no text in this request and is
// passed over in silence, just as all three are when the request has no trainer.
TEST(ScriptBattle, ATrainersScriptMaySayHisWords) {
    ScriptBench bench(R"(
text seen
    You there!
text beaten
    It turned!
script s
    trainertext 1
    trainertext 0
    trainertext 2
    end
)");
    EXPECT_THAT(bench.play("s"), ElementsAre()) << "there is nobody";
    bench.request.trainer = ScriptTrainer{.seen_text = {0, bench.address("seen")},
                                          .win_text = {0, bench.address("beaten")}};
    EXPECT_THAT(bench.play("s"), ElementsAre("It turned!", "You there!"));
}

// winlosstext comes before loadtrainer, so loading a trainer must not wipe the words. The line
// reaches the battle with the rival's name already put in, next to the address it came from.
TEST(ScriptBattle, WordsAfterTheBattleSurviveANewSetupAndKnowTheNames) {
    ScriptBench bench(R"(
text won
    Ouch, <RIVAL>!
script s
    winlosstext won won
    loadtrainer 3 0
    startbattle
    loadwildmon 25 5
    startbattle
    end
)");
    bench.request.rival_name = "BO";
    bench.play("s");
    const BattleSetup& setup = bench.asked.at(0).as<requests::Battle>()->setup;
    // Unlike the trainer in a request, the number given to loadtrainer goes into the setup
    // unchanged.
    EXPECT_EQ(setup.trainer_id, 0);
    ASSERT_TRUE(setup.win_text);
    EXPECT_EQ(setup.win_text->address, bench.address("won"));
    EXPECT_EQ(setup.win_line, "Ouch, BO!");
    EXPECT_EQ(bench.asked.at(1).as<requests::Battle>()->setup.win_line, "") << "nobody wild speaks";
}

// A second startbattle without a new setup repeats the fight, permission to lose included. A new
// setup after a battle starts without that permission, so 26 lacks it and 27 has it only because
// it was given again. The words of winlosstext do last from trainer 3 to trainer 4.
TEST(ScriptBattle, OneThatIsOverRulesNoOther) {
    ScriptBench bench(R"(
text won
    Ouch!
script s
    loadvar 3 1
    loadwildmon 25 5
    startbattle
    startbattle
    loadwildmon 26 5
    startbattle
    loadvar 3 1
    loadwildmon 27 5
    startbattle
    winlosstext won won
    loadtrainer 3 1
    startbattle
    loadtrainer 4 1
    startbattle
    loadvar 3 1
    loadwildmon 28 5
    catchtutorial 3
    loadwildmon 29 5
    startbattle
    end
)");
    bench.play("s");
    std::vector<std::string> fights;
    for (const RuntimeRequest& asked : bench.asked) {
        if (const auto* fight = asked.as<requests::Battle>()) {
            const BattleSetup& setup = fight->setup;
            // A fight has either a creature or a trainer group, so the sum names it. It also
            // catches leftovers: trainer group 3 after creature 27 would show up as 30.
            fights.push_back(std::to_string(setup.mirelk + setup.trainer_group) +
                             (setup.can_lose ? " may be lost" : "") + setup.win_line);
        }
    }
    // 28 is absent because a catch tutorial is not asked for as a battle. It still uses up the
    // permission to lose, which is why 29 stands alone.
    EXPECT_THAT(fights, ElementsAre("25 may be lost", "25 may be lost", "26", "27 may be lost",
                                    "3Ouch!", "4Ouch!", "29"));
}

// Losing would normally drop flag 7, as in EndsAsTheOutcomeSays. Once a creature has been given
// the script's changes stay, even those made after the gift, because a script played again from
// the start would give a second one.
TEST(ScriptBattle, AGiftBeforeItIsHadOnlyOnce) {
    ScriptBench bench(
        "script s\n givevell 25 5 0\n setevent 7\n loadwildmon 25 5\n"
        " startbattle\n end\n");
    RuntimeAnswer lost = battle(BattleOutcome::LOST);
    lost.recovery = BattleRecovery{};
    bench.answers["battle_requested"] = lost;
    bench.play("s");
    EXPECT_EQ(bench.result.status, Status::RECOVERED);
    EXPECT_TRUE(bench.state.is_event_flag_active(7)) << "the creature is kept, too";
}

// Whoever is in the save must not come or go twice.
TEST(ScriptBattle, WhatHasChangedThePartyHappensOnlyOnce) {
    // Each row does something, hides an object and then fails at memcall. If the party has
    // changed, the hiding is kept despite the failure; a mere victory changes nobody, so it is
    // undone.
    struct Case {
        const char* what;
        const char* lines;
        BattleOutcome first = BattleOutcome::WON;
        bool kept = true;
    };
    const Case cases[] = {
        {"a gift", " givevell 25 5 0\n"},
        {"a catch", " loadwildmon 25 5\n startbattle\n", BattleOutcome::CAUGHT},
        {"a victory", " loadwildmon 25 5\n startbattle\n", BattleOutcome::WON, false},
        {"members who stay behind", " special 22\n"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        ScriptBench bench("script s\n" + std::string(c.lines) +
                          " disappear 2\n pause 1\n memcall 1\n end\n");
        bench.request.party = party_of({1, 2});
        // Object 2 of the script is the first entry here, so disappear sets flag 7.
        bench.request.object_event_flags = {7};
        bench.request.objects_there = {true};
        bench.answers["battle_requested"] = battle(c.first);
        bench.play("s");
        EXPECT_EQ(bench.result.status, Status::FAILED);
        EXPECT_EQ(bench.state.is_event_flag_active(7), c.kept);
        // Undoing the flag is not enough, since the object has already been hidden: a last
        // visibility event must bring it back.
        EXPECT_EQ(bench.last<events::ObjectVisibility>()->active, !c.kept);
    }
}

// A map callback still sees the mark of the last battle. Reading a sign clears it before the
// script runs, so checkjustbattled already answers 0.
TEST(ScriptBattle, IsForgottenByTheNextTalkButNotByTheMap) {
    ScriptBench bench("script s\n checkjustbattled\n end\n");
    bench.state.set(&WorldValues::just_battled, true);
    bench.request.kind = ScriptKind::CALLBACK;
    bench.play("s");
    EXPECT_EQ(bench.result.script_value, 1);
    bench.request.kind = ScriptKind::SIGN;
    bench.play("s");
    EXPECT_EQ(bench.result.script_value, 0);
    EXPECT_FALSE(bench.state.values().just_battled);
}

TEST(ScriptFinds, TakeWhatLiesThereIfThereIsRoom) {
    ScriptBench bench("script s\n end\n");
    bench.cartridge.item(3, {{"name", "POTION"}, {"pocket", 1}});
    bench.request.kind = ScriptKind::ITEM_BALL;
    bench.request.item = 3;
    // A quantity of 0 still yields one item, as the count below shows.
    bench.request.quantity = 0;
    bench.request.object_index = 1;
    // The index 1 picks the second entry, so 650 is the flag that takes the ball away.
    bench.request.object_event_flags = {0, 650};
    EXPECT_THAT(bench.play(), ElementsAre("ANNA found POTION!", "[sound]",
                                          "ANNA put the POTION in the ITEM POCKET."));
    EXPECT_EQ(bench.state.item_quantity(3), 1);
    EXPECT_TRUE(bench.state.is_event_flag_active(650));

    // A stack of 99 leaves no room. The flag is cleared by hand to put the ball back, so that a
    // refused find can be told from a taken one.
    ChangeSet full;
    full.items.set(3, 99);
    full.event_flags.set(650, false);
    bench.state.apply_changes(full);
    EXPECT_THAT(bench.play(), ElementsAre("ANNA found POTION! But ANNA has no space left…"));
    EXPECT_FALSE(bench.state.is_event_flag_active(650)) << "the ball stays";

    bench.request.kind = ScriptKind::HIDDEN_ITEM;
    // Without an event flag nothing could record that the item was taken, so the find is refused.
    bench.request.flag = -1;
    EXPECT_THAT(bench.play(), ElementsAre("failed: invalid_hidden_item"));
}

// Both trees start out picked. The first visit of the day frees them all and then picks tree 1;
// the second visit must not free them again, or tree 1 would bear without end.
TEST(ScriptFinds, TheFirstTreeOfTheDayLetsAllBearAgain) {
    ScriptBench bench("script one\n fruittree 1\nscript two\n fruittree 2\n");
    bench.cartridge.item(5, {{"name", "BERRY"}, {"pocket", 1}})
        .section(RomCache::WORLD_FRUIT_TREES, List{5, 5});
    ChangeSet yesterday;
    yesterday.fruit_trees.set(1, true);
    yesterday.fruit_trees.set(2, true);
    bench.state.apply_changes(yesterday);

    const auto PICKED =
        ElementsAre("It's a fruit- bearing tree.", "Hey! It's BERRY! Obtained BERRY!",
                    "[special_sound]", "ANNA put the BERRY in the ITEM POCKET.");
    EXPECT_THAT(bench.play("one"), PICKED);
    EXPECT_FALSE(bench.state.fruit_tree_picked(2));
    EXPECT_THAT(bench.play("one"),
                ElementsAre("It's a fruit- bearing tree.", "There's nothing here…"));
    ChangeSet pack;
    pack.items.set(5, 99);
    bench.state.apply_changes(pack);
    // A full pack must leave the fruit on tree 2, which is why it can still be picked after room
    // is made: 1 + 1 = 2.
    EXPECT_THAT(bench.play("two"), ElementsAre("It's a fruit- bearing tree.",
                                               "Hey! It's BERRY! But the PACK is full…"));
    pack.items.set(5, 1);
    bench.state.apply_changes(pack);
    EXPECT_THAT(bench.play("two"), PICKED);
    EXPECT_EQ(bench.state.item_quantity(5), 2);
}

// Walks through the conditions one at a time: a party, a member who is no egg and knows the move,
// the badge, the player's consent, and finally strength that is already active.
TEST(ScriptFieldMoves, ABoulderAsksForStrength) {
    constexpr int STRENGTH = 70;
    ScriptBench bench("script boulder\n jumpstd 14\n");
    EXPECT_THAT(bench.play("boulder"), ElementsAre("failed: missing_party_summary"));

    PartySummary party = *party_of({1, 66});
    party.members[0].egg = true;
    party.members[0].moves = {STRENGTH};
    // The request holds a party that cannot be changed, so each try hands over a fresh copy of the
    // edited one.
    const auto use = [&] {
        bench.request.party = std::make_shared<const PartySummary>(party);
        return bench.play("boulder");
    };
    const std::string MAY_MOVE = "A #MON may be able to move this.";
    EXPECT_THAT(use(), ElementsAre(MAY_MOVE)) << "an egg moves nothing";
    party.members[1].moves = {33, STRENGTH};
    EXPECT_THAT(use(), ElementsAre(MAY_MOVE)) << "nor does anybody without the badge";
    EXPECT_EQ(bench.result.script_value, 1);

    bench.state.set_engine_flag(badge_flag(2, true));
    // There is a single NO. The next try finds no choice left and the bench agrees, which is how
    // the same question gets both answers.
    bench.choices = {ScriptBench::NO};
    EXPECT_THAT(use(), ElementsAre(MAY_MOVE + " Want to use STRENGTH?", "? yes/no"));
    EXPECT_EQ(bench.result.script_value, 0);
    EXPECT_FALSE(bench.state.is_engine_flag_active(ENGINE_STRENGTH_ACTIVE));

    EXPECT_THAT(use(), ElementsAre(MAY_MOVE + " Want to use STRENGTH?", "? yes/no",
                                   "M66 used STRENGTH!", "[cry]", "M66 can move boulders."));
    EXPECT_TRUE(bench.state.is_engine_flag_active(ENGINE_STRENGTH_ACTIVE));
    EXPECT_THAT(use(), ElementsAre("Boulders may now be moved!"));
}

// Behind a jump lies somebody else's script.
TEST(ScriptFieldMoves, WhatSleptUnderARockEndsItsScript) {
    constexpr int ROCK_SMASH = 249;
    ScriptBench bench("script rock\n jumpstd 15\n memcall 1\n");
    // With one entry at 100 percent and luck fixed at 0, the creature under the rock is certain.
    // The map 24, 4 points to set 1, the second in the list, as the first is left empty.
    const List nest{Record{{"percent", 100}, {"species", 98}, {"level", 15}}};
    bench.cartridge.section(
        RomCache::WORLD_ENCOUNTERS,
        Record{{"treemons", Record{{"rock_maps",
                                    List{Record{{"map_group", 24}, {"map_number", 4}, {"set", 1}}}},
                                   {"sets", List{Record{}, Record{{"common", nest}}}}}}});
    ScriptedRandom luck{0};
    bench.random = &luck;
    PartySummary party = *party_of({66});
    party.members[0].moves = {ROCK_SMASH};
    bench.request.party = std::make_shared<const PartySummary>(party);
    // jumpstd does not come back, so the memcall behind it must not run; if it did, the last line
    // would be a failure.
    EXPECT_EQ(bench.play("rock").back(), "[battle_requested]");
    EXPECT_EQ(bench.result.status, Status::COMPLETE);
}

// Without the means to surf the water stays silent, while a tree still gives a hint.
TEST(ScriptFieldMoves, WaterSaysNothingToThoseWhoCannotSurf) {
    constexpr int SURF = 57, CUT = 15;
    ScriptBench bench("script s\n end\n");
    bench.request.kind = ScriptKind::FIELD_MOVE_PROMPT;
    bench.request.party = party_of({7});
    bench.request.move = SURF;
    EXPECT_THAT(bench.play(), ElementsAre());
    bench.request.move = CUT;
    EXPECT_THAT(bench.play(), ElementsAre("This tree can be CUT!"));

    bench.state.set_engine_flag(badge_flag(3, true));
    bench.request.move = SURF;
    // The party has not been taught the move; the item listed for it is enough, and the slot of -1
    // says that no member is used.
    bench.request.field_move_items = {{SURF, 9}};
    EXPECT_THAT(bench.play(), ElementsAre("The water is calm. Want to SURF?", "? yes/no"));
    const auto* surf = bench.last<events::FieldMoveConfirmed>();
    ASSERT_TRUE(surf);
    EXPECT_EQ(surf->slot, -1) << "with an item";
}

// The ending comes inside a called script. Neither the memcall behind it nor the one in the caller
// may run, as either would add a failure line, and flag 5 must still be kept.
TEST(ScriptBattle, AChampionsScriptEndsThere) {
    for (const std::string ending : {"halloffame", "credits"}) {
        SCOPED_TRACE(ending);
        ScriptBench bench(
            "script s\n scall champion\n memcall 1\n end\nscript champion\n"
            " setevent 5\n " +
            ending + "\n memcall 1\n");
        EXPECT_THAT(bench.play("s"), ElementsAre());
        EXPECT_TRUE(bench.state.is_event_flag_active(5));
    }
}

// The script only speaks. The wait for a button and the 140 frames are added by the incoming call
// itself, and the timer request sets the receive cycle back from 2 to 0.
TEST(ScriptPhone, ACallEndsWithTheReceiver) {
    ScriptBench bench(R"(
script call
    say
        Hi, it's Finn!
    end
)");
    bench.request.kind = ScriptKind::PHONE_INCOMING;
    bench.request.phone = PhoneCall{.caller_id = 6};
    bench.request.reset_receive_timer = true;
    ChangeSet waited;
    waited.phone_receive_cycle = 2;
    bench.state.apply_changes(waited);
    EXPECT_THAT(bench.play("call"), ElementsAre("Hi, it's Finn!", "(waitbutton)", "(140 frames)"));
    ASSERT_TRUE(bench.last<events::PhoneCallStarted>());
    EXPECT_EQ(bench.state.values().phone_receive_cycle, 0);
}

// The failure undoes the script's own flag 5, but the pending call is cleared anyway, or the same
// broken call would stay pending.
TEST(ScriptPhone, AStoryCallThatFailsWasHeardAllTheSame) {
    ScriptBench bench("script call\n setevent 5\n memcall 1\n end\n");
    ChangeSet armed;
    armed.pending_special_phone_call = 3;
    bench.state.apply_changes(armed);
    bench.request.kind = ScriptKind::PHONE_SPECIAL;
    EXPECT_THAT(bench.play("call"), ElementsAre("failed: missing_runtime_pointer"));
    EXPECT_EQ(bench.state.values().pending_special_phone_call, 0);
    EXPECT_FALSE(bench.state.is_event_flag_active(5));
}

TEST(ScriptPhone, NumbersAreAcceptedRefusedOrTooMany) {
    ScriptBench bench("script s\n askforphonenumber 8\n end\n");
    List contacts;
    contacts.resize(20);
    bench.cartridge.section(RomCache::WORLD_PHONE, Record{{"contacts", contacts}});
    struct Case {
        const char* what;
        int row, value;
        bool listed;
    };
    // The rows build on each other: the third stores number 8, so the fourth finds it there and
    // gets 1, though the player accepts again.
    const Case cases[] = {{"turned away", ScriptBench::NO, 2, false},
                          {"refused", 1, 2, false},
                          {"accepted", 0, 0, true},
                          {"accepted twice", 0, 1, true}};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        bench.choices = {c.row};
        EXPECT_THAT(bench.play("s"), ElementsAre("? accept/refuse"));
        EXPECT_EQ(bench.result.script_value, c.value);
        EXPECT_EQ(bench.state.has_phone_contact(8), c.listed);
        EXPECT_EQ(bench.last<events::PhoneNumberResult>()->accepted, c.value == 0);
    }
    // Number 8 is removed first, so the 1 below cannot mean that it was already listed. The eight
    // numbers 10 to 17 are enough to fill the list.
    ChangeSet many;
    many.phone_contacts.set(8, false);
    for (int contact = 10; contact < 18; ++contact) {
        many.phone_contacts.set(contact, true);
    }
    bench.state.apply_changes(many);
    bench.play("s");
    EXPECT_EQ(bench.result.script_value, 1) << "two places are kept for those who always call";
}

} // namespace
} // namespace tavrel
