/*
 * Tests the second generation's slot machine without a screen: who may win, how the third reel is
 * brought to a seven, what happens with too few coins, and whether damaged reels still stop.
 * Gambler owns the machine and steps it until it prompts, noting on the way each text and whether
 * a roller or a layer was seen. Its flags last as long as the Gambler, so a test that judges
 * single rounds has to clear them itself.
 */
#include <gtest/gtest.h>

#include <map>

#include "game/core/random.h"
#include "game/world/minigames/gen2_slot_machine.h"

namespace tavrel {
namespace {

using Prompt = SlotMachine::Prompt;
using Strips = std::array<Bytes, SlotReels::REELS>;

/// Fifteen symbols and the first three again.
Bytes strip(std::initializer_list<int> symbols) {
    Bytes bytes;
    // The count of symbols is a divisor, so the list must not be empty. Shorter lists repeat: {0,
    // 8} gives 0, 8, 0, 8 and so on, starting over at place 15.
    for (int i = 0; i < 18; ++i) {
        const int symbol = *(symbols.begin() + i % 15 % static_cast<int>(symbols.size()));
        bytes.push_back(static_cast<std::uint8_t>(symbol));
    }
    return bytes;
}
Strips country_strips() {
    return {strip({0, 12, 8, 20, 16, 8, 4, 12, 20, 8, 16, 12, 0, 8, 20}),
            strip({0, 8, 16, 12, 20, 4, 8, 16, 12, 0, 20, 8, 16, 12, 4}),
            strip({0, 16, 12, 8, 20, 16, 12, 4, 8, 20, 16, 12, 8, 20, 4})};
}

/// Plays without sound: A is pressed all the time.
struct Gambler {
    Gen2SlotMachine machine;
    std::map<std::string_view, int> texts;
    bool goes_on = true;
    bool rollers_came = false, layer_came = false;

    /// Until something is asked; false if that takes too long.
    bool play() {
        for (int frame = 0; frame < 20000 && goes_on; ++frame) {
            if (machine.prompt() != Prompt::NONE) {
                return true;
            }
            if (machine.waits_for_sound()) {
                machine.sound_ended();
            }
            machine.press_a();
            goes_on = machine.advance();
            const SlotMachineView look = machine.view();
            rollers_came |= look.roller.has_value();
            layer_came |= look.layer.has_value();
            for (const MinigameEvent& event : machine.take_events()) {
                if (event.kind == MinigameEvent::Kind::TEXT) {
                    ++texts[event.text];
                }
            }
        }
        // True also when the machine has been left, since nothing more can be asked then; only
        // running out of frames gives false. As goes_on is kept, later calls return at once.
        return !goes_on;
    }
    /// A whole round; how many coins came back.
    int round(int row) {
        play();
        const int before = machine.coins();
        machine.answer_bet(row);
        // The bet is taken as soon as it is answered, so its price can be read here for any row.
        // If 100 coins became 97 and the round ended at 397, the win would be 397 - 100 + 3 = 300.
        // A refused bet counts as 0.
        const int bet = before - machine.coins();
        EXPECT_TRUE(play()) << "the reels never came to a stand";
        const int won = machine.coins() - before + bet;
        machine.dismiss_text();
        play();
        machine.answer_play_again(true);
        return won;
    }
};

TEST(SlotMachine, NeverPaysWithoutAChosenSymbol) {
    Random random(11);
    // 9000 coins leave 22 for each of the 400 rounds, so the player does not run dry even without
    // a win.
    Gambler player{Gen2SlotMachine(country_strips(), 9000, false, random)};
    std::map<int, int> wins;
    for (int round = 0; round < 400; ++round) {
        player.play();
        player.machine.answer_bet(round % 3);
        // Plays the round by hand instead of calling round(), because the chosen symbol has to be
        // read between the bet and the stop of the reels.
        const int chosen = player.machine.chosen_symbol();
        // Cleared for each round; otherwise one visit would excuse every later line that nobody
        // chose.
        player.rollers_came = false;
        ASSERT_TRUE(player.play());
        if (player.machine.line() != SlotSymbol::NONE) {
            ++wins[player.machine.line()];
            // Only who rolls onto the third reel brings what nobody chose.
            EXPECT_TRUE(player.machine.line() == chosen || player.rollers_came);
        }
        player.machine.dismiss_text();
        player.play();
        player.machine.answer_play_again(true);
    }
    EXPECT_GT(wins[SlotSymbol::ZUMBREL], 5);
    EXPECT_GT(player.texts["darn"], 250);
}

/// Sevens are chosen, and lie beside each other on the first two reels. What becomes of the third
/// one is rolled.
TEST(SlotMachine, BringsSevensByEveryMeans) {
    struct Case {
        int rolled;
        bool rollers, layer;
    };
    for (const Case& c :
         {Case{200, false, false}, {150, false, false}, {100, true, false}, {10, false, true}}) {
        SCOPED_TRACE(c.rolled);
        // Only the fourth number differs between the cases, and it decides what is done about the
        // third reel.
        ScriptedRandom random{0, 0, 255, c.rolled, 255};
        Gambler player{Gen2SlotMachine(country_strips(), 100, false, random)};
        int won = 0;
        // Goes on until the first win. The flags are not cleared in between, so a false one means
        // that the helper came in none of these rounds.
        for (int round = 0; round < 30 && won == 0; ++round) {
            won = player.round(0);
        }
        EXPECT_EQ(won, 300);
        EXPECT_EQ(player.rollers_came, c.rollers);
        EXPECT_EQ(player.layer_came, c.layer);
    }
}

TEST(SlotMachine, TakesNoCoinsThatAreNotThere) {
    Random random(3);
    Gambler player{Gen2SlotMachine(country_strips(), 2, false, random)};
    player.play();
    player.machine.answer_bet(0);
    EXPECT_EQ(player.machine.prompt(), Prompt::TEXT);
    player.machine.dismiss_text();
    EXPECT_EQ(player.machine.prompt(), Prompt::BET);
    EXPECT_EQ(player.machine.coins(), 2);
    // A negative row means leaving: the machine closes and both coins remain.
    player.machine.answer_bet(-1);
    player.play();
    EXPECT_FALSE(player.goes_on);
    EXPECT_EQ(player.machine.coins(), 2);
}

TEST(SlotMachine, ComesToAStandOnDamagedReels) {
    // In turn: reels that are empty or too short, reels with one symbol everywhere, reels with a
    // number outside the usual six, and reels that alternate between two symbols.
    const Strips damaged[] = {{Bytes(), Bytes(3), Bytes()},
                              {strip({8}), strip({8}), strip({8})},
                              {strip({200}), strip({200}), strip({200})},
                              {strip({0, 8}), strip({8, 0}), strip({4, 8})}};
    for (const Strips& strips : damaged) {
        for (const int rolled : {0, 70, 130, 255}) {
            ScriptedRandom random{rolled};
            Gambler player{Gen2SlotMachine(strips, 9, false, random)};
            // round() itself reports reels that never stop. The amount is only held to 300, the
            // win for sevens, because such reels may line up anything.
            EXPECT_LE(player.round(0), 300);
        }
    }
}

} // namespace
} // namespace tavrel
