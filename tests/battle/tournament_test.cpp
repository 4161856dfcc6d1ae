/*
 * Plays seeded battles of random parties for four editions and checks that they end without a
 * recorded problem, and that a seed alone fixes what happens.
 */
#include "tests/battle/tournament.h"

#include <gtest/gtest.h>

namespace tavrel {
namespace {

constexpr const char* EDITIONS[] = {"quenloe", "belvan", "tarsel", "ostrin"};

TEST(Tournament, EveryBattleEndsAndNothingImpossibleHappens) {
    for (const char* edition : EDITIONS) {
        SCOPED_TRACE(edition);
        const TestGame game = tournament_game(edition);
        int stalemates = 0;
        for (std::uint64_t seed = 1; seed <= 1000; ++seed) {
            Tournament tournament(*game, seed);
            tournament.play();
            // The front of the list is read only when the assertion has failed, and then the list
            // is not empty.
            ASSERT_TRUE(tournament.problems().empty())
                << "seed " << seed << ", " << tournament.problems().front();
            stalemates += tournament.stalemates();
        }
        EXPECT_LE(stalemates, game->generation() == 1 ? 30 : 0);
    }
}

TEST(Tournament, TheSameSeedGivesTheSameEvents) {
    for (const char* edition : EDITIONS) {
        const TestGame game = tournament_game(edition);
        std::string first;
        for (int run = 0; run < 2; ++run) {
            Tournament tournament(*game, 77);
            tournament.keeps_transcript = true;
            // Twenty battles of one tournament share its random numbers, so the later ones depend
            // on all that was drawn before.
            for (int battle = 0; battle < 20; ++battle) {
                tournament.play();
            }
            EXPECT_GT(tournament.transcript.size(), 10000U);
            // The first run has nothing to compare with and only fills first.
            EXPECT_TRUE(run == 0 || tournament.transcript == first) << edition;
            first = tournament.transcript;
        }
    }
}

} // namespace
} // namespace tavrel
