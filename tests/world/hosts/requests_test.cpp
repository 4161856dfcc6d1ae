/*
 * Drives the completion of the requests that a script leaves with the world. A test puts a request
 * with ask, calls complete_request on the host, and then compares the places that have to agree:
 * party and boxes in the save, the flags and values of the world state, and the answers that
 * reached the script. Setting script_fails makes the script refuse its answer, which shows what is
 * taken back and what stays. The fixture keeps a request after it was completed, so a second
 * complete_request without a new ask serves the same one again. The last test looks at the
 * summaries of a save instead.
 */
#include "game/world/hosts/requests_host.h"

#include "game/world/hosts/save_summary.h"
#include "game/world/state/engine_flags.h"
#include "tests/world/hosts/host_fixture.h"

namespace tavrel {
namespace {

using Requests = HostFixture;
using requests::Gift;

// The party begins with two members and slots count from zero, so the newcomer is party[2] and the
// answer names slot 2. Script value 0 means a place in the party; the test with the full party
// gets 1 for the box and 2 for a refusal.
TEST_F(Requests, AGiftJoinsThePartyAndTheScriptHearsOfIt) {
    ask(Gift{.mirelk = OTTER, .level = 5, .item = BERRY});
    const PartyAnswer done = complete_request(host, {}, {.nickname = "RIVER"});
    ASSERT_TRUE(done) << done.reason;
    ASSERT_EQ(save.party.size(), 3u);
    EXPECT_EQ(save.party[2].nickname, "RIVER");
    EXPECT_EQ(save.party[2].item, BERRY);
    ASSERT_EQ(answers.size(), 1u);
    EXPECT_EQ(answers[0].script_value, 0);
    EXPECT_EQ(answers[0].party_slot, 2) << "a letter may follow it there";
    EXPECT_TRUE(state.has_caught_species(OTTER));
    EXPECT_EQ(verdict(), "");
}

// An unknown item does not cost the player the creature: it joins all the same, and the item it
// holds becomes 0 instead of 300.
TEST_F(Requests, AGiftLeavesOutWhatTheGameDoesNotKnow) {
    ask(Gift{.mirelk = OTTER, .level = 5, .item = 300});
    ASSERT_TRUE(complete_request(host));
    EXPECT_EQ(save.party.at(2).item, 0);
}

TEST_F(Requests, AGiftIsHadEvenIfTheSaveIsRefusedAlready) {
    save.party[0].item = 200; // no save may hold that
    ask(Gift{.mirelk = OTTER, .level = 5});
    // One result means that the script was answered, although party[0] holds an item that keeps
    // the save from being accepted.
    EXPECT_EQ(complete_request(host).results.size(), 1u) << "the script goes on";
    EXPECT_EQ(save.party.size(), 3u);
    EXPECT_TRUE(state.has_caught_species(OTTER));

    // The same gift once more, with no new ask. This time the script refuses, so the party stays
    // at three and does not grow to four.
    script_fails = true;
    EXPECT_FALSE(complete_request(host));
    EXPECT_EQ(save.party.size(), 3u);
}

TEST_F(Requests, AGiftThatTheScriptRefusesIsTakenBackEntirely) {
    script_fails = true;
    ask(Gift{.mirelk = OTTER, .level = 5});
    EXPECT_EQ(complete_request(host).reason, "runtime_request_failed");
    EXPECT_EQ(save.party.size(), 2u);
    // The party's size alone would not show a complete return: the gift also marks its species as
    // caught, and that mark has to go with it.
    EXPECT_FALSE(state.has_caught_species(OTTER));
}

TEST_F(Requests, AFullPartySendsAGiftIntoTheBoxButRefusesAnEgg) {
    while (save.party.size() < Gen2SaveData::MAX_PARTY) {
        save.party.push_back(mon(OTTER, 3));
    }
    // An egg cannot go to the box. Two kinds of success part here: the request is served, so the
    // answer itself is true, while change.accepted is false and the script hears 2.
    ask(Gift{.kind = Gift::Kind::EGG, .mirelk = OTTER, .level = 5});
    const PartyAnswer refused = complete_request(host);
    EXPECT_TRUE(refused);
    EXPECT_FALSE(refused.change.accepted);
    EXPECT_EQ(answers.back().script_value, 2);

    ask(Gift{.mirelk = HERON, .level = 5});
    ASSERT_TRUE(complete_request(host));
    EXPECT_EQ(answers.back().script_value, 1);
    EXPECT_FALSE(answers.back().party_slot);
    ASSERT_EQ(save.boxes[save.current_box].occupied_count(), 1);
    EXPECT_EQ(save.boxes[save.current_box].at(0)->dvs, 0x3378);
}

// The contest's creature waits in the world values until the script has taken its answer. The
// first call fails and must leave HERON there, or the catch would be lost; the second moves it to
// the end of the party and sets the species to 0.
TEST_F(Requests, AFailedScriptKeepsTheContestsCatch) {
    state.set(&WorldValues::contest_mon,
              ContestMon{.species = HERON, .level = 14, .moves = {BITE}, .pp = {25}, .hp = 10});
    ask(requests::ContestMon{});
    script_fails = true;
    EXPECT_FALSE(complete_request(host));
    EXPECT_EQ(state.values().contest_mon.species, HERON);

    script_fails = false;
    ASSERT_TRUE(complete_request(host));
    EXPECT_EQ(save.party.back().species, HERON);
    EXPECT_EQ(state.values().contest_mon.species, 0);
}

TEST_F(Requests, ARestHealsEverybodyButEggs) {
    save.party[0].hp = 1;
    save.party[1].is_egg = true;
    save.party[1].hp = 0;
    ask(requests::PartyHeal{});
    const PartyAnswer done = complete_request(host);
    ASSERT_TRUE(done) << done.reason;
    // One of the two members is healed; the egg is not counted and keeps its 0 hp.
    EXPECT_EQ(done.healed_members, 1);
    EXPECT_EQ(save.party[0].hp, max_hp(save.party[0], *game));
    EXPECT_EQ(save.party[1].hp, 0);

    save.party[0].hp = 1;
    save.party[0].item = 200; // no save may hold that
    complete_request(host);
    EXPECT_EQ(save.party[0].hp, max_hp(save.party[0], *game));
    EXPECT_EQ(answers.size(), 2u) << "the script goes on";
}

TEST_F(Requests, EachKindIsAnsweredInItsOwnWay) {
    // Has to stand before the first ask, while there is nothing to complete.
    EXPECT_EQ(complete_request(host).reason, "runtime_request_not_pending");

    // A battle's answer reaches the script as it is, even a failed one.
    ask(requests::Battle{});
    EXPECT_TRUE(complete_request(host, RuntimeAnswer::failure("lost")));
    EXPECT_FALSE(answers.back().ok);

    // So does the choice of a member.
    ask(requests::PartySelection{});
    RuntimeAnswer chosen;
    chosen.choice = choice_of(*game, save, 1);
    EXPECT_TRUE(complete_request(host, chosen));
    EXPECT_EQ(answers.back().choice->party_index, 1);

    // A page that was left counts as served.
    ask(requests::Pc{});
    // A failure goes in and ok comes out, unlike the battle above, whose failure reaches the
    // script. The script value 0 is passed on.
    RuntimeAnswer left = RuntimeAnswer::failure("left");
    left.script_value = 0;
    EXPECT_TRUE(complete_request(host, left));
    EXPECT_TRUE(answers.back().ok);
    EXPECT_EQ(answers.back().script_value, 0);

    // Without its texts a page cannot open, and the script goes on waiting.
    const auto before = answers.size();
    ask(requests::NameRater{});
    EXPECT_EQ(complete_request(host).reason, "name_rater_text_unavailable");
    EXPECT_EQ(answers.size(), before);

    // No name comes with the completion, so the script gets the one that the request carries.
    ask(requests::RivalName{"CORRITH"});
    EXPECT_TRUE(complete_request(host));
    EXPECT_EQ(answers.back().name, "CORRITH");
}

/// Among creatures that a cartridge's elder has a word with.
struct Dragons : HostFixture {
    static constexpr int SERPELT = 147, FASTEST = 245;

    Dragons() : HostFixture(rows().build()) {}
    // Static, because it runs to build the argument of HostFixture's constructor, before the
    // fixture and its members exist.
    static TestGameBuilder rows() {
        TestGameBuilder rows = host_rows("quenloe");
        for (const int move : {35, 43, 86, 239, FASTEST}) {
            rows.move(move, {{"pp", 5}});
        }
        return rows.species(SERPELT, {{"name", "SERPELT"}});
    }
};

TEST_F(Dragons, TheOneThatWasGivenLearnsAMoveForGoodAnswers) {
    // Both members are SERPELT, and the later one must be chosen. Both rounds use the same party,
    // so moveset 1 goes first: after moveset 0 the fourth move would already be FASTEST.
    for (const int moveset : {1, 0}) {
        save.party[0].species = save.party[1].species = SERPELT;
        ask(requests::SerpeltMoveset{moveset});
        const PartyAnswer done = complete_request(host);
        ASSERT_TRUE(done) << done.reason;
        EXPECT_EQ(save.party[1].moves[3] == FASTEST, moveset == 0);
        EXPECT_EQ(save.party[0].moves[0], BITE) << "the other one was there before";
    }
}

TEST_F(Requests, WhoHasSoldHisBargainsTodaySellsNothing) {
    state.set_engine_flag(ENGINE_MERCADON_UNDERGROUND_MERCHANT_CLOSED);
    ask(requests::Mart{Gen2WorldMart::BARGAIN});
    EXPECT_TRUE(complete_request(host));
    ASSERT_EQ(answers.size(), 1u);
    EXPECT_TRUE(answers[0].ok);
    EXPECT_EQ(answers[0].script_value, 0);
}

TEST_F(Requests, NutsGoToTheBallMakerWithTheScript) {
    // Of 7 nuts, 8 cannot be given: that is refused with a reason and the request stays open. Then
    // 5 go and 2 are left, in the running world as well as in the saved state.
    put(NUT, 7);
    ask(requests::NutrelleSelection{});
    RuntimeAnswer answer;
    answer.item = NUT;
    answer.quantity = 8;
    EXPECT_EQ(complete_request(host, answer).reason, "invalid_nutrelle_quantity");
    answer.quantity = 5;
    ASSERT_TRUE(complete_request(host, answer));
    EXPECT_EQ(state.item_quantity(NUT), 2);
    EXPECT_EQ(saved_state().item_quantity(NUT), 2);
    EXPECT_EQ(answers.back().quantity, 5);
}

TEST_F(Requests, TheSummaryTellsScriptsOfPartyAndBoxes) {
    save.player_id = 77;
    save.party[0].ot_id = 77;
    save.party[0].original_trainer = "MIRA";
    save.party[1].hp = 0;
    // Box 12 is the current one, so its egg comes first in stored, before the creature in box 10.
    // The egg is listed as SPECIES_EGG, and HERON does not count as owned.
    save.current_box = 12;
    save.boxes[12].put(mon(HERON, 4));
    save.boxes[10].put(mon(OTTER, 4));
    save.boxes[12].at(0)->is_egg = true;

    const PartySummary summary = summary_of(*game, save);
    EXPECT_EQ(summary.count(), 2);
    EXPECT_TRUE(summary.members[1].fainted);
    EXPECT_TRUE(summary.members[0].own_ot);
    EXPECT_EQ(summary.owned_species, std::vector{OTTER});
    ASSERT_EQ(summary.stored.size(), 2u);
    EXPECT_EQ(summary.stored[0].species, PartySummary::SPECIES_EGG);

    // Ten boxes: the current one, then from 0 upwards as far as 8. Box 10 is not among them,
    // though something lies there.
    EXPECT_EQ(lucky_number_boxes(save, false), (std::vector{12, 0, 1, 2, 3, 4, 5, 6, 7, 8}));
    // The party has members 0 and 1; a choice beyond them gives index -1.
    EXPECT_EQ(choice_of(*game, save, 2).party_index, -1);
    save.party[0].is_egg = true;
    EXPECT_EQ(choice_of(*game, save, 0).species_name, "EGG");
}

} // namespace
} // namespace tavrel
