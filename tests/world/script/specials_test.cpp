/*
 * Runs short scripts on a ScriptBench and checks what the routines say, ask of the host, return
 * and leave in the world. A test prepares the cartridge, state, party, clock or random draws, puts
 * replies into answers and choices, and calls play(), which gives back the lines and requests in
 * their order. The returned number is then read from result.script_value and lasting effects from
 * state. State carries over from one play to the next, so several tests replay a script on purpose
 * and the order of their plays matters.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/gen2/layout/creatures/trades.h"
#include "game/world/rules/creatures/krellie.h"
#include "game/world/script/deeds/trades.h"
#include "game/world/state/engine_flags.h"
#include "test_game/test_encounters.h"
#include "tests/world/script/script_bench.h"

/// The routines that scripts call by number.
namespace tavrel {
namespace {

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using Status = ScriptResult::Status;

/// A script that sets the value and calls one routine.
ScriptBench bench_for(int special, int value = 0, std::string_view edition = "quenloe") {
    // The value is set before the call because the routine reads it as its argument and may
    // overwrite it with its result. For example, bench_for(42, 1) yields "setval 1", "special 42",
    // "end" in a script named s.
    return ScriptBench("script s\n setval " + std::to_string(value) + "\n special " +
                           std::to_string(special) + "\n end\n",
                       edition);
}

TEST(Specials, AreNumberedByEdition) {
    // The same number is played under both editions and must reach different routines, which the
    // waiting times tell apart: 28 frames under the default edition and 8 under the other.
    ScriptBench third = bench_for(47), first = bench_for(47, 0, "belvan");
    EXPECT_THAT(third.play("s"), ElementsAre("(28 frames)"));
    EXPECT_THAT(first.play("s"), ElementsAre("(8 frames)")) << "that one fades to black";
    EXPECT_EQ(first.last<events::Presentation>()->orders.back(), 255);
    // A number that this edition cannot serve must end the script with a named failure, not pass
    // silently.
    EXPECT_THAT(bench_for(110, 0, "belvan").play("s"),
                ElementsAre("failed: unsupported_phone_special"));
}

TEST(Specials, AnswerQuestionsAboutTheParty) {
    // Slots 0 and 1 are eggs, so of the two members of species 7 only the one in slot 3 counts,
    // and species 5 is not found at all. The first member that is not an egg is slot 2, whose
    // happiness of 200 must be returned. Of the beasts 243 to 245 only 244 is not owned.
    PartySummary party = *party_of({5, 7, 9, 7});
    party.members[0].egg = party.members[1].egg = true;
    party.members[2].happiness = 200;
    party.members[3].own_ot = true;
    party.owned_species = {243, 245};
    party.vellrus = true;
    struct Case {
        const char* what;
        int special, value, expected;
    };
    const Case cases[] = {
        {"an egg is not yet one", 66, 5, 0},
        {"found", 66, 9, 1},
        {"and the player's own", 67, 7, 1},
        {"but not his own", 67, 9, 0},
        {"happiness behind the eggs", 89, 0, 200},
        {"an egg comes first", 90, 0, 1},
        {"the beast that is missing", 150, 0, 244},
        {"owned", 151, 243, 1},
        {"carries the virus", 78, 0, 1},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        ScriptBench bench = bench_for(c.special, c.value);
        // Without a party the routine has to fail, since an answer of 0 would look like a real
        // "no". The same bench is then given the party and played again.
        EXPECT_THAT(bench.play("s"), ElementsAre("failed: missing_party_summary"));
        bench.request.party = std::make_shared<const PartySummary>(party);
        EXPECT_THAT(bench.play("s"), IsEmpty());
        EXPECT_EQ(bench.result.script_value, c.expected);
    }
}

// The coins are checked before the case: with neither, only the missing coins are mentioned. The
// case is item 54, and the machine is requested once both are there.
TEST(Specials, PlayForCoinsOnlyWithCoinsAndACase) {
    ScriptBench bench = bench_for(42, 1);
    bench.cartridge.item(54, {{"pocket", 2}});
    EXPECT_THAT(bench.play("s"), ElementsAre("You have no coins."));
    ChangeSet purse;
    purse.coins = 40;
    bench.state.apply_changes(purse);
    EXPECT_THAT(bench.play("s"), ElementsAre("You don't have a COIN CASE."));
    purse.items.set(54, 1);
    bench.state.apply_changes(purse);
    RuntimeAnswer& answer = bench.answers["slot_machine_requested"];
    // The host reports the new total, not the winnings: 40 coins become 9999, not 10039. A total
    // of 9999 is still accepted, while 10000 fails the script and leaves the stored coins as they
    // were.
    answer.coins = 9999;
    EXPECT_THAT(bench.play("s"), ElementsAre("[slot_machine_requested]"));
    EXPECT_EQ(bench.state.coins(), 9999);
    answer.coins = 10000;
    EXPECT_THAT(bench.play("s"), Contains("failed: invalid_coins"));
    EXPECT_EQ(bench.state.coins(), 9999);
}

// Sets up the savings conversation for the tests below. The bench is a member with its own
// initializer, so it exists before the constructor body adds the words to it.
class MomsBank : public testing::Test {
protected:
    MomsBank() {
        bench.add_words(
            "bank_of_mom",
            {"leaving_1", "leaving_2", "leaving_3", "is_this_about_your_money",
             "what_do_you_want_to_do", "store_money", "take_money", "save_money",
             "just_do_what_you_can", "insufficient_funds_in_wallet", "havent_saved_that_much",
             "not_enough_room_in_bank", "not_enough_room_in_wallet", "stored_money", "taken_money",
             "start_saving_money"});
    }

    // Sets the flags and both accounts together, so that a step does not depend on what earlier
    // plays moved. Account 0 is the purse and account 1 the savings.
    void set(int flags, int purse, int savings) {
        ChangeSet world;
        world.mom_savings_flags = flags;
        world.money.set(0, purse);
        world.money.set(1, savings);
        bench.state.apply_changes(world);
    }

    ScriptBench bench = bench_for(34);
};

// Declining the first offer still sets MOM_ACTIVE. The second play on the same state therefore
// takes the other branch, and declining there ends with a different farewell.
TEST_F(MomsBank, AsksOnceWhetherToSave) {
    bench.choices = {1};
    EXPECT_THAT(bench.play("s"), ElementsAre("? yes/no", "leaving_3"));
    EXPECT_EQ(bench.state.values().mom_savings_flags, MOM_ACTIVE);
    bench.choices = {ScriptBench::NO};
    EXPECT_THAT(bench.play("s"), ElementsAre("? yes/no", "just_do_what_you_can"));
}

TEST_F(MomsBank, TakesNoMoreThanThereIs) {
    // These are the rows of the menu GET/SAVE/CHANGE/CANCEL, counted from 0.
    constexpr int SAVE = 1, GET = 0, BACK = 3;
    set(MOM_ACTIVE, 500, 999000);
    RuntimeAnswer& dial = bench.answers["mom_bank_dial_requested"];
    // Each visit first answers yes with row 0, then picks the given menu row. The amount is what
    // the dial will report if the visit gets that far; for BACK it is never asked for.
    const auto play = [&](int row, int amount) {
        dial.amount = amount;
        bench.choices = {0, row};
        return bench.play("s");
    };
    EXPECT_THAT(play(BACK, 0),
                ElementsAre("? yes/no", "? GET/SAVE/CHANGE/CANCEL", "just_do_what_you_can"));
    EXPECT_THAT(play(SAVE, 500),
                ElementsAre("? yes/no", "? GET/SAVE/CHANGE/CANCEL", "store_money",
                            "[mom_bank_dial_requested]", "[sound]", "stored_money"));
    // The whole purse may be stored: 500 leaves 0, and 999000 grows to 999500.
    EXPECT_EQ(bench.state.money(0), 0);
    EXPECT_EQ(bench.state.money(1), 999500);

    set(MOM_ACTIVE, 500, 999500);
    // With 501 both limits are broken, as the purse holds 500 and the savings would reach 1000001,
    // yet the purse's message is expected. With 500 the purse suffices, so the room in the bank
    // decides: 1000000 is too much.
    EXPECT_THAT(play(SAVE, 501), Contains("insufficient_funds_in_wallet"));
    EXPECT_THAT(play(SAVE, 500), Contains("not_enough_room_in_bank"));
    set(MOM_ACTIVE, 500, 10);
    EXPECT_THAT(play(GET, 11), Contains("havent_saved_that_much"));
}

// One trade is played through its endings on the same state: nobody chosen, the wrong sex, a host
// that refuses, and success. Success comes last because it marks the trade as done, after which
// the script neither asks nor trades again.
TEST(Specials, TradeOnlyWhatFits) {
    constexpr int WANTED = 16, GIVEN = 66;
    ScriptBench bench("script s\n trade 0\n end\n");
    bench.add_words("npc_trade", {"intro_1", "cancel_1", "wrong_1", "complete_1", "after_1",
                                  "cable", "traded_for"});
    bench.cartridge.species(WANTED, {{"name", "FLURR"}, {"gender_ratio", 127}})
        .species(GIVEN, {{"name", "MACCO"}})
        .section(RomCache::WORLD_TRADES, List{Record{{"trade_id", 0},
                                                     {"dialog", 0},
                                                     {"requested_species", WANTED},
                                                     {"offered_species", GIVEN},
                                                     {"gender", 2}}});
    RuntimeAnswer& answer = bench.answers["party_selection_requested"];
    // An empty choice stands for leaving the party screen without picking anyone.
    answer.choice = PartyChoice{};
    EXPECT_THAT(bench.play("s"),
                ElementsAre("? yes/no", "[party_selection_requested]", "cancel_1"));
    // The species is right, so only the sex can be wrong. It follows from the DVs and the ratio of
    // 127: with 0xFFFF the creature is male, and with 0, set below, it is accepted.
    answer.choice = PartyChoice{.party_index = 1, .species = WANTED, .dvs = 0xFFFF};
    EXPECT_THAT(bench.play("s"), Contains("wrong_1")) << "a male one";

    answer.choice->dvs = 0;
    RuntimeAnswer& host = bench.answers["trade_requested"];
    // A refusal must leave the trade open, or the player could never try again. The next play
    // relies on that and goes through the whole conversation once more.
    host.accepted = false;
    bench.play("s");
    EXPECT_FALSE(bench.state.npc_trade_done(0)) << "the host refused";
    host.accepted = true;
    EXPECT_THAT(bench.play("s"),
                ElementsAre("? yes/no", "[party_selection_requested]", "cable", "[trade_requested]",
                            "traded_for", "[music]", "[sound]", "[map_music]", "complete_1"));
    EXPECT_THAT(bench.play("s"), ElementsAre("after_1"));
}

// A ratio of 0 leaves no females in a species. When the requested species is replaced by such a
// one, the trade's demand for a female could never be met, so offer_of relaxes it to either sex.
// Without a replacement the demand stands.
TEST(Specials, NobodyAsksForASexThatThereIsNot) {
    constexpr int MALE = 20, BOTH = 21;
    const TestGame game = TestGameBuilder("quenloe")
                              .species(MALE, {{"gender_ratio", 0}})
                              .species(BOTH, {{"gender_ratio", 127}})
                              .section(RomCache::WORLD_TRADES,
                                       List{Record{{"trade_id", 0},
                                                   {"requested_species", BOTH},
                                                   {"gender", Gen2Layout::TRADE_GENDER_FEMALE}}})
                              .build();
    EXPECT_EQ(offer_of(*game, {.trade_id = 0})->gender, Gen2Layout::TRADE_GENDER_FEMALE);
    EXPECT_EQ(offer_of(*game, {.trade_id = 0, .requested_species = MALE})->gender,
              Gen2Layout::TRADE_GENDER_EITHER)
        << "a mod has him want it";
}

// Numbers are compared from their last digit. Against 12345, the party's 2345 agrees in four
// digits and the stored 9345 in three, and both earn prize 2. The stored one is looked at later
// and wins the tie, so the message is the one for the PC.
TEST(Specials, TellTheLuckyNumber) {
    ScriptBench bench = bench_for(82);
    bench.add_words("lucky_number", {"match_pc", "match_party"});
    ChangeSet week;
    week.lucky_id_number = 12345;
    bench.state.apply_changes(week);
    PartySummary party = *party_of({1, 2});
    party.members[0].id_number = 2345;
    party.members[1].id_number = 55345;
    party.stored = {{9345, 3}, {45, 4}};
    bench.request.party = std::make_shared<const PartySummary>(party);
    EXPECT_THAT(bench.play("s"), ElementsAre("match_pc")) << "the last of equal prizes";
    EXPECT_EQ(bench.result.script_value, 2);
    // With the storage empty, the party's 2345 is left as the winner. The other member's 12346
    // already differs in the last digit and earns nothing.
    party.stored.clear();
    party.members[1].id_number = 12346;
    bench.request.party = std::make_shared<const PartySummary>(party);
    EXPECT_THAT(bench.play("s"), ElementsAre("match_party"));

    ScriptBench friday = bench_for(84);
    // The first draw becomes the low byte and the second the high byte: 0x34 and 0x12 make 0x1234.
    ScriptedRandom chance{0x34, 0x12};
    friday.random = &chance;
    friday.request.clock = ScriptClock{.day = 5, .cur_day = 7};
    friday.play("s");
    EXPECT_EQ(friday.state.values().lucky_number_days_left, 7);
    EXPECT_EQ(friday.state.values().lucky_id_number, 0x1234);
    // The second play falls on the same day and must keep the number. The count of draws proves
    // it, as a new number would have taken two more.
    friday.play("s");
    EXPECT_EQ(chance.draws(), 2) << "one number a day";
}

// The state already holds a password of 1, and the same routine is asked twice. The value follows
// the latest row picked: row 1 gives 1, and row 0 afterwards gives 0, so neither the stored value
// nor the earlier answer sticks.
TEST(Specials, TheRadiosLastWordWins) {
    ScriptBench bench = bench_for(146);
    const auto answer = [&](int row) {
        bench.choices = {row};
        bench.play("s");
        return bench.result.script_value;
    };
    bench.state.set(&WorldValues::farelles_password, 1);
    EXPECT_EQ(answer(1), 1);
    EXPECT_EQ(answer(0), 0);
}

// A fair party passes in silence with 0. Otherwise each broken rule is named in a fixed order
// between the opening and the closing line, not just the first one found.
TEST(Specials, LetOnlyFairPartiesIntoTheTower) {
    ScriptBench bench = bench_for(124);
    bench.add_words("battle_tower",
                    {"excuse_me", "only_three_may_be_entered", "must_all_be_different_kinds",
                     "must_not_hold_the_same_items", "you_cant_take_an_egg", "return_when_ready"});
    bench.request.party = party_of({1, 2, 3});
    EXPECT_THAT(bench.play("s"), IsEmpty());
    EXPECT_EQ(bench.result.script_value, 0);
    // This party breaks three rules at once: it has four members, species 1 appears twice, and
    // slot 2 is an egg. No items are given to anyone, so the line about equal items must be
    // absent.
    PartySummary party = *party_of({1, 1, 2, 3});
    party.members[2].egg = true;
    bench.request.party = std::make_shared<const PartySummary>(party);
    EXPECT_THAT(bench.play("s"),
                ElementsAre("excuse_me", "only_three_may_be_entered", "must_all_be_different_kinds",
                            "you_cant_take_an_egg", "return_when_ready"));
}

// The result is 0 for a party that may travel, 1 for a new species, 2 for a new move and 3 for a
// letter. When several apply, the species outranks the letter and the letter outranks the move;
// the last case has all three and gives 1.
TEST(Specials, TravelToTheFirstGenerationNeedsAnOldParty) {
    constexpr int LETTER = 158;
    struct Case {
        const char* what;
        std::vector<int> species;
        int second_knows, expected;
        // It has a default and stands last so that cases without an item can leave it out.
        int second_holds = 0;
    };
    const Case cases[] = {{"all old", {1, 2}, 33, 0},
                          {"a new move", {1, 2}, 166, 2},
                          {"a letter counts before it", {1, 2}, 166, 3, LETTER},
                          {"a new species counts first", {1, 2, 3, 160}, 166, 1, LETTER}};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        ScriptBench bench = bench_for(11);
        PartySummary party;
        for (const int species : c.species) {
            party.members.push_back({.species = species});
        }
        // The second member carries the move and the item, so every case needs at least two
        // species.
        party.members[1].moves = {c.second_knows};
        party.members[1].held_item = c.second_holds;
        // An item counts as a letter because the cartridge lists it as mail, so the list must be
        // there before the script plays.
        bench.cartridge.manifest("mail_items", List{LETTER});
        bench.request.party = std::make_shared<const PartySummary>(party);
        bench.play("s");
        EXPECT_EQ(bench.result.script_value, c.expected);
    }
}

// The creature is known by its species and trainer number, both taken here from the gift that the
// lending script asked for. The results are 0 for a wrong creature, 1 for no choice, 2 for taken
// back, 3 for one that stays and 4 for a refusal.
TEST(Specials, GiveTheLentCreatureBack) {
    ScriptBench lend = bench_for(75), back = bench_for(76);
    lend.play("s");
    const auto* gift = lend.asked.at(0).as<requests::Gift>();
    ASSERT_TRUE(gift);
    PartyChoice choice{.party_index = 2,
                       .species = gift->mirelk,
                       .ot_id = *gift->ot_id,
                       .original_trainer = "OTHER", // as another cartridge calls him
                       .happiness = 149,
                       .party_fainted = {true, false, false}};
    // The choice is captured by reference, so the changes made between the calls below reach the
    // next play.
    const auto value = [&] {
        back.answers["party_selection_requested"].choice = choice;
        back.play("s");
        return back.result.script_value;
    };
    // Slot 2 is handed over while slot 1 can still fight. A happiness of 149 is the highest shown
    // to let it go, and at 150 it stays.
    EXPECT_EQ(value(), 2);
    EXPECT_EQ(back.last<events::PartyMemberRemoved>()->slot, 2);
    choice.happiness = 150;
    EXPECT_EQ(value(), 3) << "it stays";
    choice.happiness = 149;
    // Now slots 0 and 1 have both fainted, so giving up slot 2 would leave nobody to fight. The
    // refusal must not remove anyone.
    choice.party_fainted = {true, true, false};
    EXPECT_EQ(value(), 4) << "nobody else can fight";
    EXPECT_FALSE(back.last<events::PartyMemberRemoved>());
    choice.party_fainted = {true, false, true};
    choice.fainted = true;
    EXPECT_EQ(value(), 4) << "it is not taken back like that";
    // It is still fainted, yet the result is 0 and not 4: whether it is the right creature is
    // checked before its condition.
    choice.ot_id = 1;
    EXPECT_EQ(value(), 0);
    choice.party_index = -1;
    EXPECT_EQ(value(), 1);
}

// The creature has to be marked as caught before its page is requested. The request is made to
// fail here, which drops later changes, so the mark can only be found if it was stored beforehand.
TEST(Specials, APrizesPageKnowsThatItIsThePlayers) {
    ScriptBench bench = bench_for(57, 25);
    bench.answers[std::string(requests::VelldexEntry::NAME)] =
        RuntimeAnswer::failure("looked_at"); // what follows is never kept
    bench.play("s");
    EXPECT_TRUE(bench.state.has_caught_species(25));
}

// The first two routines hand the work to the host, and the request must carry the right details,
// such as the moveset number 1 taken from the script value. With a value of 2 nothing is
// requested.
TEST(Specials, AskForWhatOnlyTheGameCanDo) {
    ScriptBench diploma = bench_for(108), good = bench_for(148, 1), none = bench_for(148, 2);
    diploma.play("s");
    EXPECT_TRUE(diploma.asked.at(0).as<requests::Diploma>()->printing);
    good.play("s");
    EXPECT_EQ(good.asked.at(0).as<requests::SerpeltMoveset>()->moveset, 1);
    EXPECT_THAT(none.play("s"), IsEmpty()) << "for poor answers it knows what it knows";
}

// All three routines start with 7 and get the same reply of 0 from the host. Only 32 may pass that
// reply on; for 30 and 31 the script must still find its 7.
TEST(Specials, OnlyTheManOutsideTellsTheScriptAnything) {
    for (const auto& [special, value] : {std::pair{30, 7}, {31, 7}, {32, 0}}) {
        ScriptBench bench = bench_for(special, 7);
        bench.answers[std::string(requests::DayCare::NAME)].script_value = 0;
        bench.play("s");
        EXPECT_EQ(bench.result.script_value, value) << special;
    }
}

// No choice is prepared for the party screen, so the visit ends without a photo. What matters is
// that the question is shown before the request, not after it.
TEST(Specials, ThePhotographerAsksBeforeThePartyOpens) {
    ScriptBench bench = bench_for(104);
    bench.add_words("photo_studio", {"which_mon", "hold_still", "no_photo", "egg"});
    EXPECT_THAT(bench.play("s"),
                ElementsAre("which_mon", "[party_selection_requested]", "no_photo"));
}

TEST(Specials, ACallerNamesTheRareCreatureThatHeHasSeen) {
    constexpr int COMMON = 16, RARE = 25;
    constexpr MapId ROUTE{1, 1};
    ScriptBench bench = bench_for(91);
    // The common species fills the first four places and the rare one only the fifth. Caller 0 is
    // the first contact in the list, whose map is this route, so that is where his creature comes
    // from.
    add_grass(bench.cartridge, ROUTE,
              {{5, COMMON}, {5, COMMON}, {5, COMMON}, {5, COMMON}, {5, RARE}});
    bench.cartridge.section(
        RomCache::WORLD_PHONE,
        Record{{"contacts", List{Record{{"map_group", 1}, {"map_number", 1}}}}});
    bench.request.phone = PhoneCall{.caller_id = 0};
    bench.cartridge.species(RARE, {{"name", "FLURR"}});
    EXPECT_THAT(bench.play("s"), ElementsAre("I've just seen something rare: a wild FLURR!"));
    // Once the species has been seen, the caller has no news and stays silent.
    bench.state.change([](WorldValues& values) { return values.seen_species.set(RARE), true; });
    EXPECT_THAT(bench.play("s"), ElementsAre()) << "that is nothing new";
}

// Both routines write their name into the same buffer. Each line must therefore be said before the
// next routine runs, or the first name would be lost.
TEST(Specials, ACallerSpeaksOfWhomHeKnows) {
    ScriptBench bench(R"(
script finn
    loadvar 23 5
    special 92
    say
        A wild <BUFFER_1>!
    special 93
    say
        Or my <BUFFER_1>?
    end
)");
    bench.cartridge = TestGameBuilder::on_country();
    // The clock and the two draws are fixed so that the names picked from the country's own data
    // stay the same on each run.
    bench.request.clock = ScriptClock{.day = 3, .hour = 12};
    ScriptedRandom chance{1, 1};
    bench.random = &chance;
    EXPECT_THAT(bench.play("finn"), ElementsAre("A wild NETTLEBUG!", "Or my MINNOWT?"));
}

/// Which the clerk of the tower asks for by number; whatever has no answer leaves the value alone.
TEST(Specials, TheTowerRemembersHowFarOneIs) {
    constexpr int FIRST_REWARD = 26, LUCKY_PUNCH = 30, FULL_PACK = 18;
    // The values are the numbers that the script passes, so the gaps matter: after 7 comes
    // FIND_GROUP as 8, and LEVEL at 24 leads up to CHOOSE at 30.
    enum Action {
        TOLD,
        TELL,
        STATE,
        LEAVE,
        GIVE_UP,
        KEEP_GROUP = 7,
        FIND_GROUP,
        LEVEL = 24,
        UBERS,
        FORGET,
        GIVE,
        WIN,
        TAKE,
        CHOOSE
    };
    std::string scripts;
    // One script is written for each number from 0 to 30, including those without a name here, so
    // that ask() can find its script by number alone.
    for (int action = TOLD; action <= CHOOSE; ++action) {
        const std::string number = std::to_string(action);
        scripts += "script s" + number + "\n setval " + number + "\n special 134\n end\n";
    }
    ScriptBench bench(scripts);
    for (int item = 1; item <= 60; ++item) {
        bench.cartridge.item(item, {{"pocket", 1}});
    }
    const auto ask = [&bench](int action) {
        bench.play("s" + std::to_string(action));
        return bench.result.script_value;
    };
    EXPECT_EQ(ask(TOLD), 0);
    // TELL has no answer of its own, so the value remains the action's number, 1. Its effect only
    // shows in the next TOLD.
    EXPECT_EQ(ask(TELL), TELL);
    EXPECT_GT(ask(TOLD), 0) << "nobody is told twice";
    // The actions themselves return their own number unchanged; what they did is read back through
    // STATE.
    for (const auto& [action, state] : {std::pair{LEAVE, 1}, {GIVE_UP, 0}, {WIN, 3}, {TAKE, 4}}) {
        EXPECT_EQ(ask(action), action);
        EXPECT_EQ(ask(STATE), state);
    }

    Gen2BattleTower& tower = bench.state.battle_tower();
    // KEEP_GROUP stores a copy. Changing the chosen group to 1 afterwards must not touch it, so
    // FIND_GROUP still answers 6.
    tower.chosen_group = 6;
    ask(KEEP_GROUP);
    tower.chosen_group = 1;
    EXPECT_EQ(ask(FIND_GROUP), 6);
    struct Case {
        int species, level, tops, too_good;
    };
    // Level 60 passes and 61 is too high, which LEVEL reports as 60. Species 249 passes LEVEL at
    // 60 but is held back by UBERS, so the two checks are independent.
    for (const Case& c : {Case{1, 60, 0, 0}, Case{1, 61, 60, 0}, Case{249, 60, 0, 60}}) {
        PartySummary party = *party_of({1, c.species});
        party.members[1].level = c.level;
        bench.request.party = std::make_shared<const PartySummary>(party);
        EXPECT_EQ(ask(LEVEL), c.tops) << c.species << " " << c.level;
        EXPECT_EQ(ask(UBERS), c.too_good) << c.species << " " << c.level;
    }

    ask(CHOOSE);
    // Copied, because tower refers to the live state that later plays may change.
    const int reward = tower.reward;
    EXPECT_GE(reward, FIRST_REWARD);
    EXPECT_NE(reward, LUCKY_PUNCH);
    EXPECT_EQ(ask(GIVE), reward);
    ChangeSet pack;
    // Twenty other items, 41 to 60, fill the pocket, so there is no place for the reward.
    for (int item = 41; item <= 60; ++item) {
        pack.items.set(item, 1);
    }
    bench.state.apply_changes(pack);
    EXPECT_EQ(ask(GIVE), FULL_PACK);
    // Item 60 makes way for the reward, so the pocket still holds twenty kinds and only the
    // reward's own stack can grow. The prize is five pieces: 94 and 5 make 99, which fits, but 95
    // and 5 make 100, which does not.
    pack.items.set(60, 0);
    pack.items.set(reward, 94);
    bench.state.apply_changes(pack);
    EXPECT_EQ(ask(GIVE), reward) << "five more lie well on the others";
    pack.items.set(reward, 95);
    bench.state.apply_changes(pack);
    EXPECT_EQ(ask(GIVE), FULL_PACK);
}

// The script battles and then reads the count from memory. The second play on the same state must
// give 2, so the count is kept between scripts and not started afresh.
TEST(Specials, TheTowerCountsWhoWasBeaten) {
    ScriptBench bench("script s\n setval 2\n special 122\n special 119\n readmem 53092\n end\n");
    bench.cartridge = TestGameBuilder::on_country();
    for (const int beaten : {1, 2}) {
        EXPECT_THAT(bench.play("s"), ElementsAre("[battle_requested]"));
        EXPECT_EQ(bench.result.script_value, beaten);
    }
}

TEST(Specials, TheSeerLooksBack) {
    ScriptBench bench = bench_for(145);
    bench.add_words("vell_seer",
                    {"see_all", "do_nothing", "egg", "cant_tell_a_thing", "no_location",
                     "name_location", "trade", "time_level", "more_care", "impressed"});
    // Only the high byte of the trainer number tells whose creature it is. 0x01FF shares 0x01 with
    // the player and passes as his own, while 0x0202 shares only the low byte and counts as
    // traded.
    bench.request.player_id = 0x0102;
    PartyChoice hatched{.party_index = 0,
                        .species = 1,
                        .ot_id = 0x01FF,
                        .level = 5,
                        .caught_level = 1,
                        .caught_location = 4};
    // All start as copies of the hatched one, so each differs only in what is set below. Growth is
    // measured from the level when caught: 5 less 1 earns "more_care", and 95 less 1 earns
    // "impressed".
    PartyChoice traded = hatched, gift = hatched, event = hatched, unknown = hatched;
    traded.ot_id = 0x0202;
    traded.level = 95;
    // Two places are special: 126 ends the reading at once, while 127 only replaces the place and
    // time, and the remark about growth still follows.
    gift.caught_location = 126;
    event.caught_location = 127;
    unknown.caught_level = unknown.caught_location = 0;
    struct Case {
        const char* what;
        PartyChoice choice;
        std::vector<std::string> told;
    };
    const Case cases[] = {
        {"nobody", {}, {"do_nothing"}},
        {"hatched", hatched, {"name_location", "time_level", "more_care"}},
        {"traded and grown", traded, {"trade", "time_level", "impressed"}},
        {"a gift", gift, {"cant_tell_a_thing"}},
        {"from an event", event, {"no_location", "more_care"}},
        {"an egg", {.party_index = 0, .species = PartySummary::SPECIES_EGG}, {"egg"}},
        {"nothing known", unknown, {"cant_tell_a_thing"}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        bench.answers["party_selection_requested"].choice = c.choice;
        std::vector<std::string> seen = bench.play("s");
        // The first two entries come before the choice has any effect and are dropped, so that the
        // cases list only what depends on it. This needs play() to return at least two.
        seen.erase(seen.begin(), seen.begin() + 2);
        EXPECT_EQ(seen, c.told);
    }
}

// The angler's 211 is stored as the fishing swarm. The liar's 25 is not, and 211 remains, but his
// script runs on and sets its event. The hiker's swarm on land then clears the fish.
TEST(Specials, FishSwarmBesideTheCreaturesOnLand) {
    ScriptBench bench(R"(
script hiker
    swarm 0 3/4
    end
script angler
    setval 211
    special 72
    end
script liar
    setval 25
    special 72
    setevent 5
    end
)");
    for (const char* script : {"angler", "liar"}) {
        bench.play(script);
        EXPECT_EQ(bench.state.values().fishing_swarm_species, 211);
    }
    bench.play("hiker");
    EXPECT_EQ(bench.state.values().fishing_swarm_species, 0) << "one swarm ends the other";
    EXPECT_EQ(bench.state.values().swarm_maps[0], (MapId{3, 4}));
    EXPECT_TRUE(bench.state.is_event_flag_active(5));
}

// With 99 berries there is no room, and the gift must stay waiting instead of being lost. With 98
// it fits, brings the stack to 99, and is cleared so that it cannot be collected twice.
TEST(Specials, KeepAMysteryGiftThatThePackRefuses) {
    ScriptBench bench = bench_for(18);
    bench.cartridge.item(7, {{"name", "BERRY"}, {"pocket", 1}});
    bench.state.mystery_gift.item = 7;
    ChangeSet pack;
    pack.items.set(7, 99);
    bench.state.apply_changes(pack);
    EXPECT_THAT(bench.play("s"), IsEmpty());
    EXPECT_EQ(bench.state.mystery_gift.item, 7);
    pack.items.set(7, 98);
    bench.state.apply_changes(pack);
    EXPECT_THAT(bench.play("s"), ElementsAre("ANNA received BERRY!"));
    EXPECT_EQ(bench.state.mystery_gift.item, 0);
    EXPECT_EQ(bench.state.item_quantity(7), 99);
}

TEST(Specials, APosterShowsACreatureOfItsCountry) {
    constexpr int POSTER = 17, SHOWN = 9;
    ScriptBench bench("script s\n describedecoration 0\n");
    // Seventeen blank rows come first so that the poster's row lands at index 17, the number
    // placed in the room below. Its name field holds the species whose name the text shows.
    List rows(POSTER);
    rows.push_back(Record{{"type", 4}, {"name", SHOWN}});
    bench.cartridge.manifest("decorations", Record{{"attributes", rows}})
        .species(SHOWN, {{"name", "OTTER"}});
    bench.state.change([](WorldValues& values) {
        values.maptile_decorations.placed[Decorations::slot_of("poster")] = POSTER;
        return true;
    });
    EXPECT_THAT(bench.play("s"), ElementsAre("It's a poster of a cute OTTER."));
}

TEST(Specials, AskForTheDayUntilItIsRight) {
    ScriptBench bench = bench_for(37);
    bench.request.clock = ScriptClock{.day = 0, .hour = 9, .minute = 30};
    // The rows answer in turn: Tuesday, no, Wednesday, yes. Declining leads back to the list of
    // days, and only the confirmed day is taken over; the hour remains 9.
    bench.choices = {2, 1, 3, 0};
    const std::string DAYS = "?  SUNDAY/ MONDAY/ TUESDAY/WEDNESDAY/THURSDAY/ FRIDAY/SATURDAY";
    EXPECT_THAT(bench.play("s"), ElementsAre(DAYS, " TUESDAY, is it?", "? yes/no", DAYS,
                                             "WEDNESDAY, is it?", "? yes/no"));
    ASSERT_TRUE(bench.result.clock);
    EXPECT_EQ(bench.result.clock->day, 3);
    EXPECT_EQ(bench.result.clock->hour, 9);

    constexpr int DAY = 11;
    // The day is read back within the same script, so the new clock must apply at once and not
    // only when the script ends.
    ScriptBench talk("script s\n special 37\n readvar " + std::to_string(DAY) + "\n end\n");
    talk.choices = {3, 0};
    talk.play("s");
    EXPECT_EQ(talk.result.script_value, 3) << "the script knows it at once";
}

// A failed script normally loses its changes. These routines store what was done before them,
// since the player has already seen it, so event 3 survives while event 4, set afterwards, does
// not.
TEST(Specials, ASaveAndACounterKnowWhatTheirScriptHasDoneBefore) {
    constexpr int SAVE = 4, BALL_MAKER = 86, PRIZES = 147;
    for (const int special : {SAVE, BALL_MAKER, PRIZES}) {
        SCOPED_TRACE(special);
        ScriptBench bench("script s\n setevent 3\n special " + std::to_string(special) +
                          "\n setevent 4\n special 9999\n end\n");
        if (special != SAVE) {
            // Every known request is made to fail, so the test need not know which one the counter
            // sends. The save gets no such answers; there the script goes on until special 9999
            // breaks it off.
            for (const RequestForm& form : request_forms()) {
                bench.answers[std::string(form.kind)] = RuntimeAnswer::failure("closed");
            }
        }
        bench.play("s");
        EXPECT_TRUE(bench.state.is_event_flag_active(3)) << "they have seen it: it stays";
        EXPECT_FALSE(bench.state.is_event_flag_active(4));
    }
}

// No answer is prepared for the puzzle. The script value is 2 before the call and would count as
// solved if left alone, so the routine has to put 0 there for iffalse to branch.
TEST(Specials, APuzzleThatDidNotOpenIsUnsolved) {
    ScriptBench bench(
        "script s\n setval 2\n special 41\n iffalse left\n setevent 3\n end\n"
        "script left\n end\n");
    bench.play("s");
    EXPECT_FALSE(bench.state.is_event_flag_active(3)) << "the wall stays closed";
}

// Unlike a save, the reset also discards what the script did before it: event 3 is gone although
// it was set first. The script does not go on to event 4 either.
TEST(Specials, ResetDropsEverything) {
    ScriptBench bench("script s\n setevent 3\n special 126\n setevent 4\n end\n");
    EXPECT_THAT(bench.play("s"), IsEmpty());
    EXPECT_TRUE(bench.last<events::SoftReset>());
    EXPECT_FALSE(bench.state.is_event_flag_active(3));
    EXPECT_FALSE(bench.state.is_event_flag_active(4));
}

} // namespace
} // namespace tavrel
