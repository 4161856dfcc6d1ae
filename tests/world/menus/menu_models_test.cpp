/*
 * Checks the models behind the menus without playing whole screens: the rows of the start menu,
 * the quantity and money dials, the list of nutrelles, the options and the save prompt. Most are
 * plain objects that are given steps and asked for their value. The save prompt runs on frames:
 * its text must be reported as printed before an answer counts, and advance_frame() then carries
 * it through waiting, writing and ending. SavedGame drives such a prompt to its end and notes when
 * each thing happened.
 */
#include <gtest/gtest.h>

#include "game/options/options.h"
#include "game/rom/rom_registry.h"
#include "game/save/save_store.h"
#include "game/world/menus/pack/quantity_prompt.h"
#include "game/world/menus/start/option_rows.h"
#include "game/world/menus/start/save_prompt.h"
#include "game/world/menus/start/start_rows.h"
#include "game/world/menus/talks/money_dial.h"
#include "game/world/menus/talks/nutrelle_selection.h"
#include "tests/render/page_cells.h"
#include "tests/world/hosts/host_fixture.h"

namespace tavrel {
namespace {

// Joins the labels in their order, each followed by a space, which is why the expected strings end
// in one.
std::string labels(const Gen2WorldStartMenu::Facts& facts) {
    std::string all;
    for (const auto& row : Gen2WorldStartMenu::rows(facts)) {
        all += row.label + " ";
    }
    return all;
}

TEST(StartRows, ListWhatThePlayerCanDo) {
    // With no facts given, the rows for the dex, the party and the gear are missing, and an empty
    // name is shown as PLAYER.
    EXPECT_EQ(labels({}), "PACK PLAYER SAVE OPTION EXIT HOME ");
    EXPECT_EQ(labels({.party_count = 1,
                      .velldex = true,
                      .vellgear = true,
                      .player_name = "KIT",
                      .field_moves = true}),
              "#DEX #MON PACK <VELL>GEAR KIT SAVE OPTION MOVES EXIT HOME ");
    // In the contest QUIT stands in place of SAVE, and the pack is not offered.
    EXPECT_EQ(labels({.bug_contest = true, .cable = true}), "PLAYER QUIT OPTION EXIT ");
    EXPECT_EQ(labels({.link_room = true}), "PLAYER OPTION EXIT HOME ");
    // The other wording says ITEM for PACK. The party is listed although it is empty, and with the
    // cable in, RESET takes the place of SAVE.
    EXPECT_EQ(labels({.word = &Gen2WorldStartMenu::StartRow::first_word,
                      .lists_empty_party = true,
                      .cable = true}),
              "#MON ITEM PLAYER RESET OPTION EXIT HOME ");
}

TEST(QuantityPrompt, WrapsByOneAndStopsByTen) {
    using Answer = Gen2WorldQuantityPrompt::Answer;
    // Takes the dial by value, so each line below starts again from one and leaves the shared dial
    // as it was. No arrow may settle the answer.
    const auto after = [](Gen2WorldQuantityPrompt dial, std::initializer_list<Button> presses) {
        for (const Button button : presses) {
            EXPECT_EQ(dial.press(button), Answer::PENDING);
        }
        return dial.value();
    };
    const Gen2WorldQuantityPrompt fifteen(15);
    EXPECT_EQ(after(fifteen, {Button::DOWN}), 15);
    EXPECT_EQ(after(fifteen, {Button::DOWN, Button::UP}), 1);
    EXPECT_EQ(after(fifteen, {Button::RIGHT}), 11);
    // From 1 to 11, then held at 15 because 21 is too many, then back by ten to 5.
    EXPECT_EQ(after(fifteen, {Button::RIGHT, Button::RIGHT, Button::LEFT}), 5);
    EXPECT_EQ(after(fifteen, {Button::LEFT}), 1);
    // A maximum below one counts as one, so the dial has a single value and both arrows stay on
    // it.
    EXPECT_EQ(after(Gen2WorldQuantityPrompt(-3), {Button::UP, Button::DOWN}), 1);
    // The second argument turns the steps of ten off, so RIGHT leaves it at one.
    EXPECT_EQ(after(Gen2WorldQuantityPrompt(15, false), {Button::RIGHT}), 1);
}

TEST(MoneyDial, CarriesOver) {
    Gen2WorldMoneyDial dial;
    // The cursor begins on the last digit, and the amount does not go below zero.
    dial.turn(-1);
    EXPECT_EQ(dial.value(), 0);
    dial.turn(3);
    // One digit to the left a turn is worth ten: 3 + 10 = 13.
    dial.move(-1);
    dial.turn(1);
    EXPECT_EQ(dial.amount_string(), "¥000013");
    // The cursor stops at the first digit and does not go round.
    dial.move(-9);
    EXPECT_EQ(dial.cursor(), 0);
    dial.turn(9);
    // Nine turns of the first digit give 900013. One more would need a seventh digit, so the
    // amount stops at the maximum.
    dial.turn(1);
    EXPECT_EQ(dial.value(), Gen2WorldMoneyDial::MAXIMUM);
}

using Nutrelles = HostFixture;

TEST_F(Nutrelles, AreTakenFromAList) {
    put(NUT, 120);
    Gen2WorldNutrelle selection(*game, state);
    ASSERT_EQ(selection.entries().size(), 1u);
    // The bag holds 120, but an entry offers no more than 99.
    EXPECT_EQ(selection.entries()[0].quantity, 99);
    selection.choose();
    EXPECT_EQ(selection.phase(), Gen2WorldNutrelle::Phase::SELECT_QUANTITY);
    // A quantity of zero takes nothing and goes back to the list; leaving from there yields item
    // 0, for none.
    selection.choose_quantity(0);
    EXPECT_EQ(selection.phase(), Gen2WorldNutrelle::Phase::SELECT_NUTRELLE);
    selection.leave();
    EXPECT_EQ(selection.item(), 0);
}

TEST(OptionsMenu, ChangesTheSettingsAsItsEditionDoes) {
    using Layout = Gen2WorldOptionsMenu::Layout;
    Gen2Options options;
    options.text_speed = 2;
    Gen2WorldOptionsMenu rows(options, Layout::QUENLOE);
    EXPECT_TRUE(rows.adjust(1));
    EXPECT_EQ(options.text_speed, 0); // round again
    rows.move(1);
    EXPECT_TRUE(rows.adjust(-1));
    EXPECT_FALSE(options.battle_scene);
    // Up from the second row to the first, then round to CANCEL at the end, where there is nothing
    // to adjust.
    rows.move(-1);
    rows.move(-1);
    EXPECT_TRUE(rows.on_cancel());
    EXPECT_FALSE(rows.adjust(1));

    Gen2WorldOptionsMenu first(options, Layout::GEN1);
    // The speed is 0 by now. In this layout a step below it is refused, where the one above went
    // round from 2 to 0.
    EXPECT_FALSE(first.adjust(-1)); // no further than FAST
    EXPECT_TRUE(first.adjust(1));
    first.move(-1);
    const TestGame game = PageGame().build();
    const auto page = Gen2StartMenuPage::from_data(*game, 0);
    ASSERT_TRUE(page);
    constexpr int CURSOR = 237;
    // Entries 0 to 236 are black and only 237 is white, so a white pixel beside CANCEL shows that
    // the cursor was drawn there.
    page->palette.assign(CURSOR, BLACK);
    page->palette.push_back(WHITE);
    constexpr Point BESIDE_CANCEL{1 * 8, 16 * 8};
    EXPECT_EQ(first.layer(*page).picture->at(BESIDE_CANCEL.x, BESIDE_CANCEL.y), pixel_of(WHITE));

    Gen2WorldOptionsMenu third(options, Layout::OSTRIN);
    // Three rows down from the first lies the earphone setting.
    for (int row = 0; row < 3; ++row) {
        third.move(1);
    }
    EXPECT_TRUE(third.adjust(-1));
    EXPECT_EQ(options.earphone, 3);
}

/// Runs a prompt whose player always says yes, and whose texts are printed at once.
struct SavedGame {
    SilentPort sound;
    // The frames are not set back between runs, so a new SavedGame is needed for each prompt that
    // is to be timed.
    int writes = 0, questions = 0, write_frame = 0, frames = 0;
    bool heard = false;

    std::string said; ///< of a failure

    Gen2SavePrompt::Step run(Gen2SavePrompt::Kind kind, bool file_exists, Result result = {}) {
        Gen2SavePrompt prompt(
            kind, "KIT",
            [&] {
                ++writes;
                // Noted before the frame is counted: a write during the first frame would be at 0.
                write_frame = frames;
                return result;
            },
            file_exists);
        // The limit keeps a prompt that never finishes from hanging the test.
        while (!prompt.finished() && frames < 1000) {
            prompt.text_printed();
            if (prompt.step() == Gen2SavePrompt::Step::FAILED) {
                said = prompt.text();
                return prompt.step();
            }
            if (prompt.reads_buttons()) {
                ++questions;
                prompt.answer(true);
            }
            // The sound is asked for first, so that it is taken from the prompt on every frame,
            // even when one has been heard already.
            heard = prompt.take_sfx() || heard;
            prompt.advance_frame(sound);
            ++frames;
        }
        return prompt.step();
    }
};

TEST(SavePrompt, AsksAndTakesItsTime) {
    using Kind = Gen2SavePrompt::Kind;
    struct Case {
        Kind kind;
        bool file_exists;
        int questions, write_frame, frames;
    };
    constexpr int ANSWER = 15;
    // Each row adds up its waits. MENU over an existing file asks twice: 2 * 15 + 15 = 45 frames
    // to the write and 30 + 48 + 30 = 108 in all. Without a file one question falls away, giving
    // 30 and 93, and LINK asks nothing, giving 15 and 78. In the last two the write falls within
    // the last frame of the wait, hence the - 1: 30 + 15 - 1 = 44.
    const Case cases[] = {
        {Kind::MENU, true, 2, 2 * ANSWER + 15, 2 * ANSWER + 48 + 30},
        {Kind::MENU, false, 1, ANSWER + 15, ANSWER + 48 + 30},
        {Kind::LINK, false, 0, 15, 48 + 30},
        {Kind::GEN1_MENU, true, 1, 30 + ANSWER - 1, 30 + ANSWER + 120 + 30},
        {Kind::OSTRIN_MENU, true, 1, 40 + ANSWER - 1, 40 + ANSWER + 128 + 40},
    };
    for (const Case& expected : cases) {
        SavedGame game;
        SCOPED_TRACE(static_cast<int>(expected.kind));
        EXPECT_EQ(game.run(expected.kind, expected.file_exists), Gen2SavePrompt::Step::DONE);
        EXPECT_EQ(game.questions, expected.questions);
        EXPECT_EQ(game.writes, 1);
        EXPECT_EQ(game.write_frame, expected.write_frame);
        EXPECT_EQ(game.frames, expected.frames);
        EXPECT_TRUE(game.heard);
    }
}

TEST(SavePrompt, AsksBeforeItReplacesWhatAnotherWindowHasSaved) {
    // The write fails with the one reason that makes the prompt ask about replacing instead of
    // reporting a failure.
    Result outcome = Result::failure(std::string(Gen2SaveStore::CHANGED_ELSEWHERE));
    SilentPort sound;
    for (const bool yes : {true, false}) {
        Gen2SavePrompt prompt(
            Gen2SavePrompt::Kind::LINK, "KIT", [&] { return outcome; }, false);
        // Agreeing runs this, which clears the failure. The writer reads the same variable, so its
        // next attempt succeeds.
        prompt.when_replacing([&] { outcome = {}; });
        bool asked = false;
        for (int frame = 0; frame < 1000 && !prompt.finished(); ++frame) {
            prompt.text_printed();
            asked |= prompt.step() == Gen2SavePrompt::Step::REPLACE;
            prompt.answer(yes);
            prompt.advance_frame(sound);
        }
        EXPECT_TRUE(asked);
        EXPECT_EQ(prompt.refused(), !yes);
        // The round with yes has cleared the failure, so it is set again for the round with no.
        outcome = Result::failure(std::string(Gen2SaveStore::CHANGED_ELSEWHERE));
    }
}

TEST(SavePrompt, TellsOfAFailure) {
    SavedGame game;
    EXPECT_EQ(game.run(Gen2SavePrompt::Kind::MENU, true, Result::failure("disk_full")),
              Gen2SavePrompt::Step::FAILED);
    EXPECT_FALSE(game.heard);
    EXPECT_EQ(game.said, "Save failed!");

    // A result with a message of its own gets a second text after the general one. Both are only
    // read on with a button, and the prompt ends as refused.
    const Result full{false, "write_failed", "The disk is full."};
    Gen2SavePrompt failing(
        Gen2SavePrompt::Kind::LINK, "KIT", [&] { return full; }, false);
    SilentPort silent;
    std::vector<std::string> told;
    for (int frame = 0; frame < 200 && !failing.finished(); ++frame) {
        failing.text_printed();
        failing.advance_frame(silent);
        if (failing.reads_buttons()) {
            EXPECT_FALSE(failing.asks()) << "nothing is to be answered";
            told.push_back(failing.text());
            failing.press(Button::B);
        }
    }
    EXPECT_EQ(told, (std::vector<std::string>{"Save failed!", "The disk is full."}));
    EXPECT_TRUE(failing.refused());

    // The writer may be empty here because the answer is no and nothing gets written.
    Gen2SavePrompt prompt(Gen2SavePrompt::Kind::MENU, "KIT", {});
    EXPECT_EQ(prompt.text(), "Would you like to\nsave the game?");
    prompt.answer(false); // not yet printed
    EXPECT_TRUE(prompt.text_pending());
    prompt.text_printed();
    prompt.answer(false);
    SilentPort sound;
    // An answer takes 15 frames to count: the prompt is still open before each of them and refused
    // after the last.
    for (int frame = 0; frame < 15; ++frame) {
        EXPECT_FALSE(prompt.finished());
        prompt.advance_frame(sound);
    }
    EXPECT_TRUE(prompt.refused());
}

} // namespace
} // namespace tavrel
