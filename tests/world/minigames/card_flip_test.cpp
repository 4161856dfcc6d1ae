/*
 * Checks the card flip game from its rules up to whole rounds. The payout and the movement of the
 * cursor are tested as plain functions, then a game is stepped frame by frame until it prompts,
 * and its answers, coins and events are compared. The fixture ends each sound at once, so no frame
 * is lost waiting for one. A last test looks at the marks for discarded cards on the table alone.
 */
#include <gtest/gtest.h>

#include "game/core/random.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/world/minigames/card_flip.h"

namespace tavrel {
namespace {

using Prompt = Gen2CardFlip::Prompt;

TEST(CardFlip, PaysByWhatTheBetCovers) {
    // A card's column is its number % 4 and its row is its number / 4, each counted from cell 2.
    // Card 5 therefore lies at {3, 3}, the one cell here that pays 72.
    constexpr int CARD = 5; // the second creature with a 2
    struct Case {
        Point bet;
        int coins;
    };
    const Case cases[] = {{{3, 0}, 6},  {{4, 0}, 0}, {{3, 1}, 12}, {{0, 3}, 9},
                          {{1, 3}, 18}, {{1, 2}, 0}, {{3, 3}, 72}, {{0, 0}, 0}};
    for (const auto& [bet, coins] : cases) {
        EXPECT_EQ(CardFlipBets::payout(bet, CARD), coins) << bet.x << ' ' << bet.y;
    }
    // The deck holds cards 0 to 23, so 24 lies just past its end and must pay nothing.
    EXPECT_EQ(CardFlipBets::payout({3, 3}, 24), 0);
}

TEST(CardFlip, LeadsTheCursorRoundTheBoard) {
    struct Case {
        Point from;
        Button press;
        Point to;
    };
    // A bet on a pair spans two cells and the cursor rests on the first: RIGHT from {5, 0} gives
    // {4, 0}, and DOWN from {0, 7} gives {0, 6}. The corner at the top left is skipped.
    const Case cases[] = {
        {{4, 0}, Button::RIGHT, {4, 0}},  {{5, 0}, Button::RIGHT, {4, 0}},
        {{2, 0}, Button::LEFT, {1, 2}},   {{5, 0}, Button::LEFT, {2, 0}},
        {{2, 1}, Button::LEFT, {1, 2}},   {{1, 2}, Button::UP, {2, 1}},
        {{0, 3}, Button::UP, {2, 1}},     {{0, 5}, Button::DOWN, {0, 6}},
        {{0, 7}, Button::DOWN, {0, 6}},   {{3, 7}, Button::DOWN, {3, 7}},
        {{0, 3}, Button::SELECT, {0, 3}},
    };
    for (const Case& c : cases) {
        Point from = c.from;
        EXPECT_EQ(CardFlipBets::moved(from, c.press), c.to) << c.from.x << ' ' << c.from.y;
    }
}

/// Plays without sound: nothing is ever waited for.
class CardTable : public testing::Test {
protected:
    /// Steps until something is asked, and answers how many frames that took.
    int until_asked(Gen2CardFlip& game) {
        // A prompt that is already open counts as 0 frames, and -1 means that none came in 1000.
        for (int frame = 0; frame < 1000; ++frame) {
            if (game.prompt() != Prompt::NONE) {
                return frame;
            }
            step(game);
        }
        return -1;
    }
    void step(Gen2CardFlip& game) {
        // The sound is ended before advance, so the game can go on in the same frame.
        if (game.waits_for_sound()) {
            game.sound_ended();
        }
        goes_on_ = game.advance();
        for (const MinigameEvent& event : game.take_events()) {
            coins_heard_ += event.number == Gen2Sfx::SFX_PAY_DAY;
        }
    }

    Bytes board_ = Bytes(132, 239);
    Random random_{5};
    bool goes_on_ = true;
    int coins_heard_ = 0;
};

TEST_F(CardTable, DealsADeckAndPaysUpToTheMost) {
    Gen2CardFlip game(board_, 9990, random_);
    game.answer_yes_no(true);
    for (int deal = 0; deal < 12; ++deal) {
        EXPECT_EQ(game.deals(), deal);
        until_asked(game);
        ASSERT_EQ(game.prompt(), Prompt::CHOOSE);
        EXPECT_EQ(game.view().framed_card, 0);
        game.press_a(); // and takes the other one
        EXPECT_EQ(until_asked(game), 24) << "after six flashes";
        // Each deal uses two cards and the second is taken: deck[1] in deal 0, deck[23] in deal
        // 11.
        const int card = game.deck()[static_cast<std::size_t>(2 * deal + 1)];
        for (int i = 0; i < 8; ++i) {
            game.move_cursor(Button::UP);
        }
        for (int i = 0; i < 8; ++i) {
            game.move_cursor(Button::RIGHT);
        }
        // Now it stands on the last pair of creatures. Go to the very card.
        while (game.view().bet->x > 2 + card % 4) {
            game.move_cursor(Button::DOWN);
            game.move_cursor(Button::LEFT);
        }
        while (game.view().bet->x < 2 + card % 4) {
            game.move_cursor(Button::DOWN);
            game.move_cursor(Button::RIGHT);
        }
        while (game.view().bet->y < 2 + card / 4) {
            game.move_cursor(Button::DOWN);
        }
        while (game.view().bet->y > 2 + card / 4) {
            game.move_cursor(Button::UP);
        }
        const int before = game.coins();
        coins_heard_ = 0;
        game.press_a();
        until_asked(game);
        ASSERT_EQ(game.prompt(), Prompt::PRESS);
        // The coins stop at 9999, and one sound belongs to each coin gained. From 9987, for
        // example, 12 are paid and heard instead of 72.
        EXPECT_EQ(game.coins(), std::min(before + 72, 9999));
        EXPECT_EQ(coins_heard_, game.coins() - before);
        game.dismiss_text();
        game.answer_yes_no(true);
    }
    EXPECT_TRUE(game.text_blinks()) << "the cards are shuffled";
    EXPECT_EQ(game.view().cells.at({9, 3}), 239) << "all lamps are out";
    game.dismiss_text();
    EXPECT_EQ(game.view().cells.at({9, 0}), 245);
}

TEST_F(CardTable, SendsThoseWithoutCoinsAway) {
    Gen2CardFlip game(board_, 2, random_);
    game.answer_yes_no(true);
    ASSERT_EQ(game.prompt(), Prompt::PRESS);
    EXPECT_TRUE(game.text_blinks());
    game.dismiss_text();
    for (int frame = 0; frame < 5; ++frame) {
        step(game);
    }
    EXPECT_FALSE(goes_on_);
    // Whoever cannot pay loses nothing: both coins are still there when the game ends.
    EXPECT_EQ(game.coins(), 2);
}

TEST(CardTableMarks, AreTheSameInWhicheverOrderAPairIsTurnedUp) {
    for (const bool first : {true, false}) {
        CardFlipTable table(Bytes(132, 1));
        // Cards 0 and 4 share a column and lie in neighbouring rows, so their marks meet. The flag
        // follows the order of the calls and not the card, and the three cells must come out equal
        // either way.
        table.mark_discarded(first ? 0 : 4, false);
        table.mark_discarded(first ? 4 : 0, true);
        EXPECT_EQ(table.cells().at({13, 3}), 54);
        EXPECT_EQ(table.cells().at({13, 4}), 61);
        EXPECT_EQ(table.cells().at({13, 5}), 58);
    }
}

} // namespace
} // namespace tavrel
