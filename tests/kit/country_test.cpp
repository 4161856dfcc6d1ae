/*
 * Walks the kit's country sources as statements, and opens the cartridges built from them as games
 * to ask for moves, index pages, items, landmarks and trades. Both ways lead to the same kind of
 * check: a loop over numbers or files in which the first wrong entry is told by its edition,
 * number or name. The tests share nothing but one helper, so their order does not matter. Numbers
 * of moves, species, machines and items begin at 1, those of trades at 0.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/gen2/creatures/move_book.h"
#include "cartridge_kit/imported_cartridge.h"
#include "game/battle/moves/move_effect.h"
#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/screens/text_data.h"
#include "game/data/screens/town_map_data.h"
#include "game/data/world/facility_data.h"
#include "game/data/world/map_data.h"
#include "game/gen2/layout/creatures/trades.h"
#include "game/growth/evolution.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

/// Where a text is followed by something that takes it away, or by a sound before the next one.
void expect_time_to_read(const std::string& file, std::span<const Statement> statements) {
    // The next statement is searched word by word, so one of these counts wherever it stands
    // there, not just at its beginning.
    constexpr std::string_view TOO_SOON[] = {"say",       "give",     "giveegg",  "pause",
                                             "closetext", "remember", "playsound"};
    constexpr std::string_view HASTY = "at me. Now!";
    for (std::size_t i = 0; i < statements.size(); ++i) {
        const Statement& said = statements[i];
        // A statement other than "say" is taken for a block and searched in its turn. Below a
        // "say" lie the lines of its text, of which there must be at least one, as the last is
        // read. The last statement of a block has no successor here, so it passes even where the
        // block around it goes on.
        if (said.text != "say") {
            expect_time_to_read(file, statements_of(said.below));
        } else if (i + 1 < statements.size() && said.below.back().text != HASTY) {
            for (const std::string_view word : words_of(statements[i + 1])) {
                EXPECT_EQ(std::ranges::count(TOO_SOON, word), 0)
                    << file << ":" << said.line << ": nobody can read to the end";
            }
        }
    }
}

TEST(OurCountry, LetsPeopleFinishTheirSentences) {
    KitCartridge kit("quenloe");
    std::vector<std::string> files = kit.country_files("places");
    // Added by hand to the list of places, so that its texts are held to the same rule.
    files.emplace_back("standard.txt");
    for (const std::string& file : files) {
        const std::vector<SourceLine> lines = kit.country(file);
        expect_time_to_read(file, statements_of(lines));
    }
}

TEST(OurCountry, WhoeverTossesACoinDrawsAMoveThatExists) {
    constexpr int LEAVES_NOBODY = 153;
    KitCartridge kit("quenloe");
    // Read once, from one edition's kit, and held against the moves of both editions.
    const MoveBook told = read_moves(kit);
    for (const char* edition : {"quenloe", "tarsel"}) {
        const TestGame game(imported_cartridge(edition));
        for (int number = 1; number <= game->moves().move_count(); ++number) {
            const std::string& name = game->moves().move(number).name;
            // A count of exactly one catches two mistakes: a name that the book lacks gives 0, and
            // one that it has twice gives 2.
            EXPECT_TRUE(!name.empty() && std::ranges::count(told.moves, name, &KitMove::name) == 1)
                << edition << " " << number << " " << name;
        }
        // The move is meant by its number, so moving others in front of it would put another
        // effect at 153.
        EXPECT_EQ(game->moves().move(LEAVES_NOBODY).effect, Gen2MoveEffect::SELFDESTRUCT);
    }
}

TEST(OurCountry, TheIndexHasRoomForEveryLine) {
    for (const char* edition : {"quenloe", "tarsel"}) {
        const TestGame game(imported_cartridge(edition));
        for (int number = 1; number <= game->creatures().species_count(); ++number) {
            const Species& species = game->creatures().species(number);
            // Stops the test here, since the pages are read through this value next.
            ASSERT_TRUE(species.dex) << edition << " " << number;
            for (const std::string& page : species.dex->pages) {
                for (const std::string& line : split_text(page, '\n')) {
                    // Counts characters, not bytes: a line of 18 passes and one of 19 fails.
                    EXPECT_LE(character_count(line), 18) << species.name << ": " << line;
                }
            }
        }
    }
}

TEST(OurCountry, AnAideKnowsWhatHeAsksForFromWhatOneHas) {
    const TestGame game(imported_cartridge("tarsel"));
    // The two numbers would read just as well if they changed places, so the text is compared
    // whole.
    EXPECT_EQ(game->texts().special_text("hollicks_aide", "uh_oh"),
              "Hm, only <NUM_FFDD>.\nIt takes <NUM_FFDB>.");
}

TEST(OurCountry, EveryLessonAndEveryStoneIsForSomebody) {
    const TestGame game(imported_cartridge("quenloe"));
    // Asks the whole list of species and takes the test to apply as an argument, so machines and
    // stones can share it.
    const auto somebody = [&](const auto& suits) {
        int found = 0;
        for (int number = 1; number <= game->creatures().species_count(); ++number) {
            found += suits(game->creatures().species(number));
        }
        return found > 0;
    };
    for (int machine = 1; machine <= std::ssize(game->moves().tmhm_moves()); ++machine) {
        EXPECT_TRUE(somebody([&](const Species& pupil) { return pupil.learns_machine(machine); }))
            << machine;
    }
    for (int item = 1; item <= game->items().item_count(); ++item) {
        // Works both ways: a stone that changes nobody fails, and so does an item that changes
        // somebody without being a stone. The parameter counts for EVOLVE_ITEM alone, so the same
        // number under another method is no match.
        EXPECT_EQ(Gen2Evolution::is_stone(*game, item), somebody([&](const Species& young) {
                      return std::ranges::any_of(young.evolutions, [&](const Evolution& evolution) {
                          return evolution.method == Gen2Layout::EVOLVE_ITEM &&
                                 evolution.parameter == item;
                      });
                  }))
            << game->items().item(item).name;
    }
}

TEST(OurCountry, WhoeverIsInTheHealingCentreIsInLowmarket) {
    const TestGame game(imported_cartridge("tarsel"));
    for (const int room : {41, 64, 239, 240}) { // the centre, its upper floor, the wire's two rooms
        const int place = game->town_map().map_landmark(game->maps().world_map(0, room));
        EXPECT_EQ(game->town_map().landmark_name(place), "LOWMARKET") << room;
    }
}

TEST(OurCountry, CardsKnowWhichTradersAreWomen) {
    const TestGame game(imported_cartridge("quenloe"));
    int women = 0;
    // The list has no count of its own here; the first number without a trade ends it.
    for (int number = 0; const NpcTrade* trade = game->facilities().npc_trade(number); ++number) {
        const bool woman = trade->dialog == Gen2Layout::TRADE_DIALOGSET_GIRL;
        // A man with one of these names fails as well as a woman with another.
        EXPECT_EQ(woman,
                  std::string("OLGA BERIT MARGIT GUNDA").find(trade->ot_name) != std::string::npos)
            << trade->ot_name;
        women += woman;
    }
    // The loop alone would also pass with no trades, or with one of the four women gone.
    EXPECT_EQ(women, 4);
}

} // namespace
} // namespace tavrel
