#include <gtest/gtest.h>

#include "cartridge_kit/gen2/creatures/move_book.h"
#include "cartridge_kit/imported_cartridge.h"
#include "game/battle/moves/move_effect.h"
#include "game/data/creatures/move_data.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

/// Where a text is followed by something that takes it away, or by a sound before the next one.
void expect_time_to_read(const std::string& file, std::span<const Statement> statements) {
    constexpr std::string_view TOO_SOON[] = {"say",       "give",     "giveegg",  "pause",
                                             "closetext", "remember", "playsound"};
    constexpr std::string_view HASTY = "at me. Now!";
    for (std::size_t i = 0; i < statements.size(); ++i) {
        const Statement& said = statements[i];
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
    files.emplace_back("standard.txt");
    for (const std::string& file : files) {
        const std::vector<SourceLine> lines = kit.country(file);
        expect_time_to_read(file, statements_of(lines));
    }
}

TEST(OurCountry, WhoeverTossesACoinDrawsAMoveThatExists) {
    constexpr int LEAVES_NOBODY = 153;
    KitCartridge kit("quenloe");
    const MoveBook told = read_moves(kit);
    for (const char* edition : {"quenloe", "tarsel"}) {
        const TestGame game(imported_cartridge(edition));
        for (int number = 1; number <= game->moves().move_count(); ++number) {
            const std::string& name = game->moves().move(number).name;
            EXPECT_TRUE(!name.empty() && std::ranges::count(told.moves, name, &KitMove::name) == 1)
                << edition << " " << number << " " << name;
        }
        EXPECT_EQ(game->moves().move(LEAVES_NOBODY).effect, Gen2MoveEffect::SELFDESTRUCT);
    }
}

} // namespace
} // namespace tavrel
