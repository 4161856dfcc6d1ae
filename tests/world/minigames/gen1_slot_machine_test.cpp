/*
 * Plays whole rounds on the first generation's slot machine, with wheels made up here and scripted
 * chance, and compares the coins, sounds and texts that come out. Gambler drives the machine frame
 * by frame until it prompts for something, and its round() answers the prompts in their order:
 * bet, text, play again. The scripted number decides which wins are allowed, so each test picks
 * one and checks what the machine then pays.
 */
#include <gtest/gtest.h>

#include <map>

#include "game/core/random.h"
#include "game/core/sound/gen1_sfx.h"
#include "game/world/minigames/gen1_slot_machine.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

using Prompt = SlotMachine::Prompt;

/// Symbols by their upper tiles.
enum Symbol { SEVEN = 2, BAR = 6, CHERRY = 10, FISH = 14, BIRD = 18, MOUSE = 22 };

/// Fifteen symbols and the first three again, two tiles each.
List wheel(std::initializer_list<int> symbols) {
    // At least one symbol is needed, as the count is a divisor. With fifteen symbols, i = 15, 16
    // and 17 pick numbers 0, 1 and 2 again; with a single one every place gets it. The result is
    // 36 tiles, and SEVEN, for example, adds 0 and then 2.
    List tiles;
    for (int i = 0; i < 18; ++i) {
        const int symbol = *(symbols.begin() + i % 15 % static_cast<int>(symbols.size()));
        tiles.push_back(symbol - 2);
        tiles.push_back(symbol);
    }
    return tiles;
}

TestGame game_with(const List& wheels) {
    return TestGameBuilder("tarsel")
        .manifest("slots", Record{{"reels", wheels}, {"palettes", List{0}}})
        .build();
}

const List WHEELS = {wheel({SEVEN, MOUSE, FISH, BAR, CHERRY, SEVEN, FISH, BIRD, BAR, CHERRY, SEVEN,
                            MOUSE, BIRD, BAR, CHERRY}),
                     wheel({SEVEN, FISH, CHERRY, BIRD, MOUSE, BAR, CHERRY, FISH, BIRD, CHERRY, BAR,
                            FISH, BIRD, CHERRY, MOUSE}),
                     wheel({SEVEN, BIRD, FISH, CHERRY, MOUSE, BIRD, FISH, CHERRY, MOUSE, BIRD, FISH,
                            CHERRY, MOUSE, BIRD, BAR})};

/// Plays without sound, with A pressed all the time.
struct Gambler {
    std::unique_ptr<Gen1SlotMachine> machine;
    std::map<std::string_view, int> texts;
    std::map<int, int> sounds;
    int frames = 0, music_pauses = 0;

    bool step() {
        // Nothing is played here, so the machine has to be told that a sound is over before it can
        // go on.
        if (machine->waits_for_sound()) {
            machine->sound_ended();
        }
        machine->press_a();
        const bool goes_on = machine->advance();
        ++frames;
        for (const MinigameEvent& event : machine->take_events()) {
            using Kind = MinigameEvent::Kind;
            // Adds 1 or 0 for each event, so an event of another kind may create an entry but
            // never raises its count.
            texts[event.text] += event.kind == Kind::TEXT;
            sounds[event.number] += event.kind == Kind::SOUND;
            music_pauses += event.kind == Kind::MUSIC_PAUSED && event.number != 0;
        }
        return goes_on;
    }
    /// Until something is asked; false once the machine has been left.
    bool play() {
        // The limit keeps a machine that never asks from hanging the test. That case returns false
        // too, but also records a failure.
        for (int frame = 0; frame < 5000; ++frame) {
            if (machine->prompt() != Prompt::NONE) {
                return true;
            }
            if (!step()) {
                return false;
            }
        }
        ADD_FAILURE() << "nothing is ever asked";
        return false;
    }
    /// A whole round; how many coins came back.
    int round() {
        play();
        const int before = machine->coins();
        machine->answer_bet(0);
        play();
        machine->dismiss_text();
        play();
        machine->answer_play_again(true);
        // Row 0 costs three coins, which are added back to leave the bare win: from 300 coins, a
        // win of 8 ends at 305, and 305 - 300 + 3 = 8.
        return machine->coins() - before + 3;
    }
};

TEST(OldSlotMachine, PaysWhatTheBetHasDecided) {
    struct Case {
        const char* what;
        std::vector<std::int64_t> rolls;
        std::vector<int> wins;
    };
    const Case cases[] = {
        {"nothing", {100}, {0}},
        {"small ones only", {211}, {0, 8, 15}},
        {"everything", {254}, {0, 8, 15, 100, 300}},
    };
    const TestGame game = game_with(WHEELS);
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        ScriptedRandom random(c.rolls);
        // 300 coins outlast the sixty rounds even if nothing is won, since the bets take 180 at
        // most.
        Gambler player{Gen1SlotMachine::create(*game, 300, false, random)};
        int won = 0;
        for (int round = 0; round < 60; ++round) {
            const int coins = player.round();
            EXPECT_EQ(std::ranges::count(c.wins, coins), 1) << coins;
            won += coins;
        }
        // A case that allows wins must bring at least one within the sixty rounds, and the case
        // that allows only 0 must bring none.
        EXPECT_EQ(won > 0, c.wins.size() > 1);
        EXPECT_EQ(player.sounds[Gen1Sfx::SFX_SLOTS_REWARD], won) << "one for each coin";
        EXPECT_EQ(player.music_pauses, player.texts["lined_up"]);
    }
}

TEST(OldSlotMachine, SendsThePlayerAwayWithoutCoins) {
    const TestGame game = game_with(WHEELS);
    ScriptedRandom random{100};
    Gambler player{Gen1SlotMachine::create(*game, 4, false, random)};
    player.round();
    EXPECT_EQ(player.machine->coins(), 1);
    player.play();
    // One coin is left of four, so the bet of three is refused with a text; row 2 then takes the
    // last coin.
    player.machine->answer_bet(0);
    EXPECT_EQ(player.machine->prompt(), Prompt::TEXT) << "that is not enough";
    player.machine->dismiss_text();
    player.machine->answer_bet(2);
    player.play();
    player.machine->dismiss_text();
    // Counted from here, the frames cover only the way out. play() returns false because the
    // machine closes without asking for another round.
    player.frames = 0;
    EXPECT_FALSE(player.play());
    EXPECT_EQ(player.frames, 60 + 3) << "the text stands, then all is white";
    EXPECT_EQ(player.machine->coins(), 0);
}

TEST(OldSlotMachine, ComesToAnEndOnDamagedWheels) {
    Random random(1);
    // The third wheel has two tiles instead of 36, and create() answers that with null.
    const TestGame broken = game_with({wheel({SEVEN}), wheel({SEVEN}), List{2, 0}});
    EXPECT_FALSE(Gen1SlotMachine::create(*broken, 10, false, random));
    // Wherever these wheels stop, sevens line up, although neither number allows them to win. The
    // round must still end, within the limit in play(), and pay nothing.
    const TestGame sevens = game_with({wheel({SEVEN}), wheel({SEVEN}), wheel({SEVEN})});
    for (const int rolled : {100, 211}) {
        ScriptedRandom same{rolled};
        Gambler player{Gen1SlotMachine::create(*sevens, 10, false, same)};
        EXPECT_EQ(player.round(), 0);
    }
}

} // namespace
} // namespace tavrel
